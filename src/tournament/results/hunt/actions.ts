import { backendClient } from '@/core/backend/backend-client.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'

const targets = () => backendClient.from('tournament_bounty_targets')

/** The price on a player's head. Only one that nobody has earned yet can be changed or taken off. */
export const addBountyTarget = (tournament_id: string, player_id: string, bounty_rps: number) =>
  unwrap(targets().insert({ tournament_id, player_id, bounty_rps }).select('id'))

export const changeBounty = (id: string, bounty_rps: number) =>
  changedRows(targets().update({ bounty_rps }).eq('id', id).eq('is_active', true).select('id'))

export const removeBountyTarget = (id: string) =>
  changedRows(targets().delete().eq('id', id).eq('is_active', true).select('id'))

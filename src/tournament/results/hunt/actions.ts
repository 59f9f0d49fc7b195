import { backendClient } from '@/core/backend/backend-client.ts'
import type { TablesInsert } from '@/core/backend/database.types.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'

const targets = () => backendClient.from('tournament_bounty_targets')

const IS_OVER = 'Этого игрока уже выбили, или цель снял кто-то другой'

/** The price on a player's head. Only one that nobody has earned yet can be changed or taken off. */
export const addBountyTarget = (target: TablesInsert<'tournament_bounty_targets'>) =>
  unwrap(targets().upsert(target).select('id'))

export const changeBounty = (id: string, bounty_rps: number) =>
  changedRows(targets().update({ bounty_rps }).eq('id', id).eq('is_active', true), IS_OVER)

export const removeBountyTarget = (id: string) =>
  changedRows(targets().delete().eq('id', id).eq('is_active', true), IS_OVER)

/*
 * Gathers the writes for a tournament's bounty targets into one hook, each wrapped in useWrite.
 * Typed prices pass through parseBounty before they reach the table.
 */
import { backendClient } from '@/core/backend-client.ts'
import { changedRows, Refused, unwrap } from '@/core/write.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { parseBounty } from './bounty-hunt.ts'

const targets = () => backendClient.from('tournament_bounty_targets')

/** Prices on players' heads: the director sets, changes and takes them off while nobody has earned them. */
export function useBountyHunt(tournamentId: string) {
  const [addBountyTarget, isAdding] = useWrite(
    async (playerId: string, typed: string) => {
      const bounty_rps = parseBounty(typed)
      // Throwing here stops the insert, so a price that parses to nothing or zero is not stored.
      if (!bounty_rps) throw new Refused('Укажите корректное количество RPS')
      await unwrap(
        targets().insert({ tournament_id: tournamentId, player_id: playerId, bounty_rps }).select('id'),
      )
      return bounty_rps
    },
    { done: (bounty) => `🎯 Цель назначена: ${bounty} RPS` },
  )
  const [changeBounty] = useWrite(async (id: string, typed: string | number) => {
    const bounty_rps = parseBounty(typed)
    // The is_active condition is part of the update itself, so a target that stopped being active
    // after the screen was drawn is not matched.
    if (bounty_rps)
      await changedRows(targets().update({ bounty_rps }).eq('id', id).eq('is_active', true).select('id'))
  })
  const [removeBountyTarget] = useWrite(
    (id: string) => changedRows(targets().delete().eq('id', id).eq('is_active', true).select('id')),
    { done: 'Цель удалена', failed: 'Не удалось удалить цель' },
  )
  return { addBountyTarget, isAdding, changeBounty, removeBountyTarget }
}

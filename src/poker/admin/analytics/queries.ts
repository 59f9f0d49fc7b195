/*
 * Reads one player together with his totals of play, as a live query cached under his id. The rows
 * come out flat, so that they can be handed to `winRateOf` as they are.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

/**
 * Stands in for a player without a balance row, so his figures are zeros rather than missing.
 */
const NO_HANDS = { total_won: 0, total_lost: 0, hands_played: 0, blinds_won: 0 }

async function readPlayed(playerId: string) {
  const found = await unwrap(
    backendClient
      .from('players')
      .select('id, name, avatar_url, played:player_balances(total_won, total_lost, hands_played, blinds_won)')
      .eq('id', playerId),
  )
  // Moves the totals up beside `player`; an unknown id leaves the list empty.
  return found.map(({ played, ...player }) => ({ player, ...(played ?? NO_HANDS) }))
}

/** One player with what he has won and lost; none where he is gone. */
export const usePlayed = (playerId: string) =>
  useLiveQuery({
    queryKey: ['player', playerId, 'played'],
    queryFn: () => readPlayed(playerId),
    follows: [],
  })

export type PlayedPlayer = Awaited<ReturnType<typeof readPlayed>>[number]

import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { GATHER_MS } from '../queries.ts'

const readCredits = (playerId: string) =>
  unwrap(
    backendClient
      .from('player_balances')
      .select('total_won, total_lost, hands_played, player:players!inner(id, name, avatar_url)')
      .eq('player_id', playerId),
  )

/** One player with what he has won and lost; none where he has no credits. */
export const useCreditsOf = (playerId: string) =>
  useLiveQuery({
    queryKey: ['player', playerId, 'credits'],
    queryFn: () => readCredits(playerId),
    follows: 'online:credits',
    gatherMs: GATHER_MS,
  })

export type PlayerCredits = Awaited<ReturnType<typeof readCredits>>[number]

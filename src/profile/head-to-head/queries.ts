/*
 * Reads the comparison of two players through the backend's `compare_players` function and caches
 * it per pair. The order counts: the same two players swapped are another cache entry, with wins
 * and places seen from the other side.
 */
import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useSite } from '@/core/site/site.ts'
import { unwrap } from '@/core/writing/write.ts'

interface CommonTournament {
  tournament_id: string
  name: string
  position: number
  opponent_position: number
}

async function readHeadToHead(playerId: string, opponentId: string, isPortal: boolean) {
  const row = await unwrap(
    backendClient.rpc('compare_players', {
      p_player_id: playerId,
      p_opponent_id: opponentId,
      p_public_only: isPortal,
    }),
  )
  // The cast checks nothing at run time, so `CommonTournament` has to be kept in step with what
  // `compare_players` returns.
  return { ...row, tournaments: row.tournaments as unknown as CommonTournament[] }
}

export function useHeadToHead(playerId: string, opponentId: string) {
  const { mode } = useSite()
  return useQuery({
    queryKey: ['head-to-head', playerId, opponentId],
    queryFn: () => readHeadToHead(playerId, opponentId, mode === 'aggregator'),
  })
}

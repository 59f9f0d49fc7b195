import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'

interface CommonTournament {
  tournament_id: string
  name: string
  position: number
  opponent_position: number
}

async function readHeadToHead(playerId: string, opponentId: string) {
  const row = await unwrap(
    backendClient.rpc('compare_players', { p_player_id: playerId, p_opponent_id: opponentId }),
  )
  return { ...row, tournaments: row.tournaments as unknown as CommonTournament[] }
}

export const useHeadToHead = (playerId: string, opponentId: string) =>
  useQuery({
    queryKey: ['head-to-head', playerId, opponentId],
    queryFn: () => readHeadToHead(playerId, opponentId),
  })

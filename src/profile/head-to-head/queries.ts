import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { unwrap } from '@/core/writing/write.ts'

async function readOpponents(playerId: string, sought: string) {
  const rows = await unwrap(backendClient.rpc('find_opponents', { p_player_id: playerId, p_sought: sought }))
  return rows.map((row) => ({ ...row, id: row.id ?? '', name: row.name ?? '' }))
}

/** Whom a player can be compared with: the first ten that the name fits. */
export const useOpponents = (playerId: string, sought: string, enabled: boolean) =>
  useQuery({
    queryKey: ['opponents', playerId, sought],
    queryFn: () => readOpponents(playerId, sought),
    enabled,
    placeholderData: keepPreviousData,
  })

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

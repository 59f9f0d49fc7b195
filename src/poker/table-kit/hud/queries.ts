/*
 * Fetches a player's counts from the backend, turns them into figures and offers the result as a
 * query hook keyed by player.
 */
import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { isUuid } from '@/core/is-uuid.ts'
import { createLogger } from '@/core/logger.ts'
import { unwrap } from '@/core/writing/write.ts'
import { type PlayCounts, readPlayFigures } from './play-figures.ts'

const log = createLogger('PlayerStats')

async function fetchDetailedPlayerStats(playerId: string) {
  try {
    const counts = await unwrap(backendClient.rpc('get_play_figures', { p_player_id: playerId }))
    // An empty list still gives figures, all zero, which classify as Unknown.
    return readPlayFigures(counts as PlayCounts[])
  } catch (error) {
    log.error('Error fetching detailed stats:', error)
    // Thrown on after logging, so that the query ends as failed instead of succeeding with
    // undefined data.
    throw error
  }
}

/** Read anew at each opening, since hands are played meanwhile. There are no figures for practice tables. */
export const usePlayerStats = (playerId: string) =>
  useQuery({
    queryKey: ['play-figures', playerId],
    // Runs only for a UUID; other ids leave the query idle without data.
    queryFn: () => fetchDetailedPlayerStats(playerId),
    enabled: isUuid(playerId),
    staleTime: 0,
    gcTime: 0,
    retry: false,
  })

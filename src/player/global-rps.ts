import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

async function readGlobalRps(playerId: string) {
  const [ranked] = await unwrap(backendClient.rpc('get_cross_rating', { p_player_id: playerId }))
  return ranked?.rating ?? null
}

/** A player's form over all public clubs; null for whom the caller doesn't see. */
export const useGlobalRps = (playerId: string) =>
  useLiveQuery({
    queryKey: ['global-rps', playerId],
    queryFn: () => readGlobalRps(playerId),
    follows: `player:${playerId}:results`,
    gatherMs: 2000,
  })

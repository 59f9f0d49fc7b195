import { useStanding } from '@/player/standing.ts'
import { useOwnPlayer } from '../own-player.ts'
import type { Leaderboard } from './queries.ts'

/**
 * The signed-in player as this club knows him, with his place in its ranking; who isn't in it has none. Undefined
 * while it is being read, null for who has no player.
 */
export function useOwnStanding(clubId: string | undefined, board?: Leaderboard) {
  const { data: player, isLoading } = useOwnPlayer()
  const own = useStanding(player, clubId)
  if (!player && !isLoading) return null
  return own && { ...own, place: board?.own?.place }
}

import type { Leaderboard } from '@/player/leaderboard/queries.ts'
import { useOwnPlayer } from '@/player/own-player.ts'

/** The signed-in player with the figures of this ranking; who isn't in it has his own, and no place. */
export function useOwnStanding(board: Leaderboard | undefined) {
  const { data: player } = useOwnPlayer()
  if (!player) return undefined
  const own = board?.own
  return { ...player, ...(own && { ...own, id: player.id }), place: own?.place }
}

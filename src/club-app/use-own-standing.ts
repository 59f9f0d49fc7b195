import type { Leaderboard } from '@/player/leaderboard/queries.ts'
import { useOwnPlayer } from '@/player/own-player.ts'
import { useStanding } from '@/player/standing.ts'

/** The signed-in player as this club knows him, with his place in its ranking; who isn't in it has none. */
export function useOwnStanding(clubId: string | undefined, board: Leaderboard | undefined) {
  const { data: player } = useOwnPlayer()
  const own = useStanding(player, clubId)
  return own && { ...own, place: board?.own?.place }
}

import { useStanding } from '@/player/standing.ts'
import { useOwnPlayer } from '../own-player.ts'
import type { Leaderboard } from './queries.ts'

/** The signed-in player as this club knows him, with his place in its ranking; who isn't in it has none. */
export function useOwnStanding(clubId: string | undefined, board: Leaderboard | undefined) {
  const { data: player } = useOwnPlayer()
  const own = useStanding(player, clubId)
  return own && { ...own, place: board?.own?.place }
}

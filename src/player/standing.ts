import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { useSite } from '@/core/site/site.ts'
import { unwrap } from '@/core/writing/write.ts'
import { globalRating, STARTING_RATING } from './global-rating.ts'
import type { Player } from './own-player.ts'

/** A person has one rating over all clubs, and one in each. */
export const GLOBAL_RATING = 'Global RPS'
export const CLUB_RATING = 'Club RPS'

interface Figures {
  elo_rating: number
  games_played: number
  wins: number
}

/** Every member has a row. It counts once he has played or was given a rating by hand. */
const hasPlayed = ({ games_played, elo_rating }: Figures) =>
  games_played > 0 || elo_rating !== STARTING_RATING

async function readInClub(playerId: string, clubId: string) {
  const figures = await unwrap(
    backendClient
      .from('club_ratings')
      .select('elo_rating, games_played, wins')
      .eq('player_id', playerId)
      .eq('clan_id', clubId)
      .maybeSingle(),
  )
  return figures && hasPlayed(figures) ? figures : null
}

async function readFigures(player: Player, clubId: string | undefined, isPortal: boolean) {
  const inClub = clubId ? await readInClub(player.id, clubId) : null
  if (inClub) return { ...inClub, isOverall: false }
  const [ranked] = await unwrap(backendClient.rpc('get_cross_rating', { p_player_id: player.id }))
  return {
    elo_rating: globalRating(player, ranked, isPortal),
    place: ranked?.place ?? undefined,
    isOverall: true,
  }
}

/**
 * A player with the figures that he has in a club. Without one, and who has not played there, has those over all clubs:
 * `isOverall` says so. Undefined until it is known which.
 */
export function useStanding(player: Player | undefined, clubId: string | undefined) {
  const { mode } = useSite()
  const isPortal = mode === 'aggregator'
  const {
    data: figures = { isOverall: true },
    isLoading,
    failureCount,
  } = useLiveQuery({
    queryKey: ['standing-of', player?.id, clubId, isPortal],
    queryFn: () => (player ? readFigures(player, clubId, isPortal) : Promise.reject()),
    enabled: Boolean(player),
    follows: clubId ? `club:${clubId}:rating` : `player:${player?.id}:results`,
    gatherMs: 2000,
  })
  if (!player || (isLoading && !failureCount)) return undefined
  const standing: Player & { place?: number; isOverall: boolean } = { ...player, ...figures }
  return { ...standing, ratingName: standing.isOverall ? GLOBAL_RATING : CLUB_RATING }
}

/** A player as one club, or all of them together, know him. */
export type Standing = NonNullable<ReturnType<typeof useStanding>>

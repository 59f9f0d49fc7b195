/** What everybody's rating is before the first game, in each club and over all clubs. */
export const STARTING_RATING = 100

/** What `get_cross_rating` tells of one player. */
interface Ranked {
  rating: number | null
  /** The public ones that he has played in. */
  clubs: unknown
}

/**
 * A person's rating over all clubs, as the ranking over the public ones has it. Somebody who has played only in hidden
 * clubs is not rated there: the platform then shows the rating of his own record, which the portal must not.
 */
export function globalRating(player: { elo_rating: number }, ranked: Ranked | undefined, isPortal: boolean) {
  const isRated = isPortal || (Array.isArray(ranked?.clubs) && ranked.clubs.length > 0)
  return (isRated ? ranked?.rating : null) ?? player.elo_rating
}

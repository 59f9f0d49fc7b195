/** Everybody's, in each club and over all of them, until he has played. */
export const STARTING_RATING = 100

/** What `get_cross_rating` tells of one player. */
interface Ranked {
  rating: number | null
  /** The public ones that he has played in. */
  clubs: unknown
}

/**
 * A person's rating over all clubs: that of the ranking over the public ones. Who has played in hidden clubs only is not rated
 * there; what his own record tells of them is no matter of the portal.
 */
export function globalRating(player: { elo_rating: number }, ranked: Ranked | undefined, isPortal: boolean) {
  const isRated = isPortal || (Array.isArray(ranked?.clubs) && ranked.clubs.length > 0)
  return (isRated ? ranked?.rating : null) ?? player.elo_rating
}

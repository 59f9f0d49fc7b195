import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { Player } from './own-player.ts'
import { type Rating, STARTING_RATING } from './ratings.ts'

async function readInClub(playerId: string, clubId: string) {
  const known = await unwrap(
    backendClient
      .from('club_ratings')
      .select('elo_rating, games_played, wins, rated_since')
      .eq('player_id', playerId)
      .eq('clan_id', clubId)
      .maybeSingle(),
  )
  if (!known) return null
  const { rated_since, ...figures } = known
  // Every member has a row. It counts once he has played, was given a rating by hand, or has begun anew.
  const isRated =
    figures.games_played || figures.elo_rating !== STARTING_RATING || rated_since !== '-infinity'
  return isRated ? figures : null
}

/**
 * A player with the figures that he has in a club. Without one, and who has not played there, has those over all clubs:
 * `rating` says so. Undefined until it is known which.
 */
export function useStanding(player: Player | undefined, clubId: string | undefined) {
  const {
    data: inClub,
    isLoading,
    failureCount,
  } = useLiveQuery({
    queryKey: ['standing-in-club', player?.id, clubId],
    queryFn: async () => (player && clubId ? readInClub(player.id, clubId) : null),
    enabled: Boolean(player && clubId),
    follows: `club:${clubId}:rating`,
    gatherMs: 2000,
  })
  if (!player || (isLoading && !failureCount)) return undefined
  const rating: Rating = inClub ? 'club' : 'earned'
  return { ...player, ...inClub, rating }
}

/** A player as one club, or all of them together, know him. */
export type Standing = NonNullable<ReturnType<typeof useStanding>>

import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { Player } from './own-player.ts'
import { type Rating, STARTING_RATING } from './ratings.ts'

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

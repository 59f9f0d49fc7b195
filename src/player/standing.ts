import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { Player } from './own-player.ts'

interface Figures {
  elo_rating: number
  games_played: number
  wins: number
}

/** Everybody begins with it. */
const FIRST_RATING = 100

/** Figures that were brought along count as played; a member's empty row does not. */
const hasPlayed = ({ games_played, elo_rating }: Figures) => games_played > 0 || elo_rating !== FIRST_RATING

async function readFigures(playerId: string, clubId: string): Promise<Figures | null> {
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
 * A player with the figures that he has in a club. Who has not played there keeps those over all clubs, and
 * `isOverall` says so. Undefined until it is known which.
 */
export function useStanding(player: Player | undefined, clubId: string | undefined) {
  const {
    data: figures,
    isLoading,
    failureCount,
  } = useLiveQuery({
    queryKey: ['club-figures-of', player?.id, clubId],
    queryFn: () => (player && clubId ? readFigures(player.id, clubId) : Promise.resolve(null)),
    enabled: Boolean(player && clubId),
    follows: `club:${clubId}:rating`,
    gatherMs: 2000,
  })
  if (!player || (isLoading && !failureCount)) return undefined
  return { ...player, ...figures, isOverall: Boolean(clubId && !figures) }
}

/** A player as one club, or all of them together, know him. */
export type Standing = NonNullable<ReturnType<typeof useStanding>>

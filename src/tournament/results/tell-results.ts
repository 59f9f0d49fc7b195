import { sendPersonalPushes } from '@/core/notifications/club-push.ts'
import type { ClubPushEvent } from '@/core/notifications/club-push-texts.ts'
import type { RatedResult } from './points.ts'

export interface EndedTournament {
  id: string
  name: string
  clan_id: string | null
}

/**
 * Tells each player of a club's tournament, or those named, his place, and his rating if it has moved. Nobody waits
 * for this.
 */
export async function tellResults(
  { id: tournamentId, name: tournamentName, clan_id }: EndedTournament,
  results: readonly RatedResult[],
  players?: ReadonlySet<string>,
) {
  if (!clan_id) return
  const news = results
    .filter(({ player_id }) => !players || players.has(player_id))
    .flatMap(({ player_id, position, elo_before, elo_after, elo_change }) => {
      const events: ClubPushEvent[] = [
        { event: 'tournament_results', position, totalPlayers: results.length },
        ...(elo_change
          ? [{ event: 'rating_change', ratingBefore: elo_before, ratingAfter: elo_after } as const]
          : []),
      ]
      return events.map((event) => ({
        playerId: player_id,
        event: { ...event, tournamentId, tournamentName },
      }))
    })
  await sendPersonalPushes(clan_id, news)
}

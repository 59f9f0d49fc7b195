import { type ClubPushEvent, sendClubPush } from '@/core/notifications/club-push.ts'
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
  tournament: EndedTournament,
  results: readonly RatedResult[],
  players?: ReadonlySet<string>,
) {
  const { id: tournamentId, name: tournamentName, clan_id } = tournament
  if (!clan_id) return
  for (const { player_id, position, elo_before, elo_after, elo_change } of results) {
    if (players && !players.has(player_id)) continue
    const tell = (event: ClubPushEvent) =>
      sendClubPush(clan_id, { ...event, tournamentId, tournamentName }, { targetPlayerIds: [player_id] })
    await tell({ event: 'tournament_results', position, totalPlayers: results.length })
    if (elo_change) await tell({ event: 'rating_change', ratingBefore: elo_before, ratingAfter: elo_after })
  }
}

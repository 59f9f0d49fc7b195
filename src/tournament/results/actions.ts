import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'
import { calculateRatings } from '../record/calculate-ratings.ts'
import { type EndingOptions, endAsAgreed } from '../seating/ending/end-as-agreed.tsx'
import type { ExplainedResult, RatedResult } from './points.ts'

interface Placed {
  player_id: string
  position: number | null
}

/**
 * A club's tournament is shown to everybody as soon as it has ended, and the server tells each player his result. The director
 * is asked first: undefined when it goes on.
 */
export function finishClubTournament({ id }: { id: string }, options?: EndingOptions) {
  const end = async (version?: string) => {
    const ended = { tournament_id: id, finish: true, publish: true, version }
    return (await calculateRatings<RatedResult>(ended)).results ?? []
  }
  return endAsAgreed(id, end, options)
}

/**
 * Counts the results of a finished tournament anew. Players hear of their first ones; `tells` says whether they also hear of
 * what has changed, or of nothing.
 */
export const recalculateTournament = (tournamentId: string, tells?: boolean) =>
  calculateRatings<RatedResult>({ tournament_id: tournamentId, tells })

/** The same for several tournaments of one club. */
export const recalculateTournaments = (tournamentIds: string[], preview: boolean) =>
  calculateRatings({ tournament_ids: tournamentIds, preview })

/** What a finished tournament's results are by today's rules, each with its reasons; nothing is stored. */
export const previewResults = async (tournamentId: string): Promise<ExplainedResult[]> =>
  (await calculateRatings<ExplainedResult>({ tournament_id: tournamentId, preview: true })).results ?? []

/** What the players of a finished tournament would get in other places. */
export async function previewPlaces(tournamentId: string, places: readonly Placed[]) {
  const { results = [] } = await calculateRatings<ExplainedResult>({
    tournament_id: tournamentId,
    results: places.map(({ player_id, position }) => ({ player_id, position })),
    preview: true,
  })
  return new Map(results.map(({ player_id, elo_change }) => [player_id, elo_change]))
}

/** The finished tournament that ended or was created last, of one club or of all; null when there is none. */
export async function findLatestFinished(clubId?: string, by: 'finished_at' | 'created_at' = 'finished_at') {
  const finished = backendClient
    .from('tournaments')
    .select('id, name')
    .in('status', ['finished', 'completed'])
    .order(by, { ascending: false, nullsFirst: false })
    .limit(1)
  return (await unwrap(clubId ? finished.eq('clan_id', clubId) : finished))[0] ?? null
}

/** Shows the results on the site. */
export const publishTournamentResults = ({ id, finished_at }: { id: string; finished_at: string | null }) =>
  changedRows(
    backendClient
      .from('tournaments')
      .update({ is_published: true, finished_at: finished_at ?? new Date(backendNow()).toISOString() })
      .eq('id', id),
    'Турнир не обновлён — возможно нет прав (RLS) или турнир не найден',
  )

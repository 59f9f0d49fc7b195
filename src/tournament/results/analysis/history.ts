/*
 * Reads up to 50 of the latest finished tournaments of one format and sums them up as their number
 * and average field. A failure is logged and turned into undefined, so callers must handle that
 * but need not catch anything.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { createLogger } from '@/core/logger.ts'
import { sum } from '@/core/sum.ts'
import { unwrap } from '@/core/writing/write.ts'
import type { Tournament } from '../../record/queries.ts'

const log = createLogger('TournamentAnalysis')

/** Enough to see how large such a field becomes. */
const MOST = 50

export interface History {
  tournaments: number
  averageField: number
}

/** What became of the last tournaments of a format. An analysis does without it. */
export async function loadHistoricalData(
  format: NonNullable<Tournament['tournament_format']>,
): Promise<History | undefined> {
  try {
    const tournaments = await unwrap(
      backendClient
        .from('tournaments')
        .select('id, entries:tournament_registrations(count)')
        .eq('tournament_format', format)
        .in('status', ['finished', 'completed'])
        .order('finished_at', { ascending: false, nullsFirst: false })
        .limit(MOST),
    )
    // The embedded count arrives as a list with one row; a missing row counts as no entries.
    const entries = sum(tournaments.map((one) => one.entries[0]?.count ?? 0))
    // With no tournaments the divisor becomes 1, so the average is 0 and not NaN.
    return {
      tournaments: tournaments.length,
      averageField: Math.round(entries / (tournaments.length || 1)),
    }
  } catch (error) {
    log.error('Error loading historical data:', error)
    return undefined
  }
}

import { invokeEdgeFunctionWithRetry } from '@/core/backend/functions.ts'
import { Refused } from '@/core/writing/write.ts'

interface Counted<Result> {
  /** The winner first; only of a single tournament. */
  results?: Result[]
  changed_results: number
  changed_players: string[]
}

/** Calls the backend's rating function: see `calculate-elo` for what it takes. */
export async function calculateRatings<Result>(request: object): Promise<Counted<Result>> {
  const { data, error } = await invokeEdgeFunctionWithRetry<Counted<Result> & { error?: string }>(
    'calculate-elo',
    request,
  )
  if (typeof data?.error === 'string') throw new Refused(data.error)
  if (error || !data) throw error
  return data
}

/**
 * Ends a tournament: places, results and ratings are stored together or not at all, and doing it again changes
 * nothing.
 */
export const finishTournament = (id: string) => calculateRatings({ tournament_id: id, finish: true })

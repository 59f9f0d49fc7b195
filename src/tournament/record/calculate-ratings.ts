import { callFunction } from '@/core/backend/call-function.ts'

interface Counted<Result> {
  /** The winner first; only of a single tournament. */
  results?: Result[]
  changed_results: number
  changed_players: string[]
  /** Where two players have the same place. */
  disputed_tournaments: string[]
}

/** Calls the backend's rating function: see `calculate-elo` for what it takes. */
export const calculateRatings = <Result>(request: object) =>
  callFunction<Counted<Result>>('calculate-elo', request, { retries: 2 })

/**
 * Ends a tournament: places, results and ratings are stored together or not at all, and doing it again changes
 * nothing. `version` is what the director has agreed to.
 */
export const finishTournament = (id: string, version?: string) =>
  calculateRatings({ tournament_id: id, finish: true, version })

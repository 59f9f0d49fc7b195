import { STARTING_RATING } from '@/player/global-rating.ts'

interface StoredResult {
  elo_change: number | null
  created_at: string
}

const MONTHS_PER_STEP = 3

/** A result counts in full for three calendar months and loses a quarter with every further three. */
export function getRatingDecayWeight(date: string | Date, now: Date): number {
  const then = new Date(date)
  const months = (now.getFullYear() - then.getFullYear()) * 12 + now.getMonth() - then.getMonth()
  return Math.min(1, Math.max(0, 1 - Math.floor(months / MONTHS_PER_STEP) / 4))
}

/** A player's rating over all clubs, from his best results of the last twelve months. Newest results first. */
export function computeGlobalRps(
  results: StoredResult[],
  now: Date,
  { topN = 10, baseRating = STARTING_RATING } = {},
) {
  const best = results
    .map((result) => {
      const change = result.elo_change ?? 0
      const weight = getRatingDecayWeight(result.created_at, now)
      return { change, weight, weighted: change * weight }
    })
    .filter((result) => result.weight > 0)
    .sort((a, b) => b.weighted - a.weighted)
    .slice(0, topN)
  const total = best.reduce((sum, result) => sum + result.weighted, 0)
  return {
    globalRps: Math.max(0, Math.round(baseRating + total)),
    qualifyingResults: best.length,
    bestResult: best[0]?.change ?? 0,
    weightedTotal: Math.round(total * 10) / 10,
  }
}

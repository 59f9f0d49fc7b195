import { sum } from '@/core/sum.ts'

export interface PayoutPlace {
  /** Finishing place, 1 for the winner. */
  place: number
  /** Share of the prize pool in per cent. */
  percentage: number
}

/** How many places are paid from a number of entrants on. */
const PAID_PLACES: readonly (readonly [entrants: number, places: number])[] = [
  [500, 63],
  [300, 36],
  [200, 27],
  [150, 22],
  [120, 18],
  [100, 15],
  [81, 12],
  [72, 10],
  [63, 9],
  [54, 8],
  [45, 7],
  [36, 6],
  [27, 5],
  [18, 4],
  [7, 3],
  [2, 2],
]

const PAYOUT_PERCENTAGE_TABLES: Readonly<Record<number, readonly number[]>> = {
  1: [100],
  2: [65, 35],
  3: [50, 30, 20],
  4: [40, 27, 19, 14],
  5: [36, 25, 17.5, 12.8, 8.7],
  6: [33, 22.5, 16, 12, 9, 7.5],
  7: [31, 21, 15, 11, 8.5, 7, 6.5],
  8: [29.5, 19.5, 14.5, 10.5, 8, 6.5, 5.8, 5.7],
  9: [28, 18.5, 13.5, 10, 7.5, 6.5, 5.8, 5.2, 5],
  10: [27, 17.5, 13, 9.5, 7.5, 6.5, 5.5, 5, 4.5, 4],
  12: [25.5, 16, 12, 9, 7, 5.8, 5, 4.5, 4, 3.7, 3.7, 3.8],
}

export function getPaidPlacesCount(entrants: number): number {
  if (entrants >= 1000) return Math.min(150, Math.floor(entrants / 10))
  return PAID_PLACES.find(([from]) => entrants >= from)?.[1] ?? 0
}

const oneDecimal = (value: number) => Math.round(value * 10) / 10

/** Shares that fall from place to place, and ever more slowly, down to a floor that every place is left. */
function decayingPercentages(places: number): number[] {
  const floor = places > 50 ? 0.5 : 1
  const shares = [Math.max(18, 30 - (places - 10) * 0.5)]
  let budget = 100 - sum(shares)
  for (let index = 1; index < places; index++) {
    const previous = shares.at(-1) ?? 0
    const wished = Math.max(floor, previous * (0.65 + (index / places) * 0.15))
    const share = Math.min(wished, budget - floor * (places - index - 1))
    shares.push(share)
    budget -= share
  }
  const total = sum(shares)
  const rounded = shares.map((share) => oneDecimal((share / total) * 100))
  const rest = oneDecimal(100 - sum(rounded))
  return rounded.map((share, index) => (index === places - 1 ? oneDecimal(share + rest) : share))
}

/** Percentages for a number of paid places, the winner's first; together 100. The list is the caller's own. */
export function getPayoutPercentages(places: number): number[] {
  if (places <= 0) return []
  const table = PAYOUT_PERCENTAGE_TABLES[places]
  return table ? [...table] : decayingPercentages(places)
}

/**
 * The payout table of a field. A tournament without a table of its own is paid by the one for its entrants;
 * a number of places asked for is kept, up to the number of entrants.
 */
export function buildPayoutStructure(entrants: number, places = getPaidPlacesCount(entrants)): PayoutPlace[] {
  const paid = Math.max(0, Math.min(places, entrants))
  return getPayoutPercentages(paid).map((percentage, index) => ({ place: index + 1, percentage }))
}

/** The shares of the default table, the winner's first. */
export const defaultPayoutPercentages = (entrants: number) =>
  buildPayoutStructure(entrants).map((row) => row.percentage)

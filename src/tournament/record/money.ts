import { sum } from '@/core/sum.ts'
import {
  addonCount,
  addonFee,
  type EntryCounters,
  entryFee,
  type FeeColumns,
  reentryCount,
  reentryFee,
} from './fields.ts'

type Entries = readonly EntryCounters[]

/** Unless the administrators have set another rate. */
export const POINTS_PER_ROUBLE = 0.1

/** Roubles that a player has paid for his entry, re-entries and add-ons. */
export const entryMoney = (tournament: FeeColumns, entry: EntryCounters) =>
  entryFee(tournament) +
  reentryCount(entry) * reentryFee(tournament) +
  addonCount(entry) * addonFee(tournament)

/** Roubles that all have paid, by what they paid for. Who is out has paid too. */
export function entryRevenue(tournament: FeeColumns, entries: Entries) {
  const revenue = {
    entries: entries.length * entryFee(tournament),
    reentries: sum(entries.map(reentryCount)) * reentryFee(tournament),
    addons: sum(entries.map(addonCount)) * addonFee(tournament),
  }
  return { ...revenue, total: revenue.entries + revenue.reentries + revenue.addons }
}

/** What is rounded to whole points. Screens ask for different steps, so their figures differ by a few points. */
export type PoolRounding =
  /** Entries, re-entries and add-ons, each to the nearest point. */
  | 'each part'
  /** What each player has paid, downwards. */
  | 'each entry down'
  | 'total down'
  | 'total'
  | 'none'

/** The points that a tournament is played for. `coefficient` is points per rouble. */
export function rpsPool(
  tournament: FeeColumns,
  entries: Entries,
  rounding: PoolRounding,
  coefficient = POINTS_PER_ROUBLE,
): number {
  const { total, ...parts } = entryRevenue(tournament, entries)
  // 100 roubles at 0.29 are 29 points, though the machine makes 28.99… of them.
  const pointsFor = (roubles: number) => Number((roubles * coefficient).toFixed(6))
  switch (rounding) {
    case 'each part':
      return sum(Object.values(parts).map((roubles) => Math.round(pointsFor(roubles))))
    case 'each entry down':
      return sum(entries.map((entry) => Math.floor(pointsFor(entryMoney(tournament, entry)))))
    case 'total down':
      return Math.floor(pointsFor(total))
    case 'total':
      return Math.round(pointsFor(total))
    case 'none':
      return pointsFor(total)
  }
}

/** What a percentage of the pool is worth. 8.7 % of 3000 are 261, though the machine makes 260.99… of them. */
export const shareOfPool = (pool: number, percentage: number) =>
  Math.floor(Number(((pool * percentage) / 100).toFixed(6)))

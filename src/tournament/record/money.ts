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

/** How much was sold; for lists of tournaments the database adds it up. */
export interface EntryCounts {
  entries: number
  reentries: number
  additional_sets: number
}

export const countEntries = (entries: Entries): EntryCounts => ({
  entries: entries.length,
  reentries: sum(entries.map(reentryCount)),
  additional_sets: sum(entries.map(addonCount)),
})

/** Roubles that all have paid, by what they paid for. Who is out has paid too. */
export function revenueOf(tournament: FeeColumns, counts: EntryCounts) {
  const revenue = {
    entries: counts.entries * entryFee(tournament),
    reentries: counts.reentries * reentryFee(tournament),
    addons: counts.additional_sets * addonFee(tournament),
  }
  return { ...revenue, total: revenue.entries + revenue.reentries + revenue.addons }
}

export const entryRevenue = (tournament: FeeColumns, entries: Entries) =>
  revenueOf(tournament, countEntries(entries))

/** Not rounded, but 100 roubles at 0.29 are 29 points, though the machine makes 28.99… of them. */
export const pointsFor = (roubles: number, coefficient = POINTS_PER_ROUBLE) =>
  Number((roubles * coefficient).toFixed(6))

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
  const points = (roubles: number) => pointsFor(roubles, coefficient)
  switch (rounding) {
    case 'each part':
      return sum(Object.values(parts).map((roubles) => Math.round(points(roubles))))
    case 'each entry down':
      return sum(entries.map((entry) => Math.floor(points(entryMoney(tournament, entry)))))
    case 'total down':
      return Math.floor(points(total))
    case 'total':
      return Math.round(points(total))
    case 'none':
      return points(total)
  }
}

/** What a percentage of the pool is worth. 8.7 % of 3000 are 261, though the machine makes 260.99… of them. */
export const shareOfPool = (pool: number, percentage: number) =>
  Math.floor(Number(((pool * percentage) / 100).toFixed(6)))

export const formatRps = (points: number) => `${points.toLocaleString('ru-RU')} RPS`

import { sum } from '@/core/sum.ts'
import { formatNumber } from '@/ui/text/format.ts'
import {
  addonCount,
  addonFee,
  type EntryCounters,
  entryFee,
  type FeeColumns,
  type PaidByTicket,
  reentryCount,
  reentryFee,
} from './fields.ts'

type Entries = readonly EntryCounters[]
type PaidEntries = readonly (EntryCounters & PaidByTicket)[]

/** Unless the administrators have set another rate. */
export const POINTS_PER_ROUBLE = 0.1

/** What an entry costs in roubles, with its re-entries and add-ons. */
const entryWorth = (tournament: FeeColumns, entry: EntryCounters) =>
  entryFee(tournament) +
  reentryCount(entry) * reentryFee(tournament) +
  addonCount(entry) * addonFee(tournament)

/** Roubles that a player has paid for it. */
export const entryMoney = (tournament: FeeColumns, entry: EntryCounters & PaidByTicket) =>
  entryWorth(tournament, entry) - (entry.ticket_id ? entryFee(tournament) : 0)

/** How much was sold. */
export interface EntryCounts {
  entries: number
  reentries: number
  additional_sets: number
  /** Entries that a ticket has paid for. */
  tickets: number
}

/** As the database adds it up for lists of tournaments, with the points that the paid places share. */
export interface FieldCounts extends EntryCounts {
  rps_pool: number
}

/** Nobody has entered. */
export const NO_ENTRIES: FieldCounts = {
  entries: 0,
  reentries: 0,
  additional_sets: 0,
  tickets: 0,
  rps_pool: 0,
}

export const countEntries = (entries: PaidEntries): EntryCounts => ({
  entries: entries.length,
  reentries: sum(entries.map(reentryCount)),
  additional_sets: sum(entries.map(addonCount)),
  tickets: entries.filter(({ ticket_id }) => ticket_id).length,
})

/** Roubles that all have paid, by what they paid for. Who is out has paid too; a ticket brings no money. */
export function revenueOf(tournament: FeeColumns, counts: EntryCounts) {
  const revenue = {
    entries: (counts.entries - counts.tickets) * entryFee(tournament),
    reentries: counts.reentries * reentryFee(tournament),
    addons: counts.additional_sets * addonFee(tournament),
  }
  return { ...revenue, total: revenue.entries + revenue.reentries + revenue.addons }
}

export const entryRevenue = (tournament: FeeColumns, entries: PaidEntries) =>
  revenueOf(tournament, countEntries(entries))

/** Not rounded, but 100 roubles at 0.29 are 29 points, though the machine makes 28.99… of them. */
const pointsFor = (roubles: number, pointsPerRouble: number) => Number((roubles * pointsPerRouble).toFixed(6))

/** What an amount is in whole points. */
export const rublesToRps = (roubles: number, pointsPerRouble: number) =>
  Math.round(pointsFor(roubles, pointsPerRouble))

/**
 * The points that the paid places of a tournament share: what each entry costs, in whole points. The database
 * counts them alike for lists of tournaments (`rps_pool`). `usePointsPerRouble` knows the rate.
 */
export const calculateRpsPool = (tournament: FeeColumns, entries: Entries, pointsPerRouble: number) =>
  sum(entries.map((entry) => Math.floor(pointsFor(entryWorth(tournament, entry), pointsPerRouble))))

/** What the pool is made of, each part cut down by itself: together they may differ from it by a few points. */
export function poolParts(tournament: FeeColumns, entries: Entries, pointsPerRouble: number) {
  const points = (count: number, fee: number) => Math.floor(pointsFor(count * fee, pointsPerRouble))
  return {
    entries: points(entries.length, entryFee(tournament)),
    reentries: points(sum(entries.map(reentryCount)), reentryFee(tournament)),
    addons: points(sum(entries.map(addonCount)), addonFee(tournament)),
  }
}

/**
 * What each percentage of a pool is worth in whole roubles or points; what rounding leaves over is nobody's. There is only one
 * pool: where the percentages make more than 100 together, each is its part of their sum.
 */
export function sharePool(pool: number, percentages: readonly number[]): number[] {
  const whole = Math.max(100, sum(percentages))
  // 8.7 % of 3000 are 261, though the machine makes 260.99… of them.
  return percentages.map((percentage) => Math.floor(Number(((pool * percentage) / whole).toFixed(6))))
}

/** The unit stays on the number's line. */
export const formatRps = (points: number | null | undefined) => `${formatNumber(points)}\u00A0RPS`

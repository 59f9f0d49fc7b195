import { sum } from '@/core/sum.ts'
import { formatNumber } from '@/ui/text/format.ts'
import {
  addonCount,
  addonFee,
  entryFee,
  type FeeColumns,
  type PaidByTicket,
  reentryCount,
  reentryFee,
  type SoldEntry,
  termOf,
  termsOf,
} from './fields.ts'

type Entries = readonly SoldEntry[]
export type PaidEntry = SoldEntry & PaidByTicket

/** Unless the administrators have set another rate. */
export const POINTS_PER_ROUBLE = 0.1

/** What an entry cost in roubles, with each of its re-entries and add-ons: the price of the moment in which it was sold. */
export const pricesOf = (tournament: FeeColumns, entry: SoldEntry) => ({
  entry: termOf(entry, 'participation_fee', entryFee(tournament)),
  reentries: termsOf(entry, 'reentry_fee', reentryCount(entry), reentryFee(tournament)),
  addons: termsOf(entry, 'additional_fee', addonCount(entry), addonFee(tournament)),
})

function entryWorth(tournament: FeeColumns, sold: SoldEntry) {
  const { entry, reentries, addons } = pricesOf(tournament, sold)
  return entry + sum(reentries) + sum(addons)
}

/** Roubles that a player has paid for it. */
export const entryMoney = (tournament: FeeColumns, entry: PaidEntry) =>
  entryWorth(tournament, entry) - (entry.ticket_id ? pricesOf(tournament, entry).entry : 0)

/** How much was sold, and the roubles that were paid for it. Who is out has paid too; a ticket brings no money. */
export interface EntryCounts {
  entries: number
  reentries: number
  additional_sets: number
  /** Entries that a ticket has paid for. */
  tickets: number
  entry_money: number
  reentry_money: number
  addon_money: number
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
  entry_money: 0,
  reentry_money: 0,
  addon_money: 0,
  rps_pool: 0,
}

export function countEntries(tournament: FeeColumns, entries: readonly PaidEntry[]): EntryCounts {
  const prices = entries.map((entry) => pricesOf(tournament, entry))
  return {
    entries: entries.length,
    reentries: sum(entries.map(reentryCount)),
    additional_sets: sum(entries.map(addonCount)),
    tickets: entries.filter(({ ticket_id }) => ticket_id).length,
    entry_money: sum(prices.flatMap(({ entry }, index) => (entries[index]?.ticket_id ? [] : entry))),
    reentry_money: sum(prices.flatMap(({ reentries }) => reentries)),
    addon_money: sum(prices.flatMap(({ addons }) => addons)),
  }
}

/** Roubles that all have paid, by what they paid for. */
export const revenueOf = ({ entry_money, reentry_money, addon_money }: EntryCounts) => ({
  entries: entry_money,
  reentries: reentry_money,
  addons: addon_money,
  total: entry_money + reentry_money + addon_money,
})

export const entryRevenue = (tournament: FeeColumns, entries: readonly PaidEntry[]) =>
  revenueOf(countEntries(tournament, entries))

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
  const prices = entries.map((entry) => pricesOf(tournament, entry))
  const points = (part: keyof (typeof prices)[number]) =>
    Math.floor(pointsFor(sum(prices.flatMap((price) => price[part])), pointsPerRouble))
  return { entries: points('entry'), reentries: points('reentries'), addons: points('addons') }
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

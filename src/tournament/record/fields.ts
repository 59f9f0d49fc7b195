import type { Json } from '@/core/backend/database.types.ts'

type Figure = number | null | undefined

/** Rows from before the present columns hold their figures in the older ones, which nothing writes any more. */
const presentOr = (present: Figure, older: Figure) => present || older || 0

export interface FeeColumns {
  participation_fee?: Figure
  reentry_fee?: Figure
  additional_fee?: Figure
  buy_in?: Figure
  rebuy_cost?: Figure
  addon_cost?: Figure
}

export const entryFee = (row: Pick<FeeColumns, 'participation_fee' | 'buy_in'>) =>
  presentOr(row.participation_fee, row.buy_in)
export const reentryFee = (row: Pick<FeeColumns, 'reentry_fee' | 'rebuy_cost'>) =>
  presentOr(row.reentry_fee, row.rebuy_cost)
export const addonFee = (row: Pick<FeeColumns, 'additional_fee' | 'addon_cost'>) =>
  presentOr(row.additional_fee, row.addon_cost)

/** Chips that one re-entry brings; 0 when the tournament has none. */
export const reentryChips = (row: { reentry_chips?: Figure; rebuy_chips?: Figure }) =>
  presentOr(row.reentry_chips, row.rebuy_chips)
export const addonChips = (row: { additional_chips?: Figure; addon_chips?: Figure }) =>
  presentOr(row.additional_chips, row.addon_chips)

interface ChipColumns {
  starting_chips: number
  reentry_chips: Figure
  additional_chips: Figure
  rebuy_chips?: Figure
  addon_chips?: Figure
}

/**
 * The platform's director may add entries that a tournament doesn't offer: they bring a starting stack, as nobody comes back
 * without chips.
 */
export const withEntryChips = <T extends ChipColumns>(tournament: T): T => ({
  ...tournament,
  reentry_chips: reentryChips(tournament) || tournament.starting_chips,
  additional_chips: addonChips(tournament) || tournament.starting_chips,
})

/** The last level of re-entries and late registration, 0 when none is set. */
export const lastReentryLevel = (row: { reentry_end_level?: Figure; rebuy_end_level?: Figure }) =>
  presentOr(row.reentry_end_level, row.rebuy_end_level)
export const lastAddonLevel = (row: { additional_level?: Figure; addon_level?: Figure }) =>
  presentOr(row.additional_level, row.addon_level)

export interface EntryCounters {
  reentries?: Figure
  additional_sets?: Figure
  rebuys?: Figure
  addons?: Figure
}

/** The ticket that has paid the fee in place of money. */
export interface PaidByTicket {
  ticket_id: string | null
}

/** What a tournament asks or gives for the things that it sells. */
export interface Terms {
  participation_fee: number
  starting_chips: number
  reentry_fee: number
  reentry_chips: number
  additional_fee: number
  additional_chips: number
}

/** What an entry has bought before the tournament's terms changed keeps them: listed by column, in the order of selling. */
export interface SoldEntry extends EntryCounters {
  earlier_terms: Json
}

/** What each of so many sold things cost, or brought, in the order of selling. */
export const termsOf = (
  { earlier_terms }: Pick<SoldEntry, 'earlier_terms'>,
  term: keyof Terms,
  sold: number,
  present: number,
): number[] => {
  const listed = (earlier_terms as { [term in keyof Terms]?: number[] } | null)?.[term]
  return Array.from({ length: sold }, (_, index) => listed?.[index] ?? present)
}

/** The same of what each entry has once: its fee and its starting stack. */
export const termOf = (
  entry: Pick<SoldEntry, 'earlier_terms'>,
  term: 'participation_fee' | 'starting_chips',
  present: number,
) => termsOf(entry, term, 1, present)[0] ?? present

/** Re-entries that an entrant has taken. */
export const reentryCount = (row: Pick<EntryCounters, 'reentries' | 'rebuys'>) =>
  presentOr(row.reentries, row.rebuys)
export const addonCount = (row: Pick<EntryCounters, 'additional_sets' | 'addons'>) =>
  presentOr(row.additional_sets, row.addons)

/** Places left in the field. A tournament without a limit always has some. */
export const freePlaces = (tournament: { max_players?: Figure }, registered: number) =>
  tournament.max_players ? Math.max(0, tournament.max_players - registered) : Number.POSITIVE_INFINITY

import { groupBy } from '@/core/group-by.ts'
import { sum } from '@/core/sum.ts'
import type { FeeColumns } from '../../record/fields.ts'
import { countEntries, type PaidEntry, revenueOf } from '../../record/money.ts'
import { sortByChips, sortByPlace } from '../ending/places.ts'
import { getTableNumber } from '../seats/seats.ts'
import { isInPlay, type PendingRequests } from './entries.ts'

type Entry = PendingRequests &
  PaidEntry & {
    status: string
    chips: number | null
    final_position: number | null
    player?: { name: string } | null
  }

const nameOf = ({ player }: { player?: { name: string } | null }) => player?.name ?? ''

export const sortByName = <T extends { player?: { name: string } | null }>(entries: T[]) =>
  entries.toSorted((a, b) => nameOf(a).localeCompare(nameOf(b), 'ru', { numeric: true }))

/** A tournament's entries as its screens list them. */
export const groupEntries = <T extends Entry>(entries: T[]) => ({
  registered: entries.filter((entry) => entry.status === 'registered'),
  playing: entries.filter(isInPlay),
  /** The best place first. */
  eliminated: sortByPlace(entries.filter((entry) => entry.status === 'eliminated')),
})

/** Counts, roubles and chips. Every entry has paid, also of those who are out: with money or with a ticket. */
export function getEntryFigures(entries: Entry[], tournament: FeeColumns) {
  const playing = entries.filter(isInPlay)
  const chips = sum(playing.map((entry) => entry.chips ?? 0))
  const counts = countEntries(tournament, entries)
  return {
    entries: counts.entries,
    playing: playing.length,
    reentries: counts.reentries,
    addons: counts.additional_sets,
    tickets: counts.tickets,
    fees: revenueOf(counts),
    chips,
    averageStack: playing.length ? Math.round(chips / playing.length) : 0,
  }
}

/** The largest stack and, with two players or more, the smallest. */
export function getStackExtremes<T extends Entry>(entries: T[]): { leader?: T; shortest?: T } {
  const byChips = sortByChips(entries.filter(isInPlay))
  return { leader: byChips[0], shortest: byChips.length > 1 ? byChips.at(-1) : undefined }
}

interface Seated {
  seat_number: number | null
}

/** In the order of the seats, for somebody who walks through the hall; who has none comes last. */
function sortBySeat<T extends Seated>(entries: T[]) {
  const seatOf = (entry: T) => entry.seat_number || Number.POSITIVE_INFINITY
  return entries.toSorted((a, b) => seatOf(a) - seatOf(b) || 0)
}

/** Table by table; who has no seat stands in the last group. */
export const groupByTable = <T extends Seated>(entries: T[], playersPerTable?: number) =>
  [
    ...groupBy(sortBySeat(entries), ({ seat_number }) =>
      seat_number ? getTableNumber(seat_number, playersPerTable) : null,
    ),
  ].map(([table, entries]) => ({ table, entries }))

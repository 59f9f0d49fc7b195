import { type EntryChange, isInPlay, RESTORED } from '../entries/entries.ts'
import { spreadEvenly } from '../seats/spread.ts'

export interface PlacedEntry {
  id: string
  status: string
  chips: number | null
  final_position: number | null
  eliminated_at: string | null
  position?: number | null
  /** Of somebody whose elimination was undone: when he had gone out, and when he was back. */
  was_out_at?: string | null
  back_at?: string | null
  /** What he had when he went out, and who got it. Only this device knows it, until the backend has answered. */
  behind?: { chips: number; seat_number: number | null; heirs: string[] }
}

type Places = Pick<PlacedEntry, 'final_position' | 'position'>

export const getPlace = (entry: Places) => entry.final_position || entry.position || null

/** From the winner on, or from the first one out; who has no place comes last either way. */
export function sortByPlace<T extends Places>(entries: T[], from: 'winner' | 'first out' = 'winner'): T[] {
  const rank = (entry: T) => {
    const place = getPlace(entry)
    return place === null ? Number.MAX_SAFE_INTEGER : from === 'winner' ? place : -place
  }
  return [...entries].sort((a, b) => rank(a) - rank(b))
}

export const sortByChips = <T extends { chips: number | null }>(entries: T[]) =>
  [...entries].sort((a, b) => (b.chips ?? 0) - (a.chips ?? 0))

const isOut = (entry: { status: string }) => entry.status === 'eliminated'
const outSince = ({ eliminated_at }: PlacedEntry) => (eliminated_at ? Date.parse(eliminated_at) : 0)

/** What to write, by entry. */
export type EntryChanges = Map<string, EntryChange & Pick<PlacedEntry, 'behind' | 'was_out_at' | 'back_at'>>

export const withEntryChanges = <T extends { id: string }>(entries: T[], changes: EntryChanges): T[] =>
  entries.map((entry) => ({ ...entry, ...changes.get(entry.id) }))

/**
 * Places in the order in which the players went out; who is in play has none yet, except the last
 * one left. Somebody who comes late or comes back moves those who are out down by one.
 */
export function recomputePlaces(entries: PlacedEntry[]): EntryChanges {
  const lastOutFirst = sortByPlace(entries.filter(isOut)).sort((a, b) => outSince(b) - outSince(a))
  const playing = entries.filter(isInPlay)
  const changes: EntryChanges = new Map()
  for (const entry of playing) changes.set(entry.id, { final_position: playing.length === 1 ? 1 : null })
  for (const [index, entry] of lastOutFirst.entries())
    changes.set(entry.id, { final_position: playing.length + index + 1 })
  return changes
}

/**
 * A player goes out and the others share his chips equally. The backend does the same: this is for
 * showing it at once, and for devices without a connection.
 */
export function eliminate<T extends PlacedEntry & { seat_number: number | null }>(
  entries: T[],
  id: string,
  at: string,
): T[] {
  const leaving = entries.find((entry) => entry.id === id && isInPlay(entry))
  if (!leaving) return entries
  const heirs = sortByChips(entries.filter((entry) => isInPlay(entry) && entry !== leaving))
  const shares = spreadEvenly(leaving.chips ?? 0, heirs.length)
  const changes: EntryChanges = new Map(
    heirs.map((heir, index) => [heir.id, { chips: (heir.chips ?? 0) + (shares[index] ?? 0) }]),
  )
  changes.set(id, {
    status: 'eliminated',
    ...(heirs.length && { chips: 0 }),
    seat_number: null,
    eliminated_at: at,
    behind: {
      chips: heirs.length ? (leaving.chips ?? 0) : 0,
      seat_number: leaving.seat_number,
      heirs: heirs.map((heir) => heir.id),
    },
  })
  const after = withEntryChanges(entries, changes)
  return withEntryChanges(after, recomputePlaces(after))
}

/** A mistaken elimination is undone: the others give back what they got of him, and he sits where he sat. */
export function restore<T extends PlacedEntry>(entries: T[], id: string, at: string): T[] {
  const returning = entries.find((entry) => entry.id === id && isOut(entry))
  if (!returning) return entries
  const { chips, seat_number, heirs: known } = returning.behind ?? { chips: 0, seat_number: null, heirs: [] }
  const heirs = sortByChips(entries.filter((entry) => isInPlay(entry) && known.includes(entry.id)))
  const shares = spreadEvenly(chips, heirs.length)
  // If nobody has gone out after him, an earlier return is still in question.
  const isLast = entries.every((entry) => outSince(entry) <= outSince(returning))
  const changes: EntryChanges = new Map(
    heirs.map((heir, index) => [heir.id, { chips: Math.max(0, (heir.chips ?? 0) - (shares[index] ?? 0)) }]),
  )
  changes.set(id, {
    ...RESTORED,
    chips: (returning.chips ?? 0) + chips,
    seat_number,
    ...(!(returning.was_out_at && isLast) && { was_out_at: returning.eliminated_at, back_at: at }),
    behind: undefined,
  })
  const after = withEntryChanges(entries, changes)
  return withEntryChanges(after, recomputePlaces(after))
}

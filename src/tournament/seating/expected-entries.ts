import { backendNow } from '@/core/backend/backend-time.ts'
import type { Database, Json } from '@/core/backend/database.types.ts'
import type { WaitingChange } from '@/core/writing/device-queue.ts'
import { type ExpectedChange, expectChange } from '@/core/writing/expected-changes.ts'
import { isStill, type SentChange } from './decisions.ts'
import { type EntryChanges, eliminate, recomputePlaces, restore, withEntryChanges } from './ending/places.ts'
import { type Entry, entriesKey } from './queries.ts'
import { type SeatChange, withSeatChanges } from './seats/seating.ts'

type Procedures = Database['public']['Functions']
export type ArgsOf<Name extends keyof Procedures> = Omit<
  Procedures[Name]['Args'],
  'p_tournament_id' | 'p_key'
>

function withSentChanges(entries: Entry[], sent: SentChange[]) {
  const shown = new Map(entries.map((entry) => [entry.id, entry]))
  const changes: EntryChanges = new Map()
  for (const change of sent) {
    const entry = shown.get(change.id)
    if (!entry || !isStill(entry, change.seen)) continue
    const chips = Math.max(0, (change.changes.chips ?? entry.chips) + (change.gained ?? 0))
    const isCount = change.changes.chips !== undefined && !change.changes.status
    // As the backend does, so that none is counted by its older column.
    const { reentries: rebuys = entry.rebuys, additional_sets: addons = entry.addons } = change.changes
    const counted = { rebuys, addons, ...(isCount && { counted_chips: chips }) }
    changes.set(entry.id, { ...change.changes, chips, ...counted })
  }
  const after = withEntryChanges(entries, changes)
  return sent.some((change) => change.changes.status)
    ? withEntryChanges(after, recomputePlaces(after))
    : after
}

/**
 * Procedures that change entries also when they come late, each with what it will make of the entries on screen.
 * What is stored already, or what somebody else has changed since, stays as it is.
 */
const EXPECTED = {
  change_entries: (entries, { p_changes }) => withSentChanges(entries, p_changes as unknown as SentChange[]),

  eliminate_player(entries, { p_player_id, p_reentries, p_gone_at }) {
    const entry = entries.find(({ player_id }) => player_id === p_player_id)
    if (!entry || entry.reentries !== (p_reentries ?? entry.reentries)) return entries
    return eliminate(entries, entry.id, p_gone_at ?? new Date(backendNow()).toISOString())
  },

  restore_player(entries, { p_player_id }) {
    const entry = entries.find(({ player_id }) => player_id === p_player_id)
    return entry ? restore(entries, entry.id, new Date(backendNow()).toISOString()) : entries
  },

  move_player_seat: (entries, { p_player_id, p_seat_number = null }) =>
    withSeatChanges(entries, [{ player_id: p_player_id, seat_number: p_seat_number }]),

  assign_tournament_seats: (entries, { p_seats }) =>
    withSeatChanges(entries, p_seats as unknown as SeatChange[]),
} satisfies { [Name in keyof Procedures]?: (entries: Entry[], args: ArgsOf<Name>) => Entry[] }

export type LateProcedure = keyof typeof EXPECTED

/** What a change of entries will make of those on screen, also after the page was loaded anew. */
export function expectEntries(
  { tournament_id, action, payload }: Pick<WaitingChange, 'tournament_id' | 'action' | 'payload'>,
  ids?: readonly string[],
): ExpectedChange[] {
  const apply = EXPECTED[action as LateProcedure] as
    | ((entries: Entry[], args: { [field: string]: Json | undefined }) => Entry[])
    | undefined
  if (!apply) return []
  return [expectChange<Entry[]>(entriesKey(tournament_id), (entries) => apply(entries, payload), ids)]
}

import {
  answersRequest,
  changeEntry,
  chipsOf,
  confirmEntry,
  type EntryChange,
  type EntryOperation,
} from './entries/entries.ts'
import type { Knocker } from './knockouts/knockouts.ts'
import type { Entry } from './queries.ts'

/** A change as it was decided on what the screen shows. If another director was faster, it changes nothing. */
export interface Decision {
  entry: Entry
  change: EntryChange
  /** Columns that must still be as shown. */
  seen: readonly (keyof Entry)[]
  /** The stack grew by so many chips; without it, `change.chips` is a counted stack. */
  gained?: number
  knocker?: Knocker
  /** Undoes an earlier decision, with all that had come of it. */
  isUndo?: true
}

/** One of `change_entries`: columns as they were seen, columns to write, and chips on top of the stack. */
export interface SentChange {
  id: string
  seen: Partial<Entry>
  changes: EntryChange
  gained?: number
  knocker_id?: string
  is_undo?: boolean
  /** Comes with what has waited on the device: whoever bought something may have gone out elsewhere meanwhile. */
  made_at?: string
}

const ENTRIES_SEEN = ['status', 'reentries', 'additional_sets'] as const
/** What is sent along with a decision: columns as the screen showed them. */
export const asSeen = (entry: Entry, columns: readonly (keyof Entry)[] = ENTRIES_SEEN): Partial<Entry> =>
  Object.fromEntries(columns.map((column) => [column, entry[column]]))

export const isStill = (entry: Entry, seen: Partial<Entry> = {}) =>
  Object.entries(seen).every(([column, value]) => entry[column as keyof Entry] === value)

const STACK_SEEN = [...ENTRIES_SEEN, 'counted_chips'] as const

const REQUESTS_SEEN = [
  ...ENTRIES_SEEN,
  'pending_reentry',
  'pending_reentry_at',
  'pending_addon',
  'pending_addon_at',
] as const

/** A re-entry, an add-on or the answer to a request. */
export function decideOperation(
  entry: Entry,
  tournament: Parameters<typeof changeEntry>[1],
  operation: EntryOperation,
  grantedWhenUnset = 0,
): Decision {
  const isAnswer = answersRequest(entry, operation)
  const chipsWhenUnset = isAnswer ? grantedWhenUnset : 0
  return {
    entry,
    change: changeEntry(entry, tournament, operation, chipsWhenUnset),
    seen: isAnswer ? REQUESTS_SEEN : ENTRIES_SEEN,
    gained: chipsOf(entry, tournament, operation, chipsWhenUnset),
  }
}

/** He has come and is in play; with the starting stack if he starts afresh, whatever he had. */
export const decideConfirmation = (
  entry: Entry,
  tournament: { starting_chips: number },
  startsAfresh: boolean,
): Decision => ({ entry, change: confirmEntry(entry, tournament, startsAfresh), seen: ['status'] })

/** Nothing changes for him, but his request is answered. */
export const decideAnswer = (entry: Entry, answered_at: string): Decision => ({
  entry,
  change: { answered_at },
  seen: [...REQUESTS_SEEN, 'answered_at'],
})

/** The stack as the director counted it, beginning at `since`: what he was sold after that may not lie on the table yet. */
export const decideStack = (entry: Entry, chips: number, since: Entry): Decision => ({
  entry: { ...entry, ...asSeen(since, STACK_SEEN) },
  change: { chips },
  seen: STACK_SEEN,
})

/** The same decision backwards, on the entry as it has become. What came to the stack meanwhile stays there. */
export function takeBack({ entry, change: { chips = entry.chips, ...columns }, gained }: Decision): Decision {
  const changed = Object.keys(columns) as (keyof typeof columns)[]
  const isCount = !changed.length
  /** Whoever has bought something since he came stays. */
  const watched: string[] = [...changed, ...(columns.status ? ENTRIES_SEEN : [])]
  /** Whoever had come back by a re-entry went out again when it was taken from him. */
  const mayBeOut = (columns.reentries ?? entry.reentries) < entry.reentries
  return {
    entry: { ...entry, ...columns, ...(isCount && { counted_chips: chips }) } as Entry,
    change: {
      ...Object.fromEntries(changed.map((column) => [column, entry[column]])),
      ...(isCount && { counted_chips: entry.counted_chips }),
      ...(mayBeOut && { status: 'playing' }),
    },
    // A count is no longer of interest when he is out, or was counted again.
    seen: isCount ? ['status', 'counted_chips'] : REQUESTS_SEEN.filter((column) => watched.includes(column)),
    gained: -(gained ?? chips - entry.chips),
    isUndo: true,
  }
}

export const toSent = (
  { entry, change: { chips, ...changes }, seen, gained, knocker, isUndo }: Decision,
  madeAt?: string,
): SentChange => ({
  id: entry.id,
  seen: asSeen(entry, seen),
  changes: gained === undefined && chips !== undefined ? { ...changes, chips } : changes,
  gained,
  knocker_id: knocker?.id,
  is_undo: isUndo,
  made_at: madeAt,
})

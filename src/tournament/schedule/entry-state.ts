import { QUEUE_CLAIM_WINDOW_MS } from '../record/entry-windows.ts'
import { freePlaces } from '../record/fields.ts'
import { isAhead, isLive, isOver, takesEntries } from '../record/statuses.ts'
import type { ListedTournament } from './queries.ts'

/** What a tournament has to offer one person right now. Every card, row and dialog draws this answer. */
type EntryState =
  | { kind: 'entered' }
  /** A place was freed for him; it is his until then (in milliseconds). */
  | { kind: 'offered'; until: number }
  | { kind: 'queued'; place: number }
  | { kind: 'open' }
  /** He may queue up. */
  | { kind: 'full' }
  | { kind: 'closed' }

type Tournament = Pick<
  ListedTournament,
  'is_published' | 'is_archived' | 'registration_open' | 'max_players'
> & { status: string; counts: { entries: number; offered: number } }

interface OwnPlaces {
  entry?: object
  waiting?: { place: number | null; notified_at: string | null }
}

/** The same answer as the database gives to somebody who enters himself. */
const isOpen = (tournament: Tournament) =>
  tournament.is_published &&
  !tournament.is_archived &&
  (isAhead(tournament.status) || isLive(tournament.status)) &&
  takesEntries(tournament)

export function entryState(tournament: Tournament, { entry, waiting }: OwnPlaces, now: number): EntryState {
  if (entry) return { kind: 'entered' }
  const offeredUntil = waiting?.notified_at ? Date.parse(waiting.notified_at) + QUEUE_CLAIM_WINDOW_MS : 0
  // The offer stands even when the registration has closed since.
  if (offeredUntil > now && !isOver(tournament.status)) return { kind: 'offered', until: offeredUntil }
  if (!isOpen(tournament)) return { kind: 'closed' }
  // What others have been offered is theirs for the moment.
  const { entries, offered } = tournament.counts
  if (freePlaces(tournament, entries + offered) > 0) return { kind: 'open' }
  return waiting ? { kind: 'queued', place: waiting.place ?? 1 } : { kind: 'full' }
}

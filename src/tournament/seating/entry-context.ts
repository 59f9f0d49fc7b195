import type { Tables } from '@/core/backend/database.types.ts'
import type { Write } from '@/core/writing/run-write.ts'
import type { Done, EntryTexts } from './entries/entry-texts.ts'
import type { Entry } from './queries.ts'
import { drawLateSeats } from './seats/seating.ts'
import { findPlace } from './seats/seats.ts'

/** How a panel differs from the others that do the same work. */
export interface EntryRules {
  texts: EntryTexts
  /** Chips that a granted request brings in a tournament that doesn't say. */
  grantedWhenUnset?: number
}

/** What the actions of a panel know: its tournament and rules as they are by now, and how to write. */
export interface EntryContext {
  readonly tournament: Tables<'tournaments'>
  readonly rules: EntryRules
  /** The entries as the screen shows them. */
  readonly shown: Entry[]
  /** Shows the change at once and never throws: undefined after a failure, or for a second tap. */
  write<T>(write: Write<T>): Promise<T | undefined>
}

/** What is done to the entries of one tournament goes out in the order in which it was pressed. */
export const lineOf = ({ id }: { id: string }) => `entries ${id}`

export const placeOf = (context: EntryContext, seat: number | null | undefined) =>
  findPlace(seat, context.tournament.players_per_table ?? undefined)

/** Where those sit down who come into play, by player. */
export const seatComers = ({ shown, tournament }: EntryContext, comers: Entry[]) =>
  drawLateSeats(shown, comers, tournament.players_per_table, Math.random)

/** What to say about these players. */
export const toDone = (names: readonly string[], more: Partial<Done> = {}): Done => ({
  name: names.join(', '),
  count: names.length,
  missed: 0,
  chips: 0,
  sets: 0,
  ...more,
})

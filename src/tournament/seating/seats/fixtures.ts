import type { PaidEntry } from '../../record/money.ts'
import type { PlacedEntry } from '../ending/places.ts'
import type { PlayedEntry } from '../entries/entries.ts'
import type { Random } from './chance.ts'
import { encodeSeatNumber, type SeatedEntry } from './seats.ts'

/** Chance for tests: the same seed draws the same numbers. */
export function seededRandom(seed: number): Random {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

export type TestEntry = SeatedEntry & PlayedEntry & PlacedEntry & PaidEntry

/** A player in play with 10 000 chips, called like his id. */
export const makeEntry = (id: string, given: Partial<TestEntry> = {}): TestEntry => ({
  id,
  player_id: id,
  player: { name: id, avatar_url: null },
  status: 'playing',
  chips: 10_000,
  seat_number: null,
  ticket_id: null,
  earlier_terms: null,
  reentries: 0,
  additional_sets: 0,
  pending_reentry: false,
  pending_reentry_at: null,
  pending_addon: false,
  pending_addon_at: null,
  final_position: null,
  eliminated_at: null,
  ...given,
})

/** Tables with so many players each, on their first seats: «1.1» is table 1 seat 1. */
export const seatAtTables = (sizes: number[], playersPerTable = 9): TestEntry[] =>
  sizes.flatMap((size, index) =>
    Array.from({ length: size }, (_, seat) =>
      makeEntry(`${index + 1}.${seat + 1}`, {
        seat_number: encodeSeatNumber(index + 1, seat + 1, playersPerTable),
      }),
    ),
  )

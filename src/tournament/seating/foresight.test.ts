/*
 * Follows two overlapping changes through `foresee`, a fresh read and `settle`. The steps share
 * the module's state for tournament 't', so their order matters.
 */
import { expect, test } from 'vitest'
import { makeEntry } from './fixtures.ts'
import { type Expectation, foresee, withForeseen } from './foresight.ts'

type Entries = Parameters<Expectation>[0]

/**
 * Sets an absolute number, so applying it again to entries that have it changes nothing.
 */
const setChips =
  (id: string, chips: number): Expectation =>
  (entries) =>
    entries.map((entry) => (entry.id === id ? { ...entry, chips } : entry))

const read = (chips: Record<string, number>) =>
  Object.entries(chips).map(([id, chips]) => makeEntry(id, { chips })) as unknown as Entries
const chipsOf = (entries: Entries) => Object.fromEntries(entries.map(({ id, chips }) => [id, chips]))

test('what is on its way stays in sight, whatever is read or refused meanwhile', () => {
  const first = foresee('t', read({ a: 1, b: 1, c: 1 }), setChips('a', 2))
  const second = foresee('t', first.shown, setChips('b', 2))
  expect(chipsOf(second.shown)).toEqual({ a: 2, b: 2, c: 1 })
  // The read replaces what is stored, and both changes are replayed over it: c becomes 5, a and b
  // stay 2.
  expect(chipsOf(withForeseen('t', read({ a: 1, b: 1, c: 5 })))).toEqual({ a: 2, b: 2, c: 5 })

  expect(chipsOf(first.settle(false))).toEqual({ a: 1, b: 2, c: 5 })
  expect(chipsOf(second.settle(true))).toEqual({ a: 1, b: 2, c: 5 })
  // With nothing left on its way, the read comes back as it is, b: 9 included.
  expect(chipsOf(withForeseen('t', read({ a: 1, b: 9, c: 5 })))).toEqual({ a: 1, b: 9, c: 5 })
})

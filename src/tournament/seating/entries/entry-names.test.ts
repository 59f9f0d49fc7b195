/*
 * Checks the words that tell players of one name apart, once for those still without a seat and
 * once for a choice among all entries.
 */
import { expect, it } from 'vitest'
import { makeEntry, type TestEntry } from '../seats/fixtures.ts'
import { describeNamesakes, nameEntries } from './entry-names.ts'

const AT_SEVEN = new Date(2026, 2, 1, 19, 0).toISOString()

const enter = (id: string, name: string, given: Partial<TestEntry> = {}) => ({
  ...makeEntry(id, { status: 'registered', ...given }),
  chips: given.chips ?? 10_000,
  player: { name },
  created_at: AT_SEVEN,
})

it('tells namesakes apart by what is known of them, by the time, and at last by their number', () => {
  // Case doesn't count in a name, so three are namesakes, while the fourth gets no description.
  const entries = [enter('a', 'Олег'), enter('b', 'олег'), enter('c', 'Олег'), enter('d', 'Анна')]
  const describe = (known: Record<string, string> = {}, all = entries) =>
    Object.fromEntries(describeNamesakes(all, ({ id }) => known[id]))
  expect(describe({ a: 'клуб «Река»', b: '12 игр', c: '3 игры' })).toEqual({
    a: 'клуб «Река»',
    b: '12 игр',
    c: '3 игры',
  })
  const numbered = { b: 'записан в 19:00, №\u00A02', c: 'записан в 19:00, №\u00A03' }
  // With nothing known of them the time is used, and since all three share it, numbers are added.
  expect(describe()).toEqual({ a: 'записан в 19:00, №\u00A01', ...numbered })
  // The others keep their numbers when the first sits down.
  const seated = entries.with(0, enter('a', 'Олег', { status: 'playing', seat_number: 1 }))
  expect(describe({}, seated)).toEqual(numbered)
})

it('calls namesakes by their seats or stacks, and those who are alike in this too by their numbers', () => {
  const entries = [
    enter('a', 'Олег'),
    enter('b', 'Олег', { seat_number: 12 }),
    enter('c', 'Олег'),
    enter('d', 'Анна'),
  ]
  // Seat 12 is the third at the second table. The other two have equal stacks, and their numbers
  // count the seated namesake too: 1 and 3.
  expect(entries.map(nameEntries(entries))).toEqual([
    'Олег (10\u00A0000 фишек, №\u00A01)',
    'Олег (Стол 2 • Место 3)',
    'Олег (10\u00A0000 фишек, №\u00A03)',
    'Анна',
  ])
})

/*
 * Checks the arithmetic of places and chips on small fields of players. Entries go through
 * eliminate, restore or recomputePlaces, and the result is read in the order of the input, which
 * these functions keep.
 */
import { expect, it } from 'vitest'
import { makeEntry, type TestEntry } from '../seats/fixtures.ts'
import { eliminate, recomputePlaces, restore, sortByPlace, withEntryChanges } from './places.ts'

const minute = (value: number) => `2026-03-01T18:${String(value).padStart(2, '0')}:00Z`
const out = (id: string, place: number | null, at = minute(0)) =>
  makeEntry(id, { status: 'eliminated', chips: 0, final_position: place, eliminated_at: at })
const show = (entries: TestEntry[]) => entries.map((entry) => [entry.id, entry.final_position, entry.chips])

it('gives the last place still open and shares the chips, largest stacks first', () => {
  const entries = [
    makeEntry('a', { chips: 500 }),
    makeEntry('b', { chips: 11 }),
    makeEntry('c', { chips: 900 }),
    makeEntry('d', { chips: 100 }),
    makeEntry('not here yet', { status: 'registered' }),
  ]
  // The 11 chips are split 4, 4 and 3 among c, a and d, by falling stack. Three are still in play,
  // so b gets place 4; the registered one neither counts nor inherits.
  const first = eliminate(entries, 'b', minute(1))
  expect(show(first)).toEqual([
    ['a', null, 504],
    ['b', 4, 0],
    ['c', null, 904],
    ['d', null, 103],
    ['not here yet', null, 10_000],
  ])
  expect(eliminate(first, 'b', minute(2))).toBe(first)

  // Nobody's chips are lost on the way: c ends with 1511, the sum of the four starting stacks, and
  // has place 1 as the last one in play.
  const last = eliminate(eliminate(first, 'd', minute(2)), 'a', minute(3))
  expect(show(last).slice(0, 4)).toEqual([
    ['a', 2, 0],
    ['b', 4, 0],
    ['c', 1, 1511],
    ['d', 3, 0],
  ])
})

it('takes the chips back from those who got them, and not from a latecomer', () => {
  const entries = [
    makeEntry('a', { chips: 700 }),
    makeEntry('b', { chips: 11 }),
    makeEntry('c', { chips: 900 }),
  ]
  const restored = restore(
    [...eliminate(entries, 'b', minute(1)), makeEntry('late', { chips: 5000 })],
    'b',
    minute(9),
  )
  expect(restored.map(({ chips }) => chips)).toEqual([700, 11, 900, 5000])
})

it('places by the time of going out when someone has come back', () => {
  // Both a and b hold place 3, so only the time can part them: b went out later and takes 3,
  // behind two in play, then a 4 and c 5.
  const entries = [
    makeEntry('back'),
    makeEntry('in'),
    out('a', 3, minute(5)),
    out('b', 3, minute(9)),
    out('c', 5),
  ]
  const placed = withEntryChanges(entries, recomputePlaces(entries))
  expect(placed.map((entry) => entry.final_position)).toEqual([null, null, 4, 3, 5])
})

it('lists those without a place last, from either end', () => {
  const entries = [out('none', null), out('fifth', 5), { ...out('fourth', null), position: 4 }]
  expect(sortByPlace(entries).map((entry) => entry.id)).toEqual(['fourth', 'fifth', 'none'])
  expect(sortByPlace(entries, 'first out').map((entry) => entry.id)).toEqual(['fifth', 'fourth', 'none'])
})

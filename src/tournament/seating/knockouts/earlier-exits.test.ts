/*
 * Runs a table of cases through `findEarlierExit` and compares the two places it returns, or
 * undefined where no earlier time is offered. Times are minutes of one hour, counted against
 * Anna's exit at 1 and return at 10.
 */
import { expect, it } from 'vitest'
import { makeEntry } from '../seats/fixtures.ts'
import { findEarlierExit } from './earlier-exits.ts'

const minute = (value: number) => `2026-03-01T18:${String(value).padStart(2, '0')}:00Z`
const out = (id: string, at: number) =>
  makeEntry(id, { status: 'eliminated', chips: 0, eliminated_at: minute(at) })
/** Anna had gone out first of six; two others followed, and then she was brought back. */
const anna = makeEntry('Анна', { was_out_at: minute(1), back_at: minute(10) })
const others = ['Борис', 'Вера', 'Глеб'].map((name) => makeEntry(name))
const field = [anna, ...others, out('Дина', 5), out('Егор', 6)]
/** He was brought back along with Anna, and went out again before her. */
const faster = { ...out('Кира', 11), was_out_at: minute(2), back_at: minute(9) }

// Each row holds the expectation, the field, who leaves, the minute it is now, and the places then
// and now. Anna leaving at 12 would be last of six as of minute 1, but fourth with four still in
// play. Boris at 14 is 4 minutes after her return, past the limit of 3; Anna at 40 is 30 minutes
// after it, past her own 15.
it.each([
  ['herself, for her old place', field, 'Анна', 12, [6, 4]],
  ['her when another one was brought back with her', [anna, ...others, faster], 'Анна', 12, [5, 4]],
  ['whoever it was in truth', field, 'Борис', 12, [6, 4]],
  ['nobody else later in the evening', field, 'Борис', 14, undefined],
  ['nor herself', field, 'Анна', 40, undefined],
  ['nobody who was out for a moment only', [anna, ...others, out('Дина', 11)], 'Анна', 12, undefined],
  ['nobody else once somebody stands for her', [...field, out('Жанна', 1)], 'Борис', 12, undefined],
  ['nobody else after the next one is out', [...field, out('Жанна', 11)], 'Борис', 12, undefined],
])('offers the time of an elimination that was undone to %s', (_, entries, who, now, places) => {
  const leaving = entries.find(({ id }) => id === who) ?? anna
  const found = findEarlierExit(entries, leaving, Date.parse(minute(now)))
  expect(found && [found.place, found.placeNow]).toEqual(places)
})

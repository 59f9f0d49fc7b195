/*
 * Checks how entries are split into lists, added up into fees and chips, and grouped by table. The
 * first two tests share one set of entries, so a change to it shifts the expected figures of both.
 */
import { expect, it } from 'vitest'
import { makeEntry } from '../seats/fixtures.ts'
import { getEntryFigures, getStackExtremes, groupByTable, groupEntries } from './entry-lists.ts'

const entries = [
  makeEntry('waiting', { status: 'registered' }),
  makeEntry('first', { chips: 12_000, reentries: 1, ticket_id: 'won online' }),
  makeEntry('level', { chips: 12_000, pending_addon: true }),
  makeEntry('short', { chips: 500, additional_sets: 2 }),
  makeEntry('no place', { status: 'eliminated', chips: 0 }),
  makeEntry('fifth', { status: 'eliminated', chips: 0, final_position: 5, rebuys: 3, pending_reentry: true }),
]

it('lists entries by what the director does with them', () => {
  const ids = Object.entries(groupEntries(entries)).map(([list, members]) => [
    list,
    members.map((entry) => entry.id),
  ])
  expect(Object.fromEntries(ids)).toEqual({
    registered: ['waiting'],
    playing: ['first', 'level', 'short'],
    eliminated: ['fifth', 'no place'],
  })
  // Two players tie at 12,000, and the one listed first leads. The slice holds a single player in
  // play, who isn't also the shortest.
  const { leader, shortest } = getStackExtremes(entries)
  expect([leader?.id, shortest?.id]).toEqual(['first', 'short'])
  expect(getStackExtremes(entries.slice(0, 2)).shortest).toBeUndefined()
})

it('adds up everybody’s fees and the chips in play', () => {
  const fees = { participation_fee: 1000, reentry_fee: 0, rebuy_cost: 500, additional_fee: 300 }
  // One of six came with a ticket: 5 × 1000. Re-entries are 1 + 3 older rebuys, at 500 because
  // `reentry_fee` is 0. The average is 24,500 / 3, rounded up from 8166.67.
  expect(getEntryFigures(entries, fees)).toEqual({
    entries: 6,
    playing: 3,
    reentries: 4,
    addons: 2,
    tickets: 1,
    fees: { entries: 5000, reentries: 2000, addons: 600, total: 7600 },
    chips: 24_500,
    averageStack: 8167,
  })
})

it('lists entries table by table, those without a seat last', () => {
  const entries = [null, 10, 3, 9, 1].map((seat) => makeEntry(`seat ${seat}`, { seat_number: seat }))
  // Each row is the table followed by its seats, so `[null, null]` is one entry without a seat.
  const seatsOf = (playersPerTable?: number) =>
    groupByTable(entries, playersPerTable).map(({ table, entries }) => [
      table,
      ...entries.map((entry) => entry.seat_number),
    ])
  expect(seatsOf()).toEqual([
    [1, 1, 3, 9],
    [2, 10],
    [null, null],
  ])
  // With eight to a table, seat 9 moves to the second.
  expect(seatsOf(8)).toEqual([
    [1, 1, 3],
    [2, 9, 10],
    [null, null],
  ])
})

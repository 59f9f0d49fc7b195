/*
 * Checks the path of a plan's moves: listed from seat changes, grouped into routes for the hall,
 * followed after storing, and tested for being out of date. All cases share one set of entries and
 * moves and derive changed copies from it.
 */
import { expect, it } from 'vitest'
import { makeEntry, seatAtTables } from '../seats/fixtures.ts'
import { followMoves, groupByRoute, isOvertaken, listMoves } from './moves.ts'

const entries = [...seatAtTables([3, 2]), makeEntry('late'), makeEntry('new', { status: 'registered' })]
/**
 * Seats are numbered through the hall. With nine to a table, 12 is table 2, seat 3, and 13 is seat
 * 4 there. Player 1.1 keeps seat 1 and so appears in no route.
 */
const moves = listMoves(entries, [
  { player_id: '1.3', seat_number: 12 },
  { player_id: '1.1', seat_number: 1 },
  { player_id: 'late', seat_number: 13 },
])

it('tells who goes where, table by table', () => {
  expect(groupByRoute(moves, 9)).toEqual([
    { from: null, to: 2, players: [{ id: 'late', name: 'late', seat: 4 }] },
    { from: 1, to: 2, players: [{ id: '1.3', name: '1.3', seat: 3 }] },
  ])
})

// Player 1.3 is no longer playing and drops out; seat 17 replaces the planned 13, which is 17 - 9
// = 8 at table 2.
it('names the seats that players have by now', () => {
  const playing = [...seatAtTables([2, 2]), makeEntry('late', { seat_number: 17 })]
  expect(groupByRoute(followMoves(moves, true, playing), 9)).toEqual([
    { from: null, to: 2, players: [{ id: 'late', name: 'late', seat: 8 }] },
  ])
})

it.each([
  ['nothing has happened', {}, false],
  ['somebody else has moved', { '2.2': { seat_number: 20 } }, false],
  ['a player who was to move is out', { '1.3': { status: 'eliminated', seat_number: null } }, false],
  ['a player who was to move has moved', { '1.3': { seat_number: 20 } }, true],
  ['his new seat is taken', { '2.2': { seat_number: 12 } }, true],
  ['somebody new sits down at another table', { new: { status: 'playing', seat_number: 20 } }, false],
  [
    'somebody new sits down where it would have moved him',
    { new: { status: 'playing', seat_number: 5 } },
    true,
  ],
])('a plan when %s', (_, changes: Record<string, object>, expected) => {
  // Copies each entry, so no case affects the next.
  const now = entries.map((entry) => ({ ...entry, ...changes[entry.id] }))
  expect(isOvertaken(moves, now, ({ seat_number }) => seat_number === 5)).toBe(expected)
})

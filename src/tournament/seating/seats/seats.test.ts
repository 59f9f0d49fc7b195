/*
 * Checks the arithmetic between running seat numbers and table seats, then the pictures of tables
 * built on it. The same six entries pass through two board views, which differ in whom they show
 * and average. Free seats are then sought in tables that were built the same way.
 */
import { describe, expect, it } from 'vitest'
import { CLUB_PANEL, PLATFORM_BOARD } from '../boards.ts'
import { makeEntry, seatAtTables } from './fixtures.ts'
import {
  buildSeatingTables,
  encodeSeatNumber,
  findFreeSeat,
  getFreeSeats,
  getSeatAtTable,
  getTableNumber,
} from './seats.ts'

describe('seat numbers', () => {
  it.each([
    [9, 1, 1, 1],
    [9, 10, 2, 1],
    [9, 18, 2, 9],
    [9, 27, 3, 9],
    [8, 27, 4, 3],
  ])('at tables of %i, seat %i is table %i seat %i', (size, number, table, seat) => {
    expect([getTableNumber(number, size), getSeatAtTable(number, size)]).toEqual([table, seat])
    expect(encodeSeatNumber(table, seat, size)).toBe(number)
  })
})

describe('the picture of the tables', () => {
  // Two entries claim seat 1, and the earlier one keeps it. Seat 25 is table 3 seat 7: ceil(25 /
  // 9) = 3 and 24 % 9 + 1 = 7.
  const entries = [
    makeEntry('first', { seat_number: 1, chips: 9000 }),
    makeEntry('second', { seat_number: 1 }),
    makeEntry('broke', { seat_number: 2, chips: 0 }),
    makeEntry('out', { seat_number: 3, status: 'eliminated' }),
    makeEntry('late', { seat_number: 4, status: 'registered', chips: 12_000 }),
    makeEntry('far', { seat_number: 25, chips: 1250 }),
  ]

  it('shows each board what it lists', () => {
    const platform = buildSeatingTables(entries, { playersPerTable: 9, view: PLATFORM_BOARD.view, lot: 'a' })
    expect(platform.map((table) => [table.active_players, table.average_stack])).toEqual([
      [3, 7000],
      [0, 0],
      [1, 1250],
    ])
    // The character code of 'a' is 97, so table 1 draws (97 + 7) % 9 = 5, the sixth seat; nobody
    // sits from there to the ninth, and the search wraps round to seat 1.
    expect(platform.map((table) => table.dealer_position)).toEqual([1, undefined, 7])
    // Without a big blind the divisor is 20: 1250 / 20 = 62.5 rounds to 63.
    expect(platform[2]?.seats[6]).toMatchObject({ player_id: 'far', stack_bb: 63 })

    const club = buildSeatingTables(entries, { playersPerTable: 9, view: CLUB_PANEL.view, bigBlind: 500 })
    // The player without chips still counts as active, but his zero stays out of the average.
    expect(club.map((table) => [table.table_number, table.active_players, table.average_stack])).toEqual([
      [1, 2, 9000],
      [3, 1, 1250],
    ])
    expect(club[0]?.seats[0]).toMatchObject({ player_id: 'first', stack_bb: 18 })
    expect(club[0]?.dealer_position).toBeUndefined()
  })

  it.each([
    { seated: [9], out: 1, isFinal: true },
    { seated: [9], out: 1, waiting: 1, isFinal: false },
    { seated: [5, 1], out: 4, isFinal: false },
    { seated: [7], out: 2, isFinal: false },
    { seated: [1], out: 20, isFinal: false },
  ])('knows the final table: $seated seated, $out out', ({ seated, out, waiting = 0, isFinal }) => {
    const make = (count: number, status: string) =>
      Array.from({ length: count }, (_, index) => makeEntry(`${status} ${index}`, { status }))
    // Nine seated and one out make a field of ten, more than one table holds; seven and two make
    // only nine.
    const entries = [...seatAtTables(seated), ...make(out, 'eliminated'), ...make(waiting, 'playing')]
    const [table] = buildSeatingTables(entries, { playersPerTable: 9, view: PLATFORM_BOARD.view })
    expect(table?.is_final_table).toBe(isFinal)
  })

  it('finds free seats, also at a table opened for them', () => {
    const full = Array.from({ length: 8 }, (_, index) => makeEntry(`${index}`, { seat_number: index + 1 }))
    const picture = { playersPerTable: 8, view: PLATFORM_BOARD.view }
    const tables = buildSeatingTables(full, picture)
    expect(findFreeSeat(tables)).toBeUndefined()
    expect(getFreeSeats(tables, 2)).toEqual([])
    const withNewTable = buildSeatingTables(full.slice(1), { ...picture, atLeast: 2 })
    expect(findFreeSeat(withNewTable)).toEqual({ table: 1, seat: 1 })
    expect(findFreeSeat(withNewTable, 1)).toEqual({ table: 2, seat: 1 })
  })
})

/*
 * Checks how raw snapshots become one table, how a new one is laid over the one in hand, and how
 * cards and shown players are read. The case tables pair an input with the members that matter,
 * and `toMatchObject` leaves the others unchecked. The time is passed in as a plain number, so no
 * clock has to be replaced.
 */
import { expect, it } from 'vitest'
import { normalizeCardCode } from './reading.ts'
import {
  mergeTableState,
  normalizeShowdownPlayers,
  normalizeTableState,
  type TableState,
} from './snapshot.ts'

const seats = (...numbers: number[]) => numbers.map((seat) => ({ id: `p${seat}`, seat_number: seat }))

// With seats 0, 3 and 5 and the button at 3, the next taken seat is 5, and the one after it wraps
// round to 0. Of two players, the button pays the small blind himself. The lowest raise of 100 is
// twice the big blind of 50.
it.each<[string, object, Partial<TableState>]>([
  ['a phase in capitals', { phase: 'Pre-Flop' }, { phase: 'preflop' }],
  ['a lobby', { phase: 'LOBBY' }, { phase: 'waiting' }],
  ['times in seconds', { action_started_at: 1_700_000_000 }, { actionStartTime: 1_700_000_000_000 }],
  ['times as text', { action_start_time: ' 2026-01-01T00:00:00Z ' }, { actionStartTime: Date.UTC(2026, 0) }],
  ['flags as text', { is_time_bank_phase: ' TRUE ' }, { isTimeBankPhase: true }],
  [
    'settings in an object of their own',
    { config: { smallBlind: 25, bigBlind: 50, actionTimeSeconds: 20 } },
    { smallBlindAmount: 25, bigBlindAmount: 50, actionTimer: 20, actionTimeTotal: 20, minRaise: 100 },
  ],
  ['blinds of three', { players: seats(0, 3, 5), button_seat: 3 }, { smallBlindSeat: 5, bigBlindSeat: 0 }],
  ['blinds of two', { players: seats(1, 4), dealerSeat: 4 }, { smallBlindSeat: 4, bigBlindSeat: 1 }],
])('reads %s', (_, snapshot, expected) => {
  expect(normalizeTableState(snapshot, 'table')).toMatchObject(expected)
})

it('reads players whatever their members are called, and shows blinds that nobody has counted as bets', () => {
  // No amounts are given, so the 10 in front of the first player is the default small blind. The
  // second has the big blind's seat but has folded, so he pays nothing.
  const snapshot = {
    phase: 'preflop',
    players: [
      { id: 'a', seat: 0, stack: '980', timeBank: 0, status: 'active', cards: ['10H', 'kd'] },
      { playerId: 'b', seat_number: 1, is_folded: 1 },
      { playerId: 'c', seatNumber: 2, status: 'sitting_out' },
    ],
    smallBlindSeat: 0,
    bigBlindSeat: 1,
  }
  const [a, b, c] = normalizeTableState(snapshot, 'table').players
  // A time bank of 0 has to stay 0 and not turn into the default of 60.
  expect(a).toMatchObject({ stack: 980, timeBankRemaining: 0, holeCards: ['Th', 'Kd'], betAmount: 10 })
  expect(b).toMatchObject({ isFolded: true, betAmount: 0 })
  expect(c).toMatchObject({ isSittingOut: true, isActive: false })
})

/**
 * Seen from 10,000, both times lie 10 seconds back, so neither the 8 seconds of a deal nor the 2
 * of a showdown are still running.
 */
const never = { handStartedAt: 0, showdownAt: 0 }
const playing = { handId: 'h', phase: 'turn', pot: 90, communityCards: ['2c', '3c', '4c', '5c'] }

it.each<[string, object, Partial<TableState>]>([
  [
    'a server that leaves the hand out is helped out',
    { phase: 'waiting', communityCards: playing.communityCards },
    { handId: 'h', phase: 'turn' },
  ],
  ['one that names none means it', { handId: null, phase: 'waiting' }, { handId: null, phase: 'waiting' }],
])('%s', (_, snapshot, expected) => {
  // Four cards on the board turn `waiting` into `turn`, but only where the hand's id is absent,
  // not where it is null.
  const held = normalizeTableState(playing, 'table')
  expect(mergeTableState(held, snapshot, 'table', 10_000, never)).toMatchObject(expected)
})

it('stays the same object while nothing changes, and keeps open cards in sight for two seconds', () => {
  const open = { ...playing, phase: 'showdown', players: [{ id: 'a', cards: ['Ah', 'Ad'], isWinner: true }] }
  const held = normalizeTableState(open, 'table')
  expect(mergeTableState(held, open, 'table', 10_000, never)).toBe(held)
  const next = { handId: 'h', phase: 'waiting', players: [{ id: 'a' }] }
  // The result came at 9000: at 10,000 one second has passed and the cards stay, at 11,000 the two
  // seconds are just over.
  const merge = (now: number) => mergeTableState(held, next, 'table', now, { ...never, showdownAt: 9000 })
  expect(merge(10_000)).toMatchObject({
    phase: 'showdown',
    players: [{ holeCards: ['Ah', 'Ad'], isWinner: true }],
  })
  expect(merge(11_000)).toMatchObject({ phase: 'waiting', players: [{ holeCards: [] }] })
})

it('writes cards in one way, and shows nobody with a single one', () => {
  expect(['10H', ' kD ', '??', ' joker '].map(normalizeCardCode)).toEqual(['Th', 'Kd', '??', 'joker'])
  expect(normalizeShowdownPlayers([{ id: 'a', cards: ['Ah'] }])).toBeUndefined()
})

/*
 * Feeds readMessage with frames in the various shapes that servers send and compares the members
 * that matter in each case. Most tables are made by read, which goes through readMessage itself,
 * so a table used as the known one has the same form as in play. Frames that hold only a change
 * are read on top of such a table, and the remaining cases start from NOBODY, where everything
 * must come from the frame.
 */
import { expect, it } from 'vitest'
import type { PlayerEntry, Snapshot } from '../../protocol.ts'
import { readMessage } from './incoming.ts'
import { normalizeCardCode } from './reading.ts'

/**
 * Without a table, a message that needs one comes to nothing.
 */
const NOBODY = { playerId: null, tableState: null }
/**
 * Reads as player 'a', which decides whose cards and seat become the own ones. It throws where no
 * table comes out, so that a case fails here with a clear reason.
 */
const read = (state: object, tableState: Snapshot | null = null) => {
  const message = readMessage({ type: 'state', state }, { playerId: 'a', tableState })
  if (message?.type !== 'table_state') throw new Error('no table')
  return message.state
}

/**
 * seats(2, 4) gives p2 at seat 2 and p4 at seat 4, under member names that have to be converted.
 */
const seats = (...numbers: number[]) => numbers.map((seat) => ({ id: `p${seat}`, seat_number: seat }))

// Some expected values aren't in the snapshot but are worked out: a minimum raise of twice the big
// blind, 2 × 50 = 100, and the blinds from the button. With seats 0, 3 and 5 and the button at 3,
// the small blind is 5 and the big blind goes round to 0; with two players the button is the small
// blind himself.
it.each<[string, object, Partial<Snapshot>]>([
  ['a phase in capitals', { phase: 'Pre-Flop' }, { phase: 'preflop' }],
  ['a lobby', { phase: 'LOBBY' }, { phase: 'waiting' }],
  ['times in seconds', { action_started_at: 1_700_000_000 }, { actionStartTime: 1_700_000_000_000 }],
  ['times as text', { action_start_time: ' 2026-01-01T00:00:00Z ' }, { actionStartTime: Date.UTC(2026, 0) }],
  ['flags as text', { is_time_bank_phase: ' TRUE ' }, { isTimeBankPhase: true }],
  [
    'settings in an object of their own',
    { config: { smallBlind: 25, bigBlind: 50, actionTimeSeconds: 20 } },
    { smallBlind: 25, bigBlind: 50, actionTimer: 20, minRaise: 100 },
  ],
  [
    'what somebody has saved up who acts',
    { players: seats(2, 4), current_player_seat: 4, current_player_timebank: 12 },
    { players: [expect.objectContaining({ timeBank: 60 }), expect.objectContaining({ timeBank: 12 })] },
  ],
  ['blinds of three', { players: seats(0, 3, 5), button_seat: 3 }, { smallBlindSeat: 5, bigBlindSeat: 0 }],
  ['blinds of two', { players: seats(1, 4), dealerSeat: 4 }, { smallBlindSeat: 4, bigBlindSeat: 1 }],
])('reads %s', (_, snapshot, expected) => {
  expect(read(snapshot)).toMatchObject(expected)
})

it('reads players whatever their members are called, and shows blinds that nobody has counted as bets', () => {
  const { players, myCards, mySeat } = read({
    phase: 'preflop',
    players: [
      { id: 'a', seat: 0, stack: '980', timeBank: 0, status: 'active', cards: ['10H', 'kd'] },
      { playerId: 'b', seat_number: 1, is_folded: 1 },
      { playerId: 'c', seatNumber: 2, status: 'sitting_out' },
    ],
    smallBlindSeat: 0,
    bigBlindSeat: 1,
  })
  // The first player's bet of 10 is the small blind, which no member states as a bet. The second
  // sits at the big blind but has folded, the third sits out, and both stay at 0. A time bank of 0
  // is kept as 0, not taken for a missing one.
  expect(players).toMatchObject([
    { stack: 980, timeBank: 0, holeCards: ['Th', 'Kd'], betAmount: 10 },
    { isFolded: true, betAmount: 0 },
    { status: 'sitting_out', betAmount: 0 },
  ])
  expect({ myCards, mySeat }).toEqual({ myCards: ['Th', 'Kd'], mySeat: 0 })
})

/**
 * A hand on its fourth card, held as the table before the message.
 */
const playing = { handId: 'h', phase: 'turn', pot: 90, communityCards: ['2c', '3c', '4c', '5c'] }

// A missing id and an id of null differ. Where it is missing, the hand goes on and 'waiting' gives
// way to 'turn' for the four cards on the board; null ends the hand.
it.each<[string, object, Partial<Snapshot>]>([
  [
    'a server that leaves the hand out is helped out',
    { phase: 'waiting', communityCards: playing.communityCards },
    { handId: 'h', phase: 'turn' },
  ],
  ['one that names none means it', { handId: null, phase: 'waiting' }, { handId: null, phase: 'waiting' }],
])('%s', (_, snapshot, expected) => {
  expect(read(snapshot, read(playing))).toMatchObject(expected)
})

// None of these frames holds a table. The pot of 90 and the second player must come through
// unchanged, and what alters is reported as a table_state.
it.each<[string, object, Partial<PlayerEntry>]>([
  ['player_sitting_out', { data: { playerId: 'a' } }, { status: 'sitting_out' }],
  ['player_disconnected', { player_id: 'a' }, { status: 'disconnected' }],
  ['chips_added', { playerId: 'a', new_stack: 700 }, { stack: 700 }],
])('the table after %s is the one before, but for that', (type, members, expected) => {
  const tableState = read({ ...playing, players: [{ id: 'a', stack: 500 }, { id: 'b' }] })
  const message = readMessage({ type, ...members }, { playerId: 'b', tableState })
  expect(message).toMatchObject({ type: 'table_state', state: { pot: 90, players: [expected, {}] } })
})

// 'constructor' is a name that plain objects inherit, so it would be found by a lookup that
// doesn't ask for own members.
it.each<[string, unknown]>([
  ['no message', 'pong'],
  ['an unknown one', { type: 'constructor', state: {} }],
  ['what is of no use here', { type: 'pong' }],
  ['a table that nobody knows', { type: 'state_update' }],
  ['a turn without a seat', { type: 'turn_changed', phase: 'flop' }],
])('passes over %s', (_, frame) => {
  expect(readMessage(frame, NOBODY)).toBeUndefined()
})

it('names what was shown where the server leaves that to us, and shows nobody with a single card', () => {
  // The amount is text and must come out as the number 90. Two aces in the hand with an ace and
  // two sevens on the board make the full house.
  const hand = { showdown: true, winner: { id: 'a', won_amount: '90' }, community_cards: ['Ah', '7d', '7c'] }
  const showdown_players = [
    { id: 'a', hole_cards: ['AS', 'ad'] },
    { id: 'b', cards: ['Kh'] },
  ]
  // The result lies two packets deep, while the table stands beside them. The second player has
  // one readable card and must be missing from those shown.
  const message = readMessage(
    { type: 'handEnd', data: { result: { ...hand, showdown_players } }, state: playing },
    NOBODY,
  )
  expect(message).toMatchObject({
    type: 'hand_complete',
    data: {
      winners: [{ playerId: 'a', amount: 90 }],
      showdownPlayers: [{ handName: 'Фулл-хаус', bestCards: expect.arrayContaining(['As', 'Ad', '7c']) }],
    },
  })
})

// The boards share their first three cards, and must still come out as two lists of five.
it('keeps two boards apart', () => {
  const boards = [
    ['Ah', 'Kd', '2c', '3c', '4c'],
    ['Ah', 'Kd', '2c', '9s', 'Ts'],
  ]
  expect(readMessage({ type: 'run_it_twice_boards', boards }, NOBODY)).toMatchObject({ boards })
})

it('writes cards in one way', () => {
  expect(['10H', ' kD ', '??', ' joker '].map(normalizeCardCode)).toEqual(['Th', 'Kd', '??', 'joker'])
})

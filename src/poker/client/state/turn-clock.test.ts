/*
 * Feeds series of server messages about one seat's turn through readTable and followTurn, and
 * checks how many seconds the turn has left after the last one. Each row lists its messages in
 * order of arrival, with times relative to NOW, and the clock that one message gives is handed to
 * the next.
 */
import { expect, it } from 'vitest'
import { readTable } from './read-table.ts'
import { followTurn, NO_TURN } from './turn-clock.ts'

const NOW = 2_000_000_000_000

interface Word {
  /** Seconds after the first word at which it comes, and at which the turn began by the server's clock. */
  at?: number
  start?: number
  left?: number
  total?: number
  hand?: string
  isTimeBank?: boolean
}

it.each<[string, Word[], number]>([
  ['a new turn is a whole one, whatever is left of it by mistake', [{ start: 0, left: 2 }], 15],
  ['late news of a new turn shows all of it', [{ start: -7, left: 8 }], 15],
  [
    'what is said next of the same turn counts',
    [
      { start: -7, left: 8 },
      { start: -7, left: 7 },
    ],
    7,
  ],
  ['where the clocks differ, the seconds left count', [{ start: -3, left: 14 }], 14],
  ['a small difference lets the ring run on', [{ start: 0 }, { at: 5, start: 0, left: 11.5 }], 10],
  ['a large one moves it', [{ start: 0 }, { at: 5, start: 0, left: 13 }], 13],
  ['news from before this turn is none', [{ start: 0 }, { at: 5, start: -0.1, left: 3 }], 10],
  ['another hand begins afresh', [{ start: 0 }, { at: 5, start: -9, hand: 'b' }], 15],
  [
    'a time bank that begins later by its own clock has the seconds left',
    [{ start: 2, left: 9, isTimeBank: true }],
    9,
  ],
  ['a time bank of which nothing is known is whole', [{ total: 30, isTimeBank: true }], 30],
])('%s', (_, words, seconds) => {
  let clock = NO_TURN
  let now = NOW
  for (const { at = 0, start, left, total = 15, hand = 'a', isTimeBank = false } of words) {
    now = NOW + at * 1000
    const state = {
      handId: hand,
      phase: 'flop',
      currentPlayerSeat: 1,
      actionStartTime: start === undefined ? null : NOW + start * 1000,
      timeRemaining: left,
      actionTimeTotal: total,
      isTimeBankPhase: isTimeBank,
    }
    clock = followTurn(clock, readTable(state, { playerId: null, tableState: null }) ?? null, now)
  }
  // Counted from the arrival of the last message, not the first: a turn of 15 seconds begun at 0
  // has 10 left when that message comes at 5. Without a turn this is NaN, which matches no
  // expected number.
  expect((Number(clock.turn?.endsAt) - now) / 1000).toBe(seconds)
})

/*
 * Runs tables of cases through the functions behind a player's betting choices: fitting a raise
 * into its range, playing a choice made before the turn, and telling who may straddle. They return
 * plain values and keep nothing between calls, so the cases may run in any order.
 */
import { expect, it } from 'vitest'
import { type PreAction, playAhead } from './pre-action.ts'
import { fitRaise, raisePresets } from './raise-sizes.ts'
import { straddleKind } from './straddle-seats.ts'

// An amount at or above the maximum becomes the maximum before any rounding, so 2000 gives 1004
// and not 1000. The minimum is applied last: 44 rounds to 40 and is lifted to 44 again.
it.each([
  ['in steps', 300 / 3, [40, 1000, 10], 100],
  ['the smallest raise where the pot is empty', 0, [40, 1000, 10], 40],
  ['all chips, though they are no whole steps', 2000, [40, 1005, 10], 1005],
  ['all chips, though the nearest step is less', 2000, [40, 1004, 10], 1004],
  ['not below a smallest raise between two steps', 44, [44, 1000, 10], 44],
  ['the smallest raise where the stack is shorter', 120, [120, 100, 10], 120],
])('raises %s', (_, amount, [minRaise = 0, maxRaise = 0, step = 1], total) => {
  expect(fitRaise(amount, { minRaise, maxRaise, step })).toBe(total)
})

it('offers parts of the pot', () => {
  const amounts = raisePresets(310, { minRaise: 40, maxRaise: 1000, step: 10 }).map(({ amount }) => amount)
  // 310 / 2 is 155, or 15.5 steps, which rounds up to 160.
  expect(amounts).toEqual([100, 160, 210, 310])
})

const due = { canCheck: false, callAmount: 20, myStack: 300, handId: 'now' }

// A call agreed at 20 lapses at 60, while callAny follows until the bet exceeds the stack of 300.
it.each<[PreAction, string, Partial<typeof due>, ReturnType<typeof playAhead>]>([
  ['fold', 'a free check', { canCheck: true, callAmount: 0 }, 'fold'],
  ['check', 'a free check', { canCheck: true, callAmount: 0 }, 'check'],
  ['check', 'a bet', {}, 'fold'],
  ['call', 'the same bet', {}, 'call'],
  ['call', 'a raise', { callAmount: 60 }, null],
  ['callAny', 'a raise', { callAmount: 60 }, 'call'],
  ['callAny', 'more than he has', { callAmount: 500 }, null],
  ['callAny', 'a free check', { canCheck: true, callAmount: 0 }, 'check'],
  ['fold', 'another hand', { handId: 'next' }, null],
])('«%s», chosen before the turn, meets %s', (kind, _, changes, act) => {
  expect(playAhead({ kind, handId: 'now', callAmount: 20 }, { ...due, ...changes })).toBe(act)
})

// After big blind 2, seat 3 has the next one and seat 4 acts first.
it.each([
  ['under the gun', 4, [0, 1, 2, 3, 4], {}, 'UTG'],
  ['on the button', 1, [0, 1, 2, 3, 4], {}, 'BTN'],
  ['elsewhere', 3, [0, 1, 2, 3, 4], {}, null],
  ['on the button where only the first may', 1, [0, 1, 2, 3, 4], { mississippiStraddleEnabled: false }, null],
  ['with three, where the button acts first', 1, [0, 1, 2], { mississippiStraddleEnabled: false }, 'UTG'],
  ['heads-up on the button', 2, [0, 2], {}, 'BTN'],
  ['where nobody may', 4, [0, 1, 2, 3, 4], { straddleEnabled: false }, null],
])('straddles %s', (_, seat, seats, changes, kind) => {
  const settings = { straddleEnabled: true, mississippiStraddleEnabled: true, ...changes }
  expect(straddleKind(seat, { seats, smallBlindSeat: 1, bigBlindSeat: 2 }, settings)).toBe(kind)
})

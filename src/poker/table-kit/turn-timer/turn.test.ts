/*
 * Checks the edges of the timer's colours and of what still counts as the same countdown.
 */
import { expect, it } from 'vitest'
import { getTimerPhase, isSameCountdown } from './turn.ts'

// A limit itself belongs to the more urgent colour: exactly 10 is yellow and exactly 5 is red, on
// saved time too.
it.each([
  [12, false, 'green'],
  [12, true, 'blue'],
  [10, true, 'yellow'],
  [5.1, false, 'yellow'],
  [5, true, 'red'],
] as const)('%s seconds, on saved time: %s, are %s', (left, isTimeBank, phase) => {
  expect(getTimerPhase(left, isTimeBank)).toBe(phase)
})

// The shifts lie on both sides of the limits, 750 ms later and 1250 ms earlier.
it.each([
  ['half a second more', { endsAt: 10_500 }, true],
  ['0.8 s more', { endsAt: 10_800 }, false],
  ['a second less', { endsAt: 9000 }, true],
  ['1.3 s less', { endsAt: 8700 }, false],
  ['another length', { length: 30 }, false],
  ['his saved time', { isTimeBank: true }, false],
])('%s: the ring runs on is %s', (_, changes, runsOn) => {
  const turn = { endsAt: 10_000, length: 15 }
  expect(isSameCountdown(turn, { ...turn, ...changes })).toBe(runsOn)
})

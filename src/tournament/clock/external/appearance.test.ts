/*
 * Pins the thresholds of the screen's look.
 */
import { expect, it } from 'vitest'
import { openingStep, playTimeText, urgencyOf } from './appearance.ts'

// Four of these sit exactly on a limit, which belongs to the more urgent side.
it.each([
  [301, 'calm'],
  [300, 'warning'],
  [60, 'late'],
  [30, 'red'],
  [10, 'critical'],
])('with %i seconds left the clock looks %s', (seconds, urgency) => {
  expect(urgencyOf(seconds)).toBe(urgency)
})

it.each([
  [1366, 'FHD'],
  [2560, '2K'],
  [3840, '4K'],
])('a screen of %i device pixels opens at %s', (width, label) => {
  expect(openingStep(width).label).toBe(label)
})

// 11,159 seconds are 185 whole minutes; a negative time counts as zero.
it('tells how long play has lasted, also before a clock that runs behind', () => {
  expect(playTimeText(11_159_000)).toBe('3ч 05м')
  expect(playTimeText(-5000)).toBe('0ч 00м')
})

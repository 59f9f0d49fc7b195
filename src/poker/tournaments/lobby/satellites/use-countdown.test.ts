/*
 * Checks how the remaining time is split against a fixed now; a past, an unreadable and a missing
 * target all have to give zeros.
 */
import { expect, it } from 'vitest'
import { timeUntil } from './use-countdown.ts'

const NOW = Date.parse('2030-01-01T12:00:00Z')

it.each([
  ['2030-01-02T12:00:05Z', [1, 0, 0, 5]],
  ['2030-01-01T13:30:00Z', [0, 1, 30, 0]],
  ['2029-12-31T00:00:00Z', [0, 0, 0, 0]],
  ['soon', [0, 0, 0, 0]],
  [null, [0, 0, 0, 0]],
])('%s is so far away: %j', (target, [days, hours, minutes, seconds]) => {
  expect(timeUntil(target, NOW)).toMatchObject({ days, hours, minutes, seconds })
})

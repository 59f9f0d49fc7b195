/*
 * Checks the wording of the time left around its limits, and a ban without an end.
 */
import { expect, it } from 'vitest'
import { expiryOf, formatLeft } from './durations.ts'

const HOUR_MS = 3_600_000
const now = Date.parse('2026-03-10T12:00:00Z')

// Rounding comes after the unit is chosen: 59.9 minutes are still below an hour, hence «60 мин»,
// and 36 hours are 1.5 days, hence «2 дн».
it.each([
  [-1, 'Истек'],
  [HOUR_MS - 6000, '60 мин'],
  [23.6 * HOUR_MS, '24 ч'],
  [36 * HOUR_MS, '2 дн'],
])('%d ms before its end a ban says «%s»', (left, label) => {
  expect(formatLeft(new Date(now + left).toISOString(), now)).toBe(label)
})

it('has no end when it is for good', () => {
  expect(expiryOf('permanent', now)).toBeUndefined()
  expect(formatLeft(null, now)).toBe('Навсегда')
})

/*
 * Checks that both formatters take Moscow's day: 22:30 UTC is already 01:30 there.
 */
import { expect, it } from 'vitest'
import { formatMoscowDate, formatMoscowTime } from './moscow-time.ts'

it('names the day that it is in Moscow', () => {
  const afterMidnight = '2026-05-01T22:30:00Z'
  expect(formatMoscowTime(afterMidnight)).toMatch(/^2 мая.* 01:30$/)
  expect(formatMoscowDate(afterMidnight)).toMatch(/^2 мая 2026/)
})

import { expect, it } from 'vitest'
import { formatStartCountdown } from './start-time.ts'

const MINUTE = 60_000

it.each([
  [27 * 60 + 20, '1д 3ч'],
  [125, '2ч 5м'],
  [45.5, '45 мин'],
  [0.5, '0 мин'],
  [0, null],
  [-5, null],
])('%d minutes before the start: %s', (minutes, text) => {
  expect(formatStartCountdown(minutes * MINUTE)).toBe(text)
})

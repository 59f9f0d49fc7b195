/*
 * Checks the countdown text from more than a day down to a start already passed, in each of its
 * last-hour styles.
 */
import { expect, it } from 'vitest'
import { formatStartCountdown } from './start-time.ts'

const MINUTE = 60_000

// A row without a third or fourth value expects that style to give the default text.
it.each<[number, string | null, string?, string?]>([
  [27 * 60 + 20, '1д 3ч'],
  [125, '2ч 5м'],
  [45.2, '45м', '45 мин', '45м 12с'],
  [0.5, '0м', '0 мин', '30с'],
  [0, null],
  [-5, null],
])('%d minutes before the start: %s', (minutes, text, word, seconds) => {
  const left = minutes * MINUTE
  expect(formatStartCountdown(left)).toBe(text)
  expect(formatStartCountdown(left, 'word')).toBe(word ?? text)
  expect(formatStartCountdown(left, 'seconds')).toBe(seconds ?? text)
})

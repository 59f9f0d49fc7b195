/*
 * Checks sizes at the borders between units, and handmade number formatting against `Intl`.
 */
import { expect, it } from 'vitest'
import { formatBytes, formatNumber } from './format.ts'

it.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1536, '1.5 KB'],
  [1024 ** 3 - 1, '1024 MB'],
  [1024 ** 3, '1 GB'],
])('writes %i bytes as %s', (bytes, text) => {
  expect(formatBytes(bytes)).toBe(text)
})

// -0.2 must lose its sign with its fraction, and -2.5 becomes -3, away from zero.
it.each([0, 999, 1000, 12_500, 1_234_567.5, -0.2, -2.5, -45_000])(
  'writes %f as the browser would',
  (value) => {
    const digits = new Intl.NumberFormat('ru-RU', { maximumFractionDigits: 0, signDisplay: 'negative' })
    expect(formatNumber(value)).toBe(digits.format(value))
  },
)

/*
 * Pins down what typed text is worth: signs between thousands vanish, fractions are cut towards
 * zero, and ambiguous text gives undefined instead of a guess.
 */
import { expect, test } from 'vitest'
import { formatNumber, formatRubles, formatSigned } from '../text/format.ts'
import { readNumber, readWholeNumber } from './typed-number.ts'

// A group of thousands can't begin with 0, so 0,125 is a fraction cut to 0, while 55,000 loses its
// comma.
test.each([
  ['55 000', 55_000],
  ['55\u00a0000', 55_000],
  ['1\u202f234\u2009567', 1_234_567],
  ["55'000", 55_000],
  ['55,000', 55_000],
  ['1.234.567', 1_234_567],
  ['55000', 55_000],
  ['5,5K', 5500],
  ['12 чел.', 12],
  ['12.7', 12],
  ['0,125', 0],
  ['−20', -20],
  // One sign too few or too many: nobody knows what was meant.
  ['55 00', undefined],
  ['5 5000', undefined],
  ['10-12', undefined],
  ['много', undefined],
  ['', undefined],
])('«%s» is %s chips', (typed, chips) => {
  expect(readWholeNumber(typed)).toBe(chips)
})

test('what the product prints is read as it was, and fractions keep their comma', () => {
  for (const value of [0, 999, 55_000, 1_234_567])
    expect(
      [formatNumber, formatRubles, formatSigned].map((format) => readWholeNumber(format(value))),
    ).toEqual([value, value, value])
  // `readNumber` takes a lone comma as the decimal sign: 1,125 is 1.125 here, but
  // `readWholeNumber` would make 1125 of it.
  expect(['0,25', '41.5%', '1,125', '.5'].map(readNumber)).toEqual([0.25, 41.5, 1.125, 0.5])
})

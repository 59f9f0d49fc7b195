/*
 * Pins down the thresholds for chip colours, the make-up of piles and the rounding of written
 * amounts.
 */
import { expect, it } from 'vitest'
import { formatBigBlinds, formatCompactChips } from '../amounts.ts'
import { getChipColorByBB, getChipDenomination, pileOf } from './chips.ts'

it('tells by its colour what a chip is worth', () => {
  expect([0.5, 1, 5, 19.9, 20, 99, 100, 5000].map(getChipColorByBB)).toEqual([
    'white',
    'red',
    'green',
    'blue',
    'black',
    'purple',
    'gold',
    'gold',
  ])
  // An index past the last denomination still gives 100.
  expect([0, 1, 5, 7].map(getChipDenomination)).toEqual([1, 5, 100, 100])
})

// With a big blind of 20, 3000 chips are 150 blinds: all six colours qualify and the four dearest
// stay. 10 chips are half a blind, where none qualifies and two red chips stand in.
it.each([
  [3000, 'gold 2, purple 1, black 1, blue 1'],
  [1000, 'purple 2, black 1, blue 1, green 1'],
  [400, 'black 1, blue 1, green 1, red 1'],
  [140, 'green 1, red 1'],
  [60, 'red 2'],
  [10, 'red 2'],
])('lays out %s chips as %s', (amount, stacks) => {
  expect(
    pileOf(amount, 20)
      .map(({ colour, count }) => `${colour} ${count}`)
      .join(', '),
  ).toBe(stacks)
})

it('writes amounts in big blinds or briefly', () => {
  const blinds = [2500, 30, 200, 1999].map((amount) => formatBigBlinds(amount, 20))
  // 1999 chips are 99.95 blinds, which rounds to 100.0 but keeps its decimal, unlike 125.
  expect(blinds).toEqual(['125', '1.5', '10.0', '100.0'])
  expect([999, 1000, 1500, 999_999, 2_500_000].map(formatCompactChips)).toEqual([
    '999',
    '1.0K',
    '1.5K',
    '1000.0K',
    '2.5M',
  ])
})

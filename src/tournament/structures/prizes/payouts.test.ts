/*
 * Pins down how many places are paid for a field and how the percentages are spread over them,
 * both for the fixed tables and for the computed shares.
 */
import { describe, expect, it } from 'vitest'
import {
  buildPayoutStructure,
  defaultPayoutPercentages,
  getPaidPlacesCount,
  getPayoutPercentages,
} from './payouts.ts'

// Pairs such as 17 and 18 sit on both sides of a step. From 1000 on it is a tenth rounded down, so
// 1499 gives 149, and 2000 stops at the cap of 150.
it.each([
  [1, 0],
  [2, 2],
  [6, 2],
  [7, 3],
  [17, 3],
  [18, 4],
  [80, 10],
  [81, 12],
  [100, 15],
  [999, 63],
  [1000, 100],
  [1499, 149],
  [2000, 150],
])('%d entrants have %d paid places', (entrants, places) => {
  expect(getPaidPlacesCount(entrants)).toBe(places)
})

describe('percentages', () => {
  // These sizes have no fixed table. With 150 places the winner takes 18, and the second gets 82
  // less 148 × 0.5, which is 8, so that the rest keep their floor of 0.5. With 15, the last place
  // takes up the rounding difference and ends at 1.2.
  it.each([
    [11, [31.7, 21, 14.2, 9.8, 6.9, 5, 3.6, 2.7, 2.1, 1.6, 1.4]],
    [15, [31.2, 20.6, 13.8, 9.4, 6.5, 4.5, 3.2, 2.3, 1.7, 1.2, 1.1, 1.1, 1.1, 1.1, 1.2]],
    [150, [18, 8, ...Array(148).fill(0.5)]],
  ])('fall steadily over %d places', (places, expected) => {
    expect(getPayoutPercentages(places)).toEqual(expected)
  })

  it('add up to 100 for every number of places', () => {
    for (let places = 1; places <= 150; places++) {
      const total = getPayoutPercentages(places).reduce((sum, share) => sum + share, 0)
      expect(total, `${places} places`).toBeCloseTo(100, 6)
    }
  })

  it('belong to whoever asked', () => {
    // Writing into the result must not reach the shared table of three places, hence the copy.
    getPayoutPercentages(3)[0] = 0
    expect(getPayoutPercentages(3)).toEqual([50, 30, 20])
  })
})

it('keeps a number of places asked for, up to the number of entrants', () => {
  expect(defaultPayoutPercentages(7)).toEqual([50, 30, 20])
  expect(defaultPayoutPercentages(1)).toEqual([])
  expect(buildPayoutStructure(5, 9)).toHaveLength(5)
  expect(buildPayoutStructure(20, 11)).toHaveLength(11)
  // An explicit 0 is kept; only a missing argument brings in the usual number.
  expect(buildPayoutStructure(20, 0)).toEqual([])
})

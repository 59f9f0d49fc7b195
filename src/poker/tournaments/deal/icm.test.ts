/*
 * Checks the prize split against values worked out by hand. The drawn shares are compared within a
 * tolerance, with a seeded source of chance, while the quick estimate, the split by chips and the
 * rounding are compared exactly.
 */
import { expect, it } from 'vitest'
import { sum } from '@/core/sum.ts'
import { seededRandom } from '@/tournament/seating/seats/fixtures.ts'
import { calculateChipChop, calculateIcm, estimateIcm, roundShares } from './icm.ts'

// With two left the exact values are 0.6 × 700 + 0.4 × 300 = 540 and 0.4 × 700 + 0.6 × 300 = 460.
it.each([
  ['three in the prizes', [5000, 3000, 2000], [500, 300, 200], [383.9, 327.5, 288.6]],
  ['two left', [6000, 4000], [700, 300], [540, 460]],
  ['more prizes than players', [1000], [700, 300], [700]],
  ['somebody without chips', [6000, 0, 4000], [700, 300], [540, 0, 460]],
  ['no chips at all', [0, 0], [700, 300], [0, 0]],
])('values stacks: %s', (_, chips, payouts, values) => {
  const icm = calculateIcm(chips, payouts, 20_000, seededRandom(3))
  for (const [index, value] of values.entries()) expect(Math.abs((icm[index] ?? 0) - value)).toBeLessThan(6)
})

it('estimates them, and shares by chips alone', () => {
  const estimated = estimateIcm([5000, 3000, 2000], [500, 300, 200])
  // The first stack holds half the chips: 0.5 × 500 + 0.5 × 0.5 × (300 + 200) / 2 = 312.5.
  expect(estimated.map((value) => Number(value.toFixed(6)))).toEqual([312.5, 202.5, 140])
  expect(estimateIcm([500], [700, 300])).toEqual([700])
  expect(calculateChipChop([5000, 3000, 2000], 1000)).toEqual([500, 300, 200])
})

it('leaves nothing over, and comes to the same shares each time', () => {
  // Rounding down gives 999; the losses are equal and the sort is stable, so the first takes the
  // odd one.
  expect(calculateChipChop([100, 100, 100], 1000)).toEqual([334, 333, 333])
  const deal = () => roundShares(calculateIcm([7000, 3300, 1700, 900], [501, 299, 200]))
  expect(sum(deal())).toBe(1000)
  expect(deal()).toEqual(deal())
})

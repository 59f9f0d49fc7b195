/*
 * Checks how a prize table is made, edited by hand and read back from stored rows, following
 * percentages and points together.
 */
import { expect, it } from 'vitest'
import {
  addPrizePlace,
  defaultPrizes,
  type PrizePlace,
  removeLastPrizePlace,
  setPercentage,
  toPrizePlaces,
  totalPrizes,
} from './prize-structure.ts'

const points = (places: readonly PrizePlace[]) => places.map((row) => row.rps_points)
/**
 * Rounded to two decimals, because sharing out a removed place leaves endless fractions.
 */
const percentages = (places: readonly PrizePlace[]) => places.map((row) => Number(row.percentage.toFixed(2)))

it('splits 800 points of eight players over three places', () => {
  expect(points(defaultPrizes(8, 800))).toEqual([400, 240, 160])
  expect(defaultPrizes(1, 100)).toEqual([])
})

it('takes from every place for a new one, and shares out a removed one', () => {
  // Each of 50, 30 and 20 loses 0.1, and the new place gets the old last share less 0.5, 19.5. The
  // total of 119.2 is expected: adding doesn't rebalance.
  const more = addPrizePlace(defaultPrizes(8, 800), 800)
  expect(percentages(more)).toEqual([49.9, 29.9, 19.9, 19.5])
  expect(totalPrizes(more)).toMatchObject({ percentage: 119.2, isComplete: false })
  expect(percentages(addPrizePlace([], 800))).toEqual([5])

  // Eighteen entrants have four places: 40, 27, 19 and 14. The removed 14 gives 4.67 to each of
  // the other three.
  const fewer = removeLastPrizePlace(defaultPrizes(18, 1000), 1000)
  expect(percentages(fewer)).toEqual([44.67, 31.67, 23.67])
  // The points are 446, 316 and 236, so fractions are lost and the sum stays below 1000.
  expect(totalPrizes(fewer)).toEqual({ percentage: 100, isComplete: true, points: 998 })
  expect(removeLastPrizePlace(fewer.slice(0, 1), 1000)).toHaveLength(1)
})

it('takes a typed percentage, and nothing for what is no number', () => {
  const usual = defaultPrizes(8, 800)
  // 41.5% of 800 is 332; the other places keep their points.
  expect(points(setPercentage(usual, 1, 41.5, 800))).toEqual([332, 240, 160])
  expect(points(setPercentage(usual, 2, 0, 800))).toEqual([400, 0, 160])
})

it('works out the points that a stored row lacks', () => {
  const rows = [
    { place: 1, percentage: 65, rps_points: 70 },
    { place: 2, percentage: 35, rps_points: 0 },
  ]
  // The stored 70 stands although 65% of 100 would be 65, while a stored 0 counts as lacking and
  // becomes 35.
  expect(points(toPrizePlaces(rows, 100))).toEqual([70, 35])
})

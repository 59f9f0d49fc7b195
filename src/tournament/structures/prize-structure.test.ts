/*
 * Checks how prize places share a pool of points: the usual split, adding and removing places,
 * spotting edits and reading stored rows.
 */
import { expect, it } from 'vitest'
import {
  addPrizePlace,
  defaultPrizes,
  isEditedByHand,
  type PrizePlace,
  readPrizes,
  removeLastPrizePlace,
  setPercentage,
  totalPrizes,
} from './prize-structure.ts'

const points = (places: readonly PrizePlace[]) => places.map((row) => row.rps_points)
/**
 * Two decimals are enough to compare shares such as 44.67, which aren't whole.
 */
const percentages = (places: readonly PrizePlace[]) => places.map((row) => Number(row.percentage.toFixed(2)))

it('splits 800 points of eight players over three places', () => {
  expect(points(defaultPrizes(8, 800))).toEqual([400, 240, 160])
  expect(defaultPrizes(1, 100)).toEqual([])
})

it('takes from every place for a new one, and shares out a removed one', () => {
  const more = addPrizePlace(defaultPrizes(8, 800), 800)
  // The new place adds 19.5 while the others give up only 0.1 each, so the sum is 119.2 and the
  // table isn't complete.
  expect(percentages(more)).toEqual([49.9, 29.9, 19.9, 19.5])
  expect(totalPrizes(more)).toMatchObject({ percentage: 119.2, isComplete: false })
  expect(percentages(addPrizePlace([], 800))).toEqual([5])

  const fewer = removeLastPrizePlace(defaultPrizes(18, 1000), 1000)
  expect(percentages(fewer)).toEqual([44.67, 31.67, 23.67])
  // Points are whole for each place, so 447 + 317 + 237 make 1001 out of 1000.
  expect(totalPrizes(fewer)).toEqual({ percentage: 100, isComplete: true, points: 1001 })
  expect(removeLastPrizePlace(fewer.slice(0, 1), 1000)).toHaveLength(1)
})

it('knows a table that somebody has edited', () => {
  const usual = defaultPrizes(20, 500)
  expect(isEditedByHand(usual)).toBe(false)
  expect(isEditedByHand(setPercentage(usual, 1, '41.5', 500))).toBe(true)
})

it('works out the points that a stored row lacks', () => {
  const rows = [
    { place: 1, percentage: 65, rps_points: 70 },
    { place: 2, percentage: 35, rps_points: 0 },
  ]
  // The stored 70 is kept although 65 % of 100 would be 65; only the zero is worked out.
  expect(points(readPrizes(rows, 100))).toEqual([70, 35])
})

/*
 * Checks the order and labels of the chart points, and when a closing point is added.
 */
import { expect, test } from 'vitest'
import { buildRatingHistory } from './rating-history.ts'

const results = [
  { elo_before: 1050, elo_after: 1030, created_at: '2026-03-12T12:00:00+03:00' },
  { elo_before: 1000, elo_after: 1050, created_at: '2026-03-05T12:00:00+03:00' },
]

test('the line ends at the rating of today', () => {
  const untilResult = [
    { label: 'Start', rating: 1000 },
    { label: '5.3', rating: 1050 },
    { label: '12.3', rating: 1030 },
  ]
  expect(buildRatingHistory(results, 1030)).toEqual(untilResult)
  // The newest result ended at 1030, so 1500 differs and gets a point of its own.
  expect(buildRatingHistory(results, 1500)).toEqual([...untilResult, { label: 'Сегодня', rating: 1500 }])
  expect(buildRatingHistory([], 1030)).toEqual([])
})

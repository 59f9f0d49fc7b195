/*
 * Checks that the line of ratings is counted back from today's, with the results given newest
 * first.
 */
import { expect, test } from 'vitest'
import { buildRatingHistory } from './rating-history.ts'

// The changes sum to 30, so 1030 today means a start at 1000.
test('the line ends at the rating of today', () => {
  const results = [
    { elo_change: -20, created_at: '2026-03-12T12:00:00+03:00' },
    { elo_change: 50, created_at: '2026-03-05T12:00:00+03:00' },
  ]
  expect(buildRatingHistory(results, 1030)).toEqual([
    { label: 'Start', rating: 1000 },
    { label: '5.3', rating: 1050 },
    { label: '12.3', rating: 1030 },
  ])
  expect(buildRatingHistory([], 1030)).toEqual([])
})

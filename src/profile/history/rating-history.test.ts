import { expect, test } from 'vitest'
import { buildRatingHistory, tellRatings } from './rating-history.ts'

const results = [
  // Two clubs, each with a rating of its own.
  { elo_change: -20, elo_before: 120, elo_after: 100, created_at: '2026-03-12T12:00:00+03:00' },
  { elo_change: 50, elo_before: 900, elo_after: 950, created_at: '2026-03-05T12:00:00+03:00' },
]

test('the line ends at the rating of today', () => {
  expect(buildRatingHistory(results, 1030)).toEqual([
    { label: 'Start', rating: 1000 },
    { label: '5.3', rating: 1050 },
    { label: '12.3', rating: 1030 },
  ])
  expect(buildRatingHistory([], 1030)).toEqual([])
})

test('results in several clubs tell of one rating', () => {
  expect(tellRatings(results, 1030)).toMatchObject([
    { elo_before: 1050, elo_after: 1030 },
    { elo_before: 1000, elo_after: 1050 },
  ])
})

test('over all clubs the line follows what the portal tells, and loses what has grown old', () => {
  const told = results.map((result, index) => ({
    ...result,
    overall_before: index ? 100 : 150,
    overall_after: 150,
  }))
  expect(buildRatingHistory(told, 140).map(({ rating }) => rating)).toEqual([100, 150, 150, 140])
})

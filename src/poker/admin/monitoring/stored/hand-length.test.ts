/*
 * Checks averageLength with no hand, one and two: 30 and 45 seconds make 37.5, which rounds up to
 * 38.
 */
import { expect, it } from 'vitest'
import { averageLength } from './hand-length.ts'

const hand = (seconds: number) => ({
  started_at: '2026-12-31T20:00:00+00:00',
  completed_at: new Date(Date.parse('2026-12-31T20:00:00Z') + seconds * 1000).toISOString(),
})

it.each([
  [[], 0],
  [[30], 0],
  [[30, 45], 38],
])('hands of %j seconds last %i on average', (lengths, average) => {
  expect(averageLength(lengths.map(hand))).toBe(average)
})

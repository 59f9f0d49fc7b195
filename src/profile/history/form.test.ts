/*
 * Checks the form figures on a small history, listed newest first, and on an empty one.
 */
import { expect, test } from 'vitest'
import { getDaysInSystem, getPointsWon, getPrizeStreak, getRatingChange } from './form.ts'

const result = (position: number | null, elo_before: number, elo_after: number) => ({
  position,
  elo_before,
  elo_after,
  elo_change: elo_after - elo_before,
})

test('form is told from the newest results backwards', () => {
  // Read from the end, the rating goes 100, 120, 100, 130, 150. Gains of 20, 30 and 20 make 70;
  // the loss counts only in the net change of 50.
  const results = [result(2, 130, 150), result(1, 100, 130), result(5, 120, 100), result(1, 100, 120)]
  expect(getPrizeStreak(results)).toBe(2)
  expect(getPointsWon(results)).toBe(70)
  expect(getRatingChange(results)).toBe(50)
  expect(getPrizeStreak([result(null, 0, 0), ...results])).toBe(0)
  expect([getPrizeStreak([]), getPointsWon([]), getRatingChange([])]).toEqual([0, 0, 0])
})

test('the first day counts', () => {
  const now = new Date('2026-03-10T12:00:00Z')
  expect(getDaysInSystem('2026-03-10T11:00:00Z', now)).toBe(1)
  expect(getDaysInSystem('2026-03-01T11:00:00Z', now)).toBe(9)
})

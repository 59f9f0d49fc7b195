/*
 * Checks the level lookups on a structure of eight rows in which row 6 is the break. The expected
 * figures follow from that structure, so changing a length or the break's place shifts most of
 * them.
 */
import { expect, it } from 'vitest'
import { level } from './engine/simulation.ts'
import {
  clockText,
  countPlayedLevels,
  findNextBreak,
  isInBreak,
  levelStrip,
  UNREAD_LEVELS,
} from './levels.ts'

const LEVELS = [1, 2, 3, 4, 5, 6, 7, 8].map((number) => level(number, 1200, number === 6))
const withoutLevel5 = LEVELS.filter((row) => row.level !== 5)

it('tells how long play goes on until the next break', () => {
  // 600 seconds left of level 3, then levels 4 and 5 at 1200 each: 3000.
  expect(findNextBreak(LEVELS, 3, 600)).toMatchObject({ levelsUntilBreak: 3, seconds: 3000 })
  // A missing row counts with USUAL_LENGTH, so the sum holds only while that is 1200.
  expect(findNextBreak(withoutLevel5, 3, 600)?.seconds).toBe(3000)
  expect(findNextBreak(LEVELS, 5, 0)).toMatchObject({ levelsUntilBreak: 1, seconds: 0 })
  expect(findNextBreak(LEVELS, 6, 600)).toBeNull()
})

it.each([
  [null, [1, 2, 3, 4, 5], true],
  [4, [3, 4, 5, 6, 7], true],
  [7, [6, 7, 8], false],
  [99, [1, 2, 3, 4, 5], true],
])('shows the levels around level %s', (current, shown, hasMore) => {
  // An unknown level such as 99 gives index -1, and the start is clamped to 0.
  const strip = levelStrip(LEVELS, current, 5)
  expect(strip.shown.map((row) => row.level)).toEqual(shown)
  expect(strip.hasMore).toBe(hasMore)
})

it('counts levels without breaks, and minutes without an end', () => {
  expect(countPlayedLevels(LEVELS, 6)).toEqual({ played: 5, total: 7 })
  expect([0, 307, 3600, 7500].map(clockText)).toEqual(['00:00', '05:07', '60:00', '125:00'])
})

it('takes a level without blinds for a break only as long as the structure is unknown', () => {
  const levels = [level(1, 1200), { ...level(2, 1200), small_blind: 0, big_blind: 0 }, level(3, 600, true)]
  const isBreak = (
    known: typeof levels | typeof UNREAD_LEVELS,
    current_level: number,
    current_big_blind = 0,
  ) => isInBreak(known, { current_level, current_big_blind, level_left: null })
  expect([2, 3, 4].map((number) => isBreak(levels, number))).toEqual([false, true, false])
  expect(isBreak(UNREAD_LEVELS, 2)).toBe(true)
  // Row 3 is a break, but blinds of 200 outweigh it.
  expect(isBreak(levels, 3, 200), 'it has got a new number, the list comes later').toBe(false)
})

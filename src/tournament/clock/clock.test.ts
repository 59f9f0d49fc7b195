/*
 * Checks the clock's pure arithmetic through two tables of cases, one for reading the time left
 * and one for editing the current level. Both build on a standing record and on the same timer
 * resumed at one fixed moment, so no case depends on the real time.
 */
import { expect, it } from 'vitest'
import {
  type ClockColumns,
  editLevel,
  enterLevel,
  isRunning,
  secondsLeft,
  setTimeLeft,
  startTimer,
  stopTimer,
} from './clock.ts'
import { level } from './engine/simulation.ts'

const NOW = Date.UTC(2030, 0, 1, 18)
const standing = (timer_duration: number | null, timer_remaining: number | null): ClockColumns => ({
  current_level: 1,
  current_small_blind: 100,
  current_big_blind: 200,
  timer_duration,
  timer_remaining,
  level_started_at: null,
  level_left: null,
})
/**
 * 500 of 1200 seconds are left, so `level_started_at` lies 700 seconds before `NOW`.
 */
const started = startTimer(standing(1200, 500), NOW)

// Without a stored length the remaining 800 serves as one: 800 - 700 = 100. With 1260 left of 1200
// the start lies 60 seconds ahead, so half a minute later 1230 remain.
it.each([
  ['a level resumed with 500 seconds left', started, 0, 500],
  ['the same half a minute later', started, 30, 470],
  ['the same an hour later', started, 3600, 0],
  ['time added beyond the length of the level', setTimeLeft(started, 1260, NOW), 30, 1230],
  ['all time taken away', setTimeLeft(started, 0, NOW), 0, 0],
  ['stopped and looked at later', stopTimer(started, NOW + 20_000), 600, 480],
  ['a stopped clock at 0', standing(1200, 0), 0, 0],
  ['no length stored', { ...started, timer_duration: null, timer_remaining: 800 }, 0, 100],
  ['nothing stored', standing(null, null), 0, 1200],
  ['a level without a length', enterLevel(level(2, 0), true, NOW), 1, 1199],
])('everybody reads the same time left: %s', (_, timer, secondsLater, left) => {
  expect(secondsLeft(timer, NOW + secondsLater * 1000)).toBe(left)
})

// 1100 of 1200 counts as begun and stays 1100; 1200 of 1200 counts as not begun and becomes 1800.
it.each([
  ['running with more left than the new length', { ...standing(1200, 0), ...started }, 300, 300],
  ['running with less left', { ...standing(1200, 0), ...started }, 600, 500],
  ['begun and stopped', standing(1200, 1100), 1800, 1100],
  ['not begun yet', standing(1200, 1200), 1800, 1800],
])('an edited level that is %s', (_, record, newLength, left) => {
  const edited = editLevel(record, level(1, newLength), NOW)
  expect(edited.timer_duration).toBe(newLength)
  expect(isRunning(edited)).toBe(isRunning(record))
  expect(secondsLeft(edited, NOW)).toBe(left)
})

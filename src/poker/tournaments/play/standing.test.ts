/*
 * Checks how a player is placed in a field, and when the end of late registration is told.
 */
import { expect, it } from 'vitest'
import { findLevelsToEnter, findStanding } from './standing.ts'

const entry = (
  player_id: string,
  chips: number,
  status: 'registered' | 'playing' | 'eliminated' = 'playing',
) => ({
  player_id,
  chips,
  status,
})
/**
 * The three in play hold 4850 chips, on average 1616.67, which rounds to 1617.
 */
const FIELD = [entry('a', 900), entry('b', 3050), entry('c', 900), entry('d', 0, 'eliminated')]

it('places a player among those still in, equal stacks alike', () => {
  const { own, ...field } = findStanding(FIELD, 'c', 100)
  expect(field).toEqual({ playersLeft: 3, average: 1617, averageInBlinds: 16 })
  expect(own).toEqual({ position: 2, bigBlinds: 9 })
  // A stack passed separately replaces the entry's 900 for the blinds, but not for the place.
  expect(findStanding(FIELD, 'c', 100, 0).own).toEqual({ position: 2, bigBlinds: 0 })
  expect(findStanding(FIELD, 'd', 100).own).toBeUndefined()
  expect(findStanding([], 'a', null)).toMatchObject({ average: 0, averageInBlinds: 0 })
})

it.each([
  [3, null],
  [4, 3],
  [6, 1],
  [7, null],
  [null, null],
])('in level %s the last three levels of late entries are told: %s', (current_level, levels) => {
  // Level 6 is still open, so level 4 leaves 6 - 4 + 1 = 3.
  const rules = { late_registration_enabled: true, late_registration_level: 6, is_entry_closed: false }
  expect(findLevelsToEnter({ current_level, ...rules })).toBe(levels)
})

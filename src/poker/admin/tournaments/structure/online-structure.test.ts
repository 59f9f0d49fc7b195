/*
 * Checks how levels are added and scaled and how durations are worded, with the built-in templates
 * as input.
 */
import { expect, it } from 'vitest'
import {
  addOnlineBreak,
  addOnlineLevel,
  describeSeconds,
  ONLINE_BLIND_TEMPLATES,
  scaleBlinds,
  scaleTime,
} from './online-structure.ts'

const { turbo, deepstack } = ONLINE_BLIND_TEMPLATES

it('goes on from the last level that is played', () => {
  // The break is row 11 and is skipped: the last big blind of 2000 becomes the small blind, and
  // 2000 / 4 gives the ante of 500.
  const last = addOnlineLevel(addOnlineBreak(turbo), 240).at(-1)
  expect(last).toMatchObject({ level: 12, small_blind: 2000, big_blind: 4000, ante: 500, duration: 240 })
  const first = addOnlineLevel(addOnlineBreak([]), 300).at(-1)
  expect(first).toMatchObject({ level: 2, small_blind: 25, big_blind: 50, ante: 0, duration: 300 })
})

it('scales blinds and time in whole numbers, halves upward', () => {
  // The fifth row is a break; half of 25 is 12.5, which rounds to 13.
  const [first, , , , pause] = scaleBlinds(deepstack, 0.5)
  expect(first).toMatchObject({ small_blind: 13, big_blind: 25, duration: 900 })
  expect(pause).toMatchObject({ big_blind: 0, is_break: true, duration: 600 })
  expect(scaleTime(deepstack, 1.5)[4]?.duration).toBe(900)
})

it.each([
  [90, '1:30'],
  [600, '10 мин'],
  [30, '0:30'],
])('%i seconds are %s', (seconds, text) => expect(describeSeconds(seconds)).toBe(text))

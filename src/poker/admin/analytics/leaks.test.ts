/*
 * Pins the limits of the leak rules, the score and style that go with them, and the win rate with
 * its bar.
 */
import { expect, it } from 'vitest'
import { fillOf, findPlayerLeaks, playStyleOf, scoreOf, winRateOf } from './leaks.ts'

/**
 * Breaks no rule and has no style: the gap between vpip and pfr is 6, and af lies between 1.5 and
 * 2. Each case overrides some of it.
 */
const sound = { vpip: 24, pfr: 18, af: 1.8, wtsd: 28 }

// Four leaks would give 85 - 60 = 25, which the floor lifts to 40.
it.each([
  ['at both bounds', { vpip: 35, pfr: 25, wtsd: 35, af: 1.5 }, [], 85, ['Loose']],
  ['too many hands', { vpip: 40, pfr: 32 }, ['Preflop'], 70, ['Loose']],
  ['never raising', { pfr: 0, af: 0 }, ['Postflop'], 70, ['Passive']],
  [
    'a station',
    { vpip: 60, pfr: 5, af: 0.4, wtsd: 50 },
    ['Preflop', 'Aggression', 'Postflop', 'Showdown'],
    40,
    ['Loose', 'Passive'],
  ],
])('%s', (_, changes, categories, score, style) => {
  const stats = { ...sound, ...changes }
  const leaks = findPlayerLeaks(stats)
  expect(leaks.map(({ category }) => category)).toEqual(categories)
  expect(scoreOf(leaks.length)).toBe(score)
  expect(playStyleOf(stats)).toEqual(style)
})

// The first case is 20 / 200 * 100 = 10, a full bar; no hands give 0, its middle.
it.each([
  [20, 200, 10, 100],
  [0, 0, 0, 50],
  [-20, 100, -20, 0],
])('won %d big blinds in %d hands', (blinds_won, hands_played, rate, fill) => {
  const { bbPer100 } = winRateOf({ total_won: 0, total_lost: 0, blinds_won, hands_played })
  expect(bbPer100).toBe(rate)
  expect(fillOf(bbPer100)).toBe(fill)
})

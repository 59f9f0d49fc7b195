/*
 * Checks the path from raw counts through readPlayFigures to player types, trends, positions and
 * colours, mostly at the bounds where a result changes.
 */
import { expect, it } from 'vitest'
import { type PlayCounts, readPlayFigures } from './play-figures.ts'
import { hudStatColor, playerTypeClassifier } from './play-style.ts'

/**
 * With 100 hands as the default, vpip and pfr counts read directly as percentages.
 */
const counts = (part: string, changes: Partial<PlayCounts>): PlayCounts => ({
  part,
  hands: 100,
  vpip: 0,
  pfr: 0,
  three_bets: 0,
  three_bet_chances: 0,
  bets: 0,
  calls: 0,
  cbets: 0,
  cbet_chances: 0,
  cbet_folds: 0,
  cbets_faced: 0,
  flops: 0,
  showdowns: 0,
  showdowns_won: 0,
  ...changes,
})

// The order of the rules matters here. Nineteen hands with a VPIP of 100% stay Unknown, and the
// Maniac, with a gap of 5 and a factor of 7 / 2 = 3.5, would also fit LAG further down.
it.each([
  ['no hands', [], 'Unknown'],
  ['nineteen hands', [counts('all', { hands: 19, vpip: 19 })], 'Unknown'],
  ['both bounds', [counts('all', { vpip: 26, pfr: 14 })], 'TAG'],
  ['many calls', [counts('all', { vpip: 41, pfr: 20 })], 'Fish'],
  ['many raises', [counts('all', { vpip: 50, pfr: 45, bets: 7, calls: 2 })], 'Maniac'],
  ['calls to the end', [counts('all', { vpip: 35, pfr: 20, bets: 1, calls: 1 })], 'Station'],
])('%s', (_, rows, type) => {
  expect(playerTypeClassifier(readPlayFigures(rows)).type).toBe(type)
})

it('shows an arrow once the newest hands can be compared with enough others', () => {
  const newest = counts('newest', { vpip: 40, bets: 30, calls: 10 })
  const trends = (hands: number) =>
    readPlayFigures([counts('all', { hands, vpip: 60, bets: 60, calls: 40 }), newest])
  expect(trends(199)).toMatchObject({ vpipTrend: 'stable', afTrend: 'stable' })
  // The newest VPIP is 40 / 100 = 0.4 against (60 - 40) / (200 - 100) = 0.2 before; the factor is
  // 3 against 1.
  expect(trends(200)).toMatchObject({ vpipTrend: 'up', pfrTrend: 'stable', afTrend: 'up' })
})

it('lists positions from the button on', () => {
  const rows = ['BB', 'SB', 'BTN'].map((part) => counts(part, { hands: 3, vpip: 1 }))
  expect(readPlayFigures(rows).positionStats.map(({ position }) => position)).toEqual(['BTN', 'SB', 'BB'])
})

// Bounds themselves are not crossed: 35 is not above 35, so it is merely outside the usual range
// and yellow. A figure without bounds is white.
it.each([
  ['vpip', 36, 'green'],
  ['vpip', 35, 'yellow'],
  ['vpip', 18, 'white'],
  ['af', 1.4, 'blue'],
  ['threeBet', 12, 'white'],
  ['wsd', 44.9, 'red'],
  ['foldToCbet', 90, 'white'],
])('colours %s of %d %s', (stat, value, colour) => {
  expect(hudStatColor(stat, value)).toBe(colour)
})

/*
 * Checks the points and verdict that a tournament's settings earn, and the pace read from the mean
 * length of the played levels, with the generator's presets as samples.
 */
import { expect, it } from 'vitest'
import { BLIND_PRESETS } from '../generator/presets.ts'
import { analyseTournament, structurePace } from './tournament-analysis.ts'

// Third row: 10,000 chips for a fee of 1000 are 10 per rouble, so 50 - 10 + 0 + 5 = 45.
it.each([
  [{ starting_chips: 100_000, max_players: 20, tournament_format: 'freezeout' }, 95, 'Отлично', false],
  [{ starting_chips: 75_000, max_players: 9, tournament_format: 'knockout' }, 70, 'Хорошо', false],
  [{ starting_chips: 10_000, max_players: 9, tournament_format: 'freezeout' }, 45, 'Средний риск', true],
])('judges %o', (settings, score, verdict, isShallow) => {
  expect(analyseTournament({ ...settings, participation_fee: 1000 })).toMatchObject({
    score,
    verdict,
    isShallow,
  })
})

it('tells fast structures from slow ones', () => {
  const { express, classic, deep } = BLIND_PRESETS
  expect([express, classic, deep].map(({ levels }) => structurePace(levels))).toEqual([
    'Быстрая',
    'Средняя',
    'Медленная',
  ])
  expect(structurePace([])).toBeUndefined()
})

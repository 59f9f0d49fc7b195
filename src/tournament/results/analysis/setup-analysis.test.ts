/*
 * Checks the analysis of a setup at the limits of its rules: score, risk, duration and advice for
 * a table of setups, then the wording of its reasons. The rows include a zero buy-in, where the
 * stack ratio is NaN or infinite, and a field without limit.
 */
import { expect, it } from 'vitest'
import { analyzeTournament } from './setup-analysis.ts'

const STACK = 'Рассмотрите увеличение стартового стека до 75-100 бай-инов'
const FIELD = 'Оптимальное количество игроков: 6+'

it.each([
  // format, chips, buy-in, seats; score, risk, minutes, advice besides the blinds
  ['freezeout', 10_000, 100, 9, 87.5, 'low', 240, []],
  [
    'hyper-turbo',
    4_000,
    500,
    8,
    45.5,
    'high',
    48,
    [STACK, FIELD, 'Используйте повышенный контроль волатильности в RPS'],
  ],
  ['freezeout', 0, 0, 0, 67.5, 'medium', 240, [FIELD]],
  ['freezeout', 5_000, 0, 9, 77.5, 'medium', 312, []],
  ['freezeout', 50_000, 1_000, 9, 92.5, 'low', 192, [STACK]],
  ['knockout', 75_000, 1_000, 9, 92.5, 'low', 240, []],
  ['freezeout', 150_000, 1_000, 9, 92.5, 'low', 240, []],
  ['freezeout', 200_000, 1_000, Number.POSITIVE_INFINITY, 92.5, 'low', 312, []],
])(
  '%s with %i chips for %i ₽ and %i seats',
  (tournament_format, starting_chips, buy_in, max_players, ...expected) => {
    const result = analyzeTournament({ tournament_format, starting_chips, buy_in, max_players })
    const { overall_score, risk_level, predictions, recommendations } = result
    // The last recommendation, on blinds, is always there and is cut off. The first row scores
    // 87.5 because 0.25 × 30 is 7.5 and the low buy-in adds 5.
    expect([overall_score, risk_level, predictions.expected_duration, recommendations.slice(0, -1)]).toEqual(
      expected,
    )
  },
)

it('explains what it suggests', () => {
  const setup = { tournament_format: 'hyper-turbo', starting_chips: 4_000, buy_in: 500, max_players: 8 }
  const { rps_adjustments, warnings } = analyzeTournament(setup)
  expect(rps_adjustments.reasoning).toBe(
    'Для формата Hyper Turbo: Увеличен контроль волатильности из-за высокого фактора удачи. Снижены базовые очки из-за быстрого формата.',
  )
  // Three come from the profile, one from 8 chips a rouble and one from a likely field of 5.
  expect(warnings).toHaveLength(5)
})

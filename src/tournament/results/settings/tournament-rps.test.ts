/*
 * Checks the payout tables and the rating forecast with worked figures: how templates turn into
 * shares and roubles, how adding, removing and typing change a table, and what four finishes
 * bring.
 */
import { expect, it } from 'vitest'
import { DEFAULT_RATING_PROFILE } from '../rating-settings.ts'
import {
  addPayoutPlace,
  buildRatingScenarios,
  PAYOUT_TEMPLATES,
  removePayoutPlace,
  updatePayoutRow,
  withRoubles,
} from './tournament-rps.ts'

const { standard, turbo, flat } = PAYOUT_TEMPLATES

it('offers ready-made tables', () => {
  const roubles = (rows: ReturnType<typeof turbo>, total: number) =>
    withRoubles(rows, total).map((row) => row.amount)
  expect(roubles(standard(7), 7000)).toEqual([3500, 2100, 1400])
  // 70% of 1005 is 703.5 and 30% is 301.5. Each is rounded up by itself, so the places together
  // get 1006.
  expect(roubles(turbo(), 1005)).toEqual([704, 302])
  // 24 players give 8 places, so the first share is 100 / 8 = 12.5. Each next one loses a tenth of
  // that, down to 12.5 × 0.3 = 3.75.
  expect(flat(24).map((row) => row.percentage)).toEqual([12.5, 11.25, 10, 8.75, 7.5, 6.25, 5, 3.75])
  // Fewer than three players make no paid place.
  expect(flat(2)).toEqual([])
})

it('leaves out no paid place, and lets the roubles follow the fund unless they were typed', () => {
  // Place 3 with its 20% moves up to 2, and the new place 3 starts at 5%.
  const rows = addPayoutPlace(removePayoutPlace(standard(7), 2))
  expect(rows.map(({ place, percentage }) => [place, percentage])).toEqual([
    [1, 50],
    [2, 20],
    [3, 5],
  ])
  const typed = updatePayoutRow(rows, 2, { amount: 1500 })
  const roubles = (table: typeof rows, total: number) => withRoubles(table, total).map((row) => row.amount)
  expect(roubles(typed, 7000)).toEqual([3500, 1500, 350])
  expect(roubles(typed, 10_000)).toEqual([5000, 1500, 500])
  // A new percentage clears the typed 1500, so place 2 follows the fund again: 30% of 10,000.
  expect(roubles(updatePayoutRow(typed, 2, { percentage: 30 }), 10_000)).toEqual([5000, 3000, 500])
})

it('foresees a win, a third place, the last prize and none', () => {
  const settings = {
    ...DEFAULT_RATING_PROFILE,
    base_points: 5,
    enable_position_bonus: true,
    first_place_bonus: 30,
    top_3_bonus: 2,
  }
  const changes = (rows: ReturnType<typeof standard>) =>
    buildRatingScenarios(rows, 2000, settings).map((scenario) => scenario.totalChange)
  expect(changes(standard(20))).toEqual([800 + 5 + 32, 380 + 5 + 2, 280 + 5, 0])
  // Two places are paid: 70% of 2000 plus 5 and 32 for the win, 30% plus 5 and 2 for the last
  // prize. Place 3 is outside the table and brings 0.
  expect(changes(turbo())).toEqual([1437, 0, 607, 0])
  expect(changes([])).toEqual([])
})

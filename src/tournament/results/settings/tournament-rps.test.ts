import { expect, it } from 'vitest'
import { DEFAULT_RATING_PROFILE } from '../rating-settings.ts'
import {
  addPayoutPlace,
  buildRatingScenarios,
  PAYOUT_TEMPLATES,
  removePayoutPlace,
  updatePayoutRow,
} from './tournament-rps.ts'

const { standard, turbo, flat } = PAYOUT_TEMPLATES

it('offers ready-made tables', () => {
  expect(standard(7, 7000).map((row) => row.amount)).toEqual([3500, 2100, 1400])
  expect(turbo(0, 1005).map((row) => row.amount)).toEqual([704, 302])
  expect(flat(24, 0).map((row) => row.percentage)).toEqual([12.5, 11.25, 10, 8.75, 7.5, 6.25, 5, 3.75])
  expect(flat(2, 0)).toEqual([])
})

it('leaves out no paid place, and lets the roubles follow the percentages', () => {
  const rows = addPayoutPlace(removePayoutPlace(standard(7, 7000), 2), 7000)
  expect(rows).toMatchObject([
    { place: 1, percentage: 50 },
    { place: 2, percentage: 20 },
    { place: 3, percentage: 5, amount: 350 },
  ])
  expect(updatePayoutRow(rows, 2, { percentage: 30 }, 7000)[1]).toMatchObject({
    percentage: 30,
    amount: 2100,
  })
  expect(updatePayoutRow(rows, 2, { amount: 1500 }, 7000)[1]).toMatchObject({ percentage: 20, amount: 1500 })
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
  expect(changes(standard(20, 20_000))).toEqual([800 + 5 + 32, 380 + 5 + 2, 280 + 5, 0])
  expect(changes(turbo(20, 20_000))).toEqual([1437, 0, 607, 0])
  expect(changes([])).toEqual([])
})

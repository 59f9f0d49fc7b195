import { sum } from '@/core/sum.ts'
import { defaultPayoutPercentages } from '../../structures/prizes/payouts.ts'
import { splitPool } from '../../structures/prizes/prize-structure.ts'
import type { RatingSystemSettings } from '../rating-settings.ts'

/** A paid place of one tournament as its settings show it: a share of the entry money, and what it is in roubles. */
export interface PayoutDraftRow {
  place: number
  percentage: number
  amount: number
}

type Rows = readonly PayoutDraftRow[]

/** Roubles; half a one counts as a whole one. */
export const shareOfMoney = (total: number, percentage: number) => Math.round((total * percentage) / 100)

const toRows = (percentages: readonly number[], total: number): PayoutDraftRow[] =>
  percentages.map((percentage, index) => ({
    place: index + 1,
    percentage,
    amount: shareOfMoney(total, percentage),
  }))

/** Ready-made tables for a field of so many players who paid `total` roubles. */
export const PAYOUT_TEMPLATES = {
  standard: (players: number, total: number) => toRows(defaultPayoutPercentages(players), total),
  turbo: (_: number, total: number) => toRows([70, 30], total),
  /** The shares fall slowly and don't add up to 100. */
  flat: (players: number, total: number) => {
    const places = Math.min(Math.floor(players / 3), 8)
    return toRows(
      Array.from({ length: places }, (_, index) => ((100 / places) * (10 - index)) / 10),
      total,
    )
  },
}

export const addPayoutPlace = (rows: Rows, total: number): PayoutDraftRow[] => [
  ...rows,
  { place: Math.max(0, ...rows.map((row) => row.place)) + 1, percentage: 5, amount: shareOfMoney(total, 5) },
]

/** Those behind it move up: no paid place is left out. */
export const removePayoutPlace = (rows: Rows, place: number): PayoutDraftRow[] =>
  rows.filter((row) => row.place !== place).map((row, index) => ({ ...row, place: index + 1 }))

/** The roubles follow from the percentage, and may then be rounded by hand. An emptied cell counts as 0. */
export const updatePayoutRow = (
  rows: Rows,
  place: number,
  change: Partial<Pick<PayoutDraftRow, 'percentage' | 'amount'>>,
  total: number,
): PayoutDraftRow[] =>
  rows.map((row) => {
    if (row.place !== place) return row
    const { percentage } = change
    return { ...row, ...(percentage !== undefined && { amount: shareOfMoney(total, percentage) }), ...change }
  })

export interface RatingScenario {
  scenario: string
  basePoints: number
  prizePoints: number
  positionBonus: number
  totalChange: number
  estimatedNewRating: number
}

const EXAMPLE_RATING = 1500

/** What four typical finishes would bring, before modifiers and bounds. */
export function buildRatingScenarios(
  rows: Rows,
  pool: number,
  settings: RatingSystemSettings,
): RatingScenario[] {
  if (!rows.length) return []
  const finishes: [scenario: string, position: number][] = [
    ['🥇 Победа (1 место)', 1],
    ['🥉 Призовое место (3)', 3],
    [`📊 Последнее ITM (${rows.length})`, rows.length],
    ['❌ Вне призов', rows.length + 1],
  ]
  const { first_place_bonus, second_place_bonus, third_place_bonus, top_3_bonus } = settings
  const prizes = splitPool(rows, pool)
  return finishes.map(([scenario, position]) => {
    const isPaid = position <= rows.length
    const placeBonus = [first_place_bonus, second_place_bonus, third_place_bonus][position - 1]
    const parts = {
      basePoints: isPaid ? settings.base_points + settings.participation_bonus : 0,
      prizePoints: prizes.find((prize) => prize.place === position)?.rps_points ?? 0,
      positionBonus:
        isPaid && settings.enable_position_bonus && placeBonus !== undefined ? placeBonus + top_3_bonus : 0,
    }
    const totalChange = sum(Object.values(parts))
    return { scenario, ...parts, totalChange, estimatedNewRating: EXAMPLE_RATING + totalChange }
  })
}

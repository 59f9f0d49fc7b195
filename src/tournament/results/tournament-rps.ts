import { sum } from '@/core/sum.ts'
import { defaultPayoutPercentages } from '../structures/payouts.ts'
import type { RatingSystemSettings } from './rating-settings.ts'

/** A paid place of one tournament as its settings show it: a share of the entry money, and what it is in roubles. */
export interface PayoutDraftRow {
  place: number
  percentage: number
  amount: number
}

type Rows = readonly PayoutDraftRow[]

/** Half a rouble or point counts as a whole one. */
const share = (total: number, percentage: number) => Math.round((total * percentage) / 100)

const toRows = (percentages: readonly number[], total: number): PayoutDraftRow[] =>
  percentages.map((percentage, index) => ({
    place: index + 1,
    percentage,
    amount: share(total, percentage),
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
  { place: Math.max(0, ...rows.map((row) => row.place)) + 1, percentage: 5, amount: share(total, 5) },
]

/** The others keep their numbers. */
export const removePayoutPlace = (rows: Rows, place: number) => rows.filter((row) => row.place !== place)

/** An emptied cell counts as 0; the other figure of the row stays. */
export const updatePayoutRow = (
  rows: Rows,
  place: number,
  field: 'percentage' | 'amount',
  typed: string | number,
): PayoutDraftRow[] =>
  rows.map((row) => (row.place === place ? { ...row, [field]: Number(typed) || 0 } : row))

/** The rating points shown beside a payout in roubles. What the place really earns follows from the pool. */
export const rowRpsPoints = ({ amount }: PayoutDraftRow, settings: RatingSystemSettings) =>
  Math.min(
    Math.max(share(amount, settings.prize_coefficient), settings.min_prize_points),
    settings.max_prize_points,
  )

/** An emptied field means the usual rate. */
export const poolCoefficient = (settings: Pick<RatingSystemSettings, 'pool_coefficient'>) =>
  settings.pool_coefficient || 0.1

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
  return finishes.map(([scenario, position]) => {
    const isPaid = position <= rows.length
    const percentage = rows.find((row) => row.place === position)?.percentage ?? 0
    const placeBonus = [first_place_bonus, second_place_bonus, third_place_bonus][position - 1]
    const parts = {
      basePoints: isPaid ? settings.base_points + settings.participation_bonus : 0,
      prizePoints: isPaid ? share(pool, percentage) : 0,
      positionBonus:
        isPaid && settings.enable_position_bonus && placeBonus !== undefined ? placeBonus + top_3_bonus : 0,
    }
    const totalChange = sum(Object.values(parts))
    return { scenario, ...parts, totalChange, estimatedNewRating: EXAMPLE_RATING + totalChange }
  })
}

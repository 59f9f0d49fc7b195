import { sum } from '@/core/sum.ts'
import { defaultPayoutPercentages } from '../../structures/prizes/payouts.ts'
import { splitPool } from '../../structures/prizes/prize-structure.ts'
import type { RatingSystemSettings } from '../rating-settings.ts'

/** A paid place of one tournament: a share of the entry money. */
export interface PayoutDraftRow {
  place: number
  percentage: number
  /** Roubles, where somebody has typed them; 0 as long as they follow from the share. */
  amount: number
}

type Rows = readonly PayoutDraftRow[]

/** With the roubles that the places get while the entry money is `total`; half a one counts as a whole one. */
export const withRoubles = (rows: Rows, total: number): PayoutDraftRow[] =>
  rows.map((row) => ({ ...row, amount: row.amount || Math.round((total * row.percentage) / 100) }))

const toRows = (percentages: readonly number[]): PayoutDraftRow[] =>
  percentages.map((percentage, index) => ({ place: index + 1, percentage, amount: 0 }))

/** Ready-made tables for a field of so many players. */
export const PAYOUT_TEMPLATES = {
  standard: (players: number) => toRows(defaultPayoutPercentages(players)),
  turbo: () => toRows([70, 30]),
  /** The shares fall slowly and don't add up to 100. */
  flat: (players: number) => {
    const places = Math.min(Math.floor(players / 3), 8)
    return toRows(Array.from({ length: places }, (_, index) => ((100 / places) * (10 - index)) / 10))
  },
}

export const addPayoutPlace = (rows: Rows): PayoutDraftRow[] => [
  ...rows,
  { place: Math.max(0, ...rows.map((row) => row.place)) + 1, percentage: 5, amount: 0 },
]

/** Those behind it move up: no paid place is left out. */
export const removePayoutPlace = (rows: Rows, place: number): PayoutDraftRow[] =>
  rows.filter((row) => row.place !== place).map((row, index) => ({ ...row, place: index + 1 }))

/** The roubles follow from the percentage, and may then be rounded by hand: an emptied cell follows again. */
export const updatePayoutRow = (
  rows: Rows,
  place: number,
  change: Partial<Pick<PayoutDraftRow, 'percentage' | 'amount'>>,
): PayoutDraftRow[] => rows.map((row) => (row.place === place ? { ...row, amount: 0, ...change } : row))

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

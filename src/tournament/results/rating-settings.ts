import { rublesToRps } from '../record/money.ts'
import { DEFAULT_POINTS_SETTINGS } from './points.ts'

/** The platform's one set of rating settings: what points follow from, and what the analysis of a tournament shows. */
export const DEFAULT_RATING_PROFILE = {
  ...DEFAULT_POINTS_SETTINGS,
  profile_name: 'Базовый',
  tournament_types: ['standard', 'freezeout', 'deepstack', 'turbo'],
  bubble_bonus: 0,
  prize_coefficient: 0.1,
  min_prize_points: 0,
  volatility_control: 0,
  weights: { position_weight: 1 },
}

export type RatingSystemSettings = typeof DEFAULT_RATING_PROFILE

/** Stored settings over the defaults, key by key. Fails when the text is no JSON. */
export const parseRatingSettings = (stored: string): RatingSystemSettings => ({
  ...DEFAULT_RATING_PROFILE,
  ...JSON.parse(stored),
})

/** What 1000 roubles are worth. */
export const pointsPer1000 = (settings: Pick<RatingSystemSettings, 'pool_coefficient'>) =>
  rublesToRps(1000, settings.pool_coefficient)

/** How somebody finished, for a change of rating that doesn't follow from a pool. */
export interface RatingChangeInput {
  position: number
  /** One for each paid place. */
  payoutStructure: readonly unknown[]
  /** Roubles. */
  prizeAmount: number
  rebuys: number
  addons: number
  totalPlayers: number
  buyIn: number
  currentRating: number
}

export function calculateRatingChange(input: RatingChangeInput, settings: RatingSystemSettings) {
  const { position, payoutStructure, prizeAmount, totalPlayers, buyIn, currentRating } = input
  const rebuys = input.rebuys * settings.rebuy_multiplier
  const addons = input.addons * settings.addon_multiplier
  const basePoints = settings.base_points + settings.participation_bonus
  const isPaid = position <= payoutStructure.length && prizeAmount > 0
  const prizePoints = isPaid
    ? Math.max(settings.min_prize_points, Math.floor(prizeAmount * settings.prize_coefficient))
    : 0
  const placeBonus = [settings.first_place_bonus, settings.top_3_bonus, settings.top_3_bonus][position - 1]
  const positionBonus = settings.enable_position_bonus ? (placeBonus ?? 0) : 0
  const bubbleBonus = position === payoutStructure.length + 1 ? settings.bubble_bonus : 0

  let points = basePoints + rebuys + addons + prizePoints + positionBonus + bubbleBonus
  if (settings.field_size_modifier) points = Math.floor((points * Math.log10(totalPlayers)) / 2)
  if (settings.buy_in_modifier) points = Math.floor((points * Math.log10(buyIn || 1000)) / 3)
  if (settings.progressive_scaling && currentRating > 1000)
    points = Math.floor(points * settings.high_rating_dampening)
  const newRating = Math.min(settings.max_rating, Math.max(settings.min_rating, currentRating + points))
  return {
    basePoints,
    rebuyAddonPoints: rebuys + addons,
    prizePoints,
    positionBonus,
    bubbleBonus,
    totalChange: newRating - currentRating,
    newRating,
    breakdown: {
      base: settings.base_points,
      participation: settings.participation_bonus,
      rebuys,
      addons,
      prize: prizePoints,
      position: positionBonus,
    },
  }
}

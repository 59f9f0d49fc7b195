/*
 * Holds the default rating settings, lays stored ones over them and works out a rating change from
 * a finish. The change is built in a fixed order: the parts are summed, the enabled modifiers
 * scale the sum one after another, and the new rating is limited last. Nothing is stored here, so
 * the same input and settings give the same result.
 */
import { rublesToRps } from '../record/money.ts'
import { DEFAULT_POINTS_SETTINGS } from './points.ts'

/**
 * The platform's one set of rating settings. Points follow from the first ones and from those that the analysis of a
 * tournament shows; the others are kept for whoever has stored them, or reads the files.
 */
export const DEFAULT_RATING_PROFILE = {
  ...DEFAULT_POINTS_SETTINGS,
  profile_name: 'Базовый',
  profile_description: 'Стандартная система расчёта RPS: 1000₽ = 100 RPS',
  tournament_types: ['standard', 'freezeout', 'deepstack', 'turbo'],
  bubble_bonus: 0,
  prize_coefficient: 0.1,
  min_prize_points: 0,
  max_prize_points: 99999,
  volatility_control: 0,
  weights: {
    position_weight: 1,
    prize_weight: 1,
    field_size_weight: 1,
    buy_in_weight: 1,
    duration_weight: 1,
    performance_weight: 1,
  },

  double_rebuy_multiplier: 0,
  late_entry_penalty: 0,
  pool_based_system: true,
  prize_distribution_weight: 1,
  top_10_percent_bonus: 0,
  top_25_percent_bonus: 0,
  itm_bonus: 0,
  elimination_penalty: false,
  heads_up_bonus: 0,
  duration_multiplier: false,
  late_finish_bonus: 0,
  field_size_breakpoints: [25, 50, 100, 200, 500],
  buy_in_tiers: [{ min: 0, max: 999999, multiplier: 1 }],
  knockout_bonus: 0,
  guarantee_modifier: false,
  satellite_modifier: false,
  freeroll_modifier: 1,
  turbo_modifier: 1,
  deepstack_modifier: 1,
  skill_gap_adjustment: false,
  rating_confidence_factor: 1,
  time_of_day_modifier: false,
  day_of_week_modifier: false,
  holiday_modifier: 1,
  auto_apply: true,
  require_confirmation: false,
  min_players_for_rating: 2,
  rating_decay: false,
  decay_rate: 0,
}

/**
 * Follows the defaults, so a setting added there becomes part of the type as well.
 */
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
  /**
   * Counted from 1, as the lookup of the place bonus relies on it.
   */
  position: number
  /** One for each paid place. */
  payoutStructure: readonly unknown[]
  /** Roubles. */
  prizeAmount: number
  rebuys: number
  addons: number
  totalPlayers: number
  /**
   * Roubles; 0 is taken for 1000 where the fee scales the points.
   */
  buyIn: number
  currentRating: number
}

export function calculateRatingChange(input: RatingChangeInput, settings: RatingSystemSettings) {
  const { position, payoutStructure, prizeAmount, totalPlayers, buyIn, currentRating } = input
  const rebuys = input.rebuys * settings.rebuy_multiplier
  const addons = input.addons * settings.addon_multiplier
  const basePoints = settings.base_points + settings.participation_bonus
  // Both are needed: a paid place without a prize gets no prize points, not even min_prize_points.
  const isPaid = position <= payoutStructure.length && prizeAmount > 0
  const prizePoints = isPaid
    ? Math.max(settings.min_prize_points, Math.floor(prizeAmount * settings.prize_coefficient))
    : 0
  // The winner gets first_place_bonus instead of top_3_bonus, not on top of it. From the fourth
  // place on the lookup gives undefined, which counts as 0 below.
  const placeBonus = [settings.first_place_bonus, settings.top_3_bonus, settings.top_3_bonus][position - 1]
  const positionBonus = settings.enable_position_bonus ? (placeBonus ?? 0) : 0
  // With five paid places this is the sixth. It doesn't depend on enable_position_bonus.
  const bubbleBonus = position === payoutStructure.length + 1 ? settings.bubble_bonus : 0

  let points = basePoints + rebuys + addons + prizePoints + positionBonus + bubbleBonus
  // Neutral at 100 players; with 10 of them 500 points become 250. Each modifier rounds down
  // before the next one starts, so changing their order can change the result.
  if (settings.field_size_modifier) points = Math.floor((points * Math.log10(totalPlayers)) / 2)
  if (settings.buy_in_modifier) points = Math.floor((points * Math.log10(buyIn || 1000)) / 3)
  // Looks at the rating before this finish: at exactly 1000 nothing is dampened yet.
  if (settings.progressive_scaling && currentRating > 1000)
    points = Math.floor(points * settings.high_rating_dampening)
  // The limits apply to the rating, not to the points. With a highest rating of 2000, somebody at
  // 1990 who earns 500 gains 10, and somebody already at 3000 loses 1000.
  const newRating = Math.min(settings.max_rating, Math.max(settings.min_rating, currentRating + points))
  // The parts are given as they were before modifiers and limits, so they needn't add up to
  // totalChange.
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

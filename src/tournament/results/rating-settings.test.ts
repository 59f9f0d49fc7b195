/*
 * Checks that stored settings replace the defaults key by key, and that a rating change is summed,
 * scaled and kept within its limits. Each case of the table overrides a few fields of one common
 * finish and of the default profile, so its expected number shows what those fields do.
 */
import { expect, it } from 'vitest'
import {
  calculateRatingChange,
  DEFAULT_RATING_PROFILE,
  parseRatingSettings,
  type RatingChangeInput,
  type RatingSystemSettings,
} from './rating-settings.ts'

it('lays stored settings over the defaults, a record as a whole', () => {
  const settings = parseRatingSettings('{"base_points": 5, "weights": {"position_weight": 2}}')
  expect(settings).toMatchObject({ base_points: 5, pool_coefficient: 0.1, prize_coefficient: 0.1 })
  // The other weights are gone: the record is replaced as a whole, not merged key by key inside.
  expect(settings.weights).toEqual({ position_weight: 2 })
  expect(() => parseRatingSettings('no settings')).toThrow()
})

const bonuses = { enable_position_bonus: true, first_place_bonus: 30, top_3_bonus: 10, bubble_bonus: 7 }

it.each<[string, Partial<RatingChangeInput>, Partial<RatingSystemSettings>, number]>([
  ['a prize counts a tenth', {}, {}, 500],
  ['no prize, no least points for it', { prizeAmount: 0 }, { min_prize_points: 50 }, 0],
  ['everybody gets the fixed points', { position: 9 }, { base_points: 5, participation_bonus: 1 }, 6],
  ['entries count', { position: 9, rebuys: 2, addons: 1 }, { rebuy_multiplier: 3, addon_multiplier: 4 }, 10],
  ['the winner has a bonus of his own', { prizeAmount: 0 }, bonuses, 30],
  ['the third has that of the first three', { position: 3, prizeAmount: 0 }, bonuses, 10],
  ['the bubble is the first place without a prize', { position: 6 }, bonuses, 7],
  ['the one behind it gets nothing', { position: 7 }, bonuses, 0],
  ['a field of ten halves', { totalPlayers: 10 }, { field_size_modifier: true }, 250],
  ['a missing entry fee counts as 1000', { buyIn: 0 }, { buy_in_modifier: true }, 500],
  [
    'a high rating grows slower',
    { currentRating: 1001 },
    { progressive_scaling: true, high_rating_dampening: 0.5 },
    250,
  ],
  ['a rating above the highest falls to it', { currentRating: 3000 }, { max_rating: 2000 }, -1000],
])('%s', (_, input, settings, change) => {
  // A field of 100 and a fee of 1000 leave the points as they are under both modifiers, since
  // log10(100) / 2 and log10(1000) / 3 are 1. A case sees a modifier's effect only by changing one
  // of them.
  const finish = {
    position: 1,
    payoutStructure: Array(5).fill(null),
    prizeAmount: 5000,
    rebuys: 0,
    addons: 0,
    totalPlayers: 100,
    buyIn: 1000,
    currentRating: 1000,
    ...input,
  }
  expect(calculateRatingChange(finish, { ...DEFAULT_RATING_PROFILE, ...settings }).totalChange).toBe(change)
})

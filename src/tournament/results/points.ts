import { buildPayoutStructure } from '../structures/payouts.ts'

/** Everybody starts with this rating, in a club and over all clubs. */
export const STARTING_RATING = 100

/** One RPS point stands for ten roubles of entry fees. */
export const rublesToRps = (roubles: number) => Math.round(roubles / 10)

/** The pool of a tournament from its counts and fees, each part rounded by itself. */
export const calculateRpsPool = (
  entrants: number,
  fee: number,
  reentries = 0,
  reentryFee = 0,
  addons = 0,
  addonFee = 0,
) => rublesToRps(entrants * fee) + rublesToRps(reentries * reentryFee) + rublesToRps(addons * addonFee)

/** The pool from what each entry has paid. Screens round at different steps, and their figures differ for it. */
export function sumRpsPool(
  payments: number[],
  { coefficient, roundsDown }: { coefficient: number; roundsDown: 'each entry' | 'the total' | 'never' },
): number {
  const each = (points: number) => (roundsDown === 'each entry' ? Math.floor(points) : points)
  if (roundsDown === 'the total') return Math.floor(sum(payments) * coefficient)
  return sum(payments.map((roubles) => each(roubles * coefficient)))
}

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

export const formatRps = (points: number) => `${points.toLocaleString('ru-RU')} RPS`

/** What the administrators may turn about the points of a place. */
export const DEFAULT_POINTS_SETTINGS = {
  /** Points per rouble of entry fees. */
  pool_coefficient: 0.1,
  base_points: 0,
  participation_bonus: 0,
  enable_position_bonus: false,
  first_place_bonus: 0,
  second_place_bonus: 0,
  third_place_bonus: 0,
  top_3_bonus: 0,
  rebuy_multiplier: 0,
  addon_multiplier: 0,
  field_size_modifier: false,
  buy_in_modifier: false,
  progressive_scaling: false,
  high_rating_dampening: 1,
  min_rating: 100,
  max_rating: 99999,
}

export type PointsSettings = typeof DEFAULT_POINTS_SETTINGS

/** The stored settings over the defaults, which also stand in for a text that can't be read. */
export function readPointsSettings(stored: string | null | undefined): PointsSettings {
  try {
    const given = Object.entries(JSON.parse(stored || '{}') ?? {})
    return { ...DEFAULT_POINTS_SETTINGS, ...Object.fromEntries(given.filter(([, value]) => value !== null)) }
  } catch {
    return DEFAULT_POINTS_SETTINGS
  }
}

/** How a player finished, and what he had bought. */
export interface FinalResult {
  player_id: string
  /** 1 for the winner. */
  position: number
  rebuys: number
  addons: number
}

export interface Payout {
  percentage: number
  /** Points of the place; without them it gets its percentage of the pool. */
  rps_points: number | null
}

export interface RatedField {
  /** Roubles that each entry has paid, also of players without a place. */
  payments: number[]
  entryFee: number
  /** In order of places; none: the usual table for the field. */
  payouts: Payout[]
  /** Prices on players' heads that somebody has earned. */
  claims: { claimed_by: string | null; bounty_rps: number }[]
  /** Ratings before the tournament by player: of its club, or over all clubs when it has none. */
  ratings: Map<string, number>
  settings: PointsSettings
}

export type RatedResult = {
  player_id: string
  position: number
  elo_before: number
  elo_after: number
  elo_change: number
}

/** Points for the paid places and for claimed bounties, and the ratings they lead to. */
export function rateResults(results: FinalResult[], field: RatedField): RatedResult[] {
  const { settings } = field
  const pool = sumRpsPool(field.payments, {
    coefficient: settings.pool_coefficient,
    roundsDown: 'each entry',
  })
  const payouts: Payout[] = field.payouts.length
    ? field.payouts
    : buildPayoutStructure(results.length).map(({ percentage }) => ({ percentage, rps_points: null }))

  return results.map((result) => {
    const before = field.ratings.get(result.player_id) || STARTING_RATING
    const payout = payouts[result.position - 1]
    const earned = payout
      ? scalePoints(
          getPlacePoints(result, payout, pool, settings),
          results.length,
          field.entryFee,
          before,
          settings,
        )
      : 0
    const claimed = sum(
      field.claims.filter((claim) => claim.claimed_by === result.player_id).map((claim) => claim.bounty_rps),
    )
    const wished = before + Math.round(earned) + claimed
    const after = Math.min(settings.max_rating, Math.max(settings.min_rating, wished))
    return {
      player_id: result.player_id,
      position: result.position,
      elo_before: before,
      elo_after: after,
      elo_change: after - before,
    }
  })
}

function getPlacePoints(result: FinalResult, payout: Payout, pool: number, settings: PointsSettings): number {
  const { first_place_bonus, second_place_bonus, third_place_bonus, top_3_bonus } = settings
  const placeBonus = [first_place_bonus, second_place_bonus, third_place_bonus][result.position - 1]
  const hasBonus = settings.enable_position_bonus && placeBonus !== undefined
  const stated = payout.rps_points ?? 0
  return (
    (stated > 0 ? stated : Math.floor((pool * payout.percentage) / 100)) +
    settings.base_points +
    settings.participation_bonus +
    (hasBonus ? placeBonus + top_3_bonus : 0) +
    result.rebuys * settings.rebuy_multiplier +
    result.addons * settings.addon_multiplier
  )
}

/** Large and dear tournaments can count for more, and points above a high rating for less. */
function scalePoints(
  points: number,
  fieldSize: number,
  entryFee: number,
  rating: number,
  settings: PointsSettings,
): number {
  let scaled = points
  if (settings.field_size_modifier && fieldSize > 1) scaled = Math.floor((scaled * Math.log10(fieldSize)) / 2)
  if (settings.buy_in_modifier && entryFee > 0) scaled = Math.floor((scaled * Math.log10(entryFee)) / 3)
  if (settings.progressive_scaling && rating > 1000)
    scaled = Math.floor(scaled * settings.high_rating_dampening)
  return scaled
}

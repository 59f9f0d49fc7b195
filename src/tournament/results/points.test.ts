import { describe, expect, it } from 'vitest'
import { computeGlobalRps, getRatingDecayWeight } from './global-rps.ts'
import {
  calculateRpsPool,
  DEFAULT_POINTS_SETTINGS,
  formatRps,
  type PointsSettings,
  type RatedField,
  rateResults,
  readPointsSettings,
  sumRpsPool,
} from './points.ts'

describe('the pool', () => {
  it.each([
    [[5, 1000, 2, 1000, 1, 500], 750],
    [[1, 1005], 101],
    [[1, 5, 1, 5], 2],
    [[0, 1000], 0],
  ] as [Parameters<typeof calculateRpsPool>, number][])('of %j is %i', (counts, points) => {
    expect(calculateRpsPool(...counts)).toBe(points)
  })

  it('is rounded where the screen rounds', () => {
    const payments = [1005, 1005, 2005]
    const pool = (roundsDown: Parameters<typeof sumRpsPool>[1]['roundsDown']) =>
      sumRpsPool(payments, { coefficient: 0.1, roundsDown })
    expect([pool('each entry'), pool('the total'), pool('never')]).toEqual([400, 401, 401.5])
  })

  it('is written with its unit', () => {
    expect(formatRps(0)).toBe('0 RPS')
    expect(formatRps(12_500)).toMatch(/^12\s500 RPS$/)
  })
})

/** Points of the places 1 to n in a field that paid 1000 roubles each. */
function pointsOf(players: number, given: Partial<RatedField> = {}, settings: Partial<PointsSettings> = {}) {
  const results = Array.from({ length: players }, (_, index) => ({
    player_id: `place ${index + 1}`,
    position: index + 1,
    rebuys: 0,
    addons: 0,
  }))
  return rateResults(results, {
    payments: results.map(() => 1000),
    entryFee: 1000,
    payouts: [],
    claims: [],
    ratings: new Map(),
    settings: { ...DEFAULT_POINTS_SETTINGS, ...settings },
    ...given,
  }).map((result) => result.elo_change)
}

const claim = (place: number, bounty_rps: number) => ({ claimed_by: `place ${place}`, bounty_rps })
const bonuses = {
  base_points: 5,
  participation_bonus: 1,
  enable_position_bonus: true,
  first_place_bonus: 30,
  second_place_bonus: 20,
  third_place_bonus: 10,
  top_3_bonus: 2,
}

describe('points', () => {
  it.each([
    ['the usual table pays three of ten', {}, {}, [500, 300, 200, 0]],
    ['a large field counts for more', {}, { field_size_modifier: true }, [250, 150, 100, 0]],
    ['a free one isn’t scaled by its fee', { entryFee: 0 }, { buy_in_modifier: true }, [500, 300, 200, 0]],
    [
      'stated points go before a percentage',
      {
        payouts: [
          { percentage: 60, rps_points: 150 },
          { percentage: 40, rps_points: 0 },
        ],
      },
      {},
      [150, 400, 0, 0],
    ],
    ['bonuses are for paid places', {}, bonuses, [538, 328, 218, 0]],
    [
      'a bounty is for anybody',
      { claims: [claim(1, 50), claim(4, 30), claim(4, 5)] },
      {},
      [550, 300, 200, 35],
    ],
  ])('%s', (_, field, settings, expected) => {
    expect(pointsOf(10, field, settings).slice(0, 4)).toEqual(expected)
  })

  it('pays nobody in a field of one, except for a bounty', () => {
    expect(pointsOf(1, { claims: [claim(1, 40)] })).toEqual([40])
  })

  it('keeps ratings within their bounds and dampens the high ones', () => {
    const rated = (rating: number, settings: Partial<PointsSettings> = {}) =>
      pointsOf(10, { ratings: new Map([['place 1', rating]]) }, settings)[0]
    const dampened = { progressive_scaling: true, high_rating_dampening: 0.5 }
    expect(rated(99_990)).toBe(9)
    expect(rated(1000, dampened)).toBe(500)
    expect(rated(1001, dampened)).toBe(250)
  })

  it('stays whole when re-entries count for parts of a point', () => {
    const settings = { ...DEFAULT_POINTS_SETTINGS, rebuy_multiplier: 0.3 }
    const [winner] = rateResults(
      [
        { player_id: 'a', position: 1, rebuys: 2, addons: 0 },
        { player_id: 'b', position: 2, rebuys: 0, addons: 0 },
      ],
      { payments: [1000, 1000], entryFee: 1000, payouts: [], claims: [], ratings: new Map(), settings },
    )
    expect(winner).toEqual({ player_id: 'a', position: 1, elo_before: 100, elo_after: 231, elo_change: 131 })
  })

  it('reads settings over the defaults', () => {
    expect(readPointsSettings('{"pool_coefficient": 0.2, "base_points": null}')).toMatchObject({
      pool_coefficient: 0.2,
      base_points: 0,
      max_rating: 99_999,
    })
    expect(readPointsSettings('no settings')).toEqual(DEFAULT_POINTS_SETTINGS)
    expect(readPointsSettings(null)).toEqual(DEFAULT_POINTS_SETTINGS)
  })
})

describe('the rating over all clubs', () => {
  const now = new Date(2026, 3, 1)
  const result = (elo_change: number | null, monthsAgo = 0) => ({
    elo_change,
    created_at: new Date(2026, 3 - monthsAgo, 1).toISOString(),
  })

  it.each([
    [new Date(2026, 0, 31), 0.75],
    [new Date(2026, 1, 1), 1],
    [new Date(2026, 5, 1), 1],
    [new Date(2025, 4, 1), 0.25],
    [new Date(2025, 3, 30), 0],
  ])('weighs a result of %s with %f', (date, weight) => {
    expect(getRatingDecayWeight(date, now)).toBe(weight)
  })

  it.each([
    ['no results', [], 100, 0, 0],
    ['the best ten', Array.from({ length: 11 }, () => result(10)), 200, 10, 10],
    ['an older and an outdated one', [result(100, 4), result(500, 12), result(null)], 175, 2, 100],
    ['more lost than there is', [result(-150)], 0, 1, -150],
  ])('counts %s', (_, results, globalRps, qualifyingResults, bestResult) => {
    expect(computeGlobalRps(results, now)).toMatchObject({ globalRps, qualifyingResults, bestResult })
  })
})

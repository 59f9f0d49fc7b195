/*
 * Pins down how points are counted, from small tournaments whose sums can be done by hand. The
 * helpers build a field, run rateTournament and reduce it to the rating changes, winner first;
 * explainTournament is tested for its reasons and readPointsSettings for its defaults.
 */
import { describe, expect, it } from 'vitest'
import {
  DEFAULT_POINTS_SETTINGS,
  explainTournament,
  type PointsRules,
  type RatedTournament,
  rateTournament,
  readPointsSettings,
} from './points.ts'

/**
 * A null rating makes the count begin at the starting rating, which is 100 here.
 */
const place = (number: number, rating: number | null = null) => ({
  player_id: `place ${number}`,
  place: number,
  rating,
  earlier_terms: null,
})

/** A field of so many that paid 1000 roubles each, with the winner rated so high. */
function rate(
  players: number,
  given: Partial<RatedTournament> = {},
  settings: Partial<PointsRules> = {},
  rating: number | null = null,
) {
  // What is given comes last and replaces any of these, the entries and settings included.
  return rateTournament({
    participation_fee: 1000,
    entries: Array.from({ length: players }, (_, index) => place(index + 1, index ? null : rating)),
    payouts: [],
    claims: [],
    settings: JSON.stringify(settings),
    ...given,
  })
}

const pointsOf = (...field: Parameters<typeof rate>) => rate(...field).map((result) => result.elo_change)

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
  // Ten fees of 1000 make a pool of 1000 points, shared 50, 30 and 20 per cent. The field modifier
  // halves that, as log10(10) / 2 is 0.5. A fee of 10,000 makes the pool 10,000 and the factor
  // 4/3, so 5000 becomes 6666 after rounding down. Promises of 130 per cent shrink 700 to 538. The
  // winner's bonuses are 5 + 1 + 30 + 2, and the fourth, being unpaid, gets none of them.
  it.each([
    ['the usual table pays three of ten', {}, {}, [500, 300, 200, 0]],
    ['a large field counts for more', {}, { field_size_modifier: true }, [250, 150, 100, 0]],
    ['a dear one as well', { participation_fee: 10_000 }, { buy_in_modifier: true }, [6666, 4000, 2666, 0]],
    [
      'a free one isn’t scaled by its fee',
      { participation_fee: 0, payouts: [{ percentage: 0, rps_points: 150 }] },
      { buy_in_modifier: true },
      [150, 0, 0, 0],
    ],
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
    [
      'places that were promised more than the pool share what there is',
      { payouts: [70, 60].map((percentage) => ({ percentage, rps_points: 0 })) },
      {},
      [538, 461, 0, 0],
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
    expect(pointsOf(1, { claims: [claim(1, 50)] })).toEqual([50])
  })

  it('are what a calculator makes of the percentages', () => {
    // The pool is 3000 and the five paid places use it up exactly; 384, for one, is 12.8 per cent.
    // An inexact product rounded down would lose a point here.
    expect(pointsOf(30).slice(0, 6)).toEqual([1080, 750, 525, 384, 261, 0])
  })

  it('keep ratings within their bounds and dampen the high ones', () => {
    const dampened = { progressive_scaling: true, high_rating_dampening: 0.5 }
    // 500 points would lead to 100,490, but the rating stops at 99,999, so 9 remain.
    expect(pointsOf(10, {}, {}, 99_990)[0]).toBe(9)
    // Dampening starts above 1000, not at it: one point more of rating halves the 500.
    expect(pointsOf(10, {}, dampened, 1000)[0]).toBe(500)
    expect(pointsOf(10, {}, dampened, 1001)[0]).toBe(250)
  })

  it('stay whole when re-entries count for parts of a point', () => {
    const entries = [{ ...place(1), reentries: 2 }, place(2)]
    // The place brings 130 and two re-entries 0.6; 130.6 is rounded to 131, so the rating goes
    // from 100 to 231.
    expect(rate(2, { entries }, { rebuy_multiplier: 0.3 })[0]).toEqual({
      player_id: 'place 1',
      position: 1,
      elo_before: 100,
      elo_after: 231,
      elo_change: 131,
    })
  })

  it('are for those with a place, from what everybody paid, and the same when counted again', () => {
    // The absent one has paid, so the pool is 300, but he takes no place: 65 and 35 per cent go to
    // the other two, sorted although they were entered the other way round.
    const absent = { ...place(0), player_id: 'absent', place: null }
    const entries = [absent, place(2), place(1)]
    const first = rate(0, { entries })
    expect(first).toMatchObject([
      { player_id: 'place 1', elo_change: 195 },
      { player_id: 'place 2', elo_change: 105 },
    ])
    // The entries now say 900, but the earlier results still supply the 100 from before the
    // tournament. Without them a recount would start from a rating that already holds its own
    // points.
    const later = entries.map((entry) => ({ ...entry, rating: 900 }))
    expect(rate(0, { entries: later, results: first })).toEqual(first)
  })

  it('say what each rule has added', () => {
    const settings = JSON.stringify({ base_points: 5, field_size_modifier: true, max_rating: 300 })
    const field = { entries: Array.from({ length: 10 }, (_, index) => place(index + 1)), payouts: [] }
    const claims = [claim(1, 50), claim(4, 30)]
    const results = explainTournament({ participation_fee: 1000, ...field, claims, settings })
    const reasons = (place: number) =>
      results[place - 1]?.parts.map(({ text, points }) => `${text}: ${points}`)
    // 500 + 5 is 505, halved and rounded down to 252, hence -253. The bounty makes it 302, and
    // from 100 up to the limit of 300 there is room for 200, hence -102.
    expect(reasons(1)).toEqual([
      '50% от фонда в 1\u00a0000 RPS: 500',
      'Базовые очки и участие: 5',
      'Поправка на число игроков: 10: -253',
      'Награды за головы: 1: 50',
      'Рейтинг бывает от 100 до 300: -102',
    ])
    expect(reasons(4)).toEqual(['Вне призовых мест: их 3: 0', 'Награды за головы: 1: 30'])
    // The parts have to add up to the change exactly, which holds because each is a difference of
    // rounded running totals.
    for (const { parts, elo_change } of results)
      expect(parts.reduce((total, { points }) => total + points, 0)).toBe(elo_change)
  })

  it('reads settings over the defaults', () => {
    // A stored null counts as not given, so the default 0 stays.
    expect(readPointsSettings('{"pool_coefficient": 0.2, "base_points": null}')).toMatchObject({
      pool_coefficient: 0.2,
      base_points: 0,
      max_rating: 99_999,
    })
    // Text that isn't JSON and no text at all both end in the defaults.
    expect(readPointsSettings('no settings')).toEqual(DEFAULT_POINTS_SETTINGS)
    expect(readPointsSettings(null)).toEqual(DEFAULT_POINTS_SETTINGS)
  })
})

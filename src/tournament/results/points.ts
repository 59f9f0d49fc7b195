import { sum } from '@/core/sum.ts'
import { STARTING_RATING } from '@/player/ratings.ts'
import { formatNumber, formatRubles } from '@/ui/text/format.ts'
import { addonCount, entryFee, type FeeColumns, reentryCount, type SoldEntry } from '../record/fields.ts'
import { calculateRpsPool, POINTS_PER_ROUBLE, sharePool } from '../record/money.ts'
import { buildPayoutStructure } from '../structures/prizes/payouts.ts'

/** What the administrators may turn about the points of a place. */
export const DEFAULT_POINTS_SETTINGS = {
  /** Points per rouble of entry fees. */
  pool_coefficient: POINTS_PER_ROUBLE,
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

export type PointsRules = typeof DEFAULT_POINTS_SETTINGS

/** The stored settings over the defaults, which also stand in for a text that can't be read. */
export function readPointsSettings(stored: string | null | undefined): PointsRules {
  try {
    const given = Object.entries(JSON.parse(stored || '{}') ?? {})
    return { ...DEFAULT_POINTS_SETTINGS, ...Object.fromEntries(given.filter(([, value]) => value !== null)) }
  } catch {
    return DEFAULT_POINTS_SETTINGS
  }
}

/** What an entry has bought, and how it finished. */
interface RatedEntry extends SoldEntry {
  player_id: string
  /** 1 for the winner; without a place there is no result. */
  place: number | null
  /** Whose result was deleted still counts in the field. */
  has_played?: boolean
  /** Before the tournament: in its club, or over all clubs when it has none. */
  rating: number | null
}

interface Payout {
  percentage: number
  /** Points of the place; without them it gets its percentage of the pool. */
  rps_points: number | null
}

export type RatedResult = {
  player_id: string
  position: number
  elo_before: number
  elo_after: number
  elo_change: number
}

/** All that the points of a tournament follow from. */
export interface RatedTournament extends FeeColumns {
  entries: RatedEntry[]
  /** In order of places; none: the usual table for everybody who has a place. */
  payouts: Payout[]
  /** Prices on players' heads that somebody has earned. */
  claims: { claimed_by: string | null; bounty_rps: number }[]
  /** As the administrators stored them. */
  settings: string | null
  /** Those of an earlier count: what a player was rated before the tournament stays what it was. */
  results?: RatedResult[]
}

/** What one rule has added to a result or taken from it. */
interface PointsPart {
  text: string
  points: number
}

export type ExplainedResult = RatedResult & { parts: PointsPart[] }

/** Points for the paid places and for claimed heads, and the ratings they lead to; the winner comes first. */
export const rateTournament = (tournament: RatedTournament): RatedResult[] =>
  explainTournament(tournament).map(({ parts, ...result }) => result)

/** The same with the reasons, for whoever asks where his points come from. */
export function explainTournament(tournament: RatedTournament): ExplainedResult[] {
  const settings = readPointsSettings(tournament.settings)
  const pool = calculateRpsPool(tournament, tournament.entries, settings.pool_coefficient)
  const placed = tournament.entries
    .flatMap(({ place, ...entry }) => (place ? { ...entry, place } : []))
    .sort((a, b) => a.place - b.place)
  const fieldSize = tournament.entries.filter(({ place, has_played }) => place || has_played).length
  const payouts: Payout[] = tournament.payouts.length
    ? tournament.payouts
    : buildPayoutStructure(fieldSize).map(({ percentage }) => ({ percentage, rps_points: null }))
  const percentages = payouts.map((payout) => payout.percentage)
  const shares = sharePool(pool, percentages)
  const given = Math.round(sum(percentages))
  const ratedBefore = new Map(tournament.results?.map((result) => [result.player_id, result.elo_before]))

  return placed.map((entry) => {
    const { player_id, place } = entry
    const before = (ratedBefore.get(player_id) ?? entry.rating) || STARTING_RATING
    const payout = payouts[place - 1]
    const claims = tournament.claims.filter((claim) => claim.claimed_by === player_id)
    const { min_rating, max_rating } = settings
    const parts = takeSteps([
      ...(payout
        ? [
            ...placeSteps(entry, { ...payout, share: shares[place - 1] ?? 0, given }, pool, settings),
            ...scaleSteps(fieldSize, entryFee(tournament), before, settings),
          ]
        : []),
      [
        `Награды за головы: ${claims.length}`,
        (points) => points + sum(claims.map((claim) => claim.bounty_rps)),
      ],
      [
        `Рейтинг бывает от ${formatNumber(min_rating)} до ${formatNumber(max_rating)}`,
        // Who stands higher already gains nothing, but loses nothing either.
        (points) =>
          Math.min(Math.max(max_rating, before), Math.max(min_rating, before + Math.round(points))) - before,
      ],
    ])
    const change = sum(parts.map((part) => part.points))
    const unpaid = { text: `Вне призовых мест: их ${payouts.length}`, points: 0 }
    return {
      player_id,
      position: place,
      elo_before: before,
      elo_after: before + change,
      elo_change: change,
      parts: payout ? parts : [unpaid, ...parts],
    }
  })
}

/** A rule in words, and what it makes of the points so far. */
type Step = readonly [text: string, take: (points: number) => number]

/** What each rule changes in whole points; those that change nothing are left out. */
function takeSteps(steps: Step[]): PointsPart[] {
  let points = 0
  return steps.flatMap(([text, take]) => {
    const before = Math.round(points)
    points = take(points)
    const change = Math.round(points) - before
    return change ? [{ text, points: change }] : []
  })
}

function placeSteps(
  entry: SoldEntry & { place: number },
  /** `given` is what all places have together, in per cent. */
  payout: Payout & { share: number; given: number },
  pool: number,
  settings: PointsRules,
): Step[] {
  const { first_place_bonus, second_place_bonus, third_place_bonus, top_3_bonus } = settings
  const placeBonus = [first_place_bonus, second_place_bonus, third_place_bonus][entry.place - 1]
  const hasBonus = settings.enable_position_bonus && placeBonus !== undefined
  const stated = payout.rps_points ?? 0
  return [
    stated > 0
      ? ['Очки, назначенные этому месту', () => stated]
      : [
          `${String(payout.percentage).replace('.', ',')}% ${payout.given > 100 ? `из ${payout.given}% ` : ''}от фонда в ${formatNumber(pool)} RPS`,
          () => payout.share,
        ],
    ['Базовые очки и участие', (points) => points + settings.base_points + settings.participation_bonus],
    [`Бонус за ${entry.place} место`, (points) => points + (hasBonus ? placeBonus + top_3_bonus : 0)],
    ['Ре-энтри', (points) => points + reentryCount(entry) * settings.rebuy_multiplier],
    ['Аддоны', (points) => points + addonCount(entry) * settings.addon_multiplier],
  ]
}

/** Large and dear tournaments can count for more, and points above a high rating for less. */
const scaleSteps = (fieldSize: number, fee: number, rating: number, settings: PointsRules): Step[] => [
  [
    `Поправка на число игроков: ${fieldSize}`,
    (points) =>
      settings.field_size_modifier && fieldSize > 1
        ? Math.floor((points * Math.log10(fieldSize)) / 2)
        : points,
  ],
  [
    `Поправка на бай-ин: ${formatRubles(fee)}`,
    (points) => (settings.buy_in_modifier && fee > 0 ? Math.floor((points * Math.log10(fee)) / 3) : points),
  ],
  [
    'Поправка на рейтинг выше 1000',
    (points) =>
      settings.progressive_scaling && rating > 1000
        ? Math.floor(points * settings.high_rating_dampening)
        : points,
  ],
]

/** The first place that more than one player has. */
export const findSharedPlace = (results: readonly RatedResult[]) =>
  results.find(({ position }, index) => position === results[index - 1]?.position)?.position

const FIGURES = ['position', 'elo_before', 'elo_after', 'elo_change'] as const

/** Results that are new, different, or gone after a recount. */
export function findChangedResults(before: RatedResult[], after: RatedResult[]): RatedResult[] {
  const known = new Map(before.map((result) => [result.player_id, result]))
  const listed = new Set(after.map((result) => result.player_id))
  return [
    ...after.filter((result) =>
      FIGURES.some((figure) => known.get(result.player_id)?.[figure] !== result[figure]),
    ),
    ...before.filter((result) => !listed.has(result.player_id)),
  ]
}

import { sum } from '@/core/sum.ts'
import { findField } from '../record/attendance.ts'
import { addonCount, type FeeColumns, reentryCount, type SoldEntry } from '../record/fields.ts'
import { isKnockout } from '../record/formats.ts'
import { calculateRpsPool, poolParts } from '../record/money.ts'
import { getPlace, sortByPlace } from '../seating/ending/places.ts'
import type { Entry } from '../seating/queries.ts'
import { defaultPrizes, type PrizePlace, toPrizePlaces } from '../structures/prizes/prize-structure.ts'
import { type Bounties, countBounties, NO_BOUNTIES } from './bounties.ts'
import type { StoredResult } from './queries.ts'

interface PlayedEntry extends SoldEntry {
  player_id: string
  status: string
  final_position: number | null
  player: { name: string; avatar_url: string | null; elo_rating: number } | null
}

interface Scored {
  player_id: string
  elo_change: number | null
}

/** What is stored about a tournament beside its entries. */
export interface StoredResults<Result extends Scored = Scored> {
  results: Result[]
  payouts: { place: number; percentage: number; rps_points: number | null }[]
  knockouts: { eliminator_id: string; bounty_rps: number | null }[]
  targets: { player_id: string; claimed_by: string | null; bounty_rps: number }[]
  /** Of the tournament's club, by player. */
  clubRatings: Readonly<Record<string, number>>
  pointsPerRouble: number
}

/** A tournament's results as its club shows them: who finished where, what that is worth, who took whom out. */
export function describeClubResults<Player extends PlayedEntry, Result extends Scored>(
  tournament: FeeColumns & { status: string; tournament_format: string | null },
  entries: Player[],
  stored: StoredResults<Result>,
) {
  const { results, payouts, knockouts, targets, clubRatings, pointsPerRouble } = stored
  const ratingOf = (entry: Player) => clubRatings[entry.player_id] ?? entry.player?.elo_rating ?? 0
  const bounties = countBounties(tournament, knockouts, targets)
  const finishers = sortByPlace(entries.filter((entry) => entry.status === 'eliminated' || getPlace(entry)))
  const field = findField(tournament.status, entries)

  const pool = calculateRpsPool(tournament, entries, pointsPerRouble)
  const prizes: PrizePlace[] = payouts.length
    ? toPrizePlaces(payouts, pool)
    : defaultPrizes(field.length, pool)

  return {
    /** In the club or, as long as he has none there, over all clubs. */
    ratingOf,
    finishers,
    /** Those who won or lost points, in the order of places, and the others. */
    rated: results.filter((result) => result.elo_change !== 0),
    unrated: results.filter((result) => result.elo_change === 0),
    prizes: prizes.map((prize) => {
      const finisher = finishers.find((entry) => getPlace(entry) === prize.place)
      const result = results.find(({ player_id }) => player_id === finisher?.player_id)
      // Once there are results, they tell what was paid, whatever the table says by now.
      return { ...prize, finisher, earned: results.length ? (result?.elo_change ?? 0) : undefined }
    }),
    /** By club rating, the highest first. */
    leaderboard: entries
      .map((entry) => ({ entry, rating: ratingOf(entry), ...(bounties.get(entry.player_id) ?? NO_BOUNTIES) }))
      .sort((a, b) => b.rating - a.rating)
      .map(withRank),
    /** Who took others out, the busiest first; everything that he won by it. */
    hunters: [...bounties]
      .flatMap(([playerId, won]) => {
        const entry = entries.find(({ player_id }) => player_id === playerId)
        return entry ? { entry, ...won, total: won.knockoutRps + won.headRps } : []
      })
      .sort((a, b) => victims(b) - victims(a))
      .map(withRank),
    bounties,
    /** Whoever takes others out earns by it. */
    hasKnockouts: isKnockout(tournament.tournament_format),
    /** Somebody plays with a price on his head. */
    hasHunt: targets.length > 0,
    wanted: new Set(targets.map((target) => target.player_id)),
    figures: {
      entries: entries.length,
      reentries: sum(entries.map(reentryCount)),
      addons: sum(entries.map(addonCount)),
      poolParts: poolParts(tournament, entries, pointsPerRouble),
      pool,
      averageRating: entries.length ? Math.round(sum(entries.map(ratingOf)) / entries.length) : 0,
      knockouts: knockouts.length,
      heads: targets.length,
      claimedHeads: targets.filter((target) => target.claimed_by).length,
      claimedRps: sum(targets.map((target) => (target.claimed_by ? target.bounty_rps : 0))),
    },
  }
}

export type ClubResults = ReturnType<typeof describeClubResults<Entry, StoredResult>>

const withRank = <T>(row: T, index: number) => ({ ...row, rank: index + 1 })

const victims = ({ knockouts, heads }: Bounties) => knockouts + heads

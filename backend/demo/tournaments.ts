/*
 * Plays the planned tournaments one by one and collects the rows they leave in seven tables. Each
 * plan goes as far as its tournament has come: registrations and queue in any case, knockouts and
 * bounties once it has started, results once it has finished. Two things are carried from one
 * round of the loop to the next, the ratings and the last winner of each series, so the plans have
 * to arrive in the order in which they were played. Chance is seeded per tournament, so one
 * tournament's draws do not shift another's.
 */
import type { TablesInsert } from '../../src/core/backend/database.types.ts'
import { STARTING_RATING } from '../../src/player/ratings.ts'
import { rateTournament } from '../../src/tournament/results/points.ts'
import type { TournamentBountyTarget } from '../../src/tournament/seating/knockouts/knockouts.ts'
import type { Random } from '../../src/tournament/seating/seats/chance.ts'
import { seededRandom } from '../../src/tournament/seating/seats/fixtures.ts'
import { minutesAfter } from './calendar.ts'
import { importedRatings } from './clubs.ts'
import { followPlan } from './course.ts'
import { listKnockouts } from './knockouts.ts'
import { playerId } from './people.ts'
import type { Entry, Tournament } from './play.ts'
import { idOf } from './rows.ts'
import { planTournaments } from './schedule.ts'
import { KINDS } from './structures.ts'

/** Ratings as they stand while one tournament follows another, in each club and over all of them. */
function createRatings() {
  const ratings = new Map(importedRatings.map((row) => [`${row.clan_id} ${row.player_id}`, row.elo_rating]))
  // A missing club is written as the word null, and that key holds the rating over all clubs.
  // Imported rows without a club land on the same key.
  const key = (club: string | null, player: string) => `${club} ${player}`
  const get = (club: string | null, player: string) => ratings.get(key(club, player)) ?? STARTING_RATING
  return {
    get,
    add(club: string | null, player: string, points: number) {
      // The set matters for tournaments without a club: both places are then null and collapse
      // into one, so the points are added once. In a club's tournament 20 points go to the club
      // rating and 20 to the overall one.
      for (const place of new Set([club, null])) ratings.set(key(place, player), get(place, player) + points)
    },
  }
}

const WANTED_RPS = 100

/** The last winner of a series plays with a price on his head, which goes to whoever takes him out. */
function huntWinner(tournament: Tournament, entries: Entry[], winner: string | undefined, random: Random) {
  const tournament_id = tournament.id
  // Stays empty while the series has no winner yet or when the winner has not entered this time,
  // and then there is nothing to claim.
  const targets: TournamentBountyTarget[] = entries
    .filter(({ player_id }) => player_id === winner)
    .map(({ player_id }) => ({ id: player_id, player_id, bounty_rps: WANTED_RPS, is_active: true }))
  // Someone still marked as registered has not sat down, so he takes no part in the knockouts.
  const seated = entries.filter(({ status }) => status !== 'registered')
  const falls = listKnockouts(tournament, seated, targets, random)
  const claims = falls.flatMap(({ claim }) => (claim ? [claim] : []))
  // The id serves to match a claim with its target and is dropped from the stored row. A claim's
  // change is spread last, so it overrides the target's initial values.
  return {
    knockouts: falls.map(({ knockout, at }) => ({ ...knockout, created_at: at })),
    tournament_bounty_targets: targets.map(({ id, ...target }) => ({
      tournament_id,
      ...target,
      ...claims.find((claim) => claim.id === id)?.change,
    })),
    claims: claims.map(({ bounty_rps, change }) => ({ bounty_rps, claimed_by: change.claimed_by })),
  }
}

/** Everything about the tournaments, from those half a year ago to those that are still to come. */
export function tournamentRows(now: Date) {
  const rows = {
    tournaments: [] as Tournament[],
    blind_levels: [] as TablesInsert<'blind_levels'>[],
    tournament_registrations: [] as Entry[],
    tournament_queue: [] as TablesInsert<'tournament_queue'>[],
    tournament_bounty_targets: [] as TablesInsert<'tournament_bounty_targets'>[],
    knockouts: [] as TablesInsert<'knockouts'>[],
    game_results: [] as TablesInsert<'game_results'>[],
  }
  const ratings = createRatings()
  const winners = new Map<string, string>()

  for (const plan of planTournaments(now)) {
    const tournament_id = idOf('tournament', plan.name)
    // The first eight hex digits of the id make the seed: 0000002a would give 42. As the id
    // follows the name, a renamed tournament gets other draws.
    const random = seededRandom(Number.parseInt(tournament_id.slice(0, 8), 16))
    const { tournament, entries, waiting } = followPlan(plan, now, random)
    rows.tournaments.push(tournament)
    rows.blind_levels.push(...KINDS[plan.kind].levels.map((level) => ({ tournament_id, ...level })))
    // Nobody registers after the start or in the future, so the earlier of the two moments is the
    // limit.
    const lastCall = new Date(Math.min(now.getTime(), Date.parse(tournament.start_time)))
    for (const entry of entries) {
      // Squaring crowds registrations towards the last call: a draw of 0.1 means 40 minutes before
      // it, 0.5 means 1000 minutes, and the earliest stay under 4000. These draws share the
      // generator with followPlan and huntWinner, so moving this loop would change the knockouts.
      const created_at = minutesAfter(lastCall, -4000 * random() ** 2).toISOString()
      rows.tournament_registrations.push({ ...entry, created_at })
    }
    for (const [index, { name }] of waiting.entries()) {
      rows.tournament_queue.push({ tournament_id, player_id: playerId(name), position: index + 1 })
    }
    if (!tournament.started_at) continue

    // Read before the results below record a new winner, so the price is on the head of whoever
    // won the series last time.
    const hunt = huntWinner(tournament, entries, winners.get(plan.series ?? ''), random)
    rows.knockouts.push(...hunt.knockouts)
    rows.tournament_bounty_targets.push(...hunt.tournament_bounty_targets)
    // A tournament still running keeps its knockouts but leaves ratings and winners untouched.
    if (!tournament.finished_at) continue

    const { clan_id = null, start_time: created_at, finished_at: counted_at } = tournament
    // All ratings are read here, before the loop below adds any change, so every player is rated
    // by the standing before this tournament.
    const results = rateTournament({
      ...tournament,
      entries: entries.map((entry) => ({
        ...entry,
        earlier_terms: null,
        place: entry.final_position,
        rating: ratings.get(clan_id, entry.player_id),
      })),
      payouts: [],
      claims: hunt.claims,
      settings: null,
    })
    for (const { player_id, position, elo_change } of results) {
      ratings.add(clan_id, player_id, elo_change)
      if (position === 1) winners.set(plan.series ?? '', player_id)
    }
    rows.game_results.push(...results.map((result) => ({ tournament_id, ...result, created_at, counted_at })))
  }
  return rows
}

/*
 * Checks how stored data and entries become a club's results: order, prizes, averages and what
 * hunters won. One small field serves the tests, which override only the stored parts they are
 * about.
 */
import { expect, it } from 'vitest'
import { describeKnockouts, NO_BOUNTIES } from './bounties.ts'
import { describeClubResults, type StoredResults } from './club-results.ts'

/**
 * Without a place the player counts as still playing.
 */
const entry = (name: string, place: number | null, elo_rating = 100) => ({
  player_id: name,
  status: place ? 'eliminated' : 'playing',
  final_position: place,
  reentries: 0,
  earlier_terms: null,
  player: { name, avatar_url: null, elo_rating },
})

/**
 * Out of order on purpose, so that sorting shows. The last has no place but the highest rating: he
 * leads the leaderboard and is missing from the finishers.
 */
const FIELD = [entry('Анна', 2, 300), entry('Борис', 1), entry('Вера', 3, 200), entry('Глеб', null, 900)]

/**
 * Four fees of 1000 at 0.2 points a rouble make the pool of 800. One player's club rating of 500
 * replaces his overall 100, hence the average of 1900 / 4 = 475.
 */
const describeField = (stored: Partial<StoredResults> = {}, tournament_format = 'knockout') =>
  describeClubResults({ participation_fee: 1000, status: 'finished', tournament_format }, FIELD, {
    results: [],
    payouts: [],
    knockouts: [],
    targets: [],
    clubRatings: { Борис: 500 },
    pointsPerRouble: 0.2,
    ...stored,
  })

const names = (rows: { entry: { player_id: string } }[]) => rows.map((row) => row.entry.player_id)

it('lists finishers by place and everybody by club rating', () => {
  const { finishers, leaderboard, prizes, figures } = describeField()
  expect(finishers.map((row) => row.player_id)).toEqual(['Борис', 'Анна', 'Вера'])
  expect(names(leaderboard)).toEqual(['Глеб', 'Борис', 'Анна', 'Вера'])
  expect(prizes.map((row) => [row.finisher?.player_id, row.rps_points])).toEqual([
    ['Борис', 520],
    ['Анна', 280],
  ])
  expect(figures).toMatchObject({ pool: 800, poolParts: { entries: 800 }, averageRating: 475 })
})

it('adds up what everybody won by taking others out, a price on a head once', () => {
  const stored = {
    knockouts: [
      { eliminator_id: 'Анна', bounty_rps: 50 },
      { eliminator_id: 'Борис', bounty_rps: 50 },
      { eliminator_id: 'Борис', bounty_rps: 50 },
      { eliminator_id: 'кого нет', bounty_rps: 50 },
    ],
    targets: [
      { player_id: 'Вера', claimed_by: 'Анна', bounty_rps: 30 },
      { player_id: 'Глеб', claimed_by: null, bounty_rps: 70 },
    ],
  }
  const won = (format: string) =>
    describeField(stored, format).hunters.map((row) => [row.entry.player_id, row.total])
  // The first has 50 for a knockout and 30 for a head. Both have two victims, and a stable sort
  // keeps them in the order of their first knockout. The eliminator without an entry is dropped.
  expect(won('knockout')).toEqual([
    ['Анна', 80],
    ['Борис', 100],
  ])
  // Outside knockout formats only claimed heads pay, though the knockouts still count as victims.
  expect(won('freezeout')).toEqual([
    ['Анна', 30],
    ['Борис', 0],
  ])
  expect(describeField(stored).figures).toMatchObject({ heads: 2, claimedHeads: 1, claimedRps: 30 })
})

// The points follow a no-break space, and without points that part is left out.
it('writes knockouts beside the points of a place', () => {
  expect(describeKnockouts({ ...NO_BOUNTIES, knockouts: 3, knockoutRps: 150 })).toBe('🥊 3 · +150\u00a0RPS')
  expect(describeKnockouts({ ...NO_BOUNTIES, knockouts: 1 })).toBe('🥊 1')
})

/*
 * Tests that a tournament's points come out the same from the server function, from its preview
 * and from the code that the screens use. Two equal tournaments are ended in different ways, one
 * by the club's owner and one by the platform's admin, and then counted again in several ways.
 * After each step the stored or shown points are compared with one fixed list, so a different
 * rounding in one of the calculations would show.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { describeClubResults } from '../../../src/tournament/results/club-results.ts'
import type { ExplainedResult } from '../../../src/tournament/results/points.ts'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'

let kit: TestBackend
let owner: TestClient
let admin: TestClient
let club: string

beforeAll(async () => {
  kit = await startTestBackend()
  owner = await kit.signIn('owner')
  admin = await kit.signIn('admin')
  club = await kit.database.foundClub('Покерный')
  await kit.database.run('update clans set is_public = true')
  // A rate and a fee that leave parts of a point with every player.
  await kit.database.run(
    `insert into cms_settings (setting_key, category, setting_value)
     values ('rating_system_config', 'rating_system', '{"pool_coefficient": 0.15}')`,
  )
})
afterAll(() => kit.close())

/**
 * The list of expected points and the index of the twelfth player below both depend on this
 * number.
 */
const FIELD = 12

/** Twelve new players, some with re-entries; the fifth took the price on the twelfth's head. */
async function playTournament() {
  const { rows } = await kit.database.run<{ id: string }>(
    `insert into players (name) select 'Игрок ' || n from generate_series(1, $1::integer) as n returning id`,
    [FIELD],
  )
  const players = rows.map((row) => row.id)
  const tournament = await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time, status, participation_fee, reentry_fee, tournament_format)
     values ($1, 'Вечерний', now(), 'running', 1005, 333, 'reentry-additional')`,
    [club],
  )
  // Re-entries run 1, 2, 0 and so on by place, twelve in all. Twelve fees of 1005 and twelve
  // re-entries of 333 make 16,056 roubles, or 2408.4 points at 0.15, of which 1200, 720 and 480
  // are expected for the first three.
  await kit.database.run(
    `insert into tournament_registrations (tournament_id, player_id, status, chips, reentries)
     select $1, player, 'playing', 10000 - 100 * place, place % 3
     from unnest($2::uuid[]) with ordinality as sent (player, place)`,
    [tournament, players],
  )
  // The target is the twelfth, and the fifth has claimed it, so 77 points must appear in fifth
  // place, outside the prizes.
  await kit.database.run(
    `insert into tournament_bounty_targets (tournament_id, player_id, bounty_rps, is_active, claimed_by)
     values ($1, $2, 77, false, $3)`,
    [tournament, players[11], players[4]],
  )
  return tournament
}

/**
 * Ordered by position, so the index in the list is the place less one.
 */
const pointsOf = async (tournament: string) => {
  const { data } = await kit.clients.visitor
    .from('game_results')
    .select('elo_change')
    .eq('tournament_id', tournament)
    .order('position')
  return data?.map((result) => result.elo_change)
}

/** What the screens of a club's director say of the same tournament. */
async function shownPoints(tournament: string) {
  const { data } = await owner
    .from('tournaments')
    .select(
      '*, entries:tournament_registrations(*, player:players(name, avatar_url, elo_rating)), results:game_results(*), payouts:tournament_payouts(*), targets:tournament_bounty_targets(*)',
    )
    .eq('id', tournament)
    .single()
  if (!data) throw new Error('There is no such tournament')
  const { entries, ...stored } = data
  // The coefficient is the one stored before the tests; both have to change together, or the
  // screens would differ from the server for no fault of the calculation.
  const shown = describeClubResults(data, entries, {
    ...stored,
    knockouts: [],
    clubRatings: {},
    pointsPerRouble: 0.15,
  })
  // Pairs what the calculation gives for a prize with what was actually earned, which is undefined
  // until results are stored.
  return shown.prizes.map((prize) => [prize.rps_points, prize.earned])
}

it('gives the same points whoever ends a tournament, whenever they are counted and wherever they are shown', async () => {
  const invoke = async (client: TestClient, body: object) => {
    const { data, error } = await client.functions.invoke('calculate-elo', { body })
    expect(error).toBeNull()
    return data
  }
  const [byClub, byPlatform] = [await playTournament(), await playTournament()]
  await invoke(owner, { tournament_id: byClub, finish: true, publish: true })
  await admin.rpc('complete_tournament', { tournament_id_param: byPlatform })
  // The tournament has ended but hasn't been counted yet, so the screen works out the points by
  // itself and has nothing earned to show.
  expect(await shownPoints(byPlatform)).toEqual([1200, 720, 480].map((points) => [points, undefined]))
  await invoke(admin, { tournament_id: byPlatform })

  const points = [1200, 720, 480, 0, 77, 0, 0, 0, 0, 0, 0, 0]
  expect(await pointsOf(byClub)).toEqual(points)
  expect(await pointsOf(byPlatform)).toEqual(points)

  // Counts both again in one request, in the other order, and then one of them as admin. A repeat
  // must replace the points, not add to them.
  await invoke(owner, { tournament_ids: [byPlatform, byClub] })
  await invoke(admin, { tournament_id: byClub })
  expect(await pointsOf(byClub)).toEqual(points)
  expect(await shownPoints(byClub)).toEqual([1200, 720, 480].map((earned) => [earned, earned]))

  const { results } = await invoke(owner, { tournament_id: byClub, preview: true })
  // A preview lists the parts that make up each player's points; their sums must equal the stored
  // points, including the 77 of the fifth.
  const explained = (results as ExplainedResult[]).map(({ parts }) =>
    parts.reduce((total, part) => total + part.points, 0),
  )
  expect(explained).toEqual(points)
})

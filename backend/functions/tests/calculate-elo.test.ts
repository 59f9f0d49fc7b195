/*
 * Checks how results become ratings, by invoking `calculate-elo` on a test backend and reading
 * back the tables. Each test makes its own tournament and mostly its own players, so ratings start
 * from 100 and the expected numbers can be worked out by hand. All tournaments belong to one club
 * and cost 1000 to enter, which in these tests comes to 100 points for each registered player,
 * shared out among the paid places.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'

let kit: TestBackend
let owner: TestClient
let club: string

beforeAll(async () => {
  kit = await startTestBackend()
  owner = await kit.signIn('owner')
  club = await kit.database.foundClub('Покерный')
  await kit.database.run('update clans set is_public = true')
})
afterAll(() => kit.close())

/** A running tournament of the club; the first player has the largest stack. */
async function createTournament(players: string[]) {
  const tournament = await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time, status, participation_fee)
     values ($1, 'Вечерний', now(), 'running', 1000)`,
    [club],
  )
  // `ordinality` counts from 1, so the stacks are 9900, 9800 and so on in the order of the array.
  // No two are equal, and the places that follow from them are certain.
  await kit.database.run(
    `insert into tournament_registrations (tournament_id, player_id, status, chips)
     select $1, player, 'playing', 10000 - 100 * place
     from unnest($2::uuid[]) with ordinality as sent (player, place)`,
    [tournament, players],
  )
  return tournament
}

async function createPlayers(count: number) {
  const { rows } = await kit.database.run<{ id: string }>(
    `insert into players (name) select 'Игрок ' || n from generate_series(1, $1::integer) as n returning id`,
    [count],
  )
  return rows.map((row) => row.id)
}

const calculate = (client: TestClient, body: object) => client.functions.invoke('calculate-elo', { body })

/** [rating over all clubs, rating in the club, games, wins] of each player. */
async function ratingsOf(players: string[]) {
  // The left join keeps players who have no rating in a club yet, with null in its place. Ordering
  // by `array_position` gives the rows back in the order asked for, so tests can compare them by
  // index.
  const { rows } = await kit.database.run<Record<string, number>>(
    `select players.elo_rating as global, club_ratings.elo_rating as club, players.games_played, players.wins
     from players left join club_ratings on player_id = players.id
     where players.id = any ($1) order by array_position($1, players.id)`,
    [players],
  )
  return rows.map((row) => [row.global, row.club, row.games_played, row.wins])
}

it('finishes a tournament with places by stack, points and ratings', async () => {
  const players = await createPlayers(10)
  const tournament = await createTournament(players)
  const { error } = await calculate(owner, { tournament_id: tournament, finish: true })
  expect(error).toBeNull()
  // Ten players make 1000 points, paid out as 500, 300 and 200 on top of the starting 100. The
  // fourth gets nothing, but his game is counted.
  const finished = [
    [600, 600, 1, 1],
    [400, 400, 1, 0],
    [300, 300, 1, 0],
    [100, 100, 1, 0],
  ]
  expect(await ratingsOf(players.slice(0, 4))).toEqual(finished)
  const { data } = await kit.clients.visitor
    .from('tournaments')
    .select('status, entries:tournament_registrations(status, final_position)')
    .eq('id', tournament)
    .order('final_position', { referencedTable: 'entries' })
    .single()
  expect(data?.status).toBe('finished')
  expect(data?.entries.map((entry) => entry.final_position)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10])

  // Finishing once more must not add the points or the game a second time.
  await calculate(owner, { tournament_id: tournament, finish: true })
  expect(await ratingsOf(players.slice(0, 4))).toEqual(finished)
})

it('pays the real field, whatever the table was when registration began', async () => {
  const players = await createPlayers(24)
  const tournament = await createTournament(players)
  const points = async () => {
    const { data } = await calculate(owner, { tournament_id: tournament, finish: true })
    return data.results.map((result: { elo_change: number }) => result.elo_change).slice(0, 6)
  }
  // 24 players make 2400 points, here shared among four places as 40, 27, 19 and 14 percent: 960,
  // 648, 456 and 336.
  expect(await points()).toEqual([960, 648, 456, 336, 0, 0])

  const byHand = [65, 35].map((percentage, index) => ({ place: index + 1, percentage }))
  const table = { p_tournament_id: tournament, p_payouts: byHand }
  expect((await owner.rpc('replace_tournament_payouts', table)).error).toBeNull()
  // The table set by hand wins over the computed one: 65 and 35 percent of the same 2400 points.
  expect(await points()).toEqual([1560, 840, 0, 0, 0, 0])
})

it('tells beforehand what counting again would change, and then changes just that', async () => {
  const players = await createPlayers(10)
  const tournaments = [await createTournament(players), await createTournament(players)]
  for (const tournament_id of tournaments) await calculate(owner, { tournament_id, finish: true })
  // `xmin` is the transaction that last wrote a row. Comparing it shows that a recount without
  // changes doesn't even rewrite the rows, which equal values alone wouldn't prove.
  const stored = async () => {
    const { rows } = await kit.database.run(
      `select xmin::text, id, elo_change from game_results where tournament_id = any ($1) order by id`,
      [tournaments],
    )
    return rows
  }
  const before = await stored()
  const recount = async (preview = false) => {
    const { data } = await calculate(owner, { tournament_ids: tournaments, preview })
    return [data.changed_results, data.changed_players.length]
  }
  expect(await recount()).toEqual([0, 0])
  expect(await stored()).toEqual(before)

  // Twice the points of before for the three paid places of the first tournament only, so three
  // results and three players change.
  await kit.database.run(
    `insert into tournament_payouts (tournament_id, place, percentage, rps_points)
     values ($1, 1, 50, 1000), ($1, 2, 30, 600), ($1, 3, 20, 400)`,
    [tournaments[0]],
  )
  expect(await recount(true)).toEqual([3, 3])
  // The preview has counted the changes but written nothing.
  expect(await stored()).toEqual(before)
  expect(await recount()).toEqual([3, 3])
  // 100 to start with, 1000 from the changed tournament and 500 from the other one.
  expect(await ratingsOf(players.slice(0, 1))).toEqual([[1600, 1600, 2, 2]])
})

it('replaces earlier results, also those of players who are no longer among them', async () => {
  const [first = '', second = '', third = ''] = await createPlayers(3)
  const tournament = await createTournament([first, second, third])
  const place = (player_id: string, position: number) => ({ player_id, position, rebuys: 0, addons: 0 })
  await calculate(owner, { tournament_id: tournament, results: [place(first, 1), place(second, 2)] })
  // Three are registered, so 300 points are shared 65 to 35 between the two places: 195 and 105,
  // each on top of 100.
  expect(await ratingsOf([first, second])).toEqual([
    [295, 295, 1, 1],
    [205, 205, 1, 0],
  ])
  // Dates the results back, so that the query below can tell whether the replacing ones keep that
  // date.
  await kit.database.run(`update game_results set created_at = '2025-01-01' where tournament_id = $1`, [
    tournament,
  ])

  await calculate(owner, { tournament_id: tournament, results: [place(second, 1), place(third, 2)] })
  // The first player is no longer in the list and loses points, game and win alike. The second has
  // 295 and not 400, as his earlier 105 are taken back before the new 195 count.
  expect(await ratingsOf([first, second, third])).toEqual([
    [100, 100, 0, 0],
    [295, 295, 1, 1],
    [205, 205, 1, 0],
  ])
  const { data } = await kit.clients.visitor
    .from('game_results')
    .select('player_id, elo_before, elo_change')
    .eq('tournament_id', tournament)
    .lt('created_at', '2025-01-02')
    .order('position')
  // Both rows pass the filter by date, even that of the third player, who had no earlier result.
  // `elo_before` is 100 for the second one too, as if the replaced result had never been.
  expect(data).toEqual([
    { player_id: second, elo_before: 100, elo_change: 195 },
    { player_id: third, elo_before: 100, elo_change: 105 },
  ])
})

it('refuses those who don’t run the tournament, and a list without places', async () => {
  const tournament = await createTournament([kit.players.player])
  const status = async (client: TestClient, body: object = { finish: true }) =>
    (await calculate(client, { tournament_id: tournament, ...body })).response?.status
  expect(await status(kit.clients.visitor)).toBe(401)
  expect(await status(await kit.signIn('player'))).toBe(403)
  // Neither `finish` nor a list of results: there is nothing to count from.
  expect(await status(owner, {})).toBe(400)
  expect(await status(owner, { results: [{ player_id: kit.players.player, position: 0 }] })).toBe(400)
  await kit.database.run(`update tournaments set status = 'cancelled' where id = $1`, [tournament])
  expect(await status(owner)).toBe(400)
  // None of the refused calls left a trace: the rating is still the initial one, and null shows
  // that no rating in the club was made.
  expect(await ratingsOf([kit.players.player])).toEqual([[100, null, 0, 0]])

  const forged = await owner.rpc('store_tournament_results', { p_tournaments: [] })
  // PostgreSQL's code for a missing privilege: even the owner can't store results by calling the
  // database function directly.
  expect(forged.error?.code).toBe('42501')
})

/*
 * Tests what a tournament does to the ratings of its players, within a club and over all clubs,
 * when results are counted, corrected, deleted or entered late. A test adds new players and lets
 * them play, which inserts a running tournament and has calculate-elo finish it. It then changes
 * something as a director and compares the figures and single results with sums worked out by
 * hand. The backend and the main club are shared and nothing is cleared between tests, so the new
 * players are what keeps the numbers apart.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'

let kit: TestBackend
let owner: TestClient
let stranger: TestClient
let club: string

beforeAll(async () => {
  kit = await startTestBackend()
  owner = await kit.signIn('owner')
  stranger = await kit.signIn('staff')
  club = await kit.database.foundClub('Покерный')
  await kit.database.run('update clans set is_public = true')
})
afterAll(() => kit.close())

/**
 * Each call names its players from 1 again, so they are told apart by id and not by name.
 */
const addPlayers = async (count: number) => {
  const { rows } = await kit.database.run<{ id: string }>(
    `insert into players (name) select 'Игрок ' || n from generate_series(1, $1::integer) as n returning id`,
    [count],
  )
  return rows.map(({ id }) => id)
}

/** Ten players pay 1000 roubles each: the first three get 500, 300 and 200 points. */
async function play(players: string[], held = club, director = owner, daysAgo = 0) {
  // The start lies daysAgo days back, so an evening can be entered after later ones have been
  // counted.
  const tournament = await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time, status)
     values ($1, 'Вечерний', now() - $2 * interval '1 day', 'running')`,
    [held, daysAgo],
  )
  // Chips fall with the place in the list: 9900 for the first, 9000 for the tenth. The order of
  // the players passed in therefore decides who wins.
  await kit.database.run(
    `insert into tournament_registrations (tournament_id, player_id, status, chips)
     select $1, player, 'playing', 10000 - 100 * place from unnest($2::uuid[]) with ordinality as sent (player, place)`,
    [tournament, players],
  )
  await count(tournament, director, { finish: true })
  return tournament
}

/**
 * With finish it ends a running tournament and counts it; without, it counts again one that has
 * ended. The error is checked here, so callers needn't look.
 */
async function count(tournament_id: string, director = owner, request: object = {}) {
  const { error } = await director.functions.invoke('calculate-elo', { body: { tournament_id, ...request } })
  expect(error).toBeNull()
}

/**
 * Puts somebody in first place with the given points. Whoever held that place is left with
 * p_others_change, here 0; without that argument the call is refused when the place is taken.
 */
const correct = (director: TestClient, p_result_id = '', p_elo_change = 0) =>
  director.rpc('correct_game_result', { p_result_id, p_position: 1, p_elo_change, p_others_change: 0 })

/**
 * Takes anything that can be awaited, as the client's calls are sent when they are awaited and
 * report failure in error instead of throwing.
 */
const done = async (call: PromiseLike<{ error: unknown }>) => expect((await call).error).toBeNull()

/** Rating, games and victories in the club, then over all clubs. */
async function figures(player: string, held = club) {
  // The left join keeps a player who has no rating in the club: his first three figures are null
  // then, and the overall ones still come.
  const { rows } = await kit.database.run<{ figures: number[] }>(
    `select array[rating.elo_rating, rating.games_played, rating.wins, player.elo_rating, player.games_played, player.wins]
       as figures
     from players as player left join club_ratings as rating on player_id = player.id and rating.clan_id = $2
     where player.id = $1`,
    [player, held],
  )
  return rows[0]?.figures
}

/**
 * Reads as a visitor. A result that doesn't exist gives null and no error, which the test of a
 * deleted result relies on.
 */
const resultOf = async (player: string, tournament: string) => {
  const { data } = await kit.clients.visitor
    .from('game_results')
    .select('id, position, elo_before, elo_after, elo_change')
    .eq('player_id', player)
    .eq('tournament_id', tournament)
    .maybeSingle()
  return data
}

/**
 * Recounts the club as its owner, then without a club as admin. The tests use it to show that
 * counting from scratch gives the figures reached step by step.
 */
const recount = async () => {
  await done(owner.rpc('recount_ratings', { p_clan_id: club }))
  await done(kit.clients.admin.rpc('recount_ratings', {}))
}

it('keeps what was won in a tournament that was put away and deleted', async () => {
  const players = await addPlayers(10)
  const first = await play(players)
  await done(owner.rpc('archive_tournament', { p_tournament_id: first }))
  await done(owner.rpc('delete_tournament_safe', { p_tournament_id: first }))
  await play(players)
  // Players start at 100, and two victories of 500 make 1100, although the first tournament no
  // longer exists.
  expect(await figures(players[0] ?? '')).toEqual([1100, 2, 2, 1100, 2, 2])
  await recount()
  expect(await figures(players[0] ?? '')).toEqual([1100, 2, 2, 1100, 2, 2])

  // It can still go: the second one was the same evening.
  const asked = { p_clan_id: club }
  expect((await stranger.rpc('get_left_evenings', asked)).data).toEqual([])
  const { data: left } = await owner.rpc('get_left_evenings', asked)
  // Matches a list with exactly one evening, so no test before this one may leave another in the
  // club.
  expect(left).toMatchObject([{ players: 10, winner: 'Игрок 1' }])
  const removal = { p_result_id: left?.[0]?.result_id ?? '' }
  expect((await stranger.rpc('remove_left_evening', removal)).error?.code).toBe('42501')
  expect((await owner.rpc('remove_left_evening', removal)).data).toBe(10)
  // The first call removed ten results; a repeat finds nothing and is told so, and the rating
  // drops once, from 1100 to 600.
  expect((await owner.rpc('remove_left_evening', removal)).error?.code).toBe('PT404')
  expect(await figures(players[0] ?? '')).toEqual([600, 1, 1, 600, 1, 1])
})

/**
 * Archives the tournament and returns the arguments that delete it together with its results,
 * unlike the first test, where the results outlive it.
 */
const putAway = async (tournament: string) => {
  await done(owner.rpc('archive_tournament', { p_tournament_id: tournament }))
  return { p_tournament_id: tournament, p_with_results: true }
}

it('counts an evening once that is deleted with its results and entered anew, as if it had been right at once', async () => {
  const players = await addPlayers(11)
  // The eleventh didn't get into the first version of the evening, and the ticket belongs to the
  // winner, who will have to get it back.
  const [winner = '', forgotten = ''] = [players[0], players[10]]
  const ticket = await kit.database.insert('insert into tournament_tickets (player_id) values ($1)', [winner])
  const left = async () =>
    (await kit.database.run('select entry_count from tournament_tickets where id = $1', [ticket])).rows
  const wrong = await play(players.slice(0, 10), club, owner, 40)
  await kit.database.run('update tournament_registrations set ticket_id = $1 where player_id = $2', [
    ticket,
    winner,
  ])
  // The third has begun anew since, and the evening belongs to the time before.
  await kit.database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, players[2]])
  await done(owner.rpc('reset_ratings', { p_player_ids: [players[2] ?? ''], p_clan_id: club }))
  // What the club has set for the second contains it, too, but not as a game.
  await kit.database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, players[1]])
  await done(owner.rpc('set_club_rating', { p_clan_id: club, p_player_id: players[1] ?? '', p_rating: 900 }))
  const later = await play(players.slice(0, 10))
  expect(await resultOf(winner, later)).toMatchObject({ elo_before: 600, elo_after: 1100 })

  const removal = await putAway(wrong)
  expect((await stranger.rpc('delete_tournament_safe', removal)).error?.code).toBe('42501')
  const twice = await Promise.all([1, 2].map(() => owner.rpc('delete_tournament_safe', removal)))
  // Two deletions at once: one succeeds and the other finds nothing. Capitals sort before small
  // letters, so PT404 comes first whichever call lost.
  expect(twice.map(({ error }) => error?.code ?? 'deleted').sort()).toEqual(['PT404', 'deleted'])
  expect(await figures(winner)).toEqual([600, 1, 1, 600, 1, 1])
  // The later evening has been moved down with its points unchanged: from 600 to 1100 it becomes
  // 100 to 600.
  expect(await resultOf(winner, later)).toMatchObject({ elo_before: 100, elo_after: 600 })
  expect(await left()).toEqual([{ entry_count: 1 }])

  const right = await play([forgotten, ...players.slice(0, 10)], club, owner, 40)
  // Eleven have paid 1100 points.
  expect(await figures(forgotten)).toEqual([650, 1, 1, 650, 1, 1])
  // Eleven players make 1100 points, shared as 550, 330 and 220. The winner is now second on that
  // evening and first on the later one: 100 + 330 + 500 = 930, with one victory in two games.
  expect(await figures(winner)).toEqual([930, 2, 1, 930, 2, 1])
  // In the club 900 was set after that evening, so just the later 300 is added: 1200, though both
  // games count. Over all clubs nothing was set: 100 + 220 + 300 = 620.
  expect(await figures(players[1] ?? '')).toEqual([1200, 2, 0, 620, 2, 0])
  // He is fourth now and gets nothing for the evening. The reset hides it in the club, which shows
  // one game, while the overall figures show two; both ratings are 100 + 200.
  expect(await figures(players[2] ?? '')).toEqual([300, 1, 0, 300, 2, 0])
  expect(await resultOf(winner, right)).toMatchObject({ elo_before: 100, elo_after: 430 })
  expect(await resultOf(winner, later)).toMatchObject({ elo_before: 430, elo_after: 930 })
  const before = await Promise.all(players.map((player) => figures(player)))
  await recount()
  // Comparing all eleven shows that the deletion and the new entry left nothing behind that a full
  // recount would change.
  expect(await Promise.all(players.map((player) => figures(player)))).toEqual(before)

  // Whoever set the second's rating knew that evening, not one that nobody had entered.
  await play([players[1] ?? '', ...players.slice(3, 10)], club, owner, 50)
  // Eight players make 800 points, 400 of them for the first. Though played before the rating was
  // set, this evening is new to the club and is added: 1200 + 400 and 620 + 400.
  expect(await figures(players[1] ?? '')).toEqual([1600, 3, 1, 1020, 3, 1])
})

it('tells whoever plays again after his club had taken him out what he has there', async () => {
  const players = await addPlayers(10)
  const [winner = ''] = players
  await kit.database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, winner])
  const first = await play(players, club, owner, 2)
  await done(owner.rpc('set_club_rating', { p_clan_id: club, p_player_id: winner, p_rating: 900 }))
  // Taking him out of the club also ends the effect of the 900 set for him. After the second
  // evening he has 100 + 500 + 500 = 1100 there, as if nothing had been set.
  await done(owner.rpc('remove_players', { p_clan_id: club, p_player_ids: [winner] }))
  const second = await play(players, club, owner, 1)
  expect(await figures(winner)).toEqual([1100, 2, 2, 1100, 2, 2])
  expect(await resultOf(winner, first)).toMatchObject({ elo_before: 100, elo_after: 600 })
  expect(await resultOf(winner, second)).toMatchObject({ elo_before: 600, elo_after: 1100 })
})

it('counts what is entered afterwards on the day on which it was played', async () => {
  const players = await addPlayers(10)
  const [winner = ''] = players
  const evening = await play(players, club, owner, 40)
  const yesterday = new Date(Date.now() - 86_400_000).toISOString()
  const sought = { p_clan_id: club, p_since: yesterday, p_limit: 200 }
  const ranking = await kit.clients.visitor.rpc('get_leaderboard', sought)
  // He has his 600 points, but no change since yesterday, because the evening counts 40 days back
  // and not at the moment of entering.
  expect(ranking.data?.find(({ id }) => id === winner)).toMatchObject({ elo_rating: 600, change: null })
  const { rows } = await kit.database.run(
    `select start_time - finished_at > '-1 hour' as ended, (select every(created_at - start_time < '1 minute') from game_results
       where tournament_id = tournaments.id) as counted from tournaments where id = $1`,
    [evening],
  )
  // The end and the results carry times close to the start, not the time at which the tournament
  // was entered.
  expect(rows).toEqual([{ ended: true, counted: true }])
})

it('adds results to a rating that was set, and keeps why it was', async () => {
  const players = await addPlayers(10)
  const [winner = ''] = players
  await play(players)
  const set = { p_clan_id: club, p_player_id: winner, p_rating: 1500 }
  await kit.database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, winner])
  await done(owner.rpc('set_club_rating', { ...set, p_reason: 'Перенос из таблицы' }))
  // Setting a club's rating touches neither the games nor the overall rating, which stays at 600.
  expect(await figures(winner)).toEqual([1500, 1, 1, 600, 1, 1])

  const second = await play(players)
  // The 500 points go on top of the rating that was set, and the recount below has to keep 1500 as
  // the base.
  expect(await resultOf(winner, second)).toMatchObject({ elo_before: 1500, elo_after: 2000 })
  await recount()
  expect(await figures(winner)).toEqual([2000, 2, 2, 1100, 2, 2])

  const read = { p_clan_id: club, p_player_id: winner }
  expect((await owner.rpc('get_rating_corrections', read)).data).toMatchObject([
    { rating_before: 600, rating_after: 1500, reason: 'Перенос из таблицы', corrected_by: 'owner' },
  ])
  expect((await stranger.rpc('get_rating_corrections', read)).error?.code).toBe('42501')

  await done(owner.rpc('reset_ratings', { p_player_ids: [winner], p_clan_id: club }))
  await count(second)
  // Counting an evening from before the reset again must not bring its points back to the club.
  // The overall figures aren't touched by a club's reset.
  expect(await figures(winner)).toEqual([100, 0, 0, 1100, 2, 2])
})

it('lets a corrected and a deleted result be, however often it is counted', async () => {
  const players = await addPlayers(10)
  const [first = '', second = '', third = ''] = players
  // The second play starts when the first has ended, so the results of late build on those of
  // early.
  const [early, late] = [await play(players), await play(players)]

  const wrong = await resultOf(first, early)
  await done(owner.rpc('delete_game_result', { p_result_id: wrong?.id ?? '' }))
  const swapped = await resultOf(third, early)
  await done(correct(owner, swapped?.id, 500))
  // Each started at 100. The first keeps 500 from the later evening; the second has 300 twice; the
  // third has the corrected 500 and 200, and one victory.
  const expected = [
    [600, 1, 1, 600, 1, 1],
    [700, 2, 0, 700, 2, 0],
    [800, 2, 1, 800, 2, 1],
  ]
  const read = () => Promise.all([first, second, third].map((player) => figures(player)))
  expect(await read()).toEqual(expected)
  // What came later follows.
  expect(await resultOf(first, late)).toMatchObject({ elo_before: 100, elo_after: 600 })
  expect(await resultOf(third, late)).toMatchObject({ elo_before: 600, elo_after: 800 })

  await count(early)
  await count(late)
  await recount()
  // Neither counting both tournaments again nor a recount may restore the deleted result or
  // overwrite the correction.
  expect(await read()).toEqual(expected)
  expect(await resultOf(first, early)).toBeNull()
})

it('gives each place once: two players change theirs, and what is doubled all the same isn’t counted', async () => {
  const players = await addPlayers(10)
  const [first = '', second = ''] = players
  const evening = await play(players)
  const { id: p_result_id = '' } = (await resultOf(second, evening)) ?? {}
  const exchange = { p_result_id, p_position: 1, p_elo_change: 500 }
  // He wrote it before anybody had that place.
  expect((await owner.rpc('correct_game_result', exchange)).error?.message).toMatch(/занял другой/)
  await done(owner.rpc('correct_game_result', { ...exchange, p_others_change: 300 }))
  // The two have changed places: the former first is second with 100 + 300, and the other has 100
  // + 500.
  expect(await resultOf(first, evening)).toMatchObject({ position: 2, elo_after: 400 })
  expect(await resultOf(second, evening)).toMatchObject({ position: 1, elo_after: 600 })
  await count(evening)
  expect(await figures(first)).toEqual([400, 1, 0, 400, 1, 0])

  // Written straight into the table, since the call above wouldn't let two players hold first
  // place.
  await kit.database.run(
    'update tournament_registrations set final_position = 1 where tournament_id = $1 and player_id = $2',
    [evening, first],
  )
  const recount = (body: object) => owner.functions.invoke('calculate-elo', { body })
  // Asked for one such tournament, the function refuses with 400. Asked for a list, it answers and
  // names those it couldn't count.
  expect((await recount({ tournament_id: evening })).response?.status).toBe(400)
  expect((await recount({ tournament_ids: [evening] })).data.disputed_tournaments).toEqual([evening])
})

it('rates somebody with an account by the clubs that he has joined', async () => {
  const player = kit.players.player
  const others = await addPlayers(9)
  await done(kit.clients.player.rpc('join_club', { p_clan_id: club }))
  await play([player, ...others])
  expect(await figures(player)).toEqual([600, 1, 1, 600, 1, 1])

  // Whoever founds a club can enter anybody.
  const strange = await kit.database.foundClub('Чужой', kit.players.staff)
  // The update at the start ran before this club existed.
  await kit.database.run('update clans set is_public = true')
  await done(stranger.rpc('ensure_club_membership', { p_player_id: player, p_clan_id: strange }))
  // He comes tenth in a club that he never joined himself; its founder made him a member.
  const first = await resultOf(player, await play([...others, player], strange, stranger))
  await done(correct(stranger, first?.id, 50_000))
  await done(stranger.rpc('set_club_rating', { p_clan_id: strange, p_player_id: player, p_rating: 99_999 }))
  const last = await resultOf(player, await play([player, ...others], strange, stranger))
  // First place would bring 500 points, but the rating stays at 99,999 and the change is recorded
  // as 0.
  expect(last).toMatchObject({ elo_before: 99_999, elo_change: 0 })
  await done(correct(stranger, first?.id, 0))
  expect((await correct(stranger, last?.id, -1)).error?.code).toBe('42501')
  const untouched = [600, 1, 1]
  // The last three figures are the overall ones. Neither 50,000 points nor a rating of 99,999 in
  // the other club reaches them before he joins it.
  expect((await figures(player))?.slice(3)).toEqual(untouched)
  const summary = { p_player_id: player }
  expect((await kit.clients.visitor.rpc('get_player_summary', summary)).data).toMatchObject([{ results: 1 }])
  const negative = {
    name: 'Минус',
    clan_id: strange,
    start_time: new Date().toISOString(),
    participation_fee: -1,
  }
  expect((await stranger.from('tournaments').insert(negative)).error?.code).toBe('23514')

  // By joining he lets its results in, but none takes away what another club gave.
  await done(kit.clients.player.rpc('join_club', { p_clan_id: strange }))
  // The two evenings there now count as games and victories. Both carry 0 points by then, so the
  // rating stays at 600.
  expect((await figures(player))?.slice(3)).toEqual([600, 3, 3])
  await done(stranger.rpc('remove_club_player', { p_clan_id: strange, p_player_id: player }))
  await kit.database.run('delete from clans where id = $1', [strange])
  await recount()
  // Results that counted once stay, even after he has left the club and the club is deleted.
  expect((await figures(player))?.slice(3)).toEqual([600, 3, 3])
  expect((await figures(others[0] ?? ''))?.[3]).toBeGreaterThanOrEqual(300)
})

/*
 * Checks the figures and lists that are told about players, over eight evenings whose places let
 * the expected numbers be worked out by hand. `beforeAll` writes the evenings for Anna and Boris,
 * and the tests then ask the database functions as visitor, owner, player or staff. They share one
 * backend and change it as they go: an extra result for Anna stays, and later the club becomes
 * private. Their order therefore matters, and another evening in the table would shift the numbers
 * expected below.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend
let anna: string
let boris: string
let club: string

/** Tournaments one day apart, with the places that the two took; 0 for who did not play. */
const EVENINGS = [
  [1, 2],
  [1, 4],
  [3, 3],
  [1, 0],
  [1, 5],
  [1, 7],
  [6, 1],
  [0, 2],
] as const

beforeAll(async () => {
  kit = await startTestBackend()
  const { database } = kit
  club = await database.foundClub()
  await database.run('update clans set is_public = true')
  anna = await database.insert(`insert into players (name, elo_rating) values ('Анна', 900)`)
  boris = await database.insert(`insert into players (name, elo_rating) values ('Борис', 900)`)
  // The index counts days from 1 January 2026, so evening 1 is the oldest and evening 8 the
  // newest. The first two belong to the club, the others to none.
  for (const [day, places] of EVENINGS.entries()) {
    const tournament = await database.insert(
      `insert into tournaments (name, start_time, clan_id, tournament_format, status, is_published)
       values ($1, now(), $2, 'knockout', 'completed', true)`,
      [`Вечер ${day + 1}`, day < 2 ? club : null],
    )
    for (const [index, place] of places.entries()) {
      // A 0 leaves no row at all, so a missed evening is neither a result nor a place.
      if (!place) continue
      await database.run(
        `insert into game_results (tournament_id, player_id, position, elo_change, created_at)
         values ($1, $2, $3, $4, timestamptz '2026-01-01' + $5::int * interval '1 day')`,
        [tournament, index ? boris : anna, place, place === 1 ? 120 : -5, day],
      )
    }
    // Holds for evening 7 alone, which Boris wins and where he takes Anna out for a bounty of 50.
    if (places[0] === 6)
      await database.run(
        'insert into knockouts (tournament_id, eliminator_id, eliminated_id, bounty_rps) values ($1, $2, $3, 50)',
        [tournament, boris, anna],
      )
  }
})
afterAll(() => kit.close())

it('adds up all results of a player, or those of one club', async () => {
  const read = async (p_player_id: string, p_clan_id?: string) =>
    (await kit.clients.visitor.rpc('get_player_summary', { p_player_id, p_clan_id }).single()).data
  // Anna's places are 1, 1, 3, 1, 1, 1 and 6, together 14, so the average over seven results is 2.
  // Her streak is the longest one, evenings 4 to 6, although evening 7 ended it. Both players were
  // entered with 900, but her changes add up to 590 and his to 90.
  expect(await read(anna)).toMatchObject({
    results: 7,
    top_three: 6,
    best_place: 1,
    average_place: 2,
    best_gain: 120,
    win_streak: 3,
    knockouts: 0,
    global_rank: 1,
  })
  expect(await read(boris)).toMatchObject({ results: 7, knockouts: 1, win_streak: 1, global_rank: 2 })
  expect(await read(anna, club)).toMatchObject({ results: 2, win_streak: 2 })
  // Without results there is no best place, so it is null, while gain and streak are 0.
  expect(await read(kit.players.player)).toMatchObject({
    results: 0,
    best_place: null,
    best_gain: 0,
    win_streak: 0,
  })
})

it('tells the newest results with who took whom out', async () => {
  const read = async (p_player_id: string, p_limit: number) =>
    (await kit.clients.visitor.rpc('get_player_results', { p_player_id, p_limit })).data
  // Anna missed evening 8, so her newest two are 7 and 6.
  expect(await read(anna, 2)).toMatchObject([
    { tournament_name: 'Вечер 7', position: 6, field_size: 2, knocker_name: 'Борис', knockouts_count: 0 },
    { tournament_name: 'Вечер 6', position: 1, knocker_name: null, club_name: null },
  ])
  // Boris's newest is evening 8; the knockout belongs to the one before it.
  const [, second] = (await read(boris, 2)) ?? []
  expect(second).toMatchObject({ knockouts_count: 1, knockout_bounty_earned: 50 })
  // A limit of seven reaches back to her oldest result, evening 1, which has a club to name.
  const { data } = await kit.clients.owner.rpc('get_player_results', { p_player_id: anna, p_limit: 7 })
  expect(data?.at(-1)).toMatchObject({ club_name: 'Клуб' })
})

it('tells the games of his history in a club, also where it has removed him, or has him begin anew', async () => {
  const { clients, database } = kit
  const read = async () =>
    (await clients.visitor.rpc('get_person_clubs', { p_player_id: anna }).single()).data
  // She is no member yet, so the club is told from her results: 100 and two wins of 120 make 340.
  // `single` gives data for exactly one row, so the evenings without a club must not show up as
  // another.
  expect(await read()).toMatchObject({ elo_rating: 340, games_played: 2, wins: 2 })
  await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, anna])
  await clients.owner.rpc('reset_ratings', { p_clan_id: club, p_player_ids: [anna] }).throwOnError()
  // Beginning anew takes back the rating but not the history.
  expect(await read()).toMatchObject({ elo_rating: 100, games_played: 2, wins: 2 })
  // What the club has brought along from earlier books is told as its own.
  const brought = { p_clan_id: club, p_player_id: anna, p_rating: 900, p_games: 15, p_wins: 3, p_top3: 5 }
  await clients.owner.rpc('set_club_rating', brought).throwOnError()
  // The figures brought along replace the totals instead of being added, hence 15 games and not
  // 17. What was played here can still be read from `games_here` and `wins_here`.
  expect(await read()).toMatchObject({
    elo_rating: 900,
    games_played: 15,
    wins: 3,
    games_here: 2,
    wins_here: 2,
  })
  const summary = clients.visitor.rpc('get_player_summary', { p_clan_id: club, p_player_id: anna }).single()
  // The summary draws on both sources: two results that have rows, and the five top places that
  // were brought along.
  expect((await summary).data).toMatchObject({ results: 2, top_three: 5 })
  // Nothing is read afterwards; a refusal fails the test through `throwOnError`.
  await clients.owner.rpc('remove_club_player', { p_clan_id: club, p_player_id: anna }).throwOnError()
})

it('counts what the platform’s own tournaments have brought in a time', async () => {
  // The time begins between evenings 2 and 3. Evenings 3 to 7 bring Anna -5, 120, 120, 120 and -5,
  // together 350.
  const asked = { p_public_only: true, p_since: '2026-01-02T12:00:00Z' }
  const { data } = await kit.clients.visitor.rpc('get_leaderboard', asked)
  // Of seven evenings the first two were those of a club.
  expect(data?.find(({ id }) => id === anna)?.change).toBe(350)
})

it('compares two players over the tournaments that both have played', async () => {
  // A club's old records may hold a player twice; his latest place counts.
  await kit.database.run(
    `insert into game_results (tournament_id, player_id, position, created_at)
     select id, $1, 9, timestamptz '2025-01-01' from tournaments where name = 'Вечер 1'`,
    [anna],
  )
  const compare = { p_player_id: anna, p_opponent_id: boris }
  const { data } = await kit.clients.visitor.rpc('compare_players', compare)
  // Evenings 4 and 8 drop out because one of the two was absent, which leaves six. There Anna's
  // places add up to 13 and Boris's to 22, rounded to averages of 2.2 and 3.7. Evening 1 is a win
  // by her place of 2026; the 9 from 2025 would make it a loss.
  expect(data).toMatchObject({
    wins: 4,
    losses: 1,
    ties: 1,
    total: 6,
    average_place: 2.2,
    opponent_average_place: 3.7,
  })
  expect(data?.tournaments).toHaveLength(6)
  // An object with the key 0 looks at the newest alone, whereas an array would have to match in
  // length too.
  expect(data?.tournaments).toMatchObject({ 0: { name: 'Вечер 7', position: 6, opponent_position: 1 } })
})

it('names neither a hidden tournament nor one of a private club, but to its own people outside the portal', async () => {
  const { clients, database } = kit
  await database.run('update clans set is_public = false where id = $1', [club])
  await database.run("update tournaments set is_published = false where name = 'Вечер 3'")
  // Gives the evenings named anywhere in the two answers as digits, such as `4567`. The set drops
  // repeats, and an answer that names none becomes an empty string.
  const read = async (who: 'visitor' | 'owner', p_public_only: boolean) => {
    const own = await clients[who].rpc('get_player_results', { p_player_id: anna, p_public_only })
    const both = { p_player_id: anna, p_opponent_id: boris, p_public_only }
    const common = await clients[who].rpc('compare_players', both)
    return [own.data, common.data].map((told) =>
      [...new Set(JSON.stringify(told).match(/(?<=Вечер )\d/g))].sort().join(''),
    )
  }
  // Evenings 1 and 2 are hidden with their club, and 3 because it is unpublished. The comparison
  // also lacks 4, which Boris missed.
  expect(await read('visitor', false)).toEqual(['4567', '567'])
  expect(await read('owner', true)).toEqual(['4567', '567'])
  // The owner gets the evenings of his club back, but not evening 3, which belongs to no club.
  expect(await read('owner', false)).toEqual(['124567', '12567'])
})

it('counts neither knockouts nor meetings of a club that has only entered somebody, until he joins it', async () => {
  const { clients, database, players } = kit
  const invented = await database.foundClub('Выдумка')
  const evening = await database.insert(
    `insert into tournaments (name, start_time, clan_id, status) values ('Не было', now(), $1, 'finished')`,
    [invented],
  )
  await database.script(`
    insert into game_results (tournament_id, player_id, position)
      values ('${evening}', '${players.staff}', 1), ('${evening}', '${anna}', 2);
    insert into knockouts (tournament_id, eliminator_id, eliminated_id)
      select '${evening}', '${players.staff}', '${anna}' from generate_series(1, 2000)`)
  const told = async () => {
    const summary = await clients.visitor.rpc('get_player_summary', { p_player_id: players.staff }).single()
    const both = { p_player_id: players.staff, p_opponent_id: anna }
    return [summary.data?.knockouts, (await clients.visitor.rpc('compare_players', both)).data?.total]
  }
  await database.run('update clans set is_public = true where id = $1', [invented])
  // That the club is public is not enough: what it wrote about somebody counts for nothing before
  // he has joined.
  expect(await told()).toEqual([0, 0])
  await clients.staff.rpc('join_club', { p_clan_id: invented }).throwOnError()
  // Joining by this one person brings both figures, though Anna has joined nothing.
  expect(await told()).toEqual([2000, 1])
})

it('gives a person the player whom a club has entered, once the address is proved', async () => {
  const { database, clients } = kit
  const entered = await database.insert(
    `insert into players (name, email) values ('Из списка', 'Ring@club.ru')`,
  )
  // Tells whether the player whom the club entered now leads to the one made for a new account.
  // Account and player are deleted before it returns, so that the next call can use the same
  // address.
  const create = async (email: string, isConfirmed: boolean) => {
    const account = await database.insert(
      `insert into auth.users (email, email_confirmed_at) values ($1, case when $2::boolean then now() end)`,
      [email, isConfirmed],
    )
    const made = await clients.service.rpc('create_player_safe', { p_name: 'Новый', p_user_id: account })
    const present = await clients.visitor.rpc('get_present_player', { p_player_id: entered })
    await database.run('delete from players where user_id = $1', [account])
    await database.run('delete from auth.users where id = $1', [account])
    return (made.data?.player as { id: string } | null)?.id === present.data
  }
  // The address differs from the entered one in its capital letter, which must not matter; being
  // confirmed decides.
  expect(await create('ring@club.ru', false)).toBe(false)
  expect(await create('ring@club.ru', true)).toBe(true)
})

it('leaves a person what he won in a club that has hidden itself, also after he has left', async () => {
  const { clients, database, players } = kit
  const quiet = await database.foundClub('Тихий')
  const evening = await database.insert(
    `insert into tournaments (name, start_time, clan_id, status, is_published) values ('Тихий стол', now(), $1, 'finished', true)`,
    [quiet],
  )
  // Names of tables and columns can't be parameters, so they come from this fixed list. `unnest`
  // makes a row for each of the two players.
  for (const [table, more] of [
    ['tournament_registrations', 'status'],
    ['game_results', 'position'],
  ] as const)
    await database.run(
      `insert into ${table} (tournament_id, player_id, ${more}) select $1, unnest($2::uuid[]), ${more === 'status' ? "'eliminated'" : 1}`,
      [evening, [players.player, anna]],
    )
  await clients.player.rpc('join_club', { p_clan_id: quiet }).throwOnError()
  await clients.player.rpc('leave_club', { p_clan_id: quiet }).throwOnError()
  const read = async (client: typeof clients.player) =>
    (await client.rpc('get_player_results', { p_player_id: players.player })).data
  // After leaving he still reads his result, with both players in the field, though nothing here
  // has made the club public. A visitor gets an empty list, not an error.
  expect(await read(clients.player)).toMatchObject([{ tournament_name: 'Тихий стол', field_size: 2 }])
  expect(await read(clients.visitor)).toEqual([])
})

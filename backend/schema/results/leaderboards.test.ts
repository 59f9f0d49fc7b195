/*
 * Checks the rankings and the figures on the pages of players and clubs against one set of
 * results, spread over a public and a hidden club. The data is written once by plain SQL, and the
 * tests then read it through the clients of a visitor, a player, an owner or an administrator.
 * They share this database and leave their own rows in it, so their order matters: a club or
 * result added in one test can change what a later one counts.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend
/**
 * Holds empty strings until beforeAll has put the ids in, so it may be read inside tests but not
 * while they are being declared.
 */
const clubs: Record<'open' | 'hidden', string> = { open: '', hidden: '' }
const people: Record<string, string> = {}

/** Who, how many months ago, in which club, and what it brought. */
const RESULTS: [name: string, months: number, club: 'open' | 'hidden', change: number][] = [
  ...Array.from({ length: 12 }, (_, month): (typeof RESULTS)[number] => [
    'Анна',
    month,
    'open',
    40 + month * 30,
  ]),
  ['Анна', 1, 'hidden', 900],
  ['Борис', 0, 'open', 70],
  ['Борис', 14, 'open', 500],
  ['Вера', 2, 'hidden', 300],
]

// Every result gets a tournament of its own, dated the same number of months back. The ratings are
// added up at the end, when all results are there.
beforeAll(async () => {
  kit = await startTestBackend()
  const { database } = kit
  for (const kind of ['open', 'hidden'] as const)
    clubs[kind] = await database.insert('insert into clans (name, is_public) values ($1, $2)', [
      kind,
      kind === 'open',
    ])
  for (const [name, months, club, change] of RESULTS) {
    // Inserts a player at his first result and uses the same id for the rest, so Anna's thirteen
    // rows belong to one person.
    people[name] ??= await database.insert('insert into players (name) values ($1)', [name])
    const tournament = await database.insert(
      `insert into tournaments (name, start_time, clan_id, status, is_published, participation_fee)
         values ($1, now() - $2::int * interval '1 month', $3, 'finished', true, 500)`,
      [`${name} ${months}`, months, clubs[club]],
    )
    await database.run(
      `insert into game_results (tournament_id, player_id, position, elo_change, created_at)
         values ($1, $2, 1, $3, now() - $4::int * interval '1 month')`,
      [tournament, people[name], change, months],
    )
  }
  // A rating is 100 plus all changes: Anna has 100 + 2460 = 2560 in the open club, Boris 100 + 570
  // = 670. All results are first places, so the count serves for games and for wins. If a row is
  // there already, its rating and games are overwritten and its wins stay.
  await database.run(`
    insert into club_ratings (clan_id, player_id, elo_rating, games_played, wins)
      select clan_id, player_id, 100 + sum(elo_change), count(*), count(*) from game_results group by 1, 2
      on conflict (clan_id, player_id) do update set elo_rating = excluded.elo_rating, games_played = excluded.games_played`)
})
afterAll(() => kit.close())

// The caller is put in with 105, behind Anna and Boris, so he is third of three.
it('gives a ranking by page, with everybody’s place among all and the caller’s own row', async () => {
  const { clients, database, players } = kit
  await database.run(
    'insert into club_ratings (clan_id, player_id, elo_rating, games_played, wins) values ($1, $2, 105, 3, 0)',
    [clubs.open, players.player],
  )
  const read = async (options: object, client = clients.player) => {
    const { data } = await client.rpc('get_leaderboard', { p_clan_id: clubs.open, ...options })
    return data?.map(({ place, name, is_listed, found, ranked }) => [place, name, is_listed, found, ranked])
  }
  const own = expect.any(String)
  // The page has room for one. The caller's own row comes on top of that, marked as not listed.
  expect(await read({ p_limit: 1 })).toEqual([
    [1, 'Анна', true, 3, 3],
    [3, own, false, 3, 3],
  ])
  // The caller's row is added to this page too, so just the first row is compared.
  expect((await read({ p_limit: 1, p_offset: 1 }))?.[0]).toEqual([2, 'Борис', true, 3, 3])
  // A search narrows what is found, not the ranking: Boris keeps place 2 of 3 although he is the
  // one match. A visitor has no row of his own to be added.
  expect(await read({ p_sought: 'бор' }, clients.visitor)).toEqual([[2, 'Борис', true, 1, 3]])
  // Forty days reach back over the results of this month and the last, 40 and 70, but not to the
  // one of two months ago.
  const since = new Date(Date.now() - 40 * 86_400_000).toISOString()
  const { data } = await clients.visitor.rpc('get_leaderboard', { p_clan_id: clubs.open, p_since: since })
  expect(data?.map(({ name, change }) => [name, change])).toContainEqual(['Анна', 40 + 70])
})

// Neither has played. The one with 1500 is ranked, while the other stands at 100, the figure that
// everybody starts from, and is left out.
it('ranks whom a club has given a rating before his first game, and nobody who has only joined', async () => {
  const club = await kit.database.foundClub('Импорт')
  const rate = (player: string, rating: number) =>
    kit.database.run('insert into club_ratings (clan_id, player_id, elo_rating) values ($1, $2, $3)', [
      club,
      player,
      rating,
    ])
  await rate(kit.players.player, 1500)
  await rate(kit.players.staff, 100)
  const { data } = await kit.clients.owner.rpc('get_leaderboard', { p_clan_id: club })
  expect(data?.map(({ elo_rating }) => elo_rating)).toEqual([1500])
})

// Anna's results count in full for three months, then by three quarters, a half and a quarter: 210
// + 360 + 375 + 255 = 1200. Her two least, 40 and 70, fall out of the best ten, which leaves 1090,
// and 1190 with the starting 100. Boris gets 70, as his 500 are older than a year. Vera has played
// in the hidden club alone and stays at 100.
it('ranks people over public clubs by their form', async () => {
  const { data } = await kit.clients.visitor.rpc('get_cross_rating')
  // Of her twelve results the ten that count most bring 1090, those of the last three months in full.
  for (const [name, rating] of Object.entries({ Анна: 1190, Борис: 170, Вера: 100 }))
    expect([name, data?.find((one) => one.name === name)?.rating]).toEqual([name, rating])
  const asked = { p_player_id: people.Анна ?? '' }
  const history = await kit.clients.visitor.rpc('get_person_results', asked)
  expect(history.data?.[0]).toMatchObject({ form_after: 1190 })
  // History runs from the newest to the oldest. Her first result of 370 counted in full on its
  // day, so the form after it was 470, though today it weighs a quarter.
  expect(history.data?.at(-1)).toMatchObject({ form_after: 100 + 40 + 11 * 30 })
  const anna = data?.find(({ name }) => name === 'Анна')
  // Her 900 from the hidden club appear neither in the number of games nor in the list of clubs.
  expect(anna).toMatchObject({ place: 1, clubs: [{ name: 'open', games: 12 }] })
  expect(anna?.trend).toHaveLength(8)
  // The total found must not depend on the size or the start of the page.
  const next = await kit.clients.visitor.rpc('get_cross_rating', { p_limit: 1, p_offset: 1 }).single()
  expect(next.data).toMatchObject({ place: 2, found: data?.[0]?.found })
  const sought = await kit.clients.visitor.rpc('get_cross_rating', { p_sought: 'бор', p_limit: 1 }).single()
  expect(sought.data).toMatchObject({
    place: data?.find(({ name }) => name === 'Борис')?.place,
    found: 1,
  })
  // Makes sure that the comparison above means something: a place counted among the matches alone
  // would be 1.
  expect(sought.data?.place).toBeGreaterThan(1)
  const overview = await kit.clients.visitor.rpc('get_cross_rating_overview').single()
  // Anna has played in two clubs, but one is hidden, so for a visitor nobody has played in
  // several.
  expect(overview.data).toMatchObject({ clubs: 1, in_several_clubs: 0, best_clubs: [{ leader: 'Анна' }] })
})

// All that Gleb has done is more than a year old. His earned rating must stay whole everywhere,
// while his form falls back to the starting 100.
it('leaves who rests for a year all that he has earned, wherever it counts', async () => {
  const { clients, database } = kit
  const player = await database.insert(`insert into players (name) values ('Глеб')`)
  const asked = { p_player_id: player }
  // Writes a result directly to a club, without a tournament, so these games do not add to the
  // tournaments counted further down.
  const play = (club: string | undefined, months: number, change: number) =>
    database.run(
      `insert into game_results (clan_id, player_id, position, elo_change, created_at)
        values ($1, $2, 1, $3, now() - $4 * interval '1 month')`,
      [club, player, change, months],
    )
  const other = await database.insert(`insert into clans (name, is_public) values ('other', true)`)
  await play(clubs.open, 20, 100)
  await play(other, 19, 200)
  await play(clubs.hidden, 18, 300)
  await clients.admin.rpc('update_player_rating_safe', { ...asked, p_new_rating: 4000 }).throwOnError()
  // Moves the setting of 4000 back between his games of 18 and 16 months ago. The three older
  // results are then covered by it, and just what came later is added.
  await database.run(`update players set rated_since = now() - interval '17 months' where id = $1`, [player])
  // The prize of 1000 adds 20 to his rating, as the 4020 before his last result shows.
  await database.run(
    `with played as (
       insert into online_poker_tournaments (name, status, finished_at)
         values ('Сателлит', 'finished', now() - interval '16 months') returning id)
     insert into online_poker_tournament_participants (tournament_id, player_id, status, prize_amount)
       select id, $1, 'eliminated', 1000 from played`,
    [player],
  )
  await play(other, 15, 50)
  const family = await database.insert(`insert into clans (name) values ('Семья')`)
  await database.run(
    `insert into clan_members (clan_id, player_id, hierarchy_role) values ($1, $2, 'don'), ($1, $3, 'member')`,
    [family, player, people.Анна],
  )
  // The players' ratings have to be recounted first, because the club's total is added up from
  // them afterwards.
  await clients.admin.rpc('recount_ratings').throwOnError()
  await clients.service.rpc('add_up_clubs').throwOnError()

  const earned = { name: 'Глеб', elo_rating: 4000 + 20 + 50 }
  // Everything is read from the same state and must agree on 4000 + 20 + 50 = 4070. In his history
  // the 300 of the hidden club are missing, so the visible results go from 100 to 200 and 400, and
  // then from 4020 to 4070.
  const [board, summary, members, worth, history, form] = await Promise.all([
    clients.visitor.rpc('get_leaderboard', { p_public_only: true }),
    clients.visitor.rpc('get_player_summary', { ...asked, p_public_only: true }).single(),
    clients.admin.rpc('get_family', { p_clan_id: family }),
    clients.admin.from('clans').select('total_rating').eq('id', family).single(),
    clients.visitor.rpc('get_player_results', asked),
    clients.visitor.rpc('get_cross_rating', asked).single(),
  ])
  expect(board.data?.map(({ name }) => name)).toEqual(['Глеб', 'Анна', 'Борис'])
  expect(board.data?.[0]).toMatchObject({ ...earned, place: 1 })
  expect(summary.data).toMatchObject({ global_rank: 1 })
  expect(members.data).toMatchObject([earned])
  expect(worth.data).toEqual({ total_rating: earned.elo_rating })
  expect(form.data).toMatchObject({ ...earned, rating: 100 })
  // His results tell how it grew, and a stranger hears nothing of the hidden club.
  expect(history.data?.map(({ overall_before, overall_after }) => [overall_before, overall_after])).toEqual([
    [4020, 4070],
    [200, 400],
    [100, 200],
  ])
})

// Vera's one result is two months old and counts in full, so opening the club takes her from 100
// to 400. Changed to 50 it gives 150. With -150 the sum would be -50, but a rating does not fall
// below 0.
it('counts ratings over clubs anew when a club opens or closes, and when a result changes', async () => {
  const { clients, database } = kit
  // When the search finds nobody, single yields no data and this returns undefined, which is what
  // the test expects after the club has closed.
  const read = async () => {
    const { data } = await clients.visitor.rpc('get_cross_rating', { p_sought: 'вера' }).single()
    return data?.rating
  }
  const open = (is_public: boolean) =>
    database.run('update clans set is_public = $2 where id = $1', [clubs.hidden, is_public])
  expect(await read()).toBe(100)
  await open(true)
  // Several readers come at once right after the change, and all of them must get the new figure,
  // not just the first.
  expect(await Promise.all([read(), read(), read()])).toEqual([400, 400, 400])
  await database.run('update game_results set elo_change = 50 where player_id = $1', [people.Вера])
  expect(await read()).toBe(150)
  await database.run('update game_results set elo_change = -150 where player_id = $1', [people.Вера])
  expect(await read()).toBe(0)
  await open(false)
  expect(await read()).toBeUndefined()
  const { data } = await clients.visitor.rpc('get_cross_rating', { p_clan_id: clubs.hidden })
  expect(data).toEqual([])
})

it('counts a result the less the older it is, by calendar months', async () => {
  const days = ['2026-02-01', '2026-01-31', '2025-11-01', '2025-10-31', '2025-05-01', '2025-04-30']
  // width_bucket tells how many of the steps a day has reached: 4 is the newest quarter, 0 is too
  // old to count. Seen from 1 April 2026 the newest begins on 1 February, so 31 January already
  // falls into 3, and 30 April 2025 into none. The ordinality keeps the rows in the order of the
  // days given.
  const { rows } = await kit.database.run(
    `select width_bucket(day::timestamptz, app.rating_steps('2026-04-01')) as quarters
       from unnest($1::text[]) with ordinality as days (day, line) order by line`,
    [days],
  )
  expect(rows.map(({ quarters }) => quarters)).toEqual([4, 3, 3, 2, 1, 0])
})

it('names a club on his page also after he has left it, by what he has played there', async () => {
  // Nobody is a member of the club in which Anna has her twelve victories.
  const { data } = await kit.clients.visitor.rpc('get_person_clubs', { p_player_id: people.Анна ?? '' })
  expect(data).toMatchObject([{ name: 'open', games_played: 12, wins: 12 }])
})

it('counts tournaments of no club over all clubs, and none of a hidden one', async () => {
  const { clients, database } = kit
  const player = await database.insert(`insert into players (name) values ('Зоя')`)
  // The position doubles as a mark of the club: 1 for none, 2 for the open one, 3 for the hidden
  // one. A missing 3 therefore shows that the hidden result is kept back.
  await database.run(
    `insert into game_results (clan_id, player_id, position, elo_change)
      select club, $1, place, 10 from unnest(array[null, $2, $3]::uuid[]) with ordinality as played (club, place)`,
    [player, clubs.open, clubs.hidden],
  )
  const { data } = await clients.visitor.rpc('get_person_results', { p_player_id: player })
  expect(data?.map(({ position, club_name }) => [position, club_name]).sort()).toEqual([
    [1, null],
    [2, 'open'],
  ])
  const form = await clients.visitor.rpc('get_cross_rating', { p_player_id: player }).single()
  // Two visible results of 10 make 100 + 20 = 120, and the trend adds them up one after the other.
  // The game of no club counts but adds nothing to the list of clubs.
  expect(form.data).toMatchObject({
    rating: 120,
    month_change: 20,
    trend: [10, 20],
    clubs: [{ name: 'open' }],
  })
})

it('finds finished tournaments by their name and by who played there', async () => {
  // Gives the number of rows on the page, the number found in all, and the winner of the first
  // row.
  const find = async (options: object, client = kit.clients.visitor) => {
    const { data } = await client.rpc('find_finished_tournaments', options)
    return [data?.length, data?.[0]?.found, data?.[0]?.winner_name]
  }
  // Anna's twelve and Boris's two tournaments make 14, of which the page holds five.
  expect(await find({ p_clan_id: clubs.open, p_limit: 5 })).toEqual([5, 14, expect.any(String)])
  // She has played in a hidden club, which is in no list but its own people's.
  expect(await find({ p_sought: 'вера' })).toEqual([0, undefined, undefined])
  expect(await find({ p_sought: 'вера' }, kit.clients.admin)).toEqual([1, 1, 'Вера'])
  // An administrator may see the hidden club, yet the wish for public ones alone holds for him as
  // well.
  expect(await find({ p_sought: 'вера', p_public_only: true }, kit.clients.admin)).toHaveProperty('0', 0)
  await kit.database.run(`insert into tournaments (name, start_time, status, is_published)
    values ('Кубок платформы', now(), 'finished', true)`)
  // This tournament has neither a club nor results: it still counts as public, and its winner is
  // null.
  expect(await find({ p_sought: 'кубок', p_public_only: true })).toEqual([1, 1, null])
  const overview = await kit.clients.visitor.rpc('get_results_overview', { p_clan_id: clubs.open }).single()
  expect(overview.data).toMatchObject({ tournaments: 14, participants: 2, leader_name: 'Анна' })
})

// The month includes its first moment and excludes that of the next, so of the four evenings the
// second and the third count. The year lies far from all other data here, which keeps other
// tournaments out.
it("counts a month by the caller's clock, to its last evening", async () => {
  await kit.database.run(
    `insert into tournaments (clan_id, name, start_time, is_published)
     select $1, 'Вечерний', start_time, true from unnest($2::timestamptz[]) as start_time`,
    [
      clubs.open,
      [
        '2030-02-28T20:00+10:00',
        '2030-03-01T00:00+10:00',
        '2030-03-31T23:00+10:00',
        '2030-04-01T00:00+10:00',
      ],
    ],
  )
  const month = { p_month: '2030-03-01T00:00+10:00', p_next_month: '2030-04-01T00:00+10:00' }
  const { data } = await kit.clients.visitor
    .rpc('get_community_figures', { ...month, p_clan_id: clubs.open })
    .single()
  expect(data?.tournaments).toBe(2)
})

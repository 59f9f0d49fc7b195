/*
 * Checks that an imported list can be taken back, first for a single club and at the end for the
 * ratings of the whole platform. The tests go through the clients of a real test backend, so
 * permissions are checked along with the figures. A club test sends one or more lists, lets
 * something happen in between, such as a win, a rating set by hand or a removal, then takes the
 * last list back and reads the tables directly. The backend is started once for the file, while
 * every test gets a club of its own.
 */
import { afterAll, beforeEach, expect, it } from 'vitest'
import type { Json } from '../../../src/core/backend/database.types.ts'
import { startTestBackend } from '../../server/testing.ts'

const { clients, players, database, close } = await startTestBackend()
afterAll(close)

/**
 * Replaced before every test. The helpers read it when they are called, so none of them may run
 * before beforeEach has founded the club.
 */
let club: string
/**
 * The import's own id. Tests that send a second list derive another id from it by replacing the
 * ending f1, so that the two count as different imports.
 */
const FILE = '00000000-0000-4000-8000-0000000000f1'

/**
 * Throws if the import is refused, so a broken set-up fails here. Taking back does not throw,
 * because the tests look at its error.
 */
const send = (people: Json, file = FILE) =>
  clients.owner
    .rpc('import_club_players', { p_clan_id: club, p_people: people, p_import: file })
    .throwOnError()
const takeBack = (who: 'owner' | 'staff' | 'player' = 'owner') =>
  clients[who].rpc('take_back_import', { p_clan_id: club })
const offered = async (who: 'owner' | 'staff') =>
  (await clients[who].rpc('get_last_import', { p_clan_id: club })).data
/**
 * Tells each member in one line. concat_ws skips nulls, so Boris without a phone reads "Борис 320
 * 1", and a member with neither phone nor rating is just his name.
 */
const members = async () =>
  (
    await database.run<{ told: string }>(
      `select concat_ws(' ', name, players.phone, rating.elo_rating, rating.games_played) as told
       from clan_members as member join players on players.id = member.player_id
         left join club_ratings as rating on rating.player_id = players.id and rating.clan_id = member.clan_id
       where member.clan_id = $1 order by name`,
      [club],
    )
  ).rows.map(({ told }) => told)
const idOf = async (name: string) =>
  (
    await database.run<{ id: string }>('select id from players where name = $1 and clan_id = $2', [
      name,
      club,
    ])
  ).rows[0]?.id
/**
 * Enters a finished evening straight into the tables, starting from the rating that the club has
 * for the player now. Without a row in club_ratings the select yields nothing and no result is
 * written, so the player must have been imported with a rating first.
 */
const win = async (name: string, points: number, at = 'now') => {
  const player = await idOf(name)
  await database.run(
    `with evening as (insert into tournaments (clan_id, name, start_time, status) values ($1, 'Вечер', now(), 'finished') returning id)
     insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change, created_at, counted_at)
     select evening.id, player_id, 1, elo_rating, elo_rating + $3::int, $3, $4::timestamptz, now() from evening, club_ratings
       where player_id = $2 and club_ratings.clan_id = $1`,
    [club, player, points, at],
  )
  // Results written by plain SQL are followed by a recount, so that the club's rating and number
  // of games are up to date when the next step reads them.
  await database.run('select app.recount_everywhere($1, array[$2::uuid])', [club, player])
}

beforeEach(async () => {
  club = await database.foundClub(`Клуб ${Math.random()}`)
  await database.run(
    `insert into club_staff (clan_id, player_id, role, accepted_at) values ($1, $2, 'vovivudu', now())`,
    [club, players.staff],
  )
})

// Boris comes with 300 and wins 20, which makes 320. The second list sets him to 200, and he wins
// 5 more. Once the list is taken back he has 300 + 20 + 5 = 325 after 2 games. Anna goes from 900
// over 100 back to 900, and her 50 make 950 after 5 + 1 games.
it('takes a wrong list back: whom it brought is gone, members have their figures, and what was won since counts', async () => {
  await send([
    { name: 'Анна', phone: '79000000001', rating: 900, games: 5, wins: 1, top3: 2 },
    { name: 'Борис', rating: 300 },
  ])
  await win('Борис', 20)
  const before = await members()
  const second = FILE.replace('f1', 'f2')
  const [anna, boris] = [await idOf('Анна'), await idOf('Борис')]
  // Entries with a player_id and the updates mark change members; those without an id bring in new
  // ones. That gives the 2 changed and 2 added below.
  await send(
    [
      { player_id: anna, updates: true, rating: 100, games: 0, wins: 0, top3: 0 },
      { player_id: boris, updates: true, rating: 200 },
      { name: 'Иванов Иван Иванович', phone: '79000000002' },
      { name: 'Итого', rating: 5000 },
    ],
    second,
  )
  expect(await offered('owner')).toMatchObject({ added: 2, changed: 2 })
  await win('Анна', 50)
  // Dated before his win of 20 although entered after it, so the chain of his results must be put
  // in order by date and not by entry.
  await win('Борис', 5, 'yesterday')
  expect(await takeBack()).toMatchObject({ error: null, data: { left: 0, kept: 0 } })
  expect(before).toEqual(['Анна 79000000001 900 5', 'Борис 320 1'])
  expect(await members()).toEqual(['Анна 79000000001 950 6', 'Борис 325 2'])
  // Evenings tell the ratings that they have had all along.
  const { rows } = await database.run(
    'select elo_before, elo_after from game_results where player_id = any ($1) order by created_at, id',
    [[anna, boris]],
  )
  // Both late wins were written while the wrong list was in force, Anna's with 100 as the rating
  // before it. Taking the list back must therefore also rewrite what the results themselves tell.
  expect(rows).toEqual([
    { elo_before: 300, elo_after: 305 },
    { elo_before: 305, elo_after: 325 },
    { elo_before: 900, elo_after: 950 },
  ])
  expect(await idOf('Итого')).toBeUndefined()
  // The first list is still in force, but a second call does not go on to undo it.
  expect((await takeBack()).error?.message).toBe('Этот импорт уже отменён, или после него был другой')
})

// Five people are touched and four kept: Anna and Оценённый were rated by hand, Игрок has played,
// and Ушедший was removed. Just Ошибка, whom nothing has happened to since, disappears.
it('leaves those alone who have come since, and what others have set', async () => {
  await send([
    { name: 'Анна', rating: 900 },
    { name: 'Ушедший', rating: 900 },
  ])
  const [anna, gone] = [await idOf('Анна'), await idOf('Ушедший')]
  await send(
    [
      { player_id: anna, updates: true, rating: 100 },
      { player_id: gone, updates: true, rating: 100 },
      ...['Игрок', 'Оценённый', 'Ошибка'].map((name) => ({ name, rating: 300 })),
    ],
    FILE.replace('f1', 'f3'),
  )
  await win('Игрок', 10)
  for (const player of [anna, await idOf('Оценённый')])
    await clients.owner.rpc('set_club_rating', {
      p_clan_id: club,
      p_player_id: String(player),
      p_rating: 950,
    })
  await clients.owner.rpc('remove_club_player', { p_clan_id: club, p_player_id: String(gone) })
  expect(await takeBack()).toMatchObject({ error: null, data: { left: 0, kept: 4 } })
  expect(await members()).toEqual(['Анна 950 0', 'Игрок 310 1', 'Оценённый 950 0'])
  // The select names no columns, so what counts is the number of rows: a removed player gets no
  // rating back in the club.
  const { rows } = await database.run('select from club_ratings where player_id = $1', [gone])
  expect(rows).toEqual([])
})

it('gives a known player the contacts and the name back that the club had noted', async () => {
  await send([{ name: 'Бык', phone: '79000000003' }])
  await clients.owner.rpc('remove_club_player', { p_clan_id: club, p_player_id: (await idOf('Бык')) ?? '' })
  // The same phone number leads to the player noted before, which is why a single row is found for
  // it below. The new name and the e-mail address must both be gone again.
  await send([{ name: 'Быков Пётр', phone: '79000000003', email: 'b@b.ru' }], FILE.replace('f1', 'f4'))
  expect(await takeBack()).toMatchObject({ error: null, data: { left: 0, kept: 0 } })
  const { rows } = await database.run(
    `select name, (select count(*)::int from club_contacts where player_id = players.id) as cards from players where phone = '79000000003'`,
  )
  expect(rows).toEqual([{ name: 'Бык', cards: 0 }])
})

// The owner sends the list. Staff get the same answer as if there were nothing to take back,
// whereas a plain player is refused with 42501, PostgreSQL's code for insufficient privilege.
it('is for those who run the club, and for whoever has sent the list himself', async () => {
  await send([{ name: 'Анна' }])
  expect(await offered('staff')).toBeNull()
  expect((await takeBack('staff')).error?.message).toBe('Этот импорт уже отменён, или после него был другой')
  expect((await takeBack('player')).error?.code).toBe('42501')
  expect(await members()).toEqual(['Анна'])
})

// Without a club id the call means the platform's own list, which the owner of a club may not take
// back. After both refusals the administrator's plain call still succeeds, so they have used
// nothing up.
it('takes ratings back that were meant for the platform', async () => {
  const rating = async () =>
    (await database.run('select elo_rating from players where id = $1', [players.player])).rows[0]?.elo_rating
  const before = await rating()
  await clients.admin
    .rpc('import_ratings', {
      p_rows: [
        { player_id: players.player, rating: 1500 },
        { name: 'Ошибка в списке', rating: 900 },
      ],
      p_import: FILE,
    })
    .throwOnError()
  expect(await rating()).toBe(1500)
  expect((await clients.owner.rpc('take_back_import')).error?.code).toBe('42501')
  // Who was asked about another list takes back none.
  const asked = { p_import: '00000000-0000-4000-8000-0000000000f2' }
  expect((await clients.admin.rpc('take_back_import', asked)).error?.message).toBe(
    'Этот импорт уже отменён, или после него был другой',
  )
  expect((await clients.admin.rpc('take_back_import')).data).toEqual({ left: 0, kept: 0 })
  expect(await rating()).toBe(before)
  const { rows } = await database.run(`select from players where name = 'Ошибка в списке'`)
  expect(rows).toEqual([])
})

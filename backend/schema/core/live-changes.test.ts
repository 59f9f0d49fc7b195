/*
 * Tests which rows database changes leave in live_changes, and which accounts may read them. All
 * tests share one copy of the database and one published tournament. Some write, then read through
 * get_live_changes as different accounts. The others go through tellsOf, which empties the table,
 * runs one statement and returns what was told by subject, with the shared tournament's id
 * shortened to a fixed word so that results can be compared.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { accounts, openCopy, players, type TestDatabase } from '../../server/testing-database.ts'

let database: TestDatabase
let tournament: string

beforeAll(async () => {
  database = await openCopy()
  tournament = await database.insert(
    `insert into tournaments (name, start_time, status, is_published) values ('Вечерний', now(), 'running', true)`,
  )
})
afterAll(() => database.close())

/** Everybody hears of things by a part of their ids. */
const short = (id: string) => id.slice(0, 13)

/** What a transaction told, as the part of the subject and the number of rows that it named. */
async function tellsOf(sql: string) {
  await database.run('delete from live_changes')
  // The tournament is passed to every statement, and PostgreSQL refuses a parameter that the
  // statement doesn't use. That is why callers with no need of it still select $1::text.
  await database.run(sql, [tournament])
  // Without ids the row says only that something changed. It reads as -1 here, which keeps it
  // apart from an empty list, 0.
  const { rows } = await database.run<{ subject: string; named: number }>(
    'select subject, coalesce(cardinality(ids), -1) as named from live_changes order by subject',
  )
  return Object.fromEntries(rows.map((row) => [row.subject.replace(short(tournament), 'id'), row.named]))
}

test('an invitation is told to whom it is for, and of others only that there is one', async () => {
  const club = await database.foundClub()
  await database.run('update clans set is_public = true')
  await database.run('delete from live_changes')
  const invite = 'insert into clan_invitations (clan_id, player_id) values ($1, $2)'
  await database.run(invite, [club, players.player])
  const subjects = [`own:${players.player}:invitations`, `club:${club}:invitations`]
  // Asks for both subjects whoever the account is, so what is missing from the answer was held
  // back by the database. In the template the array turns into a list with commas, which the
  // braces make an array of PostgreSQL.
  const heard = (account: string) =>
    database.as(
      account,
      'select subject, ids is not null as names from get_live_changes($1, 60) order by 1',
      [`{${subjects}}`],
    )
  const known = { subject: subjects[1], names: false }
  expect(await heard(accounts.player)).toEqual([known, { subject: subjects[0], names: true }])
  expect(await heard(accounts.staff)).toEqual([known])
  // Reading the table directly gets around nothing: staff sees the one row there too.
  expect(await database.as(accounts.staff, 'select * from live_changes')).toHaveLength(1)
})

test('what changes in a hidden club is told to its own people alone', async () => {
  const club = await database.foundClub('Тихий')
  await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, players.staff])
  const evening = await database.insert(
    `insert into tournaments (clan_id, name, start_time, is_published) values ($1, 'Тихий стол', now(), true)`,
    [club],
  )
  const heard = (account: string, part = 'tournaments') =>
    database.as(account, 'select ids from get_live_changes($1, 60)', [`{club:${club}:${part}}`])
  // A member, the owner and an admin all get the id of the tournament, not merely word that
  // something changed.
  expect(
    await Promise.all([accounts.staff, accounts.owner, accounts.admin].map((account) => heard(account))),
  ).toEqual(Array(3).fill([{ ids: [evening] }]))
  expect(await heard(accounts.player)).toEqual([])

  // Whoever has it open is none of its people any more.
  await database.run('delete from clans where id = $1', [club])
  // Membership went with the club, yet the pages still open must learn of it. So these two
  // subjects reach a former member too, with no ids in them.
  for (const part of ['record', 'members']) expect(await heard(accounts.staff, part)).toEqual([{ ids: null }])
})

test('one row and then very many are too many to be named', async () => {
  const tell = (rows: number) =>
    `app.tell_changed('many', array(select gen_random_uuid() from generate_series(1, ${rows})))`
  // Both calls run in one transaction and end up in a single row. Ids of 1 and 2 rows are joined
  // to 3, but 300 in all are dropped, whether the large part comes last or first.
  for (const [first, then, named] of [
    [1, 2, 3],
    [1, 299, -1],
    [299, 1, -1],
  ] as const)
    expect(await tellsOf(`select ${tell(first)}, ${tell(then)}, $1::text`)).toEqual({ many: named })
})

test('a change is told once to those who show it, and a running clock to nobody else', async () => {
  const addPlayer = (name: string) => database.insert('insert into players (name) values ($1)', [name])
  const [first, second] = [await addPlayer('Анна'), await addPlayer('Борис')]
  // Enters both players with one insert, so each subject has to gather what two rows changed:
  // entries names 2, and the published list names its one tournament.
  const enter = `insert into tournament_registrations (tournament_id, player_id, status)
    select $1::uuid, unnest('{${first},${second}}'::uuid[]), 'playing'`
  expect(await tellsOf(enter)).toEqual({
    'tournament:id:entries': 2,
    'tournament:id:counts': -1,
    'tournaments:published': 1,
    [`player:${short(first)}:entries`]: -1,
    [`player:${short(second)}:entries`]: -1,
  })
  // Chips move between all players at once.
  expect(
    await tellsOf('update tournament_registrations set chips = chips + 1 where tournament_id = $1'),
  ).toEqual({ 'tournament:id:entries': 2 })
  // Going out concerns the players' own pages as well as the entries, but the counts that were
  // told on entering stay silent.
  const eliminate = `update tournament_registrations set status = 'eliminated' where tournament_id = $1`
  expect(Object.keys(await tellsOf(eliminate))).toEqual([
    ...[`player:${short(first)}:entries`, `player:${short(second)}:entries`].sort(),
    'tournament:id:entries',
  ])

  const clock = 'update tournaments set timer_remaining = 7'
  expect(await tellsOf(`${clock} where id = $1`)).toEqual({ 'tournament:id:clock': -1 })
  // Starting the level changes two columns of the clock and is still one message, without any to
  // the list of tournaments.
  expect(await tellsOf(`${clock}, level_started_at = now() where id = $1`)).toEqual({
    'tournament:id:clock': -1,
  })
  // The step from 7 to 6, after level_started_at was set, is told to nobody. Otherwise a running
  // clock would send a message for each value it stores.
  expect(await tellsOf('update tournaments set timer_remaining = 6 where id = $1')).toEqual({})
  expect(await tellsOf(`${clock}, current_level = 5 where id = $1`)).toEqual({
    'tournament:id:clock': -1,
    'tournaments:published': 1,
  })
  // Has to be the last statement on the shared tournament, which is gone afterwards. The next test
  // passes its id only as text. Other subjects may be told as well, so only these two are
  // compared.
  expect(await tellsOf(`delete from tournaments where id = $1`)).toMatchObject({
    'tournaments:published': 1,
    'tournament:id:entries': 2,
  })
})

test('the chips that each hand moves are told to those alone who look at their online tournament', async () => {
  const online = await database.insert(
    "insert into online_poker_tournaments (name, registration_start) values ('Сателлит', now())",
  )
  const first = players.player
  // PostgreSQL runs a writing statement inside with to its end even if nothing reads from it, so
  // the select only serves to use $1. The subjects are sorted again because replacing the ids can
  // change their order.
  const tells = async (sql: string) =>
    Object.keys(await tellsOf(`with told as (${sql}) select $1::text`))
      .map((subject) => subject.replace(short(online), 'id').replace(short(first), 'first'))
      .sort()
  const entries = 'online_poker_tournament_participants'
  expect(
    await tells(`insert into ${entries} (tournament_id, player_id) values ('${online}', '${first}')`),
  ).toEqual(['online:all', 'online:id:entries', 'player:first:online'])
  expect(await tells(`update ${entries} set chips = 700 where tournament_id = '${online}'`)).toEqual([
    'online:id:entries',
  ])
  // Chips alone reach just those who look at the entries. Together with a new status the same
  // update also goes to the list of all online tournaments and to the player's own page.
  expect(
    await tells(`update ${entries} set chips = 0, status = 'eliminated' where tournament_id = '${online}'`),
  ).toEqual(['online:all', 'online:id:entries', 'player:first:online'])
})

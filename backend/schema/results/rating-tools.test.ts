/*
 * Checks the tools with which an owner follows the ratings of a club and an administrator handles
 * test players. `play` writes a finished tournament with fresh players, their registrations and,
 * unless told otherwise, their results; the functions are then called as a given account. The
 * first test expects exact counts, so another `play` for the same club would change them.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { accounts, openCopy, type TestDatabase } from '../../server/testing-database.ts'

let database: TestDatabase
let club: string
const { owner, admin, player: stranger } = accounts

beforeAll(async () => {
  database = await openCopy()
  club = await database.foundClub()
})
afterAll(() => database.close())

/** With the places of its players; those with results also have points. */
async function play(name: string, endedAt: string, places: (number | null)[], isRated = true, clan = club) {
  const tournament = await database.insert(
    `insert into tournaments (clan_id, name, start_time, finished_at, status) values ($1, $2, $3, $3, 'completed')`,
    [clan, name, endedAt],
  )
  // Keeps the order of `places`, so `entered[2]` is whoever was listed third, not who came third.
  const entered: string[] = []
  for (const place of places) {
    const player = await database.insert('insert into players (name) values ($1)', [`${name} ${place}`])
    await database.run(
      `insert into tournament_registrations (tournament_id, player_id, status, final_position)
       values ($1, $2, 'eliminated', $3)`,
      [tournament, player, place],
    )
    if (isRated)
      await database.run(
        `insert into game_results (tournament_id, player_id, position, elo_change, created_at)
         values ($1, $2, $3, 10, $4)`,
        [tournament, player, place, endedAt],
      )
    entered.push(player)
  }
  return { tournament, entered }
}

it('lists the newest results tournament by tournament, with knockouts, and what still has none', async () => {
  // Places are given out of order, so that a sorted answer can't simply be the order of insertion.
  await play('Старый', '2026-01-01', [2, 1, 4, 3, 6, 5, 8, 7])
  const { tournament, entered } = await play('Новый', '2026-02-01', [null, 2, 1])
  await play(
    'Чужой',
    '2026-03-01',
    [1],
    false,
    await database.insert(`insert into clans (name) values ('Другой')`),
  )
  await play('Без очков', '2026-02-02', [1, 2], false)
  await database.run(
    `insert into knockouts (tournament_id, eliminator_id, eliminated_id, bounty_rps)
     values ($1, $2, $3, 50), ($1, $2, $4, 100)`,
    [tournament, entered[2], entered[0], entered[1]],
  )
  const read = (procedure: string) => database.as(owner, `select * from ${procedure}($1)`, [club])
  const recent = await read('get_recent_results')
  // The winner took out both others, for 50 and 100. Whoever has no place comes last in his
  // tournament, still ahead of the older one.
  expect(recent.map((row) => [row.player_name, row.knockouts, row.bounties]).slice(0, 4)).toEqual([
    ['Новый 1', 2, 150],
    ['Новый 2', 0, 0],
    ['Новый null', 0, 0],
    ['Старый 1', 0, 0],
  ])
  // Eleven results were written, eight and three; the list ends at ten.
  expect(recent).toHaveLength(10)
  expect(await read('get_unrated_tournaments')).toMatchObject([{ name: 'Без очков', entries: 2 }])
  // Counts the tournament without points too, but not that of the other club.
  expect(await read('get_rating_figures')).toMatchObject([{ tournaments: 3 }])
})

it('lets administrators make and clear away test players, and nobody else', async () => {
  const call = (account: string, sql: string) => database.as(account, `select ${sql} as answer`)
  const person = await database.insert(
    `insert into players (name, email) values ('Человек', 'he@test.invalid')`,
  )
  await call(admin, `create_test_player('Test Player 1')`)
  await call(admin, `create_poker_bots('cash', array['Бот за столом'])`)
  const listed = await database.as<{ name: string }>(admin, 'select name from get_rated_people()')
  expect(listed.map(({ name }) => name)).toContain('Test Player 1')
  expect(listed.map(({ name }) => name)).not.toContain('Бот за столом')
  // The one is the test player. Neither the bot nor the person whose address merely looks like a
  // test is counted, and the person must still be there.
  expect(await call(admin, 'clear_test_players()')).toEqual([{ answer: 1 }])
  expect((await database.run('select id from players where id = $1', [person])).rows).toHaveLength(1)
  // Owning a club gives no right to this; 42501 is PostgreSQL's code for insufficient privilege.
  for (const account of [owner, stranger])
    for (const sql of [`create_test_player('x')`, 'clear_test_players()'])
      await expect(call(account, sql)).rejects.toMatchObject({ code: '42501' })
})

/*
 * Holds the figures that are kept about people between changes against a count from nothing. A
 * seeded run of random changes goes into a copy of the database, `settle` works them in, and the
 * outcome must equal what comes out once the kept tables are emptied and everybody is queued
 * again. Two further tests look at a month that moves on with the date and at a club that is
 * deleted. The tests share one database, so rows of earlier ones are still there in later ones.
 */
import { afterAll, expect, it } from 'vitest'
import { seededRandom } from '../../../src/tournament/seating/seats/fixtures.ts'
import { openCopy } from '../../server/testing-database.ts'

const database = await openCopy()
afterAll(() => database.close())
const { run } = database

/**
 * Ordered by id because `toEqual` also compares the order of rows, which a refilled table need not
 * keep.
 */
const read = async () => (await run('select * from app.people order by id')).rows
const settle = () => run('select app.settle_people()')

/** What may change about people, each for one chosen at random: `$1` is between 0 and 1. */
const CHANGES = [
  `insert into players (name, clan_id, phone) select 'Гость ' || floor($1 * 7), id, case when $1 > 0.6 then '7916000000' || floor($1 * 3) end
     from clans order by md5(id::text || $1) limit 1`,
  `insert into game_results (player_id, clan_id, position, elo_change, created_at)
     select players.id, case when $1 < 0.9 then clans.id end, 1, floor($1 * 300) - 50, now() - $1 * interval '14 months'
     from players, clans order by md5(players.id::text || $1) limit 5`,
  `update game_results set elo_change = elo_change + 10 where id = (select id from game_results order by md5(id::text || $1) limit 1)`,
  `delete from game_results where id = (select id from game_results order by md5(id::text || $1) limit 1)`,
  `update clans set is_public = not is_public where id = (select id from clans order by md5(id::text || $1) limit 1)`,
  `update players set name = 'Гость ' || floor($1 * 7), avatar_url = '/' || $1 where id = (select id from players order by md5(id::text || $1) limit 1)`,
  `with account as (insert into auth.users (email) values ($1 || '@x.ru') returning id)
   update players set user_id = account.id from account
     where players.id = (select id from players where user_id is null order by md5(id::text || $1) limit 1)`,
  `insert into app.joined_clubs select players.id, clans.id from players, clans
     where user_id is not null order by md5(players.id::text || $1) limit 1 on conflict do nothing`,
  `select app.recount_players(array(select id from players))`,
  `delete from players where id = (select id from players where user_id is null order by md5(id::text || $1) limit 1)`,
]
const addUp = async () => (await run('select app.add_up_people()')).rows

it('knows of each person what a count of everybody gives, whatever has changed', async () => {
  const random = seededRandom(5)
  // Clubs must come first: new players are selected from clans, so without a club the insert would
  // add nobody.
  for (const name of ['Первый', 'Второй', 'Третий']) await database.foundClub(name)
  await run('update clans set is_public = true')
  for (let round = 0; round < 40; round++) {
    for (let change = 0; change < 8; change++) {
      // Squaring favours the front of the list: the first of the ten changes is taken below 0.316,
      // so in about 32 of 100 draws, the last from 0.949 on, in about 5.
      const chosen = CHANGES[Math.floor(random() ** 2 * CHANGES.length)] ?? ''
      await run(chosen.replaceAll('$1', String(random())))
    }
    await settle()
    // Must be read before the tables are emptied, as this is what settling step by step has left.
    const kept = [await read(), await addUp()]
    await run('truncate app.people, app.people_totals')
    // Naming everybody as changed turns the next settling into a full count.
    await run('insert into app.changed_people select id from players')
    await settle()
    expect(kept).toEqual([await read(), await addUp()])
  }
  // Guards the comparison itself: if nobody had a trend of two points or more, equal rows would
  // prove little.
  expect((await read()).filter(({ trend }) => (trend as []).length > 1)).not.toEqual([])
})

it('counts those anew whose results were of the last month until yesterday', async () => {
  const player = await database.insert(`insert into players (name) values ('Давний')`)
  // On 15 March this result lies at 23:00 on 14 February: outside the month that ends today, but
  // inside the one that ended yesterday.
  await run(
    `insert into game_results (player_id, elo_change, created_at)
       values ($1, 70, current_date - interval '1 month' - interval '1 hour')`,
    [player],
  )
  await settle()
  const change = async () => (await run('select month_change from app.people where id = $1', [player])).rows
  const counted = await change()
  // Puts in what yesterday's count would have held and dates that count to yesterday. The run must
  // then correct the figure although no result has changed.
  await run('update app.people set month_change = 70 where id = $1', [player])
  await run('truncate app.people_counted')
  await run(`insert into app.people_counted values (current_date - 1)`)
  await run('select public.settle_rankings()')
  expect(await change()).toEqual(counted)
})

it('goes on counting what was won in a public club that has closed', async () => {
  const rating = async (isPublic: boolean) => {
    const club = await database.foundClub()
    await run('update clans set is_public = $2 where id = $1', [club, isPublic])
    const player = await database.insert('insert into players (name) values (gen_random_uuid())')
    await run('insert into game_results (player_id, clan_id, elo_change) values ($1, $2, 70)', [player, club])
    // Deleted before settling, so the count meets the result when its club is already gone. From a
    // public club, 70 points on top of 100 make 170; from a private one there is no rating.
    await run('delete from clans where id = $1', [club])
    await settle()
    return (await run('select rating::int, clubs from app.people where id = $1', [player])).rows
  }
  expect(await rating(true)).toEqual([{ rating: 170, clubs: [] }])
  expect(await rating(false)).toEqual([{ rating: null, clubs: [] }])
})

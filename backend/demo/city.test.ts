/*
 * Fills a copy of the database with a small city and checks that the stored totals agree with the
 * rows behind them, so that working them out again changes nothing.
 */
import { afterAll, expect, it } from 'vitest'
import { openCopy } from '../server/testing-database.ts'
import { addCity } from './city.ts'

const database = await openCopy()
afterAll(() => database.close())

const SMALL = { clubs: 12, players: 400, tournaments: 60, entrants: 10, online: 3, hands: 5 }

it('fills a city in which everything follows from what was played', async () => {
  await database.install((run) => addCity(run, SMALL))
  const read = async (sql: string) => (await database.run(sql)).rows
  const [counted] = await read(`select (select count(*) from game_results)::integer as results,
    (select sum(results) from app.result_counts)::integer as counted, (select count(*) from poker_hands)::integer as hands`)
  // The hands must come to exactly 3 * 5 = 15, so the copy has to start without any.
  expect(counted).toMatchObject({ counted: counted?.results, hands: SMALL.online * SMALL.hands })
  // Planned entries come to 600, and more than 420 results must exist.
  expect(counted?.results).toBeGreaterThan(SMALL.tournaments * SMALL.entrants * 0.7)

  expect(await read(`select app.recount_players(array(select id from players)) as changed`)).toEqual([
    { changed: 0 },
  ])
  const people = () => read('select * from app.people order by id')
  const kept = await people()
  expect(kept.length).toBeGreaterThan(SMALL.players * 0.9)
  // With every player listed as changed, settling has to arrive at the same rows as before.
  await read('insert into app.changed_people select id from players')
  await read('select app.settle_people()')
  expect(await people()).toEqual(kept)
})

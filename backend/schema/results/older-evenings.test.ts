/*
 * Checks that upgrading a database moves an evening entered days late to the day on which it was
 * played, and recounts the player's ratings in the new order. Three evenings of one player are
 * written as they would have been entered, then the upgrade runs and the results are read by date.
 */
import { expect, it } from 'vitest'
import { openCopy } from '../../server/testing-database.ts'

it('puts an evening that was once entered afterwards on its day, among the others of its players', async () => {
  const database = await openCopy()
  const { run, insert } = database
  const club = await database.foundClub()
  const anna = await insert(`insert into players (name) values ('Анна')`)
  // The start tells when the evening was played, whereas the end and the date of the result follow
  // from when it was entered.
  const play = async (name: string, playedAgo: number, enteredAgo: number, before: number, points: number) =>
    run(
      `with evening as (
         insert into tournaments (clan_id, name, start_time, started_at, finished_at, status)
           select $1, $2, now() - $3 * day, now() - $4 * day, now() - $4 * day + interval '3 hours', 'finished'
             from (values (interval '1 day')) as length (day) returning id, finished_at)
       insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change, created_at)
         select id, $5, 1, $6::int, $6::int + $7::int, $7, finished_at from evening`,
      [club, name, playedAgo, enteredAgo, anna, before, points],
    )
  await play('Среда', 5, 5, 100, 100)
  await play('С бумаги', 9, 2, 200, 50)
  await play('Вчера', 1, 1, 250, 10)
  // The repair must not be noted as done, or the upgrade would pass over it.
  await run(`delete from app.repairs where name = 'days of results'`)
  await database.upgrade()
  const { rows } = await run(
    `select name, elo_before, elo_after, extract(day from now() - result.created_at)::int as ago,
       extract(day from now() - finished_at)::int as ended
     from game_results as result join tournaments on tournaments.id = tournament_id order by result.created_at`,
  )
  // The paper evening was entered as 200 to 250. Put first, it starts from 100, so the chain
  // becomes 150, 250, 260. Three hours of play make its end 8 full days ago rather than 9.
  expect(rows).toEqual([
    { name: 'С бумаги', elo_before: 100, elo_after: 150, ago: 9, ended: 8 },
    { name: 'Среда', elo_before: 150, elo_after: 250, ago: expect.any(Number), ended: 4 },
    { name: 'Вчера', elo_before: 250, elo_after: 260, ago: expect.any(Number), ended: 0 },
  ])
  await database.close()
})

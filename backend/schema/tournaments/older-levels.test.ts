/*
 * Stores levels that cannot be played, upgrades the database and checks which of them were
 * repaired, depending on the status of their tournament.
 */
import { expect, it } from 'vitest'
import { openCopy } from '../../server/testing-database.ts'

it('makes levels from before an upgrade playable, but for those that were played', async () => {
  const database = await openCopy()
  const { run, insert } = database
  // The constraint would refuse the rows below, so it has to go before they are inserted.
  await run('alter table blind_levels drop constraint blind_levels_playable')
  for (const status of ['registration', 'running', 'finished']) {
    const id = await insert('insert into tournaments (name, start_time, status) values ($1, now(), $1)', [
      status,
    ])
    await run(
      `insert into blind_levels (tournament_id, level, small_blind, big_blind, ante, duration, is_break) values
         ($1, 1, 25, 50, 0, 0, false), ($1, 2, 0, 0, 100, 600, false), ($1, 3, 0, 0, 0, 0, true),
         ($1, 4, 100, 0, 0, 900, false), ($1, 5, 0, 0, 0, 900, false), ($1, 6, 400, 800, 0, null, false)`,
      [id],
    )
  }
  await database.upgrade()
  const { rows } = await run<{ levels: string }>(`
    select string_agg(concat_ws('/', small_blind, big_blind, duration), ' ' order by level) as levels
    from blind_levels join tournaments on tournaments.id = tournament_id group by name order by name`)
  const stored = '25/50/0 0/0/600 0/0/0 100/0/900 0/0/900 400/800'
  // Zero durations become 1200, also for the break. Level 4 gets twice its small blind, and level
  // 5 the same 200. Level 2 has an ante and stays. concat_ws skips the null duration of level 6.
  const playable = '25/50/1200 0/0/600 0/0/1200 100/200/900 0/200/900 400/800'
  expect(rows.map(({ levels }) => levels)).toEqual([stored, playable, playable])
  await database.close()
})

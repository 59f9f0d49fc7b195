/*
 * Rebuilds the earlier table of timed pushes with one club's settings, prepares the database again
 * and checks that they have moved into club_pushes.
 */
import { expect, it } from 'vitest'
import { prepareDatabase } from '../../server/database/prepare.ts'
import { openCopy } from '../../server/testing-database.ts'

it('keeps what a club had set when only the server’s own pushes were stored', async () => {
  const database = await openCopy()
  const { run, script } = database
  const club = await database.foundClub()
  // Forgetting which files were applied makes prepareDatabase run them again, now with the earlier
  // table in place.
  await script(`
    create table club_timed_pushes (
      clan_id uuid primary key references clans on delete cascade, reminds_head boolean, reminder_minutes integer,
      tells_gameday boolean, gameday_title text, gameday_body text);
    insert into club_timed_pushes values ('${club}', false, 15, true, 'Ждём', null);
    delete from platform.applied_files`)
  await prepareDatabase(database)
  const { rows } = await run(
    `select tournament_reminder, reminder_minutes, tournament_gameday, tournament_gameday_title, rating_change,
       to_regclass('club_timed_pushes') as before from club_pushes`,
  )
  // What was set is kept, even a false, while rating_change, unknown to the earlier table, is on.
  // The null for before means that table is gone.
  expect(rows).toEqual([
    {
      tournament_reminder: false,
      reminder_minutes: 15,
      tournament_gameday: true,
      tournament_gameday_title: 'Ждём',
      rating_change: true,
      before: null,
    },
  ])
  await database.close()
})

/*
 * Rebuilds the tables as an earlier schema left them, upgrades the database and checks that an
 * elimination recorded there can still be undone. The shares that went to the others were not
 * recorded, so restore_player has to arrive at them from what is stored. The old rows must be in
 * place before the upgrade runs.
 */
import { expect, it } from 'vitest'
import { openCopy } from '../../server/testing-database.ts'

it('undoes an elimination from before an upgrade, when nobody noted who got the chips', async () => {
  const database = await openCopy()
  const { run, script } = database
  const tournament = await database.insert(
    `insert into tournaments (name, start_time, status, players_per_table, tournament_format, starting_chips, reentry_chips)
     values ('Вечер', now(), 'running', 9, 'knockout', 1000, 500)`,
  )
  const [anna, boris, vera] = await Promise.all(
    ['Анна', 'Борис', 'Вера'].map((name) =>
      database.insert('insert into players (name) values ($1)', [name]),
    ),
  )
  // Anna has bought in again at once when Vera knocked her out, and then Boris has put her out.
  await script(`
    insert into tournament_registrations (tournament_id, player_id, status, chips, seat_number, reentries) values
      ('${tournament}', '${anna}', 'eliminated', 0, null, 1),
      ('${tournament}', '${boris}', 'playing', 1750, 1, 0), ('${tournament}', '${vera}', 'playing', 1750, 2, 0);
    insert into knockouts (tournament_id, eliminator_id, eliminated_id, reentry, created_at) values
      ('${tournament}', '${vera}', '${anna}', 1, now() + interval '1 minute'),
      ('${tournament}', '${boris}', '${anna}', null, now() + interval '2 minutes');
    create table app.eliminations (
      registration_id uuid references tournament_registrations on delete cascade, eliminated_at timestamptz,
      chips integer, seat_number integer, knocker_id uuid references players on delete set null, reentry integer);
    insert into app.eliminations select id, eliminated_at, 1500, 3 from tournament_registrations where status = 'eliminated'`)
  // The insert above filled four columns of the old table, so the upgrade finds a row whose
  // knocker_id and reentry are null.
  await database.upgrade()

  const read = async () => {
    const { rows } = await run<{ one: unknown[] }>(
      `select jsonb_build_array(name, chips, seat_number,
         (select count(*) from knockouts where eliminator_id = player_id)) as one
       from tournament_registrations join players on players.id = player_id order by name`,
    )
    return rows.map(({ one }) => one)
  }
  // He joins after the elimination, so restoring Anna must not take a share from him: he ends with
  // his full 1000.
  await run(`select register_players($1, '[{"name": "Поздний", "is_playing": true, "seat_number": 4}]')`, [
    tournament,
  ])
  await run('select restore_player($1, $2)', [tournament, anna])
  // Anna's 1500 had gone to two players, 750 each, so both fall from 1750 to 1000. Boris loses his
  // knockout; Vera keeps hers, as Anna had bought in again after it.
  expect(await read()).toEqual([
    ['Анна', 1500, 3, 0],
    ['Борис', 1000, 1, 0],
    ['Вера', 1000, 2, 1],
    ['Поздний', 1000, 4, 0],
  ])
  await database.close()
})

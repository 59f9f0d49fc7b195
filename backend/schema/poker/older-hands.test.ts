/*
 * Checks that an upgrade corrects hands stored with the blinds of the following level, brings the
 * player's winnings in blinds into line and adds to the notes of seated players. It fills a copy
 * of the database with such rows and upgrades it twice; both rounds must end alike.
 */
import { expect, it } from 'vitest'
import { openCopy } from '../../server/testing-database.ts'

it('gives hands that were stored with the blinds of the next level their own, once, and their players time to come back', async () => {
  const database = await openCopy()
  const { run, script, insert } = database
  const tournament = await insert(`insert into online_poker_tournaments (name) values ('Вечер')`)
  const table = await insert(
    `insert into poker_tables (name, table_type, tournament_id) values ('Стол', 'tournament', $1)`,
    [tournament],
  )
  const player = await insert(`insert into players (name) values ('Анна')`)
  // Level n has a big blind of 20 * n. Hand 2 names level 1 but carries the 40 of level 2, and it
  // is the one that has to change. The recount runs while that is still wrong.
  await script(`
    insert into online_poker_tournament_levels (tournament_id, level, small_blind, big_blind, ante, duration)
      select '${tournament}', level, 10 * level, 20 * level, 0, 600 from generate_series(1, 3) as level;
    insert into poker_hands (table_id, hand_number, tournament_level, small_blind, big_blind, ante, completed_at) values
      ('${table}', 1, 1, 10, 20, 0, now()), ('${table}', 2, 1, 20, 40, 0, now()), ('${table}', 3, 2, 20, 40, 0, now()),
      ('${table}', 4, 3, 20, 40, 0, now()), ('${table}', 5, null, 60, 120, 0, now());
    insert into poker_hand_players (hand_id, player_id, seat_number, stack_start, stack_end)
      select id, '${player}', 0, 1000, 1400 from poker_hands;
    insert into poker_table_players (table_id, player_id, seat_number, notes) values ('${table}', '${player}', 0, '{"missedTurns": 0}');
    select app.recount_hands()`)
  for (const _ of Array(2)) {
    await database.upgrade()
    const { rows } = await run(
      `select array_agg(big_blind order by hand_number) as played,
         (select round(blinds_won, 3)::float from player_balances) as won,
         (select notes from poker_table_players) as notes from poker_hands`,
    )
    const notes = { missedTurns: 0, hasCome: true }
    // He wins 400 in each hand: 400 / 20 = 20 twice, 400 / 40 = 10 twice and 400 / 120 = 3.333.
    expect(rows).toEqual([{ played: [20, 20, 40, 40, 120], won: 20 + 20 + 10 + 10 + 3.333, notes }])
  }
  await database.close()
})

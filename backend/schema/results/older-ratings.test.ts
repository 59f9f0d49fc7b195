/*
 * Checks that a database from before results had a club of their own keeps its ratings when it is
 * prepared again. The test takes a present-day copy, strips it back to the older shape, fills it
 * with players whose stored ratings and results disagree, and lets the preparation rebuild the
 * rest. It does so twice, because a second run must change nothing.
 */
import { expect, it } from 'vitest'
import { prepareDatabase } from '../../server/database/prepare.ts'
import { openCopy, players } from '../../server/testing-database.ts'

it('carries over ratings from before results knew their club', async () => {
  const database = await openCopy()
  const { insert, run, script } = database
  const member = players.player
  // Triggers and functions go before the columns and the table they may use. With them gone, the
  // rows below can be written as an older database held them.
  await script(`
    drop trigger note_game on game_results;
    drop trigger note_joining on clan_members;
    drop function app.count_results, app.hide_club, app.hide_members, app.show_players, app.hide_account, app.refuse_former_id,
      app.decide_contact_sharing cascade;
    drop table app.joined_clubs cascade;
    alter table game_results drop column clan_id cascade, drop column game_id;
    alter table club_ratings drop column rated_since, drop column played_since;
    alter table players drop column base_elo cascade, drop column rated_since cascade, drop column played_since cascade;`)

  const club = await insert(`insert into clans (name) values ('Свой')`)
  const strange = await insert(`insert into clans (name) values ('Чужой')`)
  const hold = (held: string) =>
    insert(
      `insert into tournaments (clan_id, name, start_time, status) values ($1, 'Т', now(), 'finished')`,
      [held],
    )
  // One tournament stays, one is deleted later, and one belongs to another club.
  const tournaments = { kept: await hold(club), deleted: await hold(club), strange: await hold(strange) }
  const anna = await insert(`insert into players (name, elo_rating, games_played) values ('Анна', 360, 1)`)
  const boris = await insert(`insert into players (name, elo_rating, games_played) values ('Борис', 700, 2)`)
  // On a start of 100 Anna comes to 360 and Boris to 700, just what their player rows say.
  for (const [tournament, player, points] of [
    ['kept', anna, 260],
    ['kept', boris, 100],
    ['deleted', boris, 500],
    ['kept', member, 50],
    ['strange', member, -900],
  ] as const)
    await run('insert into game_results (tournament_id, player_id, elo_change) values ($1, $2, $3)', [
      tournaments[tournament],
      player,
      points,
    ])
  await run('delete from tournaments where id = $1', [tournaments.deleted])
  // The member's stored 0 and 2 games take in the -900 from the other club, which his recounted
  // rating must no longer do.
  await run(`update players set elo_rating = 0, games_played = 2 where id = $1`, [member])
  await run(`insert into clan_members (clan_id, player_id) values ($1, $3), ($2, $3)`, [
    club,
    strange,
    member,
  ])
  await run('update clan_members set shares_contacts = clan_id <> $1', [strange])
  // Anna's rating was set, and has not been counted since; that of Boris has lost the deleted tournament.
  await run(
    `insert into club_ratings (clan_id, player_id, elo_rating, base_elo, games_played)
     values ($1, $2, 1500, 1500, 1), ($1, $3, 200, 100, 1)`,
    [club, anna, boris],
  )

  // With the record of applied files emptied, the preparation applies them anew to the older
  // tables.
  await run('delete from platform.applied_files')
  await prepareDatabase(database)
  const read = async () => {
    const { rows } = await run<{ ratings: number[] }>(
      `select array[rating.elo_rating, rating.games_played, players.elo_rating, players.games_played] as ratings
       from players left join club_ratings as rating on player_id = players.id
       where players.id = any ($1) order by array_position($1, players.id)`,
      [[anna, boris, member]],
    )
    return rows.map(({ ratings }) => ratings)
  }
  // In order: rating and games in the club, then overall. Anna keeps the 1500 set by hand beside
  // her own 360. Boris gets back 700 and 2 games in the club, although one of his tournaments is
  // gone. The member has no club rating and comes to 100 + 50 after one game.
  const carried = [
    [1500, 1, 360, 1],
    [700, 2, 700, 2],
    [null, null, 150, 1],
  ]
  expect(await read()).toEqual(carried)
  await run('delete from platform.applied_files')
  await prepareDatabase(database)
  expect(await read()).toEqual(carried)
  await database.close()
})

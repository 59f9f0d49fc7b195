/*
 * Checks how regulars of earlier versions are matched with their accounts, both by `upgrade` and
 * by `app.find_people`. Each test prepares the old state in its own copy, and the last one asks
 * without upgrading, to show what a single row changes.
 */
import { expect, it } from 'vitest'
import { accounts, emailOf, openCopy, players } from '../../server/testing-database.ts'

it('joins whom earlier versions left apart from his account', async () => {
  const database = await openCopy()
  const { insert, run } = database
  const club = await database.foundClub()
  await run('insert into club_ratings (clan_id, player_id) values ($1, $2)', [club, players.player])
  // Shares the address with the account's player, is a year old and has the only game, while the
  // account's player has just a rating row without figures.
  const noted = await insert(
    `insert into players (name, email, created_at) values ('Вера Старая', $1, now() - interval '1 year')`,
    [emailOf('player')],
  )
  await run(
    `insert into game_results (player_id, clan_id, position, elo_before, elo_after, elo_change)
      values ($1, $2, 1, 100, 130, 30)`,
    [noted, club],
  )
  await run('update players set email = $1 where id = $2', [emailOf('player'), players.player])
  await database.upgrade()
  // The join needs the result and the club rating under one player, so a single row shows that the
  // noted game went to the account's player and took his rating to 130.
  const { rows } = await run(
    `select player_id as player, rating.elo_rating as rating, (select auth_id from players where id = player_id) as account
      from game_results join club_ratings as rating using (clan_id, player_id)`,
  )
  expect(rows).toEqual([{ player: players.player, rating: 130, account: accounts.player }])
  await database.close()
})

it('asks a club who is meant by a name under which it has noted somebody whose account began with it', async () => {
  const database = await openCopy()
  const { insert, run } = database
  const club = await database.foundClub()
  // The full name stands in the profile alone; the player's own name is not touched here.
  await run(`update profiles set full_name = 'Вера Кац' where user_id = $1`, [accounts.player])
  await run('insert into game_results (player_id, clan_id, position) values ($1, $2, 1)', [
    players.player,
    club,
  ])
  // The same two words in reverse order, so both people should fit the name that is asked for.
  const noted = await insert(`insert into players (name, clan_id) values ('Кац Вера', $1)`, [club])
  await run('insert into clan_members (clan_id, player_id) select $1, unnest($2::uuid[])', [
    club,
    [players.player, noted],
  ])
  // A namesake in another club, who must not turn up in the answer for this one.
  await insert(`insert into players (name, clan_id) values ('Вера Кац', $1)`, [
    await database.foundClub('Другой'),
  ])
  await database.upgrade()
  const { rows } = await run(`select id from app.find_people('{"name": "Вера Кац"}', $1) where fits`, [club])
  // The query sets no order, so both sides are sorted before they are compared.
  expect(rows.map(({ id }) => id).sort()).toEqual([players.player, noted].sort())
  // A select without columns still returns one empty row for each match, so the length counts the
  // names kept.
  expect((await run('select from app.club_names')).rows).toHaveLength(1)
  await database.close()
})

it('asks a club whether a whole name is that of a regular who signed up under her first name in an earlier version', async () => {
  const database = await openCopy()
  const { run } = database
  const club = await database.foundClub()
  await run(`update players set name = 'Вера' where id = $1`, [players.player])
  await run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, players.player])
  const ask = async () =>
    (await run(`select id, fits from app.find_people('{"name": "Вера Кац"}', $1)`, [club])).rows
  // A first name alone is not enough to offer her when a whole name is asked for.
  expect(await ask()).toEqual([])
  // This row marks the player as one who had another id before. The id itself can be random, since
  // what counts is whom it points to.
  await run('insert into app.former_ids (id, player_id) values (gen_random_uuid(), $1)', [players.player])
  // She is now offered, but with `fits` false: the club is asked and nothing is taken for granted.
  expect(await ask()).toEqual([{ id: players.player, fits: false }])
  await database.close()
})

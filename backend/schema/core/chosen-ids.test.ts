/*
 * Tries out, against one database that all the tests share, which ids a caller may bring along for
 * a tournament or a player. The setup founds two clubs with different heads and one player, and
 * newTournament sends ids of the test's own choice. An id that has once stood for somebody or
 * something must be refused with P0001, even where only results or hands still tell of it. The
 * last test drops the function that refuses such ids, writes rows that share them, and checks how
 * the upgrade parts these.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { accounts, openCopy, players, type TestDatabase } from '../../server/testing-database.ts'

// A club whose evening was deleted, and a stranger with a club of his own who reads its ids.

let database: TestDatabase
let club: string
let strangers: string
let champion: string
const { owner, staff: stranger, admin } = accounts

beforeAll(async () => {
  database = await openCopy()
  club = await database.foundClub('Полночь')
  strangers = await database.foundClub('Чужой', players.staff)
  champion = await database.insert(`insert into players (name) values ('Чемпион')`)
})
afterAll(() => database.close())

const newTournament = (account: string, id: string, clan_id: string) =>
  database.as<{ id: string }>(account, 'select save_tournament($1) as id', [
    { id, clan_id, name: 'Вечерний', start_time: '2030-01-01T19:00:00Z' },
  ])

it('gives nobody the id of a tournament that is gone, whether it was played or not', async () => {
  const [played, planned] = [randomUUID(), randomUUID()]
  // The id of the planned one stands twice, so its second save meets a tournament that is there
  // already and must be accepted.
  for (const id of [played, planned, planned]) await newTournament(owner, id, club)
  await database.run(
    'insert into game_results (tournament_id, player_id, position, elo_change) values ($1, $2, 1, 900)',
    [played, champion],
  )
  // Sent once more it is still the same.
  await newTournament(owner, played, club)
  // Its results tell their game also where an earlier version has deleted the tournament.
  await database.run('delete from tournaments where id = any ($1)', [[played, planned]])
  // Without this entry only the row in game_results still tells of the played one. The planned one
  // has no results, so its refusal rests on former_ids.
  await database.run('delete from app.former_ids where id = $1', [played])
  for (const id of [played, planned])
    await expect(newTournament(stranger, id, strangers)).rejects.toMatchObject({ code: 'P0001' })
})

it('corrects two places of one club only', async () => {
  const id = randomUUID()
  await newTournament(stranger, id, strangers)
  const [own] = (
    await database.run<{ id: string }>(
      `insert into game_results (tournament_id, clan_id, player_id, position, elo_before, elo_after, elo_change)
       values ($1, $2, $3, 2, 100, 150, 50), ($1, $4, $5, 1, 100, 1000, 900) returning id`,
      [id, strangers, players.staff, club, champion],
    )
  ).rows
  // The new place 1 is the one the champion's row holds in the same tournament. That row is
  // counted for the other club, so its change of 900 must stay.
  await database.as(stranger, 'select correct_game_result($1, 1, 50, 0)', [own?.id])
  const { rows } = await database.run(
    'select elo_change from game_results where player_id = $1 and tournament_id = $2',
    [champion, id],
  )
  expect(rows).toEqual([{ elo_change: 900 }])
})

it('gives nobody the id of a player who is gone; a second try finds whom the first has made', async () => {
  const person = { player_id: randomUUID(), name: 'Новичок' }
  const add = (account: string, clan: string, line: object) =>
    database.as(account, 'select add_club_player($1, $2)', [clan, line])
  await add(owner, club, person)
  await add(owner, club, { ...person, phone: '+79990001122' })
  // The parameter is an array literal, hence the braces around the single id.
  await database.as(admin, 'select remove_players($1)', [`{${person.player_id}}`])
  await expect(add(stranger, strangers, person)).rejects.toMatchObject({ code: 'P0001' })

  // A list goes on after him.
  const [{ fates } = {}] = await database.as(stranger, 'select import_club_players($1, $2) as fates', [
    strangers,
    [person, { name: 'Другой' }],
  ])
  // The fates come in the order of the list, and a refused line doesn't undo the one after it.
  expect(fates).toMatchObject([
    { outcome: 'error', reason: expect.stringContaining('удалён') },
    { outcome: 'imported' },
  ])

  // No player is ever made with this id here; a seat in a hand is its one trace, and that must be
  // enough for a refusal.
  const gone = randomUUID()
  await database.run(
    `with hand as (insert into poker_hands default values returning id)
     insert into poker_hand_players (hand_id, player_id, seat_number, stack_start) select id, $1, 0, 100 from hand`,
    [gone],
  )
  await expect(add(stranger, strangers, { player_id: gone, name: 'Вор' })).rejects.toMatchObject({
    code: 'P0001',
  })
})

it('takes a former player’s id for him only where a player is named', async () => {
  // The player gets the very id of the club. Once the two players are joined, that id is a former
  // one, yet as clan_id it must still mean the club.
  const person = { player_id: club, name: 'Назван клубом' }
  await database.as(stranger, 'select add_club_player($1, $2)', [strangers, person])
  await database.run('select app.join_players($1, $2)', [players.staff, club])
  expect(await newTournament(owner, randomUUID(), club)).toHaveLength(1)
})

it('parts those who share an id since an earlier version', async () => {
  const [game, player] = [randomUUID(), randomUUID()]
  await database.script(`
    drop function app.refuse_former_id cascade;
    insert into game_results (game_id, player_id, position) values ('${game}', '${champion}', 1);
    insert into tournaments (id, name, start_time) values ('${game}', 'Чужой', now());
    insert into game_results (tournament_id, player_id, position) values ('${game}', '${players.staff}', 1);
    insert into departed_players values ('${player}', 'Ушедшая');
    insert into poker_hands (created_at, winners) values ('2020-01-01', '[{"playerId": "${player}"}]'), (now(), null);
    insert into poker_hand_players (hand_id, player_id, seat_number, stack_start, created_at)
      select id, '${player}', 0, 100, created_at from poker_hands where hand_number > 1;
    insert into players (id, name, created_at) values ('${player}', 'Вор', '2021-01-01')`)
  await database.upgrade()
  // Only the later owner keeps each shared id: the staff player's result for the game, and the
  // seat in the hand played now, after the newcomer was made in 2021. The departed player and the
  // winners of the 2020 hand must still agree on one id, which makes the count 1.
  const { rows } = await database.run(
    `select (select array_agg(player_id) from game_results where game_id = $1) as met,
       (select array_agg(own.created_at > '2020-01-02') from poker_hand_players as own where player_id = $2) as hands,
       (select count(*)::integer from departed_players join poker_hands on winners -> 0 ->> 'playerId' = departed_players.id::text) as known`,
    [game, player],
  )
  expect(rows).toEqual([{ met: [players.staff], hands: [true], known: 1 }])
})

/*
 * Checks what `upgrade` makes of data written in the way of earlier versions. Each test opens a
 * copy of its own, puts the old rows in by plain SQL, upgrades and then reads the result. The
 * order matters: whatever is to be converted has to be there before `upgrade` runs.
 */
import { expect, it } from 'vitest'
import { emailOf, openCopy, players } from '../../server/testing-database.ts'

it('gives each club a player of its own where several shared one, and an account only whose contact it has proven', async () => {
  const database = await openCopy()
  const { insert, run } = database
  // One id that both clubs will use, with a phone on the player and on neither club's card.
  const anna = await insert(`insert into players (name, phone) values ('Анна', '79160000001')`)
  const boris = await insert(`insert into players (name) values ('Борис')`)
  const clubs = [await database.foundClub('Первый'), await database.foundClub('Второй')]
  // The first club has had her for 9 days and the second for 8, and it is the first that is
  // expected to keep the shared id.
  for (const [index, club] of clubs.entries()) {
    await run(
      `insert into clan_members (clan_id, player_id, joined_at) values ($1, $2, now() - $3::int * interval '1 day')`,
      [club, anna, 9 - index],
    )
    // The second club knows her by the address of an account, the first by one that no account
    // here is given.
    await run('insert into club_contacts (clan_id, player_id, email) values ($1, $2, $3)', [
      club,
      anna,
      index ? emailOf('player') : 'anna@mail.ru',
    ])
    const evening = await insert(
      `insert into tournaments (clan_id, name, start_time, status) values ($1, 'Т', now(), 'finished')`,
      [club],
    )
    // `place` counts from 0, so Anna finishes first and Boris second in both evenings.
    for (const [place, id] of [anna, boris].entries()) {
      await run(
        `insert into tournament_registrations (tournament_id, player_id, status, final_position)
          values ($1, $2, 'eliminated', $3)`,
        [evening, id, place + 1],
      )
      await run('insert into club_ratings (clan_id, player_id) values ($1, $2)', [club, id])
      // The first club's evening ends at 100 + 50 = 150 and the second's at 100 + 150 = 250. The
      // club ratings above are put in without figures, so the 150 and 250 expected below have to
      // come from these results.
      await run(
        `insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change)
          values ($1, $2, $3, 100, 100 + $4, $4)`,
        [evening, id, place + 1, 50 + 100 * index],
      )
    }
    await run('insert into knockouts (tournament_id, eliminator_id, eliminated_id) values ($1, $2, $3)', [
      evening,
      anna,
      boris,
    ])
  }
  await run('update players set clan_id = null')
  // Gives the account's player the address on the second club's card, which is what ties the two
  // together.
  await run('update players set email = $1 where id = $2', [emailOf('player'), players.player])
  await database.upgrade()

  // `evenings` joins the entry, the result and the knockout of one evening, so it is 1 only if all
  // three moved to the same player. A row left behind under the old id would make it 0. Boris was
  // put into no club and is not among the rows expected.
  const { rows } = await run(
    `select player.id, player.phone, member.clan_id as club, card.email, card.phone as known_phone, in_club.elo_rating as rating,
        in_club.games_played as games, (
          select count(*)::int from tournament_registrations as entry join game_results as result using (tournament_id, player_id)
            join knockouts using (tournament_id) where entry.player_id = player.id and eliminator_id = player.id) as evenings
      from players as player join clan_members as member on member.player_id = player.id
        join club_contacts as card on (card.player_id, card.clan_id) = (player.id, member.clan_id)
        join club_ratings as in_club on (in_club.player_id, in_club.clan_id) = (player.id, member.clan_id)
      order by rating`,
  )
  const [first, second] = clubs
  // Both cards end up with the phone that stood on the shared player, while the account's player
  // keeps none of his own.
  const own = { games: 1, evenings: 1, known_phone: '79160000001' }
  expect(rows).toEqual([
    { ...own, id: anna, phone: '79160000001', club: first, email: 'anna@mail.ru', rating: 150 },
    { ...own, id: players.player, phone: null, club: second, email: emailOf('player'), rating: 250 },
  ])

  // An earlier version that is back for a while may name her by the shared id again.
  await run('insert into club_contacts (clan_id, player_id) values ($1, $2)', [second, anna])
  // Upgrading again meets data already converted, and the shared id must still be listed once.
  await database.upgrade()
  expect((await run('select count(*)::int from app.shared_ids where id = $1', [anna])).rows).toEqual([
    { count: 1 },
  ])
  await database.close()
})

it('leaves people to a club that is gone', async () => {
  const database = await openCopy()
  const { insert, run } = database
  const club = await database.foundClub('Закрытый')
  const anna = await insert(`insert into players (name) values ('Анна')`)
  // This result is all that ties her to the club, as she is given no membership.
  await run(`insert into game_results (clan_id, player_id, position) values ($1, $2, 1)`, [club, anna])
  // Deleted before the upgrade, so her club can be read from the result alone. The expected
  // `clan_id` is the id of a club that no longer has a row.
  await run('delete from clans where id = $1', [club])
  await database.upgrade()
  expect((await run('select clan_id from players where id = $1', [anna])).rows).toEqual([{ clan_id: club }])
  await database.close()
})

it('forgets the dashes that earlier versions took for contacts', async () => {
  const database = await openCopy()
  const { insert, run } = database
  const club = await database.foundClub('Первый')
  // In the order of `columns` below: two dashes and a word for "no" around one real phone.
  const contacts = ['-', 'нет', '+7 916 000-00-01', '-']
  const columns = 'telegram, email, phone, telegram_username'
  const player = await insert(
    `insert into players (name, ${columns}) values ('Вася', $1, $2, $3, $4)`,
    contacts,
  )
  await run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, player])
  // The contacts keep $1 to $4, so that the same array serves both inserts, and the club and
  // player follow as $5 and $6.
  await run(`insert into club_contacts (clan_id, player_id, ${columns}) values ($5, $6, $1, $2, $3, $4)`, [
    ...contacts,
    club,
    player,
  ])
  await database.upgrade()
  // The phone stays exactly as typed, with its spaces and dashes, which is why it can be used to
  // find the row in both tables.
  const left = { telegram: null, email: null, phone: '+7 916 000-00-01', telegram_username: null }
  for (const place of ['players', 'club_contacts'])
    expect((await run(`select ${columns} from ${place} where phone = $1`, [left.phone])).rows).toEqual([left])
  await database.close()
})

/*
 * Takes a database back to before clan_members had is_own, upgrades it, and checks what the column
 * is filled with for members who joined earlier.
 */
import { expect, it } from 'vitest'
import { openCopy, players } from '../../server/testing-database.ts'

it('tells among earlier members who has come himself from whom the club has entered', async () => {
  const database = await openCopy()
  const { run } = database
  const club = await database.foundClub()
  const { player, staff, owner, admin } = players
  for (const id of [player, staff, owner, admin])
    await run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, id])
  // Reads as a comparison: true for admin, false for the other three.
  await run('update clan_members set shares_contacts = player_id = $1', [admin])
  await run(
    `insert into club_ratings (clan_id, player_id, created_at)
      select clan_id, player_id, joined_at from clan_members where player_id in ($1, $2)`,
    [staff, admin],
  )
  await run(
    `with evening as (insert into tournaments (clan_id, name, start_time) values ($1, 'Т', now()) returning id)
      insert into tournament_registrations (tournament_id, player_id) select id, $2 from evening`,
    [club, owner],
  )
  await run('alter table clan_members drop column is_own')
  await database.upgrade()
  const { rows } = await run('select player_id as id from clan_members where is_own order by 1')
  // The player has no trace of the club's doing. Staff got a rating at the moment of joining and
  // owner was registered for a tournament, so both count as entered by the club; admin has such a
  // rating too, but shares his contacts.
  expect(rows).toEqual([{ id: player }, { id: admin }])
  await database.close()
})

import { expect, it } from 'vitest'
import { prepareDatabase } from '../../server/database/prepare.ts'
import { openCopy, players } from '../../server/testing-database.ts'

it('closes the contacts of those who had only looked at a club, once', async () => {
  const database = await openCopy()
  const { insert, run } = database
  await run('alter table clan_members alter column shares_contacts set default true')
  const club = await database.foundClub()
  const typed = await insert(`insert into players (name) values ('Анна')`)
  for (const member of [players.owner, players.player, players.staff, typed])
    await run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, member])
  const evening = await insert(
    `insert into tournaments (clan_id, name, start_time) values ($1, 'Т', now())`,
    [club],
  )
  await run('insert into tournament_registrations (tournament_id, player_id) values ($1, $2)', [
    evening,
    players.staff,
  ])

  const upgrade = async () => {
    await run('delete from platform.applied_files')
    await prepareDatabase(database)
    const { rows } = await run('select player_id from clan_members where not shares_contacts')
    return rows.map(({ player_id }) => player_id)
  }
  expect(await upgrade()).toEqual([players.player])
  await run('update clan_members set shares_contacts = true')
  expect(await upgrade()).toEqual([])
  await database.close()
})

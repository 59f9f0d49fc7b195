import { afterAll, beforeAll, expect, it } from 'vitest'
import { accounts, openCopy } from '../../server/testing-database.ts'
import { liveYears } from '../years/years.ts'

const database = await openCopy()
beforeAll(() => liveYears(database), 60_000)
afterAll(() => database.close())

/** The evenings that have begun, without the names. */
const EVENINGS = `
  select id, (select to_jsonb(counts) from tournament_counts as counts where tournament_id = tournaments.id) as sums,
    (select jsonb_object_agg(id, to_jsonb(entry) - '{player_id,updated_at}'::text[])
      from tournament_registrations as entry where tournament_id = tournaments.id) as entries,
    (select jsonb_object_agg(id, bounty_rps) from knockouts where tournament_id = tournaments.id) as knockouts,
    (select jsonb_object_agg(id, to_jsonb(result) - 'player_id')
      from game_results as result where tournament_id = tournaments.id) as results
  from tournaments where status <> 'registration' order by id`

/** Where each word stands, in all rows that there are. */
async function findWords(words: string[]) {
  const { rows: tables } = await database.run<{ name: string }>(
    `select oid::regclass::text as name from pg_class
      where relkind = 'r' and relnamespace::regnamespace::text !~ '^(pg_|information_schema)'`,
  )
  const found = new Set<string>()
  for (const { name } of tables) {
    const { rows } = await database.run<{ name: string; word: string }>(
      `select distinct field.key as name, word from ${name} as stored cross join jsonb_each_text(to_jsonb(stored)) as field
        join unnest($1::text[]) as word on strpos(lower(field.value), lower(word)) > 0`,
      [words],
    )
    for (const row of rows) found.add(`${name}.${row.name}: ${row.word}`)
  }
  return [...found]
}

it('leaves no name, contact or account of somebody who is deleted, and the evenings of others as they were', async () => {
  const { rows: people } = await database.run<{ id: string; words: string[] }>(
    `select player.id, array_remove(array[
        case when not exists (select from players as other where id <> player.id and strpos(other.name, player.name) > 0) then name end,
        player.email, users.email, users.phone, app.phone_key(player.phone), player.telegram, users.id::text], null) as words
      from players as player join auth.users on users.id = auth_id
      where users.id <> $1 and player.id not in (select don_player_id from clans where don_player_id is not null)`,
    [accounts.admin],
  )
  const gone = people.map(({ id }) => id)
  const words = people.flatMap((person) => person.words)
  expect((await findWords(words)).length).toBeGreaterThan(50)
  const { rows: before } = await database.run(EVENINGS)

  await database.as(accounts.admin, 'select remove_players($1)', [`{${gone}}`])
  expect((await database.run(EVENINGS)).rows).toEqual(before)
  // Rankings follow a moment later, and screens are told of ids for minutes.
  await database.run('select settle_rankings()')
  await database.run('delete from own_changes')
  expect(await findWords(words)).toEqual([])
})

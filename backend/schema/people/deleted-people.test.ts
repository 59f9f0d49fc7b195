/*
 * Checks what the database still knows of people after they are deleted, taken out of a club, or
 * left behind by an update. The tests run one after another on one copy of the database, which is
 * first filled with years of play. `findWords` looks for names, contacts and account ids in the
 * stored rows of all ordinary tables, so a table added later is searched as well. The first two
 * tests compare its finds before and after a removal, and the first also compares the evenings,
 * which must not change.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { accounts, openCopy } from '../../server/testing-database.ts'
import { liveYears } from '../years/years.ts'

const database = await openCopy()
// Filling the database may take a minute, longer than Vitest allows a hook by default.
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
  // The cast to `regclass` gives names that are quoted, and qualified by a schema, where needed,
  // so they can be put straight into the text of the next query.
  const { rows: tables } = await database.run<{ name: string }>(
    `select oid::regclass::text as name from pg_class
      where relkind = 'r' and relnamespace::regnamespace::text !~ '^(pg_|information_schema)'`,
  )
  const found = new Set<string>()
  for (const { name } of tables) {
    // Each row becomes JSON and each of its columns text, so words inside arrays and nested JSON
    // are found too. Case is ignored, and a part of a value is enough.
    const { rows } = await database.run<{ name: string; word: string }>(
      `select distinct field.key as name, word from ${name} as stored cross join jsonb_each_text(to_jsonb(stored)) as field
        join unnest($1::text[]) as word on strpos(lower(field.value), lower(word)) > 0`,
      [words],
    )
    // A find reads like `players.name: Зоя`. The next test but one cuts at the colon to get the
    // word back.
    for (const row of rows) found.add(`${name}.${row.name}: ${row.word}`)
  }
  return [...found]
}

it('leaves no name, contact or account of somebody who is deleted, and the evenings of others as they were', async () => {
  // Takes everybody with an account but the administrator and the heads of clubs. A name that is
  // part of another player's name is left out of the words, as it would still be found in the
  // other one. Missing contacts are dropped from the array.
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
  // Shows that the search does find these words while the people are there. Without this, the
  // empty list at the end would prove nothing.
  expect((await findWords(words)).length).toBeGreaterThan(50)
  const { rows: before } = await database.run(EVENINGS)

  // A second press leaves those alone who stand there now.
  for (const count of [gone.length, 0])
    expect(await database.as(accounts.admin, 'select remove_players($1) as count', [`{${gone}}`])).toEqual([
      { count },
    ])
  // Ids of entries and results, places, bounties and sums must all be the same. `EVENINGS` leaves
  // out `player_id`, since that may change.
  expect((await database.run(EVENINGS)).rows).toEqual(before)
  // Counted anew, clubs rank nobody in his place.
  await database.run(
    `select app.recount_everywhere(clan_id, array_agg(player_id)) from game_results where clan_id is not null group by clan_id`,
  )
  // Gathers the lists in which a deleted player could still take a place. The overview is searched
  // as text, so it doesn't matter in which part of it he would stand.
  const ranked = `select name from club_ratings join players on players.id = player_id where is_gone
    union all select name from get_rated_people() where name = 'Удалённый игрок'
    union all select leader_name from clans cross join get_results_overview(clans.id) as overview
      where strpos(overview::text, 'Удалённый игрок') > 0
    union all select nickname from clans cross join get_top_spenders(clans.id) where nickname = 'Удалённый игрок'`
  expect(await database.as(accounts.admin, ranked)).toEqual([])
  // Rankings follow a moment later, and screens are told of ids for minutes.
  await database.run('select settle_rankings()')
  // Stands in for the minutes of waiting. Ids of accounts are among the words, so a leftover row
  // that holds one would count as a find.
  await database.run('delete from own_changes')
  expect(await findWords(words)).toEqual([])
})

it('forgets whom a club has taken out once he can’t come back, and everybody whom it had noted when it goes', async () => {
  const phones = ['+79035550001', '+79035550002', '+79035550003']
  // Here it matters which words are left, not where, so the place before the colon is cut off.
  const known = async () =>
    (await findWords([...phones, 'Зиновий', 'Зоя', 'Зара'])).map((place) => place.split(': ')[1])
  const [founded] = await database.as(accounts.admin, `select create_club('Закат над рекой') as id`)
  const club = String(founded?.id)
  const people = [{ name: 'Зиновий' }, { name: 'Зоя' }, { name: 'Зара' }].map((one, at) => ({
    ...one,
    phone: phones[at],
  }))
  // The additions run side by side, but `Promise.all` keeps the order of the people. The slices
  // below rely on it: the first is Зиновий, then Зоя, then Зара.
  const ids = await Promise.all(
    people.map(async (person) => {
      const [added] = await database.as(
        accounts.admin,
        `select add_club_player($1, $2) ->> 'player_id' as id`,
        [club, person],
      )
      return String(added?.id)
    }),
  )
  // Two of them have played there.
  await database.run(
    `with played as (insert into tournaments (clan_id, name, start_time, status) values ($1, 'Был', now(), 'finished') returning id)
      insert into game_results (tournament_id, clan_id, player_id, position) select id, $1, player, 1 from played, unnest($2::uuid[]) as player`,
    [club, ids.slice(1)],
  )
  // Now there is one of each kind: Зиновий is taken out and never played, Зоя is taken out and has
  // played, Зара has played and stays. Forgetting right away must take nothing from them.
  await database.as(accounts.admin, 'select remove_players($1, $2)', [`{${ids.slice(0, 2)}}`, club])
  await database.run('select forget_old()')
  expect(new Set(await known())).toEqual(new Set([...phones, 'Зиновий', 'Зоя', 'Зара']))

  // Moves the removal eight days back instead of waiting until nobody can be brought back.
  await database.run(
    `update app.removed_members set removed_at = now() - interval '8 days' where clan_id = $1`,
    [club],
  )
  await database.run('select forget_old(), settle_rankings()')
  // Зиновий is gone altogether. Зоя keeps her name for the sake of her result but loses her phone,
  // and Зара, still in the club, keeps both.
  expect(new Set(await known())).toEqual(new Set([phones[2], 'Зоя', 'Зара']))
  // What was won in a public club stays in the rankings. Of hundreds nobody stays whom it has only noted.
  await database.run('update clans set is_public = true where id = $1', [club])
  // Brings back the name and phone that have just vanished, in 310 rows, so a single one left over
  // would show in the last set.
  await database.run(
    `insert into players (name, phone, clan_id) select 'Зиновий', $1, $2 from generate_series(1, 310)`,
    [phones[0], club],
  )
  await database.run('delete from clans where id = $1', [club])
  await database.run('select settle_rankings()')
  // With the club goes the phone of Зара, too: the names stay with the results, the contacts
  // don't.
  expect(new Set(await known())).toEqual(new Set(['Зоя', 'Зара']))
})

it('an update takes along the accounts that earlier versions left of deleted players', async () => {
  const account = (email: string, signedIn: string) =>
    database.insert(`insert into auth.users (email, last_sign_in_at) values ($1, now() - $2::interval)`, [
      email,
      signedIn,
    ])
  // The three differ in one thing each: the first has neither a player nor a role and came in a
  // month ago, the second has a role, the third signed in a second ago. Only the first may go.
  const [deleted, editor, newcomer] = [
    await account('deleted@mail.ru', '1 month'),
    await account('editor@mail.ru', '1 month'),
    await account('newcomer@mail.ru', '1 second'),
  ]
  await database.run(`insert into user_roles (user_id, role) values ($1, 'editor')`, [editor])
  const { rows: before } = await database.run<{ id: string }>('select id from auth.users order by id')
  await database.upgrade()
  const { rows: after } = await database.run<{ id: string }>('select id from auth.users order by id')
  // Compares the whole list, so an update that took any other account along would fail here as
  // well.
  expect(after).toEqual(before.filter(({ id }) => id !== deleted))
  expect(after).toContainEqual({ id: newcomer })
})

/*
 * Checks that a database of an earlier release takes today's schema without losing what people
 * had. The setup installs that release, adds awkward rows, notes facts, addresses and open pages,
 * and then upgrades. The tests hold the result against a new installation, against those notes,
 * and against what pages opened before the upgrade still send. They share the upgraded database
 * and some of them change it, so their order matters; the last two work on databases of their own.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, beforeAll, expect, it } from 'vitest'
import type { Run } from '../../server/database/database.ts'
import { prepareDatabase } from '../../server/database/prepare.ts'
import { openServer } from '../../server/database/server-database.ts'
import { accounts, openCopy, type TestDatabase } from '../../server/testing-database.ts'
import { compareFacts, type Facts, readFacts } from '../years/facts.ts'
import { readRelease } from '../years/keep-schema.ts'
import { liveYears } from '../years/years.ts'

/** Everything that the schema files make, by name. */
const CATALOGUE = `
  with ours as (select oid from pg_namespace where nspname !~ '^(pg_|information_schema)'),
  relations as (select * from pg_class where relnamespace in (select oid from ours) and relkind in ('r', 'v', 'S', 'c')),
  made (name, definition, rights) as (
    select 'schema ' || oid::regnamespace, '', nspacl from pg_namespace where oid in (select oid from ours)
    union all
    select 'function ' || oid::regprocedure, pg_get_functiondef(oid), coalesce(proacl, acldefault('f', proowner))
      from pg_proc where pronamespace in (select oid from ours)
    union all
    select case relkind when 'v' then 'view ' when 'S' then 'sequence ' when 'c' then 'type ' else 'table ' end || oid::regclass,
      concat_ws(' ', case when relrowsecurity then 'with row rules' end, reloptions::text, 'replica identity', relreplident,
                case relkind when 'v' then pg_get_viewdef(oid) end),
      coalesce(relacl, acldefault('r', relowner))
      from relations
    union all
    select format('column %s.%I', attrelid::regclass, attname),
      concat_ws(' ', format_type(atttypid, atttypmod), case when attnotnull then 'not null' end,
                case when attidentity <> '' then 'identity' when attgenerated <> '' then 'generated' when atthasdef then 'default' end,
                pg_get_expr(adbin, adrelid)),
      attacl
      from pg_attribute left join pg_attrdef on (adrelid, adnum) = (attrelid, attnum)
      where attrelid in (select oid from relations) and attnum > 0 and not attisdropped
    union all
    select format('constraint %I on %s', conname, conrelid::regclass), pg_get_constraintdef(oid), null
      from pg_constraint where conrelid in (select oid from relations) and contype <> 'n'
    union all
    select 'index ' || indexrelid::regclass, pg_get_indexdef(indexrelid), null
      from pg_index where indrelid in (select oid from relations)
    union all
    select format('trigger %I on %s', tgname, tgrelid::regclass), concat_ws(' ', pg_get_triggerdef(oid), tgenabled), null
      from pg_trigger where tgrelid in (select oid from relations) and not tgisinternal
    union all
    select format('policy %I on %s', polname, polrelid::regclass),
      concat_ws(' ', case when polpermissive then 'permissive' else 'restrictive' end, polcmd, polroles::regrole[],
                'using', pg_get_expr(polqual, polrelid), 'with check', pg_get_expr(polwithcheck, polrelid)), null
      from pg_policy where polrelid in (select oid from relations)
    union all
    select format('publication %I of %s', pubname, prrelid::regclass), '', null
      from pg_publication_rel join pg_publication on pg_publication.oid = prpubid
  )
  select name, concat_ws(E'\\n', definition, (
    select string_agg(format('grant %s to %s', privileges, grantee), E'\\n' order by grantee) from (
      select string_agg(privilege_type, ', ' order by privilege_type) as privileges,
        case grantee when 0 then 'public' else grantee::regrole::text end as grantee
      from aclexplode(rights) group by grantee) as granted)) as definition
  from made`

/**
 * Gives each object's name with its definition as lines, grants among them, so that compare can
 * point at the very line that differs. Names begin with the kind, such as 'table ' or 'index ',
 * which keeps objects of different kinds from sharing a key.
 */
async function readCatalogue(run: Run) {
  const { rows } = await run<{ name: string; definition: string }>(CATALOGUE)
  return new Map(rows.map(({ name, definition }) => [name, definition.split('\n')]))
}

/**
 * Looks at which lines occur, not at their order or how often they do.
 */
const linesWithout = (lines: string[], others: string[]) => lines.filter((line) => !others.includes(line))

/** What differs by name, and below it the lines that only one of the two has. */
function compare(installed: Map<string, string[]>, fresh: Map<string, string[]>): string[] {
  // Names from both sides, each once. A name whose two definitions agree gives an empty array,
  // which flatMap drops, so equal databases end in an empty list.
  return [...new Set([...fresh.keys(), ...installed.keys()])].flatMap((name) => {
    const found = installed.get(name)
    const wanted = fresh.get(name)
    if (!found) return `missing: ${name}`
    if (!wanted) return `left over: ${name}`
    // Compares the full text, so lines in another order count as a difference too; "different"
    // then stands without lines below it. A column that is "integer" here and "integer not null"
    // there shows both lines.
    if (found.join('\n') === wanted.join('\n')) return []
    return [
      `different: ${name}`,
      ...linesWithout(found, wanted).map((line) => `  installed  ${line}`),
      ...linesWithout(wanted, found).map((line) => `  new        ${line}`),
    ]
  })
}

/**
 * Goes to expect as its message, so it is printed with the differences when the comparison fails.
 */
const ADVICE = `
An installed database that gets today's schema files differs from a new one, as listed below. Functions, views, triggers
and row rules arrive by themselves. "create table if not exists" reaches new installations only, so write what has changed
in it once more below the table, in a form that can be applied again:
  alter table … add column if not exists …;
  alter table … alter column … set default …;
  alter table … drop constraint if exists …;  alter table … add constraint … check (…);
What the files no longer have needs its "drop … if exists".
`

/**
 * Keeps how many results and clubs are shown, not which: a lost one is noticed, a changed wording
 * is not.
 */
interface Address {
  id: string
  results: number
  clubs: number
  /** Rankings lead there. */
  is_ranked: boolean
}

/**
 * An entry as a page held it before the upgrade: its own id, the id of its player and the seat.
 * The tests send these old values back, so they must still be understood even where a player has
 * another id by now.
 */
interface Shown {
  id: string
  player: string
  seat: number
}

/**
 * One evening in progress. Its director is the account that owns the club, and the deeds below are
 * sent in his name.
 */
interface Page {
  evening: string
  director: string
  knocker: Shown
  knocked: Shown
  out: Shown
  /** The entry that was taken out of the tournament. */
  removed: string
}

let installed: TestDatabase
/**
 * This and the two below describe the installation before the upgrade, so they have to be filled
 * before prepareDatabase runs.
 */
let before: Facts
let addresses: Address[]
let pages: Page[]

beforeAll(async () => {
  // template0 is the bare template that comes with Postgres, so the schema in this copy is made by
  // the release's script.
  installed = await openCopy('template0')
  await installed.script((await readRelease('earlier')).whole)
  // A function that has got another argument since.
  await installed.run(
    `create function get_own_clubs(sought text default '') returns text language sql as 'select sought'`,
  )
  // Clubs that share somebody may know different contacts of him, or a namesake beside him.
  await installed.script(`
    insert into club_contacts as card (clan_id, player_id, phone)
      select member.clan_id, player_id, '+7 916 ' || (1000000 + row_number() over ())
      from clan_members as member join players on players.id = player_id where name = 'Богдан'
    on conflict (clan_id, player_id) do update set phone = excluded.phone;
    update tournaments set start_time = now() + interval '2 hours' where name = 'Сегодня вечером';
    with namesake as (insert into players (name) values ('Арсений') returning id)
      insert into clan_members (player_id, clan_id) select namesake.id, clans.id from namesake, clans where name = 'Бастион'`)
  // Read after the awkward rows above are in, so that they too are compared later.
  before = await readFacts(installed)
  pages = await openPages()
  const { rows } = await installed.run<{ id: string }>('select id from players')
  addresses = await openPeople(rows.map(({ id }) => id))
  // Two servers may start on it together.
  const other = await openServer(installed.address)
  // Both connections upgrade the same database at once. If either run throws, Promise.all rejects
  // and the setup fails.
  await Promise.all([installed, other].map(prepareDatabase))
  await other.close()
})
afterAll(() => installed.close())

it('brings an installation of the last release to the state of a new one', async () => {
  const fresh = await openCopy()
  const differences = compare(await readCatalogue(installed.run), await readCatalogue(fresh.run))
  expect(differences, ADVICE).toEqual([])
  await fresh.close()
})

it('tells nobody of what he knows already', async () => {
  // Makes sure that there is an evening to announce, since without one the empty list below would
  // prove nothing. The setup moves 'Сегодня вечером' to two hours from now, which keeps it ahead
  // whatever the date of the run.
  const { rows } = await installed.run(`select from tournaments where is_published and start_time > now()`)
  expect(rows.length).toBeGreaterThan(0)
  expect((await installed.run('select * from take_tournament_news()')).rows).toEqual([])
})

it('leaves everybody what he had', async () => {
  // Ratings are derived figures, so they are worked out anew, with no argument and with the id of
  // each club, and the rankings after them. What still differs then comes from the data or from
  // the way it is counted, not from figures left lying.
  await installed.run('select recount_ratings(), recount_ratings(id) from clans')
  await installed.run('select settle_rankings()')
  // The complete list of changes that the upgrade may make to what people had; one more line here
  // means that somebody's data has changed. Pairs give the old value and then the new one:
  // elo_rating [490,100] was 490 and is now 100.
  expect(compareFacts(before, await readFacts(installed))).toEqual([
    // The younger of two that looked alike.
    'clans Маяк: name ["Маяк","Маяк 2"]',
    // These were no contacts.
    'club_contacts Бастион knows Ульяна: email ["-",null]',
    'club_contacts Бастион knows Ульяна: username ["нет",null]',
    'club_contacts Гавань knows Ульяна: email ["-",null]',
    // Whom the club had taken out, and who had been deleted.
    'club_contacts: gone {"id":"Гавань knows Глафира","email":null,"phone":null,"telegram":null,"username":"glafira"}',
    'departed_players Фрол: name ["Фрол","Удалённый игрок"]',
    // What she has won in a hidden club is no longer told outside.
    'ranking Капитолина: elo_rating [490,100]',
    'ranking Капитолина: wins [1,0]',
  ])
  // By age, the older club comes first and keeps the plain name, while the number goes to the
  // younger.
  const { rows } = await installed.run(`select name from clans where name like 'Маяк%' order by created_at`)
  expect(rows).toEqual([{ name: 'Маяк' }, { name: 'Маяк 2' }])
})

/** What visitors find at the addresses of people. */
async function openPeople(ids: string[]) {
  // One by one, as visitors ask, who wait three seconds for each answer.
  const counted = `
    select person as id, (select count(*)::int from get_person_results(person)) as results,
      (select count(*)::int from get_person_clubs(person)) as clubs,
      person in (select id from get_leaderboard(p_limit => 1000)) as is_ranked
    from (select $1::uuid) as asked (person)`
  // The role of somebody without an account, so the numbers are what the database lets such a
  // visitor see and not what the tables hold.
  const visitor = { role: 'anon', claims: {} } as const
  return installed.transaction(async (run) => {
    const found: Address[] = []
    for (const id of ids) found.push(...(await run<Address>(counted, [id])).rows)
    return found
  }, visitor)
}

it('shows the same people at the addresses that others have', async () => {
  // Asks with the ids noted before the upgrade, in the same order, so an old address has to lead
  // to as many results and clubs as it did then.
  expect(await openPeople(addresses.map(({ id }) => id))).toEqual(addresses)
})

/** Evenings that are played, as their directors see them. */
async function openPages() {
  // Takes entries of players without an account. Of those still playing, the first by seat becomes
  // the knocker and the second the knocked. The subqueries for "out" and "removed" stand for one
  // value, so Postgres raises an error if an evening has two such entries.
  const { rows } = await installed.run<Page>(`
    with shown as (
      select tournament_id, entry.status, jsonb_build_object('id', entry.id, 'player', player_id, 'seat', seat_number) as entry,
        row_number() over (partition by tournament_id, status order by seat_number) as nth
      from tournament_registrations as entry join players on players.id = player_id and user_id is null
    )
    select evening.id as evening, owner_id as director,
      (select entry from shown where tournament_id = evening.id and status = 'playing' and nth = 1) as knocker,
      (select entry from shown where tournament_id = evening.id and status = 'playing' and nth = 2) as knocked,
      (select entry from shown where tournament_id = evening.id and status = 'eliminated') as out,
      (select entry_id from app.entry_notes where tournament_id = evening.id and eliminated_at is null) as removed
    from tournaments as evening join clans on clans.id = clan_id where evening.name = 'Идёт сейчас'`)
  return rows
}

/** In the words of the last release. */
const deedsOn = ({ knocker, knocked, out }: Page): [action: string, payload: object][] => [
  ['eliminate_player', { p_player_id: knocked.player, p_knocker_id: knocker.player, p_reentries: 0 }],
  ['restore_player', { p_player_id: knocked.player }],
  [
    'change_entries',
    {
      p_changes: [
        {
          id: knocked.id,
          seen: { reentries: 0 },
          changes: { reentries: 1 },
          gained: 5000,
          knocker_id: knocker.player,
        },
      ],
    },
  ],
  ['restore_player', { p_player_id: out.player }],
  ['move_player_seat', { p_player_id: knocker.player, p_seat_number: 18, p_from_seat: knocker.seat }],
  ['assign_tournament_seats', { p_seats: [{ player_id: knocker.player, seat_number: 17, from_seat: 18 }] }],
]

it('takes what directors do on pages that were open before, also where they had no connection', async () => {
  // With no pages the loop below would pass without having checked anything.
  expect(pages).toHaveLength(4)
  // Those in which somebody has another id now read anew.
  const { rows: told } = await installed.run<{ is_told: boolean }>(`
    select bool_and(exists (select from live_changes
      where subject = app.short_subject('tournament:' || tournaments.id || ':entries') and at >= parted_at)) as is_told
    from tournaments join (select distinct clan_id, parted_at from app.shared_ids) as club using (clan_id)
    where name = 'Идёт сейчас'`)
  // Over no rows bool_and gives null, so true also proves that there was such an evening.
  expect(told).toEqual([{ is_told: true }])
  for (const page of pages) {
    const { evening, director, knocker, knocked, out, removed } = page
    // Gives each deed an id of its own and adds the evening. They go in one call and their order
    // matters: the first restore needs the elimination before it, and the last deed names seat 18,
    // to which the move before it has brought the knocker.
    const sent = deedsOn(page).map(([action, payload]) => ({
      id: randomUUID(),
      action,
      payload: { p_tournament_id: evening, ...payload },
    }))
    const answers = await installed.as(director, 'select message from send_waiting_changes($1)', [sent])
    // One answer for each deed; a null message means that it was not refused.
    expect(answers).toEqual(sent.map(() => ({ message: null })))
    // The entry had been taken out before the upgrade and is called back by the id that the page
    // knew.
    await installed.as(director, 'select return_entries($1, array[$2::uuid])', [evening, removed])
    // A plain insert with the player's id from the old page has to be accepted as well, not just
    // the procedures.
    await installed.as(
      director,
      `insert into club_staff (clan_id, player_id, role) select clan_id, $2, 'vovivudu' from tournaments where id = $1`,
      [evening, knocker.player],
    )
    // Sorting by array_position returns the rows in the order of the ids given: knocker, knocked,
    // out, removed. The expected list relies on it.
    const { rows } = await installed.run(
      `select status, reentries, seat_number = 17 as has_moved from tournament_registrations
       where id = any ($1) order by array_position($1, id)`,
      [[knocker.id, knocked.id, out.id, removed]],
    )
    const plays = { status: 'playing', reentries: 0, has_moved: false }
    // The knocker went to 18 and then to 17; the knocked one was put out, restored and given one
    // reentry; the other two play again. Those who did not move must have a seat, as an empty one
    // would make has_moved null and not false.
    expect(rows).toEqual([{ ...plays, has_moved: true }, { ...plays, reentries: 1 }, plays, plays])
  }
})

it('puts right once more what versions store that come back for a while', async () => {
  const { affected } = await installed.run(`update club_contacts set phone = '-'`)
  // Without a row changed here, finding none after the repair would prove nothing.
  expect(affected).toBeGreaterThan(0)
  // Leaves the database as a version without this function would. Emptying platform.applied_files
  // then makes prepareDatabase apply the schema files again instead of passing over them.
  await installed.run('drop function app.is_to_repair')
  await installed.run('delete from platform.applied_files')
  await prepareDatabase(installed)
  // A select without columns still counts the rows that match, and that count is in affected.
  expect((await installed.run(`select from club_contacts where phone = '-'`)).affected).toBe(0)

  // One that knows fewer repairs leaves those for later, such as when a number was used.
  await installed.run(`
    insert into app.used_numbers (address, user_id, used_at)
      select app.way_of_number('79160000001'), id, now() - interval '1 year' from auth.users where email = 'anna@mail.ru'`)
  // The number was noted as used a year ago while its owner signs in now. The repair, run again,
  // has to bring used_at up to date, which the last check looks for within the past hour.
  await installed.run(
    `update auth.users set last_sign_in_at = clock_timestamp() where email = 'anna@mail.ru'`,
  )
  // With its record gone, this repair counts as not done and is due again.
  await installed.run(`delete from app.repairs where name = 'used numbers'`)
  await installed.run(`insert into app.repairs values ('of a later version')`)
  await installed.run('delete from platform.applied_files')
  await prepareDatabase(installed)
  const { rows } = await installed.run<{ name: string }>('select name from app.repairs')
  expect(rows).toContainEqual({ name: 'names' })
  // A name that these files don't know is struck from the list, so the version that does know it
  // will find its repair still to be done.
  expect(rows).not.toContainEqual({ name: 'of a later version' })
  const used = await installed.run(`select from app.used_numbers where used_at > now() - interval '1 hour'`)
  expect(used.affected).toBeGreaterThan(0)
})

it('lets the last release come back, and goes on with what was done there', async () => {
  const release = await readRelease('last')
  const database = await openCopy()
  await liveYears(database)
  // Somebody who has played with others is deleted, which leaves a player without a name.
  await database.as(
    accounts.admin,
    `select remove_players(array(select id from players where name = 'Прохор'))`,
  )
  // What an upgrade puts right is that way from the beginning.
  await database.upgrade()
  // Run before both readings of facts, so that rankings are settled alike on either side of the
  // comparison.
  const settle = () => database.run('select settle_rankings()')
  // Two rounds with different addresses: the second begins with a database that has already been
  // through one return of the last release.
  for (const address of ['naberezhnaya', 'na-mostu']) {
    await prepareDatabase(database)
    await settle()
    const had = await readFacts(database)

    // Puts the last release's schema over the present one and forgets which files were applied, so
    // that the next prepareDatabase brings today's back. What happens in between is done with the
    // last release's functions.
    await database.script(`${release.schema}; delete from platform.applied_files`)
    const { rows } = await database.run<{ club: string; head: string }>(
      `select clans.id as club, owner_id as head from clans where name = 'Бастион'`,
    )
    const { club, head } = rows[0] as { club: string; head: string }
    await database.as(head, 'select set_club_address($1, $2)', [club, address])
    await database.as(head, 'select add_club_player($1, $2)', [club, { name: `Гость ${address}` }])

    await prepareDatabase(database)
    await settle()
    const differences = compareFacts(had, await readFacts(database))
    // New facts are filtered out, and so are rows gone from quotas and club_addresses. What is
    // left must be a single line, the address that the club was given in the meantime: in the
    // first round it ends in "naberezhnaya"].
    expect(
      differences.filter((difference) => !/: new |^app\.(quotas|club_addresses): gone/.test(difference)),
    ).toEqual([expect.stringMatching(`^clans Бастион: subdomain .*"${address}"]$`)])
    // Searches the unfiltered list, as the filter above drops what is new: the guest added under
    // the last release must have reached the ranking.
    expect(differences).toContainEqual(expect.stringMatching(`^ranking: new .*Гость ${address}`))
  }
  await database.close()
})

it('is applied by an owner who is no superuser any more', async () => {
  const database = await openCopy('template0')
  // Roles belong to the whole Postgres server, not to one database, so the name must still be free
  // there. Membership lets plain_owner act for the three roles, and owning the database lets it
  // create schemas.
  await database.script(`create role plain_owner login password 'plain';
    grant anon, authenticated, service_role to plain_owner;
    do $$ begin execute format('alter database %I owner to plain_owner', current_database()); end $$`)
  const address = new URL(database.address)
  // The same database under another login: what goes through this connection has the rights of
  // plain_owner.
  Object.assign(address, { username: 'plain_owner', password: 'plain' })
  const owned = await openServer(address.href)
  // The first round installs into the bare copy. Emptying the list of applied files makes the
  // second go over objects that plain_owner already has, so a statement that can't be repeated, or
  // needs a superuser, throws and fails the test.
  for (const _ of ['installed', 'upgraded']) {
    await prepareDatabase(owned)
    await owned.run('delete from platform.applied_files')
  }
  await owned.close()
  await database.close()
})

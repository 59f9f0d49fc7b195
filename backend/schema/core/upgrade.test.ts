import { readFile } from 'node:fs/promises'
import { gunzipSync } from 'node:zlib'
import { expect, it } from 'vitest'
import type { Run } from '../../server/database/database.ts'
import { prepareDatabase } from '../../server/database/prepare.ts'
import { openServer } from '../../server/database/server-database.ts'
import { openCopy, type TestDatabase } from '../../server/testing-database.ts'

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

async function readCatalogue(run: Run) {
  const { rows } = await run<{ name: string; definition: string }>(CATALOGUE)
  return new Map(rows.map(({ name, definition }) => [name, definition.split('\n')]))
}

const linesWithout = (lines: string[], others: string[]) => lines.filter((line) => !others.includes(line))

/** What differs by name, and below it the lines that only one of the two has. */
function compare(installed: Map<string, string[]>, fresh: Map<string, string[]>): string[] {
  return [...new Set([...fresh.keys(), ...installed.keys()])].flatMap((name) => {
    const found = installed.get(name)
    const wanted = fresh.get(name)
    if (!found) return `missing: ${name}`
    if (!wanted) return `left over: ${name}`
    if (found.join('\n') === wanted.join('\n')) return []
    return [
      `different: ${name}`,
      ...linesWithout(found, wanted).map((line) => `  installed  ${line}`),
      ...linesWithout(wanted, found).map((line) => `  new        ${line}`),
    ]
  })
}

const ADVICE = `
An installed database that gets today's schema files differs from a new one, as listed below. Functions, views, triggers
and row rules arrive by themselves. "create table if not exists" reaches new installations only, so write what has changed
in it once more below the table, in a form that can be applied again:
  alter table … add column if not exists …;
  alter table … alter column … set default …;
  alter table … drop constraint if exists …;  alter table … add constraint … check (…);
What the files no longer have needs its "drop … if exists".
`

/** What a new column or check has to get along with, and a function that has got another argument since. */
async function fill({ insert, run }: TestDatabase) {
  const club = await insert(`insert into clans (name) values ('Клуб')`)
  const player = await insert(`insert into players (name) values ('Анна')`)
  const tournament = await insert(
    `insert into tournaments (clan_id, name, start_time) values ($1, 'Турнир', now())`,
    [club],
  )
  await run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, player])
  await run('insert into tournament_registrations (tournament_id, player_id) values ($1, $2)', [
    tournament,
    player,
  ])
  await run(
    `create function get_own_clubs(sought text default '') returns text language sql as 'select sought'`,
  )
}

it('brings an installation of the last release to the state of a new one', async () => {
  const [fresh, installed] = await Promise.all([openCopy(), openCopy('template0')])
  const released = await readFile(new URL('../released.sql.gz', import.meta.url))
  await installed.script(gunzipSync(released).toString())
  await fill(installed)
  // Two servers may start on it together.
  const other = await openServer(installed.address)
  await Promise.all([installed, other].map(prepareDatabase))
  await other.close()
  const differences = compare(await readCatalogue(installed.run), await readCatalogue(fresh.run))
  expect(differences, ADVICE).toEqual([])
  await Promise.all([fresh.close(), installed.close()])
})

it('is applied by an owner who is no superuser any more', async () => {
  const database = await openCopy('template0')
  await database.script(`create role plain_owner login password 'plain';
    grant anon, authenticated, service_role to plain_owner;
    do $$ begin execute format('alter database %I owner to plain_owner', current_database()); end $$`)
  const address = new URL(database.address)
  Object.assign(address, { username: 'plain_owner', password: 'plain' })
  const owned = await openServer(address.href)
  for (const _ of ['installed', 'upgraded']) {
    await prepareDatabase(owned)
    await owned.run('delete from platform.applied_files')
  }
  await owned.close()
  await database.close()
})

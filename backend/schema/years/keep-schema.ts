import { readFile, rename, writeFile } from 'node:fs/promises'
import { pathToFileURL } from 'node:url'
import { gunzipSync, gzipSync } from 'node:zlib'
import type { Run } from '../../server/database/database.ts'
import { readSqlFiles } from '../../server/database/prepare.ts'
import { openCopy } from '../../server/testing-database.ts'
import { liveYears } from './years.ts'

/** Tables in which nothing stays. */
const EMPTY = [
  // What comes there is passed on and deleted at once.
  ...['app.untold_changes', 'platform.changes', 'platform.followed_changes', 'realtime.messages'],
  // Only an upgrade writes it.
  'app.shared_ids',
]

/** All but the one in which each installation notes to what it was brought. */
const TABLES = `
  select attrelid::regclass::text as name, string_agg(quote_ident(attname), ', ' order by attnum) as columns
  from pg_attribute join pg_class on pg_class.oid = attrelid
  where relkind = 'r' and relnamespace::regnamespace::text !~ '^(pg_|information_schema)'
    and attrelid is distinct from to_regclass('platform.applied_files')
    and attnum > 0 and not attisdropped and attgenerated = ''
  group by attrelid order by name`

/** What comes first in the part of a release that brings the rows. */
const ROWS_BEGIN = 'set local session_replication_role = replica;'

/** The rows of all tables as a script, in place of those that the schema's own files write. */
async function writeRows(run: Run): Promise<string> {
  const { rows: tables } = await run<{ name: string; columns: string }>(TABLES)
  const empty: string[] = []
  const inserts: string[] = []
  for (const { name, columns } of tables) {
    const { rows } = await run<{ row: string }>(
      `select to_json(stored)::text as row from (select ${columns} from ${name}) as stored order by stored::text`,
    )
    if (rows.length)
      inserts.push(`insert into ${name} (${columns}) overriding system value select ${columns}
        from json_populate_recordset(null::${name}, $rows$[${rows.map(({ row }) => row).join(',\n')}]$rows$);`)
    else if (!EMPTY.includes(name)) empty.push(name)
  }
  if (empty.length)
    throw new Error(
      `Years leave nothing in ${empty.join(', ')}. Let it happen in backend/schema/years, so that upgrades are tried with it`,
    )
  const { rows: counters } = await run<{ reached: string }>(
    `select format('select setval(%L, %s);', format('%I.%I', schemaname, sequencename), last_value) as reached
     from pg_sequences where last_value is not null order by 1`,
  )
  return [
    ROWS_BEGIN,
    `truncate ${tables.map(({ name }) => name)};`,
    ...inserts,
    ...counters.map(({ reached }) => reached),
  ].join('\n')
}

/** The schema as it is now with the rows of a database, as one script. */
export async function writeRelease(run: Run): Promise<string> {
  const schema = (await readSqlFiles()).map(({ name, sql }) => `-- ${name}\n${sql}`)
  return ['begin;', 'create schema platform;', ...schema, await writeRows(run), 'commit;'].join('\n')
}

/** The last release, and the one before it, which may be installed as well. */
const placeOf = (release: 'last' | 'earlier') => new URL(`../released/${release}.sql.gz`, import.meta.url)

export async function readRelease(release: 'last' | 'earlier') {
  const whole = gunzipSync(await readFile(placeOf(release))).toString()
  const schema = whole.slice(0, whole.indexOf(`\n${ROWS_BEGIN}`)).replace('create schema platform;', '')
  return {
    whole,
    /** For a database that has its rows already. */
    schema: `${schema}\ncommit;`,
  }
}

/** `backend/schema/core/upgrade.test.ts` begins with what this keeps. */
async function keepSchema() {
  const { setup } = await import('../../server/testing-setup.ts')
  const stop = await setup()
  const database = await openCopy()
  await liveYears(database)
  const release = gzipSync(await writeRelease(database.run), { level: 9 })
  await rename(placeOf('last'), placeOf('earlier'))
  await writeFile(placeOf('last'), release)
  await database.close()
  await stop()
}

if (process.argv[1] && import.meta.url === pathToFileURL(process.argv[1]).href) await keepSchema()

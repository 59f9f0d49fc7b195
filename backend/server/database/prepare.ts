import { createHash } from 'node:crypto'
import { readdir, readFile } from 'node:fs/promises'
import { basename } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Database } from './database.ts'

/** The platform's part first (what a hosted service has before the schema arrives), then the schema. */
const folders = ['../platform/', '../../schema/'].map((path) => fileURLToPath(new URL(path, import.meta.url)))

export async function readSqlFiles(): Promise<{ name: string; sql: string }[]> {
  const found = []
  for (const folder of folders) {
    const files = (await readdir(folder, { recursive: true })).filter((file) => file.endsWith('.sql'))
    // Folders are for readers: the numbers of the files say what comes first.
    files.sort((one, other) => (basename(one) < basename(other) ? -1 : 1))
    for (const file of files)
      found.push({ name: `${basename(folder)}/${file}`, sql: await readFile(folder + file, 'utf8') })
  }
  return found
}

/** Whoever waits for the start sees that it goes on. */
const TELL_EVERY_MS = 10_000

/**
 * Brings the database to the state of the SQL files. When one has changed since the last start, all are applied again,
 * in one transaction: the first of the schema takes away what the others make anew.
 */
export async function prepareDatabase(database: Database): Promise<void> {
  await sortAnew(database)
  const [roles, ...files] = await readSqlFiles()
  const checksum = createHash('sha256').update(JSON.stringify(files)).digest('hex')
  await database.install(async (run) => {
    // Of two servers that start together one finds done what it has waited for.
    await run(`
      select pg_advisory_xact_lock(hashtext('platform.applied_files'));
      create schema if not exists platform;
      create table if not exists platform.applied_files (
        name text primary key, checksum text not null, applied_at timestamptz not null default now());
      ${roles?.sql}`)
    const known = await run('select from platform.applied_files where checksum = $1', [checksum])
    if (known.rows.length) return
    let step = 0
    const telling = setInterval(() => {
      console.log(
        `The database is being brought to this version: step ${step} of ${files.length}. Years of data take minutes`,
      )
    }, TELL_EVERY_MS)
    try {
      for (const { name, sql } of files) {
        step++
        // A file may put off the check of its functions until later ones have made what they call.
        await run(`set local check_function_bodies = on;\n${sql}`).catch((error: Error) => {
          throw new Error(`${name}: ${error.message}`, { cause: error })
        })
      }
    } finally {
      clearInterval(telling)
    }
    await run('delete from platform.applied_files')
    await run('insert into platform.applied_files (name, checksum) values ($1, $2)', ['all', checksum])
  })
}

/** Another build of PostgreSQL may sort texts otherwise, and would no longer find them in indexes of the earlier one. */
async function sortAnew({ run, script }: Database) {
  const { rows } = await run(
    `select from pg_database where datname = current_database()
       and datcollversion <> pg_database_collation_actual_version(oid)`,
  )
  if (!rows.length) return
  console.log('Sorting the database for this version of PostgreSQL…')
  await script('reindex database')
  await script(`do $$ begin
    execute format('alter database %I refresh collation version', current_database()); end $$`)
}

import { createHash } from 'node:crypto'
import { readdir, readFile } from 'node:fs/promises'
import { basename } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Database } from './database.ts'

/** The platform's part first (what a hosted service has before the schema arrives), then the schema. */
const folders = ['./platform/', '../schema/'].map((path) => fileURLToPath(new URL(path, import.meta.url)))

export async function readSqlFiles(): Promise<{ name: string; sql: string }[]> {
  const found = []
  for (const folder of folders) {
    const files = (await readdir(folder)).filter((file) => file.endsWith('.sql')).sort()
    for (const file of files)
      found.push({ name: `${basename(folder)}/${file}`, sql: await readFile(folder + file, 'utf8') })
  }
  return found
}

/**
 * Brings the database to the state of the SQL files. Each can be applied again, so one that changed since
 * the last start simply is, and with it those that follow, which may have added to what it made anew.
 */
export async function prepareDatabase(database: Database): Promise<void> {
  await database.script(`
    create schema if not exists platform;
    create table if not exists platform.applied_files (
      name text primary key, checksum text not null, applied_at timestamptz not null default now());`)
  const known = await database.run<{ name: string; checksum: string }>(
    'select name, checksum from platform.applied_files',
  )
  const checksums = new Map(known.rows.map((row) => [row.name, row.checksum]))
  let hasChanged = false
  for (const { name, sql } of await readSqlFiles()) {
    const checksum = createHash('sha256').update(sql).digest('hex')
    hasChanged ||= checksums.get(name) !== checksum
    if (!hasChanged) continue
    try {
      await database.script(`begin;\n${sql}\n;commit;`)
    } catch (error) {
      await database.script('rollback').catch(() => {})
      throw new Error(`${name}: ${(error as Error).message}`, { cause: error })
    }
    await database.run(
      `insert into platform.applied_files (name, checksum) values ($1, $2)
       on conflict (name) do update set checksum = excluded.checksum, applied_at = now()`,
      [name, checksum],
    )
  }
}

import { createHash } from 'node:crypto'
import { readdir, readFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import type { Database } from './database.ts'

const platformFolder = fileURLToPath(new URL('./platform/', import.meta.url))
const schemaFolder = fileURLToPath(new URL('../schema/', import.meta.url))

/**
 * Brings the database to the state of the SQL files: the platform's part first (what a hosted
 * service has before the schema arrives), then the schema, each folder in name order.
 * Every file can be applied again, so one that changed since the last start simply is, and with
 * it those that follow, which may have added to what it made anew.
 */
export async function prepareDatabase(database: Database): Promise<{ applied: string[] }> {
  await database.script(`
    create schema if not exists platform;
    create table if not exists platform.applied_files (
      name text primary key, checksum text not null, applied_at timestamptz not null default now());`)
  const known = await database.run<{ name: string; checksum: string }>(
    'select name, checksum from platform.applied_files',
  )
  const checksums = new Map(known.rows.map((row) => [row.name, row.checksum]))
  const applied: string[] = []
  for (const [prefix, folder] of [
    ['platform/', platformFolder],
    ['schema/', schemaFolder],
  ] as const) {
    const files = (await readdir(folder)).filter((file) => file.endsWith('.sql')).sort()
    for (const file of files) {
      const name = prefix + file
      const sql = await readFile(folder + file, 'utf8')
      const checksum = createHash('sha256').update(sql).digest('hex')
      if (!applied.length && checksums.get(name) === checksum) continue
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
      applied.push(name)
    }
  }
  return { applied }
}

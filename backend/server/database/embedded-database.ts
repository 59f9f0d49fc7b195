import { type Options, startServer } from '../postgres/server.ts'
import type { Database } from './database.ts'
import { openServer } from './server-database.ts'

/** A PostgreSQL of this process's own, whose data lies in `folder`. */
export async function openEmbedded(folder: string, options?: Options): Promise<Database> {
  const server = await startServer(folder, options)
  const database = await openServer(server.address).catch(async (error) => {
    await server.stop()
    throw new Error(
      `The database in ${folder} is damaged: ${error.message}. Put that folder back from a copy`,
    )
  })
  await sortAnew(database)
  return {
    ...database,
    async close() {
      await database.close()
      await server.stop()
    },
  }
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
  await script('alter database postgres refresh collation version')
}

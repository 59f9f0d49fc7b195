/*
 * Starts a PostgreSQL over a folder and opens a `Database` on its address, tying their lives
 * together: a failed opening stops the server again, and closing ends the connections before the
 * server they lead to.
 */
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
  return {
    ...database,
    async close() {
      await database.close()
      await server.stop()
    },
  }
}

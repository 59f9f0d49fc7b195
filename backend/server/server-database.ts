import { createHash } from 'node:crypto'
import pg from 'pg'
import { ACT_AS, actingValues } from './acting.ts'
import type { Database, Run } from './database.ts'

/** What a caller asks for takes milliseconds. A request that would take this long has gone astray. */
const BEGIN_FOR_CALLER = "begin; set local statement_timeout = '20s'"

export async function openServer(address: string): Promise<Database> {
  pg.types.setTypeParser(pg.types.builtins.INT8, Number)
  pg.types.setTypeParser(pg.types.builtins.NUMERIC, Number)
  const pool = new pg.Pool({
    connectionString: address,
    max: 20,
    options: '-c TimeZone=UTC',
    // Statements that don't wait for each other's result travel together.
    pipeline: true,
    // A connection keeps each statement it ever planned; a new one starts afresh.
    maxUses: 10_000,
  })
  // An idle connection that breaks is replaced by the pool; unheard, its error would end the process.
  pool.on('error', (error) => console.error('[Database] connection lost:', error.message))
  const runOn =
    (target: pg.Pool | pg.PoolClient): Run =>
    async <T>(sql: string, values?: unknown[]) => {
      const result = await target.query(sql, values)
      return { rows: result.rows as T[], affected: result.rowCount ?? 0 }
    }

  async function transaction<T>(work: (client: pg.PoolClient) => Promise<T>): Promise<T> {
    const client = await pool.connect()
    let broken: Error | undefined
    try {
      return await work(client)
    } catch (error) {
      await client.query('rollback').catch((lost: Error) => {
        broken = lost
      })
      throw error
    } finally {
      client.release(broken)
    }
  }

  await pool.query('select 1')
  return {
    run: runOn(pool),
    script: async (sql) => {
      await pool.query(sql)
    },
    transaction: (work, caller) =>
      transaction(async (client) => {
        const run = runOn(client)
        await client.query(caller ? BEGIN_FOR_CALLER : 'begin')
        if (caller) await run(ACT_AS, actingValues(caller))
        const value = await work(run)
        await client.query('commit')
        return value
      }),
    ask: ({ sql, values, caller, readOnly }) =>
      transaction(async (client) => {
        // Row rules are part of the plan, so each role has its own.
        const name = createHash('sha1').update(caller.role).update(sql).digest('base64')
        const [, , answer] = await Promise.all([
          client.query(BEGIN_FOR_CALLER),
          client.query({ name: 'act as', text: ACT_AS, values: actingValues(caller, readOnly) }),
          client.query<(string | null)[]>({ name, text: sql, values, rowMode: 'array' }),
          client.query('commit'),
        ])
        return answer.rows[0] ?? []
      }),
    listen: (channel, heard) => listenOnServer(address, channel, heard),
    close: () => pool.end(),
  }
}

/** Listening needs a connection of its own; a lost one is opened again until the listener leaves. */
async function listenOnServer(address: string, channel: string, heard: (payload: string) => void) {
  let isWanted = false
  let client: pg.Client
  const connect = async () => {
    client = new pg.Client({ connectionString: address, keepAlive: true })
    client.on('notification', (notice) => heard(notice.payload ?? ''))
    // The end follows each error, also that of a connection which was never made.
    client.on('error', () => {})
    client.once('end', () => setTimeout(() => isWanted && connect().catch(() => {}), 1000).unref())
    await client.connect()
    await client.query(`listen ${pg.escapeIdentifier(channel)}`)
  }
  await connect()
  isWanted = true
  return async () => {
    isWanted = false
    await client.end()
  }
}

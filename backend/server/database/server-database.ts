import type { Socket } from 'node:net'
import pg from 'pg'
import { Refusal } from '../http/exchange.ts'
import { actAs, actingValues, BEGIN_REQUEST } from './acting.ts'
import { connectTo } from './connection.ts'
import type { Caller, Database, Run, Stop } from './database.ts'
import { createPlanNames } from './kept-plans.ts'
import { listenOnServer } from './listen.ts'
import { createPatience, tryAgain } from './try-again.ts'

/**
 * How many connections each kind of caller may take, and this server for itself. Visitors, whom nobody knows, have some
 * of their own: however long their questions keep the database busy, members don't queue behind them.
 */
export const connections = { anon: 8, authenticated: 16, service_role: 8, own: 6, pulse: 1, upkeep: 1 }

/** Whoever asks whether all is well wants to know it now. */
const PULSE_MS = 4000
const AS_LONG_AS_IT_TAKES = 0

/** After so long a connection is replaced, which frees the memory of the plans that it has kept. */
const LIFETIME_S = 600

export async function openServer(address: string): Promise<Database> {
  pg.types.setTypeParser(pg.types.builtins.INT8, Number)
  pg.types.setTypeParser(pg.types.builtins.NUMERIC, Number)
  const pools = {
    anon: createPool(address, connections.anon),
    authenticated: createPool(address, connections.authenticated),
    service_role: createPool(address, connections.service_role),
    own: createPool(address, connections.own),
    pulse: createPool(address, connections.pulse, PULSE_MS),
    upkeep: createPool(address, connections.upkeep, AS_LONG_AS_IT_TAKES),
  }
  const { own } = pools
  const nameOf = createPlanNames<pg.PoolClient>()
  const untilStarted = createPatience()
  const runOn =
    (client: pg.PoolClient): Run =>
    async <T>(sql: string, values?: unknown[]) => {
      const result = await client.query(sql, values).catch(blame)
      return { rows: result.rows as T[], affected: result.rowCount ?? 0 }
    }

  /** Whose settings a connection has at the moment. */
  const actingAs = new WeakMap<pg.PoolClient, string>()
  const cancelled = new WeakSet<pg.PoolClient>()
  /** The order may arrive late and hit the connection's next statement, so there must be none: it is closed. */
  async function cancel(client: pg.PoolClient) {
    cancelled.add(client)
    const { processID } = client as pg.PoolClient & { processID: number }
    await own.query('select pg_cancel_backend($1)', [processID]).catch(() => {})
  }

  const transaction = <T>(pool: pg.Pool, work: (client: pg.PoolClient) => Promise<T>) =>
    tryAgain(() => transactOnce(pool, work))

  async function transactOnce<T>(pool: pg.Pool, work: (client: pg.PoolClient) => Promise<T>): Promise<T> {
    const client = await untilStarted(() => pool.connect()).catch(blame)
    let broken: Error | undefined
    try {
      return await work(client)
    } catch (error) {
      await client.query('rollback').catch((lost: Error) => {
        broken = lost
      })
      return blame(error)
    } finally {
      client.release(broken ?? cancelled.has(client))
    }
  }

  const workIn = <T>(
    pool: pg.Pool,
    work: (run: Run) => Promise<T>,
    caller?: Caller,
    stop?: Stop,
    request?: string,
  ) =>
    transaction(pool, async (client) => {
      if (stop) stop.now = () => cancel(client)
      const run = runOn(client)
      await client.query('begin read write')
      if (caller) await run(actAs('once'), actingValues(caller))
      if (request) await run(BEGIN_REQUEST, [request])
      const value = await work(run)
      await client.query('commit')
      return value
    })

  await own.query('select 1')
  return {
    answers: async () => {
      await pools.pulse.query('select 1').catch(blame)
    },
    run: (sql, values) => transaction(own, (client) => runOn(client)(sql, values)),
    script: async (sql) => {
      await pools.upkeep.query(sql).catch(blame)
    },
    install: (work) => workIn(pools.upkeep, work),
    transaction: (work, caller, stop, request) =>
      workIn(pools[caller?.role ?? 'own'], work, caller, stop, request),
    ask: ({ sql, values, caller, readOnly, stop, request }) =>
      transaction(pools[caller.role], async (client) => {
        if (stop) stop.now = () => cancel(client)
        const question = { name: nameOf(sql, client), text: sql, values, rowMode: 'array' } as const
        const acting = actingValues(caller, readOnly)
        const who = acting.join(' ')
        // The settings of the same caller needn't be sent again. A failure undoes them, and is thrown before they are noted.
        const isActing = actingAs.get(client) === who
        actingAs.delete(client)
        const isAlone = isActing && !request
        const { stream } = (client as pg.PoolClient & { connection: { stream: Socket } }).connection
        stream.cork()
        const before = [
          !isAlone && client.query('begin read write'),
          !isActing && client.query({ name: 'act as', text: actAs('from now on'), values: acting }),
          request && client.query({ name: 'begin request', text: BEGIN_REQUEST, values: [request] }),
        ]
        const asked = client.query<(string | null)[]>(question)
        const ended = !isAlone && client.query('commit')
        stream.uncork()
        const [answer] = await Promise.all([asked, ended, ...before])
        actingAs.set(client, who)
        return answer.rows[0] ?? []
      }),
    listen: (channel, heard, resumed) => listenOnServer(address, channel, heard, resumed),
    async close() {
      await Promise.all(Object.values(pools).map((pool) => pool.end()))
    },
  }
}

function createPool(address: string, max: number, patience?: number): pg.Pool {
  const pool = new pg.Pool({
    ...connectTo(address, patience),
    max,
    idleTimeoutMillis: 60_000,
    maxLifetimeSeconds: LIFETIME_S,
  })
  // A connection that breaks is replaced, and who was using it is told; unheard, its error would end the process.
  pool.on('error', () => {})
  pool.on('connect', (client) => client.on('error', () => {}))
  return pool
}

const AWAY =
  /^(08|53300|57P|ECONN|EHOST|ENET|EPIPE|ETIMEDOUT|ENOTFOUND|EAI_AGAIN)|^Connection terminated|not queryable|^timeout|read timeout$/
let quietUntil = 0

/** Where the database is at fault and not the statement, the caller may try again later. */
function blame(error: unknown): never {
  const { code = '', message } = error as NodeJS.ErrnoException
  const isFull = code === '53100'
  if (!isFull && !AWAY.test(code) && !AWAY.test(message)) throw error
  const text = isFull ? 'The disk of the server is full' : 'The database does not answer at the moment'
  // One line says it for all who ask meanwhile.
  if (performance.now() > quietUntil) {
    console.error(`[Database] ${text}: ${message}`)
    quietUntil = performance.now() + 10_000
  }
  throw new Refusal(503, {
    code: isFull ? code : 'PGRST000',
    message: text,
    msg: text,
    details: null,
    hint: null,
  })
}

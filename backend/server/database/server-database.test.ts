/*
 * Checks limits, pools, kept settings, plans and retries against a running PostgreSQL. One copy of
 * the database serves the tests in turn, so what one of them commits is there for the later ones.
 * Those that cut or silence the connection go through `openRemote`, a relay with pools of its own,
 * which leaves the shared database reachable.
 */
import { type AddressInfo, connect, createServer, type Socket } from 'node:net'
import { setTimeout as pause } from 'node:timers/promises'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { accounts, openCopy, type TestDatabase } from '../testing-database.ts'
import type { Caller, Run } from './database.ts'
import { prepareDatabase, readSqlFiles } from './prepare.ts'
import { openServer } from './server-database.ts'

let database: TestDatabase
beforeAll(async () => {
  database = await openCopy()
})
afterAll(() => database.close())

const visitor: Caller = { role: 'anon', claims: {} }
const member: Caller = { role: 'authenticated', claims: {} }

it('limits how long a statement takes, but not those that change the schema', async () => {
  const readLimit = async (run: Run) => (await run<{ limit: string }>('show statement_timeout')).rows[0]
  const limits = []
  for (const caller of [visitor, member, undefined])
    limits.push(Object.values((await database.transaction(readLimit, caller)) ?? {})[0])
  // Without a caller the `own` pool answers, with the limit of members; `install` takes the
  // `upkeep` pool, where 0 means no limit.
  limits.push(Object.values((await database.install(readLimit)) ?? {})[0])
  expect(limits).toEqual(['3s', '8s', '8s', '0'])
})

it('lets no member wait behind slow visitors', async () => {
  const finished: string[] = []
  const ask = (caller: Caller, seconds: number) =>
    database
      .transaction((run) => run('select pg_sleep($1)', [seconds]), caller)
      .then(() => finished.push(caller.role))
  // Thirty visitors on eight connections need four rounds of 0.2 s, so a member in the same queue
  // would come late.
  const visitors = Array.from({ length: 30 }, () => ask(visitor, 0.2))
  await ask(member, 0)
  expect(finished).toEqual(['authenticated'])
  await Promise.all(visitors)
})

it('acts for each caller as himself, also after somebody else’s failure on the same connection', async () => {
  const ask = async (sub: string, sql: string, readOnly = true) =>
    (await database.ask({ sql, values: [], caller: { role: 'authenticated', claims: { sub } }, readOnly }))[0]
  const [anna, boris] = [accounts.player, accounts.owner]
  const who = 'select auth.uid()::text'
  // The second question of the same caller finds his settings noted in `actingAs` and goes without
  // them; the third has to replace them.
  expect([await ask(anna, who), await ask(anna, who), await ask(boris, who)]).toEqual([anna, anna, boris])
  await expect(ask(anna, 'select (1 / 0)::text')).rejects.toThrow('division by zero')
  // The failure has rolled back, and `ask` removes its note before sending, so the settings are
  // sent anew.
  expect([await ask(boris, who), await ask(anna, who)]).toEqual([boris, anna])

  const write = `update players set name = 'Анна' where auth_id = auth.uid() returning name`
  await expect(ask(anna, write)).rejects.toThrow('read-only')
  expect(await ask(anna, write, false)).toBe('Анна')
  // `readOnly` is among the acting values, so the write allowed just before doesn't leave the
  // connection writable for the same caller.
  await expect(ask(anna, write)).rejects.toThrow('read-only')
  const renamed = await database.as(anna, write)
  expect(renamed).toHaveLength(1)
})

it('keeps plans only of questions that come again, and not of too many', async () => {
  const ask = (sql: string) => database.ask({ sql, values: [], caller: visitor, readOnly: true })
  const kept = async () => Number((await ask('select count(*)::text from pg_prepared_statements'))[0])
  // Each text comes once, which makes it known but gives it no name, so no plan is kept.
  for (let at = 0; at < 50; at++) await ask(`select '${at}'`)
  expect(await kept()).toBeLessThan(5)
  const long = 'x'.repeat(3000)
  // In the second round the texts get names, until 60,000 bytes are reached: at about 3010 each,
  // 19 fit. The few other named statements stay below the margin.
  for (const _ of [1, 2]) for (let at = 0; at < 50; at++) await ask(`select '${long}${at}'`)
  expect(await kept()).toBeLessThan(25)
})

/** A way to the database that can be cut. */
async function openRemote() {
  const { hostname, port, href } = new URL(database.address)
  const sockets: Socket[] = []
  const door = createServer((near) => {
    const far = connect(Number(port), hostname)
    // `pipe` returns its target, so the second call carries the answers back.
    near.pipe(far).pipe(near)
    for (const socket of [near, far]) sockets.push(socket.on('error', () => {}))
  })
  // Port 0 lets the system choose; later the same port is taken again, because the pools keep the
  // address.
  const listen = (at: number) => new Promise<void>((ready) => door.listen(at, '127.0.0.1', ready))
  await listen(0)
  const address = new URL(href)
  address.port = String((door.address() as AddressInfo).port)
  const remote = await openServer(address.href)
  const ask = () => remote.ask({ sql: `select 'here'`, values: [], caller: visitor, readOnly: true })
  return { remote, ask, sockets, door, listen: () => listen(Number(address.port)) }
}

it('waits for a database that is being started again', async () => {
  const { remote, ask, sockets, door, listen } = await openRemote()
  await ask()
  door.close()
  // Closing the door only refuses newcomers; open connections have to be cut one by one.
  for (const socket of sockets.splice(0)) socket.destroy()
  await pause(100)
  // `answers` doesn't wait for a start, so the refused connection is told at once.
  await expect(remote.answers()).rejects.toMatchObject({ status: 503 })
  // These two look again every 100 ms for up to 5 s, and the door opens after 300 ms.
  const asked = [ask(), remote.run('select 1')]
  await pause(300)
  await listen()
  await expect(Promise.all(asked)).resolves.toBeTruthy()
  await remote.close()
  door.close()
})

it('gives up on a host that has vanished, and finds the one that takes its place', async () => {
  const { remote, ask, sockets, door } = await openRemote()
  // Gives the pools of pulse and visitors a connection to lose; `own` has had one since the
  // opening.
  await Promise.all([remote.answers(), ask()])
  // The sockets stay open but carry nothing more, so no error arrives and only a timeout can tell.
  // New connections are piped as usual, like a host that has taken the place.
  for (const socket of sockets) socket.unpipe()

  const isAway = { status: 503 }
  const refused = Promise.all([
    expect(remote.run('select 1')).rejects.toMatchObject(isAway),
    expect(ask()).rejects.toMatchObject(isAway),
  ])
  const since = Date.now()
  await expect(remote.answers()).rejects.toMatchObject(isAway)
  expect(Date.now() - since).toBeLessThan(8000)
  await refused
  // The rollback failed on the silent connection too, so the pool has dropped it and opens
  // another.
  expect(await ask()).toEqual(['here'])
  await remote.close()
  for (const socket of sockets) socket.destroy()
  door.close()
})

it('lets its owner act for callers, also when he is no superuser any more', async () => {
  const [roles] = await readSqlFiles()
  const asOwner = 'set session authorization some_owner'
  // The roles are made while the owner is still a superuser, and must serve him after he has lost
  // that. The rollback takes all of it away again.
  await database.script(`begin; create role some_owner superuser; ${asOwner}; ${roles?.sql} reset session authorization;
    alter role some_owner nosuperuser; ${asOwner}; set role anon; set role service_role; rollback`)
})

it('does again what others were in the way of', async () => {
  const [first, second] = ['player', 'owner'].map((name) => accounts[name as 'player'])
  let arrived = 0
  let bothThere = () => {}
  const both = new Promise<void>((there) => {
    bothThere = there
  })
  const rename = (ids: (string | undefined)[]) =>
    database.transaction(async (run) => {
      // The two transactions take the same rows in opposite order, and each waits until the other
      // holds its first: a sure deadlock, of which PostgreSQL undoes one side.
      const [one, other] = ids.map(
        (id) => () => run('update players set wins = wins + 1 where user_id = $1', [id]),
      )
      await one?.()
      if (++arrived === 2) bothThere()
      await both
      await other?.()
    })
  await Promise.all([rename([first, second]), rename([second, first])])
  // Two first attempts and one repeat, which finds `both` already resolved and goes straight on.
  expect(arrived).toBe(3)
  const { rows } = await database.run('select wins from players where user_id = any ($1)', [[first, second]])
  expect(rows).toEqual([{ wins: 2 }, { wins: 2 }])
})

it('sorts a database anew that another version of PostgreSQL has sorted', async () => {
  const own = 'where datname = current_database()'
  // A version that no build reports makes `prepareDatabase` reindex and note the actual one.
  await database.run(`update pg_database set datcollversion = '1' ${own}`)
  await prepareDatabase(database)
  const { rows } = await database.run(
    `select datcollversion = pg_database_collation_actual_version(oid) as fits from pg_database ${own}`,
  )
  expect(rows).toEqual([{ fits: true }])
})

import { afterAll, beforeAll, expect, it } from 'vitest'
import { accounts, openCopy, type TestDatabase } from '../testing-database.ts'
import type { Caller, Run } from './database.ts'

let database: TestDatabase
beforeAll(async () => {
  database = await openCopy()
})
afterAll(() => database.close())

const visitor: Caller = { role: 'anon', claims: {} }
const member: Caller = { role: 'authenticated', claims: {} }

it('limits how long a caller’s statement takes, and nobody else’s', async () => {
  const readLimit = async (run: Run) => (await run<{ limit: string }>('show statement_timeout')).rows[0]
  const limits = []
  for (const caller of [visitor, member, undefined])
    limits.push(Object.values((await database.transaction(readLimit, caller)) ?? {})[0])
  expect(limits).toEqual(['3s', '8s', '0'])
})

it('lets no member wait behind slow visitors', async () => {
  const finished: string[] = []
  const ask = (caller: Caller, seconds: number) =>
    database
      .transaction((run) => run('select pg_sleep($1)', [seconds]), caller)
      .then(() => finished.push(caller.role))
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
  expect([await ask(anna, who), await ask(anna, who), await ask(boris, who)]).toEqual([anna, anna, boris])
  await expect(ask(anna, 'select (1 / 0)::text')).rejects.toThrow('division by zero')
  expect([await ask(boris, who), await ask(anna, who)]).toEqual([boris, anna])

  const write = `update players set name = 'Анна' where auth_id = auth.uid() returning name`
  await expect(ask(anna, write)).rejects.toThrow('read-only')
  expect(await ask(anna, write, false)).toBe('Анна')
  await expect(ask(anna, write)).rejects.toThrow('read-only')
  const renamed = await database.as(anna, write)
  expect(renamed).toHaveLength(1)
})

it('keeps plans only of questions that come again, and not of too many', async () => {
  const ask = (sql: string) => database.ask({ sql, values: [], caller: visitor, readOnly: true })
  const kept = async () => Number((await ask('select count(*)::text from pg_prepared_statements'))[0])
  for (let at = 0; at < 50; at++) await ask(`select '${at}'`)
  expect(await kept()).toBeLessThan(5)
  const long = 'x'.repeat(3000)
  for (const _ of [1, 2]) for (let at = 0; at < 50; at++) await ask(`select '${long}${at}'`)
  expect(await kept()).toBeLessThan(25)
})

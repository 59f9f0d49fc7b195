import { afterAll, beforeAll, expect, it } from 'vitest'
import type { Caller, Run } from './database.ts'
import { openCopy, type TestDatabase } from './testing-database.ts'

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

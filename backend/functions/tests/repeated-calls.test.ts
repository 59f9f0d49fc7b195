/*
 * Tests that a request sent again under the same idempotency key isn't carried out a second time.
 * A small handler wrapped in once counts its runs in a shared counter, and call sends it requests
 * with a key, a body and the token of a signed-in account. Comparing the counter with the answers
 * shows whether a call ran or was answered from what is stored.
 */
import { randomUUID } from 'node:crypto'
import { setTimeout } from 'node:timers/promises'
import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'
import { once } from '../shared/once.ts'
import { readJson, refuse, reply } from '../shared/reply.ts'

const { signIn, database, close } = await startTestBackend()
afterAll(close)

const people = { player: await signIn('player'), staff: await signIn('staff') }
let done = 0
beforeEach(() => {
  done = 0
})
/** As a hosted service calls them. */
const send = once(async (request) => {
  const { refused, long } = await readJson(request)
  // The pause keeps a call running long enough for others with its key to arrive meanwhile.
  await setTimeout(100)
  // Counted before any refusal, so refused calls show in the number too.
  done++
  if (refused === 'thrown') throw Object.assign(new Error('Мест нет'), { code: 'P0001' })
  return refused ? refuse(429, 'Позже') : reply({ done, long: long && 'a'.repeat(30_000_000) })
})
async function call(key: string, body = {}, who: keyof typeof people = 'player') {
  const { data } = await people[who].auth.getSession()
  const headers = {
    'idempotency-key': key,
    authorization: `Bearer ${data.session?.access_token}`,
  }
  const request = new Request('http://here/functions/v1/send', {
    method: 'POST',
    headers,
    body: JSON.stringify(body),
  })
  const answer = await send(request)
  return [answer.status, await answer.json()]
}

it('calls a function once for each key and account, and waits for its answer', async () => {
  const key = randomUUID()
  const answers = await Promise.all([call(key), call(key), call(key, {}, 'staff'), call(key, { other: 1 })])
  // The two equal calls share one run; another account or another body under the same key makes a
  // run of its own, hence 3 for four calls.
  expect(done).toBe(3)
  expect(answers[0]).toEqual(answers[1])
  expect(await call(key)).toEqual(answers[0])
  await Promise.all([call(randomUUID()), call(randomUUID())])
  expect(done).toBe(5)
})

it('judges anew what was refused, in the words of whoever refused it', async () => {
  const key = randomUUID()
  const refusals = [
    ['Позже', [429, { success: false, error: 'Позже' }]],
    ['thrown', [400, { success: false, error: 'Мест нет' }]],
  ] as const
  for (const [refused, answer] of refusals)
    expect([await call(key, { refused }), await call(key, { refused })]).toEqual([answer, answer])
  // Two kinds of refusal, each sent twice, give four runs: a refusal isn't kept as the answer to a
  // key.
  expect(done).toBe(4)
})

it('does nothing again of which only the answer is missing', async () => {
  const [long, lost] = [randomUUID(), randomUUID()]
  expect((await call(long, { long: true }))[0]).toBe(200)
  // The answer of 30 million characters isn't repeated, but the work isn't either: the caller
  // learns that it is done.
  expect(await call(long, { long: true })).toEqual([425, { code: 'PT425', message: 'Это уже сделано' }])

  const dying = call(lost)
  // Waits until the call is on record as running; changing its time earlier would find no row.
  await vi.waitFor(async () =>
    expect((await database.run('select from app.done_requests where ends_by > now()')).affected).toBe(1),
  )
  // As the next server finds it.
  await database.run('update app.done_requests set ends_by = now() where ends_by > now()')
  // The first call seems to have broken off, and nobody can tell how far it got, so the repeat
  // gets a conflict and no second run.
  expect((await call(lost))[1]).toMatchObject({ code: 'PT409' })
  await dying
  // One run for the long answer and one for this key make 2. Once the first call has ended after
  // all, its answer is given to repeats.
  expect(await call(lost)).toEqual([200, { done: 2 }])
})

/*
 * Checks that a write sent repeatedly under one idempotency key happens once, and what the repeats
 * get for an answer. The first three tests go through the REST interface, the last calls the
 * database's own check directly. They share one backend and the table `notes`, whose rows show how
 * often a write really took place. It is emptied before each test, but a constraint that the
 * second test drops stays away for those after it.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { startTestBackend } from '../testing.ts'

const { ask, tokens, accounts, database, close } = await startTestBackend()
afterAll(close)
// The sleep in `note` keeps the first call busy while its repeats arrive. `get_notes` writes
// despite its name, so that its count gives away whether it ran again.
await database.script(`
  create table notes (id int generated always as identity primary key, text text check (text <> 'wrong'), writer uuid default auth.uid());
  create function note(text text) returns setof notes language sql as 'insert into notes (text) select $1 from pg_sleep(0.2) returning *';
  create function get_notes(text text) returns bigint language sql as 'insert into notes (text) values ($1); select count(*) from notes';
  create function note_long(size int) returns text language sql as 'insert into notes (text) values (''long''); select repeat(''a'', size)';
  grant all on notes to anon, authenticated;`)
beforeEach(() => database.run('truncate notes restart identity'))

type Who = 'player' | 'staff' | null
const answerOf = async (response: Response) => [response.status, await response.text()] as const
async function send(key: string, path: string, body: unknown, who: Who = 'player', init: RequestInit = {}) {
  // The random number is meant to give each sending a token of its own, so that a repeat has to be
  // known by its account and not by the token's text.
  const token = who && (await tokens.sign({ sub: accounts[who] }, 60 + Math.random() * 1000))
  // The merged headers are put in after `init` is spread below; otherwise the headers of `init`
  // would replace them and the key would be lost.
  const headers = { 'content-type': 'application/json', 'idempotency-key': key, ...init.headers }
  return answerOf(
    await ask(`rest/v1/${path}`, {
      method: 'POST',
      body: JSON.stringify(body),
      ...init,
      headers: { ...headers, ...(token && { authorization: `Bearer ${token}` }) },
    }),
  )
}
const texts = async () =>
  (await database.run('select text from notes order by id')).rows.map((row) => row.text)

it('does once what comes several times under a key, and answers each time with the first answer', async () => {
  const wanted = { headers: { prefer: 'return=representation' } }
  const single = { headers: { prefer: 'return=representation', accept: 'application/vnd.pgrst.object+json' } }
  // The order matters: the last two change rows that the first two wrote. Run a second time, they
  // would find no row and answer with an empty list, so equal answers show that the first one was
  // kept.
  const all: [string, unknown, RequestInit?][] = [
    ['rpc/note', { text: 'a' }],
    ['notes?select=id,text', { text: 'b' }, wanted],
    ['notes', [{ text: 'c' }, { text: 'd' }]],
    ['notes?select=id', { text: 'e' }, single],
    ['notes?text=eq.a', { text: 'A' }, { method: 'PATCH', ...wanted }],
    ['notes?text=eq.b', undefined, { method: 'DELETE', ...wanted }],
  ]
  for (const [path, body, init] of all) {
    const key = randomUUID()
    // Three overlap and a fourth comes when they are done, which covers both waiting for an answer
    // and finding it.
    const together = await Promise.all([1, 2, 3].map(() => send(key, path, body, 'player', init)))
    const later = await send(key, path, body, 'player', init)
    expect(together).toEqual([later, later, later])
    // Equal answers alone could also be equal failures.
    expect(later[0]).toBeLessThan(300)
  }
  expect(await texts()).toEqual(['A', 'c', 'd', 'e'])
})

it('takes a key for one account and one request, and judges anew what was refused', async () => {
  const key = randomUUID()
  const write = (text: string, who?: Who, path = 'notes') => send(key, path, { text }, who)
  // The key is the same in all four, but the text or the account differs, so each writes its row.
  expect(await Promise.all([write('a'), write('b'), write('a', 'staff'), write('a', null)])).toEqual(
    Array(4).fill([201, '']),
  )
  await write('a', 'player', 'notes?select=id')
  expect((await texts()).sort()).toEqual(['a', 'a', 'a', 'a', 'b'])

  // The refusal must not be kept under the key: once the constraint is gone, the same request goes
  // through, and its two sendings add one row to the five.
  expect((await write('wrong'))[0]).toBe(400)
  await database.run('alter table notes drop constraint notes_text_check')
  expect(await Promise.all([write('wrong'), write('wrong')])).toEqual(Array(2).fill([201, '']))
  expect(await texts()).toHaveLength(6)
  // What only reads tells how it is now.
  expect([await write('c', 'player', 'rpc/get_notes'), await write('c', 'player', 'rpc/get_notes')]).toEqual([
    [200, '7'],
    [200, '8'],
  ])
})

it('says only that it is done where the account has had many long answers', async () => {
  const twice = async (size: number) => {
    const key = randomUUID()
    await send(key, 'rpc/note_long', { size })
    const [status, body] = await send(key, 'rpc/note_long', { size })
    return status === 425 ? JSON.parse(body).code : status
  }
  expect([await twice(7_000_000), await twice(7_000_000)]).toEqual([200, 200])
  // Two answers of 7 million letters are still repeated, a third is not, though a short one is.
  // The calls run one after another, since each depends on what was kept before it.
  expect([await twice(7_000_000), await twice(100)]).toEqual(['PT425', 200])
  // One row for each of the four keys: even a repeat that got 425 wrote nothing.
  expect(await texts()).toHaveLength(4)
})

it('refuses a repeated request on a hosted backend, which asks this before each', async () => {
  const request = (account: string, key: string | null, path = '/notes', reads = false) =>
    database
      .transaction(
        async (run) => {
          if (reads) await run('set transaction read only')
          // The settings last until the end of the transaction, so the check has to run in the
          // same one.
          const settings = { method: 'POST', path, headers: JSON.stringify({ 'idempotency-key': key }) }
          for (const [name, value] of Object.entries(settings))
            await run('select set_config($1, $2, true)', [`request.${name}`, value])
          await run('select requests.know_repeated()')
        },
        { role: 'authenticated', claims: { sub: account } },
      )
      .then(
        () => 'taken',
        ({ code }) => code,
      )
  const [own, other] = [accounts.player, accounts.staff]
  const tried = [request(own, 'a'), request(own, 'a')]
  // Either of the two may come first, hence the sorting.
  expect((await Promise.all(tried)).sort()).toEqual(['PT425', 'taken'])
  // These rely on `a` having been taken for `/notes` just before. The first three differ from it
  // in account, key or path; the rest have no key or only read, and pass even when repeated.
  const others: Parameters<typeof request>[] = [
    [other, 'a'],
    [own, 'b'],
    [own, 'a', '/rpc/note'],
    [own, null],
    [own, null],
    [own, 'a', '/notes', true],
    [own, 'a', '/rpc/get_notes'],
    [own, 'a', '/rpc/get_notes'],
  ]
  for (const one of others) expect(await request(...one), one.join(' ')).toBe('taken')
})

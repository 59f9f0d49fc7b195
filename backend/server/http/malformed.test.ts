/*
 * Sends damaged requests to a running test backend and checks that it neither fails nor stalls.
 * The first test draws sound requests, spoils paths and bodies by a seeded generator and sends
 * them from sixteen loops at once. The second sends them one after another with a single sign
 * repeated thousands of times, and looks at the time alone. Both go through `ask`, which reports a
 * broken connection as status 0 instead of throwing.
 */
import { Agent, request } from 'node:http'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { startTestBackend, type TestBackend } from '../testing.ts'

/** Requests as the client sends them; each is then spoilt in some way. */
const sound: [method: string, path: string, body?: string][] = [
  [
    'GET',
    'rest/v1/tournaments?select=id,name,club:clans!inner(id,name)&club.name=ilike.*a*&order=start_time.desc.nullslast&limit=20&offset=1',
  ],
  [
    'GET',
    'rest/v1/players?select=id::text,elo_rating&or=(name.eq."a, b",and(elo_rating.gte.1000,name.not.is.null))&id=in.(00000000-0000-4000-8000-000000002001)',
  ],
  [
    'HEAD',
    'rest/v1/tournament_registrations?select=id,players(name)&players.name=like.a%25&order=players(name)',
  ],
  ['GET', 'rest/v1/rpc/get_user_profile?user_id_param=00000000-0000-4000-8000-000000001001'],
  ['POST', 'rest/v1/rpc/create_player_safe', '{"player_name":"a","initial_elo":1000}'],
  [
    'POST',
    'rest/v1/clans?on_conflict=id&columns=name,settings&select=id',
    '[{"name":"a","settings":{"a":[1]}}]',
  ],
  [
    'PATCH',
    'rest/v1/players?id=eq.00000000-0000-4000-8000-000000002001&select=id',
    '{"name":"b","phone":null}',
  ],
  ['DELETE', 'rest/v1/players?id=eq.00000000-0000-4000-8000-000000002009'],
  ['POST', 'auth/v1/token?grant_type=password', '{"email":"player@test.local","password":"test"}'],
  ['POST', 'auth/v1/token?grant_type=refresh_token', '{"refresh_token":"abc"}'],
  [
    'POST',
    'auth/v1/signup?redirect_to=http://localhost/a',
    '{"email":"new@test.local","password":"secret","data":{"a":1}}',
  ],
  ['PUT', 'auth/v1/user', '{"data":{"name":"a"}}'],
  ['GET', 'auth/v1/verify?token=abc&type=recovery&redirect_to=http://localhost/'],
  [
    'POST',
    'storage/v1/object/list/gallery',
    '{"prefix":"a","limit":10,"offset":0,"sortBy":{"column":"name","order":"asc"}}',
  ],
  ['GET', 'storage/v1/object/public/gallery/a/b.png?download=a'],
  ['POST', 'storage/v1/object/gallery/a.png', 'picture'],
  ['POST', 'functions/v1/get-bot-info', '{"club_id":"00000000-0000-4000-8000-000000002001"}'],
  ['POST', 'functions/v1/calculate-elo', '{"tournament_id":"00000000-0000-4000-8000-000000002001"}'],
  [
    'POST',
    'realtime/v1/api/broadcast',
    '{"messages":[{"topic":"a","event":"b","payload":{},"private":true}]}',
  ],
]

/**
 * Spread into single signs, each of which is as likely to be drawn as a longer piece.
 */
const splinters = [
  ...`()[]{}.,:;!*%"'\\/&=?<>|~^$#@-+ `,
  ...[
    '->>',
    '->',
    '::',
    'not.',
    'eq.',
    'in.(',
    'and=(',
    'or=(',
    'is.null',
    '!inner',
    'count()',
    'limit=-1',
    'offset=99999999999999999999',
  ],
  ...[
    '%00',
    '%',
    '%E0%A4',
    '%F0%9F%98%80',
    'ж',
    '\u0000',
    '\\u0000',
    'null',
    '1e999',
    '-0',
    '{"a":',
    '[[[[',
    'NaN',
    'a'.repeat(3000),
  ],
  ...[
    'select=*',
    'order=id',
    'on_conflict=',
    'columns=',
    '__proto__',
    'constructor',
    '%2e%2e/',
    '//',
    'public.',
    '$1',
    '--',
  ],
]
const headers: Record<string, string>[] = [
  {},
  { accept: 'text/csv' },
  { accept: 'application/vnd.pgrst.object+json' },
  { prefer: 'return=representation,count=exact' },
  { prefer: 'resolution=merge-duplicates,missing=default,return=representation' },
  { prefer: 'handling=strict,max-affected=0' },
  { range: '5-1' },
  { 'content-type': 'text/plain' },
  { 'content-type': 'multipart/form-data; boundary=x' },
  { host: 'a b' },
]

/** The same numbers each time, so a request that fails can be found again. */
function createChance(seed: number) {
  let state = seed
  const next = () => {
    // The step is odd, so the state takes all 2^32 values before one comes again; `| 0` keeps it
    // within 32 bits.
    state = (state + 0x9e3779b9) | 0
    // `Math.imul` keeps the low 32 bits exact, where an ordinary product would be rounded beyond
    // 2^53.
    let mixed = Math.imul(state ^ (state >>> 16), 0x21f0aaad)
    mixed = Math.imul(mixed ^ (mixed >>> 15), 0x735a2d97)
    // `>>> 0` makes the number unsigned, so the result is at least 0 and below 1, and `pick` never
    // reaches past the end of a list.
    return ((mixed ^ (mixed >>> 15)) >>> 0) / 2 ** 32
  }
  return {
    below: (most: number) => Math.floor(next() * most),
    pick: <T>(all: T[]) => all[Math.floor(next() * all.length)] as T,
  }
}

/**
 * One sequence for the whole file: another seed, an added draw or a longer list changes the
 * requests that follow.
 */
const chance = createChance(7)
const STALLED_MS = 10_000

/**
 * Replaces up to 11 signs at a random place with a splinter, with nothing, or with themselves
 * twice. For `abcdef` with `at` 2 and `to` 4 that gives `ab->ef`, `abef` or `abcdcdef`. At the
 * very end of the text `to` equals `at`, so only a splinter changes anything.
 */
function spoil(text: string): string {
  const at = chance.below(text.length + 1)
  const to = at + chance.below(Math.min(12, text.length - at + 1))
  const middle = [chance.pick(splinters), '', text.slice(at, to).repeat(2)][chance.below(3)]
  return text.slice(0, at) + middle + text.slice(to)
}

const spoilTimes = (text: string, times: number): string =>
  times ? spoilTimes(spoil(text), times - 1) : text

let kit: TestBackend
/**
 * As many sockets as the first test has loops, so no request waits for a free one and adds that to
 * its time.
 */
const agent = new Agent({ keepAlive: true, maxSockets: 16 })
beforeAll(async () => {
  kit = await startTestBackend()
})
afterAll(async () => {
  agent.destroy()
  await kit.close()
})

function ask(method: string, path: string, more: Record<string, string>, body?: string) {
  const { hostname, port } = new URL(kit.url)
  return new Promise<number>((done) => {
    const sent = request({ agent, hostname, port, method, path, headers: more }, (answer) => {
      // The body must be read off, or `end` would not come and the socket would not be free for
      // the next request.
      answer.resume().on('end', () => done(answer.statusCode ?? 0))
    })
    sent.on('error', () => done(0))
    sent.end(body)
  })
}

// `MALFORMED_REQUESTS=12000` asks for more of them.
it('answers thousands of malformed requests without a fault of its own', async () => {
  for (const way of ['error', 'info'] as const) vi.spyOn(console, way).mockImplementation(() => {})
  const tokens = await Promise.all(
    (['player', 'admin'] as const).map((member) => kit.tokens.sign({ sub: kit.accounts[member] }, 3600)),
  )
  const faults: unknown[] = []
  // All draws happen before the first `await`, so the nth request has the same path and body in
  // each run, whichever loop sends it.
  async function askOnce() {
    const [method, path, body] = chance.pick(sound)
    // `encodeURI` makes spaces and `ж` fit for an address but also turns `%` into `%25`. Turning
    // that back lets broken sequences such as `%E0%A4` arrive as they are, and `a%25` stays
    // `a%25`.
    const spoilt = encodeURI(spoilTimes(path, chance.below(4))).replaceAll('%25', '%')
    const content = body === undefined ? undefined : spoilTimes(body, chance.below(3))
    const more = {
      apikey: kit.settings.backendAnonKey,
      authorization: `Bearer ${chance.pick([...tokens, kit.settings.backendAnonKey])}`,
      ...chance.pick(headers),
    }
    const startedAt = performance.now()
    const status = await ask(method, `/${spoilt}`, more, content)
    const took = Math.round(performance.now() - startedAt)
    // Refusals below 500 are the expected answers. What is kept is enough to send the request
    // again.
    if (status >= 500 || status === 0 || took > STALLED_MS)
      faults.push({ status, took, method, spoilt, content, more })
  }
  let left = Number(process.env.MALFORMED_REQUESTS ?? 2000)
  await Promise.all(
    Array.from({ length: 16 }, async () => {
      // The loops share the counter. Nothing waits between the test and the decrement, so exactly
      // `left` requests are sent.
      while (left-- > 0) await askOnce()
    }),
  )
  expect(faults).toEqual([])
})

it('is kept busy by no sign that is repeated thousands of times', async () => {
  const headers = {
    apikey: kit.settings.backendAnonKey,
    authorization: `Bearer ${await kit.tokens.sign({ sub: kit.accounts.player }, 3600)}`,
  }
  const slow: unknown[] = []
  for (const [method, path, body] of [...sound, ['GET', 'news?club=a'] as const])
    for (const sign of [' ', '.', '/', ',', '-', '1', '=']) {
      // A long run closed by a different sign makes a pattern with overlapping repeats try many
      // ways to divide it before it gives up. Addresses get only 4000 signs: a space becomes
      // `%20`, so 12,000 characters, still within the front door's 32 KB for headers.
      const long = (times: number) => `a@${sign.repeat(times)}@`
      const startedAt = performance.now()
      // With a body, the first string value straight after a colon is replaced; `picture` has none
      // and goes unchanged. Without one, the run is put in after the last `/` or `=`, so
      // `news?club=a` becomes `news?club=`, the run, then `a`.
      if (body) await ask(method, `/${path}`, headers, body.replace(/(?<=:)"[^"]*"/, `"${long(60_000)}"`))
      else await ask(method, `/${encodeURI(path.replace(/(?<=[/=])(?=[^/=]*$)/, long(4000)))}`, headers)
      const took = Math.round(performance.now() - startedAt)
      if (took > 2000) slow.push({ method, path, sign, took })
    }
  expect(slow).toEqual([])
})

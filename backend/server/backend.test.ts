/*
 * Runs the backend as a whole against a real database, and the static file server against a small
 * made-up build in a temporary folder. The tests share one `kit`, so rows that one writes are
 * there for the next. Order matters therefore: the operator's own names are stored only after the
 * test that expects the titles used without them.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startBackend } from './backend.ts'
import { createStaticFiles } from './http/static-files.ts'
import { readSettings } from './settings.ts'
import { startTestBackend, type TestBackend } from './testing.ts'

let kit: TestBackend
let folder: string
beforeAll(async () => {
  kit = await startTestBackend()
  folder = await mkdtemp(join(tmpdir(), 'tavrello-site-'))
  await mkdir(join(folder, 'dist/built'), { recursive: true })
  // Lies beside `dist`, not in it: the paths below that climb out of the folder aim at this file.
  await writeFile(join(folder, 'secret.txt'), 'secret')
  await writeFile(join(folder, 'dist/index.html'), '<html><head></head></html>')
  await writeFile(join(folder, 'dist/manifest.json'), '{"name": "", "lang": "ru"}')
  await writeFile(join(folder, 'dist/built/page-1a2b.js'), 'start()')
  // A chain of imports: the landing page needs `_shared`, which needs `index.html`. The test of
  // preloaded files follows it.
  const manifest = {
    'index.html': { file: 'start.js' },
    _shared: { file: 'shared.js', imports: ['index.html'] },
    'src/marketing/PlatformLanding.tsx': { file: 'landing.js', css: ['landing.css'], imports: ['_shared'] },
  }
  await mkdir(join(folder, 'dist/.vite'))
  await writeFile(join(folder, 'dist/.vite/manifest.json'), JSON.stringify(manifest))
})
afterAll(async () => {
  await kit.close()
  await rm(folder, { recursive: true, force: true })
})

it('tells a caller with a bad token so, and takes none for an anonymous one', async () => {
  // A lifetime of -10 seconds, so the token is correctly signed but has expired before it is sent.
  const expired = await kit.tokens.sign({ sub: kit.accounts.player }, -10)
  const ask = (authorization?: string) =>
    kit.ask('rest/v1/clans?select=id', { headers: authorization ? { authorization } : {} })
  // The last one has another ending, so its signature no longer fits what it signs.
  for (const token of [expired, 'nonsense', `${expired.slice(0, -3)}abc`]) {
    const answer = await ask(`Bearer ${token}`)
    expect([answer.status, await answer.json()]).toMatchObject([401, { code: 'PGRST301' }])
  }
  expect((await ask()).status).toBe(200)
  expect((await ask(`Bearer ${kit.settings.backendAnonKey}`)).status).toBe(200)
  // A plain `fetch` brings no key at all, which is refused, unlike the anonymous key above.
  expect((await fetch(`${kit.url}/rest/v1/clans?select=id`)).status).toBe(401)
})

it('compresses what is worth it', async () => {
  await kit.database.run(`insert into players (name) select 'Игрок ' || n from generate_series(1, 100) n`)
  const ask = (limit: number) => kit.ask(`rest/v1/players?select=id,name&limit=${limit}`)
  const [few, many] = [await ask(2), await ask(100)]
  expect([few, many].map(({ headers }) => headers.get('content-encoding'))).toEqual([null, 'gzip'])
  // The header counts the compressed bytes, while `json()` below reads what `fetch` has already
  // unpacked.
  expect(Number(many.headers.get('content-length'))).toBeLessThan(4000)
  expect(await many.json()).toHaveLength(100)
})

it('answers nonsense without giving anything away', async () => {
  const body = Buffer.alloc(33 * 1024 * 1024)
  expect((await kit.ask('rest/v1/clans', { method: 'POST', body })).status).toBe(413)
  const { hostname, port } = new URL(kit.url)
  // Written to a bare socket, because `fetch` can't send a malformed request line. `Connection:
  // close` makes the server end the connection, without which `text(socket)` would go on waiting.
  for (const request of ['GET / HTTP/9.9', 'nonsense', `GET /${'a'.repeat(300_000)} HTTP/1.1`]) {
    const socket = connect(Number(port), hostname)
    socket.write(`${request}\r\nConnection: close\r\n\r\n`)
    const answer = await text(socket)
    expect(answer).toMatch(/^HTTP\/1.1 4\d\d/)
    // Neither paths of source files nor the text of an exception may reach the caller.
    expect(answer).not.toMatch(/node_modules|\.ts:|Error:/)
  }
})

it('refuses what would take long to read', async () => {
  const { data } = await (await kit.signIn('player')).auth.getSession()
  const headers = { authorization: `Bearer ${data.session?.access_token}` }
  // Small in bytes but costly to parse: 300,001 objects in about 900 KB, and arrays nested 10,000
  // deep in 20,000 characters.
  const bodies = {
    'rest/v1/players': `[${'{},'.repeat(300_000)}{}]`,
    'rest/v1/clans': '['.repeat(10_000) + ']'.repeat(10_000),
  }
  for (const [path, body] of Object.entries(bodies))
    expect((await kit.ask(path, { method: 'POST', headers, body })).status).toBe(413)
})

// In turn: a NUL character, which PostgreSQL can't store in text; a name that every plain object
// inherits, and so would be found by a careless lookup; a negative limit; a body that isn't the
// form its header promises; and a percent escape cut short, which `decodeURIComponent` throws on.
it.each([
  ['auth/v1/signup', '{"email":"a\\u0000@club.ru","password":"secret"}'],
  ['auth/v1/token?grant_type=constructor', '{}'],
  ['storage/v1/object/list/gallery', '{"limit":-1}'],
  ['storage/v1/object/gallery/avatars/1.png', 'no form'],
  ['realtime/v1/api/broadcast/%E0%A4%A/events/x', '{}'],
])('blames the request and not itself: %s %s', async (path, body) => {
  // Sent with every case. The auth service still reads such bodies as JSON, since it treats only
  // urlencoded forms differently.
  const headers = { 'content-type': 'multipart/form-data; boundary=x' }
  const { status } = await kit.ask(path, { method: 'POST', headers, body })
  expect(status).toBe(400)
})

it('hands out the application and nothing beside it', async () => {
  // The key would close the settings' script early if it were written into the page as it is, and
  // the count of closing tags below would then be three.
  const site = createStaticFiles({ ...readSettings(''), backendAnonKey: '</script>' }, join(folder, 'dist'))
  const ask = async (path: string, headers = {}) => {
    const { status, body, headers: given } = await site('GET', path, headers)
    return { status, body: Buffer.from(body ?? '').toString(), headers: given ?? {} }
  }
  // No file has this name, so the application's page answers, with the settings put into its head.
  const page = await ask('/club-admin')
  expect(page.body).toContain('<head><script>window.__TAVRELLO__={')
  // The settings' and the structured data's.
  expect(page.body.match(/<\/script>/g)).toHaveLength(2)
  expect(await ask('/built/page-1a2b.js')).toMatchObject({
    body: 'start()',
    headers: { 'cache-control': expect.stringContaining('immutable') },
  })
  expect((await ask('/club-admin', { 'if-none-match': page.headers.etag })).status).toBe(304)
  // A missing script must be a 404 and not the application's page, which a browser would try to
  // run. The others climb out of `dist` plainly, with encoded dots and with an encoded slash, or
  // hold a NUL character.
  for (const path of [
    '/built/gone-1a2b.js',
    '/../secret.txt',
    '/%2e%2e/secret.txt',
    '/..%2fsecret.txt',
    '/%00.txt',
  ]) {
    // The path stands in the compared pair so that a failure names it.
    expect([path, (await ask(path)).status]).toEqual([path, 404])
  }
  // However an address is drawn out, the page behind it is sought under its plain one.
  for (const path of ['//news/', '/\\news', `${'/'.repeat(9000)}news${'/'.repeat(9000)}`])
    expect(await ask(path)).toMatchObject({ status: 301, headers: { location: '/news' } })
})

it('names the files of the screen that an address opens, so that they come together with the start', async () => {
  const { body } = await createStaticFiles(kit.settings, join(folder, 'dist'))('GET', '/', {
    host: 'tavrello.ru',
  })
  const files = Buffer.from(body ?? '')
    .toString()
    .matchAll(/<link rel="(stylesheet|modulepreload)" crossorigin href="([^"]+)/g)
  // Dropping the whole match leaves `rel` and `href`. What is imported comes before its importer,
  // and `start.js`, reached through `_shared`, isn't listed.
  expect([...files].map(([, ...link]) => link.join(' '))).toEqual([
    'modulepreload /shared.js',
    'stylesheet /landing.css',
    'modulepreload /landing.js',
  ])
})

it('introduces each page by its own head, and says which pages are none', async () => {
  const { players, database } = kit
  // Unescaped, this name would end an attribute and open a tag wherever the head repeats it.
  await database.run(`update players set name = '"><b>Анна', avatar_url = 'poker-avatar-7' where id = $1`, [
    players.player,
  ])
  const site = createStaticFiles(kit.settings, join(folder, 'dist'))
  const ask = async (path: string, host = 'tavrello.ru') => {
    const { status, body } = await site('GET', path, { host })
    const page = Buffer.from(body ?? '').toString()
    const find = (pattern: RegExp) => pattern.exec(page)?.[1]
    return {
      status,
      page,
      title: find(/<title>([^<]*)/),
      robots: find(/name="robots" content="([^"]*)/),
      image: find(/property="og:image" content="([^"]*)/),
      canonical: find(/rel="canonical" href="([^"]*)/),
    }
  }
  expect(await ask(`/player/${players.player}`)).toMatchObject({
    status: 200,
    title: '&quot;&gt;&lt;b&gt;Анна — профиль игрока | Tavrello',
    image: 'http://tavrello.ru/assets/poker-avatar-7.png',
  })
  // The same path as the platform's front page: the host alone decides that the portal answers.
  expect(await ask('/', 'kortaro.ru')).toMatchObject({ status: 200, title: 'Кортаро — Агрегатор покера' })
  expect(await ask('/club-admin')).toMatchObject({ status: 200, robots: 'noindex, nofollow' })
  await database.run(`insert into cms_seo (page_slug, canonical_url) values ('blog', 'kortaro.ru/blog')`)
  expect(await ask('/blog', 'kortaro.ru')).toMatchObject({ canonical: 'https://kortaro.ru/blog' })
  for (const path of ['/player/00000000-0000-4000-8000-000000000000', '/club/nobody', '/no-such-page'])
    expect([path, (await ask(path)).status]).toEqual([path, 404])

  // Each field tries to break out of its place: the name closes the title, the markup closes its
  // script, and the icon's address is a script itself.
  await database.run(`
    with club as (insert into clans (name, subdomain, is_public) values ('</title>Туз', 'ace', true) returning id)
    insert into clan_seo (clan_id, meta_title, robots_directives, favicon_url, schema_markup)
      select id, 'Клуб Туз', 'noindex, follow', 'javascript:alert(1)', '{"name": "</script>"}' from club`)
  // Whatever the path, a club's subdomain shows the club, and its canonical address is the root.
  const club = await ask('/any/address', 'ace.tavrello.ru')
  expect(club).toMatchObject({
    status: 200,
    title: 'Клуб Туз',
    robots: 'noindex, follow',
    canonical: 'https://ace.tavrello.ru/',
  })
  expect(club.page).not.toContain('href="javascript:')
  // One more than on the application's page, for the served answers. The closing tag inside
  // `schema_markup` would make a fourth.
  expect(club.page.match(/<\/script>/g)).toHaveLength(3)
  // The pattern stops at the first `<`, so this also proves that the block holds none: with the
  // club's name unescaped, the JSON would be cut off and fail to parse.
  const answers = JSON.parse(/id="served-answers">([^<]*)/.exec(club.page)?.[1] ?? '')
  // The address lookup must give the id of the very club in the first answer.
  expect(answers).toEqual([
    [['club', expect.any(String), 'record'], expect.objectContaining({ name: '</title>Туз' })],
    [['club-domain', { p_subdomain: 'ace' }], answers[0][1].id],
  ])
  expect(club.page).toMatch(/rel="manifest" href="\/manifest.json\?club=/)
  expect(JSON.parse((await ask('/manifest.json', 'ace.tavrello.ru')).page)).toMatchObject({
    name: '</title>Туз',
    start_url: 'http://ace.tavrello.ru/',
  })
  // The portal leaves out a hidden club, though not at the club's own address below the portal's.
  await database.run('update clans set is_public = false')
  expect(await ask('/', 'ace.kortaro.ru')).toMatchObject({ status: 200, title: 'Клуб Туз' })
  expect((await ask(`/club/${answers[0][1].id}`, 'kortaro.ru')).status).toBe(404)
  expect((await ask('/', 'nobody.tavrello.ru')).status).toBe(404)

  expect((await ask('/robots.txt', 'ace.tavrello.ru')).page).toContain(
    'Sitemap: http://ace.tavrello.ru/sitemap.xml',
  )
  const listed = async (host: string) =>
    [...(await ask('/sitemap.xml', host)).page.matchAll(/<loc>(.*?)<\/loc>/g)].map(([, page]) => page)
  expect(await listed('kortaro.ru')).toEqual(
    expect.arrayContaining(['https://kortaro.ru/', 'https://kortaro.ru/blog']),
  )
  // The row for `blog` exists since the canonical address was stored above, hence the update on
  // conflict.
  await database.run(`insert into cms_seo (page_slug, robots_meta) values ('blog', 'noindex, follow')
    on conflict (page_slug) do update set robots_meta = excluded.robots_meta`)
  expect(await listed('kortaro.ru')).not.toContain('https://kortaro.ru/blog')
  // Being public isn't enough: the club still has `noindex, follow` from above, so its sitemap
  // stays empty until that changes too.
  await database.run('update clans set is_public = true')
  expect(await listed('ace.tavrello.ru')).toEqual([])
  await database.run(`update clan_seo set robots_directives = 'index, follow'`)
  expect(await listed('ace.tavrello.ru')).toEqual(['http://ace.tavrello.ru/'])
  // Nothing is expected to listen on port 1. A sitemap that can't be read must say "come back
  // later" and not pass for an empty one.
  const withoutBackend = createStaticFiles({ ...kit.settings, backendUrl: 'http://127.0.0.1:1' })
  expect(await withoutBackend('GET', '/sitemap.xml', { host: 'kortaro.ru' })).toMatchObject({
    status: 503,
    headers: { 'retry-after': expect.any(String) },
  })
})

it('calls platform and portal as their operator does: on pages, in the installed app and in letters', async () => {
  const name = 'Дом & <Ночь>'
  // The blanks around the portal's name must be gone wherever it appears.
  const stored = [
    { setting_key: 'site_title', setting_value: 'Платформа' },
    { setting_key: 'portal_title', setting_value: ` ${name} ` },
  ]
  await kit.clients.admin.from('cms_settings').insert(stored).throwOnError()
  const site = createStaticFiles(kit.settings, join(folder, 'dist'))
  const ask = async (path: string, host = 'kortaro.ru') =>
    Buffer.from((await site('GET', path, { host })).body ?? '').toString()
  // It is asked for every other second.
  await expect
    .poll(() => ask('/'), { timeout: 5000 })
    .toContain('<title>Дом &amp; &lt;Ночь&gt; — Агрегатор покера')
  for (const page of ['/', '/index.html'])
    expect(await ask(page)).toContain(
      '{"siteNames":{"platform":"Платформа","aggregator":"Дом & \\u003cНочь>"}',
    )
  // The manifest goes by the host, but the letter goes by the address to return to: both lead to
  // localhost, and only `mode=aggregator` tells the portal's from the platform's.
  for (const [host, here, called] of [
    ['kortaro.ru', 'http://localhost/auth?mode=aggregator', name],
    ['tavrello.ru', 'http://localhost/auth', 'Платформа'],
  ] as const) {
    expect(JSON.parse(await ask('/manifest.json', host))).toMatchObject({ name: called, lang: 'ru' })
    // A new address for each round, since a second sign-up with the first would meet an existing
    // account.
    const email = `new@${host}`
    const options = { emailRedirectTo: here }
    await kit.clients.visitor.auth.signUp({ email, password: 'secret', options })
    const { rows } = await kit.database.run('select body from outbox where recipient = $1', [email])
    // Compares the whole list, so exactly one letter may have gone out.
    expect(rows).toEqual([{ body: expect.stringContaining(`${called}: остался`) }])
  }
})

it('lets whoever is being answered have his answer when it ends', async () => {
  // Waits for advisory lock 1, so the test decides how long a request to it takes.
  await kit.database.script(`create function public.slow() returns text language sql as
    'select pg_advisory_xact_lock(1)::text'`)
  // A second backend on a free port, over the same database: closing it leaves the `kit` running
  // for the others.
  const backend = await startBackend({ ...kit, settings: { ...kit.settings, port: 0 } })
  const headers = { apikey: kit.settings.backendAnonKey }
  // Holds the lock until the callback returns, and the end of the transaction then lets `slow`
  // finish.
  const ended = await kit.database.transaction(async (run) => {
    await run('select pg_advisory_xact_lock(1)')
    const slow = fetch(`${backend.url}/rest/v1/rpc/slow`, { method: 'POST', headers })
    // `pg_locks` covers the whole database server, so the query keeps to this database.
    const waiting = `select from pg_locks join pg_database on pg_database.oid = database
      where locktype = 'advisory' and not granted and datname = current_database()`
    // Closing before the request has reached the database would prove nothing, so this waits until
    // it is seen queuing for the lock.
    await expect.poll(async () => (await run(waiting)).rows).toHaveLength(1)
    // Not awaited here: closing waits for the slow answer, which waits for the lock held by this
    // very transaction.
    const closed = backend.close()
    expect((await fetch(`${backend.url}/rest/v1/clans`, { headers })).status).toBe(503)
    // Wrapped in an object, because an async function that returns a bare promise waits for it,
    // and the lock would then never be released.
    return { slow, closed }
  })
  expect((await ended.slow).status).toBe(200)
  await ended.closed
})

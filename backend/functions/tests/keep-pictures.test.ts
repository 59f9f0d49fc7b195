/*
 * Checks how `keep-pictures` copies outside pictures into the gallery and how it later removes
 * stored files that nothing shows. Called with an address, the function copies that one picture;
 * called without one by the service client, it makes a pass over the database. The tests set up
 * rows, run a pass, then read either the rewritten addresses or whether the files can still be
 * fetched. They share one backend, so rows and counts left by one test are there for the next.
 */
import { readFile } from 'node:fs/promises'
import { afterAll, expect, it, vi } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const content = await readFile('public/demo/hall.jpg')
// Vitest lifts this call above the imports, so `content` may be used only inside `readOutside`,
// which runs later. A path that starts with `/photo` gives the picture, and any other gives a page
// of HTML.
vi.mock('../shared/outside.ts', () => ({
  readOutside: async ({ pathname }: URL) =>
    pathname.startsWith('/photo')
      ? { type: 'image/jpeg', content }
      : { type: 'text/html', content: Buffer.from('<p>') },
}))

const { clients, database, players, signIn, url, close } = await startTestBackend()
afterAll(close)
vi.spyOn(console, 'warn').mockImplementation(() => {})
const player = await signIn('player')

const KEPT = /^\/storage\/v1\/object\/public\/gallery\/outside\/[\da-f]{32}\.jpg$/

it('stores a copy of the picture whose address somebody types', async () => {
  // Returns the new address or the text of the error, so both outcomes can be compared the same
  // way.
  const keep = async (address: string, by = player) => {
    const { data, error } = await by.functions.invoke('keep-pictures', { body: { address } })
    return error ? (await error.context.json()).error : data.address
  }
  const kept = await keep('https://elsewhere.example/photo')
  expect(kept).toMatch(KEPT)
  expect((await (await fetch(url + kept)).arrayBuffer()).byteLength).toBe(content.byteLength)
  // Another address with the same bytes leads to the same copy. The next test relies on this too:
  // `photo` and `photo-2` end up as one address.
  expect(await keep('https://elsewhere.example/photo?again')).toBe(kept)
  expect(await keep('https://elsewhere.example/page')).toMatch(/нет изображения/)
  expect(await keep('https://elsewhere.example/photo', clients.visitor)).toMatch(/Войдите/)

  // Nobody puts another picture where a copy will lie, or lies already.
  const files = player.storage.from('gallery')
  const other = { contentType: 'image/jpeg', upsert: true }
  expect((await files.upload('outside/known.jpg', content, other)).error).not.toBeNull()
  // Storage reports what it removed, so a forbidden removal shows as an empty list and not as an
  // error.
  expect((await files.remove([kept.replace(/.*gallery\//, '')])).data).toEqual([])
})

it('replaces what other servers would show, wherever it stands, and leaves links alone', async () => {
  const photo = 'https://t.me/photo'
  const link = 'https://t.me/community'
  // One picture stands in double quotes and one in single quotes, and the link is on the same host
  // as both. Only the `src` values may change.
  const html = `<a href="${link}">Мы</a><img src="${photo}"><img src='${photo}-2'>`
  await database.run('update players set avatar_url = $1 where id = $2', [photo, players.player])
  // This avatar leads to HTML, so it is not copied and is missing from the count of two below.
  await database.run('update players set avatar_url = $1 where id = $2', [`${link}/page`, players.staff])
  // Inside the JSON the quotes of the HTML are escaped, so the replacement has to work there as
  // well and leave JSON that still parses.
  await database.run(
    `insert into cms_content (page_slug, content_key, content_value) values ('about', 'text', $1), ('blog', 'posts', $2)`,
    [html, JSON.stringify([{ image: photo, content: html }], null, 1)],
  )
  const step = () => clients.service.functions.invoke('keep-pictures')
  expect((await step()).data).toEqual({ kept: 2 })
  expect((await step()).data).toEqual({ kept: 0 })
  // The player comes first, then `about`, then `blog`; the indexes 0, 1 and 2 below depend on that
  // order.
  const { rows } = await database.run<{ text: string }>(
    `select avatar_url as text from players where id = $1 union all
     (select content_value from cms_content where page_slug in ('about', 'blog') order by page_slug)`,
    [players.player],
  )
  expect(rows[0]?.text).toMatch(KEPT)
  // A string pattern replaces the first match only, which is enough because each picture stands
  // once in `html`.
  const shown = html.replace(`${photo}-2`, String(rows[0]?.text)).replace(photo, String(rows[0]?.text))
  expect(rows[1]?.text).toBe(shown)
  expect(JSON.parse(String(rows[2]?.text))).toEqual([{ image: rows[0]?.text, content: shown }])

  // Nobody's dead addresses keep others' pictures waiting.
  const club = await database.foundClub('Мёртвый')
  // All 500 addresses lead to HTML. After one pass has met them, a new picture must still get its
  // turn in the next.
  await database.run(
    `insert into club_content (clan_id, content_type, content_key, content_value)
       select $1, 'gallery', 'photo_' || nth, 'https://t.me/page?' || nth from generate_series(1, 500) as nth`,
    [club],
  )
  await step()
  await database.run('update players set avatar_url = $1 where id = $2', [`${photo}-4`, players.player])
  expect((await step()).data).toEqual({ kept: 1 })

  // Uses up the day's count for copies, so the picture assigned next stays where it is and the
  // pass keeps none.
  await database.run(`select app.count_spent('copies of', '1 day', 1000000000)`)
  await database.run('update players set avatar_url = $1 where id = $2', [`${photo}-3`, players.player])
  expect((await step()).data).toEqual({ kept: 0 })
})

it('removes a player’s picture once nobody shows it: he has another one, or is gone', async () => {
  const files = player.storage.from('gallery')
  const store = async (name: string) => {
    await files.upload(`avatars/${name}.jpg`, content, { contentType: 'image/jpeg' })
    return `/storage/v1/object/public/gallery/avatars/${name}.jpg`
  }
  // `first` is about to be replaced, `second` is worn by one player, and `shared` by two.
  const [first, second, shared] = [await store('first'), await store('second'), await store('shared')]
  const wear = (picture: string, id: string) =>
    database.run('update players set avatar_url = $1 where id = $2', [picture, id])
  await wear(first, players.player)
  // The query after the name must not hide that the file is in use: `second` has to outlast the
  // first pass.
  await wear(`${second}?t=1`, players.player)
  await wear(shared, players.owner)
  await wear(shared, players.staff)
  const step = () => clients.service.functions.invoke('keep-pictures')
  const readable = () =>
    Promise.all([first, second, shared].map(async (address) => (await fetch(url + address)).ok))
  await step()
  expect(await readable()).toEqual([false, true, true])
  // `second` loses its only wearer here, while `shared` is still worn by the owner and so has to
  // stay.
  await database.run('delete from players where id = any ($1)', [[players.player, players.staff]])
  await step()
  expect(await readable()).toEqual([false, false, true])
})

it('removes what a club has shown, once that can no longer be taken back, and what it stored and never chose', async () => {
  const club = await database.foundClub('Витрина')
  const store = async (name: string) => {
    const options = { contentType: 'image/jpeg' }
    await clients.service.storage.from('club-pwa-icons').upload(`${club}/${name}.jpg`, content, options)
    return `/storage/v1/object/public/club-pwa-icons/${club}/${name}.jpg`
  }
  const [logo, photo, unchosen] = [await store('logo'), await store('photo'), await store('unchosen')]
  // The logo is kept as a full URL and the photo as a bare path; both forms count as showing the
  // file.
  await database.run('update clans set logo_url = $1 where id = $2', [`${url}${logo}`, club])
  await database.run(
    `insert into club_content (clan_id, content_type, content_key, content_value) values ($1, 'gallery', 'photo_1', $2)`,
    [club, photo],
  )
  // Runs a pass before looking, so each expectation describes the state after one more pass.
  const readable = async () => {
    await clients.service.functions.invoke('keep-pictures')
    return Promise.all([logo, photo, unchosen].map(async (address) => (await fetch(url + address)).ok))
  }
  // Lets time go by in the database: removals fall due ten minutes sooner, files become 13 hours
  // older, and the notes of chosen files are dropped. The photo goes after one such step. The
  // unchosen file is still there at 13 hours and gone at 26.
  const pass = () =>
    database.script(`update app.former_files set due_at = due_at - interval '10 minutes'; delete from app.chosen_files;
      update storage.objects set created_at = created_at - interval '13 hours'`)
  await database.run('delete from club_content where clan_id = $1', [club])
  expect(await readable()).toEqual([true, true, true])
  await pass()
  expect(await readable()).toEqual([true, false, true])
  await pass()
  expect(await readable()).toEqual([true, false, false])
  await database.run('delete from clans where id = $1', [club])
  await pass()
  expect(await readable()).toEqual([false, false, false])
})

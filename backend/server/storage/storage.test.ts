/*
 * Uploads, reads, lists and removes files through the clients of a running backend, and checks
 * both the answers and what lies in the `files` folder of its data directory. The tests share one
 * backend, one database and one club, so what one test stores is still there for the next. Where a
 * restart matters, a second storage service is created over the same database and folder while the
 * backend keeps running.
 */
import { readdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { startTestBackend, type TestBackend } from '../testing.ts'
import { createStorageService } from './service.ts'

/**
 * Sixteen bytes, as many as `measure` gathers for `findType` when a file comes in one piece.
 */
const PNG = Buffer.from('89504e470d0a1a0a0000000d49484452', 'hex')
const DOCX = Buffer.from('504b0304140006000800', 'hex')

let kit: TestBackend
let club: string

beforeAll(async () => {
  kit = await startTestBackend()
  // The club's head is `players.owner` by default, which is why the owner's client may add legal
  // documents below.
  club = await kit.database.foundClub('Покерный')
  await kit.database.run(`insert into club_staff (clan_id, player_id, role) values ($1, $2, 'vovivudu')`, [
    club,
    kit.players.staff,
  ])
})
afterAll(() => kit.close())

it('takes from each what he may put there, and only what the bucket is for', async () => {
  const image = (content: BlobPart = PNG) => new Blob([content], { type: 'image/png' })
  // 5 MiB and 16 bytes. The staff member is refused it with the message of the row rules, while
  // the admin may store it in the same bucket, so the limit depends on who asks.
  const large = image(Buffer.concat([PNG, Buffer.alloc(5_242_880)]))
  const denied = 'new row violates row-level security policy'
  // Who, bucket, path, file and the expected message, where undefined means stored. The order
  // counts: the second case is refused only because the first has filled its path. The page is
  // sent as image/png but refused as application/octet-stream, since the type is judged by the
  // content.
  const cases: [keyof TestBackend['clients'], string, string, Blob, string | undefined][] = [
    ['player', 'gallery', 'avatars/player-1.png', image(), undefined],
    ['player', 'gallery', 'avatars/player-1.png', image(), 'The resource already exists'],
    ['visitor', 'gallery', 'avatars/visitor-1.png', image(), denied],
    ['player', 'gallery', 'about/hero/1.png', image(), denied],
    ['player', 'gallery', 'tournament-backgrounds/1.png', image(), denied],
    ['staff', 'gallery', 'tournament-backgrounds/1.png', image(), undefined],
    ['staff', 'gallery', 'tournament-backgrounds/2.png', large, denied],
    ['admin', 'gallery', 'gallery/1.png', large, undefined],
    ['staff', 'club-pwa-icons', `${club}/desktop-banner.png`, image(), undefined],
    ['player', 'club-pwa-icons', `${club}/icon.png`, image(), denied],
    ['owner', 'legal-docs', `${club}/privacy_policy/1.docx`, new Blob([DOCX]), undefined],
    ['admin', 'gallery', 'gallery/игра.png', image(), 'Invalid key: gallery/игра.png'],
    ['staff', 'legal-docs', `${club}/privacy_policy/2.docx`, new Blob([DOCX]), denied],
    [
      'player',
      'gallery',
      'avatars/page.png',
      image('<script>'),
      'mime type application/octet-stream is not supported',
    ],
    ['owner', 'nowhere', '1.png', image(), 'Bucket not found'],
  ]
  // Gathered and compared at once, so that a failure shows the outcome of each case and not just
  // the first wrong one.
  const outcomes = []
  for (const [who, bucket, path, file] of cases) {
    const { error } = await kit.clients[who].storage.from(bucket).upload(path, file)
    outcomes.push([who, path, error?.message])
  }
  expect(outcomes).toEqual(cases.map(([who, , path, , message]) => [who, path, message]))
})

it('shows a file at its public address, as what it is and unable to act', async () => {
  const documents = kit.clients.owner.storage.from('legal-docs')
  const path = `${club}/offer_agreement/1_Offer (new).docx`
  // A Buffer is sent as the body itself, with its settings in headers, and not as a form like the
  // Blobs above, so this takes the other way through `readUpload`. The vague type given here must
  // still come out as that of a Word document.
  await documents.upload(path, DOCX, { contentType: 'application/octet-stream', cacheControl: '60' })
  const address = documents.getPublicUrl(path, { download: true }).data.publicUrl
  const answer = await fetch(address)
  expect(Buffer.from(await answer.arrayBuffer())).toEqual(DOCX)
  expect(Object.fromEntries(answer.headers)).toMatchObject({
    'content-type': 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
    'content-disposition': `attachment; filename*=UTF-8''${encodeURIComponent('1_Offer (new).docx')}`,
    'cache-control': 'max-age=60, s-maxage=60',
    'x-content-type-options': 'nosniff',
    'content-security-policy': expect.stringContaining('sandbox'),
  })
  const again = await fetch(address, { headers: { 'if-none-match': answer.headers.get('etag') ?? '' } })
  expect(again.status).toBe(304)
  // Encoded slashes keep `fetch` from resolving the dots itself, so the path reaches the server as
  // written. The refusal has status 400, with 404 only in its body.
  const outside = await fetch(`${kit.url}/storage/v1/object/public/legal-docs/..%2f..%2f..%2fetc%2fpasswd`)
  expect([outside.status, await outside.json()]).toMatchObject([400, { statusCode: '404' }])
})

it('keeps no place and no device of a photo that comes past the page, but which side is up', async () => {
  const number = (value: number) => [value >> 8, value & 255]
  // One directory entry of 12 bytes: id, type 3, a count of 1, and the value padded to four bytes.
  // `tag(0x0112, 6)` gives 1, 18, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0.
  const tag = (id: number, value: number) => [...number(id), 0, 3, 0, 0, 0, 1, ...number(value), 0, 0]
  const exif = Buffer.concat([
    Buffer.from('Exif\0\0MM\0*\0\0\0\x08', 'latin1'),
    Buffer.from([...number(2), ...tag(0x0110, 9), ...tag(0x0112, 6)]),
    Buffer.from('55.75 N'),
  ])
  // A JPEG segment's length counts its own two bytes but not its marker: 47 bytes of `exif` are
  // announced as 49.
  const jpeg = Buffer.concat([
    Buffer.from([0xff, 0xd8, 0xff, 0xe1, ...number(exif.length + 2)]),
    exif,
    Buffer.from([0xff, 0xda, 0, 2, 1, 2, 3, 0xff, 0xd9]),
  ])
  const note = Buffer.from('tEXtplace\x0055.75 N')
  // A PNG chunk's length leaves out the four letters of its name: 17 - 4 = 13.
  const size = Buffer.from([0, 0, 0, note.length - 4])
  const png = Buffer.concat([PNG.subarray(0, 8), size, note, Buffer.from('sum.\0\0\0\0IENDsum.')])
  const webp = Buffer.from('RIFF\x1c\0\0\0WEBPEXIF\x07\0\0\x0055.75 N\0', 'latin1')
  const bucket = kit.clients.admin.storage.from('gallery')
  // Behind the picture may stand a phone's film, or what was cut off a screenshot.
  const addRest = (picture: Buffer) => Buffer.concat([picture, Buffer.from('55.75 N')])
  const pictures = { jpeg, png, webp, motion: addRest(jpeg), cropped: addRest(png) }
  for (const [kind, picture] of Object.entries(pictures)) {
    const path = `gallery/photo.${kind}`
    expect((await bucket.upload(path, picture, { contentType: `image/${kind}` })).error).toBeNull()
    const { data } = await bucket.download(path)
    const stored = Buffer.from((await data?.arrayBuffer()) ?? new ArrayBuffer())
    // Places are overwritten, not cut out. The size in the row is measured before `blankMetadata`
    // runs, so a file that shrank would no longer match it.
    expect(stored, kind).toHaveLength(picture.length)
    expect(stored.includes('55.75'), kind).toBe(false)
    if (kind !== 'jpeg') continue
    // The last nine bytes are the picture's own data, which must come through untouched. `motion`
    // is left out here because its end is the part to be blanked.
    expect(stored.subarray(-9)).toEqual(jpeg.subarray(-9))
    expect(stored.includes(Buffer.from(tag(0x0112, 6)))).toBe(true)
    expect(stored.includes(Buffer.from(tag(0x0110, 9)))).toBe(false)
  }

  // Those that an earlier version has stored lose it at the next start.
  const folder = join(kit.settings.dataDir, 'files')
  // Without this mark the next start goes through the stored files again.
  await rm(join(folder, '.blanked'))
  await writeFile(join(folder, 'earlier'), jpeg)
  await createStorageService(kit)
  // The work may go on after the service is there, so the file is read only once the mark is back.
  await expect.poll(() => readdir(folder)).toContain('.blanked')
  expect((await readFile(join(folder, 'earlier'))).includes('55.75')).toBe(false)
  await rm(join(folder, 'earlier'))
})

it('replaces, lists and removes files for those who keep the place', async () => {
  const [staff, player] = [kit.clients.staff, kit.clients.player].map((client) =>
    client.storage.from('club-pwa-icons'),
  )
  const path = `${club}/hero/banner.png`
  // Twice as long as the first, so the size alone tells which of the two is stored.
  const newer = Buffer.concat([PNG, PNG])
  await staff?.upload(path, PNG, { contentType: 'image/png' })
  expect((await staff?.upload(path, newer, { contentType: 'image/png', upsert: true }))?.error).toBeNull()
  expect((await staff?.download(path))?.data?.size).toBe(newer.length)

  const entries = await staff?.list(club, { sortBy: { column: 'name', order: 'desc' } })
  // A folder is listed as an entry without metadata, hence no size.
  expect(entries?.data?.map(({ name, metadata }) => [name, metadata?.size])).toContainEqual([
    'hero',
    undefined,
  ])
  expect((await staff?.list(`${club}/hero`))?.data).toMatchObject([
    { name: 'banner.png', metadata: { size: newer.length, mimetype: 'image/png' } },
  ])
  // Row rules hide the files from the player: he gets empty lists, not errors, and the staff
  // member can still remove the file afterwards.
  expect((await player?.list(club))?.data).toEqual([])
  expect((await player?.remove([path]))?.data).toEqual([])
  expect((await staff?.remove([path]))?.data).toHaveLength(1)
  expect((await staff?.exists(path))?.data).toBe(false)
})

it('finds each row its content after a crash in the middle of a change, and says at the start what is missing', async () => {
  const folder = join(kit.settings.dataDir, 'files')
  const bucket = kit.clients.admin.storage.from('gallery')
  await bucket.upload('gallery/kept.png', PNG, { contentType: 'image/png' })
  const before = await readdir(folder)
  await bucket.upload('gallery/kept.png', PNG, { contentType: 'image/png', upsert: true })
  const after = await readdir(folder)
  // A replacement is stored under a new name and the old content goes, so the number of files
  // stays the same.
  expect(after).toHaveLength(before.length)

  const [version = ''] = after.filter((name) => !before.includes(name))
  // Puts the folder in the state a crash leaves: content a row refers to, still under its
  // unsettled name, and a stray that no row knows. The first must be readable even before a
  // restart; the start then gives it its name back and removes the stray.
  await rename(join(folder, version), join(folder, `${version}.unsettled`))
  await writeFile(join(folder, 'stray.unsettled'), PNG)
  expect((await bucket.download('gallery/kept.png')).data?.size).toBe(PNG.length)
  await createStorageService(kit)
  expect(await readdir(folder)).toEqual(after)

  await rm(join(folder, version))
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  await createStorageService(kit)
  // The space before the 1 keeps a count such as 11 from matching.
  expect(warn.mock.calls.join()).toMatch(/ 1 of \d+ files are missing/)
  warn.mockRestore()
})

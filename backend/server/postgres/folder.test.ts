/*
 * Checks that ensureFolder refuses a data folder that already holds something it can't go on from,
 * and leaves it as it was. Each case lays out empty files in a temporary folder of its own and
 * expects the matching reason.
 */
import { mkdir, mkdtemp, readdir, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { ensureFolder } from './folder.ts'

let place: string
beforeAll(async () => {
  place = await mkdtemp(join(tmpdir(), 'tavrello-folder-'))
})
afterAll(() => rm(place, { recursive: true, force: true }))

it.each([
  ['a lost file', ['postgres/password', 'postgres/data/PG_VERSION'], 'has lost data/global/pg_control'],
  ['a lost database', ['secret', 'files/1'], 'has lost its database'],
  ['an earlier kind', ['secret', 'files/1', 'database/PG_VERSION'], 'of an earlier Tavrello'],
  ['somebody else’s files', ['letters/to-mother.doc', 'secret'], 'holds letters, which is not ours'],
])('makes no new database beside %s', async (name, files, reason) => {
  const dataDir = join(place, name)
  // The files have no content, so the cases differ only in which names exist.
  for (const file of files) {
    await mkdir(dirname(join(dataDir, file)), { recursive: true })
    await writeFile(join(dataDir, file), '')
  }
  const before = await readdir(dataDir, { recursive: true })
  await expect(ensureFolder(join(dataDir, 'postgres'), false)).rejects.toThrow(reason)
  // Equal listings show that nothing was added or removed, not even a postgres folder.
  expect(await readdir(dataDir, { recursive: true })).toEqual(before)
})

import { cpSync } from 'node:fs'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import pg from 'pg'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { prepareFolder } from '../testing-database.ts'
import { chooseAccount, runAs } from './account.ts'
import { findPrograms } from './programs.ts'
import { startServer } from './server.ts'

let place: string
let folder: string
beforeEach(async () => {
  place = await mkdtemp(join(tmpdir(), 'tavrello-server-'))
  folder = join(place, 'here', 'postgres')
  cpSync(await prepareFolder(), folder, { recursive: true })
})
afterEach(() => rm(place, { recursive: true }))

const readNote = async () =>
  (await readFile(join(folder, 'data/postmaster.pid'), 'utf8').catch(() => '')).split('\n')

it('leaves a database alone whose folder was copied while it ran', async () => {
  const original = await startServer(folder, { isLasting: false })
  const [number] = await readNote()
  const copy = join(place, 'there', 'postgres')
  cpSync(folder, copy, { recursive: true })
  const copied = await startServer(copy, { isLasting: false })
  expect((await readNote())[0]).toBe(number)
  await Promise.all([original.stop(), copied.stop()])
})

it('ends one that was left behind at work on its folder', async () => {
  const { postgres } = await findPrograms()
  const port = String(20_000 + (process.pid % 10_000))
  const options = ['-D', join(folder, 'data'), '-p', port, '-c', 'unix_socket_directories=']
  const left = runAs(await chooseAccount(folder, postgres), postgres, options, { stdio: 'ignore' })
  await expect.poll(readNote).toContain('ready   ')
  const server = await startServer(folder, { isLasting: false })
  expect(left.exitCode).toBe(0)
  await server.stop()
})

it('starts one again that somebody else has told to end, though it is in use', async () => {
  const server = await startServer(folder, { isLasting: false })
  const user = new pg.Client(server.address)
  user.on('error', () => {})
  await user.connect()
  const [number] = await readNote()
  process.kill(Number(number), 'SIGTERM')
  const isNew = async () => {
    const note = await readNote()
    return note[0] !== number && note.includes('ready   ')
  }
  await expect.poll(isNew).toBe(true)
  await server.stop()
})

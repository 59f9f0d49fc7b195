/*
 * Runs the real server as child processes over one temporary data folder and checks what outlasts
 * a killed server, a restarted game server and a killed database. `start` learns the address from
 * what the process prints, and `connect` signs an administrator's token with the secret from that
 * folder, so it needs a server to have started there before. The tests share the folder and its
 * data, and as one start holds it at a time, each of the first two ends its server before the next
 * begins.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { cpSync } from 'node:fs'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { createClient } from '@supabase/supabase-js'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import type { Database as Schema } from '../../src/core/backend/database.types.ts'
import { readSecret } from '../server/data-folder.ts'
import { readSettings } from '../server/settings.ts'
import { accounts, emailOf, PASSWORD, prepareFolder } from '../server/testing-database.ts'
import { createTokens } from '../server/tokens.ts'

let dataDir: string
const started: ChildProcess[] = []

beforeAll(async () => {
  dataDir = await mkdtemp(join(tmpdir(), 'tavrello-start-'))
  // Each start finds a database already made here, under the name that the embedded one is opened
  // by.
  cpSync(await prepareFolder(), join(dataDir, 'postgres'), { recursive: true })
})
afterAll(async () => {
  // The processes go first, as they still use the folder that is removed next.
  await Promise.all(started.map(end))
  await rm(dataDir, { recursive: true, force: true })
})

function end(child: ChildProcess): Promise<unknown> {
  // A process that has exited has one of the two set: the code if it ended by itself, the signal
  // if it was killed. Its `close` event may be long past, and waiting for it would hang.
  if (child.exitCode !== null || child.signalCode !== null) return Promise.resolve()
  const ended = new Promise((done) => child.once('close', done))
  child.kill()
  return ended
}

/** Starts the server as a process and waits for its address, or for what it says when it gives up. */
function start(): Promise<{ child: ChildProcess; said: string; url: string | undefined }> {
  const env = { ...process.env, DATA_DIR: dataDir, DATABASE_URL: '', BACKEND_URL: '', PORT: '0', DEMO: 'off' }
  const child = spawn(process.execPath, ['--import', 'tsx', 'backend/start/main.ts'], { env })
  started.push(child)
  return new Promise((done) => {
    let said = ''
    const hear = (chunk: Buffer) => {
      // Output comes in pieces of any size, so the address is sought in all that has been said so
      // far.
      said += chunk
      const url = /ready: (\S+)/.exec(said)?.[1]
      if (url) done({ child, said, url })
    }
    child.stdout.on('data', hear)
    child.stderr.on('data', hear)
    // After a successful start this comes too late to matter, since a promise keeps its first
    // result.
    child.on('close', () => done({ child, said, url: undefined }))
  })
}

async function connect(url = '') {
  const { sign } = createTokens(await readSecret(dataDir), '')
  const token = await sign({ sub: accounts.admin }, 600)
  return createClient<Schema>(url, readSettings('').backendAnonKey, {
    accessToken: async () => token,
    realtime: { transport: WebSocket as never },
  })
}

it('keeps every answered write and every code on its way when it is killed', async () => {
  const first = await start()
  // The same folder is still held by the first, so this one gives up and its promise resolves
  // without an address.
  const second = await start()
  expect(second.url).toBeUndefined()
  expect(second.said).toContain(`in use by another start (process ${first.child.pid}`)

  const client = await connect(first.url)
  const phone = '79001234567'
  const ask = (url: string | undefined, body: object) =>
    createClient(url ?? '', readSettings('').backendAnonKey, {
      realtime: { transport: WebSocket as never },
    }).functions.invoke('phone-auth', { body: { phone, ...body } })
  await ask(first.url, { action: 'send_otp' })
  const { data: sms } = await client.from('outbox').select('body').eq('recipient', `+${phone}`).single()
  const answered: string[] = []
  const write = async (writer: number) => {
    for (let at = 0; ; at++) {
      const name = `${writer}-${at}`
      // Each writer waits for its answer before the next insert, and stops at the first error,
      // which here is the kill. Writer 2 makes 2-0, 2-1, 2-2 and so on, so no two names are alike.
      if ((await client.from('players').insert({ name })).error) return
      answered.push(name)
    }
  }
  const writers = Promise.all([1, 2, 3, 4].map(write))
  while (answered.length < 100) await sleep(5)
  // SIGKILL cannot be handled, so none of the orderly endings run. The writers are still busy,
  // which puts the kill in the midst of inserts.
  first.child.kill('SIGKILL')
  await writers

  const third = await start()
  const { data } = await (await connect(third.url)).from('players').select('name')
  const kept = new Set(data?.map((player) => player.name))
  // Checked in one direction: a row may have been stored without its answer arriving, but an
  // answered one must be there.
  expect(answered.filter((name) => !kept.has(name))).toEqual([])
  const code = /\d{6}$/.exec(sms?.body ?? '')?.[0]
  // The code was sent by the first process and is accepted by the third, so it cannot have lived
  // in memory alone.
  expect((await ask(third.url, { action: 'verify_otp', code })).data.action).toBe('need_password')
  await end(third.child)
})

it('starts its game server again when an administrator asks, and for nobody else', async () => {
  const { child, url = '' } = await start()
  const { auth, functions } = createClient(url, readSettings('').backendAnonKey, {
    realtime: { transport: WebSocket as never },
  })
  const restart = () => functions.invoke('restart-game-server')
  const answers = async () => (await functions.invoke('vps-health')).data?.ok === true
  expect((await restart()).error.context.status).toBe(401)
  await auth.signInWithPassword({ email: emailOf('admin'), password: PASSWORD })
  await expect.poll(answers).toBe(true)
  expect((await restart()).data).toEqual({ ok: true })
  // The outage has to be seen first; otherwise the next line could be satisfied by the game server
  // from before the restart.
  await expect.poll(answers).toBe(false)
  await expect.poll(answers).toBe(true)
  await end(child)
})

it('starts its database again when that dies, and lets screens read again', async () => {
  const { url } = await start()
  const client = await connect(url)
  const states: string[] = []
  client
    .channel('tournaments')
    .on('postgres_changes', { event: '*', schema: 'public', table: 'tournaments' }, () => {})
    .subscribe((state) => states.push(state))
  await expect.poll(() => states).toContain('SUBSCRIBED')

  const note = await readFile(join(dataDir, 'postgres/data/postmaster.pid'), 'utf8')
  // The first line of PostgreSQL's `postmaster.pid` is the main process's number, and `parseInt`
  // stops at the line's end.
  process.kill(Number.parseInt(note, 10), 'SIGKILL')
  const statuses: number[] = []
  // Goes on until an outage has been seen and is over: 200, 200, 503, 503 continues, and a
  // following 200 ends it.
  while (!statuses.includes(503) || statuses.at(-1) === 503) {
    statuses.push((await fetch(`${url}/health`)).status)
    await sleep(5)
  }
  expect(new Set(statuses)).toEqual(new Set([200, 503]))
  // The second SUBSCRIBED comes from the channel joining again by itself, as the test subscribes
  // once.
  await expect.poll(() => states.filter((state) => state === 'SUBSCRIBED')).toHaveLength(2)
  await client.removeAllChannels()
})

import { type ChildProcess, spawn } from 'node:child_process'
import { cp, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { readSecret } from './data-folder.ts'
import { accounts, prepareFolder } from './testing-database.ts'
import { createTokens } from './tokens.ts'

let dataDir: string
const started: ChildProcess[] = []

beforeAll(async () => {
  dataDir = await mkdtemp(join(tmpdir(), 'tavrello-start-'))
  await cp(await prepareFolder(), join(dataDir, 'postgres'), { recursive: true })
})
afterAll(async () => {
  for (const child of started) child.kill('SIGKILL')
  await rm(dataDir, { recursive: true, force: true })
})

/** Starts the server as a process and waits for its address, or for what it says when it gives up. */
function start(): Promise<{ child: ChildProcess; said: string; url: string | undefined }> {
  const env = { ...process.env, DATA_DIR: dataDir, DATABASE_URL: '', BACKEND_URL: '', PORT: '0', DEMO: 'off' }
  const child = spawn(process.execPath, ['--import', 'tsx', 'backend/server/main.ts'], { env })
  started.push(child)
  return new Promise((done) => {
    let said = ''
    const hear = (chunk: Buffer) => {
      said += chunk
      const url = /ready: (\S+)/.exec(said)?.[1]
      if (url) done({ child, said, url })
    }
    child.stdout.on('data', hear)
    child.stderr.on('data', hear)
    child.on('close', () => done({ child, said, url: undefined }))
  })
}

it('keeps every answered write when it is killed', async () => {
  const first = await start()
  const second = await start()
  expect(second.url).toBeUndefined()
  expect(second.said).toContain(`in use by another start (process ${first.child.pid}`)

  const { sign } = createTokens(await readSecret(dataDir), '')
  const headers = {
    authorization: `Bearer ${await sign({ sub: accounts.admin }, 600)}`,
    'content-type': 'application/json',
  }
  const answered: string[] = []
  const write = async (writer: number) => {
    for (let at = 0; ; at++) {
      const name = `${writer}-${at}`
      const body = JSON.stringify({ name })
      const { ok } = await fetch(`${first.url}/rest/v1/players`, { method: 'POST', headers, body })
      if (ok) answered.push(name)
    }
  }
  const writers = Promise.allSettled([1, 2, 3, 4].map(write))
  while (answered.length < 100) await new Promise((done) => setTimeout(done, 5))
  first.child.kill('SIGKILL')
  await writers

  const third = await start()
  const reply = await fetch(`${third.url}/rest/v1/players?select=name`, { headers })
  const kept = new Set(((await reply.json()) as { name: string }[]).map((player) => player.name))
  expect(answered.filter((name) => !kept.has(name))).toEqual([])
}, 120_000)

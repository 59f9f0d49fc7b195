/*
 * Starts the product as a child process on a free local port, with its own PostgreSQL server and a
 * temporary data folder, and gives callers what they need to load it. Requests made through
 * `askAs` pass over HTTP and feed one shared `count` of waits and refusals, while `database`
 * reaches the same data directly. The tokens from `sign` are made with the secret of the child's
 * own folder. Whoever opens a hall has to call `close`, which takes everything down again in the
 * reverse order of dependence.
 */
import { spawn } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { type AddressInfo, createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { readSecret } from '../../server/data-folder.ts'
import { openServer } from '../../server/database/server-database.ts'
import { readSettings } from '../../server/settings.ts'
import { startTestServer } from '../../server/testing-database.ts'
import { createTokens } from '../../server/tokens.ts'

/** All who are here come over one Wi-Fi. */
export const LINE = { 'x-forwarded-for': '203.0.113.7' }
const WHOLE_NIGHT_S = 24 * 3600

const findFreePort = () =>
  new Promise<number>((found) => {
    // Port 0 lets the system pick a free one. The promise resolves once the probe has closed, as
    // the server could not listen on the port before.
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as AddressInfo
      probe.close(() => found(port))
    })
  })

export type Hall = Awaited<ReturnType<typeof openHall>>
export type Ask = ReturnType<Hall['askAs']>

/** The whole product as a server runs it, with a database of its own. */
export async function openHall() {
  const postgres = await startTestServer({ isLasting: true })
  const dataDir = await mkdtemp(join(tmpdir(), 'tavrello-night-'))
  const port = await findFreePort()
  const url = `http://127.0.0.1:${port}`
  const { backendAnonKey: anonKey } = readSettings('')
  const own = {
    PORT: `${port}`,
    HOST: '127.0.0.1',
    DATA_DIR: dataDir,
    DATABASE_URL: postgres.address,
    DEMO: 'off',
  }
  // `own` is spread last, so its values win over variables of the same name in the caller's
  // environment.
  const server = spawn(process.execPath, ['start.mjs'], {
    env: { ...process.env, ...own },
    stdio: ['ignore', 'ignore', 'inherit'],
  })
  // Listened for from the beginning, since the event comes once: `close` can still await it when
  // the process has ended earlier.
  const ended = new Promise((done) => server.once('exit', done))
  while (!(await fetch(`${url}/health`).catch(() => null))?.ok) await pause(500)
  // Read after the health check has passed: by then the server has its secret in the folder, and
  // both sides sign with the same one.
  const tokens = createTokens(await readSecret(dataDir), anonKey)
  const database = await openServer(postgres.address)

  const count = { refused: new Map<string, number>(), waits: [] as number[] }
  function note(refusal: string) {
    count.refused.set(refusal, (count.refused.get(refusal) ?? 0) + 1)
  }

  return {
    url,
    anonKey,
    database,
    count,
    note,
    pid: Number(server.pid),
    sign: (account: string) => tokens.sign({ sub: account }, WHOLE_NIGHT_S),
    /** Sends requests as an account or, without a token, as a visitor. What is refused is counted, and answers null. */
    askAs:
      (token = anonKey) =>
      async <T>(path: string, body?: object, method = body ? 'POST' : 'GET'): Promise<T | null> => {
        const since = performance.now()
        const headers = {
          ...LINE,
          apikey: anonKey,
          authorization: `Bearer ${token}`,
          'content-type': 'application/json',
        }
        try {
          const answer = await fetch(`${url}/rest/v1/${path}`, {
            method,
            headers,
            body: body && JSON.stringify(body),
          })
          const text = await answer.text()
          // Noted before the status is looked at, so a refused answer counts as a wait too, but a
          // connection that fails does not.
          count.waits.push(performance.now() - since)
          // An empty body gives null as well, so null by itself does not mean a refusal;
          // `count.refused` tells.
          if (answer.ok) return text ? JSON.parse(text) : null
          note(`${path.split('?')[0]}: ${answer.status} ${text.slice(0, 200)}`)
        } catch (error) {
          note(`${path.split('?')[0]}: ${(error as Error).cause ?? error}`)
        }
        return null
      },
    async close() {
      await database.close()
      server.kill('SIGTERM')
      await ended
      await postgres.stop()
      await rm(dataDir, { recursive: true, force: true })
    },
  }
}

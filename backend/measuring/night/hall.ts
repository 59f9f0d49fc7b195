/*
 * Boots a complete server on a free local port, with a lasting test database and a temporary data
 * folder, and hands back the means to use it. The order is fixed by need: the server's environment
 * takes the database's address, and tokens and the direct database connection follow only after
 * the server reports healthy. Tokens are signed in this process with the secret from the server's
 * data folder, so `sign` sends no login request.
 */
import { spawn } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { readSecret } from '../../server/data-folder.ts'
import { openServer } from '../../server/database/server-database.ts'
import { findFreePort } from '../../server/free-port.ts'
import { readSettings } from '../../server/settings.ts'
import { startTestServer } from '../../server/testing-database.ts'
import { createTokens } from '../../server/tokens.ts'
import { createAsking } from './asking.ts'

const WHOLE_NIGHT_S = 24 * 3600

export type Hall = Awaited<ReturnType<typeof openHall>>

/** The whole product as a server runs it, with a database of its own. */
export async function openHall(settings: Record<string, string> = {}) {
  const postgres = await startTestServer({ isLasting: true })
  const dataDir = await mkdtemp(join(tmpdir(), 'tavrello-night-'))
  const port = await findFreePort()
  const url = `http://127.0.0.1:${port}`
  const { backendAnonKey: anonKey } = readSettings('')
  // Spread over `process.env` below, so these win over what the shell has set; `settings` comes
  // last and can replace even these, such as `DEMO`.
  const own = {
    PORT: `${port}`,
    HOST: '127.0.0.1',
    DATA_DIR: dataDir,
    DATABASE_URL: postgres.address,
    DEMO: 'off',
    ...settings,
  }
  const server = spawn(process.execPath, ['start.mjs'], {
    env: { ...process.env, ...own },
    stdio: ['ignore', 'ignore', 'inherit'],
  })
  // Listens from the start, so `close` can wait for the exit even if it has already happened by
  // then.
  const ended = new Promise((done) => server.once('exit', done))
  // Also when something goes wrong here.
  process.once('exit', () => server.kill())
  // While nobody listens on the port, fetch rejects; the catch turns that into one more round half
  // a second later.
  while (!(await fetch(`${url}/health`).catch(() => null))?.ok) await pause(500)
  const tokens = createTokens(await readSecret(dataDir), anonKey)
  const database = await openServer(postgres.address)

  return {
    url,
    anonKey,
    database,
    ...createAsking(url, anonKey),
    pid: Number(server.pid),
    /** Opens a session, without a password and without counting for the line. */
    async sign(account: string) {
      const { rows } = await database.run<{ id: string; since: number }>(
        `insert into auth.sessions (user_id) values ($1)
         returning id, (select extract(epoch from created_at)::integer from auth.users where id = user_id) as since`,
        [account],
      )
      const { id, since } = rows[0] ?? {}
      return tokens.sign({ sub: account, session_id: id, since }, WHOLE_NIGHT_S)
    },
    async close() {
      await database.close()
      // The server's exit is awaited before its database stops, and the folder goes last, when
      // neither process needs it any more.
      server.kill('SIGTERM')
      await ended
      await postgres.stop()
      await rm(dataDir, { recursive: true, force: true })
    },
  }
}

import { fork } from 'node:child_process'
import { once } from 'node:events'
import type { TestBackend } from '../server/testing.ts'

/** The game server as a process of its own beside a test's backend. An evening passes there so many times faster. */
export async function forkGameServer(
  { url, settings, tokens }: Pick<TestBackend, 'url' | 'settings' | 'tokens'>,
  speed: number,
  id = '',
) {
  const child = fork('backend/game-server/main.ts', {
    execArgv: ['--import', 'tsx'],
    env: {
      ...process.env,
      GAME_SERVER_ID: id,
      GAME_SPEED: String(speed),
      BACKEND_URL: url,
      BACKEND_ANON_KEY: settings.backendAnonKey,
      BACKEND_SERVICE_KEY: tokens.serviceKey,
    },
  })
  const [{ port }] = (await once(child, 'message')) as [{ port: number }]
  return { child, port }
}

import { once } from './shared/once.ts'
import { refuse, reply } from './shared/reply.ts'
import { needAdministrator } from './shared/rights.ts'

/**
 * Ends the game server that this installation has started; after its hands it is started again. One that was started by hand
 * would not come back, so it is left alone.
 */
async function restartGameServer(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const id = process.env.GAME_SERVER_PID
  if (id === undefined)
    return refuse(409, 'Этот сервер запущен отдельно: перезапустите его там, где он работает')
  // Empty while it is being started again.
  if (id) process.kill(Number(id), 'SIGTERM')
  return reply({ ok: true })
}

export default once(restartGameServer)

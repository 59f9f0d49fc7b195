import { needAdministrator } from './shared/directors.ts'
import { refuse, reply } from './shared/reply.ts'

/**
 * Has the game server end its hands and begin anew. Whoever started it does that, and also ends one that hangs and hears
 * nothing. One that was started by hand would not come back, and stays.
 */
export default async function restartGameServer(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const id = process.env.GAME_SERVER_PID
  if (id === undefined)
    return refuse(409, 'Этот сервер запущен отдельно: перезапустите его там, где он работает')
  // Between two starts there is none to end.
  if (id) process.kill(Number(id), 'SIGTERM')
  return reply({ ok: true })
}

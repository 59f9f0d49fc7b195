import { needAdministrator } from './shared/directors.ts'
import { askGameServer } from './shared/game-servers.ts'
import { refuse, reply } from './shared/reply.ts'

/** Has the game server end its hands and begin anew. One that was started by hand would not come back, and stays. */
export default async function restartGameServer(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const headers = { authorization: `Bearer ${process.env.BACKEND_SERVICE_KEY}` }
  const answer = await askGameServer('/restart', { method: 'POST', headers })
  if (!answer) return refuse(503, 'Игровой сервер не отвечает')
  return answer.ok
    ? reply({ ok: true })
    : refuse(409, 'Этот сервер запущен отдельно: перезапустите его там, где он работает')
}

import { unwrap } from '../../src/core/writing/write.ts'
import { serviceClient } from './shared/client.ts'
import { needAdministrator } from './shared/directors.ts'
import { reply } from './shared/reply.ts'

const ALIVE_MS = 10_000

/** How the game server is doing, by its own report. Where there are several, the first that answers. */
export default async function vpsHealth(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const alive = new Date(Date.now() - ALIVE_MS).toISOString()
  const servers = await unwrap(serviceClient().from('poker_servers').select('address').gt('seen_at', alive))
  for (const { address } of servers) {
    const answer = await fetch(`http://${address}/health`, { signal: AbortSignal.timeout(5000) }).catch(
      () => null,
    )
    if (answer?.ok) return reply({ ok: true, health: await answer.json() })
  }
  return reply({ ok: false, error: 'Игровой сервер не отвечает' })
}

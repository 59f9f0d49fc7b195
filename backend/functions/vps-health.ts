/*
 * Passes the game server's health report to administrators; no answer and a failed status both
 * come back as ok: false with the same message.
 */
import { askGameServer } from './shared/game-servers.ts'
import { reply } from './shared/reply.ts'
import { needAdministrator } from './shared/rights.ts'

/** How the game server is doing, by its own report. */
export default async function vpsHealth(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const answer = await askGameServer('/health')
  if (answer?.ok) return reply({ ok: true, health: await answer.json() })
  return reply({ ok: false, error: 'Игровой сервер не отвечает' })
}

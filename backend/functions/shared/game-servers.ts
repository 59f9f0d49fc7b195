import { unwrap } from '../../../src/core/writing/write.ts'
import { serviceClient } from './client.ts'

const ALIVE_MS = 10_000
const PATIENCE_MS = 5000

/** Asks the game server; where there are several, the answer of the first that gives one. */
export async function askGameServer(path: string): Promise<Response | null> {
  const alive = new Date(Date.now() - ALIVE_MS).toISOString()
  const servers = await unwrap(serviceClient().from('poker_servers').select('address').gt('seen_at', alive))
  for (const { address } of servers) {
    const signal = AbortSignal.timeout(PATIENCE_MS)
    const answer = await fetch(`http://${address}${path}`, { signal }).catch(() => null)
    if (answer) return answer
  }
  return null
}

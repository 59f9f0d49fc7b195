import type { WebSocket } from 'ws'
import { TOKEN_EXPIRED } from '../../src/poker/protocol.ts'
import type { Admitted, Records, Visitor } from './records.ts'

const CHECK_EVERY_MS = 1000

/** What a token says of itself: whether it is genuine is the backend's to say. */
export function readClaims(token: string | null): { exp?: number; sub?: string; session_id?: string } {
  try {
    return JSON.parse(Buffer.from(token?.split('.')[1] ?? '', 'base64url').toString())
  } catch {
    return {}
  }
}

/** Whoever signs out, is banned or loses a right elsewhere doesn't go on here: he comes back as what he is by then. */
export function watchVisitors({ findChanged }: Pick<Records, 'findChanged'>) {
  const admitted = new Map<WebSocket, Admitted>()
  let last = 0
  let isChecking = false

  async function sendOffChanged() {
    if (!admitted.size || isChecking) return
    isChecking = true
    try {
      const changed = new Set(await findChanged([...admitted.values()]))
      for (const [socket, { number }] of admitted)
        if (changed.has(number)) socket.close(TOKEN_EXPIRED, 'Сеанс истёк')
    } catch {
      // The tables say when the backend is away.
    }
    isChecking = false
  }
  const checks = setInterval(sendOffChanged, CHECK_EVERY_MS)

  return {
    /** Somebody has come with a token. */
    admit(socket: WebSocket, token: string, table_id: string, { player, isAdmin }: Visitor) {
      if (socket.readyState !== socket.OPEN) return
      const { sub: account, session_id: session } = readClaims(token)
      const known = { account, session, player: player?.playerId, table_id, is_admin: isAdmin }
      admitted.set(socket, { number: ++last, ...known })
      socket.once('close', () => admitted.delete(socket))
    },
    close: () => clearInterval(checks),
  }
}

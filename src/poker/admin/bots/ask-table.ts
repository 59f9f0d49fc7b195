import { Refused } from '@/core/writing/write.ts'
import { createConnection } from '../../client/connection.ts'
import { addressOf, clock, readToken } from '../../client/line.ts'
import type { ClientMessage, ServerMessage } from '../../protocol.ts'

const LIMIT_MS = 5000

/**
 * Says one thing at a table, in the name of a player or as an administrator, and gives the answer to it. Fails with the
 * server's refusal, or when it is silent for five seconds.
 */
export async function askTable<Answer extends ServerMessage['type']>(
  { tableId, playerId = null }: { tableId: string; playerId?: string | null },
  message: ClientMessage,
  answer: Answer,
): Promise<Extract<ServerMessage, { type: Answer }>> {
  let end = () => {}
  const heard = new Promise<Extract<ServerMessage, { type: Answer }>>((resolve, reject) => {
    // The server greets a new connection with messages of its own. What comes after the pong is the answer.
    let isAsked = false
    const line = createConnection({
      clock,
      readToken,
      address: addressOf(tableId, playerId),
      place: { tableId, playerId },
      greeting: { type: 'ping' },
      onStatus() {},
      onLost(_, reason) {
        if (reason || isAsked) reject(reason ? new Refused(reason) : new Error('WebSocket closed'))
      },
      onMessage(frame) {
        const reply = frame as ServerMessage
        if (isAsked && reply.type === answer) resolve(reply as Extract<ServerMessage, { type: Answer }>)
        if (isAsked && reply.type === 'error') reject(new Refused(reply.error))
        if (reply.type !== 'pong' || isAsked) return
        isAsked = true
        line.send(message)
      },
    })
    const cancelLimit = clock.after(LIMIT_MS, () => reject(new Error('WebSocket timeout')))
    end = () => {
      cancelLimit()
      line.close()
    }
    line.connect()
  })
  return heard.finally(end)
}

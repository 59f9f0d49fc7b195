import { Refused } from '@/core/writing/write.ts'
import { addressOf, readToken } from '../../client/line.ts'
import { type ClientMessage, POKER_PROTOCOL, type ServerMessage } from '../../protocol.ts'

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
  const socket = new WebSocket(addressOf(tableId, playerId), [POKER_PROTOCOL, (await readToken()) ?? ''])
  let limit: ReturnType<typeof setTimeout> | undefined
  const heard = new Promise<Extract<ServerMessage, { type: Answer }>>((resolve, reject) => {
    limit = setTimeout(() => reject(new Error('WebSocket timeout')), LIMIT_MS)
    socket.onclose = ({ reason }) => reject(reason ? new Refused(reason) : new Error('WebSocket closed'))
    const send = (what: object) => socket.send(JSON.stringify(what))
    // The server greets a new connection with messages of its own. What comes after the pong is the answer.
    let isAsked = false
    socket.onopen = () => send({ type: 'ping' })
    socket.onmessage = ({ data }) => {
      const reply: ServerMessage = JSON.parse(data)
      if (isAsked && reply.type === answer) resolve(reply as Extract<ServerMessage, { type: Answer }>)
      if (isAsked && reply.type === 'error') reject(new Refused(reply.error))
      if (reply.type !== 'pong') return
      isAsked = true
      send({ ...message, tableId, playerId })
    }
  })
  return heard.finally(() => {
    clearTimeout(limit)
    socket.close()
  })
}

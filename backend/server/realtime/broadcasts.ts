import type { Caller, Database } from '../database.ts'
import { type Incoming, Refusal } from '../exchange.ts'

export interface Broadcast {
  /** The channel's name as the application knows it, such as `timer-broadcast-<id>`. */
  channel: string
  event: string
  payload: unknown
}

export function toBroadcast(channel: unknown, event: unknown, payload: unknown): Broadcast {
  if (typeof channel !== 'string' || typeof event !== 'string')
    throw new Refusal(400, { message: 'A broadcast needs a channel and an event' })
  return { channel, event, payload }
}

/** Clients whose channel isn't joined send by request: a list of messages, or one event to its own address. */
export function readRequest({ method, path, body }: Incoming): Broadcast[] {
  const [whole, channel, event] = /^api\/broadcast(?:\/([^/]+)\/events\/([^/]+))?$/.exec(path) ?? []
  if (whole === undefined || method !== 'POST') throw new Refusal(404, { message: 'Nothing is here' })
  const content = parse(body.toString())
  if (channel && event) return [toBroadcast(decodeURIComponent(channel), decodeURIComponent(event), content)]
  const { messages } = (content ?? {}) as { messages?: unknown }
  if (!Array.isArray(messages)) throw new Refusal(400, { message: 'There are no messages in the request' })
  return messages.map((message) => toBroadcast(message?.topic, message?.event, message?.payload))
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    throw new Refusal(400, { message: 'The request is not valid JSON' })
  }
}

const UUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i

/** Everybody may listen; a tournament's clock obeys only those who run the tournament. */
export async function maySend(database: Database, caller: Caller, channel: string): Promise<boolean> {
  if (caller.role === 'anon') return false
  const tournament = /^timer-broadcast-(.*)$/s.exec(channel)?.[1]
  if (tournament === undefined) return true
  if (!UUID.test(tournament)) return false
  const [answer] = await database.ask({
    sql: 'select app.runs_tournament($1)::text',
    values: [tournament],
    caller,
    readOnly: true,
  })
  return answer === 'true'
}

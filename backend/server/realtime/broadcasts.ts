import type { Caller, Run } from '../database/database.ts'
import { type Incoming, Refusal } from '../http/exchange.ts'

export interface Broadcast {
  /** The channel's name as the application knows it, such as `timer-broadcast-<id>`. */
  channel: string
  /** A private channel and a public one of the same name hear nothing of each other. */
  isPrivate: boolean
  event: string
  payload: unknown
}

export function toBroadcast(
  channel: unknown,
  isPrivate: boolean,
  event: unknown,
  payload: unknown,
): Broadcast {
  if (typeof channel !== 'string' || typeof event !== 'string')
    throw new Refusal(400, { message: 'A broadcast needs a channel and an event' })
  return { channel, isPrivate, event, payload }
}

const MOST_MESSAGES = 100

/** Clients whose channel isn't joined send by request: a list of messages, or one event to its own address. */
export function readRequest({ method, path, query, body }: Incoming): Broadcast[] {
  const [whole, channel, event] = /^api\/broadcast(?:\/([^/]+)\/events\/([^/]+))?$/.exec(path) ?? []
  if (whole === undefined || method !== 'POST') throw new Refusal(404, { message: 'Nothing is here' })
  const content = parse(body.toString())
  if (channel && event) {
    const isPrivate = query.get('private') === 'true'
    return [toBroadcast(decodeURIComponent(channel), isPrivate, decodeURIComponent(event), content)]
  }
  const { messages } = (content ?? {}) as { messages?: unknown }
  if (!Array.isArray(messages) || messages.length > MOST_MESSAGES)
    throw new Refusal(400, { message: 'The request needs a list of messages' })
  return messages.map((message) =>
    toBroadcast(message?.topic, message?.private === true, message?.event, message?.payload),
  )
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    throw new Refusal(400, { message: 'The request is not valid JSON' })
  }
}

/** What the row rules on `realtime.messages` allow him on a private channel. */
export async function askChannelRights(run: Run, channel: string, { role, claims }: Caller) {
  const { rows } = await run<{ listens: boolean; sends: boolean }>(
    'select * from platform.channel_rights($1, $2, $3)',
    [channel, role, JSON.stringify(claims)],
  )
  return rows[0] ?? { listens: false, sends: false }
}

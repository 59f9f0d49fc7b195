/** What the two ends of a connection tell each other, apart from how it is written. */
export interface Message {
  /** The `ref` with which the channel was joined: tells a message of an earlier joining from a current one. */
  joinRef: string | null
  /** Chosen by the client; the reply repeats it. */
  ref: string | null
  topic: string
  event: string
  payload: Record<string, unknown>
}

/** Version 1 writes a message as an object, version 2 as a list, with broadcasts in a binary frame. */
export type Version = '1.0.0' | '2.0.0'

/** The message in a frame, whichever version wrote it; null when there is none in it. */
export function decode(data: Buffer, isBinary: boolean): Message | null {
  try {
    if (isBinary) return decodeBroadcast(data)
    const content = JSON.parse(data.toString())
    const [joinRef, ref, topic, event, payload] = Array.isArray(content)
      ? content
      : [content.join_ref, content.ref, content.topic, content.event, content.payload]
    if (typeof topic !== 'string' || typeof event !== 'string') return null
    return { joinRef: textOrNull(joinRef), ref: textOrNull(ref), topic, event, payload: asRecord(payload) }
  } catch {
    return null
  }
}

/** As bytes, which many connections can share. */
export function encode({ joinRef, ref, topic, event, payload }: Message, version: Version): Buffer {
  const content =
    version === '2.0.0'
      ? [joinRef, ref, topic, event, payload]
      : { topic, event, payload, ref, join_ref: joinRef }
  return Buffer.from(JSON.stringify(content))
}

const BROADCAST_PUSH = 3
const JSON_CONTENT = 1

/** One byte for the kind, five for the lengths of the names, one for the content's encoding; then all of them. */
function decodeBroadcast(data: Buffer): Message | null {
  if (data[0] !== BROADCAST_PUSH || data[6] !== JSON_CONTENT) return null
  let at = 7
  const [joinRef = '', ref = '', topic = '', event = ''] = [...data.subarray(1, 6)].map((length) => {
    at += length
    return data.toString('latin1', at - length, at)
  })
  const payload = JSON.parse(data.toString('utf8', at))
  return { joinRef, ref, topic, event: 'broadcast', payload: { type: 'broadcast', event, payload } }
}

/** As the client wrote it, so anything may stand here. */
export interface FeedWish {
  event?: unknown
  schema?: unknown
  table?: unknown
  filter?: unknown
}

interface JoinWish {
  isPrivate: boolean
  /** The client wants its own broadcasts back. */
  self: boolean
  /** The client wants to know that a broadcast was taken. */
  ack: boolean
  feeds: FeedWish[]
}

export function readJoin(payload: Record<string, unknown>): JoinWish {
  const config = asRecord(payload.config)
  const broadcast = asRecord(config.broadcast)
  const feeds = Array.isArray(config.postgres_changes) ? config.postgres_changes : []
  return {
    isPrivate: config.private === true,
    self: broadcast.self === true,
    ack: broadcast.ack === true,
    feeds: feeds.map(asRecord),
  }
}

function asRecord(value: unknown): Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
    ? (value as Record<string, unknown>)
    : {}
}

function textOrNull(value: unknown): string | null {
  return typeof value === 'string' ? value : null
}

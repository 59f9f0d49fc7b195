import type { IncomingMessage, ServerResponse } from 'node:http'
import { chooseEncoding, compress } from './compression.ts'
import { type Outgoing, Refusal } from './exchange.ts'

const sharedHeaders = {
  'access-control-allow-origin': '*',
  'access-control-expose-headers': 'content-range, content-length, content-type, content-location, location',
}

/** Reads the whole body. What goes beyond the limit is passed over, so that the caller hears why it was refused. */
export async function readBody(request: IncomingMessage, limit: number): Promise<Buffer> {
  const chunks: Buffer[] = []
  let size = 0
  try {
    for await (const chunk of request.iterator({ destroyOnReturn: false })) {
      size += chunk.length
      if (size > limit) break
      chunks.push(chunk)
    }
  } catch {
    throw new Refusal(400, { code: '400', message: 'The request ended before its body did' })
  }
  if (size > limit) {
    request.resume()
    throw new Refusal(413, { code: '413', message: `The body is larger than ${limit} bytes` })
  }
  return chunks.length === 1 && chunks[0] ? chunks[0] : Buffer.concat(chunks)
}

/** Below this, compressing costs more than it saves. */
const SMALL_BYTES = 1024

export async function send(request: IncomingMessage, response: ServerResponse, outgoing: Outgoing) {
  const whole = typeof outgoing.body === 'string' ? Buffer.from(outgoing.body) : outgoing.body
  const shrunk = await shrink(request, { ...outgoing, body: whole })
  const { status, headers, body } = cutRange(request, shrunk)
  const length = status === 204 || status === 304 ? undefined : { 'content-length': body?.length ?? 0 }
  response.writeHead(status, { ...sharedHeaders, ...length, ...headers })
  response.end(request.method === 'HEAD' ? undefined : body)
}

type Whole = Outgoing & { body?: Uint8Array }

async function shrink({ headers: asked, method }: IncomingMessage, whole: Whole): Promise<Whole> {
  const { body, headers = {} } = whole
  const isDone = headers['content-encoding'] || headers['accept-ranges'] || method === 'HEAD'
  if (isDone || !body || body.length <= SMALL_BYTES) return whole
  const encoding = chooseEncoding(headers['content-type'] ?? '', asked)
  if (!encoding) return whole
  const added = { 'content-encoding': encoding, vary: 'accept-encoding' }
  return { ...whole, headers: { ...headers, ...added }, body: await compress(body, encoding, 1) }
}

/** Players of sound and video ask for pieces of a file, and some refuse to play without getting them. */
function cutRange(request: IncomingMessage, whole: Whole): Whole {
  const asked = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '')
  if (!asked || !whole.body || whole.status !== 200 || whole.headers?.['accept-ranges'] !== 'bytes')
    return whole
  const size = whole.body.length
  const first = asked[1] ? Number(asked[1]) : Math.max(0, size - Number(asked[2]))
  const last = asked[1] && asked[2] ? Math.min(Number(asked[2]), size - 1) : size - 1
  if (first > last) return { status: 416, headers: { 'content-range': `bytes */${size}` } }
  return {
    status: 206,
    headers: { ...whole.headers, 'content-range': `bytes ${first}-${last}/${size}` },
    body: whole.body.subarray(first, last + 1),
  }
}

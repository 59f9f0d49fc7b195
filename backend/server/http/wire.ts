import type { IncomingMessage, ServerResponse } from 'node:http'
import { pipeline } from 'node:stream/promises'
import { chooseEncoding, compress } from './compression.ts'
import { type OpenFile, type Outgoing, Refusal } from './exchange.ts'

const sharedHeaders = {
  'access-control-allow-origin': '*',
  'access-control-expose-headers':
    'content-range, content-length, content-type, content-location, date, location',
}

/** For so long the rest of a refused body is passed over, so that the caller hears why. */
const PASS_OVER_MS = 30_000
/** Between two pieces of it, of some 64 KB: faster than any line, and the process has time for others. */
const PIECE_MS = 5
/** Who takes nothing of his answer for so long is gone. */
const STALLED_MS = 30_000

const NOTHING = Buffer.alloc(0)

/** Reads the whole body, once `hold` has found the memory that it takes; of one that doesn't tell its size, bit by bit. */
export async function readBody(
  request: IncomingMessage,
  limit: number,
  hold?: (bytes: number) => Promise<void>,
): Promise<Buffer> {
  const { 'content-length': length, 'transfer-encoding': coding } = request.headers
  if (!coding && !Number(length)) return NOTHING
  const announced = Number(length ?? 0)
  const chunks: Buffer[] = []
  let size = 0
  let held = announced
  try {
    if (announced > limit) throw tooLarge(limit)
    await hold?.(announced)
    for await (const chunk of request.iterator({ destroyOnReturn: false })) {
      size += chunk.length
      if (size > limit) throw tooLarge(limit)
      if (size > held) {
        await hold?.(size)
        held += size
      }
      chunks.push(chunk)
    }
  } catch (error) {
    if (!(error instanceof Refusal))
      throw new Refusal(400, { code: '400', message: 'The request ended before its body did' })
    passOver(request)
    throw error
  }
  return chunks.length === 1 && chunks[0] ? chunks[0] : Buffer.concat(chunks)
}

const tooLarge = (limit: number) =>
  new Refusal(413, { code: '413', message: `The body is larger than ${limit} bytes` })

export function passOver(request: IncomingMessage) {
  request.on('data', () => {
    request.pause()
    setTimeout(() => request.resume(), PIECE_MS)
  })
  setTimeout(() => request.complete || request.destroy(), PASS_OVER_MS).unref()
}

/** What it takes to read JSON goes by its values, of which a megabyte of `{},{}` has more than anybody's list. */
const MOST_VALUES = 250_000
const DEEPEST = 500
const OBJECT_WEIGHT = 10

/** Refuses a body whose reading would keep everybody else waiting. What stands in quotes counts too: it is rarely much. */
export function checkValues(body: Buffer) {
  let values = 0
  let depth = 0
  for (let at = 0; at < body.length && values <= MOST_VALUES; at++) {
    const sign = body[at]
    if (sign === 0x2c) values++
    else if (sign === 0x7b || sign === 0x5b) {
      values += OBJECT_WEIGHT
      if (++depth > DEEPEST) break
    } else if (sign === 0x7d || sign === 0x5d) depth--
  }
  if (values > MOST_VALUES || depth > DEEPEST)
    throw new Refusal(413, { code: '413', message: 'The body holds too many values' })
}

/** Below this, compressing costs more than it saves. */
const SMALL_BYTES = 1024

type Whole = Outgoing<Uint8Array | OpenFile>

export const isOpenFile = (body: Outgoing['body']): body is OpenFile =>
  typeof body === 'object' && 'handle' in body

export async function send(request: IncomingMessage, response: ServerResponse, outgoing: Outgoing) {
  const whole = typeof outgoing.body === 'string' ? Buffer.from(outgoing.body) : outgoing.body
  const { body, ...shrunk } = await shrink(request, { ...outgoing, body: whole })
  const size = isOpenFile(body) ? body.size : (body?.length ?? 0)
  const { status, headers, first, last } = chooseRange(request, shrunk, size)
  const length = status === 204 || status === 304 ? undefined : { 'content-length': last - first + 1 }
  response.setTimeout(STALLED_MS, () => response.destroy())
  response.writeHead(status, { ...sharedHeaders, ...length, ...headers })
  const isEmpty = request.method === 'HEAD' || last < first
  if (!isOpenFile(body)) response.end(isEmpty ? undefined : body?.subarray(first, last + 1))
  else if (!isEmpty) await pipeline(body.handle.createReadStream({ start: first, end: last }), response)
  else {
    response.end()
    await body.handle.close()
  }
}

/** What goes to many is compressed once. */
const compressed = new WeakMap<Uint8Array, Map<string, Promise<Uint8Array>>>()

function compressOnce(body: Uint8Array, encoding: string): Promise<Uint8Array> {
  const known = compressed.get(body) ?? new Map<string, Promise<Uint8Array>>()
  compressed.set(body, known)
  const result = known.get(encoding) ?? compress(body, encoding, 1)
  known.set(encoding, result)
  return result
}

async function shrink({ headers: asked, method }: IncomingMessage, whole: Whole): Promise<Whole> {
  const { body, headers = {} } = whole
  const isDone = headers['content-encoding'] || headers['accept-ranges'] || method === 'HEAD'
  if (isDone || !body || isOpenFile(body) || body.length <= SMALL_BYTES) return whole
  const encoding = chooseEncoding(headers['content-type'] ?? '', asked)
  if (!encoding) return whole
  const added = { 'content-encoding': encoding, vary: 'accept-encoding' }
  return { ...whole, headers: { ...headers, ...added }, body: await compressOnce(body, encoding) }
}

/** Players of sound and video ask for pieces of a file, and some refuse to play without getting them. */
function chooseRange(request: IncomingMessage, { status, headers }: Outgoing, size: number) {
  const whole = { status, headers, first: 0, last: size - 1 }
  const asked = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '')
  if (!asked || !size || status !== 200 || headers?.['accept-ranges'] !== 'bytes') return whole
  const first = asked[1] ? Number(asked[1]) : Math.max(0, size - Number(asked[2]))
  const last = asked[1] && asked[2] ? Math.min(Number(asked[2]), size - 1) : size - 1
  if (first > last)
    return { status: 416, headers: { 'content-range': `bytes */${size}` }, first: 0, last: -1 }
  return {
    status: 206,
    headers: { ...headers, 'content-range': `bytes ${first}-${last}/${size}` },
    first,
    last,
  }
}

import type { FileHandle } from 'node:fs/promises'
import type { IncomingHttpHeaders, IncomingMessage } from 'node:http'
import type { Duplex, Readable } from 'node:stream'
import type { Caller, Database } from '../database/database.ts'
import type { Settings } from '../settings.ts'
import type { Tokens } from '../tokens.ts'

/** What every service is made from: `createAuthService(resources)`, `createRealtime(resources)` and so on. */
export interface Resources {
  database: Database
  tokens: Tokens
  settings: Settings
}

/** A request after the front door has read its body and found out who is asking. */
export interface Incoming {
  method: string
  /** What follows the service's own prefix, still percent-encoded: `players` of `/rest/v1/players`. */
  path: string
  query: URLSearchParams
  headers: IncomingHttpHeaders
  /** Empty for a file, which `source` brings piece by piece. */
  body: Buffer
  source?: Readable
  caller: Caller
  /** The address the request came from. */
  peer: string
  /** Scheme and host under which the caller reached this server. */
  origin: string
  /** Whether the caller has broken the connection, and hears no answer any more. */
  isGone(): boolean
  /** Refuses where the last of the disk is kept for others than the caller, or than somebody new. */
  insistOnDisk(caller?: Caller): Promise<void>
}

/** Is read as fast as the caller takes it, so that it never lies in memory as a whole. */
export interface OpenFile {
  size: number
  handle: FileHandle
}

export interface Outgoing<Body = string | Uint8Array | OpenFile> {
  status: number
  headers?: Record<string, string>
  body?: Body
}

/** One service of the backend: rest, auth, storage or functions. */
export type Service = (incoming: Incoming) => Promise<Outgoing>

/** Change feeds and broadcasts: takes over the connections that ask for `/realtime/v1/websocket`. */
export interface Realtime {
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void
  close(): Promise<void>
}

/** An answer that a service gives from the middle of its work; `body` is sent as JSON. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: Record<string, unknown>,
  ) {
    super(String(body.message ?? body.msg ?? status))
  }
}

/** Wrong percent signs in an address, or a value that the database refuses, such as a text with a zero byte. */
export const isUnreadable = (error: unknown) =>
  error instanceof URIError || /^22/.test(String((error as { code?: unknown } | null)?.code))

export function json(status: number, value: unknown, headers?: Record<string, string>): Outgoing<string> {
  return {
    status,
    headers: { 'content-type': 'application/json; charset=utf-8', ...headers },
    body: JSON.stringify(value),
  }
}

const HOST = /^([\w.-]+|\[[\da-f:.]+\])(:\d{1,5})?$/i

/** Most requests have the same one, which needn't be checked each time. */
let lastOrigin = ''

/** Scheme and host under which the caller reached this server. */
export function findOrigin(headers: IncomingHttpHeaders): string {
  const { host = 'localhost' } = headers
  const origin = `${headers['x-forwarded-proto'] === 'https' ? 'https' : 'http'}://${host}`
  if (origin === lastOrigin || (HOST.test(host) && URL.canParse(origin))) {
    lastOrigin = origin
    return origin
  }
  throw new Refusal(400, { code: '400', message: 'The Host header names no host' })
}

import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo, Socket } from 'node:net'
import type { Duplex } from 'node:stream'
import { isThisMachine } from '../../../src/core/site/this-machine.ts'
import { lineOf } from '../limits/peers.ts'
import type { Settings } from '../settings.ts'
import { isUnreadable, json, type Outgoing, Refusal } from './exchange.ts'
import { send } from './wire.ts'

export interface Door {
  url: string
  /** Lets those who are being answered have their answers. */
  close(): Promise<void>
}

/** A request on its way. */
export interface Exchange {
  /** Is called when it is over, however it ended. */
  onEnd(work: () => void): void
  abort(): void
}

const options = {
  /** Lists of ids travel in addresses, which the usual limit of 16 KB would cut off. */
  maxHeaderSize: 32 * 1024,
  headersTimeout: 20_000,
  connectionsCheckingInterval: 5000,
  keepAliveTimeout: 65_000,
}

const CLIENT_ERRORS: Record<string, string> = {
  HPE_HEADER_OVERFLOW: '431 Request Header Fields Too Large',
  ERR_HTTP_REQUEST_TIMEOUT: '408 Request Timeout',
}

/** Browsers wait for an answer before they ask again on the same connection. */
const MOST_UNANSWERED = 5
/**
 * From one address: a full hall's. Beyond that, those over which nothing is asked make room. A proxy on this machine brings
 * everybody's, and has limits of its own.
 */
const MOST_CONNECTIONS = 1200
/** As long as the longest answers take. */
const CLOSING_PATIENCE_MS = 20_000

/** Listens for requests; whatever goes wrong, the caller gets an answer that gives nothing away. */
export async function openDoor(
  { port, host }: Pick<Settings, 'port' | 'host'>,
  answer: (request: IncomingMessage, exchange: Exchange) => Promise<Outgoing>,
  upgrade: (request: IncomingMessage, socket: Duplex, head: Buffer) => boolean,
): Promise<Door> {
  const unanswered = new Map<Duplex, Set<() => void>>()
  let isClosing = false
  let allAnswered = () => {}

  function begin(socket: Socket, response: ServerResponse): Exchange {
    const endings: (() => void)[] = []
    const own = unanswered.get(socket) ?? new Set()
    const end = () => {
      if (!own.delete(end)) return
      if (!own.size) unanswered.delete(socket)
      for (const work of endings) work()
      if (!unanswered.size) allAnswered()
    }
    unanswered.set(socket, own.add(end))
    response.once('close', end)
    return {
      onEnd: (work) => (own.has(end) ? endings.push(work) : work()),
      abort: () => socket.destroy(),
    }
  }

  const server = createServer(options, (request, response) => {
    const { socket } = request
    if (socket.destroyed || (unanswered.get(socket)?.size ?? 0) >= MOST_UNANSWERED) return socket.destroy()
    answer(request, begin(socket, response))
      .catch((error) => refuse(error, request))
      .then((outgoing) => {
        if (isClosing) response.shouldKeepAlive = false
        return send(request, response, outgoing)
      })
      .catch((error) => abandon(response, error))
  })
  const connections = new Map<string, Set<Duplex>>()
  function forget(socket: Duplex, line: string) {
    const own = connections.get(line)
    own?.delete(socket)
    if (!own?.size) connections.delete(line)
  }
  server.on('connection', (socket: Socket) => {
    const line = lineOf(socket.remoteAddress ?? '')
    const own = connections.get(line) ?? new Set()
    connections.set(line, own.add(socket))
    if (own.size > MOST_CONNECTIONS && !isThisMachine(line)) {
      const idle = [...own].find((one) => !unanswered.has(one)) ?? socket
      forget(idle, line)
      idle.destroy()
    }
    socket.once('close', () => {
      forget(socket, line)
      // An answer that waits behind another one has no event of its own when the connection breaks.
      for (const end of unanswered.get(socket) ?? []) end()
    })
  })
  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy())
    // Those who take these have limits of their own.
    forget(socket, lineOf(request.socket.remoteAddress ?? ''))
    if (!upgrade(request, socket, head)) socket.end('HTTP/1.1 404 Not Found\r\nConnection: close\r\n\r\n')
  })
  server.on('clientError', ({ code = '' }: NodeJS.ErrnoException, socket: Socket) => {
    // Browsers open connections ahead: an answer to nothing would be taken for that to the first request.
    if (!socket.writable || !socket.bytesRead) return socket.destroy()
    socket.end(`HTTP/1.1 ${CLIENT_ERRORS[code] ?? '400 Bad Request'}\r\nConnection: close\r\n\r\n`)
  })
  await new Promise<void>((ready, failed) => {
    server.once('error', failed)
    server.listen(port, host, ready)
  })
  const isEverywhere = host === '0.0.0.0' || host === '::'
  const name = isEverywhere ? 'localhost' : host.includes(':') ? `[${host}]` : host
  return {
    url: `http://${name}:${(server.address() as AddressInfo).port}`,
    async close() {
      isClosing = true
      const patience = setTimeout(() => {
        allAnswered()
        server.closeAllConnections()
      }, CLOSING_PATIENCE_MS)
      // It goes on listening meanwhile: an answer may need others from this same server.
      if (unanswered.size)
        await new Promise<void>((done) => {
          allAnswered = done
        })
      const closed = new Promise((done) => server.close(done))
      const idle = setInterval(() => server.closeIdleConnections(), 20)
      await closed
      clearInterval(idle)
      clearTimeout(patience)
    },
  }
}

function refuse(error: unknown, { errored }: IncomingMessage): Outgoing {
  if (error instanceof Refusal) return json(error.status, error.body)
  if (isUnreadable(error)) return describe(400, 'The request holds a value that cannot be read')
  // Whoever has gone before all was sent hears nothing any more.
  if (error !== errored) console.error('[Backend] request failed:', error)
  return describe(500, 'The server could not answer this request')
}

/** Each service's client finds the message where it looks for one. */
const describe = (status: number, message: string) =>
  json(status, { code: String(status), message, msg: message, details: null, hint: null })

function abandon(response: ServerResponse, error: unknown) {
  // Whoever asked may have gone before the end.
  const isGone = (error as NodeJS.ErrnoException).code === 'ERR_STREAM_PREMATURE_CLOSE'
  if (!isGone) console.error('[Backend] answer lost:', error)
  response.destroy()
}

import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Duplex } from 'node:stream'
import { isUnreadable, json, type Outgoing, Refusal } from './exchange.ts'
import type { Settings } from './settings.ts'
import { send } from './wire.ts'

export interface Door {
  url: string
  close(): Promise<void>
}

/** Lists of ids travel in addresses, which the usual limit of 16 KB would cut off. */
const HEADER_BYTES = 256 * 1024

/** Listens for requests; whatever goes wrong, the caller gets an answer that gives nothing away. */
export async function openDoor(
  { port, host }: Pick<Settings, 'port' | 'host'>,
  answer: (request: IncomingMessage) => Promise<Outgoing>,
  upgrade: (request: IncomingMessage, socket: Duplex, head: Buffer) => boolean,
): Promise<Door> {
  const options = { maxHeaderSize: HEADER_BYTES, keepAliveTimeout: 65_000 }
  const server = createServer(options, (request, response) => {
    answer(request)
      .catch(refuse)
      .then((outgoing) => send(request, response, outgoing))
      .catch((error) => abandon(response, error))
  })
  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy())
    if (!upgrade(request, socket, head)) socket.end('HTTP/1.1 404 Not Found\r\nConnection: close\r\n\r\n')
  })
  server.on('clientError', (error: NodeJS.ErrnoException, socket) => {
    if (!socket.writable) return
    const isTooLong = error.code === 'HPE_HEADER_OVERFLOW'
    const status = isTooLong ? '431 Request Header Fields Too Large' : '400 Bad Request'
    socket.end(`HTTP/1.1 ${status}\r\nConnection: close\r\n\r\n`)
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
      const closed = new Promise((done) => server.close(done))
      // Who is being answered gets his answer; those who only hold a connection are sent away.
      server.closeIdleConnections()
      const patience = setTimeout(() => server.closeAllConnections(), 2000)
      await closed
      clearTimeout(patience)
    },
  }
}

function refuse(error: unknown): Outgoing {
  if (error instanceof Refusal) return json(error.status, error.body)
  if (isUnreadable(error)) return describe(400, 'The request holds a value that cannot be read')
  console.error('[Backend] request failed:', error)
  return describe(500, 'The server could not answer this request')
}

/** Each service's client finds the message where it looks for one. */
const describe = (status: number, message: string) =>
  json(status, { code: String(status), message, msg: message, details: null, hint: null })

function abandon(response: ServerResponse, error: unknown) {
  console.error('[Backend] answer lost:', error)
  response.destroy()
}

import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import { CLOSED_FOR_GOOD, POKER_PROTOCOL, type ServerMessage } from '../../src/poker/protocol.ts'
import { readIncoming } from './incoming.ts'
import { passOn } from './pass-on.ts'
import type { Records } from './records.ts'
import type { Client, Table } from './table.ts'
import type { Tables } from './tables.ts'

const LARGEST_MESSAGE = 4096
const MOST_MESSAGES_A_SECOND = 20
/** Who doesn't read what he is sent is let go: he comes back and sees the table afresh. */
const MOST_UNSENT = 256 * 1024
const PING_EVERY_MS = 20_000
const LONGEST_SILENCE_MS = 50_000
const TRY_AGAIN = 1013
const UUID = /^[\da-f]{8}-(?:[\da-f]{4}-){3}[\da-f]{12}$/i

const readId = ({ url = '/' }: IncomingMessage, name: string) =>
  UUID.exec(new URL(url, 'http://localhost').searchParams.get(name) ?? '')?.[0] ?? null

/** The time at which a token ends, by its own word: whether it is genuine is the backend's to say. */
function readExpiry(token: string | null): number {
  try {
    const claims = Buffer.from(token?.split('.')[1] ?? '', 'base64url').toString()
    return Number(JSON.parse(claims).exp) * 1000 || Number.POSITIVE_INFINITY
  } catch {
    return Number.POSITIVE_INFINITY
  }
}

/** Brings people to their tables. */
export function createSockets(records: Records, tables: Tables) {
  const server = new WebSocketServer({
    noServer: true,
    maxPayload: LARGEST_MESSAGE,
    handleProtocols: (offered) => (offered.has(POKER_PROTOCOL) ? POKER_PROTOCOL : false),
  })
  const heardAt = new Map<WebSocket, number>()

  async function open(socket: WebSocket, request: IncomingMessage, table: Table | null) {
    const tableId = readId(request, 'tableId')
    // The token travels beside the protocol's name, so that it stands in no address and no log.
    const [, token = null] = (request.headers['sec-websocket-protocol'] ?? '').split(/\s*,\s*/)
    const early: string[] = []
    let hear = (text: string) => {
      if (early.push(text) > MOST_MESSAGES_A_SECOND) socket.terminate()
    }
    let second = 0
    let count = 0
    const tell = (message: ServerMessage) => {
      if (socket.bufferedAmount > MOST_UNSENT) return socket.terminate()
      if (socket.readyState === socket.OPEN) socket.send(JSON.stringify(message))
    }
    heardAt.set(socket, Date.now())
    socket.on('pong', () => heardAt.set(socket, Date.now()))
    socket.on('error', () => socket.terminate())
    socket.on('close', () => heardAt.delete(socket))
    socket.on('message', (data) => {
      const now = Date.now()
      heardAt.set(socket, now)
      if (Math.floor(now / 1000) !== second) {
        second = Math.floor(now / 1000)
        count = 0
      }
      if (++count > MOST_MESSAGES_A_SECOND) return socket.terminate()
      hear(String(data))
    })
    tell({ type: 'connected', serverVersion: '1', buildTag: '', engine: 'holdem', timestamp: Date.now() })

    const visitor = tableId && (await records.enter(token, tableId, readId(request, 'playerId')))
    const refusal = visitor ? visitor.error : 'Стол не найден'
    if (!visitor || refusal) {
      tell({ type: 'error', error: refusal ?? '', message: refusal ?? '' })
      return socket.close(CLOSED_FOR_GOOD, 'Refused')
    }
    if (!table) return socket.close(TRY_AGAIN, 'The table is on its way to another server')
    const client: Client = {
      playerId: visitor.player?.playerId ?? null,
      isAdmin: visitor.isAdmin,
      expiresAt: readExpiry(token),
      tell,
      close: (code, reason) => socket.close(code, reason),
    }
    if (socket.readyState !== socket.OPEN) return
    table.enter(client)
    socket.on('close', () => table.leave(client))
    hear = (text) => {
      const message = readIncoming(text)
      if (message) table.hear(client, message)
    }
    for (const text of early) hear(text)
  }

  const pings = setInterval(() => {
    for (const [socket, time] of heardAt) {
      if (time < Date.now() - LONGEST_SILENCE_MS) socket.terminate()
      else socket.ping()
    }
  }, PING_EVERY_MS)

  return {
    async upgrade(request: IncomingMessage, stream: Duplex, head: Buffer) {
      const id = readId(request, 'tableId')
      const table = id && (await tables.find(id))
      const other = id && !table && (await records.findServer(id))
      if (other) return passOn(other, request, stream, head)
      server.handleUpgrade(request, stream, head, (socket) =>
        open(socket, request, table || null).catch((error) => {
          console.warn('[Game server] nobody let in:', error)
          socket.close(TRY_AGAIN, 'Not now')
        }),
      )
    },
    close() {
      clearInterval(pings)
      for (const socket of heardAt.keys()) socket.close(1012, 'The server is restarting')
      server.close()
    },
  }
}

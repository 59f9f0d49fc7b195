import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import {
  CLOSED_FOR_GOOD,
  OPENED_ELSEWHERE,
  POKER_PROTOCOL,
  PRACTICE_TABLE,
  REFUSED,
  SERVER_RESTARTS,
  type ServerMessage,
} from '../../src/poker/protocol.ts'
import { createFairQueue } from '../server/limits/fair-queue.ts'
import { findPeer, lineOf } from '../server/limits/peers.ts'
import { createShares, type Holder } from '../server/limits/shares.ts'
import { readIncoming } from './incoming.ts'
import { passOn } from './pass-on.ts'
import { type Practice, practiceVisitor } from './practice.ts'
import type { Records, Visitor } from './records.ts'
import type { Client } from './table/floor.ts'
import type { Table } from './table/table.ts'
import type { Tables } from './tables.ts'
import { readClaims, watchVisitors } from './visitors.ts'

const LARGEST_MESSAGE = 4096
const MOST_MESSAGES_A_SECOND = 20
/** In bytes. A client that doesn't read is disconnected: it connects again and is told how the table stands by then. */
const MOST_UNSENT = 256 * 1024
const PING_EVERY_MS = 20_000
const LONGEST_SILENCE_MS = 50_000
const TRY_AGAIN = 1013
/** Browsers send it when somebody leaves the page; a line that is cut says nothing. */
const PAGE_CLOSED = 1001
/** From one line, which may be that of a whole hall. Whoever has the most loses some when there are more. */
const MOST_SOCKETS = 500
/** Letting somebody in takes several questions to the backend, so only a few come in at a time. */
const COMING_IN = { each: 4, all: 16 }
const UUID = /^[\da-f]{8}-(?:[\da-f]{4}-){3}[\da-f]{12}$/i

const PRACTICE_IS_FULL = 'Все тренировочные столы заняты. Загляните немного позже'

const parameterOf = ({ url = '/' }: IncomingMessage, name: string) =>
  new URL(url, 'http://localhost').searchParams.get(name) ?? ''
const readId = (text = '') => UUID.exec(text)?.[0] ?? null

/** A client may connect without naming a table, to give one order: that names it, and only its outcome is told. */
const ANSWERS: readonly ServerMessage['type'][] = ['players_reloaded', 'error']
const tableNamedIn = (socket: WebSocket) =>
  new Promise<string | null>((done) =>
    socket.once('message', (data) => done(readId(/"tableId"\s*:\s*"([^"]*)"/.exec(String(data))?.[1]))),
  )

interface Comer extends Holder {
  stream: Duplex
}

/** Brings people to their tables. */
export function createSockets(records: Records, tables: Tables, practice: Practice) {
  const server = new WebSocketServer({
    noServer: true,
    maxPayload: LARGEST_MESSAGE,
    handleProtocols: (offered) => (offered.has(POKER_PROTOCOL) ? POKER_PROTOCOL : false),
  })
  const heardAt = new Map<WebSocket, number>()
  const visitors = watchVisitors(records)
  const comers = createShares<Comer>(MOST_SOCKETS, ({ stream }) => stream.destroy())
  const queue = createFairQueue(COMING_IN)

  /** Spectators without an account all get the same answer. Those who come while it is on its way share it. */
  const unknown = new Map<string, Promise<Visitor>>()
  function enterUnknown(id: string, line: string): Promise<Visitor> {
    const answer = unknown.get(id) ?? records.enter(null, id, null, line).finally(() => unknown.delete(id))
    unknown.set(id, answer)
    return answer
  }

  async function receive(
    socket: WebSocket,
    request: IncomingMessage,
    token: string | null,
  ): Promise<[Visitor, Table | null]> {
    const named = parameterOf(request, 'tableId')
    const line = lineOf(findPeer(request))
    if (named === PRACTICE_TABLE) {
      const table = practice.find(line, parameterOf(request, 'window'))
      return [{ player: practiceVisitor, isAdmin: false, error: table ? null : PRACTICE_IS_FULL }, table]
    }
    const id = named ? readId(named) : await tableNamedIn(socket)
    if (!id) return [{ player: null, isAdmin: false, error: 'Стол не найден' }, null]
    return queue({ line }, async () => {
      const playerId = readId(parameterOf(request, 'playerId'))
      const isKnown = token || playerId
      const visitor = await (isKnown ? records.enter(token, id, playerId, line) : enterUnknown(id, line))
      if (token) visitors.admit(socket, token, id, visitor)
      return [visitor, await tables.find(id)]
    })
  }

  async function open(socket: WebSocket, request: IncomingMessage, comer: Comer) {
    // The token travels beside the protocol's name, so that it stands in no address and no log.
    const [, token = null] = (request.headers['sec-websocket-protocol'] ?? '').split(/\s*,\s*/)
    const early: string[] = []
    let hear = (text: string) => {
      if (early.push(text) > MOST_MESSAGES_A_SECOND) socket.terminate()
    }
    let second = 0
    let count = 0
    const isOrder = !parameterOf(request, 'tableId')
    let isGathering = false
    const tell = (message: ServerMessage) => {
      if (isOrder && !ANSWERS.includes(message.type)) return
      if (socket.bufferedAmount > MOST_UNSENT) return socket.terminate()
      if (socket.readyState !== socket.OPEN) return
      // What follows from one act goes out together.
      if (!isGathering) {
        isGathering = true
        comer.stream.cork()
        setImmediate(() => {
          isGathering = false
          comer.stream.uncork()
        })
      }
      socket.send(JSON.stringify(message))
    }
    heardAt.set(socket, performance.now())
    socket.on('pong', () => heardAt.set(socket, performance.now()))
    socket.on('error', () => socket.terminate())
    socket.on('close', () => heardAt.delete(socket))
    socket.on('message', (data) => {
      // Whoever was sent away may go on talking for a while.
      if (socket.readyState !== socket.OPEN) return
      const now = performance.now()
      heardAt.set(socket, now)
      if (Math.floor(now / 1000) !== second) {
        second = Math.floor(now / 1000)
        count = 0
      }
      if (++count > MOST_MESSAGES_A_SECOND) return socket.terminate()
      hear(String(data))
    })
    tell({ type: 'connected', serverVersion: '1', buildTag: '', engine: 'holdem', timestamp: Date.now() })

    const [visitor, table] = await receive(socket, request, token)
    const { player, isAdmin, error } = visitor
    comer.account = player?.playerId ?? null
    if (error) {
      tell({ type: 'error', error, message: error })
      return socket.close(REFUSED, error)
    }
    if (!table) return socket.close(TRY_AGAIN, 'The table is on its way to another server')
    const { exp } = readClaims(token)
    const knowsCode = parameterOf(request, 'knows') === String(OPENED_ELSEWHERE)
    const client: Client = {
      playerId: player?.playerId ?? null,
      isAdmin,
      window: parameterOf(request, 'window'),
      attempt: Number(parameterOf(request, 'attempt')),
      expiresAt: exp ? exp * 1000 : Number.POSITIVE_INFINITY,
      tell,
      close: (code, reason) =>
        socket.close(code === OPENED_ELSEWHERE && !knowsCode ? CLOSED_FOR_GOOD : code, reason),
    }
    if (socket.readyState !== socket.OPEN) return
    table.enter(client)
    socket.on('close', (code) => {
      client.hasClosedPage = code === PAGE_CLOSED
      table.leave(client)
    })
    hear = (text) => {
      const message = readIncoming(text)
      if (message) table.hear(client, message)
    }
    for (const text of early) hear(text)
  }

  const pings = setInterval(() => {
    for (const [socket, time] of heardAt) {
      if (time < performance.now() - LONGEST_SILENCE_MS) socket.terminate()
      else socket.ping()
    }
  }, PING_EVERY_MS)

  return {
    async upgrade(request: IncomingMessage, stream: Duplex, head: Buffer) {
      // The application's pages leave the protocol out when a try has failed. They come again with it, and their token.
      if (parameterOf(request, 'knows') && !request.headers['sec-websocket-protocol'])
        return stream.end('HTTP/1.1 400 Bad Request\r\nConnection: close\r\n\r\n')
      const line = lineOf(findPeer(request))
      const comer: Comer = { line, stream }
      if (!comers.add(comer)) return stream.destroy()
      stream.once('close', () => comers.remove(comer))
      const id = readId(parameterOf(request, 'tableId'))
      const other =
        id && (await queue({ line }, async () => !(await tables.find(id)) && records.findServer(id)))
      if (other) return passOn(other, request, stream, head)
      server.handleUpgrade(request, stream, head, (socket) =>
        open(socket, request, comer).catch((error) => {
          console.warn('[Game server] nobody let in:', error)
          socket.close(TRY_AGAIN, 'Not now')
        }),
      )
    },
    close() {
      clearInterval(pings)
      visitors.close()
      for (const socket of heardAt.keys()) socket.close(SERVER_RESTARTS, 'The server is restarting')
      server.close()
    },
  }
}

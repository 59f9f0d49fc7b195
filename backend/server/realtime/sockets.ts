import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import type { Realtime } from '../http/exchange.ts'
import type { WaitForProcess } from '../limits/fair-queue.ts'
import { findPeer, lineOf } from '../limits/peers.ts'
import { createShares, type Holder } from '../limits/shares.ts'
import { decode, encode, type Message, type Version } from './protocol.ts'

/** `account` is for the listener to set, as soon as it knows. */
export interface Connection extends Holder {
  version: Version
  /** The key that the client named when it connected. */
  apiKey: string
  send(frame: Buffer): void
  tell(message: Message): void
  giveUp(): void
}

interface Listener {
  opened(connection: Connection): void
  /** Is called for one message of a connection at a time, in their order. */
  heard(connection: Connection, message: Message): Promise<void>
  closed(connection: Connection): void
}

const KB = 1024
/** Of one line: a full hall's, with several devices each. Whoever has the most loses some when there are more. */
const MOST_SOCKETS = 1000
const LARGEST_MESSAGE = 64 * KB
/** Nothing more is read of a connection until its last message is dealt with; so many may have arrived by then. */
const MOST_WAITING = 200
/** A client that doesn't read what it gets is given up: it comes back and loads afresh. */
const MOST_UNSENT = 1024 * KB
/** In all connections together. Beyond that, those with the most are given up. */
const MOST_UNSENT_OF_ALL = 32 * 1024 * KB
const LOOK_EVERY_MS = 250
/** A browser answers a ping even for a page that sleeps, so silence means that nobody is there. */
const PING_EVERY_MS = 20_000
const LONGEST_SILENCE_MS = 50_000
const FAREWELL_MS = 500
const RESTARTING = 1012

/** Carries messages; what they mean is the listener's business. `waitForProcess` says when the next may be looked at. */
export function createSockets(listener: Listener, waitForProcess: WaitForProcess): Realtime {
  const server = new WebSocketServer({
    noServer: true,
    maxPayload: LARGEST_MESSAGE,
    clientTracking: false,
    allowSynchronousEvents: false,
  })
  const heardAt = new Map<WebSocket, number>()
  const open = createShares<Connection & { socket: WebSocket }>(MOST_SOCKETS, ({ socket }) =>
    socket.terminate(),
  )
  let opened = 0

  function welcome(socket: WebSocket, stream: Duplex, request: IncomingMessage) {
    const { searchParams } = new URL(request.url ?? '/', 'http://localhost')
    const version = searchParams.get('vsn') === '2.0.0' ? '2.0.0' : '1.0.0'
    const line = lineOf(findPeer(request))
    const asker = { line, account: String(++opened) }
    const send = (frame: Buffer) => {
      if (socket.bufferedAmount > MOST_UNSENT) return socket.terminate()
      if (socket.readyState !== socket.OPEN) return
      // What is sent in one go leaves in one go: hundreds of changed rows cost a few writes.
      if (!stream.writableCorked) {
        stream.cork()
        queueMicrotask(() => stream.uncork())
      }
      socket.send(frame, { binary: false })
    }
    const connection: Connection & { socket: WebSocket } = {
      socket,
      version,
      apiKey: searchParams.get('apikey') ?? '',
      line,
      send,
      tell: (message) => send(encode(message, version)),
      giveUp: () => socket.terminate(),
    }
    if (!open.add(connection)) return socket.terminate()
    let waiting = 0
    let lastHeard = Promise.resolve()
    async function hear(data: Buffer, isBinary: boolean) {
      await waitForProcess(asker)
      const message = decode(data, isBinary)
      if (message) await listener.heard(connection, message)
      if (!--waiting) socket.resume()
    }
    const alive = () => heardAt.set(socket, performance.now())
    alive()
    listener.opened(connection)
    socket.on('pong', alive)
    socket.on('message', (data, isBinary) => {
      alive()
      if (++waiting > MOST_WAITING) return socket.terminate()
      socket.pause()
      lastHeard = lastHeard.then(() => hear(data as Buffer, isBinary)).catch(() => socket.terminate())
    })
    socket.on('error', () => socket.terminate())
    socket.on('close', () => {
      heardAt.delete(socket)
      open.remove(connection)
      listener.closed(connection)
    })
  }

  function giveUpSlowest() {
    const behind = [...heardAt.keys()].filter((socket) => socket.bufferedAmount)
    let unsent = behind.reduce((total, { bufferedAmount }) => total + bufferedAmount, 0)
    if (unsent <= MOST_UNSENT_OF_ALL) return
    for (const socket of behind.sort((a, b) => b.bufferedAmount - a.bufferedAmount)) {
      unsent -= socket.bufferedAmount
      socket.terminate()
      if (unsent <= MOST_UNSENT_OF_ALL) return
    }
  }

  const looks = setInterval(giveUpSlowest, LOOK_EVERY_MS)
  const pings = setInterval(() => {
    for (const [socket, time] of heardAt) {
      if (time < performance.now() - LONGEST_SILENCE_MS) socket.terminate()
      else socket.ping()
    }
  }, PING_EVERY_MS)

  return {
    upgrade(request, socket, head) {
      server.handleUpgrade(request, socket, head, (opened) => welcome(opened, socket, request))
    },
    async close() {
      clearInterval(looks)
      clearInterval(pings)
      server.close()
      const farewells = [...heardAt.keys()].map(
        (socket) =>
          new Promise((done) => {
            socket.once('close', done)
            socket.close(RESTARTING)
            setTimeout(() => socket.terminate(), FAREWELL_MS).unref()
          }),
      )
      await Promise.all(farewells)
    },
  }
}

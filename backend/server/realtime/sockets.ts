import type { Duplex } from 'node:stream'
import { type WebSocket, WebSocketServer } from 'ws'
import type { Realtime } from '../exchange.ts'
import { decode, encode, type Message, type Version } from './protocol.ts'

export interface Connection {
  version: Version
  /** The key that the client named when it connected. */
  apiKey: string
  send(frame: string): void
  tell(message: Message): void
}

interface Listener {
  opened(connection: Connection): void
  /** Is called for one message of a connection at a time, in their order. */
  heard(connection: Connection, message: Message): Promise<void>
  closed(connection: Connection): void
}

const LARGEST_MESSAGE = 256 * 1024
/** A client that sends faster than it can be served is given up. */
const MOST_WAITING = 500
/** So is one that doesn't read what it gets: it comes back and loads afresh. */
const MOST_UNSENT_BYTES = 16 * 1024 * 1024
/** A browser answers a ping even for a page that sleeps, so silence means that nobody is there. */
const PING_EVERY_MS = 20_000
const LONGEST_SILENCE_MS = 50_000
const FAREWELL_MS = 500
const RESTARTING = 1012

/** Carries messages; what they mean is the listener's business. */
export function createSockets(listener: Listener): Realtime {
  const server = new WebSocketServer({ noServer: true, maxPayload: LARGEST_MESSAGE, clientTracking: false })
  const heardAt = new Map<WebSocket, number>()

  function open(socket: WebSocket, stream: Duplex, address: URL) {
    const version = address.searchParams.get('vsn') === '2.0.0' ? '2.0.0' : '1.0.0'
    const send = (frame: string) => {
      if (socket.bufferedAmount > MOST_UNSENT_BYTES) return socket.terminate()
      if (socket.readyState !== socket.OPEN) return
      // What is sent in one go leaves in one go: hundreds of changed rows cost a few writes.
      if (!stream.writableCorked) {
        stream.cork()
        queueMicrotask(() => stream.uncork())
      }
      socket.send(frame)
    }
    const connection: Connection = {
      version,
      apiKey: address.searchParams.get('apikey') ?? '',
      send,
      tell: (message) => send(encode(message, version)),
    }
    let waiting = 0
    let turn = Promise.resolve()
    const alive = () => heardAt.set(socket, Date.now())
    alive()
    listener.opened(connection)
    socket.on('pong', alive)
    socket.on('message', (data, isBinary) => {
      alive()
      const message = decode(data as Buffer, isBinary)
      if (!message) return
      if (++waiting > MOST_WAITING) return socket.terminate()
      turn = turn.then(() => listener.heard(connection, message)).finally(() => waiting--)
    })
    socket.on('error', () => socket.terminate())
    socket.on('close', () => {
      heardAt.delete(socket)
      listener.closed(connection)
    })
  }

  const pings = setInterval(() => {
    for (const [socket, time] of heardAt) {
      if (time < Date.now() - LONGEST_SILENCE_MS) socket.terminate()
      else socket.ping()
    }
  }, PING_EVERY_MS)

  return {
    upgrade(request, socket, head) {
      const address = new URL(request.url ?? '/', 'http://localhost')
      server.handleUpgrade(request, socket, head, (opened) => open(opened, socket, address))
    },
    async close() {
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

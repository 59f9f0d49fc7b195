/*
 * Keeps one child process running for the tables and hands it the WebSocket connections for
 * `/ws/poker`. The child's port is the shared state: it is set by the child's message, zero
 * whenever no child is ready, and decides whether `upgrade` passes a connection on or answers 503.
 * An exit leads to a new start until `close` is called.
 */
import { type ChildProcess, fork } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { fileURLToPath } from 'node:url'
import { passOn } from '../game-server/pass-on.ts'

const program = fileURLToPath(new URL('../game-server/main.ts', import.meta.url))
const compilerRest = new URL('rest-compiler.mjs', import.meta.url).href
const RESTART_MS = 500

interface Backend {
  url: string
  serviceKey: string
  anonKey: string
}

/** The online tables, in a process of their own: whatever happens there, no clock in a hall stops. */
export function createGameServer() {
  // The next one takes up the tables of the one before at once.
  const id = randomUUID()
  let child: ChildProcess | null = null
  let port = 0
  let isClosing = false

  function start(backend: Backend) {
    child = fork(program, {
      execArgv: ['--import', 'tsx', '--import', compilerRest],
      env: {
        ...process.env,
        PORT: '0',
        HOST: '127.0.0.1',
        GAME_SERVER_ID: id,
        BACKEND_URL: backend.url,
        BACKEND_ANON_KEY: backend.anonKey,
        BACKEND_SERVICE_KEY: backend.serviceKey,
      },
    })
    // The child is given `PORT` 0, so its real port is known only from this message.
    child.on('message', (told: { port: number }) => {
      port = told.port
    })
    child.on('exit', (code) => {
      port = 0
      if (isClosing) return
      console.error(`[Game server] ended with ${code}, starts again`)
      // Asked again when the timer fires: `close` may come within the 500 ms, and a child forked
      // after it would be left running.
      setTimeout(() => isClosing || start(backend), RESTART_MS)
    })
  }

  return {
    start,
    upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): boolean {
      // False leaves the connection to the caller. `/ws/poker?a=1` is taken, `/ws/poker/1` is not.
      if (!/^\/ws\/poker(\?|$)/.test(request.url ?? '')) return false
      if (port) passOn(`127.0.0.1:${port}`, request, socket, head)
      else socket.end('HTTP/1.1 503 Service Unavailable\r\nConnection: close\r\n\r\n')
      return true
    },
    async close() {
      isClosing = true
      const running = child
      if (!running || running.exitCode !== null) return
      await new Promise((done) => {
        // Listens before the signal goes out, so the exit cannot be missed.
        running.once('exit', done)
        running.kill('SIGTERM')
      })
    },
  }
}

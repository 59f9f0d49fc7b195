import { type ChildProcess, fork } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { fileURLToPath } from 'node:url'
import { type WebSocket, WebSocketServer } from 'ws'
import { POKER_PROTOCOL, SERVER_RESTARTS } from '../../src/poker/protocol.ts'
import { passOn } from '../game-server/pass-on.ts'
import { logWithoutWaiting } from '../server/log.ts'

const program = fileURLToPath(new URL('../game-server/main.ts', import.meta.url))
const compilerRest = new URL('rest-compiler.mjs', import.meta.url).href
const RESTART_MS = 500
const ASK_EVERY_MS = 1000
/**
 * Questions without an answer. They are counted, not timed: on a busy machine both sides are late. While it starts,
 * it loads its program and can't answer yet.
 */
const SILENT = 3
const HANGING = 10
const NEVER_STARTED = 90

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
  let unanswered = 0
  let isClosing = false
  const door = new WebSocketServer({ noServer: true, handleProtocols: () => POKER_PROTOCOL })

  function start(backend: Backend) {
    const started = fork(program, {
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
    logWithoutWaiting()
    child = started
    process.env.GAME_SERVER_PID = String(started.pid ?? '')
    unanswered = 0
    started.on('message', (told: { port: number }) => {
      port = told.port
      unanswered = 0
    })
    const asking = setInterval(() => {
      if (unanswered++ < (port ? HANGING : NEVER_STARTED))
        return started.connected && started.send('still there?')
      console.error('[Game server] hangs, is ended')
      started.kill('SIGKILL')
    }, ASK_EVERY_MS)
    // It can't be started, or is asked something after its end, of which we hear a moment later.
    started.on('error', ({ message }) => console.error('[Game server]', message))
    started.on('close', (code, signal) => {
      clearInterval(asking)
      child = null
      port = 0
      process.env.GAME_SERVER_PID = ''
      if (isClosing) return
      console.error(`[Game server] ended with ${signal ?? code}, starts again`)
      setTimeout(() => isClosing || start(backend), RESTART_MS)
    })
  }

  /** A browser learns nothing from a refused connection, but reads with which code an open one is closed. */
  const sayThatItRestarts = (socket: WebSocket) => socket.close(SERVER_RESTARTS, 'The server is restarting')

  return {
    start,
    upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): boolean {
      if (!/^\/ws\/poker(\?|$)/.test(request.url ?? '')) return false
      if (port && unanswered < SILENT) passOn(`127.0.0.1:${port}`, request, socket, head)
      else door.handleUpgrade(request, socket, head, sayThatItRestarts)
      return true
    },
    async close() {
      isClosing = true
      const running = child
      if (!running) return
      await new Promise((done) => {
        running.once('close', done)
        running.kill('SIGTERM')
      })
    },
  }
}

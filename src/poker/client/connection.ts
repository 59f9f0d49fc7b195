import { createLogger } from '@/core/logger.ts'
import {
  CLOSED_FOR_GOOD,
  type ClientMessage,
  POKER_PROTOCOL,
  SERVER_RESTARTS,
  TOKEN_EXPIRED,
} from '../protocol.ts'

const log = createLogger('GameServer')

export type ConnectionStatus = 'disconnected' | 'connecting' | 'connected' | 'reconnecting'

const RECONNECT_DELAYS_MS = [1000, 2000, 5000, 10_000, 30_000] as const
const PING_INTERVAL_MS = 25_000
/** Whoever has asked and hears nothing for so long has lost the connection, whatever the network says. */
const ANSWER_MS = 6000
const OPENING_MS = 10_000
const WINDOW_CLOSING = 1001
const RESTARTING = 'Игровой сервер перезапускается'

/** Time, which a test lets pass faster. */
export interface Clock {
  now(): number
  /** The result calls it off. */
  after(ms: number, work: () => void): () => void
}

export interface ConnectionOptions {
  clock: Clock
  /** The WebSocket's, with table and player. */
  address: string
  /** Whose name the connection speaks in; null for a visitor. A fresh one where the last has run out. */
  readToken(isExpired: boolean): Promise<string | null>
  /** Survives a reload: who comes back asks for his seat. */
  marker: { has(): boolean; set(): void; remove(): void }
  onStatus(status: ConnectionStatus, reason?: string): void
  /** It broke or was ended from outside, with the WebSocket's code. */
  onLost?(code: number, reason: string): void
  onMessage(message: Record<string, unknown>): void
}

export interface Connection {
  connect(): void
  /** False: there was nobody to hear it, and it is not sent later. */
  send(message: ClientMessage): boolean
  /** Somebody looks again, or the network is back: no time to wait for the next try. */
  wake(): void
  /** Gives up the seat, too. Who only closes the window keeps it for a while. */
  disconnect(): void
  /** Keeps the seat. */
  close(): void
}

/** A table's connection, which comes back whenever it is lost. */
export function createConnection(options: ConnectionOptions): Connection {
  const { clock, address, readToken, marker, onStatus, onLost, onMessage } = options
  let socket: WebSocket | null = null
  let attempts = 0
  /** By window and number the server knows the newest try: a late one doesn't take its place. */
  const windowId = Math.random().toString(36).slice(2)
  let tries = 0
  let isExpired = false
  let isLost = false
  let lostBecause: string | undefined
  let opening: object | null = null
  let stopRetry = () => {}
  let stopPings = () => {}
  /** Set while an answer is due. */
  let stopWaiting: (() => void) | null = null

  function hear() {
    stopWaiting?.()
    stopWaiting = null
  }

  function waitFor(ms: number) {
    stopWaiting ??= clock.after(ms, () => lose(1006, 'No answer'))
  }

  function keepPinging() {
    stopPings = clock.after(PING_INTERVAL_MS, () => {
      write({ type: 'ping' })
      keepPinging()
    })
  }

  function stopTimers() {
    stopRetry()
    stopPings()
    hear()
  }

  function write(message: ClientMessage): boolean {
    if (socket?.readyState !== WebSocket.OPEN) {
      log.debug('not sent:', message)
      return false
    }
    socket.send(JSON.stringify(message))
    waitFor(ANSWER_MS)
    return true
  }

  /** The network may need minutes to end it: what becomes of an old socket is nobody's business any more. */
  function drop(code?: number, reason?: string) {
    stopTimers()
    opening = null
    if (!socket) return
    socket.onopen = socket.onmessage = socket.onclose = socket.onerror = null
    socket.close(code, reason)
    socket = null
  }

  function lose(code: number, reason: string) {
    log.debug('closed:', code, reason)
    drop()
    onLost?.(code, reason)
    isExpired = code === TOKEN_EXPIRED
    if (code === CLOSED_FOR_GOOD || code === WINDOW_CLOSING) return onStatus('disconnected', reason)
    const wait = RECONNECT_DELAYS_MS[Math.min(attempts, RECONNECT_DELAYS_MS.length - 1)] ?? 0
    isLost = true
    if (code === SERVER_RESTARTS) lostBecause = RESTARTING
    onStatus('reconnecting', lostBecause)
    stopRetry = clock.after(wait, () => {
      attempts++
      connect()
    })
  }

  async function connect() {
    if (socket || opening) return
    stopTimers()
    isLost = false
    onStatus('connecting', lostBecause)
    const mine = {}
    opening = mine
    // A session that can't be renewed now may be so at the next try.
    const token = await readToken(isExpired).catch(() => undefined)
    if (opening !== mine) return
    opening = null
    if (token === undefined) return lose(1006, 'No session')
    const numbered = `${address}&window=${windowId}&attempt=${++tries}`
    const opened = new WebSocket(numbered, token ? [POKER_PROTOCOL, token] : [POKER_PROTOCOL])
    socket = opened
    waitFor(OPENING_MS)
    let isHeard = false
    opened.onopen = () => {
      if (marker.has()) write({ type: 'reconnect_request' })
      marker.set()
      keepPinging()
    }
    opened.onmessage = ({ data }) => {
      hear()
      // A server that restarts opens the door, too, but only to close it.
      if (!isHeard) {
        isHeard = true
        attempts = 0
        lostBecause = undefined
        onStatus('connected')
      }
      try {
        const message = JSON.parse(String(data))
        if (message.type === 'reconnect_failed') marker.remove()
        onMessage(message)
      } catch (error) {
        log.debug('unreadable:', data, error)
      }
    }
    opened.onclose = ({ code, reason }) => lose(code, reason)
  }

  return {
    connect,
    // Not every message has an answer of its own.
    send: (message) => write(message) && write({ type: 'ping' }),
    wake() {
      if (isLost) connect()
      else write({ type: 'ping' })
    },
    disconnect() {
      isLost = false
      write({ type: 'leave_table' })
      drop(CLOSED_FOR_GOOD, 'User disconnect')
      onStatus('disconnected')
    },
    close() {
      isLost = false
      drop()
    },
  }
}

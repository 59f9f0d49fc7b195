import { createLogger } from '@/core/logger.ts'
import {
  CLOSED_FOR_GOOD,
  type ClientMessage,
  OPENED_ELSEWHERE,
  POKER_PROTOCOL,
  REFUSED,
  SERVER_RESTARTS,
  TOKEN_EXPIRED,
} from '../protocol.ts'

const log = createLogger('GameServer')

export type ConnectionStatus = 'disconnected' | 'connecting' | 'connected' | 'reconnecting'

const RECONNECT_DELAYS_MS = [1000, 2000, 5000, 10_000, 30_000] as const
const PING_INTERVAL_MS = 25_000
/** After so long without an answer the connection counts as lost, though the network may not have noticed. */
const ANSWER_MS = 6000
const OPENING_MS = 10_000
const WINDOW_CLOSING = 1001
const FINAL = [CLOSED_FOR_GOOD, WINDOW_CLOSING, OPENED_ELSEWHERE, REFUSED]
const RESTARTING = 'Игровой сервер перезапускается'

/** Time, which a test lets pass faster. */
export interface Clock {
  now(): number
  /** Calling the result cancels the work. */
  after(ms: number, work: () => void): () => void
}

export interface ConnectionOptions {
  clock: Clock
  /** The WebSocket's address, with table and player. */
  address: string
  /** Both again: some servers want to hear with each message who speaks, and where. */
  place?: { tableId: string; playerId: string | null }
  /** The access token, renewed where the last one has expired; null for a visitor without an account. */
  readToken(isExpired: boolean): Promise<string | null>
  /** Notes, also across a reload, that this tab was at the table: then it asks for its seat back. */
  marker?: { has(): boolean; set(): void; remove(): void }
  /** Is said first: there are servers that wait for it. */
  greeting?: ClientMessage
  /** With the WebSocket's code where the server has closed it for good. */
  onStatus(status: ConnectionStatus, reason?: string, code?: number): void
  /** The connection broke or was closed by the server, with the WebSocket's code. */
  onLost?(code: number, reason: string): void
  onMessage(message: Record<string, unknown>): void
}

export interface Connection {
  connect(): void
  /** False when there is no connection: the message is not sent later either. */
  send(message: ClientMessage): boolean
  /** Tries again at once, because the page is looked at again or the network is back. */
  wake(): void
  /** Leaves the table and gives up the seat. */
  disconnect(): void
  /** Ends the connection, but the server keeps the seat for a while. */
  close(): void
}

/** A table's connection, which comes back whenever it is lost. */
export function createConnection(options: ConnectionOptions): Connection {
  const { clock, address, place, readToken, marker, greeting, onStatus, onLost, onMessage } = options
  let socket: WebSocket | null = null
  let attempts = 0
  /** By window and number the server knows the newest try: a late one doesn't take its place. */
  const windowId = Math.random().toString(36).slice(2)
  let tries = 0
  let isExpired = false
  /**
   * A browser doesn't connect to a server that knows no sub-protocol. Until the server has said something, the next try
   * after one that failed goes without, or with it again.
   */
  let isBare = false
  let hasAnswered = false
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
    // A rebuy is the tournament's matter, at whichever table.
    const signed = message.type === 'tournament_rebuy' ? { playerId: place?.playerId } : place
    socket.send(JSON.stringify(message.type === 'ping' ? message : { ...message, ...signed }))
    waitFor(ANSWER_MS)
    return true
  }

  /** Stops listening first: the network may need minutes to end the old socket, and a new one is open by then. */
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
    if (FINAL.includes(code)) return onStatus('disconnected', reason, code)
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
    // A session that can't be renewed now may be renewed at the next try.
    const token = await readToken(isExpired).catch(() => undefined)
    if (opening !== mine) return
    opening = null
    if (token === undefined) return lose(1006, 'No session')
    const numbered = `${address}&window=${windowId}&attempt=${++tries}&knows=${OPENED_ELSEWHERE}`
    const offered = token ? [POKER_PROTOCOL, token] : [POKER_PROTOCOL]
    const opened = new WebSocket(numbered, isBare ? [] : offered)
    socket = opened
    waitFor(OPENING_MS)
    let isOpen = false
    let isHeard = false
    opened.onopen = () => {
      isOpen = true
      if (marker?.has()) write({ type: 'reconnect_request' })
      marker?.set()
      if (greeting) write(greeting)
      keepPinging()
    }
    opened.onmessage = ({ data }) => {
      hear()
      // Only a message proves the connection: a server that restarts accepts it, too, and closes it at once.
      if (!isHeard) {
        isHeard = hasAnswered = true
        attempts = 0
        lostBecause = undefined
        onStatus('connected')
      }
      try {
        const message = JSON.parse(String(data))
        if (message.type === 'reconnect_failed') marker?.remove()
        onMessage(message)
      } catch (error) {
        log.debug('unreadable:', data, error)
      }
    }
    opened.onclose = ({ code, reason }) => {
      if (!isOpen && !hasAnswered) isBare = !isBare
      lose(code, reason)
    }
  }

  return {
    connect,
    // Not every message is answered; a ping always is, and so shows whether the connection still works.
    send: (message) => write(message) && write({ type: 'ping' }),
    wake() {
      // Beside a backend that has just come back, the game server may take some seconds more.
      attempts = 0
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

import { type ServerMessage, TOKEN_EXPIRED } from '../../../src/poker/protocol.ts'
import type { Clock } from '../clock.ts'
import type { SeatRecord, TableRecord } from '../records.ts'
import type { Moment, Told } from './pace.ts'
import { type Scene, snapshotFor, type Turn } from './view.ts'

/** Somebody who looks at a table, from a seat or from outside. */
export interface Client {
  playerId: string | null
  isAdmin: boolean
  /** Through which window he looks, and how often it had connected before. */
  window?: string
  attempt?: number
  /** He has left the page himself; otherwise his line was cut. */
  hasClosedPage?: boolean
  /** When his token runs out. */
  expiresAt: number
  /** A bot isn't told that its bet is impossible: it makes the nearest one that is allowed. */
  isBot?: boolean
  /** This server plays it, for the company of others. */
  isHouse?: boolean
  tell(message: ServerMessage): void
  close(code: number, reason: string): void
}

/** On a bad line an attempt may arrive after the one that followed it. */
export const isOvertaken = (late: Client, other: Client) =>
  !!late.window && late.window === other.window && Number(late.attempt) < Number(other.attempt)

type Failed = (error: unknown) => unknown

const warn = (error: unknown) => console.warn('[Game server]', error)

export type Floor = ReturnType<typeof createFloor>

/**
 * Who sits at a table and who looks on, what each of them is told, and the one queue in which everything happens
 * there, so that nothing happens in the middle of anything else.
 */
export function createFloor(first: TableRecord, clock: Clock) {
  const clients = new Set<Client>()
  /** Seated players without a connection: at first all of them, as nobody has connected yet. */
  const away = new Set(first.seats.map(({ playerId }) => playerId))
  /** Those of them who have closed the page, or haven't come back since another server had the table. */
  const gone = new Set(away)
  /** Players who leave after this hand and act no more. */
  const leaving = new Set<string>()
  const scene: Scene = { record: first, hand: null, turn: null, away, leaving }
  let stop = () => {}
  const untilStopped = new Promise<void>((done) => {
    stop = done
  })
  let queue = Promise.resolve()
  let cancel: (() => void) | null = null

  const enqueue = (work: () => unknown, failed: Failed = warn) => {
    const done = queue.then(work).catch(failed)
    queue = done.then(() => {}, warn)
  }

  function planNothing() {
    cancel?.()
    cancel = null
  }

  const seatOf = (playerId: string | null) => scene.record.seats.find((seat) => seat.playerId === playerId)
  const look = (client: Client) => snapshotFor(client.playerId, scene, clock.now())
  function tell(client: Client, told: Told) {
    const message = told(look(client))
    if (message) client.tell(message)
  }
  function tellAll(told: Told) {
    for (const client of clients) tell(client, told)
  }
  return {
    /** It changes by the next five functions only. */
    scene: scene as Readonly<Scene>,
    show({ hand, told }: Moment) {
      scene.hand = hand
      for (const one of told) tellAll(one)
    },
    setTurn(turn: Turn | null) {
      scene.turn = turn
    },
    /** No hand is played any more. */
    clear() {
      scene.hand = null
      scene.turn = null
    },
    /** Whoever was moved here is on his way; nobody knows for how long. */
    take(record: TableRecord) {
      for (const { playerId } of record.seats)
        if (!seatOf(playerId) && ![...clients].some((client) => client.playerId === playerId)) {
          away.add(playerId)
          gone.add(playerId)
        }
      scene.record = record
    },
    changeSeat(seat: SeatRecord, change: Partial<Pick<SeatRecord, 'stack' | 'isOut' | 'notes'>>) {
      Object.assign(seat, change)
    },
    clients,
    away,
    gone,
    leaving,
    enqueue,
    /** The one thing that the table waits for: the end of a turn, the next card, the next hand. */
    plan(ms: number, work: () => unknown, failed: Failed) {
      planNothing()
      let isDue = true
      const stop = clock.after(ms, () =>
        enqueue(() => {
          if (!isDue) return
          cancel = null
          return work()
        }, failed),
      )
      cancel = () => {
        isDue = false
        stop()
      }
    },
    planNothing,
    /** Nothing more is played here. */
    stop,
    untilStopped,
    isWaiting: () => cancel !== null,
    seatOf,
    seatAt: (number: number) => scene.record.seats.find(({ seat }) => seat === number),
    look,
    tell,
    /** Between two hands nobody misses anything while he comes back with a new token. */
    closeExpired() {
      for (const client of clients)
        if (client.expiresAt < clock.now()) client.close(TOKEN_EXPIRED, 'Сеанс истёк')
    },
    tellAll,
    /** What has happened to him without his doing. */
    notify: (client: Client, text: string) => client.tell({ type: 'notice', text }),
    refuse: (client: Client, error: string, unsaid?: string) =>
      client.tell({ type: 'error', error, message: error, unsaid }),
    /** Whether anybody is connected besides the players whom this server plays itself. */
    isSeen: () => [...clients].some(({ isHouse }) => !isHouse),
  }
}

/*
 * Runs a table against records in memory and a clock that only a test moves. Players enter as
 * clients: what they send goes straight into the table, and what it tells them is kept to be
 * looked at. Table and test share the one clock, so work set for later happens only while the test
 * lets time pass. A test therefore acts, passes time and then reads what was heard.
 */
import { randomInt } from 'node:crypto'
import type { ServerMessage, Snapshot } from '../../src/poker/protocol.ts'
import type { Clock } from './clock.ts'
import type { Incoming } from './incoming.ts'
import { createMemoryRecords } from './memory-records.ts'
import type { TableRecord } from './records.ts'
import type { Client } from './table/floor.ts'
import { createTable } from './table/table.ts'

/** A clock that stands until it is told to go on: an evening passes in a moment. */
export function createTestClock(): Clock & {
  pass(ms: number): Promise<void>
  /** Nothing is to happen any more. */
  isQuiet(): boolean
} {
  let now = Date.parse('2026-01-01T20:00:00Z')
  let timers: { at: number; work: () => void }[] = []
  // Promise callbacks that are ready run before setImmediate fires, so chains of awaits that need
  // no real input or output come to their end first.
  const settled = () => new Promise((done) => setImmediate(done))
  return {
    now: () => now,
    isQuiet: () => !timers.length,
    after(ms, work) {
      const timer = { at: now + ms, work }
      timers.push(timer)
      return () => {
        timers = timers.filter((one) => one !== timer)
      }
    },
    // Runs what falls due up to and including the end, also what is set on the way: with
    // pass(3000), a timer at 1000 that sets another for 1000 later gives work at 1000 and 2000.
    async pass(ms) {
      const end = now + ms
      for (;;) {
        await settled()
        // Of two timers due at the same moment, the one set first goes first.
        const next = timers.reduce<(typeof timers)[number] | undefined>(
          (first, one) => (first && first.at <= one.at ? first : one),
          undefined,
        )
        if (!next || next.at > end) break
        timers = timers.filter((one) => one !== next)
        // The clock stands at the due time while the work runs, so a delay set within it counts
        // from there and not from the end.
        now = next.at
        next.work()
      }
      now = end
    },
  }
}

export const STANDARD = {
  id: 'table',
  name: 'Стол',
  table_type: 'cash',
  status: 'playing',
  small_blind: 10,
  big_blind: 20,
  ante: 0,
  max_players: 9,
  action_time_seconds: 20,
  time_bank_seconds: 30,
  auto_start_delay_seconds: 3,
  max_straddle_count: 1,
  bomb_pot_multiplier: 2,
  bomb_pot_interval: 3,
  rake_percent: 0,
  rake_cap: 0,
  chat_enabled: true,
  current_hand_id: null,
  last: null,
  tournament: null,
}

export interface TestPlayer extends Client {
  heard: ServerMessage[]
  /** The newest that he has been told of the table. */
  state(): Snapshot
  /** All messages of one kind. */
  all<Type extends ServerMessage['type']>(type: Type): Extract<ServerMessage, { type: Type }>[]
  send(message: Incoming): void
}

/** A table in memory with players whose every frame can be looked at. */
export function openTestTable(settings: Partial<TableRecord> = {}, chips = 1000) {
  const clock = createTestClock()
  const records = createMemoryRecords({ ...STANDARD, seats: [], ...settings } as unknown as TableRecord, {
    chips,
    personOf: (playerId) => ({ playerId, name: playerId, avatarUrl: null, isBot: playerId === 'bot' }),
    keepsHands: true,
  })
  // The table gets a copy, so what it changes in its own record doesn't show up in the stored one
  // by itself.
  const table = createTable(structuredClone(records.table), { records, clock, draw: randomInt })

  function enter(playerId: string | null, rest: Partial<Client> = {}): TestPlayer {
    const heard: ServerMessage[] = []
    let state = {} as Snapshot
    const player: TestPlayer = {
      playerId,
      isAdmin: false,
      expiresAt: Number.POSITIVE_INFINITY,
      ...rest,
      heard,
      tell(message) {
        heard.push(message)
        if ('state' in message) state = message.state
        // A turn comes without a whole state, so its fields are laid over the last one.
        if (message.type === 'turn_changed') state = { ...state, ...message }
      },
      close: () => table.leave(player),
      state: () => state,
      all: (type) => heard.filter((message) => message.type === type) as never,
      send: (message) => table.hear(player, message),
    }
    table.enter(player)
    return player
  }

  /** People who sit at the seats of their order. */
  async function seat(...names: string[]): Promise<TestPlayer[]> {
    const players = names.map((name) => enter(name))
    for (const [seatNumber, player] of players.entries()) player.send({ type: 'join_table', seatNumber })
    // No time goes by, but the joins that were sent get settled.
    await clock.pass(0)
    return players
  }

  return { table, clock, records, enter, seat }
}

/** Every card that somebody was sent in one message. */
export const cardsIn = (message: ServerMessage) =>
  JSON.stringify(message).match(/(?<=")[2-9TJQKA][hdcs](?=")/g) ?? []

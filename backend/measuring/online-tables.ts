/*
 * Measures what a thousand full poker tables cost one process, with records in memory and plain
 * calls in place of a network. Once seated, tables and clients keep each other going: a table
 * tells whose turn it is, that client acts after a delay, and the table tells everybody. All
 * clients add to the same `count` and `waits`, which are emptied after the warm-up so that only
 * the measured stretch is reported.
 */
import { randomInt } from 'node:crypto'
import type { ServerMessage } from '../../src/poker/protocol.ts'
import { machineClock } from '../game-server/clock.ts'
import { createMemoryRecords } from '../game-server/memory-records.ts'
import type { TableRecord } from '../game-server/records.ts'
import type { Client } from '../game-server/table/floor.ts'
import type { Means } from '../game-server/table/means.ts'
import { createTable, type Table } from '../game-server/table/table.ts'
import { STANDARD } from '../game-server/testing.ts'

const TABLES = 1000
const PLAYERS = 6
/** So that each table sees an action every three seconds or so. */
const THOUGHT_MS = { least: 1000, more: 4000 }
const WARM_UP_MS = 10_000
const MEASURED_MS = 20_000

const count = { actions: 0, messages: 0, bytes: 0 }
let waits: number[] = []

function sitDown(table: Table, playerId: string, means: Pick<Means, 'clock' | 'draw'>) {
  const { clock, draw } = means
  let actedAt = 0
  const client: Client = {
    playerId,
    isAdmin: false,
    expiresAt: Number.POSITIVE_INFINITY,
    isBot: true,
    tell(message: ServerMessage) {
      count.messages++
      count.bytes += JSON.stringify(message).length
      // All six at the table may be told of an action, but only the one who acted counts it, so it
      // enters the figures once.
      if (message.type === 'player_action' && message.playerId === playerId) {
        count.actions++
        waits.push(performance.now() - actedAt)
      }
      // Player ids here are the seat numbers as text, which is why a seat can be compared with an
      // id.
      if (message.type !== 'turn_changed' || `${message.currentPlayerSeat}` !== playerId) return
      const { turn } = message
      // `draw(n)` gives 0 to n - 1, and 0 is falsy: three in four are calls, two thirds of the
      // remaining quarter folds, so one in six, and one in twelve raises.
      const actionType = draw(4) ? 'call' : draw(3) ? 'fold' : 'raise'
      clock.after(THOUGHT_MS.least + draw(THOUGHT_MS.more), () => {
        // Taken after the thinking time, right before the table hears of it, so the wait covers
        // only the table's own work and the telling.
        actedAt = performance.now()
        table.hear(client, { type: 'action', actionType, amount: 0, turn })
      })
    },
    close: () => table.leave(client),
  }
  table.enter(client)
}

/** How much of one process many tables take, and how long an action is on its way to the others. */
export async function benchTables() {
  const means = { clock: machineClock(), draw: randomInt }
  for (let number = 0; number < TABLES; number++) {
    const person = (playerId: string) => ({ playerId, name: 'Игрок', avatarUrl: null, isBot: false })
    const seats = Array.from({ length: PLAYERS }, (_, seat) => ({
      ...person(`${seat}`),
      seat,
      stack: 2000,
      isOut: false,
      notes: {},
    }))
    const record = { ...STANDARD, id: `${number}`, seats } as unknown as TableRecord
    const records = createMemoryRecords(record, { chips: 2000, personOf: person })
    const table = createTable(record, { ...means, records })
    for (const { playerId } of seats) sitDown(table, playerId, means)
  }
  await new Promise((done) => setTimeout(done, WARM_UP_MS))
  Object.assign(count, { actions: 0, messages: 0, bytes: 0 })
  // Clients push to whatever array the variable holds at that moment, so replacing it is enough.
  waits = []
  const before = process.cpuUsage()
  await new Promise((done) => setTimeout(done, MEASURED_MS))
  const { user, system } = process.cpuUsage(before)
  waits.sort((one, other) => one - other)
  // Needs the ascending order made above. Of 2000 waits, 0.5 picks index 1000 and 0.99 picks index
  // 1980.
  const waitOf = (part: number) => waits[Math.floor(waits.length * part)]?.toFixed(1)
  const aSecond = (figure: number) => Math.round((figure * 1000) / MEASURED_MS)
  // CPU time is in microseconds and the stretch in milliseconds, so dividing by 10 gives percent:
  // 10 s of work are 10,000,000, and over 20,000 ms that makes 50 %.
  console.log(`
${TABLES} online tables with ${TABLES * PLAYERS} players, without network and database
${aSecond(count.actions)} actions and ${aSecond(count.messages)} messages a second, each of ${Math.round(count.bytes / count.messages)} bytes
${((user + system) / 10 / MEASURED_MS).toFixed(0)} % of a core; from action to message ${waitOf(0.5)} ms, 99 of 100 within ${waitOf(0.99)} ms`)
}

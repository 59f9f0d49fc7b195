import type { Health } from './health.ts'
import { enterHousePlayer } from './house.ts'
import type { Records } from './records.ts'
import type { Means } from './table/means.ts'
import { createTable, type Table } from './table/table.ts'

const BUSY_MS = 1000
/** Where nobody plays or looks on; tournaments begin hardly later than they should. */
const IDLE_MS = 5000

const KEPT_MS = 10_000

export type Tables = ReturnType<typeof createTables>

/** The tables that this server holds. It tells the backend each second that it lives, and takes over what is left. */
export function createTables(means: Means & { records: Records }, address: string, health?: Health) {
  const { records, clock } = means
  const tables = new Map<string, Promise<Table | null>>()
  const changedAt = new Map<string, string>()
  /** Tables that somebody is on his way to, and until when they are kept for him: two of one would deal two hands. */
  const keptUntil = new Map<string, number>()
  let isBusy = false
  let cancel = () => {}
  let isClosing = false
  let hasFailed = false

  async function openTable(id: string): Promise<Table | null> {
    const record = await records.read(id)
    if (!record) {
      tables.delete(id)
      return null
    }
    const table = createTable(record, means)
    for (const { playerId, notes } of record.seats) {
      const buy = record.tournament ? undefined : (amount: number) => records.buy(id, playerId, amount)
      if (notes.isHouse) enterHousePlayer(table, { playerId, buy }, means)
    }
    return table
  }

  /** The backend did not answer; the next time the table is opened anew. */
  const giveUp = (id: string) => (error: unknown) => {
    report(error)
    tables.delete(id)
    return null
  }

  async function tend(wanted: string[] = []) {
    const asked = new Set([...tables.keys(), ...wanted])
    const held = await records.tend(address, [...asked])
    for (const [id, { changed, restsUntil, people }] of Object.entries(held)) {
      const table = tables.get(id) ?? openTable(id).catch(giveUp(id))
      tables.set(id, table)
      const hasChanged = changedAt.get(id) !== changed
      changedAt.set(id, changed)
      table.then((open) => open?.wake(hasChanged, restsUntil, people))
    }
    if (health?.isWatched()) await noteHands()
    for (const [id, time] of keptUntil) if (time < clock.now()) keptUntil.delete(id)
    isBusy = keptUntil.size > 0
    for (const [id, opening] of tables) {
      const table = await opening
      isBusy ||= !!table?.isBusy()
      const isLost = asked.has(id) && !(id in held)
      // Deleted, or another server's: who still sits here has to learn it.
      if (isLost) table?.wake(true)
      const isOver = isLost || (asked.has(id) && table?.isEmpty())
      if (isOver && !keptUntil.has(id)) tables.delete(id)
    }
  }

  const readOpen = async () => (await Promise.all(tables.values())).filter((table) => table !== null)

  async function noteHands() {
    const hands = (await readOpen()).flatMap((table) => table.report().hand ?? [])
    if (hands.length) await records.noteHands(hands)
  }

  /** Of a backend that is away for an hour the log needs one line, not thousands. */
  function report(error: unknown) {
    if (!hasFailed) console.warn('[Game server] cannot reach the backend:', error)
    hasFailed = true
  }

  function repeat() {
    cancel()
    if (isClosing) return
    cancel = clock.after(isBusy ? BUSY_MS : IDLE_MS, async () => {
      await tend().then(() => {
        hasFailed = false
      }, report)
      repeat()
    })
  }

  return {
    async start() {
      await tend().catch(report)
      repeat()
    },
    /** Null while another server has it. */
    async find(id: string): Promise<Table | null> {
      keptUntil.set(id, clock.now() + KEPT_MS)
      if (!isBusy || !tables.has(id)) {
        await tend([id])
        repeat()
      }
      return (await tables.get(id)) ?? null
    },
    readOpen,
    async close() {
      isClosing = true
      cancel()
      await Promise.all([...tables.values()].map(async (table) => (await table)?.close()))
    },
  }
}

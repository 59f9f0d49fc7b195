import type { Run } from '../database/database.ts'
import { Refusal } from '../http/exchange.ts'
import type { Change } from './changes.ts'
import { parseFilter, passes, type Row } from './filters.ts'
import { encode, type FeedWish, type Version } from './protocol.ts'
import { askRules, groupBy, type PublishedTable, type Reader, type RowQuestion } from './rights.ts'
import type { Feed, Subscriber, Subscriptions } from './subscriptions.ts'

const MOST_FEEDS = 50
const LONGEST_FILTER = 1000

export function openFeeds(wishes: FeedWish[], tables: PublishedTable[]): Feed[] {
  if (wishes.length > MOST_FEEDS)
    throw new Refusal(400, { message: `A channel has room for ${MOST_FEEDS} feeds` })
  if (wishes.some(({ filter }) => String(filter ?? '').length > LONGEST_FILTER))
    throw new Refusal(400, { message: `A filter may have ${LONGEST_FILTER} characters` })
  return wishes.map(({ event, schema, table, filter }, place) => {
    const published = schema === 'public' && tables.find(({ name }) => name === table)
    if (!published) throw new Refusal(404, { message: `No changes are published of ${schema}.${table}` })
    const condition = filter ? parseFilter(String(filter)) : null
    if (filter && !published.columns.some(({ name }) => name === condition?.column))
      throw new Refusal(400, { message: `Changes of ${table} can't be filtered by ${filter}` })
    return { id: place + 1, table: published.name, event: String(event), filter: condition }
  })
}

/** So many frames leave in one go; then the process looks at what else has arrived. */
const FRAMES_AT_ONCE = 500

/** Who is so many frames behind has opened far more than any page: he is disconnected, comes back and loads afresh. */
const MOST_LATE = 300

const late = new Map<Subscriber['connection'], Buffer[]>()
let isCatchingUp = false

/** Sends in the gaps between everything else, one connection after the other. */
async function sendLate(connection: Subscriber['connection'], frame: Buffer) {
  const own = late.get(connection) ?? []
  late.set(connection, own)
  if (own.push(frame) > MOST_LATE) {
    late.delete(connection)
    connection.giveUp()
  }
  if (isCatchingUp) return
  isCatchingUp = true
  for (const [connection, frames] of late) {
    await new Promise(setImmediate)
    late.delete(connection)
    for (const frame of frames) connection.send(frame)
  }
  isCatchingUp = false
}

/**
 * Sends each change to those who asked for it and may read it: to every connection over one of its channels, and only then over
 * the others. So thousands of channels keep nobody waiting.
 */
export async function deliver(
  run: Run,
  changes: Change[],
  tables: Map<number, PublishedTable>,
  subscriptions: Subscriptions,
) {
  const parcels = changes.flatMap((change) => {
    const table = tables.get(change.relation)
    return table ? pack(change, table, subscriptions.find(change, table)) : []
  })
  const allowed = await askRules(
    run,
    parcels.map(({ question }) => question),
  )
  // Screens that show the same thing get the same frame, so it is written once.
  const frames = new Map<string, Buffer>()
  let sent = 0
  for (const { change, table, letters, question } of parcels) {
    if (!allowed.has(question)) continue
    const { role } = question.reader
    const write = (topic: string, ids: number[], version: Version) => {
      const payload = { ids, data: describe(change, table, role) }
      return encode({ joinRef: null, ref: null, topic, event: 'postgres_changes', payload }, version)
    }
    const served = new Set<Subscriber['connection']>()
    for (const { subscriber, ids } of letters) {
      const { topic, connection } = subscriber
      const key = [change.id, role, connection.version, ids, topic].join(' ')
      const frame = frames.get(key) ?? write(topic, ids, connection.version)
      frames.set(key, frame)
      if (served.has(connection)) {
        void sendLate(connection, frame)
        continue
      }
      served.add(connection)
      connection.send(frame)
      if (++sent % FRAMES_AT_ONCE === 0) await new Promise(setImmediate)
    }
  }
}

interface Parcel {
  change: Change
  table: PublishedTable
  /** Whom it goes to, all of them one reader. */
  letters: { subscriber: Subscriber; ids: number[] }[]
  question: RowQuestion
}

function pack(change: Change, table: PublishedTable, followers: Map<Subscriber, Feed[]>): Parcel[] {
  const row = change.record ?? change.old_record ?? {}
  const isWanted = ({ event, filter }: Feed, columns: string[]) =>
    (event === '*' || event === change.kind) &&
    (!filter || (columns.includes(filter.column) && passes(filter, row)))
  const letters = [...followers].flatMap(([subscriber, feeds]) => {
    const { columns } = table.readers[subscriber.reader.role]
    // Of a deleted row only the key is told. A filter on a column that he may not select would tell its content.
    const filterable = change.record ? columns : keysOf(table, columns)
    const ids = feeds.filter((feed) => isWanted(feed, filterable)).map(({ id }) => id)
    return ids.length && columns.length ? [{ subscriber, ids }] : []
  })
  return groupBy(letters, ({ subscriber }) => subscriber.reader.key).map((own) => ({
    change,
    table,
    letters: own,
    question: { table, reader: own[0].subscriber.reader, row },
  }))
}

const keysOf = (table: PublishedTable, columns: string[]) =>
  columns.filter((column) => table.key?.includes(column))

/** The change as a role may see it. Of the previous row only the key is told, which stays when a row changes. */
function describe(change: Change, table: PublishedTable, role: Reader['role']) {
  const { columns } = table.readers[role]
  return {
    schema: 'public',
    table: table.name,
    commit_timestamp: change.at,
    type: change.kind,
    columns: table.columns.filter(({ name }) => columns.includes(name)),
    record: pick(change.record, columns),
    old_record:
      change.kind === 'INSERT' ? {} : pick(change.old_record ?? change.record, keysOf(table, columns)),
    errors: null,
  }
}

function pick(row: Row | null, columns: string[]): Row {
  return row ? Object.fromEntries(columns.map((column) => [column, row[column]])) : {}
}

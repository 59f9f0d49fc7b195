import type { Run } from '../database.ts'
import { Refusal } from '../exchange.ts'
import type { Change } from './changes.ts'
import { type Filter, parseFilter, passes, type Row } from './filters.ts'
import { encode, type FeedWish, type Version } from './protocol.ts'
import { askRules, groupBy, type PublishedTable, type Reader, type RowQuestion } from './rights.ts'
import type { Connection } from './sockets.ts'

/** What a channel wants to hear of one table. */
export interface Feed {
  id: number
  table: string
  event: string
  filter: Filter | null
}

export interface Subscriber {
  reader: Reader
  feeds: Feed[]
  topic: string
  connection: Pick<Connection, 'version' | 'send'>
}

const MOST_FEEDS = 50

export function openFeeds(wishes: FeedWish[], tables: PublishedTable[]): Feed[] {
  if (wishes.length > MOST_FEEDS)
    throw new Refusal(400, { message: `A channel has room for ${MOST_FEEDS} feeds` })
  return wishes.map(({ event, schema, table, filter }, place) => {
    const published = schema === 'public' && tables.find(({ name }) => name === table)
    if (!published) throw new Refusal(404, { message: `No changes are published of ${schema}.${table}` })
    const condition = filter ? parseFilter(String(filter)) : null
    if (filter && !published.columns.some(({ name }) => name === condition?.column))
      throw new Refusal(400, { message: `Changes of ${table} can't be filtered by ${filter}` })
    return { id: place + 1, table: published.name, event: String(event), filter: condition }
  })
}

/** Sends each change to those who asked for it and may read it. */
export async function deliver(
  run: Run,
  changes: Change[],
  tables: Map<number, PublishedTable>,
  subscribers: Subscriber[],
) {
  const audiences = groupBy(subscribers, ({ reader }) => reader.key)
  const parcels = changes.flatMap((change) => {
    const table = tables.get(change.relation)
    return table ? audiences.flatMap((audience) => pack(change, table, audience)) : []
  })
  const allowed = await askRules(
    run,
    parcels.map(({ question }) => question),
  )
  // Screens that show the same thing get the same frame, so it is written once.
  const frames = new Map<string, string>()
  for (const { change, table, letters, question } of parcels) {
    if (!allowed.has(question)) continue
    const { role } = question.reader
    const write = (topic: string, ids: number[], version: Version) => {
      const payload = { ids, data: describe(change, table, role) }
      return encode({ joinRef: null, ref: null, topic, event: 'postgres_changes', payload }, version)
    }
    for (const { subscriber, ids } of letters) {
      const { topic, connection } = subscriber
      const key = [change.id, role, connection.version, ids, topic].join(' ')
      const frame = frames.get(key) ?? write(topic, ids, connection.version)
      frames.set(key, frame)
      connection.send(frame)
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

function pack(change: Change, table: PublishedTable, audience: [Subscriber, ...Subscriber[]]): Parcel[] {
  const [{ reader }] = audience
  const { columns } = table.readers[reader.role]
  const row = change.record ?? change.old_record ?? {}
  // Of a deleted row only the key is told. A filter on a column that he may not select would tell its content.
  const filterable = change.record ? columns : keysOf(table, columns)
  const isWanted = ({ table: name, event, filter }: Feed) =>
    name === table.name &&
    (event === '*' || event === change.kind) &&
    (!filter || (filterable.includes(filter.column) && passes(filter, row)))
  const letters = audience.flatMap((subscriber) => {
    const ids = subscriber.feeds.filter(isWanted).map(({ id }) => id)
    return ids.length ? [{ subscriber, ids }] : []
  })
  if (!letters.length || !columns.length) return []
  return [{ change, table, letters, question: { table, reader, row } }]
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

import { type Change, type ChangeKind, KINDS } from './changes.ts'
import type { Filter } from './filters.ts'
import type { PublishedTable, Reader } from './rights.ts'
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
  connection: Pick<Connection, 'version' | 'send' | 'giveUp'>
}

/** Columns of these types are equal where their texts are. */
const textual = new Set(['uuid', 'text', 'varchar'])

/**
 * Finds who follows a row, however many follow others: most feeds name one value of one column, such as the id of a
 * tournament, and lie under it.
 */
export function createSubscriptions<S extends Subscriber>(published: Iterable<PublishedTable>) {
  const tables = new Map([...published].map((table) => [table.name, table]))
  const places = new Map<string, Map<S, Feed[]>>()
  /** How many feeds want to hear of each kind of change. */
  const counts = new Map<string, ChangeKind & { feeds: number }>()
  /** The columns whose values are looked up, by table. */
  const named = new Map<string, Set<string>>()

  function placeOf({ table, filter }: Feed): string {
    const column = tables.get(table)?.columns.find(({ name }) => name === filter?.column)
    if (filter?.operator !== 'eq' || !column || !textual.has(column.type)) return table
    named.set(table, (named.get(table) ?? new Set()).add(column.name))
    return `${table} ${column.name} ${filter.operands[0]}`
  }

  function count({ table, event }: Feed, by: number) {
    const relation = tables.get(table)?.id
    if (relation === undefined) return
    for (const kind of KINDS) {
      if (event !== '*' && event !== kind) continue
      const name = `${relation} ${kind}`
      const feeds = (counts.get(name)?.feeds ?? 0) + by
      if (feeds) counts.set(name, { relation, kind, feeds })
      else counts.delete(name)
    }
  }

  return {
    add(subscriber: S) {
      for (const feed of subscriber.feeds) {
        const place = placeOf(feed)
        const here = places.get(place) ?? new Map<S, Feed[]>()
        places.set(place, here.set(subscriber, [...(here.get(subscriber) ?? []), feed]))
        count(feed, 1)
      }
    },
    remove(subscriber: S) {
      for (const feed of subscriber.feeds) {
        const place = placeOf(feed)
        const here = places.get(place)
        here?.delete(subscriber)
        if (!here?.size) places.delete(place)
        count(feed, -1)
      }
    },
    /** What somebody wants to hear of. */
    followed: (): ChangeKind[] => [...counts.values()],
    /** Whose feeds may concern the change, and which of them. */
    find({ record, old_record }: Change, { name }: PublishedTable): Map<S, Feed[]> {
      const row = record ?? old_record ?? {}
      const found = new Map(places.get(name))
      for (const column of named.get(name) ?? [])
        for (const [subscriber, feeds] of places.get(`${name} ${column} ${row[column]}`) ?? [])
          found.set(subscriber, [...(found.get(subscriber) ?? []), ...feeds])
      return found
    },
  }
}

export type Subscriptions = Pick<ReturnType<typeof createSubscriptions<Subscriber>>, 'find'>

import { createHash } from 'node:crypto'

/**
 * A connection keeps the plan of every statement that has a name, which takes some eighty times the room of its text.
 * Requests can be worded in endless ways, so only those that come again get one, until there are so many bytes of them.
 */
const LONGEST = 4000
const MOST = 60_000
const MOST_KNOWN = 2000

/** Gives the name under which a connection keeps a statement's plan; without one it is planned each time. */
export function createPlanNames<Connection extends object>() {
  const known = new Map<string, string>()
  const kept = new WeakMap<Connection, { names: Set<string>; bytes: number }>()

  return (sql: string, connection: Connection): string | undefined => {
    if (sql.length > LONGEST) return undefined
    const name = known.get(sql)
    if (!name) {
      if (known.size >= MOST_KNOWN) known.clear()
      known.set(sql, createHash('sha1').update(sql).digest('base64'))
      return undefined
    }
    const own = kept.get(connection) ?? { names: new Set(), bytes: 0 }
    kept.set(connection, own)
    if (own.names.has(name)) return name
    if (own.bytes + sql.length > MOST) return undefined
    own.names.add(name)
    own.bytes += sql.length
    return name
  }
}

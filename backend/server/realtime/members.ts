import type { Caller } from '../database/database.ts'
import { Refusal } from '../http/exchange.ts'
import { createShares } from '../limits/shares.ts'
import type { Connection } from './sockets.ts'
import type { createSubscriptions, Subscriber } from './subscriptions.ts'

/** A channel as one connection has joined it. */
export interface Member extends Subscriber {
  connection: Connection
  joinRef: string | null
  caller: Caller
  /** Wants its own broadcasts back. */
  hearsItself: boolean
  /** Wants to know that a broadcast was taken. */
  wantsReceipt: boolean
  isPrivate: boolean
  /** Whether it may broadcast, as last asked. */
  permit: { granted: boolean; until: number }
}

const MOST_CHANNELS = 100
/**
 * Channels and feeds that one line may have: those of six hundred phones. What changes is sent to each of them. Whoever has
 * the most loses his when there are more.
 */
const MOST_FOLLOWED = 12_000

/** Who has joined which channels. */
export function createMembers(subscriptions: ReturnType<typeof createSubscriptions<Member>>) {
  const connections = new Map<Connection, Map<string, Member>>()
  const followed = createShares<Connection>(MOST_FOLLOWED, (connection) => {
    for (const member of connections.get(connection)?.values() ?? []) expel(member)
  })

  function leave(member: Member) {
    const { connection, topic, feeds } = member
    if (connections.get(connection)?.get(topic) !== member) return
    connections.get(connection)?.delete(topic)
    subscriptions.remove(member)
    followed.remove(connection, 1 + feeds.length)
  }

  /** The client joins again by itself, and succeeds as soon as its token is good. */
  function expel(member: Member) {
    const { connection, topic, joinRef } = member
    leave(member)
    connection.tell({ topic, joinRef, ref: joinRef, event: 'phx_error', payload: {} })
  }

  return {
    opened(connection: Connection) {
      connections.set(connection, new Map())
    },
    closed(connection: Connection) {
      for (const member of connections.get(connection)?.values() ?? []) leave(member)
      connections.delete(connection)
    },
    enter(member: Member) {
      const { connection, topic, feeds } = member
      const joined = connections.get(connection)
      // He may have gone while his rights were looked up.
      if (!joined) return
      const earlier = joined.get(topic)
      if (earlier) leave(earlier)
      if (joined.size >= MOST_CHANNELS)
        throw new Refusal(429, { message: `A connection has room for ${MOST_CHANNELS} channels` })
      if (!followed.add(connection, 1 + feeds.length))
        throw new Refusal(429, { message: 'Too many channels are open from this address' })
      joined.set(topic, member)
      subscriptions.add(member)
    },
    leave,
    expel,
    find: (connection: Connection, topic: string) => connections.get(connection)?.get(topic),
    list: () => [...connections.values()].flatMap((joined) => [...joined.values()]),
    listIn: (topic: string) => [...connections.values()].flatMap((joined) => joined.get(topic) ?? []),
  }
}

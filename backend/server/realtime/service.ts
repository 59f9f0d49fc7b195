/*
 * Serves channels over WebSockets: feeds of database changes, and broadcasts between clients,
 * which may also come by HTTP request. A message from a socket reaches heard, which runs the
 * answer for its event and sends back the result or the refusal. Joining puts a member into the
 * shared members and subscriptions; recorded changes are delivered by these, and broadcasts go to
 * the private members of a topic. An ended session, an expired token, an interruption or a set
 * clock expels members, and their clients then join again.
 */
import type { OpenSessions } from '../auth/open-sessions.ts'
import type { Caller } from '../database/database.ts'
import { isUnreadable, json, type Realtime, Refusal, type Resources, type Service } from '../http/exchange.ts'
import type { WaitForProcess } from '../limits/fair-queue.ts'
import { askChannelRights, type Broadcast, readRequest, toBroadcast } from './broadcasts.ts'
import { followChanges } from './changes.ts'
import { deliver, openFeeds } from './feeds.ts'
import { createMembers, type Member } from './members.ts'
import { encode, type Message, readJoin, type Version } from './protocol.ts'
import { readPublishedTables, toReader } from './rights.ts'
import { type Connection, createSockets } from './sockets.ts'
import { createSubscriptions } from './subscriptions.ts'

const LONGEST_TOPIC = 300
const TOPIC_PREFIX = 'realtime:'
/**
 * For so long a member sends without its rights being asked again, so a right withdrawn meanwhile
 * can still serve for up to a second.
 */
const PERMIT_MS = 1000
const CHECK_EVERY_MS = 5000
/** Time servers put a clock right by less, a little at a time. */
const SET_MS = 1000

/** How far the machine's clock is ahead of the one that nobody can set. */
const readClockAhead = () => Date.now() - performance.now()

/** Tells screens what changes in the database, and passes on what they tell each other. */
export async function createRealtime(
  { database, tokens }: Resources,
  sessions: OpenSessions,
  waitForProcess: WaitForProcess,
): Promise<Realtime & { respond: Service }> {
  const tables = await readPublishedTables(database.run)
  const subscriptions = createSubscriptions<Member>(tables.values())
  const members = createMembers(subscriptions)
  const changes = await followChanges(database, {
    followed: subscriptions.followed,
    changed: (changes) => deliver(database.run, changes, tables, subscriptions),
    interrupted: interrupt,
  })
  let clockAhead = readClockAhead()
  const checks = setInterval(() => {
    noticeSetClock()
    endExpired().catch((error) => console.warn('[Realtime] sessions not checked:', error.message))
  }, CHECK_EVERY_MS)
  const sockets = createSockets({ opened: members.opened, closed: members.closed, heard }, waitForProcess)

  /** Clients join again by themselves, and then read everything anew, the time too. */
  function interrupt() {
    // Channels without feeds stay, since they have no database changes to miss.
    for (const member of members.list()) if (member.feeds.length) members.expel(member)
  }

  // Both clocks advance alike, so their difference moves only when the machine's clock is
  // corrected. Set back ten minutes, it changes by -600,000 ms.
  function noticeSetClock() {
    const change = readClockAhead() - clockAhead
    // Small corrections are taken over as well. Otherwise 400 ms at each of three checks would add
    // up to 1,200 and pass for a set clock.
    clockAhead += change
    if (Math.abs(change) < SET_MS) return
    console.warn(`The clock of this machine was set by ${Math.round(change / 1000)} s: all screens follow it`)
    interrupt()
  }

  async function endExpired() {
    const now = Date.now() / 1000
    // Claims count in seconds, hence the division above. A token without exp gives NaN, which is
    // never smaller, so only its session can end it.
    for (const member of members.list())
      if (Number(member.caller.claims.exp) < now || (await sessions.hasEnded(member.caller)))
        members.expel(member)
  }
  sessions.onEnd((id) => {
    for (const member of members.list()) if (member.caller.claims.session_id === id) members.expel(member)
  })

  async function findCaller(connection: Connection, token: unknown): Promise<Caller> {
    // A missing or empty token falls back to the key with which the connection was opened.
    const caller = await tokens.read(typeof token === 'string' && token ? token : connection.apiKey)
    if (!caller || (await sessions.hasEnded(caller)))
      throw new Refusal(401, { message: 'The access token has expired or is not valid' })
    return { ...caller, line: connection.line }
  }

  function findMember(connection: Connection, topic: string): Member {
    const member = members.find(connection, topic)
    if (!member) throw new Refusal(404, { message: 'The channel is not joined' })
    return member
  }

  /** Throws unless he may listen; tells whether he may send as well. */
  async function admit(channel: string, isPrivate: boolean, caller: Caller) {
    // Taken before the query, so the time it needs counts against the permit, and from a clock
    // that nobody can set.
    const until = performance.now() + PERMIT_MS
    // Changes of the database have rules of their own. What people tell each other needs a channel with one.
    if (!isPrivate) return { granted: false, until }
    const { listens, sends } = await askChannelRights(database.run, channel, caller)
    if (!listens) throw new Refusal(403, { message: `Listening on ${channel} is not allowed` })
    return { granted: sends, until }
  }

  // Without a sender, as for a broadcast by request, every private member of the topic hears it.
  function spread({ channel, event, payload }: Broadcast, sender?: Member) {
    const topic = TOPIC_PREFIX + channel
    const content = { type: 'broadcast', event, payload }
    const message = { topic, joinRef: null, ref: null, event: 'broadcast', payload: content }
    // Encoded once for each version in use: two hundred listeners on two versions need two frames,
    // not two hundred.
    const frames = new Map<Version, Buffer>()
    for (const member of members.listIn(topic)) {
      // A public channel of the same name shares the topic, so its members have to be left out
      // here.
      if (!member.isPrivate || (member === sender && !member.hearsItself)) continue
      const { version, send } = member.connection
      const frame = frames.get(version) ?? encode(message, version)
      frames.set(version, frame)
      send(frame)
    }
  }

  /** What a client may say. The result becomes the reply; without one there is none. */
  const answers: Record<string, (connection: Connection, message: Message) => Promise<object | undefined>> = {
    heartbeat: async () => ({}),

    async phx_join(connection, { topic, joinRef, payload }) {
      if (!topic.startsWith(TOPIC_PREFIX) || topic.length > LONGEST_TOPIC)
        throw new Refusal(404, { message: 'There is no such topic' })
      const wish = readJoin(payload)
      const caller = await findCaller(connection, payload.access_token)
      connection.account = caller.claims.sub ? String(caller.claims.sub) : null
      connection.club = caller.claims.club
      const permit = await admit(channelOf(topic), wish.isPrivate, caller)
      // Reads the feeds before the member is entered, so a refused feed leaves no half-joined
      // channel behind.
      const feeds = openFeeds(wish.feeds, [...tables.values()])
      members.enter({
        connection,
        topic,
        joinRef,
        caller,
        reader: toReader(caller),
        feeds,
        hearsItself: wish.self,
        wantsReceipt: wish.ack,
        isPrivate: wish.isPrivate,
        permit,
      })
      // Comes after entering, so that the new feeds are among those followed, and is awaited, so
      // that the reply means their changes are being recorded.
      await changes.follow(subscriptions.followed())
      // Feeds stand in the order of the wishes, so each wish gets its own id back by place.
      return { postgres_changes: wish.feeds.map((feed, place) => ({ ...feed, id: feeds[place]?.id })) }
    },

    async phx_leave(connection, { topic, joinRef }) {
      const member = members.find(connection, topic)
      // A late leave from an earlier joining carries the old ref and must not remove the current
      // one. Without a member the comparison fails too, as joinRef is never undefined.
      if (member?.joinRef === joinRef) members.leave(member)
      return {}
    },

    async access_token(connection, { topic, payload }) {
      const member = findMember(connection, topic)
      try {
        const caller = await findCaller(connection, payload.access_token)
        // Permit, caller and reader must change together; if the new token may not listen, the
        // member is expelled instead of keeping its old rights.
        member.permit = await admit(channelOf(topic), member.isPrivate, caller)
        member.caller = caller
        member.reader = toReader(caller)
      } catch {
        members.expel(member)
      }
      return undefined
    },

    async broadcast(connection, { topic, payload }) {
      const member = findMember(connection, topic)
      const broadcast = toBroadcast(channelOf(topic), member.isPrivate, payload.event, payload.payload)
      // Admitted at 5,000 ms, a member may send until 6,000; a broadcast at 6,200 asks again.
      // Listening is checked with it, so a lost right to listen is refused here too.
      if (member.permit.until < performance.now())
        member.permit = await admit(broadcast.channel, member.isPrivate, member.caller)
      if (!member.permit.granted) throw notAllowed(broadcast)
      spread(broadcast, member)
      // Without a receipt success is silent, but a refusal is still answered, by heard.
      return member.wantsReceipt ? {} : undefined
    },
  }

  /** Changes are heard from the joining on. Elsewhere it can take seconds, so clients wait for this message. */
  function tellThatChangesFlow(connection: Connection, topic: string) {
    const member = members.find(connection, topic)
    if (!member?.feeds.length) return
    const payload = {
      extension: 'postgres_changes',
      status: 'ok',
      message: 'Subscribed to PostgreSQL',
      channel: channelOf(topic),
    }
    connection.tell({ topic, joinRef: null, ref: null, event: 'system', payload })
  }

  async function heard(connection: Connection, message: Message) {
    const { topic, joinRef, ref, event } = message
    const reply = (status: 'ok' | 'error', response: object) =>
      connection.tell({ topic, joinRef, ref, event: 'phx_reply', payload: { status, response } })
    try {
      // Clients choose the event, so only own keys count: 'constructor' would otherwise find an
      // inherited function.
      const answer = Object.hasOwn(answers, event) ? answers[event] : undefined
      if (!answer) throw new Refusal(404, { message: `There is no event ${event}` })
      const response = await answer(connection, message)
      if (response) reply('ok', response)
      // After the reply, so the client knows that it has joined before it hears that changes flow.
      if (event === 'phx_join') tellThatChangesFlow(connection, topic)
    } catch (error) {
      if (!(error instanceof Refusal) && !isUnreadable(error))
        console.error(`[Realtime] ${event} failed:`, error)
      // The client learns the reason of a refusal; the details of other errors stay on the server.
      reply('error', { reason: error instanceof Refusal ? error.message : 'The server could not do this' })
    }
  }

  return {
    upgrade: sockets.upgrade,
    async respond(incoming) {
      const broadcasts = readRequest(incoming)
      // All are checked before the first is sent, so one refusal means that nobody hears a part of
      // the request.
      for (const broadcast of broadcasts) {
        const { granted } = await admit(broadcast.channel, broadcast.isPrivate, incoming.caller)
        if (!granted) throw notAllowed(broadcast)
      }
      for (const broadcast of broadcasts) spread(broadcast)
      return json(202, {})
    },
    async close() {
      // A running interval would keep the process alive and go on asking about sessions.
      clearInterval(checks)
      await sockets.close()
      await changes.end()
    },
  }
}

/**
 * Relies on the prefix being there: joining checks it, and the other uses take topics that are
 * joined.
 */
const channelOf = (topic: string) => topic.slice(TOPIC_PREFIX.length)

function notAllowed({ channel }: Broadcast) {
  return new Refusal(403, { message: `Sending on ${channel} is not allowed` })
}

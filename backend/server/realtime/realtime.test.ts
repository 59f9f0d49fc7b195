/*
 * Runs the realtime service end to end: one test backend with a database is started, and Supabase
 * clients or raw sockets join channels, cause changes and compare what arrives. Channels with
 * feeds are mostly opened through follow and broadcast channels through enter; the tests then poll
 * the collecting array, because delivery is asynchronous. The tests share the backend, its club
 * and its signed-in clients, and some leave channels open, so a test that counts changes relies on
 * its own filter, table or fresh channel. The clock test has to stay last, because restoring the
 * clock interrupts the feeds again.
 */
import { randomUUID } from 'node:crypto'
import { createClient } from '@supabase/supabase-js'
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { startBackend } from '../backend.ts'
import { startTestBackend, type TestBackend, type TestClient } from '../testing.ts'

let backend: TestBackend
let club: string

// The club comes first, because the staff row and the tournaments refer to its id.
beforeAll(async () => {
  backend = await startTestBackend()
  club = await backend.database.foundClub()
  await backend.database.run('update clans set is_public = true')
  // With this role the staff client may write tournaments and send on their clocks in the tests
  // below.
  await backend.database.run(`insert into club_staff (clan_id, player_id, role) values ($1, $2, 'admin')`, [
    club,
    backend.players.staff,
  ])
})
afterAll(() => backend.close())

/**
 * Inserts past the clients' rights and gives the new id, which the tests put into filters and
 * channel names.
 */
const createTournament = (name = 'Вечерний') =>
  backend.database.insert(
    'insert into tournaments (clan_id, name, start_time, is_published) values ($1, $2, now(), true)',
    [club, name],
  )

interface Change {
  table: string
  eventType: string
  new: Record<string, unknown>
  old: Record<string, unknown>
}

type Channel = ReturnType<TestClient['channel']>

/**
 * Settles on the first status. The callback runs again on later errors and rejoinings, but a
 * settled promise ignores them.
 */
const join = (channel: Channel) =>
  new Promise<Channel>((joined, failed) => {
    channel.subscribe((status, error) =>
      status === 'SUBSCRIBED' ? joined(channel) : failed(error ?? status),
    )
  })

/**
 * A feed without an event hears all three kinds, since follow puts '*' before the fields given
 * here.
 */
interface Feed {
  table: string
  event?: string
  filter?: string
}

/** Joins a channel with these feeds; the result grows with each change that arrives. */
async function follow(client: TestClient, ...feeds: Feed[]): Promise<Change[]> {
  const changes: Change[] = []
  const channel = client.channel(randomUUID())
  // The feeds travel in the payload of the join, so each has to be registered before the channel
  // is joined.
  for (const feed of feeds)
    channel.on('postgres_changes' as never, { event: '*', schema: 'public', ...feed }, (change: Change) =>
      changes.push(change),
    )
  await join(channel)
  return changes
}

const kinds = (changes: Change[]) => changes.map(({ table, eventType }) => `${eventType} ${table}`)

describe('change feeds', () => {
  it('tells of one tournament through several feeds, and of a deleted row only the key', async () => {
    const { visitor, staff } = backend.clients
    const [own, other] = [await createTournament(), await createTournament()]
    // The third feed has no filter because a deleted row brings only its key: a condition on
    // tournament_id finds no value there and never fits.
    const heard = await follow(
      visitor,
      { table: 'tournaments', event: 'UPDATE', filter: `id=eq.${own}` },
      { table: 'blind_levels', filter: `tournament_id=eq.${own}` },
      { table: 'blind_levels', event: 'DELETE' },
    )
    // Four rows, levels 1 and 2 for both tournaments. Only the two of the own tournament pass the
    // filter on insertion.
    const rows = [own, other].flatMap((tournament_id) =>
      [1, 2].map((level) => ({ tournament_id, level, big_blind: 200 })),
    )
    await staff.from('blind_levels').insert(rows)
    // Both tournaments change, but the filter on id lets one UPDATE through.
    await staff.from('tournaments').update({ status: 'registration' }).in('id', [own, other])
    await staff.from('blind_levels').delete().eq('level', 2)
    await staff.from('tournaments').delete().eq('id', own)
    // Two insertions, one update and the deletion of level 2 in both tournaments make five.
    await expect.poll(() => heard).toHaveLength(5)
    expect(kinds(heard)).toEqual([
      'INSERT blind_levels',
      'INSERT blind_levels',
      'UPDATE tournaments',
      ...Array(2).fill('DELETE blind_levels'),
    ])
    expect(heard[2]).toMatchObject({ old: { id: own }, new: { status: 'registration' } })
    // The id of the own level 2, remembered from its insertion, must turn up again among the
    // deleted keys.
    const level = heard.find(({ new: row }) => row.level === 2)?.new.id
    // One statement deletes both rows, in whichever order they lie.
    const deleted = heard.slice(3).map(({ old }) => old.id)
    expect(deleted).toContain(level)
    expect(heard.slice(3).map((change) => change.new)).toEqual([{}, {}])
    // From the update on, the old row holds the primary key and nothing else, for updates as for
    // deletions.
    for (const { old } of heard.slice(2)) expect(Object.keys(old)).toEqual(['id'])
  })

  it('carries hundreds of rows in order, and rows of any size', async () => {
    const tournament = await createTournament()
    const feeds = [{ table: 'blind_levels' }, { table: 'tournaments', event: 'UPDATE' }]
    const heard = await follow(backend.clients.visitor, ...feeds)
    // One statement writes all 450 rows, so they reach the feed as one large batch.
    await backend.database.run(
      'insert into blind_levels (tournament_id, level, big_blind) select $1, n, 200 from generate_series(1, 450) as n',
      [tournament],
    )
    // Each of these letters takes two bytes in UTF-8, so the description alone is 200,000 bytes.
    const description = 'Ж'.repeat(100_000)
    await backend.database.run('update tournaments set description = $1 where id = $2', [
      description,
      tournament,
    ])
    // The 450 levels and the one update of the tournament.
    await expect.poll(() => heard).toHaveLength(451)
    // Level n must stand at place n - 1, so a lost, doubled or swapped row shows at once.
    expect(heard.slice(0, 450).map((change) => change.new.level)).toEqual(
      Array.from(Array(450), (_, at) => at + 1),
    )
    expect(heard[450]?.new.description).toBe(description)
  })

  it('writes down only what somebody wants to hear of', async () => {
    // No other test follows cms_seo. A feed on its deletions, left open elsewhere, would have them
    // recorded too and break the last check.
    const heard = await follow(backend.clients.admin, { table: 'cms_seo', event: 'INSERT' })
    await backend.database.run(`insert into cms_seo (page_slug) values ('evening')`)
    await backend.database.run('delete from cms_seo')
    await expect.poll(() => kinds(heard)).toEqual(['INSERT cms_seo'])
    // Looks at the recorded changes themselves, not at what was delivered: the deletion must not
    // have been written down at all.
    const written = `select distinct kind from platform.changes where relation = 'cms_seo'::regclass`
    expect((await backend.database.run(written)).rows).toEqual([{ kind: 'INSERT' }])
  })

  it('shows nobody a row or column that he may not read', async () => {
    const { visitor, player, owner } = backend.clients
    const feeds = [{ table: 'clan_invitations' }, { table: 'club_content' }, { table: 'players' }]
    // All three join before the first write, because a channel hears changes only from its joining
    // on.
    const [byVisitor, byPlayer, byOwner] = await Promise.all(
      [visitor, player, owner].map((client) => follow(client, ...feeds)),
    )
    const invitation = { clan_id: club, player_id: backend.players.player }
    await owner.from('clan_invitations').insert(invitation)
    await owner.from('clan_invitations').delete().match(invitation)
    // Inserted inactive, so at first only the owner may read it. The update below publishes it,
    // and from then on the player and the visitor hear of it as well.
    const text = {
      clan_id: club,
      content_type: 'text',
      content_key: 'draft',
      title: 'Черновик',
      is_active: false,
    }
    await owner.from('club_content').insert(text)
    await owner.from('club_content').update({ is_active: true }).eq('content_key', 'draft')
    await player.from('players').update({ avatar_url: 'poker-avatar-1' }).eq('id', backend.players.player)

    // An invitation concerns the club and the invited player, so both hear of its coming and
    // going, while the visitor hears of neither.
    const whole = ['INSERT clan_invitations', 'DELETE clan_invitations']
    const heard = () => [byOwner, byPlayer, byVisitor].map((changes) => kinds(changes ?? []))
    await expect.poll(heard).toEqual([
      [...whole, 'INSERT club_content', 'UPDATE club_content', 'UPDATE players'],
      [...whole, 'UPDATE club_content', 'UPDATE players'],
      ['UPDATE club_content', 'UPDATE players'],
    ])
    // The visitor's two changes in order of arrival: the published text and the changed player.
    const [published, contact] = byVisitor ?? []
    expect(published?.new).toMatchObject({ title: 'Черновик', is_active: true })
    expect(contact?.new).toMatchObject({ id: backend.players.player, name: 'player' })
    // The row itself is open to the visitor but this column is not, so the column has to be
    // missing, not merely empty.
    expect(contact?.new).not.toHaveProperty('phone')
  })

  it.each<[string, Feed]>([
    ['a table without a feed', { table: 'user_roles' }],
    ['a column that does not exist', { table: 'tournaments', filter: 'nothing=eq.1' }],
    ['an unknown condition', { table: 'tournaments', filter: 'name=like.a%' }],
  ])('refuses %s', async (_, feed) => {
    // The refusal has to name what was wrong: the filter where one was given, otherwise the table.
    await expect(follow(backend.clients.visitor, feed)).rejects.toThrow(feed.filter ?? feed.table)
    // Takes the refused channel away, so that the client does not go on trying to join it.
    // Channels left over from earlier tests go too.
    await backend.clients.visitor.removeAllChannels()
  })
})

it('says when changes begin to flow', async () => {
  const channel = backend.clients.visitor.channel(randomUUID())
  // Registered before joining, because the message follows directly on the reply to the join and a
  // later handler could miss it.
  const said = new Promise((done) => channel.on('system', {}, done))
  // The message is sent only to channels with a feed, so one is needed here even though its
  // changes are ignored.
  channel.on('postgres_changes', { event: '*', schema: 'public', table: 'tournaments' }, () => {})
  await join(channel)
  expect(await said).toMatchObject({ extension: 'postgres_changes', status: 'ok' })
})

describe('broadcasts', () => {
  const event = 'timer_state'

  // With ack the server answers each broadcast that it takes, so send resolves to 'ok' or 'error'
  // according to the server's decision. Without self the sender does not hear its own.
  async function enter(client: TestClient, name: string, { self = false, isPrivate = true } = {}) {
    const heard: unknown[] = []
    const channel = client.channel(name, { config: { broadcast: { ack: true, self }, private: isPrivate } })
    channel.on('broadcast', { event }, ({ payload }) => heard.push(payload))
    await join(channel)
    const send = (payload: object) => channel.send({ type: 'broadcast', event, payload })
    return { heard, send, channel }
  }

  it('lets only those who run a tournament send on its clock, and everybody listen', async () => {
    const name = `timer-broadcast-${await createTournament()}`
    const { staff, owner, player, visitor } = backend.clients
    const director = await enter(staff, name)
    const head = await enter(owner, name, { self: true })
    const guest = await enter(player, name)
    const screen = await enter(visitor, name)
    // A public channel of the same name is another one, and without a rule nobody speaks there.
    const impostor = await enter(await backend.signIn('staff'), name, { isPrivate: false })
    expect(await impostor.send({ running: false })).toBe('error')
    expect(await guest.send({ running: false })).toBe('error')
    expect(await screen.send({ running: false })).toBe('error')
    expect(await director.send({ running: true })).toBe('ok')
    expect(await head.send({ running: false })).toBe('ok')
    // The three refused messages must not appear. Each accepted one was awaited before the next,
    // which fixes the order.
    await expect.poll(() => screen.heard).toEqual([{ running: true }, { running: false }])
    // The owner asked for its own broadcasts and hears both messages; the director did not and
    // hears only the owner's.
    expect(head.heard).toEqual([{ running: true }, { running: false }])
    expect(director.heard).toEqual([{ running: false }])
  })

  it('lets nobody into a private channel without a rule', async () => {
    // Rejected by the join itself: without the right to listen nobody becomes a member, not even
    // an admin.
    await expect(enter(backend.clients.admin, 'anything')).rejects.toThrow('not allowed')
    await backend.clients.admin.removeAllChannels()
  })

  it('takes messages by request from a client that has not joined', async () => {
    // The client library warns when send falls back to an HTTP request on a channel that is not
    // joined.
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const name = `timer-broadcast-${await createTournament()}`
    const { heard } = await enter(backend.clients.visitor, name)
    const config = { private: true }
    // Makes the channel without subscribing, which is what sends the message by request instead of
    // over the socket.
    const send = (client: TestClient, remaining: number) =>
      client.channel(name, { config }).send({ type: 'broadcast', event, payload: { remaining } })
    expect(await send(backend.clients.player, 1)).toBe('error')
    expect(await send(backend.clients.staff, 2)).toBe('ok')
    await backend.clients.staff.channel(name, { config }).httpSend(event, { remaining: 3 })
    // The player's 1 was refused and never arrives. Both ways of sending by request, send and
    // httpSend, reach the listener.
    await expect.poll(() => heard).toEqual([{ remaining: 2 }, { remaining: 3 }])
  })
})

describe('connections', () => {
  it('lose their rights with a bad token and get them back with a good one', async () => {
    const client = await backend.signIn('player')
    const statuses: string[] = []
    client.channel('own').subscribe((status) => statuses.push(status))
    await expect.poll(() => statuses).toEqual(['SUBSCRIBED'])
    // A lifetime of minus one second: properly signed, but expired from the start.
    const expired = await backend.tokens.sign({ sub: backend.accounts.player }, -1)
    await client.realtime.setAuth(expired)
    // Handing over the expired token makes the server expel the channel, which the client reports
    // as an error.
    await expect.poll(() => statuses).toEqual(['SUBSCRIBED', 'CHANNEL_ERROR'])
    // A token without an account is enough, because a public channel without feeds asks for no
    // rights.
    await client.realtime.setAuth(await backend.tokens.sign({}, 60))
    // Only the last status counts: the client may have tried with the expired token in between and
    // collected further errors.
    await expect.poll(() => statuses.at(-1)).toBe('SUBSCRIBED')
    await client.removeAllChannels()
  })

  it('follow nothing any more as soon as their session ends', async () => {
    const client = await backend.signIn('player')
    const statuses: string[] = []
    client.channel('own').subscribe((status) => statuses.push(status))
    await expect.poll(() => statuses).toEqual(['SUBSCRIBED'])
    // Removes the session in the database, without a sign-out by the client, so the server has to
    // notice it by itself.
    await backend.database.run('delete from auth.sessions where user_id = $1', [backend.accounts.player])
    await expect.poll(() => statuses).toEqual(['SUBSCRIBED', 'CHANNEL_ERROR'])
    // Ends the client's attempts to join again, which cannot succeed without a session.
    await client.removeAllChannels()
  })

  it('are made again by the client after a restart', async () => {
    // A further server on the same database and tokens, so that the restart leaves the shared
    // backend and its clients alone.
    const start = (port: number) => startBackend({ ...backend, settings: { ...backend.settings, port } })
    const server = await start(0)
    const client = createClient(server.url, backend.settings.backendAnonKey, {
      realtime: { transport: WebSocket as never },
    }) as TestClient
    const heard = await follow(client, { table: 'tournaments' })
    await server.close()
    // Port 0 let the system choose a free port. The successor must take the same one, since the
    // client reconnects to the address it knows.
    const successor = await start(Number(new URL(server.url).port))
    // Waits for the rejoining, because a tournament created earlier would not be heard. The
    // handler and its array survive on the client.
    await expect.poll(() => client.getChannels()[0]?.state).toBe('joined')
    await createTournament()
    await expect.poll(() => kinds(heard)).toEqual(['INSERT tournaments'])
    await client.removeAllChannels()
    await successor.close()
  })

  it('leave room for others on a hall’s line, whatever one of them opens', async () => {
    const token = await backend.tokens.sign({ sub: backend.accounts.player }, 60)
    // A channel with 50 feeds counts as 51. Three connections with 100 such channels ask for
    // 15,300 of the 12,000 places on a line, while each stays within its 100 channels.
    const feeds = Array(50).fill({ event: '*', schema: 'public', table: 'cms_content' })
    let answered = 0
    const greedy = Array.from({ length: 3 }, () => {
      const socket = new WebSocket(`${backend.url.replace('http', 'ws')}/realtime/v1/websocket?vsn=1.0.0`)
      socket.on('message', (data) => {
        // Counts refusals as well as successes, since both come as phx_reply. So 300 answers mean
        // that every join was dealt with, whatever its outcome.
        if (String(data).includes('phx_reply')) answered++
      })
      socket.once('open', () => {
        for (let at = 0; at < 100; at++) {
          const payload = { access_token: token, config: { postgres_changes: feeds } }
          const message = {
            topic: `realtime:${at}`,
            event: 'phx_join',
            payload,
            ref: `${at}`,
            join_ref: `${at}`,
          }
          socket.send(JSON.stringify(message))
        }
      })
      return socket
    })
    await expect.poll(() => answered, { timeout: 10_000 }).toBe(300)
    // Arrives last, when the line has been filled, and still has to find room for one channel and
    // one feed.
    const director = await backend.signIn('staff')
    const heard = await follow(director, { table: 'tournaments' })
    await createTournament()
    await expect.poll(() => kinds(heard)).toEqual(['INSERT tournaments'])
    // Nor does anybody wait until he has heard everything over all his channels.
    await backend.database.run(
      `insert into cms_content (page_slug, content_key) select 'greedy', at::text from generate_series(1, 20) as at`,
    )
    // At least one greedy connection has to be closed under the flood of changes; which one is
    // left open.
    await expect.poll(() => greedy.filter((socket) => socket.readyState === socket.CLOSED)).not.toEqual([])
    await createTournament()
    // The first tournament and this one: the director's feed went on through the flood.
    await expect.poll(() => kinds(heard)).toHaveLength(2)
    await director.removeAllChannels()
    for (const socket of greedy) socket.terminate()
  })

  it('survive frames that say nothing', async () => {
    const socket = new WebSocket(`${backend.url.replace('http', 'ws')}/realtime/v1/websocket?vsn=1.0.0`)
    const replies: unknown[] = []
    socket.on('message', (data) => replies.push(JSON.parse(String(data))))
    await new Promise((opened) => socket.once('open', opened))
    // None of these decodes to a message: broken or empty JSON, a topic that is no text, and
    // binary frames whose seventh byte is absent or not the one for JSON content.
    for (const frame of [
      '',
      'null',
      '{',
      '[]',
      '{"topic":1}',
      Buffer.from([3, 255, 255]),
      Buffer.alloc(200, 3),
    ])
      socket.send(frame)
    const message = (event: string, payload: unknown) =>
      socket.send(JSON.stringify({ topic: 'realtime:a', event, payload, ref: '1', join_ref: '1' }))
    // The name exists on every object, so it would find a function if the lookup did not insist on
    // own keys.
    message('constructor', {})
    // Feed wishes that are no objects are read as empty ones, and the join still gets exactly one
    // reply.
    message('phx_join', { config: { postgres_changes: [null, 5] } })
    message('broadcast', { event: 'x' })
    message('heartbeat', {})
    // Four replies for four messages: the meaningless frames before them got none and did not end
    // the connection.
    await expect.poll(() => replies).toHaveLength(4)
    socket.close()
  })
})

// The last one, since putting the clock right interrupts everybody once more.
it('interrupts connections when the clock of the server is set, so that screens ask for the time', async () => {
  const states: string[] = []
  const screen = backend.clients.visitor.channel('own')
  // Only channels with feeds are interrupted when the clock is set, so the screen needs one.
  screen.on('postgres_changes', { event: '*', schema: 'public', table: 'tournaments' }, () => {})
  screen.subscribe((state) => states.push(state))
  await expect.poll(() => states).toEqual(['SUBSCRIBED'])
  // Kept before the spy replaces it; otherwise the replacement would call itself without end.
  const now = Date.now
  // Ten minutes back, while performance.now runs on. Set back instead of forward, the clock also
  // makes no token look expired.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() - 600_000)
  // The clock is compared every five seconds, hence the longer timeout.
  await expect.poll(() => states, { timeout: 10_000 }).toEqual(['SUBSCRIBED', 'CHANNEL_ERROR', 'SUBSCRIBED'])
  clock.mockRestore()
  await backend.clients.visitor.removeAllChannels()
})

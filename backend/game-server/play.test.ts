/*
 * Plays against a real game server process and a test backend, over WebSockets as a browser would.
 * The first test starts the server and kills it three times while random players go on; the other
 * two use the process that it leaves running, so they need it to have run first. They check with
 * which code and reason a connection is closed. Money is checked in the database, not by what the
 * server says.
 */
import type { ChildProcess } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { afterAll, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { POKER_PROTOCOL, type ServerMessage, type Snapshot } from '../../src/poker/protocol.ts'
import { startTestBackend } from '../server/testing.ts'
import { type Member, members } from '../server/testing-database.ts'
import { forkGameServer } from './testing-process.ts'

const kit = await startTestBackend()
const { tokens, accounts, players, clients, database, close } = kit
/**
 * Handed over at each start, so that a new process carries on under the id of the killed one.
 */
const gameServerId = randomUUID()
let gameServer: ChildProcess | undefined
let address = ''

/**
 * Replaces `address`, which connect reads at each attempt: that is how players find the new
 * process, even at another port.
 */
async function startGameServer() {
  const { child, port } = await forkGameServer(kit, 50, gameServerId)
  gameServer = child
  address = `ws://127.0.0.1:${port}/ws/poker`
}
afterAll(async () => {
  // The server goes before the backend that it asks, and SIGKILL gives it no time to finish its
  // hands.
  gameServer?.kill('SIGKILL')
  await close()
})

const books = async () => (await database.run('select * from app.poker_books')).rows[0]

async function openTable(): Promise<string> {
  const { data } = await clients.service
    .from('poker_tables')
    .insert({ name: 'Стол', rake_percent: 5, rake_cap: 30 })
    .select('id')
    .single()
  return data?.id ?? ''
}

/**
 * Answers null when the chips were bought. A call that failed altogether has no data and gives
 * undefined, which toBeNull refuses as well.
 */
async function buy(table: string, member: Member) {
  const wanted = { p_player_id: players[member], p_table_id: table, p_amount: 1000 }
  const { data } = await clients[member].rpc('buy_poker_chips', wanted)
  return data?.error
}

/** Sits down and answers every turn at once, until told otherwise. */
async function join(table: string, member: Member, seat: number) {
  const token = await tokens.sign({ sub: accounts[member] }, 3600)
  const heard: ServerMessage[] = []
  let state: Snapshot | undefined
  let socket: WebSocket
  // Uses whichever socket is the newest, and drops the message while that one isn't open.
  const send = (message: object) => socket.readyState === socket.OPEN && socket.send(JSON.stringify(message))
  function connect() {
    socket = new WebSocket(`${address}?tableId=${table}&playerId=${players[member]}`, [POKER_PROTOCOL, token])
    socket.on('message', (data) => {
      const message = JSON.parse(String(data)) as ServerMessage
      heard.push(message)
      if ('state' in message) state = message.state
      if (message.type === 'table_state' && state?.mySeat === null)
        send({ type: 'join_table', seatNumber: seat })
      const own = state?.players.find(({ playerId }) => playerId === players[member])
      // An empty stack with everything in the pot may still win, so he buys only when he isn't all
      // in. The chips have to be bought before add_chips is sent.
      if (
        /^(hand_complete|hand_started|table_state)$/.test(message.type) &&
        own &&
        !own.stack &&
        !own.isAllIn
      )
        buy(table, member).then(() => send({ type: 'add_chips' }))
      if (message.type === 'turn_changed' && message.currentPlayerSeat === seat) {
        // Call stands there twice, so it comes up in two of six draws.
        const kind = ['call', 'call', 'check', 'raise', 'allin', 'fold'][Math.floor(Math.random() * 6)]
        // The random choice may not be allowed, such as a check facing a bet. Check and call
        // follow for the same turn, and one of them fits, so the hand doesn't stall.
        for (const actionType of [kind, 'check', 'call'])
          send({ type: 'action', actionType, amount: state?.minRaise, turn: message.turn })
      }
    })
    // Without a listener a refused connection would throw and end the test run. The close that
    // follows brings the next attempt.
    socket.on('error', () => {})
    // A killed process closes with another code than 1000, so the player tries again every 100 ms
    // until a server answers.
    socket.on('close', (code) => code !== 1000 && setTimeout(connect, 100))
  }
  connect()
  return { heard, send, state: () => state }
}

it('plays on through kills of its process, and no chip is made or lost', async () => {
  await startGameServer()
  const table = await openTable()
  for (const member of members) {
    const gift = { p_player_id: players[member], p_amount: 1_000_000, p_type: 'bonus' }
    await clients.admin.rpc('admin_diamond_transaction', gift)
    expect(await buy(table, member)).toBeNull()
  }
  const everybody = await Promise.all(members.map((member, seat) => join(table, member, seat)))
  const handsPlayed = async () =>
    (
      await clients.service
        .from('poker_hands')
        .select('*', { count: 'exact', head: true })
        .eq('is_void', false)
    ).count ?? 0
  for (let kill = 0; kill < 3; kill++) {
    const before = await handsPlayed()
    // At least six more hands that aren't void have to end before the kill, so each new process
    // has to get play going again.
    await expect.poll(handsPlayed).toBeGreaterThan(before + 5)
    gameServer?.kill('SIGKILL')
    // Looked at while no server runs, so nothing can put the books right first.
    expect(await books()).toMatchObject({ missing: 0 })
    await startGameServer()
  }
  expect(everybody.flatMap(({ heard }) => heard.filter(({ type }) => type === 'reconnect_failed'))).toEqual(
    [],
  )
})

it('closes the table in one window when another one opens it, with a code that the page knows', async () => {
  const table = await openTable()
  const token = await tokens.sign({ sub: accounts.player }, 3600)
  const open = async (more = '') => {
    const own = `?tableId=${table}&playerId=${players.player}&window=${randomUUID()}${more}`
    const socket = new WebSocket(address + own, [POKER_PROTOCOL, token])
    const closed = new Promise((done) => socket.on('close', (code, reason) => done([code, String(reason)])))
    // Waits until this window has been shown the table; otherwise the next one might come before
    // it and the order would be left to chance.
    await new Promise((done) =>
      socket.on('message', (data) => /table_state/.test(String(data)) && done(null)),
    )
    return { closed }
  }
  const older = await open()
  // Only this window says that it knows 4002; the older one gets the plain 1000 with the same
  // reason.
  const newer = await open('&knows=4002')
  await open()
  const reason = 'Стол открыт в другом окне'
  expect(await older.closed).toEqual([1000, reason])
  expect(await newer.closed).toEqual([4002, reason])
})

it('sends off whoever has signed out, lost a right or was banned elsewhere', async () => {
  const table = await openTable()
  const come = async (member: Member) => {
    // A real sign-in, since a token signed by hand would have no row in auth.sessions to delete.
    const { data } = await (await kit.signIn(member)).auth.getSession()
    const own = `?tableId=${table}&playerId=${players[member]}`
    const socket = new WebSocket(address + own, [POKER_PROTOCOL, data.session?.access_token ?? ''])
    const closed = new Promise((done) => socket.on('close', done))
    await new Promise((done) =>
      socket.on('message', (data) => /table_state/.test(String(data)) && done(null)),
    )
    return { closed, socket }
  }
  const visits = await Promise.all(members.map(come))
  const [player, staff, owner, admin] = visits.map(({ closed }) => closed)
  // Three ways to lose admission, one for each visitor: the session goes, a ban comes, a role is
  // taken.
  await database.run('delete from auth.sessions where user_id = $1', [accounts.player])
  await database.run(`insert into poker_bans (player_id, reason) values ($1, 'Мешал')`, [players.staff])
  await database.run('delete from user_roles where user_id = $1', [accounts.admin])
  expect(await Promise.all([player, staff, admin])).toEqual([4001, 4001, 4001])
  // Nothing was changed for the owner, so he shows that the others weren't sent off along with
  // everybody.
  expect(visits[2]?.socket.readyState).toBe(WebSocket.OPEN)
  visits[2]?.socket.close()
  await owner
})

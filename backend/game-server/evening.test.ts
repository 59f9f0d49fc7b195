/*
 * Lets a whole evening run between a game server in its own process and several clients, with a
 * slow and sometimes silent relay in front of each one. Both sides run at the same raised speed,
 * while sockets and tokens live in wall time, so delays are divided by the speed and token
 * lifetimes are stretched. Players get chips, sit down and play by themselves until enough has
 * happened. Then their screens, their wishes and the books are compared with the database.
 */
import { connect, createServer, type Socket } from 'node:net'
import { setTimeout as pause } from 'node:timers/promises'
import { afterAll, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { createGameTable } from '../../src/poker/client/game-table.ts'
import { startTestBackend } from '../server/testing.ts'
import { members } from '../server/testing-database.ts'
import { machineClock } from './clock.ts'
import { checkEvening, playAtTable } from './evening-player.ts'
import { forkGameServer } from './testing-process.ts'

/** An evening passes so many times faster than on the wall. */
const SPEED = 15

vi.stubGlobal(
  'WebSocket',
  class extends WebSocket {
    constructor(address: string, protocols: string[]) {
      super(address, protocols)
      // Without a listener, an error event of a socket would be thrown and end the test run.
      this.on('error', () => {})
    }
  },
)
const clock = machineClock(SPEED)
const kit = await startTestBackend()
const { tokens, accounts, players, clients, database, close } = kit
const gameServer = await forkGameServer(kit, SPEED)
afterAll(async () => {
  gameServer.child.kill('SIGKILL')
  await close()
})

const between = (from: number, to: number) => from + Math.random() * (to - from)

/** A phone's way to the server: everything takes 50 to 2,000 ms, and now and then nothing passes for 20 seconds. */
async function openBadLine(port: number) {
  // In wall time and shared by both directions of all connections on this line, so a cut silences
  // everything at once.
  let openAgainAt = 0
  const carry = (from: Socket, to: Socket) => {
    // One queue for each direction. Delays are drawn at random, and without it a later piece could
    // overtake an earlier one and garble the stream.
    let queue = Promise.resolve()
    const later = (work: () => void) => {
      const arrivesAt = Date.now() + between(50, 2000) / SPEED
      queue = queue.then(async () => {
        // The end of a cut is read when the piece's turn comes, so a cut that began while it was
        // queued still holds it up. A time already past means next to no wait.
        await pause(Math.max(arrivesAt, openAgainAt) - Date.now())
        work()
      })
    }
    from.on('data', (piece) => later(() => to.writable && to.write(piece)))
    // Closing takes the same queue, so that what was sent before it still arrives first.
    from.on('close', () => later(() => to.destroy()))
    from.on('error', () => {})
  }
  const server = createServer((near) => {
    const far = connect(port, '127.0.0.1')
    carry(near, far)
    carry(far, near)
  })
  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready))
  let isOver = false
  const cutNowAndThen = () => {
    if (isOver) return
    clock.after(between(30_000, 120_000), () => {
      // At a speed of 15, these 20 seconds last about 1,333 ms on the wall.
      openAgainAt = Date.now() + 20_000 / SPEED
      cutNowAndThen()
    })
  }
  cutNowAndThen()
  return {
    port: (server.address() as { port: number }).port,
    // Only stops new connections and further cuts. Those still open end with their own sockets,
    // which is why the table disconnects first.
    end() {
      isOver = true
      server.close()
    },
  }
}

const TOKEN_SECONDS = 20
const BUY_IN = 20_000
let renewals = 0

async function sitDown(port: number, tableId: string, playerId: string, account: string, seat: number) {
  const line = await openBadLine(port)
  let isKnown = false
  const table = createGameTable({
    clock,
    tableId,
    playerId,
    address: `ws://127.0.0.1:${line.port}/ws/poker?tableId=${tableId}&playerId=${playerId}`,
    // It runs out by the table's clock, in the middle of the evening.
    readToken: (isExpired) => {
      if (isExpired) renewals++
      // The players' clock gains 14 seconds on the wall in every second. After 10 seconds it is
      // 140 ahead, so the token is signed for 160.
      return tokens.sign({ sub: account }, Math.round((clock.now() - Date.now()) / 1000) + TOKEN_SECONDS)
    },
    marker: {
      has: () => isKnown,
      set: () => {
        isKnown = true
      },
      remove() {},
    },
  })
  table.connect()
  // Asks again every five seconds until the server shows a seat, since a request can get lost in a
  // cut. Seat 0 is a seat too, hence the test for a number.
  const sit = () => {
    if (typeof table.getView().tableState?.mySeat === 'number') return
    table.joinTable(seat)
    clock.after(5000, sit)
  }
  clock.after(5000, sit)
  return { line, ...playAtTable(table, clock) }
}

it('keeps money and wishes right between real sockets on bad lines', async () => {
  const { data } = await clients.service
    .from('poker_tables')
    .insert({ name: 'Вечер', max_buy_in: 100_000 })
    .select('id')
    .single()
  const tableId = data?.id ?? ''
  const { data: bots } = await clients.service
    .from('players')
    .insert([
      { name: 'Первый бот', bot_kind: 'cash' },
      { name: 'Второй бот', bot_kind: 'cash' },
    ])
    .select('id')
  // The two bots are played through the administrator's account, each under its own player id.
  const people = [
    ...members.map((member) => ({ id: players[member], account: accounts[member], member })),
    ...(bots ?? []).map(({ id }) => ({ id, account: accounts.admin, member: 'admin' as const })),
  ]
  for (const { id, member } of people) {
    await clients.admin.rpc('admin_diamond_transaction', {
      p_player_id: id,
      p_amount: 50_000,
      p_type: 'bonus',
    })
    const wanted = { p_player_id: id, p_table_id: tableId, p_amount: BUY_IN }
    // The function reports a refusal in its data. If the call itself fails there is no data, and
    // undefined is not null either, so that is caught as well.
    expect((await clients[member].rpc('buy_poker_chips', wanted)).data?.error).toBeNull()
  }
  const seated = await Promise.all(
    people.map(
      async ({ id, account }, seat) =>
        [id, await sitDown(gameServer.port, tableId, id, account, seat)] as const,
    ),
  )
  // Only finished hands count, because a running one may still lack actions or an end.
  const readHands = async () =>
    (
      await clients.service
        .from('poker_hands')
        .select('id, actions:poker_actions(player_id, action_type)')
        .eq('table_id', tableId)
        .not('completed_at', 'is', null)
    ).data ?? []
  /** Then no further hand is dealt. */
  const hasOneWonAll = () =>
    seated.some(([, { table }]) =>
      table.getView().tableState?.players.some(({ stack }) => stack === people.length * BUY_IN),
    )
  const isEnough = { interval: 500 }
  // The server's evening began later than the players', by as much as it took to start, and so their tokens run out later.
  await expect
    .poll(async () => renewals > 0 && (hasOneWonAll() || (await readHands()).length > 3), isEnough)
    .toBe(true)
  checkEvening(Object.fromEntries(seated), await readHands())
  // Whatever the screens agree on, the books must balance too, with no chips missing.
  expect((await database.run('select * from app.poker_books')).rows[0]).toMatchObject({ missing: 0 })
  for (const [, { table, line }] of seated) {
    table.disconnect()
    line.end()
  }
})

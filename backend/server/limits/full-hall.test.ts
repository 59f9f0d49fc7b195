/*
 * Puts the load of a full hall on a test backend and a forked game server, with eighty clients
 * that all come from one address. They sign up, make a player, enter one tournament and hear its
 * clock change, then go to four poker tables, where some play and the others watch. Each stage
 * waits until everyone is through the one before, and an error on the way fails the test, so a
 * limit too strict for one line shows at the stage it hurts.
 */
import { createClient } from '@supabase/supabase-js'
import { afterAll, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import type { Database } from '../../../src/core/backend/database.types.ts'
import { POKER_PROTOCOL } from '../../../src/poker/protocol.ts'
import { forkGameServer } from '../../game-server/testing-process.ts'
import { startTestBackend, type TestClient } from '../testing.ts'

const PEOPLE = 80
const TABLES = 4
const SEATS = 9

vi.spyOn(console, 'info').mockImplementation(() => {})
const kit = await startTestBackend()
const { url, settings, clients, database, close } = kit
const gameServer = await forkGameServer(kit, 15)
afterAll(async () => {
  gameServer.child.kill('SIGKILL')
  await close()
})

/** Answers when he sees the table, and sits there if he wants to. */
function comeToTable(address: string, token: string, seat: number | null) {
  const socket = new WebSocket(address, [POKER_PROTOCOL, token])
  return new Promise<WebSocket>((arrived, refused) => {
    // Someone who wants a seat needs at least two messages: a table_state without a seat of his
    // makes him ask to join, and a later state with mySeat resolves the promise. After that the
    // refusals below change nothing, so terminating the sockets at the end does not fail the test.
    socket.on('message', (data) => {
      const { type, error, state } = JSON.parse(String(data))
      if (type === 'error') refused(new Error(error))
      if (!state) return
      if (seat === null || state.mySeat !== null) arrived(socket)
      else if (type === 'table_state') socket.send(JSON.stringify({ type: 'join_table', seatNumber: seat }))
    })
    socket.on('close', (code) => refused(new Error(`closed: ${code}`)))
    socket.on('error', refused)
  })
}

it('refuses nothing to eighty players who come over one line at the same time', async () => {
  const tournament = await database.insert(
    `insert into tournaments (name, start_time, is_published, max_players, status)
     values ('Большой вечер', now() + interval '1 hour', true, 0, 'scheduled')`,
  )
  const { data: tables } = await clients.service
    .from('poker_tables')
    .insert(Array.from({ length: TABLES }, (_, at) => ({ name: `Стол ${at}`, max_players: SEATS })))
    .select('id')
  const people = await Promise.all(
    Array.from({ length: PEOPLE }, async (_, at) => {
      const client = createClient<Database>(url, settings.backendAnonKey, {
        auth: { persistSession: false, autoRefreshToken: false },
        realtime: { transport: WebSocket as never },
      })
      const signedUp = await client.auth.signUp({ email: `hall${at}@test.local`, password: 'a good one' })
      expect(signedUp.error).toBeNull()
      const made = await client.rpc('create_player_safe', { p_name: `Игрок ${at}` })
      expect(made.data?.error ?? made.error).toBeNull()
      return {
        client,
        token: signedUp.data.session?.access_token ?? '',
        player: String(Object(made.data?.player).id),
      }
    }),
  )

  const filter = { schema: 'public', table: 'tournaments', filter: `id=eq.${tournament}` } as const
  const heard: Promise<unknown>[] = []
  const follow = (client: TestClient) =>
    new Promise<void>((following, refused) => {
      const channel = client.channel('clock')
      // Pushed before the subscription begins, so that heard holds all eighty promises once
      // everybody has entered.
      heard.push(new Promise((told) => channel.on('postgres_changes', { event: 'UPDATE', ...filter }, told)))
      channel.on('system', {}, () => following()).subscribe((_, error) => error && refused(error))
    })
  const enter = async ({ client, player }: (typeof people)[number]) => {
    const wish = { p_tournament_id: tournament, p_player_id: player }
    const { data, error } = await client.rpc('register_tournament_safe', wish)
    expect(data?.error ?? error).toBeNull()
    return follow(client)
  }
  await Promise.all(people.map(enter))
  // Comes only after each channel has had its system message: a change made earlier could pass a
  // client by, and its promise in heard would stay open until the test times out.
  await database.run(`update tournaments set status = 'running', current_level = 2 where id = $1`, [
    tournament,
  ])
  await Promise.all(heard)

  const gameAddress = `ws://127.0.0.1:${gameServer.port}/ws/poker`
  const sockets = await Promise.all(
    people.map(async ({ client, token, player }, at) => {
      const table = String(tables?.[at % TABLES]?.id)
      // Player 7 goes to table 7 % 4 = 3 and seat floor(7 / 4) = 1. Player 35 gets seat 8 at table
      // 3, the last one, and the 44 from 36 on only watch.
      const seat = at < TABLES * SEATS ? Math.floor(at / TABLES) : null
      if (seat !== null) {
        const gift = { p_player_id: player, p_amount: 5000, p_type: 'bonus' }
        expect((await clients.admin.rpc('admin_diamond_transaction', gift)).error).toBeNull()
        const wish = { p_player_id: player, p_table_id: table, p_amount: 2000 }
        expect((await client.rpc('buy_poker_chips', wish)).data?.error).toBeNull()
      }
      return comeToTable(`${gameAddress}?tableId=${table}&playerId=${player}`, token, seat)
    }),
  )
  // Distinct, since a table with several hands must count once: four rows mean that play has begun
  // at each table.
  const readTables = () => database.run('select distinct table_id from poker_hands')
  await expect.poll(async () => (await readTables()).rows.length, { timeout: 20_000 }).toBe(TABLES)
  for (const socket of sockets) socket.terminate()
  await Promise.all(people.map(({ client }) => client.removeAllChannels()))
}, 120_000)

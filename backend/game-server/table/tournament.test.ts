/*
 * Plays tournaments against a test backend and compares places, prizes, bounties, tickets and the
 * books with what should come out. The first test runs table servers, with one client per player
 * who answers turns at random and follows his player from table to table. The other two open no
 * server: they write lost stacks straight into the database and call the tending function that
 * settles them. All tests share one backend and database, while servers belong to a single test.
 * `tables` is the server that the clients ask, so it has to be set before anybody sits down.
 */
import { randomInt, randomUUID } from 'node:crypto'
import { afterAll, afterEach, expect, it } from 'vitest'
import type { ServerMessage, Snapshot } from '../../../src/poker/protocol.ts'
import { startTestBackend } from '../../server/testing.ts'
import { machineClock } from '../clock.ts'
import { createRecords } from '../records.ts'
import { createTables } from '../tables.ts'
import type { Client } from './floor.ts'

const { url, tokens, settings, clients, database, close } = await startTestBackend()
const backend = { url, serviceKey: tokens.serviceKey, anonKey: settings.backendAnonKey }
const servers: ReturnType<typeof createTables>[] = []
/**
 * Wraps `tend` before the server gets the records, so that the promise of its latest call is at
 * hand for `cutOff`.
 */
const open = () => {
  const records = createRecords(backend, randomUUID())
  const { tend } = records
  let tended: ReturnType<typeof tend>
  records.tend = (...asked) => {
    tended = tend(...asked)
    return tended
  }
  const server = createTables({ records, clock: machineClock(200), draw: randomInt }, 'here:1')
  servers.push(server)
  // Later calls of `tend` fail, as on a lost connection, but one that is already under way can't
  // be recalled. The caller awaits it, so that it doesn't write while the next server takes over.
  const cutOff = () => {
    records.tend = () => Promise.reject(new Error('Cut off'))
    return tended
  }
  return { ...server, cutOff }
}
let tables: ReturnType<typeof open>
// `splice(0)` empties the list while it closes the servers, so the next test doesn't close them a
// second time.
afterEach(() => Promise.all(servers.splice(0).map((server) => server.close())))
afterAll(close)

const books = async () => (await database.run('select * from app.poker_books')).rows[0]

/**
 * Three full tables, as `openTournament` seats 9 at each.
 */
const ENTRANTS = 27
const BUY_IN = 100

/** Each with the diamonds for an evening. */
async function addPlayers(count: number): Promise<string[]> {
  // One statement makes the players and their diamonds. 1000 covers the buy-in of 100 and the
  // rebuys at 50 or 60 further down. Names repeat from call to call, so players are told apart by
  // id alone.
  const { rows } = await database.run<{ id: string }>(
    `with made as (insert into players (name) select 'Игрок ' || n from generate_series(1, $1::integer) as n returning id),
       given as (insert into diamond_transactions (player_id, amount, transaction_type) select id, 1000, 'bonus' from made)
     select id from made`,
    [count],
  )
  return rows.map((row) => row.id)
}

async function openTournament(
  settings: object = {},
  entrants = ENTRANTS,
): Promise<{ id: string; players: string[] }> {
  const id = await database.insert(
    `insert into online_poker_tournaments (name, buy_in, starting_chips, max_players, players_per_table, min_players)
     values ('Сателлит', ${BUY_IN}, 1000, 200, 9, 2)`,
  )
  // Format and rebuys have to be set before the first entry below, because they decide what an
  // entry's money is for.
  await clients.service.from('online_poker_tournaments').update(settings).eq('id', id)
  // Blinds double with each level: 20/40 at level 1, which is 25 big blinds for a stack of 1000,
  // and 40960/81920 at level 12, more than the 27000 chips of 27 entrants. So play can't drag on.
  await database.run(
    `insert into online_poker_tournament_levels (tournament_id, level, small_blind, big_blind, duration)
     select $1, level, 10 * 2 ^ level, 20 * 2 ^ level, 2 from generate_series(1, 12) as level`,
    [id],
  )
  const players = await addPlayers(entrants)
  for (const p_player_id of players) {
    const { data } = await clients.service.rpc('enter_online_tournament', {
      p_tournament_id: id,
      p_player_id,
    })
    // An answer without data fails here too, since `undefined` isn't `null`.
    expect(data?.error).toBeNull()
  }
  return { id, players }
}

/** Plays on at whatever table he is sent to, until he is out. */
async function play(tournament: string, playerId: string, heard: ServerMessage[]) {
  // The backend is asked anew each time, so the same function serves the first seat, a move and a
  // change of server. A player without a table gets no client.
  const { data } = await clients.service.rpc('get_player_tournament_table', {
    p_tournament_id: tournament,
    p_player_id: playerId,
  })
  const table = data?.table_id && (await tables.find(data.table_id))
  if (!table) return
  let state: Snapshot | undefined
  const client: Client = {
    playerId,
    isAdmin: false,
    isBot: true,
    expiresAt: Number.POSITIVE_INFINITY,
    tell(message) {
      // A message with a state only replaces the last snapshot; the rest are collected. As a table
      // tells its news to everybody there, `heard` has the same news many times over.
      if ('state' in message) state = message.state
      else heard.push(message)
      // Everybody at the table hears of a move, so only the player who is meant goes. He leaves
      // the old table first, then looks up his new one.
      if (message.type === 'player_moved' && message.playerId === playerId) {
        table.leave(client)
        play(tournament, playerId, heard)
      }
      // The table tells a newcomer its state before any turn, so his own seat is known by the time
      // he is asked to act.
      if (message.type !== 'turn_changed' || message.currentPlayerSeat !== state?.mySeat) return
      // Each action has a chance of one in five, whether it is allowed or not: the client is a
      // bot, and the table pulls a bot's action into range. The fallback only satisfies the type
      // of the index.
      const actionType = (['call', 'check', 'fold', 'raise', 'allin'] as const)[randomInt(5)] ?? 'call'
      // The turn's number goes along, so an answer that arrives after the turn has passed is
      // dropped instead of counting for the next one.
      table.hear(client, { type: 'action', actionType, amount: state?.minRaise, turn: message.turn })
    },
    close: () => table.leave(client),
  }
  table.enter(client)
}

/** The backend's clock is slower than that of these servers: to it, every end has been seen at once. */
const seeEndsAtOnce = () =>
  database.script(`
    create or replace function see_at_once() returns trigger language plpgsql as 'begin new.seen_at := now(); return new; end';
    create or replace trigger see_at_once before insert or update on app.hand_ends for each row execute function see_at_once()`)

it.each(['each at its own pace', 'hand for hand'])(
  'plays three tables down to a winner %s, with a kill on the way: each place once, and the pool in prizes',
  async (pace) => {
    const { id, players } = await openTournament()
    tables = open()
    await tables.start()
    const { data: started } = await clients.admin.rpc('start_online_tournament_with_seating', {
      p_tournament_id: id,
    })
    expect(started).toMatchObject({ error: null, tables_created: 3, total_participants: ENTRANTS })
    // Without this the first hands would wait for the start that the backend has planned.
    await database.run(`update online_poker_tournaments set deals_at = now() where id = $1`, [id])
    if (pace === 'hand for hand') {
      await seeEndsAtOnce()
      // Set before anybody sits down, so that the first round already takes in all three tables.
      await clients.admin.rpc('steer_online_tournament', { p_tournament_id: id, p_action: 'hand_for_hand' })
    }
    // Whoever has read them already reads them again.
    await database.run(`update poker_tables set updated_at = now() where tournament_id = $1`, [id])
    const heard: ServerMessage[] = []
    const sitDown = () => Promise.all(players.map((player) => play(id, player, heard)))
    await sitDown()
    const read = async () =>
      (
        await database.run<{ status: string; left: number }>(
          `select status, (select count(*)::int from online_poker_tournament_participants
          where tournament_id = $1 and status = 'playing') as left from online_poker_tournaments where id = $1`,
          [id],
        )
      ).rows[0]
    // Should the row not be found, 99 counts as not yet down, and polling goes on.
    const isDown = (to: number) => async () => ((await read())?.left ?? 99) <= to
    await expect.poll(isDown(18), { interval: 100 }).toBe(true)
    // What is in play when another server takes over is void.
    await tables.cutOff()
    // `play` reads this variable, so the second `sitDown` reaches the new server. The old one
    // stays in `servers` and is closed after the test.
    tables = open()
    // Makes the first server look long silent. This has to come before `start`, so that the new
    // one finds its tables free to take.
    await database.run(`update poker_servers set seen_at = '2020-01-01'`)
    await tables.start()
    await sitDown()
    // `left` is 0 and not 1 because the winner, too, no longer counts as playing.
    await expect.poll(read, { interval: 200 }).toMatchObject({ status: 'completed', left: 0 })

    const { rows } = await database.run<{
      places: number[]
      prizes: number
      tickets: number
      winner: string
    }>(
      `select array_agg(finish_position order by finish_position) as places,
       (array_agg(player_id order by finish_position))[1] as winner,
       sum(prize_amount)::int as prizes,
       (select count(*)::int from tournament_tickets where won_from_tournament_id = $1) as tickets
     from online_poker_tournament_participants where tournament_id = $1`,
      [id],
    )
    const { winner, ...outcome } = rows[0] ?? {}
    // The places have to be exactly 1 to 27, so a shared, skipped or empty one fails. The prizes
    // have to add up to 27 × 100 = 2700.
    expect(outcome).toEqual({
      places: players.map((_, index) => index + 1),
      prizes: ENTRANTS * BUY_IN,
      tickets: 3,
    })
    // A round is early if its first hand was dealt before the last hand of the round before it was
    // over. The first round has none before it and yields null, which passes as not early. Void
    // hands, such as those lost with the first server, are left out.
    const { rows: rounds } = await database.run<{ tables: number; is_early: boolean }>(
      `select count(*)::int as tables, min(hand.created_at) < lag(max(completed_at)) over (order by tournament_round) as is_early
     from poker_hands as hand join poker_tables as held on held.id = table_id
     where held.tournament_id = $1 and not is_void and tournament_round is not null group by tournament_round`,
      [id],
    )
    // Only hand for hand do three tables share a round; at their own pace none may.
    expect(rounds.some(({ tables }) => tables === 3)).toBe(pace === 'hand for hand')
    expect(rounds.some(({ is_early }) => is_early)).toBe(false)
    expect(heard.some(({ type }) => type === 'player_moved')).toBe(true)
    const out = heard.flatMap((message) => (message.type === 'player_eliminated' ? message.playerId : []))
    expect(out).not.toHaveLength(0)
    // The winner leaves his table as well, but `tellWhereTo` keeps silent about whoever finished
    // first.
    expect(out).not.toContain(winner)
    expect(await books()).toMatchObject({ missing: 0 })
    // These numbers would make 3 + 2 + 1 = 6 entries, but the tournament has issued its three
    // tickets by itself, so asking again must give nothing.
    const again = { p_tournament_id: id, p_top_positions: 3, p_entries_per_position: [3, 2, 1] }
    const { data: tickets } = await clients.admin.rpc('issue_offline_tickets_for_winners', again)
    expect(tickets).toEqual({ total_entries: 0, tickets_issued: 0 })
  },
)

it('keeps the money right through withdrawn entries, late ones, rebuys, bounties and hands played together', async () => {
  // The guarantee of 5000 is more than the 27 entries at 100 bring in, so the books must also
  // account for the difference.
  const { id, players } = await openTournament({
    tournament_format: 'pko',
    rebuy_enabled: true,
    rebuy_cost: 50,
    rebuy_chips: 700,
    guaranteed_prize_pool: 5000,
  })
  const [first = '', second = ''] = players
  const own = (p_player_id: string) => ({ p_tournament_id: id, p_player_id })
  const { service, admin } = clients
  // The calls run one after another, and each builds on those before: `first` can register late
  // only because he withdrew before the start. 27 entrants less two, plus one late, leave 26.
  const errors = [
    await service.rpc('enter_online_tournament', own(first)),
    await service.rpc('leave_online_tournament', own(first)),
    await service.rpc('leave_online_tournament', own(second)),
    await clients.player.rpc('leave_online_tournament', own(players[2] ?? '')),
    await admin.rpc('start_online_tournament_with_seating', { p_tournament_id: id }),
    await service.rpc('enter_online_tournament', own(first)),
    await service.rpc('late_register_tournament_player', own(first)),
    await service.rpc('process_online_tournament_rebuy', own(first)),
  ].map(({ data }) => (data as { error: string | null } | null)?.error)
  expect(errors).toEqual([
    'Вы уже записаны',
    null,
    null,
    'Это не ваш игрок',
    null,
    'Регистрация закрыта',
    null,
    'Ребай сейчас недоступен',
  ])
  expect(await books()).toMatchObject({ missing: 0 })

  const steer = async (p_action: string) =>
    (await admin.rpc('steer_online_tournament', { p_tournament_id: id, p_action })).data?.error
  expect(await steer('hand_for_hand')).toBeNull()
  // All bust in the same round, with the time for a rebuy already over, so nothing keeps them from
  // being placed at once.
  const bust = (player: string, stack: number) =>
    database.run(
      `update online_poker_tournament_participants
       set busted_at = now(), busted_in = 'round 0', busted_stack = $3, eliminated_by = $4, rebuy_until = now() - '1 s'::interval
       where tournament_id = $1 and player_id = $2`,
      [id, player, stack, first],
    )
  const [, , a = '', b = '', c = ''] = players
  await Promise.all([bust(a, 300), bust(b, 300), bust(c, 200)])
  expect(await steer('pause')).toBeNull()
  expect(await steer('resume')).toBeNull()
  // It goes on hand for hand.
  expect(await steer('hands_apart')).toBeNull()
  // No server runs in this test, so the tending that settles the busts is called by hand.
  await database.run('select app.tend_online_tournaments()')
  const { data: out } = await service
    .from('online_poker_tournament_participants')
    .select('finish_position')
    .eq('tournament_id', id)
    .eq('status', 'eliminated')
    .order('finish_position')
  // Three of 26 are out, so they take the last three places.
  expect(out?.map(({ finish_position }) => finish_position)).toEqual([24, 25, 26])

  await database.run(
    `update online_poker_tournaments set status = 'break', deals_at = now() + '1 min', level_end_at = now() + '1 min'
     where id = $1`,
    [id],
  )
  expect(await steer('pause')).toBeNull()
  // Acts as if the pause had lasted an hour. Resuming must give back the minute that was left, not
  // count from the old time.
  await database.run(
    `update online_poker_tournaments set deals_at = deals_at - '1 hour'::interval where id = $1`,
    [id],
  )
  expect(await steer('resume')).toBeNull()
  // Counted in tens of seconds, so the moments that the queries take don't matter: 58.7 s still
  // rounds to 6.
  const { rows: resumed } = await database.run(
    `select status, round(extract(epoch from deals_at - now()) / 10)::int as tens from online_poker_tournaments
     where id = $1`,
    [id],
  )
  expect(resumed).toEqual([{ status: 'break', tens: 6 }])
  expect(await steer('end')).toBeNull()
  expect(await books()).toMatchObject({ missing: 0 })
})

it('pays a satellite for 60 as one counts it by hand', async () => {
  const { id, players } = await openTournament(
    { tournament_format: 'knockout', rebuy_enabled: true, rebuy_cost: 60, rebuy_chips: 1000 },
    56,
  )
  const { service, admin } = clients
  const own = (p_player_id: string) => ({ p_tournament_id: id, p_player_id })
  const tend = () => database.run('select app.tend_online_tournaments()')
  let hand = 0
  /** One hand, in which some lose all that they had before it to one other. Without time left nobody buys back in. */
  const play = async (hunter: string, losers: Record<string, number>, seconds = -1) => {
    // Each call is a hand of its own, so losers of different calls are placed by order and those
    // of one call by the stack they had. The winner's chips aren't touched.
    hand++
    for (const [loser, stack] of Object.entries(losers))
      await database.run(
        `update online_poker_tournament_participants set chips = 0, busted_at = now(), busted_in = $3, busted_stack = $4,
           eliminated_by = $5, rebuy_until = now() + $6 * interval '1 second'
         where tournament_id = $1 and player_id = $2`,
        [id, loser, `hand ${hand}`, stack, hunter, seconds],
      )
    await tend()
  }

  await admin.rpc('start_online_tournament_with_seating', { p_tournament_id: id })
  // Six have names and 50 are the crowd; with the four latecomers that makes 60 entries.
  const [shark = '', other = '', third = '', fourth = '', fifth = '', sixth = '', ...crowd] = players
  // Two are out before four more come, and three buy themselves in again.
  await play(shark, { [crowd[0] ?? '']: 1000 })
  await play(shark, { [crowd[1] ?? '']: 1000 })
  const late = await addPlayers(4)
  for (const player of late)
    expect((await service.rpc('late_register_tournament_player', own(player))).data?.error).toBeNull()
  // `other` beats these three twice, but the prizes below count each head once, when its owner is
  // out for good.
  const back = crowd.slice(2, 5)
  for (const player of back) {
    await play(other, { [player]: 1000 }, 30)
    expect((await service.rpc('process_online_tournament_rebuy', own(player))).data?.error).toBeNull()
  }
  // All the others go, one by one, the latecomers last. The last two go together, hand for hand after a break: one of
  // them had more.
  const gone = [...crowd.slice(2), ...late]
  // 48 of the crowd and four latecomers make 52; without the last two, 50 heads go to `other`.
  for (const player of gone.slice(0, -2)) await play(other, { [player]: 1000 })
  const [shorter = '', longer = ''] = gone.slice(-2)
  await admin.rpc('steer_online_tournament', { p_tournament_id: id, p_action: 'hand_for_hand' })
  // The first round ends a level that a break follows, the second ends the break. Afterwards play
  // must be hand for hand again.
  for (const status of ['break', 'hand_for_hand']) {
    await database.run(
      'update online_poker_tournaments set break_interval = current_level, level_end_at = now() where id = $1',
      [id],
    )
    await tend()
    const { data } = await service.from('online_poker_tournaments').select('status').eq('id', id).single()
    expect(data).toEqual({ status })
  }
  await play(third, { [shorter]: 400, [longer]: 700 })

  // Six are left when the administrator ends it; one of them has just lost everything and could still buy back in.
  await play(shark, { [sixth]: 900 }, 30)
  // Chips are written directly, as `play` never hands them to the winner. The two equal stacks of
  // 2000 force a shared place.
  const stacks = { [shark]: 30_000, [other]: 20_000, [third]: 6000, [fourth]: 2000, [fifth]: 2000 }
  for (const [player, chips] of Object.entries(stacks))
    await database.run(
      'update online_poker_tournament_participants set chips = $3 where tournament_id = $1 and player_id = $2',
      [id, player, chips],
    )
  // No hand is in play, so the end takes effect at once and nothing is waited for.
  const end = await admin.rpc('steer_online_tournament', { p_tournament_id: id, p_action: 'end' })
  expect(end.data).toMatchObject({ error: null, is_waiting: false })

  // `concat_ws` skips nulls, so whoever has no ticket shows two numbers instead of three.
  const { rows } = await database.run<{ player: string; place: number; told: string }>(
    `select entry.player_id as player, entry.finish_position as place,
       concat_ws(' ', prize_amount, bounty_collected, entry_count) as told
     from online_poker_tournament_participants as entry
       left join tournament_tickets as ticket on ticket.player_id = entry.player_id
     where tournament_id = $1 order by place`,
    [id],
  )
  expect(rows.map(({ place }) => place)).toEqual(Array.from({ length: 60 }, (_, index) => index + 1))
  // Half of 60 entries at 100 lies on the heads; the other half and three rebuys at 60 make a pool of 3180.
  expect(rows.slice(0, 3).map(({ player, told }) => [player, told])).toEqual([
    // 35 %; two heads at the beginning, one at the end, and his own.
    [shark, `1114 ${4 * 50} 3`],
    // 25 %; 50 heads and his own.
    [other, `795 ${51 * 50} 2`],
    // 15 %; two heads and his own.
    [third, `477 ${3 * 50} 1`],
  ])
  // As many chips: they share 10 and 8 %, 318 and 254, and keep their heads.
  expect(
    rows
      .slice(3, 5)
      .map(({ player }) => player)
      .toSorted(),
  ).toEqual([fourth, fifth].toSorted())
  // (318 + 254) / 2 = 286, and 50 for his own head. Rounding down leaves one diamond of the 3180
  // over, which is why the winner has 1114 and not 1113.
  expect(rows.slice(3, 5).map(({ told }) => told)).toEqual(['286 50', '286 50'])
  // 7 %, and nothing for the others.
  expect(rows.slice(5, 7).map(({ player, told }) => [player, told])).toEqual([
    [sixth, '222 0'],
    [longer, '0 0'],
  ])
  // Last out, best placed: `shorter` is 8th behind `longer`, who had 700 to his 400 in the same
  // hand, and the first to go is 60th.
  expect(rows.slice(7).map(({ player }) => player)).toEqual([
    shorter,
    ...gone.slice(0, -2).toReversed(),
    crowd[1],
    crowd[0],
  ])
  expect(await books()).toMatchObject({ missing: 0 })
})

/*
 * Checks bans, seats, chips, tournaments, bots and credits through the SQL functions that
 * administrators, players and the game server call. Helpers hand out diamonds, open a table and
 * deal a hand with the server's own functions, and tend does one round of the server's regular
 * work. What is asked for during a hand is mostly answered with is_waiting and takes effect once
 * that hand is closed, so tests act between deal and the function it returns. Tests share one
 * database, bring in people of their own where balances matter, and check with books that no
 * diamond got lost.
 */
import { randomUUID } from 'node:crypto'
import { setTimeout as pause } from 'node:timers/promises'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { sum } from '../../../src/core/sum.ts'
import { SETTINGS } from '../../../src/poker/table-settings.ts'
import { startTestBackend } from '../../server/testing.ts'

const { clients, players, database, close } = await startTestBackend()
const { admin, service } = clients
afterAll(close)

/**
 * Stands for one game server in the whole run: tend, opening a hand and closing it have to name
 * the same one.
 */
const server = randomUUID()
const tend = () => service.rpc('tend_poker', { p_server_id: server, p_address: 'here:1', p_wanted: [] })
/** Whatever has happened, no diamond is missing. */
const books = async () => (await database.run('select missing::int from app.poker_books')).rows[0]?.missing

/**
 * Writes the transactions alone. The wallets that balanceOf reads must follow from them in the
 * database.
 */
const give = (ids: string[], amount: number) =>
  database.run(
    `insert into diamond_transactions (player_id, amount, transaction_type) select unnest($1::uuid[]), $2, 'bonus'`,
    [ids, amount],
  )
const balanceOf = async (id: string) =>
  (await database.run('select balance from diamond_wallets where player_id = $1', [id])).rows[0]?.balance
const addPeople = async (...names: string[]) =>
  (
    await database.run<{ id: string }>('insert into players (name) select unnest($1::text[]) returning id', [
      names,
    ])
  ).rows.map((row) => row.id)

// The members of the backend are shared by all tests, so a ban left over from one would shut them
// out in the next.
beforeEach(() => database.run('delete from poker_bans'))

/**
 * A negative number gives a moment in the past.
 */
const inHours = (hours: number) => new Date(Date.now() + hours * 3600_000).toISOString()

/**
 * Everybody seated gets 1000 diamonds and buys chips for 500, so 500 stay in the wallet. The place
 * in the list is the seat. Called without players it opens an empty table.
 */
async function openCashTable(...seated: string[]) {
  const table = await database.insert(`insert into poker_tables (name, status) values ('Кэш', 'playing')`)
  await give(seated, 1000)
  for (const [seat, p_player_id] of seated.entries()) {
    const own = { p_table_id: table, p_player_id }
    await service.rpc('buy_poker_chips', { ...own, p_amount: 500 })
    expect((await service.rpc('seat_poker_player', { ...own, p_seat: seat })).data).toBeNull()
  }
  await tend()
  return table
}

/** The hand is dealt; answers how it ends when the first has lost so much to the second. */
async function deal(table: string) {
  // Opens the hand and keeps the stacks as the database has them at that moment. What a test
  // changes before closing the hand is therefore not in the result that gets reported.
  const { data } = await service.rpc('open_poker_hand', { p_server_id: server, p_table_id: table })
  const { current_hand_id, seats } = data as {
    current_hand_id: string
    seats: { playerId: string; seat: number; stack: number }[]
  }
  // The loss moves from the first seat in the answer to the second and any others keep their
  // stacks, so the sum stays as it was. With two stacks of 500 and a loss of 200 they end at 300
  // and 700.
  return (lost: number) =>
    service.rpc('close_poker_hand', {
      p_server_id: server,
      p_hand_id: current_hand_id,
      p_result: {
        pot: lost * 2,
        big_blind: 20,
        shown_ms: 0,
        side_pots: [],
        actions: [],
        players: seats.map(({ playerId, seat, stack }, index) => ({
          player_id: playerId,
          seat_number: seat,
          stack_start: stack,
          bet_amount: lost,
          is_shown: false,
          is_folded: false,
          is_all_in: false,
          stack_end: stack + (index === 0 ? -lost : index === 1 ? lost : 0),
        })),
      },
    })
}

it('bars a person from all tables after the hand that he is in, and pays his chips out', async () => {
  const [rival = ''] = await addPeople('Соперник')
  const { player } = players
  const table = await openCashTable(player, rival)
  // He sits at a second table, too, where no hand is running; the ban has to clear that seat as
  // well.
  await openCashTable(player)
  const close = await deal(table)
  // Entered before the ban, to see that the entry is cancelled and that he is told why.
  const entry = { p_tournament_id: await create({ buy_in: 0 }), p_player_id: player }
  await clients.player.rpc('enter_online_tournament', entry)
  const ban = (p_reason: string) => admin.rpc('ban_poker_player', { p_player_id: player, p_reason })
  expect((await ban(' ')).data?.error).toBe('Укажите причину бана')
  // He is in a hand, so the ban is stored and waits for its end. A second ban is refused in the
  // meantime.
  expect((await ban('Сговор')).data).toEqual({ error: null, is_waiting: true })
  expect((await ban('Сговор')).data?.error).toBe('Игрок уже заблокирован')
  const { data: told } = await clients.player.from('online_cancellations').select('name, reason')
  expect(told).toEqual([{ name: 'Проверка', reason: 'Вам закрыт доступ к онлайн-покеру' }])
  const own = { p_table_id: table, p_player_id: player }
  // Tried three times: during the hand he still gets back to his table, after it he is turned
  // away, and once the ban has run out he is let in again.
  const enter = async () =>
    (await clients.player.rpc('enter_poker_table', own)).data as { error: string | null }
  expect((await enter()).error).toBeNull()
  await close(200)
  // He was given 1000 for each of two tables, lost 200 and has everything else back: 2000 - 200.
  expect(await balanceOf(player)).toBe(1800)
  expect((await enter()).error).toBe('Вам закрыт доступ к онлайн-покеру')
  // The message is handed out once; the second call finds nothing more to say.
  const farewell = async () => (await service.rpc('take_poker_farewell', own)).data
  expect(await farewell()).toContain('Причина: Сговор. Фишки')
  expect(await farewell()).toBeNull()
  await database.run('delete from players where id = $1', [rival])
  // His line stays until he has heard why his seat is gone.
  const p_visitors = [{ number: 1, player: rival, table_id: table, is_admin: false }]
  // Answers with the numbers of those visitors for whom something has changed. The deleted rival
  // is not among them until his farewell has been fetched.
  const findChanged = async () => (await service.rpc('find_changed_visitors', { p_visitors })).data
  expect(await findChanged()).toEqual([])
  const { data } = await service.rpc('take_poker_farewell', { ...own, p_player_id: rival })
  expect(data).toContain('профиль игрока удалён')
  expect(await findChanged()).toEqual([1])

  const buy = await clients.player.rpc('buy_poker_chips', { ...own, p_amount: 500 })
  expect(buy.data?.error).toBe('Вам закрыт доступ к онлайн-покеру')
  // An end date may make the message longer. The length counts in bytes because a Cyrillic letter
  // takes two of them in UTF-8.
  await database.run(`update poker_bans set expires_at = now() + interval '1 day'`)
  // The game server says it as it closes the line, which takes no more.
  expect(Buffer.byteLength((await enter()).error ?? '')).toBeLessThanOrEqual(123)
  // The row stays in the table: a ban is over by its date, without anybody lifting it.
  await database.run(`update poker_bans set expires_at = now()`)
  expect((await enter()).error).toBeNull()
  expect(await books()).toBe(0)
})

it('keeps a seat for whoever has paid for it, and the diamonds of whoever gets none are his at once', async () => {
  const [first = '', second = ''] = await addPeople('Проворный', 'Опоздавший')
  await give([first, second], 600)
  const table = await openCashTable()
  // A seat named here is held by the purchase. Without one the chips are paid for and the seat is
  // chosen when sitting down.
  const buy = async (p_player_id: string, p_seat?: number) =>
    (await service.rpc('buy_poker_chips', { p_table_id: table, p_player_id, p_amount: 500, p_seat })).data
      ?.error
  // Null asks for the seat that was paid for. The cast is there because the declared type knows
  // only numbers.
  const sit = async (p_player_id: string, p_seat: number | null) =>
    (await service.rpc('seat_poker_player', { p_table_id: table, p_player_id, p_seat: p_seat as number }))
      .data
  expect(await buy(first, 2)).toBeNull()
  // Refused before anything is charged, unlike the attempt further down, where the chips are
  // already paid for and the 500 go back, which makes 600 again.
  expect(await buy(second, 2)).toBe('Это место уже занято. Алмазы не списаны')
  expect(await buy(second)).toBeNull()
  expect(await sit(second, 2)).toBe('Это место уже занято. Алмазы вернулись в кошелёк')
  expect(await balanceOf(second)).toBe(600)
  // The refused seat has used up the purchase, so there is nothing left to sit down with.
  expect(await sit(second, null)).toBe('Место не оплачено, алмазы в вашем кошельке')
  expect(await sit(first, null)).toBeNull()
  expect(await buy(first, 3)).toBe('Вы уже сидите за этим столом. Алмазы не списаны')
  expect(await balanceOf(first)).toBe(100)
  expect(await books()).toBe(0)
})

it('seats nobody with diamonds that go back in this moment', async () => {
  const [late = ''] = await addPeople('Поздний')
  await give([late], 500)
  const place = { p_table_id: await openCashTable(), p_player_id: late, p_seat: 1 }
  await service.rpc('buy_poker_chips', { ...place, p_amount: 500 }).throwOnError()
  // The purchase is deleted in a transaction that is still open while another call tries to sit
  // down on it. That call must not take a seat on the strength of a row that is about to vanish.
  const seating = await database.transaction(async (run) => {
    await run('delete from poker_seat_changes')
    const answer = service.rpc('seat_poker_player', place).then(({ data }) => data)
    // Gives the call 200 ms to get as far as the rows held by this transaction. It may not be
    // awaited alone: if it waits for the commit, neither would ever finish.
    await Promise.race([answer, pause(200)])
    // Wrapped in an object on purpose. A bare promise returned from an async function is awaited,
    // and the transaction would then wait for an answer that may itself be waiting for the commit.
    return { answer }
  })
  expect(await seating.answer).toBe('Место не оплачено, алмазы в вашем кошельке')
  expect(await books()).toBe(0)
})

it('takes only entries that a ban lasts for, names them before, and gives the others back if they begin early', async () => {
  const [barred = '', ...others] = await addPeople('Наказанный', 'Сосед', 'Соседка')
  await give([barred, ...others], 500)
  // Against a ban of one hour: half an hour from now falls into it, a start without a time might,
  // and tomorrow does not. The order counts, since ids[2] below is the last of them.
  const plans = { Скоро: inHours(0.5), 'Как наберётся': null, Завтра: inHours(24) }
  const ids: string[] = []
  for (const [name, scheduled_start_at] of Object.entries(plans)) {
    const p_tournament_id = await create({ name, scheduled_start_at, buy_in: 100 })
    ids.push(p_tournament_id)
    for (const p_player_id of [barred, ...others])
      await service.rpc('enter_online_tournament', { p_tournament_id, p_player_id })
  }
  const table = await openCashTable(barred)
  const ban = { p_player_id: barred, p_expires_at: inHours(1) }
  // Asks what a ban would end without imposing it. The table comes with the chips to be paid out,
  // entries have none.
  const { data: ended } = await admin.rpc('find_play_ended_by_ban', ban)
  expect(ended?.map(({ kind, name, chips }) => [kind, name, chips])).toEqual([
    ['table', 'Кэш', 500],
    ['entry', 'Скоро', null],
    ['entry', 'Как наберётся', null],
  ])
  expect((await clients.player.rpc('find_play_ended_by_ban', ban)).error?.code).toBe('42501')
  await admin.rpc('ban_poker_player', { ...ban, p_reason: 'Затягивал время' })
  const entered = async () =>
    (
      await database.run<{ name: string }>(
        `select name from online_poker_tournaments join online_poker_tournament_participants as entry on tournament_id =
         online_poker_tournaments.id where player_id = $1 and entry.status <> 'cancelled'`,
        [barred],
      )
    ).rows.map(({ name }) => name)
  expect(await entered()).toEqual(['Завтра'])
  // Started today instead of tomorrow, the tournament falls into the ban after all. His entry is
  // given back and two of the three begin.
  const started = await admin.rpc('start_online_tournament_with_seating', { p_tournament_id: ids[2] ?? '' })
  expect(started.data).toMatchObject({ success: true, total_participants: 2 })
  expect(await entered()).toEqual([])
  // 500 and the 1000 from the table helper are whole again: 500 in chips and three entries of 100
  // came back.
  expect(await balanceOf(barred)).toBe(1500)
  await admin.rpc('delete_poker_table', { p_table_id: table })
  expect(await books()).toBe(0)
})

it('keeps a ban when its player is deleted and the same account makes another', async () => {
  await admin.rpc('ban_poker_player', { p_player_id: players.staff, p_reason: 'Сговор' })
  // The ban has to survive the row that it was made for and catch the next player of the same
  // account.
  await database.run('delete from players where id = $1', [players.staff])
  const { data: made } = await clients.staff.rpc('create_player_safe', { p_name: 'Опять он' })
  const id = String((made?.player as { id: string } | null)?.id)
  const table = await database.insert(`insert into poker_tables (name) values ('Кэш')`)
  const enter = async () =>
    (await clients.staff.rpc('enter_poker_table', { p_table_id: table, p_player_id: id })).data
  expect(await enter()).toMatchObject({ error: 'Вам закрыт доступ к онлайн-покеру' })
  // Found by the id of the new player, so the ban has passed on to him and is lifted there.
  await admin.from('poker_bans').delete().eq('player_id', id).throwOnError()
  expect(await enter()).toMatchObject({ error: null })
})

it('deletes a table when its hand is over, and clears away what a dead server left', async () => {
  const people = await addPeople('Первый', 'Второй')
  const table = await openCashTable(...people)
  const close = await deal(table)
  // A hand is running, so the table stays until it is closed.
  expect((await admin.rpc('delete_poker_table', { p_table_id: table })).data).toEqual({ is_waiting: true })
  // A stranger who leaves ends nobody's hand.
  await clients.player.rpc('leave_poker_table', { p_table_id: table, p_player_id: players.player })
  await close(500)
  await tend()
  // Each had 500 left in the wallet. The first lost all his chips, the second takes 1000 from the
  // table.
  expect(await Promise.all(people.map(balanceOf))).toEqual([500, 1500])
  expect((await admin.rpc('find_poker_hands', { p_sought: 'Первый' })).data).toMatchObject([
    { table_name: 'Кэш', pot: 1000, is_void: false },
  ])
  const [winner] = (await admin.rpc('find_poker_players', { p_sought: 'Второй' })).data ?? []
  // Counts the gain and not the pot of 1000: 500 won, which is 25 big blinds of 20.
  expect(winner).toMatchObject({
    name: 'Второй',
    hands_played: 1,
    total_won: 500,
    total_lost: 0,
    blinds_won: 25,
  })

  // Both get another 1000 and buy in again, which leaves 1000 and 2000 in their wallets.
  const other = await openCashTable(...people)
  // The closing function is dropped on purpose: this hand stays open, as after a crash.
  await deal(other)
  // Who leaves while the server hangs doesn't take his bets back.
  await database.run(`update poker_servers set seen_at = now() - interval '10 seconds'`)
  const leave = { p_table_id: other, p_player_id: people[0] ?? '' }
  expect((await service.rpc('leave_poker_table', leave)).data).toMatchObject({ is_waiting: true })
  await tend()
  // tend has just reported the server alive, so its open hand is not taken for stuck.
  expect((await admin.rpc('cleanup_stuck_poker_hands')).data).toBe(0)
  // A minute of silence, unlike the ten seconds above, makes the hand count as stuck.
  await database.run(`update poker_servers set seen_at = now() - interval '1 minute'`)
  // Counts from 1970, that is, everything.
  const since = { p_since: new Date(0).toISOString() }
  expect((await admin.rpc('get_poker_totals', since)).data).toMatchObject({
    open_hands: 1,
    stuck_hands: 1,
  })
  expect((await admin.rpc('cleanup_stuck_poker_hands')).data).toBe(1)
  const { data: hands } = await admin.rpc('get_poker_hands', { p_player_id: people[1] ?? '', p_limit: 1 })
  // A void hand gives both their stacks back as they were at its start.
  expect(hands).toMatchObject([{ isVoid: true, players: [{ stackStart: 500, stackEnd: 500 }, {}] }])
  expect((await admin.rpc('delete_poker_table', { p_table_id: other })).data).toEqual({ is_waiting: false })
  // 1000 and 2000 in the wallets plus the 500 that each had at the table.
  expect(await Promise.all(people.map(balanceOf))).toEqual([1500, 2500])
  expect(await books()).toBe(0)
})

/**
 * Settings given by a test replace the defaults. The prize pool of 9999 must not be taken over:
 * further down, a tournament is read with a pool of 300. Errors are thrown, so a test can't go on
 * without an id.
 */
const create = async (settings: object) => {
  const { data, error } = await admin.rpc('create_online_tournament', {
    p_tournament: { name: 'Проверка', starting_chips: 1000, max_players: 6, prize_pool: 9999, ...settings },
    p_levels: [{ level: 1, small_blind: 10, big_blind: 20, duration: 600 }],
  })
  if (!data) throw error
  return data
}

it('changes seats and stacks between hands only, and knocks out whoever has nothing left', async () => {
  // Pressed again before the first answer came.
  const sent = { id: randomUUID(), players_per_table: 3, buy_in: 100 }
  // Both requests carry the same id and neither may fail. One tournament comes of them.
  const [id] = await Promise.all([create(sent), create(sent)])
  const people = await addPeople('А', 'Б', 'В', 'Г', 'Д', 'Е')
  await give(people, 100)
  const tournament = { p_tournament_id: id }
  for (const p_player_id of people)
    await service.rpc('enter_online_tournament', { ...tournament, p_player_id })
  await admin.rpc('start_online_tournament_with_seating', tournament)
  await database.run('update online_poker_tournaments set deals_at = null where id = $1', [id])
  await tend()
  // The left join keeps players who have lost their seat, with nothing in the seat's columns.
  // "chips" is what the tournament has noted and "stack" what lies at the table; the two must
  // agree.
  const read = async () =>
    (
      await database.run<{ player_id: string; table_id: string; chips: number; stack: number; seat: number }>(
        `select entry.player_id, entry.table_id, chips, stack, seat.seat_number as seat, seat.status
         from online_poker_tournament_participants as entry left join poker_table_players as seat using (table_id, player_id)
         where tournament_id = $1 order by entry.table_id, seat.seat_number`,
        [id],
      )
    ).rows
  // Six players at tables of three, sorted by table and seat: the first three sit together, the
  // fourth opens the other table.
  const [first, second, third, fourth] = await read()
  if (!first || !second || !third || !fourth) throw new Error('nobody was seated')
  const close = await deal(first.table_id)
  const steer = async (p_action: string) =>
    (await admin.rpc('steer_online_tournament', { ...tournament, p_action })).data
  // The end waits for the running hand, and "resume" takes it back before it has come into force.
  expect(await steer('end')).toMatchObject({ success: true, is_waiting: true })
  await tend()
  expect(await steer('resume')).toMatchObject({ success: true, is_waiting: false })
  const own = { ...tournament, p_player_id: first.player_id }
  const move = { ...own, p_table_id: fourth.table_id, p_seat: 1 }
  expect((await admin.rpc('move_online_player', move)).error?.message).toBe('Это место уже занято')
  // The key marks this one request. It is sent again after the hand and must not add another 500.
  const add = { ...own, p_operation: 'add', p_amount: 500, p_key: randomUUID() }
  expect((await admin.rpc('change_online_stack', add)).data).toEqual({ is_waiting: true })
  await admin.rpc('change_online_stack', { ...own, p_operation: 'remove', p_amount: 100 })
  // The place is not known yet, because others may drop out in the same hand.
  const off = await admin.rpc('eliminate_online_tournament_player', {
    ...tournament,
    p_player_id: third.player_id,
  })
  expect(off.data).toMatchObject({ is_waiting: true, finish_position: null })
  // The hand's result comes first and the changes that waited follow: 1000 - 300 + 500 - 100 =
  // 1100. The third has lost no chips in it and is knocked out because it was asked for.
  await close(300)
  await tend()
  const after = await read()
  const find = (player: string) => after.find(({ player_id }) => player_id === player)
  expect(find(first.player_id)).toMatchObject({ chips: 1100, stack: 1100 })
  expect((await admin.rpc('change_online_stack', add)).data).toEqual({ is_waiting: false })
  expect((await read()).find(({ player_id }) => player_id === first.player_id)?.chips).toBe(1100)
  expect(find(third.player_id)).toMatchObject({ table_id: null, chips: 0 })

  // Whoever is sitting out must still be doing so in his new seat.
  await database.run(`update poker_table_players set status = 'sitting_out' where player_id = $1`, [
    first.player_id,
  ])
  // The seat became free when the third was knocked out. No hand is running, so the move happens
  // at once.
  const free = { ...own, p_table_id: first.table_id, p_seat: third.seat }
  expect((await admin.rpc('move_online_player', free)).data).toEqual({ is_waiting: false })
  expect((await read()).find(({ player_id }) => player_id === first.player_id)).toMatchObject({
    seat: third.seat,
    status: 'sitting_out',
  })
  // The table that somebody leaves has to be read again, too.
  const changedAt = async () =>
    (await database.run('select updated_at from poker_tables where id = $1', [fourth.table_id])).rows
  // The move below is judged by the table that the player leaves, not by the one where he arrives.
  const before = await changedAt()
  // Goes to the seat that the first has just given up.
  const away = {
    ...tournament,
    p_player_id: fourth.player_id,
    p_table_id: first.table_id,
    p_seat: first.seat,
  }
  expect((await admin.rpc('move_online_player', away)).error).toBeNull()
  expect(await changedAt()).not.toEqual(before)
  // More than he has: the stack stops at nothing, and with nothing left he is out and loses his
  // seat.
  await admin.rpc('change_online_stack', { ...own, p_operation: 'remove', p_amount: 5000 })
  expect((await read()).find(({ player_id }) => player_id === first.player_id)).toMatchObject({
    table_id: null,
  })
  // The table that the fourth has left still has two players, enough for a hand.
  const closeLast = await deal(fourth.table_id)
  await steer('end')
  const status = async () =>
    (await database.run('select status from online_poker_tournaments where id = $1', [id])).rows[0]?.status
  // With a hand open the tournament is held at "paused"; it is completed after the hand closes and
  // the server has had its round.
  expect(await status()).toBe('paused')
  await closeLast(0)
  await tend()
  expect(await status()).toBe('completed')
  expect(await books()).toBe(0)
})

it('gives each place, prize and bounty once, whoever comes late or is sent off', async () => {
  const id = await create({
    players_per_table: 6,
    buy_in: 1000,
    tournament_format: 'knockout',
    tickets_for_top: 1,
  })
  const tournament = { p_tournament_id: id }
  const [late = '', ...early] = await addPeople('А', 'Б', 'В', 'Г', 'Д')
  // Exactly one entry each, so a second charge could not even be paid.
  await give([late, ...early], 1000)
  /** The second time as the first answer is still on its way. */
  async function enterTwice(
    way: 'enter_online_tournament' | 'late_register_tournament_player',
    player: string,
  ) {
    // Both calls share one key, so the later one must repeat the first answer instead of entering
    // the player again.
    const entry = { ...tournament, p_player_id: player, p_key: randomUUID() }
    const answers = await Promise.all([service.rpc(way, entry), service.rpc(way, entry)])
    expect(answers[0].data).toMatchObject({ success: true })
    expect(answers[1].data).toEqual(answers[0].data)
  }
  for (const player of early) await enterTwice('enter_online_tournament', player)
  await admin.rpc('start_online_tournament_with_seating', tournament)
  const sendOff = (p_player_id = '') =>
    admin.rpc('eliminate_online_tournament_player', { ...tournament, p_player_id })
  // Last of four at this moment. When a fifth joins below he moves down to place 5, so that no
  // place is given twice.
  expect((await sendOff(early[0])).data).toMatchObject({ finish_position: 4 })
  expect(await books()).toBe(0)
  await enterTwice('late_register_tournament_player', late)
  for (const player of early.slice(1)) await sendOff(player)
  const { rows } = await database.run<{ player_id: string; place: number; won: number }>(
    `select player_id, finish_position as place, prize_amount + bounty_collected as won
     from online_poker_tournament_participants where tournament_id = $1 order by place`,
    [id],
  )
  // Whoever was sent off first comes last; the latecomer is the one left over and wins.
  expect(rows.map(({ player_id }) => player_id)).toEqual([late, ...early.toReversed()])
  expect(rows.map(({ place }) => place)).toEqual([1, 2, 3, 4, 5])
  // Five entries of 1000 come out again in full as prizes and bounties.
  expect(sum(rows.map(({ won }) => won))).toBe(5000)
  expect(await books()).toBe(0)
})

it('gives one stack for one entry, also to whoever sends it once more when all is lost, or for another tournament', async () => {
  const [late = '', ...early] = await addPeople('А', 'Б', 'В', 'Г', 'Д')
  // Enough for both tournaments, so a refusal can't be for want of diamonds.
  await give([late, ...early], 200)
  const [id, other] = [await create({ buy_in: 100 }), await create({ buy_in: 100 })]
  for (const p_tournament_id of [id, other]) {
    for (const p_player_id of early)
      await service.rpc('enter_online_tournament', { p_tournament_id, p_player_id })
    await admin.rpc('start_online_tournament_with_seating', { p_tournament_id })
  }
  const sendOff = (p_tournament_id: string, p_player_id = '') =>
    admin.rpc('eliminate_online_tournament_player', { p_tournament_id, p_player_id })
  // One key for all attempts, also for the one that names the other tournament.
  const entry = { p_player_id: late, p_key: randomUUID() }
  const enter = (p_tournament_id: string) =>
    service.rpc('late_register_tournament_player', { ...entry, p_tournament_id })
  const read = async () =>
    (
      await database.run(
        `select tournament_id, player_id, status, finish_position, table_id
         from online_poker_tournament_participants order by tournament_id, player_id`,
      )
    ).rows
  expect((await enter(id)).data).toMatchObject({ error: null, table_id: expect.any(String) })
  await sendOff(id, late)
  await admin.rpc('steer_online_tournament', { p_tournament_id: other, p_action: 'end' })
  const before = await read()
  // Repeating the entry that was already played out succeeds without giving a new seat. The same
  // key for the other tournament, which has ended, is refused.
  for (const one of [id, other])
    expect((await enter(one)).data).toMatchObject({ success: one === id, table_id: null })
  // Compares all entries of all tournaments, so a stray row or a changed place would show up.
  expect(await read()).toEqual(before)
})

it('misses no diamond of players who are deleted before, during and after a tournament', async () => {
  // Those in "before" enter like the rest but are deleted ahead of the start, so their entry has
  // to be given back.
  const start = async (people: string[], before: string[] = []) => {
    const id = await create({ buy_in: 100, tournament_format: 'knockout', players_per_table: 6 })
    await give([...before, ...people], 100)
    for (const p_player_id of [...before, ...people])
      await service.rpc('enter_online_tournament', { p_tournament_id: id, p_player_id })
    for (const player of before) await remove(player)
    await admin.rpc('start_online_tournament_with_seating', { p_tournament_id: id })
    return id
  }
  // Checks the books after each removal and not just at the end, so a failure points at the one
  // that lost diamonds.
  const remove = async (player = '') => {
    expect((await admin.rpc('remove_players', { p_player_ids: [player] })).data).toBe(1)
    expect(await books()).toBe(0)
  }
  const read = async (id: string) =>
    (await service.from('online_poker_tournaments').select('status, prize_pool').eq('id', id).single()).data
  const [early = '', out = '', ...people] = await addPeople('А', 'Б', 'В', 'Г', 'Д')
  const id = await start([out, ...people], [early])
  await admin.rpc('eliminate_online_tournament_player', { p_tournament_id: id, p_player_id: out })
  await remove(people[0])
  // Four entries, of which half lies on heads; those of two who are gone are to be won.
  expect(await read(id)).toEqual({ status: 'running', prize_pool: 4 * 50 + 2 * 50 })
  await admin.rpc('steer_online_tournament', { p_tournament_id: id, p_action: 'end' })
  const { data: places } = await service
    .from('online_poker_tournament_participants')
    .select('finish_position, prize_amount')
    .eq('tournament_id', id)
    .neq('status', 'cancelled')
    .order('finish_position')
  // Four began and three places are left: whoever was deleted during play holds none, and the
  // numbers close up.
  expect(places?.map((one) => one.finish_position)).toEqual([1, 2, 3])
  // The same 300 that stood in the pool, now shared out among the places.
  expect(sum(places?.map((one) => one.prize_amount) ?? [])).toBe(300)
  for (const player of [out, ...people.slice(1)]) await remove(player)

  const lonely = await addPeople('Е', 'Ё')
  const left = await start(lonely)
  // With both players gone there is nobody to win, so the tournament is cancelled and its pool
  // emptied.
  for (const player of lonely) await remove(player)
  expect(await read(left)).toEqual({ status: 'cancelled', prize_pool: 0 })
})

it('gives entries back with a tournament, keeps bots apart from people, and clears away bots alone', async () => {
  // Called like a test bot but added as an ordinary player: the name alone must not make him one.
  const [robot = ''] = await addPeople('TestBot_1')
  await give([robot], 1000)
  const id = await create({ buy_in: 400, guaranteed_prize_pool: 5000 })
  const tournament = { p_tournament_id: id }
  // Eight bots for six places, so that registering them has to stop at the limit.
  await admin.rpc('create_poker_bots', {
    p_kind: 'online',
    p_names: Array.from({ length: 8 }, (_, n) => `Бот ${n}`),
  })
  const enter = () => service.rpc('enter_online_tournament', { ...tournament, p_player_id: robot })
  await enter()
  const register = async () => (await admin.rpc('register_test_players', tournament)).data
  // A person has entered, so no bots are let in beside him until he leaves.
  expect(await register()).toEqual({ registered: 0, error: 'В турнир уже записаны люди' })
  await service.rpc('leave_online_tournament', { ...tournament, p_player_id: robot })
  expect(await register()).toEqual({ registered: 6, error: null })
  expect(await register()).toEqual({ registered: 0, error: null })
  expect((await enter()).data?.error).toBe('Свободных мест нет')

  await admin.rpc('start_online_tournament_with_seating', tournament)
  // All eight go, also the six who are playing in a running tournament.
  expect((await admin.rpc('delete_poker_bots', { p_kind: 'online' })).data).toBe(8)
  // The blank name makes no bot, so the deletion below counts one.
  await admin.rpc('create_poker_bots', { p_kind: 'cash', p_names: ['Кэш 1', ' '] })
  expect((await admin.rpc('delete_poker_bots', { p_kind: 'cash' })).data).toBe(1)
  expect(await balanceOf(robot)).toBe(1000)

  // Where nothing but a ticket is won the house may fill the table, idle test players may not.
  await admin.rpc('create_poker_bots', { p_kind: 'online', p_names: ['Праздный'] })
  await admin.rpc('create_poker_bots', { p_kind: 'cash', p_names: ['Хозяин'] })
  // Each case enters a bot first and then a person. He is refused only where a ticket is to be won
  // and the bot is of the "online" kind.
  for (const [tickets_for_top, bot, answer] of [
    [1, 'Праздный', 'Турнир проверяется: запись закрыта'],
    [1, 'Хозяин', null],
    [0, 'Праздный', null],
  ] as const) {
    const free = { p_tournament_id: await create({ buy_in: 0, tickets_for_top }) }
    const { data } = await service.from('players').select('id').eq('name', bot).single()
    await service.rpc('enter_online_tournament', { ...free, p_player_id: data?.id ?? '' })
    const entry = await service.rpc('enter_online_tournament', { ...free, p_player_id: robot })
    expect([bot, entry.data?.error]).toEqual([bot, answer])
  }
  for (const p_kind of ['online', 'cash']) await admin.rpc('delete_poker_bots', { p_kind })

  const tried = { p_tournament_id: await create({ buy_in: 400 }) }
  await admin.rpc('create_poker_bots', { p_kind: 'online', p_names: ['Бот'] })
  expect((await admin.rpc('register_test_players', tried)).data).toMatchObject({ registered: 1 })
  expect((await admin.rpc('delete_online_tournament', tried)).error).toBeNull()

  const other = await create({ buy_in: 400 })
  await service.rpc('enter_online_tournament', { p_tournament_id: other, p_player_id: robot })
  // 1000 less the entry of 400, which comes back when the tournament is deleted.
  expect(await balanceOf(robot)).toBe(600)
  expect((await admin.rpc('delete_online_tournament', { p_tournament_id: other })).error).toBeNull()
  expect(await balanceOf(robot)).toBe(1000)
  expect(await books()).toBe(0)
})

// After the settings come the hours since the planned start (null for none), the status and the
// number of entries expected, and the minutes since a server last did its round. Two people enter
// each time. 1.0001 hours is 0.36 seconds past the full hour and must still start if the server
// has been there, while five minutes without one at two hours ends in a cancellation.
it.each<[string, object, number | null, string, number, number?]>([
  ['that lacks players an hour after its time', { min_players: 3 }, 2, 'cancelled', 0],
  ['that was full while no server ran', {}, 2, 'cancelled', 0, 5],
  ['that is filled in its last second', {}, 1.0001, 'running', 2],
  ['that lacks players, for the first hour', { min_players: 3 }, 0.5, 'registration', 2],
  ['that is full in the first hour', {}, 0.5, 'running', 2],
  ['that an administrator starts, the whole evening', { auto_start: false }, 2, 'registration', 2],
  ['that an administrator has forgotten', { auto_start: false }, 13, 'cancelled', 0],
  ['that waits for players only, for an hour', { min_players: 3 }, null, 'registration', 1],
  ['without any plan, for as long as it takes', { auto_start: false }, null, 'registration', 2],
])(
  'keeps entries or gives them back of a tournament %s',
  async (_, settings, planned, status, entered, minutesAway = 0) => {
    const id = await create({ buy_in: 300, auto_start: true, tournament_format: 'knockout', ...settings })
    const people = await addPeople('Давно здесь', 'Только пришёл')
    await give(people, 1000)
    for (const p_player_id of people)
      await service.rpc('enter_online_tournament', { p_tournament_id: id, p_player_id })
    // Two hours in the list for one of them, a moment for the other. Without a planned time this
    // decides who is given his entry back.
    await database.run(
      `update online_poker_tournament_participants set registered_at = now() - interval '2 hours' where player_id = $1`,
      [people[0]],
    )
    // Null stays null and is not turned into a date.
    await database.run(
      `update online_poker_tournaments set created_at = now() - interval '1 day', scheduled_start_at = $2 where id = $1`,
      [id, planned && inHours(-planned)],
    )
    await database.run(`update app.poker_tended set at = now() - $1 * interval '1 minute'`, [minutesAway])
    // Twice, because a second round must not pay back or tell anything again.
    for (const _ of Array(2)) await tend()
    const { rows } = await database.run(
      `select status, (select count(*)::int from online_poker_tournament_participants
         where tournament_id = held.id and status <> 'cancelled') as entered,
       (select count(*)::int from online_cancellations where tournament_id = held.id and reason is not null) as told
     from online_poker_tournaments as held where id = $1`,
      [id],
    )
    expect(rows).toEqual([{ status, entered, told: 2 - entered }])
    // 300 are missing from the wallets for each entry that still stands: 2000, 1700 or 1400.
    expect(sum((await Promise.all(people.map(balanceOf))).map(Number))).toBe(2000 - 300 * entered)
    // Before its start, and where it never came to one, an administrator may take it away.
    const { error } = await admin.rpc('delete_online_tournament', { p_tournament_id: id })
    expect(error?.message).toBe(status === 'running' ? 'Турнир уже начался' : undefined)
    expect(await books()).toBe(0)
  },
)

it('tells of every change of credits, and gives a bonus to people in one step', async () => {
  // The blanks around the name are trimmed: it is found below without them.
  const make = (p_balance: number) =>
    admin.rpc('create_player_with_balance', { p_name: ' Новичок ', p_email: '', p_telegram: '', p_balance })
  const { data } = await make(5000)
  // Refused for the name, although the balance asked for is another.
  expect((await make(1)).data?.error).toBe('Игрок с таким именем уже существует')
  const p_player_id = data?.id ?? ''
  // More than the 5000 he has. The balance stops at 0, and the movement noted is -5000, not -7000.
  await admin.rpc('change_player_credits', { p_player_id, p_amount: -7000 })
  // Decided on a balance that somebody else has changed since.
  const late = await admin.rpc('set_player_credits', { p_player_id, p_seen: 5000 })
  expect(late.error?.message).toMatch('Баланс уже другой: 0')
  // With the balance he really has the change is accepted. No amount is given, and he ends with
  // 10000.
  await admin.rpc('set_player_credits', { p_player_id, p_seen: 0 })
  const { data: movements } = await admin
    .from('credit_movements')
    .select('type, amount, balance_after')
    .eq('player_id', p_player_id)
    .order('created_at')
  expect(movements).toEqual([
    { type: 'credit', amount: 5000, balance_after: 5000 },
    { type: 'debit', amount: -5000, balance_after: 0 },
    { type: 'credit', amount: 10000, balance_after: 10000 },
  ])
  // One word fits the kind of movement and the other the beginning of the name, both without
  // regard to case.
  const { data: losses } = await admin.rpc('find_credit_movements', {
    p_sought: 'списание НОВИЧ',
    p_type: 'debit',
  })
  expect(losses).toMatchObject([{ player_name: 'Новичок', amount: -5000 }])
  const { data: all } = await admin.from('credit_movements').select('amount')
  const { data: totals } = await admin.rpc('get_credit_totals')
  expect(totals).toMatchObject({ movements: all?.length })
  // Debits are stored with a minus but totalled without one, so the difference has to equal the
  // plain sum of all movements.
  expect(Number(totals?.credited) - Number(totals?.debited)).toBe(sum(all?.map(({ amount }) => amount) ?? []))
  const [rich = ''] = await addPeople('Богач')
  // So large a balance that the bonus is refused for it. The others must get theirs nevertheless.
  await give([rich], 2_000_000_000)
  const { data: bonus } = await admin.rpc('grant_diamond_bonus', { p_amount: 50 })
  expect(bonus).toMatchObject({ refused: 1 })
  expect(await balanceOf(p_player_id)).toBe(50)
  const { data: found } = await admin.rpc('find_poker_players', { p_sought: 'НОВИЧ' })
  expect(found).toMatchObject([{ name: 'Новичок', diamonds: 50, credits: 10000, found: 1 }])
  expect((await clients.player.rpc('find_poker_players', {})).error?.code).toBe('42501')
})

it('lets a table be set to what server and screens allow, and to nothing else', async () => {
  // Reads the check constraints as the database itself holds them, to compare them with the ranges
  // that the program uses.
  const { rows } = await database.run<{ name: string; definition: string }>(
    `select conname as name, pg_get_constraintdef(oid) as definition from pg_constraint
     where conrelid = 'poker_tables'::regclass and contype = 'c'`,
  )
  for (const { column, range } of SETTINGS) {
    // Found by name, so a constraint has to be called poker_tables_, the column and _check.
    const held = rows.find(({ name }) => name === `poker_tables_${column}_check`)?.definition
    // Takes the bare digits out of the definition, so a check from 2 to 9 gives [2, 9]; signs and
    // fractions would be lost. Without a range no such constraint may exist. The column is
    // compared along so that a failure names it.
    expect([column, held?.match(/\d+/g)?.map(Number)]).toEqual([column, range && [...range]])
  }
})

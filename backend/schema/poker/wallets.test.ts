/*
 * Exercises the stored procedures that move diamonds, credits, chips and ticket entries, calling
 * them through clients with different rights and preparing or checking rows directly in the
 * database. One backend and one set of players serve the whole file, so balances carry over from
 * test to test and the order of the tests matters. Refusals are read from the error field of the
 * answer. Many checks send calls at the same moment, to show that locks and keys hold when
 * requests overlap.
 */
import { randomUUID } from 'node:crypto'
import { setTimeout } from 'node:timers/promises'
import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const { clients, players, database, close } = await startTestBackend()
afterAll(close)

const own = { p_player_id: players.player }

it('moves diamonds only with a record, and never below nothing', async () => {
  const give = (amount: number, type: string) =>
    clients.admin.rpc('admin_diamond_transaction', { ...own, p_amount: amount, p_type: type })
  const buy = () => clients.player.rpc('purchase_diamonds', { ...own, p_rubles: 100 })
  // Asked before the setting below is inserted, so this answer shows that buying is refused while
  // the setting is absent.
  const unpaid = await buy()
  await database.run(
    `insert into cms_settings (setting_key, setting_value) values ('diamonds_without_payment', 'true')`,
  )
  // Each element is awaited before the next is sent, so the wallet goes through fixed states: 500
  // after the purchase, still 500 when 501 is to be removed, then 550 after the bonus. Running
  // them together would make the refusals depend on timing.
  const outcomes = [
    unpaid,
    await clients.player.rpc('purchase_diamonds', { ...own, p_rubles: 99 }),
    await buy(),
    await clients.staff.rpc('purchase_diamonds', { ...own, p_rubles: 100 }),
    await clients.player.rpc('admin_diamond_transaction', { ...own, p_amount: 5, p_type: 'bonus' }),
    await give(-501, 'admin_remove'),
    await give(50, 'bonus'),
  ]
  // Null means that the procedure itself reported no error. A request that failed outright would
  // leave data empty and give undefined here, which does not equal null.
  expect(outcomes.map(({ data }) => data?.error)).toEqual([
    'Покупка алмазов отключена',
    'Минимальная сумма: 100 ₽',
    null,
    'Это не ваш кошелёк',
    'Алмазы начисляет только администратор',
    'Недостаточно алмазов',
    null,
  ])
  const { data: moves } = await clients.player
    .from('diamond_transactions')
    .select('transaction_type, amount, balance_after')
    .order('created_at')
  // Seven calls leave only two rows, since a refusal writes no movement. Each balance_after
  // continues from the row before it: 500, then 500 + 50.
  expect(moves).toEqual([
    { transaction_type: 'purchase', amount: 500, balance_after: 500 },
    { transaction_type: 'bonus', amount: 50, balance_after: 550 },
  ])
  const { data: wallet } = await clients.player
    .from('diamond_wallets')
    .select('balance, total_purchased')
    .single()
  expect(wallet).toEqual({ balance: 550, total_purchased: 500 })

  // Not even the service changes a balance without a movement, and many at once lose none.
  const { error } = await clients.service.from('diamond_wallets').update({ balance: 9 }).gt('balance', 0)
  expect(error?.message).toBe('Баланс меняется только движением алмазов')
  await Promise.all(Array.from({ length: 10 }, () => give(1, 'bonus')))
  const { rows } = await database.run(
    'select balance, (select sum(amount) from diamond_transactions) from diamond_wallets',
  )
  // Ten overlapping gifts of 1 must make 550 into 560; a lost update would leave less. The query
  // has no condition, so it also relies on the first player's wallet being the only one so far.
  expect(rows).toEqual([{ balance: 560, sum: 560 }])
})

it('books once what is sent again under its key, and nothing for a refusal', async () => {
  const { admin } = clients
  const balanceOf = async (table: 'diamond_wallets' | 'player_balances') =>
    (await admin.from(table).select('balance').match({ player_id: players.staff }).single()).data?.balance
  // Sends the same call twice at once under one fresh key and demands equal answers. This alone
  // would not notice a double booking, so the balance is checked after the calls that should
  // change it.
  const twice = async (book: (p_key: string) => PromiseLike<{ data: unknown }>) => {
    const key = randomUUID()
    const answers = await Promise.all([book(key), book(key)])
    const [first, second] = answers.map(({ data }) => data)
    expect(second).toEqual(first)
    return first
  }
  const staff = { p_player_id: players.staff }
  await twice((p_key) =>
    admin.rpc('admin_diamond_transaction', { ...staff, p_amount: 70, p_type: 'bonus', p_key }),
  )
  expect(await balanceOf('diamond_wallets')).toBe(70)
  // 71 is one more than the 70 in the wallet. The repeated request must get the same refusal, not
  // a different answer because its key is already known.
  const refused = await twice((p_key) =>
    admin.rpc('admin_diamond_transaction', { ...staff, p_amount: -71, p_type: 'admin_remove', p_key }),
  )
  expect(refused).toMatchObject({ error: 'Недостаточно алмазов' })
  // The bonus goes to the four players that exist at this point, so a test that adds a player has
  // to come later. The staff wallet goes from 70 to 75, not to 80.
  expect(await twice((p_key) => admin.rpc('grant_diamond_bonus', { p_amount: 5, p_key }))).toEqual({
    granted: 4,
    refused: 0,
  })
  expect(await balanceOf('diamond_wallets')).toBe(75)
  expect(await twice((p_key) => admin.rpc('change_player_credits', { ...staff, p_amount: 300, p_key }))).toBe(
    1,
  )
  // Without a player id the change applies to all four players. The staff balance therefore ends
  // at 300 + 40 = 340, each sum counted once.
  expect(await twice((p_key) => admin.rpc('change_player_credits', { p_amount: 40, p_key }))).toBe(4)
  expect(await balanceOf('player_balances')).toBe(340)

  const table = await database.insert(`insert into poker_tables (name, min_buy_in) values ('Кэш', 10)`)
  const buy = (p_key: string) =>
    clients.staff.rpc('buy_poker_chips', { ...staff, p_table_id: table, p_amount: 20, p_key })
  await twice(buy)
  expect(await balanceOf('diamond_wallets')).toBe(55)

  // Nor are chips had for nothing by whoever asks for them at two tables at once under one key.
  const tables = [
    table,
    await database.insert(`insert into poker_tables (name, min_buy_in) values ('Ещё', 10)`),
  ]
  const key = randomUUID()
  let asked: PromiseLike<unknown>[] = []
  // Holding the wallet rows locked makes both purchases pile up behind this transaction, so that
  // they compete the moment it commits. The pause gives them time to arrive.
  await database.transaction(async (run) => {
    await run('select from diamond_wallets for update')
    // The promises are only collected here. Awaiting them inside the transaction would hang,
    // because they need the wallet row that it keeps locked until it ends.
    asked = tables.map(async (id) =>
      clients.staff.rpc('buy_poker_chips', { ...staff, p_table_id: id, p_amount: 10, p_key: key }),
    )
    await setTimeout(300)
  })
  await Promise.all(asked)
  const { rows } = await database.run('select sum(amount)::int as chips from poker_seat_changes')
  // Chips and diamonds must still add up to the 75 from before the first purchase. With one of the
  // two requests booked that is 30 + 45, with both it is 40 + 35; chips without payment would push
  // the sum higher.
  expect(Number(rows[0]?.chips) + Number(await balanceOf('diamond_wallets'))).toBe(75)
})

it('knows what was booked under its key before an upgrade, when keys left out the kind of change', async () => {
  const key = randomUUID()
  // Stores the key in its older form, a hash of the key and the player with no kind of change in
  // it. The procedure must still recognise it and book nothing.
  await database.run('insert into app.done_changes (key) values (md5($1)::uuid)', [`${key} ${players.owner}`])
  const owner = { p_player_id: players.owner }
  const give = () =>
    clients.admin.rpc('admin_diamond_transaction', { ...owner, p_amount: 70, p_type: 'bonus', p_key: key })
  const moves = () =>
    clients.admin.from('diamond_transactions').select('amount').eq('player_id', players.owner)
  // The owner already has a movement from the bonus given to everyone, so the list is compared
  // with itself before and after, not with an empty one.
  const { data: before } = await moves()
  expect((await give()).data).toEqual({ success: true, error: null })
  expect((await moves()).data).toEqual(before)
})

it('spends each entry of a ticket once', async () => {
  const issue = (expires: string) =>
    database.insert(
      `insert into tournament_tickets (player_id, entry_count, expires_at) values ($1, 2, now() + $2::interval)`,
      [players.player, expires],
    )
  const [ticket, old] = [await issue('1 day'), await issue('-1 day')]
  const entries = async () => (await clients.player.rpc('get_player_available_entries', own)).data
  const use = async (who: 'player' | 'staff', id: string, p_key?: string) =>
    (await clients[who].rpc('use_tournament_ticket', { p_ticket_id: id, p_key })).data?.error
  // Both tickets carry two entries, but the one that ran out yesterday is not counted.
  expect(await entries()).toBe(2)
  expect(await use('staff', ticket)).toBe('Билет не найден')
  expect(await use('player', old)).toBe('Срок действия билета истёк')
  const key = randomUUID()
  expect(await Promise.all([use('player', ticket, key), use('player', ticket, key)])).toEqual([null, null])
  expect(await entries()).toBe(1)
  await database.run('update tournament_tickets set entry_count = 2 where id = $1', [ticket])
  // No key is sent, so these are three separate uses competing for two entries. Exactly two may
  // succeed, whichever they are.
  const spent = await Promise.all([1, 2, 3].map(() => use('player', ticket)))
  expect(spent.filter((error) => error === null)).toHaveLength(2)
  expect(await entries()).toBe(0)
})

it('takes an entry off a ticket only together with the place that it pays for', async () => {
  const ticket = await database.insert(
    'insert into tournament_tickets (player_id, entry_count) values ($1, 2)',
    [players.player],
  )
  // Zero places means no limit: paying for such a tournament succeeds below, while the one with a
  // single place, taken by another player, is full.
  const openTournament = (status: string, places: number) =>
    database.insert(
      `insert into tournaments (name, start_time, is_published, status, max_players)
       values ('Финал', now(), true, $1, $2)`,
      [status, places],
    )
  const pay = async (tournament: string) => {
    const payment = { p_ticket_id: ticket, p_tournament_id: tournament }
    return (await clients.player.rpc('use_tournament_ticket', payment)).data?.error
  }
  const entries = async () => (await clients.player.rpc('get_player_available_entries', own)).data
  const [open, full, over] = [
    await openTournament('registration', 0),
    await openTournament('registration', 1),
    await openTournament('finished', 0),
  ]
  await database.run('insert into tournament_registrations (tournament_id, player_id) values ($1, $2)', [
    full,
    players.staff,
  ])
  expect(await pay(full)).toBe('Свободных мест нет')
  expect(await pay(over)).toBe('Турнир уже завершён')
  expect(await entries()).toBe(2)

  const twice = await Promise.all([pay(open), pay(open)])
  // Either call may win, so the answers are sorted. The default sort compares null as the text
  // "null", which comes before Cyrillic letters.
  expect(twice.toSorted()).toEqual([null, 'Этот вход уже оплачен'])
  expect(await entries()).toBe(1)

  const cancelled = { p_tournament_id: open, p_player_id: players.player }
  await database.run(`update tournament_tickets set expires_at = now() + interval '1 day' where id = $1`, [
    ticket,
  ])
  await clients.player.rpc('remove_tournament_registration', cancelled)
  expect(await entries()).toBe(2)
  const { data: kept } = await clients.player.from('tournament_tickets').select('expires_at').eq('id', ticket)
  // The ticket had a day left, so getting the entry back must not stretch it to two days or more.
  expect(Date.parse(String(kept?.[0]?.expires_at))).toBeLessThan(Date.now() + 2 * 86_400_000)

  // Nor does he lose it to a tournament that isn't held to its end, even if he was out, or if the ticket has run out
  // since; who comes to it all the same owes the fee.
  for (const end of [
    [`update tournaments set status = 'cancelled' where id = $1`],
    [
      `update tournament_registrations set status = 'eliminated', final_position = 2 where tournament_id = $1`,
      'delete from tournaments where id = $1',
    ],
  ]) {
    // Reopens the same tournament for each round, which works only because the round that deletes
    // it comes last. Paying again also shows that the earlier payment no longer counts once the
    // entry was returned.
    await database.run(`update tournaments set status = 'registration' where id = $1`, [open])
    expect([await pay(open), await entries()]).toEqual([null, 1])
    // An expired ticket counts for nothing, so a result of 2 after the end proves both that the
    // entry came back and that the ticket became valid again.
    await database.run(`update tournament_tickets set expires_at = now() - interval '1 day' where id = $1`, [
      ticket,
    ])
    for (const step of end) await database.run(step, [open])
    expect(await entries()).toBe(2)
  }

  // But nobody keeps it for years by cancelling tournaments of his own.
  const last = await openTournament('registration', 0)
  expect(await pay(last)).toBeNull()
  // Issued 181 days ago, the ticket is too old to be made valid again, so its entries stay
  // unusable after the cancellation.
  await database.run(
    `update tournament_tickets set issued_at = now() - interval '181 days', expires_at = now() - interval '1 day'
     where id = $1`,
    [ticket],
  )
  await database.run(`update tournaments set status = 'cancelled' where id = $1`, [last])
  expect(await entries()).toBe(0)
})

it('lets a player leave and go on with whatever he has won', async () => {
  const rich = await database.insert(`insert into players (name, user_id) values ('Богач', $1)`, [
    await database.insert(`insert into auth.users (email) values ('rich@test.local')`),
  ])
  const held = await database.insert(
    `insert into poker_tables (name, min_buy_in, max_buy_in) values ('Высокий', 1, 100000000)`,
  )
  for (const place of [1, 2]) {
    // The stack is above 2,147,483,647, the largest 32-bit integer, and is written directly
    // because no purchase here allows so much. Two rounds also take the wallet itself to
    // 6,000,000,000.
    await database.run(
      `insert into poker_table_players (table_id, player_id, seat_number, stack) values ($1, $2, $3, 3000000000)`,
      [held, rich, place],
    )
    const { data } = await clients.admin.rpc('leave_poker_table', { p_table_id: held, p_player_id: rich })
    expect(data).toMatchObject({ success: true, paid: 3_000_000_000 })
  }
  const bought = { p_table_id: held, p_player_id: rich, p_amount: 100_000_000 }
  expect((await clients.service.rpc('buy_poker_chips', bought)).data?.error).toBeNull()
  const { data: listed } = await clients.admin.rpc('find_poker_players', { p_sought: 'Богач' })
  // 6,000,000,000 minus the 100,000,000 just spent on chips leaves 5,900,000,000, while the amount
  // won is not reduced by buying in.
  expect(listed).toMatchObject([{ diamonds: 5_900_000_000, diamonds_won: 6_000_000_000 }])
})

/*
 * Calls the wallet and ticket functions of a started test backend as a player, as staff and as an
 * administrator, and compares their answers with the rows and balances that remain. Both tests
 * share one player and one database, and the backend is closed after them.
 */
import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../server/testing.ts'

const { clients, players, database, close } = await startTestBackend()
afterAll(close)

const own = { p_player_id: players.player }

it('moves diamonds only with a record, and never below nothing', async () => {
  // A negative amount takes diamonds away.
  const give = (amount: number, type: string) =>
    clients.admin.rpc('admin_diamond_transaction', { ...own, p_amount: amount, p_type: type })
  // The calls are awaited one after another, so each meets the balance the previous ones left: the
  // purchase brings 500, taking 501 would leave -1 and is refused, and the bonus makes 550.
  const outcomes = [
    await clients.player.rpc('purchase_diamonds', { ...own, p_rubles: 99 }),
    await clients.player.rpc('purchase_diamonds', { ...own, p_rubles: 100 }),
    await clients.staff.rpc('purchase_diamonds', { ...own, p_rubles: 100 }),
    await clients.player.rpc('admin_diamond_transaction', { ...own, p_amount: 5, p_type: 'bonus' }),
    await give(-501, 'admin_remove'),
    await give(50, 'bonus'),
  ]
  // Refusals come back in the data, with null for success. A call without any data would give
  // undefined, which does not pass for null.
  expect(outcomes.map(({ data }) => data?.error)).toEqual([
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
  // Six calls leave two records, since a refused one writes none.
  expect(moves).toEqual([
    { transaction_type: 'purchase', amount: 500, balance_after: 500 },
    { transaction_type: 'bonus', amount: 50, balance_after: 550 },
  ])
  const { data: wallet } = await clients.player
    .from('diamond_wallets')
    .select('balance, total_purchased')
    .single()
  // The bonus raises the balance but not the purchased total.
  expect(wallet).toEqual({ balance: 550, total_purchased: 500 })
})

it('spends each entry of a ticket once', async () => {
  const issue = (expires: string) =>
    database.insert(
      `insert into tournament_tickets (player_id, entry_count, expires_at) values ($1, 2, now() + $2::interval)`,
      [players.player, expires],
    )
  const [ticket, old] = [await issue('1 day'), await issue('-1 day')]
  const entries = async () => (await clients.player.rpc('get_player_available_entries', own)).data
  const use = async (who: 'player' | 'staff', id: string) =>
    (await clients[who].rpc('use_tournament_ticket', { p_ticket_id: id })).data?.error
  // Two rather than four, as the entries of the expired ticket don't count.
  expect(await entries()).toBe(2)
  expect(await use('staff', ticket)).toBe('Билет не найден')
  expect(await use('player', old)).toBe('Срок действия билета истёк')
  // Three uses compete for two entries at once. Which one loses is open, so only the number of
  // successes is checked.
  const spent = await Promise.all([1, 2, 3].map(() => use('player', ticket)))
  expect(spent.filter((error) => error === null)).toHaveLength(2)
  expect(await entries()).toBe(0)
})

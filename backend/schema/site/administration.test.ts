/*
 * Checks the administrators' search over players and accounts, and the figures about the whole
 * site. A few players with telling names, phones and ratings join what the test backend already
 * holds, and `find` asks for two rows at most. The tests themselves write nothing, so they don't
 * depend on their order.
 */
import { afterAll, expect, it } from 'vitest'
import { startTestBackend, type TestClient } from '../../server/testing.ts'

const { clients, database, close } = await startTestBackend()
afterAll(close)

// The bot has the highest rating, so it would lead the list if test players were not left out.
await database.script(`
  insert into players (name, email, elo_rating, phone, bot_kind) values
    ('Первый', 'one@club.ru', 900, '+7 (777) 123-45-67', null), ('Скидка 10%', null, 300, null, null),
    ('Бот', null, 5000, null, 'test');
  insert into players (name, telegram, telegram_username) values ('Павел', '5012345678', 'pavel_river')`)

const find = (order: string, sought = '', by: TestClient = clients.admin) =>
  by.rpc('find_players_and_accounts', { p_sought: sought, p_order: order, p_descending: true, p_limit: 2 })

it('finds people by what they or their accounts are called, without test players', async () => {
  const { data: account } = await clients.service.from('profiles').select('email').limit(1).single()
  const byAccount = await find('created_at', account?.email?.toUpperCase() ?? '')
  expect(byAccount.data).toEqual([expect.objectContaining({ account_email: account?.email, found: 1 })])
  expect((await find('wins', '10%')).data?.map(({ name }) => name)).toEqual(['Скидка 10%'])
  const { data: best } = await find('elo_rating')
  expect(best?.map(({ name }) => name)[0]).toBe('Первый')
  expect(best).toHaveLength(2)
  // Skipping one row must give the second of the list above.
  const second = await clients.admin.rpc('find_players_and_accounts', {
    p_order: 'elo_rating',
    p_limit: 1,
    p_offset: 1,
  })
  expect(second.data).toEqual([best?.[1]])
  const { data: totals } = await clients.admin.rpc('get_player_totals').single()
  // `found` counts all matches, not just the two that the limit lets through.
  expect(totals?.players).toBe(best?.[0]?.found)
})

// Phones are compared by digits, with a leading 8 read as 7: `8 777` becomes 7777, the start of
// 77771234567. Pavel's Telegram number contains 1234 as well, but a part of it does not find him.
it.each(['87771234567', '+7 777 123', '8 777', '45-67', '1234'])('finds a phone by %s', async (sought) => {
  expect((await find('wins', sought)).data?.map(({ name }) => name)).toEqual(['Первый'])
})

it.each(['@Pavel_river', 'pavel', '5012345678'])('finds by %s who signs in with Telegram', async (sought) => {
  const { data } = await find('wins', sought)
  expect(data?.map(({ name, telegram }) => [name, telegram])).toEqual([['Павел', '@pavel_river']])
})

it('counts what the platform holds', async () => {
  const { data: figures } = await clients.admin.rpc('get_site_figures').single()
  expect(figures?.players_by_day).toHaveLength(7)
  // The days hold running totals, so the last equals the number of players.
  expect(figures?.players_by_day?.at(-1)).toBe(figures?.players)
  expect(figures?.entries_by_hour).toHaveLength(12)
})

it.each(['owner', 'player', 'visitor'] as const)('shows nothing of it to a %s', async (who) => {
  const answers = [
    await find('wins', '', clients[who]),
    await clients[who].rpc('get_player_totals'),
    await clients[who].rpc('get_site_figures'),
  ]
  // A refusal must be an error; an empty list would not pass.
  for (const { data, error } of answers) expect([data, Boolean(error)]).toEqual([null, true])
})

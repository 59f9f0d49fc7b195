/*
 * Tries the limits that the database itself sets to signed-in people: what they may read, and
 * which rows they may write. The service client prepares rows and shows what is really stored,
 * while admin, player and staff act as users. The tests share one backend but work on tables of
 * their own.
 */
import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../server/testing.ts'

const { clients, players, accounts, close } = await startTestBackend()
afterAll(close)

it('keeps credentials of integrations from browsers, which see and send only names', async () => {
  // Returns two views of one save: what the administrator gets back, and what the service finds in
  // the separate table of keys.
  const save = async (api_keys: Record<string, string>) => {
    const row = { integration_name: 'orange_data', integration_type: 'fiscal' as const, api_keys }
    const saved = await clients.admin
      .from('cms_integrations')
      .upsert(row, { onConflict: 'integration_name' })
      .select('api_keys')
    const stored = await clients.service.from('cms_integration_keys').select('api_keys').single()
    return [saved.data?.[0]?.api_keys, stored.data?.api_keys]
  }
  const names = { api_key: null, sign_key: null }
  expect(await save({ api_key: 'a', sign_key: 's' })).toEqual([names, { api_key: 'a', sign_key: 's' }])
  // An empty value means unchanged: `a` stays while the other key becomes `new`.
  expect(await save({ api_key: '', sign_key: 'new' })).toEqual([names, { api_key: 'a', sign_key: 'new' }])
  // Sending no names keeps both keys, whereas the next save, which names just one, drops the
  // other.
  expect(await save({})).toEqual([names, { api_key: 'a', sign_key: 'new' }])
  expect(await save({ api_key: 'b' })).toEqual([{ api_key: null }, { api_key: 'b' }])
})

it('shows the cards of others when the hand is over', async () => {
  const { data: hand } = await clients.service
    .from('poker_hands')
    .insert({ hand_number: 1 })
    .select()
    .single()
  const hand_id = hand?.id ?? ''
  const seats = [players.player, players.staff].map((player_id, seat_number) => ({
    hand_id,
    player_id,
    seat_number,
    stack_start: 100,
    hole_cards: ['Ah', 'Kh'],
  }))
  await clients.service.from('poker_hand_players').insert(seats)
  const seen = async () =>
    (await clients.player.from('poker_hand_players').select('seat_number').order('seat_number')).data
  // Seat 0 is the player's own. The other row is missing altogether, not merely its cards.
  expect(await seen()).toEqual([{ seat_number: 0 }])
  await clients.service
    .from('poker_hands')
    .update({ completed_at: new Date().toISOString() })
    .eq('id', hand_id)
  expect(await seen()).toEqual([{ seat_number: 0 }, { seat_number: 1 }])
})

it('lets players enter online tournaments only with the chips that everybody gets', async () => {
  const { data } = await clients.service
    .from('online_poker_tournaments')
    .insert([
      { name: 'Free', buy_in: 0, starting_chips: 5000 },
      { name: 'Paid', buy_in: 100, starting_chips: 5000 },
    ])
    .select('id')
  const enter = async (tournament: number, chips: number, player_id = players.player) => {
    const entry = { tournament_id: data?.[tournament]?.id ?? '', player_id, chips }
    return (await clients.player.from('online_poker_tournament_participants').insert(entry)).error?.code
  }
  // Each attempt breaks one rule: too many chips, somebody else's player, a tournament with a
  // price. The allowed entry comes last, so no refusal can stem from a row that is already there.
  expect(await enter(0, 50_000)).toBe('42501')
  expect(await enter(0, 5000, players.staff)).toBe('42501')
  expect(await enter(1, 5000)).toBe('42501')
  expect(await enter(0, 5000)).toBeUndefined()
})

it('sends pushes of a device to the account that subscribed last', async () => {
  for (const who of ['player', 'staff'] as const) {
    const device = { user_id: accounts[who], endpoint: 'https://push', p256dh: 'a', auth: 'b' }
    const { error } = await clients[who].from('push_subscriptions').insert(device).select('id').single()
    expect(error).toBeNull()
  }
  const { data } = await clients.service.from('push_subscriptions').select('user_id')
  // Both sent the same endpoint. The second insert must neither fail nor leave two rows.
  expect(data).toEqual([{ user_id: accounts.staff }])
})

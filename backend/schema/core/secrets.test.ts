/*
 * Checks three rules about private rows: keys of integrations can be saved but come back as bare
 * names, hole cards are not handed out, and a push endpoint follows the account that subscribed
 * last. Each test writes with one client and reads with another, to set what a browser gets beside
 * what is stored.
 */
import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const { clients, players, accounts, signIn, close } = await startTestBackend()
afterAll(close)

it('keeps credentials of integrations from browsers, which see and send only names', async () => {
  // Gives a pair: what the admin's upsert returns, and what the key table then holds. The calls
  // below build on each other, as the conflict on the name leads them to the same row.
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
  expect(await save({ api_key: '', sign_key: 'new' })).toEqual([names, { api_key: 'a', sign_key: 'new' }])
  // Naming no keys leaves both as they were, while naming some drops the rest: after { api_key:
  // 'b' } sign_key is gone.
  expect(await save({})).toEqual([names, { api_key: 'a', sign_key: 'new' }])
  expect(await save({ api_key: 'b' })).toEqual([{ api_key: null }, { api_key: 'b' }])
})

it('gives nobody the cards of a hand by reading the table', async () => {
  const { data: hand } = await clients.service.from('poker_hands').insert({}).select('id').single()
  // The row belongs to the very player who reads it below, so not even he can select the cards.
  const row = { hand_id: hand?.id ?? '', player_id: players.player, seat_number: 0, stack_start: 100 }
  await clients.service.from('poker_hand_players').insert({ ...row, hole_cards: ['Ah', 'Kh'] })
  const read = async (columns: string) =>
    (await clients.player.from('poker_hand_players').select(columns)).data
  expect(await read('seat_number')).toEqual([{ seat_number: 0 }])
  // Null means that the request was refused; an allowed one without rows would give an empty
  // array.
  expect(await read('hole_cards')).toBeNull()
})

it('sends pushes of a device to the account that subscribed last, until it is signed out there', async () => {
  const listed = async () => (await clients.service.from('push_subscriptions').select('user_id')).data
  const subscribe = async (who: 'player' | 'staff') => {
    const client = await signIn(who)
    // Both accounts send the same endpoint, like two people on one device, and the second insert
    // must succeed although the first row is another's.
    const device = { user_id: accounts[who], endpoint: 'https://push', p256dh: 'a', auth: 'b' }
    expect((await client.from('push_subscriptions').insert(device).select('id').single()).error).toBeNull()
    return client
  }
  await subscribe('player')
  const { auth } = await subscribe('staff')
  expect(await listed()).toEqual([{ user_id: accounts.staff }])
  await auth.signOut({ scope: 'local' })
  expect(await listed()).toEqual([])
})

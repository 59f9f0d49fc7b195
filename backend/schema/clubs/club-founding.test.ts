/*
 * Founds a club through the player's client and checks that the club, its first member and its
 * owner's role are there together. The same club then serves to check how a choice of visibility
 * is remembered and which names count as taken. At the end a refused founding must have left
 * nothing behind.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let backend: TestBackend

beforeAll(async () => {
  backend = await startTestBackend()
})
afterAll(() => backend.close())

test('a club is founded with its head and his rights, or not at all', async () => {
  const { clients, accounts, players, database } = backend
  // The spaces around the name are cut off, and a description of nothing but spaces is stored as
  // null.
  const { data: club, error } = await clients.player.rpc('create_club', {
    p_name: ' Туз ',
    p_description: ' ',
  })
  expect(error).toBeNull()
  const { rows } = await database.run(
    `select name, description, don_player_id, emblem_id between 1 and 5 as has_emblem,
       (select array_agg(hierarchy_role) from clan_members where clan_id = clans.id) as members,
       (select array_agg(role) from club_staff where clan_id = clans.id and is_active) as staff
     from clans where id = $1`,
    [club],
  )
  expect(rows).toEqual([
    {
      name: 'Туз',
      description: null,
      don_player_id: players.player,
      has_emblem: true,
      members: ['don'],
      staff: ['owner'],
    },
  ])
  const role = await clients.player.rpc('get_club_role', {
    p_user_id: accounts.player,
    p_clan_id: club ?? '',
  })
  expect(role.data).toBe('owner')

  // Hidden at first; that its owner leaves it so is an answer, too.
  const seen = () =>
    clients.player
      .from('clans')
      .select('is_public, has_chosen_visibility')
      .eq('id', club ?? '')
      .single()
  expect((await seen()).data).toEqual({ is_public: false, has_chosen_visibility: false })
  // The value stays false, yet the update itself counts as a choice and turns
  // has_chosen_visibility to true.
  await clients.player
    .from('clans')
    .update({ is_public: false })
    .eq('id', club ?? '')
  expect((await seen()).data).toEqual({ is_public: false, has_chosen_visibility: true })

  // Names are compared without regard to case, quotes, the full stop and outer spaces, so the
  // second spelling is the same name as the first.
  for (const p_name of ['Туз', ' «туз».']) {
    const again = await clients.owner.rpc('create_club', { p_name })
    expect(again.error?.message).toBe('Клуб с таким названием уже есть')
  }
  expect((await clients.visitor.rpc('create_club', { p_name: 'Чужой' })).error).not.toBeNull()
  // Both of the owner's attempts were refused, so he must hold no role anywhere; a row here would
  // mean that half a founding was kept.
  const { data } = await clients.service.from('club_staff').select('id').eq('player_id', players.owner)
  expect(data).toEqual([])
})

/*
 * Takes one club through its staff's life: naming, agreeing, working, leaving and being removed,
 * and then through the addresses it may hold. Roles and addresses are written through the clients
 * of different accounts, so the database decides who may do what; two tests also go through the
 * domain function. The tests build on each other: they share the club, the role given in the first
 * one and the second club founded later on. Running one alone or moving it changes what it finds.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import type { TablesUpdate } from '../../../src/core/backend/database.types.ts'
import dokployDomain from '../../functions/dokploy-domain.ts'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'

let kit: TestBackend
let club: string

beforeAll(async () => {
  kit = await startTestBackend()
  const { data } = await kit.clients.owner.rpc('create_club', { p_name: 'Покерный' })
  club = String(data)
})
afterAll(() => kit.close())

/**
 * Each member asks about himself, with his own client and his own account.
 */
const roleOf = async (member: 'staff' | 'player') => {
  const asked = { p_user_id: kit.accounts[member], p_clan_id: club }
  return (await kit.clients[member].rpc('get_club_role', asked)).data
}

it('the owner names a member, who serves once he has agreed', async () => {
  const { owner, staff, player } = kit.clients
  await staff.rpc('ensure_club_membership', { p_player_id: kit.players.staff, p_clan_id: club })

  const named = { clan_id: club, player_id: kit.players.staff, role: 'vovivudu' as const, permissions: {} }
  expect((await player.from('club_staff').insert(named)).error?.code).toBe('42501')
  expect((await owner.from('club_staff').insert(named)).error).toBeNull()
  // Being named changes nothing yet: until he accepts, he is still an ordinary member.
  expect(await roleOf('staff')).toBe('member')
  await staff.rpc('accept_club_role', { p_clan_id: club })
  expect(await roleOf('staff')).toBe('vovivudu')
})

it('a director runs what others have made, and changes or deletes only his own', async () => {
  const make = async (who: 'owner' | 'staff') => {
    const evening = { clan_id: club, name: 'Вечер', start_time: '2030-01-01T18:00Z', is_published: true }
    const { data } = await kit.clients[who].from('tournaments').insert(evening).select('id').single()
    return data?.id ?? ''
  }
  const { staff } = kit.clients
  const outcomes = async (id: string) => {
    const write = (change: TablesUpdate<'tournaments'>) =>
      staff.from('tournaments').update(change).eq('id', id)
    // The requests run one after another in the order written, with archiving and removing at the
    // end because the others need the tournament to be there.
    const answers = {
      entries: await write({ registration_open: true }),
      start: await staff.rpc('start_tournament_registration', { tournament_id_param: id }),
      name: await write({ name: 'Другой' }),
      hide: await write({ is_published: false }),
      archive: await staff.rpc('archive_tournament', { p_tournament_id: id }),
      remove: await staff.rpc('delete_tournament_safe', { p_tournament_id: id }),
    }
    // Deleting the row directly is tried as well, past the function above. For the director's own
    // tournament it finds nothing more to do.
    await staff.from('tournaments').delete().eq('id', id)
    const { data } = await kit.clients.owner.from('tournaments').select('id').eq('id', id)
    // Deeds that ended in an error drop out. A refusal must therefore come as an error: an update
    // that quietly matched no row would be listed as allowed.
    const allowed = Object.entries(answers).flatMap(([deed, { error }]) => (error ? [] : deed))
    return [...allowed, data?.length ? 'stays' : 'gone']
  }
  expect(await outcomes(await make('owner'))).toEqual(['entries', 'start', 'stays'])
  expect(await outcomes(await make('staff'))).toEqual([
    'entries',
    'start',
    'name',
    'hide',
    'archive',
    'remove',
    'gone',
  ])
})

it('whoever has a club of his own opens the one that he serves when he wants to', async () => {
  const own = String((await kit.clients.staff.rpc('create_club', { p_name: 'Свой' })).data)
  const open = async (wanted?: string) =>
    (await kit.clients.staff.rpc('get_user_clan_id', { p_user_id: kit.accounts.staff, p_wanted: wanted }))
      .data
  // Without a wish his own club opens. The one that he serves opens only when asked for, and once
  // he has given up his role the same wish leads back to his own.
  expect(await open()).toBe(own)
  expect(await open(club)).toBe(club)
  await kit.clients.staff.rpc('leave_club_role', { p_clan_id: club })
  expect(await open(club)).toBe(own)
})

it('whoever is taken out of the club has no role there, and comes back as the member that he was', async () => {
  const { owner, staff, player } = kit.clients
  const own = { clan_id: club, player_id: kit.players.staff }
  // Gives the error's code, or undefined when there was none. As a delete that matches no row
  // gives undefined too, the role is read afterwards to see that he is really out.
  const remove = async (client: TestClient, player_id: string) =>
    (await client.from('clan_members').delete().match({ clan_id: club, player_id }).select('id')).error?.code
  const known = async () => (await owner.from('player_contacts').select('id').eq('id', own.player_id)).data
  // He gave up his role in the test before, so he is named anew here, together with an
  // administrator. Both join first, are named by the owner and then accept.
  for (const [client, role] of [
    [staff, 'vovivudu'],
    [player, 'admin'],
  ] as const) {
    await client.rpc('join_club', { p_clan_id: club })
    const player_id = client === staff ? own.player_id : kit.players.player
    await owner.from('club_staff').insert({ clan_id: club, player_id, role })
    await client.rpc('accept_club_role', { p_clan_id: club })
  }

  // Roles are the owner's to end, whichever way an administrator tries.
  expect(await remove(player, own.player_id)).toBe('42501')
  const named = { p_clan_id: club, p_player_id: own.player_id }
  expect((await player.rpc('remove_club_player', named)).error?.code).toBe('42501')
  expect(await roleOf('staff')).toBe('vovivudu')
  // With the membership the role ends, and the club no longer sees his contacts.
  expect(await remove(owner, own.player_id)).toBeUndefined()
  expect([await roleOf('staff'), await known()]).toEqual([null, []])

  // Entered again by the owner, he is a plain member: the old role doesn't come back, but his
  // contacts do, since it wasn't he who left.
  await owner.from('clan_members').insert(own)
  expect([await roleOf('staff'), await known()]).toEqual(['member', [{ id: own.player_id }]])
  // Who has left himself keeps his contacts to himself, whoever enters him.
  await remove(staff, own.player_id)
  await owner.from('clan_members').insert(own)
  expect(await known()).toEqual([])
  // An administrator can't remove somebody with a role, but he can take himself out, and his own
  // role ends with that.
  expect(await remove(player, kit.players.player)).toBeUndefined()
  expect(await roleOf('player')).toBeNull()
})

/**
 * Gives true or false as the database answered, or the error's code. A false passes through,
 * because only null and undefined give way to the code.
 */
const name = async (client: TestClient, p_clan_id: string, p_subdomain?: string) => {
  const { data, error } = await client.rpc('set_club_address', { p_clan_id, p_subdomain })
  return data ?? error?.code
}

it('a club’s address is for its head and administrators to give, if nobody else has it', async () => {
  const [owner, staff, player] = await Promise.all([
    kit.signIn('owner'),
    kit.signIn('staff'),
    kit.signIn('player'),
  ])
  // He took himself out in the test before, so he has to join, be named and accept once more.
  await staff.rpc('join_club', { p_clan_id: club })
  await owner.from('club_staff').insert({ clan_id: club, player_id: kit.players.staff, role: 'vovivudu' })
  await staff.rpc('accept_club_role', { p_clan_id: club })
  const other = String((await player.rpc('create_club', { p_name: 'Другой' })).data)
  // A refused request has no data, so the HTTP status is given in its place; otherwise the
  // answer's own success is.
  const ask = async (client: TestClient, clubId: string, subdomain = 'ace', action = 'create') => {
    const { data, response } = await client.functions.invoke('dokploy-domain', {
      body: { action, subdomain, clubId },
    })
    return data?.success ?? response?.status
  }

  // The function doesn't give an address, it only works with one that the club already holds.
  // Hence false before the name is set and true after it.
  expect(await ask(owner, club)).toBe(false)
  expect(await name(owner, club, 'admin')).toBe('23514')
  expect(await name(owner, club, 'ace')).toBe(true)
  expect(await ask(owner, club)).toBe(true)
  expect(await ask(owner, club, 'admin')).toBe(400)
  // Neither a director nor the head of another club may change this address, be it through the
  // function, the table or the request for a domain.
  for (const client of [staff, player]) {
    expect(await name(client, club, 'king')).toBe('42501')
    expect((await client.from('clans').update({ subdomain: 'king' }).eq('id', club)).error?.code).toBe(
      '42501',
    )
    expect(await ask(client, club)).toBe(403)
  }
  // A hidden club opens to whoever has its address, so nobody learns many by trying them.
  expect(await ask(player, other)).toBe(false)
  // All 70 attempts start together, so their order is open and only the set of answers is
  // compared: some hear that the name is taken, the rest that they have asked too often. After
  // that even a free name is refused.
  const tries = await Promise.all(Array.from(Array(70), () => name(player, other, 'ace')))
  expect(new Set(tries)).toEqual(new Set([false, 'PT429']))
  expect(await name(player, other, 'free')).toBe('PT429')
  // The used-up quota would also refuse the addresses that this player asks for in a later test.
  await kit.database.run('delete from app.quotas')
})

it('a domain of the club’s own is connected once it leads here, and belongs to nobody else', async () => {
  const { owner, player } = kit.clients
  const other = (await player.from('clans').select('id').eq('name', 'Другой').single()).data?.id
  // Calls the handler directly and gives it a lookup that answers with the chosen address, so no
  // real DNS is asked. The owner speaks for the shared club, the player for the one founded in the
  // test before.
  const ask = async (who: 'owner' | 'player', action: string, domain: string, leadsTo = '127.0.0.1') => {
    const { data } = await (await kit.signIn(who)).auth.getSession()
    const request = new Request('http://functions/dokploy-domain', {
      method: 'POST',
      headers: { authorization: `Bearer ${data.session?.access_token}` },
      body: JSON.stringify({ action, domain, clubId: who === 'owner' ? club : other }),
    })
    return (await dokployDomain(request, async () => [leadsTo])).json()
  }
  const stored = async () =>
    (await owner.from('clans').select('custom_domain, custom_domain_verified').eq('id', club).single()).data

  expect(await ask('owner', 'verify-dns', 'ace.ru')).toMatchObject({ valid: true })
  expect(await ask('owner', 'add-custom-domain', 'ace.ru', '10.0.0.1')).toMatchObject({ success: false })
  // The service's own domains, a bare host name and an IP address can't become a club's domain.
  for (const taken of ['tavrello.ru', 'somebody.kortaro.ru', 'localhost', '127.0.0.1', ''])
    expect(await ask('owner', 'verify-dns', taken), taken).toMatchObject({ valid: false })
  expect(await ask('owner', 'add-custom-domain', 'Клуб.рф')).toMatchObject({ success: true })
  // As browsers send it.
  expect(await stored()).toEqual({ custom_domain: 'xn--90ard6a.xn--p1ai', custom_domain_verified: true })
  // The domain covers its subdomains: neither www nor a deeper one may go to another club.
  for (const taken of ['клуб.рф', 'www.клуб.рф', 'a.b.клуб.рф'])
    expect(await ask('player', 'add-custom-domain', taken), taken).toMatchObject({ success: false })
  expect(await ask('player', 'verify-dns', 'другой-клуб.рф')).toMatchObject({ valid: true })
  // Writing the column directly must fail even for the club's own head, or he could claim a domain
  // without its being looked up. The cast is there because the types don't allow this write.
  expect(
    (
      await player
        .from('clans')
        .update({ custom_domain: 'x.ru' } as never)
        .eq('id', other ?? '')
    ).error,
  ).toBeTruthy()
  expect(await ask('owner', 'remove-custom-domain', '')).toMatchObject({ success: true })
  expect(await stored()).toEqual({ custom_domain: null, custom_domain_verified: false })
  // It stays the club's for a while, which may take it back.
  expect(await ask('player', 'add-custom-domain', 'клуб.рф')).toMatchObject({ success: false })
  expect(await ask('owner', 'add-custom-domain', 'клуб.рф')).toMatchObject({ success: true })
})

it('an address that a club has left stays its own for a month, also when the club is gone', async () => {
  const { owner, player } = kit.clients
  const found = async (client: TestClient, p_name: string) =>
    String((await client.rpc('create_club', { p_name })).data)
  const first = await found(owner, 'Первый')
  const second = await found(player, 'Второй')
  await name(owner, first, 'river')
  // Moving on to another name leaves the first one reserved: the other club can't have it, and
  // this one can go back to it.
  await name(owner, first, 'bank')
  expect(await name(player, second, 'river')).toBe(false)
  expect(await name(owner, first, 'river')).toBe(true)
  await owner.from('clans').delete().eq('id', first)
  expect(await name(player, second, 'river')).toBe(false)
  // The club is gone, but a new one with the same head gets the name, while the other player was
  // just refused it.
  expect(await name(owner, await found(owner, 'Новый первый'), 'river')).toBe(true)
  // Dates the departures back beyond the month, and with that the other player gets a name that
  // was refused to nobody but him.
  await kit.database.run(`update app.club_addresses set left_at = now() - interval '32 days'`)
  expect(await name(player, second, 'bank')).toBe(true)

  // Nobody keeps all good names by trying them.
  for (const tried of ['nine', 'king', 'queen', 'jack']) await name(player, second, tried)
  const third = await found(owner, 'Третий')
  // The second club has gone through several names in a row and now holds the last. Of those it
  // left, king is still kept for it while queen, the latest one, is free.
  expect(await name(owner, third, 'king')).toBe(false)
  expect(await name(owner, third, 'queen')).toBe(true)
  // What stood on its posters stays with it, however often somebody has moved the club before and after.
  await kit.database.run(
    `update app.club_addresses set held_since = now() - interval '2 days' where address = 'jack'`,
  )
  // The club leaves jack, which it is now said to have held for two days, comes back to it and
  // leaves it again. The name held only for a moment in the end is free, and jack is still kept.
  for (const tried of ['deuce', 'jack', 'trey', undefined]) await name(player, second, tried)
  expect(await name(owner, third, 'trey')).toBe(true)
  expect(await name(owner, third, 'jack')).toBe(false)
})

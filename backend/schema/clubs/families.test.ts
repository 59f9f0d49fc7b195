/*
 * Plays through membership in a club's family against one running test backend: invitation,
 * answer, leaving, being sent away, the limits on size and frequency, and the pushes that tell of
 * it. The clients act as the person concerned, while direct SQL sets the scene and reads the
 * result. The backend is shared by the tests, so each founds clubs of its own and looks at rows by
 * their id. The invited player is mostly the same one, which is why the counts kept about him have
 * to be emptied in between.
 */
import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const { clients, players, database, close, signIn } = await startTestBackend()
afterAll(close)
// Quotas outlive a test, as the database does. Invitations counted in one test could otherwise use
// up the day's share of the next.
beforeEach(() => database.run('delete from app.quotas'))

/**
 * Gives the text of the refusal, or null when the invitation went through, so that a test can
 * compare either directly.
 */
const invite = async (clan: string, player = players.player, by = clients.owner) =>
  (await by.rpc('invite_to_clan', { p_clan_id: clan, p_player_id: player })).error?.message ?? null

/**
 * An update that finds no row the player may answer is no error in itself. The selected ids show
 * whether anything was changed.
 */
const answer = (clan: string, status: 'accepted' | 'declined') =>
  clients.player.from('clan_invitations').update({ status }).eq('clan_id', clan).select('id')

const roles = async (clan: string) =>
  (await database.run('select hierarchy_role from clan_members where clan_id = $1', [clan])).rows.map(
    ({ hierarchy_role }) => hierarchy_role,
  )

it('takes in whom the head has invited, and again who left himself but not who was sent away', async () => {
  const clan = await database.foundClub('Бессонные')
  // With the default client the player leaves by himself; with another's, the same call sends him
  // away.
  const leave = (by = clients.player) =>
    by.rpc('leave_family', { p_clan_id: clan, p_player_id: players.player })

  expect(await invite(clan)).toBeNull()
  expect(await invite(clan)).toBe('Приглашение уже отправлено этому игроку')
  await answer(clan, 'declined')
  expect(await invite(clan)).toBeNull()
  await answer(clan, 'accepted')
  expect(await roles(clan)).toEqual(['associate'])
  expect(await invite(clan)).toBe('Игрок уже состоит в клане')

  await leave()
  expect(await roles(clan)).toEqual([])
  // Nobody has invited him anew: the invitation he once accepted lets him back in, because he left
  // of his own accord.
  await answer(clan, 'accepted')
  expect(await roles(clan)).toEqual(['associate'])
  await leave()
  expect(await invite(clan)).toBeNull()
  await answer(clan, 'accepted')
  // 42501 is Postgres's code for a missing privilege. The refusal leaves him in the family, so the
  // owner's call that follows has somebody to send away.
  expect((await leave(clients.staff)).error?.code).toBe('42501')
  await leave(clients.owner)
  // Having been sent away, he finds no invitation to accept: the answer comes back empty instead
  // of failing.
  expect((await answer(clan, 'accepted')).data).toEqual([])
  expect(await roles(clan)).toEqual([])
})

it('asks somebody who has declined a few times a day at most, whichever way', async () => {
  const clan = await database.foundClub('Настойчивые')
  const again = async () => {
    await answer(clan, 'declined')
    return invite(clan)
  }
  // The elements are awaited from left to right. That makes one first invitation and two after a
  // refusal, which pass, and a fourth that the day's limit stops.
  expect([await invite(clan), await again(), await again(), await again()]).toEqual([
    null,
    null,
    null,
    'Этого игрока сегодня уже приглашали. Попробуйте завтра',
  ])
  // Clearing away the old invitation doesn't reset the count, and inserting a row directly meets
  // the same limit as the function. PostgREST turns a code PT429 into the HTTP status 429.
  await clients.owner.from('clan_invitations').delete().eq('clan_id', clan)
  const row = { clan_id: clan, player_id: players.player }
  expect((await clients.owner.from('clan_invitations').insert(row)).error?.code).toBe('PT429')
})

it('lets go of a club’s player, who goes on playing there', async () => {
  const clan = await database.foundClub('Игровая')
  await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [clan, players.player])
  // One round for leaving himself, one for being sent away. The second starts from the 'member'
  // that the first has left behind, and its invitation is the second of the day, still within the
  // limit.
  for (const client of [clients.player, clients.owner]) {
    await invite(clan)
    await answer(clan, 'accepted')
    expect(await roles(clan)).toEqual(['associate'])
    await client.rpc('leave_family', { p_clan_id: clan, p_player_id: players.player })
    expect(await roles(clan)).toEqual(['member'])
  }
})

it("keeps the family's rights with its head, and the club's with its staff", async () => {
  const clan = await database.foundClub('Ночная смена')
  await database.run(
    `insert into club_staff (clan_id, player_id, role, accepted_at) values ($1, $2, 'admin', now())`,
    [clan, players.player],
  )
  // Being an admin among the club's staff gives no say in the family: inviting stays with its
  // head.
  expect(await invite(clan, players.admin, clients.player)).toBe('Только Дон может приглашать игроков')

  await database.run(
    `insert into clan_members (clan_id, player_id, hierarchy_role) values ($1, $2, 'consigliere')`,
    [clan, players.admin],
  )
  // Nor can he enter the family by writing his own membership, though he is still on the staff at
  // this point.
  const uninvited = { clan_id: clan, player_id: players.player, hierarchy_role: 'associate' } as const
  expect((await clients.player.from('clan_members').insert(uninvited)).error?.code).toBe('42501')
  await database.run('delete from club_staff where clan_id = $1', [clan])
  const { rows } = await database.run(
    'select app.club_role_of(user_id, $1) as role from players where id = $2',
    [clan, players.admin],
  )
  // The other way round, a high rank in the family counts for nothing in the club: the consigliere
  // is a plain member there.
  expect(rows).toEqual([{ role: 'member' }])
})

it('holds twenty, however many play in the club', async () => {
  const clan = await database.foundClub('Полный стол')
  const enter = (role: string) =>
    database.run(
      `with guests as (insert into players (name) select 'Гость ' || n from generate_series(1, 20) as n returning id)
       insert into clan_members (clan_id, player_id, hierarchy_role) select $1, id, $2 from guests`,
      [clan, role],
    )
  // Twenty guests and the player make 21 members, yet he can still be taken in, since those with
  // the role 'member' don't count towards the family's twenty.
  await enter('member')
  await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [clan, players.player])
  expect(await invite(clan)).toBeNull()
  await answer(clan, 'accepted')
  expect(await roles(clan)).toContain('associate')

  await clients.owner.from('clan_members').delete().eq('clan_id', clan).eq('player_id', players.player)
  // Invited while there is room, so that his answer meets a family that has filled up in the
  // meantime. The limit is thus tried at both ends, on inviting and on accepting.
  expect(await invite(clan)).toBeNull()
  await enter('soldier')
  const full = 'Клан достиг максимального количества участников (20)'
  expect(await invite(clan, players.staff)).toBe(full)
  expect((await answer(clan, 'accepted')).error?.message).toBe(full)
})

it('tells only of invitations and answers that there are', async () => {
  const clan = await database.foundClub('Вестники')
  await invite(clan)
  const news = async (by: keyof typeof clients, p_kind: string) =>
    (
      await clients[by].rpc('get_clan_news', {
        p_kind,
        p_player_id: players.player,
        p_clan_name: 'Вестники',
      })
    ).data
  // The recipient is found, but the names stay empty although the caller has passed one: the
  // player doesn't belong to this club yet.
  expect(await news('owner', 'clan_invitation')).toEqual({
    recipient: players.player,
    clan_name: null,
    sender_name: null,
  })
  // Who may tell depends on the side: the invited player can't announce the invitation, nor an
  // acceptance he hasn't given.
  expect(await news('player', 'clan_invitation')).toMatchObject({ recipient: null })
  expect(await news('player', 'invitation_accepted')).toMatchObject({ recipient: null })
  await answer(clan, 'declined')
  expect(await news('player', 'invitation_declined')).toMatchObject({ recipient: players.owner })
  // Once declined, the invitation is no longer there to be told of.
  expect(await news('owner', 'clan_invitation')).toMatchObject({ recipient: null })
})

it('sends the invitation to the devices of its player, in words that nobody else can choose', async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  await database.run('delete from app.quotas')
  // The whole outbox is compared below, so nothing from earlier tests may remain in it.
  await database.run('delete from outbox')
  const clan = await database.foundClub('Почтальоны')
  await invite(clan)
  const head = await signIn('owner')
  const send = (clan_name: string) =>
    head.functions.invoke('send-clan-notification', {
      body: { type: 'clan_invitation', player_id: players.player, clan_name, don_name: 'Самозванец' },
    })
  expect((await send('Почтальоны')).data).toEqual({ success: true })
  // In the club he knows who is calling, so the second push names sender and family where the
  // first was kept general. The don_name in the request shows up in neither.
  await clients.player.rpc('join_club', { p_clan_id: clan })
  expect((await send('Почтальоны')).data).toEqual({ success: true })
  expect((await send('Чужие')).data).toEqual({ success: false })
  const { rows } = await database.run('select recipient, body from outbox order by created_at')
  expect(rows).toEqual([
    { recipient: players.player, body: 'Посмотрите, кто вас зовёт' },
    { recipient: players.player, body: 'owner зовёт вас в семью «Почтальоны»' },
  ])

  // By whatever name: so often a day he hears of one sender.
  const told = []
  // 'Первые' is the third push from this sender that goes out, after the two above, and 'Вторые'
  // is refused. Renaming the club doesn't start a new count.
  for (const name of ['Первые', 'Вторые']) {
    await database.run('update clans set name = $1 where id = $2', [name, clan])
    told.push((await send(name)).data.success)
  }
  expect(told).toEqual([true, false])

  // By whomever: so often a day he hears of clubs that he doesn't know. The others wait in his profile.
  const rung = []
  for (const name of ['Чужие 1', 'Чужие 2', 'Чужие 3', 'Чужие 4']) {
    // Takes away the sender's count, so that what stops the third and fourth is the limit on
    // unknown clubs.
    await database.run(`delete from app.quotas where key like 'clan news%'`)
    await invite(await database.foundClub(name))
    rung.push((await send(name)).data.success)
  }
  expect(rung).toEqual([true, true, false, false])
  // He has joined this club, so the limit on unknown ones doesn't hold it back.
  expect((await send('Вторые')).data.success).toBe(true)
})

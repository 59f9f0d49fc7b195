/*
 * Lets accounts try statements to which they have no right, and checks both the answer and what is
 * left in the tables. Each try goes through attempt, which turns rows and refusals alike into a
 * value to compare, while run and insert of the database prepare and inspect the data without
 * acting for an account. The clubs, tournaments and entries made in the setup are shared through
 * ids. The tests build on this common state in their order, so a row that one of them leaves
 * behind can matter to a later one.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

// Anybody may sign up and found a club. The founder here has done so, and is a director of another club; the
// stranger has nothing to do with either.

let kit: TestBackend
let founder: string
let stranger: string
/**
 * Filled in the setup under readable keys such as 'own club' or 'other tournament'. A mistyped key
 * gives undefined, not an error.
 */
const ids: Record<string, string> = {}

type Statement = [sql: string, values?: unknown[]]

/** On behalf of an account: the rows, or the code of the refusal. */
async function attempt<T = unknown>(account: string, ...[sql, values]: Statement): Promise<T[] | string> {
  try {
    return await kit.database.as<T>(account, sql, values)
  } catch (error) {
    // 42501 is PostgreSQL's code for a missing privilege and P0001 that of an exception raised in
    // a procedure. An empty list is a different outcome: the statement was allowed but found no
    // row. As a code has five characters, toHaveLength(1) can't mistake a refusal for one row.
    return (error as { code: string }).code
  }
}

beforeAll(async () => {
  kit = await startTestBackend()
  founder = kit.accounts.player
  stranger = kit.accounts.staff
  const { insert, run } = kit.database
  // The founder's player heads the club 'own', the owner's player the club 'other'.
  for (const [name, head] of Object.entries({ own: kit.players.player, other: kit.players.owner })) {
    ids[`${name} club`] = await insert('insert into clans (name, don_player_id) values ($1, $2)', [
      name,
      head,
    ])
    ids[`${name} tournament`] = await insert(
      `insert into tournaments (clan_id, name, start_time, is_published) values ($1, 'Вечерний', now(), true)`,
      [ids[`${name} club`]],
    )
  }
  // Written with its acceptance, so that the founder is a director from the start; an offer alone
  // would give him no role.
  await run(
    `insert into club_staff (clan_id, player_id, role, accepted_at) values ($1, $2, 'vovivudu', now())`,
    [ids['other club'], kit.players.player],
  )
  await run(`update players set phone = '+79161234567' where id = $1`, [kit.players.staff])
  // The founder enters himself and the stranger's player. The stranger has done nothing for it,
  // which is what the first test is about.
  for (const player of [kit.players.player, kit.players.staff])
    await attempt(founder, 'select register_tournament_safe($1, $2)', [ids['own tournament'], player])
  ids.result = await insert(
    `insert into game_results (tournament_id, player_id, position, elo_before, elo_after, elo_change)
     values ($1, $2, 1, 100, 150, 50)`,
    [ids['own tournament'], kit.players.staff],
  )
  // The 100 chips are looked at again after the founder has tried to change them.
  ids['other entry'] = await insert(
    'insert into tournament_registrations (tournament_id, player_id, chips) values ($1, $2, 100)',
    [ids['other tournament'], kit.players.owner],
  )
})
afterAll(() => kit.close())

it('gives no right over people who were only entered in a club', async () => {
  const victim = kit.players.staff
  const [club, tournament] = [ids['own club'], ids['own tournament']]
  // Each case has the expected outcome first, then the statement with its values. Where a row is
  // merely out of sight, an update or a select gives an empty list instead of a code.
  const attempts: Record<string, [outcome: unknown, ...Statement]> = {
    'a result': [
      '42501',
      'insert into game_results (tournament_id, player_id, elo_change) values ($1, $2, -1000000)',
      [tournament, victim],
    ],
    'a corrected result': ['42501', 'select correct_game_result($1, 1, -1000000)', [ids.result]],
    'a club rating': [
      '42501',
      'insert into club_ratings (clan_id, player_id, elo_rating) values ($1, $2, 1000000)',
      [club, victim],
    ],
    'a club rating from which results would fall': [
      'P0001',
      'select set_club_rating($1, $2, 1000000)',
      [club, victim],
    ],
    'a strong player': ['42501', `insert into players (name, elo_rating) values ('Сильный', 5000)`],
    'a name': [[], `update players set name = 'Другой' where id = $1 returning id`, [victim]],
    'a phone': [[], 'select phone from player_contacts where id = $1', [victim]],
    'a push': [[], `select reachable_players(array[$1::uuid])`, [victim]],
  }
  // The name of the case stands on both sides, so a failure tells which one it was.
  for (const [what, [outcome, ...statement]] of Object.entries(attempts))
    expect([what, await attempt(founder, ...statement)]).toEqual([what, outcome])

  // An error that a condition raises would tell that there is such a row.
  const { error } = await kit.clients.player
    .from('player_contacts')
    .select('id')
    .eq('id', victim)
    .like('phone', '+7%\\')
  // The pattern ends in a lone backslash, for which PostgreSQL raises an error as soon as a text
  // matches up to there, as +79161234567 would. No error means that the number was never compared.
  expect(error).toBeNull()
})

it('keeps entries in their tournament', async () => {
  const own = [ids['own tournament'], kit.players.player]
  const move =
    'update tournament_registrations set tournament_id = $3 where tournament_id = $1 and player_id = $2'
  // Refused although the founder is a director of the club that the entry would go to.
  expect(await attempt(founder, move, [...own, ids['other tournament']])).toBe('42501')

  const [entry] = await kit.database.as<{ id: string }>(
    founder,
    'select id from tournament_registrations where tournament_id = $1 and player_id = $2',
    own,
  )
  // The entry is his own, but the changes carry the id of an entry in the other tournament.
  const change = { id: entry?.id, seen: {}, changes: { id: ids['other entry'], chips: 0 } }
  // The outcome doesn't matter here; what counts is that the other entry still has its 100 chips.
  await attempt(founder, 'select change_entries($1, $2)', [own[0], [change]])
  const { rows } = await kit.database.run('select chips from tournament_registrations where id = $1', [
    ids['other entry'],
  ])
  expect(rows).toEqual([{ chips: 100 }])
})

it('believes no id that doesn’t belong there: of an entry that is gone, of somebody who isn’t playing', async () => {
  const { run, insert } = kit.database
  const begin = (club: string | undefined) =>
    insert(
      `insert into tournaments (clan_id, name, start_time, status, tournament_format, starting_chips, max_players)
       values ($1, 'Нокаут', now(), 'running', 'knockout', 900, 0)`,
      [club],
    )
  // Both evenings are already running, with three people each.
  const [own, other] = [await begin(ids['own club']), await begin(ids['other club'])]
  const people = ['Анна', 'Борис', 'Вера'].map((name) => ({ name, is_playing: true }))
  for (const evening of [own, other])
    await attempt(kit.accounts.admin, 'select register_players($1, $2)', [evening, people])
  // False sorts before true, so the three entries of the other club's evening come first and those
  // of the founder's own follow.
  const { rows: entries } = await run<{ id: string; player_id: string }>(
    'select id, player_id from tournament_registrations where tournament_id = any ($1) order by tournament_id = $2, created_at',
    [[own, other], own],
  )
  // Positions 0 to 2 are the other evening and 3 to 5 his own: `gone` is the first of the other,
  // `first` and `second` are from his.
  const [gone, , , first, second] = entries
  await attempt(kit.accounts.owner, 'select eliminate_player($1, $2)', [other, gone?.player_id])
  // From here on no entry has this id, but it has been one of the other club's evening. It may
  // neither be given to a new entry nor put on an existing one.
  await attempt(kit.accounts.owner, 'select remove_entries($1, array[$2::uuid])', [other, gone?.id])

  const enter = 'insert into tournament_registrations (id, tournament_id, player_id) values ($1, $2, $3)'
  expect(await attempt(founder, enter, [gone?.id, own, kit.players.player])).toBe('42501')
  const rename = 'update tournament_registrations set id = $1 where id = $2'
  expect(await attempt(founder, rename, [gone?.id, first?.id])).toBe('42501')

  const champion = kit.players.staff
  const eliminate = 'select eliminate_player($1, $2, $3)'
  // The third player exists but has no entry in this evening. With somebody from the same evening
  // the call below goes through.
  expect(await attempt(founder, eliminate, [own, first?.player_id, champion])).toBe('PT404')
  expect(await attempt(founder, eliminate, [own, first?.player_id, second?.player_id])).toHaveLength(1)
  const hunt =
    'insert into tournament_bounty_targets (tournament_id, player_id, bounty_rps) values ($1, $2, 5)'
  expect(await attempt(founder, hunt, [own, champion])).toBe('42501')
  // An insert without returning gives no rows, so the empty list means success here.
  expect(await attempt(founder, hunt, [own, second?.player_id])).toEqual([])
})

it('opens a draft to nobody who would wait for a place there', async () => {
  // Unlike the tournaments of the setup it isn't published.
  const draft = await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time) values ($1, 'Черновик', now())`,
    [ids['other club']],
  )
  const wait = 'insert into tournament_queue (tournament_id, player_id) values ($1, $2)'
  expect(await attempt(stranger, wait, [draft, kit.players.staff])).toBe('42501')
  // A select without columns gives an empty object for each row found, so an empty list means that
  // nothing was told about the draft.
  const { rows } = await kit.database.run('select from live_changes where $1 = any (ids)', [draft])
  expect(rows).toEqual([])
})

it('leaves a tournament to its club, and a ticket what is on it', async () => {
  const { run, insert } = kit.database
  const take = 'update tournaments set clan_id = $1 where id = $2'
  expect(await attempt(founder, take, [ids['own club'], ids['other tournament']])).toBe('42501')

  // A ticket with no entries left. It may pay neither for the entry he has, by an update, nor for
  // a new one.
  const used = `insert into tournament_tickets (player_id, entry_count, status) values ($1, 0, 'used')`
  const ticket = await insert(used, [kit.players.player])
  const pay = 'update tournament_registrations set ticket_id = $1 where tournament_id = $2'
  expect(await attempt(founder, pay, [ticket, ids['own tournament']])).toBe('42501')
  const enter =
    'insert into tournament_registrations (tournament_id, player_id, ticket_id) values ($1, $2, $3)'
  expect(await attempt(founder, enter, [ids['own tournament'], kit.players.admin, ticket])).toBe('42501')

  // Who has a place in the tournament is offered none that others wait for.
  const wait = 'insert into tournament_queue (tournament_id, player_id) values ($1, $2)'
  // His player has been in this tournament since the setup. Whether the insert is refused or
  // tend_queues clears it away, nobody may be left waiting.
  await attempt(founder, wait, [ids['own tournament'], kit.players.player])
  await run('select tend_queues()')
  // Looks at the whole table, so earlier tests must not leave anybody in a queue.
  expect((await run('select from tournament_queue')).rows).toEqual([])
})

it('lets a director go on while somebody’s request to wait takes its time', async () => {
  const caller = { role: 'authenticated', claims: { sub: stranger } } as const
  // The stranger's transaction stays open until the inner call has returned. If his insert held a
  // lock that the director needs, each would wait for the other and the test would never get its
  // answer.
  const outcome = await kit.database.transaction(async (run) => {
    await run('insert into tournament_queue (tournament_id, player_id) values ($1, $2)', [
      ids['other tournament'],
      kit.players.staff,
    ])
    return attempt(founder, 'select calculate_final_positions($1)', [ids['other tournament']])
  }, caller)
  expect(outcome).toHaveLength(1)
})

it('opens people to a club when they join it, not when they look at its page, until they leave', async () => {
  const known = () => attempt(founder, 'select phone from player_contacts where id = $1', [kit.players.staff])
  const club = ids['own club']
  // The stranger calls this himself, yet it doesn't count as joining: his phone stays closed to
  // the club.
  await attempt(stranger, 'select ensure_club_membership($1, $2)', [kit.players.staff, club])
  expect(await known()).toEqual([])
  const evening = await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time, is_published) values ($1, 'Ночной', now(), true)`,
    [club],
  )
  // Either of these counts as joining. Every round ends with his leaving, so the second starts
  // with the phone closed again.
  const ways: Statement[] = [
    ['select join_club($1)', [club]],
    ['select register_tournament_safe($1, $2)', [evening, kit.players.staff]],
  ]
  for (const way of ways) {
    await attempt(stranger, ...way)
    expect([way[0], await known()]).toEqual([way[0], [{ phone: '+79161234567' }]])
    const renamed = `update players set name = 'Должник' where id = $1 returning name`
    // Reading the phone is all that the club gains; the name of a person with an account isn't its
    // to change, and the update finds no row.
    expect(await attempt(founder, renamed, [kit.players.staff])).toEqual([])
    await attempt(stranger, 'select leave_club($1)', [club])
    expect(await known()).toEqual([])
  }
  const [waiting] = await kit.database.as<{ id: string }>(
    stranger,
    'insert into tournament_queue (tournament_id, player_id) values ($1, $2) returning id',
    [evening, kit.players.staff],
  )
  await attempt(stranger, 'select leave_club($1)', [club])
  // His place in the queue has gone with him, so he can't be brought back through it.
  expect(await attempt(founder, 'select accept_from_queue($1)', [waiting?.id])).toBe('PT404')
})

it('lets people out of a game that others have entered them in, and leaves the money there', async () => {
  const { player: head, owner: victim, staff: guest } = kit.players
  const club = ids['own club']
  const debt = await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time, is_published, starting_chips, status)
     values ($1, 'Вы должны клубу 50 000 ₽', now(), true, 9000, 'registration')`,
    [club],
  )
  // The guest enters himself, while the founder enters his own player and the victim. This
  // difference decides who may leave once the game is on.
  await attempt(stranger, 'select register_tournament_safe($1, $2)', [debt, guest])
  const entered = [head, victim].map((player_id) => ({ player_id, is_playing: true }))
  await attempt(founder, 'select register_players($1, $2)', [debt, JSON.stringify(entered)])
  await kit.database.run(`update tournament_registrations set status = 'playing' where player_id = $1`, [
    guest,
  ])
  const leave = (account: string, player: string) =>
    attempt(account, 'select remove_tournament_registration(null, $1, $2)', [debt, player])
  // The guest came of his own will and is playing, so he can't take himself out.
  expect(await leave(stranger, guest)).toBe('42501')

  // Gives has_joined for this club alone, or an empty list if the person's clubs don't include it.
  const listed = async () => {
    const { data } = await kit.clients.owner.rpc('get_player_clubs', { p_player_id: victim })
    return data?.filter(({ id }) => id === club).map(({ has_joined }) => has_joined)
  }
  // He is shown the club because somebody entered him, but not as one who has joined.
  expect(await listed()).toEqual([false])
  expect(await attempt(kit.accounts.owner, 'select leave_club($1)', [club])).toHaveLength(1)
  const { rows } = await kit.database.run(
    'select status, chips, final_position as place from tournament_registrations where tournament_id = $1 order by chips',
    [debt],
  )
  // Three stacks of 9000 make 27 000. The one who leaves is third of three and goes with nothing,
  // and the two others share the sum at 13 500 each. Ordering by chips puts him first.
  expect(rows).toEqual([
    { status: 'eliminated', chips: 0, place: 3 },
    { status: 'playing', chips: 13_500, place: null },
    { status: 'playing', chips: 13_500, place: null },
  ])
  // The founder can't bring him back by making the call for him.
  await attempt(founder, 'select ensure_club_membership($1, $2)', [victim, club])
  expect(await listed()).toEqual([])
})

it('ends a club’s hold on a player when the person signs in, and leaves it what it typed', async () => {
  // The number is kept without spaces, brackets and hyphens, as 89120001122.
  const person = { name: 'Вписанный', phone: '8 (912) 000-11-22' }
  const [added] = await kit.database.as<{ answer: { player_id: string } }>(
    founder,
    'select add_club_player($1, $2) as answer',
    [ids['own club'], person],
  )
  const player = added?.answer.player_id
  // Once the person has signed in, another player may stand for the one the club added.
  // get_present_player is asked for that one, and the given id serves where it returns null.
  const known = () =>
    attempt(founder, 'select phone from player_contacts where id = coalesce(get_present_player($1), $1)', [
      player,
    ])
  expect(await known()).toEqual([{ phone: '89120001122' }])

  // The same number with 7 in front instead of 8, which must be enough to recognize the person.
  const account = await kit.database.insert(
    `insert into auth.users (phone, phone_confirmed_at) values ('79120001122', now())`,
  )
  await attempt(account, `select create_player_safe('Анна')`)
  // From now on the person's own number differs from the typed one, so the last check can tell
  // which of the two the club gets to read.
  await kit.database.run(`update players set phone = 'another' where auth_id = $1`, [account])
  expect(await known()).toEqual([{ phone: '89120001122' }])
})

it('gives a role to whom the head has offered it, whatever others type about him', async () => {
  const club = ids['other club']
  const own = 'founder.second@mail.ru'
  // Gives the id of the player added, or the code of the refusal. Without a player the person is a
  // new one.
  const add = (account: string, to: string | undefined, email: string, player: string | null = null) =>
    attempt<{ player: string }>(account, `select add_club_player($1, $2) ->> 'player_id' as player`, [
      to,
      { name: 'Будущий админ', email, player_id: player },
    ])
  // Leaves accepted_at empty, so the role is only offered.
  const offer = (player: string | undefined) =>
    attempt(
      kit.accounts.owner,
      `insert into club_staff (clan_id, player_id, role) values ($1, $2, 'admin')`,
      [club, player],
    )
  // The founder is a director here. He tries to bring the friend in once more, with an address of his own.
  const friend = (await add(kit.accounts.owner, club, 'friend@mail.ru'))[0] as { player: string }
  // From the offer on, a director may neither change the friend's address, nor remove him, nor add
  // him again under another address.
  await offer(friend.player)
  const retyped = 'update players set email = $1 where id = $2 returning id'
  expect(await attempt(founder, retyped, [own, friend.player])).toEqual([])
  expect(await attempt(founder, 'select remove_club_player($1, $2)', [club, friend.player])).toBe('42501')
  expect(await add(founder, club, own, friend.player)).toBe('42501')

  // In his own club he has typed somebody whom this one knows by another address.
  const regular = (await add(founder, ids['own club'], own))[0] as { player: string }
  await add(kit.accounts.owner, club, 'regular@mail.ru', regular.player)
  await offer(regular.player)
  // The account confirms the address that only the founder has typed. It must not lead to the
  // role, so the role stays null even after accept_club_role.
  const account = await kit.database.insert(
    'insert into auth.users (email, email_confirmed_at) values ($1, now())',
    [own],
  )
  await attempt(account, `select create_player_safe('Анна')`)
  await attempt(account, 'select accept_club_role($1)', [club])
  const { rows } = await kit.database.run('select app.club_role_of($1, $2) as role', [account, club])
  expect(rows).toEqual([{ role: null }])
})

it('makes nobody staff before he agrees, nor after he has left', async () => {
  const club = ids['own club']
  const name = (role: string) =>
    attempt(founder, 'insert into club_staff (clan_id, player_id, role) values ($1, $2, $3)', [
      club,
      kit.players.staff,
      role,
    ])
  // Asked by the stranger about himself, so it shows the role as it works for him.
  const role = async () =>
    (
      await kit.database.as<{ role: string }>(stranger, 'select get_club_role($1, $2) as role', [
        stranger,
        club,
      ])
    )[0]?.role
  await name('vovivudu')
  expect(await role()).toBe('member')
  // The date of acceptance can't be written directly, not even by the person whom the offer is
  // for.
  expect(await attempt(stranger, 'update club_staff set accepted_at = now()')).toBe('42501')
  await attempt(stranger, 'select accept_club_role($1)', [club])
  expect(await role()).toBe('vovivudu')

  await attempt(stranger, 'select leave_club_role($1)', [club])
  // The head can switch the old row on again, but that doesn't replace a new consent, and the
  // person stays a member.
  await attempt(founder, 'update club_staff set is_active = true where player_id = $1', [kit.players.staff])
  expect(await role()).toBe('member')
  // The founder heads this club through don_player_id and has no role on its staff to give up.
  expect(await attempt(founder, 'select leave_club_role($1)', [club])).toBe('42501')
})

it('lets a club’s head store its bot, not a director', async () => {
  const save = (account: string, token: string | null) =>
    attempt(account, `select save_club_telegram($1, '@channel', $2)`, [ids['other club'], token])
  expect(await save(founder, '1:own')).toBe('42501')
  // Without a token the same call is open to the director, so the refusal above is about the token
  // and not the channel.
  expect(await save(founder, null)).toHaveLength(1)
  expect(await save(kit.accounts.owner, '1:own')).toHaveLength(1)
})

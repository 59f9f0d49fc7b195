/*
 * Checks through the clients' own calls that a person noted by one club stays that club's,
 * whatever another club types, chooses or imports. One backend is started for the whole file, with
 * a club and an evening for the owner and another club in which staff note Vera. The tests share
 * these rows and what earlier tests added, so each has to leave Vera in the other club alone.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import type { Json } from '../../../src/core/backend/database.types.ts'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend
let club: string
let other: string
let evening: string
/** Whom the other club has noted by her name. */
let vera: string

beforeAll(async () => {
  kit = await startTestBackend()
  const { clients, database, players } = kit
  club = await database.foundClub('Свой')
  other = await database.foundClub('Чужой', players.staff)
  evening = await database.insert(
    `insert into tournaments (clan_id, name, start_time) values ($1, 'Вечер', now())`,
    [club],
  )
  // Covers both clubs, so the refusals below do not come from a club being hidden.
  await database.run('update clans set is_public = true')
  const note = { p_clan_id: other, p_person: { name: 'Вера', rating: 1500 } }
  const { data } = await clients.staff.rpc('add_club_player', note).throwOnError()
  vera = (data as { player_id: string }).player_id
})
afterAll(() => kit.close())

/**
 * Reads through the database itself, not a client, so no rights of a caller narrow the answer. The
 * rows have no set order, which is enough while one club is expected.
 */
const clubsOf = async (player: string) => {
  const { rows } = await kit.database.run('select clan_id from clan_members where player_id = $1', [player])
  return rows.map(({ clan_id }) => clan_id)
}

it('notes a person of its own for a club that types or chooses the name of another one’s', async () => {
  const { owner } = kit.clients
  const chosen: Json[] = [{ player_id: vera }]
  const find = async () => {
    const { data } = await owner.rpc('search_players', { p_sought: 'вера', p_tournament_id: evening })
    return data?.map(({ id }) => id)
  }
  // Before the club has a Vera of its own, the search offers the other club's.
  expect(await find()).toEqual([vera])
  // These requests are sent when they are awaited, so the loop below runs them one by one in this
  // order. Each has to find the person the first one made, and the last repeats an entry already
  // made.
  const ways = [
    owner.rpc('add_club_player', { p_clan_id: club, p_person: { name: 'Вера', phone: '79160000001' } }),
    owner.rpc('register_players', { p_tournament_id: evening, p_people: chosen }),
    owner.rpc('import_club_players', { p_clan_id: club, p_people: chosen }),
    owner.rpc('import_ratings', { p_clan_id: club, p_rows: [{ player_id: vera, rating: 300 }] }),
    owner.rpc('register_players', { p_tournament_id: evening, p_people: chosen }),
  ]
  for (const way of ways) await way.throwOnError()
  // Now nobody is offered: neither the other club's Vera nor the club's own, who is already
  // entered for this evening.
  expect(await find()).toEqual([])
  // Ratings are joined by player alone, so a rating of hers in a second club would show as another
  // row. Two rows mean that five calls made one new person, with the imported 300 and a single
  // entry, and left hers at 1500. Sorting by rating fixes their order.
  const { rows } = await kit.database.run(
    `select player.id = $1 as is_hers, member.clan_id as club, rating.elo_rating as rating,
        (select count(*)::int from tournament_registrations where player_id = player.id) as evenings
      from players as player join clan_members as member on player_id = player.id
        join club_ratings as rating on rating.player_id = player.id
      where name = 'Вера' order by rating`,
    [vera],
  )
  expect(rows).toEqual([
    { is_hers: false, club, rating: 300, evenings: 1 },
    { is_hers: true, club: other, rating: 1500, evenings: 0 },
  ])
})

it('gives an account what the club has noted that knows its contact, and nothing of others', async () => {
  const { clients, database } = kit
  const email = 'second@mail.ru'
  // Names Vera by the other club's id, yet the address must reach the club's own note of her.
  const person = { name: 'Вера', player_id: vera, email }
  await clients.owner.rpc('add_club_player', { p_clan_id: club, p_person: person }).throwOnError()
  // The address is confirmed already, so creating the player is enough to bring the club's note to
  // the account.
  const account = await database.insert(
    'insert into auth.users (email, email_confirmed_at) values ($1, now())',
    [email],
  )
  const signIn = { p_name: 'Второй', p_user_id: account }
  const { data } = await clients.service.rpc('create_player_safe', signIn).throwOnError()
  expect([await clubsOf((data.player as { id: string }).id), await clubsOf(vera)]).toEqual([[club], [other]])
})

it('lets nobody bring in by their ids whom others have noted', async () => {
  const { clients, database } = kit
  const { owner } = clients
  const row = { clan_id: club, player_id: vera }
  const named = { p_clan_id: club, p_player_id: vera }
  const entry = { tournament_id: evening, player_id: vera }
  // The same id is tried by writing to the tables directly and through the procedures, since a
  // rule kept in one of these places would not cover the other.
  const ways = {
    member: owner.from('clan_members').insert(row),
    invitation: owner.from('clan_invitations').insert(row),
    staff: owner.from('club_staff').insert({ ...row, role: 'admin' }),
    entry: owner.from('tournament_registrations').insert(entry),
    'member by procedure': owner.rpc('ensure_club_membership', named),
    'invitation by procedure': owner.rpc('invite_to_clan', named),
    'entry by procedure': owner.rpc('register_tournament_safe', {
      p_tournament_id: evening,
      p_player_id: vera,
    }),
  }
  // 42501 is the Postgres code for insufficient privilege. A write that went through has no code
  // and fails as well, and the name beside it tells which way it was.
  for (const [way, write] of Object.entries(ways))
    expect([way, (await write).error?.code]).toEqual([way, '42501'])

  // Whom somebody has just made himself belongs where he brings him.
  const make = async (name: string) => {
    // The id is looked up by name afterwards, so each name has to be new in this database when
    // `make` is called.
    await owner.from('players').insert({ name }).throwOnError()
    const { rows } = await database.run<{ id: string }>('select id from players where name = $1', [name])
    return { clan_id: club, player_id: String(rows[0]?.id) }
  }
  const own = await make('Новенький')
  await owner.from('clan_members').insert(own).throwOnError()
  // Having brought him into a club does not open him to others: staff of the other club are
  // refused the same person.
  const taken = await clients.staff.from('clan_members').insert({ ...own, clan_id: other })
  expect(taken.error?.code).toBe('42501')

  // The platform enters somebody else of that name.
  const cup = await database.insert(`insert into tournaments (name, start_time) values ('Кубок', now())`)
  const entrant = await make('Претендент')
  const enter = { p_tournament_id: cup, p_people: [{ name: 'Претендент' }] }
  const { data } = await clients.admin.rpc('register_players', enter).throwOnError()
  expect(data).toMatchObject([{ player_id: expect.not.stringMatching(entrant.player_id), error: null }])
  // The entry by the platform has not taken him from his maker, who can still bring him into the
  // club.
  await owner.from('clan_members').insert(entrant).throwOnError()
})

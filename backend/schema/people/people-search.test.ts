/*
 * Checks whom search_players finds, in what order, and who gets to see a contact. The people, the
 * club and the tournament are written once at the top, and the searches differ in their scope and
 * in the client that asks. The tests build on one another: the second adds an entry and results,
 * and brings the player into the club.
 */
import { afterAll, expect, it } from 'vitest'
import { startTestBackend, type TestClient } from '../../server/testing.ts'

const { clients, players, database, close } = await startTestBackend()
afterAll(close)

const club = await database.foundClub()
await database.run('update clans set is_public = true')
const tournament = await database.insert(
  `insert into tournaments (clan_id, name, start_time) values ($1, 'Вечерний', now())`,
  [club],
)
await database.run(`
  insert into players (name, email, phone, bot_kind) values
    ('Артём Ёлкин', 'elkin@club.ru', null, null),
    ('Иван Артёмов', null, null, null),
    ('Макс 100%', 'макс@players.tavrello.invalid', '79160000001', null),
    ('Артём-бот', null, null, 'test')`)
await database.run(
  `insert into clan_members (clan_id, player_id) select $1, id from players where name in ('Артём Ёлкин', 'Макс 100%')`,
  [club],
)

/**
 * An error leaves data undefined, so it can't pass for an empty list.
 */
const search = async (text: string, scope = {}, by: TestClient = clients.owner) =>
  (await by.rpc('search_players', { p_sought: text, ...scope })).data?.map(({ name }) => name)

it('finds people by words of their names, those first whose names begin so', async () => {
  // Ё counts as е, and the bot with the same first name is left out.
  expect(await search('артем')).toEqual(['Артём Ёлкин', 'Иван Артёмов'])
  expect(await search('100% макс')).toEqual(['Макс 100%'])
  // The percent sign is a plain character: as a wildcard, 1% would find «Макс 100%».
  expect(await search('1%')).toEqual([])
  expect(await search('артем', {}, clients.visitor)).toHaveLength(2)
  expect(await search('артем', { p_club_id: club })).toEqual(['Артём Ёлкин'])
})

it('leaves out whom the picker can’t take, and begins with those whom a player has met', async () => {
  const enter = `insert into tournament_registrations (tournament_id, player_id) select $1, id from players where name = $2`
  await database.run(enter, [tournament, 'Артём Ёлкин'])
  expect(await search('артем', { p_tournament_id: tournament })).toEqual(['Иван Артёмов'])
  expect(await search('', { p_club_id: club, p_without: [players.owner] })).toHaveLength(2)
  await database.run(
    `insert into game_results (tournament_id, player_id, position) select $1, id, 1 from players
     where name in ('player', 'Иван Артёмов')`,
    [tournament],
  )
  const meet = () => search('', { p_met_by: players.player, p_limit: 2 })
  // A club in which he hasn't been himself says nothing of whom he meets.
  expect((await meet())?.[0]).toBe('admin')
  await clients.player.rpc('join_club', { p_clan_id: club }).throwOnError()
  const rivals = await meet()
  expect(rivals?.[0]).toBe('Иван Артёмов')
  expect(rivals).not.toContain('player')
})

it('tells contacts, and finds by them, only those who may know them', async () => {
  const contact = async (text: string, by: TestClient) =>
    (await by.rpc('search_players', { p_sought: text })).data?.map(({ contact }) => contact)
  expect(await contact('elkin@', clients.owner)).toEqual(['elkin@club.ru'])
  // His e-mail address is a made-up one, so the phone is shown in its place.
  expect(await contact('макс', clients.owner)).toEqual(['+79160000001'])
  expect(await contact('8 (916) 000-00-01', clients.owner)).toEqual(['+79160000001'])
  expect(await contact('Максим Т. 8 916 000 00 01', clients.owner)).toEqual(['+79160000001'])
  for (const stranger of [clients.player, clients.visitor]) {
    expect(await contact('elkin@', stranger)).toEqual([])
    expect(await contact('8 916 000 00 01', stranger)).toEqual([])
    // By name he is found, with null for the contact. By the contact itself a stranger finds
    // nobody, or else the search would confirm whose it is.
    expect(await contact('макс', stranger)).toEqual([null])
  }
})

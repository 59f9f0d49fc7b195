/*
 * Checks which player find_named_players takes a typed name for, and that register_players finds
 * people by such names too. The setup makes one club with a tournament and players whose names
 * differ only in case, spacing, ё or membership. It keeps their ids in known under short keys,
 * from which the test works out what to expect.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend } from '../server/testing.ts'

let kit: TestBackend
let tournament: string
const known: Record<string, string> = {}

beforeAll(async () => {
  kit = await startTestBackend()
  const { database, players } = kit
  const club = await database.insert(`insert into clans (name, don_player_id) values ('Клуб', $1)`, [
    players.owner,
  ])
  tournament = await database.insert(
    `insert into tournaments (clan_id, name, start_time, max_players) values ($1, 'Вечерний', now(), 0)`,
    [club],
  )
  for (const [key, name, isMember] of [
    ['artyom', 'Артём  Ёлкин', false],
    ['stranger', 'Олег', false],
    ['member', 'Олег', true],
    ['big', 'АННА', false],
    ['anna', 'Анна', false],
    ['ivan 1', 'Иван', false],
    ['ivan 2', 'Иван', false],
    ['percent', 'Макс 100%', false],
  ] as const) {
    const id = await database.insert('insert into players (name) values ($1)', [name])
    known[key] = id
    if (isMember)
      await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, id])
  }
})
afterAll(() => kit.close())

it('knows whom a typed name means', async () => {
  // Nobody is "Макс 1%": were its % read as a LIKE wildcard, it would find "Макс 100%".
  const names = {
    'артем елкин': 'artyom',
    '3. АРТЁМ Ёлкин ': 'artyom',
    // The club's own before others; one who writes himself so before others; nobody of several.
    олег: 'member',
    Анна: 'anna',
    Иван: undefined,
    'Макс 1%': undefined,
    'макс 100%': 'percent',
  }
  const find = { p_tournament_id: tournament, p_names: Object.keys(names) }
  // Keys and values of an object come in the same order, so each place here answers the name at
  // the same place in p_names; undefined turns into null.
  const expected = Object.values(names).map((key) => (key ? known[key] : null))
  expect((await kit.clients.owner.rpc('find_named_players', find)).data).toEqual(expected)
  expect((await kit.clients.player.rpc('find_named_players', find)).data).toBeNull()

  // The last two mean one person, so the third is refused because of the second, within the same
  // call.
  const p_people = ['анна', ' 2) артем елкин', 'Артём Ёлкин'].map((name) => ({ name }))
  const { data } = await kit.clients.owner.rpc('register_players', { p_tournament_id: tournament, p_people })
  expect(data).toEqual([
    { player_id: expect.not.stringMatching(known.big ?? ''), error: null },
    { player_id: known.artyom, error: null },
    { player_id: known.artyom, error: 'Already registered' },
  ])
})

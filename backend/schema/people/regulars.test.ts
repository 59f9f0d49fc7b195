/*
 * Checks whom a typed name is taken for when a club enters people into a tournament. A real test
 * backend is first filled with regulars, some of whom also have an account under another name.
 * Each typed line is then parsed, looked up by the database and planned, and both the outcome and
 * the people found are compared. The last test adds a player to the shared club, so it has to stay
 * below the table, which expects one match for «Ким С.».
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { planNamedEntries } from '../../../src/tournament/seating/register/registration-lists.ts'
import { parseNameList } from '../../../src/tournament/seating/register/typed-people.ts'
import { startTestBackend } from '../../server/testing.ts'

const { clients, database, close } = await startTestBackend()
afterAll(close)

const club = await database.foundClub()

/** As the club has noted them, and what they call themselves since they signed up. */
const REGULARS = [
  ['Сергей Ким', 'Акула'],
  ['Вера Кац (должна 500)', 'Верочка'],
  ['Артём Ёлкин', 'Artyom'],
  ['Oleg Petrov', 'Олежка'],
  ['Зоя Цой', 'Зоя'],
  ['Зоя Лис'],
  ['Захар Цой'],
  ['Алексей Дым', 'Лёха Дым'],
  ['Инна Бор', 'Инна'],
  ['Саша 1'],
  ['Саша 2'],
  ['Cepгeй Гость'],
  ['Лев 🔥'],
] as const

/**
 * Somebody with an account is entered under the id from each of the two calls, both leading to the
 * club's name for him.
 */
const ids = new Map<string, string>()
beforeAll(async () => {
  for (const [nth, [name, nick]] of REGULARS.entries()) {
    // The club's record and the account share this address, while their names may differ, as with
    // «Сергей Ким» and «Акула».
    const email = `regular${nth}@mail.ru`
    const { data } = await clients.owner
      .rpc('add_club_player', { p_clan_id: club, p_person: { name, email } })
      .throwOnError()
    const { player_id } = data as { player_id: string }
    ids.set(player_id, name)
    if (!nick) continue
    const p_user_id = await database.insert(
      'insert into auth.users (email, email_confirmed_at) values ($1, now())',
      [email],
    )
    const made = await clients.service.rpc('create_player_safe', { p_name: nick, p_user_id }).throwOnError()
    ids.set((made.data.player as { id: string }).id, name)
  }
})

async function plan(text: string) {
  const people = parseNameList(text)
  // The lookup goes without remark and aside, but the planning below still gets them.
  const asked = people.map(({ remark, aside, ...person }) => person)
  const { data } = await clients.owner
    .rpc('find_players', { p_clan_id: club, p_people: asked })
    .throwOnError()
  return planNamedEntries(people, { found: data as never, registeredIds: [] })
}

it.each<[typed: string, outcome: string, ...meant: string[]]>([
  ['1. Ким Сергей', 'known player', 'Сергей Ким'],
  ['Sergey Kim', 'known player', 'Сергей Ким'],
  ['Вера Кац', 'known player', 'Вера Кац (должна 500)'],
  ['елкин артем', 'known player', 'Артём Ёлкин'],
  ['Олег Петров', 'known player', 'Oleg Petrov'],
  ['Сергей Гость', 'known player', 'Cepгeй Гость'],
  ['Лёха Дым', 'known player', 'Алексей Дым'],
  ['Инна', 'known player', 'Инна Бор'],
  ['Зоя', 'asked', 'Зоя Лис', 'Зоя Цой'],
  ['Sergey Kim sergey@mail.ru', 'asked', 'Сергей Ким'],
  ['Ким С.', 'asked', 'Сергей Ким'],
  ['Сергей Иванович Ким', 'asked', 'Сергей Ким'],
  ['Цой З.', 'asked', 'Захар Цой', 'Зоя Цой'],
  ['Саша', 'asked', 'Саша 1', 'Саша 2'],
  ['Лев', 'asked', 'Лев 🔥'],
  ['Ким Серёга', 'asked', 'Сергей Ким'],
  ['Александр 1', 'asked', 'Саша 1'],
  ['Лена Ким', 'new player'],
  ['Саша 3', 'new player'],
  ['Ким А.', 'new player'],
])('takes «%s» for a %s', async (typed, outcome, ...meant) => {
  const [line] = await plan(typed)
  // An id outside the map gives undefined and somebody found twice gives his name twice, so both
  // fail. The names are sorted, so a row must list them in that order: «Зоя Лис» before «Зоя Цой».
  expect([line?.outcome, ...(line?.found.map(({ id }) => ids.get(id)).sort() ?? [])]).toEqual([
    outcome,
    ...meant,
  ])
})

it('asks once whom a short name means, until somebody else may be meant or the answer is taken back', async () => {
  const p_tournament_id = await database.insert(
    `insert into tournaments (clan_id, name, start_time, status) values ($1, 'Вечер', now(), 'registration')`,
    [club],
  )
  const enter = async (person: object) => {
    const { data } = await clients.owner.rpc('register_players', {
      p_tournament_id,
      p_people: [person] as never,
    })
    return (data as { entry_id: string; error: string | null }[])[0]
  }
  const outcome = async () => (await plan('Ким С.'))[0]?.outcome
  expect((await enter({ name: 'Ким С.' }))?.error).toBe('Может быть, это игрок клуба. Выберите, кто это')
  // A map keeps the order of insertion, so the last match is the id that came with the account.
  const player_id = [...ids].findLast(([, name]) => name === 'Сергей Ким')?.[0]
  const entry = await enter({ name: 'Ким С.', player_id })
  expect(await outcome()).toBe('known player')
  const undone = { p_tournament_id, p_entry_ids: [String(entry?.entry_id)], p_status: 'registered' }
  await clients.owner.rpc('undo_entering', undone).throwOnError()
  expect(await outcome()).toBe('asked')
  // Answered anew, so that the last check depends on «Софья Ким», whom «Ким С.» fits too, and not
  // on the undoing above.
  await enter({ name: 'Ким С.', player_id })
  await clients.owner
    .rpc('add_club_player', { p_clan_id: club, p_person: { name: 'Софья Ким' } })
    .throwOnError()
  expect(await outcome()).toBe('asked')
})

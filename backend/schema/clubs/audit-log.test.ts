/*
 * Tests the audit log and its figures against one small club whose history is dated by hand. The
 * history is written once before both tests: two tournaments, a registration, a result and a
 * rating correction, which together yield seven log lines. Both tests only read, so they can share
 * it in any order.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend
let club: string

/** What happened last was late on the 14th of May in UTC, and early on the 15th in Moscow. */
beforeAll(async () => {
  kit = await startTestBackend()
  const { run, foundClub, insert } = kit.database
  club = await foundClub()
  // `at` is a UTC time on the 14th of May and serves as both start and end; creation is the same
  // moment for both tournaments.
  const add = (name: string, status: string, at: string) =>
    insert(
      `insert into tournaments (clan_id, name, status, start_time, created_at, started_at, finished_at)
       values ($1, $2, $3, now(), '2026-05-08T10:00Z', $4, $4)`,
      [club, name, status, `2026-05-14T${at}Z`],
    )
  const played = await add('Был', 'finished', '22:00')
  const running = await add('Идёт', 'running', '20:00')
  const person = await insert(`insert into players (name) values ('Артём')`)
  await run(
    `insert into tournament_registrations (tournament_id, player_id, created_at) values ($1, $2, '2026-05-14T19:00Z')`,
    [running, person],
  )
  await run(
    `insert into game_results (tournament_id, player_id, position, elo_change, created_at)
     values ($1, $2, 1, 5, '2026-05-14T22:01Z')`,
    [played, person],
  )
  await run(
    `insert into app.rating_corrections (player_id, clan_id, rating_before, rating_after, reason, created_at)
     values ($1, $2, 100, 350, 'Перенос', '2026-05-06T10:00Z')`,
    [person, club],
  )
})
afterAll(() => kit.close())

const read = async (p_sought = '', p_since = '2026-01-01', reader: 'owner' | 'player' = 'owner') => {
  const asked = kit.clients[reader].rpc('get_audit_log', { p_clan_id: club, p_since, p_sought })
  // The two creations happened at the same moment, so only the second order, by description, gives
  // them a fixed place.
  const { data } = await asked.order('happened_at', { ascending: false }).order('description')
  return data?.map(({ actor, description }) => `${actor}: ${description}`)
}

it('tells the staff what has happened from what it has left behind', async () => {
  const all = [
    'Система: Артём: место 1, ELO +5',
    'Директор: Завершён турнир «Был»',
    'Директор: Запущен турнир «Идёт»',
    'Артём: Артём зарегистрирован в «Идёт»',
    'Система: Создан турнир «Был»',
    'Система: Создан турнир «Идёт»',
    'Сотрудник: Артём: рейтинг исправлен на 350. Перенос',
  ]
  expect(await read()).toEqual(all)
  // Only the correction of the 6th drops out; the creations fall on the 8th itself and stay.
  expect(await read('', '2026-05-08')).toEqual(all.slice(0, 6))
  // Neither the capital letter nor the ё has to be typed to find the name.
  expect(await read('артем')).toEqual([all[0], all[3], all[6]])
  // This word stands only in the actor, so the search covers actors as well as descriptions.
  expect(await read('директор')).toEqual([all[1], all[2]])
  // A player gets an empty list, not an error: an error would leave no data, and `read` would
  // answer undefined.
  expect(await read('', '2026-01-01', 'player')).toEqual([])
})

it('counts it by the days of whoever asks', async () => {
  const since = { p_clan_id: club, p_since: '2026-01-01' }
  const count = async (p_zone: string) =>
    (await kit.clients.owner.rpc('get_audit_figures', { ...since, p_zone }).single()).data
  // The days are the 6th, 8th and 14th of May. The four actors are the system, the director, the
  // staff member and the player himself.
  expect(await count('UTC')).toMatchObject({
    total: 7,
    actors: 4,
    active_days: 3,
    categories: { tournament: 4, player: 1, rating: 2 },
  })
  // Moscow is three hours ahead, so 22:00 and 22:01 move to the 15th, while 19:00 and 20:00 stay
  // on the 14th: one day more.
  expect(await count('Europe/Moscow')).toMatchObject({ active_days: 4 })
})

import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const { clients, database, players, close } = await startTestBackend()
afterAll(close)

it('enters whom a name means, and a new player for a name that nobody has', async () => {
  const club = await database.foundClub()
  const tournament = await database.insert(
    `insert into tournaments (clan_id, name, start_time) values ($1, 'Вечерний', now())`,
    [club],
  )
  const artyom = await database.insert(`insert into players (clan_id, name) values ($1, 'Артём  Ёлкин')`, [
    club,
  ])
  const enter = async (people: { name: string; phone?: string }[]) =>
    (await clients.owner.rpc('register_players', { p_tournament_id: tournament, p_people: people })).data
  const entered = { player_id: expect.any(String), error: null }
  const known = { player_id: expect.any(String), error: 'Already registered' }
  expect(
    await enter([{ name: ' 2) артем елкин' }, { name: 'Артём Ёлкин' }, { name: 'Новый' }]),
  ).toMatchObject([
    { player_id: artyom, error: null },
    { player_id: artyom, error: 'Already registered' },
    entered,
  ])
  expect(
    await enter([
      { name: 'новый' },
      { name: 'Тёзка', phone: '79160000001' },
      { name: 'Тёзка', phone: '79160000002' },
      { name: 'Тёзка', phone: '79160000002' },
    ]),
  ).toMatchObject([known, entered, entered, known])
})

it('forgets a newcomer with the press that made him, unless he has something else by now', async () => {
  const club = await database.foundClub('Опечатки')
  const [friday = '', saturday = ''] = await Promise.all(
    ['Пятница', 'Суббота'].map((name) =>
      database.insert('insert into tournaments (clan_id, name, start_time) values ($1, $2, now())', [
        club,
        name,
      ]),
    ),
  )
  const enter = async (p_tournament_id: string, name: string, player_id?: string) => {
    const { data } = await clients.owner
      .rpc('register_players', {
        p_tournament_id,
        p_people: [player_id ? { player_id } : { name, phone: '+79160001122' }],
      })
      .throwOnError()
    const [entry] = data as { entry_id: string }[]
    return { p_tournament_id, p_entry_ids: [entry?.entry_id ?? ''] }
  }
  const undo = (entered: Awaited<ReturnType<typeof enter>>) =>
    clients.owner.rpc('undo_entering', entered).throwOnError()
  const known = async () =>
    (await database.run('select name from players where clan_id = $1', [club])).rows.length
  await undo(await enter(friday, 'Ивонов'))
  expect(await known()).toBe(0)
  const isMember = async () =>
    (
      await database.run('select from clan_members where clan_id = $1 and player_id = $2', [
        club,
        players.player,
      ])
    ).rows.length
  const guest = await enter(friday, 'Гость', players.player)
  expect(await isMember()).toBe(1)
  await undo(guest)
  expect(await isMember()).toBe(0)
  const first = await enter(friday, 'Иванов')
  await undo(await enter(saturday, 'Иванов'))
  expect(await known()).toBe(1)
  await enter(saturday, 'Иванов')
  await undo(first)
  expect(await known()).toBe(1)
})

it('notes somebody once who is entered in several tournaments at the same moment, with a club or without', async () => {
  for (const club of [await database.foundClub('Два зала'), null]) {
    const people = Array.from({ length: 60 }, (_, index) => ({ name: `Новичок ${index}` }))
    const evenings = await Promise.all(
      ['Главный', 'Вечерний', 'Ночной'].map((name) =>
        database.insert(
          `insert into tournaments (clan_id, name, start_time, max_players) values ($1, $2, now(), 60)`,
          [club, name],
        ),
      ),
    )
    await Promise.all(
      evenings.map((p_tournament_id) =>
        clients.admin.rpc('register_players', { p_tournament_id, p_people: people }).throwOnError(),
      ),
    )
    const noted = `select from players where clan_id is not distinct from $1 and name like 'Новичок %'`
    expect((await database.run(noted, [club])).rows, club ?? 'platform').toHaveLength(people.length)
  }
})

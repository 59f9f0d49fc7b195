/*
 * Checks how names and phones become entries: when register_players takes somebody for a known
 * player, makes a new one or leaves the choice to the director, and what undo_entering forgets
 * again. The tests call the procedures as signed-in clients and look at the answers or at the
 * tables behind them. Each test founds its own club, which keeps its names apart from those of the
 * others; the last one also runs without a club.
 */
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
  const enter = async (people: { name: string; phone?: string; is_checked?: boolean }[]) =>
    (await clients.owner.rpc('register_players', { p_tournament_id: tournament, p_people: people })).data
  const entered = { player_id: expect.any(String), error: null }
  const known = { player_id: expect.any(String), error: 'Already registered' }
  // The list number, the case, ё against е and the doubled space make no difference, so both
  // spellings mean the one player inserted above.
  expect(
    await enter([{ name: ' 2) артем елкин' }, { name: 'Артём Ёлкин' }, { name: 'Новый' }]),
  ).toMatchObject([
    { player_id: artyom, error: null },
    { player_id: artyom, error: 'Already registered' },
    entered,
  ])
  // Name and phone decide together: namesakes with different phones are two people, and the last
  // line repeats the one before it.
  expect(
    await enter([
      { name: 'новый' },
      { name: 'Тёзка', phone: '79160000001' },
      { name: 'Тёзка', phone: '79160000002' },
      { name: 'Тёзка', phone: '79160000002' },
    ]),
  ).toMatchObject([known, entered, entered, known])
  // His wife has his phone, and he may have another one by now: that is for the director to say, who has seen whom the club knows.
  const wife = { name: 'Ольга', phone: '79160000002' }
  const changed = { name: 'Тёзка', phone: '79160000003' }
  // `wife` matches a known player by phone but not by name, `changed` by name but not by phone.
  // Either half match enters nobody, hence the null id.
  const doubtful = { player_id: null, error: 'Может быть, это игрок клуба. Выберите, кто это' }
  expect(await enter([wife, changed])).toMatchObject([doubtful, doubtful])
  expect(await enter([{ ...wife, is_checked: true }])).toMatchObject([{ ...entered, name: 'Ольга' }])
  expect(await enter([{ ...wife, is_checked: true }])).toMatchObject([known])
})

it('forgets with an entry what the same press has noted, unless something else has come of it', async () => {
  const club = await database.foundClub('Опечатки')
  const [friday = '', saturday = ''] = await Promise.all(
    ['Пятница', 'Суббота'].map((name) =>
      database.insert('insert into tournaments (clan_id, name, start_time) values ($1, $2, now())', [
        club,
        name,
      ]),
    ),
  )
  const enter = async (p_tournament_id: string, person: Record<string, string>) => {
    const { data } = await clients.owner
      .rpc('register_players', { p_tournament_id, p_people: [person] })
      .throwOnError()
    const [entry] = data as { entry_id: string }[]
    // Returns just the arguments that undo_entering takes, so a result can be handed on as it is.
    return { p_tournament_id, p_entry_ids: [entry?.entry_id ?? ''] }
  }
  const undo = (entered: Awaited<ReturnType<typeof enter>>) =>
    clients.owner.rpc('undo_entering', entered).throwOnError()
  const noted = async () =>
    (
      await database.run(
        `select players.name, players.phone, card.phone as typed from clan_members as member
           join players on players.id = member.player_id
           left join club_contacts as card on (card.clan_id, card.player_id) = (member.clan_id, players.id)
         where member.clan_id = $1`,
        [club],
      )
    ).rows
  const countNoted = async () =>
    (await database.run('select from players where clan_id = $1', [club])).rows.length

  // Somebody mistyped, and somebody who had nothing to do with the club.
  await undo(await enter(friday, { name: 'Ивонов', phone: '+79160001122' }))
  await undo(await enter(friday, { player_id: players.player }))
  expect([await noted(), await countNoted()]).toEqual([[], 0])

  const first = await enter(friday, { name: 'Иванов', phone: '+79160001122' })
  const [ivanov] = await noted()
  // The phone is a namesake's.
  const { rows } = await database.run<{ id: string }>('select id from players where clan_id = $1', [club])
  // Entering the same player for Saturday with another phone changes what the club has noted, so
  // the undo has to bring the first phone back.
  const mistaken = await enter(saturday, { player_id: rows[0]?.id ?? '', phone: '+79169999999' })
  expect(await noted()).not.toEqual([ivanov])
  await undo(mistaken)
  expect(await noted()).toEqual([ivanov])
  await enter(saturday, { name: 'Иванов' })
  // The Saturday entry, made by the name alone, still rests on this player, so undoing Friday's
  // must not take him from the club.
  await undo(first)
  expect(await noted()).toEqual([ivanov])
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
    // The three calls carry the same 60 new names and run at once. Each name has to end as one
    // player: 60 rows, not 180.
    await Promise.all(
      evenings.map((p_tournament_id) =>
        clients.admin.rpc('register_players', { p_tournament_id, p_people: people }).throwOnError(),
      ),
    )
    // `=` with null is never true, so without `is not distinct from` the round without a club
    // would find no rows.
    const noted = `select from players where clan_id is not distinct from $1 and name like 'Новичок %'`
    expect((await database.run(noted, [club])).rows, club ?? 'platform').toHaveLength(people.length)
  }
})

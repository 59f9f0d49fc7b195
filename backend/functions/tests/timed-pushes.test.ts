/*
 * Tests the pushes that go out by the clock: one to a club's players in the morning of a
 * tournament and one to its head before the start. The tests hand the function an invented present
 * moment, mostly through send, then read and empty the outbox through sent, so that an expectation
 * covers just what went out since the last look. They share one club and run in order: later ones
 * rely on the start times and the records of sent pushes that earlier ones leave, and delete those
 * records where a push has to come again. The last test turns to pushes caused by people and the
 * club's switches.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'

let kit: TestBackend
let club: string

/** Of a day in Moscow, where a tournament begins at seven in the evening. */
const at = (time: string) => `2030-05-10T${time}:00+03:00`

beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  kit = await startTestBackend()
  club = await kit.database.foundClub('Полночь')
  await kit.clients.player.rpc('join_club', { p_clan_id: club })
  const announced_at = '2030-05-01T12:00Z'
  const plain = {
    clan_id: club,
    start_time: at('19:00'),
    is_published: true,
    status: 'scheduled',
    announced_at,
  }
  // The rows have different keys, and with defaultToNull off a key that a row lacks takes its
  // column's default instead of null.
  await kit.clients.service
    .from('tournaments')
    .insert(
      [
        { ...plain, name: 'Вечерний' },
        { ...plain, name: 'Отменён', status: 'cancelled' },
        { ...plain, name: 'Черновик', is_published: false },
        { ...plain, name: 'В архиве', is_archived: true },
        { ...plain, name: 'Поздний', created_at: at('18:30') },
        // Its players have just heard of it, or will in a moment.
        { ...plain, name: 'Опубликован в тот же день', announced_at: at('18:30') },
        { ...plain, name: 'Опубликован сейчас', announced_at: null },
        { ...plain, name: 'Дневной', start_time: '2030-05-10T15:00+10:00', time_zone: 'Asia/Vladivostok' },
        { ...plain, name: 'Завтра', start_time: '2030-05-11T19:00:00+03:00' },
      ] as never,
      { defaultToNull: false },
    )
    .throwOnError()
})
afterAll(() => kit.close())

const send = (time: string, client: TestClient = kit.clients.service) =>
  client.functions.invoke('send-timed-pushes', { body: { now: at(time) } })

/** What went out since the last look. */
async function sent() {
  const { rows } = await kit.database.run<{ recipient: string; body: string }>(
    'delete from outbox returning recipient, body',
  )
  return rows.map(({ recipient, body }) => [recipient.split(' ').sort(), body])
}

it('tells the players in the morning of the place and the head before the start, once', async () => {
  const { owner, player } = kit.players
  const players = [[player], '«Вечерний» начнётся в 19:00. Не пропустите!']
  const head = [[owner], '«Вечерний» начнётся через 60 минут']
  const inVladivostok = [[player], '«Дневной» начнётся в 15:00 (Владивосток). Не пропустите!']
  // The morning push is due at 10:00 in the tournament's own zone: for «Дневной» that is 03:00 in
  // Moscow, and its start at 15:00 in Vladivostok is 08:00 there. «Поздний» was entered at 18:30,
  // after its reminder would have been due at 18:00, so 18:45 stays silent.
  const day = {
    '02:59': [],
    '03:00': [inVladivostok],
    '09:59': [],
    '10:00': [players],
    '10:01': [],
    '17:59': [],
    '18:00': [head],
    '18:45': [],
    '19:00': [],
  }
  for (const [time, expected] of Object.entries(day)) {
    // Two servers, or one that was started anew, may ask at the same time.
    await Promise.all([send(time), send(time)])
    expect([time, await sent()]).toEqual([time, expected])
  }
})

it('reminds the head again when it begins later', async () => {
  const move = (time: string) =>
    kit.database.run(`update tournaments set start_time = $1 where name = 'Вечерний'`, [at(time)])
  await move('21:00')
  await send('19:59')
  expect(await sent()).toEqual([])
  await send('20:00')
  expect(await sent()).toEqual([[[kit.players.owner], '«Вечерний» начнётся через 60 минут']])
  // With the old start back, 18:30 lies within the last hour, but the head was already told of
  // 19:00 at 18:00.
  await move('19:00')
  await send('18:30')
  expect(await sent()).toEqual([])
})

it('sends what was under way when the server ended, once more', async () => {
  await kit.database.run('delete from sent_timed_pushes')
  // Taking the pushes without sending them leaves them as a server would that ended in between.
  // They are still held at 10:02, go out at 10:04, and by 10:08 are done.
  await kit.clients.service.rpc('take_timed_pushes', { p_now: at('10:00') }).throwOnError()
  for (const [time, count] of Object.entries({ '10:02': 0, '10:04': 1, '10:08': 0 })) {
    await send(time)
    expect([time, (await sent()).length]).toEqual([time, count])
  }
})

it('forgets no club over all that is due in the same minute', async () => {
  const { database, players } = kit
  const strangers = await database.foundClub('Чужой')
  await database.run('insert into club_pushes (clan_id, tournament_gameday) values ($1, false)', [strangers])
  // 1100 reminders are due at 11:00Z and one at 11:01Z, all met by one call at 11:01Z. With the
  // morning push for «Последний», which is still owed at 14:01 in Moscow, that makes 1102.
  await database.run(
    `insert into tournaments (clan_id, name, start_time, is_published, announced_at)
       select $1::uuid, 'Ранний', timestamptz '2030-06-01T12:00Z', true, now() from generate_series(1, 1100)
       union all select $2, 'Последний', '2030-06-01T12:01Z', true, now()`,
    [strangers, club],
  )
  const { data } = await kit.clients.service.functions.invoke('send-timed-pushes', {
    body: { now: '2030-06-01T11:01Z' },
  })
  const told = await sent()
  expect([data.sent, told.length]).toEqual([1102, 1102])
  expect(told).toContainEqual([[players.owner], '«Последний» начнётся через 60 минут'])
})

it('follows the owner of the club, and nobody else', async () => {
  const { owner, player, service } = kit.clients
  const words = { tournament_gameday_title: 'Ждём', tournament_gameday_body: '{name}!' }
  const chosen = { clan_id: club, reminder_minutes: 15, ...words }
  const choose = (client: TestClient) => client.from('club_pushes').upsert(chosen)
  expect((await choose(player)).error).not.toBeNull()
  await choose(owner).throwOnError()
  expect((await player.from('club_pushes').select()).data).toEqual([])

  // Without its record the morning push is owed again, and goes out even at 18:40. The head's
  // isn't due yet: 15 minutes before 19:00 is 18:45.
  await service.from('sent_timed_pushes').delete().eq('day', '2030-05-10')
  await send('18:40')
  expect(await sent()).toEqual([[[kit.players.player], 'Вечерний!']])
  await owner.from('club_pushes').update({ tournament_reminder: false }).eq('clan_id', club)
  await send('18:50')
  expect(await sent()).toEqual([])
  expect((await send('18:50', owner)).response?.status).toBe(403)
})

it('sends nothing that the club has switched off, whoever causes it', async () => {
  const { owner, player } = kit.players
  const tournament = await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time) values ($1, 'Турбо', now())`,
    [club],
  )
  await kit.database.run('insert into tournament_registrations (tournament_id, player_id) values ($1, $2)', [
    tournament,
    player,
  ])
  await kit.database.run(
    `insert into club_staff (clan_id, player_id, role, is_active, accepted_at) values ($1, $2, 'vovivudu', true, now())`,
    [club, kit.players.staff],
  )
  const [head, member, director] = await Promise.all([
    kit.signIn('owner'),
    kit.signIn('player'),
    kit.signIn('staff'),
  ])
  const push = (event: string, playerIds: string[]) => ({
    title: event,
    body: event,
    playerIds,
    data: { event },
  })
  // Four calls leave three rows at most, because the owner gets no push for what he did himself.
  // Reading deletes them, so each round starts empty.
  const tellAll = async () => {
    const tell = (client: TestClient, body: object) =>
      client.functions.invoke('send-push-notification', { body })
    await tell(member, push('new_registration', [owner]))
    // Whoever presses it himself knows.
    await tell(head, { clubId: club, ...push('player_eliminated', [owner]) })
    await tell(director, { clubId: club, ...push('player_eliminated', [owner]) })
    await tell(head, { clubId: club, ...push('manual', [player]) })
    const { rows } = await kit.database.run<{ event: string }>(
      "delete from outbox returning data ->> 'event' as event",
    )
    return rows.map(({ event }) => event)
  }
  const set = (switches: object) =>
    head.from('club_pushes').update(switches).eq('clan_id', club).throwOnError()

  expect(await tellAll()).toEqual(['new_registration', 'player_eliminated', 'manual'])
  await set({ new_registration: false })
  expect(await tellAll()).toEqual(['player_eliminated', 'manual'])
  // These two switches silence the automatic events for head and players; a manual push passes
  // both.
  await set({ tells_head: false, tells_players: false })
  expect(await tellAll()).toEqual(['manual'])
})

/*
 * Runs the timed push function at chosen minutes of one day and compares what lands in the outbox
 * table with what should go out. The setup seeds one club with six tournaments, of which only the
 * first may lead to a push that day. The second test relies on the same club and has to clear the
 * records the first one left, so the order of the tests matters.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { startTestBackend, type TestBackend, type TestClient } from '../server/testing.ts'

let kit: TestBackend
let club: string

/** Of a day in Moscow, where a tournament begins at seven in the evening. */
const at = (time: string) => `2030-05-10T${time}:00+03:00`

beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  kit = await startTestBackend()
  club = await kit.database.foundClub('Полночь')
  await kit.clients.player.rpc('join_club', { p_clan_id: club })
  const plain = { clan_id: club, start_time: at('19:00'), is_published: true, status: 'scheduled' }
  // The rows have different keys, so defaultToNull is off: a missing column then takes its
  // database default instead of null.
  await kit.clients.service
    .from('tournaments')
    .insert(
      [
        { ...plain, name: 'Вечерний' },
        { ...plain, name: 'Отменён', status: 'cancelled' },
        { ...plain, name: 'Черновик', is_published: false },
        { ...plain, name: 'В архиве', is_archived: true },
        { ...plain, name: 'Поздний', created_at: at('18:30') },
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
  // One push may name several recipients, separated by spaces; sorting them keeps the comparison
  // independent of their order.
  return rows.map(({ recipient, body }) => [recipient.split(' ').sort(), body])
}

it('tells the players in the morning and the head before the start, once', async () => {
  const { owner, player } = kit.players
  const players = [[player], '«Вечерний» начнётся в 19:00. Не пропустите!']
  const head = [[owner], '«Вечерний» начнётся через 60 минут']
  // With a start at 19:00 and 60 minutes' notice the head's turn is 18:00. The tournament created
  // at 18:30 missed both turns, so 18:45 stays empty.
  const day = {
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
    // The time stands on both sides so that a failure shows the minute it happened at.
    expect([time, await sent()]).toEqual([time, expected])
  }
})

it('follows the owner of the club, and nobody else', async () => {
  const { owner, player, service } = kit.clients
  const chosen = { clan_id: club, reminder_minutes: 15, gameday_title: 'Ждём', gameday_body: '{name}!' }
  const choose = (client: TestClient) => client.from('club_timed_pushes').upsert(chosen)
  expect((await choose(player)).error).not.toBeNull()
  await choose(owner).throwOnError()
  // Reading is no error for a player, unlike writing: he simply gets no rows.
  expect((await player.from('club_timed_pushes').select()).data).toEqual([])

  await service.from('sent_timed_pushes').delete().eq('day', '2030-05-10')
  // With 15 minutes' notice the head's turn is 18:45, so at 18:40 only the players' push is due,
  // in the owner's words.
  await send('18:40')
  expect(await sent()).toEqual([[[kit.players.player], 'Вечерний!']])
  await owner.from('club_timed_pushes').update({ reminds_head: false }).eq('clan_id', club)
  // By now 18:45 has passed, so only the switched-off reminder keeps the outbox empty.
  await send('18:50')
  expect(await sent()).toEqual([])
  expect((await send('18:50', owner)).response?.status).toBe(403)
})

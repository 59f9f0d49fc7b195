/*
 * Plays lists of changes through send_waiting_changes against a started test backend, checks one
 * outcome per change and then reads the entries to see what was really done. A change is an object
 * with its own id, an action and a payload; sending the same object again repeats the id, which
 * tells a repeat from a new wish. Both tests share the backend in kit but make a tournament each.
 * The steps inside a test build on one another, so their order matters.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, beforeAll, expect, it } from 'vitest'
import type { Json } from '../../../src/core/backend/database.types.ts'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'

let kit: TestBackend

beforeAll(async () => {
  kit = await startTestBackend()
})
afterAll(() => kit.close())

it('does what waited on a device in its order and once; a refusal undoes nothing else', async () => {
  const { admin, player } = kit.clients
  const start_time = '2030-05-01T19:00:00Z'
  const { data } = await admin
    .from('tournaments')
    .insert({ name: 'Без связи', start_time, status: 'running' })
    .select()
  const p_tournament_id = data?.[0]?.id ?? ''
  await admin.rpc('register_players', {
    p_tournament_id,
    p_people: [{ name: 'Анна' }, { name: 'Борис' }, { name: 'Вера' }],
  })
  const readEntries = async () =>
    (
      await admin
        .from('tournament_registrations')
        .select('*')
        .eq('tournament_id', p_tournament_id)
        .order('created_at')
    ).data ?? []
  // The names fit the rows only because the entries come back by created_at in the order of
  // p_people.
  const [anna, boris, vera] = await readEntries()

  const change = (action: string, payload: object) => ({
    id: randomUUID(),
    action,
    payload: { p_tournament_id, ...payload },
  })
  // What the device believed and what it wants instead. On the second sending Anna is already
  // eliminated and "registered" is long past, yet the outcome must be null again, so it has to
  // come from the id and not from a new comparison.
  const comes = { seen: { status: 'registered' }, changes: { status: 'playing' } }
  const changes = [
    change('change_entries', {
      p_changes: [anna, boris, vera].map((entry) => ({ id: entry?.id, ...comes })),
    }),
    change('eliminate_player', { p_player_id: anna?.player_id, p_gone_at: '2030-05-01T20:00:00Z' }),
    change('eliminate_player', { p_player_id: anna?.player_id }),
    change('move_player_seat', { p_player_id: boris?.player_id, p_seat_number: 4, p_from_seat: 0 }),
    // Takes no key, so it could be done twice.
    change('delete_tournament_safe', {}),
  ]
  const outcomes = async (client = admin, sent: object[] = changes) => {
    const { data } = await client.rpc('send_waiting_changes', { p_changes: sent as Json })
    return data?.map(({ message }) => message)
  }
  // The four known actions are refused for lack of rights, the fifth because there is no such
  // action. These refusals must not stick to the ids: the admin sends the very same ones next and
  // gets other outcomes.
  expect(await outcomes(player)).toEqual(
    Array(4).fill('Недостаточно прав для управления турниром').concat('Такого действия больше нет'),
  )
  // null means no message, so the change was done. Anna's second elimination has an id of its own
  // and is refused, yet Boris still gets his seat after it.
  const expected = [null, null, 'Игрок уже выбыл', null, 'Такого действия больше нет']
  expect(await outcomes()).toEqual(expected)
  expect(await outcomes()).toEqual(expected)
  expect(await readEntries()).toMatchObject([
    { status: 'eliminated', final_position: 3 },
    { seat_number: 4 },
    { status: 'playing' },
  ])
  // Another device had sold her a re-entry before.
  const sold = { seen: { status: 'playing', reentries: 0 }, changes: { reentries: 1 }, gained: 500 }
  const sale = change('change_entries', { p_changes: [{ id: anna?.id, ...sold, made_at: anna?.created_at }] })
  // slice(3, 4) is Boris's seat change alone; behind a refused sale it still gets its old answer.
  expect(await outcomes(admin, [sale, ...changes.slice(3, 4)])).toEqual([
    expect.stringContaining('Анна: re-entry продан'),
    null,
  ])
  // A long evening goes in parts: the device sends again whatever has no answer.
  expect(await outcomes(admin, Array(150).fill(changes[2]))).toEqual(Array(100).fill('Игрок уже выбыл'))
  // What was done here under a key says nothing about another tournament.
  const other = await admin.from('tournaments').insert({ name: 'Другой', start_time }).select('id').single()
  // The id of changes[0] stays and only the tournament differs, so the null known for that id must
  // not be given out again.
  const payload = { ...changes[0]?.payload, p_tournament_id: other.data?.id }
  expect(await outcomes(admin, [{ ...changes[0], payload }])).toEqual(['Другой директор успел раньше'])
  await kit.database.run('delete from tournaments where id = $1', [p_tournament_id])
  expect(await outcomes(kit.clients.owner, changes.slice(0, 2))).toEqual(Array(2).fill('Турнир удалён'))
  // 42501 is PostgreSQL's insufficient_privilege. The list is empty, so it is the call itself that
  // a visitor is denied.
  expect((await kit.clients.visitor.rpc('send_waiting_changes', { p_changes: [] })).error?.code).toBe('42501')
})

it('leaves out what was taken back before it was sent, and undoes nobody else’s deed in its place', async () => {
  const { admin } = kit.clients
  const { data } = await admin
    .from('tournaments')
    .insert({ name: 'Оговорки', start_time: '2030-05-01T19:00:00Z', status: 'running' })
    .select()
  const p_tournament_id = data?.[0]?.id ?? ''
  const names = ['Анна', 'Борис', 'Вера']
  await admin.rpc('register_players', {
    p_tournament_id,
    p_people: names.map((name) => ({ name, is_playing: true })),
  })
  const readEntries = async () =>
    (
      await admin
        .from('tournament_registrations')
        .select('player_id, status, was_out_at')
        .eq('tournament_id', p_tournament_id)
        .order('created_at')
    ).data ?? []
  const [anna, boris, vera] = (await readEntries()).map(({ player_id }) => player_id)
  const change = (action: string, p_player_id?: string, more: object = {}) => ({
    id: randomUUID(),
    action,
    payload: { p_tournament_id, p_player_id },
    ...more,
  })
  // Gives the message where there is one and the answer otherwise, so null here means that neither
  // came.
  const send = async (...changes: object[]) =>
    (await admin.rpc('send_waiting_changes', { p_changes: changes as Json })).data?.map(
      ({ message, answer }) => message ?? answer,
    )
  const putOut = (player?: string) => {
    const out = change('eliminate_player', player)
    return { out, back: change('restore_player', player, { undoes: out }) }
  }
  const slip = putOut(anna)
  const overtaken = putOut(boris)
  // Boris goes out by a direct call first. So overtaken.out is refused, and overtaken.back must
  // leave him out, as it was not its own deed that put him there.
  await admin.rpc('eliminate_player', { p_tournament_id, p_player_id: boris ?? '' })
  const isTakenBack = { is_taken_back: true }
  expect(await send({ ...slip.out, ...isTakenBack }, slip.back, overtaken.out, overtaken.back)).toEqual([
    null,
    null,
    'Игрок уже выбыл',
    null,
  ])
  // The desk has sold somebody an add-on since, who may still be playing.
  const late = putOut(vera)
  // Changes the payload in place: late.back holds the same object under undoes, so both go on
  // telling the same story.
  Object.assign(late.out.payload, { p_additional_sets: -1 })
  expect(await send(late.out, late.back)).toEqual([
    expect.stringContaining('Вера: игрок исключён'),
    expect.any(Number),
  ])
  // This one had arrived, though its answer was lost.
  const arrived = putOut(vera)
  expect(await send(arrived.out)).toEqual([2])
  // The mark comes too late for a change that was already done: it must answer 2 as before, and
  // the restoring behind it must really happen.
  expect(await send({ ...arrived.out, ...isTakenBack }, arrived.back)).toEqual([2, expect.any(Number)])
  // was_out_at tells the two who are playing apart: Anna's elimination never took place, while
  // Vera was out and came back.
  expect(await readEntries()).toMatchObject([
    { status: 'playing', was_out_at: null },
    { status: 'eliminated' },
    { status: 'playing', was_out_at: expect.any(String) },
  ])
})

import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const { clients, players, database, close } = await startTestBackend()
afterAll(close)

const forget = () => clients.service.rpc('forget_old').throwOnError()
const namesIn = async (table: string, name: string) =>
  (await database.run<{ name: string }>(`select ${name} as name from ${table} order by 1`)).rows.map(
    (row) => row.name,
  )

it('forgets hands only after the time that the operator sets, with the table and the names that stood there for them alone', async () => {
  const gone = await database.insert(`insert into players (name) values ('Ушедший')`)
  const addTable = (name: string, closed: string | null) =>
    database.insert('insert into poker_tables (name, closed_at) values ($1, $2)', [name, closed])
  const tables = { open: await addTable('Открытый', null), closed: await addTable('Закрытый', '2020-01-01') }
  const addHand = async (table: string, age: string, winner: string) => {
    const hand = await database.insert(
      `insert into poker_hands (table_id, created_at, completed_at, rake, pot)
        values ($1, now() - $2::interval, now() - $2::interval, 5, $3)`,
      [table, age, Number.parseInt(age, 10)],
    )
    await database.run(
      `insert into poker_hand_players (hand_id, player_id, seat_number, stack_start, stack_end)
        values ($1, $2, 0, 100, 95)`,
      [hand, winner],
    )
  }
  await addHand(tables.closed, '400 days', gone)
  await addHand(tables.open, '390 days', players.player)
  await addHand(tables.open, '380 days', players.player)
  await database.run('delete from players where id = $1', [gone])
  const before = await database.run('select rake from app.poker_books')

  await forget()
  expect(await namesIn('poker_hands', 'pot')).toEqual([380, 390, 400])
  const forgetHands = () => clients.service.rpc('forget_hands', { p_days: 365 }).throwOnError()
  await forgetHands()
  // By its last hand a paused table knows that it has dealt before.
  expect(await namesIn('poker_hands', 'pot')).toEqual([380])
  expect(await namesIn('poker_tables', 'name')).toEqual(['Открытый'])
  expect(await namesIn('departed_players', 'name')).toEqual([])
  expect(await namesIn('poker_hand_players', 'stack_end')).toEqual([95])
  expect((await database.run('select rake from app.poker_books')).rows).toEqual(before.rows)

  await addHand(tables.open, '360 days', players.player)
  await forgetHands()
  expect(await namesIn('poker_hands', 'pot')).toEqual([360])
})

it('forgets messages without a sender after a week, and what only machines read sooner or later', async () => {
  const ages = ['61 days', '8 days', '23 hours', '9 minutes']
  const notes = [
    ['outbox', 'created_at, kind, recipient, body', `'sms', '+7', 'Код'`, 2],
    ['phone_codes', 'sent_at, phone, code_hash', `age, ''`, 2],
    ['live_changes', 'at, subject', `'tournaments:all'`, 1],
    ['app.done_changes', 'done_at, key', 'gen_random_uuid()', 3],
  ] as const
  for (const [table, columns, values] of notes) {
    await database.run(`delete from ${table}`)
    await database.run(
      `insert into ${table} (${columns}) select now() - age::interval, ${values} from unnest($1::text[]) as age`,
      [ages],
    )
  }
  await database.run(
    `insert into platform.followed_changes values ('live_changes'::regclass, 'DELETE', now() + interval '1 hour')`,
  )
  await forget()
  for (const [table, , , left] of notes) expect(await namesIn(table, '1'), table).toHaveLength(left)
  // Nobody is told of that, whatever he follows.
  expect(await namesIn('platform.changes', 'kind')).not.toContain('DELETE')
})

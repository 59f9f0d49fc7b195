/*
 * Tests what the procedures forget_old and forget_hands delete and what they must leave. One
 * backend is started for the whole file, and the tests write into the same database one after
 * another. Each writes rows dated back from now(), runs the clean-up as the service client, and
 * reads through namesIn what is left. Because rows outlive the test that wrote them, the later
 * tests empty their tables first or narrow their queries to rows of their own.
 */
import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

const { clients, players, database, close } = await startTestBackend()
afterAll(close)

const forget = () => clients.service.rpc('forget_old').throwOnError()
/**
 * Both arguments become part of the SQL as they are, so a caller can pass '1' to get one item for
 * each row, or a table together with its where clause. Sorting by the only column gives the lists
 * a fixed order to compare.
 */
const namesIn = async (table: string, name: string) =>
  (await database.run<{ name: string }>(`select ${name} as name from ${table} order by 1`)).rows.map(
    (row) => row.name,
  )

it('forgets hands only after the time that the operator sets, with the table and the names that stood there for them alone', async () => {
  const gone = await database.insert(`insert into players (name) values ('Ушедший')`)
  const addTable = (name: string, closed: string | null) =>
    database.insert('insert into poker_tables (name, closed_at) values ($1, $2)', [name, closed])
  const tables = { open: await addTable('Открытый', null), closed: await addTable('Закрытый', '2020-01-01') }
  // The pot holds the age in days, as parseInt makes 400 of '400 days', so the pots that are left
  // say which hands they belong to.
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
  // Read once all the hands are in, so that the comparison below shows whether deleting them
  // changed the books.
  const before = await database.run('select rake from app.poker_books')

  // The general clean-up leaves hands alone, even one of 400 days. They go only when forget_hands
  // is called with a number of days.
  await forget()
  expect(await namesIn('poker_hands', 'pot')).toEqual([380, 390, 400])
  const forgetHands = () => clients.service.rpc('forget_hands', { p_days: 365 }).throwOnError()
  await forgetHands()
  // By its last hand a paused table knows that it has dealt before.
  expect(await namesIn('poker_hands', 'pot')).toEqual([380])
  // The closed table had no hand but the one of 400 days and goes with it, while the open one
  // keeps its hand of 380 days and so stays.
  expect(await namesIn('poker_tables', 'name')).toEqual(['Открытый'])
  expect(await namesIn('departed_players', 'name')).toEqual([])
  expect(await namesIn('poker_hand_players', 'stack_end')).toEqual([95])
  expect((await database.run('select rake from app.poker_books')).rows).toEqual(before.rows)

  // This hand is within the 365 days and becomes the newest of its table, so the one of 380 days
  // loses what has kept it until now.
  await addHand(tables.open, '360 days', players.player)
  await forgetHands()
  expect(await namesIn('poker_hands', 'pot')).toEqual([360])
})

it('forgets messages without a sender after a week, and what only machines read sooner or later', async () => {
  const ages = ['61 days', '8 days', '23 hours', '9 minutes']
  // Table, columns with the time first, values for the other columns, and how many of the four
  // ages must be left. In outbox that is 2: 23 hours and 9 minutes lie within the week, 8 and 61
  // days don't.
  const notes = [
    ['outbox', 'created_at, kind, recipient, body', `'sms', '+7', 'Код'`, 2],
    ['phone_codes', 'sent_at, phone, code_hash', `age, ''`, 2],
    ['live_changes', 'at, subject', `'tournaments:all'`, 1],
    ['app.done_changes', 'done_at, key', 'gen_random_uuid()', 3],
    ['app.done_requests', 'done_at, key', 'gen_random_uuid()', 1],
  ] as const
  for (const [table, columns, values] of notes) {
    await database.run(`delete from ${table}`)
    await database.run(
      `insert into ${table} (${columns}) select now() - age::interval, ${values} from unnest($1::text[]) as age`,
      [ages],
    )
  }
  // The clean-up deletes rows of live_changes itself, so this makes deletions there something that
  // is followed while it runs.
  await database.run(
    `insert into platform.followed_changes values ('live_changes'::regclass, 'DELETE', now() + interval '1 hour')`,
  )
  await forget()
  for (const [table, , , left] of notes) expect(await namesIn(table, '1'), table).toHaveLength(left)
  // Nobody is told of that, whatever he follows.
  expect(await namesIn('platform.changes', 'kind')).not.toContain('DELETE')
})

it('forgets guests and unconfirmed accounts that did nothing for a month, and nobody else', async () => {
  const club = await database.foundClub()
  const visits = { long: '5 weeks', lately: '3 days' }
  async function signUp(
    name: string,
    email: string | null,
    visit = visits.long,
    confirmed: string | null = null,
  ) {
    const account = await database.insert(
      `insert into auth.users (email, email_confirmed_at, created_at) values ($1, $2, now() - interval '2 months')`,
      [email, confirmed],
    )
    const session = await database.insert('insert into auth.sessions (user_id) values ($1)', [account])
    await database.run(
      'insert into auth.refresh_tokens (token_hash, session_id, created_at) values ($1, $2, now() - $3::interval)',
      [name, session, visit],
    )
    const player = await database.insert(
      'insert into players (name, user_id, created_by) values ($1, $2, $2)',
      [name, account],
    )
    return { account, player }
  }
  await signUp('Гость', null)
  await signUp('Без письма', 'nobody@test.local')
  // This account has no player, so the list of names below can't show whether it went. The count
  // of old accounts can.
  await database.insert(`insert into auth.users (created_at) values (now() - interval '2 months')`)
  await signUp('Подтвердил', 'somebody@test.local', visits.long, '2020-01-01')
  await signUp('Заходит', null, visits.lately)
  const rich = await signUp('С алмазами', null)
  const gift = { p_player_id: rich.player, p_amount: 500, p_type: 'bonus' }
  expect((await clients.admin.rpc('admin_diamond_transaction', gift)).error).toBeNull()
  const member = await signUp('В клубе', 'member@test.local')
  await database.run('insert into clan_members (clan_id, player_id) values ($1, $2)', [club, member.player])
  const sender = await signUp('С фото', null)
  await database.run(
    `insert into storage.objects (bucket_id, name, version, owner_id, metadata) values ('gallery', '1', '1', $1, '{}')`,
    [sender.account],
  )
  // In the order in which namesIn sorts them. Each has one thing that keeps it: a club, a recent
  // visit, a confirmed address, diamonds or a stored file.
  const stay = ['В клубе', 'Заходит', 'Подтвердил', 'С алмазами', 'С фото']
  const before = await database.run('select id from app.former_ids')

  await forget()
  const known = `players where created_at > now() - interval '1 hour' and user_id is not null and created_by is not null`
  expect(await namesIn(known, 'name')).toEqual(stay)
  expect(await namesIn(`auth.users where created_at < now() - interval '1 month'`, '1')).toHaveLength(
    stay.length,
  )
  expect((await database.run('select id from app.former_ids')).rows).toEqual(before.rows)
})

it('signs out devices that nobody has used for a year, if their accounts can be opened again', async () => {
  const open = async (email: string | null, used: string) => {
    const account = await database.insert(
      'insert into auth.users (email, email_confirmed_at) values ($1, now())',
      [email],
    )
    // The first eight digits are overwritten with f, by which the last query finds these sessions
    // alone. All are two years old, so what differs between them is when their token was made and
    // whether the account has an address.
    const session = await database.insert(
      `insert into auth.sessions (id, user_id, created_at)
        values (overlay(gen_random_uuid()::text placing 'ffffffff' from 1)::uuid, $1, now() - interval '2 years')`,
      [account],
    )
    await database.run(
      'insert into auth.refresh_tokens (token_hash, session_id, created_at) values ($1::text, $1::uuid, now() - $2::interval)',
      [session, used],
    )
    return session
  }
  await open('long.ago@test.local', '13 months')
  // Without an address nobody could sign in to the account again, so its session stays after 13
  // months, where the one with an address goes.
  const left = [await open('lately@test.local', '11 months'), await open(null, '13 months')]
  await forget()
  expect((await namesIn(`auth.sessions where id::text like 'ffffffff%'`, 'id')).toSorted()).toEqual(
    left.toSorted(),
  )
})

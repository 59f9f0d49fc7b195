/*
 * Checks in a test database which ways of signing in an account lists, which of them may be
 * dropped and when, and who hears of it. Tests make an account through signUp or byTelegram, set
 * stored dates back with pass instead of waiting, and reach the SQL functions through call, which
 * runs them as the account itself. One database and the counter people serve all the tests. The
 * test that rebuilds the auth tables stands last because whatever ran after it would meet the
 * changed tables.
 */
import { afterAll, expect, it } from 'vitest'
import { startTestBackend } from '../../server/testing.ts'

// Somebody holds Anna's unlocked phone, on which she is signed in. She still has what her account opens by.

const { database, close } = await startTestBackend()
afterAll(close)

/**
 * Raised by byTelegram for each account. Tests read it again for their own addresses, so the first
 * one pairs telegram_1 with thief1 and nothing collides in the shared database.
 */
let people = 0

/**
 * Stores the account and a player linked to it, and returns the account's id. An address that ends
 * in .invalid reaches nobody, so the player then gets null as his contact.
 */
async function signUp(email: string) {
  const account = await database.insert(
    `insert into auth.users (email, email_confirmed_at, encrypted_password) values ($1, now(), 'hers')`,
    [email],
  )
  await database.run(`insert into players (name, email, user_id) values ('Анна', $1, $2)`, [
    email.endsWith('.invalid') ? null : email,
    account,
  ])
  return account
}

const byTelegram = async () => {
  const address = `telegram_${++people}@accounts.tavrello.invalid`
  return { address, account: await signUp(address) }
}

/** Signed in for so many days. */
async function call<T>(account: string, sql: string, values: unknown[] = [], days = 0) {
  // The age of the sign-in belongs to the session, so each call stores a new one: 0 days is
  // somebody who has just signed in, 90 a phone that has been signed in for long.
  const session = await database.insert(
    'insert into auth.sessions (user_id, created_at) values ($1, now() - make_interval(days => $2))',
    [account, days],
  )
  // Without this role and these claims the statement would run as the test's own database user,
  // and the functions could not tell whose account and which session is asking.
  const caller = { role: 'authenticated', claims: { sub: account, session_id: session } } as const
  return (await database.transaction((run) => run<T>(sql, values), caller)).rows
}

const drop = (account: string, way: string, days = 0) =>
  call(account, 'select drop_sign_in_way($1)', [way], days)

const waysOf = async (account: string) =>
  (await call<{ address: string; can_go: boolean }>(account, 'select * from get_sign_in_ways()')).map(
    ({ address, can_go }) => [address, can_go],
  )

/**
 * Sets both dates back in one statement; PostgreSQL carries out the update inside "with" although
 * nothing reads it. There is no condition, so accounts of earlier tests age as well.
 */
const pass = (days: number) =>
  database.run(
    `with former as (update app.former_addresses set since = since - make_interval(days => $1))
     update profiles set email_since = email_since - make_interval(days => $1)`,
    [days],
  )

/**
 * Writes to the table directly, past the functions under test. The password is set too, so that a
 * later check can see it emptied.
 */
const addEmail = (account: string, email: string) =>
  database.run(`update auth.users set email = $1, encrypted_password = 'another' where id = $2`, [
    email,
    account,
  ])

it('keeps the way that was there before, which is told of the new one and can remove it at once', async () => {
  const { address, account } = await byTelegram()
  // The first address is now 100 days old while the one added next is new, which decides who may
  // remove whom.
  await pass(100)
  const email = `thief${people}@mail.ru`
  await addEmail(account, email)
  expect(await waysOf(account)).toEqual([
    [email, true],
    [address, false],
  ])
  await expect(drop(account, address)).rejects.toThrow('можно убрать с')
  const { rows: news } = await database.run('select address, kind, detail from tend_sign_in_ways($1)', [[]])
  expect(news).toEqual([{ address, kind: 'added', detail: email }])

  // A second device, whose session has to be gone after the removal.
  const phone = await database.insert('insert into auth.sessions (user_id) values ($1)', [account])
  // A sign-in 90 days old is enough to drop the newer way. Dropping the older one asks for a fresh
  // sign-in, as the next test shows.
  await drop(account, email, 90)
  const { rows } = await database.run(
    `select email, encrypted_password as password, exists (select from auth.sessions where id = $2) as is_in,
       (select email from players where auth_id = $1) as contact from auth.users where id = $1`,
    [account, phone],
  )
  // The old address is the account's email again, and the password that came with the new one no
  // longer opens anything.
  expect(rows).toEqual([{ email: address, password: '', is_in: false, contact: null }])
  expect(await waysOf(account)).toEqual([[address, false]])
  await expect(drop(account, address)).rejects.toThrow('убрать нельзя')
})

it('lets an older way go once the newer one has been there for two weeks, and two weeks after it was told', async () => {
  const { address, account } = await byTelegram()
  const email = `own${people}@mail.ru`
  await addEmail(account, email)
  await pass(13)
  await expect(drop(account, address)).rejects.toThrow('можно убрать с')
  // 13 and 2 days make 15, just past the two weeks that were still refused at 13.
  await pass(2)
  await expect(drop(account, address, 90)).rejects.toThrow('войдите ещё раз')
  // Dropping an older way merely announces it: both ways are still listed right afterwards. It
  // also proves that the previous round removed nothing, since a way that had gone could not be
  // dropped again.
  const leave = async () => {
    await drop(account, address)
    expect(await waysOf(account)).toEqual([
      [email, true],
      [address, true],
    ])
  }
  const passOn = () =>
    database.run(`with leaving as (update app.leaving_ways set leaves_at = leaves_at - interval '15 days')
      select tend_sign_in_ways('{}')`)
  await leave()
  // Signing the others out, like the new password further down, calls the announced removal off:
  // the time passes and the way is still there, so it has to be announced anew.
  await call(account, 'select sign_others_out()')
  await passOn()
  await leave()
  await database.run(`update auth.users set encrypted_password = 'new' where id = $1`, [account])
  await passOn()
  await leave()
  await passOn()
  // PostgreSQL doesn't promise that the function inside passOn sees the dates shifted by the same
  // statement, so it runs once more on its own before the way must be gone.
  await database.run(`select tend_sign_in_ways('{}')`)
  expect(await waysOf(account)).toEqual([[email, false]])
  const { rows } = await database.run('select kind from app.holder_news where address = $1 order by id', [
    address,
  ])
  expect(rows.map(({ kind }) => kind)).toEqual(['added', 'leaving', 'leaving', 'leaving', 'removed'])
})

it('takes real addresses for what they are, whatever they begin with', async () => {
  const { address, account } = await byTelegram()
  await database.run(`update auth.users set raw_app_meta_data = '{"telegram_id": "5"}' where id = $1`, [
    account,
  ])
  await pass(100)
  // Differs from the account's first address only after the @, so a check of the beginning alone
  // would take it for a Telegram one.
  const email = `telegram_${people}@botkin.ru`
  await addEmail(account, email)
  expect(await waysOf(account)).toEqual([
    [email, true],
    [address, false],
  ])
  await drop(account, email)
  const { rows } = await database.run(
    `select email, raw_app_meta_data as proven from auth.users where id = $1`,
    [account],
  )
  expect(rows).toEqual([{ email: address, proven: { telegram_id: '5' } }])
})

it('joins accounts only for who has just signed in to both', async () => {
  const { account } = await byTelegram()
  // One day is already too old for joining. The random id belongs to no joining, but the refusal
  // is about the sign-in, so that is what gets checked first.
  for (const procedure of ['begin_joining()', 'join_accounts(gen_random_uuid())'])
    await expect(call(account, `select ${procedure}`, [], 1)).rejects.toThrow('войдите ещё раз')
})

it('signs out everybody else, with the password that nobody needs there', async () => {
  const { account } = await byTelegram()
  const phone = await database.insert('insert into auth.sessions (user_id) values ($1)', [account])
  await call(account, 'select sign_others_out()')
  const { rows } = await database.run(
    `select encrypted_password as password, exists (select from auth.sessions where id = $2) as is_in
     from auth.users where id = $1`,
    [account, phone],
  )
  expect(rows).toEqual([{ password: '', is_in: false }])
})

it('knows where a hosted service keeps its links and the address that is to come', async () => {
  // Gives the auth tables another shape: links lie in one_time_tokens, and an address that awaits
  // confirmation lies in columns of the user's own row.
  await database.script(`
    drop table auth.proofs, auth.email_changes;
    create table auth.one_time_tokens (user_id uuid);
    alter table auth.users add email_change text default '', add email_change_token_new text default '',
      add email_change_token_current text default '', add email_change_confirm_status smallint default 0,
      add recovery_token text default ''`)
  const { address, account } = await byTelegram()
  await database.run(`update auth.users set email_change = 'thief@mail.ru' where id = $1`, [account])
  await database.run('insert into auth.one_time_tokens values ($1)', [account])
  // The address that is still to come counts as a way already and can be dropped, which has to
  // take its links along.
  expect(await waysOf(account)).toEqual([
    [address, false],
    ['thief@mail.ru', true],
  ])
  await drop(account, 'thief@mail.ru')
  expect(await waysOf(account)).toEqual([[address, false]])
  expect((await database.run('select from auth.one_time_tokens')).rows).toEqual([])
  // Expects no result; it is enough that the function runs on these tables without an error.
  await database.run('select tend_sign_in_ways($1)', [[]])
})

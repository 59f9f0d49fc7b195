/*
 * Plays a small tournament to its end, then checks what the owner of its club can still change.
 * The setup stores the rows and notes their ids in a shared record, from which placeholders in the
 * SQL texts are filled. The first test tries many statements in one transaction, undoing each, and
 * compares the rows before and after. The second makes the changes that stay allowed and deletes
 * the tournament, so it has to run last.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { accounts, openCopy, type TestDatabase } from '../../server/testing-database.ts'

let database: TestDatabase
const ids: Record<string, string> = {}

/** All that tells what was played and paid. */
const BOOKS = `
  select jsonb_build_object(
    'tournament', (select to_jsonb(tournaments)
      - '{name, description, background_image_url, voice_control_enabled, is_published, is_archived, announced_at, updated_at}'::text[]
      from tournaments where id = '⟨tournament⟩'),
    'others', (select jsonb_agg(line order by line) from (
      select to_jsonb(a) from tournament_registrations as a where tournament_id = '⟨tournament⟩'
      union all select to_jsonb(b) from knockouts as b where tournament_id = '⟨tournament⟩'
      union all select to_jsonb(c) from tournament_bounty_targets as c where tournament_id = '⟨tournament⟩'
      union all select to_jsonb(d) from tournament_payouts as d where tournament_id = '⟨tournament⟩'
      union all select to_jsonb(e) from blind_levels as e where tournament_id = '⟨tournament⟩') as lines (line))) as books`

/** Another value in each column that clients may write. */
const COLUMNS = `
  select format('update %s set %I = %s where %I = %L', attrelid::regclass, attname, case
      when attname = 'status' then quote_literal(case relname when 'tournaments' then 'registration' else 'playing' end)
      when attname = 'tournament_format' then quote_literal('rebuy')
      when atttypid = 'boolean'::regtype then format('not %I', attname)
      when atttypid = 'text'::regtype then quote_literal('other')
      when atttypid = 'uuid'::regtype then 'gen_random_uuid()'
      when atttypid = 'timestamptz'::regtype then format('coalesce(%I, now()) - interval ''1 day''', attname)
      else format('coalesce(%I, 0) + 1', attname) end,
    case relname when 'tournaments' then 'id' else 'tournament_id' end, $1::uuid) as sql
  from pg_class join pg_attribute on attrelid = pg_class.oid
  where pg_class.oid = any ($2::regclass[]) and attnum > 0 and not attisdropped
    and has_column_privilege('authenticated', attrelid, attnum, 'update')`

/**
 * The first name has to stay first: OTHER_WAYS skips it with slice(1), as that table is keyed by
 * id and the rest by tournament_id. BOOKS names the same tables by hand, so changes to one added
 * only here would go unnoticed.
 */
const TABLES = [
  'tournaments',
  'tournament_registrations',
  'knockouts',
  'tournament_bounty_targets',
  'tournament_payouts',
  'blind_levels',
]

/**
 * The ids do not exist yet when this list is built, hence the placeholders. New rows take place 2
 * and level 2 because the setup stores 1: a clash of keys would be a class 23 error, which counts
 * as a badly made attempt and not as a refusal.
 */
const OTHER_WAYS = [
  `update tournaments set status = 'cancelled' where id = '⟨tournament⟩'`,
  `delete from tournaments where id = '⟨tournament⟩'`,
  ...TABLES.slice(1).map((table) => `delete from ${table} where tournament_id = '⟨tournament⟩'`),
  `insert into tournament_registrations (tournament_id, player_id) values ('⟨tournament⟩', '⟨newcomer⟩')`,
  `insert into knockouts (tournament_id, eliminator_id, eliminated_id) values ('⟨tournament⟩', '⟨second⟩', '⟨first⟩')`,
  `insert into tournament_bounty_targets (tournament_id, player_id, bounty_rps) values ('⟨tournament⟩', '⟨second⟩', 10)`,
  `insert into tournament_payouts (tournament_id, place, percentage) values ('⟨tournament⟩', 2, 10)`,
  `insert into blind_levels (tournament_id, level, big_blind) values ('⟨tournament⟩', 2, 200)`,
  `select store_clock('⟨tournament⟩', '{}', '{"status": "cancelled"}')`,
  `select store_clock('⟨tournament⟩', '{}', '{"status": "running", "current_level": 7}')`,
  `select store_clock('⟨tournament⟩', '{}', '{"current_level": 7}')`,
  `select update_timer_only_safe('⟨tournament⟩', 7)`,
  `select start_tournament_registration('⟨tournament⟩')`,
  `select start_tournament('⟨tournament⟩')`,
  `select save_tournament('{"participation_fee": 0}', null, '⟨tournament⟩')`,
  `select replace_blind_levels('⟨tournament⟩', '[]')`,
  `select register_tournament_safe('⟨tournament⟩', '⟨newcomer⟩')`,
  `select register_players('⟨tournament⟩', '[{"name": "Новый"}]')`,
  `select remove_entries('⟨tournament⟩', array['⟨entry⟩'::uuid])`,
  `select remove_entries('⟨tournament⟩', array['⟨absent⟩'::uuid], 1)`,
  `select return_entries('⟨tournament⟩', array['⟨entry⟩'::uuid], 1)`,
  `select return_to_queue('⟨tournament⟩', '⟨newcomer⟩', 1)`,
  `select move_player_seat('⟨tournament⟩', '⟨absentee⟩', 7)`,
  `select assign_tournament_seats('⟨tournament⟩', '[{"player_id": "⟨absentee⟩", "seat_number": 7}]', 8)`,
  `select change_entries('⟨tournament⟩', '[{"id": "⟨entry⟩", "seen": {}, "changes": {"reentries": 1}}]')`,
  `select restore_player('⟨tournament⟩', '⟨first⟩')`,
  `select eliminate_player('⟨tournament⟩', '⟨absentee⟩')`,
  `select calculate_final_positions('⟨tournament⟩')`,
  `select complete_tournament('⟨tournament⟩')`,
]

const fill = (sql: string) => sql.replace(/⟨(\w+)⟩/g, (_, name) => ids[name] ?? '')

beforeAll(async () => {
  database = await openCopy()
  const { insert, as } = database
  const club = await database.foundClub()
  ids.tournament = await insert(
    `insert into tournaments (clan_id, name, start_time, status, is_published, tournament_format, max_players)
     values ($1, 'Вечер', now(), 'running', true, 'knockout', 9)`,
    [club],
  )
  for (const name of ['first', 'second', 'third', 'absentee', 'newcomer'])
    ids[name] = await insert('insert into players (name) values ($1)', [name])
  // Each pass overwrites ids.entry, so it ends as the entry of 'third', who is still playing when
  // the tournament is completed.
  for (const name of ['first', 'second', 'third'])
    ids.entry = await insert(
      `insert into tournament_registrations (tournament_id, player_id, status, chips) values ($1, $2, 'playing', 100)`,
      [ids.tournament, ids[name]],
    )
  ids.absent = await insert(
    'insert into tournament_registrations (tournament_id, player_id) values ($1, $2)',
    [ids.tournament, ids.absentee],
  )
  // The order matters: everything is written and 'first' is knocked out before
  // complete_tournament, because after it the same kinds of writes are expected to have no effect.
  const setUp = [
    `insert into blind_levels (tournament_id, level, big_blind) values ('⟨tournament⟩', 1, 200)`,
    `insert into tournament_payouts (tournament_id, place, percentage) values ('⟨tournament⟩', 1, 100)`,
    `insert into tournament_bounty_targets (tournament_id, player_id, bounty_rps) values ('⟨tournament⟩', '⟨third⟩', 10)`,
    `select eliminate_player('⟨tournament⟩', '⟨first⟩', '⟨second⟩')`,
    `select complete_tournament('⟨tournament⟩')`,
  ]
  for (const sql of setUp) await as(accounts.owner, fill(sql))
})
afterAll(() => database.close())

it('keeps the books of what is over, whichever way its club’s head tries', async () => {
  // The array becomes text joined by commas, so the braces make it a Postgres array literal. Each
  // row returned is an update that gives one column a new value: max_players, if clients may write
  // it, would go from 9 to coalesce(max_players, 0) + 1, which is 10.
  const { rows: columns } = await database.run<{ sql: string }>(COLUMNS, [ids.tournament, `{${TABLES}}`])
  const attempts = [...columns.map(({ sql }) => sql), ...OTHER_WAYS]
  const caller = { role: 'authenticated', claims: { sub: accounts.owner } } as const
  const rewritten = await database.transaction(async (run) => {
    // BOOKS sorts the rows, so two snapshots can be compared as plain text whatever order the rows
    // are stored in. A deleted tournament would show as null.
    const read = async () => JSON.stringify((await run(fill(BOOKS))).rows)
    const books = await read()
    const found: string[] = []
    for (const sql of attempts) {
      await run('savepoint before')
      // A refusal becomes its SQLSTATE, a success an empty text. Success is no failure in itself,
      // since a function may answer without raising and an update may match no row; the books
      // decide.
      const refusal = await run(fill(sql)).then(
        () => '',
        async (error) => {
          // After an error Postgres rejects further commands in the transaction until it is rolled
          // back, so without this the next read would fail.
          await run('rollback to before')
          // 42501, a missing privilege, does not match the pattern below, nor does P0001 from a
          // raised exception. Syntax errors, unknown names, bad data and broken constraints do.
          return error.code
        },
      )
      // A wrong attempt would prove nothing.
      if (/^(42[^5]|22|23)/.test(refusal)) found.push(`${refusal} ${sql}`)
      if ((await read()) !== books) found.push(sql)
      // Undoes an attempt that went through, so that each one starts from the same books. The
      // savepoint outlives a rollback to it, so doing this twice after a refusal is allowed.
      await run('rollback to before')
    }
    return found
  }, caller)
  expect(rewritten).toEqual([])
})

it('goes on showing it, and says more of it', async () => {
  const said = {
    name: 'Вечер чемпионов',
    description: 'Спасибо всем',
    is_published: false,
    is_archived: true,
  }
  await database.as(accounts.owner, 'select save_tournament($1, null, $2)', [said, ids.tournament])
  const places = [{ place: 1, percentage: 60 }]
  // Shares can be set anew after the end: place 1 goes from 100 to 60. Were a row added instead of
  // replaced, the join below would return two.
  await database.as(accounts.owner, 'select replace_tournament_payouts($1, $2)', [ids.tournament, places])
  const { rows } = await database.run(
    `select name, description, is_published, is_archived, percentage::int
     from tournaments join tournament_payouts on tournament_id = tournaments.id`,
  )
  expect(rows).toEqual([{ ...said, percentage: 60 }])
  // The first test expects this same delete to leave the row standing. By now the tournament is
  // unpublished and archived, and it goes.
  await database.as(accounts.owner, 'delete from tournaments where id = $1', [ids.tournament])
  expect((await database.run('select from tournaments')).rows).toEqual([])
})

/*
 * Collects what the database lets a caller read, without a list that somebody has to keep.
 * askEverything takes the tables, views and procedures from PostgreSQL's own catalog, as far as
 * the caller's role may use them, and runs one statement after another on his behalf.
 * hearEverything covers the other way out, the live changes, by touching every published table
 * while two clients listen. Both hand back plain text, so that a test can compare or search it.
 */
import { expect } from 'vitest'
import type { Caller } from '../../server/database/database.ts'
import type { TestBackend } from '../../server/testing.ts'

/**
 * What a caller may ask of all tables, views and procedures, whatever is added to them. Ids stand in `ids` by what the
 * argument is called: `club`, `clan`, `tournament`, or `player` for all others; `list` is what goes where a list is taken.
 */
const QUESTIONS = `
  select relname as name, format('select %s from %s', string_agg(quote_ident(attname), ', '), attrelid::regclass) as sql
  from pg_class join pg_attribute on attrelid = pg_class.oid
  where relnamespace = 'public'::regnamespace and relkind in ('r', 'v') and attnum > 0 and not attisdropped
    and has_column_privilege($1, attrelid, attnum, 'select')
  group by relname, attrelid
  union all
  select proname, format('select to_jsonb(answer) from public.%I(%s) as answer', proname, (
    select string_agg(format('%L::%s', case type::regtype::text
        when 'uuid' then $2::jsonb ->> coalesce(substring(proargnames[place] from 'club|clan|tournament|player'),
          substring(proname from 'club|clan|tournament'), 'player')
        when 'text' then '' when 'jsonb' then $3 when 'integer' then '10' when 'boolean' then 'false'
        when 'timestamp with time zone' then case when proargnames[place] like '%to' then 'infinity' else 'yesterday' end
        end, type::regtype), ', ' order by place)
    from unnest(proargtypes) with ordinality as arguments (type, place) where place <= given))
  from pg_proc cross join lateral (values (pronargs), (pronargs - pronargdefaults)) as ways (given)
  where pronamespace = 'public'::regnamespace and has_function_privilege($1, oid, 'execute')`

/** Every question with its answer. Nothing that a procedure does stays. */
export async function askEverything(
  { database }: TestBackend,
  account: string | null,
  ids: Record<string, string>,
  list = '[]',
): Promise<{ name: string; sql: string; answer: string }[]> {
  const caller: Caller = account
    ? { role: 'authenticated', claims: { sub: account } }
    : { role: 'anon', claims: {} }
  // The role is $1, the ids $2 and the list $3. An argument called p_clan_id is looked up as
  // `clan`, so the club's id stands under both words. A procedure without default arguments comes
  // up twice with the same text.
  const { rows } = await database.run<{ name: string; sql: string }>(QUESTIONS, [
    caller.role,
    JSON.stringify({ ...ids, clan: ids.club }),
    list,
  ])
  return database.transaction(async (run) => {
    const answers = []
    for (const { name, sql } of rows) {
      // An error would abort the whole transaction and with it all later questions. Going back to
      // the savepoint clears it, and also undoes what a procedure has written.
      await run('savepoint before')
      const answer = await run(sql).then(
        (result) => JSON.stringify(result.rows),
        (error: Error) => error.message,
      )
      await run('rollback to before')
      answers.push({ name, sql, answer })
    }
    return answers
  }, caller)
}

/** What a visitor and a member are told live when every row changes. */
export async function hearEverything({ database, clients }: TestBackend): Promise<string> {
  const { rows: published } = await database.run<{ table: string; column: string }>(
    `select tablename as table, attnames[2] as column from pg_publication_tables where pubname = 'supabase_realtime'`,
  )
  const heard: unknown[] = []
  for (const client of [clients.visitor, clients.player]) {
    const channel = client.channel('all')
    for (const { table } of published)
      channel.on('postgres_changes', { event: '*', schema: 'public', table }, (change) => heard.push(change))
    // A change made before the subscription stands would not be heard.
    await new Promise((joined) => channel.subscribe((status) => status === 'SUBSCRIBED' && joined(status)))
  }
  // Setting a column to its own value changes nothing in the data but still counts as an update of
  // each row.
  for (const { table, column } of published) await database.run(`update ${table} set ${column} = ${column}`)
  await database.run(
    `insert into cms_content (page_slug, content_key, content_value) values ('home', 'last', 'Конец')`,
  )
  // The row inserted last marks the end: one for each of the two listeners. Until both have it,
  // the match gives null or a single hit and the poll goes on.
  await expect.poll(() => JSON.stringify(heard).match(/Конец/g)).toHaveLength(2)
  return JSON.stringify(heard)
}

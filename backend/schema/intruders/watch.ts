/*
 * Notes in the database which rows of other people a call touches. `watchOthers` creates the
 * schema `watch`, puts a trigger on the tables and fills `watch.others` with ids that aren't the
 * gang's; it must run before the other functions, and once per database. From then on the trigger
 * writes to `watch.changes`, steered by the setting `watch.step`: 'honest' adds new ids to the
 * others instead of noting changes, while 'tried' notes a change whoever it belongs to.
 * `takeTraces` empties these notes, and `holdOthers` locks the others' rows.
 */
import type { Run } from '../../server/database/database.ts'
import type { TestDatabase } from '../../server/testing-database.ts'
import type { Row } from './values.ts'

/** A row of somebody else's that a call has changed, added or deleted. */
export interface Trace {
  /** What the call was named as, in the setting `watch.step`. */
  step: string
  /**
   * The bare table name from the trigger, without its schema: a row of auth.users has 'users'
   * here.
   */
  place: string
  /**
   * Null for an insert. Both states lack `updated_at`, so a change of that column alone isn't
   * noted.
   */
  was: Row | null
  /**
   * Null for a deletion.
   */
  becomes: Row | null
}

/** Tables whose rows name what is in others, but which nobody shows. */
const INNER = `'entry_notes', 'taken_from_queue', 'joined_clubs', 'refused_clubs', 'former_addresses', 'rating_corrections',
  'joining_accounts', 'leaving_ways'`

/**
 * From now on every change of a row is noted that names anything of those who are there already, except the given accounts and
 * what is theirs. What the step 'honest' adds belongs to the others, too.
 */
export async function watchOthers(database: TestDatabase, gang: string[]): Promise<void> {
  // The trigger function is `security definer`, so it can write to `watch` whatever the caller's
  // role may do. A change counts as the others' if any value in the old or new row equals one of
  // their ids. For tickets, an entry that uses one adds 1 and lowering `entry_count` from 3 to 2
  // adds -1, so a paid entry sums to 0 within its transaction. PostgreSQL fires triggers of one
  // kind by name, hence the `zz_`.
  await database.script(`
    create schema watch;
    create table watch.others (id uuid primary key, place text);
    create table watch.changes (
      id bigint generated always as identity primary key, step text, place text, was jsonb, becomes jsonb,
      tx xid8 default pg_current_xact_id());
    -- Tournaments in which stacks were counted: they hold what was counted, not what was sold.
    create table watch.counted (tournament_id uuid primary key);

    -- What came to each ticket in each transaction, as entries that are left on it or paid with it.
    create table watch.tickets (step text, tx xid8 default pg_current_xact_id(), ticket uuid, entries integer);

    create function watch.note() returns trigger language plpgsql security definer as $$
    declare
      step constant text := current_setting('watch.step', true);
      was constant jsonb := case when tg_op <> 'INSERT' then to_jsonb(old) - 'updated_at' end;
      becomes constant jsonb := case when tg_op <> 'DELETE' then to_jsonb(new) - 'updated_at' end;
    begin
      if tg_table_name = 'tournament_registrations' and current_setting('watch.is_count', true) = 'true' then
        insert into watch.counted values ((coalesce(becomes, was) ->> 'tournament_id')::uuid) on conflict do nothing;
      end if;
      if tg_table_name = 'tournament_registrations' then
        insert into watch.tickets (step, ticket, entries)
          select step, (entry ->> 'ticket_id')::uuid, sign from (values (was, -1), (becomes, 1)) as entries (entry, sign)
          where entry ->> 'ticket_id' is not null;
      elsif tg_table_name = 'tournament_tickets' and tg_op = 'UPDATE' then
        insert into watch.tickets (step, ticket, entries)
          values (step, new.id, (becomes ->> 'entry_count')::integer - (was ->> 'entry_count')::integer);
      end if;
      if step = 'honest' then
        insert into watch.others select (becomes ->> 'id')::uuid, tg_table_name
          where tg_op = 'INSERT' and becomes ->> 'id' ~ '^[0-9a-f-]{36}$' on conflict do nothing;
      elsif was is distinct from becomes and (step = 'tried' or exists (
        select from watch.others where id::text in (
          select value from jsonb_each_text(was) union all select value from jsonb_each_text(becomes))))
      then
        insert into watch.changes (step, place, was, becomes) values (step, tg_table_name, was, becomes);
      end if;
      return null;
    end $$;

    do $$
    declare
      target regclass;
    begin
      for target in
        select oid from pg_class where relkind = 'r' and relname not in ('live_changes', 'own_changes')
          and (relnamespace in ('public'::regnamespace, 'auth'::regnamespace)
            or relnamespace = 'app'::regnamespace and relname in (${INNER}))
      loop
        execute format('create trigger zz_watch after insert or update or delete on %s
                        for each row execute function watch.note()', target);
      end loop;
    end $$;`)

  // Lists the uuid columns of each table, leaving out tables whose `id` isn't a uuid, since
  // `watch.others` is keyed by one.
  const { rows: tables } = await database.run<{ name: string; columns: string[] }>(
    `select attrelid::regclass::text as name, array_agg(attname::text) as columns
     from pg_attribute join pg_class on pg_class.oid = attrelid
     where atttypid = 'uuid'::regtype and relkind = 'r' and relnamespace in ('public'::regnamespace, 'auth'::regnamespace)
     group by attrelid having 'id' = any (array_agg(attname))`,
  )
  // For the moment `watch.others` holds the opposite: the gang's accounts, clubs, players and
  // tournaments. Players without an account count as theirs if they are in one of their clubs.
  await database.run(
    `with clubs as (select clans.id from clans join players on players.id = don_player_id where user_id = any ($1))
     insert into watch.others (id) select * from clubs union select unnest($1::uuid[])
       union select id from players where user_id = any ($1) or user_id is null and clan_id in (select id from clubs)
       union select id from tournaments where clan_id in (select id from clubs)`,
    [gang],
  )
  const own = '(select id from watch.others)'
  const queries = tables.map(({ name, columns }) => {
    // The first of these columns that a table has decides whose its rows are: with `tournament_id`
    // and `player_id` but no `clan_id`, the tournament decides. Players and tournaments go by
    // their own id.
    const home = ['clan_id', 'tournament_id', 'player_id', 'user_id'].find(
      (one) => !/^(players|tournaments)$/.test(name) && columns.includes(one),
    )
    // `not in` yields null for a null, which would drop rows that name no owner; the second
    // condition counts them among the others'.
    return `select id, '${name === 'auth.users' ? 'accounts' : name}' as place from ${name} where ${home ?? 'id'} not in ${own} or ${home ?? 'id'} is null`
  })
  // All parts of one statement see the same snapshot, so the gang's ids can still be compared with
  // while they are deleted. `distinct on` keeps one place per id, as `id` is the primary key.
  // Results add the tournaments that they name.
  await database.run(`with everything as (${queries.join(' union ')} union select game_id, 'tournaments' from game_results),
    forgotten as (delete from watch.others)
    insert into watch.others select distinct on (id) id, place from everything where id is not null and id not in ${own}`)
}

/** Ids that others have or had, each with the table in which it names something. */
export async function readOthers(database: TestDatabase): Promise<Map<string, string>> {
  const { rows } = await database.run<{ id: string; place: string }>('select * from watch.others')
  return new Map(rows.map(({ id, place }) => [id, place]))
}

/** What was changed since this was last asked. */
export async function takeTraces(database: TestDatabase): Promise<Trace[]> {
  // Reading and deleting in one statement hands out each note once. The outer `order by` is needed
  // because `returning` promises no order.
  const { rows } = await database.run<Trace & { id: number }>(
    'with gone as (delete from watch.changes returning *) select * from gone order by id',
  )
  return rows
}

/** As whoever changes something: nobody else can, until the transaction ends. */
export async function holdOthers(run: Run): Promise<void> {
  // Only names of real tables in `public` pass, as they are put into the next statement as text.
  const { rows: tables } = await run<{ name: string }>(
    `select distinct place as name from watch.others where place in (
       select relname from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r')`,
  )
  // This lock stops updates and deletions until the transaction ends, but not the check of a
  // foreign key that points to the row.
  for (const { name } of tables)
    await run(`select from public.${name} where id in (select id from watch.others) for no key update`)
}

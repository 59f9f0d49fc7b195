-- Change feeds. Tables join them by joining the publication; every change of theirs is written to
-- a log, from which the servers pass it on. A notice only names the transaction, because a notice
-- has room for 8000 bytes and a row may need more.

-- Old after minutes and of no use after a crash, so it is spared the write-ahead log.
create unlogged table if not exists platform.changes (
  id bigint generated always as identity,
  tx xid8 not null default pg_current_xact_id(),
  at timestamptz not null default clock_timestamp(),
  relation oid not null,
  kind text not null,
  record jsonb,
  old_record jsonb,
  primary key (tx, id)
);

-- The kinds of change that somebody follows. Others are not worth writing down.
create table if not exists platform.followed_changes (
  relation oid not null,
  kind text not null,
  until timestamptz not null,
  primary key (relation, kind)
);
drop table if exists platform.followed_tables;

-- Once a statement, not once a row: a bulk write costs little more than without it.
create or replace function platform.log_changes() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- Who clears away old notes switches this off: whoever followed all of them would be sent thousands.
  if current_setting('platform.tells_changes', true) = 'off' or not exists (
    select from platform.followed_changes where relation = tg_relid and kind = tg_op and until > now())
  then
    return null;
  end if;
  if tg_op = 'DELETE' then
    insert into platform.changes (relation, kind, old_record)
      select tg_relid, tg_op, to_jsonb(old_rows.*) from old_rows;
  else
    insert into platform.changes (relation, kind, record)
      select tg_relid, tg_op, to_jsonb(new_rows.*) from new_rows;
  end if;
  if found then
    perform pg_notify('platform_changes', pg_current_xact_id()::text);
  end if;
  return null;
end $$;

-- Gives the published tables their triggers and takes them from those that no longer are.
create or replace procedure platform.capture_published_tables()
language plpgsql as $$
declare
  target regclass;
  published regclass[] := array(
    select format('%I.%I', schemaname, tablename)::regclass
    from pg_publication_tables where pubname = 'supabase_realtime');
  captured regclass[] := array(select tgrelid from pg_trigger where tgname = 'realtime_insert');
begin
  foreach target in array published loop
    continue when target = any (captured);
    execute format('create or replace trigger realtime_insert after insert on %s
      referencing new table as new_rows for each statement execute function platform.log_changes()', target);
    execute format('create or replace trigger realtime_update after update on %s
      referencing new table as new_rows
      for each statement execute function platform.log_changes()', target);
    execute format('create or replace trigger realtime_delete after delete on %s
      referencing old table as old_rows for each statement execute function platform.log_changes()', target);
  end loop;
  foreach target in array captured loop
    continue when target = any (published);
    execute format('drop trigger if exists realtime_insert on %s', target);
    execute format('drop trigger if exists realtime_update on %s', target);
    execute format('drop trigger if exists realtime_delete on %s', target);
  end loop;
end $$;

-- The table's row rules for reading ('r') or inserting ('a'), as one condition: 'true' is everything, 'false'
-- nothing.
create or replace function platform.row_rule(target oid, asker name, command "char") returns text
language sql stable as $$
  select case
      when not (select relrowsecurity from pg_class where oid = target)
        or (select rolbypassrls from pg_roles where rolname = asker) then 'true'
      when allowing is null then 'false'
      when is_open and narrowing is null then 'true'
      else concat_ws(' and ', '(' || allowing || ')', narrowing)
    end
  from (
    -- In the order in which the database itself asks them.
    select string_agg('(' || condition || ')', ' or ' order by polname desc) filter (where polpermissive) as allowing,
      string_agg('(' || condition || ')', ' and ') filter (where not polpermissive) as narrowing,
      bool_or(polpermissive and condition = 'true') as is_open
    from pg_policy, pg_get_expr(case command when 'a' then coalesce(polwithcheck, polqual) else polqual end,
                                polrelid) as condition
    where polrelid = target and polcmd in (command, '*')
      and exists (select from unnest(polroles) as role
                  where role = 0 or pg_has_role(asker, role, 'usage'))
  ) as rules
$$;

-- What the servers must know of each published table.
drop view if exists platform.published_tables;
create view platform.published_tables as
select pg_class.oid::int8 as id, relname as name,
  (select jsonb_agg(jsonb_build_object('name', attname, 'type', typname) order by attnum)
    from pg_attribute join pg_type on pg_type.oid = atttypid
    where attrelid = pg_class.oid and attnum > 0 and not attisdropped) as columns,
  (select jsonb_agg(attname) from pg_attribute join pg_index on indrelid = attrelid and attnum = any (indkey)
    where attrelid = pg_class.oid and indisprimary) as key,
  (select jsonb_object_agg(rolname, jsonb_build_object(
      'rule', platform.row_rule(pg_class.oid, rolname, 'r'),
      'columns', (select coalesce(jsonb_agg(attname), '[]') from pg_attribute
        where attrelid = pg_class.oid and attnum > 0 and not attisdropped
          and has_column_privilege(pg_roles.oid, attrelid, attnum, 'select'))))
    from pg_roles where rolname in ('anon', 'authenticated', 'service_role')) as readers
from pg_publication_tables
join pg_class on relname = tablename and relnamespace = schemaname::regnamespace
where pubname = 'supabase_realtime' and schemaname = 'public';

-- Which rows may these readers of one role see? The rows come from the log and may have changed or
-- gone since, so the row rules are applied to them as they were, with everything the rules look up
-- as it is now. Each asker names his claims and the places of his rows; the answers keep his order.
create or replace function platform.may_read(target oid, reader name, askers jsonb, candidates jsonb)
returns setof boolean[]
language plpgsql as $$
declare
  question text := (
    select format('select array(
        select coalesce((select %s from jsonb_populate_record(null::%s, $1 -> place::int) as %I), false)
        from jsonb_array_elements_text($2) with ordinality as places (place, turn) order by turn)',
      platform.row_rule(target, reader, 'r'), target::regclass, relname)
    from pg_class where oid = target);
  asker jsonb;
  answers boolean[];
begin
  for asker in select value from jsonb_array_elements(askers) loop
    perform set_config('role', reader, true), set_config('request.jwt.claims', asker ->> 'claims', true);
    begin
      execute question into answers using candidates, asker -> 'places';
    exception when others then
      answers := null; -- a rule that fails for him lets him read nothing
    end;
    return next answers;
  end loop;
end $$;
revoke all on function platform.may_read from public;

-- Private channels: what the row rules on this table allow for the channel's topic. Nothing is stored here, a
-- message goes straight to those who listen.
create schema if not exists realtime;
grant usage on schema realtime to anon, authenticated, service_role;
create table if not exists realtime.messages (
  id uuid primary key default gen_random_uuid(),
  topic text not null,
  extension text not null,
  event text,
  payload jsonb,
  private boolean default false,
  inserted_at timestamp not null default now(),
  updated_at timestamp not null default now()
);
alter table realtime.messages enable row level security;
grant select, insert on realtime.messages to anon, authenticated, service_role;

create or replace function realtime.topic() returns text
language sql stable as $$
  select nullif(current_setting('realtime.topic', true), '')
$$;

-- May he listen on this channel, and may he send?
create or replace function platform.channel_rights(channel text, asker name, claims text)
returns table (listens boolean, sends boolean)
language plpgsql as $$
declare
  messages constant oid := 'realtime.messages'::regclass;
  question constant text := format(
    'select coalesce(%s, false), coalesce(%s, false) from jsonb_populate_record(null::realtime.messages, $1) as messages',
    platform.row_rule(messages, asker, 'r'), platform.row_rule(messages, asker, 'a'));
begin
  perform set_config('role', asker, true), set_config('request.jwt.claims', claims, true),
    set_config('realtime.topic', channel, true);
  return query execute question
    using jsonb_build_object('topic', channel, 'extension', 'broadcast', 'private', true);
end $$;
revoke all on function platform.channel_rights from public;

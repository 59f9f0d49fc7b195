-- What screens follow instead of whole tables. A transaction that changed something below a subject, such as
-- `tournament:<id>:entries`, writes one row here, and screens that show it read again. Deletions are told like
-- any other change. What not everybody may know of has a feed of its own: `own:<player>:invitations` is for one person,
-- `club:<id>:members` of a hidden club for its people, `admin:tournaments` for administrators.
set local check_function_bodies = off;

create table if not exists public.live_changes (
  id bigint generated always as identity primary key,
  subject text not null,
  -- The rows that changed, so that a long list needn't be read whole; null when there were too many.
  ids uuid[],
  at timestamptz not null default now()
);
create index if not exists live_changes_subject_at_idx on public.live_changes (subject, at);
create index if not exists live_changes_at_idx on public.live_changes (at);

create table if not exists public.own_changes (like public.live_changes including all);

-- What the subject is a part of, such as `tournament:<id>`: screens hear of all its parts over one channel.
alter table public.live_changes add column if not exists about text;
alter table public.own_changes add column if not exists about text;

call app.reset_access('live_changes', 'own_changes');
grant select on public.live_changes, public.own_changes to anon, authenticated;
create policy "everybody hears that something changed" on public.live_changes for select using (true);
create policy "whom it concerns, and administrators" on public.own_changes for select to authenticated using (
  (select app.is_admin()) or case split_part(subject, ':', 1)
    when 'own' then split_part(subject, ':', 2)::uuid in (select app.my_players() union all select auth.uid())
    when 'club' then split_part(subject, ':', 2)::uuid in (select app.my_clubs()) end);
call app.publish_changes('live_changes', 'own_changes');

-- What a transaction has changed so far. It is told when the transaction commits, however many statements it had.
create unlogged table if not exists app.untold_changes (
  subject text not null,
  tx xid8 not null default pg_current_xact_id(),
  ids uuid[],
  primary key (subject, tx)
);

create or replace function app.tell_changed(subject_ text, ids_ uuid[] default null) returns void
language plpgsql security definer set search_path = '' as $$
declare
  most constant int := 100;
begin
  insert into app.untold_changes as untold (subject, ids)
  values (subject_, case when cardinality(ids_) <= most then ids_ end)
  on conflict (subject, tx) do update
    -- An array stays as it is when null is added to it, but too many and one more are still too many.
    set ids = case when excluded.ids is not null and cardinality(untold.ids || excluded.ids) <= most
      then untold.ids || excluded.ids end
    where untold.ids is not null and not coalesce(excluded.ids <@ untold.ids, false);
end $$;

-- What everybody hears names things by the first third of their ids: whoever knows one can follow it, and nobody learns it
-- here.
create or replace function app.short_subject(subject text) returns text
language sql immutable as $$
  select regexp_replace(subject, '([0-9a-f]{8}-[0-9a-f]{4})-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}', '\1')
$$;

-- What a subject is a part of. The site's own texts and settings change so rarely that they are one thing.
create or replace function app.thing_of(subject text) returns text
language sql immutable as $$
  select case when subject ~ '^(page|settings|integrations|site):' then 'site'
    else substring(subject from '^[^:]+:[^:]+') end
$$;

create or replace function app.tell_at_commit() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  told app.untold_changes;
begin
  delete from app.untold_changes as untold where untold.subject = new.subject and untold.tx = new.tx returning * into told;
  if not found then
    return null;
  elsif split_part(new.subject, ':', 1) in ('own', 'admin')
    or new.subject like 'club:%' and split_part(new.subject, ':', 2)::uuid in (select id from public.clans where not is_public)
  then
    insert into public.own_changes (subject, about, ids, at)
      values (told.subject, app.thing_of(told.subject), told.ids, clock_timestamp());
  else
    -- That a club is gone, nobody could hear as one of its people. Who they were isn't for everybody.
    if new.subject like 'club:%' and split_part(new.subject, ':', 2)::uuid not in (select id from public.clans) then
      told.ids := null;
    end if;
    told.subject := app.short_subject(told.subject);
    insert into public.live_changes (subject, about, ids, at)
      values (told.subject, app.thing_of(told.subject), told.ids, clock_timestamp());
  end if;
  return null;
end $$;
create constraint trigger tell after insert on app.untold_changes deferrable initially deferred
  for each row execute function app.tell_at_commit();

-- Once a statement, for every subject that its rows belong to. Arguments: what the key names, the column with
-- the key, the part of the subject that changed, and what screens know the rows by: null where not everybody may know
-- which they are.
create or replace function app.tell_of_statement() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  changed constant text := case tg_op
    when 'INSERT' then 'select * from new_rows'
    when 'DELETE' then 'select * from old_rows'
    else '(select * from new_rows except select * from old_rows)
          union all (select * from old_rows except select * from new_rows)' end;
  has_changed boolean;
begin
  -- Many statements change nothing, and the question below has to be planned anew each time.
  if tg_op = 'DELETE' then has_changed := exists (select from old_rows);
  else has_changed := exists (select from new_rows);
  end if;
  if not has_changed then
    return null;
  end if;
  execute format(
    'select app.tell_changed(%L || key || %L, ids) from (
       select %3$I::text as key, array_agg(distinct row_key) filter (where row_key is not null) as ids
       from (%5$s) as changed cross join lateral cast(%4$s as uuid) as row_key
       where %3$I is not null group by 1 order by 1) as subjects',
    tg_argv[0] || ':', ':' || tg_argv[2], tg_argv[1], tg_argv[3], changed);
  return null;
end $$;

create or replace procedure app.follow_statements(
  target regclass, name text, work text, events text[] default '{insert,update,delete}'
)
language plpgsql as $$
declare
  event text;
  rows_ text;
begin
  foreach event in array events loop
    rows_ := concat_ws(' ', case when event <> 'delete' then 'new table as new_rows' end,
                            case when event <> 'insert' then 'old table as old_rows' end);
    execute format('create trigger %I after %s on %s referencing %s for each statement execute function %s',
                   'z_' || name || '_' || event, event, target, rows_, work);
  end loop;
end $$;

-- `tell('blind_levels', 'tournament', 'tournament_id', 'levels')` moves `tournament:<tournament_id>:levels`.
create or replace procedure app.tell(target regclass, kind text, key text, part text, row_key text default 'id')
language plpgsql as $$
begin
  call app.follow_statements(target, 'tell_' || kind || '_' || part,
    format('app.tell_of_statement(%L, %L, %L, %L)', kind, key, part, row_key));
end $$;

-- For a screen that comes back after a while, or whose data was read before it could hear of changes.
create or replace function public.get_live_changes(p_subjects text[], p_seconds integer)
returns table (subject text, ids uuid[])
language sql stable set search_path = '' as $$
  select asked, told.ids from unnest(p_subjects) as asked join public.live_changes as told
    on told.subject = app.short_subject(asked)
  where told.at > now() - make_interval(secs => p_seconds)
  union all
  select told.subject, told.ids from public.own_changes as told
  where told.subject = any (p_subjects) and told.at > now() - make_interval(secs => p_seconds)
$$;
call app.offer_to('anon', 'public.get_live_changes(text[], integer)');

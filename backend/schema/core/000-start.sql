-- The schema `app` holds what the schema files and the row rules need among themselves. The REST interface offers only
-- `public`.

create schema if not exists app;
grant usage on schema app to anon, authenticated, service_role;

-- A time without an offset is Moscow time.
do $$ begin
  execute format('alter database %I set timezone to %L', current_database(), 'Europe/Moscow');
exception when insufficient_privilege then
  raise notice 'The time zone of this database is for its owner to set: Europe/Moscow';
end $$;

-- Where a version was back for a while that puts nothing right once (see below), there may be more of it.
do $$ begin
  if to_regclass('app.repairs') is not null and to_regproc('app.is_to_repair') is null then
    delete from app.repairs;
  end if;
end $$;

-- All files are applied in one transaction. Tables stay as they are. Functions and views go here and are made anew, with
-- the rules and triggers that call them, so that nothing of an earlier version is left beside its successor. Only what
-- something else needs, such as an index, stays until it is replaced.
do $$
declare
  earlier text;
begin
  for earlier in
    with functions as (
      select oid from pg_proc where pronamespace in ('app'::regnamespace, 'public'::regnamespace)
    )
    select format('%s %s', type, identity) from (
      select distinct 1 as step, classid, objid from pg_depend
        where refclassid = 'pg_proc'::regclass and refobjid in (select oid from functions)
          and classid in ('pg_policy'::regclass, 'pg_trigger'::regclass)
      union all
      select 2, 'pg_class'::regclass, oid from pg_class
        where relkind = 'v' and relnamespace in ('app'::regnamespace, 'public'::regnamespace)
      union all
      select 3, 'pg_proc'::regclass, oid from functions
    ) as made, pg_identify_object(classid, objid, 0) order by step, objid desc
  loop
    begin
      execute 'drop ' || earlier;
    exception when dependent_objects_still_exist or insufficient_privilege then
      raise debug 'Stays until it is replaced: %', earlier;
    end;
  end loop;
end $$;

-- Without the last file, which adds what this row refers to, the transaction fails when it ends.
create temporary table schema_files (
  name text primary key,
  needs text constraint apply_all_schema_files_in_one_transaction references schema_files deferrable initially deferred
) on commit drop;
insert into schema_files values ('first', 'last');

-- What earlier versions have stored is put right once: true the first time. What follows from some functions (`ways`) is worked
-- out anew whenever one of them has changed. The last file forgets what nobody has asked for: a version that doesn't put it right
-- may store more of it.
create table if not exists app.repairs (
  name text primary key,
  ways text,
  done_at timestamptz not null default now()
);
create or replace function app.is_to_repair(repair text, variadic ways regprocedure[] default '{}') returns boolean
language plpgsql as $$
declare
  bodies constant text := (select md5(string_agg(prosrc, '' order by proname, prosrc)) from pg_proc where oid = any (ways));
  done app.repairs;
begin
  delete from app.repairs where name = repair returning * into done;
  insert into app.repairs (name, ways) values (repair, bodies);
  return done.name is null or done.ways is distinct from bodies;
end $$;

-- The procedures that the other files call to set up their tables and functions.

-- Each table file begins with this: afterwards nobody but the owner and the service has any
-- right, and the file states who gets which. So a file can be applied again after a change.
create or replace procedure app.reset_access(variadic tables regclass[])
language plpgsql as $$
declare
  target regclass;
  rule record;
begin
  foreach target in array tables loop
    for rule in select polname from pg_policy where polrelid = target loop
      execute format('drop policy %I on %s', rule.polname, target);
    end loop;
    execute format('alter table %s enable row level security', target);
    execute format('revoke all on %s from public, anon, authenticated', target);
    execute format('grant all on %s to service_role', target);
  end loop;
end $$;

-- `updated_at` moves on every change, whatever the writer sent.
create or replace function app.touch() returns trigger
language plpgsql as $$
begin
  new.updated_at := now();
  return new;
end $$;

create or replace procedure app.keep_updated_at(variadic tables regclass[])
language plpgsql as $$
declare
  target regclass;
begin
  foreach target in array tables loop
    execute format('create or replace trigger a_touch before update on %s
                    for each row execute function app.touch()', target);
  end loop;
end $$;

-- Clients may listen to changes of these tables. Of a row as it was before the change they get only the key.
create or replace procedure app.publish_changes(variadic tables regclass[])
language plpgsql as $$
declare
  target regclass;
begin
  foreach target in array tables loop
    execute format('alter table %s replica identity default', target);
    if not exists (
      select from pg_publication_rel as entry join pg_publication on pg_publication.oid = entry.prpubid
      where pubname = 'supabase_realtime' and prrelid = target
    ) then
      execute format('alter publication supabase_realtime add table %s', target);
    end if;
  end loop;
end $$;

-- Procedures that a request may call, and by whom: 'anon' includes signed-in callers.
create or replace procedure app.offer_to(caller text, variadic procedures regprocedure[])
language plpgsql as $$
declare
  target regprocedure;
begin
  foreach target in array procedures loop
    execute format('revoke all on function %s from public, anon, authenticated', target);
    execute format('grant execute on function %s to %s, service_role', target,
                   case caller when 'anon' then 'anon, authenticated' else quote_ident(caller) end);
    if caller <> 'service_role' then
      call app.know_former_players(target);
    end if;
  end loop;
end $$;

-- A caller may still name a player by the id that he had before he was joined to another one, or in another club. So each
-- procedure that takes players begins with who they are now, in its tournament or club. (Functions in SQL can't change what they
-- were given.) Whoever deletes a player means what he saw.
create or replace procedure app.know_former_players(target regprocedure)
language plpgsql as $$
declare
  body text;
  named text;
begin
  select prosrc, string_agg(format('%1$I := app.present_player(%1$I, %2$s);', name, coalesce(quote_ident(place), 'null')), ' ')
    into body, named
    from pg_proc join pg_language on pg_language.oid = prolang and lanname = 'plpgsql'
      cross join unnest(proargnames[1:pronargs], proargtypes::oid[]) as arguments (name, type)
      left join lateral (
        select own from unnest(proargnames[1:pronargs]) as own where own ~ '(tournament_id|clan_id)(_param)?$' limit 1
      ) as places (place) on true
    where pg_proc.oid = target and proname <> 'remove_players' and (type = 'jsonb'::regtype
      or type in ('uuid'::regtype, 'uuid[]'::regtype) and name ~ 'player|knocker')
    group by prosrc;
  if named is not null then
    execute replace(pg_get_functiondef(target), body, format('begin %s %s; end', named, rtrim(body, E'; \n')));
  end if;
end $$;

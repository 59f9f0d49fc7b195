-- The questions that row rules and procedures ask about the caller. They live in a schema of
-- their own, which the REST interface does not offer, and see all rows: a rule that asked
-- through the row rules of another table would depend on them, or on itself.

set local check_function_bodies = off;

-- Clubs write their times without an offset, and mean Moscow's.
do $$ begin
  execute format('alter database %I set timezone to %L', current_database(), 'Europe/Moscow');
exception when insufficient_privilege then
  raise notice 'The time zone of this database is for its owner to set: Europe/Moscow';
end $$;

create schema if not exists app;
grant usage on schema app to anon, authenticated, service_role;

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
      select distinct 1 as turn, classid, objid from pg_depend
        where refclassid = 'pg_proc'::regclass and refobjid in (select oid from functions)
          and classid in ('pg_policy'::regclass, 'pg_trigger'::regclass)
      union all
      select 2, 'pg_class'::regclass, oid from pg_class
        where relkind = 'v' and relnamespace in ('app'::regnamespace, 'public'::regnamespace)
      union all
      select 3, 'pg_proc'::regclass, oid from functions
    ) as made, pg_identify_object(classid, objid, 0) order by turn, objid desc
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

-- Screens follow these tables live. Of a row as it was before, a change tells only the key.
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

-- The service key and the owner's own scripts are past all checks.
create or replace function app.is_service() returns boolean
language sql stable as $$
  select coalesce(current_setting('role', true), 'none') not in ('anon', 'authenticated')
$$;

create or replace function app.is_admin() returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_service() or exists (
    select from public.user_roles where user_id = auth.uid() and role = 'admin')
$$;

create or replace function app.is_editor() returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_service() or exists (
    select from public.user_roles where user_id = auth.uid() and role in ('admin', 'editor'))
$$;

-- All player rows of the caller's account (an administrator's may include test players).
create or replace function app.my_players() returns setof uuid
language sql stable security definer rows 2 set search_path = '' as $$
  select id from public.players where auth.uid() in (user_id, auth_id)
$$;

-- Signed in without an address or a number: he came to play, and nobody knows who he is.
create or replace function app.is_guest() returns boolean
language sql stable as $$
  select coalesce((auth.jwt() ->> 'is_anonymous')::boolean, false)
$$;

-- The club whose own bot alone vouches for an account; null for everybody else. Its owner knows the bot's token and could
-- sign in as him, so nothing beyond that club is entrusted to the account.
create or replace function app.vouching_club(account uuid) returns uuid
language sql stable security definer set search_path = '' as $$
  select substring(email from '^telegram_\d+@bot\d+\.([0-9a-f-]{36})\.accounts\.tavrello\.invalid$')::uuid
  from auth.users where id = account
$$;

-- An account that costs nothing, not even an address, gets a hundredth of what others get.
create or replace function app.share_of(most integer) returns integer
language sql stable as $$
  select case when app.is_guest() then most / 100 else most end
$$;

create or replace function app.owns_player(player uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.players where id = player and auth.uid() in (user_id, auth_id))
$$;

-- An account's place in a club: 'owner', 'admin', 'vovivudu' (the director), 'member' or null.
create or replace function app.club_role_of(account uuid, club uuid) returns text
language sql stable security definer set search_path = '' as $$
  with own as (select id from public.players where account in (user_id, auth_id))
  select role from (
    select 'owner' as role from public.clans
      where id = club and (owner_id = account or don_player_id in (select id from own))
    union all
    select role from public.club_staff
      where clan_id = club and is_active and accepted_at is not null and player_id in (select id from own)
    union all
    select coalesce(role, 'member') from public.clan_members
      where clan_id = club and player_id in (select id from own)
  ) as roles
  -- A role from before such accounts had to add an address waits for it.
  where role = 'member' or coalesce(app.vouching_club(account), club) = club
  order by array_position(array['owner', 'admin', 'vovivudu', 'member'], role)
  limit 1
$$;

create or replace function app.club_role(club uuid) returns text
language sql stable as $$
  select app.club_role_of(auth.uid(), club)
$$;

create or replace function app.is_club_staff(club uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_admin() or coalesce(app.club_role(club) in ('owner', 'admin', 'vovivudu'), false)
$$;

create or replace function app.is_club_manager(club uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_admin() or coalesce(app.club_role(club) in ('owner', 'admin'), false)
$$;

create or replace function app.is_club_owner(club uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_admin() or coalesce(app.club_role(club) = 'owner', false)
$$;

-- Clubs in which the caller is staff: cheaper than asking club by club for lists of rows.
create or replace function app.my_staff_clubs() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select club from (
    select id from public.clans
      where owner_id = auth.uid() or don_player_id in (select app.my_players())
    union
    select clan_id from public.club_staff
      where is_active and accepted_at is not null and role in ('owner', 'admin', 'vovivudu')
        and player_id in (select app.my_players())
    union
    select clan_id from public.clan_members
      where role in ('owner', 'admin', 'vovivudu') and player_id in (select app.my_players())
  ) as roles (club)
  where coalesce(app.vouching_club(auth.uid()), club) = club
$$;

-- Clubs whose people and pages the caller sees: those that show themselves, and his own. The others keep both for those
-- who come by their address, which makes them members.
create or replace function app.open_clubs() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select id from public.clans where is_public or (select app.is_admin())
  union all
  select clan_id from public.clan_members where player_id in (select app.my_players())
  union all
  select app.my_staff_clubs()
$$;

-- Clubs that the caller isn't in, and knows all the same: they want him among their staff or in their family, or he has
-- been there.
create or replace function app.known_clubs() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select clan_id from public.club_staff where is_active and player_id in (select app.my_players())
  union all
  select clan_id from public.clan_invitations where player_id in (select app.my_players())
  union all
  select clan_id from app.joined_clubs where player_id in (select app.my_players())
$$;

-- Players whom the caller reaches as staff: their contacts, name, picture and devices. Anybody may found a
-- club and enter anyone in it, so membership alone is not enough.
create or replace function app.my_club_players() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select player_id from public.clan_members
  where shares_contacts and clan_id in (select app.my_staff_clubs())
$$;

create or replace function app.my_tournaments() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select id from public.tournaments where clan_id in (select app.my_staff_clubs())
$$;

-- Nobody has been told of it yet, and it has not begun.
create or replace function app.is_draft(is_published boolean, status text) returns boolean
language sql immutable parallel safe as $$
  select not is_published and status in ('scheduled', 'registration', 'upcoming', 'cancelled')
$$;

create or replace function app.drafts() returns setof uuid
language sql stable security definer rows 50 set search_path = '' as $$
  select id from public.tournaments where not is_published and app.is_draft(is_published, status)
$$;

-- Drafts are for those who run them, and for those who stand in them already.
create or replace function app.my_drafts() returns setof uuid
language sql stable security definer rows 10 set search_path = '' as $$
  select id from public.tournaments
  where not is_published and app.is_draft(is_published, status) and (
    (select app.is_admin()) or clan_id in (select app.my_staff_clubs()) or id in (
      select tournament_id from public.tournament_registrations where player_id in (select app.my_players())
      union all
      select tournament_id from public.tournament_queue where player_id in (select app.my_players())))
$$;

-- What belongs to a tournament is read by whoever reads the tournament. Of several rules the last by name is asked first,
-- and this one is answered soonest.
create or replace procedure app.show_with_tournament(variadic tables regclass[])
language plpgsql as $$
declare
  target regclass;
begin
  foreach target in array tables loop
    execute format('create policy "whoever reads the tournament" on %s for select
      using (tournament_id not in (select app.drafts()) or tournament_id in (select app.my_drafts()))', target);
  end loop;
end $$;

-- Who may run a tournament: the staff of its club; a platform tournament, its administrators.
create or replace function app.runs_tournament(tournament uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_admin() or exists (
    select from public.tournaments
    where id = tournament and clan_id in (select app.my_staff_clubs()))
$$;

-- Refuses with the code that a row rule would give, so screens know one kind of refusal.
create or replace function app.refuse(reason text) returns void
language plpgsql as $$
begin
  raise exception '%', reason using errcode = '42501';
end $$;

-- True when the row comes straight from a person's request, false inside a procedure, which has
-- checked its caller. Column grants can't tell a player from staff, so triggers ask this.
create or replace function app.writes_directly() returns boolean
language sql stable as $$
  select current_user in ('anon', 'authenticated')
$$;

-- How often something has happened lately, for what strangers could repeat without end.
create table if not exists app.quotas (
  key text primary key,
  used integer not null,
  ends_at timestamptz not null
);
create index if not exists quotas_ends_at_idx on app.quotas (ends_at);

-- False once it has happened `most` times within the period, which begins with the first of them.
create or replace function app.spend(key text, most integer, period interval, amount integer default 1)
returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  spent integer;
begin
  delete from app.quotas where quotas.key in (
    select quotas.key from app.quotas where ends_at < now() limit 100 for update skip locked);
  insert into app.quotas as quota (key, used, ends_at) values (spend.key, amount, now() + period)
    on conflict on constraint quotas_pkey do update set
      used = case when quota.ends_at < now() then amount else least(quota.used, most) + amount end,
      ends_at = case when quota.ends_at < now() then now() + period else quota.ends_at end
    returning used into spent;
  return spent <= most;
end $$;
revoke all on function app.spend(text, integer, interval, integer) from public;

-- Whom limits count besides the account: an address, or the network of one home, which has endless ones.
create or replace function app.line_of(address text) returns text
language plpgsql immutable set search_path = '' as $$
declare
  place constant inet := regexp_replace(address, '^::ffff:(?=[0-9.]+$)', '', 'i');
begin
  return host(case when family(place) = 6 then network(set_masklen(place, 56)) else place end);
exception when invalid_text_representation then
  return left(address, 50);
end $$;

-- Where the request comes from; null for what this installation does by itself.
create or replace function app.line() returns text
language sql stable set search_path = '' as $$
  select app.line_of(nullif(trim(split_part(
    nullif(current_setting('request.headers', true), '')::json ->> 'x-forwarded-for', ',', 1)), ''))
$$;

-- False once the account has had its share of something in the period, or all together who call over its line have had
-- `together` shares. A hall full of players is one line, and so are the hundred accounts of one person. What guests have
-- less of than others is a day's share; they may act as fast.
create or replace function app.spend_share(
  what text, most integer, period interval, amount integer default 1, together integer default 20) returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  return app.is_admin()
    or case when auth.uid() is null then true
      else app.spend(what || ' of ' || auth.uid(), case when period < '1 day' then most else app.share_of(most) end,
                     period, amount) end
    and case when app.line() is null then true
      else app.spend(what || ' from ' || app.line(), most * together, period, amount) end;
end $$;
revoke all on function app.spend_share(text, integer, interval, integer, integer) from public;

-- Whatever a player does about an entry, every screen that follows the tournament reads again.
create or replace function app.keep_pace() returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not app.spend_share('entries', 60, '10 minutes') then
    raise exception 'Слишком много запросов. Подождите несколько минут' using errcode = 'PT429';
  end if;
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
  end loop;
end $$;

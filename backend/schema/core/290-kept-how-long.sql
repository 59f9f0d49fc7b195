-- What isn't kept for good, and how long it is kept. The scheduler calls both procedures every few seconds, and each call
-- deletes a little, the oldest first, so that nobody has to wait for it. Whatever isn't listed here stays as long as what
-- it belongs to.

set local check_function_bodies = off;

-- Accounts that anybody makes in a moment, guests and those whose address was never confirmed, go a month after their last visit
-- if they have done nothing: then no row names them or their player, whichever table it stands in. Each time some are looked at,
-- from anywhere on, so that those who stay are in nobody's way.
create or replace function app.forget_idle_accounts() returns void
language plpgsql security definer set search_path = '' as $$
declare
  beginning constant uuid := gen_random_uuid();
  -- Whoever does something at this moment holds one of them.
  idle uuid[] := array(
    select id from auth.users where coalesce(email_confirmed_at, phone_confirmed_at) is null
      and created_at < now() - interval '1 month'
      and id in (
        (select id from auth.users where id > beginning order by id limit 50)
        union all (select id from auth.users where id <= beginning order by id limit 50)
        limit 50)
      and not exists (
        select from auth.sessions join auth.refresh_tokens on session_id = sessions.id
        where sessions.user_id = users.id and refresh_tokens.created_at > now() - interval '1 month')
    for update skip locked);
  own uuid[] := array(
    select id from public.players where user_id = any (idle) and avatar_url is null and manual_rank is null
    for update skip locked);
  place record;
begin
  for place in
    select conrelid::regclass as name, attname as who
    from pg_constraint join pg_class on pg_class.oid = conrelid join pg_attribute on attrelid = conrelid and attnum = conkey[1]
    where contype = 'f' and confrelid in ('auth.users'::regclass, 'public.players'::regclass)
      and relnamespace <> 'auth'::regnamespace and conrelid <> 'public.profiles'::regclass
    union all
    values ('public.poker_hand_players'::regclass, 'player_id')
  loop
    exit when idle = '{}';
    execute format('select
        array(select one from unnest($1) as one where not exists (select from %1$s as found where %2$I = one %3$s)),
        array(select one from unnest($2) as one where not exists (select from %1$s where %2$I = one))',
      place.name, place.who, case when place.name = 'public.players'::regclass then 'and found.id <> all ($2)' end)
      into idle, own using idle, own;
  end loop;
  idle := array(
    select one from unnest(idle) as one
    where not exists (select from public.players where user_id = one and id <> all (own))
      and not exists (select from storage.objects where owner_id = one::text));
  own := array(select id from public.players where user_id = any (idle));
  delete from public.players where id = any (own);
  -- Nothing names them, so anybody may have their ids.
  delete from app.former_ids where id = any (own);
  delete from auth.users where id = any (idle);
end $$;

-- A device that nobody has used for a year is signed out, unless only it opens the account, as a guest's does. Some are looked at
-- each time.
create or replace function app.forget_idle_sessions() returns void
language sql security definer set search_path = '' as $$
  delete from auth.sessions using auth.users
    where sessions.id in (
        select id from auth.sessions where id > (select gen_random_uuid()) order by id limit 50 for update skip locked)
      and users.id = user_id and coalesce(nullif(email, ''), nullif(phone, '')) is not null
      and sessions.created_at < now() - interval '1 year' and not exists (
        select from auth.refresh_tokens
        where session_id = sessions.id and refresh_tokens.created_at > now() - interval '1 year')
$$;

create or replace function public.forget_old() returns void
language plpgsql security definer set search_path = '' as $$
declare
  old record;
begin
  perform set_config('platform.tells_changes', 'off', true);
  for old in
    select * from (values
      -- A device without a connection may send its changes again so much later.
      ('app.done_changes', 'done_at', interval '60 days'),
      -- Its page gives up after half a minute.
      ('app.done_requests', 'done_at', interval '10 minutes'),
      -- What found no sender waits for an administrator, and what no channel took for its club.
      ('public.outbox', 'created_at', interval '7 days'),
      ('public.club_failed_posts', 'failed_at', interval '7 days'),
      ('app.club_addresses', 'left_at', interval '1 month'),
      -- Whoever has entered may look again only when it should begin.
      ('public.online_cancellations', 'deleted_at', interval '1 month'),
      -- Counted until its period is over.
      ('app.quotas', 'ends_at', interval '0'),
      -- Codes are good for minutes.
      ('public.phone_codes', 'sent_at', interval '1 day'),
      ('app.poker_farewells', 'noted_at', interval '1 day'),
      ('public.tournament_news', 'created_at', interval '1 day'),
      -- As long as whoever they warn can still object.
      ('app.holder_news', 'created_at', interval '14 days'),
      -- After a day it is tried again, if a page still shows it.
      ('app.outside_pictures', 'tried_at', interval '1 day'),
      -- Screens that have missed more read everything anew.
      ('public.live_changes', 'at', interval '10 minutes'),
      ('public.own_changes', 'at', interval '10 minutes')
    ) as kept (place, since, time)
  loop
    execute format('delete from %1$s where ctid = any (array(
      select ctid from %1$s where %2$I < now() - $1 order by %2$I limit 10000 for update skip locked))',
      old.place, old.since) using old.time;
  end loop;
  perform app.forget_removed_members();
  perform app.forget_idle_accounts();
  perform app.forget_idle_sessions();
end $$;

-- Hands stay until their players are deleted, unless the operator sets a time (`HANDS_KEPT_DAYS`). Each has some twenty
-- rows. The figures of those who played it were added up when it ended.
create or replace function public.forget_hands(p_days integer) returns void
language plpgsql security definer set search_path = '' as $$
declare
  hands constant uuid[] := array(
    select id from public.poker_hands as hand
    where completed_at < now() - make_interval(days => greatest(p_days, 1))
      -- By its last one an open table knows that it has dealt before.
      and (exists (select from public.poker_hands where table_id = hand.table_id and created_at > hand.created_at)
        or not exists (select from public.poker_tables where id = hand.table_id and closed_at is null))
    order by completed_at limit 50);
  tables constant uuid[] := array(select distinct table_id from public.poker_hands where id = any (hands));
  people constant uuid[] := array(select distinct player_id from public.poker_hand_players where hand_id = any (hands));
begin
  if hands = '{}' then
    return;
  end if;
  insert into app.past_rake as past (day, amount)
    select completed_at::date, sum(rake) from public.poker_hands where id = any (hands) and rake > 0 group by 1 order by 1
    on conflict (day) do update set amount = past.amount + excluded.amount;
  delete from public.poker_hands where id = any (hands);
  -- Closed tables and names that were there for these hands alone.
  delete from public.poker_tables as held where id = any (tables) and app.is_gone(held)
    and not exists (select from public.poker_hands where table_id = held.id);
  delete from public.departed_players as known where id = any (people)
    and not exists (select from public.poker_hand_players where player_id = known.id);
end $$;

call app.offer_to('service_role', 'public.forget_old()', 'public.forget_hands(integer)');

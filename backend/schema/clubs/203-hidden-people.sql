-- Everybody reads players, but those whom only hidden clubs know are seen by these clubs alone.

set local check_function_bodies = off;

-- The hidden clubs that alone know him; null for everybody else.
alter table players add column if not exists hidden_in uuid[];

-- Who is seen, wherever rows tell who somebody is (`id`) and in which clubs he hides.
create or replace function app.rule_of_hidden_people() returns text
language sql immutable as $$
  select 'hidden_in is null or (select app.is_admin()) or hidden_in && (select array(select app.my_clubs()))
    or id in (select app.my_people())'
$$;

do $$ begin
  execute format('create policy "everybody, people of hidden clubs their own" on players for select using (%s)',
    app.rule_of_hidden_people());
  -- The same for what asks past the row rules.
  execute format('create or replace view app.open_players as
    select id, user_id, clan_id, name, name_key, avatar_url, elo_rating, games_played, wins, manual_rank, bot_kind, created_at
    from players where %s', app.rule_of_hidden_people());
end $$;

-- Somebody with an account hides with a club that he has joined himself: one that only entered him takes him away from
-- nobody. Who plays online or in the platform's own cups is seen there. A club that is gone counts as it did. Answers for whom
-- this isn't stored yet.
create or replace function app.hiding_clubs(people uuid[]) returns table (player uuid, clubs uuid[])
language plpgsql stable set search_path = '' set plan_cache_mode = force_generic_plan as $$
begin
  return query
    with known as (
      select player_id, clan_id, shares_contacts as is_own from public.clan_members where player_id = any (people)
      union all
      select don_player_id, id, true from public.clans where don_player_id = any (people)
      union all
      select id, clan_id, true from public.players where id = any (people) and clan_id is not null
      union all
      select player_id, clan_id, false from public.game_results where player_id = any (people)
      union all
      select player_id, clan_id, false from public.tournament_registrations
        join public.tournaments on tournaments.id = tournament_id where player_id = any (people)
      union all
      select player_id, null, false from public.online_poker_tournament_participants where player_id = any (people)
      union all
      select player_id, null, false from public.poker_table_players where player_id = any (people)
    ), judged as (
      select players.id, hidden_in, case when bool_or(is_own or user_id is null) and not bool_or(
          known.clan_id is null or coalesce(is_public or is_barred, known.clan_id = any (hidden_in) is not true))
        then array_agg(distinct known.clan_id) end as hiding
      from public.players left join known on player_id = players.id left join public.clans on clans.id = known.clan_id
      where players.id = any (people) group by players.id
    )
    select id, hiding from judged where hidden_in is distinct from hiding;
end $$;

create or replace function app.hide_people(people uuid[]) returns void
language plpgsql security definer set search_path = '' as $$
declare
  changed constant uuid[] := array(select player from app.hiding_clubs(people));
begin
  -- An update of nobody would still be told.
  if cardinality(changed) > 0 then
    perform app.hold_players(changed);
    update public.players set hidden_in = clubs from app.hiding_clubs(changed) where id = player;
  end if;
end $$;
revoke all on function app.hide_people(uuid[]) from public;

create or replace function app.hide_members() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.hide_people(array(select player_id from changed where clan_id in (select id from public.clans)));
  return null;
end $$;
create or replace trigger hide_joined after insert on clan_members referencing new table as changed
  for each statement execute function app.hide_members();
create or replace trigger hide_changed after update on clan_members referencing new table as changed
  for each statement execute function app.hide_members();
create or replace trigger hide_left after delete on clan_members referencing old table as changed
  for each statement execute function app.hide_members();

-- From the first moment on, since everybody hears of new players. This comes after the triggers that say whose he is.
create or replace function app.hide_noted() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.hidden_in := (select array[id] from public.clans where id = new.clan_id and not (is_public or is_barred));
  return new;
end $$;
create or replace trigger z_hide_noted before insert on players
  for each row when (new.hidden_in is null) execute function app.hide_noted();

-- Who comes to where everybody looks on.
create or replace function app.show_players() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.hide_people(array(
    select id from public.players where hidden_in is not null and id in (select player_id from changed)));
  return null;
end $$;
create or replace trigger show_players after insert on tournament_registrations referencing new table as changed
  for each statement execute function app.show_players();
create or replace trigger show_players after insert on online_poker_tournament_participants
  referencing new table as changed for each statement execute function app.show_players();
create or replace trigger show_players after insert on poker_table_players referencing new table as changed
  for each statement execute function app.show_players();

create or replace function app.hide_club() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.hide_people(array(
    select player_id from public.clan_members where clan_id = new.id
    union select id from public.players where clan_id = new.id
    union select player_id from public.game_results where clan_id = new.id
    union select new.don_player_id));
  return null;
end $$;
create or replace trigger hide after insert or update of is_public, don_player_id on clans
  for each row execute function app.hide_club();

create or replace function app.hide_account() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.hide_people(array[new.id]);
  return null;
end $$;
create or replace trigger hide after update of user_id, auth_id on players
  for each row when ((old.user_id is null) <> (new.user_id is null)) execute function app.hide_account();

do $$ begin
  if app.is_to_repair('hidden people', 'app.hiding_clubs(uuid[])') then
    perform app.hide_people(array(select id from players));
  end if;
end $$;

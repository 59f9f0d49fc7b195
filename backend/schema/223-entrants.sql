-- Whom a director enters: people he knows by name, and new ones.

set local check_function_bodies = off;

-- The player whom a director means by a name: one of the club's before others, one who writes himself just so
-- before others. Several are nobody in particular, and the name then stands for a new player.
create or replace function app.find_by_name(wanted text, club uuid) returns uuid
language sql stable set search_path = '' as $$
  with namesakes as (
    select id, name = btrim(wanted) as is_exact, exists (
      select from public.clan_members where player_id = players.id and clan_id = club) as is_member
    from public.players where app.name_key(name) = app.name_key(wanted) and bot_kind is null
  )
  select min(id::text)::uuid from namesakes where (is_member, is_exact) = (
    select is_member, is_exact from namesakes order by is_member desc, is_exact desc limit 1)
  having count(*) = 1
$$;

-- Whom the names mean, in their order; null for new players. So the director sees it before he enters them.
create or replace function public.find_named_players(p_tournament_id uuid, p_names text[]) returns uuid[]
language sql stable security definer set search_path = '' as $$
  select array_agg(app.find_by_name(sought.name, tournaments.clan_id) order by place)
  from public.tournaments cross join unnest(p_names) with ordinality as sought (name, place)
  where tournaments.id = p_tournament_id and app.runs_tournament(p_tournament_id)
$$;

-- The first hundred who can still be entered, by name or, as far as the director reaches them, by e-mail.
create or replace function public.find_entrants(
  p_tournament_id uuid, p_sought text default '', p_club_only boolean default false
) returns table (id uuid, name text, avatar_url text, elo_rating integer)
language sql stable security definer set search_path = '' as $$
  select player.id, player.name, player.avatar_url, player.elo_rating
  from public.tournaments as tournament cross join public.players as player
  where tournament.id = p_tournament_id and app.runs_tournament(p_tournament_id) and bot_kind is null
    and not exists (
      select from public.tournament_registrations as entry
      where entry.tournament_id = tournament.id and entry.player_id = player.id)
    and (not p_club_only or exists (
      select from public.clan_members as member
      where member.player_id = player.id and member.clan_id = tournament.clan_id))
    and ((select bool_and(strpos(app.name_key(player.name), word) > 0)
        from regexp_split_to_table(app.name_key(p_sought), ' ') as word)
      or strpos(lower(player.email), lower(btrim(p_sought))) > 0
        and (app.is_admin() or player.id in (select app.my_club_players())))
  order by player.name, player.id limit 100
$$;

drop function if exists public.register_players(uuid, jsonb, boolean);
-- Enters people in their order, each with the outcome: an error, or none. A name means the player who has it,
-- also when another director has only just entered it; a name that nobody has makes a new player.
create or replace function public.register_players(p_tournament_id uuid, p_people jsonb)
returns table (player_id uuid, error text)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(p_tournament_id);
  person record;
begin
  perform app.insist_on_play(tournament);
  perform app.count_search(jsonb_array_length(p_people));
  for person in
    select * from jsonb_to_recordset(p_people) as person (
      player_id uuid, name text, email text, phone text, telegram text, chips integer, seat_number integer)
  loop
    player_id := coalesce(person.player_id, app.find_by_name(person.name, tournament.clan_id));
    error := case when tournament.max_players <= (
      select count(*) from public.tournament_registrations as entry where entry.tournament_id = tournament.id)
      and tournament.max_players > 0 then 'Tournament is full' end;
    if error is null then
      if player_id is null then
        insert into public.players (name, email, phone, telegram)
          values (person.name, person.email, person.phone, person.telegram) returning id into player_id;
      end if;
      select outcome.error into error
        from public.register_tournament_safe(tournament.id, player_id) as outcome;
    end if;
    if error is null and person.chips <> tournament.starting_chips then
      update public.tournament_registrations as entry set chips = person.chips
        where entry.tournament_id = tournament.id and entry.player_id = register_players.player_id;
    end if;
    if error is null and person.seat_number is not null then
      perform public.move_player_seat(tournament.id, player_id, person.seat_number);
    end if;
    return next;
  end loop;
end $$;

call app.offer_to('authenticated',
  'public.find_named_players(uuid, text[])',
  'public.find_entrants(uuid, text, boolean)',
  'public.register_players(uuid, jsonb)');

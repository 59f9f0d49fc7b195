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

drop function if exists public.register_players(uuid, jsonb, boolean);
drop function if exists public.register_players(uuid, jsonb);
-- Enters people in their order, and answers {player_id, error} for each; the error is null for who was entered. A name
-- means the player who has it, also when another director has only just entered it; a name that nobody has makes a new
-- player. Who comes while the others play can sit down at once: he is entered as playing. Each table is written once
-- for the whole list, as every write is told to all who follow the tournament.
create or replace function public.register_players(p_tournament_id uuid, p_people jsonb) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(p_tournament_id);
  free integer := app.free_places(tournament);
  entered uuid[] := array(select player_id from public.tournament_registrations where tournament_id = tournament.id);
  -- Whom this list has made, by their names.
  made jsonb := '{}';
  entrants jsonb := '[]';
  answer jsonb := '[]';
  person record;
  error text;
begin
  perform app.insist_on_play(tournament);
  perform app.count_search(jsonb_array_length(p_people));
  for person in
    select *, false as is_new from jsonb_to_recordset(p_people) as person (
      player_id uuid, name text, email text, phone text, telegram text, chips integer, seat_number integer,
      is_playing boolean)
  loop
    person.player_id := coalesce(person.player_id, app.find_by_name(person.name, tournament.clan_id),
                                 (made ->> app.name_key(person.name))::uuid);
    person.is_new := person.player_id is null;
    error := case when free <= 0 then 'Tournament is full'
      when person.player_id = any (entered) then 'Already registered' end;
    if error is null then
      if person.is_new then
        person.player_id := gen_random_uuid();
        made := made || jsonb_build_object(app.name_key(person.name), person.player_id);
      end if;
      entered := entered || person.player_id;
      entrants := entrants || to_jsonb(person);
      free := free - 1;
    end if;
    answer := answer || jsonb_build_object('player_id', person.player_id, 'error', error);
  end loop;

  insert into public.players (id, name, email, phone, telegram)
    select player_id, name, email, phone, telegram from jsonb_to_recordset(entrants) as entrant (
      player_id uuid, name text, email text, phone text, telegram text, is_new boolean) where is_new;
  -- Lists go by the time of registering.
  insert into public.tournament_registrations (tournament_id, player_id, status, chips, created_at)
    select tournament.id, (entrant ->> 'player_id')::uuid,
      case when (entrant ->> 'is_playing')::boolean then 'playing' else 'registered' end,
      coalesce((entrant ->> 'chips')::integer, tournament.starting_chips), clock_timestamp() + place * interval '1 us'
    from jsonb_array_elements(entrants) with ordinality as entrants (entrant, place);
  delete from public.tournament_queue where tournament_id = tournament.id and player_id = any (entered);
  perform app.offer_places(tournament);
  if tournament.clan_id is not null then
    insert into public.clan_members (player_id, clan_id)
      select (entrant ->> 'player_id')::uuid, tournament.clan_id from jsonb_array_elements(entrants) as entrant
      on conflict do nothing;
  end if;
  perform public.move_player_seat(tournament.id, player_id, seat_number)
    from jsonb_to_recordset(entrants) as entrant (player_id uuid, seat_number integer) where seat_number is not null;
  if entrants @? '$[*] ? (@.is_playing == true)' then
    perform app.give_places(tournament.id);
  end if;
  return answer;
end $$;

call app.offer_to('authenticated',
  'public.find_named_players(uuid, text[])',
  'public.register_players(uuid, jsonb)');

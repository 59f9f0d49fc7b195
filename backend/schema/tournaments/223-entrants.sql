-- Whom a director enters: people he knows by name, and new ones.

set local check_function_bodies = off;

-- The new players of a list, its entries, and their club's members. Each table is written once for the whole list, as every write
-- is told to all who follow the tournament.
create or replace function app.store_entrants(tournament public.tournaments, entrants jsonb) returns void
language plpgsql as $$
declare
  entered_at constant timestamptz := clock_timestamp();
  typed record;
  known jsonb;
begin
  insert into public.players (id, clan_id, name, email, phone, telegram, telegram_username, created_at)
    select player_id, tournament.clan_id, name, entrant.email, entrant.phone, entrant.telegram, contacts.telegram_username,
      entered_at + place * interval '1 us'
    from jsonb_array_elements(entrants) with ordinality as entrants (one, place),
      jsonb_to_record(one) as entrant (
        player_id uuid, name text, email text, phone text, telegram text, is_new boolean, line jsonb)
    cross join app.read_contacts(line) as contacts where is_new;
  -- Lists go by the time of registering, which also tells whom this list has made, and who was no member before.
  insert into public.tournament_registrations (tournament_id, player_id, status, chips, created_at)
    select tournament.id, (entrant ->> 'player_id')::uuid,
      case when (entrant ->> 'is_playing')::boolean then 'playing' else 'registered' end,
      coalesce((entrant ->> 'chips')::bigint, tournament.starting_chips), entered_at + place * interval '1 us'
    from jsonb_array_elements(entrants) with ordinality as entrants (entrant, place);
  if tournament.clan_id is not null then
    insert into public.clan_members (player_id, clan_id, joined_at)
      select (entrant ->> 'player_id')::uuid, tournament.clan_id, entered_at + place * interval '1 us'
      from jsonb_array_elements(entrants) with ordinality as entrants (entrant, place)
      on conflict do nothing;
    perform app.keep_typed_name(tournament.clan_id, (entrant ->> 'player_id')::uuid, entrant -> 'line' ->> 'name',
        entered_at + place * interval '1 us')
      from jsonb_array_elements(entrants) with ordinality as entrants (entrant, place) where not (entrant ->> 'is_new')::boolean;
    for typed in
      select entry.id, entrant.* from jsonb_to_recordset(entrants) as entrant (player_id uuid, is_new boolean, line jsonb)
        join public.tournament_registrations as entry using (player_id)
        where tournament_id = tournament.id and not is_new and app.has_contacts(line)
    loop
      known := app.noted_contacts(tournament.clan_id, typed.player_id);
      perform app.keep_contacts(tournament.clan_id, typed.player_id, typed.line);
      insert into app.typed_contacts
        values (typed.id, known, app.noted_contacts(tournament.clan_id, typed.player_id));
    end loop;
  end if;
end $$;

-- Enters people in their order, and answers {player_id, name, error, entry_id, seat} for each; the error is null for who was entered.
-- Each is the player whom `app.find_people` means, also when another director has only just entered him, or a new one; or
-- who was chosen, by `player_id`, as `app.find_person` takes it. Where a member may be meant who doesn't fit, nobody is entered unless
-- the director has seen that (`is_checked`); pages of earlier versions show these words as they stand. Who comes while the others play can sit down at once: he
-- is entered as playing.
create or replace function public.register_players(
  p_tournament_id uuid, p_people jsonb, p_more_places integer default 0
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.add_places(app.take_tournament(p_tournament_id), p_more_places);
  free integer := app.free_places(tournament);
  entered uuid[] := array(select player_id from public.tournament_registrations where tournament_id = tournament.id);
  -- Whom this list has made, by what it says about them.
  made jsonb := '{}';
  entrants jsonb := '[]';
  answer jsonb := '[]';
  person record;
  key text;
  fitting uuid[];
  -- Somebody has his name or his number, and may be another one.
  is_doubtful boolean;
  error text;
begin
  perform app.insist_on_play(tournament);
  perform app.try_noting(tournament.clan_id, p_people);
  perform app.count_sought_lines(p_people);
  -- Somebody new who is entered in two tournaments at once is noted once.
  perform app.hold_club(tournament.clan_id)
    where p_people @? '$[*] ? (!exists(@.player_id) || @.player_id == null)';
  for person in
    select sent.*, false as is_new, line from jsonb_array_elements(p_people) as told,
      app.as_own(told, tournament.clan_id) as line, jsonb_to_record(line) as sent (
      player_id uuid, name text, email text, phone text, telegram text, chips bigint, seat_number integer,
      is_playing boolean, is_checked boolean)
  loop
    key := concat_ws(' ', app.name_key(person.name), person.phone, person.telegram);
    select coalesce(array_agg(id) filter (where fits), '{}'), count(*) > 0 into fitting, is_doubtful
      from app.find_people(person.line, tournament.clan_id)
      where person.player_id is null and not app.is_noted_elsewhere(id, tournament.clan_id);
    person.player_id := coalesce(
      person.player_id, case cardinality(fitting) when 1 then fitting[1] end, (made ->> key)::uuid);
    error := case when cardinality(fitting) > 1 then 'Several have this name'
      when person.player_id is null and is_doubtful and person.is_checked is not true then 'Может быть, это игрок клуба. Выберите, кто это'
      when person.player_id = any (entered) then 'Already registered'
      when free <= 0 then 'Tournament is full' end;
    if error is null then
      person.is_new := not exists (select from public.players where id = person.player_id);
      if person.is_new and coalesce(trim(person.name), '') = '' then
        raise exception 'Такого игрока больше нет' using errcode = 'PT404';
      elsif person.is_new then
        person.player_id := coalesce(person.player_id, gen_random_uuid());
        made := made || jsonb_build_object(key, person.player_id);
      end if;
      entered := entered || person.player_id;
      entrants := entrants || to_jsonb(person);
      free := free - 1;
    end if;
    answer := answer || jsonb_build_object('player_id', person.player_id, 'error', error);
  end loop;

  perform app.store_entrants(tournament, entrants);
  -- Where somebody was taken out of the queue before, this isn't what brought him in.
  delete from app.taken_from_queue where tournament_id = tournament.id and player_id in (
    select (entrant ->> 'player_id')::uuid from jsonb_array_elements(entrants) as entrant);
  delete from public.tournament_queue where tournament_id = tournament.id and player_id = any (entered);
  tournament := app.keep_taken_places(tournament, p_more_places);
  perform app.offer_places(tournament);
  perform public.move_player_seat(tournament.id, player_id, coalesce(seat_number, app.draw_seat(tournament)))
    from jsonb_to_recordset(entrants) as entrant (player_id uuid, seat_number integer, is_playing boolean)
    where seat_number is not null or is_playing;
  if entrants @? '$[*] ? (@.is_playing == true)' then
    perform app.settle(tournament.id, app.surplus(tournament.id));
    perform app.give_places(tournament.id);
  end if;
  return (
    select coalesce(jsonb_agg(line || jsonb_strip_nulls(jsonb_build_object(
      'name', player.name, 'entry_id', entry.id, 'seat', seat_number)) order by place), '[]')
    from jsonb_array_elements(answer) with ordinality as lines (line, place)
    left join public.players as player on player.id = (line ->> 'player_id')::uuid
    left join public.tournament_registrations as entry on entry.tournament_id = tournament.id
      and entry.player_id = (line ->> 'player_id')::uuid and line ->> 'error' is null);
end $$;

call app.offer_to('authenticated',
  'public.register_players(uuid, jsonb, integer)');

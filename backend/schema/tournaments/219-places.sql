-- Who stands on which place, and how a tournament ends.

-- Places follow from the order in which players went out: the last one out stands right behind
-- those in play. Who is in play has no place yet, except the last one left.
create or replace function app.give_places(tournament uuid) returns void
language sql as $$
  with standing as (
    select id, app.in_play(status) as plays,
      count(*) filter (where app.in_play(status)) over () as players_left,
      row_number() over (
        order by app.in_play(status) desc, eliminated_at desc, final_position, created_at, id) as place
    from public.tournament_registrations
    where tournament_id = tournament and (app.in_play(status) or status = 'eliminated')
  ),
  given as (
    select id, case when not plays or players_left = 1 then place end as place from standing
  )
  update public.tournament_registrations as entry set final_position = given.place
  from given where given.id = entry.id and entry.final_position is distinct from given.place
$$;

create or replace function public.calculate_final_positions(tournament_id_param uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(tournament_id_param);
begin
  perform app.insist_on_play(tournament);
  perform app.give_places(tournament.id);
end $$;

-- The places if the tournament ends now: who is left by his stack, then the others as they went out. Who was
-- neither confirmed nor seated has not played; where nobody was, all have.
create or replace function app.final_places(tournament uuid) returns table (entry_id uuid, place integer)
language sql stable as $$
  with field as (
    select entry.*, status <> 'registered' or seat_number is not null as has_come
    from public.tournament_registrations as entry where tournament_id = tournament and status <> 'waitlisted'
  )
  select id, row_number() over (order by
    status = 'eliminated', case when status <> 'eliminated' then chips end desc,
    eliminated_at desc, final_position, created_at, id)
  from field where has_come or not exists (select from field where has_come)
$$;

-- Ends play: the clock stops, and everybody who has played gets his place. Whoever enters an evening afterwards, from paper, begins
-- it long after its time: it was played then.
create or replace function app.end_tournament(tournament public.tournaments, word text) returns void
language plpgsql as $$
declare
  ended constant timestamptz := clock_timestamp();
  begun constant timestamptz := coalesce(tournament.started_at, ended);
  late constant interval := case when begun > tournament.start_time + interval '12 hours' then begun - tournament.start_time else '0' end;
begin
  if app.is_finished(tournament.status) then
    return;
  elsif tournament.status = 'cancelled' then
    raise exception 'Турнир отменён';
  end if;
  update public.tournament_registrations as entry
    set status = 'eliminated', final_position = place, eliminated_at = coalesce(eliminated_at, ended)
    from app.final_places(tournament.id) where entry_id = entry.id;
  -- Tickets came back when the evening was forgotten.
  update public.tournament_registrations set ticket_id = freed_ticket_id, freed_ticket_id = null
    where tournament_id = tournament.id and freed_ticket_id is not null and final_position is not null;
  -- Nobody can be sold anything any more.
  update public.tournament_registrations set
    pending_reentry = false, pending_reentry_at = null, pending_addon = false, pending_addon_at = null
    where tournament_id = tournament.id and (pending_reentry or pending_addon);
  update public.tournaments set
    status = word, started_at = started_at - late, finished_at = ended - late, registration_open = false,
    timer_remaining = app.seconds_left(tournament), level_started_at = null
    where id = tournament.id;
  perform app.note_end(tournament.id);
  -- Nothing can be undone any more.
  delete from app.entry_notes where tournament_id = tournament.id;
  delete from app.ended_terms where tournament_id = tournament.id;
  delete from app.typed_contacts where entry_id in (
    select id from public.tournament_registrations where tournament_id = tournament.id);
end $$;

-- A director ends the tournament that he was shown (`read_rated_tournaments`), or is asked anew.
create or replace function app.insist_on_version(tournament public.tournaments, version text) returns void
language plpgsql as $$
begin
  if not app.is_finished(tournament.status) and app.version_of(app.rated_tournament(tournament)) <> version then
    raise exception 'Турнир изменился, пока вы решали' using errcode = 'PT409';
  end if;
end $$;

-- Stores what a director has decided when he was asked: the stacks as he has counted them, told as `change_entries` takes them,
-- and without those who never came. Answers the version that is to end.
create or replace function public.prepare_end(
  p_tournament_id uuid, p_changes jsonb default '[]', p_entry_ids uuid[] default '{}', p_version text default null
) returns text
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(p_tournament_id);
begin
  perform app.insist_on_play(tournament);
  perform app.insist_on_version(tournament, p_version);
  perform public.change_entries(tournament.id, p_changes) where p_changes <> '[]';
  perform public.remove_entries(tournament.id, p_entry_ids) where p_entry_ids <> '{}';
  return app.version_of(app.rated_tournament(tournament));
end $$;

-- Without a version it ends as it is: the last question says so, and earlier pages send none.
create or replace function public.complete_tournament(tournament_id_param uuid, p_version text default null) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(tournament_id_param);
begin
  perform app.insist_on_version(tournament, p_version);
  perform app.end_tournament(tournament, 'completed');
end $$;

call app.offer_to('authenticated',
  'public.calculate_final_positions(uuid)',
  'public.prepare_end(uuid, jsonb, uuid[], text)',
  'public.complete_tournament(uuid, text)');

-- Joining and leaving a tournament, eliminations and places.

create or replace function app.in_play(status text) returns boolean
language sql immutable as $$
  select status in ('playing', 'active', 'winner')
$$;

-- The tournament with all its entries.
create or replace function app.take_entries(tournament uuid) returns public.tournaments
language plpgsql as $$
declare
  taken public.tournaments := app.take_tournament(tournament);
begin
  perform from public.tournament_registrations where tournament_id = tournament order by id for no key update;
  return taken;
end $$;

-- Once a tournament is over its places stand: the rating tools correct one of them and leave the others alone.
create or replace function app.insist_on_play(tournament public.tournaments) returns void
language plpgsql as $$
begin
  if app.is_finished(tournament.status) then
    raise exception 'Турнир уже завершён' using errcode = 'PT409';
  end if;
end $$;

-- What the stacks hold beyond what was sold, or below 0 lack, since they are also counted at the tables.
create or replace function app.surplus(tournament uuid) returns bigint
language sql as $$
  select coalesce(sum(chips - sold_chips), 0)::bigint from public.tournament_registrations
  where tournament_id = tournament and (app.in_play(status) or status = 'eliminated')
$$;

-- Who holds the chips, the largest stack first: those in play or, once nobody is, the last one who went out.
create or replace function app.chip_holders(tournament uuid) returns uuid[]
language sql as $$
  select coalesce(
    array_agg(id order by chips desc, id) filter (where app.in_play(status)),
    (array_agg(id order by eliminated_at desc, id) filter (where status = 'eliminated'))[1:1],
    '{}')
  from public.tournament_registrations where tournament_id = tournament
$$;

-- Gives them so many more, by entry, or takes them back. What is missing then comes from the largest stack.
create or replace function app.add_chips(holders uuid[], parts jsonb) returns void
language sql as $$
  with wanted as (
    select id, chips + coalesce((parts -> id::text)::bigint, 0) as stack
    from public.tournament_registrations where id = any (holders)
  ),
  added as (
    select id, stack, sum(stack) over (order by stack >= 0, stack desc, id) as total from wanted
  )
  update public.tournament_registrations as entry set chips = greatest(0, total) - greatest(0, total - stack)
    from added where added.id = entry.id and chips <> greatest(0, total) - greatest(0, total - stack)
$$;

-- However things are done and undone, those in play hold what was sold, and what had been counted beyond that before.
create or replace function app.settle(tournament uuid, surplus bigint) returns void
language plpgsql as $$
declare
  holders constant uuid[] := app.chip_holders(tournament);
  late public.tournament_registrations;
  note app.entry_notes;
  missing bigint;
begin
  -- Who went out last had nobody to leave his chips to until somebody came back.
  for late in
    select * from public.tournament_registrations
    where tournament_id = settle.tournament and status = 'eliminated' and chips <> 0 and id <> all (holders)
  loop
    update public.tournament_registrations set chips = 0 where id = late.id;
    update app.entry_notes set heirs = holders, chips = 0
      where entry_id = late.id and eliminated_at = late.eliminated_at returning * into note;
    perform app.pass_on(note, late.chips);
  end loop;
  select sum(sold_chips) + surplus - sum(chips) filter (where id = any (holders)) into missing
    from public.tournament_registrations
    where tournament_id = settle.tournament and (app.in_play(status) or status = 'eliminated');
  if missing <> 0 then
    perform app.add_chips(holders, jsonb_object_agg(id, app.part_of(missing, cardinality(holders), nth)))
      from unnest(holders) with ordinality as sharing (id, nth);
  end if;
end $$;

create or replace function public.register_tournament_safe(
  p_tournament_id uuid, p_player_id uuid, out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments;
  is_staff boolean := app.runs_tournament(p_tournament_id);
  is_offered boolean;
begin
  success := false;
  if not (is_staff or app.owns_player(p_player_id)) then
    error := 'Можно записать только себя';
    return;
  end if;
  -- The lock makes those who enter at the same moment wait for each other, so the limit holds.
  select * into tournament from public.tournaments where id = p_tournament_id for no key update;
  if not is_staff then
    -- A place that has just become free goes to those who wait.
    perform app.offer_places(tournament);
  end if;
  is_offered := exists (select from public.tournament_queue
    where tournament_id = tournament.id and player_id = p_player_id and app.is_offered(notified_at));
  error := case
    when tournament.id is null then 'Турнир не найден'
    when (is_staff or is_offered) and app.is_finished(tournament.status) then 'Турнир уже завершён'
    when exists (select from public.tournament_registrations
      where tournament_id = tournament.id and player_id = p_player_id) then 'Already registered'
    -- He has been promised this place, also if the last one has been given away since.
    when is_offered and tournament.status <> 'cancelled' then null
    when not is_staff and not app.takes_entries(tournament) then 'Регистрация закрыта'
    -- Others may not take what somebody from the queue has been offered; the director decides for himself.
    when app.free_places(tournament) <= case when is_staff then 0 else (
      select count(*) from public.tournament_queue
      where tournament_id = tournament.id and player_id <> p_player_id and app.is_offered(notified_at)) end
      then 'Tournament is full'
  end;
  success := error is null;
  if success then
    if tournament.clan_id is not null and app.owns_player(p_player_id) then
      perform app.join_club(p_player_id, tournament.clan_id);
    elsif tournament.clan_id is not null then
      perform public.ensure_club_membership(p_player_id, tournament.clan_id);
    end if;
    -- Lists go by the time of registering; `now()` would be the same for all who are entered together.
    insert into public.tournament_registrations (tournament_id, player_id, chips, created_at)
      values (tournament.id, p_player_id, tournament.starting_chips, clock_timestamp());
    delete from public.tournament_queue where tournament_id = tournament.id and player_id = p_player_id;
    perform app.offer_places(tournament);
  end if;
  -- Counted last, since a whole hall shares its line.
  if not is_staff then
    perform app.keep_pace();
  end if;
end $$;

-- Names the entry by its id, or by tournament and player. His place goes to the next in the queue. Who sits in a game that
-- others have entered him in goes out of it: what was paid stays in the pool, and the director sees it and can undo it.
create or replace function public.remove_tournament_registration(
  p_registration_id uuid default null,
  p_tournament_id uuid default null,
  p_player_id uuid default null,
  out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments;
  entry public.tournament_registrations;
begin
  p_tournament_id := coalesce(
    (select tournament_id from public.tournament_registrations where id = p_registration_id),
    p_tournament_id);
  select * into tournament from public.tournaments where id = p_tournament_id for no key update;
  select * into entry from public.tournament_registrations
    where tournament_id = p_tournament_id and (id = p_registration_id or p_registration_id is null
      and player_id = p_player_id);
  if entry.id is null then
    raise exception 'Регистрация не найдена' using errcode = 'PT404';
  elsif not app.runs_tournament(entry.tournament_id) then
    if not app.owns_player(entry.player_id) then
      perform app.refuse('Нельзя отменить чужую регистрацию');
    end if;
    perform app.insist_on_play(tournament);
    if app.in_play(entry.status) and not entry.is_own then
      perform from public.tournament_registrations where tournament_id = tournament.id order by id for no key update;
      perform app.go_out(held) from public.tournament_registrations as held where id = entry.id;
      success := true;
      return;
    elsif not app.may_leave(entry) then
      perform app.refuse('Вы уже в игре: отменить участие может только директор турнира');
    end if;
  elsif app.is_finished(tournament.status) and (entry.final_position is not null or entry.status = 'eliminated') then
    -- He has paid, even if he has no result, and the places of the others stand.
    raise exception 'Турнир уже завершён, игрок в нём играл' using errcode = 'PT409';
  end if;
  delete from public.tournament_registrations where id = entry.id;
  if app.in_play(entry.status) or entry.status = 'eliminated' then
    perform app.give_places(entry.tournament_id);
  end if;
  perform app.offer_places(tournament);
  success := true;
end $$;

-- Several entries of one tournament, all or none. Those that another director has just removed are gone already.
create or replace function public.remove_entries(
  p_tournament_id uuid, p_entry_ids uuid[], p_more_places integer default 0
) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform app.add_places(app.take_tournament(p_tournament_id), p_more_places);
  perform public.remove_tournament_registration(id) from public.tournament_registrations
    where tournament_id = p_tournament_id and id = any (p_entry_ids);
  if not found then
    raise exception 'Регистрация не найдена' using errcode = 'PT404';
  end if;
end $$;

-- Undoes that entries were removed: each is as it was, on its old seat where that is free.
create or replace function public.return_entries(
  p_tournament_id uuid, p_entry_ids uuid[], p_more_places integer default 0
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.add_places(app.take_entries(p_tournament_id), p_more_places);
  surplus constant bigint := app.surplus(tournament.id);
  note app.entry_notes;
  gone app.entry_notes;
  entry public.tournament_registrations;
begin
  perform app.insist_on_play(tournament);
  for note in
    select distinct on (entry_id) * from app.entry_notes
    where tournament_id = tournament.id and entry_id = any (p_entry_ids) order by entry_id, id desc
  loop
    entry := jsonb_populate_record(null::public.tournament_registrations, note.before);
    -- Somebody may have been quicker, or he has entered anew, has left by himself since, or is gone for good.
    continue when note.is_undone or exists (select from public.tournament_registrations
      where tournament_id = tournament.id and player_id = entry.player_id)
      or not exists (select from public.players where id = entry.player_id);
    note.chips := app.take_back(note);
    entry.chips := entry.sold_chips;
    entry.seat_number := app.seat_again(tournament, entry.seat_number) where entry.seat_number is not null;
    insert into public.tournament_registrations select entry.*;
    -- What he had left when he went out is theirs again who got it.
    for gone in
      update app.entry_notes set is_undone = false
      where entry_id = entry.id and eliminated_at is not null and is_undone and chips <> 0 returning *
    loop
      update app.entry_notes set chips = 0 where id = gone.id;
      perform app.pass_on(gone, gone.chips);
      note.chips := note.chips - gone.chips;
    end loop;
    update public.tournament_registrations set chips = greatest(0, chips + note.chips) where id = entry.id;
  end loop;
  if app.free_places(tournament) < 0 then
    perform app.refuse_beyond_limit();
  end if;
  tournament := app.keep_taken_places(tournament, p_more_places);
  perform app.settle(tournament.id, surplus);
  perform app.give_places(tournament.id);
end $$;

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

-- Gives the heirs of a stack so many chips more, or takes them back. Who has left his own stack since has left his part of
-- this one with it. What is missing, because a stack was counted meanwhile, comes from the largest. Answers the part that has
-- come round to him who left the stack.
create or replace function app.pass_on(note app.entry_notes, amount bigint) returns bigint
language plpgsql strict as $$
declare
  parts jsonb := jsonb_build_object(note.entry_id, amount);
  later app.entry_notes;
  part bigint;
begin
  for later in
    select * from app.entry_notes where tournament_id = note.tournament_id and id >= note.id
      and not is_undone and heirs <> '{}' order by id
  loop
    part := parts -> later.entry_id::text;
    if part <> 0 then
      select parts - later.entry_id::text || jsonb_object_agg(heir, coalesce((parts -> heir::text)::bigint, 0)
          + app.part_of(later.chips + part, players, nth) - app.part_of(later.chips, players, nth)) into parts
        from unnest(later.heirs) with ordinality as heirs (heir, nth), cardinality(later.heirs) as players;
      update app.entry_notes set chips = chips + part where id = later.id;
    end if;
  end loop;
  perform app.add_chips(
    array(select id from public.tournament_registrations where tournament_id = note.tournament_id and app.in_play(status)), parts);
  return coalesce((parts -> note.entry_id::text)::bigint, 0);
end $$;

create or replace function app.part_of(chips bigint, players integer, nth bigint) returns bigint
language sql immutable as $$
  select floor((chips + players - nth) / players::numeric)::bigint
$$;

-- What an entry has left of its stack goes to those in play, so that they hold what was sold; what it lacks, below 0, comes
-- from the largest stack. Null: he keeps his stack.
create or replace function app.leave_stack(
  entry public.tournament_registrations, amount bigint, gone_at timestamptz default null
) returns app.entry_notes
language plpgsql as $$
declare
  heirs_ uuid[] := array(
    select id from public.tournament_registrations
    where tournament_id = entry.tournament_id and app.in_play(status) and id <> entry.id
    order by chips desc, id limit case when amount < 0 then 1 end);
  note app.entry_notes;
begin
  if amount is null then
    heirs_ := '{}';
  end if;
  insert into app.entry_notes as known (tournament_id, entry_id, before, eliminated_at, heirs)
    values (entry.tournament_id, entry.id, to_jsonb(entry), gone_at, heirs_)
    -- The same elimination again, after it was undone by mistake: the same players get the chips.
    on conflict (entry_id, eliminated_at) do update set is_undone = false, before = excluded.before,
      heirs = case when known.heirs = '{}' then excluded.heirs else known.heirs end
    returning * into note;
  perform app.pass_on(note, amount);
  return note;
end $$;

-- Undoes that somebody left chips, and answers how many he has again. Below 0 he gives back what he can.
create or replace function app.take_back(note app.entry_notes) returns bigint
language plpgsql as $$
declare
  returned constant bigint := greatest(note.chips, -coalesce(
    (select chips from public.tournament_registrations where id = note.entry_id),
    (note.before ->> 'sold_chips')::bigint));
begin
  perform app.pass_on(note, -returned);
  update app.entry_notes set is_undone = true where id = note.id;
  update public.tournament_registrations set chips = chips + returned where id = note.entry_id and returned <> 0;
  return returned;
end $$;

-- However an entry is deleted, only the chips that were sold with it go: what he left when he went out is his again, and what
-- he has beyond that stays in play. Whoever cancels his own entry isn't brought back by others.
create or replace function app.leave_removed() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  has_played constant boolean := app.in_play(old.status) or old.status = 'eliminated';
  surplus bigint;
  rest bigint := case when has_played then old.chips - old.sold_chips end;
  gone app.entry_notes;
begin
  if not exists (select from public.tournaments where id = old.tournament_id and not app.is_finished(status)) then
    return null;
  elsif not (has_played or app.runs_tournament(old.tournament_id)) then
    update app.entry_notes set is_undone = true
      where tournament_id = old.tournament_id and before ->> 'player_id' = old.player_id::text;
    return null;
  end if;
  surplus := app.surplus(old.tournament_id) + coalesce(rest, 0);
  for gone in
    select * from app.entry_notes
    where entry_id = old.id and eliminated_at is not null and not is_undone and chips <> 0 order by id desc
  loop
    rest := rest + gone.chips + app.pass_on(gone, -gone.chips);
    update app.entry_notes set is_undone = true, chips = gone.chips where id = gone.id;
  end loop;
  perform app.leave_stack(old, rest);
  perform app.settle(old.tournament_id, surplus);
  return null;
end $$;
create or replace trigger leave_removed after delete on public.tournament_registrations
  for each row execute function app.leave_removed();

-- Takes a player out. To be called by whoever holds the tournament and its entries.
create or replace function app.go_out(
  entry public.tournament_registrations, gone_at timestamptz default clock_timestamp()
) returns app.entry_notes
language plpgsql as $$
declare
  -- He had been out for a while when he was brought back by mistake, or a device tells late of it.
  asks_to_return constant boolean := coalesce(entry.pending_reentry and entry.pending_reentry_at > gone_at, false);
  surplus constant bigint := app.surplus(entry.tournament_id);
  note app.entry_notes;
begin
  if not app.in_play(entry.status) then
    raise exception 'Участие игрока ещё не подтверждено';
  end if;
  update public.tournament_registrations set
    status = 'eliminated', eliminated_at = gone_at, seat_number = null, chips = 0,
    pending_reentry = asks_to_return,
    pending_reentry_at = case when asks_to_return then pending_reentry_at end,
    pending_addon = asks_to_return and pending_addon,
    pending_addon_at = case when asks_to_return then pending_addon_at end
    where id = entry.id;
  note := app.leave_stack(entry, entry.chips, gone_at);
  perform app.settle(entry.tournament_id, surplus);
  perform app.give_places(entry.tournament_id);
  return note;
end $$;

-- Doing it twice changes nothing.
create or replace function public.redistribute_chips_on_elimination(
  eliminated_player_id uuid, tournament_id_param uuid
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(tournament_id_param);
  entry public.tournament_registrations;
begin
  perform app.insist_on_play(tournament);
  select * into entry from public.tournament_registrations
    where tournament_id = tournament.id and player_id = eliminated_player_id;
  if entry.id is null then
    raise exception 'Игрок не участвует в турнире' using errcode = 'PT404';
  elsif entry.status <> 'eliminated' then
    perform app.go_out(entry);
  end if;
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

-- Ends play: the clock stops, and everybody who has played gets his place.
create or replace function app.end_tournament(tournament public.tournaments, word text) returns void
language plpgsql as $$
declare
  ended timestamptz := clock_timestamp();
begin
  if app.is_finished(tournament.status) then
    return;
  elsif tournament.status = 'cancelled' then
    raise exception 'Турнир отменён';
  end if;
  update public.tournament_registrations as entry
    set status = 'eliminated', final_position = place, eliminated_at = coalesce(eliminated_at, ended)
    from app.final_places(tournament.id) where entry_id = entry.id;
  -- Nobody can be sold anything any more.
  update public.tournament_registrations set
    pending_reentry = false, pending_reentry_at = null, pending_addon = false, pending_addon_at = null
    where tournament_id = tournament.id and (pending_reentry or pending_addon);
  update public.tournaments set
    status = word, finished_at = ended, registration_open = false,
    timer_remaining = app.seconds_left(tournament), level_started_at = null
    where id = tournament.id;
  -- Nothing can be undone any more.
  delete from app.entry_notes where tournament_id = tournament.id;
end $$;

create or replace function public.complete_tournament(tournament_id_param uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform app.end_tournament(app.take_entries(tournament_id_param), 'completed');
end $$;

call app.offer_to('authenticated',
  'public.register_tournament_safe(uuid, uuid)',
  'public.remove_tournament_registration(uuid, uuid, uuid)',
  'public.remove_entries(uuid, uuid[], integer)',
  'public.return_entries(uuid, uuid[], integer)',
  'public.calculate_final_positions(uuid)',
  'public.redistribute_chips_on_elimination(uuid, uuid)',
  'public.complete_tournament(uuid)');

-- Changes of entries, which several directors may make at once. A screen sends what it showed along with the change: where
-- that is no longer so, nothing is changed and the director is told why.

-- The price on a player's head goes to whoever knocks him out. A knockout is stored where it wins something: the
-- tournament's own bounty or, without one, that price. `reentry` is the number of the re-entry that the player bought at
-- once.
create or replace function app.record_knockout(
  tournament public.tournaments, knocked_out uuid, knocker uuid, reentry integer default null
) returns void
language plpgsql as $$
declare
  happened timestamptz := clock_timestamp();
  price integer;
begin
  update public.tournament_bounty_targets
    set claimed_by = knocker, claimed_at = happened, is_active = false
    where tournament_id = tournament.id and player_id = knocked_out and is_active
    returning bounty_rps into price;
  if tournament.tournament_format = 'knockout' then
    price := coalesce(tournament.knockout_bounty, 0);
  end if;
  if price is not null then
    insert into public.knockouts (tournament_id, eliminator_id, eliminated_id, bounty_rps, reentry, created_at)
      values (tournament.id, knocker, knocked_out, price, reentry, happened);
  end if;
end $$;

-- Takes knockouts back. The prices that they won are on the heads again, unless there are new ones by now.
create or replace function app.forget_knockouts(ids uuid[]) returns void
language sql as $$
  with forgotten as (
    delete from public.knockouts where id = any (ids) returning tournament_id, eliminated_id, created_at
  )
  update public.tournament_bounty_targets as target
  set claimed_by = null, claimed_at = null, is_active = not exists (
    select from public.tournament_bounty_targets as newer
    where newer.tournament_id = target.tournament_id and newer.player_id = target.player_id and newer.is_active)
  from forgotten
  where target.tournament_id = forgotten.tournament_id and player_id = eliminated_id
    and claimed_at = forgotten.created_at
$$;

-- A player who is out has bought back in. Without the place that he left there would be no way back to it.
create or replace function app.note_return(entry public.tournament_registrations, bought integer) returns void
language sql as $$
  insert into app.eliminations (registration_id, eliminated_at, chips, reentry)
    values (entry.id, entry.eliminated_at, 0, bought)
    on conflict (registration_id, eliminated_at) do update set reentry = excluded.reentry
$$;

-- The re-entry with which he came back is taken back: he is out as before, since then and in his old place. What has
-- come to his stack meanwhile goes to the others, like all that he left behind.
create or replace function app.undo_return(entry public.tournament_registrations) returns void
language plpgsql as $$
declare
  gone app.eliminations;
  gone_again app.eliminations;
begin
  select * into gone from app.eliminations
    where registration_id = entry.id and reentry > entry.reentries order by reentry limit 1;
  if not found or not app.in_play(entry.status) then
    return;
  end if;
  perform public.redistribute_chips_on_elimination(entry.player_id, entry.tournament_id);
  delete from app.eliminations where (registration_id, eliminated_at) = (
    select id, eliminated_at from public.tournament_registrations where id = entry.id) returning * into gone_again;
  update app.eliminations
    set reentry = null, chips = chips + case when eliminated_at = gone.eliminated_at then gone_again.chips else 0 end
    where registration_id = entry.id and reentry > entry.reentries;
  update public.tournament_registrations set eliminated_at = gone.eliminated_at where id = entry.id;
end $$;

create or replace function app.entry_conflict(entry public.tournament_registrations, seen jsonb) returns text
language sql stable as $$
  select case
    when entry.id is null then 'Регистрация уже удалена'
    when entry.status = 'eliminated' and seen ->> 'status' <> 'eliminated' then 'Игрок уже выбыл'
    when entry.status <> seen ->> 'status' then 'Игрок уже в игре'
    when seen ? 'pending_reentry' then 'На запрос уже ответил другой директор'
    else 'Входы игрока уже изменил другой директор'
  end
$$;

-- `p_changes` is a list of {id, seen, changes, gained, knocker_id}: columns as the screen showed them,
-- columns to write, and chips that come on top of the stack as it is by now, since every elimination
-- elsewhere adds to it. Answers the entries that were changed, and where they sit; when there are none, it is a conflict.
create or replace function public.change_entries(
  p_tournament_id uuid, p_changes jsonb, p_key uuid default null
) returns table (entry_id uuid, seat integer)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(p_tournament_id);
  entry public.tournament_registrations;
  before public.tournament_registrations;
  step record;
  conflict text;
  is_changed boolean := false;
begin
  if not app.note_change('change_entries', p_key, tournament.id) then
    return query select known.id, known.seat_number from public.tournament_registrations as known
      where known.tournament_id = tournament.id
        and known.id in (select (change ->> 'id')::uuid from jsonb_array_elements(p_changes) as change);
    return;
  end if;
  perform app.insist_on_play(tournament);
  for step in
    select * from jsonb_to_recordset(p_changes)
      as step (id uuid, seen jsonb, changes jsonb, gained integer, knocker_id uuid)
  loop
    select * into entry from public.tournament_registrations
      where tournament_id = tournament.id and id = step.id;
    if entry.id is null or jsonb_populate_record(entry, step.seen) is distinct from entry then
      conflict := app.entry_conflict(entry, step.seen);
      continue;
    end if;
    before := entry;
    entry := jsonb_populate_record(entry, step.changes - array['id', 'tournament_id', 'player_id']);
    if entry.status = 'eliminated' then
      -- Nobody goes out by a change of his row: the others get his chips.
      entry.status := before.status;
    end if;
    if entry.seat_number is distinct from before.seat_number and entry.seat_number is not null then
      entry.seat_number := app.draw_seat(tournament, entry.seat_number);
    end if;
    update public.tournament_registrations set
      status = entry.status,
      seat_number = entry.seat_number,
      chips = greatest(0, entry.chips + coalesce(step.gained, 0)),
      reentries = entry.reentries,
      additional_sets = entry.additional_sets,
      pending_reentry = entry.pending_reentry,
      pending_reentry_at = entry.pending_reentry_at,
      pending_addon = entry.pending_addon,
      pending_addon_at = entry.pending_addon_at,
      answered_at = entry.answered_at
      where id = entry.id;
    if step.knocker_id is not null then
      perform app.record_knockout(tournament, entry.player_id, step.knocker_id, entry.reentries);
    end if;
    if before.status = 'eliminated' and entry.status <> 'eliminated' and entry.reentries > before.reentries then
      perform app.note_return(before, entry.reentries);
    end if;
    if entry.reentries < before.reentries then
      perform app.forget_knockouts(array(
        select id from public.knockouts
        where tournament_id = tournament.id and eliminated_id = entry.player_id and reentry > entry.reentries));
      perform app.undo_return(entry);
    end if;
    is_changed := true;
    entry_id := entry.id;
    seat := entry.seat_number;
    return next;
  end loop;
  if not is_changed and conflict is not null then
    raise exception '%', case when jsonb_array_length(p_changes) > 1
      then 'Другой директор успел раньше' else conflict end using errcode = 'PT409';
  end if;
  -- Who comes late or comes back moves those who are out down by one.
  if p_changes @? '$[*].changes ? (exists (@.status) || exists (@.reentries))' then
    perform app.give_places(tournament.id);
  end if;
end $$;

-- Answers the place. The knocker is named where a bounty hangs on it, and the re-entries that the director saw:
-- who has bought back in since is another matter. An elimination that waited on a device happened at `p_gone_at`,
-- and the places follow from that. Whoever was brought back by mistake goes out again as of then, by the same knocker.
create or replace function public.eliminate_player(
  p_tournament_id uuid, p_player_id uuid, p_knocker_id uuid default null,
  p_reentries integer default null, p_gone_at timestamptz default null, p_key uuid default null
) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(p_tournament_id);
  entry public.tournament_registrations;
  knocker uuid := p_knocker_id;
begin
  select * into entry from public.tournament_registrations
    where tournament_id = tournament.id and player_id = p_player_id;
  if not app.note_change('eliminate_player', p_key, tournament.id) then
    return entry.final_position;
  end if;
  perform app.insist_on_play(tournament);
  if entry.status = 'eliminated' then
    raise exception 'Игрок уже выбыл' using errcode = 'PT409';
  elsif entry.reentries <> p_reentries then
    raise exception 'Игрок успел войти снова' using errcode = 'PT409';
  end if;
  perform public.redistribute_chips_on_elimination(p_player_id, tournament.id);
  if p_gone_at < clock_timestamp() then
    delete from app.eliminations where registration_id = entry.id and eliminated_at = p_gone_at
      returning knocker_id into knocker;
    knocker := coalesce(p_knocker_id, knocker);
    update app.eliminations as gone set eliminated_at = p_gone_at
      from public.tournament_registrations as now
      where now.id = entry.id and registration_id = entry.id and gone.eliminated_at = now.eliminated_at;
    update public.tournament_registrations set eliminated_at = p_gone_at where id = entry.id;
    perform app.give_places(tournament.id);
  end if;
  if knocker is not null then
    perform app.record_knockout(tournament, p_player_id, knocker);
    update app.eliminations set knocker_id = knocker where (registration_id, eliminated_at) = (
      select id, eliminated_at from public.tournament_registrations where id = entry.id);
  end if;
  return (select final_position from public.tournament_registrations where id = entry.id);
end $$;

-- Undoes an elimination: the player has his stack and his seat again, and nobody the price on his head. The others give his
-- chips back in the equal parts in which they got them. If his seat is taken by now, or his table broken, he sits down on
-- `p_free_seat`, or on another one if that is taken too. Answers where he sits, 0 for no seat.
create or replace function public.restore_player(
  p_tournament_id uuid, p_player_id uuid, p_free_seat integer default null, p_key uuid default null
) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(p_tournament_id);
  table_size integer := coalesce(tournament.players_per_table, 9);
  entry public.tournament_registrations;
  behind app.eliminations;
  returned integer;
begin
  select * into entry from public.tournament_registrations
    where tournament_id = tournament.id and player_id = p_player_id;
  if entry.id is null then
    raise exception 'Регистрация уже удалена' using errcode = 'PT404';
  elsif not app.note_change('restore_player', p_key, tournament.id) then
    return coalesce(entry.seat_number, 0);
  end if;
  perform app.insist_on_play(tournament);
  if entry.status <> 'eliminated' then
    raise exception 'Игрок уже в игре' using errcode = 'PT409';
  end if;
  select * into behind from app.eliminations
    where registration_id = entry.id and eliminated_at = entry.eliminated_at;
  behind.chips := coalesce(behind.chips, 0);

  with shares as (
    select id, least(chips, behind.chips / players + (nth <= behind.chips % players)::integer) as share
    from (
      select id, chips, count(*) over () as players, row_number() over (order by chips desc, id) as nth
      from public.tournament_registrations where tournament_id = tournament.id and app.in_play(status)
    ) as playing
  ),
  given as (
    update public.tournament_registrations as heir set chips = heir.chips - share
      from shares where shares.id = heir.id and share > 0 returning share
  )
  select coalesce(sum(share), 0) into returned from given;
  update public.tournament_registrations set status = 'playing', chips = entry.chips + returned
    where id = entry.id;

  perform app.forget_knockouts(array(
    select id from public.knockouts
    where tournament_id = tournament.id and eliminated_id = p_player_id and created_at >= entry.eliminated_at));

  -- Without neighbours the table is broken.
  if (select coalesce(bool_or(seat_number = behind.seat_number), true) from public.tournament_registrations
    where tournament_id = tournament.id and status <> 'eliminated'
      and (seat_number - 1) / table_size = (behind.seat_number - 1) / table_size)
  then
    behind.seat_number := coalesce(app.draw_seat(tournament, p_free_seat), p_free_seat);
  end if;
  perform public.move_player_seat(tournament.id, p_player_id, behind.seat_number);
  perform app.give_places(tournament.id);
  return coalesce(behind.seat_number, 0);
end $$;

call app.offer_to('authenticated',
  'public.change_entries(uuid, jsonb, uuid)',
  'public.eliminate_player(uuid, uuid, uuid, integer, timestamptz, uuid)',
  'public.restore_player(uuid, uuid, integer, uuid)');

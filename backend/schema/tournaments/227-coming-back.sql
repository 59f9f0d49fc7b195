-- Undoes that players went out, or that their entries were removed.

-- Undoes an elimination: the player has his stack, his seat and his requests again, and nobody what he won by it. If his seat
-- is taken by now, or his table broken, he sits down on `p_free_seat`, or on another one if that is taken too. It was pressed at
-- `p_pressed_at`, perhaps without a connection: if he has gone out after that, it was another time. Answers where he sits, 0 for
-- no seat.
create or replace function public.restore_player(
  p_tournament_id uuid, p_player_id uuid, p_free_seat integer default null, p_key uuid default null,
  p_pressed_at timestamptz default null
) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(p_tournament_id);
  surplus constant bigint := app.surplus(tournament.id);
  entry public.tournament_registrations;
  note app.entry_notes;
  before public.tournament_registrations;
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
  -- Devices know the time to a second or so.
  elsif entry.eliminated_at > p_pressed_at + interval '5 seconds' then
    raise exception 'Игрок выбыл уже после этого' using errcode = 'PT409';
  end if;
  select * into note from app.entry_notes as gone
    where gone.entry_id = entry.id and gone.eliminated_at = entry.eliminated_at;
  before := jsonb_populate_record(entry, note.before);
  entry.seat_number := app.seat_again(tournament, before.seat_number, p_free_seat) where before.seat_number is not null;
  if entry.pending_reentry or entry.pending_addon or entry.answered_at is distinct from before.answered_at then
    -- What he has asked for since counts, or what he has been answered.
    before := entry;
  end if;
  perform app.take_back(note);
  perform app.forget_knockout(note.knockout_id);
  update public.tournament_registrations set
    status = 'playing',
    seat_number = entry.seat_number,
    pending_reentry = before.pending_reentry,
    pending_reentry_at = before.pending_reentry_at,
    pending_addon = before.pending_addon,
    pending_addon_at = before.pending_addon_at
    where id = entry.id;
  perform app.settle(tournament.id, surplus);
  perform app.give_places(tournament.id);
  return coalesce(entry.seat_number, 0);
end $$;

-- Undoes that entries were removed: each is as it was, on its old seat where that is free. Whom a colleague has entered anew
-- meanwhile isn't as he was.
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
  removed_at timestamptz;
  is_overtaken boolean := false;
begin
  perform app.insist_on_play(tournament);
  for note in
    select distinct on (entry_id) * from app.entry_notes
    where tournament_id = tournament.id and entry_id = any (p_entry_ids) order by entry_id, id desc
  loop
    entry := jsonb_populate_record(null::public.tournament_registrations, note.before);
    -- Somebody may have been quicker, or he has left by himself since, or is gone for good.
    continue when note.is_undone or not exists (select from public.players where id = entry.player_id);
    if exists (select from public.tournament_registrations
      where tournament_id = tournament.id and player_id = entry.player_id)
    then
      is_overtaken := true;
      continue;
    end if;
    removed_at := least(removed_at, note.noted_at);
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
  if is_overtaken and removed_at is null then
    raise exception 'Игрока уже записали заново' using errcode = 'PT409';
  end if;
  if app.free_places(tournament) < 0 then
    perform app.refuse_beyond_limit();
  end if;
  tournament := app.keep_taken_places(tournament, p_more_places);
  perform app.recall_offers(tournament, removed_at);
  perform app.settle(tournament.id, surplus);
  perform app.give_places(tournament.id);
end $$;

-- Undoes that players were entered, as `p_status` says, unless a colleague has confirmed them since: whoever had waited in the
-- queue waits there again, and a player or member whom the same press has made is none any more, unless something else has become
-- of him.
create or replace function public.undo_entering(
  p_tournament_id uuid, p_entry_ids uuid[], p_more_places integer default 0, p_status text default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(p_tournament_id);
  entry public.tournament_registrations;
begin
  perform app.insist_on_play(tournament);
  if not exists (
    select from public.tournament_registrations where tournament_id = tournament.id and id = any (p_entry_ids))
  then
    -- The answer was lost, or a colleague was quicker.
    return;
  end if;
  perform app.add_places(tournament, p_more_places);
  for entry in
    select * from public.tournament_registrations where tournament_id = tournament.id and id = any (p_entry_ids) order by id
  loop
    if entry.status = 'eliminated' or entry.status <> p_status or entry.reentries + entry.additional_sets > 0 then
      raise exception '%', app.entry_conflict(entry, jsonb_build_object('status', coalesce(p_status, 'registered')))
        using errcode = 'PT409';
    end if;
    perform app.return_contacts(tournament.clan_id, entry.player_id, before) from app.typed_contacts
      where entry_id = entry.id and written = app.noted_contacts(tournament.clan_id, entry.player_id);
    delete from app.club_names
      where clan_id = tournament.clan_id and player_id = entry.player_id and is_typed and kept_at = entry.created_at;
    if exists (
      select from app.taken_from_queue where tournament_id = tournament.id and player_id = entry.player_id)
    then
      perform public.return_to_queue(tournament.id, entry.player_id, p_status => entry.status);
    else
      perform app.remove_entry(entry, true);
      perform app.forget_newcomer(tournament, entry);
    end if;
  end loop;
end $$;

-- `register_players` gives a player whom it makes, and a member, the time of the entry.
create or replace function app.forget_newcomer(
  tournament public.tournaments, entry public.tournament_registrations
) returns void
language plpgsql as $$
begin
  delete from public.clan_members
    where clan_id = tournament.clan_id and player_id = entry.player_id and joined_at = entry.created_at
      and not is_own and coalesce(role, 'member') = 'member'
      and not exists (
        select from public.tournament_registrations as other join public.tournaments as evening on evening.id = tournament_id
        where player_id = entry.player_id and clan_id = tournament.clan_id);
  if exists (select from public.players where id = entry.player_id and created_at = entry.created_at and user_id is null) then
    -- Nobody has taken him out of the club: he never belonged to it.
    delete from app.removed_members where clan_id = tournament.clan_id and player_id = entry.player_id;
    perform app.delete_players(array[entry.player_id]) where app.reference_to(entry.player_id) is null;
  end if;
end $$;

call app.offer_to('authenticated',
  'public.restore_player(uuid, uuid, integer, uuid, timestamptz)',
  'public.return_entries(uuid, uuid[], integer)',
  'public.undo_entering(uuid, uuid[], integer, text)');

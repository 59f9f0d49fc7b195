-- Players go out, or their entries are removed. How either is undone stands in `227-coming-back.sql`.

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

-- Answers the place. The knocker is named where a bounty hangs on it, and the re-entries that the director saw:
-- who has bought back in since is another matter. An elimination that waited on a device happened at `p_gone_at`,
-- and the places follow from that. Whoever was brought back by mistake goes out again as of then, by the same knocker. Where more
-- add-ons were sold to him than that device knew of (`p_additional_sets`), it may have been before or after: the director is told.
-- Where a colleague has just noted the same, nobody has to look again (`PT410`).
create or replace function public.eliminate_player(
  p_tournament_id uuid, p_player_id uuid, p_knocker_id uuid default null,
  p_reentries integer default null, p_gone_at timestamptz default null, p_key uuid default null,
  p_additional_sets integer default null
) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(p_tournament_id);
  entry public.tournament_registrations;
  note app.entry_notes;
begin
  select * into entry from public.tournament_registrations
    where tournament_id = tournament.id and player_id = p_player_id;
  if entry.id is null then
    raise exception 'Игрок не участвует в турнире' using errcode = 'PT404';
  elsif not app.note_change('eliminate_player', p_key, tournament.id) then
    return entry.final_position;
  end if;
  perform app.insist_on_play(tournament);
  if entry.status = 'eliminated' then
    select * into note from app.entry_notes as gone
      where gone.entry_id = entry.id and gone.eliminated_at = entry.eliminated_at;
    raise exception 'Игрок уже выбыл' using errcode = case
      when entry.reentries = p_reentries and note.knocker_id is not distinct from p_knocker_id
        and entry.eliminated_at < p_gone_at + interval '1 minute' then 'PT410' else 'PT409' end;
  elsif entry.reentries <> p_reentries then
    raise exception 'Игрок успел войти снова' using errcode = 'PT409';
  end if;
  note := app.go_out(entry, least(p_gone_at, clock_timestamp()));
  note.knocker_id := coalesce(p_knocker_id, note.knocker_id);
  update app.entry_notes set knocker_id = note.knocker_id,
    knockout_id = app.record_knockout(tournament, p_player_id, note.knocker_id) where id = note.id;
  if entry.additional_sets > p_additional_sets then
    perform set_config('platform.told',
      name || ': игрок исключён, но другой директор продал ему доп. набор. Если он играет, верните его', true)
      from public.players where id = p_player_id;
  end if;
  return (select final_position from public.tournament_registrations where id = entry.id);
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
    where has_played and entry_id = old.id and eliminated_at is not null and not is_undone and chips <> 0 order by id desc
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

-- His place goes to the next in the queue. Who sits in a game that others have entered him in, and says so himself, goes out of
-- it: what was paid stays in the pool, and the director sees it and can undo it.
create or replace function app.remove_entry(entry public.tournament_registrations, is_staff boolean) returns void
language plpgsql as $$
declare
  tournament public.tournaments;
begin
  select * into tournament from public.tournaments where id = entry.tournament_id for no key update;
  select * into entry from public.tournament_registrations where id = entry.id;
  if entry.id is null then
    raise exception 'Регистрация не найдена' using errcode = 'PT404';
  elsif not is_staff then
    perform app.insist_on_play(tournament);
    if app.in_play(entry.status) and not entry.is_own then
      perform from public.tournament_registrations where tournament_id = tournament.id order by id for no key update;
      perform app.go_out(held) from public.tournament_registrations as held where id = entry.id;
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
end $$;

-- Names the entry by its id, or by tournament and player. On his own page a director whom a colleague has entered is a player
-- like others. `p_plays` is what a player has read of himself: a place that he gives back and a game that he leaves are two things.
create or replace function public.remove_tournament_registration(
  p_registration_id uuid default null,
  p_tournament_id uuid default null,
  p_player_id uuid default null,
  p_plays boolean default null,
  out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  entry public.tournament_registrations;
  is_staff boolean;
  is_himself boolean;
  plays boolean;
begin
  select * into entry from public.tournament_registrations
    where id = p_registration_id
      or p_registration_id is null and tournament_id = p_tournament_id and player_id = p_player_id;
  is_staff := app.runs_tournament(entry.tournament_id);
  is_himself := app.owns_player(entry.player_id);
  if entry.id is not null and not (is_staff or is_himself) then
    perform app.refuse('Нельзя отменить чужую регистрацию');
  end if;
  perform from public.tournaments where id = entry.tournament_id for no key update;
  select app.in_play(status) into plays from public.tournament_registrations where id = entry.id and not is_own;
  if plays <> p_plays then
    raise exception '%', case when plays
      then 'Директор уже отметил, что вы пришли. Если вы не играете, скажите ему'
      else 'Вы уже не в игре' end using errcode = 'PT409';
  end if;
  perform app.remove_entry(entry, is_staff and not (is_himself and app.in_play(entry.status) and not entry.is_own));
  success := true;
end $$;

-- Several entries of one tournament. `p_seen` has by entry what the screen showed of it, as for `change_entries`: whoever has come
-- or bought something since stays, and is answered; where that are all, it is a conflict. Those that another director has just
-- removed are gone already.
create or replace function public.remove_entries(
  p_tournament_id uuid, p_entry_ids uuid[], p_more_places integer default 0, p_seen jsonb default '{}'
) returns uuid[]
language plpgsql security definer set search_path = '' as $$
declare
  entry public.tournament_registrations;
  seen jsonb;
  conflict text;
  kept uuid[] := '{}';
  is_removed boolean := false;
begin
  perform app.add_places(app.take_tournament(p_tournament_id), p_more_places);
  for entry in
    select * from public.tournament_registrations where tournament_id = p_tournament_id and id = any (p_entry_ids) order by id
  loop
    seen := coalesce(p_seen -> entry.id::text, '{}');
    if jsonb_populate_record(entry, seen) is distinct from entry then
      conflict := app.entry_conflict(entry, seen);
      kept := kept || entry.id;
    else
      perform app.remove_entry(entry, true);
      is_removed := true;
    end if;
  end loop;
  if not is_removed then
    raise exception '%', coalesce(conflict, 'Регистрация уже удалена')
      using errcode = case when conflict is null then 'PT410' else 'PT409' end;
  end if;
  return kept;
end $$;

call app.offer_to('authenticated',
  'public.redistribute_chips_on_elimination(uuid, uuid)',
  'public.eliminate_player(uuid, uuid, uuid, integer, timestamptz, uuid, integer)',
  'public.remove_tournament_registration(uuid, uuid, uuid, boolean)',
  'public.remove_entries(uuid, uuid[], integer, jsonb)');

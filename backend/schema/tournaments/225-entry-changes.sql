-- Changes of entries, which several directors may make at once. A screen sends what it showed along with the change: where
-- that is no longer so, nothing is changed and the director is told why.
--
-- A re-entry begins at `change_entries`, with one more of `reentries` and the chips that it brings. `change_entry` adds them to
-- the stack and seats who was out, `buy` stores it with the knockout and notes how the entry was, and `keep_entry` clears the
-- place that he had. The notes (`app.entry_notes`) are for the way back.

create or replace function app.entry_conflict(entry public.tournament_registrations, seen jsonb) returns text
language sql stable as $$
  select case
    when entry.id is null then 'Регистрация уже удалена'
    when entry.status = 'eliminated' and seen ->> 'status' <> 'eliminated' then 'Игрок уже выбыл'
    when entry.status <> seen ->> 'status' then 'Игрок уже в игре'
    when seen ? 'pending_reentry' then 'На запрос уже ответил другой директор'
    when seen ? 'counted_chips' and entry.counted_chips is distinct from (seen ->> 'counted_chips')::bigint
      then 'Стек уже посчитал другой директор'
    else 'Входы игрока уже изменил другой директор'
  end
$$;

-- Stores what has become of an entry. What came to its stack meanwhile stays there, and `leaving` chips of it are left to the
-- others or, below 0, come from them.
create or replace function app.store_entry(
  before public.tournament_registrations, entry public.tournament_registrations, leaving bigint default null
) returns void
language sql as $$
  update public.tournament_registrations set
    status = entry.status,
    eliminated_at = entry.eliminated_at,
    seat_number = entry.seat_number,
    chips = chips + entry.chips - before.chips - coalesce(leaving, 0),
    sold_chips = entry.sold_chips,
    counted_chips = entry.counted_chips,
    earlier_terms = entry.earlier_terms,
    reentries = entry.reentries,
    additional_sets = entry.additional_sets,
    pending_reentry = entry.pending_reentry,
    pending_reentry_at = entry.pending_reentry_at,
    pending_addon = entry.pending_addon,
    pending_addon_at = entry.pending_addon_at,
    answered_at = entry.answered_at
    where id = entry.id
$$;

-- He buys re-entries or add-ons. With a re-entry he comes back or, if `knocker` has only just knocked him out, stays.
create or replace function app.buy(
  tournament public.tournaments, before public.tournament_registrations, entry public.tournament_registrations, knocker uuid
) returns void
language plpgsql as $$
begin
  perform app.store_entry(before, entry);
  if entry.reentries > before.reentries then
    insert into app.entry_notes (tournament_id, entry_id, before, eliminated_at, reentry, knocker_id, knockout_id)
      values (tournament.id, entry.id, to_jsonb(before), before.eliminated_at, entry.reentries, knocker,
        app.record_knockout(tournament, entry.player_id, knocker, entry.reentries))
      on conflict (entry_id, eliminated_at) do update set reentry = excluded.reentry;
  end if;
end $$;

-- He gives back what he has bought. With a re-entry that he bought at once goes the knockout; if he had come back with it, he
-- is out again, since then and in his old place. Answers where he sits.
create or replace function app.give_back(
  before public.tournament_registrations, entry public.tournament_registrations
) returns integer
language plpgsql as $$
declare
  purchase app.entry_notes;
  note app.entry_notes;
  knocker uuid;
  leaving bigint := case when entry.chips < 0 then entry.chips end;
begin
  for purchase in
    update app.entry_notes set reentry = null where entry_id = entry.id and reentry > entry.reentries returning *
  loop
    if purchase.eliminated_at is null then
      perform app.forget_knockout(purchase.knockout_id);
      knocker := purchase.knocker_id;
    else
      entry.status := 'eliminated';
      entry.eliminated_at := least(entry.eliminated_at, purchase.eliminated_at);
      entry.seat_number := null;
      leaving := entry.chips;
    end if;
  end loop;
  perform app.store_entry(before, entry, leaving);
  -- Of nothing there are no heirs: if he is brought back, what others leave him is his.
  note := app.leave_stack(before, nullif(leaving, 0));
  update app.entry_notes set knocker_id = knocker where id = note.id;
  return entry.seat_number;
end $$;

-- What he gave back last, as long as that is not undone.
create or replace function app.last_given_back(entry public.tournament_registrations) returns app.entry_notes
language sql as $$
  select * from app.entry_notes
  where entry_id = entry.id and eliminated_at is null and reentry is null and not is_undone
    and before @> jsonb_build_object('reentries', entry.reentries, 'additional_sets', entry.additional_sets)
  order by id desc limit 1
$$;

-- Stores an entry as it has become, with the chips that it gained or lost. `is_undo` undoes an earlier change, with all that
-- came of it. Answers where he sits.
create or replace function app.change_entry(
  tournament public.tournaments, before public.tournament_registrations, entry public.tournament_registrations,
  gained bigint, knocker uuid, is_undo boolean
) returns integer
language plpgsql as $$
declare
  -- Re-entries and add-ons, below 0 those that he gives back.
  sold constant integer := entry.reentries + entry.additional_sets - before.reentries - before.additional_sets;
  undone constant app.entry_notes := case when sold > 0 and is_undo then app.last_given_back(entry) end;
  leaving bigint;
begin
  if entry.status = 'eliminated' and entry.chips = 0 then
    -- It was done before he went out, so those have it who got his stack.
    perform app.pass_on(gone, gained) from app.entry_notes as gone
      where entry_id = entry.id and eliminated_at = entry.eliminated_at;
  else
    entry.chips := entry.chips + gained;
  end if;
  if sold <> 0 then
    entry.sold_chips := entry.sold_chips + gained;
  end if;
  if app.in_play(entry.status) and not app.in_play(before.status) and entry.seat_number is null then
    entry.seat_number := app.seat_again(tournament, (undone.before ->> 'seat_number')::integer);
  end if;

  if sold < 0 then
    return app.give_back(before, entry);
  elsif sold > 0 then
    if undone.id is not null then
      -- For the price that he had paid.
      entry.earlier_terms := (jsonb_populate_record(entry, undone.before)).earlier_terms;
    end if;
    perform app.buy(tournament, before, entry, coalesce(undone.knocker_id, knocker));
    perform app.take_back(undone);
    return entry.seat_number;
  end if;
  leaving := case
    when app.in_play(before.status) and not app.in_play(entry.status) then before.chips - before.sold_chips
    when entry.chips < 0 then entry.chips end;
  perform app.store_entry(before, entry, leaving);
  perform app.leave_stack(before, leaving) where leaving is not null;
  return entry.seat_number;
end $$;

create or replace function app.buys(entry public.tournament_registrations, changes jsonb) returns boolean
language sql immutable as $$
  select coalesce((changes ->> 'reentries')::integer > entry.reentries, false)
    or coalesce((changes ->> 'additional_sets')::integer > entry.additional_sets, false)
$$;

-- Somebody has paid for what a device sold him without a connection, also when another one has put him out meanwhile. If he had
-- it before, those have its chips who got his stack. With a re-entry from after that he comes back; who had knocked him out is
-- known.
create or replace function app.fit_late_sale(entry public.tournament_registrations, step jsonb) returns jsonb
language plpgsql stable as $$
declare
  is_reentry constant boolean := step -> 'changes' ? 'reentries';
  is_from_before constant boolean := (step ->> 'made_at')::timestamptz <= entry.eliminated_at;
  -- What he had asked for was forgotten when he went out.
  seen constant jsonb := (step -> 'seen') - '{status, pending_reentry, pending_reentry_at, pending_addon, pending_addon_at}'::text[];
begin
  if step ->> 'made_at' is null or not app.buys(entry, step -> 'changes') or step -> 'seen' ->> 'status' = 'eliminated' then
    return step;
  elsif entry.status <> 'eliminated' then
    -- An add-on counts also when he has bought back in since.
    return case when is_reentry or (seen ->> 'reentries')::integer = entry.reentries then step
      else step || jsonb_build_object('seen', seen - 'reentries') end;
  elsif not (is_reentry or is_from_before) then
    return step;
  end if;
  return step || jsonb_build_object('seen', seen, 'is_from_before', is_from_before)
    || case when is_from_before then '{}' else
      jsonb_build_object('knocker_id', null, 'changes', (step -> 'changes') || '{"status": "playing"}') end;
end $$;

-- `p_changes` is a list of {id, seen, changes, gained, knocker_id, is_undo, made_at}: columns as the screen showed them, columns
-- to write, and chips that come on top of the stack as it is by now, since every elimination elsewhere adds to it. `made_at`
-- comes with what has waited on a device. Answers the entries that were changed, and where they sit; when there are none, it is
-- a conflict, or they have become just that by a colleague who has let them in or answered them, too (`PT410`).
create or replace function public.change_entries(
  p_tournament_id uuid, p_changes jsonb, p_key uuid default null
) returns table (entry_id uuid, seat integer)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(p_tournament_id);
  entry public.tournament_registrations;
  before public.tournament_registrations;
  sent jsonb;
  step record;
  surplus bigint := app.surplus(tournament.id);
  conflict text;
  is_so boolean := true;
  is_changed boolean := false;
begin
  if not app.note_change('change_entries', p_key, tournament.id) then
    return query select known.id, known.seat_number from public.tournament_registrations as known
      where known.tournament_id = tournament.id
        and known.id in (select (change ->> 'id')::uuid from jsonb_array_elements(p_changes) as change);
    return;
  end if;
  perform app.insist_on_play(tournament);
  for sent in select value from jsonb_array_elements(p_changes) loop
    select * into entry from public.tournament_registrations
      where tournament_id = tournament.id and id = (sent ->> 'id')::uuid;
    select * into step from jsonb_to_record(app.fit_late_sale(entry, sent)) as step (
      id uuid, seen jsonb, changes jsonb, gained bigint, knocker_id uuid, is_undo boolean, is_from_before boolean);
    if entry.id is null or jsonb_populate_record(entry, step.seen) is distinct from entry then
      conflict := app.entry_conflict(entry, step.seen);
      is_so := is_so and entry.id is not null and (step.changes ? 'status' or step.seen ? 'pending_reentry')
        and jsonb_populate_record(entry, (step.seen || step.changes) - '{chips, seat_number, answered_at}'::text[])
          is not distinct from entry;
      continue;
    end if;
    before := entry;
    entry := jsonb_populate_record(
      entry, step.changes - array['id', 'tournament_id', 'player_id', 'eliminated_at', 'earlier_terms']);
    if step.changes ? 'chips' and not step.changes ? 'status' then
      entry.counted_chips := entry.chips;
    end if;
    if sent ? 'made_at' and app.buys(before, step.changes) then
      entry.earlier_terms := app.terms_when_sold(tournament, before, entry, (sent ->> 'made_at')::timestamptz);
    end if;
    if entry.status = 'eliminated' then
      -- Nobody goes out by a change of his row: the others get his chips.
      entry.status := before.status;
    end if;
    if step.is_from_before then
      before.eliminated_at := null;
    elsif entry.status = 'eliminated' and step.is_undo is not true and app.buys(before, step.changes) then
      conflict := 'Игрок выбыл: сначала re-entry';
      is_so := false;
      continue;
    end if;
    if entry.seat_number is distinct from before.seat_number and entry.seat_number is not null then
      entry.seat_number := app.draw_seat(tournament, entry.seat_number);
    end if;
    surplus := surplus + case
      when app.in_play(before.status) and app.in_play(entry.status)
        and (entry.reentries, entry.additional_sets) = (before.reentries, before.additional_sets)
      then entry.chips - before.chips + coalesce(step.gained, 0) else 0 end;
    seat := app.change_entry(
      tournament, before, entry, coalesce(step.gained, 0), step.knocker_id, coalesce(step.is_undo, false));
    if step.is_from_before and entry.reentries > before.reentries then
      -- Two directors may have noted one knockout, and he plays on.
      perform set_config('platform.told',
        name || ': re-entry продан, но потом другой директор исключил игрока. Если он играет, верните его', true)
        from public.players where id = entry.player_id;
    end if;
    entry_id := entry.id;
    is_changed := true;
    return next;
  end loop;
  if not is_changed and conflict is not null then
    raise exception '%', case when jsonb_array_length(p_changes) > 1
      then 'Другой директор успел раньше' else conflict end using errcode = case when is_so then 'PT410' else 'PT409' end;
  end if;
  perform app.settle(tournament.id, surplus);
  -- Who comes late or comes back moves those who are out down by one.
  if p_changes @? '$[*].changes ? (exists (@.status) || exists (@.reentries))' then
    perform app.give_places(tournament.id);
  end if;
end $$;

call app.offer_to('authenticated',
  'public.change_entries(uuid, jsonb, uuid)');

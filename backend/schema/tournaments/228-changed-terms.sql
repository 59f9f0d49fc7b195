-- What was sold, when a club changes the price or the chips of it. Nobody's purchase changes behind his back: it is listed with
-- its entry (`earlier_terms`) for as long as it lasts, whatever is done and undone. Only a slip that is put right reaches it.

set local check_function_bodies = off;

-- What a tournament asks and gives, by the columns that say so.
create or replace function app.terms(tournament public.tournaments) returns jsonb
language sql immutable as $$
  select jsonb_build_object(
    'participation_fee', app.entry_fee(tournament),
    'starting_chips', tournament.starting_chips,
    'reentry_fee', app.reentry_fee(tournament),
    'reentry_chips', coalesce(nullif(tournament.reentry_chips, 0), tournament.rebuy_chips, 0),
    'additional_fee', app.addon_fee(tournament),
    'additional_chips', coalesce(nullif(tournament.additional_chips, 0), tournament.addon_chips, 0))
$$;

-- The list of an entry for what it has bought, once the terms of `ended` hold no longer.
create or replace function app.earlier_terms(entry public.tournament_registrations, ended jsonb default '{}') returns jsonb
language sql immutable as $$
  select jsonb_object_agg(term, listed) from (
    select term, jsonb_agg(coalesce(entry.earlier_terms -> term -> (nth - 1), ended -> term) order by nth) as listed
    from (values ('participation_fee', 1), ('starting_chips', 1),
        ('reentry_fee', entry.reentries), ('reentry_chips', entry.reentries),
        ('additional_fee', entry.additional_sets), ('additional_chips', entry.additional_sets)) as bought (term, times)
      cross join generate_series(1, times) as nth
    where ended ? term or entry.earlier_terms -> term -> (nth - 1) is not null
    group by term) as lists
$$;

-- Whoever hasn't been confirmed yet gets the new starting stack when he comes.
create or replace function app.with_kept_terms(
  entry public.tournament_registrations, ended jsonb, starting_chips bigint
) returns public.tournament_registrations
language plpgsql immutable as $$
begin
  if entry.status in ('registered', 'confirmed', 'waitlisted') then
    if entry.chips = (ended ->> 'starting_chips')::bigint then
      entry.chips := starting_chips;
      entry.sold_chips := starting_chips;
    end if;
    ended := ended - 'starting_chips';
  end if;
  entry.earlier_terms := app.earlier_terms(entry, ended);
  return entry;
end $$;

-- As if it had been sold on the terms that hold now.
create or replace function app.with_corrected_terms(
  entry public.tournament_registrations, terms jsonb, corrected text[]
) returns public.tournament_registrations
language plpgsql immutable as $$
declare
  missing constant bigint := (
    select coalesce(sum((terms ->> term)::bigint - chips::bigint), 0)
    from jsonb_each(entry.earlier_terms) as lists (term, listed), jsonb_array_elements_text(listed) as chips
    where term = any (corrected) and term like '%\_chips');
begin
  entry.earlier_terms := nullif(entry.earlier_terms - corrected, '{}');
  entry.sold_chips := greatest(0, entry.sold_chips + missing);
  if entry.status <> 'eliminated' then
    entry.chips := greatest(0, entry.chips + missing);
  end if;
  return entry;
end $$;

create or replace function app.keep_terms() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  -- Where no chips were set, nothing says what was given.
  ended constant jsonb := (
    select jsonb_object_agg(term, value) from jsonb_each(app.terms(old)) as terms (term, value)
    where value <> app.terms(new) -> term and not (term like '%\_chips' and value = '0'));
begin
  if ended is not null then
    update public.tournament_registrations as entry set (chips, earlier_terms) = (
        select kept.chips, kept.earlier_terms from app.with_kept_terms(entry, ended, new.starting_chips) as kept)
      where tournament_id = new.id;
    -- What is undone comes back as it was sold.
    update app.entry_notes set before = to_jsonb(app.with_kept_terms(
        jsonb_populate_record(null::public.tournament_registrations, before), ended, new.starting_chips))
      where tournament_id = new.id;
  end if;
  return null;
end $$;
create or replace trigger keep_terms after update of
    participation_fee, buy_in, starting_chips, reentry_fee, rebuy_cost, reentry_chips, rebuy_chips,
    additional_fee, addon_cost, additional_chips, addon_chips on public.tournaments
  for each row execute function app.keep_terms();

create or replace function app.correct_terms(tournament_id uuid, corrected text[]) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament constant public.tournaments := app.take_entries(tournament_id);
  terms constant jsonb := app.terms(tournament);
  surplus constant bigint := app.surplus(tournament.id);
begin
  perform app.insist_on_change(tournament);
  perform app.insist_on_play(tournament);
  update public.tournament_registrations as entry set (chips, sold_chips, earlier_terms) = (
      select right_one.chips, right_one.sold_chips, right_one.earlier_terms
      from app.with_corrected_terms(entry, terms, corrected) as right_one)
    where entry.tournament_id = tournament.id and earlier_terms ?| corrected;
  update app.entry_notes as note set before = to_jsonb(app.with_corrected_terms(
      jsonb_populate_record(null::public.tournament_registrations, before), terms, corrected))
    where note.tournament_id = tournament.id and before -> 'earlier_terms' ?| corrected;
  perform app.settle(tournament.id, surplus);
  update public.knockouts set bounty_rps = tournament.knockout_bounty
    where knockouts.tournament_id = tournament.id and tournament.tournament_format = 'knockout'
      and 'knockout_bounty' = any (corrected);
end $$;

-- What isn't sold any more nobody can be given: whoever has asked for it hears that.
create or replace function app.refuse_unsold() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  sells_entries constant boolean := coalesce(new.tournament_format, 'freezeout') <> 'freezeout';
begin
  update public.tournament_registrations set
    pending_reentry = pending_reentry and sells_entries,
    pending_reentry_at = case when pending_reentry and sells_entries then pending_reentry_at end,
    pending_addon = false,
    pending_addon_at = null
    where tournament_id = new.id and (pending_addon or pending_reentry and not sells_entries);
  return null;
end $$;
create or replace trigger refuse_unsold after update of tournament_format, additional_level on public.tournaments
  for each row when (new.tournament_format = 'freezeout' and old.tournament_format <> 'freezeout'
    or old.additional_level > 0 and coalesce(new.additional_level, 0) = 0)
  execute function app.refuse_unsold();

-- What was sold, when a club changes the price or the chips of it. Nobody's purchase changes behind his back: it is listed with
-- its entry (`earlier_terms`) for as long as it lasts, whatever is done and undone. Only a slip that is put right reaches it.

set local check_function_bodies = off;

-- Of terms that were a slip: what each entry had bought for how much before that was put right, by its id, and each knockout's worth.
alter table app.ended_terms add column if not exists sold jsonb;

-- What a tournament asks and gives, by the columns that say so.
create or replace function app.terms(tournament public.tournaments) returns jsonb
language sql immutable as $$
  select jsonb_build_object(
    'participation_fee', app.entry_fee(tournament),
    'starting_chips', tournament.starting_chips,
    'reentry_fee', app.reentry_fee(tournament),
    'reentry_chips', coalesce(nullif(tournament.reentry_chips, 0), tournament.rebuy_chips, 0),
    'additional_fee', app.addon_fee(tournament),
    'additional_chips', coalesce(nullif(tournament.additional_chips, 0), tournament.addon_chips, 0),
    'knockout_bounty', coalesce(tournament.knockout_bounty, 0))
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

-- What was sold on the terms of `ended` becomes as if it had been sold on those that hold now. Whoever has paid yet another price
-- has paid that on purpose. `sold` lists for how much it really was, where a correction is taken back.
create or replace function app.with_corrected_terms(
  entry public.tournament_registrations, ended jsonb, terms jsonb, sold jsonb default null
) returns public.tournament_registrations
language plpgsql immutable as $$
declare
  missing bigint;
begin
  select jsonb_object_agg(term, listed) filter (where not is_present), coalesce(sum(gained), 0)
    into entry.earlier_terms, missing
    from (
      select term, jsonb_agg(present order by nth) as listed, bool_and(present = terms -> term) as is_present,
        sum(present::bigint - was::bigint) filter (where term like '%\_chips') as gained
      from jsonb_each(entry.earlier_terms) as lists (term, bought),
        jsonb_array_elements(bought) with ordinality as listed (was, nth),
        lateral (select case when was = ended -> term then coalesce(sold -> term -> (nth::integer - 1), terms -> term)
          else was end) as corrected (present)
      group by term) as lists;
  entry.sold_chips := greatest(0, entry.sold_chips + missing);
  if entry.status <> 'eliminated' then
    entry.chips := greatest(0, entry.chips + missing);
  end if;
  return entry;
end $$;

-- The list of an entry that has just bought something from a device without a connection: for the price that held then.
create or replace function app.terms_when_sold(
  tournament public.tournaments, before public.tournament_registrations, entry public.tournament_registrations, sold_at timestamptz
) returns jsonb
language plpgsql stable as $$
declare
  ended constant jsonb := (
    select jsonb_object_agg(term, value) from (
      select distinct on (term) term, value from app.ended_terms as past, jsonb_each(terms) as each_one (term, value)
      where tournament_id = tournament.id and ended_at > sold_at order by term, past.id) as held);
begin
  if ended is not null then
    -- What he had before isn't meant.
    entry.earlier_terms := app.earlier_terms(before, app.terms(tournament));
  end if;
  return app.earlier_terms(entry, coalesce(ended, '{}'));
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
    insert into app.ended_terms (tournament_id, terms) values (new.id, ended);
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
    additional_fee, addon_cost, additional_chips, addon_chips, knockout_bounty on public.tournaments
  for each row execute function app.keep_terms();

-- The last change was a slip that is put right, in these columns; or it takes the last correction back.
create or replace function app.correct_terms(tournament_id uuid, corrected text[], is_undo boolean default false) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament constant public.tournaments := app.take_entries(tournament_id);
  terms constant jsonb := app.terms(tournament);
  surplus constant bigint := app.surplus(tournament.id);
  slip app.ended_terms;
  sold jsonb;
begin
  perform app.insist_on_change(tournament);
  perform app.insist_on_play(tournament);
  select * into slip from app.ended_terms as past where past.tournament_id = tournament.id order by id desc limit 1;
  if is_undo then
    select past.sold into sold from app.ended_terms as past
      where past.tournament_id = tournament.id and past.sold is not null order by id desc limit 1;
  end if;
  -- It never held: what was sold meanwhile without a connection isn't sold for it either.
  update app.ended_terms as past set terms = past.terms - corrected, sold = case when not is_undo then (
      select jsonb_object_agg(id, worth) from (
        select id, earlier_terms from public.tournament_registrations as entry
          where entry.tournament_id = tournament.id and earlier_terms ?| corrected
        union all
        select id, to_jsonb(bounty_rps) from public.knockouts where knockouts.tournament_id = tournament.id
      ) as dear (id, worth)) end
    where id = slip.id;
  slip.terms := slip.terms - array(select jsonb_object_keys(slip.terms) except select unnest(corrected));
  update public.tournament_registrations as entry set (chips, sold_chips, earlier_terms) = (
      select right_one.chips, right_one.sold_chips, right_one.earlier_terms
      from app.with_corrected_terms(entry, slip.terms, terms, sold -> entry.id::text) as right_one)
    where entry.tournament_id = tournament.id and earlier_terms ?| corrected;
  update app.entry_notes as note set before = to_jsonb(app.with_corrected_terms(
      jsonb_populate_record(null::public.tournament_registrations, before), slip.terms, terms, sold -> entry_id::text))
    where note.tournament_id = tournament.id and before -> 'earlier_terms' ?| corrected;
  perform app.settle(tournament.id, surplus);
  update public.knockouts set bounty_rps = coalesce((sold ->> knockouts.id::text)::integer, tournament.knockout_bounty)
    where knockouts.tournament_id = tournament.id and bounty_rps = (slip.terms ->> 'knockout_bounty')::integer;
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

-- Storing a tournament from its editor.

-- A new tournament comes with its levels or not at all; of a stored one the given settings change, and its
-- levels only when they are given. Everything happens with the caller's own rights. `p_corrected` names the columns that were
-- a slip: what was sold by them costs and brings what they say now; `p_is_undo` takes that back. `p_seen` holds what the editor has
-- shown of the settings: others may have changed them since. A copy gets the prize table of its original, too.
create or replace function public.save_tournament(
  p_settings jsonb, p_levels jsonb default null, p_tournament_id uuid default null, p_corrected text[] default '{}',
  p_copied_tournament_id uuid default null, p_seen jsonb default null, p_is_undo boolean default false
) returns uuid
language plpgsql set search_path = '' as $$
declare
  columns text := (
    select string_agg(quote_ident(attname), ', ') from pg_catalog.pg_attribute
    where attrelid = 'public.tournaments'::regclass and attnum > 0 and p_settings ? attname::text);
  stored public.tournaments;
  saved uuid;
begin
  if p_seen is not null then
    select * into stored from public.tournaments where id = p_tournament_id for no key update;
    if exists (
      select from jsonb_each(to_jsonb(stored)) as now (name, value)
      where p_seen ? name and value <> to_jsonb(jsonb_populate_record(stored, p_seen)) -> name
        -- It is there already where only the answer to an earlier try was lost.
        and value <> to_jsonb(jsonb_populate_record(stored, p_settings)) -> name)
    then
      raise exception 'Эти настройки только что изменил другой директор. Проверьте их и сохраните ещё раз' using errcode = 'PT409';
    end if;
  end if;
  if p_tournament_id is null then
    execute format(
      'insert into public.tournaments (%1$s)
       select %1$s from jsonb_populate_record(null::public.tournaments, $1)
       on conflict (id) do nothing returning id', columns)
      into saved using p_settings;
    insert into public.tournament_payouts (tournament_id, place, percentage)
      select saved, place, percentage from public.tournament_payouts where tournament_id = p_copied_tournament_id and saved is not null;
  end if;
  -- Also a new one that is sent once more, as its answer was lost: by now it may have begun.
  if saved is null then
    execute format(
      'update public.tournaments set (%1$s) =
       (select %1$s from jsonb_populate_record(tournaments, $1 - array[''status'', ''timer_duration'', ''timer_remaining'']))
       where id = $2 returning id', columns)
      into saved using p_settings, coalesce(p_tournament_id, (p_settings ->> 'id')::uuid);
  end if;
  if saved is null then
    perform app.refuse('Недостаточно прав или турнир уже удалён');
  end if;
  if p_corrected <> '{}' then
    perform app.correct_terms(saved, p_corrected, p_is_undo);
  end if;
  if p_levels is not null then
    perform public.replace_blind_levels(saved, p_levels);
  end if;
  return saved;
end $$;

call app.offer_to('authenticated', 'public.save_tournament(jsonb, jsonb, uuid, text[], uuid, jsonb, boolean)');

-- Clocks in the hall agree because every device counts by this time, in milliseconds, and not by its own.
create or replace function public.get_backend_time() returns bigint
language sql volatile set search_path = '' as $$
  select floor(extract(epoch from clock_timestamp()) * 1000)::bigint
$$;

call app.offer_to('anon', 'public.get_backend_time()');

-- The devices of a tournament keep one clock over the private channel `timer-broadcast-<id>`. Everybody may
-- listen; it obeys only those who run the tournament.
drop policy if exists "everybody hears the clocks" on realtime.messages;
create policy "everybody hears the clocks" on realtime.messages for select to anon, authenticated
  using (extension = 'broadcast' and realtime.topic() like 'timer-broadcast-%');
drop policy if exists "a clock obeys who runs its tournament" on realtime.messages;
create policy "a clock obeys who runs its tournament" on realtime.messages for insert to authenticated
  with check (extension = 'broadcast' and exists (
    select from public.tournaments
    where id = substring(realtime.topic(), '^timer-broadcast-([0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12})$')::uuid
      and app.runs_tournament(id)));

-- What tells one stored clock from another. While it runs, the time left is only refreshed now and then.
create or replace function app.is_same_clock(a public.tournaments, b public.tournaments) returns boolean
language sql immutable as $$
  select (a.status, a.current_level, a.timer_duration, a.level_started_at)
      is not distinct from (b.status, b.current_level, b.timer_duration, b.level_started_at)
    and (a.level_started_at is not null or a.timer_remaining is not distinct from b.timer_remaining)
$$;

-- Stores a clock if the tournament still has the one that the caller saw. Changes that waited on a device for
-- a connection come through here too, and what others have stored meanwhile stays.
create or replace function public.store_clock(
  p_tournament_id uuid, p_seen jsonb, p_change jsonb, p_key uuid default null
) returns setof public.tournaments
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(p_tournament_id);
  seen public.tournaments := jsonb_populate_record(tournament, p_seen);
  wanted public.tournaments := jsonb_populate_record(tournament, p_change);
begin
  if app.note_change('store_clock', p_key, tournament.id) then
    -- The wanted one is there already when only the answer to an earlier try was lost.
    if not app.is_same_clock(tournament, seen) and not app.is_same_clock(tournament, wanted) then
      raise exception 'Часы уже изменили на другом устройстве' using errcode = 'PT409';
    end if;
    update public.tournaments set
      status = wanted.status,
      current_level = wanted.current_level,
      current_small_blind = wanted.current_small_blind,
      current_big_blind = wanted.current_big_blind,
      timer_duration = wanted.timer_duration,
      timer_remaining = wanted.timer_remaining,
      level_started_at = wanted.level_started_at
      where id = tournament.id;
  end if;
  return query select * from public.tournaments where id = tournament.id;
end $$;

call app.offer_to('authenticated', 'public.store_clock(uuid, jsonb, jsonb, uuid)');

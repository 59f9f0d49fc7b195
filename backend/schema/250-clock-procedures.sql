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

-- Clocks in the hall agree because every device counts by this time, in milliseconds, and not by its own.
create or replace function public.get_backend_time() returns bigint
language sql volatile set search_path = '' as $$
  select floor(extract(epoch from clock_timestamp()) * 1000)::bigint
$$;

call app.offer_to('anon', 'public.get_backend_time()');

-- Serverless functions ask this for their caller.
create or replace function public.owns_club(p_clan_id uuid) returns boolean
language sql stable set search_path = '' as $$
  select app.is_club_owner(p_clan_id)
$$;

call app.offer_to('authenticated', 'public.owns_club(uuid)');

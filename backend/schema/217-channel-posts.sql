-- What a club wants to have posted in its channel by itself. Each start once, whatever restarts meanwhile.

create table if not exists app.posted_starts (
  tournament_id uuid primary key references public.tournaments on delete cascade
);

-- Tournaments that have begun since this was last asked, of clubs that want their field posted.
create or replace function public.take_started_tournaments() returns setof uuid
language sql volatile security definer set search_path = '' as $$
  insert into app.posted_starts
    select tournament.id from public.tournaments as tournament join public.clans on clans.id = clan_id
    where app.is_live(status) and auto_post_registrations and started_at > now() - interval '10 minutes'
  on conflict do nothing returning tournament_id
$$;

call app.offer_to('service_role', 'public.take_started_tournaments()');

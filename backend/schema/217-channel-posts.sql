-- What a club's bot posts in its channel.

-- What has not gone out, and why: until it has, or for a week.
create table if not exists public.club_failed_posts (
  tournament_id uuid not null references public.tournaments on delete cascade,
  kind text not null check (kind in ('registrations', 'results')),
  clan_id uuid not null references public.clans on delete cascade,
  reason text not null,
  failed_at timestamptz not null default now(),
  primary key (tournament_id, kind)
);
create index if not exists club_failed_posts_clan_id_idx on public.club_failed_posts (clan_id);
call app.reset_access('club_failed_posts');
grant select on public.club_failed_posts to authenticated;
create policy "staff send it again" on public.club_failed_posts for select to authenticated
  using ((select app.is_admin()) or clan_id in (select app.my_staff_clubs()));

-- What a club wants to have posted by itself. Each start once, whatever restarts meanwhile.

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

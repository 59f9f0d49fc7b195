-- What visitors see of published tournaments. Requests may ask for these functions like for columns.

-- Published, and ahead or being played: what lists offer to players. Filters ask whether it `eq` true: then an index finds
-- them, which `is` true prevents.
create or replace function public.is_current(tournament public.tournaments) returns boolean
language sql stable as $$
  select tournament.is_published and not tournament.is_archived
    and (app.is_ahead(tournament.status) or app.is_live(tournament.status)) and not tournament.is_forgotten
$$;

-- The next to be played. Who comes late still enters for an hour, as long as registration is open; screens ask alike (`isToCome`).
create or replace function public.is_to_come(tournament public.tournaments) returns boolean
language sql stable as $$
  select public.is_current(tournament) and app.is_ahead(tournament.status) and tournament.start_time > now()
    - case when tournament.registration_open or tournament.status in ('scheduled', 'upcoming') then interval '1 hour' else '0' end
$$;

-- What the caller may open by its id: also where he stands though the club has taken it off its lists.
create or replace function public.is_open_to_me(tournament public.tournaments) returns boolean
language sql stable as $$
  select not tournament.is_archived and (app.is_ahead(tournament.status) or app.is_live(tournament.status))
    and not tournament.is_forgotten and (tournament.is_published or exists (
      select from public.tournament_registrations
      where tournament_id = tournament.id and player_id in (select app.my_players())))
$$;

-- The portal shows the clubs that want to stand there, and the platform's own cups.
create or replace function public.is_on_portal(tournament public.tournaments) returns boolean
language sql stable security definer set search_path = '' as $$
  select tournament.clan_id is null or exists (
    select from public.clans where id = tournament.clan_id and is_public)
$$;

-- Clubs and their announcements cost nothing. So where a page has room for few, those come first that have held a tournament, and
-- only they sign what is sent to strangers: no script does that within minutes.
create or replace function public.has_played(club public.clans) returns boolean
language plpgsql stable security definer set search_path = '' as $$
begin
  return club.created_at < now() - interval '6 hours'
    and exists (select from public.tournaments where clan_id = club.id and app.is_finished(status));
end $$;
call app.offer_to('anon', 'public.has_played(public.clans)');

-- Lists outside of the portal also show the tournaments of the clubs that the reader has joined or runs. This is called for
-- each row, so it doesn't read the list of his clubs: the calls below keep their query plans from one row to the next.
create or replace function public.is_listed(tournament public.tournaments) returns boolean
language plpgsql stable as $$
begin
  return public.is_on_portal(tournament) or app.is_club_staff(tournament.clan_id) or exists (
    select from public.clan_members
    where clan_id = tournament.clan_id and shares_contacts and player_id in (select app.my_players()));
end $$;

call app.offer_to('anon',
  'public.is_current(public.tournaments)',
  'public.is_to_come(public.tournaments)',
  'public.is_open_to_me(public.tournaments)',
  'public.is_on_portal(public.tournaments)',
  'public.is_listed(public.tournaments)');

-- When a club becomes public or hidden, lists gain or lose all of its tournaments.
create or replace function app.tell_of_shown_club() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.tell_changed('tournaments:published');
  return null;
end $$;
create or replace trigger tell_shown after update of is_public on clans
  for each row when (new.is_public <> old.is_public) execute function app.tell_of_shown_club();

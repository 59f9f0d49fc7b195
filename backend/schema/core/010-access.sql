-- The questions that row rules and procedures ask about the caller. They see all rows: a rule that asked through the row
-- rules of another table would depend on them, or on itself. Those that nearly every read asks are in PL/pgSQL, which keeps
-- their plans.

set local check_function_bodies = off;

-- The service key and the owner's own scripts are past all checks.
create or replace function app.is_service() returns boolean
language sql stable as $$
  select coalesce(current_setting('role', true), 'none') not in ('anon', 'authenticated')
$$;

create or replace function app.is_admin() returns boolean
language plpgsql stable security definer set search_path = '' as $$
begin
  return app.is_service() or exists (
    select from public.user_roles where user_id = auth.uid() and role = 'admin');
end $$;

create or replace function app.is_editor() returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_service() or exists (
    select from public.user_roles where user_id = auth.uid() and role in ('admin', 'editor'))
$$;

-- All player rows of the caller's account (an administrator's may include test players).
create or replace function app.my_players() returns setof uuid
language plpgsql stable security definer rows 2 set search_path = '' as $$
begin
  return query select id from public.players where auth.uid() in (user_id, auth_id);
end $$;

-- A guest plays online under a name: he has signed in without an address or a number.
create or replace function app.is_guest() returns boolean
language sql stable as $$
  select coalesce((auth.jwt() ->> 'is_anonymous')::boolean, false)
$$;

-- The club whose own bot is all that vouches for an account; null for other accounts. The club's owner knows the bot's token
-- and could sign in to the account with it, so it has no rights outside of that club.
create or replace function app.vouching_club(account uuid) returns uuid
language sql stable security definer set search_path = '' as $$
  select app.club_vouching_for(email) from auth.users where id = account
$$;

create or replace function app.owns_player(player uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.players where id = player and auth.uid() in (user_id, auth_id))
$$;

-- An account's place in a club: 'owner', 'admin', 'vovivudu' (the director), 'member' or null.
create or replace function app.club_role_of(account uuid, club uuid) returns text
language sql stable security definer set search_path = '' as $$
  with own as (select id from public.players where account in (user_id, auth_id))
  select role from (
    select 'owner' as role from public.clans
      where id = club and (owner_id = account or don_player_id in (select id from own))
    union all
    select role from public.club_staff
      where clan_id = club and is_active and accepted_at is not null and player_id in (select id from own)
    union all
    select coalesce(role, 'member') from public.clan_members
      where clan_id = club and is_own and player_id in (select id from own)
  ) as roles
  -- An account that only a club's bot vouches for has no role in other clubs until it adds an address.
  where role = 'member' or coalesce(app.vouching_club(account), club) = club
  order by array_position(array['owner', 'admin', 'vovivudu', 'member'], role)
  limit 1
$$;

create or replace function app.club_role(club uuid) returns text
language sql stable as $$
  select app.club_role_of(auth.uid(), club)
$$;

create or replace function app.is_club_staff(club uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_admin() or coalesce(app.club_role(club) in ('owner', 'admin', 'vovivudu'), false)
$$;

create or replace function app.is_club_manager(club uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_admin() or coalesce(app.club_role(club) in ('owner', 'admin'), false)
$$;

create or replace function app.is_club_owner(club uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_admin() or coalesce(app.club_role(club) = 'owner', false)
$$;

-- Clubs in which the caller is staff: cheaper than asking club by club for lists of rows.
create or replace function app.my_staff_clubs() returns setof uuid
language plpgsql stable security definer rows 5 set search_path = '' as $$
declare
  own constant uuid[] := array(select app.my_players());
begin
  return query
    select club from (
      select id from public.clans where owner_id = auth.uid() or don_player_id = any (own)
      union
      select clan_id from public.club_staff
        where is_active and accepted_at is not null and role in ('owner', 'admin', 'vovivudu') and player_id = any (own)
      union
      select clan_id from public.clan_members where role in ('owner', 'admin', 'vovivudu') and player_id = any (own)
    ) as roles (club)
    where coalesce(app.vouching_club(auth.uid()), club) = club;
end $$;

-- What belongs to a hidden club is seen by its own people alone: whoever has come or serves there, and administrators. It
-- opens to whoever has its address, and coming by it makes him a member. Anybody may call himself what its people are called:
-- being entered by the club opens nothing but one's own evenings.
create or replace function app.public_clubs() returns setof uuid
language plpgsql stable security definer rows 100 set search_path = '' as $$
begin
  return query select id from public.clans where is_public;
end $$;

create or replace function app.my_clubs() returns setof uuid
language plpgsql stable security definer rows 5 set search_path = '' as $$
begin
  return query
    select id from public.clans where (select app.is_admin())
    union all
    select clan_id from public.clan_members where is_own and player_id in (select app.my_players())
    union all
    select app.my_staff_clubs();
end $$;

create or replace function app.open_clubs() returns setof uuid
language sql stable as $$
  select app.public_clubs() union all select app.my_clubs()
$$;

-- Clubs that the caller isn't a member of and may still read the record of: they have offered him a role or a place in their
-- family, he was a member earlier, or he has come to one of their evenings.
create or replace function app.known_clubs() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select clan_id from public.club_staff where is_active and player_id in (select app.my_players())
  union all
  select clan_id from public.clan_invitations where player_id in (select app.my_players())
  union all
  select clan_id from app.joined_clubs where player_id in (select app.my_players())
  union all
  select clan_id from public.tournaments where id in (select app.my_evenings())
$$;

-- Players whom the caller reaches as staff: their contacts, name, picture and devices. Anybody may found a
-- club and enter anyone in it, so membership alone is not enough.
create or replace function app.my_club_players() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select player_id from public.clan_members
  where shares_contacts and clan_id in (select app.my_staff_clubs())
$$;

create or replace function app.my_tournaments() returns setof uuid
language sql stable security definer set search_path = '' as $$
  select id from public.tournaments where clan_id in (select app.my_staff_clubs())
$$;

-- A tournament that is not published and has not begun.
create or replace function app.is_draft(is_published boolean, status text) returns boolean
language sql immutable parallel safe as $$
  select not is_published and (app.is_ahead(status) or status = 'cancelled')
$$;

-- What the request asks for by its id. Nobody can guess one, so whoever names it was given a link.
create or replace function app.named() returns uuid
language sql stable as $$
  select substring(nullif(current_setting('request.headers', true), '')::json ->> 'x-named'
    from '^[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}$')::uuid
$$;

-- Tournaments that the caller reads though others may not: drafts of clubs that he runs, those in which he stands or waits
-- for a place, and the one to which he has a link.
create or replace function app.my_evenings() returns setof uuid
language plpgsql stable security definer rows 50 set search_path = '' as $$
declare
  own constant uuid[] := array(select app.my_players());
begin
  return query
    select id from public.tournaments where id = app.named() and not app.is_draft(is_published, status)
    union all
    select tournament_id from public.tournament_registrations where player_id = any (own)
    union all
    select tournament_id from public.tournament_queue where player_id = any (own)
    union all
    select id from public.tournaments where not is_published and app.is_draft(is_published, status)
      and ((select app.is_admin()) or clan_id in (select app.my_staff_clubs()));
end $$;

-- People of hidden clubs whom somebody else sees as well: the caller himself, the one to whom he has a link, those whom his
-- clubs have invited, and those who play in an evening that is open to him alone.
create or replace function app.my_people() returns setof uuid
language plpgsql stable security definer rows 50 set search_path = '' as $$
begin
  return query
    select app.my_players()
    union all
    select app.named()
    union all
    select player_id from public.club_staff where clan_id in (select app.my_staff_clubs())
    union all
    select player_id from public.clan_invitations where clan_id in (select app.my_staff_clubs())
    union all
    select player_id from public.tournament_registrations where tournament_id in (
      select id from public.tournaments where id in (select app.my_evenings())
        and clan_id not in (select app.public_clubs()) and clan_id not in (select app.my_clubs()));
end $$;

-- What belongs to a tournament is read by whoever reads the tournament. It is looked up for each row: a list of all that are
-- closed would grow with every club. What adds up thousands of rows reads `app.open_tournaments` instead.
create or replace procedure app.show_with_tournament(variadic tables regclass[])
language plpgsql as $$
declare
  target regclass;
begin
  foreach target in array tables loop
    execute format('create policy "whoever reads the tournament" on %s for select
      using ((select true from app.open_tournaments where id = tournament_id))', target);
  end loop;
end $$;

-- Who may run a tournament: the staff of its club; a platform tournament, its administrators.
create or replace function app.runs_tournament(tournament uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_admin() or exists (
    select from public.tournaments
    where id = tournament and clan_id in (select app.my_staff_clubs()))
$$;

-- Refuses with the code that a row rule would give, so screens know one kind of refusal.
create or replace function app.refuse(reason text) returns void
language plpgsql as $$
begin
  raise exception '%', reason using errcode = '42501';
end $$;

create or replace function app.need_admin(reason text default 'Это могут только администраторы платформы') returns void
language plpgsql stable as $$
begin
  if not app.is_admin() then
    perform app.refuse(reason);
  end if;
end $$;

-- Without a club this is for the platform's administrators, who count as staff of every club.
create or replace function app.need_staff(club uuid, reason text) returns void
language plpgsql stable as $$
begin
  if not app.is_club_staff(club) then
    perform app.refuse(reason);
  end if;
end $$;

create or replace function app.need_manager(club uuid, reason text) returns void
language plpgsql stable as $$
begin
  if not app.is_club_manager(club) then
    perform app.refuse(reason);
  end if;
end $$;

-- For whoever changes a tournament, before he locks anything.
create or replace function app.need_director(tournament uuid) returns void
language plpgsql stable security definer set search_path = '' as $$
begin
  if not app.runs_tournament(tournament) then
    if app.is_former(tournament) then
      raise exception 'Турнир удалён' using errcode = 'PT404';
    end if;
    perform app.refuse('Недостаточно прав для управления турниром');
  end if;
end $$;

-- True when the row comes straight from a person's request, false inside a procedure, which has
-- checked its caller. Column grants can't tell a player from staff, so triggers ask this.
create or replace function app.writes_directly() returns boolean
language sql stable as $$
  select current_user in ('anon', 'authenticated')
$$;

-- How somebody comes to a club or its staff, and how he leaves.

set local check_function_bodies = off;

-- Of members from before this was noted, what was written together with them tells who was entered by the club.
do $$ begin
  if exists (select from information_schema.columns where table_name = 'clan_members' and column_name = 'is_own') then
    return;
  end if;
  alter table clan_members add column is_own boolean not null default false;
  update clan_members as member set is_own = true
    where player_id in (select id from players where user_id is not null)
      and (shares_contacts or coalesce(role, 'member') <> 'member' or not exists (
        select from club_ratings as rating
        where (rating.clan_id, rating.player_id, rating.created_at) = (member.clan_id, member.player_id, member.joined_at)
      ) and not exists (
        select from tournaments join tournament_registrations as entry on tournament_id = tournaments.id
        where clan_id = member.clan_id and player_id = member.player_id
          and entry.created_at between joined_at and joined_at + interval '10 seconds'));
end $$;

-- Makes somebody a member who opens a club's page or is entered by its staff. The club may contact him only after he has
-- joined it himself. Guests don't become members.
create or replace function public.ensure_club_membership(
  p_player_id uuid, p_clan_id uuid, p_role text default 'member'
) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not (app.owns_player(p_player_id) or app.is_club_staff(p_clan_id)) then
    perform app.refuse('Нельзя записать в клуб другого игрока');
  elsif p_role is distinct from 'member' then
    perform app.refuse('Роль в клубе назначает его владелец');
  end if;
  if not app.is_guest() then
    insert into public.clan_members as known (player_id, clan_id) values (p_player_id, p_clan_id)
      on conflict (player_id, clan_id) do update set is_own = true
        where not known.is_own and app.owns_player(p_player_id);
  end if;
end $$;

-- «Вступить»: from now on the club may contact the caller, and its results count in his rating over all clubs.
create or replace function public.join_club(p_clan_id uuid) returns void
language sql security definer set search_path = '' as $$
  select app.join_club(id, p_clan_id) from app.my_players() as id
$$;

-- The caller leaves a club and its tournaments, also those that others have entered him in. The club may no longer contact
-- him, and his profile doesn't name it until he joins again. Who has played in an evening that was never ended stays in it, as in
-- any that is past.
create or replace function public.leave_club(p_clan_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from public.clans where id = p_clan_id and don_player_id in (select app.my_players())) then
    perform app.refuse('Владелец не может покинуть свой клуб');
  end if;
  perform app.hold_tournaments(array(
    select id from public.tournaments where clan_id = p_clan_id and not app.is_finished(status)
      and id in (select tournament_id from public.tournament_registrations where player_id in (select app.my_players()))));
  perform public.remove_tournament_registration(entry.id)
    from public.tournament_registrations as entry join public.tournaments as tournament on tournament.id = tournament_id
    where clan_id = p_clan_id and player_id in (select app.my_players())
      and not app.is_finished(tournament.status) and entry.status <> 'eliminated'
      and not (app.in_play(entry.status) and (tournament.is_forgotten or tournament.status = 'cancelled'));
  -- A place that he gets from a queue would make him a member again.
  delete from public.tournament_queue using public.tournaments as tournament
    where tournament.id = tournament_id and clan_id = p_clan_id and player_id in (select app.my_players());
  delete from app.taken_from_queue using public.tournaments as tournament
    where tournament.id = tournament_id and clan_id = p_clan_id and player_id in (select app.my_players());
  delete from public.clan_members where clan_id = p_clan_id and player_id in (select app.my_players());
  insert into app.refused_clubs select id, p_clan_id from app.my_players() as id on conflict do nothing;
end $$;

create or replace function public.accept_club_role(p_clan_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if app.vouching_club(auth.uid()) <> p_clan_id then
    perform app.refuse('Сначала добавьте email: бот другого клуба подтверждает вас только тому клубу');
  end if;
  update public.club_staff set accepted_at = coalesce(accepted_at, now())
    where clan_id = p_clan_id and is_active and player_id in (select app.my_players());
  if not found then
    raise exception 'Приглашение уже отозвано' using errcode = 'PT404';
  end if;
  perform app.join_club(player_id, clan_id) from public.club_staff
    where clan_id = p_clan_id and is_active and player_id in (select app.my_players());
end $$;

-- Also declines a role that was only offered.
create or replace function public.leave_club_role(p_clan_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from public.clans where id = p_clan_id and don_player_id in (select app.my_players())) then
    perform app.refuse('Владелец не может покинуть свой клуб');
  end if;
  update public.club_staff set is_active = false
    where clan_id = p_clan_id and is_active and player_id in (select app.my_players());
  update public.clan_members set role = 'member'
    where clan_id = p_clan_id and role <> 'member' and player_id in (select app.my_players());
end $$;

call app.offer_to('authenticated',
  'public.ensure_club_membership(uuid, uuid, text)',
  'public.join_club(uuid)',
  'public.leave_club(uuid)',
  'public.accept_club_role(uuid)',
  'public.leave_club_role(uuid)');

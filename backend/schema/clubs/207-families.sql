-- Families. Only the head invites people to his family, and family roles give no rights in the club.

set local check_function_bodies = off;

-- Who belongs to a family, with all that he has earned.
create or replace function public.get_family(p_clan_id uuid)
returns table (id uuid, player_id uuid, hierarchy_role text, name text, avatar_url text, elo_rating integer, games_played integer)
language sql set search_path = '' as $$
  select member.id, player.id, hierarchy_role, name, avatar_url, elo_rating, games_played
  from public.clan_members as member join public.players as player on player.id = member.player_id
  where member.clan_id = p_clan_id and app.is_family_role(hierarchy_role) order by joined_at, member.id
$$;
call app.offer_to('authenticated', 'public.get_family(uuid)');

-- The scheduler adds up the noted clubs. A club that is locked by somebody's change stays noted until the next time.
create or replace function public.add_up_clubs() returns void
language plpgsql security definer set search_path = '' as $$
begin
  -- Mostly nothing has changed, and this is asked every few seconds.
  if not exists (select from app.changed_clubs) then
    return;
  end if;
  with free as (
    select id from public.clans where id in (select club from app.changed_clubs) for no key update skip locked
  ), counted as (
    delete from app.changed_clubs where club in (select id from free) or club not in (select id from public.clans)
  ), worth as (
    select free.id, least(coalesce(sum(elo_rating), 0), 2000000000) as total
    from free
      left join public.clan_members as member on member.clan_id = free.id and app.is_family_role(hierarchy_role)
      left join public.players as player on player.id = member.player_id
    group by free.id
  )
  update public.clans set total_rating = total from worth
    where clans.id = worth.id and total_rating is distinct from total;
end $$;
call app.offer_to('service_role', 'public.add_up_clubs()');

create or replace function public.invite_to_clan(p_clan_id uuid, p_player_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not exists (select from public.clans where id = p_clan_id and don_player_id in (select app.my_players())) then
    perform app.refuse('Только Дон может приглашать игроков');
  end if;
  if exists (
    select from public.clan_members
    where clan_id = p_clan_id and player_id = p_player_id and app.is_family_role(hierarchy_role))
  then
    raise exception 'Игрок уже состоит в клане';
  end if;
  perform app.insist_on_room(p_clan_id, p_player_id);
  -- Also one that he had accepted before he left.
  delete from public.clan_invitations
    where clan_id = p_clan_id and player_id = p_player_id and status <> 'pending';
  insert into public.clan_invitations (clan_id, player_id) values (p_clan_id, p_player_id) on conflict do nothing;
  if not found then
    raise exception 'Приглашение уже отправлено этому игроку';
  end if;
end $$;

-- Whom to tell of an invitation that the caller has sent, or of the answer that he has given, and the names for the
-- text: none for somebody who hasn't joined the club, since anybody can call himself and his club what he likes. Nothing when
-- there is no such news, when the same was told often enough, or when he was told of enough clubs that he doesn't know: accounts
-- cost nothing, and all invitations stand in his profile.
create or replace function public.get_clan_news(
  p_kind text, p_player_id uuid, p_clan_name text,
  out recipient uuid, out clan_name text, out sender_name text
)
language plpgsql security definer set search_path = '' as $$
declare
  is_answer constant boolean := p_kind <> 'clan_invitation';
begin
  select case when is_answer then clan.don_player_id else invitation.player_id end,
      case when is_known then clan.name end, case when is_known then sender.name end
    into recipient, clan_name, sender_name
  from public.clans as clan
    join public.clan_invitations as invitation on invitation.clan_id = clan.id
    join public.players as sender
      on sender.id = case when is_answer then invitation.player_id else clan.don_player_id end
    cross join lateral (select is_answer or exists (
      select from public.clan_members
      where clan_id = clan.id and player_id = p_player_id and shares_contacts)) as reader (is_known)
  where clan.name = p_clan_name and invitation.player_id = p_player_id
    and sender.id in (select app.my_players())
    and invitation.status = case p_kind
      when 'clan_invitation' then 'pending' when 'invitation_accepted' then 'accepted'
      when 'invitation_declined' then 'declined' end;
  if recipient is not null
    and not (app.spend_share(concat_ws(' ', 'clan news', p_kind, 'to', recipient), 3, '1 day')
      and (clan_name is not null or app.spend('unknown families telling ' || recipient, 3, '1 day')))
  then
    recipient := null;
  end if;
end $$;

-- Somebody leaves the family, or its head sends him away. In the club he goes on playing, unless he has only come for the
-- family.
create or replace function public.leave_family(p_clan_id uuid, p_player_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  place public.clan_members;
begin
  if not (app.owns_player(p_player_id) or app.is_club_owner(p_clan_id)) then
    perform app.refuse('Только Дон может удалять членов клана');
  elsif exists (select from public.clans where id = p_clan_id and don_player_id = p_player_id) then
    perform app.refuse('Дон не может покинуть свой клан');
  end if;
  select * into place from public.clan_members
    where clan_id = p_clan_id and player_id = p_player_id and app.is_family_role(hierarchy_role) for update;
  if place.id is null then
    raise exception 'Игрока уже нет в семье' using errcode = 'PT404';
  elsif exists (
      select from public.clan_invitations
      where clan_id = p_clan_id and player_id = p_player_id and created_at <= place.joined_at)
    and not exists (select from public.club_ratings where clan_id = p_clan_id and player_id = p_player_id)
    and not exists (
      select from public.club_staff where clan_id = p_clan_id and player_id = p_player_id and is_active)
    and not exists (
      select from public.tournament_registrations as entry join public.tournaments on tournaments.id = tournament_id
      where clan_id = p_clan_id and entry.player_id = p_player_id)
  then
    delete from public.clan_members where id = place.id;
  else
    update public.clan_members set hierarchy_role = 'member' where id = place.id;
  end if;
end $$;

call app.offer_to('authenticated',
  'public.leave_family(uuid, uuid)',
  'public.invite_to_clan(uuid, uuid)',
  'public.get_clan_news(text, uuid, text)');

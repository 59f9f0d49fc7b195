-- What somebody is in clubs, and what they know of him, passes to the player who he turns out to be.

set local check_function_bodies = off;

-- The one that comes first in the list.
create or replace function app.higher_role(one text, other text, roles text[]) returns text
language sql immutable as $$
  select case when array_position(roles, other) < coalesce(array_position(roles, one), 100) then other else one end
$$;

create or replace function app.hand_over_memberships(kept uuid, gone uuid) returns void
language sql as $$
  update public.clan_members as own set
      role = app.higher_role(own.role, other.role, array['owner', 'admin', 'vovivudu', 'member']),
      hierarchy_role = app.higher_role(own.hierarchy_role, other.hierarchy_role, array[
        'don', 'consigliere', 'underboss', 'capo', 'soldier', 'associate', 'owner', 'admin', 'vovivudu', 'member']),
      status = least(own.status, other.status), joined_at = least(own.joined_at, other.joined_at),
      shares_contacts = own.shares_contacts or other.shares_contacts, is_own = own.is_own or other.is_own
    from public.clan_members as other
    where own.player_id = kept and other.player_id = gone and other.clan_id = own.clan_id;
  -- Whoever loses his membership loses his invitation, too, so these go first.
  select app.hand_over_rows('public.clan_invitations', 'clan_id', kept, gone);
  select app.hand_over_rows('app.joined_clubs', 'clan_id', kept, gone);
  select app.hand_over_rows('app.refused_clubs', 'clan_id', kept, gone);
  select app.hand_over_rows('app.removed_members', 'clan_id', kept, gone);
  select app.hand_over_rows('public.clan_members', 'clan_id', kept, gone);
  -- Losing one of two memberships is no leaving, nor has he left with one account where he has come with the other.
  delete from app.removed_members where player_id = gone;
  delete from app.refused_clubs as refused
    where player_id in (kept, gone) and (player_id = gone or exists (
      select from public.clan_members where player_id = kept and clan_id = refused.clan_id and shares_contacts))
$$;

-- Of two roles in one club the higher one stays, and what he has accepted before what he was only offered.
create or replace function app.hand_over_roles(kept uuid, gone uuid) returns void
language sql as $$
  update public.club_staff set is_active = false where id in (
    select id from (
      select id, row_number() over (partition by clan_id order by accepted_at is null,
        array_position(array['owner', 'admin', 'vovivudu', 'member'], role), player_id = gone) as choice
      from public.club_staff where is_active and player_id in (kept, gone)
    ) as roles where choice > 1);
  update public.club_staff set player_id = kept where player_id = gone;
  update public.clans set don_player_id = kept where don_player_id = gone
$$;

-- A club may have typed one contact for the one, another for the other, and knows him by the names of both.
create or replace function app.hand_over_contacts(kept uuid, gone uuid) returns void
language sql as $$
  update public.club_contacts as own set
      email = coalesce(own.email, other.email), phone = coalesce(own.phone, other.phone),
      telegram = coalesce(own.telegram, other.telegram),
      telegram_username = coalesce(own.telegram_username, other.telegram_username)
    from public.club_contacts as other
    where own.player_id = kept and other.player_id = gone and other.clan_id = own.clan_id;
  select app.hand_over_rows('public.club_contacts', 'clan_id', kept, gone);
  delete from app.club_names where player_id = gone and (clan_id, words) in (
    select clan_id, words from app.club_names where player_id = kept);
  update app.club_names set player_id = kept where player_id = gone
$$;

-- Clubs that know a player by other contacts than these may have meant their offers for somebody else.
create or replace function app.withdraw_offers(noted uuid, proven jsonb) returns void
language sql as $$
  update public.club_staff set is_active = false
    where player_id = noted and is_active and accepted_at is null and clan_id not in (
      select clan_id from app.players_with_contact(proven) where player_id = noted and clan_id is not null
      union select clan_id from public.clan_members where player_id = noted and shares_contacts)
$$;

-- What clubs have offered to a player whom these contacts mean, and who has no account, is offered to their holder. Somebody of
-- another name may be his wife: she is asked first whether she is he.
create or replace function app.take_offers(holder uuid, proven jsonb) returns void
language sql as $$
  with meant as (
    select known.player_id, known.clan_id from app.players_with_contact(proven) as known
      join public.players as player on player.id = known.player_id and player.user_id is null
      join public.players as own on own.id = holder and app.may_be_one_name(own.name, player.name)
  ), offers as (
    select distinct on (offer.clan_id) offer.id from public.club_staff as offer join meant
      on meant.player_id = offer.player_id and coalesce(meant.clan_id, offer.clan_id) = offer.clan_id
    -- Contacts that another club has typed in don't count: they may be anybody's.
    where (meant.clan_id is not null or exists (
        select from public.clan_members as member
        where member.clan_id = offer.clan_id and member.player_id = offer.player_id and shares_contacts))
      and is_active and accepted_at is null and not exists (
      select from public.club_staff as held
      where held.clan_id = offer.clan_id and held.player_id = holder and held.is_active)
  ), invitations as (
    select distinct on (sent.clan_id) sent.id from public.clan_invitations as sent join meant
      on meant.player_id = sent.player_id and coalesce(meant.clan_id, sent.clan_id) = sent.clan_id
    where status = 'pending' and not exists (
      select from public.clan_invitations as held where held.clan_id = sent.clan_id and held.player_id = holder)
  ), passed as (
    update public.clan_invitations set player_id = holder where id in (select id from invitations)
  )
  update public.club_staff set player_id = holder where id in (select id from offers)
$$;

-- What becomes of a club's people when it closes, and what its head hears when an administrator of the platform decides about it.

set local check_function_bodies = off;

-- Whom the club has noted it takes along. What he has won in a public club stands in the rankings, so there his name stays,
-- without contacts. Whoever has an account, or belongs to another club as well, is his own.
create or replace function app.take_people_along() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  noted constant uuid[] := array(
    select id from public.players where clan_id = old.id and user_id is null and bot_kind is null
      and not exists (select from public.clan_members where player_id = players.id));
  ranked constant uuid[] := array(
    select distinct player_id from public.game_results
    where player_id = any (noted) and (clan_id is distinct from old.id or old.is_public or old.is_barred));
  gone constant uuid[] := array(select unnest(noted) except select unnest(ranked));
  -- Nobody waits for thousands: of the others nothing stays that tells who they were.
  most constant integer := 300;
begin
  perform app.delete_players(gone[:most]) where gone <> '{}';
  perform app.hold_players(noted);
  update public.players set name = app.name_of_gone(), avatar_url = null, bot_kind = 'test', is_gone = true,
      email = null, phone = null, telegram = null, telegram_username = null
    where id = any (gone[most + 1:]);
  perform app.forget_contacts(ranked);
  return null;
end $$;
create or replace trigger take_people_along after delete on public.clans
  for each row execute function app.take_people_along();

create or replace function app.forget_contacts(people uuid[]) returns void
language sql as $$
  update public.players set email = null, phone = null, telegram = null, telegram_username = null
    where id = any (people) and coalesce(email, phone, telegram, telegram_username) is not null
$$;

-- In earlier versions the contacts stayed.
do $$ begin
  if app.is_to_repair('contacts of closed clubs') then
    perform app.forget_contacts(array(
      select id from public.players where clan_id not in (select id from public.clans) and user_id is null
        and not exists (select from public.clan_members where player_id = players.id)));
  end if;
end $$;

create or replace function app.tell_head() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  kind constant text := case when tg_op = 'DELETE' then 'club deleted' when new.is_public then 'club shown' else 'club hidden' end;
begin
  if app.is_for_platform(old) and (tg_op = 'DELETE' or new.is_public <> old.is_public) then
    perform app.tell_way(address, kind, old.name) from app.ways_into(old.owner_id) where is_proven;
  end if;
  return null;
end $$;
create or replace trigger tell_head after update of is_public or delete on public.clans
  for each row execute function app.tell_head();

-- Clubs for an administrator who has a name, an address or a link from a complaint. A link may name the club, an evening there, or
-- an address that the club has left since.
create or replace function public.find_clubs(p_sought text)
returns table (id uuid, name text, logo_url text, is_public boolean, address text, head text)
language plpgsql stable security definer set search_path = '' as $$
declare
  named constant uuid := substring(lower(p_sought) from '[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}');
  host constant text := substring(lower(btrim(p_sought)) from '^(?:[a-z]+://)?(?:www\.)?([^/?#: ]+)');
begin
  perform app.need_admin();
  return query
    select club.id, club.name, club.logo_url, club.is_public, coalesce(club.custom_domain, club.subdomain), player.name
    from public.clans as club left join public.players as player on player.id = don_player_id
    where club.id = named or club.id in (select clan_id from public.tournaments where tournaments.id = named)
      or club.id in (
        select clan_id from app.club_addresses as held where held.address in (host, 'www.' || host, split_part(host, '.', 1)))
      or app.name_key(club.name) like all (app.patterns_of(p_sought))
      or player.name_key like all (app.patterns_of(p_sought))
    order by app.name_key(club.name) limit 20;
end $$;
call app.offer_to('authenticated', 'public.find_clubs(text)');

-- The caller's clubs with his place in each, those that he runs first. Who was only entered by a club has not
-- chosen it.
create or replace function public.get_own_clubs()
returns table (id uuid, name text, logo_url text, primary_color text, subdomain text, role text)
language sql stable security definer set search_path = '' as $$
  with own as (
    select club from app.my_staff_clubs() as club
    union
    select clan_id from public.clan_members where shares_contacts and player_id in (select app.my_players())
  ),
  placed as (select club, app.club_role(club) as role from own)
  select clan.id, clan.name, clan.logo_url, clan.primary_color, clan.subdomain, placed.role
  from placed join public.clans as clan on clan.id = club
  order by array_position(array['owner', 'admin', 'vovivudu', 'member'], placed.role), clan.created_at
$$;

call app.offer_to('authenticated', 'public.get_own_clubs()');

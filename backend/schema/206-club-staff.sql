-- Whom the owner of a club may name to its staff: members who are not on it yet, by a part of their name.
create or replace function public.find_staff_candidates(p_clan_id uuid, p_sought text)
returns table (id uuid, name text, avatar_url text)
language plpgsql stable security definer set search_path = '' as $$
begin
  if not app.is_club_owner(p_clan_id) then
    perform app.refuse('Сотрудников назначает только владелец клуба');
  end if;
  return query
    select player.id, player.name, player.avatar_url
    from public.clan_members as member join public.players as player on player.id = member.player_id
    where member.clan_id = p_clan_id and strpos(app.name_key(player.name), app.name_key(p_sought)) > 0
      and not exists (
        select from public.club_staff as staff
        where staff.clan_id = p_clan_id and staff.player_id = player.id and staff.is_active)
    order by app.name_key(player.name), player.id limit 30;
end $$;

-- Serverless functions ask this for their caller.
create or replace function public.owns_club(p_clan_id uuid) returns boolean
language sql stable set search_path = '' as $$
  select app.is_club_owner(p_clan_id)
$$;

call app.offer_to('authenticated', 'public.find_staff_candidates(uuid, text)', 'public.owns_club(uuid)');

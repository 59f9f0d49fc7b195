set local check_function_bodies = off;

-- One search for people, wherever somebody is picked: by words of his name in any order, or by an e-mail address that the
-- caller may read. `p_club_id` keeps to the club's members, `p_tournament_id` to those who aren't entered there yet;
-- `p_met_by` leaves out that player himself and begins with those whom he has played with most often. Each row has what sets
-- the person apart from others, and tells whether somebody else there has the same name.
create or replace function public.search_players(
  p_sought text default '',
  p_club_id uuid default null,
  p_tournament_id uuid default null,
  p_met_by uuid default null,
  p_without uuid[] default '{}',
  p_limit integer default 30
) returns table (
  id uuid, name text, avatar_url text, elo_rating integer, games_played integer, has_account boolean, contact text,
  last_game timestamptz, is_namesake boolean
)
language sql stable security definer set search_path = '' as $$
  with sought as (
    select app.name_key(left(p_sought, 100)) as name, lower(btrim(left(p_sought, 100))) as email
  ), met as (
    select coalesce(person, other.player_id) as player_id, count(*) as times
    from app.global_results as own join public.game_results as other on other.game_id = own.game_id
      left join app.same_people as one on one.player_id = other.player_id
    where own.player_id = any (array(select app.records_of(p_met_by))) group by 1
  ), found as (
    select player.*,
      row_number() over (order by times desc nulls last, strpos(app.name_key(player.name), sought.name) = 1 desc,
        case when p_club_id is null and p_tournament_id is null then player.games_played end desc nulls last,
        app.name_key(player.name), player.id) as place
    from sought cross join app.open_players as player left join met on met.player_id = player.id
    where bot_kind is null and player.id <> all (array(select app.records_of(p_met_by))) and player.id <> all (p_without)
      -- Over all clubs somebody stands there once.
      and (p_club_id is not null or p_tournament_id is not null
        or player.id not in (select player_id from app.same_people where player_id <> person))
      and (p_club_id is null or p_club_id in (select app.open_clubs()) and exists (
        select from public.clan_members as member where member.player_id = player.id and member.clan_id = p_club_id))
      and (p_tournament_id is null or exists (select from app.open_tournaments as held where held.id = p_tournament_id))
      and (p_tournament_id is null or not exists (
        select from public.tournament_registrations as entry
        where entry.player_id = player.id and entry.tournament_id = p_tournament_id))
      -- Whom others have noted is entered as somebody of that name, so he is listed where there is none yet.
      and (p_tournament_id is null or player.user_id is not null or not exists (
        select from public.players as own join public.tournaments as held on held.id = p_tournament_id
        where app.name_key(own.name) = app.name_key(player.name) and own.user_id is null
          and own.clan_id is not distinct from held.clan_id and player.clan_id is distinct from held.clan_id))
      and ((select bool_and(strpos(app.name_key(player.name), word) > 0)
          from regexp_split_to_table(sought.name, ' ') as word)
        or auth.uid() is not null and player.id in (
          select known.id from public.player_contacts as known
          where strpos(lower(known.email), sought.email) > 0 and known.email not like '%.invalid'))
    order by place limit least(p_limit, 100)
  )
  select found.id, found.name, found.avatar_url, coalesce(person.elo_rating, found.elo_rating),
    coalesce(person.games_played, found.games_played),
    case when auth.uid() is not null then found.user_id is not null end,
    app.contact_of(known), case when auth.uid() is not null then app.last_game(found.id, p_club_id) end, exists (
      select from app.open_players as other
      where app.name_key(other.name) = app.name_key(found.name) and other.id <> found.id and bot_kind is null
        and other.id not in (select player_id from app.same_people as one where one.person = found.id)
        and (p_club_id is null or exists (
          select from public.clan_members as member where member.player_id = other.id and member.clan_id = p_club_id)))
  from found left join public.player_contacts as known on known.id = found.id and auth.uid() is not null
    left join app.people as person on person.id = found.id and p_club_id is null and p_tournament_id is null
  order by place
$$;

call app.offer_to('anon', 'public.search_players(text, uuid, uuid, uuid, uuid[], integer)');

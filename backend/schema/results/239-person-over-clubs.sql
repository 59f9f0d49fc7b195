-- A person over all public clubs. Clubs make records of their own for people without an account, so records of one name
-- are one person, unless they belong to different accounts.

set local check_function_bodies = off;

create or replace function app.records_of_person(p_player_id uuid) returns setof uuid
language sql stable security definer set search_path = '' as $$
  with chosen as (
    select id, name, user_id from public.players where id = p_player_id and bot_kind is null
  ), namesakes as materialized (
    select player.id, player.user_id from public.players as player join chosen on player.name = chosen.name
    where lower(player.name) = lower(chosen.name) and bot_kind is null
  )
  select namesakes.id from namesakes, chosen
  where namesakes.id = chosen.id or namesakes.user_id is null or namesakes.user_id = chosen.user_id
    -- Several accounts of that name: which of them he is can't be known.
    or chosen.user_id is null and (select count(distinct user_id) from namesakes) = 1
$$;
grant execute on function app.records_of_person(uuid) to anon, authenticated;

-- His clubs with his figures there, where he has played most first. Of two records in one club the asked one counts.
create or replace function public.get_person_clubs(p_player_id uuid)
returns table (
  id uuid, name text, logo_url text, primary_color text, elo_rating integer, games_played integer, wins integer
)
language sql stable set search_path = '' as $$
  select * from (
    select distinct on (club.id) club.id, club.name, logo_url, primary_color, coalesce(nullif(elo_rating, 0), 100),
      coalesce(games_played, 0) as games_played, coalesce(wins, 0)
    from app.records_of_person(p_player_id) as record cross join lateral public.get_player_clubs(record) as club
    where is_public order by club.id, record = p_player_id desc, club.games_played desc nulls last
  ) as club order by games_played desc, name
$$;

-- The newest 500 of his results there, with the rating over all clubs that the portal shows for the asked record.
create or replace function public.get_person_results(p_player_id uuid)
returns table (
  id uuid, tournament_name text, clan_id uuid, club_name text, club_color text, "position" integer,
  elo_change integer, created_at timestamptz, knockouts_count integer, knockout_bounty_earned bigint,
  overall_before integer, overall_after integer
)
language sql stable set search_path = '' as $$
  with newest as materialized (
    select result.*, clans.id as club
    from app.records_of_person(p_player_id) as record
      cross join lateral public.get_player_results(record, 500, p_with_overall => false) as result
      join public.clans on clans.id = clan_id and is_public
    order by result.created_at desc, result.id limit 500
  ), overall as materialized (
    select * from app.cross_rating_history(p_player_id, (
      select array_agg(created_at) || array_agg(created_at - interval '1 microsecond') from newest), true)
  )
  select id, tournament_name, club, club_name, club_color, "position", elo_change, created_at,
    knockouts_count, knockout_bounty_earned, before.rating, after.rating
  from newest
    left join overall as before on before.moment = created_at - interval '1 microsecond'
    left join overall as after on after.moment = created_at
  order by created_at desc, id
$$;

call app.offer_to('anon', 'public.get_person_clubs(uuid)', 'public.get_person_results(uuid)');

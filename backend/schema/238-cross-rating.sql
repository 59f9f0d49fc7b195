-- The rating over all public clubs: a player's ten best results of the last twelve months, each the less the older
-- it is. `global-rps.ts` counts one player's by the same rule.

set local check_function_bodies = off;

create or replace function app.cross_ratings()
returns table (id uuid, rating integer, month_change integer, clubs integer)
language sql stable set search_path = '' set work_mem = '16MB' as $$
  with counted as materialized (
    select player_id, clan_id, coalesce(elo_change, 0) as change, created_at,
      width_bucket(created_at, (select app.rating_steps())) as quarters
    from app.global_results where clan_id in (select id from public.clans where is_public)
  ), best as (
    select player_id, change * quarters as points, row_number() over (partition by player_id order by change * quarters desc) as turn
    from counted where quarters > 0
  ), rated as (
    select player_id, sum(points) / 4.0 as points from best where turn <= 10 group by player_id
  ), in_clubs as (
    select player_id, sum(change) filter (where created_at >= (select date_trunc('day', now()) - interval '1 month')) as month_change
    from counted group by player_id, clan_id
  ), played as (
    select player_id, count(*)::integer as clubs, sum(month_change)::integer as month_change
    from in_clubs group by player_id
  )
  select player.id, greatest(0, round(100 + coalesce(points, 0)))::integer, coalesce(month_change, 0), coalesce(clubs, 0)
  from public.players as player left join rated on rated.player_id = player.id left join played on played.player_id = player.id
  where bot_kind is null
$$;

-- One page: all, of one club, or whose name is sought, which changes nobody's place; by rating or by what the last
-- month brought.
create or replace function public.get_cross_rating(
  p_clan_id uuid default null, p_sought text default '', p_by_month boolean default false,
  p_limit integer default 50, p_offset integer default 0, p_player_id uuid default null
) returns table (
  place integer, id uuid, name text, avatar_url text, manual_rank text, games_played integer, wins integer,
  rating integer, month_change integer,
  -- id, name, color, logo, games: where he has played, most often first.
  clubs jsonb,
  -- The sums of his last eight changes, one after the other.
  trend integer[],
  found integer
)
language sql stable set search_path = '' as $$
  with placed as materialized (
    select player.id, player.name, player.avatar_url, player.manual_rank, player.games_played, player.wins,
      rated.rating, rated.month_change,
      row_number() over (order by case when p_by_month then rated.month_change end desc, rated.rating desc,
        player.elo_rating desc, player.id)::integer as place
    from app.cross_ratings() as rated join public.players as player on player.id = rated.id
    where p_clan_id is null or player.id in (select player_id from app.global_results where clan_id = p_clan_id)
  ), sought as materialized (
    select *, row_number() over (order by place) as turn, count(*) over ()::integer as found from placed
    where strpos(app.name_key(name), app.name_key(p_sought)) > 0
  )
  select place, sought.id, name, avatar_url, manual_rank, games_played, wins, rating, month_change,
    coalesce((select jsonb_agg(jsonb_build_object('id', club.id, 'name', club.name, 'color', club.primary_color,
        'logo', club.logo_url, 'games', club.games) order by club.games desc, club.newest desc)
      from (select clans.id, clans.name, clans.primary_color, clans.logo_url, count(*) as games, max(result.created_at) as newest
            from app.global_results as result join public.clans on clans.id = result.clan_id and is_public
            where result.player_id = sought.id group by clans.id) as club), '[]'),
    array(select sum(elo_change) over (order by created_at, last.id)::integer from (
        select result.id, result.created_at, coalesce(elo_change, 0) as elo_change
        from app.global_results as result join public.clans on clans.id = result.clan_id and is_public
        where result.player_id = sought.id order by result.created_at desc, result.id desc limit 8) as last
      order by created_at, last.id),
    found
  from sought
  where case when p_player_id is null then turn > p_offset and turn <= p_offset + least(p_limit, 200)
    else sought.id = p_player_id end
  order by place
$$;

-- What stands beside that list: how many there are, the clubs by the average of their players, who plays in several
-- clubs, and who gained most in the last month.
create or replace function public.get_cross_rating_overview()
returns table (players integer, clubs integer, in_several_clubs integer, best_clubs jsonb, champions jsonb, risers jsonb)
language sql stable set search_path = '' set work_mem = '16MB' as $$
  with rated as materialized (
    select player.id, player.name, player.avatar_url, player.games_played, rating.rating, rating.month_change, rating.clubs
    from app.cross_ratings() as rating join public.players as player on player.id = rating.id
  ), in_club as (
    select clan_id, rated.id, rating
    from (select distinct clan_id, player_id from app.global_results) as result join rated on rated.id = player_id
  ), clubs as (
    select clans.id, clans.name, clans.logo_url, clans.primary_color, count(in_club.id) as players,
      coalesce(round(avg(in_club.rating)), 0) as average,
      (select name from public.players where players.id = (array_agg(in_club.id order by in_club.rating desc, in_club.id))[1]) as leader
    from public.clans left join in_club on in_club.clan_id = clans.id where is_public group by clans.id
  )
  select (select count(*) from rated where games_played > 0), (select count(*) from clubs),
    (select count(*) from rated where rated.clubs > 1),
    (select coalesce(jsonb_agg(to_jsonb(clubs) order by average desc, clubs.name), '[]') from clubs),
    (select coalesce(jsonb_agg(to_jsonb(best) || jsonb_build_object('clubs', (
        select jsonb_agg(jsonb_build_object('id', clans.id, 'name', clans.name, 'color', primary_color) order by clans.name)
        from public.clans where is_public and exists (
          select from app.global_results where player_id = best.id and clan_id = clans.id)
      )) order by best.clubs desc, best.rating desc), '[]') from (
      select * from rated where rated.clubs > 1 order by rated.clubs desc, rating desc limit 5) as best),
    (select coalesce(jsonb_agg(to_jsonb(best) order by best.month_change desc, best.rating desc), '[]') from (
      select * from rated where month_change > 0 order by month_change desc, rating desc limit 5) as best)
$$;

call app.offer_to('anon',
  'public.get_cross_rating(uuid, text, boolean, integer, integer, uuid)',
  'public.get_cross_rating_overview()');

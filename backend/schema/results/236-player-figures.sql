-- What a player's pages show of his results, which may be thousands.

set local check_function_bodies = off;

-- A player's form over all public clubs as it stood at some moments; `cross_ratings` counts that of today.
create or replace function app.cross_rating_history(player uuid, moments timestamptz[])
returns table (moment timestamptz, rating bigint)
language sql stable set search_path = '' as $$
  with results as materialized (
    select created_at, coalesce(elo_change, 0) as change from app.global_results
    where player_id = any (array(select app.records_of(player)))
      and (clan_id is null or clan_id in (select id from app.counted_clubs))
  )
  select distinct asked, (
    select greatest(0, round(100 + coalesce(sum(points), 0) / 4.0)) from (
      select change * width_bucket(created_at, steps) as points from results
      where created_at between steps[1] and asked order by points desc limit 10) as best)
  from unnest(moments) as asked cross join lateral app.rating_steps(asked) as steps
$$;
grant execute on function app.cross_rating_history(uuid, timestamptz[]) to anon, authenticated;

-- What a player's rating over all clubs was before and after each of his results, as `app.recount_players` adds it up. Of the
-- time before somebody set it by hand only what he won tells.
create or replace function app.rating_history(player uuid)
returns table (result_id uuid, rating_before bigint, rating_after bigint)
language sql stable set search_path = '' as $$
  with won as (
    select player_id, id, clan_id as source, created_at as at, counted_at, coalesce(elo_change, 0) as points,
      'rating' <> all (left_out) as is_counted
    from app.global_results where player_id = any (array(select app.records_of(player)))
    union all
    select player_id, null, tournament_id, finished_at, finished_at, points, true from app.online_points
    where player_id = any (array(select app.records_of(player)))
  ), placed as (
    select won.*, is_counted and counted_at > rated_since as is_on_top, (
      select 100 + sum(players.base_elo - 100) from public.players where players.id = any (array(select app.records_of(player)))) as base_elo
    from won join public.players on players.id = player_id
  ), summed as (
    select *, greatest(0, sum(points) over (partition by is_on_top, source order by at, id)) as from_source from placed
  ), gained as (
    select *, from_source - lag(from_source, 1, 0::bigint) over (partition by is_on_top, source order by at, id) as gain
    from summed
  ), rated as (
    select id, gain, case when is_on_top then base_elo else 100 end
      + sum(gain) over (partition by is_on_top order by at, id) as rating
    from gained
  )
  select id, rating - gain, least(rating, 1000000) from rated where id is not null
$$;

-- The newest first, each with its tournament, whom he has taken out there, and who took him out. Others don't hear the
-- names of tournaments that are not published nor, with `p_public_only`, those of clubs that the portal doesn't show.
create or replace function public.get_player_results(
  p_player_id uuid, p_limit integer default 20, p_clan_id uuid default null, p_public_only boolean default false
) returns table (
  id uuid, tournament_id uuid, tournament_name text, tournament_format text,
  clan_id uuid, club_name text, club_color text, field_size integer,
  "position" integer, elo_before integer, elo_after integer, elo_change integer, prize_amount integer,
  created_at timestamptz, knockouts_count integer, knockout_bounty_earned bigint,
  knocker_id uuid, knocker_name text,
  -- What his rating over all clubs was before and after it; null for the results of one club, which tell that of the club.
  overall_before bigint, overall_after bigint
)
language sql stable security definer set search_path = '' as $$
  with newest as materialized (
    select * from app.results_in(p_clan_id) as result where player_id = any (array(select app.records_of(p_player_id, p_clan_id)))
    order by result.created_at desc, result.id desc limit least(p_limit, 1000)
  )
  select newest.id, newest.tournament_id,
    case when is_own or is_published and (clans.id is not null or newest.clan_id is null) then tournaments.name end,
    tournaments.tournament_format,
    clans.id, clans.name, clans.primary_color,
    (select count(distinct player_id) from public.game_results as everybody
      where everybody.game_id = newest.game_id),
    newest.position, newest.elo_before, newest.elo_after, newest.elo_change, newest.prize_amount,
    newest.created_at, made.count, made.bounty, knocker.id, knocker.name, rating_before, rating_after
  from newest cross join (select app.owns_player(p_player_id) as is_own) as asked
    left join public.tournaments on tournaments.id = newest.tournament_id
    left join public.clans on clans.id = newest.clan_id and (is_own or is_public or not p_public_only)
    cross join lateral (
      -- In other formats a knockout only repeats the price that was on the head.
      select count(*)::integer as count,
        coalesce(sum(bounty_rps) filter (where tournaments.tournament_format = 'knockout'), 0) as bounty
      from public.knockouts
      where eliminator_id = newest.player_id and knockouts.tournament_id = newest.tournament_id
    ) as made
    left join lateral (
      select players.id, players.name from public.knockouts join public.players on players.id = eliminator_id
      where eliminated_id = newest.player_id and knockouts.tournament_id = newest.tournament_id and reentry is null
      order by knockouts.created_at desc limit 1
    ) as knocker on true
    left join app.rating_history(p_player_id) on p_clan_id is null and result_id = newest.id
  order by newest.created_at desc, newest.id desc
$$;

-- All his results together, also those in hidden clubs, of which the sums tell nothing; those of one club as far as the
-- caller sees it, with the best places that the club has brought along from earlier books. His longest run of victories is the
-- longest stretch without another place in it.
create or replace function public.get_player_summary(
  p_player_id uuid, p_clan_id uuid default null, p_public_only boolean default false
)
returns table (
  results integer, top_three integer, best_place integer, average_place numeric, average_change integer,
  best_gain integer, win_streak integer, knockouts integer,
  -- His place in the ranking over all clubs.
  global_rank integer, total_change bigint
)
language sql security definer set search_path = '' as $$
  select app.settle_people();
  with counted as materialized (
    select tournament_id, player_id, result.position as place, elo_change,
      count(*) filter (where result.position is distinct from 1) over (order by created_at, id) as stretch
    from (
      select * from app.results_in(p_clan_id) where p_clan_id is not null
      union all select * from app.global_results where p_clan_id is null
    ) as result
    where player_id = any (array(select app.records_of(p_player_id, p_clan_id)))
  ), rated as materialized (
    select wins, greatest(top3_finishes, wins) as top3 from public.club_ratings
    where clan_id = p_clan_id and player_id = p_player_id
      and (clan_id in (select app.open_clubs()) or app.owns_player(p_player_id))
  )
  select count(*), greatest(count(*) filter (where place <= 3), (select top3 from rated)),
    case when (select wins from rated) > 0 then 1 else min(place) end, round(avg(place), 1),
    coalesce(round(avg(elo_change)), 0), greatest(max(elo_change), 0),
    coalesce((select max(won) from (
      select count(*) filter (where place = 1) as won from counted group by stretch) as runs), 0),
    (select count(*) from public.knockouts
      where (eliminator_id, tournament_id) in (select player_id, counted.tournament_id from counted)),
    (select place from app.placed_players(null, p_public_only) where id = any (array(select app.records_of(p_player_id)))),
    coalesce(sum(elo_change), 0)
  from counted
$$;

-- The clubs that he has joined, as far as the caller may see them, with his figures there. He himself also learns of those
-- that have only entered him (`has_joined` is false), but for those that he has refused. Whoever has no account has joined
-- all. Games are those of the club's rating, with what it has brought along from earlier books, or of his history there, where it has
-- begun anew; `games_here` and `wins_here` are those of his history alone, which count over all clubs.
create or replace function public.get_player_clubs(p_player_id uuid)
returns table (
  id uuid, name text, logo_url text, primary_color text, is_public boolean, subdomain text, custom_domain text,
  has_joined boolean, elo_rating integer, games_played integer, wins integer,
  games_here integer, wins_here integer
)
language sql stable security definer set search_path = '' as $$
  select clans.id, clans.name, logo_url, primary_color, is_public, subdomain, custom_domain,
    player.user_id is null or member.shares_contacts,
    rating.elo_rating, greatest(rating.games_played, played.games), greatest(rating.wins, played.wins),
    played.games, played.wins
  from public.clan_members as member
    join public.clans on clans.id = member.clan_id
    join public.players as player on player.id = member.player_id
    left join public.club_ratings as rating on rating.clan_id = clans.id and rating.player_id = player.id
    cross join lateral (
      select count(distinct game_id)::integer as games, (count(*) filter (where position = 1))::integer as wins
      from public.game_results as result where result.player_id = player.id and result.clan_id = clans.id
    ) as played
  where member.player_id = any (array(select app.records_of(p_player_id)))
    and clans.id in (select app.open_clubs() union all select app.known_clubs() where app.owns_player(p_player_id))
    and (player.user_id is null or member.shares_contacts or app.owns_player(player.id) and not exists (
      select from app.refused_clubs as refused where (refused.player_id, refused.clan_id) = (player.id, clans.id)))
  order by joined_at, clans.id
$$;

-- Two players over the tournaments that both have a place in, as far as it counts over all clubs. Who has several places in
-- one keeps his latest.
create or replace function public.compare_players(
  p_player_id uuid, p_opponent_id uuid, p_public_only boolean default false,
  out wins integer, out losses integer, out ties integer, out total integer,
  out average_place numeric, out opponent_average_place numeric,
  -- The newest hundred: tournament_id, name, created_at, position, opponent_position.
  out tournaments jsonb
)
language sql stable set search_path = '' as $$
  with met as materialized (
    select game_id, max(created_at) filter (where is_his) as created_at,
      (array_agg(position order by created_at desc) filter (where is_his))[1] as place,
      (array_agg(position order by created_at desc) filter (where not is_his))[1] as opponent_place
    from public.game_results cross join lateral (select player_id = any (array(select app.records_of(p_player_id))) as is_his) as side
    where id in (
        select id from app.global_results
        where player_id = any (array(select app.records_of(p_player_id) union select app.records_of(p_opponent_id))))
      and position is not null
    group by game_id having count(distinct is_his) = 2
  )
  select count(*) filter (where place < opponent_place), count(*) filter (where place > opponent_place),
    count(*) filter (where place = opponent_place), count(*),
    round(avg(place), 1), round(avg(opponent_place), 1),
    coalesce((select jsonb_agg(jsonb_build_object(
        'tournament_id', game_id, 'name', coalesce(name, 'Турнир'), 'created_at', newest.created_at,
        'position', place, 'opponent_position', opponent_place) order by newest.created_at desc)
      from (select * from met order by created_at desc limit 100) as newest
        left join public.tournaments on id = game_id and is_published
          and (clan_id is null or clan_id in (select clans.id from public.clans where is_public or not p_public_only))), '[]')
  from met
$$;

call app.offer_to('anon',
  'public.get_player_results(uuid, integer, uuid, boolean)',
  'public.get_player_summary(uuid, uuid, boolean)',
  'public.get_player_clubs(uuid)',
  'public.compare_players(uuid, uuid, boolean)');

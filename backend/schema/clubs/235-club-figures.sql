-- What a club's overview tells at a glance. `p_days` are the midnights at which the days of the caller's week
-- begin, the first one first.
create or replace function public.get_club_figures(p_clan_id uuid, p_days timestamptz[])
returns table (
  tournaments integer, finished integer, running integer, scheduled integer, members integer,
  results integer, points bigint, finished_by_day integer[], results_by_day integer[]
)
language sql stable set search_path = '' as $$
  with own as materialized (
    select id, status, width_bucket(coalesce(finished_at, start_time), p_days) as day
    from public.tournaments where clan_id = p_clan_id
  ),
  won as materialized (
    select elo_change, width_bucket(created_at, p_days) as day
    from public.game_results where clan_id = p_clan_id
  )
  select count(*), count(*) filter (where app.is_finished(status)), count(*) filter (where app.is_live(status)),
    count(*) filter (where app.is_ahead(status)),
    (select count(*) from public.clan_members where clan_id = p_clan_id),
    (select count(*) from won), (select coalesce(sum(elo_change), 0) from won where elo_change > 0),
    array(select (select count(*) from own where own.day = place and app.is_finished(status))
          from generate_subscripts(p_days, 1) as place order by place),
    array(select (select count(*) from won where won.day = place and elo_change > 0)
          from generate_subscripts(p_days, 1) as place order by place)
  from own
$$;
call app.offer_to('authenticated', 'public.get_club_figures(uuid, timestamptz[])');

-- The five who have paid the club most for tournaments of a time, and of how many players they are the first. For its
-- staff.
create or replace function public.get_top_spenders(
  p_clan_id uuid, p_from timestamptz default '-infinity', p_to timestamptz default 'infinity'
) returns table (
  id uuid, nickname text, avatar_url text, total bigint, tournaments integer, of_players integer
)
language sql stable security definer set search_path = '' as $$
  with entries as materialized (
    select entry.player_id, entry.created_at, coalesce(start_time, tournaments.created_at) as held_at,
      app.entry_money(tournaments, entry) as paid
    from public.tournaments
      join public.tournament_registrations as entry on entry.tournament_id = tournaments.id
    where clan_id = p_clan_id and app.is_club_staff(p_clan_id) and tournaments.status <> 'cancelled'
  ), spent as (
    select player_id, sum(paid) as total, count(*) as tournaments, min(created_at) as first_at
    from entries where held_at >= p_from and held_at < p_to
    group by player_id order by total desc, first_at, player_id limit 5
  )
  select players.id, name, players.avatar_url, spent.total, spent.tournaments,
    (select count(*) from (select distinct player_id from entries) as players)
  from spent join public.players on players.id = player_id order by spent.total desc, first_at, player_id
$$;
call app.offer_to('authenticated', 'public.get_top_spenders(uuid, timestamptz, timestamptz)');

-- Everybody who has played in a club, the highest rating first, with what his results there brought him in the last
-- 30 days. (A rating of 0 counts as that of a beginner.)
create or replace function public.get_club_leaderboard(p_clan_id uuid)
returns table (
  id uuid, name text, avatar_url text, elo_rating integer, games_played integer, wins integer, change bigint
)
language sql stable set search_path = '' as $$
  with recent as (
    select player_id, sum(elo_change) as change from public.game_results
    where created_at > now() - interval '30 days' and clan_id = p_clan_id
    group by player_id
  )
  select players.id, name, avatar_url, coalesce(nullif(rating.elo_rating, 0), 100), rating.games_played, rating.wins,
    coalesce(recent.change, 0)
  from public.club_ratings as rating join public.players on players.id = rating.player_id
    left join recent on recent.player_id = players.id
  where rating.clan_id = p_clan_id and rating.games_played > 0
  order by 4 desc, players.id
$$;
call app.offer_to('authenticated', 'public.get_club_leaderboard(uuid)');

-- What a club's overview tells at a glance. `p_days` are the midnights at which the days of the caller's week
-- begin, the first one first.
create or replace function public.get_club_figures(p_clan_id uuid, p_days timestamptz[])
returns table (
  tournaments integer, finished integer, running integer, scheduled integer, members integer,
  results integer, points bigint, finished_by_day integer[], results_by_day integer[]
)
language sql stable set search_path = '' as $$
  with own as materialized (
    select id, status, is_forgotten, width_bucket(start_time, p_days) as day
    from public.tournaments where clan_id = p_clan_id
  ),
  won as materialized (
    select elo_change, width_bucket(created_at, p_days) as day
    from public.game_results where clan_id = p_clan_id
  )
  select count(*), count(*) filter (where app.is_finished(status)), count(*) filter (where app.is_live(status) and not is_forgotten),
    count(*) filter (where app.is_ahead(status) and not is_forgotten),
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
  with spent as materialized (
    select player_id, sum(app.entry_money(held, entry)) filter (where is_meant) as total,
      count(*) filter (where is_meant) as tournaments, min(entry.created_at) filter (where is_meant) as first_at
    from public.tournaments as held join public.tournament_registrations as entry on entry.tournament_id = held.id
      cross join lateral (select coalesce(start_time, held.created_at) as at) as begun
      cross join lateral (select at >= p_from and at < p_to as is_meant) as time
    where clan_id = p_clan_id and app.is_club_staff(p_clan_id) and held.status <> 'cancelled'
    group by player_id
  )
  select players.id, name, players.avatar_url, spent.total, spent.tournaments, (select count(*) from spent)
  from spent join public.players on players.id = player_id and not is_gone
  where spent.tournaments > 0 order by spent.total desc, first_at, player_id limit 5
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

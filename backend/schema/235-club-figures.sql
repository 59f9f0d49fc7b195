-- What a club's overview tells at a glance. `p_days` are the midnights at which the days of the caller's week
-- begin, the first one first.
create or replace function public.get_club_figures(p_clan_id uuid, p_days timestamptz[])
returns table (
  tournaments integer, finished integer, running integer, scheduled integer, members integer,
  results integer, points integer, finished_by_day integer[], results_by_day integer[]
)
language sql stable set search_path = '' as $$
  with own as materialized (
    select id, status, width_bucket(coalesce(finished_at, start_time), p_days) as day
    from public.tournaments where clan_id = p_clan_id
  ),
  won as materialized (
    select elo_change, width_bucket(created_at, p_days) as day
    from public.game_results where tournament_id in (select id from own)
  )
  select count(*), count(*) filter (where app.is_over(status)), count(*) filter (where status = 'running'),
    count(*) filter (where status in ('scheduled', 'registration')),
    (select count(*) from public.clan_members where clan_id = p_clan_id),
    (select count(*) from won), (select coalesce(sum(elo_change), 0) from won where elo_change > 0),
    array(select (select count(*) from own where own.day = place and app.is_over(status))
          from generate_subscripts(p_days, 1) as place order by place),
    array(select (select count(*) from won where won.day = place and elo_change > 0)
          from generate_subscripts(p_days, 1) as place order by place)
  from own
$$;
call app.offer_to('authenticated', 'public.get_club_figures(uuid, timestamptz[])');

-- How busy the system is, as far as the caller may see it.
create or replace function public.get_system_counters()
returns table (active_tournaments bigint, players bigint, weekly_games bigint, average_rating integer)
language sql stable set search_path = '' as $$
  select
    (select count(*) from public.tournaments where (status = 'registration' or app.is_live(status)) and not is_forgotten),
    count(*),
    (select count(*) from public.game_results where created_at >= now() - interval '7 days'),
    coalesce(round(avg(elo_rating)), 0)::integer
  from public.players where bot_kind is null
$$;

call app.offer_to('authenticated', 'public.get_system_counters()');

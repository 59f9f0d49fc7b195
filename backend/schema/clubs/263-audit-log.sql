-- What has happened in a club since a moment, told from what it has left in the records. For the club's staff. A search
-- comes in small letters and without «ё».
create or replace function public.get_audit_log(p_clan_id uuid, p_since timestamptz, p_sought text default '')
returns table (
  id text, happened_at timestamptz, category text, action text, description text, actor text, player jsonb, meta jsonb
)
language sql stable security definer set search_path = '' as $$
  with own as (
    select * from public.tournaments where clan_id = p_clan_id
  ), told (id, happened_at, category, action, description, actor, player_id, meta) as (
    select 't-create-' || id, created_at, 'tournament', 'create', format('Создан турнир «%s»', name), 'Система',
      null::uuid, null::jsonb
    from own
    union all
    select 't-start-' || id, started_at, 'tournament', 'start', format('Запущен турнир «%s»', name), 'Директор', null, null
    from own where app.is_live(status)
    union all
    select 't-finish-' || id, greatest(finished_at, created_at), 'tournament', 'finish', format('Завершён турнир «%s»', name), 'Директор', null, null
    from own where app.is_finished(status)
    union all
    select 'r-' || entry.id, entry.created_at, 'player', 'register',
      format('%s зарегистрирован в «%s»', player.name, own.name), player.name, player.id, null
    from own join public.tournament_registrations as entry on entry.tournament_id = own.id
      join public.players as player on player.id = entry.player_id
    union all
    select 'gr-' || result.id, counted_at, 'rating', 'update',
      format('%s: место %s, ELO %s%s', player.name, coalesce(position::text, '?'),
        case when elo_change > 0 then '+' end, coalesce(elo_change, 0)),
      'Система', player.id, jsonb_build_object('elo_change', coalesce(elo_change, 0), 'position', position)
    from public.game_results as result join public.players as player on player.id = result.player_id
    where result.clan_id = p_clan_id
    union all
    select 'rc-' || correction.id, correction.created_at, 'rating', 'update',
      format('%s: рейтинг исправлен на %s. %s', player.name, rating_after, reason),
      coalesce((select name from public.players where auth_id = corrected_by), 'Сотрудник'),
      player.id, jsonb_build_object('elo_change', rating_after - rating_before)
    from app.rating_corrections as correction join public.players as player on player.id = correction.player_id
    where correction.clan_id = p_clan_id
  )
  select told.id, happened_at, category, action, description, actor,
    case when player.id is not null then
      jsonb_build_object('id', player.id, 'name', player.name, 'avatar_url', player.avatar_url) end,
    meta
  from told left join public.players as player on player.id = player_id
  where app.is_club_staff(p_clan_id) and happened_at >= p_since
    and strpos(replace(lower(description || ' ' || actor), 'ё', 'е'), p_sought) > 0
$$;

-- How much that is: of each category, and on each of the last 30 days where the caller lives.
create or replace function public.get_audit_figures(p_clan_id uuid, p_since timestamptz, p_zone text)
returns table (total integer, actors integer, active_days integer, categories jsonb, days jsonb)
language sql stable set search_path = '' as $$
  with told as materialized (
    select category, actor, (happened_at at time zone p_zone)::date as day
    from public.get_audit_log(p_clan_id, p_since)
  )
  select count(*), count(distinct actor), count(distinct day),
    (select jsonb_object_agg(category, events) from (
      select category, count(*) as events from told group by category) as counted),
    (select jsonb_object_agg(day, jsonb_build_object('events', events, 'players', players)) from (
      select day, count(*) as events, count(*) filter (where category = 'player') as players
      from told where day > (now() at time zone p_zone)::date - 30 group by day) as counted)
  from told
$$;

call app.offer_to('authenticated',
  'public.get_audit_log(uuid, timestamptz, text)', 'public.get_audit_figures(uuid, timestamptz, text)');

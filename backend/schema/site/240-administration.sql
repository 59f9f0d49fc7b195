-- What the platform's administrators see of all clubs together.

-- Counts, what is new in thirty days, and how a week and a day went, by the clock of the caller's zone.
create or replace function public.get_site_figures(p_zone text default 'Europe/Moscow') returns table (
  texts integer, active_texts integer, pictures integer, new_pictures integer,
  players integer, new_players integer, tournaments integer, new_tournaments integer,
  players_by_day integer[], entries_by_day integer[], entries_by_hour integer[],
  last_text timestamptz, last_picture timestamptz, last_tournament timestamptz
)
language plpgsql stable security definer set search_path = '' as $$
declare
  month constant timestamptz := now() - interval '30 days';
  today constant date := (now() at time zone p_zone)::date;
begin
  perform app.need_admin('Это видят администраторы платформы');
  return query
  with recent_entries as materialized (
    select created_at at time zone p_zone as at from public.tournament_registrations
    where created_at > now() - interval '7 days'
  ), recent_players as materialized (
    select created_at at time zone p_zone as at from public.players
    where created_at > now() - interval '7 days' and bot_kind is null
  )
  select
    content.all_, content.active, gallery.all_, gallery.fresh,
    people.all_, people.fresh, games.all_, games.fresh,
    (select array_agg((select count(*)::integer from recent_players where at::date = day::date) order by day)
      from generate_series(today - 6, today, interval '1 day') as day),
    (select array_agg((select count(*)::integer from recent_entries where at::date = day::date) order by day)
      from generate_series(today - 6, today, interval '1 day') as day),
    (select array_agg((select count(*)::integer from recent_entries
        where extract(hour from at)::integer / 2 = part) order by part)
      from generate_series(0, 11) as part),
    content.latest, gallery.latest, games.latest
  from
    (select count(*)::integer, count(*) filter (where is_active)::integer,
        max(updated_at) filter (where page_slug = 'home')
      from public.cms_content) as content (all_, active, latest),
    (select count(*)::integer, count(*) filter (where created_at > month)::integer, max(created_at)
      from public.cms_gallery) as gallery (all_, fresh, latest),
    (select count(*)::integer, count(*) filter (where created_at > month)::integer
      from public.players where bot_kind is null) as people (all_, fresh),
    (select count(*)::integer, count(*) filter (where created_at > month)::integer, max(created_at)
      from public.tournaments) as games (all_, fresh, latest);
end $$;

-- Everybody on the platform with the account that he signs in with. The totals are those of all, whatever is sought.
create or replace function public.find_players_and_accounts(
  p_sought text default '', p_order text default 'created_at', p_descending boolean default true,
  p_limit integer default 100, p_offset integer default 0
) returns table (
  id uuid, name text, avatar_url text, email text, phone text, telegram text,
  elo_rating integer, games_played integer, wins integer, created_at timestamptz,
  account_name text, account_email text, role text, found integer
)
language plpgsql stable security definer set search_path = '' set plan_cache_mode = force_custom_plan as $$
declare
  pattern constant text := '%' || replace(replace(replace(lower(p_sought), '\', '\\'), '%', '\%'), '_', '\_') || '%';
  -- A phone is found by the beginning or any other part of its number, however it is written.
  number constant text := case when p_sought ~ '^[-+() ]*\d[-+() \d]{2,}$' then
    app.phone_key(regexp_replace(p_sought, '^\W*(\+\W*7|8(?=\W*[79])|7(?=\W*9))', '')) end;
begin
  perform app.need_admin('Это видят администраторы платформы');
  return query
  with people as not materialized (
    select player.id, player.name, coalesce(player.avatar_url, account.avatar_url) as avatar_url,
      player.email, player.phone, coalesce('@' || player.telegram_username, player.telegram) as telegram, player.elo_rating, player.games_played, player.wins,
      player.created_at, account.full_name as account_name, account.email as account_email,
      case when account.user_id is not null then coalesce(roles.role, 'user') end as role
    from public.players as player
    left join public.profiles as account on account.user_id = player.user_id
    left join public.user_roles as roles on roles.user_id = player.user_id
    where player.bot_kind is null
  ), fitting as materialized (
    select people.id, case when p_descending then -1 else 1 end * case p_order
      when 'elo_rating' then people.elo_rating when 'games_played' then people.games_played
      when 'wins' then people.wins else extract(epoch from people.created_at) end as place
    from people
    where p_sought = '' or lower(concat_ws(e'\n', people.name, people.email, people.phone, people.telegram,
      people.account_name, people.account_email)) like pattern
      or strpos(app.phone_key(people.phone), number) > 0
      or people.id in (select player.id from public.players as player where player.telegram = p_sought)
  ), page as materialized (
    select * from fitting order by fitting.place, fitting.id limit least(p_limit, 1000) offset p_offset
  )
  select people.*, (select count(*) from fitting)::integer
  from page join people on people.id = page.id order by page.place, people.id;
end $$;

create or replace function public.get_player_totals() returns table (
  players integer, accounts integer, average_rating integer, games bigint, wins bigint
)
language plpgsql stable security definer set search_path = '' as $$
begin
  perform app.need_admin('Это видят администраторы платформы');
  return query
  select count(*)::integer, count(profile.user_id)::integer, coalesce(round(avg(player.elo_rating)), 0)::integer,
    coalesce(sum(player.games_played), 0), coalesce(sum(player.wins), 0)
  from public.players as player left join public.profiles as profile on profile.user_id = player.user_id
  where player.bot_kind is null;
end $$;

call app.offer_to('authenticated',
  'public.get_site_figures(text)',
  'public.find_players_and_accounts(text, text, boolean, integer, integer)',
  'public.get_player_totals()');

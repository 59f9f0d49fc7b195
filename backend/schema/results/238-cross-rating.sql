-- A player's form over all public clubs and the platform's own tournaments, which belong to no club: his ten best results of
-- the last twelve months, each the less the older it is. What he has earned altogether stands in `players.elo_rating`.

set local check_function_bodies = off;

-- A city's ratings take a while to count, so they are kept, for everybody who asks until something changes or a day ends.
create unlogged table if not exists app.cross_rated (
  -- The first of a person's records.
  player_id uuid not null,
  rating bigint not null,
  month_change bigint not null,
  -- The public ones that he has played in.
  clubs uuid[] not null,
  day date not null default current_date
);
alter table app.cross_rated alter column rating type bigint, alter column month_change type bigint;
-- Each change adds a row instead of updating one, so that no transaction waits for another.
create unlogged table if not exists app.cross_rating_changes (at timestamptz not null default clock_timestamp());

create or replace function app.note_cross_rating_change() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.cross_rating_changes default values;
  return null;
end $$;
create or replace trigger cross_rating after insert or update or delete on game_results
  for each statement execute function app.note_cross_rating_change();
create or replace trigger cross_rating after insert or delete on app.joined_clubs
  for each statement execute function app.note_cross_rating_change();
create or replace trigger cross_rating after update of user_id, auth_id on players
  for each statement execute function app.note_cross_rating_change();
create or replace trigger cross_rating after update of is_public or delete on clans
  for each statement execute function app.note_cross_rating_change();

-- What was counted by an earlier version's rules is counted anew.
insert into app.cross_rating_changes default values;

create or replace function app.is_cross_rated() returns boolean
language sql stable set search_path = '' as $$
  select not exists (select from app.cross_rating_changes)
    and current_date = coalesce((select day from app.cross_rated limit 1), '-infinity')
$$;

create or replace function app.count_cross_ratings() returns void
language sql set search_path = '' set work_mem = '16MB' as $$
  -- What is noted from here on may be missing in the count, and stays for the next one.
  delete from app.cross_rating_changes;
  delete from app.cross_rated;
  with counted as materialized (
    select coalesce(person, player_id) as player_id, clan_id, coalesce(elo_change, 0) as change, created_at,
      width_bucket(created_at, (select app.rating_steps())) as quarters
    from app.global_results left join app.same_people using (player_id)
    where clan_id is null or clan_id in (select id from public.clans where is_public)
  ), best as (
    select player_id, change * quarters as points,
      row_number() over (partition by player_id order by change * quarters desc) as nth
    from counted where quarters > 0
  ), rated as (
    select player_id, sum(points) / 4.0 as points from best where nth <= 10 group by player_id
  ), in_clubs as (
    select player_id, clan_id,
      sum(change) filter (where created_at >= (select date_trunc('day', now()) - interval '1 month')) as month_change
    from counted group by player_id, clan_id
  ), played as (
    select player_id, array_remove(array_agg(clan_id), null) as clubs, coalesce(sum(month_change), 0) as month_change
    from in_clubs group by player_id
  )
  insert into app.cross_rated (player_id, rating, month_change, clubs)
    select player_id, greatest(0, round(100 + coalesce(points, 0))), month_change, clubs
    from played left join rated using (player_id);
$$;

create or replace function app.cross_ratings() returns setof app.cross_rated
language plpgsql security definer set search_path = '' as $$
begin
  perform app.settle_names();
  if not app.is_cross_rated() then
    -- Whoever comes while they are counted waits, and then finds them.
    perform pg_advisory_xact_lock(hashtext('app.cross_rated'));
    if not app.is_cross_rated() then perform app.count_cross_ratings(); end if;
  end if;
  return query select * from app.cross_rated;
end $$;

-- The top of this ranking, by rating or by what the last month brought: of all players, of one club, or of those whose name
-- is sought, which changes nobody's place; or one player alone.
create or replace function public.get_cross_rating(
  p_clan_id uuid default null, p_sought text default '', p_by_month boolean default false,
  p_limit integer default 50, p_player_id uuid default null
) returns table (
  place integer, id uuid, name text, avatar_url text, manual_rank text, elo_rating integer, games_played integer,
  wins integer, rating bigint, month_change bigint,
  -- id, name, color, logo, games: where he has played, most often first.
  clubs jsonb,
  -- The sums of his last eight changes, one after the other.
  trend bigint[],
  found integer
)
language sql security definer set search_path = '' as $$
  select app.settle_names();
  with rated as (
    select player.id, name, avatar_url, manual_rank, elo_rating, games_played, wins,
      coalesce(rating, 100) as rating, coalesce(month_change, 0) as month_change, player_id is not null as is_rated
    from app.open_people as player left join app.cross_ratings() on player_id = player.id
    where p_clan_id is null or p_clan_id = any (clubs)
  ), placed as materialized (
    select *, row_number() over (order by case when p_by_month then month_change end desc, is_rated desc,
      rating desc, games_played desc, id)::integer as place
    from rated
  ), sought as materialized (
    select *, row_number() over (order by place) as nth, count(*) over ()::integer as found from placed
    where p_sought = '' or strpos(app.name_key(name), app.name_key(left(p_sought, 100))) > 0
  )
  select place, sought.id, name, avatar_url, manual_rank, elo_rating, games_played, wins, rating, month_change,
    coalesce((select jsonb_agg(jsonb_build_object('id', club.id, 'name', club.name, 'color', club.primary_color,
        'logo', club.logo_url, 'games', club.games) order by club.games desc, club.newest desc)
      from (select clans.id, clans.name, clans.primary_color, clans.logo_url, count(*) as games, max(result.created_at) as newest
            from app.global_results as result join public.clans on clans.id = result.clan_id and is_public
            where result.player_id = any (records) group by clans.id) as club), '[]'),
    array(select sum(elo_change) over (order by created_at, last.id) from (
        select result.id, result.created_at, coalesce(elo_change, 0) as elo_change
        from app.global_results as result left join public.clans on clans.id = result.clan_id
        where result.player_id = any (records) and (result.clan_id is null or is_public)
        order by result.created_at desc, result.id desc limit 8) as last
      order by created_at, last.id),
    found
  from sought cross join lateral (
    select array(select player_id from app.same_people where person = sought.id) || sought.id as records) as known
  where case when p_player_id is null then nth <= least(p_limit, 200)
    else sought.id = coalesce((select person from app.same_people where player_id = p_player_id), p_player_id) end
  order by place
$$;

-- What stands beside that list: how many there are, the clubs by the average of their players, who plays in several
-- clubs, and who gained most in the last month.
create or replace function public.get_cross_rating_overview()
returns table (players integer, clubs integer, in_several_clubs integer, best_clubs jsonb, champions jsonb, risers jsonb)
language sql security definer set search_path = '' as $$
  with rated as materialized (
    select player.id, player.name, player.avatar_url, rating, month_change, clubs
    from app.cross_ratings() join public.players as player on player.id = player_id where bot_kind is null
  ), in_club as (
    select club, count(*) as players, round(avg(rating)) as average,
      (array_agg(name order by rating desc, id))[1] as leader
    from rated cross join unnest(clubs) as club group by club
  ), clubs as (
    select id, name, logo_url, primary_color, coalesce(players, 0) as players, coalesce(average, 0) as average, leader
    from public.clans left join in_club on club = id where is_public
  )
  select (select count(*) from rated),
    (select count(*) from clubs), (select count(*) from rated where cardinality(rated.clubs) > 1),
    (select coalesce(jsonb_agg(to_jsonb(clubs) order by average desc, clubs.name), '[]') from clubs),
    (select coalesce(jsonb_agg(to_jsonb(best) || jsonb_build_object('clubs', (
        select jsonb_agg(jsonb_build_object('id', id, 'name', name, 'color', primary_color) order by name)
        from clubs where id = any (best.clubs)
      )) order by cardinality(best.clubs) desc, best.rating desc), '[]') from (
      select * from rated where cardinality(rated.clubs) > 1 order by cardinality(rated.clubs) desc, rating desc limit 5) as best),
    (select coalesce(jsonb_agg(to_jsonb(best) - 'clubs' order by best.month_change desc, best.rating desc), '[]') from (
      select * from rated where month_change > 0 order by month_change desc, rating desc limit 5) as best)
$$;

call app.offer_to('anon',
  'public.get_cross_rating(uuid, text, boolean, integer, uuid)',
  'public.get_cross_rating_overview()');

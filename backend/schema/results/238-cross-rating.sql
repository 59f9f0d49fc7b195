-- A player's form over all public clubs and the platform's own tournaments, which belong to no club: his ten best results of
-- the last twelve months, each the less the older it is. What he has earned altogether stands in `players.elo_rating`.

set local check_function_bodies = off;

-- Who stands where by his form, or by what the last month brought: among all whom the caller sees, or those who have played in a
-- club.
create or replace function app.placed_by_form(club uuid, by_month boolean) returns table (id uuid, place bigint)
language sql stable as $$
  select id, row_number() over (order by rating desc nulls last, games_played desc, id)
    from app.open_people where club is null and not by_month
  union all
  select id, row_number() over (order by month_change desc, rating desc nulls last, games_played desc, id)
    from app.open_people where club is null and by_month
  union all
  select id, row_number() over (order by case when by_month then month_change end desc, rating desc, games_played desc, id)
    from app.open_people where club is not null and club = any (clubs)
$$;

-- The top of this ranking, by rating or by what the last month brought: of all players, of one club, or of those whose name
-- is sought, which changes nobody's place; or one player alone. At most 200 at once, from `p_offset` on.
create or replace function public.get_cross_rating(
  p_clan_id uuid default null, p_sought text default '', p_by_month boolean default false,
  p_limit integer default 50, p_player_id uuid default null, p_offset integer default 0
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
  select app.settle_people();
  with kept as materialized (
    select * from app.placed_by_form(p_clan_id, p_by_month) as placed
    where placed.place <= case when p_sought = '' and p_player_id is null then p_offset + least(p_limit, 200) else 1000000000 end
      and (p_player_id is null
        or placed.id = coalesce((select person from app.same_people where player_id = p_player_id), p_player_id))
      and (p_sought = '' or placed.id in (
        select players.id from public.players where strpos(name_key, (select app.name_key(left(p_sought, 100)))) > 0))
  ), listed as materialized (
    select * from kept order by place limit least(p_limit, 200) offset p_offset
  )
  select place, person.id, name, avatar_url, manual_rank, elo_rating, games_played, wins, coalesce(rating, 100), month_change,
    coalesce((select jsonb_agg(jsonb_build_object('id', club.id, 'name', club.name, 'color', club.primary_color,
        'logo', club.logo_url, 'games', played.games) order by nth)
      from unnest(person.clubs, person.games) with ordinality as played (club, games, nth)
        join public.clans as club on club.id = played.club and is_public), '[]'),
    trend,
    case when p_sought = '' and p_player_id is null then (select count(*) from app.placed_by_form(p_clan_id, p_by_month))
      else (select count(*) from kept) end
  from listed join app.people as person on person.id = listed.id and person.id = any (array(select listed.id from listed))
  order by place
$$;

-- What all of a city come to together is added up when somebody asks, and kept until one of them changes.
create table if not exists app.people_totals (figures jsonb not null);
delete from app.people_totals;
create or replace function app.forget_people_totals() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from app.people_totals;
  return null;
end $$;
create or replace trigger forget_totals after insert or update or delete on app.people
  for each row execute function app.forget_people_totals();

create or replace function app.add_up_people() returns jsonb
language plpgsql set search_path = '' as $$
begin
  if not exists (select from app.people_totals) then
    -- Whoever counts some of them anew holds it, too, and so does who asks at the same time.
    perform pg_advisory_xact_lock(hashtext('app.people'));
    delete from app.people_totals;
    insert into app.people_totals
      select jsonb_build_object('players', count(rating), 'in_several', count(rating) filter (where cardinality(clubs) > 1),
        'clubs', (
          select jsonb_agg(jsonb_build_object('id', club, 'players', players, 'average', average, 'leader', (
            select name from app.people where rating = best and club = any (clubs) order by id limit 1)) order by club)
          from (
            select club, count(*) as players, round(avg(rating)) as average, max(rating) as best
            from (select unnest(clubs) as club, rating from app.people) as played group by club
          ) as in_clubs))
      from app.people;
  end if;
  return (select figures from app.people_totals);
end $$;

-- What stands beside that list: how many there are, the clubs by the average of their players, who plays in several
-- clubs, and who gained most in the last month.
create or replace function public.get_cross_rating_overview()
returns table (players integer, clubs integer, in_several_clubs integer, best_clubs jsonb, champions jsonb, risers jsonb)
language sql security definer set search_path = '' as $$
  select app.settle_people();
  with totals as materialized (
    select app.add_up_people() as figures
  ), clubs as materialized (
    select id, name, logo_url, primary_color, coalesce(players, 0) as players, coalesce(average, 0) as average, leader
    from public.clans left join (
      select played.* from totals,
        jsonb_to_recordset(figures -> 'clubs') as played (id uuid, players integer, average integer, leader text)
    ) as played using (id) where is_public
  )
  select (figures -> 'players')::integer, (select count(*) from clubs), (figures -> 'in_several')::integer,
    (select coalesce(jsonb_agg(to_jsonb(clubs) order by average desc, clubs.name), '[]') from clubs),
    (select coalesce(jsonb_agg(to_jsonb(best) || jsonb_build_object('clubs', (
        select jsonb_agg(jsonb_build_object('id', id, 'name', name, 'color', primary_color) order by name)
        from clubs where id = any (best.clubs)
      )) order by cardinality(best.clubs) desc, best.rating desc), '[]') from (
      select id, name, avatar_url, rating, month_change, people.clubs from app.people
      where cardinality(people.clubs) > 1 order by cardinality(people.clubs) desc, rating desc nulls last, id limit 5) as best),
    (select coalesce(jsonb_agg(to_jsonb(best) order by best.month_change desc, best.rating desc), '[]') from (
      select id, name, avatar_url, rating, month_change from app.people
      where month_change > 0 order by month_change desc, rating desc, id limit 5) as best)
  from totals
$$;

call app.offer_to('anon',
  'public.get_cross_rating(uuid, text, boolean, integer, uuid, integer)',
  'public.get_cross_rating_overview()');

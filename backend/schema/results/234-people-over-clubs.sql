-- What all clubs together know of each person: what his records have earned, and his form. The rankings of a whole city are read
-- all the time, so this is kept, and counted anew for those alone about whom something has changed.

set local check_function_bodies = off;

create table if not exists app.people (
  -- The first of his records.
  id uuid primary key,
  name text not null,
  avatar_url text,
  manual_rank text,
  elo_rating integer not null,
  games_played integer not null,
  wins integer not null,
  created_at timestamptz not null,
  -- The hidden clubs that alone know him.
  hidden_in uuid[],
  -- His form; empty before his first result that counts over all clubs.
  rating bigint,
  -- What the last month brought.
  month_change bigint not null default 0,
  -- The public clubs where he has played, most often first, and how often.
  clubs uuid[] not null default '{}',
  games integer[] not null default '{}',
  -- The sums of his last eight changes, one after the other.
  trend bigint[] not null default '{}'
);
-- In the orders of the rankings, so that a place is counted without reading the rows.
create index if not exists people_earned_idx on app.people (elo_rating desc, games_played desc, created_at, id)
  include (wins, rating, hidden_in);
create index if not exists people_form_idx on app.people (rating desc nulls last, games_played desc, id) include (hidden_in);
create index if not exists people_month_idx on app.people (month_change desc, rating desc nulls last, games_played desc, id)
  include (hidden_in);
create index if not exists people_clubs_idx on app.people (cardinality(clubs) desc, rating desc nulls last);
alter table app.people set (autovacuum_vacuum_scale_factor = 0.02);
-- Players about whom something has changed since. Each change adds rows, so that no transaction waits for another.
create table if not exists app.changed_people (player_id uuid not null);
-- Results count the less the older they are: on which day this was last looked at.
create table if not exists app.people_counted (day date not null);

create or replace function app.note_changed_person() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.changed_people
    select distinct player from unnest(array[to_jsonb(old) ->> tg_argv[0], to_jsonb(new) ->> tg_argv[0]]::uuid[]) as player
    where player is not null;
  return null;
end $$;
create or replace trigger note_new_person after insert or delete on public.players
  for each row execute function app.note_changed_person('id');
create or replace trigger note_changed_person
  after update of name, avatar_url, manual_rank, elo_rating, games_played, wins, user_id, auth_id, bot_kind, hidden_in
  on public.players for each row execute function app.note_changed_person('id');
create or replace trigger note_changed_person after insert or update or delete on public.game_results
  for each row execute function app.note_changed_person('player_id');
create or replace trigger note_changed_person after insert or delete on app.joined_clubs
  for each row execute function app.note_changed_person('player_id');

-- Clubs that were public when they were deleted: what was won there goes on counting, as it does in those that an administrator has
-- hidden. Of these alone nobody sees where it was.
create table if not exists app.closed_clubs (clan_id uuid primary key);
create or replace view app.counted_clubs as
  select id, is_public as is_seen from public.clans where is_public or is_barred union all select clan_id, true from app.closed_clubs;
grant select on app.counted_clubs to anon, authenticated;

create or replace function app.note_people_of_club() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.closed_clubs select old.id where tg_op = 'DELETE' and (old.is_public or old.is_barred);
  insert into app.changed_people select distinct player_id from public.game_results where clan_id = old.id;
  return null;
end $$;
create or replace trigger note_people after update of is_public or delete on public.clans
  for each row execute function app.note_people_of_club();

-- How much a result still counts over all clubs: in full for three calendar months, a quarter less with every
-- further three. Gives the days on which another quarter begins: `width_bucket(at, …)` counts the quarters left.
create or replace function app.rating_steps(moment timestamptz default now()) returns timestamptz[]
language sql stable as $$
  select array_agg(date_trunc('month', moment) - age * interval '1 month' order by age desc) from unnest(array[2, 5, 8, 11]) as age
$$;

-- Counts those anew to whom these records belong. Form is what the ten best results of the last twelve months bring, each the less
-- the older it is, in public clubs and in tournaments of no club.
create or replace function app.count_people(records uuid[]) returns void
language sql set search_path = '' as $$
  with known as materialized (
    select player_id, person from app.same_people
      where person in (select person from app.same_people where player_id = any (records))
    union all
    select id, id from public.players where id = any (records) and bot_kind is null
      and id not in (select player_id from app.same_people where player_id = any (records))
  ), results as materialized (
    select person, result.id, clan_id, created_at, coalesce(elo_change, 0) as change,
      width_bucket(created_at, (select app.rating_steps())) as quarters
    from known join app.global_results as result using (player_id)
    where clan_id is null or clan_id in (select id from app.counted_clubs)
  ), best as (
    select person, change * quarters as points,
      row_number() over (partition by person order by change * quarters desc) as nth
    from results where quarters > 0
  ), year as (
    select person, sum(points) / 4.0 as points from best where nth <= 10 group by person
  ), form as (
    select person, greatest(0, round(100 + coalesce(max(points), 0))) as rating,
      coalesce(sum(change) filter (where created_at >= (select date_trunc('day', now()) - interval '1 month')), 0) as month_change
    from results left join year using (person) group by person
  ), in_clubs as (
    select person, clan_id, count(*) as games, max(created_at) as newest from results where clan_id in (select id from public.clans) group by 1, 2
  ), played as (
    select person, array_agg(clan_id order by games desc, newest desc, clan_id) as clubs,
      array_agg(games order by games desc, newest desc, clan_id) as games
    from in_clubs group by person
  ), newest as (
    select *, row_number() over (partition by person order by created_at desc, id desc) as nth from results
  ), course as (
    select person, array_agg(total order by nth desc) as trend from (
      select person, nth, sum(change) over (partition by person order by nth desc) as total from newest where nth <= 8
    ) as totals group by person
  ), earned as (
    select person, min(name) as name,
      -- Any club could show another picture by noting his name.
      min(avatar_url) filter (where player_id = person) as avatar_url,
      (array_agg(manual_rank order by created_at, players.id) filter (where manual_rank is not null))[1] as manual_rank,
      least(greatest(0, 100 + sum(elo_rating - 100)), 1000000) as elo_rating, sum(games_played) as games_played, sum(wins) as wins,
      min(created_at) as created_at, max(hidden_in) as hidden_in
    from known join public.players on players.id = player_id group by person
  ), gone as (
    delete from app.people where id = any (records) and id not in (select person from known)
  )
  insert into app.people as before (id, name, avatar_url, manual_rank, elo_rating, games_played, wins, created_at, hidden_in,
      rating, month_change, clubs, games, trend)
    select person, name, avatar_url, manual_rank, elo_rating, games_played, wins, created_at, hidden_in,
      rating, coalesce(month_change, 0), coalesce(clubs, '{}'), coalesce(games, '{}'), coalesce(trend, '{}')
    from earned left join form using (person) left join played using (person) left join course using (person)
    on conflict (id) do update set (name, avatar_url, manual_rank, elo_rating, games_played, wins, created_at, hidden_in,
        rating, month_change, clubs, games, trend)
      = (excluded.name, excluded.avatar_url, excluded.manual_rank, excluded.elo_rating, excluded.games_played, excluded.wins,
        excluded.created_at, excluded.hidden_in, excluded.rating, excluded.month_change, excluded.clubs, excluded.games,
        excluded.trend)
      where (before.*) is distinct from (excluded.*)
$$;

-- Whoever reads a ranking first has those counted about whom something has changed. When it is about a whole city, some are left
-- to the next reader and to the scheduler, and stand there as they were: nobody waits for thousands.
create or replace function app.settle_people() returns void
language plpgsql security definer set search_path = '' as $$
declare
  most constant integer := 1000;
  changed uuid[];
begin
  perform app.settle_names(most);
  if not exists (select from app.changed_people) then
    return;
  end if;
  if not app.takes_turn('app.people', (select count(*) from (select from app.changed_people limit most + 1) as waiting) > most) then
    return;
  end if;
  with seen as (
    delete from app.changed_people where ctid = any (array(select ctid from app.changed_people limit most)) returning player_id
  )
  select array_agg(distinct player_id) into changed from seen;
  perform app.count_people(changed);
end $$;

-- On a new day those are counted anew whose results have since lost a part of their weight, or are no longer of the last month.
create or replace function app.note_older_results() returns void
language plpgsql set search_path = '' as $$
declare
  last_day constant date := (select max(day) from app.people_counted);
begin
  if last_day < current_date then
    insert into app.changed_people
      select distinct player_id from unnest(
          app.rating_steps(last_day) || last_day::timestamptz - interval '1 month',
          app.rating_steps(current_date) || current_date::timestamptz - interval '1 month') as passed (since, until)
        join public.game_results on created_at >= since and created_at < until;
  end if;
  if last_day is distinct from current_date then
    delete from app.people_counted;
    insert into app.people_counted values (current_date);
  end if;
end $$;

-- The scheduler does the same, and keeps up with the days.
create or replace function public.settle_rankings() returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform app.note_older_results();
  perform app.settle_people();
end $$;
call app.offer_to('service_role', 'public.settle_rankings()');

-- All whom the caller sees.
do $$ begin
  execute 'create or replace view app.open_people as select * from app.people where ' || app.rule_of_hidden_people();
end $$;

-- A new version may tell people apart, or count, in another way. Until that is done everybody stands there as he did.
do $$ begin
  if app.is_to_repair('one person', 'app.people_named(text[])') then
    insert into app.changed_names select name from public.players where user_id is null group by name having count(*) > 1;
    perform app.settle_names();
  end if;
  if app.is_to_repair('people by days of play', 'app.count_people(uuid[])') then
    insert into app.changed_people select id from app.people;
  end if;
  if not exists (select from app.people) then
    perform app.count_people(array(select id from public.players));
    delete from app.changed_people;
  end if;
end $$;
drop table if exists app.cross_rated, app.cross_rating_changes;

-- A person over all public clubs.

set local check_function_bodies = off;

-- Who somebody is, with the picture of this record and what all of his have earned together, for whoever has his id by a link.
-- Who has turned out to be the same person as another player is that one.
create or replace function public.get_person(p_player_id uuid)
returns table (
  id uuid, name text, avatar_url text, manual_rank text, elo_rating integer, games_played integer, wins integer,
  created_at timestamptz
)
language sql security definer set search_path = '' as $$
  select app.settle_people();
  select asked, name, (select player.avatar_url from public.players as player where player.id = asked), manual_rank, elo_rating,
    games_played, wins, created_at
  from app.present_player(p_player_id) as asked join app.people as person
    on person.id = coalesce((select one.person from app.same_people as one where player_id = asked), asked)
$$;

-- His clubs with his figures there, and those that he has left by what he has played there; where he has played most first.
create or replace function public.get_person_clubs(p_player_id uuid)
returns table (
  id uuid, name text, logo_url text, primary_color text, elo_rating integer, games_played integer, wins integer,
  games_here integer, wins_here integer
)
language sql stable set search_path = '' as $$
  with listed as materialized (
    select * from public.get_player_clubs(p_player_id) where is_public and has_joined
  )
  select listed.id, listed.name, logo_url, primary_color, coalesce(nullif(elo_rating, 0), 100),
    coalesce(games_played, 0) as games_played, coalesce(wins, 0), games_here, wins_here
  from listed
  union all
  select clans.id, clans.name, logo_url, primary_color,
    coalesce(max(rating.elo_rating), least(greatest(0, 100 + sum(elo_change)), 1000000)::integer, 100),
    count(distinct game_id)::integer, (count(*) filter (where position = 1))::integer,
    count(distinct game_id)::integer, (count(*) filter (where position = 1))::integer
  from app.global_results as result
    join public.clans on clans.id = clan_id and is_public and clans.id not in (select listed.id from listed)
    left join public.club_ratings as rating on (rating.clan_id, rating.player_id) = (clans.id, result.player_id)
  where result.player_id = any (array(select app.records_of(p_player_id)))
  group by clans.id
  order by games_played desc, name
$$;

-- The newest 500 of his results there and in tournaments of no club, with his rating in the club and his form over all clubs.
create or replace function public.get_person_results(p_player_id uuid)
returns table (
  id uuid, tournament_name text, clan_id uuid, club_name text, club_color text, "position" integer,
  elo_change integer, created_at timestamptz, knockouts_count integer, knockout_bounty_earned bigint,
  elo_after integer, form_after bigint
)
language sql stable set search_path = '' as $$
  with newest as materialized (
    select result.*, clans.id as club
    from public.get_player_results(p_player_id, 1000) as result left join public.clans on clans.id = clan_id
    where clan_id is null or is_public
    order by result.created_at desc, result.id desc limit 500
  )
  select id, tournament_name, club, club_name, club_color, "position", elo_change, created_at,
    knockouts_count, knockout_bounty_earned, elo_after, rating
  from newest
    left join app.cross_rating_history(p_player_id, (select array_agg(created_at) from newest)) on moment = created_at
  order by created_at desc, id desc
$$;

call app.offer_to('anon', 'public.get_person(uuid)', 'public.get_person_clubs(uuid)', 'public.get_person_results(uuid)');

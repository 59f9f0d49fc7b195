-- A person over all public clubs. Clubs make records of their own for people without an account, so records of one name
-- are one person, until something shows that the name has several bearers: from then on it tells nothing of any of them.
-- Whoever has an account is that alone: any club could make a record of his name, and write on his page with it.

set local check_function_bodies = off;

create or replace function app.records_of_person(p_player_id uuid) returns setof uuid
language sql stable security definer set search_path = '' as $$
  with namesakes as materialized (
    select player.id, player.user_id, contacts
    from public.players as asked join public.players as player
      on lower(player.name) = lower(asked.name) and player.name = asked.name and player.bot_kind is null
      cross join lateral app.read_contacts(to_jsonb(player)) as contacts
    where asked.id = p_player_id and asked.bot_kind is null
  )
  select id from namesakes where id = p_player_id or not (
    exists (select from namesakes where user_id is not null)
    or exists (
      select from namesakes as one join namesakes as other on one.id < other.id
      where app.shared_contact(one.contacts, other.contacts) = 0)
    -- Two of them stand side by side in a club, or have met in a tournament.
    or exists (
      select from namesakes cross join lateral (
        select clan_id from public.clan_members where player_id = namesakes.id
        union select clan_id from public.club_ratings where player_id = namesakes.id
        union select tournament_id from public.tournament_registrations where player_id = namesakes.id
        union select game_id from public.game_results where player_id = namesakes.id
      ) as been (place) group by place having count(*) > 1))
$$;
grant execute on function app.records_of_person(uuid) to anon, authenticated;

-- His clubs with his figures there, and those that he has left by what he has played there; where he has played most first.
create or replace function public.get_person_clubs(p_player_id uuid)
returns table (
  id uuid, name text, logo_url text, primary_color text, elo_rating integer, games_played integer, wins integer
)
language sql stable set search_path = '' as $$
  with records as materialized (
    select record from app.records_of_person(p_player_id) as record
  ), listed as materialized (
    select club.* from records cross join lateral public.get_player_clubs(record) as club where is_public and has_joined
  )
  select listed.id, listed.name, logo_url, primary_color, coalesce(nullif(elo_rating, 0), 100),
    coalesce(games_played, 0) as games_played, coalesce(wins, 0)
  from listed
  union all
  select clans.id, clans.name, logo_url, primary_color, coalesce(max(rating.elo_rating), 100),
    count(distinct game_id)::integer, (count(*) filter (where position = 1))::integer
  from records join app.global_results as result on result.player_id = record
    join public.clans on clans.id = clan_id and is_public and clans.id not in (select listed.id from listed)
    left join public.club_ratings as rating on (rating.clan_id, rating.player_id) = (clans.id, record)
  group by clans.id
  order by games_played desc, name
$$;

-- The newest 500 of his results there and in tournaments of no club, with his rating in the club and, of the asked record,
-- the form over all clubs.
create or replace function public.get_person_results(p_player_id uuid)
returns table (
  id uuid, tournament_name text, clan_id uuid, club_name text, club_color text, "position" integer,
  elo_change integer, created_at timestamptz, knockouts_count integer, knockout_bounty_earned bigint,
  elo_after integer, form_after bigint
)
language sql stable set search_path = '' as $$
  with newest as materialized (
    select result.*, clans.id as club
    from app.records_of_person(p_player_id) as record
      cross join lateral public.get_player_results(record, 500) as result
      left join public.clans on clans.id = clan_id
    where clan_id is null or is_public
    order by result.created_at desc, result.id limit 500
  )
  select id, tournament_name, club, club_name, club_color, "position", elo_change, created_at,
    knockouts_count, knockout_bounty_earned, elo_after, rating
  from newest
    left join app.cross_rating_history(p_player_id, (select array_agg(created_at) from newest)) on moment = created_at
  order by created_at desc, id
$$;

call app.offer_to('anon', 'public.get_person_clubs(uuid)', 'public.get_person_results(uuid)');

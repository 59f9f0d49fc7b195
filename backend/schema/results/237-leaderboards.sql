-- Rankings for everybody. A city has more players than a page can hold, so these answer with the first ones, or with those
-- whose names are sought.

set local check_function_bodies = off;

-- Who stands where, as far as the caller may see it: in a club, over all clubs, or among those whom the portal shows.
create or replace function app.placed_players(club uuid, public_only boolean)
returns table (id uuid, elo_rating integer, games_played integer, wins integer, place integer)
language sql set search_path = '' as $$
  select id, elo_rating, games_played, wins,
    row_number() over (order by elo_rating desc, games_played desc, created_at, id)::integer
  from (
    select player_id as id, coalesce(nullif(elo_rating, 0), 100) as elo_rating, games_played, wins, created_at
    from public.club_ratings where clan_id = club and club in (select app.open_clubs())
      -- Everybody begins with 100.
      and (games_played > 0 or coalesce(nullif(elo_rating, 0), 100) <> 100)
    union all
    select id, elo_rating, games_played, wins, created_at from app.open_people
    where club is null
      and (not public_only or id in (select player_id from app.cross_ratings()))
  ) as rated
$$;

-- The top of a ranking, with what each player has gained since a moment. The caller's own row comes along in any case;
-- `is_listed` tells whether it belongs there. A place is that among all, whatever is sought.
create or replace function public.get_leaderboard(
  p_clan_id uuid default null, p_public_only boolean default false, p_since timestamptz default null,
  p_sought text default '', p_limit integer default 50
) returns table (
  place integer, id uuid, name text, avatar_url text, manual_rank text, elo_rating integer, games_played integer,
  wins integer, change bigint, is_own boolean, is_listed boolean,
  -- Of all that are sought, and of all that are ranked.
  found integer, ranked integer, all_games bigint, best_rating integer
)
language sql security definer set search_path = '' as $$
  select app.settle_names();
  with gained as materialized (
    select coalesce(person, result.player_id) as player_id, sum(elo_change) as points
    from app.results_in(p_clan_id) as result
      left join app.same_people as one on one.player_id = result.player_id and p_clan_id is null
    where p_since is not null and created_at >= p_since
      and (not p_public_only or clan_id in (select clans.id from public.clans where is_public))
    group by 1
  ), placed as materialized (
    select player.id, player.name, player.avatar_url, player.manual_rank,
      rated.elo_rating, rated.games_played, rated.wins, gained.points, rated.place,
      count(*) over ()::integer as ranked, sum(rated.games_played) over () as all_games,
      max(rated.elo_rating) over () as best_rating
    from app.placed_players(p_clan_id, p_public_only) as rated
      join public.players as player on player.id = rated.id left join gained on player_id = player.id
  ), sought as (
    select *, count(*) over ()::integer as found from placed
    where p_sought = '' or strpos(app.name_key(name), app.name_key(left(p_sought, 100))) > 0
  ), listed as (
    select * from sought order by place limit least(p_limit, 200)
  )
  select place, listed.id, name, avatar_url, manual_rank, elo_rating, games_played, wins, points,
    listed.id in (select app.my_players()), true as is_listed, found, ranked, all_games, best_rating
  from listed
  union all
  select place, placed.id, name, avatar_url, manual_rank, elo_rating, games_played, wins, points, true, false,
    (select count(*) from sought), ranked, all_games, best_rating
  from placed where placed.id in (select app.my_players()) and placed.id not in (select listed.id from listed)
  order by is_listed desc, place
$$;

-- How much goes on in a club, or everywhere. The month is the caller's, and ends where its next one begins: his days are
-- not those of the database.
create or replace function public.get_community_figures(
  p_month timestamptz, p_clan_id uuid default null, p_public_only boolean default false, p_next_month timestamptz default null
) returns table (players integer, tournaments integer, games integer)
language sql stable set search_path = '' as $$
  with clubs as materialized (
    select id from public.clans where (p_clan_id is null or id = p_clan_id) and (is_public or not p_public_only)
  )
  select
    case when p_clan_id is null and not p_public_only
      then (select count(*) from public.players where bot_kind is null)
        - (select count(*) from app.same_people where player_id <> person)
      else (select count(distinct coalesce(person, player_id)) from public.clan_members left join app.same_people using (player_id)
        where clan_id in (select id from clubs)) end,
    (select count(*) from public.tournaments where is_published and status <> 'cancelled' and not public.is_forgotten(tournaments)
      and start_time >= p_month and start_time < coalesce(p_next_month, p_month + interval '1 month')
      and (clan_id in (select id from clubs) or clan_id is null and p_clan_id is null)),
    (select count(*) from public.game_results where clan_id in (select id from clubs)
      or clan_id is null and p_clan_id is null)
$$;

-- Finished tournaments, the newest first, with who won. Sought are names of tournaments and of who played there.
create or replace function public.find_finished_tournaments(
  p_clan_id uuid default null, p_public_only boolean default false, p_sought text default '',
  p_from timestamptz default '-infinity', p_to timestamptz default 'infinity',
  p_limit integer default 30
) returns table (
  id uuid, name text, start_time timestamptz, tournament_format text, participation_fee integer,
  clan_id uuid, club_name text, club_logo text, players integer, knockouts integer, has_bounties boolean,
  winner_id uuid, winner_name text, winner_avatar text, found integer
)
language sql stable security definer set search_path = '' as $$
  with sought as (
    select tournament.*, clans.name as club_name, clans.logo_url, count(*) over ()::integer as found
    from public.tournaments as tournament left join public.clans on clans.id = tournament.clan_id
    where tournament.is_published and app.is_finished(tournament.status)
      and (p_clan_id is null or tournament.clan_id = p_clan_id)
      and (tournament.clan_id is null or is_public or not p_public_only and clans.id in (select app.my_clubs()))
      and tournament.start_time >= p_from and tournament.start_time < p_to
      and (p_sought = '' or strpos(app.name_key(tournament.name), app.name_key(left(p_sought, 100))) > 0
        or tournament.id in (
          select tournament_id from public.game_results join public.players on players.id = player_id
          where strpos(app.name_key(players.name), app.name_key(left(p_sought, 100))) > 0))
    order by tournament.start_time desc, tournament.id limit least(p_limit, 100)
  )
  select sought.id, sought.name, sought.start_time, sought.tournament_format,
    coalesce(nullif(sought.participation_fee, 0), sought.buy_in, 0), sought.clan_id, club_name, logo_url,
    (select count(*) from public.tournament_registrations as entry where entry.tournament_id = sought.id
      and entry.final_position is not null),
    (select count(*) from public.knockouts where tournament_id = sought.id),
    exists (select from public.tournament_bounty_targets where tournament_id = sought.id),
    winner.id, winner.name, winner.avatar_url, found
  from sought left join lateral (
    select player.id, player.name, player.avatar_url
    from public.game_results as result join public.players as player on player.id = player_id
    where result.tournament_id = sought.id and result.position = 1 order by result.created_at limit 1
  ) as winner on true
  order by sought.start_time desc, sought.id
$$;

-- What a club's finished tournaments come to: how many took part, and who gained most. The first by what he won,
-- the ten by the sum of all their changes.
create or replace function public.get_results_overview(p_clan_id uuid)
returns table (
  tournaments integer, participants integer, leader_name text, leader_points bigint,
  -- id, name, avatar_url, change, games, wins
  top jsonb
)
language sql stable security definer set search_path = '' as $$
  with finished as materialized (
    select id from public.tournaments
    where clan_id = p_clan_id and clan_id in (select app.open_clubs()) and is_published and app.is_finished(status)
  ), gained as materialized (
    select player_id, sum(greatest(0, elo_change)) as won, coalesce(sum(elo_change), 0) as change,
      count(*)::integer as games, count(*) filter (where position = 1)::integer as wins
    from public.game_results where tournament_id in (select id from finished) group by player_id
  ), leader as (
    select name, won from gained join public.players on id = player_id order by won desc, games, id limit 1
  )
  select (select count(*) from finished), (select count(*) from gained),
    (select name from leader), coalesce((select won from leader), 0),
    coalesce((select jsonb_agg(jsonb_build_object('id', best.id, 'name', best.name, 'avatar_url', best.avatar_url,
        'change', best.change, 'games', best.games, 'wins', best.wins) order by best.change desc, best.id)
      from (select id, name, avatar_url, change, games, gained.wins from gained join public.players on id = player_id
            order by change desc, id limit 10) as best), '[]')
$$;

call app.offer_to('anon',
  'public.get_leaderboard(uuid, boolean, timestamptz, text, integer)',
  'public.get_community_figures(timestamptz, uuid, boolean, timestamptz)',
  'public.find_finished_tournaments(uuid, boolean, text, timestamptz, timestamptz, integer)',
  'public.get_results_overview(uuid)');

-- Rankings for everybody. A city has more players than a page can hold, so these answer with the first ones, or with those
-- whose names are sought.

set local check_function_bodies = off;

-- Who stands where, as far as the caller may see it: in a club, over all clubs, or among those whom the portal shows.
create or replace function app.placed_players(club uuid, public_only boolean)
returns table (id uuid, elo_rating integer, games_played integer, wins integer, place bigint)
language sql stable as $$
  select player_id, elo, games_played, wins, row_number() over (order by elo desc, games_played desc, created_at, player_id)
    from public.club_ratings cross join lateral (select coalesce(nullif(elo_rating, 0), 100) as elo) as rated
    -- Everybody begins with 100.
    where club is not null and clan_id = club and club in (select app.open_clubs()) and (games_played > 0 or elo <> 100)
  union all
  select id, elo_rating, games_played, wins, row_number() over (order by elo_rating desc, games_played desc, created_at, id)
    from app.open_people where club is null and (not public_only or rating is not null)
$$;

-- All records of somebody who stands in a ranking over all clubs.
create or replace function app.records_in_ranking(ranked uuid) returns uuid[]
language sql stable as $$
  select array(select player_id from app.same_people where person = ranked union select ranked)
$$;

-- The top of a ranking, with what each player has gained since a moment. The caller's own row comes along in any case;
-- `is_listed` tells whether it belongs there. A place is that among all, whatever is sought.
create or replace function public.get_leaderboard(
  p_clan_id uuid default null, p_public_only boolean default false, p_since timestamptz default null,
  p_sought text default '', p_limit integer default 50, p_offset integer default 0
) returns table (
  place integer, id uuid, name text, avatar_url text, manual_rank text, elo_rating integer, games_played integer,
  wins integer, change bigint, is_own boolean, is_listed boolean,
  -- Of all that are sought, and of all that are ranked.
  found integer, ranked integer, all_games bigint, best_rating integer
)
language sql security definer set search_path = '' as $$
  select app.settle_people() where p_clan_id is null;
  with named as materialized (
    select players.id from public.players
    where p_sought <> '' and strpos(name_key, (select app.name_key(left(p_sought, 100)))) > 0
  ), kept as materialized (
    select * from (
      select placed.*, placed.id in (select app.my_players()) as is_own, case
          when p_sought = '' then placed.place <= p_offset + least(p_limit, 200)
          else placed.id in (select named.id from named) end as is_sought
      from app.placed_players(p_clan_id, p_public_only) as placed
    ) as placed where is_sought or is_own
  ), shown as materialized (
    select * from (
      select *, is_sought and row_number() over (order by is_sought desc, place)
        between p_offset + 1 and p_offset + least(p_limit, 200) as is_listed from kept
    ) as kept where is_listed or is_own
  )
  select place, shown.id, name, avatar_url, manual_rank, shown.elo_rating, shown.games_played, shown.wins, (
      select sum(elo_change) from app.results_in(p_clan_id) as result
      where player_id = any (case when p_clan_id is null then app.records_in_ranking(shown.id) else array[shown.id] end)
        and created_at >= p_since
        and (not p_public_only or clan_id is null or clan_id in (select counted.id from app.counted_clubs as counted))),
    is_own, is_listed, case when p_sought = '' then ranked else (select count(*) from kept where is_sought) end,
    ranked, all_games, best_rating
  -- Named by their ids, so that nobody else's row is read.
  from shown join public.players as player on player.id = shown.id and player.id = any (array(select shown.id from shown))
    cross join (
      select count(*) as ranked, sum(games_played) as all_games, max(elo_rating) as best_rating
      from app.placed_players(p_clan_id, p_public_only)) as totals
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
      else (select count(*) from (
        select distinct coalesce(person, player_id) from public.clan_members left join app.same_people using (player_id)
        where clan_id = any (array(select id from clubs))) as members) end,
    (select count(*) from public.tournaments where is_published and status <> 'cancelled' and not is_forgotten
      and start_time >= p_month and start_time < coalesce(p_next_month, p_month + interval '1 month')
      and (clan_id in (select id from clubs) or clan_id is null and p_clan_id is null)),
    (select coalesce(sum(results), 0) from app.result_counts where clan_id in (select id from clubs)
      or clan_id is null and p_clan_id is null)
$$;

-- Finished tournaments, the newest first, with who won. Sought are names of tournaments and of who played there.
create or replace function public.find_finished_tournaments(
  p_clan_id uuid default null, p_public_only boolean default false, p_sought text default '',
  p_from timestamptz default '-infinity', p_to timestamptz default 'infinity',
  p_limit integer default 30, p_offset integer default 0
) returns table (
  id uuid, name text, start_time timestamptz, tournament_format text, participation_fee integer,
  clan_id uuid, club_name text, club_logo text, players integer, knockouts integer, has_bounties boolean,
  winner_id uuid, winner_name text, winner_avatar text, found integer
)
language sql stable security definer set search_path = '' as $$
  with sought as materialized (
    select app.name_key(left(p_sought, 100)) as name
  ), played as materialized (
    select distinct tournament_id from public.game_results
    where p_sought <> '' and player_id = any (array(
      select players.id from public.players where strpos(name_key, (select name from sought)) > 0))
  ), fitting as materialized (
    select tournament.id, tournament.start_time from public.tournaments as tournament
    where tournament.is_published and app.is_finished(tournament.status)
      and (p_clan_id is null or tournament.clan_id = p_clan_id)
      and (tournament.clan_id is null or tournament.clan_id in (
        select clans.id from public.clans where is_public or not p_public_only and clans.id in (select app.my_clubs())))
      and tournament.start_time >= p_from and tournament.start_time < p_to
      and (p_sought = '' or tournament.id in (select tournament_id from played)
        or strpos(app.name_key(tournament.name), (select name from sought)) > 0)
  ), page as materialized (
    select * from fitting order by start_time desc, fitting.id limit least(p_limit, 100) offset p_offset
  )
  select held.id, held.name, held.start_time, held.tournament_format,
    coalesce(nullif(held.participation_fee, 0), held.buy_in, 0), held.clan_id, clans.name, clans.logo_url,
    (select count(*) from public.tournament_registrations as entry where entry.tournament_id = held.id
      and entry.final_position is not null),
    (select count(*) from public.knockouts where tournament_id = held.id),
    exists (select from public.tournament_bounty_targets where tournament_id = held.id),
    winner.id, winner.name, winner.avatar_url, (select count(*) from fitting)
  from public.tournaments as held left join public.clans on clans.id = held.clan_id left join lateral (
    select player.id, player.name, player.avatar_url
    from public.game_results as result join public.players as player on player.id = player_id
    where result.tournament_id = held.id and result.position = 1 order by result.created_at limit 1
  ) as winner on true
  where held.id = any (array(select page.id from page))
  order by held.start_time desc, held.id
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
    select name, won from gained join public.players on id = player_id and not is_gone
      order by won desc, games, player_id limit 1
  )
  select (select count(*) from finished), (select count(*) from gained),
    (select name from leader), coalesce((select won from leader), 0),
    coalesce((select jsonb_agg(jsonb_build_object('id', best.id, 'name', best.name, 'avatar_url', best.avatar_url,
        'change', best.change, 'games', best.games, 'wins', best.wins) order by best.change desc, best.id)
      from (select id, name, avatar_url, change, games, gained.wins from gained join public.players on id = player_id and not is_gone
            order by change desc, player_id limit 10) as best), '[]')
$$;

call app.offer_to('anon',
  'public.get_leaderboard(uuid, boolean, timestamptz, text, integer, integer)',
  'public.get_community_figures(timestamptz, uuid, boolean, timestamptz)',
  'public.find_finished_tournaments(uuid, boolean, text, timestamptz, timestamptz, integer, integer)',
  'public.get_results_overview(uuid)');

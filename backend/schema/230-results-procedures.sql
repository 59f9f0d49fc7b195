-- What a played tournament does to the ratings.

set local check_function_bodies = off;

-- Ratings and totals over all clubs, counted anew from all results. The caller has locked the players.
create or replace function app.recount_players(players uuid[]) returns void
language sql set search_path = '' as $$
  update public.players as player
  set elo_rating = greatest(0, 100 + played.points), games_played = played.games, wins = played.wins
  from (
    -- A result whose tournament is gone still is a game.
    select listed.id, count(distinct coalesce(result.tournament_id, result.id)) as games,
      count(*) filter (where result.position = 1) as wins, coalesce(sum(result.elo_change), 0) as points
    from unnest(players) as listed (id)
    left join public.game_results as result on result.player_id = listed.id
    group by listed.id
  ) as played
  where player.id = played.id
$$;

-- The same within a club, on top of what a player brought along from before.
create or replace function app.recount_club_players(club uuid, players uuid[]) returns void
language sql set search_path = '' as $$
  insert into public.club_ratings as rating (
    clan_id, player_id, base_elo, elo_rating, games_played, wins, top3_finishes)
  select club, played.id, brought.elo, greatest(0, brought.elo + played.points),
    played.games + brought.games, played.wins + brought.wins, played.top3 + brought.top3
  from (
    select listed.id, count(distinct result.tournament_id) as games,
      count(*) filter (where result.position = 1) as wins,
      count(*) filter (where result.position <= 3) as top3, coalesce(sum(result.elo_change), 0) as points
    from unnest(players) as listed (id)
    left join public.game_results as result on result.player_id = listed.id
      and result.tournament_id in (select tournaments.id from public.tournaments where clan_id = club)
    group by listed.id
  ) as played
  left join public.club_ratings as known on known.clan_id = club and known.player_id = played.id
  cross join lateral (
    select coalesce(nullif(known.base_elo, 0), 100) as elo, coalesce(known.games_played_imported, 0) as games,
      coalesce(known.wins_imported, 0) as wins, coalesce(known.top3_imported, 0) as top3
  ) as brought
  on conflict (player_id, clan_id) do update set
    base_elo = excluded.base_elo, elo_rating = excluded.elo_rating, games_played = excluded.games_played,
    wins = excluded.wins, top3_finishes = excluded.top3_finishes
$$;

-- Puts a tournament's results in the place of its earlier ones and counts the ratings of everybody
-- concerned anew. `p_finishes` also ends the tournament: then all of it happens, or nothing.
create or replace function public.store_tournament_results(
  p_tournament_id uuid, p_results jsonb, p_finishes boolean default false
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(p_tournament_id);
  concerned uuid[];
  -- Ratings weigh results by their age, which a later correction must not change.
  earlier jsonb;
begin
  select coalesce(jsonb_object_agg(player_id, created_at), '{}') into earlier
    from public.game_results where tournament_id = tournament.id;
  concerned := array(
    select key::uuid from jsonb_object_keys(earlier) as key
    union select (result ->> 'player_id')::uuid from jsonb_array_elements(p_results) as result);
  -- Tournaments that end together share players: each counts them after the other is done.
  perform from public.players where id = any (concerned) order by id for no key update;

  delete from public.game_results where tournament_id = tournament.id;
  insert into public.game_results (
    tournament_id, player_id, position, elo_before, elo_after, elo_change, created_at)
  select tournament.id, result.*, coalesce((earlier ->> result.player_id::text)::timestamptz, now())
  from jsonb_to_recordset(p_results) as result (
    player_id uuid, position integer, elo_before integer, elo_after integer, elo_change integer);

  if p_finishes then
    perform app.end_tournament(tournament, 'finished');
  end if;
  -- The places that were rated are the places that are shown.
  update public.tournament_registrations as entry set final_position = result.position
    from jsonb_to_recordset(p_results) as result (player_id uuid, position integer)
    where entry.tournament_id = tournament.id and entry.player_id = result.player_id
      and entry.final_position is distinct from result.position;

  perform app.recount_players(concerned);
  if tournament.clan_id is not null then
    perform app.recount_club_players(tournament.clan_id, concerned);
  end if;
end $$;

-- Serverless functions ask this for their caller before they act on their own authority.
create or replace function public.runs_tournament(p_tournament_id uuid) returns boolean
language sql stable set search_path = '' as $$
  select app.runs_tournament(p_tournament_id)
$$;

call app.offer_to('service_role', 'public.store_tournament_results(uuid, jsonb, boolean)');
call app.offer_to('authenticated', 'public.runs_tournament(uuid)');

-- Results and ratings pass to the player who somebody turns out to be. The caller has the ratings counted anew afterwards.

set local check_function_bodies = off;

create or replace function app.hand_over_results(kept uuid, gone uuid) returns void
language sql as $$
  select app.tell_ratings_together(kept, gone);
  select app.note_left_out(kept);
  select app.note_left_out(gone);
  update public.game_results set player_id = kept where player_id = gone;
  update app.rating_corrections set player_id = kept where player_id = gone;
  select app.hand_over_ratings(kept, gone)
$$;

-- Each began with 100. What they were given on top of that adds up.
create or replace function app.hand_over_ratings(kept uuid, gone uuid) returns void
language sql as $$
  update public.club_ratings as own set
      -- 0 stands for none.
      base_elo = coalesce(nullif(
        coalesce(nullif(own.base_elo, 0), 100) + coalesce(nullif(other.base_elo, 0), 100) - 100, 0), 1),
      games_played_imported = coalesce(own.games_played_imported, 0) + coalesce(other.games_played_imported, 0),
      wins_imported = coalesce(own.wins_imported, 0) + coalesce(other.wins_imported, 0),
      top3_imported = coalesce(own.top3_imported, 0) + coalesce(other.top3_imported, 0),
      rated_over = own.rated_over + other.rated_over, played_over = own.played_over + other.played_over
    from public.club_ratings as other
    where own.player_id = kept and other.player_id = gone and other.clan_id = own.clan_id;
  select app.hand_over_rows('public.club_ratings', 'clan_id', kept, gone);
  -- Whoever turns out to be somebody was no mistake of a list.
  delete from app.imported_players where player_id = gone;
  update public.players as own set
      base_elo = own.base_elo + other.base_elo - 100, manual_rank = coalesce(own.manual_rank, other.manual_rank),
      rated_over = own.rated_over + other.rated_over, played_over = own.played_over + other.played_over
    from public.players as other where own.id = kept and other.id = gone
$$;

-- A rating that was set by hand leaves out what was won before. Two players were rated at different times, so each result
-- notes which figures leave it out, and the times are forgotten.
create or replace function app.note_left_out(player uuid) returns void
language sql as $$
  update public.game_results as result set left_out = result.left_out || array_remove(array[
      case when result.counted_at <= overall.rated_since then 'rating' end,
      case when result.counted_at <= overall.played_since then 'games' end,
      case when result.counted_at <= in_club.rated_since then 'club rating' end,
      case when result.counted_at <= in_club.played_since then 'club games' end], null)
    from public.game_results as known join public.players as overall on overall.id = known.player_id
      left join public.club_ratings as in_club
        on in_club.player_id = known.player_id and in_club.clan_id = known.clan_id
    where known.id = result.id and known.player_id = player and known.counted_at <= greatest(
        overall.rated_since, overall.played_since, in_club.rated_since, in_club.played_since);
  update public.club_ratings set rated_since = '-infinity', played_since = '-infinity'
    where player_id = player;
  update public.players set rated_since = '-infinity', played_since = '-infinity', base_elo = base_elo - (
      select coalesce(sum(points), 0) from app.online_points where player_id = player and finished_at <= rated_since)
    where id = player
$$;

-- Results tell the rating before and after them. What the other one had by then comes on top: as his next result tells it or,
-- until somebody set his rating, as the last one left it.
create or replace function app.tell_ratings_together(kept uuid, gone uuid) returns void
language sql as $$
  with known as (
    select player_id, clan_id, created_at as at, elo_before as before, elo_after as after from public.game_results
      where elo_after is not null
    union all
    select player_id, clan_id, rated_since, null, coalesce(nullif(base_elo, 0), 100) from public.club_ratings
    union all
    select player_id, clan_id, 'infinity', elo_rating, null from public.club_ratings
    union all
    select id, null, rated_since, null, base_elo from public.players
    union all
    select id, null, 'infinity', elo_rating, null from public.players
  ), steps as (
    select player_id, clan_id, at, coalesce(lead(before) over (partition by player_id, clan_id order by at), after) as rating
    from known where player_id in (kept, gone)
  ), courses as (
    select player_id, clan_id, array_agg(at order by at) as moments, array_agg(rating order by at) as ratings
    from steps group by player_id, clan_id
  )
  update public.game_results as result set elo_before = elo_before + points, elo_after = elo_after + points
    from (
      select own.id, ratings[width_bucket(own.created_at - interval '1 us', moments)] - 100 as points
      from public.game_results as own join courses as other
        on other.player_id <> own.player_id and other.clan_id is not distinct from own.clan_id
      where own.player_id in (kept, gone)
    ) as other
    where other.id = result.id and points <> 0
$$;

-- Games in which a player has a place, also those whose results are not counted yet.
create or replace function app.games_of(player uuid) returns setof uuid
language sql stable as $$
  select game_id from public.game_results where player_id = player
  union
  select tournament_id from public.tournament_registrations join public.tournaments on tournaments.id = tournament_id
    where player_id = player and final_position is not null and app.is_finished(tournaments.status)
$$;

-- Two who both have a result in one tournament are two people, until its club has removed one that was wrong.
create or replace function app.bars_joining_by_results(kept uuid, gone uuid) returns text
language sql stable as $$
  select format(
    'У обоих есть результат в турнире %s, поэтому это два игрока. Если вы играли там один раз, попросите %s удалить'
      || ' лишний результат%s. Самих игроков удалять не нужно',
    concat_ws(' ', '«' || tournament.name || '»', to_char(coalesce(tournament.start_time, result.created_at), 'DD.MM.YYYY')),
    coalesce('клуб «' || club.name || '»', 'администратора'),
    case when club.id is not null then ' (панель клуба, «Анализ», «Результаты»)' end)
  from (select app.games_of(kept) as id intersect select app.games_of(gone)) as game
    left join public.tournaments as tournament on tournament.id = game.id
    left join public.game_results as result on result.game_id = game.id and result.player_id = kept
    left join public.clans as club on club.id = coalesce(tournament.clan_id, result.clan_id)
  order by result.created_at desc limit 1
$$;

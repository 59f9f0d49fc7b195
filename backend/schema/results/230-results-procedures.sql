-- Results of tournaments and the ratings that follow from them. The function `calculate-elo` works out the points: the
-- procedures here read what it needs, and store its results if nothing of that has changed meanwhile.

set local check_function_bodies = off;

-- The results that count over all clubs. Anybody may found a club and enter anyone there, so of somebody with an
-- account only the clubs count to which he has come himself.
create or replace view app.global_results as
  select result.* from public.game_results as result join public.players on players.id = player_id
  where user_id is null or result.clan_id is null or exists (
    select from app.joined_clubs as joined where joined.player_id = players.id and joined.clan_id = result.clan_id);
grant select on app.global_results to anon, authenticated;

-- The results of a club or, without one, those that count over all clubs: as far as the caller may see them.
create or replace function app.results_in(club uuid) returns setof public.game_results
language sql stable as $$
  select * from (
    select * from public.game_results where clan_id = club
    union all select * from app.global_results where club is null
  ) as result
  where clan_id is null or clan_id in (select app.open_clubs() union all select id from app.counted_clubs where is_seen)
    or player_id in (select app.my_players())
$$;

-- What prizes of online tournaments add to a rating: a point for every 50 diamonds.
create or replace view app.online_points as
  select player_id, tournament_id, finished_at, prize_amount / 50 as points
  from public.online_poker_tournament_participants join public.online_poker_tournaments as tournament
    on tournament.id = tournament_id
  where prize_amount > 0 and finished_at is not null;

-- Ratings and totals over all clubs, counted anew from the results. The caller has locked the players. Answers how
-- many of them were different.
create or replace function app.recount_players(players uuid[]) returns integer
language plpgsql set search_path = '' as $$
declare
  changed integer;
begin
  with in_clubs as (
    select player.id,
      count(distinct game_id) filter (where counted_at > played_since and 'games' <> all (left_out)) as games,
      count(*) filter (where position = 1 and counted_at > played_since and 'games' <> all (left_out)) as wins,
      -- No club takes away what others gave.
      greatest(0, sum(elo_change) filter (where counted_at > rated_since and 'rating' <> all (left_out))) as points
    from public.players as player join app.global_results as result on result.player_id = player.id
    where player.id = any (players) group by player.id, result.clan_id
  )
  update public.players as player
  set elo_rating = played.rating, games_played = played.games, wins = played.wins
  from (
    select listed.id, coalesce(sum(games), 0) as games, coalesce(sum(in_clubs.wins), 0) as wins,
      -- Without a limit a club could give so many points that the sum can't be stored, and no other club could rate the
      -- player.
      least(greatest(0, base_elo + coalesce(sum(points), 0) + coalesce((
        select sum(points) from app.online_points where player_id = listed.id and finished_at > rated_since), 0)), 1000000) as rating
    from public.players as listed left join in_clubs using (id)
    where listed.id = any (players) group by listed.id
  ) as played
  where player.id = played.id and (player.elo_rating, player.games_played, player.wins)
    is distinct from (played.rating, played.games, played.wins);
  get diagnostics changed = row_count;
  return changed;
end $$;

-- The same within a club, on top of what a player brought along from before.
create or replace function app.recount_club_players(club uuid, players uuid[]) returns integer
language plpgsql set search_path = '' as $$
declare
  changed integer;
  begun uuid[];
begin
  -- Nobody ranks who was deleted.
  players := array(select listed.id from unnest(players) as listed (id) where not exists (
    select from public.players as gone where gone.id = listed.id and is_gone));
  -- In their order, and seen as whoever has just set one by hand leaves it.
  with added as (
    insert into public.club_ratings (clan_id, player_id) select club, id from unnest(players) as id order by id on conflict do nothing
      returning player_id
  )
  select array_agg(player_id) into begun from added;
  perform from public.club_ratings where clan_id = club and player_id = any (players) order by player_id for no key update;
  insert into public.club_ratings as rating (
    clan_id, player_id, base_elo, elo_rating, games_played, wins, top3_finishes)
  select club, listed.id, brought.elo, least(greatest(0, brought.elo + won.points), 1000000),
    won.games + brought.games, won.wins + brought.wins, won.top3 + brought.top3
  from unnest(players) as listed (id)
  left join public.club_ratings as known on known.clan_id = club and known.player_id = listed.id
  cross join lateral (
    select coalesce(nullif(known.base_elo, 0), 100) as elo, coalesce(known.games_played_imported, 0) as games,
      coalesce(known.wins_imported, 0) as wins, coalesce(known.top3_imported, 0) as top3,
      coalesce(known.rated_since, '-infinity') as rated_since, coalesce(known.played_since, '-infinity') as played_since
  ) as brought
  cross join lateral (
    select count(distinct game_id) filter (where is_counted) as games,
      count(*) filter (where is_counted and position = 1) as wins,
      count(*) filter (where is_counted and position <= 3) as top3,
      coalesce(sum(elo_change) filter (where counted_at > brought.rated_since and 'club rating' <> all (left_out)), 0) as points
    from public.game_results
      cross join lateral (select counted_at > brought.played_since and 'club games' <> all (left_out)) as counted (is_counted)
    where player_id = listed.id and clan_id = club
  ) as won
  on conflict (player_id, clan_id) do update set
    base_elo = excluded.base_elo, elo_rating = excluded.elo_rating, games_played = excluded.games_played,
    wins = excluded.wins, top3_finishes = excluded.top3_finishes
    where (rating.base_elo, rating.elo_rating, rating.games_played, rating.wins, rating.top3_finishes)
      is distinct from
      (excluded.base_elo, excluded.elo_rating, excluded.games_played, excluded.wins, excluded.top3_finishes);
  get diagnostics changed = row_count;
  -- Whom the club had taken out has results from before, which count again.
  perform app.tell_course(club, begun);
  return changed;
end $$;

-- In the club where results have changed, and over all clubs.
create or replace function app.recount_everywhere(club uuid, players uuid[]) returns void
language sql as $$
  select app.recount_players(players);
  select app.recount_club_players(club, players) where exists (select from public.clans where id = club)
$$;

-- Whoever comes to a club himself brings its results into his rating over all clubs.
create or replace function app.note_joining() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.joined_clubs (player_id, clan_id)
    select id, new.clan_id from public.players where id = new.player_id and user_id is not null on conflict do nothing;
  if found and exists (
    select from public.game_results where player_id = new.player_id and clan_id = new.clan_id)
  then
    perform app.hold_players(array[new.player_id]);
    perform app.recount_players(array[new.player_id]);
  end if;
  return null;
end $$;
create or replace trigger note_joining after insert or update of shares_contacts on public.clan_members
  for each row when (new.shares_contacts) execute function app.note_joining();

-- Whether a player has an account decides which clubs count for him.
create or replace function app.recount_owner() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.recount_players(array[new.id]);
  return null;
end $$;
create or replace trigger recount_owner after update of user_id, auth_id on public.players
  for each row when ((old.user_id is null) <> (new.user_id is null)) execute function app.recount_owner();

-- All that a tournament's points follow from, and whether it has begun: nobody ends one whose start a colleague has taken back. A
-- tournament that is still played is read as if it ended now. A player whose result was deleted has no place but still counts as part
-- of the field. If the tournament was rated before, the players' ratings contain its points, so the ratings from before it are in the
-- stored results.
create or replace function app.rated_tournament(tournament public.tournaments) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object(
    'has_begun', not app.is_ahead(tournament.status),
    'participation_fee', tournament.participation_fee, 'buy_in', tournament.buy_in,
    'reentry_fee', tournament.reentry_fee, 'rebuy_cost', tournament.rebuy_cost,
    'additional_fee', tournament.additional_fee, 'addon_cost', tournament.addon_cost,
    'settings', (
      select setting_value from public.cms_settings where setting_key = 'rating_system_config'),
    'payouts', (
      select coalesce(jsonb_agg(jsonb_build_object('percentage', percentage, 'rps_points', rps_points)
        order by payout.place), '[]')
      from public.tournament_payouts as payout where tournament_id = tournament.id),
    'claims', (
      select coalesce(jsonb_agg(jsonb_build_object('claimed_by', claimed_by, 'bounty_rps', bounty_rps)
        order by target.id), '[]')
      from public.tournament_bounty_targets as target
      where tournament_id = tournament.id and not is_active and claimed_by is not null),
    'results', (
      select coalesce(jsonb_agg(jsonb_build_object(
        'player_id', player_id, 'position', position, 'elo_before', elo_before, 'elo_after', elo_after,
        'elo_change', elo_change) order by position, result.id), '[]')
      from public.game_results as result where tournament_id = tournament.id),
    'entries', (
      select coalesce(jsonb_agg(jsonb_build_object(
        'player_id', entry.player_id,
        'place', case when app.is_finished(tournament.status) then final_position else final.place end,
        'has_played', case when app.is_finished(tournament.status) then status = 'eliminated' or final_position is not null
          else final.place is not null end,
        'reentries', reentries, 'additional_sets', additional_sets, 'earlier_terms', earlier_terms, 'chips', chips,
        'rating', case when tournament.clan_id is null then player.elo_rating else in_club.elo_rating end)
        order by final_position, final.place, entry.id), '[]')
      from public.tournament_registrations as entry
      join public.players as player on player.id = entry.player_id
      left join app.final_places(tournament.id) as final on final.entry_id = entry.id
      left join public.club_ratings as in_club
        on in_club.player_id = entry.player_id and in_club.clan_id = tournament.clan_id
      where entry.tournament_id = tournament.id))
$$;

-- Names the state that a tournament is in, so that nothing is decided about another one. What its players' ratings are
-- doesn't matter to who decides: other tournaments, which end at the same time, change them.
create or replace function app.version_of(rated jsonb) returns text
language sql immutable set search_path = '' as $$
  select md5((rated - 'entries')::text || coalesce(string_agg((entry - 'rating')::text, '' order by nth), ''))
  from jsonb_array_elements(rated -> 'entries') with ordinality as listed (entry, nth)
$$;

-- For the tournaments that the caller runs. `version` names the state that was read, `rated_version` also the ratings.
create or replace function public.read_rated_tournaments(p_tournament_ids uuid[])
returns table (id uuid, is_over boolean, rated jsonb, version text, rated_version text)
language plpgsql stable security definer set search_path = '' as $$
begin
  if not (select bool_and(app.runs_tournament(asked)) from unnest(p_tournament_ids) as asked) then
    perform app.refuse('Недостаточно прав для управления турниром');
  end if;
  return query
    select tournament.id, app.is_finished(tournament.status), state, app.version_of(state), md5(state::text)
    from public.tournaments as tournament cross join app.rated_tournament(tournament) as state
    where tournament.id = any (p_tournament_ids) order by finished_at, tournament.id;
end $$;

-- Stores the results of tournaments in the place of their earlier ones and counts the ratings of everybody
-- concerned anew: all of it, or nothing when one of the tournaments is no longer as it was read. `p_tournaments`
-- is a list of {id, rated_version, results}, all of one club; `told` names players who hear of theirs, also long after the evening
-- where `is_asked`. `p_finishes` also ends them, `p_publishes` shows them to everybody.
create or replace function public.store_tournament_results(
  p_tournaments jsonb, p_finishes boolean default false, p_publishes boolean default false
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  sent record;
  club uuid;
  concerned uuid[];
begin
  for sent in select * from jsonb_to_recordset(p_tournaments) as listed (id uuid) order by id loop
    club := (app.take_entries(sent.id)).clan_id;
  end loop;
  concerned := array(
    select (result ->> 'player_id')::uuid from jsonb_path_query(p_tournaments, '$[*].results[*]') as result
    union select player_id from public.game_results where tournament_id in (
      select id from jsonb_to_recordset(p_tournaments) as listed (id uuid)));
  -- Tournaments that end together share players: each counts them after the other is done.
  perform app.hold_players(concerned);
  if exists (
    select from jsonb_to_recordset(p_tournaments) as seen (id uuid, rated_version text)
      join public.tournaments as stored using (id)
      where md5(app.rated_tournament(stored)::text) <> seen.rated_version or stored.clan_id is distinct from club)
  then
    raise exception 'Турнир изменился, пока считались очки' using errcode = 'PT409';
  end if;

  for sent in
    select tournament, results, told, is_asked
      from jsonb_to_recordset(p_tournaments) as listed (id uuid, results jsonb, told uuid[], is_asked boolean)
      join public.tournaments as tournament using (id)
  loop
    if p_finishes then
      perform app.end_tournament(sent.tournament, 'finished');
    end if;
    perform app.replace_results((sent.tournament).id, sent.results);
    perform app.note_results((sent.tournament).id, sent.told, sent.is_asked);
    update public.tournaments set points_per_rouble = app.points_per_rouble(), is_recount_due = false
      where id = (sent.tournament).id;
  end loop;
  if p_publishes then
    update public.tournaments set is_published = true
      where not is_published and id in (select id from jsonb_to_recordset(p_tournaments) as listed (id uuid));
  end if;
  perform app.recount_everywhere(club, concerned);
end $$;

-- Whether a club's rating counts a result, or was set after it.
create or replace function app.is_on_top(result public.game_results) returns boolean
language sql stable as $$
  select 'club rating' <> all (result.left_out) and result.counted_at > coalesce((
    select rated_since from public.club_ratings where player_id = result.player_id and clan_id = result.clan_id), '-infinity')
$$;

-- Results tell the rating before and after them, so those that follow one in its club move with its points. What
-- somebody has set since then stands.
create or replace function app.move_later_results(changed public.game_results, points bigint, until timestamptz default 'infinity')
returns void language sql as $$
  update public.game_results as later set elo_before = elo_before + points, elo_after = elo_after + points
  where player_id = changed.player_id and clan_id is not distinct from changed.clan_id and created_at > changed.created_at
    and created_at <= until and app.is_on_top(later) = app.is_on_top(changed)
$$;

-- The same for players whose base in the club is another one now.
create or replace function app.tell_course(club uuid, players uuid[]) returns void language sql as $$
  update public.game_results as result set elo_before = rating - coalesce(elo_change, 0), elo_after = rating
    from (
      select played.id, least(app.highest_rating(), coalesce(nullif(base_elo, 0), 100)
        + sum(coalesce(elo_change, 0)) over (partition by player_id order by played.created_at, played.id)) as rating
      from public.game_results as played join public.club_ratings using (clan_id, player_id)
      where clan_id = club and player_id = any (players) and app.is_on_top(played)
    ) as told
    where told.id = result.id and (elo_before, elo_after) is distinct from (rating - coalesce(elo_change, 0), rating)
$$;

-- What a player was rated in the club when he began an evening that was entered after later ones.
create or replace function app.rating_before(result public.game_results) returns integer
language sql stable as $$
  select coalesce((
      select elo_before from public.game_results as later
      where player_id = result.player_id and clan_id is not distinct from result.clan_id and created_at > result.created_at
        and app.is_on_top(later) = app.is_on_top(result)
      order by created_at limit 1
    ), case when not app.is_on_top(result) then (
      select elo_after from public.game_results as earlier
      where player_id = result.player_id and clan_id = result.clan_id and created_at < result.created_at
      order by created_at desc limit 1) end,
    result.elo_before)
$$;

-- Rows that say the same stay as they are, and each keeps its time: ratings weigh results by their age. An evening counts on the
-- day on which it began.
create or replace function app.replace_results(tournament uuid, results jsonb) returns void
language plpgsql set search_path = '' as $$
declare
  played constant public.tournaments := (select played from public.tournaments as played where id = tournament);
  stored constant public.game_results[] := array(
    select result from public.game_results as result where tournament_id = tournament);
  known constant uuid[] := array(select player_id from unnest(stored));
  listed constant uuid[] := array(select (result ->> 'player_id')::uuid from jsonb_array_elements(results) as result);
  counted constant timestamptz := coalesce((select min(counted_at) from unnest(stored)), clock_timestamp());
  since timestamptz := (select min(created_at) from unnest(stored));
begin
  if since is null then
    since := least(played.start_time, counted);
    -- Two that began together come one after the other.
    while exists (select from public.game_results where created_at = since and clan_id is not distinct from played.clan_id) loop
      since := since + interval '1 us';
    end loop;
  end if;
  delete from public.game_results as result where tournament_id = tournament and (
    player_id <> all (listed) or exists (
      select from public.game_results as twin
      where twin.tournament_id = tournament and twin.player_id = result.player_id and twin.id < result.id));

  update public.game_results as result
    set position = sent.position, elo_change = sent.elo_change,
      elo_before = coalesce(result.elo_before, sent.elo_before),
      elo_after = coalesce(result.elo_before, sent.elo_before) + sent.elo_change
    from jsonb_populate_recordset(null::public.game_results, results) as sent
    where result.tournament_id = tournament and result.player_id = sent.player_id
      and (result.position, result.elo_after, result.elo_change)
        is distinct from (sent.position, sent.elo_after, sent.elo_change);
  insert into public.game_results (
    tournament_id, player_id, position, elo_before, elo_after, elo_change, created_at, counted_at, left_out)
  select tournament, sent.player_id, position, elo_before, elo_after, elo_change, since, counted, array_remove(array[
      case when played.finished_at <@ player.rated_over then 'rating' end,
      case when played.finished_at <@ player.played_over then 'games' end,
      case when played.finished_at <@ in_club.rated_over then 'club rating' end,
      case when played.finished_at <@ in_club.played_over then 'club games' end], null)
  from jsonb_populate_recordset(null::public.game_results, results) as sent
    join public.players as player on player.id = sent.player_id
    left join public.club_ratings as in_club on (in_club.player_id, in_club.clan_id) = (player.id, played.clan_id)
  where sent.player_id <> all (known);
  update public.game_results as result set elo_before = rating, elo_after = rating + elo_change
    from (
      select id, app.rating_before(new) as rating from public.game_results as new
      where tournament_id = tournament and player_id <> all (known)
    ) as rated
    where rated.id = result.id and rating <> elo_before;

  perform app.move_later_results((array_agg(changed))[1], sum(points)) from (
    select changed, elo_change as points from public.game_results as changed where tournament_id = tournament
    union all select changed, -elo_change from unnest(stored) as changed
  ) as changes group by (changed).player_id having sum(points) <> 0;

  -- The places that were rated are the places that are shown.
  update public.tournament_registrations as entry set final_position = sent.position
    from jsonb_populate_recordset(null::public.game_results, results) as sent
    where entry.tournament_id = tournament and entry.player_id = sent.player_id
      and entry.final_position is distinct from sent.position;
end $$;

call app.offer_to('service_role', 'public.store_tournament_results(jsonb, boolean, boolean)');
call app.offer_to('authenticated', 'public.read_rated_tournaments(uuid[])');

-- What was entered afterwards, or ended after midnight, once counted on the day of the last tap.
do $$
declare
  moved public.game_results;
  entered timestamptz;
begin
  if not app.is_to_repair('days of results') then
    return;
  end if;
  update public.tournaments set started_at = start_time, finished_at = start_time + (finished_at - started_at)
    where app.is_finished(status) and started_at > start_time + interval '12 hours' and finished_at >= started_at;
  create temporary table late on commit drop as
    select result.id, start_time as played, exists (
        select from public.game_results as other where other.player_id = result.player_id and other.clan_id = result.clan_id
          and other.created_at > start_time and other.created_at < result.created_at) as has_passed
    from public.game_results as result join public.tournaments on tournaments.id = tournament_id
      cross join coalesce(time_zone, 'Europe/Moscow') as zone
    where (start_time at time zone zone)::date < (result.created_at at time zone zone)::date;
  for moved in select result.* from public.game_results as result join late using (id) where has_passed order by created_at, id loop
    entered := moved.created_at;
    moved.created_at := (select played from late where id = moved.id);
    moved.elo_before := app.rating_before(moved);
    update public.game_results set created_at = moved.created_at, elo_before = moved.elo_before,
        elo_after = moved.elo_before + coalesce(elo_change, 0) where id = moved.id;
    perform app.move_later_results(moved, coalesce(moved.elo_change, 0), entered);
  end loop;
  update public.game_results as result set created_at = played from late where late.id = result.id and not has_passed;
end $$;

do $$ begin
  if app.is_to_repair('points per rouble') then
    update public.tournaments set points_per_rouble = app.points_per_rouble()
      where points_per_rouble is null and id in (select tournament_id from public.game_results);
  end if;
end $$;

do $$ begin
  if app.is_to_repair('ratings', 'app.recount_players(uuid[])', 'app.recount_club_players(uuid, uuid[])') then
    perform app.recount_players(array(select id from public.players));
    perform app.recount_club_players(id, array(select player_id from public.club_ratings where clan_id = clans.id))
      from public.clans;
  end if;
end $$;

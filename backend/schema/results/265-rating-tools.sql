-- What the rating tools show of a club's figures or, without one, of those over all clubs.

create or replace function public.get_rating_figures(
  p_clan_id uuid default null,
  out players integer, out active_players integer, out games integer, out tournaments integer
)
language sql stable set search_path = '' as $$
  select
    count(*), count(*) filter (where figures.games_played > 0), coalesce(sum(figures.games_played), 0),
    (select count(*) from public.tournaments
      where app.is_finished(status) and (p_clan_id is null or clan_id = p_clan_id))
  from (
    select players.games_played from public.players where p_clan_id is null and bot_kind is null
    union all
    select coalesce(rating.games_played, 0)
    from public.clan_members as member
    left join public.club_ratings as rating using (clan_id, player_id)
    where member.clan_id = p_clan_id
  ) as figures
$$;

-- Everybody whom administrators rate, as pages show him: once, with what all of his records have earned together. The next thousand
-- after `p_after_player_id`, so that a city isn't put together anew for each page of its list.
create or replace function public.get_rated_people(p_player_ids uuid[] default null, p_after_player_id uuid default null)
returns table (
  id uuid, name text, elo_rating integer, games_played integer, wins integer, manual_rank text, avatar_url text
)
language sql security definer set search_path = '' as $$
  select app.settle_people() where app.is_admin();
  with listed as materialized (
    select * from public.players as player
    where (select app.is_admin()) and not is_gone and (bot_kind is null or bot_kind = 'test')
      and not exists (select from app.same_people as known where known.player_id = player.id and person <> player.id)
      -- With `or` the planner would expect a few, and read everybody.
      and coalesce(player.id = any (p_player_ids), true) and player.id > coalesce(p_after_player_id, '00000000-0000-0000-0000-000000000000')
    order by player.id limit 1000
  )
  select listed.id, listed.name, coalesce(person.elo_rating, listed.elo_rating), coalesce(person.games_played, listed.games_played),
    coalesce(person.wins, listed.wins), coalesce(person.manual_rank, listed.manual_rank), listed.avatar_url
  from listed left join app.same_people as known on known.player_id = listed.id left join app.people as person on person.id = known.person
  order by listed.id
$$;

-- Tournaments that have ended without their results being counted, the latest first.
create or replace function public.get_unrated_tournaments(p_clan_id uuid default null)
returns table (id uuid, name text, finished_at timestamptz, entries integer)
language sql stable security definer set search_path = '' as $$
  select tournament.id, tournament.name, tournament.finished_at, played.entries
  from public.tournaments as tournament
  cross join lateral (
    select count(*)::integer as entries from public.tournament_registrations
    where tournament_id = tournament.id and final_position is not null
  ) as played
  where app.is_finished(tournament.status) and tournament.is_archived is not true and played.entries > 0
    and (p_clan_id is null or clan_id = p_clan_id)
    and ((select app.is_admin()) or clan_id in (select app.my_staff_clubs()))
    and not exists (select from public.game_results where tournament_id = tournament.id)
  order by coalesce(tournament.finished_at, tournament.start_time) desc, tournament.id
$$;

-- The newest results, tournament by tournament and there by place, with whom each player has taken out.
create or replace function public.get_recent_results(p_clan_id uuid default null)
returns table (
  id uuid, tournament_name text, player_name text, elo_before integer, elo_after integer, elo_change integer,
  place integer, created_at timestamptz, knockouts integer, bounties bigint
)
language sql stable set search_path = '' as $$
  with latest as (
    select result.*, max(created_at) over (partition by game_id) as newest from (
      select * from public.game_results
      where p_clan_id is null or clan_id = p_clan_id
      order by created_at desc, id limit 50
    ) as result
  ),
  shown as (
    select * from latest
    order by newest desc, game_id, nullif(position, 0), created_at desc, id limit 10
  )
  select result.id, tournament.name, player.name, elo_before, elo_after, elo_change, position, counted_at,
    won.knockouts, won.bounties
  from shown as result
  left join public.tournaments as tournament on tournament.id = result.tournament_id
  left join public.players as player on player.id = result.player_id
  cross join lateral (
    select count(*)::integer as knockouts, coalesce(sum(bounty_rps), 0) as bounties
    from public.knockouts where tournament_id = result.tournament_id and eliminator_id = result.player_id
  ) as won
  order by newest desc, game_id, nullif(position, 0), result.created_at desc, result.id
$$;

create or replace function public.get_system_statistics(
  out players_count integer, out tournaments_count integer, out game_results_count integer, out last_updated timestamptz
)
language sql stable set search_path = '' as $$
  select
    (select count(*) from public.players where bot_kind is null), (select count(*) from public.tournaments),
    (select coalesce(sum(results), 0) from app.result_counts where clan_id is null or clan_id in (select app.open_clubs())), now()
$$;

-- Players to try things with. They carry a mark that no person has, so that clearing them away reaches nobody else.
create or replace function public.create_test_player(p_name text) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  made uuid;
begin
  perform app.need_admin('Тестовых игроков добавляют только администраторы платформы');
  insert into public.players (name, email, bot_kind)
    values (p_name, regexp_replace(lower(p_name), '\s', '', 'g') || '@test.invalid', 'test') returning id into made;
  return made;
end $$;

-- Answers how many there were.
create or replace function public.clear_test_players() returns integer
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_admin('Тестовых игроков удаляют только администраторы платформы');
  return app.delete_players(array(
    select id from public.players where bot_kind = 'test' and email like '%@test.invalid'));
end $$;

call app.offer_to('authenticated',
  'public.get_rating_figures(uuid)',
  'public.get_rated_people(uuid[], uuid)',
  'public.get_unrated_tournaments(uuid)',
  'public.get_recent_results(uuid)',
  'public.get_system_statistics()',
  'public.create_test_player(text)',
  'public.clear_test_players()');

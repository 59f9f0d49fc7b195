-- What staff correct in results and ratings by hand.

set local check_function_bodies = off;

-- The tournament of a result, for those who may correct it. Results whose tournament is gone are the
-- administrators'.
create or replace function app.take_result(result uuid) returns public.game_results
language plpgsql as $$
declare
  taken public.game_results;
begin
  select * into taken from public.game_results where id = result;
  if taken.id is null then
    raise exception 'Результат не найден' using errcode = 'PT404';
  elsif not coalesce(app.runs_tournament(taken.tournament_id), false) then
    perform app.refuse('Результаты исправляют только сотрудники клуба');
  end if;
  return taken;
end $$;

-- The ratings follow at once. A club's results count everywhere, and whoever founds a club is its staff: so he
-- gives points, as a tournament does, but takes none from those that others gave.
create or replace function public.correct_game_result(
  p_result_id uuid, p_position integer, p_elo_change integer
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  result public.game_results := app.take_result(p_result_id);
  club uuid := (select clan_id from public.tournaments where id = result.tournament_id);
begin
  if p_position < 1 then
    raise exception 'Место начинается с первого';
  elsif p_elo_change < least(0, result.elo_change) and not app.is_admin() then
    perform app.refuse('Снять очки ниже нуля может только администратор платформы');
  elsif coalesce(result.elo_before, 0) + p_elo_change::bigint > app.highest_rating() then
    raise exception 'Рейтинг не может быть выше %', app.highest_rating();
  end if;
  perform from public.players where id = result.player_id for no key update;
  update public.game_results
    set position = p_position, elo_change = p_elo_change, elo_after = elo_before + p_elo_change
    where id = result.id;
  update public.tournament_registrations set final_position = p_position
    where tournament_id = result.tournament_id and player_id = result.player_id;
  perform app.recount_players(array[result.player_id]);
  if club is not null then
    perform app.recount_club_players(club, array[result.player_id]);
  end if;
end $$;

-- Ratings stay as they are until they are counted again.
create or replace function public.delete_game_result(p_result_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  result public.game_results := app.take_result(p_result_id);
begin
  delete from public.game_results where id = result.id;
end $$;

drop function if exists public.recount_ratings(uuid);
-- Counts the ratings of a club's members anew from its results, or those of all players. Answers how many were
-- counted and how many were different; a preview leaves them as they are.
create or replace function public.recount_ratings(
  p_clan_id uuid default null, p_preview boolean default false, out counted integer, out changed integer
)
language plpgsql security definer set search_path = '' as $$
declare
  concerned uuid[];
begin
  if not (case when p_clan_id is null then app.is_admin() else app.is_club_staff(p_clan_id) end) then
    perform app.refuse('Недостаточно прав для пересчёта рейтинга');
  end if;
  concerned := case when p_clan_id is null
    then array(select id from public.players order by id)
    else array(select player_id from public.clan_members where clan_id = p_clan_id order by player_id) end;
  counted := cardinality(concerned);
  perform from public.players where id = any (concerned) order by id for no key update;
  begin
    changed := case when p_clan_id is null
      then app.recount_players(concerned) else app.recount_club_players(p_clan_id, concerned) end;
    if p_preview then
      raise exception 'only a preview' using errcode = 'PT200';
    end if;
  exception when sqlstate 'PT200' then
    -- What was counted is undone, how much it was is known.
  end;
end $$;

-- Games and wins alone, for players whose totals no longer fit their results.
create or replace function public.recount_games(p_clan_id uuid default null) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  changed integer;
begin
  if not (case when p_clan_id is null then app.is_admin() else app.is_club_staff(p_clan_id) end) then
    perform app.refuse('Недостаточно прав для пересчёта игр');
  end if;
  update public.players as player set games_played = played.games, wins = played.wins
  from (
    select listed.id, count(distinct coalesce(result.tournament_id, result.id)) as games,
      count(*) filter (where result.position = 1) as wins
    from public.players as listed left join public.game_results as result on result.player_id = listed.id
    where p_clan_id is null or listed.id in (select player_id from public.clan_members where clan_id = p_clan_id)
    group by listed.id
  ) as played
  where player.id = played.id and (player.games_played, player.wins) <> (played.games, played.wins);
  get diagnostics changed = row_count;
  return changed;
end $$;

-- Players begin anew in a club or, without one, over all clubs. Their results stay, and count again with the
-- next tournament.
create or replace function public.reset_ratings(p_player_ids uuid[], p_clan_id uuid default null) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  changed integer;
begin
  if not (case when p_clan_id is null then app.is_admin() else app.is_club_staff(p_clan_id) end) then
    perform app.refuse('Недостаточно прав, чтобы сбросить статистику');
  end if;
  perform from public.players where id = any (p_player_ids) order by id for no key update;
  if p_clan_id is null then
    update public.players set elo_rating = 100, games_played = 0, wins = 0 where id = any (p_player_ids);
  else
    insert into public.club_ratings (clan_id, player_id)
      select clan_id, player_id from public.clan_members where clan_id = p_clan_id and player_id = any (p_player_ids)
      on conflict (player_id, clan_id) do update set
        elo_rating = 100, base_elo = 100, games_played = 0, wins = 0, top3_finishes = 0,
        games_played_imported = 0, wins_imported = 0, top3_imported = 0;
  end if;
  get diagnostics changed = row_count;
  return changed;
end $$;

-- Takes players out of a club, all but its head, or out of the system with everything about them. Answers how many.
create or replace function public.remove_players(p_player_ids uuid[], p_clan_id uuid default null) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  member uuid;
  removed integer := 0;
begin
  if p_clan_id is not null then
    for member in
      select player_id from public.clan_members join public.clans on clans.id = clan_id
      where clan_id = p_clan_id and player_id = any (p_player_ids) and player_id is distinct from don_player_id
    loop
      perform public.remove_club_player(p_clan_id, member);
      removed := removed + 1;
    end loop;
    return removed;
  elsif not app.is_admin() then
    perform app.refuse('Удалять игроков может только администратор платформы');
  end if;
  delete from public.players where id = any (p_player_ids);
  get diagnostics removed = row_count;
  return removed;
end $$;

drop function if exists public.count_player_records(uuid[]);
-- What there is of players in a club or, without one, everywhere, for the question before they are corrected or
-- removed. `points` is what their results add to a rating.
create or replace function public.count_player_records(
  p_player_ids uuid[], p_clan_id uuid default null,
  out results integer, out tournaments integer, out points integer, out entries integer
)
language sql stable set search_path = '' as $$
  with played as (
    select id from public.tournaments where clan_id = p_clan_id
  )
  select count(*), count(distinct tournament_id), coalesce(sum(elo_change), 0),
    (select count(*) from public.tournament_registrations where player_id = any (p_player_ids)
      and (p_clan_id is null or tournament_id in (select id from played)))
  from public.game_results where player_id = any (p_player_ids)
    and (p_clan_id is null or tournament_id in (select id from played))
$$;

-- Whom the lines of such a list mean, and what he is rated now: {player_id, name, rating, is_member, found_by} for
-- each, or null. Nobody can go through all Telegram names there are.
create or replace function public.match_ratings(p_rows jsonb, p_clan_id uuid default null) returns jsonb
language plpgsql security definer set search_path = '' as $$
begin
  if not (case when p_clan_id is null then app.is_admin() else app.is_club_staff(p_clan_id) end) then
    perform app.refuse('Недостаточно прав для импорта рейтингов');
  end if;
  perform app.count_search(jsonb_array_length(p_rows));
  return (
    select jsonb_agg(case when player.id is not null then jsonb_build_object(
        'player_id', player.id, 'name', player.name,
        'rating', case when p_clan_id is null then player.elo_rating else coalesce(rating.elo_rating, 100) end,
        'is_member', member.id is not null,
        'found_by', case
          when lower(player.telegram_username) = contacts.telegram_username then 'username'
          when player.telegram = contacts.telegram then 'telegram_id'
          else 'name' end) end
      order by place)
    from jsonb_array_elements(p_rows) with ordinality as sought (line, place)
    cross join lateral app.read_contacts(line) as contacts
    left join public.players as player on player.id = app.match_player(line)
    left join public.clan_members as member on member.player_id = player.id and member.clan_id = p_clan_id
    left join public.club_ratings as rating on rating.player_id = player.id and rating.clan_id = p_clan_id);
end $$;

-- Ratings from a list: those of a club, or with no club the players' own. `p_rows` holds for each line player_id,
-- where the player is known, else name, telegram and telegram_username for a new one; and the rating. Answers the
-- fate of each as {outcome, reason}: 'updated', 'created', or 'skipped' with the reason. Sent again, it finds those whom
-- it has made.
drop function if exists public.import_ratings(jsonb, uuid);
create or replace function public.import_ratings(p_rows jsonb, p_clan_id uuid default null) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  fates jsonb := '[]';
  line jsonb;
  rating integer;
  player uuid;
  outcome text;
  reason text;
begin
  if not (case when p_clan_id is null then app.is_admin() else app.is_club_staff(p_clan_id) end) then
    perform app.refuse('Недостаточно прав для импорта рейтингов');
  end if;
  perform from public.clans where id = p_clan_id for no key update;
  perform app.count_sought_lines(p_rows);
  for line in select value from jsonb_array_elements(p_rows) loop
    reason := null;
    begin
      if (line ->> 'rating')::numeric not between 0 and app.highest_rating() then
        raise exception 'Рейтинг должен быть от 0 до %', app.highest_rating();
      end if;
      rating := round((line ->> 'rating')::numeric);
      player := coalesce((line ->> 'player_id')::uuid, app.match_player(line));
      outcome := 'updated';
      if player is null and btrim(coalesce(line ->> 'name', '')) = '' then
        raise exception 'Введите покерный ник';
      elsif p_clan_id is null and player is null then
        outcome := 'created';
        insert into public.players (name, telegram, telegram_username, elo_rating)
          select btrim(line ->> 'name'), telegram, telegram_username, rating from app.read_contacts(line);
      elsif p_clan_id is null then
        update public.players set elo_rating = rating where id = player;
      elsif exists (select from public.clan_members where clan_id = p_clan_id and player_id = player) then
        perform public.set_club_rating(p_clan_id, player, rating);
      else
        outcome := 'created';
        perform app.make_member(p_clan_id, line || jsonb_build_object('rating', rating), player);
      end if;
    exception
      when raise_exception or data_exception or integrity_constraint_violation or insufficient_privilege then
        outcome := 'skipped';
        reason := case when sqlstate in ('P0001', '42501') then sqlerrm else 'Строку не удалось прочитать' end;
    end;
    fates := fates || jsonb_build_object('outcome', outcome, 'reason', reason);
  end loop;
  return fates;
end $$;

call app.offer_to('authenticated',
  'public.correct_game_result(uuid, integer, integer)',
  'public.delete_game_result(uuid)',
  'public.recount_ratings(uuid, boolean)',
  'public.recount_games(uuid)',
  'public.reset_ratings(uuid[], uuid)',
  'public.remove_players(uuid[], uuid)',
  'public.count_player_records(uuid[], uuid)',
  'public.match_ratings(jsonb, uuid)',
  'public.import_ratings(jsonb, uuid)');

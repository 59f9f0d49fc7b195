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
  elsif result.elo_before + p_elo_change::bigint > app.highest_rating() then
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
begin
  delete from public.game_results where id = (app.take_result(p_result_id)).id;
end $$;

-- Counts the ratings of a club's members anew from its results, or those of all players. Answers how many.
create or replace function public.recount_ratings(p_clan_id uuid default null) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  concerned uuid[];
begin
  if not case when p_clan_id is null then app.is_admin() else app.is_club_staff(p_clan_id) end then
    perform app.refuse('Недостаточно прав для пересчёта рейтинга');
  end if;
  concerned := case when p_clan_id is null
    then array(select id from public.players order by id)
    else array(select player_id from public.clan_members where clan_id = p_clan_id order by player_id) end;
  perform from public.players where id = any (concerned) order by id for no key update;
  if p_clan_id is null then
    perform app.recount_players(concerned);
  else
    perform app.recount_club_players(p_clan_id, concerned);
  end if;
  return cardinality(concerned);
end $$;

call app.offer_to('authenticated',
  'public.correct_game_result(uuid, integer, integer)',
  'public.delete_game_result(uuid)',
  'public.recount_ratings(uuid)');

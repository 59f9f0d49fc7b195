-- What staff correct in results and ratings by hand.

set local check_function_bodies = off;

create or replace function app.need_corrector(result uuid) returns void
language plpgsql stable as $$
begin
  perform app.need_staff(clan_id, 'Результаты исправляют только сотрудники клуба') from public.game_results where id = result;
  if not found then
    raise exception 'Результат не найден' using errcode = 'PT404';
  end if;
end $$;

-- A result for those who may correct it, with its player locked, and whoever has the `place` that he is to get: together, so
-- that two corrections never wait for each other.
create or replace function app.take_result(result uuid, place integer default null) returns public.game_results
language plpgsql as $$
declare
  taken public.game_results;
begin
  perform app.need_corrector(result);
  perform app.hold_tournaments(array(select tournament_id from public.game_results where id = result));
  perform app.hold_players(array(
    select listed.player_id from public.game_results as listed join public.game_results as asked using (game_id)
    where asked.id = result and (listed.id = asked.id or listed.position = place)));
  -- Somebody may have deleted it meanwhile.
  perform app.need_corrector(result);
  select * into taken from public.game_results where id = result;
  return taken;
end $$;

-- Whoever corrects results sends along how his screen showed them: {id, player_id, position, elo_change} of each that he decides by.
-- Where a colleague was quicker, he looks again.
create or replace function app.insist_on_results(seen jsonb) returns void
language plpgsql stable as $$
begin
  if exists (
    select from jsonb_to_recordset(seen) as shown (id uuid, player_id uuid, position integer, elo_change integer)
      left join public.game_results as result using (id)
    where (result.player_id, result.position, result.elo_change)
      is distinct from (shown.player_id, shown.position, shown.elo_change))
  then
    raise exception 'Результаты только что изменились. Проверьте их и решите ещё раз' using errcode = 'PT409';
  end if;
end $$;

-- Somebody's rating in a club or, without one, over all clubs.
create or replace function app.rating_in(club uuid, player uuid) returns integer
language sql stable as $$
  select coalesce((select elo_rating from public.club_ratings where clan_id = club and player_id = player), elo_rating)
  from public.players where id = player
$$;

-- Later results and the ratings follow at once, and it is noted who has corrected what.
create or replace function app.follow_correction(result public.game_results, points bigint, told text) returns void
language plpgsql as $$
declare
  club constant uuid := (select id from public.clans where id = result.clan_id);
  before constant integer := app.rating_in(club, result.player_id);
begin
  perform app.move_later_results(result, points);
  perform app.recount_everywhere(club, array[result.player_id]);
  perform app.note_correction(result.player_id, club, before, app.rating_in(club, result.player_id), format('Результат%s: %s',
    (select format(' в «%s»', name) from public.tournaments where id = result.tournament_id), told));
end $$;

-- Clubs give points, as a tournament does, and take none from those that others gave.
create or replace function app.correct_result(result public.game_results, place integer, points integer) returns void
language plpgsql as $$
begin
  if points < least(0, result.elo_change) and not app.is_admin() then
    perform app.refuse('Снять очки ниже нуля может только администратор платформы');
  elsif coalesce(result.elo_before, 0) + points::bigint > app.highest_rating() then
    raise exception 'Рейтинг не может быть выше %', app.highest_rating();
  end if;
  update public.game_results set position = place, elo_change = points, elo_after = elo_before + points
    where id = result.id;
  update public.tournament_registrations set final_position = place
    where tournament_id = result.tournament_id and player_id = result.player_id;
  perform app.follow_correction(result, points::bigint - coalesce(result.elo_change, 0),
    format('место %s → %s, очки %s → %s', result.position, place, result.elo_change, points));
  perform app.note_results(result.tournament_id, array[result.player_id], false, '2 minutes') where place <> result.position;
end $$;

-- Whoever had the place gets the one that becomes free, with `p_others_change` as his points. Without them the place was
-- free when the correction was written.
create or replace function public.correct_game_result(
  p_result_id uuid, p_position integer, p_elo_change integer, p_others_change integer default null, p_seen jsonb default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  result constant public.game_results := app.take_result(p_result_id, p_position);
  other public.game_results;
  last_place bigint;
begin
  if p_elo_change is null or coalesce(p_position, 0) < 1 then
    raise exception 'Укажите место, начиная с первого, и очки';
  end if;
  perform app.insist_on_results(p_seen);
  -- Where a result was removed its place is still open.
  select greatest(count(*), max(position) filter (where id <> result.id)) into last_place from public.game_results
    where game_id = result.game_id and clan_id is not distinct from result.clan_id;
  if p_position > last_place and p_position <> result.position then
    raise exception 'Последнее место в этом турнире — %', last_place;
  end if;
  select * into other from public.game_results
    where game_id = result.game_id and clan_id is not distinct from result.clan_id and position = p_position
      and result.position <> p_position order by id limit 1;
  if other.id is not null and p_others_change is null then
    raise exception 'Это место только что занял другой игрок' using errcode = 'PT409';
  end if;
  perform app.correct_result(result, p_position, p_elo_change);
  if other.id is not null then
    perform app.correct_result(other, result.position, p_others_change);
  end if;
end $$;

-- The player has no place any more either, so that the tournament can be counted again without him.
create or replace function public.delete_game_result(p_result_id uuid, p_seen jsonb default null) returns void
language plpgsql security definer set search_path = '' as $$
declare
  result public.game_results := app.take_result(p_result_id);
begin
  perform app.insist_on_results(p_seen);
  delete from public.game_results where id = result.id;
  update public.tournament_registrations set final_position = null
    where tournament_id = result.tournament_id and player_id = result.player_id;
  perform app.follow_correction(result, -coalesce(result.elo_change, 0),
    format('удалён (место %s, очки %s)', result.position, result.elo_change));
end $$;

-- Somebody else has played: a namesake was entered, or two people were taken for one. What he did there goes along, and his own entry,
-- with which he hasn't played, gives way.
create or replace function public.give_game_result(p_result_id uuid, p_player_id uuid, p_seen jsonb default null) returns void
language plpgsql security definer set search_path = '' as $$
declare
  club constant uuid := (select clan_id from public.game_results where id = p_result_id);
  receiver constant uuid := app.present_player(p_player_id, club);
  before public.game_results;
  given public.game_results;
begin
  perform app.need_corrector(p_result_id);
  perform app.hold_tournaments(array(select tournament_id from public.game_results where id = p_result_id));
  perform app.hold_players(array(select player_id from public.game_results where id = p_result_id) || receiver);
  perform app.need_corrector(p_result_id);
  perform app.insist_on_results(p_seen);
  select * into before from public.game_results where id = p_result_id;
  if not exists (
    select from public.players where id = receiver and bot_kind is null and (club is null or clan_id = club or exists (
      select from public.clan_members where player_id = receiver and clan_members.clan_id = club)))
  then
    raise exception 'Этого игрока нет в клубе' using errcode = 'PT404';
  elsif exists (select from public.game_results where game_id = before.game_id and player_id = receiver) then
    raise exception 'У этого игрока уже есть результат в этом турнире' using errcode = 'PT409';
  end if;
  given := before;
  given.player_id := receiver;
  given.elo_before := app.rating_in(club, receiver);
  given.elo_before := app.rating_before(given);
  update public.game_results set player_id = receiver, elo_before = given.elo_before, elo_after = given.elo_before + elo_change
    where id = before.id;
  delete from public.tournament_registrations where tournament_id = before.tournament_id and player_id = receiver;
  update public.tournament_registrations set player_id = receiver
    where tournament_id = before.tournament_id and player_id = before.player_id;
  update public.knockouts set
      eliminator_id = case when eliminator_id = before.player_id then receiver else eliminator_id end,
      eliminated_id = case when eliminated_id = before.player_id then receiver else eliminated_id end
    where tournament_id = before.tournament_id and before.player_id in (eliminator_id, eliminated_id);
  update public.tournament_bounty_targets set
      player_id = case when player_id = before.player_id then receiver else player_id end,
      claimed_by = case when claimed_by = before.player_id then receiver else claimed_by end
    where tournament_id = before.tournament_id and before.player_id in (player_id, claimed_by);
  perform app.follow_correction(before, -coalesce(before.elo_change, 0),
    format('передан игроку %s', (select name from public.players where id = receiver)));
  perform app.follow_correction(given, coalesce(given.elo_change, 0),
    format('получен от игрока %s', (select name from public.players where id = before.player_id)));
  perform app.note_results(before.tournament_id, array[receiver], false, '2 minutes');
end $$;

-- With an evening that is to be entered anew goes all that it brought to ratings and games. What was set by hand since contains it,
-- and goes on doing so. Answers how many results there were.
create or replace function app.withdraw_results(game uuid, club uuid, began timestamptz) returns integer
language plpgsql as $$
declare
  result public.game_results;
  over constant tstzmultirange := tstzmultirange(tstzrange(began, began + interval '12 hours'));
  count integer := 0;
begin
  perform app.hold_players(array(select player_id from public.game_results where game_id = game and clan_id is not distinct from club));
  for result in delete from public.game_results where game_id = game and clan_id is not distinct from club returning * loop
    update public.players set
        rated_over = case when 'rating' = any (result.left_out) or result.counted_at <= rated_since then rated_over + over
          else rated_over end,
        played_over = case when 'games' = any (result.left_out) or result.counted_at <= played_since then played_over + over
          else played_over end
      where id = result.player_id;
    update public.club_ratings set
        rated_over = case when 'club rating' = any (result.left_out) or result.counted_at <= rated_since then rated_over + over
          else rated_over end,
        played_over = case when 'club games' = any (result.left_out) or result.counted_at <= played_since then played_over + over
          else played_over end
      where player_id = result.player_id and clan_id = result.clan_id;
    perform app.follow_correction(result, -coalesce(result.elo_change, 0),
      format('удалён со всем турниром (место %s, очки %s)', result.position, result.elo_change));
    count := count + 1;
  end loop;
  return count;
end $$;

-- Evenings whose tournament was deleted and whose results are still there, the newest first, each by one of them. Who entered such
-- an evening anew has it twice. (Single rows are histories that players brought along.)
create or replace function public.get_left_evenings(p_clan_id uuid)
returns table (result_id uuid, played_at timestamptz, players integer, winner text)
language sql stable security definer set search_path = '' as $$
  select (array_agg(result.id order by result.id))[1], min(result.created_at) as played_at, count(*),
    (array_agg(player.name order by position) filter (where position = 1))[1]
  from public.game_results as result join public.players as player on player.id = player_id
  where result.clan_id = p_clan_id and tournament_id is null and app.is_club_manager(p_clan_id)
  group by game_id having count(*) > 1 order by played_at desc, game_id limit 50
$$;

-- Removes the whole evening to which this result belongs.
create or replace function public.remove_left_evening(p_result_id uuid) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  result constant public.game_results := (select result from public.game_results as result where id = p_result_id);
begin
  perform app.need_corrector(p_result_id);
  perform app.need_manager(result.clan_id, 'Результаты удалённых турниров убирают владелец клуба и администраторы');
  if result.tournament_id is not null then
    raise exception 'Этот турнир не удалён' using errcode = 'PT409';
  end if;
  return app.withdraw_results(result.game_id, result.clan_id, result.created_at);
end $$;

-- Counts the ratings of a club's members anew from its results, or those of all players. Answers how many were
-- counted and how many were different; a preview leaves them as they are.
create or replace function public.recount_ratings(
  p_clan_id uuid default null, p_preview boolean default false, out counted integer, out changed integer
)
language plpgsql security definer set search_path = '' as $$
declare
  concerned uuid[];
begin
  perform app.need_staff(p_clan_id, 'Недостаточно прав для пересчёта рейтинга');
  concerned := case when p_clan_id is null
    then array(select id from public.players order by id)
    else array(select player_id from public.clan_members where clan_id = p_clan_id order by player_id) end;
  counted := cardinality(concerned);
  perform app.hold_players(concerned);
  begin
    changed := case when p_clan_id is null then app.recount_players(concerned)
      -- Who has not played in the club yet has no rating there.
      else app.recount_club_players(p_clan_id, array(
        select player_id from public.club_ratings where clan_id = p_clan_id and player_id = any (concerned)
        union select player_id from public.game_results where clan_id = p_clan_id and player_id = any (concerned))) end;
    if p_preview then
      raise exception 'only a preview' using errcode = 'PT200';
    end if;
  exception when sqlstate 'PT200' then
    -- What was counted is undone, how much it was is known.
  end;
end $$;

-- The games and wins of players, in whose totals the clubs' results meet.
create or replace function public.recount_games(p_clan_id uuid default null) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  concerned uuid[];
begin
  perform app.need_staff(p_clan_id, 'Недостаточно прав для пересчёта игр');
  concerned := array(
    select id from public.players where p_clan_id is null
      or id in (select player_id from public.clan_members where clan_id = p_clan_id));
  perform app.hold_players(concerned);
  return app.recount_players(concerned);
end $$;

-- Players begin anew in a club or, without one, over all clubs. Their results stay, but what they won before counts
-- there no more: `p_results` is how many the question has named.
create or replace function public.reset_ratings(p_player_ids uuid[], p_clan_id uuid default null, p_results integer default null)
returns integer
language plpgsql security definer set search_path = '' as $$
declare
  begun timestamptz;
begin
  perform app.need_staff(p_clan_id, 'Недостаточно прав, чтобы сбросить статистику');
  if (select results from public.count_player_records(p_player_ids, p_clan_id)) > p_results then
    raise exception 'Пока вы решали, появились новые результаты. Проверьте их и решите ещё раз' using errcode = 'PT409';
  end if;
  if p_clan_id is null then
    p_player_ids := array(select distinct app.records_of_person(id) from unnest(p_player_ids) as id);
    perform app.hold_players(p_player_ids);
    begun := clock_timestamp();
    update public.players set base_elo = 100, rated_since = begun, played_since = begun,
        rated_over = tstzmultirange(tstzrange(null, begun)), played_over = tstzmultirange(tstzrange(null, begun))
      where id = any (p_player_ids);
    perform app.recount_players(p_player_ids);
    return cardinality(p_player_ids);
  end if;
  p_player_ids := array(
    select player_id from public.clan_members where clan_id = p_clan_id and player_id = any (p_player_ids));
  perform app.hold_players(p_player_ids);
  delete from public.club_ratings where clan_id = p_clan_id and player_id = any (p_player_ids);
  begun := clock_timestamp();
  insert into public.club_ratings (clan_id, player_id, rated_since, played_since, rated_over, played_over)
    select p_clan_id, id, begun, begun, over, over
    from unnest(p_player_ids) as id cross join tstzmultirange(tstzrange(null, begun)) as over;
  return cardinality(p_player_ids);
end $$;

-- A rating over all clubs that an administrator has set: results that follow are added to it.
create or replace function app.set_rating(player uuid, rating integer) returns void
language sql as $$
  update public.players set elo_rating = rating, base_elo = rating, rated_since = clock_timestamp() where id = player
$$;

-- Why somebody's rating was set by hand, in a club or, without one, over all clubs.
create table if not exists app.rating_corrections (
  id uuid primary key default gen_random_uuid(),
  player_id uuid not null references public.players on delete cascade,
  clan_id uuid references public.clans on delete cascade,
  rating_before integer not null,
  rating_after integer not null,
  reason text not null,
  corrected_by uuid references auth.users on delete set null default auth.uid(),
  created_at timestamptz not null default clock_timestamp()
);
create index if not exists rating_corrections_player_id_idx on app.rating_corrections (player_id);
create index if not exists rating_corrections_corrected_by_idx on app.rating_corrections (corrected_by);
create index if not exists rating_corrections_clan_id_idx on app.rating_corrections (clan_id, created_at desc);

create or replace function app.note_correction(
  player uuid, club uuid, rating_before integer, rating_after integer, reason text
) returns void
language plpgsql as $$
begin
  if btrim(coalesce(reason, '')) = '' then
    return;
  elsif length(reason) > 1000 then
    raise exception 'Слишком длинная причина';
  end if;
  insert into app.rating_corrections (player_id, clan_id, rating_before, rating_after, reason)
    values (player, club, rating_before, rating_after, btrim(reason));
end $$;

-- The latest corrections of a club's ratings or, without one, of those over all clubs, the newest first; of one player or
-- of all.
create or replace function public.get_rating_corrections(p_clan_id uuid default null, p_player_id uuid default null)
returns table (
  id uuid, player_id uuid, player_name text, avatar_url text, rating_before integer, rating_after integer, reason text,
  corrected_by text, created_at timestamptz
)
language plpgsql stable security definer set search_path = '' as $$
begin
  perform app.need_staff(p_clan_id, 'Корректировки видят только сотрудники клуба');
  return query
    select correction.id, player.id, player.name, player.avatar_url, correction.rating_before, correction.rating_after,
      correction.reason, (select name from public.players where auth_id = correction.corrected_by), correction.created_at
    from app.rating_corrections as correction join public.players as player on player.id = correction.player_id
    where correction.clan_id is not distinct from p_clan_id and (p_player_id is null or player.id = p_player_id)
    order by correction.created_at desc, correction.id limit 100;
end $$;

-- Takes players out of a club, but not its head, nor its staff where that is for the owner to do; or out of the system with
-- everything about them. Answers how many.
create or replace function public.remove_players(p_player_ids uuid[], p_clan_id uuid default null) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  gone uuid[];
begin
  if p_clan_id is not null then
    perform app.need_manager(p_clan_id, 'Игроков исключают владелец клуба и администраторы');
    gone := array(
      select player_id from public.clan_members join public.clans on clans.id = clan_id
      where clan_id = p_clan_id and player_id = any (p_player_ids) and player_id is distinct from don_player_id
        -- Of a single one the reason is told.
        and (cardinality(p_player_ids) = 1 or app.may_remove(clan_id, player_id)));
    perform app.insist_on_removal(p_clan_id, gone[1]) where cardinality(gone) = 1;
    delete from public.clan_members where clan_id = p_clan_id and player_id = any (gone);
    delete from public.club_ratings where clan_id = p_clan_id and player_id = any (gone);
    return cardinality(gone);
  elsif not app.is_admin() then
    perform app.refuse('Удалять игроков может только администратор платформы');
  end if;
  return app.delete_players(p_player_ids);
end $$;

-- What there is of players in a club or, without one, everywhere, for the question before they are removed.
create or replace function public.count_player_records(
  p_player_ids uuid[], p_clan_id uuid default null, out results integer, out entries integer
)
language sql stable set search_path = '' as $$
  select
    (select count(*) from public.game_results
      where player_id = any (p_player_ids) and (p_clan_id is null or clan_id = p_clan_id)),
    (select count(*) from public.tournament_registrations where player_id = any (p_player_ids)
      and (p_clan_id is null or tournament_id in (select id from public.tournaments where clan_id = p_clan_id)))
$$;

-- One line of a list of ratings, for `app.take_list`; `known` is the player whom it means.
create or replace function app.take_rating_line(club uuid, line jsonb, known uuid) returns jsonb
language plpgsql as $$
declare
  highest constant integer := app.highest_rating();
  is_new constant boolean := not exists (select from public.players where id = known);
  is_member constant boolean := club is null or exists (
    select from public.clan_members where clan_id = club and player_id = known);
begin
  if coalesce((line ->> 'rating')::numeric not between 0 and highest, club is null) then
    raise exception 'Рейтинг должен быть от 0 до %', highest;
  elsif is_new and btrim(coalesce(line ->> 'name', '')) = '' then
    raise exception 'Введите покерный ник';
  elsif not is_member then
    known := (app.make_member(club, line - 'rating', known)).id;
  elsif is_new then
    insert into public.players (id, name, telegram, telegram_username, elo_rating, base_elo)
      select coalesce(known, gen_random_uuid()), btrim(line ->> 'name'), telegram, telegram_username, rating, rating
      from app.read_contacts(line) cross join round((line ->> 'rating')::numeric) as rating returning id into known;
  end if;
  return jsonb_build_object('outcome', case when is_new or not is_member then 'created' else 'updated' end, 'player_id', known,
    'figures', jsonb_build_object('rating', round((line ->> 'rating')::numeric)));
end $$;

-- Ratings from a list: those of a club, or with no club the players' own. `p_rows` holds for each line the
-- rating and who it is, as `app.find_person` takes him: player_id, name, telegram, telegram_username. Answers the fate of
-- each as {outcome, reason}: 'updated', 'created', or 'skipped' with the reason. Sent again, it finds those whom it has made.
-- `p_import` names the file, as in `import_club_players`.
create or replace function public.import_ratings(p_rows jsonb, p_clan_id uuid default null, p_import uuid default null)
returns jsonb
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_staff(p_clan_id, 'Недостаточно прав для импорта рейтингов');
  return app.take_list('ratings', p_clan_id, p_rows, p_import);
end $$;

call app.offer_to('authenticated',
  'public.correct_game_result(uuid, integer, integer, integer, jsonb)',
  'public.delete_game_result(uuid, jsonb)',
  'public.give_game_result(uuid, uuid, jsonb)',
  'public.get_left_evenings(uuid)',
  'public.remove_left_evening(uuid)',
  'public.recount_ratings(uuid, boolean)',
  'public.recount_games(uuid)',
  'public.reset_ratings(uuid[], uuid, integer)',
  'public.remove_players(uuid[], uuid)',
  'public.count_player_records(uuid[], uuid)',
  'public.get_rating_corrections(uuid, uuid)',
  'public.import_ratings(jsonb, uuid, uuid)');

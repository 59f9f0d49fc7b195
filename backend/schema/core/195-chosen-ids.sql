-- Clients choose the ids of some new rows, so that a second try is recognised. Nobody gets one that was somebody else's:
-- results, hands, links and messages go on naming whoever had it.

create table if not exists app.former_ids (id uuid primary key);

-- Every place in which an id may stand that no row has any more. Results without a tournament have a game all the same.
create or replace function app.is_former(id uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (select from app.former_ids as gone where gone.id = is_former.id)
    or exists (select from public.game_results where game_id = is_former.id and tournament_id is null)
    or exists (select from public.poker_hand_players where player_id = is_former.id)
    or exists (select from public.departed_players as gone where gone.id = is_former.id)
$$;

-- Is asked of rows that are new, after whoever is just deleting the earlier one.
create or replace function app.refuse_former_id() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if app.is_former(new.id) then
    raise exception '%', tg_argv[0];
  end if;
  return null;
end $$;

create or replace function app.note_former_id() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.former_ids values (old.id) on conflict do nothing;
  return null;
end $$;

-- For each table whose new ids clients choose and whose old ones something still names.
create or replace procedure app.keep_ids_apart(target regclass, refusal text)
language plpgsql as $$
begin
  execute format('create or replace trigger refuse_former_id after insert on %s
    for each row execute function app.refuse_former_id(%L)', target, refusal);
  execute format('create or replace trigger note_former_id after delete on %s
    for each row execute function app.note_former_id()', target);
end $$;

-- Where somebody has taken an id in an earlier version, whoever had it before gets one of his own.
do $$
declare
  taken record;
begin
  if not app.is_to_repair('taken ids') then
    return;
  end if;
  for taken in select player.id, player.created_at, gen_random_uuid() as own from departed_players join players as player using (id) loop
    update poker_hands set winners = replace(winners::text, taken.id::text, taken.own::text)::jsonb
      where created_at < taken.created_at and id in (select hand_id from poker_hand_players where player_id = taken.id);
    update poker_hand_players set player_id = taken.own where player_id = taken.id and created_at < taken.created_at;
    update poker_actions set player_id = taken.own where player_id = taken.id and created_at < taken.created_at;
    update departed_players set id = taken.own where id = taken.id;
  end loop;
  for taken in
    select game_id as id, gen_random_uuid() as own from game_results
    where tournament_id is null and game_id in (select id from tournaments) group by game_id
  loop
    update game_results set game_id = taken.own where game_id = taken.id and tournament_id is null;
  end loop;
end $$;

call app.keep_ids_apart('players', 'Этот игрок удалён. Найдите его по имени или добавьте заново');
call app.keep_ids_apart('tournaments', 'Этот турнир удалён. Создайте новый');
call app.keep_ids_apart('online_poker_tournaments', 'Этот турнир удалён. Создайте новый');
call app.keep_ids_apart('poker_tables', 'Этот стол закрыт. Откройте новый');

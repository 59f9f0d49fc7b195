-- What the game servers ask: which tables are theirs, and who sits there.

set local check_function_bodies = off;

create or replace function public.note_poker_farewell(p_table_id uuid, p_player_id uuid, p_text text) returns void
language sql security definer set search_path = '' as $$
  insert into app.poker_farewells (table_id, player_id, told) values (p_table_id, p_player_id, p_text)
    on conflict (table_id, player_id) do update set told = excluded.told, noted_at = now()
$$;

-- Answers what the player has to be told, once.
create or replace function public.take_poker_farewell(p_table_id uuid, p_player_id uuid) returns text
language sql security definer set search_path = '' as $$
  delete from app.poker_farewells where table_id = p_table_id and player_id = p_player_id returning told
$$;

-- Each game server calls this every second. It tells that the server lives, and gives it the tables that it wants and all
-- tables with players, unless another one serves them. Answers the server's tables with the time of their last change and how
-- many sit there.
create or replace function public.tend_poker(p_server_id uuid, p_address text, p_wanted uuid[]) returns jsonb
language plpgsql set search_path = '' as $$
begin
  insert into public.poker_servers (id, address) values (p_server_id, p_address)
    on conflict (id) do update set seen_at = now(), address = excluded.address;
  perform app.close_cash_table(closing) from (
    select * from public.poker_tables as held
    where closed_at is not null and table_type = 'cash' and not app.is_gone(held)
      and (current_hand_id is null or not app.is_served(held)) order by id for no key update) as closing;
  delete from public.poker_servers where seen_at < now() - interval '1 day';
  perform app.tend_online_tournaments();
  update public.poker_tables as held set server_id = p_server_id
    where server_id is distinct from p_server_id and not app.is_served(held) and not app.is_gone(held)
      and (id = any (p_wanted) or exists (select from public.poker_table_players where table_id = held.id));
  delete from public.poker_seat_changes as change
    where kind = 'chips' and created_at < now() - interval '2 minutes' and not exists (
      select from public.poker_table_players as seat
      where seat.table_id = change.table_id and seat.player_id = change.player_id);
  return (
    select coalesce(jsonb_object_agg(id, jsonb_build_object('changed', updated_at, 'people', (
      select count(*) from public.poker_table_players where table_id = held.id), 'restsUntil', (
      select extract(epoch from deals_at) * 1000 from public.online_poker_tournaments
      where id = held.tournament_id and status = 'break'))), '{}')
    from public.poker_tables as held
    where server_id = p_server_id
      and (id = any (p_wanted) or exists (select from public.poker_table_players where table_id = held.id)));
end $$;

-- The address of the game server that serves a table.
create or replace function public.find_poker_server(p_table_id uuid) returns text
language sql stable set search_path = '' as $$
  select address from public.poker_servers join public.poker_tables as held on server_id = poker_servers.id
  where held.id = p_table_id and app.is_served(held)
$$;

-- Puts somebody on a seat, with the chips that he has paid for; without a number on the one that is kept for him. Answers why
-- not, and then his diamonds are back.
create or replace function public.seat_poker_player(p_table_id uuid, p_player_id uuid, p_seat integer)
returns text
language plpgsql set search_path = '' as $$
declare
  held public.poker_tables;
  paid public.poker_seat_changes;
  refusal text;
begin
  -- Whoever only looks on keeps nobody waiting.
  if p_seat is null and not exists (
    select from public.poker_seat_changes
    where table_id = p_table_id and player_id = p_player_id and seat_number is not null)
  then
    return 'Место не оплачено, алмазы в вашем кошельке';
  end if;
  select * into held from public.poker_tables where id = p_table_id for no key update;
  -- In this moment his two minutes may end, and his diamonds go back.
  select * into paid from public.poker_seat_changes
    where table_id = held.id and player_id = p_player_id and kind = 'chips' for update;
  refusal := case
    when held.id is null then 'Стол не найден'
    when held.table_type <> 'cash' then 'Место за турнирным столом назначает турнир'
    else coalesce(
      app.bars_seat(held, p_player_id, coalesce(p_seat, paid.seat_number)),
      case when paid.id is null then 'Место не оплачено, алмазы в вашем кошельке' end,
      app.bars_banned(p_player_id)) end;
  if refusal is null then
    update public.poker_seat_changes set amount = 0 where table_id = held.id and player_id = p_player_id;
    delete from public.poker_seat_changes where table_id = held.id and player_id = p_player_id;
    insert into public.poker_table_players (table_id, player_id, seat_number, stack)
      values (held.id, p_player_id, coalesce(p_seat, paid.seat_number), paid.amount);
  elsif paid.id is not null and not exists (
    select from public.poker_table_players where table_id = held.id and player_id = p_player_id)
  then
    delete from public.poker_seat_changes where id = paid.id;
    refusal := refusal || '. Алмазы вернулись в кошелёк';
  end if;
  return refusal;
end $$;

create or replace function public.read_poker_table(p_table_id uuid) returns jsonb
language sql stable set search_path = '' as $$
  select app.poker_table_state(p_table_id)
$$;

-- What the game server remembers about seats while no hand is played. The player's other screens follow whether he is there.
create or replace function public.note_poker_seats(p_table_id uuid, p_seats jsonb) returns void
language sql set search_path = '' as $$
  with noted as (
    update public.poker_table_players as seat set notes = note.notes, status = note.status
      from jsonb_populate_recordset(null::public.poker_table_players, p_seats) as note
      where seat.table_id = p_table_id and seat.player_id = note.player_id
      returning seat.player_id)
  select app.tell_changed('player:' || player_id || ':online', array[tournament_id])
    from noted join public.poker_tables on id = p_table_id where tournament_id is not null order by player_id
$$;

-- Of the people who are connected to a game server: whose session is over, whose player is somebody else's by now, who has got
-- or lost an administrator's rights, and who was banned. Each comes under the number that the server has given him.
create or replace function public.find_changed_visitors(p_visitors jsonb) returns integer[]
language sql stable security definer set search_path = '' as $$
  select array(
    select number
    from jsonb_to_recordset(p_visitors) as visitor (
      number integer, session uuid, account uuid, player uuid, table_id uuid, is_admin boolean)
    cross join lateral (
      select exists (select from public.user_roles where user_id = account and role = 'admin') as is_admin) as now
    where session is not null and not exists (select from auth.sessions where id = session)
      or now.is_admin <> visitor.is_admin
      or player is not null and not exists (
        select from public.players
        where id = player and case when bot_kind is null then account in (user_id, auth_id) else now.is_admin end)
        -- Whoever was deleted has yet to hear it.
        and (exists (select from public.players where id = player) or not exists (
          select from app.poker_farewells as farewell where farewell.table_id = visitor.table_id and player_id = player))
      or app.bars_banned(player) is not null and not exists (
        select from public.poker_table_players as seat
        where seat.table_id = visitor.table_id and player_id = player
        -- He has yet to hear why his seat is gone.
        union all select from app.poker_farewells as farewell
        where farewell.table_id = visitor.table_id and player_id = player))
$$;

call app.offer_to('service_role',
  'public.find_changed_visitors(jsonb)',
  'public.tend_poker(uuid, text, uuid[])',
  'public.find_poker_server(uuid)',
  'public.note_poker_farewell(uuid, uuid, text)',
  'public.take_poker_farewell(uuid, uuid)',
  'public.seat_poker_player(uuid, uuid, integer)',
  'public.read_poker_table(uuid)',
  'public.note_poker_seats(uuid, jsonb)');

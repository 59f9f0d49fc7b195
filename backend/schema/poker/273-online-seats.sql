-- Tables and seats of online tournaments: they even out between two hands, and administrators change them by hand.

set local check_function_bodies = off;

create or replace function app.add_online_table(tournament public.online_poker_tournaments) returns uuid
language sql set search_path = '' as $$
  insert into public.poker_tables (name, table_type, tournament_id, status, small_blind, big_blind, ante,
      max_players, action_time_seconds, time_bank_seconds)
    select 'Стол ' || 1 + count(*), 'tournament', tournament.id, 'playing', tournament.small_blind,
      tournament.big_blind, tournament.ante, tournament.players_per_table, tournament.action_time_seconds,
      tournament.time_bank_initial
    from public.poker_tables where tournament_id = tournament.id
    returning id
$$;

create or replace function app.seat_entrant(entrant uuid, held uuid, seat integer) returns void
language plpgsql set search_path = '' as $$
declare
  entry public.online_poker_tournament_participants;
begin
  update public.online_poker_tournament_participants
    set status = 'playing', table_id = held, seat_number = seat
    where id = entrant returning * into entry;
  insert into public.poker_table_players (table_id, player_id, seat_number, stack, notes)
    select held, entry.player_id, seat, entry.chips, coalesce((
      -- The game server also plays here for those for whom it plays at a cash table.
      select '{"isHouse": true}' from public.poker_table_players
      where player_id = entry.player_id and notes ? 'isHouse' limit 1)::jsonb, '{}');
  update public.poker_tables set updated_at = now() where id = held;
end $$;

create or replace function app.free_seat(held uuid) returns integer
language sql stable set search_path = '' as $$
  select min(number)::integer
  from public.poker_tables, generate_series(0, max_players - 1) as number
  where id = held and not exists (
    select from public.poker_table_players where table_id = held and seat_number = number)
$$;

-- Who has lost everything keeps his seat while he may come back.
create or replace function app.tables_in_play(tournament uuid)
returns table (id uuid, people bigint, taken bigint, has_room boolean)
language sql stable set search_path = '' as $$
  select held.id, count(*) filter (where stack > 0), count(*), count(*) < held.max_players
  from public.poker_tables as held join public.poker_table_players as seat on seat.table_id = held.id
  where held.tournament_id = tournament group by held.id having bool_or(stack > 0)
$$;

-- Whether a table is in the middle of a hand, or still shows how it has ended.
create or replace function app.plays_hand(held public.poker_tables) returns boolean
language sql stable set search_path = '' as $$
  select held.current_hand_id is not null and app.is_served(held)
    or exists (select from app.hand_ends where table_id = held.id and seen_at > now())
$$;

-- Moves somebody to the wanted seat, or to where he pays the big blind soonest. Where the table is full he stays.
create or replace function app.move_entrant(entrant uuid, target uuid, wanted integer default null) returns void
language plpgsql set search_path = '' as $$
declare
  entry public.online_poker_tournament_participants;
  left_seat public.poker_table_players;
  seat integer;
begin
  select * into entry from public.online_poker_tournament_participants where id = entrant;
  select number into seat
    from public.poker_tables as held, generate_series(0, max_players - 1) as number
    where held.id = target
      and not exists (select from public.poker_table_players where table_id = target and seat_number = number)
    order by number is distinct from wanted, (number - 1 + max_players - coalesce((
      select big_blind_seat from public.poker_hands
      where table_id = target and big_blind_seat is not null order by created_at desc limit 1), 0)) % max_players
    limit 1;
  if seat is not null then
    delete from public.poker_table_players where table_id = entry.table_id and player_id = entry.player_id
      returning * into left_seat;
    perform app.seat_entrant(entrant, target, seat);
    -- He stays absent if he was, and keeps what is left of his time bank.
    update public.poker_table_players set status = left_seat.status, notes = left_seat.notes
      where table_id = target and player_id = entry.player_id and left_seat.id is not null;
    update public.poker_tables set updated_at = now() where id = entry.table_id;
  end if;
end $$;

-- Where somebody from this table should go now, between two of its hands. The smallest table closes once the others have
-- room for everybody, also for those who may still come back. Until then people go from large tables to small ones, and
-- nobody is left alone.
create or replace function app.better_table(held public.poker_tables) returns uuid
language sql stable set search_path = '' as $$
  with tables as (select * from app.tables_in_play(held.tournament_id)),
  whole as (
    select avg(people) as average, sum(taken) <= (count(*) - 1) * held.max_players as is_one_too_many,
      (array_agg(id order by people, id))[1] as smallest
    from tables)
  select other.id from tables as own, tables as other, whole
  where own.id = held.id and other.id <> own.id and other.has_room and (
    own.people = 1 or own.id = smallest and is_one_too_many
    or other.people = 1 and own.people > 2
    or own.people > average and own.people > other.taken + 1)
  order by other.people, other.id limit 1
$$;

-- Whoever pays the next big blind goes first.
create or replace function app.balance_from(held public.poker_tables) returns void
language plpgsql set search_path = '' as $$
declare
  entrant uuid;
  target uuid;
begin
  loop
    target := app.better_table(held);
    exit when target is null;
    select entry.id into entrant from public.online_poker_tournament_participants as entry
      where entry.table_id = held.id and entry.status = 'playing' and entry.busted_in is null
      order by (seat_number - 1 + held.max_players - coalesce((
        select big_blind_seat from public.poker_hands
        where table_id = held.id and big_blind_seat is not null order by created_at desc limit 1), 0))
          % held.max_players
      limit 1;
    exit when entrant is null;
    perform app.move_entrant(entrant, target);
  end loop;
end $$;

-- Each table evens out by itself after its hand; this does it at once for tables without a hand in play.
create or replace function public.balance_tournament_tables(p_tournament_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  held public.poker_tables;
begin
  perform app.need_admin('Столы балансирует администратор');
  perform from public.online_poker_tournaments where id = p_tournament_id for no key update;
  perform app.follow_hands(p_tournament_id);
  for held in
    select * from public.poker_tables as idle
    where tournament_id = p_tournament_id and current_hand_id is null and not app.plays_hand(idle) order by id
  loop
    perform app.balance_from(held);
  end loop;
end $$;

create or replace function public.consolidate_tournament_tables(p_tournament_id uuid) returns void
language sql security definer set search_path = '' as $$
  select public.balance_tournament_tables(p_tournament_id)
$$;

-- Between two hands, or for somebody who isn't in the one in play.
create or replace function app.set_stack(entrant uuid, amount bigint) returns void
language plpgsql set search_path = '' as $$
declare
  entry public.online_poker_tournament_participants;
begin
  update public.online_poker_tournament_participants set chips = amount where id = entrant returning * into entry;
  update public.poker_table_players set stack = amount
    where table_id = entry.table_id and player_id = entry.player_id;
  update public.poker_tables set updated_at = now() where id = entry.table_id;
end $$;

-- Whoever has chips again is no longer out.
create or replace function app.give_stack(entrant uuid, amount bigint) returns void
language sql set search_path = '' as $$
  update public.online_poker_tournament_participants
    set busted_at = null, busted_in = null, busted_stack = null, rebuy_until = null, eliminated_by = null
    where id = entrant;
  select app.set_stack(entrant, amount)
$$;

-- What administrators change by hand. It waits for the end of the hand in play, since the game server holds the chips until
-- then.

-- Carries out these orders at all tables without a hand in play.
create or replace function app.do_seat_orders(tournament public.online_poker_tournaments) returns void
language plpgsql set search_path = '' as $$
declare
  asked record;
  left_with bigint;
begin
  perform app.follow_hands(tournament.id);
  delete from public.online_seat_orders as orders where tournament_id = tournament.id and not exists (
    select from public.online_poker_tournament_participants
    where tournament_id = tournament.id and player_id = orders.player_id and status = 'playing');
  for asked in
    select orders.*, entry.id as entrant, entry.chips from public.online_seat_orders as orders
    join public.online_poker_tournament_participants as entry
      on entry.tournament_id = tournament.id and entry.player_id = orders.player_id and entry.status = 'playing'
    join public.poker_tables as held on held.id = entry.table_id
    where orders.tournament_id = tournament.id
      -- Who has lost everything isn't in the hand in play.
      and (not app.plays_hand(held) or entry.busted_in is not null)
    order by orders.created_at
  loop
    left_with := null;
    if asked.kind = 'move' then
      perform app.move_entrant(asked.entrant, asked.table_id, asked.seat_number);
    elsif asked.kind = 'stack' then
      left_with := greatest(0, case asked.operation
        when 'add' then asked.chips::bigint + asked.amount
        when 'remove' then asked.chips - asked.amount else asked.amount end);
    end if;
    if left_with > 0 then
      perform app.give_stack(asked.entrant, left_with);
    -- Without chips nobody plays on. Who had lost them before went out then.
    elsif asked.kind <> 'move' then
      update public.online_poker_tournament_participants set
          busted_at = coalesce(busted_at, now()), busted_in = coalesce(busted_in, 'by hand ' || asked.id),
          busted_stack = coalesce(busted_stack, chips), rebuy_until = null
        where id = asked.entrant;
      perform app.set_stack(asked.entrant, 0);
    end if;
    delete from public.online_seat_orders where id = asked.id;
  end loop;
  if found then
    perform app.settle_online_busts(tournament);
  end if;
end $$;

-- Stores an order and carries it out at once where no hand is in play. Answers whether it waits.
create or replace function app.order_seat(
  tournament uuid, player uuid, kind text, target uuid default null, seat integer default null,
  operation text default null, amount integer default null, change_key uuid default null
)
returns boolean
language plpgsql set search_path = '' as $$
declare
  held public.online_poker_tournaments;
  earlier public.online_seat_orders;
  chips bigint;
begin
  perform app.need_admin('Места и стеки меняет администратор');
  select * into held from public.online_poker_tournaments where id = tournament and app.is_in_play(status) for no key update;
  if not app.note_change(kind, change_key, player) then
    return exists (select from public.online_seat_orders where tournament_id = tournament and player_id = player);
  elsif not exists (
    select from public.online_poker_tournament_participants
    where tournament_id = held.id and player_id = player and status = 'playing')
  then
    perform app.refuse('Игрок уже не играет в этом турнире');
  end if;
  delete from public.online_seat_orders as orders
    where tournament_id = held.id and player_id = player and orders.kind = order_seat.kind returning * into earlier;
  -- Chips that are added or taken count on top of those that wait already.
  if operation <> 'set' and earlier.operation is not null then
    chips := case operation when 'add' then amount else -amount end
      + case earlier.operation when 'remove' then -earlier.amount else earlier.amount end::bigint;
    operation := case when earlier.operation = 'set' then 'set' when chips < 0 then 'remove' else 'add' end;
    amount := least(case operation when 'set' then greatest(0, chips) else abs(chips) end, 1000000000);
  end if;
  insert into public.online_seat_orders (tournament_id, player_id, kind, table_id, seat_number, operation, amount)
    values (held.id, player, kind, target, seat, operation, amount);
  perform app.do_seat_orders(held);
  return exists (select from public.online_seat_orders where tournament_id = held.id and player_id = player);
end $$;

create or replace function public.move_online_player(
  p_tournament_id uuid, p_player_id uuid, p_table_id uuid, p_seat integer, out is_waiting boolean
)
language plpgsql security definer set search_path = '' as $$
begin
  if not exists (
    select from public.poker_tables
    where id = p_table_id and tournament_id = p_tournament_id and closed_at is null
      and p_seat between 0 and max_players - 1)
    or exists (select from public.poker_table_players where table_id = p_table_id and seat_number = p_seat)
  then
    perform app.refuse('Это место уже занято');
  end if;
  is_waiting := app.order_seat(p_tournament_id, p_player_id, 'move', p_table_id, p_seat);
end $$;

create or replace function public.change_online_stack(
  p_tournament_id uuid, p_player_id uuid, p_operation text, p_amount integer, p_key uuid default null,
  out is_waiting boolean
)
language plpgsql security definer set search_path = '' as $$
begin
  if p_amount is null or p_amount not between 0 and 1000000000 then
    raise exception 'Не больше 1 000 000 000 фишек';
  end if;
  is_waiting := app.order_seat(p_tournament_id, p_player_id, 'stack', null, null, p_operation, p_amount, p_key);
end $$;

-- The player gets the lowest place that is still open.
create or replace function public.eliminate_online_tournament_player(
  p_tournament_id uuid, p_player_id uuid,
  out finish_position integer, out tournament_completed boolean, out is_waiting boolean
)
language plpgsql security definer set search_path = '' as $$
begin
  perform public.note_poker_farewell(table_id, p_player_id, 'Администратор снял вас с турнира')
    from public.online_poker_tournament_participants
    where tournament_id = p_tournament_id and player_id = p_player_id and table_id is not null;
  is_waiting := app.order_seat(p_tournament_id, p_player_id, 'out');
  select entry.finish_position, tournament.status = 'completed' into finish_position, tournament_completed
    from public.online_poker_tournament_participants as entry
    join public.online_poker_tournaments as tournament on tournament.id = entry.tournament_id
    where tournament.id = p_tournament_id and player_id = p_player_id;
end $$;

call app.offer_to('authenticated',
  'public.eliminate_online_tournament_player(uuid, uuid)',
  'public.move_online_player(uuid, uuid, uuid, integer)',
  'public.change_online_stack(uuid, uuid, text, integer, uuid)',
  'public.balance_tournament_tables(uuid)',
  'public.consolidate_tournament_tables(uuid)');

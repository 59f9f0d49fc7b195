-- Money and seats at online tables. Whoever changes either locks the table first, then whatever belongs to it.

set local check_function_bodies = off;

-- Whatever deletes a seat at a cash table, or chips that wait for the end of a hand, the player gets the chips back into his
-- wallet.
create or replace function app.pay_chips_back() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  amount constant bigint := to_jsonb(old) ->> tg_argv[0];
begin
  insert into public.diamond_transactions (player_id, amount, transaction_type, description)
    select old.player_id, amount, tg_argv[1], tg_argv[2] || name from public.poker_tables
    where id = old.table_id and table_type = 'cash' and amount > 0;
  return null;
end $$;
create or replace trigger pay_back after delete on poker_table_players
  for each row execute function app.pay_chips_back('stack', 'cash_game_cashout', 'Кэшаут: ');
create or replace trigger pay_back after delete on poker_seat_changes
  for each row execute function app.pay_chips_back('amount', 'cash_game_buyin', 'Возврат: ');

create or replace function app.poker_movements() returns text[]
language sql immutable as $$
  select array['cash_game_buyin', 'cash_game_cashout', 'tournament_entry', 'tournament_prize', 'refund']
$$;

-- Before the table or the wallet is gone.
create or replace function app.clear_poker_seats() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  if tg_table_name = 'poker_tables' then
    delete from public.poker_seat_changes where table_id = old.id;
    delete from public.poker_table_players where table_id = old.id;
    return old;
  end if;
  insert into public.departed_players
    select old.id, case when old.bot_kind is null then app.name_of_gone() else old.name end
    where exists (select from public.poker_hand_players where player_id = old.id);
  perform app.unname_wins(old.id) where old.bot_kind is null;
  for tournament in
    select * from public.online_poker_tournaments
    where status not in ('completed', 'finished', 'cancelled') and id in (
      select tournament_id from public.online_poker_tournament_participants where player_id = old.id)
    order by id for no key update
  loop
    perform app.forget_entrant(tournament, old.id);
  end loop;
  delete from public.poker_seat_changes where player_id = old.id;
  perform public.note_poker_farewell(table_id, old.id, 'Ваш профиль игрока удалён, поэтому вы больше не за столом')
    from public.poker_table_players where player_id = old.id;
  delete from public.poker_table_players where player_id = old.id;
  insert into app.departed_chips
    select -sum(amount) from public.diamond_transactions
    where player_id = old.id and transaction_type = any (app.poker_movements())
    having sum(amount) <> 0;
  return old;
end $$;
create or replace trigger clear_poker_seats before delete on poker_tables
  for each row execute function app.clear_poker_seats();
create or replace trigger clear_poker_seats before delete on players
  for each row execute function app.clear_poker_seats();

-- The books of online poker. What players have brought to tables and tournaments, and what the house has added to guaranteed
-- prizes, must equal what lies at the tables, waits for the end of a hand, is in prize pools, or was taken as rake:
-- `missing` is always 0.
create or replace view app.poker_books as
  select *, brought + guaranteed - stacks - waiting - rake - pools as missing from (
    select
      (select coalesce(-sum(amount), 0) from public.diamond_transactions
        where transaction_type = any (app.poker_movements()))
        + (select coalesce(sum(amount), 0) from app.departed_chips) as brought,
      (select coalesce(sum(guaranteed_prize_pool - prize_pool), 0) from public.online_poker_tournaments
        where status in ('completed', 'finished') and guaranteed_prize_pool > prize_pool) as guaranteed,
      (select coalesce(sum(stack), 0) from public.poker_table_players as seat
        join public.poker_tables as held on held.id = table_id where table_type = 'cash') as stacks,
      (select coalesce(sum(amount), 0) from public.poker_seat_changes) as waiting,
      (select coalesce(sum(rake), 0) from public.poker_hands)
        + (select coalesce(sum(amount), 0) from app.past_rake) as rake,
      (select coalesce(sum(prize_pool + (
          select coalesce(sum(bounty_value), 0) from public.online_poker_tournament_participants
          where tournament_id = tournament.id and status in ('registered', 'playing'))), 0)
        from public.online_poker_tournaments as tournament
        where status not in ('completed', 'finished', 'cancelled')) as pools) as sums;

-- Whether a cash table is closed and only kept for the history of its hands.
create or replace function app.is_gone(held public.poker_tables) returns boolean
language sql immutable as $$
  select held.table_type = 'cash' and held.closed_at is not null and held.server_id is null
$$;

create or replace function app.poker_table_state(target uuid) returns jsonb
language sql stable set search_path = '' as $$
  select to_jsonb(held) || jsonb_build_object(
    'seats', (
      select coalesce(jsonb_agg(jsonb_build_object(
          'playerId', player.id, 'name', player.name, 'avatarUrl', player.avatar_url,
          'isBot', player.bot_kind is not null, 'seat', seat.seat_number, 'stack', stack,
          'isOut', seat.status <> 'active', 'notes', notes,
          'rebuyUntil', extract(epoch from rebuy_until) * 1000) order by seat.seat_number), '[]')
      from public.poker_table_players as seat join public.players as player on player.id = seat.player_id
      left join public.online_poker_tournament_participants as entry
        on entry.tournament_id = held.tournament_id and entry.player_id = player.id
      where seat.table_id = held.id),
    'tournament', (
      select jsonb_build_object('id', id, 'name', name, 'status', status, 'level', current_level,
        'timeBankPerLevel', time_bank_per_level, 'dealsAt', extract(epoch from deals_at) * 1000)
      from public.online_poker_tournaments where id = held.tournament_id),
    -- A bomb pot leaves the button where it was.
    'last', (
      select jsonb_build_object(
        'button', dealer_seat, 'smallBlind', small_blind_seat, 'bigBlind', big_blind_seat)
      from public.poker_hands
      where table_id = held.id and not is_void and dealer_seat is not null and not setup ? 'bombPot'
      order by created_at desc limit 1))
  from public.poker_tables as held where held.id = target and not app.is_gone(held)
$$;

-- Carries out what has waited for the end of a hand. If a hand is still open, its game server went away: the hand becomes
-- void, and stands as such in the history of all who sat there.
create or replace function app.settle_poker_table(held public.poker_tables) returns void
language plpgsql set search_path = '' as $$
begin
  if held.current_hand_id is not null then
    with ended as (
      update public.poker_hands set is_void = true, completed_at = now(), live_seats = null
        where id = held.current_hand_id and completed_at is null returning id)
    insert into public.poker_hand_players (hand_id, player_id, seat_number, stack_start, stack_end)
      select ended.id, player_id, seat_number, stack, stack from ended, public.poker_table_players as seat
      where table_id = held.id and stack > 0 and (seat.status = 'active' or held.table_type = 'tournament');
    update public.poker_tables set current_hand_id = null where id = held.id;
  end if;
  with paid as (
    update public.poker_seat_changes as change set amount = 0
      from (select * from public.poker_seat_changes where table_id = held.id and kind = 'chips') as before
      where change.id = before.id and exists (
        select from public.poker_table_players where table_id = held.id and player_id = before.player_id)
      returning change.player_id, before.amount)
  update public.poker_table_players as seat set stack = stack + paid.amount
    from paid where table_id = held.id and seat.player_id = paid.player_id;
  perform app.hold_wallets(array(select player_id from public.poker_seat_changes where table_id = held.id and kind = 'leave'));
  delete from public.poker_table_players as seat using public.poker_seat_changes as change
    where seat.table_id = held.id and change.table_id = held.id and change.player_id = seat.player_id
      and kind = 'leave';
  delete from public.poker_seat_changes where table_id = held.id and amount = 0;
end $$;

-- Closes a cash table without a hand in play: all chips become diamonds again. A table with a history of hands is kept, but
-- no longer shown.
create or replace function app.close_cash_table(held public.poker_tables) returns void
language plpgsql set search_path = '' as $$
begin
  perform app.hold_wallets(array(
    select player_id from public.poker_table_players where table_id = held.id
    union select player_id from public.poker_seat_changes where table_id = held.id));
  perform app.settle_poker_table(held);
  delete from public.poker_seat_changes where table_id = held.id;
  delete from public.poker_table_players where table_id = held.id;
  update public.poker_tables set closed_at = coalesce(closed_at, now()), server_id = null where id = held.id;
  delete from public.poker_tables where id = held.id and not exists (
    select from public.poker_hands where table_id = held.id);
end $$;

-- Whether the game server that holds a table still lives: it tells so every second.
create or replace function app.is_served(held public.poker_tables, patience interval default '4 seconds')
returns boolean
language sql stable set search_path = '' as $$
  select exists (select from public.poker_servers where id = held.server_id and seen_at > now() - patience)
$$;

-- Why somebody may not play online, if he may not.
create or replace function app.bars_banned(player uuid) returns text
language sql stable security definer set search_path = '' as $$
  select 'Вам закрыт доступ к онлайн-покеру' || coalesce(
    to_char(expires_at at time zone 'Europe/Moscow', ' до DD.MM.YYYY HH24:MI по Москве'), '')
  from public.poker_bans where player_id = player and coalesce(expires_at, 'infinity') > now()
$$;

-- Who comes to a table and with which player, or why he may not.
create or replace function public.enter_poker_table(p_table_id uuid, p_player_id uuid default null)
returns jsonb
language sql stable security definer set search_path = '' as $$
  select jsonb_build_object(
    'isAdmin', app.is_admin(),
    'player', (
      select jsonb_build_object('playerId', id, 'name', name, 'avatarUrl', avatar_url, 'isBot', bot_kind is not null)
      from public.players where id = p_player_id and app.plays_as(id)),
    'error', case
      when not exists (select from public.poker_tables as held where id = p_table_id and not app.is_gone(held))
        then 'Стол не найден'
      when p_player_id is not null and not app.plays_as(p_player_id) then 'Это не ваш игрок'
      -- A banned player may still finish the hand in play.
      when not exists (select from public.poker_table_players where table_id = p_table_id and player_id = p_player_id)
        then app.bars_banned(p_player_id) end)
$$;

-- Whether the caller may play with this player. With bots only administrators may.
create or replace function app.plays_as(player uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_service() or coalesce(
    (select case when bot_kind is null then app.owns_player(player) else app.is_admin() end
     from public.players where id = player), false)
$$;

-- Why a player can't sit down there.
create or replace function app.bars_seat(held public.poker_tables, player uuid, seat integer) returns text
language sql stable set search_path = '' as $$
  select case
    when seat is null or seat not between 0 and held.max_players - 1 then 'Такого места нет'
    when exists (select from public.poker_table_players where table_id = held.id and player_id = player)
      then 'Вы уже сидите за этим столом'
    when exists (
      select from public.poker_table_players where table_id = held.id and seat_number = seat
      union all select from public.poker_seat_changes
        where table_id = held.id and seat_number = seat and player_id <> player
          and created_at > now() - interval '2 minutes')
      then 'Это место уже занято' end
$$;

-- Changes diamonds into chips. Who sits at the table gets them with the next hand. Who doesn't has two minutes to come to the
-- seat that he has named, which is kept for him; if he buys again before that, the new sum takes the place of the earlier one.
create or replace function public.buy_poker_chips(
  p_table_id uuid, p_player_id uuid, p_amount integer, p_key uuid default null, p_seat integer default null,
  out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  held public.poker_tables;
  here bigint;
  is_seated boolean;
  seat_refusal text;
begin
  select * into held from public.poker_tables where id = p_table_id and app.plays_as(p_player_id) for no key update;
  success := app.done_at('cash_game_buyin', p_key, p_player_id) is not null;
  if success then
    return;
  end if;
  select stack into here from public.poker_table_players where table_id = held.id and player_id = p_player_id;
  is_seated := found;
  if is_seated then
    here := here + coalesce((select amount from public.poker_seat_changes
      where table_id = held.id and player_id = p_player_id and kind = 'chips'), 0);
  else
    delete from public.poker_seat_changes where table_id = held.id and player_id = p_player_id;
  end if;
  seat_refusal := case when p_seat is not null then app.bars_seat(held, p_player_id, p_seat) end;
  error := case
    when not app.plays_as(p_player_id) then 'Это не ваш кошелёк'
    when held.id is null or app.is_gone(held) then 'Стол не найден'
    when held.table_type <> 'cash' then 'За турнирным столом фишки не продаются'
    when coalesce(p_amount, 0) < 1 then 'Укажите сумму'
    when not is_seated and p_amount < held.min_buy_in then 'Минимальный вход: ' || held.min_buy_in
    when seat_refusal is not null then seat_refusal || '. Алмазы не списаны'
    when coalesce(here, 0) + p_amount > held.max_buy_in
      then 'За этим столом можно иметь не больше ' || held.max_buy_in
    else coalesce(
      app.bars_banned(p_player_id),
      app.move_diamonds(p_player_id, -p_amount, 'cash_game_buyin', 'Бай-ин: ' || held.name)) end;
  success := error is null;
  if success then
    -- Meanwhile the key may have paid for chips at another table.
    if not app.note_change('cash_game_buyin', p_key, p_player_id) then
      raise exception 'Эта покупка уже прошла';
    end if;
    insert into public.poker_seat_changes as change (table_id, player_id, kind, amount, seat_number)
      values (held.id, p_player_id, 'chips', p_amount, p_seat)
      on conflict (table_id, player_id, kind) do update set amount = change.amount + excluded.amount;
  end if;
end $$;

-- Frees a player's seat, on his own wish or an administrator's. His stack goes into his wallet, after the hand in play if
-- there is one: a game server that hangs for some seconds still goes on with it.
create or replace function public.leave_poker_table(
  p_table_id uuid, p_player_id uuid,
  out success boolean, out error text, out paid bigint, out is_waiting boolean
)
language plpgsql security definer set search_path = '' as $$
declare
  held public.poker_tables;
  is_playing boolean;
begin
  select * into held from public.poker_tables
    where id = p_table_id and (app.plays_as(p_player_id) or app.is_admin()) and p_player_id in (
      select player_id from public.poker_table_players where table_id = p_table_id
      union all select player_id from public.poker_seat_changes where table_id = p_table_id)
    for no key update;
  error := case
    when not app.plays_as(p_player_id) and not app.is_admin() then 'Это не ваш игрок'
    when held.table_type = 'tournament' then 'Турнирные фишки не обмениваются на алмазы' end;
  success := error is null;
  is_playing := held.current_hand_id is not null and app.is_served(held, '1 minute');
  is_waiting := success and is_playing and exists (
    select from public.poker_table_players where table_id = held.id and player_id = p_player_id);
  if is_waiting then
    insert into public.poker_seat_changes (table_id, player_id, kind)
      values (held.id, p_player_id, 'leave') on conflict do nothing;
  elsif success then
    -- Somebody without a seat may ask this while others play a hand.
    if not is_playing then
      perform app.settle_poker_table(held);
    end if;
    delete from public.poker_seat_changes where table_id = held.id and player_id = p_player_id;
    delete from public.poker_table_players where table_id = held.id and player_id = p_player_id
      returning stack into paid;
    update public.poker_tables set updated_at = now() where id = held.id;
  end if;
end $$;

call app.offer_to('anon', 'public.enter_poker_table(uuid, uuid)');
call app.offer_to('authenticated',
  'public.buy_poker_chips(uuid, uuid, integer, uuid, integer)',
  'public.leave_poker_table(uuid, uuid)');

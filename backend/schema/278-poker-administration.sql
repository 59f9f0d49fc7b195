-- What administrators do about online poker. Money and seats move by the procedures that players use, so that nothing
-- has two ways, and whoever is in the middle of a hand ends it first.

set local check_function_bodies = off;

create or replace function app.need_admin() returns void
language plpgsql stable as $$
begin
  if not app.is_admin() then
    perform app.refuse('Это могут только администраторы платформы');
  end if;
end $$;

-- Tables and seats

-- Takes somebody from a table: his chips go back into his wallet, in a tournament he takes the place that is next.
create or replace function public.remove_poker_player(p_table_id uuid, p_player_id uuid, out is_waiting boolean)
language plpgsql security definer set search_path = '' as $$
declare
  tournament constant uuid := (select tournament_id from public.poker_tables where id = p_table_id);
begin
  perform app.need_admin();
  if tournament is null then
    select gone.is_waiting into is_waiting from public.leave_poker_table(p_table_id, p_player_id) as gone;
    perform public.note_poker_farewell(p_table_id, p_player_id,
      'Администратор снял вас со стола. Фишки вернулись в кошелёк');
  else
    select gone.is_waiting into is_waiting
      from public.eliminate_online_tournament_player(tournament, p_player_id) as gone;
  end if;
end $$;

-- Of a cash table; everybody's chips go back into his wallet.
create or replace function public.delete_poker_table(p_table_id uuid, out is_waiting boolean)
language plpgsql security definer set search_path = '' as $$
declare
  held public.poker_tables;
begin
  perform app.need_admin();
  select * into held from public.poker_tables where id = p_table_id and table_type = 'cash' for no key update;
  is_waiting := held.current_hand_id is not null and app.is_served(held);
  if is_waiting then
    update public.poker_tables set closed_at = now() where id = held.id;
  elsif held.id is not null then
    perform app.close_cash_table(held);
  end if;
end $$;

-- Hands that no living server plays any more.
create or replace function app.is_stuck(hand public.poker_hands) returns boolean
language sql stable set search_path = '' as $$
  select hand.completed_at is null and not exists (
    select from public.poker_tables as held where current_hand_id = hand.id and app.is_served(held))
$$;

-- Makes them void, which leaves everybody what he had. Answers how many there were.
create or replace function public.cleanup_stuck_poker_hands() returns integer
language plpgsql security definer set search_path = '' as $$
declare
  held public.poker_tables;
  stuck constant uuid[] := array(
    select id from public.poker_hands as hand where completed_at is null and app.is_stuck(hand));
begin
  perform app.need_admin();
  for held in select * from public.poker_tables where current_hand_id = any (stuck) order by id for no key update loop
    perform app.settle_poker_table(held);
  end loop;
  update public.poker_hands set is_void = true, completed_at = now(), live_seats = null
    where id = any (stuck) and completed_at is null;
  -- The figures of the tables count them, too.
  perform app.tell_changed('online:tables');
  return cardinality(stuck);
end $$;

-- Bans

-- At once and everywhere. Answers whether he still ends a hand.
create or replace function public.ban_poker_player(
  p_player_id uuid, p_reason text, p_expires_at timestamptz default null, out error text, out is_waiting boolean
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  seat uuid;
begin
  perform app.need_admin();
  error := case
    when not exists (select from public.players where id = p_player_id) then 'Игрок не найден'
    when coalesce(btrim(p_reason), '') = '' then 'Укажите причину бана'
    when p_expires_at <= now() then 'Срок блокировки уже прошёл'
    when exists (
      select from public.poker_bans where player_id = p_player_id and coalesce(expires_at, 'infinity') > now())
      then 'Игрок уже заблокирован' end;
  if error is not null then
    return;
  end if;
  delete from public.poker_bans where player_id = p_player_id;
  insert into public.poker_bans (player_id, reason, expires_at) values (p_player_id, p_reason, p_expires_at);
  is_waiting := false;
  for tournament in
    select * from public.online_poker_tournaments where status = 'registration' and id in (
      select tournament_id from public.online_poker_tournament_participants
      where player_id = p_player_id and status = 'registered')
    order by id for update
  loop
    perform app.refund_online_entries(tournament, p_player_id);
  end loop;
  for seat in
    select held.id from public.poker_table_players join public.poker_tables as held on held.id = table_id
    where player_id = p_player_id order by tournament_id, held.id
  loop
    is_waiting := public.remove_poker_player(seat, p_player_id) or is_waiting;
    perform public.note_poker_farewell(seat, p_player_id,
      app.bars_banned(p_player_id) || '. Причина: ' || p_reason || '. Фишки с кэш-столов вернулись в кошелёк');
  end loop;
  -- Chips that he has paid for without sitting down.
  delete from public.poker_seat_changes as change
    where player_id = p_player_id and kind = 'chips' and not exists (
      select from public.poker_table_players as taken
      where taken.table_id = change.table_id and taken.player_id = p_player_id);
end $$;

-- Tournaments

-- With its levels. Whatever a tournament becomes by itself is not for its maker to set.
create or replace function public.create_online_tournament(p_tournament jsonb, p_levels jsonb) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  made uuid;
  columns constant text := (
    select string_agg(quote_ident(key), ', ') from jsonb_object_keys(p_tournament) as key
    where key = any (array[
      'id', 'name', 'description', 'tournament_format', 'buy_in', 'starting_chips', 'guaranteed_prize_pool',
      'min_players', 'max_players', 'players_per_table', 'level_duration', 'action_time_seconds', 'time_bank_initial',
      'time_bank_per_level', 'break_interval', 'break_duration', 'rebuy_enabled', 'rebuy_cost', 'rebuy_chips',
      'rebuy_end_level', 'addon_enabled', 'addon_cost', 'addon_chips', 'addon_level', 'late_registration_enabled',
      'late_registration_level', 'tickets_for_top', 'ticket_value', 'auto_start', 'registration_start',
      'registration_end', 'scheduled_start_at']));
begin
  perform app.need_admin();
  if not exists (
    select from jsonb_populate_recordset(null::public.online_poker_tournament_levels, p_levels) as own
    where not coalesce(own.is_break, false))
  then
    raise exception 'Настройте структуру блайндов';
  end if;
  execute format('insert into public.online_poker_tournaments (%1$s)
    select %1$s from jsonb_populate_record(null::public.online_poker_tournaments, $1)
    on conflict (id) do nothing returning id', columns)
    using p_tournament into made;
  -- Sent once more, as the answer was lost.
  if made is null then
    return p_tournament ->> 'id';
  end if;
  insert into public.online_poker_tournament_levels
      (tournament_id, level, small_blind, big_blind, ante, duration, is_break)
    select made, level, coalesce(small_blind, 0), coalesce(big_blind, 0), coalesce(ante, 0), duration,
      coalesce(is_break, false)
    from jsonb_populate_recordset(null::public.online_poker_tournament_levels, p_levels);
  -- What lobbies say is what will be played.
  update public.online_poker_tournaments set level_duration = (
      select mode() within group (order by duration) from public.online_poker_tournament_levels
      where tournament_id = made and not is_break)
    where id = made;
  return made;
end $$;

create or replace function public.get_online_tournament_totals(
  out total integer, out running integer, out open integer, out prize_pool bigint
)
language sql stable set search_path = '' as $$
  select count(*), count(*) filter (where app.is_in_play(status)), count(*) filter (where status = 'registration'),
    coalesce(sum(tournament.prize_pool), 0)
  from public.online_poker_tournaments as tournament
$$;

-- Before its start; whoever has paid gets his diamonds back.
create or replace function public.delete_online_tournament(p_tournament_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  perform app.need_admin();
  select * into tournament from public.online_poker_tournaments where id = p_tournament_id for update;
  if tournament.status <> 'registration' then
    raise exception 'Турнир уже начался';
  end if;
  perform app.refund_online_entries(tournament);
  delete from public.online_poker_tournaments where id = tournament.id;
end $$;

-- Bots: those that try out tournaments ('online') and those for cash tables ('cash')

-- Whoever plays for diamonds begins with some.
create or replace function public.create_poker_bots(p_kind text, p_names text[]) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  made integer;
begin
  perform app.need_admin();
  if p_kind not in ('online', 'cash') or cardinality(p_names) > 100 then
    raise exception 'Столько ботов за раз не создать';
  end if;
  with bots as (
    insert into public.players (name, bot_kind, elo_rating)
      select name, p_kind, case p_kind when 'cash' then 1000 else 1000 + floor(random() * 500) end
      from unnest(p_names) as name where btrim(name) <> ''
      returning id),
  wallets as (
    insert into public.diamond_transactions (player_id, amount, transaction_type, description)
      select id, 100000, 'purchase', 'Стартовые алмазы бота' from bots where p_kind = 'cash')
  select count(*) into made from bots;
  return made;
end $$;

-- As many as fit in; nothing is paid for them.
create or replace function public.register_test_players(
  p_tournament_id uuid, out registered integer, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  perform app.need_admin();
  select * into tournament from public.online_poker_tournaments where id = p_tournament_id for update;
  error := case
    when tournament.id is null then 'Турнир не найден'
    when tournament.status <> 'registration' then 'Регистрация закрыта'
    when app.has_prizes(tournament) and app.has_entrants(tournament.id, false) then 'В турнир уже записаны люди' end;
  registered := 0;
  if error is null then
    insert into public.online_poker_tournament_participants (tournament_id, player_id, chips)
      select tournament.id, player.id, tournament.starting_chips from public.players as player
      where bot_kind = 'online' and not exists (
        select from public.online_poker_tournament_participants
        where tournament_id = tournament.id and player_id = player.id and status <> 'cancelled')
      order by created_at, name
      limit greatest(0, tournament.max_players - app.entrants_of(tournament.id))
      on conflict (tournament_id, player_id) do update set status = 'registered', chips = excluded.chips;
    get diagnostics registered = row_count;
  end if;
end $$;

-- Except those who still sit somewhere. A tournament in which nobody but test players is left is over with them.
create or replace function public.delete_poker_bots(p_kind text) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  ended uuid[];
  gone integer;
begin
  perform app.need_admin();
  if p_kind = 'online' then
    with over as (
      update public.online_poker_tournaments as tournament
        set status = 'cancelled', finished_at = now(), level_end_at = null, deals_at = null
        where app.is_in_play(status) and prize_pool = 0 and app.has_entrants(id, true)
          and not app.has_entrants(id, false)
        returning id)
    select array_agg(id) into ended from over;
    delete from public.poker_table_players as seat using public.poker_tables as held
      where held.id = seat.table_id and held.tournament_id = any (ended);
    update public.poker_tables set closed_at = now() where tournament_id = any (ended);
  end if;
  delete from public.players as player
    where bot_kind = p_kind and p_kind in ('online', 'cash')
      and not exists (select from public.poker_table_players where player_id = player.id);
  get diagnostics gone = row_count;
  return gone;
end $$;

-- Players and their money

-- Installations from before these figures were kept have hands to count.
do $$ begin
  if not exists (select from public.player_balances where blinds_won <> 0) then
    perform app.recount_hands();
  end if;
end $$;

create or replace function public.create_player_with_balance(
  p_name text, p_email text, p_telegram text, p_balance integer, out id uuid, out error text
)
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_admin();
  error := case
    when coalesce(btrim(p_name), '') = '' then 'Укажите имя игрока'
    when p_balance < 0 then 'Баланс не может быть отрицательным'
    when exists (select from public.players where lower(name) = lower(btrim(p_name)))
      then 'Игрок с таким именем уже существует'
    when btrim(p_telegram) ~ '^[0-9]+$' and exists (select from public.players where telegram = btrim(p_telegram))
      then 'Этот Telegram уже у другого игрока' end;
  if error is null then
    insert into public.players as player (name, email, telegram)
      values (btrim(p_name), nullif(btrim(p_email), ''), nullif(btrim(p_telegram), ''))
      returning player.id into id;
    insert into public.player_balances (player_id, balance) values (create_player_with_balance.id, p_balance);
  end if;
end $$;

-- For everybody but bots. Answers how many have got it, and for how many it would have been too much.
create or replace function public.grant_diamond_bonus(
  p_amount integer, p_key uuid default null, out granted integer, out refused integer
)
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_admin();
  if coalesce(p_amount, 0) < 1 then
    raise exception 'Сумма должна быть положительной';
  end if;
  if not app.is_repeated(p_key) then
    insert into public.diamond_transactions (player_id, amount, transaction_type, description)
      select player.id, p_amount, 'bonus', 'Массовый бонус'
      from public.players as player left join public.diamond_wallets as wallet on wallet.player_id = player.id
      where bot_kind is null and coalesce(wallet.balance, 0)::bigint + p_amount <= 2000000000
      order by player.id;
  end if;
  select count(*) into granted from public.diamond_transactions
    where created_at = coalesce(app.done_at(p_key), now()) and description = 'Массовый бонус';
  refused := (select count(*) from public.players where bot_kind is null) - granted;
end $$;

-- The console's sums; `p_since` is when the day began where they are read. First of what moves all the time: tables
-- and hands.
create function public.get_poker_totals(
  p_since timestamptz,
  out tables integer, out active_tables integer, out active_players integer,
  out hands_today integer, out open_hands integer, out stuck_hands integer
)
language plpgsql stable security definer set search_path = '' as $$
begin
  perform app.need_admin();
  select count(*), count(*) filter (where status = 'playing') into tables, active_tables
    from public.poker_tables where closed_at is null;
  select count(*) into active_players from public.poker_table_players where status = 'active';
  select count(*) into hands_today from public.poker_hands where created_at >= p_since;
  select count(*), count(*) filter (where app.is_stuck(hand)) into open_hands, stuck_hands
    from public.poker_hands as hand where completed_at is null;
end $$;

-- What everybody has: credits, bots' too, and people's diamonds.
create or replace function public.get_balance_totals(
  p_since timestamptz,
  out credits bigint, out won bigint, out lost bigint,
  out players integer, out diamonds bigint, out purchased bigint, out spent bigint, out diamonds_won bigint,
  out with_diamonds integer, out movements_today integer
)
language plpgsql stable security definer set search_path = '' as $$
begin
  perform app.need_admin();
  select coalesce(sum(balance), 0), coalesce(sum(total_won), 0), coalesce(sum(total_lost), 0)
    into credits, won, lost from public.player_balances;
  select count(*) into players from public.players where bot_kind is null;
  select coalesce(sum(balance), 0), coalesce(sum(total_purchased), 0), coalesce(sum(total_spent), 0),
      coalesce(sum(total_won), 0), count(*) filter (where balance > 0)
    into diamonds, purchased, spent, diamonds_won, with_diamonds
    from public.diamond_wallets join public.players on players.id = player_id where bot_kind is null;
  select count(*) into movements_today
    from public.diamond_transactions as movement join public.players on players.id = movement.player_id
    where movement.created_at >= p_since and bot_kind is null;
end $$;

create or replace function app.has_words(told text, words text[]) returns boolean
language sql immutable as $$
  select coalesce(bool_and(strpos(app.name_key(told), word) > 0), true) from unnest(words) as word
$$;

-- Changes of credits, by words of the person's name or of the reason.
create or replace function public.find_credit_movements(p_sought text default '', p_type text default null)
returns table (
  id uuid, player_name text, type text, amount integer, balance_before integer, balance_after integer,
  description text, created_at timestamptz
)
language plpgsql stable security definer set search_path = '' as $$
declare
  words constant text[] := string_to_array(app.name_key(p_sought), ' ');
begin
  perform app.need_admin();
  return query
  select movement.id, player.name, movement.type, movement.amount, movement.balance_before, movement.balance_after,
    movement.description, movement.created_at
  from public.credit_movements as movement join public.players as player on player.id = movement.player_id
  where (p_type is null or movement.type = p_type)
    and app.has_words(concat_ws(' ', player.name, movement.description), words)
  order by movement.created_at desc, movement.id;
end $$;

-- Of all changes of credits.
create or replace function public.get_credit_totals(out credited bigint, out debited bigint, out movements integer)
language plpgsql stable security definer set search_path = '' as $$
begin
  perform app.need_admin();
  select coalesce(sum(amount) filter (where type = 'credit'), 0),
      coalesce(-sum(amount) filter (where type = 'debit'), 0), count(*)
    into credited, debited, movements from public.credit_movements;
end $$;

-- People with what they own and have played, by page. `found` is how many there are in all.
create or replace function public.find_poker_players(
  p_sought text default '', p_order text default 'name', p_limit integer default 50, p_offset integer default 0
) returns table (
  id uuid, name text, avatar_url text, email text, telegram text,
  diamonds integer, purchased integer, spent integer, diamonds_won integer,
  credits integer, total_won bigint, total_lost bigint, hands_played integer, blinds_won numeric,
  is_banned boolean, found integer
)
language plpgsql stable security definer set search_path = '' as $$
declare
  words constant text[] := string_to_array(app.name_key(p_sought), ' ');
begin
  perform app.need_admin();
  return query
  select player.id, player.name, player.avatar_url, player.email,
    coalesce(player.telegram_username, player.telegram),
    coalesce(wallet.balance, 0), coalesce(wallet.total_purchased, 0), coalesce(wallet.total_spent, 0),
    coalesce(wallet.total_won, 0), coalesce(credit.balance, 0), coalesce(credit.total_won, 0),
    coalesce(credit.total_lost, 0), coalesce(credit.hands_played, 0), coalesce(credit.blinds_won, 0),
    exists (select from public.poker_bans
      where player_id = player.id and coalesce(expires_at, 'infinity') > now()),
    count(*) over ()::integer
  from public.players as player
  left join public.diamond_wallets as wallet on wallet.player_id = player.id
  left join public.player_balances as credit on credit.player_id = player.id
  where bot_kind is null
    and app.has_words(concat_ws(' ', player.name, player.telegram_username, player.telegram), words)
  order by
    case p_order when 'credits' then credit.balance when 'hands_played' then credit.hands_played
      when 'diamonds' then wallet.balance end desc nulls last,
    player.name, player.id
  limit least(p_limit, 1000) offset p_offset;
end $$;

call app.offer_to('authenticated',
  'public.remove_poker_player(uuid, uuid)',
  'public.delete_poker_table(uuid)',
  'public.cleanup_stuck_poker_hands()',
  'public.ban_poker_player(uuid, text, timestamptz)',
  'public.create_online_tournament(jsonb, jsonb)',
  'public.delete_online_tournament(uuid)',
  'public.get_online_tournament_totals()',
  'public.create_poker_bots(text, text[])',
  'public.register_test_players(uuid)',
  'public.delete_poker_bots(text)',
  'public.create_player_with_balance(text, text, text, integer)',
  'public.grant_diamond_bonus(integer, uuid)',
  'public.get_poker_totals(timestamptz)',
  'public.get_balance_totals(timestamptz)',
  'public.find_credit_movements(text, text)',
  'public.get_credit_totals()',
  'public.find_poker_players(text, text, integer, integer)');

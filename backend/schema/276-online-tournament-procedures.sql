-- Online tournaments from the first entry to the last prize. Whoever changes one locks its record first, then its
-- tables, then entries, seats and wallets.

set local check_function_bodies = off;

-- In play, which also means between two hands or two levels.
create or replace function app.is_in_play(status text) returns boolean
language sql immutable as $$
  select status in ('running', 'late_registration', 'break', 'paused', 'hand_for_hand', 'final_table')
$$;

create or replace function app.takes_late_entries(tournament public.online_poker_tournaments) returns boolean
language sql immutable as $$
  select app.is_in_play(tournament.status) and tournament.late_registration_enabled
    and tournament.current_level <= tournament.late_registration_level
$$;

-- What a tournament is called while hands are dealt. At the last of several tables nobody waits for others.
create or replace function app.play_status(tournament public.online_poker_tournaments) returns text
language sql stable set search_path = '' as $$
  select case
    when count(*) > 1 then case when tournament.is_hand_for_hand then 'hand_for_hand' else 'running' end
    when app.takes_late_entries(tournament) then 'running'
    when (select count(*) from public.poker_tables where tournament_id = tournament.id) > 1 then 'final_table'
    else 'running' end
  from app.tables_in_play(tournament.id)
$$;

-- Half of an entry lies on the head of whoever paid it, where heads are hunted.
create or replace function app.bounty_of(tournament public.online_poker_tournaments) returns integer
language sql immutable as $$
  select case when tournament.tournament_format in ('pko', 'knockout', 'bounty') then tournament.buy_in / 2 else 0 end
$$;

create or replace function app.entrants_of(tournament uuid) returns integer
language sql stable set search_path = '' as $$
  select count(*)::integer from public.online_poker_tournament_participants
  where tournament_id = tournament and status <> 'cancelled'
$$;

-- Takes the price of an entry and puts it where it belongs. Answers what speaks against it.
create or replace function app.pay_online_entry(tournament public.online_poker_tournaments, player uuid)
returns text
language plpgsql set search_path = '' as $$
declare
  refusal text;
begin
  if tournament.buy_in > 0 then
    refusal := app.move_diamonds(player, -tournament.buy_in, 'tournament_entry', 'Взнос: ' || tournament.name);
  end if;
  if refusal is null then
    insert into public.online_poker_tournament_participants as entry
        (tournament_id, player_id, chips, bounty_value)
      values (tournament.id, player, tournament.starting_chips, app.bounty_of(tournament))
      on conflict (tournament_id, player_id) do update set
        status = 'registered', chips = excluded.chips, bounty_value = excluded.bounty_value, registered_at = now();
    update public.online_poker_tournaments
      set prize_pool = prize_pool + tournament.buy_in - app.bounty_of(tournament) where id = tournament.id;
  end if;
  return refusal;
end $$;

create or replace function app.is_bot(player uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.players where id = player and bot_kind is not null)
$$;

-- Whether people are in, or bots. Where there is something to win, they don't play against each other.
create or replace function app.has_entrants(tournament uuid, are_bots boolean) returns boolean
language sql stable set search_path = '' as $$
  select exists (
    select from public.online_poker_tournament_participants
    where tournament_id = tournament and status <> 'cancelled' and app.is_bot(player_id) = are_bots)
$$;

create or replace function app.has_prizes(tournament public.online_poker_tournaments) returns boolean
language sql immutable as $$
  select tournament.buy_in > 0 or tournament.guaranteed_prize_pool > 0 or tournament.rebuy_enabled
$$;

-- What keeps somebody out whatever the tournament's state is.
create or replace function app.bars_online_entry(tournament public.online_poker_tournaments, player uuid)
returns text
language sql stable set search_path = '' as $$
  select case
    when tournament.id is null then 'Турнир не найден'
    when not app.plays_as(player) then 'Это не ваш игрок'
    when app.entrants_of(tournament.id) >= tournament.max_players then 'Свободных мест нет'
    when exists (
      select from public.online_poker_tournament_participants
      where tournament_id = tournament.id and player_id = player and status <> 'cancelled')
      then 'Вы уже записаны'
    when app.has_entrants(tournament.id, not app.is_bot(player)) and app.has_prizes(tournament)
      then case when app.is_bot(player) then 'В турнир уже записаны люди' else 'Турнир проверяется: запись закрыта' end
    else app.bars_banned(player) end
$$;

create or replace function public.enter_online_tournament(
  p_tournament_id uuid, p_player_id uuid, out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  select * into tournament from public.online_poker_tournaments where id = p_tournament_id for update;
  error := coalesce(
    app.bars_online_entry(tournament, p_player_id),
    case when tournament.status <> 'registration' or tournament.registration_end < now()
      then 'Регистрация закрыта' end,
    app.pay_online_entry(tournament, p_player_id));
  success := error is null;
end $$;

-- Before the start an entry can be taken back; what was paid comes with it.
create or replace function public.leave_online_tournament(
  p_tournament_id uuid, p_player_id uuid, out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  select * into tournament from public.online_poker_tournaments where id = p_tournament_id for update;
  error := case
    when not app.plays_as(p_player_id) then 'Это не ваш игрок'
    when tournament.status <> 'registration' then 'Турнир уже начался' end;
  if error is null then
    perform app.refund_online_entries(tournament, p_player_id);
  end if;
  success := error is null;
end $$;

create or replace function app.refund_online_entries(
  tournament public.online_poker_tournaments, player uuid default null
)
returns void
language plpgsql set search_path = '' as $$
declare
  returned integer;
begin
  with gone as (
    update public.online_poker_tournament_participants set status = 'cancelled', bounty_value = 0
      where tournament_id = tournament.id and status = 'registered' and (player is null or player_id = player)
      returning player_id),
  paid as (
    insert into public.diamond_transactions (player_id, amount, transaction_type, description)
      select player_id, tournament.buy_in, 'refund', 'Возврат взноса: ' || tournament.name from gone
      where tournament.buy_in > 0 order by player_id)
  select count(*) into returned from gone;
  update public.online_poker_tournaments
    set prize_pool = prize_pool - returned * (tournament.buy_in - app.bounty_of(tournament))
    where id = tournament.id;
end $$;

-- Seats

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
      -- For whom the server plays at a cash table, it plays here, too.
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

-- How the pool is shared, by the number of entrants.
create or replace function app.set_online_payouts(tournament uuid) returns void
language plpgsql set search_path = '' as $$
declare
  entrants constant integer := app.entrants_of(tournament);
begin
  delete from public.online_poker_tournament_payouts where tournament_id = tournament;
  insert into public.online_poker_tournament_payouts (tournament_id, position, percentage)
    select tournament, place, share
    from unnest(case
      when entrants < 10 then array[100]
      when entrants < 20 then array[60, 40]
      when entrants < 30 then array[50, 30, 20]
      when entrants < 50 then array[40, 30, 20, 10]
      else array[35, 25, 15, 10, 8, 7] end) with ordinality as shares (share, place);
end $$;

create or replace function public.start_online_tournament_with_seating(
  p_tournament_id uuid, out success boolean, out error text, out tables_created integer,
  out total_participants integer
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  first_level public.online_poker_tournament_levels;
  made uuid[];
  entrant record;
begin
  select * into tournament from public.online_poker_tournaments where id = p_tournament_id for update;
  select * into first_level from public.online_poker_tournament_levels
    where tournament_id = tournament.id and not is_break order by level limit 1;
  total_participants := app.entrants_of(tournament.id);
  error := case
    when not app.is_admin() then 'Турнир запускает администратор'
    when tournament.id is null then 'Турнир не найден'
    when tournament.status <> 'registration' then 'Турнир уже запущен'
    when total_participants < greatest(tournament.min_players, 2)
      then 'Минимум ' || greatest(tournament.min_players, 2) || ' участников'
    when first_level.id is null then 'У турнира нет структуры блайндов' end;
  success := error is null;
  if not success then
    return;
  end if;
  update public.online_poker_tournaments set
      status = 'running', started_at = now(), deals_at = now() + interval '15 seconds',
      -- Bots win nothing from the house.
      guaranteed_prize_pool = case when app.has_entrants(id, false) then guaranteed_prize_pool else 0 end,
      current_level = first_level.level, small_blind = first_level.small_blind,
      big_blind = first_level.big_blind, ante = first_level.ante,
      level_end_at = now() + (first_level.duration + 15) * interval '1 second'
    where id = tournament.id returning * into tournament;
  tables_created := ceil(total_participants::numeric / tournament.players_per_table);
  select array_agg(app.add_online_table(tournament)) into made from generate_series(1, tables_created);
  for entrant in
    select id, row_number() over (order by gen_random_uuid()) - 1 as lot
    from public.online_poker_tournament_participants
    where tournament_id = tournament.id and status = 'registered'
  loop
    perform app.seat_entrant(
      entrant.id, made[1 + entrant.lot % tables_created], (entrant.lot / tables_created)::integer);
  end loop;
  perform app.set_online_payouts(tournament.id);
end $$;

-- Somebody who comes late sits down where there are fewest, with a full stack. Whoever is out has one more before him.
create or replace function public.late_register_tournament_player(
  p_tournament_id uuid, p_player_id uuid,
  out success boolean, out error text, out table_id uuid, out table_name text, out seat_number integer
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  target uuid;
  place integer;
begin
  select * into tournament from public.online_poker_tournaments where id = p_tournament_id for update;
  error := coalesce(
    app.bars_online_entry(tournament, p_player_id),
    case when tournament.is_ending or not app.takes_late_entries(tournament)
      then 'Поздняя регистрация закрыта' end,
    app.pay_online_entry(tournament, p_player_id));
  success := error is null;
  if not success then
    return;
  end if;
  update public.online_poker_tournament_participants as entry set finish_position = entry.finish_position + 1
    where entry.tournament_id = tournament.id and entry.status = 'eliminated';
  select held.id into target from public.poker_tables as held
    left join public.poker_table_players as seat on seat.table_id = held.id
    where held.tournament_id = tournament.id
    group by held.id having count(seat.id) between 1 and held.max_players - 1 order by count(seat.id) limit 1;
  target := coalesce(target, app.add_online_table(tournament));
  place := app.free_seat(target);
  perform app.seat_entrant(entry.id, target, place)
    from public.online_poker_tournament_participants as entry
    where entry.tournament_id = tournament.id and entry.player_id = p_player_id;
  perform app.set_online_payouts(tournament.id);
  select id, name, place into table_id, table_name, seat_number from public.poker_tables where id = target;
end $$;

create or replace function public.get_player_tournament_table(
  p_tournament_id uuid, p_player_id uuid,
  out success boolean, out error text, out table_assigned boolean, out table_id uuid, out table_name text,
  out seat_number integer, out chips integer, out finish_position integer
)
language plpgsql stable security definer set search_path = '' as $$
begin
  select true, entry.table_id is not null, entry.table_id, held.name, entry.seat_number, entry.chips,
      entry.finish_position
    into success, table_assigned, table_id, table_name, seat_number, chips, finish_position
    from public.online_poker_tournament_participants as entry
    left join public.poker_tables as held on held.id = entry.table_id
    where entry.tournament_id = p_tournament_id and entry.player_id = p_player_id
      and entry.status <> 'cancelled';
  success := coalesce(success, false);
  if not success then
    error := 'Вы не записаны на этот турнир';
  end if;
end $$;

-- Levels

-- The next level, or a break. Where the structure has no breaks of its own, one comes every so many levels.
create or replace function app.begin_next_level(tournament public.online_poker_tournaments) returns integer
language plpgsql set search_path = '' as $$
declare
  next public.online_poker_tournament_levels;
  is_break boolean;
  was_break constant boolean := tournament.status = 'break';
begin
  select * into next from public.online_poker_tournament_levels
    where tournament_id = tournament.id and level = tournament.current_level + 1;
  is_break := not was_break and tournament.break_interval > 0
    and tournament.current_level % tournament.break_interval = 0 and not exists (
      select from public.online_poker_tournament_levels as own
      where own.tournament_id = tournament.id and own.is_break);
  if is_break then
    next.level := tournament.current_level;
    next.duration := tournament.break_duration;
  end if;
  is_break := is_break or coalesce(next.is_break, false);
  update public.online_poker_tournaments as held set
      status = case when is_break then 'break' when was_break then app.play_status(held) else status end,
      current_level = coalesce(next.level, current_level),
      -- The last level goes on until somebody has won.
      level_end_at = now() + next.duration * interval '1 second',
      deals_at = case when is_break then now() + next.duration * interval '1 second' end,
      small_blind = case when is_break then small_blind else coalesce(next.small_blind, small_blind) end,
      big_blind = case when is_break then big_blind else coalesce(next.big_blind, big_blind) end,
      ante = case when is_break then ante else coalesce(next.ante, ante) end
    where id = tournament.id returning * into tournament;
  update public.poker_tables set
      small_blind = tournament.small_blind, big_blind = tournament.big_blind, ante = tournament.ante
    where tournament_id = tournament.id;
  if was_break and not is_break then
    perform app.begin_round(tournament.id);
  end if;
  return tournament.current_level;
end $$;

-- Lets all tables deal again. Hand for hand they begin together: while one still plays, the others go on waiting.
create or replace function app.begin_round(target uuid) returns void
language sql set search_path = '' as $$
  with round as (
    update public.online_poker_tournaments set hand_round = hand_round + 1
      where id = target and not (is_hand_for_hand and exists (
        select from public.poker_tables where tournament_id = target and current_hand_id is not null))
      returning id)
  update public.poker_tables set status = 'playing' from round
    where tournament_id = round.id and closed_at is null
$$;

create or replace function public.advance_online_tournament_level(
  p_tournament_id uuid, p_key uuid default null, out level integer
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  if not app.is_admin() then
    perform app.refuse('Уровень меняет администратор');
  end if;
  select * into tournament from public.online_poker_tournaments
    where id = p_tournament_id and app.is_in_play(status) for update;
  if tournament.status = 'paused' then
    perform app.refuse('Турнир на паузе: сначала продолжите его');
  end if;
  if tournament.id is not null then
    level := case when app.is_repeated(p_key, tournament.id)
      then tournament.current_level else app.begin_next_level(tournament) end;
  end if;
end $$;

-- Places, bounties, prizes

-- Whoever went out in one hand, or in one round of hands that all tables play together, is ranked by what he had when
-- it was dealt; equal stacks draw lots for the place and share what it brings. While somebody may still buy himself
-- in, those after him wait, unless this is the end.
create or replace function app.place_busted(
  tournament public.online_poker_tournaments, is_end boolean default false
)
returns void
language plpgsql set search_path = '' as $$
declare
  hand text;
  out_at timestamptz;
  still_in integer;
  gone record;
begin
  loop
    select busted_in, busted_at into hand, out_at from public.online_poker_tournament_participants
      where tournament_id = tournament.id and status = 'playing' and busted_in is not null
      order by busted_at limit 1;
    exit when hand is null;
    perform from public.poker_tables where tournament_id = tournament.id order by id for no key update;
    exit when not is_end and (exists (
        select from public.online_poker_tournament_participants
        where tournament_id = tournament.id and status = 'playing' and busted_in = hand
          and greatest(busted_at, rebuy_until) > now())
      or hand like 'round %' and exists (
        select from public.poker_tables as held join public.poker_hands as other on other.id = current_hand_id
        where tournament_id = tournament.id and other.created_at < out_at and app.is_served(held)));
    select count(*) into still_in from public.online_poker_tournament_participants
      where tournament_id = tournament.id and status = 'playing' and busted_in is distinct from hand;
    for gone in
      update public.online_poker_tournament_participants as entry set
          status = 'eliminated', chips = 0, eliminated_at = least(busted_at, now()),
          finish_position = still_in + ranked.place, table_id = null, seat_number = null
        from (
          select id, player_id, row_number() over (order by busted_stack desc, gen_random_uuid()) as place
          from public.online_poker_tournament_participants
          where tournament_id = tournament.id and status = 'playing' and busted_in = hand) as ranked
        where entry.id = ranked.id
        returning entry.player_id, entry.eliminated_by, entry.bounty_value
    loop
      delete from public.poker_table_players as seat using public.poker_tables as held
        where held.id = seat.table_id and held.tournament_id = tournament.id and seat.player_id = gone.player_id;
      perform app.pay_bounty(tournament, gone.eliminated_by, gone.bounty_value);
    end loop;
    update public.poker_tables set updated_at = now() where tournament_id = tournament.id;
  end loop;
end $$;

create or replace function app.settle_online_busts(tournament public.online_poker_tournaments) returns void
language plpgsql set search_path = '' as $$
begin
  perform app.place_busted(tournament);
  if app.is_in_play(tournament.status) and (
      select count(*) from public.online_poker_tournament_participants
      where tournament_id = tournament.id and status = 'playing') = 1 then
    perform app.finish_online_tournament(tournament.id);
  end if;
end $$;

-- Of a progressive bounty half goes on the winner's own head. Where nobody has won it, since an administrator has sent
-- the player off, all play for it: it goes into the prize pool.
create or replace function app.pay_bounty(
  tournament public.online_poker_tournaments, hunter uuid, bounty integer, is_own boolean default false
)
returns void
language plpgsql set search_path = '' as $$
declare
  kept constant integer := case when tournament.tournament_format = 'pko' and not is_own then bounty / 2 else 0 end;
begin
  if hunter is null then
    update public.online_poker_tournaments set prize_pool = prize_pool + bounty where id = tournament.id;
    return;
  end if;
  update public.online_poker_tournament_participants set
      knockouts_count = knockouts_count + (not is_own)::integer,
      bounty_collected = bounty_collected + bounty - kept, bounty_value = bounty_value + kept
    where tournament_id = tournament.id and player_id = hunter;
  insert into public.diamond_transactions (player_id, amount, transaction_type, description)
    select hunter, bounty - kept, 'tournament_prize', 'Баунти: ' || tournament.name where bounty > kept;
end $$;

-- Whoever is out of chips can't buy himself in again any more. Everybody who is still in is placed by his chips; then
-- prizes and tickets are given, once.
create or replace function app.finish_online_tournament(target uuid) returns void
language plpgsql set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  pool integer;
begin
  select * into tournament from public.online_poker_tournaments where id = target;
  perform app.place_busted(tournament, true);
  update public.online_poker_tournaments
    set status = 'completed', finished_at = now(), level_end_at = null, deals_at = null
    where id = target and app.is_in_play(status) returning * into tournament;
  if tournament.id is null then
    return;
  end if;
  update public.online_poker_tournament_participants as entry set
      status = 'eliminated', finish_position = ranked.place, eliminated_at = now(), table_id = null,
      seat_number = null, busted_in = 'the end', busted_stack = chips
    from (
      select id, row_number() over (order by chips desc, gen_random_uuid()) as place from public.online_poker_tournament_participants as other
      where other.tournament_id = tournament.id and status = 'playing') as ranked
    where entry.id = ranked.id;
  delete from public.poker_table_players as seat using public.poker_tables as held
    where held.id = seat.table_id and held.tournament_id = tournament.id;
  update public.poker_tables as held set status = 'waiting', closed_at = coalesce(closed_at, now())
    where held.tournament_id = tournament.id;

  pool := greatest(tournament.prize_pool, tournament.guaranteed_prize_pool);
  update public.online_poker_tournament_payouts as payout set
      amount = floor(pool * percentage / 100)
        + case when position = 1 then pool - (
            select sum(floor(pool * other.percentage / 100)) from public.online_poker_tournament_payouts as other
            where other.tournament_id = tournament.id) else 0 end
    where payout.tournament_id = tournament.id;
  -- Whoever went out together with as much as others shares with them; odd diamonds go to the first of them.
  with brought as (
    select entry.id, entry.player_id, sum(amount) over same as total, count(*) over same as people,
      row_number() over (partition by busted_in, busted_stack order by finish_position) as turn
    from public.online_poker_tournament_participants as entry
    left join public.online_poker_tournament_payouts as payout
      on payout.tournament_id = tournament.id and position = finish_position
    where entry.tournament_id = tournament.id and status = 'eliminated'
    window same as (partition by busted_in, busted_stack)),
  won as (
    select id, player_id, (total / people + (turn <= total % people)::integer)::integer as prize
    from brought where total > 0),
  noted as (
    update public.online_poker_tournament_participants as entry set prize_amount = prize from won
      where entry.id = won.id)
  insert into public.diamond_transactions (player_id, amount, transaction_type, description)
    select player_id, prize, 'tournament_prize', 'Приз: ' || tournament.name from won where prize > 0
    order by player_id;
  update public.online_poker_tournament_payouts as payout set player_id = entry.player_id
    from public.online_poker_tournament_participants as entry
    where payout.tournament_id = tournament.id and entry.tournament_id = tournament.id
      and finish_position = position;
  -- Nobody has hunted those who were left: what lies on their heads is theirs.
  perform app.pay_bounty(tournament, entry.player_id, entry.bounty_value, true)
    from public.online_poker_tournament_participants as entry
    where entry.tournament_id = tournament.id and busted_in = 'the end' order by entry.player_id;
  perform app.issue_online_tickets(tournament, tournament.tickets_for_top, null);
  perform app.rate_online_prizes(tournament.id);
end $$;

-- A prize counts towards the rating, too.
create or replace function app.rate_online_prizes(tournament uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  paid constant uuid[] := array(
    select player_id from public.online_poker_tournament_participants
    where tournament_id = tournament and prize_amount > 0 and not app.is_bot(player_id));
begin
  perform from public.players where id = any (paid) order by id for no key update;
  perform app.recount_players(paid);
end $$;

-- Entries to live tournaments for the first places, if they haven't had them yet. Who shares a place with others has
-- the tickets of the places in the order of entering; what a bot would win nobody gets.
create or replace function app.issue_online_tickets(
  tournament public.online_poker_tournaments, places integer, entries integer[],
  out total_entries integer, out tickets_issued integer
)
language sql set search_path = '' as $$
  with issued as (
    insert into public.tournament_tickets (player_id, won_from_tournament_id, finish_position, entry_count, expires_at)
      select player_id, tournament.id, finish_position, entry_count, now() + interval '90 days'
      from (
        select player_id, finish_position,
          row_number() over (order by finish_position, registered_at) as number
        from public.online_poker_tournament_participants as entry
        where entry.tournament_id = tournament.id and finish_position is not null) as ranked
      join unnest(coalesce(entries, case places
        when 1 then array[1] when 2 then array[2, 1] when 4 then array[4, 3, 2, 1]
        when 5 then array[5, 4, 3, 2, 1] when 6 then array[5, 4, 3, 2, 1, 1] else array[3, 2, 1] end))
        with ordinality as shares (entry_count, place) on place = number
      where number <= places and entry_count > 0 and not app.is_bot(player_id) and not exists (
        select from public.tournament_tickets where won_from_tournament_id = tournament.id)
      returning entry_count)
  select coalesce(sum(entry_count), 0)::integer, count(*)::integer from issued
$$;

create or replace function public.issue_offline_tickets_for_winners(
  p_tournament_id uuid, p_top_positions integer, p_entries_per_position integer[],
  out total_entries integer, out tickets_issued integer
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  if not app.is_admin() then
    perform app.refuse('Билеты выдаёт администратор');
  end if;
  select * into tournament from public.online_poker_tournaments
    where id = p_tournament_id and status in ('completed', 'finished') for update;
  select issued.total_entries, issued.tickets_issued into total_entries, tickets_issued
    from app.issue_online_tickets(tournament, p_top_positions, p_entries_per_position) as issued;
end $$;

-- By hand. During a hand all of it waits, since the game server plays with the chips as they were dealt.

-- Does what administrators have asked for, wherever no hand is played.
create or replace function app.do_seat_orders(tournament public.online_poker_tournaments) returns void
language plpgsql set search_path = '' as $$
declare
  asked record;
  left_with bigint;
begin
  delete from public.online_seat_orders as orders where tournament_id = tournament.id and not exists (
    select from public.online_poker_tournament_participants
    where tournament_id = tournament.id and player_id = orders.player_id and status = 'playing');
  for asked in
    select orders.*, entry.id as entrant, entry.chips from public.online_seat_orders as orders
    join public.online_poker_tournament_participants as entry
      on entry.tournament_id = tournament.id and entry.player_id = orders.player_id and entry.status = 'playing'
    join public.poker_tables as held on held.id = entry.table_id
    where orders.tournament_id = tournament.id and (held.current_hand_id is null or not app.is_served(held))
    order by orders.created_at
  loop
    left_with := null;
    if asked.kind = 'move' then
      perform app.move_entrant(asked.entrant, asked.table_id, asked.seat_number);
    elsif asked.kind = 'stack' then
      left_with := greatest(0, case asked.operation
        when 'add' then asked.chips::bigint + asked.amount
        when 'remove' then asked.chips - asked.amount else asked.amount end);
      update public.online_poker_tournament_participants set chips = least(left_with, 1000000000)
        where id = asked.entrant;
    end if;
    -- Without chips nobody plays on.
    if asked.kind = 'out' or left_with = 0 then
      update public.online_poker_tournament_participants
        set busted_at = now(), busted_in = 'by hand ' || asked.id, busted_stack = asked.chips, rebuy_until = null
        where id = asked.entrant;
    end if;
    update public.poker_table_players as seat set stack = entry.chips
      from public.online_poker_tournament_participants as entry
      where entry.id = asked.entrant and seat.table_id = entry.table_id and seat.player_id = entry.player_id;
    update public.poker_tables set updated_at = now()
      where id = (select table_id from public.online_poker_tournament_participants where id = asked.entrant);
    delete from public.online_seat_orders where id = asked.id;
  end loop;
  if found then
    perform app.settle_online_busts(tournament);
  end if;
end $$;

-- Asks for it, and does it at once if nothing is in the way. Answers whether it waits.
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
  if not app.is_admin() then
    perform app.refuse('Места и стеки меняет администратор');
  end if;
  select * into held from public.online_poker_tournaments where id = tournament and app.is_in_play(status) for update;
  if app.is_repeated(change_key, player) then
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

-- Whoever is sent off takes the place that is next.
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

-- Puts the chips down at once; the next hand is dealt to him.
create or replace function public.process_online_tournament_rebuy(
  p_tournament_id uuid, p_player_id uuid, p_key uuid default null,
  out success boolean, out error text, out new_chips integer
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  entry public.online_poker_tournament_participants;
begin
  select * into tournament from public.online_poker_tournaments where id = p_tournament_id for update;
  select * into entry from public.online_poker_tournament_participants
    where tournament_id = tournament.id and player_id = p_player_id;
  new_chips := tournament.rebuy_chips;
  success := app.done_at(p_key, p_player_id) is not null;
  if success then
    return;
  end if;
  error := case
    when not app.plays_as(p_player_id) then 'Это не ваш игрок'
    when entry.id is null or entry.status <> 'playing' or entry.busted_in is null then 'Ребай сейчас недоступен'
    when entry.rebuy_until is null or entry.rebuy_until < now() then 'Время на ребай вышло'
    when tournament.is_ending then 'Турнир завершается'
    when tournament.rebuy_cost > 0 then app.move_diamonds(
      p_player_id, -tournament.rebuy_cost, 'tournament_entry', 'Ребай: ' || tournament.name) end;
  success := error is null;
  if not success then
    return;
  end if;
  perform app.is_repeated(p_key, p_player_id);
  update public.online_poker_tournament_participants set
      chips = new_chips, rebuys_count = rebuys_count + 1, busted_at = null, busted_in = null, busted_stack = null,
      rebuy_until = null, eliminated_by = null
    where id = entry.id;
  update public.poker_table_players set stack = new_chips
    where table_id = entry.table_id and player_id = p_player_id;
  update public.poker_tables set updated_at = now() where id = entry.table_id;
  update public.online_poker_tournaments set prize_pool = prize_pool + tournament.rebuy_cost
    where id = tournament.id;
end $$;

-- Tables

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
    -- Whoever wasn't there is not waited for again, and a used time bank doesn't fill up on the way.
    update public.poker_table_players set status = left_seat.status, notes = left_seat.notes
      where table_id = target and player_id = entry.player_id and left_seat.id is not null;
  end if;
end $$;

-- Between two hands of a table: closes it when the others have room for its players, otherwise sends the next to pay
-- the big blind to a table that is short of two.
create or replace function app.balance_from(held public.poker_tables) returns void
language plpgsql set search_path = '' as $$
declare
  entrant record;
  target uuid;
  is_closing boolean;
begin
  loop
    select count(*) > 1 and sum(people) <= (count(*) - 1) * held.max_players
        and (array_agg(id order by people, id))[1] = held.id
      into is_closing
      from app.tables_in_play(held.tournament_id);
    select id into target from app.tables_in_play(held.tournament_id)
      where id <> held.id and has_room
        and (is_closing or people + 1 < (
          select people from app.tables_in_play(held.tournament_id) where id = held.id))
      order by people, id limit 1;
    exit when target is null;
    select entry.id into entrant from public.online_poker_tournament_participants as entry
      where entry.table_id = held.id and entry.status = 'playing' and entry.busted_in is null
      order by (seat_number - 1 + held.max_players - coalesce((
        select big_blind_seat from public.poker_hands
        where table_id = held.id and big_blind_seat is not null order by created_at desc limit 1), 0))
          % held.max_players
      limit 1;
    exit when entrant.id is null;
    perform app.move_entrant(entrant.id, target);
  end loop;
end $$;

create or replace function app.tables_in_play(
  tournament uuid, out id uuid, out people bigint, out has_room boolean
)
returns setof record
language sql stable set search_path = '' as $$
  select held.id, count(*) filter (where stack > 0), count(*) < held.max_players
  from public.poker_tables as held join public.poker_table_players as seat on seat.table_id = held.id
  where held.tournament_id = tournament group by held.id having bool_or(stack > 0)
$$;

-- The tables even out by themselves, each after its hand: these only let those that rest do it now.
create or replace function public.balance_tournament_tables(p_tournament_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  held public.poker_tables;
begin
  if not app.is_admin() then
    perform app.refuse('Столы балансирует администратор');
  end if;
  perform from public.online_poker_tournaments where id = p_tournament_id for update;
  for held in
    select * from public.poker_tables where tournament_id = p_tournament_id and current_hand_id is null order by id
  loop
    perform app.balance_from(held);
  end loop;
end $$;

create or replace function public.consolidate_tournament_tables(p_tournament_id uuid) returns void
language sql security definer set search_path = '' as $$
  select public.balance_tournament_tables(p_tournament_id)
$$;

-- What a hand has changed for those who played it. Who has lost everything is told when the cards have been shown.
create or replace function app.note_online_hand(held public.poker_tables, hand uuid, result jsonb) returns void
language sql set search_path = '' as $$
  with played as (
    select * from jsonb_populate_recordset(null::public.poker_hand_players, result -> 'players')),
  out as (
    select player_id, stack_start, (
        select winner.player_id
        from jsonb_array_elements(result -> 'side_pots') with ordinality as pots (pot, number)
        join played as winner on winner.seat_number = (pot -> 'winners' ->> 0)::integer
        where pot -> 'seats' @> to_jsonb(played.seat_number) order by number desc limit 1) as hunter,
      now() + (result ->> 'shown_ms')::integer * interval '1 millisecond' as at
    from played where stack_end = 0)
  update public.online_poker_tournament_participants as entry set
      chips = played.stack_end, busted_at = out.at, busted_stack = out.stack_start, eliminated_by = out.hunter,
      busted_in = case when out.at is null then null when tournament.status = 'hand_for_hand'
        then 'round ' || tournament.hand_round else hand::text end,
      rebuy_until = case when tournament.rebuy_enabled and tournament.current_level <= tournament.rebuy_end_level
        then out.at + interval '30 seconds' end
    from played left join out using (player_id), public.online_poker_tournaments as tournament
    where tournament.id = held.tournament_id and entry.tournament_id = tournament.id
      and entry.player_id = played.player_id
$$;

create or replace function app.plays_hands(tournament uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (
    select from public.poker_tables as held
    where tournament_id = tournament and current_hand_id is not null and app.is_served(held))
$$;

-- Pausing, going on, ending, and dealing hand for hand. Answers why the tournament can't do that now. Hands in play
-- are played to their end: meanwhile a tournament that is to end rests, and going on takes it back.
create or replace function public.steer_online_tournament(
  p_tournament_id uuid, p_action text, out success boolean, out error text, out is_waiting boolean
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  status text;
begin
  select * into tournament from public.online_poker_tournaments where id = p_tournament_id for update;
  status := tournament.status;
  error := case
    when not app.is_admin() then 'Турниром управляет администратор'
    when not case p_action
      when 'pause' then app.is_in_play(status) and status <> 'paused'
      when 'resume' then status = 'paused'
      when 'end' then app.is_in_play(status)
      when 'hand_for_hand' then status = 'running'
      when 'hands_apart' then status = 'hand_for_hand'
      when 'deal' then status = 'hand_for_hand' end then 'Сейчас это невозможно'
    when p_action = 'hand_for_hand' and (select count(*) from app.tables_in_play(tournament.id)) < 2
      then 'Стол один: ждать некого'
    when p_action = 'deal' and exists (
      select from public.poker_tables where tournament_id = tournament.id and current_hand_id is not null)
      then 'Ещё идут раздачи: подождите, пока они закончатся' end;
  success := error is null;
  is_waiting := success and p_action = 'end' and app.plays_hands(tournament.id);
  if is_waiting then
    update public.online_poker_tournaments set is_ending = true where id = tournament.id;
    p_action := 'pause';
  end if;
  if not success or is_waiting and status = 'paused' then
    return;
  end if;
  tournament.is_hand_for_hand := case p_action
    when 'hand_for_hand' then true when 'hands_apart' then false else tournament.is_hand_for_hand end;
  update public.online_poker_tournaments as changed set
      is_ending = is_waiting,
      is_hand_for_hand = tournament.is_hand_for_hand,
      status = case
        when p_action = 'pause' then 'paused'
        when p_action = 'resume' and paused_status = 'break' then 'break'
        when p_action = 'end' then changed.status
        else app.play_status(tournament) end,
      paused_status = case when p_action = 'pause' then changed.status end,
      seconds_left = case when p_action = 'pause' then extract(epoch from level_end_at - now()) end,
      level_end_at = case when p_action = 'resume' then now() + seconds_left * interval '1 second'
        else level_end_at end,
      -- A break that was paused lasts as long as it would have.
      deals_at = case when p_action = 'pause' and changed.status <> 'break' then null
        when p_action = 'resume' and deals_at is not null then now() + seconds_left * interval '1 second'
        else deals_at end
    where id = tournament.id;
  if p_action in ('resume', 'hands_apart', 'deal') then
    perform app.begin_round(tournament.id);
  elsif p_action = 'end' then
    perform app.finish_online_tournament(tournament.id);
  end if;
end $$;

-- By the clock, for the game server: starts, levels, places. An outage of all game servers stops the levels, too.
create table if not exists app.poker_tended (at timestamptz not null);
grant select, insert, update on app.poker_tended to service_role;

create or replace function app.tend_online_tournaments() returns void
language plpgsql set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  outage interval;
begin
  select now() - at into outage from app.poker_tended;
  if found then
    update app.poker_tended set at = now();
  else
    insert into app.poker_tended values (now());
  end if;
  if outage > interval '10 seconds' then
    update public.online_poker_tournaments set
        level_end_at = level_end_at + outage, deals_at = deals_at + outage
      where app.is_in_play(status) and status <> 'paused';
    update public.online_poker_tournament_participants set rebuy_until = rebuy_until + outage
      where status = 'playing' and rebuy_until > now() - outage;
  end if;
  for tournament in
    select * from public.online_poker_tournaments
    where app.is_in_play(status)
      or status = 'registration' and auto_start and coalesce(scheduled_start_at, now()) <= now()
    for update skip locked
  loop
    if tournament.status = 'registration' then
      if app.entrants_of(tournament.id) >= greatest(tournament.min_players, 2) then
        perform public.start_online_tournament_with_seating(tournament.id);
      end if;
    else
      if tournament.status <> 'paused' and tournament.level_end_at <= now() then
        perform app.begin_next_level(tournament);
        select * into tournament from public.online_poker_tournaments where id = tournament.id;
      end if;
      perform app.do_seat_orders(tournament);
      perform app.settle_online_busts(tournament);
      if tournament.is_ending and not app.plays_hands(tournament.id) then
        perform app.finish_online_tournament(tournament.id);
      end if;
      update public.online_poker_tournaments as held
        set status = app.play_status(held), is_hand_for_hand = app.play_status(held) = 'hand_for_hand'
        where id = tournament.id and status in ('running', 'hand_for_hand', 'final_table')
          and status <> app.play_status(held);
      if found then
        perform app.begin_round(tournament.id);
      end if;
      update public.poker_tables as held set closed_at = now()
        where tournament_id = tournament.id and closed_at is null and not exists (
          select from public.poker_table_players where table_id = held.id);
    end if;
  end loop;
end $$;

call app.offer_to('authenticated',
  'public.enter_online_tournament(uuid, uuid)',
  'public.leave_online_tournament(uuid, uuid)',
  'public.late_register_tournament_player(uuid, uuid)',
  'public.get_player_tournament_table(uuid, uuid)',
  'public.process_online_tournament_rebuy(uuid, uuid, uuid)',
  'public.start_online_tournament_with_seating(uuid)',
  'public.advance_online_tournament_level(uuid, uuid)',
  'public.eliminate_online_tournament_player(uuid, uuid)',
  'public.move_online_player(uuid, uuid, uuid, integer)',
  'public.change_online_stack(uuid, uuid, text, integer, uuid)',
  'public.issue_offline_tickets_for_winners(uuid, integer, integer[])',
  'public.balance_tournament_tables(uuid)',
  'public.consolidate_tournament_tables(uuid)',
  'public.steer_online_tournament(uuid, text)');

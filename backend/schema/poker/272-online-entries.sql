-- Who enters an online tournament, what he pays, and how it begins. Whoever changes an online tournament locks its record
-- first, then its tables, then entries, seats and wallets.

set local check_function_bodies = off;

-- In play, which also means between two hands or two levels.
create or replace function app.is_in_play(status text) returns boolean
language sql immutable as $$
  select status in ('running', 'late_registration', 'break', 'paused', 'hand_for_hand', 'final_table')
$$;

create or replace function app.takes_late_entries(tournament public.online_poker_tournaments) returns boolean
language sql immutable as $$
  select app.is_in_play(tournament.status) and tournament.late_registration_enabled
    and not tournament.is_entry_closed and tournament.current_level <= tournament.late_registration_level
$$;

-- In formats with bounties half of the entry fee is the bounty on the player.
create or replace function app.bounty_of(tournament public.online_poker_tournaments) returns integer
language sql immutable as $$
  select case when tournament.tournament_format in ('pko', 'knockout', 'bounty') then tournament.buy_in / 2 else 0 end
$$;

create or replace function app.entrants_of(tournament uuid) returns integer
language sql stable set search_path = '' as $$
  select count(*)::integer from public.online_poker_tournament_participants
  where tournament_id = tournament and status <> 'cancelled'
$$;

-- Whether the caller may play with this player and has entered him.
create or replace function app.plays_in(tournament uuid, player uuid) returns boolean
language sql stable set search_path = '' as $$
  select app.plays_as(player) and exists (
    select from public.online_poker_tournament_participants where tournament_id = tournament and player_id = player)
$$;

-- Pays the entry fee into the prize pool and the player's bounty, and enters him. Answers why not.
create or replace function app.pay_online_entry(tournament public.online_poker_tournaments, player uuid)
returns text
language plpgsql set search_path = '' as $$
declare
  refusal text;
begin
  -- What the house gives, one person gets once.
  perform app.insist_on_email(player, 'Билеты и призы от клуба — по одному на человека.')
    where tournament.guaranteed_prize_pool > 0 or tournament.tickets_for_top > 0;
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

-- Whether people have entered, or bots.
create or replace function app.has_entrants(tournament uuid, are_bots boolean) returns boolean
language sql stable set search_path = '' as $$
  select exists (
    select from public.online_poker_tournament_participants join public.players as player on player.id = player_id
    where tournament_id = tournament and status <> 'cancelled' and (bot_kind is not null) = are_bots)
$$;

-- The kinds of bots that people don't play against there. Where nothing but tickets is won the house may play along; test players
-- may not: they take places, and sit idle.
create or replace function app.kept_apart(tournament public.online_poker_tournaments) returns text[]
language sql immutable as $$
  select case
    when tournament.buy_in > 0 or tournament.guaranteed_prize_pool > 0 or tournament.rebuy_enabled
      then array['online', 'cash']
    when tournament.tickets_for_top > 0 then array['online']
    else '{}' end
$$;

-- Bots try it out, so people may not enter.
create or replace function public.is_tried_out(tournament public.online_poker_tournaments) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.online_poker_tournament_participants join public.players as player on player.id = player_id
    where tournament_id = tournament.id and status <> 'cancelled' and bot_kind = any (app.kept_apart(tournament)))
$$;

-- Whether somebody who is out may still buy himself in again.
create or replace function app.awaits_rebuy(tournament public.online_poker_tournaments) returns boolean
language sql stable set search_path = '' as $$
  select exists (
    select from public.online_poker_tournament_participants
    where tournament_id = tournament.id and status = 'playing' and busted_in is not null
      and rebuy_until > coalesce(tournament.paused_at, now()))
$$;

-- Why a player can't enter, before the start or late.
create or replace function app.bars_online_entry(
  tournament public.online_poker_tournaments, player uuid, is_late boolean
)
returns text
language sql stable set search_path = '' as $$
  select case
    when not app.plays_as(player) then 'Это не ваш игрок'
    when tournament.id is null then 'Турнир не найден'
    when app.entrants_of(tournament.id) >= tournament.max_players then 'Свободных мест нет'
    when exists (
      select from public.online_poker_tournament_participants
      where tournament_id = tournament.id and player_id = player and status <> 'cancelled')
      then 'Вы уже записаны'
    when app.has_entrants(tournament.id, false) and exists (
      select from public.players where id = player and bot_kind = any (app.kept_apart(tournament)))
      then 'В турнир уже записаны люди'
    when not app.is_bot(player) and public.is_tried_out(tournament) then 'Турнир проверяется: запись закрыта'
    else coalesce(app.bars_banned(player), case
      when not is_late and (tournament.status <> 'registration' or tournament.registration_end < now())
        then 'Регистрация закрыта'
      when is_late and (tournament.is_ending or not app.takes_late_entries(tournament) or app.is_in_money(tournament))
        then case when not tournament.is_ending and app.takes_late_entries(tournament) and app.awaits_rebuy(tournament)
          then 'Выбывший решает о ребае. Если он вернётся, поздняя регистрация откроется'
          else 'Поздняя регистрация закрыта' end end) end
$$;

-- Answers why not; nothing where it is sent once more, as the answer was lost, and he is in.
create or replace function app.enter_online(target uuid, player uuid, is_late boolean, change_key uuid) returns text
language plpgsql set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  refusal text;
begin
  select * into tournament from public.online_poker_tournaments where id = target;
  refusal := app.bars_online_entry(tournament, player, is_late);
  if refusal is null then
    select * into tournament from public.online_poker_tournaments where id = target for no key update;
    refusal := coalesce(
      app.bars_online_entry(tournament, player, is_late), app.pay_online_entry(tournament, player));
    if refusal is null then
      perform app.note_change('online entry', change_key, player);
    end if;
  end if;
  return case when app.done_at('online entry', change_key, player) is null or not exists (
    select from public.online_poker_tournament_participants
    where tournament_id = target and player_id = player and status <> 'cancelled') then refusal end;
end $$;

create or replace function public.enter_online_tournament(
  p_tournament_id uuid, p_player_id uuid, p_key uuid default null, out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
begin
  error := app.enter_online(p_tournament_id, p_player_id, false, p_key);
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
  select * into tournament from public.online_poker_tournaments
    where id = p_tournament_id and app.plays_in(p_tournament_id, p_player_id) for no key update;
  error := case
    when not app.plays_as(p_player_id) then 'Это не ваш игрок'
    when tournament.status = 'cancelled' then 'Турнир отменён'
    when tournament.status <> 'registration' then 'Турнир уже начался' end;
  if error is null then
    perform app.refund_online_entries(tournament, p_player_id);
  end if;
  success := error is null;
end $$;

-- Players are told where others have done it, and `why` where the tournament goes on without them.
create or replace function app.refund_online_entries(
  tournament public.online_poker_tournaments, player uuid default null, is_told boolean default false, why text default null
)
returns void
language plpgsql set search_path = '' as $$
declare
  returned bigint;
begin
  with gone as (
    update public.online_poker_tournament_participants set status = 'cancelled', bounty_value = 0
      where tournament_id = tournament.id and status = 'registered' and (player is null or player_id = player)
      returning player_id),
  told as (
    insert into public.online_cancellations (player_id, tournament_id, name, buy_in, reason)
      select player_id, tournament.id, tournament.name, tournament.buy_in, why from gone
      where is_told and not app.is_bot(player_id)),
  -- Test players enter for nothing.
  payers as (select player_id from gone join public.players on id = player_id where bot_kind is distinct from 'online'),
  paid as (
    insert into public.diamond_transactions (player_id, amount, transaction_type, description)
      select player_id, tournament.buy_in, 'refund', 'Возврат взноса: ' || tournament.name from payers
      where tournament.buy_in > 0 order by player_id)
  select count(*) into returned from payers;
  update public.online_poker_tournaments
    set prize_pool = prize_pool - returned * (tournament.buy_in - app.bounty_of(tournament))
    where id = tournament.id;
end $$;

-- When a tournament that has not begun is called off: nobody waits for it any longer. Where an administrator starts it himself,
-- he has the whole evening. Empty where no start is planned.
create or replace function public.latest_start(tournament public.online_poker_tournaments) returns timestamptz
language sql stable set search_path = '' as $$
  select greatest(tournament.scheduled_start_at, tournament.created_at)
      + case when tournament.auto_start then interval '1 hour' else interval '12 hours' end
    where tournament.scheduled_start_at is not null
$$;

-- Gives entries back, with a word, where others were waited for too long: all of them where a start was planned, and else those
-- of whoever entered more than an hour ago, if the tournament begins by itself as soon as it is full.
create or replace function app.end_waiting() returns void
language plpgsql set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  for tournament in
    select * from public.online_poker_tournaments as held
    where status = 'registration' and (public.latest_start(held) < now() or auto_start and scheduled_start_at is null)
    order by id for no key update skip locked
  loop
    if tournament.scheduled_start_at is not null then
      perform app.refund_online_entries(tournament, is_told => true, why => case
        when app.entrants_of(tournament.id) < greatest(tournament.min_players, 2) then 'Игроки не набрались, турнир не состоится'
        else 'Турнир не начался вовремя и не состоится' end);
      update public.online_poker_tournaments set status = 'cancelled', finished_at = now() where id = tournament.id;
    else
      perform app.refund_online_entries(tournament, player_id, true, 'За час игроки не набрались. Можно записаться снова')
        from public.online_poker_tournament_participants
        where tournament_id = tournament.id and status = 'registered' and registered_at < now() - interval '1 hour'
          and not app.is_bot(player_id)
        order by player_id;
    end if;
  end loop;
end $$;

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
  -- It was to begin after their ban.
  barred uuid[];
begin
  select * into tournament from public.online_poker_tournaments
    where id = p_tournament_id and app.is_admin() for no key update;
  select * into first_level from public.online_poker_tournament_levels
    where tournament_id = tournament.id and not is_break order by level limit 1;
  barred := array(
    select player_id from public.online_poker_tournament_participants
    where tournament_id = tournament.id and status = 'registered' and app.bars_banned(player_id) is not null
    order by player_id);
  total_participants := app.entrants_of(tournament.id) - cardinality(barred);
  error := case
    when not app.is_admin() then 'Турнир запускает администратор'
    when tournament.id is null then 'Турнир не найден'
    when tournament.status = 'cancelled' then 'Турнир отменён'
    when tournament.status <> 'registration' then 'Турнир уже запущен'
    when total_participants < greatest(tournament.min_players, 2)
      then 'Минимум ' || greatest(tournament.min_players, 2) || ' участников'
    when first_level.id is null then 'У турнира нет структуры блайндов' end;
  success := error is null;
  if not success then
    return;
  end if;
  perform app.refund_online_entries(tournament, player, true, app.bars_banned(player)) from unnest(barred) as player;
  update public.online_poker_tournaments set
      status = 'running', started_at = now(), deals_at = app.play_now() + interval '15 seconds',
      -- Bots win nothing from the house.
      guaranteed_prize_pool = case when app.has_entrants(id, false) then guaranteed_prize_pool else 0 end,
      current_level = first_level.level, small_blind = first_level.small_blind,
      big_blind = first_level.big_blind, ante = first_level.ante,
      level_end_at = app.play_now() + (first_level.duration + 15) * interval '1 second'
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

-- Seats a late player at the table with the fewest players, with a full stack. Those who are out already move down by a
-- place.
create or replace function public.late_register_tournament_player(
  p_tournament_id uuid, p_player_id uuid, p_key uuid default null,
  out success boolean, out error text, out table_id uuid, out table_name text, out seat_number integer
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  target uuid;
  place integer;
begin
  error := app.enter_online(p_tournament_id, p_player_id, true, p_key);
  success := error is null;
  if not success then
    return;
  end if;
  select held.id, held.name, entry.seat_number into table_id, table_name, seat_number
    from public.online_poker_tournament_participants as entry join public.poker_tables as held on held.id = entry.table_id
    where entry.tournament_id = p_tournament_id and player_id = p_player_id;
  select * into tournament from public.online_poker_tournaments where id = p_tournament_id;
  -- Sent once more: he has his seat since the first try, or has lost it again by now.
  if not app.is_in_play(tournament.status) or not exists (
    select from public.online_poker_tournament_participants as entry
    where entry.tournament_id = tournament.id and player_id = p_player_id and entry.status = 'registered')
  then
    return;
  end if;
  update public.online_poker_tournament_participants as entry set finish_position = entry.finish_position + 1
    where entry.tournament_id = tournament.id and entry.status = 'eliminated';
  select id into target from app.tables_in_play(tournament.id) where has_room order by taken limit 1;
  target := coalesce(target, app.add_online_table(tournament));
  place := app.free_seat(target);
  perform app.seat_entrant(entry.id, target, place)
    from public.online_poker_tournament_participants as entry
    where entry.tournament_id = tournament.id and entry.player_id = p_player_id;
  -- He is on his way from the lobby, and has his usual time until then.
  update public.poker_table_players as seat set notes = notes || '{"hasCome": true}'
    where seat.table_id = target and player_id = p_player_id;
  perform app.set_online_payouts(tournament.id);
  select id, name, place into table_id, table_name, seat_number from public.poker_tables where id = target;
end $$;

create or replace function public.get_player_tournament_table(
  p_tournament_id uuid, p_player_id uuid,
  out success boolean, out error text, out table_assigned boolean, out table_id uuid, out table_name text,
  out seat_number integer, out chips bigint, out finish_position integer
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

-- Whether a player has his table open, on whatever device, or had until he was out.
create or replace function public.is_there(entry public.online_poker_tournament_participants) returns boolean
language sql stable security definer set search_path = '' as $$
  select entry.was_there or exists (
    select from public.poker_table_players as seat
    where seat.table_id = entry.table_id and seat.player_id = entry.player_id and notes ? 'isHere')
$$;

call app.offer_to('anon',
  'public.is_tried_out(public.online_poker_tournaments)',
  'public.latest_start(public.online_poker_tournaments)');
call app.offer_to('authenticated',
  'public.is_there(public.online_poker_tournament_participants)',
  'public.enter_online_tournament(uuid, uuid, uuid)',
  'public.leave_online_tournament(uuid, uuid)',
  'public.late_register_tournament_player(uuid, uuid, uuid)',
  'public.get_player_tournament_table(uuid, uuid)',
  'public.start_online_tournament_with_seating(uuid)');

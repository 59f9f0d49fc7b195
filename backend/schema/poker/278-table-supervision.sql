-- What administrators do about tables and those who sit there. Money and seats move by the procedures that players use, and
-- whoever is in the middle of a hand ends it first.

set local check_function_bodies = off;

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

-- Entries that somebody who is barred until then can't use: whatever has no planned start may begin at any time.
create or replace function app.entries_until(player uuid, until timestamptz) returns setof uuid
language sql stable set search_path = '' as $$
  select tournament.id from public.online_poker_tournaments as tournament
  join public.online_poker_tournament_participants as entry on tournament_id = tournament.id
  where player_id = player and entry.status = 'registered' and tournament.status = 'registration'
    and coalesce(scheduled_start_at, now()) < coalesce(until, 'infinity')
$$;

-- What a ban until then takes from a player, for the question before it: 'tournament' for one that he plays and that ends for
-- him, 'entry' for one that he gets back, 'table' for a cash table. `chips` is what he has there.
create or replace function public.find_play_ended_by_ban(p_player_id uuid, p_expires_at timestamptz default null)
returns table (kind text, name text, starts_at timestamptz, chips bigint)
language plpgsql stable security definer set search_path = '' as $$
begin
  perform app.need_admin();
  return query
    select case when held.tournament_id is null then 'table' else 'tournament' end,
      coalesce(tournament.name, held.name), null::timestamptz, public.shown_stack(seat)
    from public.poker_table_players as seat join public.poker_tables as held on held.id = seat.table_id
    left join public.online_poker_tournaments as tournament on tournament.id = held.tournament_id
    where seat.player_id = p_player_id
    union all
    select 'entry', tournament.name, scheduled_start_at, null
    from public.online_poker_tournaments as tournament
    where tournament.id in (select app.entries_until(p_player_id, p_expires_at))
    order by 1 desc, 3, 2;
end $$;

-- Gives a barred player back what he has entered and can't play.
create or replace function app.refund_barred(player uuid) returns void
language plpgsql set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  for tournament in
    select * from public.online_poker_tournaments where id in (
      select app.entries_until(player, expires_at) from public.poker_bans
      where player_id = player and coalesce(expires_at, 'infinity') > now())
    order by id for no key update
  loop
    perform app.refund_online_entries(tournament, player, true, app.bars_banned(player));
  end loop;
end $$;

-- Bans a player from all online tables and tournaments at once. Answers whether he still has to finish a hand.
create or replace function public.ban_poker_player(
  p_player_id uuid, p_reason text, p_expires_at timestamptz default null, out error text, out is_waiting boolean
)
language plpgsql security definer set search_path = '' as $$
declare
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
  perform app.refund_barred(p_player_id);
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

-- Figures of tables and hands for the console. `p_since` is the beginning of the reader's day.
create or replace function public.get_poker_totals(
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

call app.offer_to('authenticated',
  'public.remove_poker_player(uuid, uuid)',
  'public.delete_poker_table(uuid)',
  'public.cleanup_stuck_poker_hands()',
  'public.find_play_ended_by_ban(uuid, timestamptz)',
  'public.ban_poker_player(uuid, text, timestamptz)',
  'public.get_poker_totals(timestamptz)');

-- The course of online tournaments: levels, breaks, pauses, hands that all tables play together, and the end.

set local check_function_bodies = off;

-- When game servers last saw to the tournaments. Their clocks stand still while none runs.
create table if not exists app.poker_tended (at timestamptz not null);
grant select, insert, update on app.poker_tended to service_role;

create or replace function app.play_now() returns timestamptz
language sql stable set search_path = '' as $$
  select coalesce((select at from app.poker_tended where at < now() - interval '10 seconds'), now())
$$;

-- The status of a tournament while hands are dealt. 'hand_for_hand' needs several tables.
create or replace function app.play_status(tournament public.online_poker_tournaments) returns text
language sql stable set search_path = '' as $$
  select case
    when count(*) > 1 then case when tournament.is_hand_for_hand then 'hand_for_hand' else 'running' end
    when app.takes_late_entries(tournament) then 'running'
    when (select count(*) from public.poker_tables where tournament_id = tournament.id) > 1 then 'final_table'
    else 'running' end
  from app.tables_in_play(tournament.id)
$$;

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
      level_end_at = app.play_now() + next.duration * interval '1 second',
      deals_at = case when is_break then app.play_now() + next.duration * interval '1 second' end,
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

-- Whether a tournament that is played hand for hand has nothing left to wait for: everybody has seen how the last hand ended.
create or replace function app.awaits_round(target uuid) returns boolean
language sql stable set search_path = '' as $$
  select status = 'hand_for_hand' and not app.plays_hands(id) and (
    select bool_and(held.status = 'waiting')
    from app.tables_in_play(target) as own join public.poker_tables as held using (id) where people > 1)
  from public.online_poker_tournaments where id = target
$$;

-- `p_seen` is the level that the caller wants to end: it may have ended by itself, or by somebody else.
create or replace function public.advance_online_tournament_level(
  p_tournament_id uuid, p_key uuid default null, p_seen integer default null, out level integer
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  perform app.need_admin('Уровень меняет администратор');
  select * into tournament from public.online_poker_tournaments
    where id = p_tournament_id and app.is_in_play(status) for no key update;
  if tournament.status = 'paused' then
    perform app.refuse('Турнир на паузе: сначала продолжите его');
  end if;
  if tournament.id is null then
    return;
  elsif not app.note_change('next level', p_key, tournament.id) then
    level := tournament.current_level;
  elsif tournament.current_level <> p_seen then
    raise exception 'Уже идёт уровень %', tournament.current_level using errcode = 'PT409';
  else
    level := app.begin_next_level(tournament);
  end if;
end $$;

create or replace function app.plays_hands(tournament uuid) returns boolean
language sql stable set search_path = '' as $$
  select exists (select from public.poker_tables as held where tournament_id = tournament and app.plays_hand(held))
$$;

-- Why a tournament can't be steered this way now.
create or replace function app.steering_refusal(tournament public.online_poker_tournaments, action text) returns text
language sql stable set search_path = '' as $$
  select case
    when not app.is_admin() then 'Турниром управляет администратор'
    when not coalesce(case action
      when 'pause' then app.is_in_play(tournament.status) and tournament.status <> 'paused'
      when 'resume' then tournament.status = 'paused'
      when 'end' then app.is_in_play(tournament.status)
      when 'hand_for_hand' then tournament.status = 'running'
      when 'hands_apart' then tournament.status = 'hand_for_hand'
      when 'deal' then tournament.status = 'hand_for_hand' end, false) then 'Сейчас это невозможно'
    when action = 'hand_for_hand' and (select count(*) from app.tables_in_play(tournament.id)) < 2
      then 'Стол один: ждать некого'
    when action = 'deal' and exists (
      select from public.poker_tables where tournament_id = tournament.id and current_hand_id is not null)
      then 'Ещё идут раздачи: подождите, пока они закончатся' end
$$;

-- Hands in play are finished all the same. A break that is paused lasts as long as it would have.
create or replace function app.pause_online_tournament(target uuid) returns void
language sql set search_path = '' as $$
  update public.online_poker_tournaments set
      status = 'paused', paused_status = status, paused_at = now(),
      seconds_left = extract(epoch from level_end_at - app.play_now()),
      deals_at = case when status = 'break' then deals_at end
    where id = target;
  -- Tables that rest say so.
  update public.poker_tables set updated_at = now() where tournament_id = target and closed_at is null;
$$;

-- Goes on with what was left of the level and of each offer to rebuy. Where nobody has played for ten minutes all are called
-- back, and have as much time to come as before the first hand.
create or replace function app.resume_online_tournament(tournament public.online_poker_tournaments) returns void
language plpgsql set search_path = '' as $$
declare
  time_to_come constant interval := case when now() - interval '10 minutes' > greatest(tournament.started_at, (
      select max(completed_at) from public.poker_hands join public.poker_tables as held on held.id = table_id
      where tournament_id = tournament.id and not is_void))
    then '15 seconds' else '0' end;
begin
  update public.online_poker_tournaments set
      status = case when paused_status = 'break' then 'break' else app.play_status(tournament) end,
      is_ending = false, paused_status = null, paused_at = null, seconds_left = null,
      level_end_at = app.play_now() + seconds_left * interval '1 second' + time_to_come,
      deals_at = case
        when deals_at is not null then app.play_now() + seconds_left * interval '1 second' + time_to_come
        when time_to_come > '0' then app.play_now() + time_to_come end
    where id = tournament.id;
  update public.online_poker_tournament_participants
    set rebuy_until = rebuy_until + (now() - greatest(busted_at, tournament.paused_at)) + time_to_come
    where tournament_id = tournament.id and busted_at < now() and rebuy_until > tournament.paused_at;
  update public.online_poker_tournament_participants set called_back_at = now()
    where tournament_id = tournament.id and status = 'playing' and time_to_come > '0';
  perform app.begin_round(tournament.id);
end $$;

create or replace function app.play_hand_for_hand(tournament public.online_poker_tournaments, is_on boolean) returns void
language plpgsql set search_path = '' as $$
begin
  tournament.is_hand_for_hand := is_on;
  update public.online_poker_tournaments set is_hand_for_hand = is_on, status = app.play_status(tournament)
    where id = tournament.id;
end $$;

-- Hands in play are finished first: until then the tournament is paused. Answers whether it waits for them.
create or replace function app.end_online_tournament(tournament public.online_poker_tournaments) returns boolean
language plpgsql set search_path = '' as $$
begin
  update public.online_poker_tournaments set is_ending = true where id = tournament.id;
  if not app.plays_hands(tournament.id) then
    perform app.finish_online_tournament(tournament.id);
    return false;
  end if;
  if tournament.status <> 'paused' then
    perform app.pause_online_tournament(tournament.id);
  end if;
  return true;
end $$;

-- Pauses a tournament, goes on, ends it, or changes to hand for hand and back. Answers why that isn't possible now. While an
-- end waits for hands in play, 'resume' takes it back.
create or replace function public.steer_online_tournament(
  p_tournament_id uuid, p_action text, out success boolean, out error text, out is_waiting boolean
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  select * into tournament from public.online_poker_tournaments
    where id = p_tournament_id and app.is_admin() for no key update;
  error := app.steering_refusal(tournament, p_action);
  success := error is null;
  is_waiting := false;
  if not success then
    return;
  end if;
  case p_action
    when 'pause' then perform app.pause_online_tournament(tournament.id);
    when 'resume' then perform app.resume_online_tournament(tournament);
    when 'end' then is_waiting := app.end_online_tournament(tournament);
    when 'hand_for_hand' then perform app.play_hand_for_hand(tournament, true);
    when 'hands_apart' then
      perform app.play_hand_for_hand(tournament, false);
      perform app.begin_round(tournament.id);
    when 'deal' then perform app.begin_round(tournament.id);
  end case;
end $$;

-- Called by the game servers every second: starts tournaments and levels and gives places, as their time comes.
create or replace function app.tend_online_tournaments() returns void
language plpgsql set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  outage interval;
begin
  -- Several begin at once after an outage: it is counted by one of them.
  select now() - at into outage from app.poker_tended for update;
  if found then
    update app.poker_tended set at = now();
  else
    insert into app.poker_tended values (now());
  end if;
  if outage > interval '10 seconds' then
    update public.online_poker_tournaments set
        level_end_at = level_end_at + outage, deals_at = deals_at + outage
      where app.is_in_play(status) and status <> 'paused';
    update public.online_poker_tournament_participants as entry set rebuy_until = rebuy_until + outage
      from public.online_poker_tournaments as held
      where held.id = entry.tournament_id and held.paused_at is null
        and entry.status = 'playing' and rebuy_until > now() - outage;
  end if;
  -- After so long nobody sits there any more: an administrator says when play goes on.
  if outage > interval '1 hour' then
    perform app.pause_online_tournament(id) from public.online_poker_tournaments
      where app.is_in_play(status) and status <> 'paused';
    update public.poker_table_players set notes = notes - 'isHere' where notes ? 'isHere';
  end if;
  -- Who fills a tournament in its last second plays it, but after an outage nobody waits there.
  if outage is null or outage > interval '1 minute' then
    perform app.end_waiting();
  end if;
  for tournament in
    select * from public.online_poker_tournaments
    where app.is_in_play(status)
      or status = 'registration' and auto_start and coalesce(scheduled_start_at, now()) <= now()
    for no key update skip locked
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
      update public.online_poker_tournaments as held set is_in_money = not is_in_money
        where id = tournament.id and is_in_money <> coalesce(app.is_in_money(held), false);
      if tournament.is_ending and not app.plays_hands(tournament.id) then
        perform app.finish_online_tournament(tournament.id);
      end if;
      update public.online_poker_tournaments as held
        set status = app.play_status(held), is_hand_for_hand = app.play_status(held) = 'hand_for_hand'
        where id = tournament.id and status in ('running', 'hand_for_hand', 'final_table')
          and status <> app.play_status(held);
      if found or app.awaits_round(tournament.id) then
        perform app.begin_round(tournament.id);
      end if;
      update public.poker_tables as held set closed_at = now()
        where tournament_id = tournament.id and closed_at is null and not exists (
          select from public.poker_table_players where table_id = held.id);
    end if;
  end loop;
  perform app.end_waiting();
end $$;

call app.offer_to('authenticated',
  'public.advance_online_tournament_level(uuid, uuid, integer)',
  'public.steer_online_tournament(uuid, text)');

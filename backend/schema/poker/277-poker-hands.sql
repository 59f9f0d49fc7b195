-- How a hand begins, how it stands, and how its result is stored.

set local check_function_bodies = off;

-- Whether the next hand may begin. A new cash table begins by itself; one that has dealt before and waits was paused.
create or replace function app.may_deal(held public.poker_tables) returns boolean
language sql stable set search_path = '' as $$
  select case when held.closed_at is not null then false when held.table_type = 'cash'
    then held.status in ('playing', 'active') or held.status = 'waiting' and held.auto_start_enabled
      and not exists (select from public.poker_hands where table_id = held.id)
    else held.status in ('playing', 'active') and exists (
      select from public.online_poker_tournaments as tournament
      where id = held.tournament_id and coalesce(deals_at, now()) <= now()
        and tournament.status in ('running', 'late_registration', 'hand_for_hand', 'final_table')) end
$$;

-- A player's chips as those at his table see them: not before the cards that he has won or lost them with.
create or replace function public.shown_stack(seat public.poker_table_players) returns bigint
language sql stable security definer set search_path = '' as $$
  select coalesce((
    select stack_start from app.hand_ends as ended join public.poker_hand_players as own using (hand_id)
    where ended.table_id = seat.table_id and seen_at > now() and own.player_id = seat.player_id), seat.stack)
$$;
call app.offer_to('authenticated', 'public.shown_stack(public.poker_table_players)');

-- Carries out what has waited for the end of the last hand and begins the next, if enough players are there. Answers the
-- table, or null to a game server that no longer has it.
create or replace function public.open_poker_hand(p_server_id uuid, p_table_id uuid) returns jsonb
language plpgsql set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  held public.poker_tables;
  hand uuid;
begin
  select * into tournament from public.online_poker_tournaments
    where id = (select tournament_id from public.poker_tables where id = p_table_id) for no key update;
  if found then
    perform app.follow_hands(tournament.id, array[p_table_id]);
    perform app.do_seat_orders(tournament);
  end if;
  select * into held from public.poker_tables where id = p_table_id and server_id = p_server_id
    for no key update;
  if held.id is null then
    return null;
  end if;
  delete from app.hand_ends where table_id = held.id;
  perform app.settle_poker_table(held);
  if held.table_type = 'tournament' then
    perform app.balance_from(held);
  end if;
  if app.may_deal(held) and (
      select count(*) from public.poker_table_players as seat
      where table_id = held.id and stack > 0 and (seat.status = 'active' or held.table_type = 'tournament')) > 1 then
    insert into public.poker_hands (table_id, tournament_level, tournament_round)
      values (held.id, tournament.current_level, case when tournament.is_hand_for_hand then tournament.hand_round end)
      returning id into hand;
    update public.poker_tables set current_hand_id = hand, status = 'playing' where id = held.id;
  end if;
  return app.poker_table_state(held.id);
end $$;

-- Adds a hand to what its players have won and lost so far. Bots have no figures.
create or replace function app.count_hand(hand uuid) returns void
language sql set search_path = '' as $$
  insert into public.player_balances as held (player_id, balance, hands_played, total_won, total_lost, blinds_won)
    select player_id, 0, 1, greatest(stack_end - stack_start, 0), greatest(stack_start - stack_end, 0),
      coalesce((stack_end - stack_start)::numeric / nullif(big_blind, 0), 0)
    from public.poker_hand_players join public.poker_hands on poker_hands.id = hand_id
    join public.players on players.id = player_id and bot_kind is null
    where hand_id = hand order by player_id
    on conflict (player_id) do update set
      hands_played = held.hands_played + 1, total_won = held.total_won + excluded.total_won,
      total_lost = held.total_lost + excluded.total_lost, blinds_won = held.blinds_won + excluded.blinds_won
$$;

-- Counts all hands anew.
create or replace function app.recount_hands() returns void
language sql set search_path = '' as $$
  insert into public.player_balances as held (player_id, balance, hands_played, total_won, total_lost, blinds_won)
    select player_id, 0, count(*), sum(greatest(stack_end - stack_start, 0)), sum(greatest(stack_start - stack_end, 0)),
      coalesce(sum((stack_end - stack_start)::numeric / nullif(big_blind, 0)), 0)
    from public.poker_hand_players join public.poker_hands on poker_hands.id = hand_id
    join public.players on players.id = player_id and bot_kind is null
    where not is_void and stack_end is not null group by player_id order by player_id
    on conflict (player_id) do update set
      hands_played = excluded.hands_played, total_won = excluded.total_won, total_lost = excluded.total_lost,
      blinds_won = excluded.blinds_won
$$;

-- Hands whose tournament had gone on to a later level before they ended were stored with its blinds. They get back those that
-- they were played with, and so do the figures of who played them.
do $$ begin
  if app.is_to_repair('blinds of hands') then
    with mistaken as (
      select hand.id, hand.big_blind as stored, level.small_blind, level.big_blind, level.ante
      from public.poker_hands as hand join public.poker_tables as held on held.id = hand.table_id
      join public.online_poker_tournament_levels as level
        on level.tournament_id = held.tournament_id and level.level = hand.tournament_level and not level.is_break
      where (hand.small_blind, hand.big_blind, hand.ante) <> (level.small_blind, level.big_blind, level.ante) and exists (
        select from public.online_poker_tournament_levels as later
        where later.tournament_id = held.tournament_id and later.level > hand.tournament_level and not later.is_break
          and (later.small_blind, later.big_blind, later.ante) = (hand.small_blind, hand.big_blind, hand.ante))),
    counted as (
      update public.player_balances as held set blinds_won = blinds_won + missing from (
        select player_id, sum((stack_end - stack_start) * (1::numeric / big_blind - 1::numeric / stored)) as missing
        from public.poker_hand_players join mistaken on mistaken.id = hand_id group by player_id) as own
      where held.player_id = own.player_id)
    update public.poker_hands as hand
      set small_blind = mistaken.small_blind, big_blind = mistaken.big_blind, ante = mistaken.ante
      from mistaken where mistaken.id = hand.id;
  end if;
end $$;

-- Stores the result of a hand and changes the stacks, once: asked again, it only answers the table. Answers null where the
-- hand has become void.
create or replace function public.close_poker_hand(p_server_id uuid, p_hand_id uuid, p_result jsonb)
returns jsonb
language plpgsql set search_path = '' as $$
declare
  held public.poker_tables;
  hand constant public.poker_hands := jsonb_populate_record(null::public.poker_hands, p_result);
begin
  select * into held from public.poker_tables where current_hand_id = p_hand_id and server_id = p_server_id
    for no key update;
  if held.id is null then
    return (select app.poker_table_state(table_id) from public.poker_hands
      where id = p_hand_id and completed_at is not null and not is_void);
  end if;
  if (select sum(stack_end) + coalesce(hand.rake, 0) <> sum(stack_start) or count(seat.stack) <> count(*)
        or bool_or(seat.stack <> stack_start) or min(stack_end) < 0
      from jsonb_populate_recordset(null::public.poker_hand_players, p_result -> 'players') as player
      left join public.poker_table_players as seat
        on seat.table_id = held.id and seat.player_id = player.player_id) then
    perform app.settle_poker_table(held);
    return null;
  end if;
  update public.poker_hands set
    phase = 'complete', completed_at = now(), current_player_seat = null,
    pot = hand.pot, side_pots = hand.side_pots, community_cards = hand.community_cards,
    second_board = hand.second_board, setup = coalesce(hand.setup, '{}'),
    dealer_seat = hand.dealer_seat, small_blind_seat = hand.small_blind_seat,
    big_blind_seat = hand.big_blind_seat, small_blind = hand.small_blind, big_blind = hand.big_blind,
    ante = hand.ante, rake = coalesce(hand.rake, 0), winners = hand.winners
    where id = p_hand_id;
  insert into public.poker_hand_players (hand_id, player_id, seat_number, stack_start, stack_end, hole_cards,
      is_shown, bet_amount, is_folded, is_all_in, hand_rank, won_amount)
    select p_hand_id, player_id, seat_number, stack_start, stack_end, hole_cards,
      is_shown, bet_amount, is_folded, is_all_in, hand_rank, won_amount
    from jsonb_populate_recordset(null::public.poker_hand_players, p_result -> 'players');
  perform app.count_hand(p_hand_id);
  insert into public.poker_actions (hand_id, player_id, seat_number, phase, action_type, amount, action_order)
    select p_hand_id, player_id, seat_number, phase, action_type, amount, number
    from jsonb_array_elements(p_result -> 'actions') with ordinality as list (entry, number),
      jsonb_populate_record(null::public.poker_actions, entry);
  update public.poker_table_players as seat set stack = player.stack_end
    from jsonb_populate_recordset(null::public.poker_hand_players, p_result -> 'players') as player
    where seat.table_id = held.id and seat.player_id = player.player_id;
  update public.poker_table_players as seat set notes = note.notes, status = note.status
    from jsonb_populate_recordset(null::public.poker_table_players, p_result -> 'seats') as note
    where seat.table_id = held.id and seat.player_id = note.player_id;
  insert into app.hand_ends as ended (table_id, hand_id, seen_at)
    values (held.id, p_hand_id, now() + (p_result ->> 'shown_ms')::integer * interval '1 millisecond')
    on conflict (table_id) do update set hand_id = excluded.hand_id, seen_at = excluded.seen_at;
  update public.poker_tables set
      current_hand_id = null,
      -- Hand for hand each table waits for the others.
      status = case when exists (
          select from public.online_poker_tournaments as tournament
          where id = held.tournament_id and is_hand_for_hand)
        then 'waiting' else poker_tables.status end
    where id = held.id returning * into held;
  perform app.settle_poker_table(held);
  return app.poker_table_state(held.id);
end $$;

-- Stores how hands in play stand, for administrators. The result of a hand is stored before its players have seen the end,
-- so its state still changes for some seconds.
create or replace function public.note_poker_hands(p_hands jsonb) returns void
language sql set search_path = '' as $$
  update public.poker_hands as hand set live_seats = note.live_seats, live_table = note.live_table
    from jsonb_populate_recordset(null::public.poker_hands, p_hands) as note
    where hand.id = note.id and hand.completed_at is not null and not hand.is_void;
  update public.poker_hands as hand set
      phase = note.phase, pot = note.pot, community_cards = note.community_cards,
      current_player_seat = note.current_player_seat, live_seats = note.live_seats, live_table = note.live_table
    from jsonb_populate_recordset(null::public.poker_hands, p_hands) as note
    where hand.id = note.id and hand.completed_at is null
$$;

call app.offer_to('service_role',
  'public.open_poker_hand(uuid, uuid)',
  'public.close_poker_hand(uuid, uuid, jsonb)',
  'public.note_poker_hands(jsonb)');

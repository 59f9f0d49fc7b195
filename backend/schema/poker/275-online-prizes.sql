-- Who goes out of an online tournament, in which place, and what he has won.

set local check_function_bodies = off;

-- Changes entries as hands have ended, once everybody has seen the cards; at some tables sooner, since they play on. Who has
-- lost everything is out from then on. What was true when the hand was dealt decides: the level may have ended since, or a
-- break begun.
create or replace function app.follow_hands(target uuid, early uuid[] default '{}') returns void
language sql set search_path = '' as $$
  with seen as (
    delete from app.hand_ends as ended using public.poker_tables as held
      where held.id = table_id and tournament_id = target and (seen_at <= now() or table_id = any (early))
      returning ended.*),
  played as (
    select own.*, seen_at, side_pots, tournament_level, coalesce('round ' || tournament_round, hand_id::text) as dealt_in
    from seen join public.poker_hand_players as own using (hand_id) join public.poker_hands as hand on hand.id = hand_id),
  out as (
    select hand_id, player_id, (
        select winner.player_id
        from jsonb_array_elements(side_pots) with ordinality as pots (pot, number)
        join played as winner
          on winner.hand_id = played.hand_id and winner.seat_number = (pot -> 'winners' ->> 0)::integer
        join public.players on players.id = winner.player_id
        where pot -> 'seats' @> to_jsonb(played.seat_number) order by number desc limit 1) as hunter
    from played where stack_end = 0)
  update public.online_poker_tournament_participants as entry set
      chips = stack_end, eliminated_by = hunter,
      busted_at = case when stack_end = 0 then seen_at end,
      busted_stack = case when stack_end = 0 then stack_start end,
      busted_in = case when stack_end = 0 then dealt_in end,
      rebuy_until = case when stack_end = 0 and tournament.rebuy_enabled and tournament_level <= tournament.rebuy_end_level
        then greatest(seen_at, now()) + interval '30 seconds' end
    from played left join out using (hand_id, player_id), public.online_poker_tournaments as tournament
    where tournament.id = target and entry.tournament_id = target and entry.player_id = played.player_id
$$;

-- Whether it isn't known yet who has gone out in a hand, or in a round of hands at all tables: somebody still watches how it ends,
-- may buy himself in again, or plays at another table.
create or replace function app.is_hand_open(tournament public.online_poker_tournaments, hand text) returns boolean
language sql volatile set search_path = '' as $$
  select exists (
      select from public.online_poker_tournament_participants
      where tournament_id = tournament.id and status = 'playing' and busted_in = hand
        and (busted_at > now() or rebuy_until > coalesce(tournament.paused_at, now())))
    or exists (
      select from public.poker_tables as held left join public.poker_hands as other on other.id = current_hand_id
      where tournament_id = tournament.id and hand = 'round ' || case
        when other.id is not null and app.is_served(held) then tournament_round
        -- It has yet to begin its hand, or to repeat one that broke off.
        when tournament.status = 'hand_for_hand' and held.status = 'playing' and 1 < (
          select count(*) from public.poker_table_players where table_id = held.id and stack > 0)
          then tournament.hand_round end)
    or exists (
      select from app.hand_ends join public.poker_tables as held on held.id = table_id
      join public.poker_hands as other on other.id = hand_id
      where tournament_id = tournament.id and hand = 'round ' || tournament_round)
$$;

-- Gives places to those who are out. Who went out in the same hand, or in the same round of hands at all tables, is ranked
-- by his stack when it was dealt; equal stacks draw lots for the place and share the prizes. While somebody may still buy
-- himself in again, those who went out after him wait for their places, unless the tournament ends.
create or replace function app.place_busted(
  tournament public.online_poker_tournaments, is_end boolean default false
)
returns void
language plpgsql set search_path = '' as $$
declare
  hand text;
  still_in integer;
  gone record;
begin
  loop
    select busted_in into hand from public.online_poker_tournament_participants
      where tournament_id = tournament.id and status = 'playing' and busted_in is not null
      order by busted_at limit 1;
    exit when hand is null;
    perform from public.poker_tables where tournament_id = tournament.id order by id for no key update;
    exit when not is_end and app.is_hand_open(tournament, hand);
    perform app.hold_wallets(array(
      select eliminated_by from public.online_poker_tournament_participants
      where tournament_id = tournament.id and status = 'playing' and busted_in = hand));
    select count(*) into still_in from public.online_poker_tournament_participants
      where tournament_id = tournament.id and status = 'playing' and busted_in is distinct from hand;
    for gone in
      update public.online_poker_tournament_participants as entry set
          status = 'eliminated', chips = 0, eliminated_at = least(busted_at, now()),
          finish_position = still_in + ranked.place, was_there = public.is_there(entry),
          table_id = null, seat_number = null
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
    update public.online_poker_tournaments set is_entry_closed = true
      where id = tournament.id and still_in <= app.paid_places(tournament);
  end loop;
end $$;

create or replace function app.settle_online_busts(tournament public.online_poker_tournaments) returns void
language plpgsql set search_path = '' as $$
begin
  perform app.place_busted(tournament);
  if app.is_in_play(tournament.status) and (
      select count(*) from public.online_poker_tournament_participants
      where tournament_id = tournament.id and status = 'playing') < 2 then
    perform app.finish_online_tournament(tournament.id);
  end if;
end $$;

-- Half of a progressive bounty is added to the bounty on its winner, unless he has gone himself meanwhile. Where an
-- administrator has removed the player, nobody has won his bounty, and it goes into the prize pool.
create or replace function app.pay_bounty(
  tournament public.online_poker_tournaments, hunter uuid, bounty bigint, is_own boolean default false
)
returns void
language plpgsql set search_path = '' as $$
declare
  kept constant bigint := case when tournament.tournament_format = 'pko' and not is_own and exists (
      select from public.online_poker_tournament_participants
      where tournament_id = tournament.id and player_id = hunter and status = 'playing')
    then bounty / 2 else 0 end;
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

-- Takes out whoever is being deleted, as if he had never entered: those who went out before him move up by one. What he has
-- paid is theirs to win; his bounty is, too, unless somebody has just earned it.
create or replace function app.forget_entrant(tournament public.online_poker_tournaments, player uuid) returns void
language plpgsql set search_path = '' as $$
declare
  entry public.online_poker_tournament_participants;
begin
  perform app.refund_online_entries(tournament, player);
  delete from public.online_poker_tournament_participants
    where tournament_id = tournament.id and player_id = player and status <> 'cancelled' returning * into entry;
  if entry.id is null then
    return;
  elsif entry.status = 'playing' then
    perform app.pay_bounty(tournament, entry.eliminated_by, entry.bounty_value);
  end if;
  update public.online_poker_tournament_participants set finish_position = finish_position - 1
    where tournament_id = tournament.id and finish_position > coalesce(entry.finish_position, 0);
  -- Nobody is left to win anything.
  if app.entrants_of(tournament.id) = 0 then
    insert into public.diamond_transactions (player_id, amount, transaction_type, description)
      select player, prize_pool, 'refund', 'Турнир отменён: ' || name from public.online_poker_tournaments
      where id = tournament.id and prize_pool > 0;
    update public.online_poker_tournaments
      set status = 'cancelled', prize_pool = 0, finished_at = now(), level_end_at = null, deals_at = null
      where id = tournament.id;
    update public.poker_tables set closed_at = now() where tournament_id = tournament.id and closed_at is null;
  end if;
end $$;

-- Buys a player in again who has lost everything. He plays from the next hand on.
create or replace function public.process_online_tournament_rebuy(
  p_tournament_id uuid, p_player_id uuid, p_key uuid default null,
  out success boolean, out error text, out new_chips integer
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  entry public.online_poker_tournament_participants;
begin
  select * into tournament from public.online_poker_tournaments
    where id = p_tournament_id and app.plays_in(p_tournament_id, p_player_id) for no key update;
  select * into entry from public.online_poker_tournament_participants
    where tournament_id = tournament.id and player_id = p_player_id;
  new_chips := tournament.rebuy_chips;
  success := app.done_at('rebuy', p_key, p_player_id) is not null;
  if success then
    return;
  end if;
  error := case
    when not app.plays_as(p_player_id) then 'Это не ваш игрок'
    when entry.id is null or entry.status <> 'playing' or entry.busted_in is null then 'Ребай сейчас недоступен'
    when entry.rebuy_until is null or entry.rebuy_until < coalesce(tournament.paused_at, now())
      then 'Время на ребай вышло'
    when tournament.is_ending then 'Турнир завершается'
    when tournament.rebuy_cost > 0 then app.move_diamonds(
      p_player_id, -tournament.rebuy_cost, 'tournament_entry', 'Ребай: ' || tournament.name) end;
  success := error is null;
  if not success then
    return;
  end if;
  perform app.note_change('rebuy', p_key, p_player_id);
  update public.online_poker_tournament_participants set rebuys_count = rebuys_count + 1 where id = entry.id;
  perform app.give_stack(entry.id, new_chips);
  update public.online_poker_tournaments set prize_pool = prize_pool + tournament.rebuy_cost
    where id = tournament.id;
end $$;

-- Whoever is out and doesn't want to come back has his place at once, and nobody waits for him.
create or replace function public.decline_online_tournament_rebuy(p_tournament_id uuid, p_player_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  select * into tournament from public.online_poker_tournaments
    where id = p_tournament_id and app.plays_in(p_tournament_id, p_player_id) for no key update;
  update public.online_poker_tournament_participants set rebuy_until = null
    where tournament_id = tournament.id and player_id = p_player_id and status = 'playing'
      and rebuy_until is not null;
  if found then
    perform app.settle_online_busts(tournament);
  end if;
end $$;

-- Everybody has his place by now.
create or replace function app.pay_online_prizes(tournament public.online_poker_tournaments) returns void
language plpgsql set search_path = '' as $$
declare
  pool constant bigint := greatest(tournament.prize_pool, tournament.guaranteed_prize_pool);
begin
  -- Entrants may have been deleted since the places were counted.
  delete from public.online_poker_tournament_payouts as payout
    where payout.tournament_id = tournament.id and position > app.entrants_of(tournament.id);
  update public.online_poker_tournament_payouts as payout set
      amount = floor(pool * percentage / 100)
        + case when position = 1 then pool - (
            select sum(floor(pool * other.percentage / 100)) from public.online_poker_tournament_payouts as other
            where other.tournament_id = tournament.id) else 0 end
    where payout.tournament_id = tournament.id;
  -- Players who went out together with equal stacks share their prizes; odd diamonds go to the first of them.
  with brought as (
    select entry.id, entry.player_id, (sum(amount) over same)::bigint as total, count(*) over same as people,
      row_number() over (partition by busted_in, busted_stack order by finish_position) as nth
    from public.online_poker_tournament_participants as entry
    left join public.online_poker_tournament_payouts as payout
      on payout.tournament_id = tournament.id and position = finish_position
    where entry.tournament_id = tournament.id and status = 'eliminated'
    window same as (partition by busted_in, busted_stack)),
  won as (
    select id, player_id, total / people + (nth <= total % people)::integer as prize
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
end $$;

-- Ends a tournament: nobody can buy himself in again, players still in play are placed by their chips, and prizes and
-- tickets are given, once.
create or replace function app.finish_online_tournament(target uuid) returns void
language plpgsql set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
  entrants constant uuid[] := array(
    select player_id from public.online_poker_tournament_participants where tournament_id = target);
begin
  select * into tournament from public.online_poker_tournaments where id = target;
  perform app.hold_players(entrants);
  perform app.hold_wallets(entrants);
  perform app.follow_hands(target, array(select id from public.poker_tables where tournament_id = target));
  perform app.place_busted(tournament, true);
  update public.online_poker_tournaments
    set status = 'completed', finished_at = now(), level_end_at = null, deals_at = null
    where id = target and app.is_in_play(status) returning * into tournament;
  if tournament.id is null then
    return;
  end if;
  update public.online_poker_tournament_participants as entry set
      status = 'eliminated', finish_position = ranked.place, eliminated_at = now(),
      was_there = public.is_there(entry), table_id = null, seat_number = null, busted_in = 'the end', busted_stack = chips
    from (
      select id, row_number() over (order by chips desc, gen_random_uuid()) as place
      from public.online_poker_tournament_participants as other
      where other.tournament_id = tournament.id and status = 'playing') as ranked
    where entry.id = ranked.id;
  delete from public.poker_table_players as seat using public.poker_tables as held
    where held.id = seat.table_id and held.tournament_id = tournament.id;
  update public.poker_tables as held set status = 'waiting', closed_at = coalesce(closed_at, now())
    where held.tournament_id = tournament.id;
  perform app.pay_online_prizes(tournament);
  -- Players who were still in play keep the bounties on themselves.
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
  perform app.hold_players(paid);
  perform app.recount_players(paid);
end $$;

-- Entries to live tournaments, by place.
create or replace function app.ticket_shares(places integer) returns integer[]
language sql immutable as $$
  select (case places
    when 1 then array[1] when 2 then array[2, 1] when 4 then array[4, 3, 2, 1]
    when 5 then array[5, 4, 3, 2, 1] when 6 then array[5, 4, 3, 2, 1, 1] else array[3, 2, 1] end)[:places]
$$;

create or replace function app.paid_places(tournament public.online_poker_tournaments) returns integer
language sql stable set search_path = '' as $$
  select greatest(cardinality(app.ticket_shares(tournament.tickets_for_top)), count(*))::integer
  from public.online_poker_tournament_payouts
  where tournament_id = tournament.id and greatest(tournament.prize_pool, tournament.guaranteed_prize_pool) > 0
$$;

-- Whether somebody has gone and all who are left win something. Who may still buy himself in again has gone for now.
create or replace function app.is_in_money(tournament public.online_poker_tournaments) returns boolean
language sql stable set search_path = '' as $$
  select bool_or(busted_in is not null) and count(*) filter (where busted_in is null) <= app.paid_places(tournament)
  from public.online_poker_tournament_participants where tournament_id = tournament.id and status <> 'cancelled'
$$;
-- Tournaments that were in play when late entry didn't close with this yet.
do $$ begin
  if app.is_to_repair('late entry') then
    update public.online_poker_tournaments as tournament set is_entry_closed = true
      where app.is_in_play(status) and not is_entry_closed and app.is_in_money(tournament);
  end if;
end $$;

-- Gives the first places their entries to live tournaments, once for each tournament. Players who share a place are ordered
-- by when they entered. What a bot would win nobody gets.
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
      join unnest(coalesce(entries, app.ticket_shares(places)))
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
  perform app.need_admin('Билеты выдаёт администратор');
  select * into tournament from public.online_poker_tournaments
    where id = p_tournament_id and status in ('completed', 'finished') for no key update;
  select issued.total_entries, issued.tickets_issued into total_entries, tickets_issued
    from app.issue_online_tickets(tournament, p_top_positions, p_entries_per_position) as issued;
end $$;

call app.offer_to('authenticated',
  'public.process_online_tournament_rebuy(uuid, uuid, uuid)',
  'public.decline_online_tournament_rebuy(uuid, uuid)',
  'public.issue_offline_tickets_for_winners(uuid, integer, integer[])');

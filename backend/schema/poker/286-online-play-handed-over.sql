-- What somebody owns, and what he has played online, passes to the player who he turns out to be. None of it belongs to a
-- club.

set local check_function_bodies = off;

create or replace function app.hand_over_possessions(kept uuid, gone uuid) returns void
language sql as $$
  select app.hand_over_diamonds(kept, gone);
  select app.hand_over_credits(kept, gone);
  update public.tournament_tickets set player_id = kept where player_id = gone
$$;

-- What everybody was given he has once, as far as he has not spent it.
create or replace function app.hand_over_diamonds(kept uuid, gone uuid) returns void
language plpgsql as $$
declare
  other public.diamond_wallets;
  doubled constant bigint := (
    select sum(amount) from public.diamond_transactions where player_id = gone and change_key in (
      select change_key from public.diamond_transactions where player_id = kept));
begin
  insert into public.diamond_wallets (player_id) values (kept) on conflict do nothing;
  perform app.hold_wallets(array[kept, gone]);
  -- Receipts name them.
  update public.diamond_transactions set player_id = kept, wallet_id = wallet.id
    from public.diamond_wallets as wallet where wallet.player_id = kept and diamond_transactions.player_id = gone;
  delete from public.diamond_wallets where player_id = gone returning * into other;
  if other.id is null then
    return;
  end if;
  update public.diamond_wallets set
      balance = balance + other.balance, total_purchased = total_purchased + other.total_purchased,
      total_spent = total_spent + other.total_spent, total_won = total_won + other.total_won
    where player_id = kept;
  insert into public.diamond_transactions (player_id, amount, transaction_type, description)
    select kept, -least(doubled, balance), 'admin_remove', 'Подарок всем даётся один раз'
    from public.diamond_wallets where player_id = kept and doubled > 0 and balance > 0;
  perform app.tell_balances_together('public.diamond_transactions', kept);
end $$;

create or replace function app.hand_over_credits(kept uuid, gone uuid) returns void
language plpgsql as $$
declare
  other public.player_balances;
  doubled constant bigint := (
    select sum(amount) from public.credit_movements as gift where player_id = gone and exists (
      select from public.credit_movements as own
      -- What many were given together has one time.
      where own.player_id = kept and (own.created_at, own.amount) = (gift.created_at, gift.amount)));
begin
  perform from public.player_balances where player_id in (kept, gone) order by player_id for update;
  update public.credit_movements set player_id = kept where player_id = gone;
  update public.player_balances set player_id = kept where player_id = gone
    and not exists (select from public.player_balances where player_id = kept);
  delete from public.player_balances where player_id = gone returning * into other;
  if other.id is null then
    return;
  end if;
  update public.player_balances set
      balance = balance + other.balance, total_won = total_won + other.total_won, total_lost = total_lost + other.total_lost,
      hands_played = hands_played + other.hands_played, blinds_won = blinds_won + other.blinds_won
    where player_id = kept;
  insert into public.credit_movements (player_id, type, amount, balance_before, balance_after, description)
    select kept, 'debit', -least(doubled, balance), balance, balance - least(doubled, balance), 'Подарок всем даётся один раз'
    from public.player_balances where player_id = kept and doubled > 0 and balance > 0;
  update public.player_balances set balance = balance - least(doubled, balance) where player_id = kept and doubled > 0;
  perform app.tell_balances_together('public.credit_movements', kept);
end $$;

-- Movements tell the balance before and after them. Those of two wallets follow each other by their time.
create or replace function app.tell_balances_together(movements regclass, player uuid) returns void
language plpgsql as $$
begin
  execute format('
    update %1$s as movement set balance_before = total - amount, balance_after = total from (
      select id, sum(amount) over (order by created_at, amount desc, id) as total from %1$s where player_id = $1
    ) as counted
    where counted.id = movement.id and balance_after <> total', movements) using player;
end $$;

-- Of two entries in one tournament that has not begun one is given back.
create or replace function app.hand_over_online_play(kept uuid, gone uuid) returns void
language plpgsql as $$
begin
  perform app.refund_online_entries(tournament, gone) from public.online_poker_tournaments as tournament
    where status = 'registration' and 2 = (
      select count(*) from public.online_poker_tournament_participants
      where tournament_id = tournament.id and player_id in (kept, gone) and status = 'registered');
  delete from public.online_poker_tournament_participants as entry
    where player_id = kept and status = 'cancelled' and exists (
      select from public.online_poker_tournament_participants
      where tournament_id = entry.tournament_id and player_id = gone);
  perform app.hand_over_rows('public.online_poker_tournament_participants', 'tournament_id', kept, gone);
  update public.online_poker_tournament_participants set eliminated_by = kept where eliminated_by = gone;
  update public.online_poker_tournament_payouts set player_id = kept where player_id = gone;
  update public.online_seat_orders set player_id = kept where player_id = gone;
  perform app.hand_over_rows('app.poker_farewells', 'table_id', kept, gone);
  perform app.hand_over_rows('public.online_cancellations', 'tournament_id', kept, gone);
  perform app.hand_over_hands(kept, gone);
  perform app.hand_over_bans(array[kept, gone]);
  perform app.refund_barred(kept);
end $$;

-- A hand that both have played keeps two players.
create or replace function app.hand_over_hands(kept uuid, gone uuid) returns void
language plpgsql as $$
declare
  hands constant uuid[] := array(
    select hand_id from public.poker_hand_players where player_id = gone
    except select hand_id from public.poker_hand_players where player_id = kept);
begin
  update public.poker_hand_players set player_id = kept where player_id = gone and hand_id = any (hands);
  update public.poker_actions set player_id = kept where player_id = gone and hand_id = any (hands);
  update public.poker_hands set winners = replace(winners::text, gone::text, kept::text)::jsonb
    where id = any (hands) and strpos(winners::text, gone::text) > 0;
end $$;

-- The game server knows who sits at its tables by the player's id.
create or replace function app.bars_joining_at_table(player uuid) returns text
language sql stable as $$
  select format('Сначала закончите онлайн-игру под именем «%s»', name) from public.players
  where id = player and (
    id in (select player_id from public.poker_table_players union all select player_id from public.poker_seat_changes)
    or exists (
      select from public.online_poker_tournament_participants as entry
        join public.online_poker_tournaments as tournament on tournament.id = tournament_id
      where player_id = player and entry.status = 'playing' and app.is_in_play(tournament.status)))
$$;

-- Who is barred under one name may not play on under the other. Where both have played, or one plays and the other has gone out, one
-- of the places and its prize would be lost.
create or replace function app.bars_joining_online(kept uuid, gone uuid) returns text
language sql stable as $$
  select coalesce(
    app.bars_joining_at_table(gone),
    case when app.bars_banned(gone) is not null then app.bars_joining_at_table(kept) end,
    (
      select format('Оба играли в онлайн-турнире «%s», поэтому это два игрока', name)
      from public.online_poker_tournaments where id in (
        select tournament_id from public.online_poker_tournament_participants
          where player_id = kept and status in ('playing', 'eliminated')
        intersect
        select tournament_id from public.online_poker_tournament_participants
          where player_id = gone and status in ('playing', 'eliminated'))
      limit 1))
$$;

-- Earlier versions left the wallet of somebody whose movements they had handed over.
do $$ begin
  if app.is_to_repair('wallets left over') then
    delete from public.diamond_wallets as wallet
      where balance > 0 and not exists (select from public.diamond_transactions where wallet_id = wallet.id);
  end if;
end $$;

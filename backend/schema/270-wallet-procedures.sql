-- Diamonds, play credits and tickets change here only, each together with the record of its change.

set local check_function_bodies = off;

create or replace function public.ensure_diamond_wallet(p_player_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not (app.owns_player(p_player_id) or app.is_admin()) then
    perform app.refuse('Это не ваш кошелёк');
  end if;
  insert into public.diamond_wallets (player_id) values (p_player_id) on conflict do nothing;
end $$;

-- Moves diamonds and writes the movement down. Answers what speaks against it, or null when it is done.
create or replace function app.move_diamonds(player uuid, amount bigint, kind text, about text default null)
returns text
language plpgsql set search_path = '' as $$
declare
  wallet public.diamond_wallets;
begin
  insert into public.diamond_wallets (player_id) values (player) on conflict do nothing;
  select * into wallet from public.diamond_wallets where player_id = player for update;
  if wallet.balance + amount < 0 then
    return 'Недостаточно алмазов';
  elsif wallet.balance + amount > 2000000000 then
    return 'Слишком большая сумма';
  end if;
  update public.diamond_wallets set
    balance = balance + amount,
    total_purchased = total_purchased + case when kind = 'purchase' then amount else 0 end,
    total_won = total_won + case when kind = 'tournament_prize' then amount else 0 end,
    total_spent = total_spent
      - case when kind in ('tournament_entry', 'cash_game_buyin') then amount else 0 end
    where id = wallet.id;
  insert into public.diamond_transactions (
    wallet_id, player_id, amount, balance_before, balance_after, transaction_type, description)
    values (wallet.id, player, amount, wallet.balance, wallet.balance + amount, kind, nullif(about, ''));
  return null;
end $$;

-- Five diamonds a rouble. No money is taken here: a deployment that sells diamonds puts its payment in front.
create or replace function public.purchase_diamonds(
  p_player_id uuid, p_rubles integer, out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
begin
  error := case
    when not app.owns_player(p_player_id) then 'Это не ваш кошелёк'
    when p_rubles is null or p_rubles < 100 then 'Минимальная сумма: 100 ₽'
    else app.move_diamonds(p_player_id, p_rubles * 5::bigint, 'purchase') end;
  success := error is null;
end $$;

create or replace function public.admin_diamond_transaction(
  p_player_id uuid, p_amount integer, p_type text, p_description text default null,
  out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
begin
  error := case
    when not app.is_admin() then 'Алмазы начисляет только администратор'
    when not exists (select from public.players where id = p_player_id) then 'Игрок не найден'
    when coalesce(p_type, '') not in ('admin_add', 'admin_remove', 'bonus') then 'Неизвестный тип операции'
    when coalesce(p_amount, 0) = 0 or (p_amount < 0) <> (p_type = 'admin_remove') then 'Укажите сумму'
    else app.move_diamonds(p_player_id, p_amount, p_type, p_description) end;
  success := error is null;
end $$;

-- Adds play credits, or takes them down to 0, for one player or for everybody who has a balance. Answers how
-- many balances changed.
create or replace function public.change_player_credits(p_amount integer, p_player_id uuid default null)
returns integer
language plpgsql security definer set search_path = '' as $$
declare
  changed integer;
begin
  if not app.is_admin() then
    perform app.refuse('Кредиты начисляет только администратор');
  end if;
  update public.player_balances set balance = least(greatest(0, balance::bigint + p_amount), 2000000000)
    where player_id = p_player_id or p_player_id is null;
  get diagnostics changed = row_count;
  return changed;
end $$;

create or replace function public.set_player_credits(p_player_id uuid, p_balance integer default 10000)
returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not app.is_admin() then
    perform app.refuse('Кредиты начисляет только администратор');
  end if;
  insert into public.player_balances (player_id, balance) values (p_player_id, p_balance)
    on conflict (player_id) do update set balance = excluded.balance;
end $$;

create or replace function public.get_player_available_entries(p_player_id uuid) returns integer
language sql stable security definer set search_path = '' as $$
  select coalesce(sum(entry_count), 0)::integer from public.tournament_tickets
  where player_id = p_player_id and status = 'active' and (expires_at is null or expires_at > now())
    and (app.owns_player(p_player_id) or app.is_admin())
$$;

-- Spends one entry of a ticket, on a live tournament if one is named.
create or replace function public.use_tournament_ticket(
  p_ticket_id uuid, p_tournament_id uuid default null, out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  ticket public.tournament_tickets;
begin
  select * into ticket from public.tournament_tickets where id = p_ticket_id for update;
  error := case
    when ticket.id is null or not app.owns_player(ticket.player_id) then 'Билет не найден'
    when ticket.status <> 'active' or ticket.entry_count < 1 then 'Билет недоступен'
    when ticket.expires_at < now() then 'Срок действия билета истёк' end;
  success := error is null;
  if success then
    update public.tournament_tickets set
      entry_count = ticket.entry_count - 1,
      status = case when ticket.entry_count = 1 then 'used' else 'active' end,
      used_at = case when ticket.entry_count = 1 then now() end,
      offline_tournament_id = coalesce(p_tournament_id, offline_tournament_id)
      where id = ticket.id;
  end if;
end $$;

call app.offer_to('authenticated',
  'public.ensure_diamond_wallet(uuid)',
  'public.purchase_diamonds(uuid, integer)',
  'public.admin_diamond_transaction(uuid, integer, text, text)',
  'public.change_player_credits(integer, uuid)',
  'public.set_player_credits(uuid, integer)',
  'public.get_player_available_entries(uuid)',
  'public.use_tournament_ticket(uuid, uuid)');

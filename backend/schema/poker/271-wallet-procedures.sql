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

-- Answers why the diamonds can't be moved, or null when they are moved. Under each key that happens once.
create or replace function app.move_diamonds(
  player uuid, amount bigint, kind text, about text default null, change_key uuid default null
)
returns text
language plpgsql set search_path = '' as $$
declare
  balance bigint;
begin
  insert into public.diamond_wallets (player_id) values (player) on conflict do nothing;
  select wallet.balance + amount into balance
    from public.diamond_wallets as wallet where player_id = player for update;
  if app.done_at('diamonds', change_key, player) is not null then
    return null;
  elsif balance < 0 then
    return 'Недостаточно алмазов';
  elsif amount > 0 and balance > 2000000000 then
    return 'Слишком большая сумма';
  end if;
  perform app.note_change('diamonds', change_key, player);
  insert into public.diamond_transactions (player_id, amount, transaction_type, description)
    values (player, amount, kind, nullif(about, ''));
  return null;
end $$;

-- Whether diamonds are given for the asking, as in a demo. A deployment that sells them puts its payment in front.
create or replace function public.sells_diamonds() returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.cms_settings where setting_key = 'diamonds_without_payment' and setting_value = 'true')
$$;

-- Five diamonds a rouble, credited at once.
create or replace function public.purchase_diamonds(
  p_player_id uuid, p_rubles integer, p_key uuid default null, out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
begin
  error := case
    when not app.owns_player(p_player_id) then 'Это не ваш кошелёк'
    when not public.sells_diamonds() then 'Покупка алмазов отключена'
    when p_rubles is null or p_rubles < 100 then 'Минимальная сумма: 100 ₽'
    else app.move_diamonds(p_player_id, p_rubles * 5::bigint, 'purchase', null, p_key) end;
  success := error is null;
end $$;

create or replace function public.admin_diamond_transaction(
  p_player_id uuid, p_amount integer, p_type text, p_description text default null, p_key uuid default null,
  out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
begin
  error := case
    when not app.is_admin() then 'Алмазы начисляет только администратор'
    when not exists (select from public.players where id = p_player_id) then 'Игрок не найден'
    when coalesce(p_type, '') not in ('admin_add', 'admin_remove', 'bonus') then 'Неизвестный тип операции'
    when coalesce(p_amount, 0) = 0 or (p_amount < 0) <> (p_type = 'admin_remove') then 'Укажите сумму'
    else app.move_diamonds(p_player_id, p_amount, p_type, p_description, p_key) end;
  success := error is null;
end $$;

-- Adds play credits, or takes them down to 0, for one player or for everybody but bots. Answers how many they are.
create or replace function public.change_player_credits(
  p_amount integer, p_player_id uuid default null, p_key uuid default null
)
returns integer
language plpgsql security definer set search_path = '' as $$
declare
  meant constant uuid[] := array(
    select id from public.players where id = p_player_id or p_player_id is null and bot_kind is null order by id);
begin
  perform app.need_admin('Кредиты начисляет только администратор');
  if app.note_change('credits', p_key, p_player_id) then
    insert into public.player_balances (player_id, balance) select unnest(meant), 0 on conflict do nothing;
    perform from public.player_balances where player_id = any (meant) order by player_id for no key update;
    update public.player_balances set balance = least(greatest(0, balance::bigint + p_amount), 2000000000)
      where player_id = any (meant);
  end if;
  return cardinality(meant);
end $$;

-- `p_seen` is the balance that the caller decided on: what somebody else has given meanwhile isn't taken with it.
create or replace function public.set_player_credits(
  p_player_id uuid, p_balance integer default 10000, p_seen integer default null
)
returns void
language plpgsql security definer set search_path = '' as $$
declare
  present integer;
begin
  perform app.need_admin('Кредиты начисляет только администратор');
  select balance into present from public.player_balances where player_id = p_player_id for no key update;
  if coalesce(present, 0) <> p_seen then
    raise exception 'Баланс уже другой: %. Проверьте и повторите', coalesce(present, 0) using errcode = 'PT409';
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

-- Why the caller can't use a ticket, where one is named for this live tournament.
create or replace function app.bars_ticket(ticket uuid, tournament uuid) returns text
language sql volatile as $$
  select case
    when own.id is null or not app.owns_player(own.player_id) then 'Билет не найден'
    when own.status <> 'active' or own.entry_count < 1 then 'Билет недоступен'
    when own.expires_at < now() then 'Срок действия билета истёк'
    when tournament is null then null
    when live.id is null then 'Турнир не найден'
    when app.is_finished(live.status) then 'Турнир уже завершён'
    when live.status = 'cancelled' then 'Турнир отменён'
    when entry.id is null then app.bars_entry(live, own.player_id, app.runs_tournament(live.id))
    when entry.ticket_id is not null or entry.status <> 'registered' then 'Этот вход уже оплачен' end
  from (select) as asked
    left join public.tournament_tickets as own on own.id = ticket
    left join public.tournaments as live on live.id = tournament
    left join public.tournament_registrations as entry
      on entry.tournament_id = live.id and entry.player_id = own.player_id
$$;

-- Pays for an entry to a live tournament with a ticket, and enters the player if he isn't entered yet: both happen or
-- neither. Without a tournament one entry is only taken off the ticket.
create or replace function public.use_tournament_ticket(
  p_ticket_id uuid, p_tournament_id uuid default null, p_key uuid default null, out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  player constant uuid := (select player_id from public.tournament_tickets where id = p_ticket_id);
begin
  error := app.bars_ticket(p_ticket_id, p_tournament_id);
  if error is null then
    perform app.hold_tournaments(array[p_tournament_id]);
    perform app.hold_players(array[player]);
    perform from public.tournament_tickets where id = p_ticket_id for update;
    error := app.bars_ticket(p_ticket_id, p_tournament_id);
  end if;
  if app.done_at('ticket', p_key, p_ticket_id) is not null then
    success := true;
    error := null;
    return;
  end if;
  if error is null and p_tournament_id is not null and not exists (
    select from public.tournament_registrations where tournament_id = p_tournament_id and player_id = player)
  then
    select registered.error into error from public.register_tournament_safe(p_tournament_id, player) as registered;
  end if;
  error := case error when 'Tournament is full' then 'Свободных мест нет' else error end;
  success := error is null;
  if success then
    perform app.note_change('ticket', p_key, p_ticket_id);
    update public.tournament_registrations set ticket_id = p_ticket_id
      where tournament_id = p_tournament_id and player_id = player;
    perform app.spend_ticket(p_ticket_id, null) where p_tournament_id is null;
  end if;
end $$;

call app.offer_to('authenticated',
  'public.ensure_diamond_wallet(uuid)',
  'public.purchase_diamonds(uuid, integer, uuid)',
  'public.admin_diamond_transaction(uuid, integer, text, text, uuid)',
  'public.change_player_credits(integer, uuid, uuid)',
  'public.set_player_credits(uuid, integer, integer)',
  'public.get_player_available_entries(uuid)',
  'public.use_tournament_ticket(uuid, uuid, uuid)');
call app.offer_to('anon', 'public.sells_diamonds()');

-- Those who play online and what they own, as administrators see and change it.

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

-- For everybody but bots and guests. Answers how many have got it, and for how many it would have been too much.
create or replace function public.grant_diamond_bonus(
  p_amount integer, p_key uuid default null, out granted integer, out refused integer
)
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_admin();
  if coalesce(p_amount, 0) < 1 then
    raise exception 'Сумма должна быть положительной';
  end if;
  p_key := coalesce(p_key, gen_random_uuid());
  if app.note_change('bonus', p_key) then
    insert into public.diamond_transactions (player_id, amount, transaction_type, description, change_key)
      select player.id, p_amount, 'bonus', 'Массовый бонус', p_key
      from public.players as player left join public.diamond_wallets as wallet on wallet.player_id = player.id
      where bot_kind is null and player.id not in (select player_id from app.guests)
        and coalesce(wallet.balance, 0) + p_amount <= 2000000000
      order by player.id;
  end if;
  select count(*) into granted from public.diamond_transactions where change_key = p_key;
  refused := (select count(*) from public.players
    where bot_kind is null and id not in (select player_id from app.guests)) - granted;
end $$;

-- What everybody has: credits, bots' too, and people's diamonds. `players` are those who get a bonus for everybody.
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
  select count(*) into players from public.players
    where bot_kind is null and id not in (select player_id from app.guests);
  select coalesce(sum(balance), 0), coalesce(sum(total_purchased), 0), coalesce(sum(total_spent), 0),
      coalesce(sum(total_won), 0), count(*) filter (where balance > 0)
    into diamonds, purchased, spent, diamonds_won, with_diamonds
    from public.diamond_wallets where player_id not in (select id from public.players where bot_kind is not null);
  select count(*) into movements_today
    from public.diamond_transactions as movement join public.players on players.id = movement.player_id
    where movement.created_at >= p_since and bot_kind is null;
end $$;

-- Changes of credits, by words of the person's name or of the reason.
create or replace function public.find_credit_movements(p_sought text default '', p_type text default null)
returns table (
  id uuid, player_id uuid, player_name text, type text, amount integer, balance_before integer, balance_after integer,
  description text, created_at timestamptz
)
language plpgsql stable security definer set search_path = '' set plan_cache_mode = force_custom_plan as $$
declare
  patterns constant text[] := app.patterns_of(p_sought);
begin
  perform app.need_admin();
  return query
  select movement.id, player.id, player.name, movement.type, movement.amount, movement.balance_before,
    movement.balance_after, movement.description, movement.created_at
  from public.credit_movements as movement join public.players as player on player.id = movement.player_id
  where (p_type is null or movement.type = p_type)
    and app.name_key(concat_ws(' ', player.name, movement.description)) like all (patterns)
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
  diamonds bigint, purchased bigint, spent bigint, diamonds_won bigint,
  credits integer, total_won bigint, total_lost bigint, hands_played integer, blinds_won numeric,
  is_banned boolean, found integer
)
language plpgsql stable security definer set search_path = '' set plan_cache_mode = force_custom_plan as $$
declare
  patterns constant text[] := app.patterns_of(p_sought);
begin
  perform app.need_admin();
  return query
  with fitting as materialized (
    select player.id, player.name, case p_order when 'credits' then credit.balance when 'hands_played' then credit.hands_played
      when 'diamonds' then wallet.balance end as amount
    from public.players as player
    left join public.diamond_wallets as wallet on wallet.player_id = player.id
    left join public.player_balances as credit on credit.player_id = player.id
    where bot_kind is null
      and (patterns = '{}' or concat_ws(' ', name_key, lower(telegram_username), player.telegram) like all (patterns))
  ), page as materialized (
    select * from fitting
    order by amount desc nulls last, fitting.name, fitting.id limit least(p_limit, 1000) offset p_offset
  )
  select player.id, player.name, player.avatar_url, player.email,
    coalesce(player.telegram_username, player.telegram),
    coalesce(wallet.balance, 0), coalesce(wallet.total_purchased, 0), coalesce(wallet.total_spent, 0),
    coalesce(wallet.total_won, 0), coalesce(credit.balance, 0), coalesce(credit.total_won, 0),
    coalesce(credit.total_lost, 0), coalesce(credit.hands_played, 0), coalesce(credit.blinds_won, 0),
    exists (select from public.poker_bans
      where player_id = player.id and coalesce(expires_at, 'infinity') > now()),
    (select count(*) from fitting)::integer
  from page join public.players as player on player.id = page.id
  left join public.diamond_wallets as wallet on wallet.player_id = player.id
  left join public.player_balances as credit on credit.player_id = player.id
  order by amount desc nulls last, player.name, player.id;
end $$;

call app.offer_to('authenticated',
  'public.create_player_with_balance(text, text, text, integer)',
  'public.grant_diamond_bonus(integer, uuid)',
  'public.get_balance_totals(timestamptz)',
  'public.find_credit_movements(text, text)',
  'public.get_credit_totals()',
  'public.find_poker_players(text, text, integer, integer)');

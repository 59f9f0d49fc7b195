-- What players own: diamonds, play credits and tickets. No browser writes any of it: a balance
-- and the record of its change belong into one procedure.

create table if not exists diamond_wallets (
  id uuid primary key default gen_random_uuid(),
  player_id uuid not null unique references players on delete cascade,
  balance bigint not null default 0 check (balance >= 0),
  total_purchased bigint not null default 0,
  total_spent bigint not null default 0,
  total_won bigint not null default 0
);
-- These sums only grow.
alter table diamond_wallets alter column balance type bigint, alter column total_purchased type bigint,
  alter column total_spent type bigint, alter column total_won type bigint;

create table if not exists diamond_transactions (
  id uuid primary key default gen_random_uuid(),
  wallet_id uuid not null references diamond_wallets on delete cascade,
  player_id uuid not null references players on delete cascade,
  amount bigint not null,
  balance_before bigint not null,
  balance_after bigint not null,
  transaction_type text not null,
  description text,
  created_at timestamptz not null default now(),
  check (balance_after = balance_before + amount)
);
-- The trigger below gives them.
alter table diamond_transactions alter column balance_before set default 0,
  alter column balance_after set default 0, alter column amount type bigint,
  alter column balance_before type bigint, alter column balance_after type bigint;
-- Under which key many were asked for together.
alter table diamond_transactions add column if not exists change_key uuid;
create index if not exists diamond_transactions_change_key_idx on diamond_transactions (change_key)
  where change_key is not null;
create index if not exists diamond_transactions_wallet_id_idx on diamond_transactions (wallet_id);
create index if not exists diamond_transactions_player_id_idx
  on diamond_transactions (player_id, created_at desc);
create index if not exists diamond_transactions_created_at_idx on diamond_transactions (created_at desc);

-- Diamonds are moved by inserting a movement: this changes the wallet with it.
create or replace function app.move_wallet() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  kind constant text := new.transaction_type;
  wallet public.diamond_wallets;
begin
  insert into public.diamond_wallets (player_id) values (new.player_id) on conflict do nothing;
  update public.diamond_wallets set
    balance = balance + new.amount,
    total_purchased = total_purchased + case when kind = 'purchase' then new.amount else 0 end,
    total_won = total_won + case when kind in ('tournament_prize', 'cash_game_cashout') then new.amount else 0 end,
    total_spent = total_spent
      - case when kind in ('tournament_entry', 'cash_game_buyin', 'refund') then new.amount else 0 end
    where player_id = new.player_id returning * into wallet;
  new.wallet_id := wallet.id;
  new.balance_before := wallet.balance - new.amount;
  new.balance_after := wallet.balance;
  return new;
end $$;
create or replace trigger move_wallet before insert on diamond_transactions
  for each row execute function app.move_wallet();

create or replace function app.refuse_change_without_movement() returns trigger
language plpgsql as $$
begin
  -- Whoever joins two wallets brings their movements along.
  if new.balance = (select sum(amount) from public.diamond_transactions where player_id = new.player_id) then
    return new;
  end if;
  raise exception 'Баланс меняется только движением алмазов';
end $$;
create or replace trigger begin_empty before insert on diamond_wallets
  for each row when (new.balance <> 0) execute function app.refuse_change_without_movement();
create or replace trigger follow_movements before update on diamond_wallets
  for each row when (new.balance <> old.balance and pg_trigger_depth() = 0)
  execute function app.refuse_change_without_movement();

create table if not exists player_balances (
  id uuid primary key default gen_random_uuid(),
  player_id uuid not null unique references players on delete cascade,
  balance integer not null default 10000 check (balance >= 0),
  -- Chips won and lost at all tables, and the balance of both in big blinds, which can be compared between stakes.
  total_won bigint not null default 0,
  total_lost bigint not null default 0,
  hands_played integer not null default 0,
  blinds_won numeric not null default 0
);
alter table player_balances alter column total_won type bigint, alter column total_lost type bigint,
  add column if not exists blinds_won numeric not null default 0;

-- Every change of somebody's credits, written by the change itself.
create table if not exists credit_movements (
  id uuid primary key default gen_random_uuid(),
  player_id uuid not null references players on delete cascade,
  type text not null check (type in ('credit', 'debit', 'win', 'loss', 'buyin', 'cashout')),
  amount integer not null,
  balance_before integer not null,
  balance_after integer not null,
  description text not null,
  created_at timestamptz not null default now(),
  check (balance_after = balance_before + amount)
);
create index if not exists credit_movements_player_id_idx on credit_movements (player_id, created_at desc);
create index if not exists credit_movements_created_at_idx on credit_movements (created_at desc);

create or replace function app.note_credits() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  before constant integer := coalesce(old.balance, 0);
begin
  -- Whoever joins two balances brings their movements along.
  if new.balance <> before
    and new.balance is distinct from (select sum(amount) from public.credit_movements where player_id = new.player_id)
  then
    insert into public.credit_movements (player_id, type, amount, balance_before, balance_after, description)
      values (new.player_id, case when new.balance > before then 'credit' else 'debit' end, new.balance - before,
        before, new.balance, case when tg_op = 'INSERT' then 'Начальный баланс при создании аккаунта'
          when new.balance > before then 'Начисление администратором' else 'Списание администратором' end);
  end if;
  return null;
end $$;
create or replace trigger note_credits after insert or update of balance on player_balances
  for each row execute function app.note_credits();

-- Entries to live tournaments that were won online.
create table if not exists tournament_tickets (
  id uuid primary key default gen_random_uuid(),
  player_id uuid not null references players on delete cascade,
  won_from_tournament_id uuid references online_poker_tournaments on delete set null,
  finish_position integer,
  entry_type text not null default 'offline_entry' check (entry_type in ('offline_entry')),
  entry_count integer not null default 1 check (entry_count >= 0),
  status text not null default 'active' check (status in ('active', 'used', 'expired')),
  issued_at timestamptz not null default now(),
  expires_at timestamptz default now() + interval '90 days',
  used_at timestamptz,
  offline_tournament_id uuid references tournaments on delete set null,
  updated_at timestamptz not null default now(),
  -- Handing out the prizes of a tournament twice gives nobody a second ticket.
  unique (won_from_tournament_id, player_id)
);
alter table tournament_registrations drop constraint if exists tournament_registrations_ticket_id_fkey;
alter table tournament_registrations add constraint tournament_registrations_ticket_id_fkey
  foreign key (ticket_id) references tournament_tickets on delete set null;
create index if not exists tournament_registrations_ticket_id_idx on tournament_registrations (ticket_id);

-- Takes an entry off a ticket, if there is one left.
create or replace function app.spend_ticket(ticket uuid, tournament uuid) returns boolean
language plpgsql as $$
begin
  update public.tournament_tickets set
      entry_count = entry_count - 1,
      status = case when entry_count = 1 then 'used' else status end,
      used_at = case when entry_count = 1 then now() end,
      offline_tournament_id = coalesce(tournament, offline_tournament_id)
    where id = ticket and status = 'active' and entry_count > 0 and coalesce(expires_at >= now(), true)
      and not exists (select from public.tournaments where id = tournament and tournaments.status = 'cancelled');
  return found;
end $$;

-- An entry that names a ticket has one of its entries, whichever way it comes and goes. One that comes back after its ticket was
-- spent elsewhere, or its tournament cancelled, hasn't paid. Clients can't write this column.
create or replace function app.pay_by_ticket() returns trigger
language plpgsql as $$
begin
  if new.ticket_id is distinct from old.ticket_id and not app.spend_ticket(new.ticket_id, new.tournament_id) then
    new.ticket_id := null;
  end if;
  return new;
end $$;
create or replace trigger pay_by_ticket before insert or update of ticket_id on tournament_registrations
  for each row when (new.ticket_id is not null) execute function app.pay_by_ticket();

-- A player who doesn't play after all gets his ticket's entry back, and has time to use it, up to half a year after the ticket
-- was issued. Only who goes himself gains no time by that. With a tournament that is deleted goes what was played there.
create or replace function app.give_ticket_back() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  is_own_wish constant boolean := tg_op = 'DELETE' and app.owns_player(old.player_id);
begin
  update public.tournament_tickets set
      entry_count = entry_count + 1, status = 'active', used_at = null,
      offline_tournament_id = nullif(offline_tournament_id, old.tournament_id),
      expires_at = case when is_own_wish or expires_at is null then expires_at
        else greatest(expires_at, least(now() + interval '30 days', issued_at + interval '180 days')) end
    where id = old.ticket_id and (tg_op = 'UPDATE' or exists (select from public.tournaments where id = old.tournament_id));
  return null;
end $$;
create or replace trigger give_ticket_back after delete on tournament_registrations
  for each row when (old.ticket_id is not null) execute function app.give_ticket_back();
create or replace trigger give_changed_ticket_back after update of ticket_id on tournament_registrations
  for each row when (old.ticket_id is not null and new.ticket_id is distinct from old.ticket_id)
  execute function app.give_ticket_back();

-- When a tournament is cancelled or deleted, also those get their ticket back who were out already; of one that is over, those
-- who never came.
create or replace function app.free_tickets() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.tournament_registrations set ticket_id = null
    where tournament_id = old.id and ticket_id is not null
      and not (app.is_finished(old.status) and (status = 'eliminated' or final_position is not null));
  if tg_op = 'DELETE' then
    -- The rule for deleted rows comes after all of them: by then two tournaments of one club may have changed the ticket.
    update public.tournament_tickets set offline_tournament_id = null where offline_tournament_id = old.id;
  end if;
  return old;
end $$;
create or replace trigger free_tickets_of_cancelled after update of status on tournaments
  for each row when (new.status = 'cancelled' and old.status <> 'cancelled') execute function app.free_tickets();
create or replace trigger free_tickets before delete on tournaments
  for each row execute function app.free_tickets();

-- A forgotten evening goes on after all, or is put off. Whoever has spent his ticket elsewhere pays for it.
create or replace function app.spend_freed_tickets() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.tournament_registrations set ticket_id = freed_ticket_id, freed_ticket_id = null
    where tournament_id = new.id and freed_ticket_id is not null;
  return null;
end $$;
create or replace trigger spend_freed_tickets after update of status, start_time on tournaments
  for each row when (old.is_forgotten and not new.is_forgotten and (app.is_ahead(new.status) or app.is_live(new.status)))
  execute function app.spend_freed_tickets();

create index if not exists tournament_tickets_player_id_idx on tournament_tickets (player_id, issued_at desc);
create index if not exists tournament_tickets_offline_tournament_id_idx
  on tournament_tickets (offline_tournament_id);

call app.keep_updated_at('tournament_tickets');
call app.publish_changes('player_balances', 'tournament_tickets');

-- Rights
call app.reset_access('diamond_wallets', 'diamond_transactions', 'player_balances', 'credit_movements',
                      'tournament_tickets');

grant select on diamond_wallets, diamond_transactions, player_balances, credit_movements, tournament_tickets
  to authenticated;
create policy "own wallet, or any for administrators" on diamond_wallets for select to authenticated
  using (player_id in (select app.my_players()) or (select app.is_admin()));
create policy "own movements, or any for administrators" on diamond_transactions for select to authenticated
  using (player_id in (select app.my_players()) or (select app.is_admin()));
create policy "own credits, or any for administrators" on player_balances for select to authenticated
  using (player_id in (select app.my_players()) or (select app.is_admin()));
create policy "own credit movements, or any for administrators" on credit_movements for select to authenticated
  using (player_id in (select app.my_players()) or (select app.is_admin()));
create policy "own tickets, or any for administrators" on tournament_tickets for select to authenticated
  using (player_id in (select app.my_players()) or (select app.is_admin()));

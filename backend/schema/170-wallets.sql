-- What players own: diamonds, play credits and tickets. No browser writes any of it: a balance
-- and the record of its change belong into one procedure.

create table if not exists diamond_wallets (
  id uuid primary key default gen_random_uuid(),
  player_id uuid not null unique references players on delete cascade,
  balance integer not null default 0 check (balance >= 0),
  total_purchased integer not null default 0,
  total_spent integer not null default 0,
  total_won integer not null default 0
);

create table if not exists diamond_transactions (
  id uuid primary key default gen_random_uuid(),
  wallet_id uuid not null references diamond_wallets on delete cascade,
  player_id uuid not null references players on delete cascade,
  amount integer not null,
  balance_before integer not null,
  balance_after integer not null,
  transaction_type text not null,
  description text,
  created_at timestamptz not null default now(),
  check (balance_after = balance_before + amount)
);
create index if not exists diamond_transactions_wallet_id_idx on diamond_transactions (wallet_id);
create index if not exists diamond_transactions_player_id_idx
  on diamond_transactions (player_id, created_at desc);
create index if not exists diamond_transactions_created_at_idx on diamond_transactions (created_at desc);

create table if not exists player_balances (
  id uuid primary key default gen_random_uuid(),
  player_id uuid not null unique references players on delete cascade,
  balance integer not null default 10000 check (balance >= 0),
  total_won integer not null default 0,
  total_lost integer not null default 0,
  hands_played integer not null default 0
);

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
create index if not exists tournament_tickets_player_id_idx on tournament_tickets (player_id, issued_at desc);
create index if not exists tournament_tickets_offline_tournament_id_idx
  on tournament_tickets (offline_tournament_id);

call app.keep_updated_at('tournament_tickets');
call app.publish_changes('player_balances', 'tournament_tickets');

-- Rights
call app.reset_access('diamond_wallets', 'diamond_transactions', 'player_balances', 'tournament_tickets');

grant select on diamond_wallets, diamond_transactions, player_balances, tournament_tickets to authenticated;
create policy "own wallet, or any for administrators" on diamond_wallets for select to authenticated
  using (player_id in (select app.my_players()) or (select app.is_admin()));
create policy "own movements, or any for administrators" on diamond_transactions for select to authenticated
  using (player_id in (select app.my_players()) or (select app.is_admin()));
create policy "own credits, or any for administrators" on player_balances for select to authenticated
  using (player_id in (select app.my_players()) or (select app.is_admin()));
create policy "own tickets, or any for administrators" on tournament_tickets for select to authenticated
  using (player_id in (select app.my_players()) or (select app.is_admin()));

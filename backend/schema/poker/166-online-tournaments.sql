-- What online tournaments keep beside their records.

alter table online_poker_tournaments
  -- What was left of the level when it was paused.
  add column if not exists seconds_left integer,
  -- What it was paused in, and goes on with.
  add column if not exists paused_status text,
  -- Before these moments no hand begins: after the start, and until a break is over.
  add column if not exists deals_at timestamptz,
  -- After each hand a table waits for the others, whatever break or pause lies between.
  add column if not exists is_hand_for_hand boolean not null default false,
  -- Counts the hands that all tables have played together.
  add column if not exists hand_round integer not null default 0,
  -- It ends with the hands in play.
  add column if not exists is_ending boolean not null default false;
-- It was kept in the status alone.
update online_poker_tournaments set is_hand_for_hand = true
  where not is_hand_for_hand and 'hand_for_hand' in (status, paused_status);

-- No table could be opened for it, or go on with the level.
alter table online_poker_tournaments drop constraint if exists online_poker_tournaments_times;
alter table online_poker_tournaments add constraint online_poker_tournaments_times check (
  action_time_seconds between 5 and 300 and time_bank_initial between 0 and 600) not valid;
alter table online_poker_tournament_levels drop constraint if exists online_poker_tournament_levels_stakes;
alter table online_poker_tournament_levels add constraint online_poker_tournament_levels_stakes check (
  is_break or small_blind between 1 and big_blind and ante >= 0) not valid;

alter table online_poker_tournament_participants
  -- Lost everything in this hand (or round of hands), with so much in front of him when it was dealt.
  add column if not exists busted_at timestamptz,
  add column if not exists busted_in text,
  add column if not exists busted_stack integer,
  -- Until then he may buy himself in again, and nobody who went out after him gets his place.
  add column if not exists rebuy_until timestamptz;

-- What administrators have asked for that the hand in play holds up.
create table if not exists online_seat_orders (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid not null references online_poker_tournaments on delete cascade,
  player_id uuid not null references players on delete cascade,
  kind text not null check (kind in ('move', 'stack', 'out')),
  table_id uuid references poker_tables on delete cascade,
  seat_number integer,
  -- Of a stack: 'add', 'remove' or 'set'.
  operation text check (operation in ('add', 'remove', 'set')),
  amount integer check (amount between 0 and 1000000000),
  created_at timestamptz not null default now(),
  unique (tournament_id, player_id, kind)
);
create index if not exists online_seat_orders_player_id_idx on online_seat_orders (player_id);
create index if not exists online_seat_orders_table_id_idx on online_seat_orders (table_id);

call app.reset_access('online_seat_orders');
grant select on online_seat_orders to authenticated;
create policy "administrators read what waits" on online_seat_orders for select to authenticated
  using ((select app.is_admin()));

-- Online tournaments, tables and the hands played at them. Seats count from 0. Prices and prizes
-- are diamonds, everything at a table is chips.

create table if not exists online_poker_tournaments (
  id uuid primary key default gen_random_uuid(),
  name text not null,
  description text,
  tournament_format text not null default 'freezeout'
    check (tournament_format in
      ('freezeout', 'rebuy', 'addon', 'knockout', 'pko', 'bounty', 'satellite', 'turbo')),
  status text not null default 'registration'
    check (status in ('registration', 'late_registration', 'starting', 'running', 'break', 'paused',
                      'hand_for_hand', 'final_table', 'completed', 'finished', 'cancelled')),
  buy_in integer not null default 1000 check (buy_in >= 0),
  starting_chips integer not null default 5000 check (starting_chips > 0),
  prize_pool bigint not null default 0 check (prize_pool >= 0),
  guaranteed_prize_pool integer not null default 0 check (guaranteed_prize_pool >= 0),
  min_players integer not null default 2,
  max_players integer not null default 9,
  players_per_table integer not null default 9 check (players_per_table between 2 and 9),
  level_duration integer not null default 300 check (level_duration > 0),
  action_time_seconds integer not null default 30,
  time_bank_initial integer not null default 60,
  time_bank_per_level integer not null default 5,
  break_interval integer not null default 0,
  break_duration integer not null default 300,
  rebuy_enabled boolean not null default false,
  rebuy_cost integer not null default 1000 check (rebuy_cost >= 0),
  rebuy_chips integer not null default 5000,
  rebuy_end_level integer not null default 6,
  addon_enabled boolean not null default false,
  addon_cost integer not null default 1000 check (addon_cost >= 0),
  addon_chips integer not null default 10000,
  addon_level integer not null default 6,
  late_registration_enabled boolean not null default true,
  late_registration_level integer not null default 6,
  -- The first places win entries to live tournaments, each worth so many roubles.
  tickets_for_top integer not null default 3,
  ticket_value integer not null default 1000,
  auto_start boolean not null default false,
  -- The level in play; empty until the start.
  current_level integer,
  small_blind integer,
  big_blind integer,
  ante integer,
  level_end_at timestamptz,
  registration_start timestamptz default now(),
  registration_end timestamptz,
  scheduled_start_at timestamptz,
  started_at timestamptz,
  finished_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index if not exists online_poker_tournaments_status_idx
  on online_poker_tournaments (status, created_at desc);

create table if not exists online_poker_tournament_levels (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid not null references online_poker_tournaments on delete cascade,
  level integer not null check (level > 0),
  small_blind integer not null default 0,
  big_blind integer not null default 0,
  ante integer not null default 0,
  duration integer not null check (duration > 0),
  is_break boolean not null default false,
  unique (tournament_id, level)
);

create table if not exists online_poker_tournament_payouts (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid not null references online_poker_tournaments on delete cascade,
  position integer not null check (position > 0),
  percentage numeric not null,
  -- Empty: the percentage of the prize pool.
  amount bigint,
  player_id uuid references players on delete set null,
  unique (tournament_id, position)
);
create index if not exists online_poker_tournament_payouts_player_id_idx
  on online_poker_tournament_payouts (player_id);

create table if not exists poker_tables (
  id uuid primary key default gen_random_uuid(),
  name text not null,
  table_type text not null default 'cash' check (table_type in ('cash', 'tournament')),
  game_type text not null default 'holdem' check (game_type in ('holdem')),
  tournament_id uuid references online_poker_tournaments on delete cascade,
  status text not null default 'waiting' check (status in ('waiting', 'playing', 'paused', 'active')),
  small_blind integer not null default 10,
  big_blind integer not null default 20,
  ante integer not null default 0,
  min_buy_in integer not null default 400,
  max_buy_in integer not null default 2000,
  max_players integer not null default 9,
  action_time_seconds integer not null default 25,
  time_bank_seconds integer not null default 30,
  auto_start_enabled boolean not null default true,
  auto_start_delay_seconds integer not null default 3,
  straddle_enabled boolean not null default false,
  mississippi_straddle_enabled boolean not null default false,
  max_straddle_count integer not null default 1,
  button_ante_enabled boolean not null default false,
  button_ante_amount integer not null default 0,
  big_blind_ante_enabled boolean not null default false,
  big_blind_ante_amount integer not null default 0,
  bomb_pot_enabled boolean not null default false,
  bomb_pot_multiplier integer not null default 2,
  bomb_pot_interval integer not null default 10,
  bomb_pot_double_board boolean not null default false,
  run_it_twice_enabled boolean not null default false,
  chat_enabled boolean not null default true,
  chat_slow_mode boolean not null default false,
  chat_slow_mode_interval integer not null default 5,
  rake_percent numeric not null default 0,
  rake_cap integer not null default 0,
  -- Has no foreign key: a second relation between hands and tables would make embedded reads ambiguous.
  current_hand_id uuid,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index if not exists poker_tables_tournament_id_idx on poker_tables (tournament_id);
create index if not exists poker_tables_created_at_idx on poker_tables (created_at desc);

create table if not exists poker_table_players (
  id uuid primary key default gen_random_uuid(),
  table_id uuid not null references poker_tables on delete cascade,
  player_id uuid not null references players on delete cascade,
  seat_number integer not null check (seat_number >= 0),
  stack bigint not null default 0 check (stack >= 0),
  -- Any other word means sitting out.
  status text not null default 'active',
  joined_at timestamptz not null default now(),
  unique (table_id, player_id),
  unique (table_id, seat_number)
);
create index if not exists poker_table_players_player_id_idx on poker_table_players (player_id);

create table if not exists online_poker_tournament_participants (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid not null references online_poker_tournaments on delete cascade,
  player_id uuid not null references players on delete cascade,
  status text not null default 'registered'
    check (status in ('registered', 'playing', 'eliminated', 'cancelled')),
  chips bigint not null default 0 check (chips >= 0),
  table_id uuid references poker_tables on delete set null,
  seat_number integer check (seat_number >= 0),
  rebuys_count integer not null default 0,
  addons_count integer not null default 0,
  knockouts_count integer not null default 0,
  bounty_value bigint not null default 0,
  bounty_collected bigint not null default 0,
  eliminated_by uuid references players on delete set null,
  eliminated_at timestamptz,
  finish_position integer,
  prize_amount bigint not null default 0,
  registered_at timestamptz not null default now(),
  unique (tournament_id, player_id)
);
create index if not exists online_poker_tournament_participants_player_id_idx
  on online_poker_tournament_participants (player_id);
create index if not exists online_poker_tournament_participants_table_id_idx
  on online_poker_tournament_participants (table_id);
create index if not exists online_poker_tournament_participants_eliminated_by_idx
  on online_poker_tournament_participants (eliminated_by);

create table if not exists poker_hands (
  id uuid primary key default gen_random_uuid(),
  -- The history of players outlives the table.
  table_id uuid references poker_tables on delete set null,
  hand_number integer not null,
  phase text not null default 'preflop'
    check (phase in ('preflop', 'flop', 'turn', 'river', 'showdown', 'complete')),
  pot bigint not null default 0,
  side_pots jsonb,
  community_cards text[],
  dealer_seat integer,
  small_blind_seat integer,
  big_blind_seat integer,
  current_player_seat integer,
  winners jsonb,
  started_at timestamptz not null default now(),
  completed_at timestamptz,
  created_at timestamptz not null default now()
);
create index if not exists poker_hands_table_id_idx on poker_hands (table_id, created_at desc);
create index if not exists poker_hands_created_at_idx on poker_hands (created_at desc);
create index if not exists poker_hands_completed_at_idx on poker_hands (completed_at desc);
create index if not exists poker_hands_hand_number_idx on poker_hands (hand_number);

-- A hand stays whole when one of its players is deleted. So `player_id` has no foreign key in the tables below, and the
-- names of deleted players are kept here.
create table if not exists departed_players (
  id uuid primary key,
  name text not null
);

create table if not exists poker_hand_players (
  id uuid primary key default gen_random_uuid(),
  hand_id uuid not null references poker_hands on delete cascade,
  player_id uuid not null,
  seat_number integer not null,
  stack_start bigint not null,
  stack_end bigint,
  hole_cards text[],
  bet_amount bigint not null default 0,
  is_folded boolean not null default false,
  is_all_in boolean not null default false,
  hand_rank text,
  won_amount bigint,
  created_at timestamptz not null default now(),
  unique (hand_id, player_id)
);
create index if not exists poker_hand_players_player_id_idx
  on poker_hand_players (player_id, created_at desc);

create table if not exists poker_actions (
  id uuid primary key default gen_random_uuid(),
  hand_id uuid not null references poker_hands on delete cascade,
  player_id uuid not null,
  seat_number integer not null,
  phase text not null check (phase in ('preflop', 'flop', 'turn', 'river', 'showdown')),
  action_type text not null check (action_type in ('fold', 'check', 'call', 'bet', 'raise', 'all-in')),
  -- The player's total on the street after the action.
  amount bigint,
  action_order integer not null,
  created_at timestamptz not null default now(),
  unique (hand_id, action_order)
);
create index if not exists poker_actions_player_id_idx on poker_actions (player_id);
alter table poker_hand_players drop constraint if exists poker_hand_players_player_id_fkey;
alter table poker_actions drop constraint if exists poker_actions_player_id_fkey;

-- Chips and prizes add up without end: earlier versions had too little room for them, and nobody could leave a table any more.
alter table online_poker_tournaments alter column prize_pool type bigint;
alter table online_poker_tournament_payouts alter column amount type bigint;
alter table online_poker_tournament_participants alter column chips type bigint, alter column bounty_value type bigint,
  alter column bounty_collected type bigint, alter column prize_amount type bigint;
alter table poker_table_players alter column stack type bigint;
alter table poker_hands alter column pot type bigint;
alter table poker_hand_players alter column stack_start type bigint, alter column stack_end type bigint,
  alter column bet_amount type bigint, alter column won_amount type bigint;
alter table poker_actions alter column amount type bigint;

call app.keep_updated_at('online_poker_tournaments', 'poker_tables');
call app.publish_changes('online_poker_tournaments', 'online_poker_tournament_participants', 'poker_tables',
                         'poker_table_players', 'poker_hands');
-- These rows come in large numbers at the end of each hand, and no screen follows them.
do $$ begin
  if exists (select from pg_publication_tables
             where pubname = 'supabase_realtime' and tablename = 'poker_hand_players') then
    alter publication supabase_realtime drop table poker_hand_players, poker_actions;
  end if;
end $$;

-- Rights
call app.reset_access('online_poker_tournaments', 'online_poker_tournament_levels',
                      'online_poker_tournament_payouts', 'online_poker_tournament_participants',
                      'poker_tables', 'poker_table_players', 'poker_hands', 'poker_hand_players',
                      'poker_actions', 'departed_players');

-- The lobby and the tables stand open to everyone who wants to watch.
grant select on online_poker_tournaments, online_poker_tournament_levels, online_poker_tournament_payouts,
                online_poker_tournament_participants, poker_tables, poker_table_players
  to anon, authenticated;
create policy "everyone reads tournaments" on online_poker_tournaments for select using (true);
create policy "everyone reads levels" on online_poker_tournament_levels for select using (true);
create policy "everyone reads payouts" on online_poker_tournament_payouts for select using (true);
create policy "everyone reads entries" on online_poker_tournament_participants for select using (true);
create policy "everyone reads tables" on poker_tables for select using (true);
create policy "everyone reads seats" on poker_table_players for select using (true);

-- Only procedures write tournaments, seats, entries and hands: a stack that is changed in the middle of a hand would make
-- chips out of nothing. Administrators open cash tables with their settings, and start and pause them.
grant insert (id, name, game_type, table_type, status, small_blind, big_blind, ante, min_buy_in, max_buy_in, max_players,
              action_time_seconds, time_bank_seconds, auto_start_enabled, auto_start_delay_seconds, straddle_enabled,
              mississippi_straddle_enabled, max_straddle_count, button_ante_enabled, button_ante_amount,
              big_blind_ante_enabled, big_blind_ante_amount, bomb_pot_enabled, bomb_pot_multiplier, bomb_pot_interval,
              bomb_pot_double_board, run_it_twice_enabled, chat_enabled, chat_slow_mode, chat_slow_mode_interval,
              rake_percent, rake_cap),
      update (status) on poker_tables to authenticated;
create policy "administrators open cash tables" on poker_tables for insert to authenticated
  with check (table_type = 'cash' and (select app.is_admin()));
create policy "administrators start and pause cash tables" on poker_tables for update to authenticated
  using (table_type = 'cash' and (select app.is_admin()));
grant select on poker_hands, poker_actions, departed_players to authenticated;
grant select (id, hand_id, player_id, seat_number, stack_start, stack_end, bet_amount, is_folded, is_all_in,
              hand_rank, won_amount, created_at)
  on poker_hand_players to authenticated;
create policy "accounts read hands" on poker_hands for select to authenticated using (true);
create policy "accounts read actions" on poker_actions for select to authenticated using (true);
create policy "administrators read who is gone" on departed_players for select to authenticated
  using ((select app.is_admin()));
-- Without the cards: procedures give those to whoever may see them.
create policy "accounts read who played" on poker_hand_players for select to authenticated using (true);

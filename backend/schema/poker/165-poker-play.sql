-- What the game server keeps between hands. During a hand the stacks stand as they were before the deal, so a hand
-- that is never closed costs nobody a chip.

create table if not exists poker_servers (
  id uuid primary key,
  -- Where the other game servers reach this one.
  address text not null default '',
  seen_at timestamptz not null default now()
);

alter table poker_tables
  add column if not exists server_id uuid references poker_servers on delete set null;
create index if not exists poker_tables_server_id_idx on poker_tables (server_id);

-- The game server's own notes on a seat: blinds owed, time bank, turns missed.
alter table poker_table_players add column if not exists notes jsonb not null default '{}';
-- Earlier versions didn't keep who has come to a tournament's table, and hardly any time is left to those who haven't.
do $$ begin
  if app.is_to_repair('who has come') then
    update poker_table_players set notes = notes || '{"hasCome": true}'
      where notes ->> 'missedTurns' = '0' and table_id in (select id from poker_tables where tournament_id is not null);
  end if;
end $$;

-- Changes that wait for the end of the hand: chips that are paid for already, and players who leave.
create table if not exists poker_seat_changes (
  id uuid primary key default gen_random_uuid(),
  table_id uuid not null references poker_tables on delete cascade,
  player_id uuid not null references players on delete cascade,
  kind text not null check (kind in ('chips', 'leave')),
  amount integer not null default 0 check (amount >= 0),
  created_at timestamptz not null default now(),
  unique (table_id, player_id, kind)
);
create index if not exists poker_seat_changes_player_id_idx on poker_seat_changes (player_id);
-- Whoever has paid for a seat is on his way to it, and nobody else gets it meanwhile.
alter table poker_seat_changes add column if not exists seat_number integer;

create sequence if not exists poker_hand_numbers;
alter table poker_hands
  alter column hand_number set default nextval('poker_hand_numbers'),
  add column if not exists small_blind integer,
  add column if not exists big_blind integer,
  add column if not exists ante integer,
  add column if not exists rake bigint not null default 0,
  add column if not exists second_board text[],
  -- What was put in beside blinds and antes: missed blinds, straddles, a bomb pot. With it each hand can be replayed.
  add column if not exists setup jsonb not null default '{}',
  -- The hand as players see it at the moment, for administrators. Players see its end some time after the result is stored.
  add column if not exists live_seats jsonb,
  add column if not exists live_table jsonb,
  -- The game server went away before the end: all players have kept their stacks.
  add column if not exists is_void boolean not null default false,
  -- The tournament's level when it was dealt, and which of the hands that all tables play together it was.
  add column if not exists tournament_level integer,
  add column if not exists tournament_round integer;

alter table poker_hands alter column rake type bigint;
alter table poker_hand_players add column if not exists is_shown boolean not null default false;

-- How the last hand of a table has ended is stored before it is shown. Until `seen_at` nobody hears of it elsewhere. It
-- stands here until the next hand, in a tournament until the entries of its players have followed it.
create table if not exists app.hand_ends (
  table_id uuid primary key references poker_tables on delete cascade,
  hand_id uuid not null,
  seen_at timestamptz not null
);
grant select, insert, update, delete on app.hand_ends to service_role;

-- Diamonds that deleted players had brought to tables, less what they took away.
create table if not exists app.departed_chips (amount bigint not null);

-- What the house took in hands that are no longer kept.
create table if not exists app.past_rake (
  day date primary key,
  amount bigint not null
);

-- What a player is told who was taken from a table: why, and where his chips are. It waits here until he reads it.
create table if not exists app.poker_farewells (
  table_id uuid not null,
  player_id uuid not null,
  told text not null,
  noted_at timestamptz not null default now(),
  primary key (table_id, player_id)
);

-- Whom administrators have barred from all tables, and until when; for good where no end is set.
create table if not exists poker_bans (
  id uuid primary key default gen_random_uuid(),
  player_id uuid not null unique references players on delete cascade,
  reason text not null check (btrim(reason) <> ''),
  banned_at timestamptz not null default now(),
  expires_at timestamptz,
  banned_by uuid default auth.uid() references auth.users on delete set null
);
create index if not exists poker_bans_banned_by_idx on poker_bans (banned_by);
-- A ban outlives its player: it waits with his account for the next one.
alter table poker_bans alter column player_id drop not null,
  add column if not exists user_id uuid references auth.users on delete cascade;
create index if not exists poker_bans_user_id_idx on poker_bans (user_id);

-- Of several bans of one person the one holds that ends last.
create or replace function app.hand_over_bans(people uuid[], account uuid default null) returns void
language sql set search_path = '' as $$
  delete from public.poker_bans where id in (
    select id from public.poker_bans where player_id = any (people) or user_id = account
    order by coalesce(expires_at, 'infinity') desc, banned_at offset 1);
  update public.poker_bans set player_id = people[1], user_id = null
    where player_id = any (people[2:]) or user_id = account
$$;

create or replace function app.keep_ban() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if tg_op = 'DELETE' then
    update public.poker_bans set player_id = null, user_id = old.user_id
      where player_id = old.id and old.user_id is not null;
    return old;
  end if;
  perform app.hand_over_bans(array[new.id], new.auth_id);
  return null;
end $$;
create or replace trigger keep_ban before delete on players
  for each row execute function app.keep_ban();
create or replace trigger take_ban after insert or update of user_id, auth_id on players
  for each row when (new.auth_id is not null) execute function app.keep_ban();

-- Since then no hand is dealt at the table. A cash table is deleted after the hand in play, a tournament's table is kept for
-- the history of its hands.
alter table poker_tables add column if not exists closed_at timestamptz;

-- What a table may be set to: `src/poker/table-settings.ts` holds the same ranges.
alter table poker_tables drop constraint if exists poker_tables_stakes;
do $$
declare
  setting record;
begin
  for setting in
    select * from (values
      ('max_players', 2, 9),
      ('small_blind', 1, 1000000000),
      ('big_blind', 1, 1000000000),
      ('ante', 0, 1000000000),
      ('action_time_seconds', 5, 300),
      ('time_bank_seconds', 0, 600),
      ('auto_start_delay_seconds', 0, 60),
      ('max_straddle_count', 1, 5),
      ('button_ante_amount', 0, 1000000000),
      ('big_blind_ante_amount', 0, 1000000000),
      ('bomb_pot_multiplier', 2, 10),
      ('bomb_pot_interval', 3, 30),
      ('chat_slow_mode_interval', 3, 30),
      ('rake_percent', 0, 100),
      ('rake_cap', 0, 1000000000)) as ranges (name, least, most)
  loop
    execute format('alter table public.poker_tables drop constraint if exists %4$I,
                    add constraint %4$I check (%1$I between %2$s and %3$s)',
                   setting.name, setting.least, setting.most, 'poker_tables_' || setting.name || '_check');
  end loop;
end $$;
-- Together the settings must let somebody sit down.
alter table poker_tables add constraint poker_tables_stakes check (
  btrim(name) <> '' and small_blind <= big_blind and min_buy_in between 1 and max_buy_in
  and max_buy_in <= 100000000) not valid;

call app.reset_access('poker_servers', 'poker_seat_changes', 'poker_bans');
grant select, delete on poker_bans to authenticated;
create policy "administrators read and lift bans" on poker_bans to authenticated using ((select app.is_admin()));
grant select on poker_seat_changes to authenticated;
create policy "own changes, or any for administrators" on poker_seat_changes for select to authenticated
  using (player_id in (select app.my_players()) or (select app.is_admin()));

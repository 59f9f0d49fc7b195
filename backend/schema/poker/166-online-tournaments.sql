-- What online tournaments keep beside their records.

alter table online_poker_tournaments
  -- How much of the level was left when the tournament was paused.
  add column if not exists seconds_left integer,
  -- The status before the pause, with which it goes on.
  add column if not exists paused_status text,
  -- Before these moments no hand begins: after the start, and until a break is over.
  add column if not exists deals_at timestamptz,
  -- After each hand a table waits for the others. The status alone doesn't tell it during a break or a pause.
  add column if not exists is_hand_for_hand boolean not null default false,
  -- Counts the hands that all tables have played together.
  add column if not exists hand_round integer not null default 0,
  -- An administrator has ended it: it is over as soon as the hands in play are, and keeps this mark.
  add column if not exists is_ending boolean not null default false,
  -- Since when it is paused: time to buy oneself in again stands still, too.
  add column if not exists paused_at timestamptz,
  -- Somebody has gone, and all others win something: whoever came now would take a prize from those who know their place.
  add column if not exists is_entry_closed boolean not null default false,
  -- The same while those who have gone may still buy themselves in again: nobody may enter until that is decided.
  add column if not exists is_in_money boolean not null default false;
-- Earlier versions didn't keep these moments.
do $$ begin
  if app.is_to_repair('pauses') then
    update online_poker_tournaments set paused_at = coalesce(level_end_at - seconds_left * interval '1 second', now())
      where status = 'paused' and paused_at is null;
  end if;
end $$;
-- Hands that were in play when their level and round were not kept yet.
do $$ begin
  if app.is_to_repair('levels of hands') then
    update poker_hands as hand set tournament_level = current_level,
        tournament_round = case when is_hand_for_hand then hand_round end
      from poker_tables as held join online_poker_tournaments as tournament on tournament.id = held.tournament_id
      where held.current_hand_id = hand.id and hand.tournament_level is null;
  end if;
end $$;

-- Beyond these limits no table could be opened for it, or play the level.
alter table online_poker_tournaments drop constraint if exists online_poker_tournaments_times;
alter table online_poker_tournaments add constraint online_poker_tournaments_times check (
  action_time_seconds between 5 and 300 and time_bank_initial between 0 and 600) not valid;
alter table online_poker_tournament_levels drop constraint if exists online_poker_tournament_levels_stakes;
alter table online_poker_tournament_levels add constraint online_poker_tournament_levels_stakes check (
  is_break or small_blind between 1 and big_blind and ante >= 0) not valid;

alter table online_poker_tournament_participants
  -- The hand, or the round of hands at all tables, in which he lost everything, and his stack when it was dealt.
  add column if not exists busted_at timestamptz,
  add column if not exists busted_in text,
  add column if not exists busted_stack bigint,
  -- Until then he may buy himself in again, and nobody who went out after him gets his place.
  add column if not exists rebuy_until timestamptz,
  -- He had the table open when he got his place, and so has seen it.
  add column if not exists was_there boolean not null default false,
  -- When play went on after so long that he may be anywhere by now.
  add column if not exists called_back_at timestamptz;

alter table online_poker_tournament_participants alter column busted_stack type bigint;

-- Changes that administrators have asked for and that wait for the end of a hand.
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

-- Whose entry was taken back by somebody else before the tournament began. It waits here until he has read it.
create table if not exists online_cancellations (
  id uuid primary key default gen_random_uuid(),
  player_id uuid not null references players on delete cascade,
  tournament_id uuid not null,
  name text not null,
  buy_in integer not null,
  -- Why the tournament goes on without him; empty where it was deleted.
  reason text,
  deleted_at timestamptz not null default now()
);
create index if not exists online_cancellations_player_id_idx on online_cancellations (player_id);
call app.reset_access('online_cancellations');
grant select, delete on online_cancellations to authenticated;
create policy "players read what they have yet to hear" on online_cancellations for select to authenticated
  using (player_id in (select app.my_players()));
create policy "players have read it" on online_cancellations for delete to authenticated
  using (player_id in (select app.my_players()));

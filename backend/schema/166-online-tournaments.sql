-- What online tournaments keep beside their records.

alter table online_poker_tournaments
  -- What was left of the level when it was paused.
  add column if not exists seconds_left integer,
  -- Before these moments no hand begins: after the start, and until a break is over.
  add column if not exists deals_at timestamptz,
  -- Counts the hands that all tables have played together.
  add column if not exists hand_round integer not null default 0;

alter table online_poker_tournament_participants
  -- Lost everything in this hand (or round of hands), with so much in front of him when it was dealt.
  add column if not exists busted_at timestamptz,
  add column if not exists busted_in text,
  add column if not exists busted_stack integer,
  -- Until then he may buy himself in again, and nobody who went out after him gets his place.
  add column if not exists rebuy_until timestamptz;

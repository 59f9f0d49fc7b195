-- What a tournament leaves: payouts, results, and the clubs' own ratings.

create table if not exists tournament_payouts (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid not null references tournaments on delete cascade,
  place integer not null check (place > 0),
  percentage numeric not null check (percentage >= 0),
  amount integer default 0,
  rps_points integer default 0,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tournament_id, place)
);

-- `amount` is what somebody has typed. Earlier versions stored what each share was worth at that moment: then one fund explains
-- all of them.
do $$ begin
  if app.is_to_repair('roubles of prizes') then
    update tournament_payouts set amount = 0 where amount > 0 and tournament_id in (
      select tournament_id from tournament_payouts where percentage > 0 group by tournament_id
      having max((amount - 0.5) / percentage) <= min((amount + 0.5) / percentage));
  end if;
end $$;

-- Results outlive their tournament, and know what it was. A player may have several of one game, as in the
-- histories that clubs bring along.
create table if not exists game_results (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid references tournaments on delete set null,
  player_id uuid not null references players on delete cascade,
  position integer,
  elo_before integer,
  elo_after integer,
  elo_change integer,
  prize_amount integer,
  created_at timestamptz not null default now()
);
alter table game_results drop constraint if exists game_results_tournament_id_player_id_key;

create table if not exists club_ratings (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null references clans on delete cascade,
  player_id uuid not null references players on delete cascade,
  elo_rating integer not null default 100,
  base_elo integer default 100,
  games_played integer not null default 0,
  wins integer not null default 0,
  top3_finishes integer not null default 0,
  games_played_imported integer default 0,
  wins_imported integer default 0,
  top3_imported integer default 0,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (player_id, clan_id)
);
create index if not exists club_ratings_clan_id_idx on club_ratings (clan_id, elo_rating desc);

-- A rating or a number of games that somebody has set is a base: results count on top of it from then on.
alter table club_ratings
  add column if not exists rated_since timestamptz not null default '-infinity',
  add column if not exists played_since timestamptz not null default '-infinity';
-- The same over all clubs.
alter table players
  add column if not exists base_elo integer not null default 100,
  add column if not exists rated_since timestamptz not null default '-infinity',
  add column if not exists played_since timestamptz not null default '-infinity';
-- Evenings that were over in these times add nothing, also where they are entered later: he has begun anew since, or the figure was
-- set by somebody who knew that very evening.
alter table club_ratings
  add column if not exists rated_over tstzmultirange not null default '{}',
  add column if not exists played_over tstzmultirange not null default '{}';
alter table players
  add column if not exists rated_over tstzmultirange not null default '{}',
  add column if not exists played_over tstzmultirange not null default '{}';

-- The clubs to which people with an account have come themselves, also those that they or the club have left since.
create table if not exists app.joined_clubs (
  player_id uuid not null references players on delete cascade,
  clan_id uuid not null,
  primary key (player_id, clan_id)
);

-- Clubs that people have left: their profiles don't name them, even if the club enters them again.
create table if not exists app.refused_clubs (
  player_id uuid not null references players on delete cascade,
  clan_id uuid not null references clans on delete cascade,
  primary key (player_id, clan_id)
);

alter table game_results
  add column if not exists game_id uuid,
  add column if not exists clan_id uuid;
-- The figures that no longer count this result, where no such time tells it: 'rating' and 'games' over all clubs, 'club rating'
-- and 'club games'.
alter table game_results add column if not exists left_out text[] not null default '{}';
-- `created_at` is when the evening was played, whenever somebody entered it. Whether a result comes on top of a rating that was set
-- by hand depends on when it was counted.
-- Writing the whole table anew takes a tenth of the time that its rows take one by one.
do $$ begin
  if not exists (select from pg_attribute where attrelid = 'game_results'::regclass and attname = 'counted_at') then
    alter table game_results add column counted_at timestamptz;
    alter table game_results alter column counted_at type timestamptz using created_at;
  end if;
end $$;
update game_results set counted_at = created_at where counted_at is null;
create index if not exists game_results_tournament_id_idx on game_results (tournament_id);
create index if not exists game_results_game_id_idx on game_results (game_id);
create index if not exists game_results_clan_id_idx on game_results (clan_id, created_at desc);
create index if not exists game_results_player_id_idx on game_results (player_id, created_at desc);
create index if not exists game_results_player_id_clan_id_tournament_id_idx
  on game_results (player_id, clan_id, tournament_id);
drop index if exists game_results_player_id_clan_id_idx;
create index if not exists game_results_created_at_idx on game_results (created_at);

create or replace function app.note_game() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.game_id := coalesce(new.game_id, new.tournament_id, new.id);
  new.clan_id := coalesce(new.clan_id, (select clan_id from public.tournaments where id = new.tournament_id));
  new.counted_at := coalesce(new.counted_at, new.created_at);
  return new;
end $$;
create or replace trigger note_game before insert on game_results for each row execute function app.note_game();

-- How many results there are in a club, in all rows together: each change adds what it has changed, so that nobody counts them
-- and no change waits for another.
create table if not exists app.result_counts (clan_id uuid, results bigint not null);
create or replace function app.count_results() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.result_counts
    select clan_id, count(*) * case tg_op when 'DELETE' then -1 else 1 end from changed group by clan_id;
  return null;
end $$;
create or replace trigger count_new after insert on game_results referencing new table as changed
  for each statement execute function app.count_results();
create or replace trigger count_deleted after delete on game_results referencing old table as changed
  for each statement execute function app.count_results();
delete from app.result_counts;
insert into app.result_counts select clan_id, count(*) from game_results group by clan_id;
grant select on app.result_counts to anon, authenticated;

call app.keep_updated_at('tournament_payouts', 'club_ratings');
call app.publish_changes('tournament_payouts', 'game_results');

call app.close_with_tournament('tournament_payouts');

call app.reset_access('tournament_payouts', 'game_results', 'club_ratings');

grant select on tournament_payouts, game_results, club_ratings to anon, authenticated;
grant insert (tournament_id, place, percentage, amount, rps_points), update (place, percentage, amount, rps_points), delete
  on tournament_payouts to authenticated;

call app.show_with_tournament('tournament_payouts');
create policy "who runs the tournament writes" on tournament_payouts to authenticated
  using ((select app.is_admin()) or tournament_id in (select app.my_tournaments()));
-- A club's results count towards ratings everywhere, so nobody writes them as rows: procedures count them,
-- and know how far a correction may go.
create policy "whoever sees the club reads its results, players their own" on game_results for select
  using (clan_id is null or clan_id in (select app.public_clubs()) or clan_id in (select app.my_clubs())
    or player_id in (select app.my_players()) or tournament_id in (select app.my_evenings()));
create policy "whoever sees the club reads its ratings" on club_ratings for select
  using (clan_id in (select app.open_clubs()));

-- Lists for players read this view: the tournament and how many are in it.
create or replace view tournaments_display with (security_invoker = true) as
  select tournaments.*, coalesce(entries, 0) as participant_count, coalesce(rps_pool, 0) as total_rps_pool
  from tournaments left join tournament_counts on tournament_id = tournaments.id;
grant select on tournaments_display to anon, authenticated, service_role;

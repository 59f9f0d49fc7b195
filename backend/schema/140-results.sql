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

-- Results outlive their tournament. A player may have several of one tournament, which then counts as
-- one game: histories that clubs bring along are like that.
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
create index if not exists game_results_tournament_id_idx on game_results (tournament_id);
create index if not exists game_results_player_id_idx on game_results (player_id, created_at desc);
create index if not exists game_results_created_at_idx on game_results (created_at);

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

call app.keep_updated_at('tournament_payouts', 'club_ratings');
call app.publish_changes('tournament_payouts', 'game_results');

call app.reset_access('tournament_payouts', 'game_results', 'club_ratings');

grant select on tournament_payouts, game_results, club_ratings to anon, authenticated;
grant insert, update, delete on tournament_payouts to authenticated;

create policy "everyone reads payouts" on tournament_payouts for select using (true);
create policy "who runs the tournament writes" on tournament_payouts to authenticated
  using ((select app.is_admin()) or tournament_id in (select app.my_tournaments()));
-- A club's results count towards ratings everywhere, so nobody writes them as rows: procedures count them,
-- and know how far a correction may go.
create policy "everyone reads results" on game_results for select using (true);
create policy "everyone reads ratings" on club_ratings for select using (true);

-- Lists for players read this view: the tournament and how many are in it.
drop view if exists tournaments_display;
create view tournaments_display with (security_invoker = true) as
  select tournaments.*, field.participant_count, field.total_rps_pool
  from tournaments
  cross join lateral (
    select
      count(*)::integer as participant_count,
      -- A tenth of what was paid, each kind of entry rounded by itself.
      (round(count(*) * coalesce(nullif(participation_fee, 0), buy_in, 0) / 10.0)
        + round(coalesce(sum(reentries), 0) * coalesce(nullif(reentry_fee, 0), rebuy_cost, 0) / 10.0)
        + round(coalesce(sum(additional_sets), 0) * coalesce(nullif(additional_fee, 0), addon_cost, 0) / 10.0)
      )::bigint as total_rps_pool
    from tournament_registrations where tournament_id = tournaments.id
  ) as field;
grant select on tournaments_display to anon, authenticated, service_role;

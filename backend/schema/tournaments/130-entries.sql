-- Who plays: entries, knockouts and bounties.

create table if not exists tournament_registrations (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid not null references tournaments on delete cascade,
  -- The only reference to players: embedded reads rely on there being one.
  player_id uuid not null references players on delete cascade,
  status text not null default 'registered' check (status in (
    'registered', 'confirmed', 'waitlisted', 'playing', 'active', 'eliminated', 'winner')),
  chips bigint not null default 0 check (chips >= 0),
  -- (table - 1) x the tournament's seats per table + seat.
  seat_number integer check (seat_number > 0),
  reentries integer not null default 0 check (reentries >= 0),
  additional_sets integer not null default 0 check (additional_sets >= 0),
  -- Names of earlier versions, kept equal to the two above. So is `position` to `final_position`.
  rebuys integer not null default 0,
  addons integer not null default 0,
  pending_reentry boolean not null default false,
  pending_reentry_at timestamptz,
  pending_addon boolean not null default false,
  pending_addon_at timestamptz,
  final_position integer,
  position integer,
  eliminated_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (tournament_id, player_id)
);
create index if not exists tournament_registrations_player_id_idx on tournament_registrations (player_id);
create index if not exists tournament_registrations_created_at_idx on tournament_registrations (created_at);

-- Lists add these up for all tournaments together, and one sum too large would fail for everybody.
alter table tournament_registrations drop constraint if exists tournament_registrations_bought;
alter table tournament_registrations add constraint tournament_registrations_bought
  check (reentries <= 1000 and additional_sets <= 1000) not valid;

-- What became of the player's last requests, and when; empty until they are answered.
alter table tournament_registrations
  add column if not exists reentry_granted boolean,
  add column if not exists addon_granted boolean,
  add column if not exists answered_at timestamptz;

-- Whether the player has entered himself. What others have entered him in, he can always leave.
alter table tournament_registrations add column if not exists is_own boolean not null default false;

-- The chips that came into play with an entry. Whatever became of them, so many leave it with him.
alter table tournament_registrations add column if not exists sold_chips bigint not null default 0;
-- In the end one player has them all.
alter table tournament_registrations alter column chips type bigint, alter column sold_chips type bigint;

-- What a director has counted last at the table: nobody counts over it, or takes an earlier count back, who hasn't seen it.
alter table tournament_registrations add column if not exists counted_chips bigint;

-- What a club had noted about players who were entered with contacts, and what it noted then, for the way back.
create table if not exists app.typed_contacts (
  entry_id uuid primary key references tournament_registrations on delete cascade,
  before jsonb not null,
  written jsonb not null
);

-- Of a player whose elimination was undone: when he had gone out, and when he was back. If it was only to name somebody else,
-- he or another one goes out as of then.
alter table tournament_registrations
  add column if not exists was_out_at timestamptz,
  add column if not exists back_at timestamptz;

create table if not exists knockouts (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid not null references tournaments on delete cascade,
  eliminator_id uuid not null references players on delete cascade,
  eliminated_id uuid not null references players on delete cascade,
  bounty_rps integer default 0,
  created_at timestamptz not null default now()
);
create index if not exists knockouts_tournament_id_idx on knockouts (tournament_id);
create index if not exists knockouts_eliminator_id_idx on knockouts (eliminator_id);
create index if not exists knockouts_eliminated_id_idx on knockouts (eliminated_id);

-- The re-entry that the player bought at once; empty when he went out.
alter table knockouts add column if not exists reentry integer;

-- What happened to the entries in play, in that order. Each thing is undone by what stands here, whatever came after it.
create table if not exists app.entry_notes (
  id bigint generated always as identity primary key,
  tournament_id uuid not null references tournaments on delete cascade,
  -- The entry, which may be gone by now, and how it was before.
  entry_id uuid not null,
  before jsonb not null,
  -- Of a player who went out, gave an entry back or was removed: the chips that he left, and who got them, in equal parts, the
  -- first of them one more. Below 0 they have made up for what was missing.
  heirs uuid[] not null default '{}',
  chips bigint not null default 0,
  is_undone boolean not null default false,
  eliminated_at timestamptz,
  -- Who knocked him out, what that won him, and the re-entry with which the player came back, or stayed. The knockout may be
  -- gone by now, as it goes with either player.
  knocker_id uuid references players on delete set null,
  knockout_id uuid,
  reentry integer,
  unique (entry_id, eliminated_at)
);
alter table app.entry_notes alter column chips type bigint, drop constraint if exists entry_notes_knockout_id_fkey;
create index if not exists entry_notes_tournament_id_idx on app.entry_notes (tournament_id);
alter table app.entry_notes add column if not exists noted_at timestamptz not null default clock_timestamp();

-- Prices and stacks that a tournament had before its club changed them, as long as it is played (`228-changed-terms.sql`).
create table if not exists app.ended_terms (
  id bigint generated always as identity primary key,
  tournament_id uuid not null references tournaments on delete cascade,
  ended_at timestamptz not null default clock_timestamp(),
  terms jsonb not null
);
create index if not exists ended_terms_tournament_id_idx on app.ended_terms (tournament_id);

do $$ begin
  -- Earlier versions didn't note who got the chips, so it counts who is in play now.
  if to_regclass('app.eliminations') is not null then
    update tournament_registrations as entry
      set sold_chips = case when entry.status in ('registered', 'confirmed', 'waitlisted') then chips
        else least(2147483647, starting_chips + reentries * coalesce(nullif(reentry_chips, 0), rebuy_chips, 0)::bigint
          + additional_sets * coalesce(nullif(additional_chips, 0), addon_chips, 0)::bigint) end
      from tournaments where tournaments.id = tournament_id and not app.is_finished(tournaments.status);
    insert into app.entry_notes (tournament_id, entry_id, before, heirs, chips, eliminated_at, knocker_id, knockout_id, reentry)
      select entry.tournament_id, entry.id, to_jsonb(entry) || jsonb_build_object('seat_number', gone.seat_number),
        array(select id from tournament_registrations as heir
          where heir.tournament_id = entry.tournament_id and heir.status = 'playing' order by chips desc, id),
        gone.chips, gone.eliminated_at, gone.knocker_id, won.id, gone.reentry
      from app.eliminations as gone join tournament_registrations as entry on entry.id = registration_id
        join tournaments on tournaments.id = entry.tournament_id and not app.is_finished(tournaments.status)
        left join lateral (
          select id from knockouts where knockouts.tournament_id = entry.tournament_id and eliminated_id = entry.player_id
            and reentry is null and knockouts.created_at >= gone.eliminated_at order by created_at limit 1) as won on true
      where gone.eliminated_at = entry.eliminated_at or gone.reentry is not null order by gone.eliminated_at
    on conflict do nothing;
    insert into app.entry_notes (tournament_id, entry_id, before, knocker_id, knockout_id, reentry)
      select entry.tournament_id, entry.id, to_jsonb(entry), eliminator_id, knockouts.id, reentry
      from knockouts join tournament_registrations as entry on (entry.tournament_id, player_id)
          = (knockouts.tournament_id, eliminated_id)
        join tournaments on tournaments.id = entry.tournament_id and not app.is_finished(tournaments.status)
      where reentry is not null and not exists (select from app.entry_notes where knockout_id = knockouts.id);
    drop table app.eliminations;
  end if;
end $$;

create table if not exists tournament_bounty_targets (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid not null references tournaments on delete cascade,
  player_id uuid not null references players on delete cascade,
  bounty_rps integer not null check (bounty_rps > 0),
  is_active boolean not null default true,
  claimed_by uuid references players on delete set null,
  claimed_at timestamptz,
  created_at timestamptz not null default now()
);
-- One price on a head at a time: who was knocked out and plays again can be given another.
alter table tournament_bounty_targets
  drop constraint if exists tournament_bounty_targets_tournament_id_player_id_key;
create unique index if not exists tournament_bounty_targets_active_key
  on tournament_bounty_targets (tournament_id, player_id) where is_active;
create index if not exists tournament_bounty_targets_player_id_idx on tournament_bounty_targets (player_id);

-- It tells whether an evening is still played. Whoever turns out to be another player hasn't done anything in it.
create or replace trigger a_touch before update on tournament_registrations
  for each row when (old.player_id = new.player_id) execute function app.touch();
call app.publish_changes('tournament_registrations', 'knockouts', 'tournament_bounty_targets');

-- The ticket that has paid the fee in place of money.
alter table tournament_registrations add column if not exists ticket_id uuid;
-- The one that came back when the evening was forgotten: it pays again if the evening goes on.
alter table tournament_registrations add column if not exists freed_ticket_id uuid;
-- What was sold keeps its price and its chips when its club changes them: they stand here by the tournament's column, in the
-- order of selling. Whatever isn't listed follows the tournament, so mostly this is empty.
alter table tournament_registrations add column if not exists earlier_terms jsonb;

-- What a tournament asks and gives for each thing that it sells. The older columns tell it where the present ones are empty or
-- 0, as on every screen.
create or replace function app.entry_fee(tournament tournaments) returns bigint
language sql immutable as $$
  select coalesce(nullif(tournament.participation_fee, 0), tournament.buy_in, 0)::bigint
$$;
create or replace function app.reentry_fee(tournament tournaments) returns bigint
language sql immutable as $$
  select coalesce(nullif(tournament.reentry_fee, 0), tournament.rebuy_cost, 0)::bigint
$$;
create or replace function app.addon_fee(tournament tournaments) returns bigint
language sql immutable as $$
  select coalesce(nullif(tournament.additional_fee, 0), tournament.addon_cost, 0)::bigint
$$;

-- What so many sold things cost, by the list of an entry.
create or replace function app.sum_of_terms(listed jsonb, sold integer, present bigint) returns bigint
language sql immutable as $$
  select (sold - coalesce(jsonb_array_length(listed), 0)) * present
    + coalesce((select sum(term::bigint) from jsonb_array_elements_text(listed) as term), 0)::bigint
$$;

-- What an entry was worth, and its re-entries and add-ons. Mostly there is no list: then these are plain sums, since all entries
-- of a club are added up at once.
create or replace function app.entry_part(tournament tournaments, entry tournament_registrations) returns bigint
language sql immutable as $$
  select case when entry.earlier_terms is null then app.entry_fee(tournament)
    else app.sum_of_terms(entry.earlier_terms -> 'participation_fee', 1, app.entry_fee(tournament)) end
$$;
create or replace function app.reentry_part(tournament tournaments, entry tournament_registrations) returns bigint
language sql immutable as $$
  select case when entry.earlier_terms is null then entry.reentries * app.reentry_fee(tournament)
    else app.sum_of_terms(entry.earlier_terms -> 'reentry_fee', entry.reentries, app.reentry_fee(tournament)) end
$$;
create or replace function app.addon_part(tournament tournaments, entry tournament_registrations) returns bigint
language sql immutable as $$
  select case when entry.earlier_terms is null then entry.additional_sets * app.addon_fee(tournament)
    else app.sum_of_terms(entry.earlier_terms -> 'additional_fee', entry.additional_sets, app.addon_fee(tournament)) end
$$;
create or replace function app.entry_worth(tournament tournaments, entry tournament_registrations) returns bigint
language sql immutable as $$
  select app.entry_part(tournament, entry) + app.reentry_part(tournament, entry) + app.addon_part(tournament, entry)
$$;
create or replace function app.entry_money(tournament tournaments, entry tournament_registrations) returns bigint
language sql immutable as $$
  select app.entry_worth(tournament, entry)
    - case when entry.ticket_id is null then 0 else app.entry_part(tournament, entry) end
$$;

-- Sums for lists of tournaments, which don't read the entries themselves.
create or replace view tournament_counts with (security_barrier) as
select tournament_id, count(*)::integer as entries, coalesce(sum(reentries), 0)::integer as reentries,
  coalesce(sum(additional_sets), 0)::integer as additional_sets, count(ticket_id)::integer as tickets,
  -- Roubles that were paid for them.
  coalesce(sum(app.entry_part(record, entry)) filter (where ticket_id is null), 0)::bigint as entry_money,
  sum(app.reentry_part(record, entry))::bigint as reentry_money,
  sum(app.addon_part(record, entry))::bigint as addon_money,
  count(*) filter (where entry.status = 'playing')::integer as playing,
  coalesce(sum(chips) filter (where entry.status = 'playing'), 0) as chips,
  -- Starting stacks that players in play have paid for without holding any chips yet.
  coalesce(sum(1 + reentries + additional_sets) filter (where entry.status = 'playing' and chips = 0), 0) as missing_stacks,
  -- The points that the paid places share: what each entry costs, in whole points.
  sum(floor(app.entry_worth(record, entry) * coalesce((record).points_per_rouble, (select app.points_per_rouble()))))::bigint as rps_pool,
  -- The number of tables at which somebody sits.
  count(distinct (seat_number - 1) / coalesce(nullif((record).players_per_table, 0), 9))
    filter (where entry.status = 'playing')::integer as tables
from tournament_registrations as entry join app.open_tournaments as held on held.id = tournament_id group by tournament_id;
grant select on tournament_counts to anon, authenticated;

create or replace function app.keep_entry() returns trigger
language plpgsql as $$
begin
  if new.status = 'eliminated' then
    new.eliminated_at := coalesce(new.eliminated_at, clock_timestamp());
  elsif tg_op = 'UPDATE' and old.status = 'eliminated' then
    if new.reentries <> old.reentries then
      new.was_out_at := null;
      new.back_at := null;
    elsif old.was_out_at is null or exists (select from public.tournament_registrations
      where tournament_id = old.tournament_id and eliminated_at > old.eliminated_at)
    then
      -- Otherwise only his last going out was a slip, and the one before is still in question.
      new.was_out_at := old.eliminated_at;
      new.back_at := clock_timestamp();
    end if;
    -- Back in play he has no place yet, and his old seat may be taken.
    new.eliminated_at := null;
    new.final_position := null;
    new.seat_number := nullif(new.seat_number, old.seat_number);
  elsif tg_op = 'UPDATE' and app.in_play(old.status) and not app.in_play(new.status) then
    -- He was confirmed by mistake, and may have been the last one left.
    new.final_position := null;
  end if;
  if tg_op = 'UPDATE' and (new.reentries > old.reentries or old.status = 'eliminated' and new.status <> old.status) then
    -- What he had been refused he has by now, or doesn't need. An answer that comes with it is noted after this.
    new.reentry_granted := nullif(new.reentry_granted, false);
  end if;
  if tg_op = 'UPDATE' and new.additional_sets > old.additional_sets then
    new.addon_granted := nullif(new.addon_granted, false);
  end if;
  if tg_op = 'INSERT' then
    new.is_own := app.owns_player(new.player_id) or new.is_own and not app.writes_directly();
  else
    new.is_own := old.is_own;
  end if;
  -- Until he is in play, his stack is what he is sold.
  if tg_op = 'INSERT' or array[old.status, new.status] && array['registered', 'confirmed', 'waitlisted'] then
    new.sold_chips := new.chips;
  end if;
  if tg_op = 'UPDATE' and (new.reentries < old.reentries or new.additional_sets < old.additional_sets) then
    -- He gives back what he has bought last.
    new.earlier_terms := app.earlier_terms(new);
  end if;
  new.rebuys := new.reentries;
  new.addons := new.additional_sets;
  new.position := new.final_position;
  return new;
end $$;
create or replace trigger keep before insert or update on tournament_registrations
  for each row execute function app.keep_entry();

-- A player asks for a re-entry or an add-on by his own entry; the rest of the row is the director's.
create or replace function app.guard_entry() returns trigger
language plpgsql as $$
declare
  requests constant text[] := array[
    'pending_reentry', 'pending_reentry_at', 'pending_addon', 'pending_addon_at', 'updated_at'];
begin
  if not app.writes_directly() or app.runs_tournament(old.tournament_id) then
    return new;
  elsif to_jsonb(new) - requests <> to_jsonb(old) - requests then
    perform app.refuse('Фишки, места и статус меняет только директор турнира');
  end if;
  perform app.keep_pace();
  return new;
end $$;
create or replace trigger guard before update on tournament_registrations
  for each row execute function app.guard_entry();

-- Notes how the director answered a player's request. A request that ends because the player goes out has no answer.
create or replace function app.note_answer() returns trigger
language plpgsql as $$
declare
  is_going_out constant boolean := new.status = 'eliminated' and old.status <> 'eliminated';
begin
  if new.pending_reentry > old.pending_reentry or new.pending_addon > old.pending_addon then
    new.reentry_granted := null;
    new.addon_granted := null;
    new.answered_at := null;
  elsif not is_going_out then
    if new.pending_reentry < old.pending_reentry then
      new.reentry_granted := new.reentries > old.reentries;
    end if;
    if new.pending_addon < old.pending_addon then
      new.addon_granted := new.additional_sets > old.additional_sets;
    end if;
    new.answered_at := clock_timestamp();
  end if;
  return new;
end $$;
create or replace trigger note_answer before update on tournament_registrations
  for each row when (old.pending_reentry <> new.pending_reentry or old.pending_addon <> new.pending_addon)
  execute function app.note_answer();

-- A mistyped seat number, such as the player's stack, would open thousands of tables. So there are at most ten tables or, in
-- large fields, half as many as players.
create or replace function app.refuse_far_seats() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  far record;
begin
  -- Whoever sits there already stays when the field becomes smaller.
  if tg_op = 'UPDATE' then
    if not exists (
      select id, seat_number from changed where seat_number is not null except select id, seat_number from before)
    then
      return null;
    end if;
  end if;
  select seat, table_number into far from (
    select tournament_id, max(seat_number) as seat from changed group by tournament_id
  ) as farthest
    join public.tournaments on tournaments.id = tournament_id
    cross join lateral (select (seat - 1) / coalesce(players_per_table, 9) + 1 as table_number) as place
    where table_number > 10 and table_number > greatest(max_players, (
      select count(*) from public.tournament_registrations as entry where entry.tournament_id = tournaments.id)) / 2
    limit 1;
  if found then
    raise exception 'Место %: стола % в этом турнире нет', far.seat, far.table_number;
  end if;
  return null;
end $$;
create or replace trigger refuse_far_seats_of_new after insert on tournament_registrations
  referencing new table as changed for each statement execute function app.refuse_far_seats();
create or replace trigger refuse_far_seats after update on tournament_registrations
  referencing new table as changed old table as before for each statement execute function app.refuse_far_seats();

-- A player may take his entry back until play has begun and the director has seated him.
create or replace function app.may_leave(entry public.tournament_registrations) returns boolean
language sql stable as $$
  select entry.status in ('registered', 'confirmed', 'waitlisted') and entry.final_position is null
    and (entry.seat_number is null or not exists (
      select from public.tournaments where id = entry.tournament_id and app.is_live(status) and not is_forgotten))
$$;

-- Whether somebody plays in a tournament, or did before he was removed.
create or replace function app.has_entered(tournament uuid, player uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.tournament_registrations where tournament_id = tournament and player_id = player)
    or exists (select from app.entry_notes where tournament_id = tournament and before ->> 'player_id' = player::text)
$$;

call app.close_with_tournament('tournament_registrations', 'tournament_bounty_targets');

call app.reset_access('tournament_registrations', 'knockouts', 'tournament_bounty_targets');

-- A new row's id is the database's own, since notes name entries that are gone. A target's may come from the form: nothing
-- else names it.
grant select on tournament_registrations, knockouts, tournament_bounty_targets to anon, authenticated;
grant insert (tournament_id, player_id, status, chips, seat_number, reentries, additional_sets, final_position, eliminated_at),
  update (status, chips, seat_number, reentries, additional_sets, final_position, eliminated_at,
          pending_reentry, pending_reentry_at, pending_addon, pending_addon_at),
  delete on tournament_registrations to authenticated;
grant insert (id, tournament_id, player_id, bounty_rps), update (id, tournament_id, player_id, bounty_rps), delete
  on tournament_bounty_targets to authenticated;

call app.show_with_tournament('tournament_registrations', 'knockouts', 'tournament_bounty_targets');

create policy "who runs the tournament writes" on tournament_registrations to authenticated
  using ((select app.is_admin()) or tournament_id in (select app.my_tournaments()));
create policy "players send requests" on tournament_registrations for update to authenticated
  using (player_id in (select app.my_players()));
create policy "players cancel until they are seated" on tournament_registrations for delete to authenticated
  using (player_id in (select app.my_players()) and app.may_leave(tournament_registrations));

create policy "who runs the tournament puts prices on its players, until they are won" on tournament_bounty_targets
  to authenticated using (is_active and ((select app.is_admin()) or tournament_id in (select app.my_tournaments())))
  with check (app.has_entered(tournament_id, player_id)
    and ((select app.is_admin()) or tournament_id in (select app.my_tournaments())));

-- Live tournaments: the record with its shared clock, blind levels, and the templates of both.

create table if not exists tournaments (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid references clans on delete cascade,
  name text not null check (btrim(name) <> ''),
  description text default '',
  start_time timestamptz not null,
  tournament_format text default 'freezeout' check (tournament_format in (
    'freezeout', 'reentry-additional', 'knockout',
    'reentry', 'additional', 'rebuy', 'pko', 'bounty', 'turbo', 'satellite')),
  participation_fee integer default 1000,
  starting_chips integer not null default 10000,
  -- Empty or 0: no limit.
  max_players integer default 9,
  reentry_fee integer default 0,
  reentry_chips integer default 0,
  reentry_end_level integer,
  additional_fee integer default 0,
  additional_chips integer default 0,
  additional_start_level integer,
  additional_level integer,
  additional_x2_enabled boolean not null default false,
  knockout_bounty integer default 0,
  break_start_level integer default 4,
  background_image_url text,
  voice_control_enabled boolean not null default false,

  is_published boolean not null default false,
  status text not null default 'scheduled' check (status in (
    'scheduled', 'registration', 'running', 'paused', 'finished', 'completed',
    'cancelled', 'upcoming', 'active')),
  registration_open boolean not null default false,
  is_archived boolean not null default false,
  started_at timestamptz,
  finished_at timestamptz,
  players_per_table integer check (players_per_table between 2 and 10),

  -- The clock. While `level_started_at` is set, time left = `timer_duration` less the seconds since
  -- then; otherwise it is `timer_remaining`.
  current_level integer,
  current_small_blind integer,
  current_big_blind integer,
  timer_duration integer default 1200,
  timer_remaining integer default 1200,
  level_started_at timestamptz,

  -- Names of earlier versions: read where the present column is empty or 0, never written.
  buy_in integer,
  rebuy_cost integer,
  addon_cost integer,
  rebuy_chips integer,
  addon_chips integer,
  rebuy_end_level integer,
  addon_level integer,
  last_voice_command text,
  voice_session_id text,

  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
-- When the club's players were last told that they can enter, and which start they read.
alter table tournaments
  add column if not exists announced_at timestamptz,
  add column if not exists announced_start timestamptz;
-- The director has closed registration himself: no change of levels opens it again.
alter table tournaments add column if not exists is_closed_by_hand boolean not null default false;
-- What its results were counted with: another rate doesn't change past evenings before they are counted anew. That is due once
-- somebody has changed the prizes of one that is over.
alter table tournaments
  add column if not exists points_per_rouble numeric,
  add column if not exists is_recount_due boolean not null default false;
-- The seconds of the current level that wait until a break is over which somebody has called in the middle of it.
alter table tournaments add column if not exists level_left integer;
-- When somebody last began it, paused it, went on with it or set its clock. Levels that pass by themselves are no play.
alter table tournaments add column if not exists led_at timestamptz;
-- Its club never began it, or never ended it: `app.is_left_alone`. It is past for everybody until somebody goes on with it.
drop function if exists public.is_forgotten(public.tournaments);
alter table tournaments add column if not exists is_forgotten boolean not null default false;
-- Of the place where it is played: that of the device on which its start was typed. Empty means Moscow.
alter table tournaments add column if not exists time_zone text;
-- It has to exist. With other figures in its name it would be a rule that only this database understands.
alter table tournaments drop constraint if exists tournaments_time_zone;
alter table tournaments add constraint tournaments_time_zone check (
  timezone(time_zone, timestamptz 'epoch') < 'infinity' and (time_zone like 'Etc/GMT%' or time_zone !~ '\d'));
-- Of those from before there were zones the club's city tells.
do $$ begin
  if app.is_to_repair('time zones') then
    update tournaments set time_zone = zone
      from clans join (values
        ('Europe/Kaliningrad', 'калининград'),
        ('Europe/Samara', 'самара|тольятти|ижевск|саратов|ульяновск|астрахань'),
        ('Asia/Yekaterinburg', 'екатеринбург|челябинск|магнитогорск|пермь|уфа|тюмень|сургут|оренбург|курган'),
        ('Asia/Omsk', 'омск'),
        ('Asia/Novosibirsk', 'новосибирск|барнаул|томск|кемерово|новокузнецк'),
        ('Asia/Krasnoyarsk', 'красноярск|абакан'),
        ('Asia/Irkutsk', 'иркутск|улан-удэ'),
        ('Asia/Yakutsk', 'якутск|чита|благовещенск'),
        ('Asia/Vladivostok', 'владивосток|хабаровск'),
        ('Asia/Sakhalin', 'южно-сахалинск'),
        ('Asia/Magadan', 'магадан'),
        ('Asia/Kamchatka', 'петропавловск-камчатский')
      ) as places (zone, cities) on lower(btrim(city)) = any (string_to_array(cities, '|'))
      where clan_id = clans.id and time_zone is null;
  end if;
end $$;
-- Fees become points: below 0 they would take from the ratings of whoever plays.
alter table tournaments drop constraint if exists tournaments_fees;
alter table tournaments add constraint tournaments_fees check (
  least(participation_fee, reentry_fee, additional_fee, knockout_bounty, buy_in, rebuy_cost, addon_cost) >= 0);
create index if not exists tournaments_clan_id_idx on tournaments (clan_id, start_time);
create index if not exists tournaments_start_time_idx on tournaments (start_time);
create index if not exists tournaments_created_at_idx on tournaments (created_at);
create index if not exists tournaments_status_idx on tournaments (status, start_time);
create index if not exists tournaments_finished_at_idx on tournaments (finished_at desc nulls last);
create index if not exists tournaments_unpublished_idx on tournaments (id) where not is_published;

create table if not exists blind_levels (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid not null references tournaments on delete cascade,
  level integer not null check (level > 0),
  small_blind integer not null default 0 check (small_blind >= 0),
  big_blind integer not null default 0 check (big_blind >= 0),
  ante integer not null default 0 check (ante >= 0),
  duration integer default 1200 check (duration >= 0),
  is_break boolean not null default false,
  created_at timestamptz not null default now(),
  -- Checked when a statement ends, so that one update can renumber the levels.
  unique (tournament_id, level) deferrable
);

-- Earlier versions stored levels that nobody can play. Of what has been played nothing changes any more.
do $$ begin
  if app.is_to_repair('levels without a blind or a length') then
    update blind_levels as level set
      duration = coalesce(nullif(duration, 0), 1200),
      big_blind = case when is_break or big_blind > 0 or small_blind = 0 and ante > 0 then big_blind
        else (
          select greatest(1, max(coalesce(nullif(big_blind, 0), 2 * least(small_blind, 1000000000)))) from blind_levels as earlier
          where earlier.tournament_id = level.tournament_id and earlier.level <= level.level) end
      where (duration = 0 or big_blind = 0 and not is_break)
        and tournament_id in (select id from tournaments where status not in ('finished', 'completed'));
  end if;
end $$;
alter table blind_levels drop constraint if exists blind_levels_playable;
-- Some games have antes alone.
alter table blind_levels add constraint blind_levels_playable check (
  duration > 0 and (is_break or big_blind > 0 or small_blind = 0 and ante > 0)) not valid;

create table if not exists blind_structure_templates (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid references clans on delete cascade,
  name text not null check (btrim(name) <> ''),
  description text,
  levels jsonb not null default '[]',
  is_default boolean not null default false,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index if not exists blind_structure_templates_clan_id_idx on blind_structure_templates (clan_id);

create table if not exists tournament_templates (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid references clans on delete cascade,
  name text not null check (btrim(name) <> ''),
  description text default '',
  tournament_format text not null default 'freezeout' check (
    tournament_format in ('freezeout', 'reentry-additional', 'knockout')),
  participation_fee integer not null default 1000,
  reentry_fee integer not null default 0,
  additional_fee integer not null default 0,
  starting_chips integer not null default 10000,
  reentry_chips integer not null default 0,
  additional_chips integer not null default 0,
  max_players integer not null default 9,
  reentry_end_level integer not null default 0,
  additional_start_level integer,
  additional_level integer not null default 0,
  additional_x2_enabled boolean,
  addon_enabled boolean not null default false,
  timer_duration integer not null default 1200,
  knockout_bounty integer not null default 0,
  blind_structure_template_id uuid references blind_structure_templates on delete set null,
  custom_blind_levels jsonb,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
create index if not exists tournament_templates_clan_id_idx on tournament_templates (clan_id);

-- Kept apart from the tournament, which everybody reads.
create table if not exists app.tournament_makers (
  tournament_id uuid primary key references tournaments on delete cascade,
  account uuid not null references auth.users on delete cascade
);
create index if not exists tournament_makers_account_idx on app.tournament_makers (account);

call app.keep_updated_at('tournaments', 'blind_structure_templates', 'tournament_templates');
call app.publish_changes('tournaments', 'blind_levels');

-- Templates that refer to a structure go on with its levels when somebody deletes it, and with the structure when it comes back.
create table if not exists app.left_templates (
  template_id uuid primary key references tournament_templates on delete cascade,
  structure_id uuid not null
);
create index if not exists left_templates_structure_id_idx on app.left_templates (structure_id);
create or replace function app.leave_levels_to_templates() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  with gone_on as (
    update public.tournament_templates set custom_blind_levels = old.levels
      where blind_structure_template_id = old.id and coalesce(custom_blind_levels, '[]') = '[]' returning id
  )
  insert into app.left_templates select id, old.id from gone_on
    on conflict (template_id) do update set structure_id = excluded.structure_id;
  return old;
end $$;
create or replace trigger leave_levels before delete on blind_structure_templates
  for each row execute function app.leave_levels_to_templates();
create or replace function app.find_left_templates() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.tournament_templates as template set blind_structure_template_id = new.id, custom_blind_levels = null
    from app.left_templates as known
    where known.structure_id = new.id and template.id = known.template_id and template.blind_structure_template_id is null
      -- Somebody may have changed them since.
      and custom_blind_levels = new.levels and coalesce(new.clan_id, template.clan_id) is not distinct from template.clan_id;
  delete from app.left_templates where structure_id = new.id;
  return null;
end $$;
create or replace trigger find_left_templates after insert on blind_structure_templates
  for each row execute function app.find_left_templates();

-- Play has yet to begin.
create or replace function app.is_ahead(status text) returns boolean
language sql immutable parallel safe as $$
  select status in ('scheduled', 'upcoming', 'registration')
$$;

-- The club's finish and the platform's leave different words for the same thing.
create or replace function app.is_finished(status text) returns boolean
language sql immutable as $$
  select status in ('finished', 'completed')
$$;

-- Play has begun and isn't over, whether the clock runs or not.
create or replace function app.is_live(status text) returns boolean
language sql immutable as $$
  select status in ('running', 'active', 'paused')
$$;

-- Points that a rouble of fees adds to a tournament's pool; the usual rate where the administrators set none.
create or replace function app.points_per_rouble() returns numeric
language plpgsql stable security definer set search_path = '' as $$
begin
  return coalesce((
    select (setting_value::jsonb ->> 'pool_coefficient')::numeric from public.cms_settings
    where setting_key = 'rating_system_config'), 0.1);
exception when data_exception then
  return 0.1;
end $$;

create or replace function app.note_tournament_start() returns trigger
language plpgsql as $$
begin
  if new.status in ('running', 'active') then
    new.started_at := coalesce(new.started_at, now());
  end if;
  if tg_op = 'UPDATE' and new.is_forgotten = old.is_forgotten then
    if new.status <> old.status and app.is_live(new.status) then
      new.led_at := now();
    end if;
    -- Somebody goes on with it, has ended it, or has another day in mind.
    new.is_forgotten := old.is_forgotten and new.start_time = old.start_time
      and (new.status = old.status or new.status = 'registration');
  end if;
  return new;
end $$;
create or replace trigger note_start before insert or update of status, start_time on tournaments
  for each row execute function app.note_tournament_start();

-- Somebody may serve in two clubs, and could otherwise take a tournament along from one to the other.
create or replace function app.keep_tournament_in_club() returns trigger
language plpgsql as $$
begin
  if app.writes_directly() and not app.is_admin() then
    perform app.refuse('Турнир остаётся в своём клубе');
  end if;
  return new;
end $$;
create or replace trigger keep_club before update of clan_id on tournaments
  for each row when (new.clan_id is distinct from old.clan_id) execute function app.keep_tournament_in_club();

create or replace function app.note_maker() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.tournament_makers select new.id, auth.uid() where auth.uid() is not null;
  return null;
end $$;
create or replace trigger note_maker after insert on tournaments
  for each row execute function app.note_maker();

-- Whether the caller has made the tournament; requests may ask for it like for a column.
create or replace function public.is_own(tournament public.tournaments) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from app.tournament_makers where tournament_id = tournament.id and account = auth.uid())
$$;
call app.offer_to('authenticated', 'public.is_own(public.tournaments)');

-- A director runs all tournaments of his club. What they are, and whether there are any, is decided by the owner, his
-- administrators, and whoever has made them.
create or replace function app.may_change(tournament public.tournaments) returns boolean
language sql stable as $$
  select app.is_club_manager(tournament.clan_id)
    or app.is_club_staff(tournament.clan_id) and public.is_own(tournament)
$$;

create or replace function app.insist_on_change(tournament public.tournaments) returns void
language plpgsql stable as $$
begin
  if not app.may_change(tournament) then
    perform app.refuse('Чужой турнир меняют и удаляют владелец клуба и администраторы');
  end if;
end $$;

-- What clients write themselves: the settings of a tournament until it is over, and afterwards what is said of it. Procedures
-- lead it through its evening. A director who hasn't made it opens and closes its entries, and shows it and its results.
create or replace function app.guard_tournament() returns trigger
language plpgsql as $$
declare
  shown constant text[] := array['is_published', 'finished_at', 'announced_at', 'updated_at'];
  said constant text[] := array['name', 'description', 'background_image_url', 'voice_control_enabled', 'is_archived'];
  evening constant text[] := array['created_at', 'started_at', 'current_level', 'current_small_blind', 'current_big_blind',
                                   'timer_duration', 'timer_remaining', 'level_started_at', 'level_left', 'led_at',
                                   'is_forgotten'];
  changed text[];
begin
  if not app.writes_directly() then
    return new;
  end if;
  changed := array(select key from jsonb_each(to_jsonb(new)) where value <> to_jsonb(old) -> key);
  if old.is_published and not new.is_published or not changed <@ (shown || array['registration_open']) then
    perform app.insist_on_change(old);
  end if;
  if app.is_finished(old.status) and not changed <@ (shown || said) then
    raise exception 'Турнир уже завершён: изменить можно только название, описание и фон' using errcode = 'PT409';
  elsif changed && evening
    or new.status <> old.status and (app.is_live(old.status) or app.is_live(new.status) or app.is_finished(new.status))
  then
    raise exception 'Турнир начинают, ведут и завершают на экране директора' using errcode = 'PT409';
  elsif new.finished_at is distinct from old.finished_at then
    new.finished_at := coalesce(old.finished_at, now());
  end if;
  return new;
end $$;
create or replace trigger guard before update on tournaments
  for each row execute function app.guard_tournament();

-- When a tournament was made, announced, began and ended is not for its maker to say: lists go by it.
create or replace function app.begin_tournament() returns trigger
language plpgsql as $$
begin
  new.created_at := now();
  new.started_at := null;
  new.finished_at := null;
  new.led_at := null;
  new.announced_at := null;
  new.announced_start := null;
  new.is_forgotten := false;
  return new;
end $$;
create or replace trigger begin_new before insert on tournaments
  for each row when (app.writes_directly()) execute function app.begin_tournament();

-- What is over is closed: only procedures correct what belongs to it.
create or replace function app.refuse_when_over() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (
    select from public.tournaments where id in (old.tournament_id, new.tournament_id) and app.is_finished(status))
  then
    raise exception 'Турнир уже завершён' using errcode = 'PT409';
  end if;
  return coalesce(new, old);
end $$;

create or replace procedure app.close_with_tournament(variadic tables regclass[])
language plpgsql as $$
declare
  target regclass;
begin
  foreach target in array tables loop
    execute format('create trigger refuse_when_over before insert or update or delete on %s
      for each row when (app.writes_directly()) execute function app.refuse_when_over()', target);
  end loop;
end $$;
call app.close_with_tournament('blind_levels');

call app.reset_access('tournaments', 'blind_levels', 'blind_structure_templates', 'tournament_templates');

grant select on tournaments, blind_levels to anon, authenticated;
grant insert, update, delete on tournaments to authenticated;
grant insert (tournament_id, level, small_blind, big_blind, ante, duration, is_break),
  update (level, small_blind, big_blind, ante, duration, is_break), delete on blind_levels to authenticated;
grant select, insert, update, delete on blind_structure_templates, tournament_templates to authenticated;

-- Of hidden clubs only their own people, and whoever has come to the evening or has a link to it. Also unpublished ones that
-- have begun: their clock hangs in the hall, where nobody signs in. Lists for players filter by `is_published`.
do $$
declare
  rule constant text := 'not app.is_draft(is_published, status)
    and (clan_id is null or clan_id in (select app.public_clubs()) or clan_id in (select app.my_clubs()))
    or id in (select app.my_evenings())';
begin
  execute format('create policy "whoever comes, hidden clubs'' their own people" on tournaments for select using (%s)', rule);
  -- The same for what asks past the row rules, and asks once a tournament.
  execute format('create or replace view app.open_tournaments as select id, tournaments as record from tournaments where %s', rule);
end $$;
grant select on app.open_tournaments to anon, authenticated;
create policy "staff write their club's, administrators all" on tournaments to authenticated
  using ((select app.is_admin()) or clan_id in (select app.my_staff_clubs()));
create policy "a director deletes none but his own, nobody one that is over before it lies in the archive" on tournaments
  as restrictive for delete to authenticated
  using (app.may_change(tournaments) and (is_archived or not app.is_finished(status)));

call app.show_with_tournament('blind_levels');
create policy "who runs the tournament writes" on blind_levels to authenticated
  using ((select app.is_admin()) or tournament_id in (select app.my_tournaments()));

create policy "everyone reads the platform's structures" on blind_structure_templates
  for select to authenticated using (clan_id is null);
create policy "staff keep their club's, administrators all" on blind_structure_templates to authenticated
  using ((select app.is_admin()) or clan_id in (select app.my_staff_clubs()));
create policy "everyone reads the platform's templates" on tournament_templates
  for select to authenticated using (clan_id is null);
create policy "staff keep their club's, administrators all" on tournament_templates to authenticated
  using ((select app.is_admin()) or clan_id in (select app.my_staff_clubs()))
  with check (((select app.is_admin()) or clan_id in (select app.my_staff_clubs()))
    -- With a structure that they can read.
    and (blind_structure_template_id is null
      or exists (select from blind_structure_templates as known where known.id = blind_structure_template_id)));

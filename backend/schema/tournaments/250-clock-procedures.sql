-- Clocks in the hall agree because every device counts by this time, in milliseconds, and not by its own.
create or replace function public.get_backend_time() returns bigint
language sql volatile set search_path = '' as $$
  select floor(extract(epoch from clock_timestamp()) * 1000)::bigint
$$;

call app.offer_to('anon', 'public.get_backend_time()');

-- Of a level that begins later only time that a director has added may be the reason. Whoever else says so has a wrong clock,
-- and every device would skip levels after him.
create or replace function app.begins_in_future(clock public.tournaments) returns boolean
language sql volatile as $$
  select clock.level_started_at > clock_timestamp()
    + make_interval(secs => 5 + greatest(0, clock.timer_remaining - clock.timer_duration))
$$;

create or replace function app.refuse_future_level() returns trigger
language plpgsql as $$
begin
  if app.begins_in_future(new) and (tg_op = 'INSERT' or new.level_started_at is distinct from old.level_started_at) then
    raise exception 'Уровень не может начаться в будущем. Проверьте время на устройстве';
  end if;
  return new;
end $$;

create or replace trigger refuse_future_level before insert or update of level_started_at on public.tournaments
  for each row execute function app.refuse_future_level();

-- Stored before that was refused. How long the level has really been played nobody knows.
do $$ begin
  if app.is_to_repair('levels in the future') then
    update public.tournaments as clock set level_started_at = now() where app.begins_in_future(clock);
  end if;
end $$;

-- The devices of a tournament keep one clock over the private channel `timer-broadcast-<id>`. Everybody may
-- listen; it obeys only those who run the tournament.
drop policy if exists "everybody hears the clocks" on realtime.messages;
create policy "everybody hears the clocks" on realtime.messages for select to anon, authenticated
  using (extension = 'broadcast' and realtime.topic() like 'timer-broadcast-%');
drop policy if exists "a clock obeys who runs its tournament" on realtime.messages;
create policy "a clock obeys who runs its tournament" on realtime.messages for insert to authenticated
  with check (extension = 'broadcast' and exists (
    select from public.tournaments
    where id = substring(realtime.topic(), '^timer-broadcast-([0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12})$')::uuid
      and app.runs_tournament(id)));

-- The clock as it stands now, whether anybody has kept it or not: each level begins where the one before it ended, and the last
-- one begins again. Devices count alike (`clockAt`). Whoever doesn't control the clock gives the one who does three seconds to say
-- what comes next.
create or replace function app.clock_now(clock public.tournaments) returns public.tournaments
language plpgsql volatile as $$
declare
  ended timestamptz;
  next public.blind_levels;
begin
  loop
    ended := clock.level_started_at + make_interval(secs => app.level_length(clock));
    exit when ended is null or ended > clock_timestamp() - interval '3 seconds';
    if clock.level_left is not null then
      -- The level goes on where a break was called.
      clock.timer_duration := coalesce((
        select nullif(duration, 0) from public.blind_levels
        where tournament_id = clock.id and level = coalesce(clock.current_level, 1)), 1200);
      clock.timer_remaining := clock.level_left;
      clock.level_started_at := ended - make_interval(secs => clock.timer_duration - clock.level_left);
      clock.level_left := null;
      continue;
    end if;
    select * into next from public.blind_levels
      where tournament_id = clock.id and level = coalesce(clock.current_level, 1)::bigint + 1;
    if not found then
      clock.level_started_at := ended + floor(extract(epoch from clock_timestamp() - interval '3 seconds' - ended)
        / app.level_length(clock)) * make_interval(secs => app.level_length(clock));
      exit;
    end if;
    clock.current_level := next.level;
    clock.current_small_blind := case when next.is_break then 0 else next.small_blind end;
    clock.current_big_blind := case when next.is_break then 0 else next.big_blind end;
    clock.timer_duration := coalesce(nullif(next.duration, 0), 1200);
    clock.timer_remaining := clock.timer_duration;
    clock.level_started_at := ended;
  end loop;
  return clock;
end $$;

-- Stores the level that is played now, and gives the tournament with it. To be called by whoever holds the tournament.
create or replace function app.keep_clock(tournament public.tournaments) returns public.tournaments
language plpgsql as $$
declare
  clock constant public.tournaments := app.clock_now(tournament);
begin
  if (clock.current_level, clock.level_left) is distinct from (tournament.current_level, tournament.level_left) then
    update public.tournaments set
      current_level = clock.current_level,
      current_small_blind = clock.current_small_blind,
      current_big_blind = clock.current_big_blind,
      timer_duration = clock.timer_duration,
      timer_remaining = clock.timer_remaining,
      level_started_at = clock.level_started_at,
      level_left = clock.level_left
      where id = tournament.id returning * into tournament;
  end if;
  return tournament;
end $$;

-- The scheduler keeps the clocks whose devices are all gone, so that lists show the level and registration closes in time.
-- A device that is still there takes over sooner, and tells the hall.
create or replace function public.keep_clocks() returns void
language plpgsql set search_path = '' as $$
declare
  tournament public.tournaments;
begin
  for tournament in
    select * from public.tournaments
    where status in ('running', 'active') and not is_forgotten
      and level_started_at + make_interval(secs => timer_duration) < now() - interval '10 seconds'
    order by id for no key update skip locked
  loop
    begin
      perform app.keep_clock(tournament);
    exception when others then
      -- One tournament with absurd values keeps no other waiting.
      raise warning 'The clock of tournament % was not kept: %', tournament.id, sqlerrm;
    end;
  end loop;
end $$;

call app.offer_to('service_role', 'public.keep_clocks()');

-- Clubs forget to end a tournament, or never begin it. Then nobody does anything in it any more, though a laptop that was left
-- open goes on with its clock. Players who enter themselves tell nothing of play. The clock of a long tournament stands over night,
-- for less than a day, and more players are left than an evening leaves whose last hand nobody noted. Some clubs use the clock alone:
-- as long as levels are to come, it is played by.
create or replace function app.is_left_alone(tournament public.tournaments) returns boolean
language plpgsql stable as $$
declare
  -- At 0 it stands by itself, after the last level.
  is_night constant boolean := tournament.level_started_at is null and tournament.timer_remaining > 0 and 2 < (
    select count(*) from public.tournament_registrations where tournament_id = tournament.id and app.in_play(status));
  has_levels_left constant boolean := tournament.level_started_at is not null and exists (
    select from public.blind_levels where tournament_id = tournament.id and level > tournament.current_level);
  long_ago constant timestamptz := now()
    - case when is_night or has_levels_left then interval '1 day' else interval '12 hours' end;
begin
  return greatest(tournament.start_time, tournament.created_at, tournament.led_at) < long_ago
    and (app.is_ahead(tournament.status) or not exists (
        select from public.tournament_registrations
        where tournament_id = tournament.id and updated_at >= long_ago and not (is_own and status = 'registered'))
      and not exists (select from public.knockouts where tournament_id = tournament.id and created_at >= long_ago));
end $$;

-- The clock of a forgotten evening stands, so that nobody who opens it brings it back: that takes somebody who goes on with it.
-- Whoever wasn't there has his ticket again, and all where play never began; where nobody was confirmed or seated, all were there.
create or replace function public.forget_evenings() returns void
language plpgsql set search_path = '' as $$
declare
  evening public.tournaments;
begin
  for evening in
    select * from public.tournaments
    where status in ('scheduled', 'upcoming', 'registration', 'running', 'active', 'paused') and not is_forgotten
      and start_time < now() - interval '12 hours' and app.is_left_alone(tournaments)
    order by id for no key update skip locked
  loop
    begin
      evening := app.keep_clock(evening);
      update public.tournaments set
        is_forgotten = true,
        status = case when app.is_live(status) then 'paused' else status end,
        timer_remaining = app.seconds_left(evening),
        level_started_at = null
        where id = evening.id;
      update public.tournament_registrations set ticket_id = null, freed_ticket_id = ticket_id
        where tournament_id = evening.id and ticket_id is not null and (
          app.is_ahead(evening.status) or status = 'registered' and seat_number is null and exists (
            select from public.tournament_registrations
            where tournament_id = evening.id and (status <> 'registered' or seat_number is not null)));
    exception when others then
      raise warning 'Tournament % was not forgotten: %', evening.id, sqlerrm;
    end;
  end loop;
end $$;

call app.offer_to('service_role', 'public.forget_evenings()');

-- What tells one stored clock from another. While it runs, the time left is only refreshed now and then, and the level
-- changes by itself. Devices count in milliseconds.
create or replace function app.is_same_clock(a public.tournaments, b public.tournaments) returns boolean
language sql volatile as $$
  select (a.status, a.current_level, a.timer_duration, date_trunc('milliseconds', a.level_started_at))
      is not distinct from (b.status, b.current_level, b.timer_duration, date_trunc('milliseconds', b.level_started_at))
    and (a.level_started_at is not null or a.timer_remaining is not distinct from b.timer_remaining)
  from app.clock_now(a) as a, app.clock_now(b) as b
$$;

-- Nobody has touched it: the same level is played, the next one has just begun where it ended, or the last one is over.
create or replace function app.has_only_gone_on(before public.tournaments, after public.tournaments) returns boolean
language sql volatile as $$
  select app.is_same_clock(before, after) or after.level_started_at is null and after.timer_remaining = 0
    or date_trunc('milliseconds', after.level_started_at)
      = date_trunc('milliseconds', before.level_started_at) + make_interval(secs => app.level_length(before))
  from app.clock_now(before) as before
$$;

-- Stores a clock if the tournament still has the one that the caller saw. Changes that waited on a device for
-- a connection come through here too, and what others have stored meanwhile stays.
create or replace function public.store_clock(
  p_tournament_id uuid, p_seen jsonb, p_change jsonb, p_key uuid default null
) returns setof public.tournaments
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(p_tournament_id);
  seen public.tournaments := jsonb_populate_record(tournament, p_seen);
  wanted public.tournaments := jsonb_populate_record(tournament, p_change);
begin
  if app.note_change('store_clock', p_key, tournament.id) then
    -- The wanted one is there already when only the answer to an earlier try was lost.
    if not app.is_same_clock(tournament, seen) and not app.is_same_clock(tournament, wanted) then
      raise exception 'Часы уже изменили на другом устройстве' using errcode = 'PT409';
    elsif wanted.status <> tournament.status and not (
      app.is_live(wanted.status) and (app.is_live(tournament.status) or app.is_ahead(tournament.status)))
    then
      raise exception 'Часы только начинают турнир и прерывают его';
    end if;
    update public.tournaments set
      status = wanted.status,
      current_level = wanted.current_level,
      current_small_blind = wanted.current_small_blind,
      current_big_blind = wanted.current_big_blind,
      timer_duration = wanted.timer_duration,
      timer_remaining = wanted.timer_remaining,
      level_started_at = wanted.level_started_at,
      -- Pages from before there were called breaks go on to the next level without a word about them.
      level_left = case when wanted.current_level = tournament.current_level then wanted.level_left end,
      led_at = case when app.has_only_gone_on(tournament, wanted) then led_at else now() end
      -- Of one that is over it stands: devices that kept it stop it once more.
      where id = tournament.id and not app.is_finished(tournament.status);
  end if;
  return query select * from public.tournaments where id = tournament.id;
end $$;

call app.offer_to('authenticated', 'public.store_clock(uuid, jsonb, jsonb, uuid)');

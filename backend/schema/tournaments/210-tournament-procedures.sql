-- The life of a tournament, its clock, and the lists that are replaced as a whole.

-- Serverless functions ask these for their caller before they act on their own authority.
create or replace function public.runs_tournament(p_tournament_id uuid) returns boolean
language sql stable set search_path = '' as $$
  select app.runs_tournament(p_tournament_id)
$$;

create or replace function public.is_director() returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_admin() or exists (select app.my_staff_clubs())
$$;

-- Gives the tournament to its staff for a change, with its clock as it stands now. Directors who press at the same moment
-- come one after the other, each seeing what the one before him did.
create or replace function app.take_tournament(tournament uuid) returns public.tournaments
language plpgsql as $$
declare
  taken public.tournaments;
begin
  perform app.need_director(tournament);
  select * into taken from public.tournaments where id = tournament for no key update;
  if taken.id is null then
    raise exception 'Турнир не найден' using errcode = 'PT404';
  end if;
  return app.keep_clock(taken);
end $$;

create or replace function app.in_play(status text) returns boolean
language sql immutable as $$
  select status in ('playing', 'active', 'winner')
$$;

-- The tournament with all its entries.
create or replace function app.take_entries(tournament uuid) returns public.tournaments
language plpgsql as $$
declare
  taken public.tournaments := app.take_tournament(tournament);
begin
  perform from public.tournament_registrations where tournament_id = tournament order by id for no key update;
  return taken;
end $$;

-- Once a tournament is over its places stand: the rating tools correct one of them and leave the others alone.
create or replace function app.insist_on_play(tournament public.tournaments) returns void
language plpgsql as $$
begin
  if app.is_finished(tournament.status) then
    raise exception 'Турнир уже завершён' using errcode = 'PT409';
  end if;
end $$;

create or replace function app.level_length(tournament public.tournaments) returns integer
language sql immutable as $$
  select coalesce(nullif(tournament.timer_duration, 0), nullif(tournament.timer_remaining, 0), 1200)
$$;

-- Of a tournament that was taken, and so has the level that is played now. The last level begins again when it is over.
create or replace function app.seconds_left(tournament public.tournaments) returns integer
language sql volatile as $$
  select case
    when passed is null then coalesce(tournament.timer_remaining, length)
    when passed < length + 3 then greatest(0, length - passed)
    else length - passed % length end
  from (select app.level_length(tournament) as length,
    floor(extract(epoch from clock_timestamp() - tournament.level_started_at))::integer as passed) as clock
$$;

-- Play goes on from the time left; the first start takes the length and blinds of level 1.
create or replace function app.run_clock(tournament public.tournaments) returns void
language plpgsql as $$
declare
  first_level public.blind_levels;
  duration integer := coalesce(tournament.timer_duration, tournament.timer_remaining, 1200);
  time_left integer := app.seconds_left(tournament);
begin
  if tournament.current_level is null then
    select * into first_level from public.blind_levels where tournament_id = tournament.id and level = 1;
    duration := coalesce(nullif(first_level.duration, 0), duration);
    time_left := duration;
  end if;
  update public.tournaments set
    status = 'running',
    current_level = coalesce(current_level, 1),
    current_small_blind = coalesce(current_small_blind, first_level.small_blind),
    current_big_blind = coalesce(current_big_blind, first_level.big_blind),
    timer_duration = duration,
    timer_remaining = time_left,
    level_started_at = coalesce(
      level_started_at, clock_timestamp() - make_interval(secs => duration - time_left))
    where id = tournament.id;
end $$;

-- Also of a tournament that was started by mistake, as long as nobody is out: then it has yet to begin. Only a caller who knows of the
-- start, made by `p_started_by`, takes it back: another may look at a page from before it.
create or replace function public.start_tournament_registration(
  tournament_id_param uuid, p_started_by timestamptz default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(tournament_id_param);
begin
  if app.is_live(tournament.status) and (p_started_by is null or tournament.started_at > p_started_by) then
    raise exception 'Турнир уже начал другой директор' using errcode = 'PT409';
  elsif app.is_live(tournament.status) then
    if exists (
      select from public.tournament_registrations
      where tournament_id = tournament.id and (status = 'eliminated' or final_position is not null))
    then
      raise exception 'Есть выбывшие: игра уже началась';
    end if;
    update public.tournaments set
      started_at = null,
      current_level = null, current_small_blind = null, current_big_blind = null,
      timer_remaining = timer_duration, level_started_at = null, level_left = null
      where id = tournament.id;
    delete from app.posted_starts where tournament_id = tournament.id;
    delete from public.tournament_news where tournament_id = tournament.id and kind = 'begun';
  elsif not (app.is_ahead(tournament.status) or tournament.status = 'cancelled') then
    raise exception 'Регистрацию можно открыть только до начала турнира';
  end if;
  update public.tournaments set status = 'registration', registration_open = true where id = tournament.id;
  if app.is_live(tournament.status) and tournament.is_closed_by_hand then
    update public.tournaments set registration_open = false where id = tournament.id;
  end if;
end $$;

-- `p_seen` is the status that the caller decided on: who begins a tournament neither ends its pause nor takes back a colleague's start.
create or replace function public.start_tournament(tournament_id_param uuid, p_seen text default null) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(tournament_id_param);
begin
  if app.is_finished(tournament.status) or tournament.status = 'cancelled' then
    raise exception 'Турнир уже завершён';
  elsif app.is_ahead(p_seen) and app.is_live(tournament.status) then
    raise exception 'Турнир уже начал другой директор' using errcode = 'PT409';
  end if;
  perform app.run_clock(tournament);
end $$;

create or replace function public.pause_tournament(tournament_id_param uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(tournament_id_param);
begin
  if not app.is_live(tournament.status) then
    raise exception 'Турнир не идёт';
  end if;
  update public.tournaments
    set status = 'paused', timer_remaining = app.seconds_left(tournament), level_started_at = null
    where id = tournament.id;
end $$;

create or replace function public.resume_tournament(tournament_id_param uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(tournament_id_param);
begin
  if not app.is_live(tournament.status) then
    raise exception 'Турнир не на паузе';
  end if;
  perform app.run_clock(tournament);
end $$;

create or replace function public.publish_tournament(tournament_id_param uuid) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(tournament_id_param);
begin
  update public.tournaments set is_published = true where id = tournament.id and status <> 'cancelled';
  return found;
end $$;

create or replace function public.archive_tournament(p_tournament_id uuid) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(p_tournament_id);
begin
  perform app.insist_on_change(tournament);
  update public.tournaments set is_archived = true
    where id = tournament.id and not app.is_live(status);
  return found;
end $$;

-- A finished tournament goes to the archive first, and from there for good. Its results stay, unless they go, too, since it will be
-- entered anew. One that has begun goes only when the director was asked about that: `p_status` is what he saw, and `p_entries` how
-- many had entered.
create or replace function public.delete_tournament_safe(
  p_tournament_id uuid, p_status text default null, p_with_results boolean default false, p_entries integer default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_entries(p_tournament_id);
begin
  perform app.insist_on_change(tournament);
  if app.is_live(tournament.status) and not app.is_live(p_status) then
    raise exception 'Турнир уже начался' using errcode = 'PT409';
  elsif app.is_finished(tournament.status) and not tournament.is_archived then
    raise exception 'Нельзя удалить завершенный турнир, его можно отправить в архив';
  elsif p_entries < (select count(*) from public.tournament_registrations where tournament_id = tournament.id) then
    raise exception 'Пока вы решали, записались ещё игроки' using errcode = 'PT409';
  end if;
  if p_with_results then
    perform app.withdraw_results(tournament.id, tournament.clan_id, tournament.start_time);
    -- Tickets that were spent on it can be spent again.
    update public.tournament_registrations set ticket_id = null where tournament_id = tournament.id and ticket_id is not null;
  end if;
  delete from public.tournaments where id = tournament.id;
end $$;

-- For those who read the record without counting. Only a running clock has a time left that passes by itself: the device that
-- sends this may not have heard that somebody else has stopped it.
create or replace function public.update_timer_only_safe(p_tournament_id uuid, p_timer_remaining integer)
returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_director(p_tournament_id);
  update public.tournaments set timer_remaining = greatest(0, p_timer_remaining)
    where id = p_tournament_id and level_started_at is not null and not app.is_finished(status);
end $$;

-- Gives a tournament without levels the classic five hours: twenty-minute levels that grow shorter,
-- an ante of one big blind from level 2, a break (0 below) every hour and a half.
create or replace function public.create_default_blind_structure_safe(p_tournament_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(p_tournament_id);
begin
  perform app.insist_on_play(tournament);
  if exists (select from public.blind_levels where tournament_id = tournament.id) then
    return;
  end if;
  perform public.replace_blind_levels(tournament.id, jsonb_agg(jsonb_build_object(
    'level', level,
    'small_blind', case level when 1 then 100 else big_blind / 2 end,
    'big_blind', big_blind,
    'ante', case level when 1 then 0 else big_blind end,
    'duration', case when level = 29 then 600 when level > 22 then 720 when level > 9 or level = 5 then 900 else 1200 end,
    'is_break', big_blind = 0)))
  from unnest(array[
    100, 200, 400, 600, 0,
    800, 1000, 1200, 1600, 0,
    2000, 3000, 4000, 6000, 8000, 0,
    10000, 12000, 14000, 16000, 20000, 0,
    30000, 40000, 50000, 60000, 80000, 100000, 0,
    120000, 160000, 200000, 300000, 400000, 500000, 600000, 800000, 1000000
  ]) with ordinality as classic (big_blind, level);
end $$;

-- One form for levels, whether stored or sent, so that they can be compared.
create or replace function app.read_levels(levels jsonb)
returns table (
  level integer, small_blind integer, big_blind integer, ante integer, duration integer, is_break boolean
)
language sql immutable as $$
  select level, coalesce(small_blind, 0), coalesce(big_blind, 0), coalesce(ante, 0), duration,
    coalesce(is_break, false)
  from jsonb_to_recordset(levels) as sent (
    level integer, small_blind integer, big_blind integer, ante integer, duration integer, is_break boolean)
$$;

-- Where a level stands in a new list. Editors say of each row which one it was (`was`): where one is gone, the next takes its
-- place, or the one before it if something ends with it (`is_last`). In another structure it is the level with the nearest blinds;
-- a break is the nearest break or, where there is none, the level that came after it. Screens foresee it alike (`findLevelAgain`).
-- Before the start there is none.
create or replace function app.find_level(number integer, stored jsonb, sent jsonb, is_last boolean default false)
returns integer
language plpgsql immutable strict as $$
begin
  if sent @? '$[*].was' then
    return (select level from jsonb_to_recordset(sent) as kept (level integer, was integer) where was is not null
      order by was <> number, (was < number) <> is_last, abs(was - number) limit 1);
  end if;
  return coalesce(
    (select next.level from app.read_levels(stored) as played, app.read_levels(sent) as next
      where played.level >= number and (not played.is_break or played.level = number)
      order by played.is_break <> next.is_break, played.level,
        case when not next.is_break then abs(next.big_blind - played.big_blind) end,
        case when not next.is_break then abs(next.ante - played.ante) end, abs(next.level - number)
      limit 1),
    number);
end $$;

-- What begins or ends with a level goes with it. Without such a level in the list it stays.
create or replace function app.move_bound(number integer, older integer, stored jsonb, sent jsonb, is_last boolean)
returns integer
language sql immutable as $$
  select case when exists (select from app.read_levels(stored) where level = bound) and sent <> '[]'
    then app.find_level(bound, stored, sent, is_last) else number end
  from (values (coalesce(nullif(number, 0), older))) as wanted (bound)
$$;

-- `p_expected` is the list that the editor started from: if another one is stored by now, somebody
-- else has saved meanwhile and nothing is overwritten. The clock goes on with the level that it was on, and re-entries and
-- add-ons are sold until the level that was said.
create or replace function public.replace_blind_levels(
  p_tournament_id uuid, p_levels jsonb, p_expected jsonb default null
) returns setof public.blind_levels
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(p_tournament_id);
  stored jsonb := (
    select coalesce(jsonb_agg(to_jsonb(blind_levels)), '[]') from public.blind_levels
    where tournament_id = tournament.id);
  next public.blind_levels;
  first_break integer;
begin
  perform app.insist_on_play(tournament);
  if p_expected is not null and exists (
    (select * from app.read_levels(stored) except all select * from app.read_levels(p_expected))
    union all
    (select * from app.read_levels(p_expected) except all select * from app.read_levels(stored))
  ) then
    raise exception 'Структуру уже изменил другой директор. Загрузите её заново' using errcode = 'PT409';
  end if;
  delete from public.blind_levels where tournament_id = tournament.id;
  insert into public.blind_levels (tournament_id, level, small_blind, big_blind, ante, duration, is_break)
    select tournament.id, sent.* from app.read_levels(p_levels) as sent;
  select * into next from public.blind_levels
    where tournament_id = tournament.id and level = app.find_level(tournament.current_level, stored, p_levels);
  first_break := (select min(level) from public.blind_levels where tournament_id = tournament.id and is_break);
  -- In one piece: between two of them late entry would be over.
  update public.tournaments set
    current_level = coalesce(next.level, current_level),
    current_small_blind = case when next.is_break then 0 else coalesce(next.small_blind, current_small_blind) end,
    current_big_blind = case when next.is_break then 0 else coalesce(next.big_blind, current_big_blind) end,
    reentry_end_level = app.move_bound(reentry_end_level, rebuy_end_level, stored, p_levels, true),
    additional_start_level = app.move_bound(additional_start_level, null, stored, p_levels, false),
    -- An add-on that was sold in a break that is gone is sold in the level after it.
    additional_level = greatest(app.move_bound(additional_level, addon_level, stored, p_levels, true),
      case when additional_level >= additional_start_level then
        app.move_bound(additional_start_level, null, stored, p_levels, false) end),
    break_start_level = coalesce(nullif(first_break - 1, 0), break_start_level)
    where id = tournament.id;
  return query select * from public.blind_levels where tournament_id = tournament.id order by level;
end $$;

-- A table made by hand. Places without points of their own get their percentage of the real pool, and without
-- any place the usual table for the real field counts.
create or replace function public.replace_tournament_payouts(
  p_tournament_id uuid, p_payouts jsonb, p_expected jsonb default null
) returns setof public.tournament_payouts
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(p_tournament_id);
  stored jsonb := (
    select coalesce(jsonb_object_agg(place, percentage), '{}') from public.tournament_payouts
    where tournament_id = tournament.id);
begin
  if p_expected is not null and stored <> (
    select coalesce(jsonb_object_agg(place, percentage), '{}')
    from jsonb_to_recordset(p_expected) as sent (place integer, percentage numeric)
  ) then
    raise exception 'Призовые места уже изменил другой директор. Загрузите их заново' using errcode = 'PT409';
  end if;
  delete from public.tournament_payouts where tournament_id = tournament.id;
  insert into public.tournament_payouts (tournament_id, place, percentage, amount, rps_points)
    select tournament.id, place, percentage, coalesce(amount, 0), coalesce(rps_points, 0)
    from jsonb_to_recordset(p_payouts)
      as sent (place integer, percentage numeric, amount integer, rps_points integer);
  update public.tournaments set is_recount_due = true where id = tournament.id and app.is_finished(status);
  return query select * from public.tournament_payouts where tournament_id = tournament.id order by place;
end $$;

call app.offer_to('authenticated',
  'public.runs_tournament(uuid)',
  'public.is_director()',
  'public.start_tournament_registration(uuid, timestamptz)',
  'public.start_tournament(uuid, text)',
  'public.pause_tournament(uuid)',
  'public.resume_tournament(uuid)',
  'public.publish_tournament(uuid)',
  'public.archive_tournament(uuid)',
  'public.delete_tournament_safe(uuid, text, boolean, integer)',
  'public.update_timer_only_safe(uuid, integer)',
  'public.create_default_blind_structure_safe(uuid)',
  'public.replace_blind_levels(uuid, jsonb, jsonb)',
  'public.replace_tournament_payouts(uuid, jsonb, jsonb)');

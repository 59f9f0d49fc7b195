-- The queue of a full tournament. The transaction that frees a place offers it to the next one who waits; he has
-- three minutes, and then it goes on to the one after him.

set local check_function_bodies = off;

create or replace function app.is_offered(notified_at timestamptz) returns boolean
language sql volatile as $$
  select notified_at is not null and notified_at > clock_timestamp() - interval '3 minutes'
$$;

-- How many free places only somebody from the queue may take for the moment.
create or replace view tournament_offers with (security_invoker = true) as
select tournament_id, count(*)::integer as offered
from tournament_queue where app.is_offered(notified_at) group by tournament_id;
grant select on tournament_offers to anon, authenticated;

-- Null without a limit.
create or replace function app.free_places(tournament public.tournaments) returns integer
language sql volatile as $$
  select nullif(tournament.max_players, 0) - (
    select count(*)::integer from public.tournament_registrations where tournament_id = tournament.id)
$$;

-- Nobody is turned away for a number: whoever enters somebody into a full tournament can raise its limit with the same press.
-- `more` is below 0 where that is undone.
create or replace function app.add_places(tournament public.tournaments, more integer) returns public.tournaments
language plpgsql as $$
begin
  if more <> 0 and tournament.max_players > 0 then
    perform app.insist_on_play(tournament);
    if more not between -10000 and 10000 then
      raise exception 'Столько мест за раз не добавить' using errcode = 'PT400';
    end if;
    update public.tournaments set max_players = greatest(1, max_players + more) where id = tournament.id
      returning * into tournament;
  end if;
  return tournament;
end $$;

-- Of the places that were added those stay that are taken: the same press, sent again, adds none.
create or replace function app.keep_taken_places(tournament public.tournaments, added integer) returns public.tournaments
language plpgsql as $$
begin
  if added > 0 and app.free_places(tournament) > 0 then
    tournament := app.add_places(tournament, -least(added, app.free_places(tournament)));
  end if;
  return tournament;
end $$;

-- A code of its own: screens offer to raise the limit then.
create or replace function app.refuse_beyond_limit() returns void
language plpgsql as $$
begin
  raise exception 'Достигнуто максимальное количество игроков' using errcode = 'PT416';
end $$;

-- Whether players may enter themselves.
create or replace function app.takes_entries(tournament public.tournaments) returns boolean
language sql stable as $$
  select public.is_current(tournament) and (tournament.registration_open or tournament.status in ('scheduled', 'upcoming'))
$$;

create or replace function app.takes_entries(tournament uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.tournaments where id = tournament and app.takes_entries(tournaments))
$$;

-- Who waits for a place reads the tournament, so nobody queues up for a draft.
create policy "players queue up where they could enter" on public.tournament_queue for insert to authenticated
  with check (player_id in (select app.my_players()) and app.takes_entries(tournament_id));

-- Who comes late can still enter up to the last level of re-entries; a freezeout has none.
create or replace function app.takes_latecomers(tournament public.tournaments) returns boolean
language sql immutable as $$
  select coalesce(nullif(tournament.tournament_format, ''), 'freezeout') <> 'freezeout'
    and coalesce(tournament.current_level, 1)
      <= coalesce(nullif(tournament.reentry_end_level, 0), tournament.rebuy_end_level, 0)
$$;

-- Keeps `registration_open`: it is set when registration begins, stays for latecomers when play begins, and ends after their
-- last level. The director may change it at any time; what he has closed opens by his hand alone.
create or replace function app.keep_registration_open() returns trigger
language plpgsql as $$
declare
  is_live constant boolean := app.is_live(new.status);
begin
  if tg_op = 'INSERT' then
    new.registration_open := new.registration_open or new.status = 'registration'
      or is_live and app.takes_latecomers(new);
  elsif new.registration_open <> old.registration_open then
    new.is_closed_by_hand := not new.registration_open;
  else
    new.is_closed_by_hand := old.is_closed_by_hand and (new.status = old.status or new.status <> 'registration');
    new.registration_open := case
      when new.status = 'registration' and old.status <> 'registration' then true
      when is_live and not app.is_live(old.status) then
        app.takes_latecomers(new) and (old.registration_open or old.status <> 'registration')
      when is_live and app.takes_latecomers(new) <> app.takes_latecomers(old) then
        app.takes_latecomers(new) and not new.is_closed_by_hand
      else new.registration_open end;
  end if;
  return new;
end $$;
create or replace trigger keep_registration_open
  before insert or update of status, current_level, reentry_end_level, tournament_format, registration_open on tournaments
  for each row execute function app.keep_registration_open();

-- Whoever has been offered a place within this time, and has none left to take, waits again where he was.
create or replace function app.recall_offers(
  tournament public.tournaments, since timestamptz default '-infinity', until timestamptz default 'infinity'
) returns void
language sql as $$
  update public.tournament_queue as waiting set notified_at = null, told_at = null
  from (
    select id, row_number() over (order by notified_at, position, created_at, id) as place
    from public.tournament_queue where tournament_id = tournament.id and notified_at is not null
  ) as offered
  where offered.id = waiting.id and notified_at between since and until and place > app.free_places(tournament)
$$;

-- Offers go by the places there are. Once made an offer stands for its three minutes, whatever becomes of the
-- tournament meanwhile. To be called by whoever holds the tournament.
create or replace function app.offer_places(tournament public.tournaments) returns void
language plpgsql as $$
declare
  free integer;
begin
  if not exists (select from public.tournament_queue where tournament_id = tournament.id) then
    return;
  end if;
  free := app.free_places(tournament);
  -- Whoever has a place already would only hold up the others.
  delete from public.tournament_queue where tournament_id = tournament.id
    and (app.is_finished(tournament.status)
      or player_id in (select player_id from public.tournament_registrations where tournament_id = tournament.id));
  perform app.recall_offers(tournament, until => clock_timestamp() - interval '3 minutes');
  delete from public.tournament_queue
    where tournament_id = tournament.id and notified_at is not null and not app.is_offered(notified_at);
  if not app.takes_entries(tournament) then
    return;
  end if;
  with standing as (
    -- Those who have been offered a place come first.
    select id, row_number() over (order by notified_at, position, created_at, id) as place
    from public.tournament_queue where tournament_id = tournament.id
  )
  update public.tournament_queue as waiting set notified_at = clock_timestamp(), told_at = null
    from standing where standing.id = waiting.id and notified_at is null and (free is null or place <= free);
end $$;

-- The director enters somebody from the queue. He is in play once he has come and is confirmed.
create or replace function public.accept_from_queue(p_entry_id uuid, p_more_places integer default 0) returns void
language plpgsql security definer set search_path = '' as $$
declare
  gone constant text := 'Игрока уже нет в очереди';
  tournament public.tournaments;
  waiting public.tournament_queue;
begin
  select * into waiting from public.tournament_queue where id = p_entry_id;
  if not found then
    raise exception '%', gone using errcode = 'PT404';
  end if;
  tournament := app.add_places(app.take_tournament(waiting.tournament_id), p_more_places);
  perform app.insist_on_play(tournament);
  if app.free_places(tournament) <= 0 and not app.is_offered(waiting.notified_at) then
    perform app.refuse_beyond_limit();
  end if;
  delete from public.tournament_queue where id = p_entry_id;
  if not found then
    raise exception '%', gone using errcode = 'PT404';
  end if;
  insert into public.tournament_registrations (tournament_id, player_id, chips)
    values (tournament.id, waiting.player_id, tournament.starting_chips) on conflict do nothing;
  -- He asked for the place himself, and so joins the club.
  perform app.join_club(waiting.player_id, tournament.clan_id) where tournament.clan_id is not null;
  perform app.offer_places(tournament);
end $$;

-- Undoes that a director took somebody out of the queue or entered him, as `p_status` says: he has his old place in the queue
-- again, with the offer that he had. Whom a colleague has confirmed since stays in play.
create or replace function public.return_to_queue(
  p_tournament_id uuid, p_player_id uuid, p_more_places integer default 0, p_status text default 'registered'
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments := app.take_tournament(p_tournament_id);
  taken app.taken_from_queue;
  offered_at timestamptz;
begin
  perform app.insist_on_play(tournament);
  select * into taken from app.taken_from_queue where tournament_id = tournament.id and player_id = p_player_id;
  if not found then
    raise exception 'Игрок не ждал в этой очереди' using errcode = 'PT404';
  end if;
  offered_at := case when app.is_offered(taken.notified_at) then taken.notified_at end;
  delete from public.tournament_registrations
    where tournament_id = tournament.id and player_id = p_player_id
      and status = p_status and status <> 'eliminated' and reentries + additional_sets = 0;
  if found then
    tournament := app.add_places(tournament, p_more_places);
  end if;
  perform app.give_places(tournament.id);
  if exists (select from public.tournament_registrations
    where tournament_id = tournament.id and player_id = p_player_id)
  then
    raise exception 'Игрок уже в игре' using errcode = 'PT409';
  end if;
  insert into public.tournament_queue (tournament_id, player_id) values (tournament.id, p_player_id)
    on conflict do nothing;
  update public.tournament_queue set position = taken.position, notified_at = offered_at, told_at = offered_at
    where tournament_id = tournament.id and player_id = p_player_id;
  perform app.recall_offers(tournament, taken.taken_at);
  perform app.offer_places(tournament);
end $$;

-- The scheduler passes on offers that have run out. Answers who has been offered a place and not been told yet. A tournament
-- that is locked by somebody's change is left for the next time.
create or replace function public.tend_queues() returns setof public.tournament_queue
language plpgsql set search_path = '' as $$
declare
  tournament public.tournaments;
begin
  -- Mostly nobody waits, and this is asked every few seconds.
  if not exists (select from public.tournament_queue) then
    return;
  end if;
  for tournament in
    select * from public.tournaments where id in (select tournament_id from public.tournament_queue)
    order by id for no key update skip locked
  loop
    begin
      -- Whoever was to be told when the server ended has his three minutes from now on.
      update public.tournament_queue set notified_at = clock_timestamp(), told_at = null
        where tournament_id = tournament.id and is_being_told and told_at < now() - interval '1 minute';
      perform app.offer_places(tournament);
    exception when others then
      -- One tournament with absurd values keeps no other waiting.
      raise warning 'Places of tournament % were not offered: %', tournament.id, sqlerrm;
    end;
  end loop;
  -- No more than one answer has room for. Whoever is left comes a few seconds later.
  return query update public.tournament_queue set told_at = now(), is_being_told = true
    where id in (
      select id from public.tournament_queue where notified_at is not null and told_at is null order by notified_at limit 500)
    returning *;
end $$;

call app.offer_to('authenticated',
  'public.accept_from_queue(uuid, integer)',
  'public.return_to_queue(uuid, uuid, integer, text)');
call app.offer_to('service_role', 'public.tend_queues()');

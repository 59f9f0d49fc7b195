-- The pushes that a club sends to its head and its players. Two kinds are sent by time: a reminder to the head before a
-- tournament, and one to the players on the morning of its day, where it is played.

-- One switch for each kind, and one for all of each side. Without a row a club has the defaults, and without words of
-- its own the application's.
create table if not exists club_pushes (
  clan_id uuid primary key references clans on delete cascade,
  tells_head boolean not null default true,
  reentry_request boolean not null default true,
  addon_request boolean not null default true,
  new_registration boolean not null default true,
  tournament_published boolean not null default true,
  tournament_reminder boolean not null default true,
  reminder_minutes integer not null default 60 check (reminder_minutes in (15, 30, 60, 120)),
  table_balance_needed boolean not null default true,
  player_eliminated boolean not null default true,
  tells_players boolean not null default true,
  tournament_new boolean not null default true,
  tournament_new_title text check (length(tournament_new_title) <= 200),
  tournament_new_body text check (length(tournament_new_body) <= 1000),
  tournament_gameday boolean not null default true,
  tournament_gameday_title text check (length(tournament_gameday_title) <= 200),
  tournament_gameday_body text check (length(tournament_gameday_body) <= 1000),
  tournament_results boolean not null default true,
  tournament_results_title text check (length(tournament_results_title) <= 200),
  tournament_results_body text check (length(tournament_results_body) <= 1000),
  rating_change boolean not null default true,
  rating_change_title text check (length(rating_change_title) <= 200),
  rating_change_body text check (length(rating_change_body) <= 1000)
);
-- Pushes that have been sent, so that a restart of the server doesn't send them again.
create table if not exists sent_timed_pushes (
  tournament_id uuid not null references tournaments on delete cascade,
  event text not null,
  day date not null,
  primary key (tournament_id, event, day)
);
-- Until the sender has said that it went out: he may end before.
alter table sent_timed_pushes
  add column if not exists taken_at timestamptz not null default now(),
  add column if not exists is_being_sent boolean not null default false;
create index if not exists sent_timed_pushes_being_sent_idx on sent_timed_pushes (taken_at) where is_being_sent;
call app.reset_access('club_pushes', 'sent_timed_pushes');
grant select, insert, update on club_pushes to authenticated;
create policy "the owner decides" on club_pushes to authenticated using (app.is_club_owner(clan_id));
create policy "staff send in the club's words" on club_pushes for select to authenticated
  using (clan_id in (select app.my_staff_clubs()));

-- Whoever begins later is reminded again, unless the new time is too near for that.
create or replace function app.remind_again() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  minutes constant integer := (select reminder_minutes from public.club_pushes where clan_id = new.clan_id);
begin
  delete from public.sent_timed_pushes where tournament_id = new.id and event = 'tournament_reminder'
    and new.start_time - make_interval(mins => coalesce(minutes, 60)) > now();
  return null;
end $$;
create or replace trigger remind_again after update of start_time on tournaments
  for each row when (new.start_time > old.start_time) execute function app.remind_again();

-- Answers what is due and hands it out once for each tournament and day. A tournament that was made or opened after
-- its push was due gets none: its maker knows of it, and its players have just been told, or will be in a moment. No answer has
-- room for all that may be due at once, so whoever sends them asks again until there is none. What a sender has left unsent is
-- handed out once more.
create or replace function public.take_timed_pushes(p_now timestamptz default now())
returns setof public.sent_timed_pushes
language sql security definer set search_path = '' as $$
  with left_over as (
    update public.sent_timed_pushes set is_being_sent = false
      where is_being_sent and taken_at < p_now - interval '3 minutes' returning *
  ), due as (
    insert into public.sent_timed_pushes (tournament_id, event, day, taken_at, is_being_sent)
    select tournament.id, push.event, start.day, p_now, true
    from public.tournaments as tournament
      left join public.club_pushes as chosen on chosen.clan_id = tournament.clan_id
      cross join lateral (select coalesce(tournament.time_zone, 'Europe/Moscow') as zone) as place
      -- What begins after midnight belongs to the evening before.
      cross join lateral (select ((tournament.start_time - interval '5 hours') at time zone zone)::date as day) as start
      cross join lateral (values
        ('tournament_reminder', coalesce(chosen.tells_head and chosen.tournament_reminder, true),
          tournament.start_time - make_interval(mins => coalesce(chosen.reminder_minutes, 60))),
        ('tournament_gameday', coalesce(chosen.tells_players and chosen.tournament_gameday, true),
          (start.day + time '10:00') at time zone zone)
      ) as push (event, is_wanted, due_at)
    where tournament.start_time > p_now and tournament.start_time < p_now + interval '1 day'
      and app.is_ahead(tournament.status) and tournament.is_published and not tournament.is_archived
      and push.is_wanted and push.due_at <= p_now and greatest(tournament.created_at,
        case when push.event = 'tournament_reminder' or coalesce(chosen.tournament_new, true) then announced_at end) < push.due_at
      and (announced_at is not null or not app.takes_entries(tournament))
      and not exists (select from public.sent_timed_pushes as sent
        where (sent.tournament_id, sent.event, sent.day) = (tournament.id, push.event, start.day))
    order by tournament.start_time limit 200
    on conflict do nothing
    returning *
  )
  select left_over.* from left_over join public.tournaments on id = tournament_id
    where start_time > p_now and app.is_ahead(status) and is_published and not is_archived
  union all select * from due
$$;
call app.offer_to('service_role', 'public.take_timed_pushes(timestamptz)');

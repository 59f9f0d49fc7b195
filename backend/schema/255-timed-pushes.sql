-- Pushes that nobody's deed brings about but the clock: to the head of a club before his tournament begins, and to
-- its players on the morning of the day.

-- Without a row a club has the defaults, and without words of its own the application's.
create table if not exists club_timed_pushes (
  clan_id uuid primary key references clans on delete cascade,
  reminds_head boolean not null default true,
  reminder_minutes integer not null default 60 check (reminder_minutes in (15, 30, 60, 120)),
  tells_gameday boolean not null default true,
  gameday_title text check (length(gameday_title) <= 200),
  gameday_body text check (length(gameday_body) <= 1000)
);
-- What has been sent, also before the server was started anew.
create table if not exists sent_timed_pushes (
  tournament_id uuid not null references tournaments on delete cascade,
  event text not null,
  day date not null,
  primary key (tournament_id, event, day)
);
call app.reset_access('club_timed_pushes', 'sent_timed_pushes');
grant select, insert, update on club_timed_pushes to authenticated;
create policy "the owner decides" on club_timed_pushes to authenticated using (app.is_club_owner(clan_id));

-- Answers what is due and hands it out once for each tournament and day. Whoever made a tournament after its push was
-- due knows of it anyway, and its players have just been told.
create or replace function public.take_timed_pushes(p_now timestamptz default now())
returns setof public.sent_timed_pushes
language sql security definer set search_path = '' as $$
  insert into public.sent_timed_pushes (tournament_id, event, day)
  select tournament.id, push.event, start.day
  from public.tournaments as tournament
    left join public.club_timed_pushes as chosen on chosen.clan_id = tournament.clan_id
    cross join lateral (select (tournament.start_time at time zone 'Europe/Moscow')::date as day) as start
    cross join lateral (values
      ('tournament_reminder', coalesce(chosen.reminds_head, true),
        tournament.start_time - make_interval(mins => coalesce(chosen.reminder_minutes, 60))),
      ('tournament_gameday', coalesce(chosen.tells_gameday, true),
        (start.day + time '10:00') at time zone 'Europe/Moscow')
    ) as push (event, is_wanted, due_at)
  where tournament.start_time > p_now and tournament.start_time < p_now + interval '1 day'
    and tournament.status in ('scheduled', 'upcoming', 'registration')
    and tournament.is_published and not tournament.is_archived
    and push.is_wanted and push.due_at <= p_now and tournament.created_at < push.due_at
  on conflict do nothing
  returning *
$$;
call app.offer_to('service_role', 'public.take_timed_pushes(timestamptz)');

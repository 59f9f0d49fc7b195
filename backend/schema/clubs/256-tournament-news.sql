-- What is yet to be told of tournaments: to players, to the heads of clubs, and in clubs' channels. The change itself writes it
-- down or is found here, so it makes no difference who has made it, on which device, and whether he has had an answer. The server
-- takes it every few seconds, and deletes it once it has been told.

set local check_function_bodies = off;

create table if not exists public.tournament_news (
  id bigint generated always as identity primary key,
  tournament_id uuid not null references public.tournaments on delete cascade,
  -- 'open': players can enter; 'moved': it begins at another time than they have read; 'begun' and 'ended'; 'rated': the results of
  -- these players were counted. Of what is open or moved they know, since they have done it themselves.
  kind text not null,
  player_ids uuid[] not null default '{}',
  created_at timestamptz not null default now(),
  -- Whoever takes it has it until then. If he ends before it was told, it is told anew, but only once: he may be the reason.
  due_at timestamptz not null default now(),
  tries smallint not null default 0
);
alter table public.tournament_news drop constraint if exists tournament_news_kind_check;
create index if not exists tournament_news_tournament_id_idx on public.tournament_news (tournament_id);
call app.reset_access('tournament_news');

-- What a club has opened before the server told of it by itself is known.
do $$ begin
  if app.is_to_repair('announced tournaments') then
    update public.tournaments set announced_at = coalesce(announced_at, created_at), announced_start = start_time
      where announced_start is null and is_published and not app.is_finished(status);
  end if;
end $$;
create index if not exists tournaments_untold_idx on public.tournaments (start_time)
  where is_published and (announced_at is null or announced_start <> start_time);

-- Who has last opened or moved a tournament of which is yet to be told.
create table if not exists app.tournament_openers (
  tournament_id uuid primary key references public.tournaments on delete cascade,
  account uuid not null references auth.users on delete cascade
);
create index if not exists tournament_openers_account_idx on app.tournament_openers (account);

create or replace function app.note_opener() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if auth.uid() is not null and (tg_op = 'INSERT'
    or (new.is_published, new.start_time, new.status, new.registration_open)
      is distinct from (old.is_published, old.start_time, old.status, old.registration_open))
  then
    insert into app.tournament_openers values (new.id, auth.uid())
      on conflict (tournament_id) do update set account = excluded.account;
  end if;
  return null;
end $$;
create or replace trigger note_opener after insert or update of is_published, start_time, status, registration_open
  on public.tournaments for each row when (new.is_published and new.announced_start is distinct from new.start_time)
  execute function app.note_opener();

-- The results of an evening that was entered afterwards, from paper, are no news for those who have played it. What somebody
-- corrects waits a little: he may go on.
create or replace function app.note_results(tournament uuid, players uuid[], is_asked boolean, wait interval default '0') returns void
language plpgsql as $$
begin
  update public.tournament_news set player_ids = player_ids || players, due_at = now() + wait
    where tournament_id = tournament and kind = 'rated' and tries = 0 and players <> '{}';
  if not found then
    insert into public.tournament_news (tournament_id, kind, player_ids, due_at)
      select id, 'rated', players, now() + wait from public.tournaments
      where id = tournament and clan_id is not null and players <> '{}'
        and (is_asked or finished_at > now() - interval '12 hours');
  end if;
end $$;

-- Where the club wants them in its channel. A club that moves here enters evenings of years.
create or replace function app.note_end(tournament uuid) returns void
language sql as $$
  insert into public.tournament_news (tournament_id, kind)
    select tournaments.id, 'ended' from public.tournaments join public.clans on clans.id = clan_id
    where tournaments.id = tournament and auto_post_results and finished_at > now() - interval '2 days'
$$;

create or replace function public.take_tournament_news() returns setof public.tournament_news
language plpgsql security definer set search_path = '' as $$
begin
  -- Once for each tournament, however often it is hidden, and again when it begins at another time. Long after its start nobody
  -- comes any more: it is entered from paper. What a club opens and moves within minutes is told together.
  with untold as (
    select id, announced_at is null as is_new from public.tournaments as tournament
    where is_published and (announced_at is null or announced_start <> start_time)
      and clan_id is not null and start_time > now() - interval '3 hours' and app.takes_entries(tournament)
      and (announced_at is null or app.is_ahead(status) and abs(extract(epoch from start_time - announced_start)) >= 3600)
      and not exists (
        select from public.tournaments as told where told.clan_id = tournament.clan_id and told.announced_at > now() - interval '5 minutes')
    order by start_time limit 100 for no key update skip locked
  ), told as (
    update public.tournaments as tournament set announced_at = now(), announced_start = start_time
      from untold where untold.id = tournament.id
  ), opener as (
    delete from app.tournament_openers as opener using untold where opener.tournament_id = untold.id returning opener.*
  )
  insert into public.tournament_news (tournament_id, kind, player_ids)
    select id, case when is_new then 'open' else 'moved' end, array(
      select player.id from opener join public.players as player on player.auth_id = opener.account
      where opener.tournament_id = untold.id)
    from untold;
  -- Also by itself: a restart of the server doesn't post it again.
  with begun as (
    insert into app.posted_starts
      select tournament.id from public.tournaments as tournament join public.clans on clans.id = clan_id
      where app.is_live(status) and auto_post_registrations and started_at > now() - interval '10 minutes'
        and start_time > now() - interval '3 hours'
        and not exists (select from app.posted_starts where tournament_id = tournament.id)
      order by started_at limit 500
    on conflict do nothing returning tournament_id
  )
  insert into public.tournament_news (tournament_id, kind) select tournament_id, 'begun' from begun;

  delete from public.tournament_news where tries > 1 and due_at <= now();
  return query
    -- For longer than a sender waits for anybody.
    update public.tournament_news as taken set tries = tries + 1, due_at = now() + interval '3 minutes',
        -- Somebody may have turned out to be another player since.
        player_ids = app.present_player(player_ids)
      where id = any (array(
        select news.id from public.tournament_news as news join public.tournaments as tournament on tournament.id = tournament_id
        where due_at <= now() and case kind
          -- It may have been hidden again meanwhile.
          when 'open' then app.takes_entries(tournament)
          when 'moved' then app.takes_entries(tournament)
          when 'rated' then is_published
          -- Some screens have the points counted a moment later.
          when 'ended' then news.created_at < now() - interval '10 seconds'
            or exists (select from public.game_results where game_results.tournament_id = tournament.id)
          else true end
        order by news.id limit 200 for no key update of news skip locked))
      returning taken.*;
end $$;

call app.offer_to('service_role', 'public.take_tournament_news()');

-- Whom a club has taken out can come back for a week as he was, with the figures that it had from its earlier books.

set local check_function_bodies = off;

create table if not exists app.removed_members (
  clan_id uuid not null references public.clans on delete cascade,
  player_id uuid not null references public.players on delete cascade,
  joined_at timestamptz not null,
  -- His row of `club_ratings`.
  figures jsonb,
  -- One moment for all who went together.
  removed_at timestamptz not null default now(),
  primary key (clan_id, player_id)
);
create index if not exists removed_members_player_id_idx on app.removed_members (player_id);
create index if not exists removed_members_removed_at_idx on app.removed_members (removed_at);

-- Who leaves himself leaves nothing.
create or replace function app.keep_removed_members() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.removed_members (clan_id, player_id, joined_at, figures)
    select member.clan_id, member.player_id, joined_at, to_jsonb(known)
    from gone as member join public.clans on clans.id = member.clan_id join public.players on players.id = member.player_id
      left join public.club_ratings as known on (known.clan_id, known.player_id) = (member.clan_id, member.player_id)
    where not app.owns_player(member.player_id)
    on conflict (clan_id, player_id) do update
      set joined_at = excluded.joined_at, figures = excluded.figures, removed_at = excluded.removed_at;
  return null;
end $$;
create or replace trigger keep_removed after delete on public.clan_members referencing old table as gone
  for each statement execute function app.keep_removed_members();

-- Whoever comes back, also by himself, has what he has won there in the club's ranking again.
create or replace function app.rate_returned() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.recount_club_players(clan_id, array_agg(player_id)) from came
    where not exists (select from public.club_ratings as known where (known.clan_id, known.player_id) = (came.clan_id, came.player_id))
      and exists (select from public.game_results as won where (won.clan_id, won.player_id) = (came.clan_id, came.player_id))
    group by clan_id;
  return null;
end $$;
create or replace trigger rate_returned after insert on public.clan_members referencing new table as came
  for each statement execute function app.rate_returned();

-- When several were taken out together for the last time, and how many: {at, players}, or null. Of a single one the page that did
-- it knows.
create or replace function public.get_removed_members(p_clan_id uuid) returns jsonb
language sql stable security definer set search_path = '' as $$
  select jsonb_build_object('at', removed_at, 'players', count(*)) from app.removed_members
  where clan_id = p_clan_id and app.is_club_manager(p_clan_id) and removed_at > now() - interval '7 days'
  group by removed_at having count(*) > 1 order by removed_at desc limit 1
$$;

-- Brings back these or, without any, those of `get_removed_members`. Figures that somebody has set since then stand. Answers how
-- many came.
create or replace function public.return_members(p_clan_id uuid, p_player_ids uuid[] default null) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  last_at constant timestamptz := (public.get_removed_members(p_clan_id) ->> 'at')::timestamptz;
  returned uuid[];
begin
  perform app.need_manager(p_clan_id, 'Игроков возвращают владелец клуба и администраторы');
  perform app.hold_club(p_clan_id);
  returned := array(
    select player_id from app.removed_members where clan_id = p_clan_id and removed_at > now() - interval '7 days'
      and case when p_player_ids is null then removed_at = last_at else player_id = any (p_player_ids) end);
  if returned = '{}' then
    raise exception '%', case when exists (select from public.clan_members where clan_id = p_clan_id and player_id = any (p_player_ids))
      or p_player_ids is null then 'Они уже в клубе' else 'Игрок удалён' end using errcode = 'PT404';
  end if;
  perform app.hold_players(returned);
  insert into public.clan_members (clan_id, player_id, hierarchy_role, joined_at)
    select clan_id, player_id, 'member', joined_at from app.removed_members
    where clan_id = p_clan_id and player_id = any (returned) on conflict do nothing;
  insert into public.club_ratings as known
    select stored.* from app.removed_members cross join jsonb_populate_record(null::public.club_ratings,
      -- He may have turned out to be another player.
      figures || jsonb_build_object('player_id', player_id)) as stored
    where removed_members.clan_id = p_clan_id and removed_members.player_id = any (returned) and figures is not null
    on conflict (player_id, clan_id) do update set
      base_elo = excluded.base_elo, rated_since = excluded.rated_since, played_since = excluded.played_since,
      rated_over = excluded.rated_over, played_over = excluded.played_over, wins_imported = excluded.wins_imported,
      games_played_imported = excluded.games_played_imported, top3_imported = excluded.top3_imported
      where greatest(known.rated_since, known.played_since) = '-infinity';
  delete from app.removed_members where clan_id = p_clan_id and player_id = any (returned);
  perform app.recount_club_players(p_clan_id, returned);
  perform app.tell_course(p_clan_id, returned);
  return cardinality(returned);
end $$;

-- What a club has noted of people who are no longer its members goes: their contacts and, where no result or entry of theirs is left,
-- their names.
create or replace function app.forget_noted(club uuid, people uuid[]) returns void
language plpgsql as $$
declare
  own uuid[];
begin
  delete from public.club_contacts where clan_id = club and player_id = any (people);
  delete from app.club_names where clan_id = club and player_id = any (people);
  delete from app.imported_players where clan_id = club and player_id = any (people);
  delete from app.typed_contacts where entry_id in (
    select entry.id from public.tournament_registrations as entry join public.tournaments on tournaments.id = tournament_id
    where player_id = any (people) and clan_id = club);
  own := array(select id from public.players where id = any (people) and clan_id = club and user_id is null order by id for update);
  perform app.forget_contacts(own);
  perform app.delete_players(nowhere) from app.named_nowhere(own) as nowhere where nowhere <> '{}';
end $$;

-- For the scheduler: after a week nobody brings them back.
create or replace function app.forget_removed_members() returns void
language plpgsql as $$
declare
  due record;
begin
  for due in
    with gone as (
      delete from app.removed_members where ctid = any (array(
        select ctid from app.removed_members where removed_at < now() - interval '7 days'
        order by removed_at limit 1000 for update skip locked))
      returning clan_id, player_id)
    select clan_id, array_agg(player_id) as people from gone
    where not exists (select from public.clan_members where (clan_id, player_id) = (gone.clan_id, gone.player_id)) group by clan_id
  loop
    perform app.forget_noted(due.clan_id, due.people);
  end loop;
end $$;

call app.offer_to('authenticated', 'public.get_removed_members(uuid)', 'public.return_members(uuid, uuid[])');

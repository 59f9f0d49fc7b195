-- Lists of players from a file, and the way back from the wrong one: until the next list comes, and for a week.

set local check_function_bodies = off;

create table if not exists app.imported_players (
  clan_id uuid references public.clans on delete cascade,
  player_id uuid not null references public.players on delete cascade,
  -- One for each file.
  import uuid not null,
  imported_by uuid references auth.users on delete set null default auth.uid(),
  imported_at timestamptz not null default now(),
  -- What `app.known_before` answers, …
  before jsonb not null,
  -- … and when the import has set his figures: whoever sets them later means them.
  rated_since timestamptz,
  played_since timestamptz,
  unique nulls not distinct (clan_id, player_id)
);
create index if not exists imported_players_player_id_idx on app.imported_players (player_id);
create index if not exists imported_players_imported_by_idx on app.imported_players (imported_by);

-- What a club or, without one, the platform knows of a player before a list changes it.
create or replace function app.known_before(club uuid, player uuid) returns jsonb
language sql stable as $$
  select app.noted_contacts(club, player) || jsonb_build_object(
    'is_member', club is null or exists (select from public.clan_members where clan_id = club and player_id = player),
    'figures', case when club is null
      then (select jsonb_build_object('base_elo', base_elo, 'rated_since', rated_since) from public.players where id = player)
      else (select to_jsonb(known) from public.club_ratings as known where clan_id = club and player_id = player) end)
$$;

-- `lines` hold player_id and before. What an earlier file has changed can't be taken back any more. Of a line that comes again,
-- the first `before` holds.
create or replace function app.note_import(file uuid, club uuid, lines jsonb) returns void
language sql as $$
  delete from app.imported_players where clan_id is not distinct from club and import <> file;
  insert into app.imported_players (clan_id, player_id, import, before, rated_since, played_since)
    select distinct on (player.id) club, player.id, file, line -> 'before',
      case when club is null then player.rated_since else known.rated_since end, known.played_since
    from jsonb_array_elements(lines) with ordinality as listed (line, nth)
    join public.players as player on player.id = (line ->> 'player_id')::uuid
    left join public.club_ratings as known on known.clan_id = club and known.player_id = player.id
    where file is not null
    order by player.id, nth
    on conflict (clan_id, player_id) do update
      set rated_since = excluded.rated_since, played_since = excluded.played_since
$$;

-- `seen` is the rating that stood beside the new one while somebody looked through the list: an evening that has ended since would be
-- lost. Sent again, the new one is there already.
create or replace function app.insist_on_seen(club uuid, player uuid, line jsonb) returns void
language plpgsql stable as $$
declare
  rated constant integer := coalesce(case when club is null then (select elo_rating from public.players where id = player)
    else (select elo_rating from public.club_ratings where clan_id = club and player_id = player) end, 100);
begin
  if rated not in ((line ->> 'seen')::integer, round((line ->> 'rating')::numeric)) then
    raise exception 'Рейтинг изменился, пока вы проверяли список: теперь он %', rated;
  end if;
end $$;

-- Takes a list line by line, each as its kind is taken: what speaks against one keeps none of the others. Answers the fate of
-- each as {outcome, reason}. Figures are set at the end and by the players' ids: other clubs change the same players.
create or replace function app.take_list(kind text, club uuid, lines jsonb, file uuid) returns jsonb
language plpgsql as $$
declare
  fates jsonb := '[]';
  taken jsonb := '[]';
  line jsonb;
  known uuid;
  before jsonb;
  fate jsonb;
begin
  perform app.hold_club(club);
  perform app.count_sought_lines(lines);
  for line in select value from jsonb_array_elements(lines) loop
    begin
      line := case when club is null then line else app.as_own(line, club) end;
      known := app.find_person(line, club);
      before := app.known_before(club, known);
      perform app.insist_on_seen(club, known, line);
      fate := case kind when 'roster' then app.take_roster_line(club, line, known)
        else app.take_rating_line(club, line, known) end;
      -- The same list again: its first answer went with the page that had sent it.
      if fate ->> 'outcome' = 'skipped' and exists (
        select from app.imported_players where import = file and clan_id = club and player_id = known)
      then
        fate := '{"outcome": "imported"}';
      end if;
      perform app.keep_typed_name(club, known, line ->> 'name') where club is not null;
      if fate ->> 'player_id' is not null then
        taken := taken || (fate || jsonb_build_object('before', before));
      end if;
    exception
      when raise_exception or data_exception or integrity_constraint_violation or insufficient_privilege
        or sqlstate 'PT429'
      then
        fate := jsonb_build_object(
          'outcome', case kind when 'roster' then 'error' else 'skipped' end,
          'reason', case when sqlstate in ('P0001', '42501', 'PT429') then sqlerrm else 'Строку не удалось прочитать' end);
    end;
    fates := fates || jsonb_build_object('outcome', fate -> 'outcome', 'reason', fate -> 'reason');
  end loop;
  perform app.hold_players(array(select (one ->> 'player_id')::uuid from jsonb_array_elements(taken) as one)) where club is null;
  perform case when club is null then app.set_rating(player, (figures ->> 'rating')::integer)
      else app.take_figures(club, player, figures) end
    from (
      select (one ->> 'player_id')::uuid as player, nullif(one -> 'figures', 'null') as figures
      from jsonb_array_elements(taken) with ordinality as listed (one, nth) order by 1, nth
    ) as rated where figures is not null;
  perform app.note_import(file, club, taken);
  return fates;
end $$;

-- What the caller may take back: whoever runs the club any list, others their own.
create or replace function app.last_import(club uuid) returns setof app.imported_players
language sql stable as $$
  select noted.* from app.imported_players as noted
  where clan_id is not distinct from club and imported_at > now() - interval '7 days'
    and ((select app.is_club_manager(club)) or imported_by = auth.uid() and (select app.is_club_staff(club)))
$$;

-- {import, added, changed, at}, or null where there is nothing to take back.
create or replace function public.get_last_import(p_clan_id uuid default null) returns jsonb
language sql stable security definer set search_path = '' as $$
  select jsonb_build_object(
    'import', min(import::text), 'added', count(*) filter (where not is_known),
    'changed', count(*) filter (where is_known), 'at', min(imported_at))
  from app.last_import(p_clan_id) cross join lateral (
    select (before ->> 'is_member')::boolean and before ->> 'person' is not null) as was (is_known)
  having count(*) > 0
$$;

-- Whether something has happened to somebody since he was brought in, so that he is no mistake.
create or replace function app.has_come(noted app.imported_players) returns boolean
language sql stable as $$
  select exists (
      select from public.tournament_registrations as entry join public.tournaments on tournaments.id = tournament_id
      where entry.player_id = noted.player_id and entry.created_at > noted.imported_at
        and (noted.clan_id is null or tournaments.clan_id = noted.clan_id))
    or exists (
      select from public.game_results where player_id = noted.player_id and counted_at > noted.imported_at
        and (noted.clan_id is null or clan_id = noted.clan_id))
    or exists (select from public.club_staff where player_id = noted.player_id and clan_id = noted.clan_id and is_active)
    or exists (select from public.clans where id = noted.clan_id and don_player_id = noted.player_id)
    or exists (
      select from public.club_ratings where player_id = noted.player_id and clan_id = noted.clan_id
        and greatest(rated_since, played_since) > greatest(noted.imported_at, noted.rated_since, noted.played_since))
    or exists (select from app.joined_clubs where player_id = noted.player_id and clan_id = noted.clan_id)
$$;

-- His figures as they were, but for those that somebody has set since; false then. What he has won meanwhile counts on top.
create or replace function app.return_figures(noted app.imported_players) returns boolean
language plpgsql as $$
declare
  was constant public.club_ratings := jsonb_populate_record(null::public.club_ratings, nullif(noted.before -> 'figures', 'null'));
  is_rating_back boolean;
  are_games_back boolean;
begin
  if noted.clan_id is null then
    update public.players set base_elo = coalesce(was.base_elo, 100), rated_since = coalesce(was.rated_since, '-infinity')
      where id = noted.player_id and rated_since = noted.rated_since;
    is_rating_back := found;
    perform app.recount_players(array[noted.player_id]);
    return is_rating_back;
  end if;
  update public.club_ratings set base_elo = coalesce(was.base_elo, 100), rated_since = coalesce(was.rated_since, '-infinity')
    where clan_id = noted.clan_id and player_id = noted.player_id and rated_since = noted.rated_since;
  is_rating_back := found;
  update public.club_ratings set
      games_played_imported = coalesce(was.games_played_imported, 0), wins_imported = coalesce(was.wins_imported, 0),
      top3_imported = coalesce(was.top3_imported, 0), played_since = coalesce(was.played_since, '-infinity')
    where clan_id = noted.clan_id and player_id = noted.player_id and played_since = noted.played_since;
  are_games_back := found;
  -- Whom somebody has taken out meanwhile has none.
  if is_rating_back or are_games_back then
    perform app.recount_club_players(noted.clan_id, array[noted.player_id]);
  end if;
  if is_rating_back then
    perform app.tell_course(noted.clan_id, array[noted.player_id]);
  end if;
  return is_rating_back and are_games_back;
end $$;

-- Takes back what a list has done to one player; false where it stays.
create or replace function app.take_back(noted app.imported_players) returns boolean
language plpgsql as $$
declare
  is_new constant boolean := noted.before ->> 'person' is null;
begin
  if not is_new and (noted.before ->> 'is_member')::boolean then
    return app.return_figures(noted);
  elsif app.has_come(noted) then
    return false;
  elsif is_new and exists (select from public.players where id = noted.player_id and user_id is null) then
    perform app.delete_players(array[noted.player_id]);
    return true;
  elsif noted.clan_id is null then
    return false;
  end if;
  delete from public.clan_members where clan_id = noted.clan_id and player_id = noted.player_id;
  perform app.return_contacts(noted.clan_id, noted.player_id, noted.before);
  if jsonb_typeof(noted.before -> 'figures') = 'object' then
    perform app.return_figures(noted);
  else
    delete from public.club_ratings where clan_id = noted.clan_id and player_id = noted.player_id;
  end if;
  return true;
end $$;

-- Takes back the last list for some of its players at a time. Answers {left, kept}: how many are still to come, and how many of
-- these stay as they are, since they have come to the club or were changed by somebody meanwhile.
create or replace function public.take_back_import(p_clan_id uuid default null, p_import uuid default null) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  batch constant app.imported_players[] := array(
    select noted from app.last_import(p_clan_id) as noted where import = coalesce(p_import, import) order by player_id limit 100);
  noted app.imported_players;
  kept integer := 0;
begin
  perform app.need_staff(p_clan_id, 'Импорт отменяют сотрудники клуба');
  if cardinality(batch) = 0 then
    raise exception 'Этот импорт уже отменён, или после него был другой';
  end if;
  perform from public.clans where id = p_clan_id for no key update;
  perform app.hold_players(array(select player_id from unnest(batch)));
  foreach noted in array batch loop
    delete from app.club_names
      where clan_id = p_clan_id and player_id = noted.player_id and is_typed and kept_at = noted.imported_at;
    -- Somebody else may be taking it back, too.
    delete from app.imported_players where clan_id is not distinct from p_clan_id and player_id = noted.player_id
      and import = noted.import;
    if found and not app.take_back(noted) then
      kept := kept + 1;
    end if;
  end loop;
  return jsonb_build_object('kept', kept, 'left', (
    select count(*) from app.last_import(p_clan_id) where import = coalesce(p_import, import)));
end $$;

call app.offer_to('authenticated', 'public.get_last_import(uuid)', 'public.take_back_import(uuid, uuid)');

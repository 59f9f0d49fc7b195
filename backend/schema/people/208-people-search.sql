set local check_function_bodies = off;

-- What tells people of the same name apart: a contact, for those who may read it, and the last game.
create or replace function app.contact_of(known public.player_contacts) returns text
language sql immutable as $$
  select coalesce(
    -- Accounts keep their number without the plus.
    regexp_replace(known.phone, '^7\d{10}$', '+\&'), '@' || known.telegram_username,
    case when not app.is_made_up(known.email) then known.email end)
$$;
create or replace function app.last_game(player uuid, club uuid) returns timestamptz
language sql stable as $$
  select max(created_at) from public.game_results where player_id = player and (club is null or clan_id = club)
$$;

-- One search for people, wherever somebody is picked: by words of his name in any order, or by an e-mail address or a number that
-- the caller may read, be it typed beside a name. `p_club_id` keeps to the club's members, `p_tournament_id` to those who aren't
-- entered there yet; `p_met_by` leaves out that player himself and begins with those whom he has played with most often. Each row
-- has what sets the person apart from others, and tells whether somebody else there has the same name. A club's staff also find
-- people by the names by which it knows them, and read in `club_name` which that is, where somebody calls himself otherwise.
create or replace function public.search_players(
  p_sought text default '',
  p_club_id uuid default null,
  p_tournament_id uuid default null,
  p_met_by uuid default null,
  p_without uuid[] default '{}',
  p_limit integer default 30
) returns table (
  id uuid, name text, avatar_url text, elo_rating integer, games_played integer, has_account boolean, contact text,
  last_game timestamptz, is_namesake boolean, club_name text
)
language sql stable security definer set search_path = '' as $$
  with sought as materialized (
    select app.name_key(words) as name, lower(btrim(typed)) as email, app.phone_key(number) as phone,
      -- A number alone is nobody's name.
      case when number is null or btrim(words) <> '' then app.patterns_of(words) else array[null] end as patterns
    from (select left(p_sought, 100)) as sent (typed)
      cross join substring(typed from '\+?\d(?:[-\s().\u00a0\u2010-\u2015]*\d){9,11}') as number
      cross join replace(typed, coalesce(number, ''), ' ') as words
  ), met as materialized (
    select coalesce(person, other.player_id) as player_id, count(*) as times
    from app.global_results as own join public.game_results as other on other.game_id = own.game_id
      left join app.same_people as one on one.player_id = other.player_id
    where own.player_id = any (array(select app.records_of(p_met_by))) group by 1
  ), reached as materialized (
    select known.id from public.player_contacts as known
    where p_sought <> '' and auth.uid() is not null
      and (not app.is_made_up(known.email) and strpos(lower(known.email), (select email from sought)) > 0
        or app.phone_key(known.phone) = (select phone from sought))
      -- Whether the caller may read them is asked of these alone.
      and known.id = any (array(
        select players.id from public.players
          where strpos(lower(email), (select email from sought)) > 0 or app.phone_key(phone) = (select phone from sought)
        union select player_id from public.club_contacts
          where strpos(lower(email), (select email from sought)) > 0 or app.phone_key(phone) = (select phone from sought)))
  ), held as materialized (
    select clan_id from public.tournaments where tournaments.id = p_tournament_id
  ), own_club as materialized (
    select club from (select coalesce(p_club_id, (select clan_id from held)) as club) as asked where app.is_club_staff(club)
  ), called as materialized (
    select player_id, app.name_key(name) as key from app.club_names
    where clan_id = (select club from own_club) and not is_typed and app.name_key(name) like all ((select patterns from sought)::text[])
  ), found as materialized (
    select player.* from app.open_players as player left join met on met.player_id = player.id
    where bot_kind is null
      and (name_key like all ((select patterns from sought)::text[]) or player.id in (select reached.id from reached)
        or player.id in (select player_id from called))
      and player.id <> all (array(select app.records_of(p_met_by))) and player.id <> all (p_without)
      -- Over all clubs somebody stands there once.
      and (p_club_id is not null or p_tournament_id is not null
        or player.id not in (select player_id from app.same_people where player_id <> person))
      and (p_club_id is null or p_club_id in (select app.open_clubs())
        and player.id in (select player_id from public.clan_members where clan_id = p_club_id))
      and (p_tournament_id is null or exists (select from app.open_tournaments as seen where seen.id = p_tournament_id)
        and player.id not in (select player_id from public.tournament_registrations where tournament_id = p_tournament_id)
        -- Whom others have noted is entered as somebody of that name, so he is listed where there is none yet.
        and (player.user_id is not null or player.clan_id is not distinct from (select clan_id from held)
          or name_key not in (
            select own.name_key from public.players as own where own.user_id is null
              and (own.clan_id = (select clan_id from held) or own.clan_id is null and (select clan_id from held) is null)
            union all select key from called)))
    order by times desc nulls last, (select phone from sought) is not null and player.id in (select reached.id from reached) desc,
      (strpos(name_key, (select name from sought)) = 1
        or player.id in (select player_id from called where strpos(key, (select name from sought)) = 1)) desc,
      case when p_club_id is null and p_tournament_id is null then player.games_played end desc nulls last, name_key, player.id
    limit least(p_limit, 100)
  ), placed as (
    -- In that order.
    select *, row_number() over () as place from found
  )
  select placed.id, placed.name, placed.avatar_url, coalesce(person.elo_rating, placed.elo_rating),
    coalesce(person.games_played, placed.games_played),
    case when auth.uid() is not null then placed.user_id is not null end,
    app.contact_of(known), case when auth.uid() is not null then app.last_game(placed.id, p_club_id) end, exists (
      select from app.open_players as other
      where (app.words_key(other.name_key) = any (names) or other.id = any (array(
          select app.people_called((select club from own_club), one) from unnest(names) as one)))
        and other.id <> placed.id and bot_kind is null
        and other.id not in (select player_id from app.same_people as one where one.person = placed.id)
        and (p_club_id is null or exists (
          select from public.clan_members as member where member.player_id = other.id and member.clan_id = p_club_id))),
    known_as
  from placed
    cross join lateral (
      select app.club_name((select club from own_club), placed.id, placed.name_key, (select patterns from sought)) offset 0
    ) as own (known_as)
    cross join lateral (
      select array[app.words_key(placed.name_key), app.words_key(app.name_key(known_as))] offset 0) as both_names (names)
    left join public.player_contacts as known
      on known.id = placed.id and known.id = any (array(select found.id from found)) and auth.uid() is not null
    left join app.people as person on person.id = placed.id and p_club_id is null and p_tournament_id is null
  order by place
$$;

-- For the club's staff, of all who call themselves otherwise: by which names it knows them, {player id: names}.
create or replace function public.get_club_names(p_clan_id uuid) returns jsonb
language sql stable security definer set search_path = '' as $$
  select coalesce(jsonb_object_agg(player_id, names), '{}') from (
    select player_id, string_agg(called.name, ', ' order by kept_at) as names
    from app.club_names as called join public.players on players.id = player_id
    where called.clan_id = p_clan_id and not is_typed and words <> app.words_key(name_key) and app.is_club_staff(p_clan_id)
    group by player_id
  ) as known
$$;
call app.offer_to('authenticated', 'public.get_club_names(uuid)');

call app.offer_to('anon', 'public.search_players(text, uuid, uuid, uuid, uuid[], integer)');

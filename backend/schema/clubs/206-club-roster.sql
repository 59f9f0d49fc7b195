-- A club's roster: whom its staff enter, with the figures that players bring along.

set local check_function_bodies = off;

-- Limits how many people a caller may look up by their contacts in a day, so that nobody can try all phone numbers, nor find out
-- who of a list plays poker. A new club still looks up a roster of ten thousand as often as it has to mend it.
-- Procedures that count this way answer one JSON value: with rows, the caller could ask for a column in a form that fails, and
-- the failure would undo the count.
create or replace function app.count_search(people integer default 1) returns void
language plpgsql as $$
begin
  if not app.spend_share('players sought', 100000, '1 day', people) then
    raise exception 'Слишком много запросов за день. Продолжите завтра' using errcode = 'PT429';
  end if;
end $$;

-- Counts the lines of a list that look somebody up by a contact. This happens before the first line, since a line that fails
-- undoes whatever was done for it.
create or replace function app.count_sought_lines(list jsonb) returns void
language sql as $$
  select app.count_search(count(*)::integer)
  from jsonb_array_elements(list) as line where line ->> 'player_id' is null and app.has_contacts(line)
$$;

-- An error undoes the count, too. So whatever keeps somebody from being noted as a new player, such as a name that nobody sees, is
-- found before he is looked for, or callers could tell from it that nobody has his number: he is noted, and that is undone.
create or replace function app.try_noting(club uuid, people jsonb) returns void
language plpgsql as $$
begin
  if exists (select from jsonb_array_elements(people) as line
    where line ->> 'player_id' is null and btrim(coalesce(line ->> 'name', '')) = '')
  then
    raise exception 'Введите покерный ник';
  end if;
  insert into public.players (clan_id, name, email, phone, telegram, telegram_username)
    select club, btrim(line ->> 'name'), contacts.*
    from jsonb_array_elements(people) as line cross join app.read_contacts(line) as contacts
    where line ->> 'player_id' is null and app.has_contacts(line);
  raise exception using errcode = 'UNDO0';
exception when sqlstate 'UNDO0' then
  null;
end $$;

-- Staff who enter people look first whether the platform knows them; without a club, its administrators do. Answers for
-- each those whom he may be, as `app.find_people` has them: [{id, fits, found_by, name, club_name, avatar_url, is_member,
-- rating, last_game, contact, club, games}]. Of somebody else's people they learn who it is, and where he plays, not his
-- contacts. `club_name` is the one by which the club knows him, where he calls himself otherwise.
create or replace function public.find_players(p_people jsonb, p_clan_id uuid default null) returns jsonb
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_staff(p_clan_id, 'Искать игроков могут только сотрудники клуба');
  -- In between others get their turn.
  if jsonb_array_length(p_people) > 1000 then
    raise exception 'Слишком длинный список';
  end if;
  perform app.count_sought_lines(p_people);
  return (
    with sought as materialized (
      select person, place from jsonb_array_elements(p_people) with ordinality as line (person, place)
    ), known as materialized (
      select place, known.* from sought
        cross join lateral app.find_people(person, p_clan_id) with ordinality as known (id, contact, fits, nth)
    ), told as materialized (
      select * from public.player_contacts where player_contacts.id = any (array(select known.id from known))
    ), seen as materialized (
      select clans.id, clans.name from public.clans where clans.id in (select app.open_clubs())
    )
    select jsonb_agg(array(
        select jsonb_build_object(
          'id', player.id, 'fits', fits,
          'found_by', case contact when 1 then 'username' when 2 then 'telegram_id' when 3 then 'phone' when 4 then 'email'
            else case when fits or app.words_key(player.name_key) = key or player.id in (select app.people_called(p_clan_id, key))
              then 'name' else 'alike' end end,
          'name', player.name,
          'club_name', app.club_name(p_clan_id, player.id, player.name_key, app.patterns_of(sought.person ->> 'name')),
          'avatar_url', player.avatar_url, 'is_member', member.id is not null,
          'games', case when member.id is null then player.games_played else coalesce(rating.games_played, 0) end,
          'rating', case when p_clan_id is null then player.elo_rating else coalesce(rating.elo_rating, 100) end,
          'last_game', app.last_game(player.id, p_clan_id), 'contact', app.contact_of(told::public.player_contacts),
          'club', (
            select seen.name from public.clan_members as other join seen on seen.id = other.clan_id
            where player_id = player.id and other.clan_id is distinct from p_clan_id order by joined_at limit 1))
        from known join public.players as player on player.id = known.id
        cross join lateral app.words_key(app.name_key(sought.person ->> 'name')) as key
        left join public.clan_members as member on member.player_id = player.id and member.clan_id = p_clan_id
        left join public.club_ratings as rating on rating.player_id = player.id and rating.clan_id = p_clan_id
        left join told on told.id = player.id
        where known.place = sought.place order by nth)
      order by place)
    from sought);
end $$;

-- Club ratings enter results, which count everywhere, so a club can't set them as it likes.
create or replace function app.highest_rating() returns integer
language plpgsql stable security definer set search_path = '' as $$
begin
  return coalesce((
    select (setting_value::jsonb ->> 'max_rating')::numeric from public.cms_settings
    where setting_key = 'rating_system_config'), 99999);
exception when data_exception then
  return 99999;
end $$;

create or replace function app.check_figures(rating integer, games integer, wins integer, top3 integer) returns void
language plpgsql as $$
begin
  if rating is null or rating not between 0 and app.highest_rating() then
    raise exception 'Рейтинг должен быть от 0 до %', app.highest_rating();
  elsif least(games, wins, top3) < 0 then
    raise exception 'Число игр не может быть отрицательным';
  elsif greatest(wins, top3) > games then
    raise exception 'Побед и призовых мест больше, чем турниров';
  elsif greatest(games, wins, top3) > 1000000 then
    -- What two have who turn out to be one person adds up.
    raise exception 'Столько турниров не сыграть';
  end if;
end $$;

create or replace function app.check_figures(person jsonb) returns void
language sql as $$
  select app.check_figures(coalesce((person ->> 'rating')::integer, 100), (person ->> 'games')::integer,
                           (person ->> 'wins')::integer, (person ->> 'top3')::integer)
$$;

-- A member's club rating as his club states it: the results that follow are added on top. Figures that are not
-- given go on counting as before. `p_seen` is the rating that is to be another one.
create or replace function public.set_club_rating(
  p_clan_id uuid,
  p_player_id uuid,
  p_rating integer,
  p_games integer default null,
  p_wins integer default null,
  p_top3 integer default null,
  p_reason text default null,
  p_seen integer default null
) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_staff(p_clan_id, 'Рейтинг клуба меняют только его сотрудники');
  if not exists (select from public.clan_members where clan_id = p_clan_id and player_id = p_player_id) then
    raise exception 'Игрок не состоит в клубе' using errcode = 'PT404';
  end if;
  perform app.check_figures(coalesce(p_rating, 100), p_games, p_wins, p_top3);
  perform app.hold_players(array[p_player_id]);
  perform app.insist_on_rating(p_seen, app.rating_in(p_clan_id, p_player_id));
  perform app.recount_club_players(p_clan_id, array[p_player_id]);
  perform app.note_correction(p_player_id, p_clan_id, elo_rating, p_rating, p_reason)
    from public.club_ratings where clan_id = p_clan_id and player_id = p_player_id;

  if p_rating is not null then
    update public.club_ratings set base_elo = p_rating, rated_since = clock_timestamp()
      where clan_id = p_clan_id and player_id = p_player_id;
  end if;
  if num_nonnulls(p_games, p_wins, p_top3) > 0 then
    update public.club_ratings set
      -- Whoever has won has played.
      games_played_imported = coalesce(p_games, greatest(games_played, p_wins, p_top3)), wins_imported = coalesce(p_wins, wins),
      top3_imported = coalesce(p_top3, top3_finishes), played_since = clock_timestamp()
      where clan_id = p_clan_id and player_id = p_player_id;
  end if;
  perform app.recount_club_players(p_clan_id, array[p_player_id]);
end $$;

-- What a club types about a known player is for this club alone, and adds to what it knew. Nothing is stored, and null
-- answered, while he has been offered a role: whoever proves one of the contacts gets it, so only the owner and his
-- administrators type them then.
create or replace function app.keep_contacts(club uuid, player uuid, person jsonb) returns boolean
language sql as $$
  with card as (
    insert into public.club_contacts as known (clan_id, player_id, email, phone, telegram, telegram_username)
      select club, player, typed.* from app.read_contacts(person) as typed
      where app.is_club_manager(club) or not exists (
        select from public.club_staff
        where clan_id = club and player_id = player and is_active and accepted_at is null)
    on conflict (clan_id, player_id) do update set
      email = coalesce(excluded.email, known.email), phone = coalesce(excluded.phone, known.phone),
      telegram = coalesce(excluded.telegram, known.telegram),
      telegram_username = coalesce(excluded.telegram_username, known.telegram_username)
    returning *
  ), corrected as (
    -- What the club had mistyped when it noted him would stand for him, and he for whoever has that number.
    update public.players as noted set
        email = case when card.email <> noted.email then null else noted.email end,
        phone = case when card.phone <> noted.phone then null else noted.phone end,
        telegram = case when card.telegram <> noted.telegram then null else noted.telegram end,
        telegram_username = case when card.telegram_username <> noted.telegram_username then null
          else noted.telegram_username end
      from card where noted.id = card.player_id and noted.clan_id = card.clan_id and user_id is null
        and (card.email <> noted.email or card.phone <> noted.phone or card.telegram <> noted.telegram
          or card.telegram_username <> noted.telegram_username)
  )
  select true from card
$$;

-- What that may change, for the way back.
create or replace function app.noted_contacts(club uuid, player uuid) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'person', (
      select jsonb_build_object('name', name, 'email', email, 'phone', phone, 'telegram', telegram,
        'telegram_username', telegram_username)
      from public.players where id = player),
    'card', (select to_jsonb(card) from public.club_contacts as card where clan_id = club and player_id = player))
$$;

-- Contacts and name as the club had noted them before.
create or replace function app.return_contacts(club uuid, player uuid, before jsonb) returns void
language plpgsql as $$
declare
  card constant public.club_contacts := jsonb_populate_record(null::public.club_contacts, nullif(before -> 'card', 'null'));
  person constant public.players := jsonb_populate_record(null::public.players, nullif(before -> 'person', 'null'));
begin
  delete from public.club_contacts where clan_id = club and player_id = player;
  insert into public.club_contacts select card.* where card.player_id is not null;
  update public.players set name = person.name, email = person.email, phone = person.phone, telegram = person.telegram,
      telegram_username = person.telegram_username
    where id = player and user_id is null and clan_id = club;
end $$;

-- Makes somebody a member: the player whom `app.find_person` has found, else a new one. Figures from before are only
-- written where some are given.
create or replace function app.make_member(club uuid, person jsonb, known uuid) returns public.players
language plpgsql as $$
declare
  contacts record;
  player public.players;
  is_new boolean;
begin
  select * into contacts from app.read_contacts(person);
  select * into player from public.players where id = known;
  is_new := not found;
  if is_new then
    if btrim(coalesce(person ->> 'name', '')) = '' then
      raise exception 'Введите покерный ник';
    end if;
    insert into public.players (id, clan_id, name, email, phone, telegram, telegram_username) values (
        coalesce(known, gen_random_uuid()), club, btrim(person ->> 'name'),
        contacts.email, contacts.phone, contacts.telegram, contacts.telegram_username)
      returning * into player;
  end if;

  insert into public.clan_members (clan_id, player_id, hierarchy_role) values (club, player.id, 'member')
    on conflict do nothing;
  if not is_new and app.has_contacts(person) and app.keep_contacts(club, player.id, person) is null then
    raise exception 'Ему предложена роль в клубе: пока он не ответил, контакты пишут владелец и администраторы';
  end if;
  if person ?| app.figure_names() then
    perform app.take_figures(club, player.id, person);
  end if;
  return player;
end $$;

-- What a club may tell of somebody's play before it noted him here.
create or replace function app.figure_names() returns text[]
language sql immutable as $$
  select array['rating', 'games', 'wins', 'top3']
$$;

create or replace function app.take_figures(club uuid, player uuid, person jsonb) returns void
language sql as $$
  select public.set_club_rating(club, player, (person ->> 'rating')::integer, (person ->> 'games')::integer,
                                (person ->> 'wins')::integer, (person ->> 'top3')::integer)
$$;

-- Brings somebody into the club: the player whom `app.find_person` names, else a new one. `p_person` holds player_id,
-- name, phone, email, telegram, telegram_username, and rating, games, wins and top3 from before. Without figures, those
-- that he had in the club stay. Of a member it only takes contacts. Answers {player_id, name}.
create or replace function public.add_club_player(p_clan_id uuid, p_person jsonb) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  player public.players;
  known uuid;
begin
  perform app.need_manager(p_clan_id, 'Игроков добавляют владелец клуба и администраторы');
  perform app.check_figures(p_person);
  -- Two who add the same person come one after the other.
  perform app.hold_club(p_clan_id);
  if p_person ->> 'player_id' is null then
    perform app.try_noting(p_clan_id, jsonb_build_array(p_person));
    perform app.count_sought_lines(jsonb_build_array(p_person));
  end if;
  p_person := app.as_own(p_person, p_clan_id);
  known := app.find_person(p_person, p_clan_id);
  if exists (select from public.clan_members where clan_id = p_clan_id and player_id = known) then
    if not app.has_contacts(p_person) then
      raise exception 'Игрок уже в клубе' using errcode = 'PT409';
    end if;
    p_person := p_person - app.figure_names();
  end if;
  player := app.make_member(p_clan_id, p_person, known);
  perform app.recount_club_players(p_clan_id, array[player.id]);
  return jsonb_build_object('player_id', player.id, 'name', player.name);
end $$;

-- One line of a roster, for `app.take_list`; `known` is the player whom it means.
create or replace function app.take_roster_line(club uuid, line jsonb, known uuid) returns jsonb
language plpgsql as $$
declare
  is_member constant boolean := exists (select from public.clan_members where clan_id = club and player_id = known);
begin
  if is_member and (line ->> 'updates')::boolean is not true then
    return jsonb_build_object('outcome', 'skipped', 'reason', 'Игрок уже в клубе');
  end if;
  perform app.check_figures(line);
  if not is_member then
    -- Whom the club itself has noted is called as it says now: the earlier name may have come from a wrong column.
    update public.players set name = btrim(line ->> 'name')
      where id = known and clan_id = club and user_id is null and btrim(line ->> 'name') not in ('', name);
    known := (app.make_member(club, line - app.figure_names(), known)).id;
  end if;
  return jsonb_build_object('outcome', 'imported', 'player_id', known,
    'figures', case when line ?| app.figure_names() then line end);
end $$;

-- A whole roster. Each line holds a person as `add_club_player` takes him; `updates` says that its figures replace those of
-- a member. Answers the fate of each line as {outcome, reason}: 'imported', or 'skipped' or 'error' with the reason. Sent again,
-- nobody is stored twice. `p_import` names the file, which may come in parts and can then be taken back.
create or replace function public.import_club_players(p_clan_id uuid, p_people jsonb, p_import uuid default null) returns jsonb
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_manager(p_clan_id, 'Игроков добавляют владелец клуба и администраторы');
  return app.take_list('roster', p_clan_id, p_people, p_import);
end $$;

-- Takes a player and his rating out of the club. His account and his results stay.
create or replace function public.remove_club_player(p_clan_id uuid, p_player_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_manager(p_clan_id, 'Игроков исключают владелец клуба и администраторы');
  if exists (select from public.clans where id = p_clan_id and don_player_id = p_player_id) then
    perform app.refuse('Владельца нельзя исключить из его клуба');
  end if;
  perform app.insist_on_removal(p_clan_id, p_player_id);
  delete from public.clan_members where clan_id = p_clan_id and player_id = p_player_id;
  delete from public.club_ratings where clan_id = p_clan_id and player_id = p_player_id;
end $$;

call app.offer_to('authenticated',
  'public.find_players(jsonb, uuid)',
  'public.set_club_rating(uuid, uuid, integer, integer, integer, integer, text, integer)',
  'public.add_club_player(uuid, jsonb)',
  'public.import_club_players(uuid, jsonb, uuid)',
  'public.remove_club_player(uuid, uuid)');

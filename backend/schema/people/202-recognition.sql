-- Who a person is: one rule for clubs that enter, import or invite somebody, and for whoever signs in.

set local check_function_bodies = off;

drop index if exists club_contacts_email_idx, club_contacts_phone_idx, club_contacts_telegram_username_idx;
create index if not exists club_contacts_mailed_idx on club_contacts (lower(email), clan_id);
create index if not exists club_contacts_phoned_idx on club_contacts (app.phone_key(phone), clan_id);
create index if not exists club_contacts_on_telegram_idx on club_contacts (lower(telegram_username), clan_id);

-- What is noted about people: in the player whom a club has made, or on its card about him. Each part has an index that begins
-- with the sign and goes on with who tells it; a condition on a part would have all of it read.
create or replace view app.noted_signs as
  select 'name' as kind, app.words_key(name_key) as sign, app.teller(clan_id) as teller, id as player_id from players
  union all select 'email', lower(email), app.teller(clan_id), id from players
  union all select 'phone', app.phone_key(phone), app.teller(clan_id), id from players
  union all select 'telegram', telegram, app.teller(clan_id), id from players
  union all select 'username', lower(telegram_username), app.teller(clan_id), id from players
  union all select 'email', lower(email), clan_id, player_id from club_contacts
  union all select 'phone', app.phone_key(phone), clan_id, player_id from club_contacts
  union all select 'username', lower(telegram_username), clan_id, player_id from club_contacts;

-- Whom clubs have noted with these signs. What dozens of clubs have noted tells nobody apart, and in a club what dozens there
-- have: such a sign finds nobody. It goes from club to club and stops there, so it takes no longer when somebody notes one name a
-- hundred thousand times. Clubs can be founded to spoil somebody's sign, so those in `heard` count however many others there are.
create or replace function app.noted_alike(kinds text[], signs text[], heard uuid[] default '{}')
returns table (player_id uuid, teller uuid)
language plpgsql stable rows 5 set plan_cache_mode = force_generic_plan as $$
declare
  dozens constant integer := 30;
begin
  return query
    with recursive known as (
      select told.kind, told.sign, app.teller() as teller, 0 as nth
      from unnest(kinds, signs) as told (kind, sign) where told.sign <> ''
      union all
      select known.kind, known.sign, following.teller, nth + 1 from known cross join lateral (
        select noted.teller from app.noted_signs as noted
        where noted.kind = known.kind and noted.sign = known.sign and noted.teller > known.teller
        order by noted.teller limit 1) as following
      where nth <= dozens
    ), telling as (
      select kind, sign, counted.teller
      from (select *, max(nth) over (partition by known.kind, known.sign) as clubs from known) as counted
      where nth > 0 and clubs <= dozens
      union select kind, sign, unnest(heard) from known
    )
    select distinct noted.player_id, known.teller
    from telling as known
      cross join lateral (
        select *, count(*) over () as times from (
          select noted.player_id from app.noted_signs as noted
          where noted.kind = known.kind and noted.sign = known.sign and noted.teller = known.teller limit dozens + 1
        ) as noted) as noted
    where times <= dozens;
end $$;

-- Players who have one of these contacts, and which: their own, or with `clan_id` one that a club keeps about them. With `club`
-- what other clubs have noted is left out. Clubs to which the holder of an account has come himself are always heard about him.
create or replace function app.players_with_contact(person jsonb, club uuid default null)
returns table (player_id uuid, clan_id uuid, contact integer)
-- A plan for each person would take longer than the search for him.
language plpgsql stable rows 5 set plan_cache_mode = force_generic_plan as $$
declare
  sought app.contacts;
  number text;
begin
  select * into sought from app.read_contacts(person);
  if sought is null then
    return;
  end if;
  number := case when length(sought.phone) >= 7 then app.phone_key(sought.phone) end;
  return query
    with noted as materialized (
      select * from app.noted_alike(array['email', 'phone', 'telegram', 'username'],
        array[sought.email, number, sought.telegram, sought.telegram_username],
        array(select member.clan_id from public.clan_members as member join public.players as own on own.id = member.player_id
          where is_own and auth_id = (person ->> 'account')::uuid)) where club is null
    ), known as (
      select player.id, null::uuid as clan_id,
        case when user_id is null then to_jsonb(player) else app.proven_contacts(user_id) end as contacts
      from public.players as player
      where bot_kind is null and app.teller(player.clan_id) = any (array[app.teller(), club])
        and (lower(player.email) = sought.email or app.phone_key(player.phone) = number
          or player.telegram = sought.telegram or lower(player.telegram_username) = sought.telegram_username)
      union all
      select card.player_id, card.clan_id, to_jsonb(card) from public.club_contacts as card
      where card.clan_id = club and (lower(card.email) = sought.email or app.phone_key(card.phone) = number
        or lower(card.telegram_username) = sought.telegram_username)
      union all
      select player.id, null, to_jsonb(player) from noted join public.players as player
        on player.id = noted.player_id and player.clan_id = teller
      union all
      select card.player_id, card.clan_id, to_jsonb(card) from noted join public.club_contacts as card
        on card.player_id = noted.player_id and card.clan_id = teller
    )
    select id, known.clan_id, shared
    from known cross join lateral app.read_contacts(contacts) as own
      -- Keeps the planner from working it out twice.
      cross join lateral (select app.shared_contact(sought, own) offset 0) as judged (shared)
    where shared > 0;
end $$;

-- The players whom these contacts and this name may mean, the likeliest first, with the contact that they share; no rows
-- mean a new person. Who `fits` is taken for the person; where several do, somebody has to choose. A club's own members come
-- first, then players who have proven one of the contacts, then those of the same name, which also tells a couple apart that has
-- one phone. A name counts in any order of its words, and for the club also one by which it knows somebody who calls himself
-- otherwise (`app.club_names`). Whom others have noted it doesn't find. Members of that name with another contact come last, and
-- don't fit: a number may have been corrected. Nor does he fit who has the number but quite another name: families share it, and
-- all of them fit where a number stands alone. Where the club has nobody of that name, those come whom it may mean by it
-- (`app.people_like`).
-- Without a club all players count as the platform's own. With `signs_in` the person is signing in, so only players without
-- an account can be meant, by contacts of their own or of the club that has noted them; for a club, only its own.
create or replace function app.find_people(person jsonb, club uuid default null, signs_in boolean default false)
returns table (id uuid, contact integer, fits boolean)
language plpgsql stable rows 5 set plan_cache_mode = force_generic_plan as $$
declare
  sought app.contacts;
  key constant text := nullif(app.words_key(app.name_key(app.without_unseen(person ->> 'name'))), '');
  called constant uuid[] := array(select app.people_called(club, key));
begin
  select * into sought from app.read_contacts(person);
  return query
    with alike as materialized (
      select * from app.people_like(club, left(app.without_unseen(person ->> 'name'), 100)) where club is not null and not signs_in
    ), known as (
      select player_id, min(shared.contact) as contact from (
        select player_id, clan_id, shared.contact from app.players_with_contact(person, club) as shared
        union all
        select player_id, null, null from alike
        union all
        select players.id, null, null from public.players
        where (app.words_key(name_key) = key and app.teller(players.clan_id) = any (array[app.teller(), club])
            or players.id = any (called))
          -- Nobody finds the people of hidden clubs by trying names.
          and (hidden_in is null or club is null or club = any (hidden_in))
        union all
        select noted.player_id, null, null from app.noted_alike(array['name'], array[key]) as noted where club is null
      ) as shared where clan_id is null or clan_id = club or signs_in and club is null and exists (
        select from public.players as noted where noted.id = shared.player_id and noted.clan_id = shared.clan_id)
      group by player_id
    ), judged as (
      select player.id, known.contact, player.created_at, player.games_played,
        known.contact is null and not alike.is_same as is_like,
        (app.words_key(name_key) = key or player.id = any (called)) is not true as has_other_name,
        has_other_contact, dense_rank() over (
          order by has_other_contact, is_theirs and (known.contact is not null or coalesce(alike.is_same, true)) desc,
            known.contact is not null and user_id is not null desc, known.contact nulls last, is_theirs desc) as rung,
        member.id is not null and app.is_regular(club, player) as stays, known.contact is null and is_theirs and member.id is null as has_left
      from known join public.players as player on player.id = known.player_id and bot_kind is null
      left join alike on alike.player_id = player.id
      left join public.clan_members as member on member.player_id = player.id and member.clan_id = club
      left join public.club_contacts as card on card.player_id = player.id and card.clan_id = club
      cross join lateral app.read_contacts(to_jsonb(player)) as own
      cross join lateral app.read_contacts(to_jsonb(card)) as typed
      cross join lateral (select club is null or member.id is not null or player.clan_id is not distinct from club) as place (is_theirs)
      cross join lateral (
        select case
          when known.contact is null then 0 in (app.shared_contact(sought, own), app.shared_contact(sought, typed)) is true
          -- Whom the club has removed again may have been called by a wrong column.
          else known.contact = 3 and num_nonnulls(user_id, member.id) > 0 and app.are_two_names(player.name, key) and not exists (
            select from app.club_names as known_as
            where clan_id = club and player_id = player.id and not app.are_two_names(known_as.name, key))
        end
      ) as contacts (has_other_contact)
      where (user_id is null or not signs_in) and (user_id is not null or is_theirs)
        and case
          when known.contact is not null then true
          when alike.player_id is not null then alike.is_same or not has_other_contact
          when is_theirs then member.id is not null or not has_other_contact
          else num_nonnulls(sought.email, sought.phone, sought.telegram, sought.telegram_username) = 0
        end
    ), placed as (
      -- Of two records of one person the club may have taken out one.
      select *, has_left and bool_or(stays) over (partition by rung) as is_replaced, row_number() over (
        order by rung, has_other_name, case when judged.contact is null then games_played end desc, created_at, judged.id) as place
      from judged
    )
    select placed.id, placed.contact, rung = 1 and not (has_other_contact or is_replaced) and is_like is not true
      and (placed.contact is null or place = 1 or placed.contact = 3 and key is null)
    -- A first name can be that of hundreds.
    from placed where place <= 20 order by place;
end $$;

-- The player whom a line of a list means: the chosen one in `player_id`, else the one who fits. Null means a new person. So
-- does an id that no player has yet: the new player gets it, and if the line is sent again it means him.
create or replace function app.find_person(line jsonb, club uuid) returns uuid
language plpgsql stable as $$
declare
  fitting constant uuid[] := case when line ->> 'player_id' is null
    then array(select id from app.find_people(line, club) where fits) end;
begin
  if cardinality(fitting) > 1 then
    raise exception 'Так зовут нескольких игроков. Выберите, кто это';
  end if;
  return coalesce((line ->> 'player_id')::uuid, fitting[1]);
end $$;

-- The words of a name as they sound: «Артём Ёлкин» has those of «Yolkin Artem». Initials tell nothing, nor do a club's remarks in
-- brackets, nor what the system calls somebody without a name.
create or replace function app.words_of_name(name text) returns text[]
language plpgsql immutable as $$
declare
  words text := translate(regexp_replace(app.name_key(name), '\([^)]*\)|\m(.|игрок|player)\M', ' ', 'g'),
    'абвгдезийклмнопрстуфхцыэьъ', 'abvgdeziiklmnoprstufhcie');
  sound text[];
begin
  foreach sound slice 1 in array array[['ж', 'zh'], ['ч', 'ch'], ['ш', 'sh'], ['щ', 'sh'], ['ю', 'iu'], ['я', 'ia'], ['yo', 'e'],
    ['y', 'i'], ['j', 'i'], ['ii', 'i'], ['ii', 'i'], ['x', 'ks'], ['kh', 'h'], ['ts', 'c'], ['sch', 'sh'], ['shch', 'sh'],
    ['nder', 'ndr']]
  loop
    words := replace(words, sound[1], sound[2]);
  end loop;
  return array(select word[1] from regexp_matches(words, '[[:alpha:]]+', 'g') as word);
end $$;

-- Father and son have one surname: where each name has a word that the other lacks, they may be two people's.
create or replace function app.may_be_one_name(one text, other text) returns boolean
language sql immutable as $$
  select words && other_words and (words <@ other_words or words @> other_words)
  from (select app.words_of_name(one), app.words_of_name(other)) as names (words, other_words)
$$;

-- Whether the names speak against one person; «777» and a missing name say nothing.
create or replace function app.are_two_names(one text, other text) returns boolean
language sql immutable as $$
  select '{}' not in (app.words_of_name(one), app.words_of_name(coalesce(other, ''))) and not app.may_be_one_name(one, other)
$$;

-- With the numbers by which clubs tell «Гость 1» from hundreds of others.
create or replace function app.signs_of_name(name text) returns text[]
-- Written so, what it calls stays as long as the indexes need it.
language sql immutable begin atomic
  select app.words_of_name(name) || array(select found[1] from regexp_matches(name, '\d+', 'g') as found);
end;
-- Written at once, as whoever has just been noted is looked for by the next line.
create index if not exists players_by_signs_idx on players using gin (app.signs_of_name(name)) with (fastupdate = off);
create index if not exists club_names_by_signs_idx on app.club_names using gin (app.signs_of_name(name)) with (fastupdate = off);

-- Whether initials and numbers leave open that two names are one person's: «Ким С.» isn't Анна Ким, nor «Саша 2» Саша.
create or replace function app.fits_signs(typed text, known text) returns boolean
language sql immutable as $$
  select (typed !~ '\d' or btrim(regexp_replace(typed, '\D+', ' ', 'g')) = btrim(regexp_replace(known, '\D+', ' ', 'g'))) and (
    select bool_and(one !~ '\m[[:alpha:]]\M' or exists (
      -- That of a patronymic may be missing.
      select from regexp_matches(one, '\m([[:alpha:]])\M', 'g') as initial where other ~ ('\m' || initial[1])))
    from (values (typed, known), (known, typed)) as names (one, other))
$$;

-- A name with the other forms of its first name: «дима седов» is noted as Дмитрий, or the other way round.
create or replace function app.other_forms(name_key text) returns setof text
language sql immutable as $$
  select regexp_replace(name_key, '\m' || word || '\M', other)
  from unnest(array[
    'александр александра саша саня шура', 'алексей леша леха алеша', 'анастасия настя', 'анатолий толя толик',
    'андрей андрюха', 'анна аня', 'антон антоха тоха', 'артем тема', 'борис боря', 'вадим вадик', 'валентин валентина валя',
    'валерий валера', 'валерия лера', 'василий вася', 'виктор витя', 'виктория вика', 'виталий виталик', 'владимир вова володя',
    'владислав влад', 'вячеслав слава', 'геннадий гена', 'георгий гоша жора', 'григорий гриша', 'даниил данила данил даня',
    'дарья даша', 'денис ден', 'дмитрий дима димон митя', 'евгений евгения женя', 'екатерина катя', 'елена лена', 'елизавета лиза',
    'иван ваня', 'ирина ира', 'константин костя', 'ксения ксюша', 'леонид леня', 'любовь люба', 'людмила люда', 'максим макс',
    'маргарита рита', 'мария маша', 'михаил миша', 'надежда надя', 'наталья наталия наташа', 'николай коля', 'ольга оля',
    'павел паша', 'петр петя', 'роман рома', 'светлана света', 'семен сема', 'сергей сережа серега', 'софья софия соня',
    'станислав стас', 'степан степа', 'татьяна таня', 'федор федя', 'эдуард эдик', 'юлия юля', 'юрий юра', 'ярослав ярик'
  ]) as forms cross join string_to_table(name_key, ' ') as word cross join string_to_table(forms, ' ') as other
  where word = any (string_to_array(forms, ' ')) and other <> word
$$;

-- Whether a player is one whom the club has noted, or a member of it.
create or replace function app.is_known_in(club uuid, person public.players) returns boolean
language sql stable as $$
  select person.bot_kind is null and (person.clan_id = club or exists (
    select from public.clan_members where player_id = person.id and clan_id = club))
$$;

-- Whoever has just come by himself may call himself like somebody whom the club knows.
create or replace function app.is_regular(club uuid, person public.players) returns boolean
language sql stable as $$
  select person.user_id is null or exists (
    select from public.game_results where player_id = person.id and clan_id = club)
$$;

-- Whom a club may mean by a name that none of its people has: Сергей Ким by «Сергей», «Ким С.», «Сергей Иванович Ким» or, where
-- nobody else is like that, «Серёга Ким». With `is_same` only the writing differs, as in «Sergey Kim» or «Сергей Ким (должен 500)»,
-- or the club has said before that he is meant and nobody else has come who may be: nobody has to be asked then.
create or replace function app.people_like(club uuid, typed text) returns table (player_id uuid, is_same boolean)
language plpgsql stable rows 5 set plan_cache_mode = force_generic_plan as $$
declare
  remark constant text := '\([^)]*\)';
  whole constant text := app.words_key(app.name_key(typed));
  key constant text := regexp_replace(app.name_key(typed), remark, '', 'g');
  words constant text[] := app.words_of_name(typed);
  namesakes uuid[];
begin
  if words = '{}'
    or exists (
      select from public.players
      where app.words_key(name_key) = whole and app.is_known_in(club, players) and app.is_regular(club, players))
    or exists (select from app.club_names as known where clan_id = club and known.words = whole and not is_typed)
  then
    return;
  end if;
  -- Whoever calls himself so is found by that: the name that the club gave him speaks for nobody else.
  namesakes := array(select id from public.players where app.words_key(name_key) = whole and app.is_known_in(club, players));
  return query
    with sought as materialized (
      select app.signs_of_name(key) as part
      -- Of a longer name the club may have left out a word.
      union select array_remove(app.signs_of_name(key), word) from unnest(words) as word where cardinality(words) between 3 and 5
    ), called as materialized (
      (select players.id, name_key from sought join public.players on app.signs_of_name(name) @> part
      where app.is_known_in(club, players) limit 500)
      union select known.player_id, app.name_key(name) from sought join app.club_names as known on app.signs_of_name(name) @> part
      where clan_id = club and not is_typed
      -- Earlier versions have forgotten that she was «Вера Кац» before she signed up as «Вера».
      union select players.id, name_key from public.players join app.former_ids as former on former.player_id = players.id
      where app.words_key(name_key) = any (string_to_array(whole, ' ')) and user_id is not null and app.is_known_in(club, players)
        and not exists (
          select from app.club_names as known where known.player_id = players.id and clan_id = club and not is_typed)
    ), alike as (
      select id, count(*) over () as others, bool_or(cardinality(words) > 1 and own @> words and own <@ words
        and key !~ '\m[[:alpha:]]\M' and app.fits_signs(bare, key) and (typed !~ remark or name_key !~ remark)) as is_written_so
      from called cross join lateral regexp_replace(name_key, remark, '', 'g') as bare
        cross join lateral (select app.words_of_name(name_key) offset 0) as known (own)
      where (own @> words or own <@ words) and app.fits_signs(key, bare) and app.words_key(name_key) <> whole group by id
    )
    select id, is_written_so or id in (select app.people_called(club, whole)) and (others = 1 or exists (
        select from public.players where app.words_key(name_key) = whole and app.is_known_in(club, players)))
    from alike join public.players using (id)
    where exists (select from alike as other where other.id <> all (namesakes))
    order by is_written_so desc, games_played desc, id limit 20;
  if found then
    return;
  end if;
  return query
    with formed as (
      select id, count(*) over () = 1 and id in (select app.people_called(club, whole)) as is_meant
      from app.other_forms(key) as form cross join lateral (
        (select players.id, name_key from public.players
        where app.signs_of_name(name) @> app.signs_of_name(form) and app.is_known_in(club, players) limit 500)
        union select known.player_id, app.name_key(name) from app.club_names as known
        where app.signs_of_name(name) @> app.signs_of_name(form) and clan_id = club and not is_typed
      ) as called (id, called) where app.fits_signs(form, called) group by id limit 20
    )
    select * from formed where exists (select from formed as other where other.id <> all (namesakes));
end $$;

-- Players without an account whom clubs have noted with contacts that this one has proven: the same person, the likeliest
-- first. Only he can say so (`is_certain` is false) where several people may have the contact, such as a couple with one phone:
-- whoever enters somebody is shown who has it already, but for those whom other clubs have noted. So it is where nothing but a
-- number speaks for it, and the names against it: numbers change hands. With `person` a club's bot vouches for the contacts, which
-- counts in that club only.
create or replace function app.noted_selves(account uuid, person jsonb default null, club uuid default null)
returns table (player uuid, is_certain boolean)
language sql stable as $$
  with proven as materialized (
    select coalesce(person, app.proven_contacts(account)) as contacts
  ), known as materialized (
    select same.* from proven cross join app.players_with_contact(contacts) as same
  )
  select noted.id, not exists (
    select from known cross join lateral (
      select
        player_id = own.id and clan_id is not null as is_typed_for_both,
        -- When somebody else was entered with it, the account had proven it already.
        player_id = noted.id and clan_id is null and person is null and made.created_at > greatest(own.created_at,
          case contact when 3 then phone_confirmed_at when 4 then email_confirmed_at else holder.created_at end) as is_entered_later,
        -- Several clubs may have noted him, each for itself.
        player_id not in (own.id, noted.id) and not exists (
          select from public.players as same
          where same.id = player_id and app.words_key(name_key) = app.words_key(made.name_key)
            and app.is_noted_elsewhere(same.id, made.clan_id)) as is_somebody_elses
    ) as doubts
    where known.contact = noted.contact and (is_typed_for_both or is_entered_later or is_somebody_elses))
    and (noted.contact <> 3 or app.may_be_one_name(own.name, made.name)
      or exists (
        select from app.club_names as called where called.player_id = own.id and app.may_be_one_name(called.name, made.name))
      or exists (select from app.players_with_contact(contacts - 'phone') as same where same.player_id = noted.id))
  from proven cross join app.find_people(contacts, club, true) with ordinality as noted (id, contact, fits, place)
    join public.players as made on made.id = noted.id
    join auth.users as holder on holder.id = account
    join public.players as own on own.auth_id = account
  order by place
$$;

-- A player whom a club has noted with contacts that this account has proven becomes one with the account's own, who keeps the name
-- and the picture that he chose.
create or replace function app.take_what_is_noted(account uuid, person jsonb, club uuid) returns void
language plpgsql as $$
declare
  proven constant jsonb := coalesce(person, app.proven_contacts(account));
  contacts constant app.contacts := app.read_contacts(proven);
  own constant uuid := (select id from public.players where auth_id = account);
  noted uuid;
begin
  if own is null then
    return;
  end if;
  for noted in select player from app.noted_selves(account, person, club) where is_certain loop
    -- Where both stand in one tournament, he is asked.
    continue when app.bars_joining(own, noted) is not null
      or exists (select app.tournaments_of(own) intersect select app.tournaments_of(noted));
    begin
      perform app.withdraw_offers(noted, proven);
      perform app.join_players(own, noted);
    exception when lock_not_available then
      -- He would wait as long for each of the others. The next time brings them.
      exit;
    when others then
      -- The others are joined all the same, and he is asked about this one.
      raise warning 'Player % was not joined to %: %', noted, own, sqlerrm;
    end;
  end loop;
  if club is not null then
    return;
  end if;
  update public.players set email = known.email, phone = known.phone, telegram = known.telegram,
      telegram_username = known.telegram_username
    from (
      select coalesce(contacts.email, email) as email, coalesce(contacts.phone, phone) as phone,
        coalesce(contacts.telegram_username, telegram_username) as telegram_username,
        case when exists (
          select from public.players as other
          where other.telegram = contacts.telegram and other.telegram ~ '^[0-9]+$' and other.user_id is not null
            and other.id <> own)
          then telegram else coalesce(contacts.telegram, telegram) end as telegram
      from public.players where id = own
    ) as known
    where id = own and (players.email, players.phone, players.telegram, players.telegram_username)
      is distinct from (known.email, known.phone, known.telegram, known.telegram_username);
  perform app.take_offers(own, proven);
end $$;

-- Called when an account has proven contacts, whenever that is. What others have noted keeps nobody from signing in: where this
-- fails, or somebody holds what it needs, the next time brings it. Answers the account's player, if it has one.
create or replace function app.recognise(account uuid, person jsonb default null, club uuid default null)
returns public.players
language plpgsql set lock_timeout = '2s' as $$
declare
  own public.players;
begin
  begin
    perform app.take_what_is_noted(account, person, club);
  exception when others or query_canceled then
    raise warning 'Account % was not recognised: %', account, sqlerrm;
  end;
  select * into own from public.players where auth_id = account;
  return own;
end $$;

-- Contacts may also be proven later, such as an address that is confirmed or a Telegram account that is added, and clubs may
-- note them later still.
create or replace function app.recognise_proof() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.recognise(new.id);
  return null;
end $$;
create or replace trigger recognise
  after update of email, email_confirmed_at, phone_confirmed_at, raw_app_meta_data, last_sign_in_at
  on auth.users for each row
  when ((new.email, new.email_confirmed_at is null, new.phone_confirmed_at is null, new.raw_app_meta_data, new.last_sign_in_at)
    is distinct from
    (old.email, old.email_confirmed_at is null, old.phone_confirmed_at is null, old.raw_app_meta_data, old.last_sign_in_at))
  execute function app.recognise_proof();

create or replace function app.recognise_noted() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- Where only he can tell, his pages ask him at once.
  perform app.recognise(user_id), app.tell_changed('own:' || players.id || ':clubs') from app.players_with_contact(to_jsonb(new), new.clan_id) as known
    join public.players on players.id = known.player_id
    where known.clan_id is null and user_id is not null
      and exists (select from public.players as noted where noted.id = new.player_id and noted.user_id is null);
  return null;
end $$;
-- At the end, since the procedure that notes them goes on with the player.
create constraint trigger recognise after insert or update on club_contacts deferrable initially deferred
  for each row execute function app.recognise_noted();

-- What becomes of a second account that somebody has made by accident.

set local check_function_bodies = off;

-- Members of a club whose account has proven the Telegram number for which the club's own bot vouches here: they came before
-- the club had it. Their number is nothing new to the club, which could sign in to this account.
create or replace function app.earlier_selves(account uuid) returns table (player_id uuid, clan_id uuid)
language sql stable security definer set search_path = '' as $$
  select member.player_id, member.clan_id
  from auth.users as visitor
  join public.players as player
    on player.telegram = substring(visitor.email from '[0-9]+') and player.telegram ~ '^[0-9]+$'
  join auth.users as holder on holder.id = player.user_id and holder.raw_app_meta_data ->> 'telegram_id' = player.telegram
  join public.clan_members as member
    on member.player_id = player.id and member.clan_id = app.vouching_club(account) and shares_contacts
  where visitor.id = account
$$;

-- Players of other accounts whom clubs know by contacts that this account has proven: probably the same person. Two accounts
-- can be joined if only one has an e-mail address of its own.
create or replace function app.other_selves(account uuid) returns table (player uuid, other uuid, club uuid)
language sql stable security definer set search_path = '' as $$
  select found.id, found.user_id, known.clan_id
  from (
    select player_id, clan_id from app.players_with_contact(app.proven_contacts(account)) where clan_id is not null
    union all
    select player_id, clan_id from app.earlier_selves(account)
  ) as known
  join public.players as found on found.id = known.player_id
  where found.user_id <> account
    -- Nobody can sign in to a guest's.
    and (select count(email) = 2 and bool_or(app.is_made_up(email))
      from auth.users where id in (account, found.user_id))
$$;

-- Players of accounts for which only a club's own bot has vouched, under the Telegram number that this account has proven. A
-- former bot opens them no more (`is_left`); who joins one that is opened comes to that bot by his own address from then on.
create or replace function app.selves_by_bots(account uuid) returns table (player uuid, other uuid, club uuid, is_left boolean)
language sql stable security definer set search_path = '' as $$
  select players.id, profile.user_id, app.club_vouching_for(profile.email), profile.user_id in (select id from app.left_accounts)
  from public.profiles as profile join public.players on auth_id = profile.user_id
  where profile.user_id <> account and app.club_vouching_for(profile.email) is not null
    and split_part(profile.email, '@', 1) = 'telegram_' || (app.proven_contacts(account) ->> 'telegram')
$$;

-- How much two names have in common: 3 the same words, in any order, 2 what one name may be, such as a first name alone, 1 a word,
-- such as a family's surname.
create or replace function app.likeness_of_names(one text, other text) returns integer
language sql immutable as $$
  select case when words <@ other_words and words @> other_words and words <> '{}' then 3
    when app.may_be_one_name(one, other) then 2 when words && other_words then 1 else 0 end
  from (select app.words_of_name(one), app.words_of_name(other)) as names (words, other_words)
$$;

-- Who else the caller may be: players of other accounts, and players without one whom only he can tell from himself. What
-- keeps them apart is told with the way in which it goes away. What somebody has won in a club counts for an account that has
-- joined it. Families share contacts, so who is called like the caller comes first; `is_alike` is false where the names are those
-- of two people. Of those in `is_refused` he has said that he isn't they.
create or replace function public.find_other_selves()
returns table (
  id uuid, name text, games_played integer, club text, has_account boolean, obstacle text, club_id uuid, has_joined boolean,
  is_alike boolean, is_refused boolean)
language sql stable security definer set search_path = '' as $$
  select found.id, found.name, games, club, has_account, obstacle, club_id, joined, likeness >= 2 or is_nameless,
    found.id = any (array(select unnest(somebody_else) from public.profiles where user_id = auth.uid()))
  from (
    select distinct on (player.id) player.id, player.name, greatest(player.games_played, rating.games_played) as games,
      clans.name as club, has_account, coalesce(app.bars_joining(own.id, player.id), case
        when needs_address then 'Сначала добавьте в профиле email: с ним вы войдёте и в боте клуба'
        -- On a club's own site its own bot takes the place of the platform's.
        when has_account and app.vouching_club(auth.uid()) is not null
          and exists (select from auth.users where users.id = player.user_id and app.way_by(email) = 'telegram')
        then 'Клуб завёл своего бота, и он не открывает ваш прежний аккаунт. Войдите в него там, где входили раньше, и добавьте'
          || ' в профиле email: с ним вы войдёте и здесь' end) as obstacle, clans.id as club_id,
      clans.id is null or exists (select from app.joined_clubs where (player_id, clan_id) = (own.id, clans.id)) as joined,
      (select max(app.likeness_of_names(own.name, called)) from (
        select unnest(array[player.name, player.telegram_username]) as called
        union all select club_names.name from app.club_names where player_id = player.id) as names) as likeness,
      app.words_of_name(own.name) = '{}' as is_nameless
    from (
      select player, club, true as has_account, false as needs_address from app.other_selves(auth.uid())
      union all
      select player, clan_id, false, false from app.noted_selves(auth.uid())
        left join public.clan_members on player_id = player
      union all
      select player, club, false, not is_left and app.is_made_up(email)
        from app.selves_by_bots(auth.uid()) join auth.users on users.id = auth.uid()
    ) as known
      join public.players as player on player.id = known.player left join public.clans on clans.id = club
      left join public.players as own on own.auth_id = auth.uid()
      left join public.club_ratings as rating on (rating.clan_id, rating.player_id) = (clans.id, player.id)
    order by player.id, clans.created_at
  ) as found
  order by likeness desc, found.name, games desc nulls last, found.id
$$;

-- Of these players those whom several clubs have noted under the name of one: whoever has answered about him isn't asked again.
create or replace function app.noted_alike_among(people uuid[], player uuid) returns uuid[]
language sql stable as $$
  select array(
    select other.id from public.players as asked join public.players as other
      on other.id = asked.id or app.words_key(other.name_key) = app.words_key(asked.name_key) and other.clan_id <> asked.clan_id
    where asked.id = player and other.id = any (people) order by other.id <> asked.id, other.id)
$$;

-- The caller says that he isn't somebody whom clubs know by his contacts, or takes that back. A club that had them for one person
-- no longer finds him by the other one's name.
create or replace function public.refuse_other_self(p_player_id uuid, p_is_refused boolean default true) returns void
language sql security definer set search_path = '' as $$
  delete from app.club_names as known using public.players as other
    where p_is_refused and other.id = p_player_id and other.id in (select id from public.find_other_selves())
      and known.clan_id = other.clan_id and known.words = app.words_key(other.name_key)
      and known.player_id in (select app.my_players());
  with meant as materialized (
    select app.noted_alike_among(array(select id from public.find_other_selves()), p_player_id) as people
  )
  update public.profiles set somebody_else = array(
      select unnest(somebody_else) except select unnest(people) from meant
      union select unnest(people) from meant where p_is_refused)
    where user_id = auth.uid()
$$;

-- The caller says that he is somebody whom clubs have noted.
create or replace function public.join_noted_player(p_player_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  own constant uuid := (select id from public.players where auth_id = auth.uid());
  noted constant uuid[] := app.noted_alike_among(array(select player from app.noted_selves(auth.uid())), p_player_id);
  by_bot record;
  one uuid;
begin
  select other, is_left, users.email into by_bot from app.selves_by_bots(auth.uid()) join auth.users on users.id = other
    where player = p_player_id;
  if p_player_id = own then
    return;
  elsif by_bot.other is not null then
    if not by_bot.is_left and exists (select from auth.users where id = auth.uid() and app.is_made_up(email)) then
      raise exception 'Сначала добавьте в профиле email';
    end if;
    perform app.secure_left_account(by_bot.other);
    perform app.join_players(own, p_player_id, by_bot.other);
    if not by_bot.is_left then
      perform app.hand_over_account(auth.uid(), by_bot.other);
      delete from auth.users where id = by_bot.other;
      insert into app.former_addresses (email, user_id) values (lower(by_bot.email), auth.uid());
    end if;
    return;
  elsif noted = '{}' then
    raise exception 'Клуб больше не связывает вас с этим игроком' using errcode = 'PT404';
  end if;
  foreach one in array noted loop
    continue when one <> p_player_id and app.bars_joining(own, one) is not null;
    perform app.withdraw_offers(one, app.proven_contacts(auth.uid()));
    perform app.join_players(own, one);
  end loop;
  perform app.recognise(auth.uid());
end $$;

-- Accounts that are being joined to another one, each with a code for the other account to bring back.
create table if not exists app.joining_accounts (
  user_id uuid primary key references auth.users on delete cascade,
  code uuid not null unique default gen_random_uuid(),
  ends_at timestamptz not null default now() + interval '15 minutes'
);

-- The account that he has named himself, where it needn't be one that clubs know by the same contacts.
alter table app.joining_accounts add column if not exists other uuid references auth.users on delete cascade;

-- Gives the code for this account. Whoever brings it back while signed in to the other account holds both. `p_other` is what he says
-- to open that one, an address of his own or one that is made up from his number; nothing here tells whether it does. Whoever is
-- signed in to an account without an address could add one, and sign in anew by that.
create or replace function public.begin_joining(p_other text default null) returns uuid
language sql security definer set search_path = '' as $$
  select app.check_session(p_other is null or exists (
    select from auth.users where id = auth.uid() and not app.is_made_up(email)));
  insert into app.joining_accounts (user_id, other) select auth.uid(), public.find_account(lower(btrim(p_other)))
    where p_other is not null or exists (select from app.other_selves(auth.uid()))
  on conflict (user_id) do update set code = excluded.code, ends_at = excluded.ends_at, other = excluded.other
  returning code
$$;

-- The caller has brought a code back: both names, where they are those of two people. Families share numbers and addresses.
create or replace function public.name_joined(p_code uuid) returns text[]
language sql stable security definer set search_path = '' as $$
  select array[other.name, own.name]
  from app.joining_accounts as joining join public.players as other on other.auth_id = joining.user_id
    join public.players as own on own.auth_id = auth.uid()
  where code = p_code and ends_at > now() and not app.may_be_one_name(own.name, other.name)
    and '{}' not in (app.words_of_name(own.name), app.words_of_name(other.name))
$$;

-- What an account has and has done becomes that of another one. Their players are joined already.
create or replace function app.hand_over_account(kept uuid, gone uuid) returns void
language sql as $$
  update public.user_roles as held set role = app.higher_role(held.role, other.role, array['admin', 'editor', 'user'])
    from public.user_roles as other where held.user_id = kept and other.user_id = gone;
  update public.user_roles set user_id = kept
    where user_id = gone and not exists (select from public.user_roles where user_id = kept);
  update public.poker_bans set user_id = kept where user_id = gone;
  -- The player takes a ban that has waited with either account.
  update public.players set user_id = kept where user_id in (kept, gone);
  update public.push_subscriptions set user_id = kept where user_id = gone;
  update public.clans set owner_id = kept where owner_id = gone;
  update app.club_addresses set owner_id = kept where owner_id = gone;
  update app.former_addresses set user_id = kept where user_id = gone;
  update public.consent_records set user_id = kept where user_id = gone
    and (clan_id, doc_type, doc_version) not in (
      select clan_id, doc_type, doc_version from public.consent_records where user_id = kept);
  update public.voice_time_intervals set user_id = kept where user_id = gone;
  update app.used_numbers set user_id = kept where user_id = gone;
  update app.used_numbers set former_id = kept where former_id = gone;
  update public.profiles as own set somebody_else = own.somebody_else || other.somebody_else
    from public.profiles as other where own.user_id = kept and other.user_id = gone;
  update public.voice_settings set user_id = kept
    where user_id = gone and not exists (select from public.voice_settings where user_id = kept);

  update public.players set created_by = kept where created_by = gone;
  update app.tournament_makers set account = kept where account = gone;
  update app.tournament_openers set account = kept where account = gone;
  update app.rating_corrections set corrected_by = kept where corrected_by = gone;
  update app.imported_players set imported_by = kept where imported_by = gone;
  update public.notification_log set created_by = kept where created_by = gone;
  update public.poker_bans set banned_by = kept where banned_by = gone
$$;

-- All that `other` has becomes that of `account`. Of their players the one who has played is kept: answers him.
create or replace function app.take_account_over(account uuid, other uuid) returns uuid
language plpgsql as $$
declare
  kept uuid := (select id from public.players where auth_id = account);
  gone uuid := (select id from public.players where auth_id = other);
begin
  if kept is null or exists (select from public.game_results where player_id = gone)
    and not exists (select from public.game_results where player_id = kept)
  then
    select kept, gone into gone, kept;
  end if;
  perform app.join_players(kept, gone, user_id) from public.players where id = gone;
  perform app.hand_over_account(account, other);
  return kept;
end $$;

-- Joins the account of the code to the caller's, with its ways to sign in.
create or replace function public.join_accounts(p_code uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  account constant uuid := auth.uid();
  own auth.users;
  joined auth.users;
  named uuid;
  kept uuid;
begin
  perform app.check_session(true);
  if app.done_at('join_accounts', p_code, account) is not null then
    return;
  end if;
  select users.* into joined from app.joining_accounts join auth.users on id = user_id
    where code = p_code and ends_at > now() and id <> account for update;
  select other into named from app.joining_accounts where user_id = joined.id;
  select * into own from auth.users where id = account for update;
  if joined.id is null then
    raise exception 'Прошло больше 15 минут. Начните ещё раз';
  elsif named is distinct from account and not exists (select from app.other_selves(joined.id) where other = account) then
    raise exception 'По данным клуба это не тот аккаунт';
  elsif not app.is_made_up(joined.email) and not app.is_made_up(own.email) then
    raise exception 'У обоих аккаунтов есть своя почта, поэтому они останутся отдельными';
  elsif app.vouching_club(account) is not null and app.is_made_up(joined.email) then
    raise exception 'Сначала добавьте к этому аккаунту email';
  end if;

  -- Somebody else may be signed in to the one that his number opens, who had that before or for an hour.
  perform app.shut_others_out(account);
  kept := app.take_account_over(account, joined.id);
  perform app.note_change('join_accounts', p_code, account);
  delete from auth.users where id = joined.id;
  if joined.email is null then
    -- Only his browser knew him.
  elsif app.is_made_up(joined.email) then
    insert into app.former_addresses (email, user_id) values (lower(joined.email), account);
  else
    update auth.users set email = joined.email, email_confirmed_at = joined.email_confirmed_at,
      encrypted_password = joined.encrypted_password where id = account;
  end if;
  update auth.users set phone = coalesce(own.phone, joined.phone),
      phone_confirmed_at = coalesce(own.phone_confirmed_at, joined.phone_confirmed_at),
      raw_app_meta_data = jsonb_strip_nulls(jsonb_build_object(
        'telegram_id', joined.raw_app_meta_data -> 'telegram_id',
        'telegram_username', joined.raw_app_meta_data -> 'telegram_username')) || own.raw_app_meta_data
    where id = account;
  perform app.begin_ways_anew(account);
  -- Of clubs that he has joined the results count.
  perform app.recount_players(array[kept]);
end $$;

-- Whoever has lost his number, and had no other way, turns to an administrator, who knows that he is that player and gives him to the
-- account that he has now. The ways of the former account open nothing any more, and are told.
create or replace function public.return_player(p_player_id uuid, p_owner_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  account uuid;
  former uuid;
begin
  perform app.need_admin();
  select auth_id into account from public.players where id = p_owner_id;
  select auth_id into former from public.players where id = p_player_id;
  if account is null then
    raise exception 'У этого игрока нет аккаунта: сначала он должен войти';
  elsif not exists (select from public.players where id = p_player_id and bot_kind is null) or p_player_id = p_owner_id then
    raise exception 'Игрока больше нет' using errcode = 'PT404';
  elsif exists (select from public.user_roles where user_id = former and role = 'admin') then
    raise exception 'Это аккаунт администратора платформы: его никому не передать';
  elsif former is null then
    perform app.join_players(p_owner_id, p_player_id);
    return;
  end if;
  perform from auth.users where id in (account, former) order by id for update;
  perform app.tell_way(address, 'returned') from app.ways_into(former) where is_proven;
  -- As in `join_accounts`, unless nothing but his browser opens it.
  perform app.shut_others_out(account) where exists (select from app.ways_into(account));
  perform app.recount_players(array[app.take_account_over(account, former)]);
  -- Nobody calls the lost number any more.
  update public.players set phone = null from auth.users as lost
    where lost.id = former and auth_id = account and app.phone_key(players.phone) = app.phone_key(lost.phone);
  delete from auth.users where id = former;
  perform app.recognise(account);
end $$;

call app.offer_to('authenticated',
  'public.return_player(uuid, uuid)',
  'public.find_other_selves()',
  'public.refuse_other_self(uuid, boolean)',
  'public.join_noted_player(uuid)',
  'public.begin_joining(text)',
  'public.name_joined(uuid)',
  'public.join_accounts(uuid)');

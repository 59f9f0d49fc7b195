-- How a person signs in, and what becomes of a second account that he has made by accident.

-- The ways in which the caller can sign in: his confirmed address, and services that vouch for him. A club's bot no longer
-- counts once the account has another way.
create or replace function public.get_sign_in_ways() returns table (address text, way text, name text, can_go boolean)
language sql stable security definer set search_path = '' as $$
  select address, case when address like '%.invalid' then split_part(address, '_', 1) else 'email' end,
    case
      when address not like '%.invalid' then address
      when address like 'phone\_%' then '+' || substring(address from '\d+')
      when address like 'telegram\_' || (known ->> 'telegram_id') || '@%' then '@' || (known ->> 'telegram_username')
    end, can_go
  from (
    select lower(email) as address, false as can_go, raw_app_meta_data as known from auth.users where id = auth.uid()
    union all
    select former.email, true, raw_app_meta_data from app.former_addresses as former join auth.users on id = user_id
    where id = auth.uid() and former.email not like '%@bot%'
  ) as ways
  where address is not null order by can_go, address
$$;

-- On a hosted service an access token is valid for up to an hour after its session has ended. Only who is still signed in
-- may change how an account is opened.
create or replace function app.check_session() returns void
language plpgsql stable security definer set search_path = '' as $$
begin
  if not exists (select from auth.sessions where user_id = auth.uid() and id::text = auth.jwt() ->> 'session_id') then
    perform app.refuse('Войдите в аккаунт ещё раз');
  end if;
end $$;

create or replace function app.forget_way(account uuid, address text) returns void
language plpgsql as $$
begin
  delete from app.former_addresses where email = address and user_id = account;
  if address like 'telegram\_%' then
    update public.players set telegram = null, telegram_username = null where auth_id = account;
    update auth.users set raw_app_meta_data = raw_app_meta_data - '{telegram_id,telegram_username}'::text[]
      where id = account;
  elsif address like 'phone\_%' then
    update public.players set phone = null where auth_id = account;
    update auth.users set phone = null, phone_confirmed_at = null where id = account;
  end if;
end $$;

-- Removes a way to sign in, and ends all other sessions, links and codes of the account. Whoever uses that way again gets a
-- new account. The account's own address can't be removed, so one way always stays.
create or replace function public.drop_sign_in_way(p_address text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  account constant uuid := auth.uid();
begin
  perform app.check_session();
  if not exists (select from app.former_addresses where email = p_address and user_id = account) then
    perform app.refuse('Этот способ входа убрать нельзя');
  end if;
  perform app.forget_way(account, p_address);
  delete from auth.sessions where user_id = account and id::text <> auth.jwt() ->> 'session_id';
  delete from app.joining_accounts where user_id = account;
  -- Where this installation signs people in itself.
  if to_regclass('auth.proofs') is not null then
    delete from auth.proofs where user_id = account;
  end if;
end $$;

-- Somebody may have signed up with a stranger's address and added his own ways to sign in. When the address is confirmed
-- together with a new password, its real holder has taken the account over, and those ways go.
create or replace function app.forget_ways() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.forget_way(new.id, email) from app.former_addresses where user_id = new.id;
  return null;
end $$;
create or replace trigger forget_ways after update of email_confirmed_at on auth.users for each row
  when (old.email_confirmed_at is null and new.email_confirmed_at is not null
    and old.encrypted_password <> new.encrypted_password)
  execute function app.forget_ways();

-- Players of other accounts whom clubs know by contacts that this account has proven: probably the same person. Two accounts
-- can be joined if they have never met in a tournament, and only one has an e-mail address of its own.
create or replace function app.other_selves(account uuid) returns table (player uuid, other uuid, club uuid)
language sql stable security definer set search_path = '' as $$
  select found.id, found.user_id, known.clan_id
  from app.players_with_contact(app.proven_contacts(account)) as known
  join public.players as found on found.id = known.player_id
  where known.clan_id is not null and found.user_id <> account
    -- Nobody can sign in to a guest's.
    and (select count(email) = 2 and bool_or(email like '%.invalid')
      from auth.users where id in (account, found.user_id))
    and not exists (
      select from public.game_results as met join public.game_results as own using (game_id)
      where met.player_id = found.id and own.player_id in (select id from public.players where auth_id = account))
$$;

create or replace function public.find_other_self(out name text, out club text) returns setof record
language sql stable security definer set search_path = '' as $$
  select player.name, clans.name
  from app.other_selves(auth.uid()) as known
  join public.players as player on player.id = known.player join public.clans on clans.id = known.club
  order by player.games_played desc, clans.created_at limit 1
$$;

-- Accounts that are being joined to another one, each with a code for the other account to bring back.
create table if not exists app.joining_accounts (
  user_id uuid primary key references auth.users on delete cascade,
  code uuid not null unique default gen_random_uuid(),
  ends_at timestamptz not null default now() + interval '15 minutes'
);

-- Gives the code for this account. Whoever brings it back while signed in to the other account holds both.
create or replace function public.begin_joining() returns uuid
language sql security definer set search_path = '' as $$
  select app.check_session();
  insert into app.joining_accounts (user_id) select auth.uid() where exists (select from app.other_selves(auth.uid()))
  on conflict (user_id) do update set code = excluded.code, ends_at = excluded.ends_at
  returning code
$$;

-- Joins the account of the code to the caller's, with its ways to sign in. Of their players the one who has played is kept,
-- and takes over the other's places in clubs and tournaments, and his results. If anything paid for would get lost, nothing
-- is joined.
create or replace function public.join_accounts(p_code uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  account constant uuid := auth.uid();
  own auth.users;
  joined auth.users;
  tournament public.tournaments;
  kept uuid;
  gone uuid;
  earned integer;
  place text;
begin
  perform app.check_session();
  -- A new password voids the code, too.
  select users.* into joined from app.joining_accounts join auth.users on id = user_id
    where code = p_code and ends_at > now() and updated_at < ends_at - interval '15 minutes' for update;
  select * into own from auth.users where id = account for update;
  if joined.id is null then
    raise exception 'Прошло больше 15 минут. Начните ещё раз';
  elsif not exists (select from app.other_selves(joined.id) where other = account) then
    raise exception 'По данным клуба это не тот аккаунт';
  elsif app.vouching_club(account) is not null and joined.email like '%.invalid' then
    raise exception 'Сначала добавьте к этому аккаунту email';
  end if;

  -- The locks wait for anybody who is just entering one of the players somewhere.
  perform from public.tournaments where id in (
    select tournament_id from public.tournament_registrations join public.players on players.id = player_id
    where auth_id in (account, joined.id)) order by id for no key update;
  select id into kept from public.players where auth_id = account for update;
  select id into gone from public.players where auth_id = joined.id for update;
  if exists (select from public.game_results where player_id = gone)
    and not exists (select from public.game_results where player_id = kept)
  then
    select kept, gone into gone, kept;
  end if;
  -- Results don't tell a rating that was set by hand, so both are added up then.
  select 100 + sum(elo_rating - 100) into earned from public.players where id in (kept, gone)
    having bool_or(rated_since > '-infinity' or base_elo <> 100);
  update public.push_subscriptions set user_id = account, player_id = kept where user_id = joined.id or player_id = gone;
  update public.clan_members as member set
      shares_contacts = member.shares_contacts or other.shares_contacts,
      hierarchy_role = case when app.is_family_role(member.hierarchy_role) then member.hierarchy_role
        else other.hierarchy_role end
    from public.clan_members as other
    where member.player_id = kept and other.player_id = gone and other.clan_id = member.clan_id;
  -- Where both are rated, what follows from results alone is counted anew below.
  delete from public.club_ratings as plain where player_id in (kept, gone)
    and coalesce(nullif(base_elo, 0), 100) = 100 and greatest(rated_since, played_since) = '-infinity'
    and coalesce(games_played_imported, 0) = 0 and exists (
      select from public.club_ratings as other
      where other.clan_id = plain.clan_id and other.player_id in (kept, gone) and other.player_id <> plain.player_id);
  foreach place in array array['public.clan_invitations', 'public.clan_members', 'public.club_contacts', 'app.joined_clubs',
    'app.refused_clubs', 'public.club_staff', 'public.club_ratings']
  loop
    execute format('update %1$s set player_id = $1 where player_id = $2 and clan_id not in (
      select clan_id from %1$s where player_id = $1)', place) using kept, gone;
    if place not in ('public.club_staff', 'public.club_ratings') then
      execute format('delete from %s where player_id = $1', place) using gone;
    end if;
  end loop;
  foreach place in array array['public.tournament_registrations', 'public.tournament_queue'] loop
    execute format('update %1$s set player_id = $1 where player_id = $2 and tournament_id not in (
      select tournament_id from %1$s where player_id = $1)', place) using kept, gone;
  end loop;
  delete from public.tournament_queue where player_id = gone;
  -- Where both had entered, one place becomes free.
  for tournament in
    select * from public.tournaments where id in (
      select tournament_id from public.tournament_registrations where player_id = gone)
  loop
    delete from public.tournament_registrations as entry
      where tournament_id = tournament.id and player_id = gone and app.may_leave(entry);
    perform app.offer_places(tournament);
  end loop;
  -- Results tell the rating before and after them, so those of one player count in the later ones of the other.
  update public.game_results as result set elo_before = elo_before + points, elo_after = elo_after + points
  from (
    select later.id, sum(earlier.elo_change) as points
    from public.game_results as later join public.game_results as earlier
      on earlier.clan_id is not distinct from later.clan_id and earlier.created_at < later.created_at
    where (later.player_id, earlier.player_id) in ((kept, gone), (gone, kept)) group by later.id
  ) as changed where changed.id = result.id;
  -- What he has played names the kept one from now on, and so does every row that outlives the player whom it names, such
  -- as a club its head.
  for place in
    select format('update %s set %I = $1 where %2$I = $2', conrelid::regclass, attname)
    from pg_constraint join pg_attribute on attrelid = conrelid and attnum = conkey[1]
    where confrelid = 'public.players'::regclass and contype = 'f' and (confdeltype = 'n' or conrelid = any (array[
      'public.game_results', 'public.knockouts', 'public.tournament_bounty_targets', 'app.rating_corrections']::regclass[]))
  loop
    execute place using kept, gone;
  end loop;
  if not app.is_untouched(gone) or exists (select from public.user_roles where user_id = joined.id and role <> 'user') then
    raise exception 'У игрока «%» есть баланс, билеты или второе место в игре, и они бы потерялись',
      (select name from public.players where id = gone);
  end if;
  delete from public.players where id = gone;
  update public.players set user_id = account where user_id = joined.id;
  update public.clans set owner_id = account where owner_id = joined.id;
  update public.consent_records set user_id = account where user_id = joined.id
    and (clan_id, doc_type, doc_version) not in (
      select clan_id, doc_type, doc_version from public.consent_records where user_id = account);
  update app.tournament_makers as made set account = own.id where made.account = joined.id;
  update public.voice_time_intervals set user_id = account where user_id = joined.id;
  update public.voice_settings set user_id = account
    where user_id = joined.id and not exists (select from public.voice_settings where user_id = account);
  update app.former_addresses set user_id = account where user_id = joined.id;
  delete from auth.users where id = joined.id;
  if joined.email like '%.invalid' then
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
  if earned is not null then
    perform app.set_rating(kept, greatest(0, earned));
  end if;
  -- Of clubs that he has joined the results count.
  perform app.recount_players(array[kept]);
  perform app.recount_club_players(id, array[kept]) from public.clans where id in (
    select clan_id from public.clan_members where player_id = kept
    union select clan_id from public.game_results where player_id = kept);
end $$;

call app.offer_to('authenticated',
  'public.get_sign_in_ways()',
  'public.drop_sign_in_way(text)',
  'public.find_other_self()',
  'public.begin_joining()',
  'public.join_accounts(uuid)');

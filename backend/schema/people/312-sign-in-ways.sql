-- The ways in which an account opens: its own address, and services that vouch for its holder. Whoever holds his unlocked
-- phone could add one of his own and remove the others. So an older way stays until some days after a newer one came, it is
-- told of that one, and can remove it at once. Of ways that have been there for long nobody can tell whose hand asks: they go
-- only some days after they were told, and stay if their holder says so.

set local check_function_bodies = off;

-- So long the holder of an account has to notice what somebody else has done with it.
create or replace function app.time_to_object() returns interval
language sql immutable as $$
  select interval '14 days'
$$;

-- A club's bot no longer counts once the account has another way.
create or replace function app.ways_into(account uuid)
returns table (address text, since timestamptz, is_own boolean, is_proven boolean)
language sql stable security definer set search_path = '' as $$
  select lower(users.email), email_since, true, email_confirmed_at is not null and app.club_vouching_for(users.email) is null
  from auth.users join public.profiles on user_id = users.id where users.id = account and users.email is not null
  union all
  select email, since, false, true from app.former_addresses where user_id = account and app.club_vouching_for(email) is null
$$;

-- Since when a way can be removed: it has to leave an older one, or one that has been there long enough. Null: never.
create or replace function app.goes_from(account uuid, way text) returns timestamptz
language sql stable as $$
  select min(case when other.since < asked.since then asked.since else other.since + app.time_to_object() end)
  from app.ways_into(account) as asked join app.ways_into(account) as other on other.address <> asked.address
  where asked.address = way and other.is_proven
$$;

-- An address that is to take the place of the account's own. When that one doesn't answer, it does so by itself in the end;
-- a hosted service waits for both letters.
create or replace function app.coming_address(account uuid, out address text, out counts_from timestamptz)
language plpgsql stable security definer set search_path = '' as $$
begin
  if to_regclass('auth.email_changes') is null then
    address := (select nullif(to_jsonb(users) ->> 'email_change', '') from auth.users where id = account);
  else
    select new_email, case when not old_agreed then asked_at + app.time_to_object() end into address, counts_from
      from auth.email_changes where user_id = account and (new_agreed or asked_at > now() - interval '1 day');
  end if;
end $$;

-- The way that goes soon. Whoever asks for another one to go keeps this one.
create table if not exists app.leaving_ways (
  user_id uuid primary key references auth.users on delete cascade,
  address text not null,
  leaves_at timestamptz not null default now() + app.time_to_object()
);

-- Who chooses a new password may have just won his account back: what somebody has set going there ends.
create or replace function app.end_begun_changes() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from app.leaving_ways where user_id = new.id;
  delete from app.joining_accounts where user_id = new.id;
  return null;
end $$;
create or replace trigger end_begun_changes after update of encrypted_password on auth.users for each row
  when (old.encrypted_password is distinct from new.encrypted_password) execute function app.end_begun_changes();

-- `came_at` is told of ways that are newer than others and haven't been there for long, `goes_from` while a way has to stay,
-- `leaves_at` of the one that goes soon, `counts_from` of an address that isn't confirmed on both sides, `opens_at` of a number whose
-- holder says that he has no other way in.
create or replace function public.get_sign_in_ways()
returns table (
  address text, way text, name text, can_go boolean, came_at timestamptz, goes_from timestamptz,
  leaves_at timestamptz, is_coming boolean, counts_from timestamptz, opens_at timestamptz)
language sql stable security definer set search_path = '' as $$
  select known.address, known.way,
    case known.way
      when 'email' then known.address
      when 'phone' then '+' || substring(known.address from '\d+')
      when 'telegram' then (
        select '@' || (raw_app_meta_data ->> 'telegram_username') from auth.users
        where id = auth.uid() and known.address like 'telegram\_' || (raw_app_meta_data ->> 'telegram_id') || '@%')
    end,
    is_coming or coalesce(known.goes_from <= now(), false),
    case when since > greatest(first_since, now() - app.time_to_object()) then since end,
    case when known.goes_from > now() then known.goes_from end, leaving.leaves_at, is_coming, known.counts_from,
    (select opens_at from app.used_numbers as number where number.address = known.address and opens_at > now())
  from (
    select into_it.address, is_own, false as is_coming, since, min(since) over () as first_since,
      app.goes_from(auth.uid(), into_it.address) as goes_from, null::timestamptz as counts_from,
      app.way_by(into_it.address) as way
    from app.ways_into(auth.uid()) as into_it
    union all
    select coming.address, false, true, null, null, null, coming.counts_from, 'email'
    from app.coming_address(auth.uid()) as coming where coming.address is not null
  ) as known left join app.leaving_ways as leaving on (user_id, leaving.address) = (auth.uid(), known.address)
  order by is_coming, is_own desc, known.address
$$;

-- On a hosted service an access token is valid for up to an hour after its session has ended. Only who is still signed in
-- may change how an account is opened. A session on a lost phone goes on; one that has just begun shows that its holder can
-- sign in.
create or replace function app.check_session(is_new boolean default false) returns void
language plpgsql stable security definer set search_path = '' as $$
declare
  began timestamptz;
begin
  select created_at into began from auth.sessions
    where user_id = auth.uid() and id::text = auth.jwt() ->> 'session_id';
  if not found then
    perform app.refuse('Войдите в аккаунт ещё раз');
  elsif is_new and began < now() - interval '15 minutes' then
    perform app.refuse('Выйдите и войдите ещё раз: так мы узнаем, что это вы');
  end if;
end $$;

create or replace function app.forget_way(account uuid, address text) returns void
language plpgsql as $$
declare
  number constant text := substring(address from '^phone_([0-9]+)');
begin
  delete from app.former_addresses where email = address and user_id = account;
  delete from app.used_numbers where used_numbers.address = forget_way.address and user_id = account;
  if app.way_by(address) = 'telegram' then
    update public.players set telegram = null, telegram_username = null where auth_id = account;
    update auth.users set raw_app_meta_data = raw_app_meta_data - '{telegram_id,telegram_username}'::text[]
      where id = account;
  elsif app.way_by(address) = 'phone' then
    -- He may have a new one by now.
    update public.players set phone = null where auth_id = account and app.phone_key(phone) = app.phone_key(number);
    update auth.users set phone = null, phone_confirmed_at = null where id = account and phone = number;
  elsif app.way_by(address) = 'email' then
    update public.players set email = null where auth_id = account;
  end if;
end $$;

-- The account's own address goes, and the oldest of the other ways takes its place; without one only browsers that are signed in
-- open it. The password went with the address.
create or replace function app.drop_own_address(account uuid) returns void
language plpgsql as $$
declare
  heir record;
begin
  select address, since into heir from app.ways_into(account) where not is_own order by since limit 1;
  delete from app.former_addresses where email = heir.address;
  update auth.users set email = heir.address, encrypted_password = '' where id = account;
  update public.profiles set email_since = coalesce(heir.since, now()) where user_id = account;
end $$;

create or replace function app.remove_way(account uuid, address text) returns void
language plpgsql as $$
begin
  perform app.tell_way(address, 'removed');
  if exists (select from auth.users where id = account and lower(email) = address) then
    perform app.drop_own_address(account);
  end if;
  perform app.forget_way(account, address);
  perform app.shut_others_out(account);
end $$;

-- Removes a way to sign in, or calls off an address that is to come, and ends all other sessions, links and codes of the
-- account. Whoever uses that way again gets a new account. What has been there for long goes later, and only who has just
-- signed in may ask for it.
create or replace function public.drop_sign_in_way(p_address text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  account constant uuid := auth.uid();
  is_coming constant boolean := p_address = (select address from app.coming_address(account));
  is_old constant boolean := exists (
    select from app.ways_into(account) where address = p_address and since < now() - app.time_to_object());
  goes_from constant timestamptz := app.goes_from(account, p_address);
begin
  perform app.check_session(is_old);
  if is_coming then
    perform app.shut_others_out(account);
  elsif goes_from is null then
    perform app.refuse('Этот способ входа убрать нельзя');
  elsif goes_from > now() then
    perform app.refuse('Этот вход можно убрать с ' || to_char(goes_from, 'DD.MM.YYYY')
      || ': до тех пор он защищает аккаунт от того, кто добавил другой');
  elsif is_old then
    perform app.shut_others_out(account);
    insert into app.leaving_ways (user_id, address) values (account, p_address);
    perform app.tell_way(p_address, 'leaving');
  else
    perform app.remove_way(account, p_address);
  end if;
end $$;

-- For whoever has lost a phone on which he was signed in. A way that was to go stays, too.
create or replace function public.sign_others_out() returns void
language sql security definer set search_path = '' as $$
  select app.check_session();
  select app.shut_others_out(auth.uid())
$$;

-- What the holders of ways are told, until it has been sent: that another address opens their account, that two accounts were
-- joined, or that their own way goes soon or is closed.
create table if not exists app.holder_news (
  id bigint generated always as identity primary key,
  address text not null,
  kind text not null,
  detail text,
  created_at timestamptz not null default now(),
  due_at timestamptz not null default now()
);
-- Earlier versions have a table of their own, and don't start with kinds in it that they don't know.
do $$ begin
  if to_regclass('app.way_news') is not null then
    insert into app.holder_news (address, kind, detail, created_at) select address, kind, detail, created_at from app.way_news;
    drop table app.way_news;
  end if;
end $$;

-- Nobody is told at an address that he has never confirmed: it may be a stranger's.
create or replace function app.tell_way(way text, kind text, detail text default null) returns void
language sql security definer set search_path = '' as $$
  insert into app.holder_news (address, kind, detail)
    select way, tell_way.kind, tell_way.detail
    where not exists (select from auth.users where lower(email) = way and email_confirmed_at is null)
      and app.spend('news to ' || way, 5, '1 day')
$$;

-- Two accounts that were joined are one, with the ways of both. Neither side can remove the other's at once.
create or replace function app.begin_ways_anew(account uuid) returns void
language sql as $$
  update app.former_addresses set since = now() where user_id = account;
  update public.profiles set email_since = now() where user_id = account;
  select app.tell_way(address, 'joined') from app.ways_into(account) where is_proven
$$;

-- Somebody may have signed up with a stranger's address and added his own ways to sign in. When the address is confirmed
-- together with a new password, its real holder has taken the account over, and those ways go.
create or replace function app.forget_ways() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.forget_way(new.id, email) from app.former_addresses where user_id = new.id;
  return null;
end $$;
create or replace trigger forget_ways after update of email_confirmed_at on auth.users for each row
  when (old.email_confirmed_at is null and new.email_confirmed_at is not null and old.email = new.email
    and old.encrypted_password <> new.encrypted_password)
  execute function app.forget_ways();

-- The scheduler calls this every few seconds. An address that its holder has confirmed takes the place of one that hasn't
-- answered, where this installation signs people in itself, and ways go whose time has come. Takes back what has been told, and
-- gives what hasn't. That is then the caller's for some minutes: a sender who hangs is not asked for the same twice.
create or replace function public.tend_sign_in_ways(p_told bigint[])
returns table (id bigint, address text, kind text, detail text)
language plpgsql security definer set search_path = '' as $$
begin
  if to_regclass('auth.email_changes') is not null then
    perform app.tell_way(lower(email), 'removed') from auth.email_changes join auth.users on users.id = user_id
      where new_agreed and asked_at < now() - app.time_to_object();
    with due as (
      delete from auth.email_changes where new_agreed and asked_at < now() - app.time_to_object()
        returning user_id, new_email, password_hash
    ), ended as (
      delete from auth.sessions using due where sessions.user_id = due.user_id and password_hash is not null
    )
    update auth.users as account set email = new_email, email_confirmed_at = now(), updated_at = now(),
        encrypted_password = coalesce(password_hash, encrypted_password)
      from due where account.id = user_id and not exists (
        select from auth.users as other where lower(other.email) = new_email);
  end if;
  perform app.remove_way(leaving.user_id, leaving.address) from app.leaving_ways as leaving
    where leaves_at < now() and app.goes_from(leaving.user_id, leaving.address) < now();
  delete from app.leaving_ways where leaves_at < now();
  delete from app.holder_news as news where news.id = any (p_told);
  return query update app.holder_news as news set due_at = now() + greatest('3 minutes', least('1 hour', now() - created_at))
    where news.id in (
      select due.id from app.holder_news as due where due.due_at <= now() order by due.id limit 20 for update skip locked)
    returning news.id, news.address, news.kind, news.detail;
end $$;

call app.offer_to('authenticated',
  'public.get_sign_in_ways()',
  'public.drop_sign_in_way(text)',
  'public.sign_others_out()');
call app.offer_to('service_role', 'public.tend_sign_in_ways(bigint[])');

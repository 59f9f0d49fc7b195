-- A phone number isn't a person: operators give it to somebody else after some months, and people change theirs. So a number that
-- hasn't opened its account for long doesn't open it alone where the account has another way.

set local check_function_bodies = off;

create or replace function app.time_to_change_hands() returns interval
language sql immutable as $$
  select interval '3 months'
$$;

-- When each number last opened its account. `opens_at`: whoever has it says that he has no other way any more, and gets in by the
-- number again unless those whom the other ways reach object, or somebody uses the account meanwhile.
create table if not exists app.used_numbers (
  address text primary key,
  user_id uuid not null references auth.users on delete cascade,
  used_at timestamptz not null default now(),
  opens_at timestamptz
);
create index if not exists used_numbers_user_id_idx on app.used_numbers (user_id);
-- Whose account it opened before somebody else said that the number is his. Whoever proves it again may take it back.
alter table app.used_numbers add column if not exists former_id uuid references auth.users on delete set null;
create index if not exists used_numbers_former_id_idx on app.used_numbers (former_id);
-- Earlier versions didn't keep it, so players have three months from the update on in which their numbers open their accounts as
-- before. Whoever works for a club or the platform has more to lose: his number was used no later than his account. Where an earlier
-- version was back for a while, those who have signed in there did so by whatever way they have.
do $$ begin
  if app.is_to_repair('used numbers') then
    update app.used_numbers set used_at = last_sign_in_at, opens_at = null from auth.users
      where id = user_id and last_sign_in_at > greatest(used_at, (select min(done_at) from app.repairs));
    insert into app.used_numbers (address, user_id, used_at)
      select address, id, case when app.works_for(id) is null and not exists (select from public.user_roles where user_id = id)
        then now() else coalesce(last_sign_in_at, created_at) end
      from (
        select lower(email) as address, id from auth.users
        union all
        select email, user_id from app.former_addresses
      ) as ways join auth.users using (id) where app.way_by(address) = 'phone'
    on conflict do nothing;
  end if;
end $$;

create or replace function app.way_of_number(phone text) returns text
language sql immutable as $$
  select 'phone_' || phone || app.made_up_domain()
$$;

-- As much of a way as its holder needs to know it again, and no stranger can use.
create or replace function app.hint_at(account uuid, way text) returns text
language sql stable as $$
  select case app.way_by(way)
    when 'email' then regexp_replace(way, '^(.).*@', '\1•••@')
    when 'phone' then regexp_replace(way, '^phone_(\d).*(\d\d)@.*$', '+\1 ••• \2')
    when 'telegram' then (
      select '@' || left(raw_app_meta_data ->> 'telegram_username', 2) || '•••' from auth.users where id = account)
  end
$$;

-- Why a number doesn't open its account by itself: null where it does, or has none. Where `ways` is empty only the holder can tell
-- whether he is the one who had it then. A number that was used earlier still is the one that he had before, and no page signs in by VK.
create or replace function public.doubt_number(p_phone text) returns jsonb
language sql stable security definer set search_path = '' as $$
  select jsonb_build_object('used_at', used_at, 'opens_at', case when opens_at > now() then opens_at end, 'ways', coalesce((
      select jsonb_agg(jsonb_build_object('way', app.way_by(other.address), 'hint', app.hint_at(user_id, other.address))
        order by is_own desc, since)
      from app.ways_into(user_id) as other
      where is_proven and other.address <> known.address and app.way_by(other.address) <> 'vk' and not exists (
        select from app.used_numbers as former where former.address = other.address and former.used_at <= known.used_at)), '[]'))
  from app.used_numbers as known join auth.users on users.id = user_id
  where address = app.way_of_number(p_phone) and user_id = public.find_account(address)
    and used_at < now() - app.time_to_change_hands()
    and (opens_at between now() - interval '1 month' and now()
      and coalesce(last_sign_in_at < opens_at - app.time_to_object(), true)
      and not exists (
        select from auth.sessions join auth.refresh_tokens on session_id = sessions.id
        where sessions.user_id = users.id and refresh_tokens.created_at > opens_at - app.time_to_object())) is not true
$$;

-- The number has opened its account.
create or replace function public.note_number_use(p_phone text) returns void
language sql security definer set search_path = '' as $$
  insert into app.used_numbers (address, user_id)
    select address, account from app.way_of_number(p_phone) as address, public.find_account(address) as account
    where account is not null
  on conflict (address) do update set user_id = excluded.user_id, used_at = now(), opens_at = null,
    former_id = case when used_numbers.user_id = excluded.user_id then used_numbers.former_id else used_numbers.user_id end
$$;

create or replace function app.tell_other_ways(account uuid, way text, kind text, detail text) returns void
language sql as $$
  select app.tell_way(address, kind, detail) from app.ways_into(account) where is_proven and address <> way
$$;

-- Whoever has no other way into his account waits until those whom the other ways reach have had time to object. Answers when
-- the number opens it again.
create or replace function public.ask_for_number(p_phone text) returns timestamptz
language plpgsql security definer set search_path = '' as $$
declare
  way constant text := app.way_of_number(p_phone);
  known app.used_numbers;
begin
  select * into known from app.used_numbers where address = way for update;
  if known.opens_at > now() then
    return known.opens_at;
  end if;
  perform app.tell_other_ways(known.user_id, way, 'asked', '+' || p_phone);
  update app.used_numbers set opens_at = now() + app.time_to_object() where address = way returning * into known;
  return known.opens_at;
end $$;

-- Somebody else has the number now. Its former holder stays signed in where he is, hears of it by his other ways, and is kept in
-- mind until it has opened the other account.
create or replace function app.part_from_number(account uuid, number text) returns void
language plpgsql as $$
declare
  way constant text := app.way_of_number(number);
begin
  perform from auth.users where id = account for update;
  perform app.tell_other_ways(account, way, 'passed on', '+' || number);
  delete from app.leaving_ways where user_id = account and address = way;
  perform app.forget_way(account, way);
  if exists (select from auth.users where id = account and lower(email) = way) then
    perform app.drop_own_address(account);
  end if;
  insert into app.used_numbers (address, user_id) values (way, account) on conflict do nothing;
end $$;

-- A second try finds the number with its next holder, and leaves it there.
create or replace function public.pass_number_on(p_phone text) returns void
language sql security definer set search_path = '' as $$
  select app.part_from_number(public.find_account(app.way_of_number(p_phone)), p_phone)
  where public.doubt_number(p_phone) is not null
$$;

-- For whoever has typed the right code.
create or replace function public.prove_number(p_phone text) returns uuid
language sql security definer set search_path = '' as $$
  update public.phone_codes set proof = coalesce(proof, gen_random_uuid()) where phone = p_phone returning proof
$$;

-- The number of the proof opens the caller's account from now on. Where it opens another one, the answer says so: 'taken', or
-- 'free' where it hasn't done so for long, or was the caller's before. Then it leaves that one with `p_is_new`.
create or replace function public.keep_number(p_proof uuid, p_is_new boolean default false) returns text
language plpgsql security definer set search_path = '' as $$
declare
  account constant uuid := auth.uid();
  number constant text := (
    select phone from public.phone_codes where proof = p_proof and sent_at > now() - interval '30 minutes');
  way constant text := app.way_of_number(number);
  holder constant uuid := public.find_account(way);
  own constant text := (select lower(email) from auth.users where id = account);
begin
  perform app.check_session();
  if number is null then
    raise exception 'Код устарел. Запросите новый';
  elsif app.club_vouching_for(own) is not null then
    raise exception 'Сначала добавьте email: этот аккаунт открывает только бот клуба';
  elsif holder <> account then
    if public.doubt_number(number) is null
      and not exists (select from app.used_numbers where address = way and former_id = account)
    then
      return 'taken';
    elsif not p_is_new then
      return 'free';
    end if;
    perform app.part_from_number(holder, number);
  end if;
  if holder is distinct from account then
    if own is null then
      update auth.users set email = way, email_confirmed_at = now() where id = account;
    else
      insert into app.former_addresses (email, user_id) values (way, account);
    end if;
    perform app.tell_other_ways(account, way, 'added', '+' || number);
  end if;
  update auth.users set phone = number, phone_confirmed_at = now() where id = account;
  perform public.note_number_use(number);
  perform app.recognise(account);
  return null;
end $$;

call app.offer_to('authenticated', 'public.keep_number(uuid, boolean)');
call app.offer_to('service_role',
  'public.doubt_number(text)',
  'public.note_number_use(text)',
  'public.ask_for_number(text)',
  'public.pass_number_on(text)',
  'public.prove_number(text)');

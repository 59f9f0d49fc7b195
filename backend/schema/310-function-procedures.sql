-- What the serverless functions ask of the database: whom a caller may reach, and who owns a phone.

set local check_function_bodies = off;

create or replace function public.is_director() returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_admin() or exists (select app.my_staff_clubs())
$$;

-- Those of the players whom the caller may send a push: staff reach the players who came to their club, and its head.
create or replace function public.reachable_players(p_player_ids uuid[]) returns setof uuid
language sql stable security definer set search_path = '' as $$
  select player from unnest(p_player_ids) as player
  where app.is_admin()
    or player in (select app.my_club_players())
    or player in (select don_player_id from public.clans where id in (select app.my_staff_clubs()))
$$;

-- False when an account or a club has had as much of something today as it may, without `p_whose` all together, or all who
-- call over the sender's line `p_together` times as much.
create or replace function public.spend_today(
  p_what text, p_most integer, p_whose uuid default null, p_amount integer default 1, p_sender text default null,
  p_together integer default 1) returns boolean
language sql security definer set search_path = '' as $$
  select app.spend(concat_ws(' ', p_what, 'of', p_whose), p_most, '1 day', p_amount)
    and (p_sender is null
      or app.spend(concat_ws(' ', p_what, 'from', app.line_of(p_sender)), p_most * p_together, '1 day', p_amount))
$$;

-- The last SMS code for each number; only its hash is kept.
create table if not exists phone_codes (
  phone text primary key,
  code_hash text not null,
  tries integer not null default 0,
  sent_at timestamptz not null default now()
);
create index if not exists phone_codes_sent_at_idx on phone_codes (sent_at);
call app.reset_access('phone_codes');

-- Answers what speaks against another SMS, or null when the code is kept and may be sent. Each SMS costs money
-- and disturbs somebody; a hall full of newcomers comes over one line, though. Whoever asks for
-- somebody's codes all day leaves him his own first ones, and those of newcomers don't use up what members need. Nor do
-- those of a few lines use up what newcomers of all others need.
create or replace function public.keep_phone_code(p_phone text, p_code_hash text, p_sender text) returns text
language plpgsql security definer set search_path = '' as $$
declare
  line constant text := app.line_of(p_sender);
begin
  perform pg_advisory_xact_lock(hashtextextended(p_phone, 0));
  if exists (select from public.phone_codes where phone = p_phone and sent_at > now() - interval '55 seconds') then
    return 'Код уже отправлен. Новый можно запросить через минуту.';
  elsif not (app.spend('codes from ' || line, 100, '10 minutes')
    and app.spend('codes in a day from ' || line, 300, '1 day')
    and app.spend('codes to ' || p_phone || ' from ' || line, 8, '1 day')
    and case when app.spend('first codes to ' || p_phone || ' from ' || line, 2, '1 day')
      then app.spend('first codes to ' || p_phone, 30, '1 day') else app.spend('codes to ' || p_phone, 30, '1 day') end
    and (exists (select from auth.users where phone = p_phone) or app.spend('codes to newcomers', 2000, '1 day')
      and (app.spend('first newcomers from ' || line, 20, '1 day') or app.spend('later newcomers', 1000, '1 day'))))
  then
    return 'Слишком много запросов кода. Попробуйте позже.';
  end if;
  insert into public.phone_codes as held (phone, code_hash) values (p_phone, p_code_hash)
    on conflict (phone) do update set code_hash = excluded.code_hash, tries = 0, sent_at = now();
  return null;
end $$;

-- Within ten minutes each line has five tries, so that a stranger's guesses don't use up the owner's. They
-- count before their outcome is known. The right code stays good: a new number asks for it twice, before and
-- after choosing a password.
create or replace function public.check_phone_code(p_phone text, p_code_hash text, p_sender text) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  held public.phone_codes;
begin
  update public.phone_codes set tries = tries + 1
    where phone = p_phone and tries < 50 and sent_at > now() - interval '10 minutes'
    returning * into held;
  return found
    and app.spend(concat_ws(' ', 'guesses at', p_phone, held.sent_at, 'from', app.line_of(p_sender)), 5, '10 minutes')
    and held.code_hash = p_code_hash;
end $$;

-- The made-up addresses of people whom another service vouched for, and who have added one of their own since.
create table if not exists app.former_addresses (
  email text primary key,
  user_id uuid not null references auth.users on delete cascade
);
create index if not exists former_addresses_user_id_idx on app.former_addresses (user_id);

create or replace function app.keep_former_address() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.former_addresses (email, user_id) values (lower(old.email), new.id) on conflict do nothing;
  -- The owner of a club's bot may have opened some of them.
  delete from auth.sessions where user_id = new.id and old.email like '%@bot%';
  return null;
end $$;
create or replace trigger keep_former_address after update of email on auth.users for each row
  when (old.email like '%.invalid' and new.email is distinct from old.email)
  execute function app.keep_former_address();

-- The account of somebody whom another service vouches for, by the address that is made up for him.
create or replace function public.find_account(p_email text) returns uuid
language sql stable security definer set search_path = '' as $$
  select id from auth.users where lower(email) = p_email
  union all
  select user_id from app.former_addresses where email = p_email
  limit 1
$$;

-- A club vouches by its own bot for somebody whom it may have entered before.
create or replace function public.claim_player(
  p_user_id uuid, p_clan_id uuid, p_telegram text, p_telegram_username text default null
) returns void
language sql security definer set search_path = '' as $$
  select app.recognise(
    p_user_id, jsonb_build_object('telegram', p_telegram, 'telegram_username', p_telegram_username), p_clan_id)
$$;

-- The devices of these players or accounts. A device may know its account only.
create or replace function public.push_devices(p_player_ids uuid[], p_user_ids uuid[])
returns table (id uuid, endpoint text, p256dh text, auth text, person uuid)
language sql stable set search_path = '' as $$
  select id, endpoint, p256dh, auth, player_id from public.push_subscriptions where player_id = any (p_player_ids)
  union
  select device.id, endpoint, p256dh, auth, player.id
    from public.players as player join public.push_subscriptions as device on device.user_id = player.auth_id
    where player.id = any (p_player_ids)
  union
  select id, endpoint, p256dh, auth, user_id from public.push_subscriptions where user_id = any (p_user_ids)
$$;

call app.offer_to('authenticated', 'public.is_director()', 'public.reachable_players(uuid[])');
call app.offer_to('service_role',
  'public.spend_today(text, integer, uuid, integer, text, integer)',
  'public.keep_phone_code(text, text, text)',
  'public.check_phone_code(text, text, text)',
  'public.find_account(text)',
  'public.claim_player(uuid, uuid, text, text)',
  'public.push_devices(uuid[], uuid[])');

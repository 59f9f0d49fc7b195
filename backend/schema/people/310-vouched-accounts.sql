-- Accounts of people whom an SMS code, Telegram or VK vouches for.

set local check_function_bodies = off;

-- The last SMS code for each number; only its hash is kept.
create table if not exists phone_codes (
  phone text primary key,
  code_hash text not null,
  tries integer not null default 0,
  sent_at timestamptz not null default now()
);
create index if not exists phone_codes_sent_at_idx on phone_codes (sent_at);
-- Asked for when only members got theirs.
alter table phone_codes add column if not exists is_held boolean not null default false;
-- What whoever has typed the right one brings to the account that is to have the number.
alter table phone_codes add column if not exists proof uuid;
call app.reset_access('phone_codes');

-- Counts a code, or gives one back with an amount of -1. Each SMS may disturb a stranger, so a number has its limits, split so that
-- whoever asks for a stranger's codes all day doesn't take the first codes of that person's own line.
create or replace function app.spend_phone_code(p_phone text, line text, amount integer default 1) returns boolean
language sql security definer set search_path = '' as $$
  select app.spend('codes to ' || p_phone || ' from ' || line, 8, '1 day', amount)
    and case when app.spend('first codes to ' || p_phone || ' from ' || line, 2, '1 day', amount)
      then app.spend('first codes to ' || p_phone, 30, '1 day', amount)
      else app.spend('codes to ' || p_phone, 30, '1 day', amount) end
$$;
revoke all on function app.spend_phone_code(text, text, integer) from public;

-- Null when the code is kept and may be sent, 'sent' where one is on its way already, otherwise why no SMS may be sent. Once the
-- line has used up its part of the `p_most` codes of a day, or all have, only members get theirs: 'member'. Everybody else, and
-- members who ask again there, are 'held': nothing is kept for them, or whoever tries all numbers would fill the disk.
create or replace function public.keep_phone_code(p_phone text, p_code_hash text, p_sender text, p_most integer) returns text
language plpgsql security definer set search_path = '' as $$
declare
  line constant text := app.line_of(p_sender);
  earlier public.phone_codes;
  is_left boolean;
begin
  perform pg_advisory_xact_lock(hashtextextended(p_phone, 0));
  select * into earlier from public.phone_codes where phone = p_phone and sent_at > now() - interval '55 seconds';
  if earlier.is_held = false then
    return 'sent';
  end if;
  begin
    is_left := app.spend_sum('codes', line, p_most);
    if not is_left
      and (earlier.is_held or public.find_account(concat('phone_', p_phone, app.made_up_domain())) is null)
    then
      return 'held';
    elsif not app.spend_phone_code(p_phone, line) then
      -- Takes back what was counted before one of the limits was met.
      raise sqlstate 'PT429';
    end if;
  exception when sqlstate 'PT429' then
    return case when is_left then 'На этот номер сейчас не отправить SMS. Войдите по email или через Telegram.' else 'held' end;
  end;
  insert into public.phone_codes as held (phone, code_hash, is_held) values (p_phone, p_code_hash, not is_left)
    on conflict (phone) do update
      set code_hash = excluded.code_hash, is_held = excluded.is_held, proof = null, tries = 0, sent_at = now();
  return case when not is_left then 'member' end;
end $$;

-- The sender has surely not taken the SMS: another one may be asked for at once, and it counts for nobody.
create or replace function public.drop_phone_code(p_phone text, p_code_hash text, p_sender text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  line constant text := app.line_of(p_sender);
begin
  perform pg_advisory_xact_lock(hashtextextended(p_phone, 0));
  delete from public.phone_codes where phone = p_phone and code_hash = p_code_hash;
  if found and app.spend('unsent codes to ' || p_phone, 20, '1 day') and app.give_back_sum('codes', line) then
    perform app.spend_phone_code(p_phone, line, -1);
  end if;
end $$;

-- Each line may guess five times within ten minutes, so that a stranger's guesses don't use up the owner's. A guess is
-- counted before it is compared. The right code stays valid: a new number is checked twice, before and after choosing a
-- password.
create or replace function public.check_phone_code(
  p_phone text, p_code_hash text, p_sender text, p_used_hash text default null) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  held public.phone_codes;
begin
  update public.phone_codes set tries = tries + 1
    where phone = p_phone and tries < 50 and sent_at > now() - interval '10 minutes'
    returning * into held;
  return found
    and app.spend(concat_ws(' ', 'guesses at', p_phone, held.sent_at, 'from', app.line_of(p_sender)), 5, '10 minutes')
    and coalesce(held.code_hash in (p_code_hash, p_used_hash), false);
end $$;

-- A code opens an account once, but whoever was let in and got no answer comes again with the key of his request.
create or replace function public.use_phone_code(p_phone text, p_used_hash text default null) returns void
language sql security definer set search_path = '' as $$
  delete from public.phone_codes where phone = p_phone and p_used_hash is null;
  -- He may also ask for another code at once.
  update public.phone_codes set code_hash = p_used_hash, proof = null, sent_at = sent_at - interval '1 minute'
    where phone = p_phone and code_hash <> p_used_hash
$$;

-- The made-up addresses of people whom another service vouched for, and who have added one of their own since.
create table if not exists app.former_addresses (
  email text primary key,
  user_id uuid not null references auth.users on delete cascade
);
create index if not exists former_addresses_user_id_idx on app.former_addresses (user_id);
-- Since when each of them opens the account.
alter table app.former_addresses add column if not exists since timestamptz;
update app.former_addresses set since = created_at from auth.users where id = user_id and since is null;
alter table app.former_addresses alter since set default now(), alter since set not null;

create or replace function app.keep_former_address() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.former_addresses (email, user_id, since)
    select lower(old.email), new.id, email_since from public.profiles where user_id = new.id
  on conflict do nothing;
  perform app.tell_way(address, 'added', new.email) from app.ways_into(new.id) where not is_own;
  -- The owner of a club's bot may have signed in to the account with its token.
  delete from auth.sessions where user_id = new.id and app.club_vouching_for(old.email) is not null;
  return null;
end $$;
create or replace trigger keep_former_address after update of email on auth.users for each row
  when (app.is_made_up(old.email) and not app.is_made_up(new.email))
  execute function app.keep_former_address();

-- Ends whatever else opens an account right now, and what was set going there: other sessions, links in letters, codes.
create or replace function app.shut_others_out(account uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  delete from auth.sessions where user_id = account and id::text is distinct from auth.jwt() ->> 'session_id';
  delete from app.joining_accounts where user_id = account;
  delete from app.leaving_ways where user_id = account;
  update app.used_numbers set opens_at = null where user_id = account and opens_at is not null;
  -- Whoever was signed in could have chosen one.
  update auth.users set encrypted_password = '' where id = account and app.is_made_up(email);
  if to_regclass('auth.proofs') is not null then
    delete from auth.proofs where user_id = account;
    delete from auth.email_changes where user_id = account;
    return;
  end if;
  -- A hosted service keeps its links there.
  if to_regclass('auth.one_time_tokens') is not null then
    delete from auth.one_time_tokens where user_id = account;
  end if;
  update auth.users set email_change = '', email_change_token_new = '', email_change_token_current = '',
    email_change_confirm_status = 0, recovery_token = '' where id = account;
end $$;

-- Accounts for which only a club's bot has vouched that is no longer the club's, or whose club is gone.
create or replace view app.left_accounts as
  select user_id as id, split_part(email, '@', 1) as visitor
  from public.profiles where app.club_vouching_for(email) is not null and not exists (
    select from public.clan_secrets where clan_id = app.club_vouching_for(email)
      and email like '%' || app.made_up_domain(split_part(telegram_bot_token, ':', 1), clan_id));
drop index if exists profiles_bot_visitor_idx;
create index if not exists profiles_visitor_by_bot_idx on profiles (split_part(email, '@', 1))
  where app.club_vouching_for(email) is not null;

-- Nobody else may be in a left account when its owner comes back, nor reach him by clubs that he may never have joined:
-- whoever has a bot's token could have made the account.
create or replace function app.secure_left_account(account uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform app.shut_others_out(account);
  update public.clan_members set shares_contacts = false
    where player_id in (select id from public.players where auth_id = account);
end $$;

-- The platform's own bot opens such an account for the same Telegram number: the one that has played most.
create or replace function public.claim_left_account(p_telegram text) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  account constant uuid := (
    select closed.id from app.left_accounts as closed left join public.players on auth_id = closed.id
    where visitor = 'telegram_' || p_telegram order by games_played desc nulls last, players.created_at limit 1);
begin
  perform app.secure_left_account(account);
  update auth.users set email = concat('telegram_', p_telegram, app.made_up_domain()), encrypted_password = ''
    where id = account;
  return account;
end $$;

-- Whoever came by a club's bot comes by the one that takes its place.
create or replace function app.follow_bot(club uuid, earlier text, later text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  before constant text := app.made_up_domain(earlier, club);
  after constant text := app.made_up_domain(later, club);
begin
  update app.former_addresses set email = replace(email, before, after)
    where email like '%' || before and public.find_account(replace(email, before, after)) is null;
  update auth.users set email = replace(email, before, after)
    where email like '%' || before and public.find_account(replace(email, before, after)) is null;
end $$;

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

call app.offer_to('service_role',
  'public.claim_left_account(text)',
  'public.keep_phone_code(text, text, text, integer)',
  'public.drop_phone_code(text, text, text)',
  'public.check_phone_code(text, text, text, text)',
  'public.use_phone_code(text, text)',
  'public.find_account(text)',
  'public.claim_player(uuid, uuid, text, text)');

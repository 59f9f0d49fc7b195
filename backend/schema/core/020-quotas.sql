-- How often something may happen that costs money, disturbs others, or fills what everybody reads.

set local check_function_bodies = off;

-- How often something has happened lately, by a key that names what it was and who did it. Whoever finds a count in use
-- begins another one beside it: what has happened is their sum, and nobody waits for anybody.
create table if not exists app.quotas (
  key text not null,
  used bigint not null,
  ends_at timestamptz not null
);
alter table app.quotas drop constraint if exists quotas_pkey;
alter table app.quotas alter column used type bigint;
create index if not exists quotas_key_idx on app.quotas (key);
create index if not exists quotas_ends_at_idx on app.quotas (ends_at);

-- Counts it. The period begins with the first of them.
create or replace function app.count_spent(key text, period interval, amount integer) returns void
language plpgsql security definer set search_path = '' as $$
declare
  period_end constant timestamptz := (
    select min(ends_at) from app.quotas as quota where quota.key = count_spent.key and ends_at > now());
begin
  update app.quotas set used = used + amount where ctid = (
    select ctid from app.quotas as quota where quota.key = count_spent.key and ends_at > now()
    limit 1 for update skip locked);
  if not found then
    insert into app.quotas (key, used, ends_at) values (count_spent.key, amount, coalesce(period_end, now() + period));
  end if;
end $$;
revoke all on function app.count_spent(text, interval, integer) from public;

-- How often it has happened within the period that goes on. What others are counting at this moment is left out.
create or replace function app.spent(key text) returns bigint
language sql stable security definer set search_path = '' as $$
  select coalesce(sum(used), 0) from app.quotas as quota where quota.key = spent.key and ends_at > now()
$$;
revoke all on function app.spent(text) from public;

-- False once it has happened `most` times within the period; what is refused isn't counted. Where each time counts, such as a
-- guess at a code: those who come at the same moment wait for one another, so this is for short transactions that lock nothing
-- else.
create or replace function app.spend(key text, most integer, period interval, amount integer default 1)
returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  perform pg_advisory_xact_lock(hashtextextended('quota ' || key, 0));
  if app.spent(key) + amount > most then
    return false;
  end if;
  perform app.count_spent(key, period, amount);
  return true;
end $$;
revoke all on function app.spend(text, integer, interval, integer) from public;

-- The line of an address, which limits count besides the account: an IPv4 address, or the IPv6 network of one home, whose
-- devices can change their addresses at will.
create or replace function app.line_of(address text) returns text
language plpgsql immutable set search_path = '' as $$
declare
  place inet;
begin
  place := regexp_replace(address, '^::ffff:(?=[0-9.]+$)', '', 'i');
  return host(case when family(place) = 6 then network(set_masklen(place, 56)) else place end);
exception when invalid_text_representation then
  return left(address, 50);
end $$;

-- Where the request comes from; null for what this installation does by itself.
create or replace function app.line() returns text
language sql stable set search_path = '' as $$
  select app.line_of(nullif(trim(split_part(
    nullif(current_setting('request.headers', true), '')::json ->> 'x-forwarded-for', ',', 1)), ''))
$$;

-- Accounts can be made without end, so this tells whether somebody may be one of a script's: he came within the last month, and no
-- club that has been here for longer has had him at a table or given him a role.
create or replace function app.is_newcomer(account uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  with own as (select id from public.players where account in (user_id, auth_id)),
  known_in as (
    select clan_id from public.tournament_registrations as entry join public.tournaments on tournaments.id = tournament_id
      where player_id in (select id from own) and entry.status not in ('registered', 'waitlisted')
    union all
    select clan_id from public.club_staff where is_active and accepted_at is not null and player_id in (select id from own)
    union all
    select id from public.clans where owner_id = account
  )
  select exists (select from auth.users where id = account and created_at > now() - interval '1 month')
    and not exists (select from public.clans where id in (select clan_id from known_in) and created_at < now() - interval '1 month')
$$;
revoke all on function app.is_newcomer(uuid) from public;

-- The club for which somebody works. Few can be founded on a line in a day, so what stands under a club's name has an end, with
-- however many accounts.
create or replace function app.works_for(account uuid) returns uuid
language sql stable security definer set search_path = '' as $$
  select id from public.clans where id in (
    select id from public.clans where owner_id = account
    union all
    select clan_id from public.club_staff where is_active and accepted_at is not null
      and player_id in (select id from public.players where account in (user_id, auth_id)))
  order by created_at limit 1
$$;
revoke all on function app.works_for(uuid) from public;

-- Whether a club's people may go on where newcomers get no more: each club has nearly a tenth of a share for that. Of ten clubs
-- that is none, or clubs would found one another without end.
create or replace function app.take_for_club(what text, account uuid, most integer, period interval, amount integer) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  club constant uuid := app.works_for(account);
  own constant text := concat_ws(' ', what, 'of club', club);
begin
  if club is null or app.spent(own) + amount >= most / 10 then
    return false;
  end if;
  perform app.count_spent(own, period, amount);
  return true;
end $$;
revoke all on function app.take_for_club(text, uuid, integer, interval, integer) from public;

-- The rule of all limits. False, and nothing is counted, once somebody has used up his own share of something in the period.
-- What costs money or fills the disk is counted for his line as well: once `together` shares have been used there, whoever has
-- used more than a tenth of his own gets no more. A hall full of players is one line, and nobody there is refused for what
-- others have taken. Newcomers are refused, but for the little with which somebody enters the evening's tournaments, and for the
-- evening of a new club: so what a line can take in a day has an end, far above what the fullest hall needs.
create or replace function app.take_share(
  what text, whose text, line text, most integer, period interval, amount integer, together integer default null,
  part integer default 1) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  own constant text := concat_ws(' ', what, 'of', whose);
  shared constant text := case when together is not null then what || ' from ' || line end;
  used constant bigint := part * (app.spent(own) + amount);
begin
  if used > most or together is not null and used > most / 5000 and app.spent(shared) + amount > most::bigint * together
    and (used > most / 10
      or app.is_newcomer(whose::uuid) and not app.take_for_club(what, whose::uuid, most, period, part * amount))
  then
    return false;
  end if;
  perform app.count_spent(own, period, amount);
  if shared is not null then
    perform app.count_spent(shared, period, amount);
  end if;
  return true;
end $$;
revoke all on function app.take_share(text, text, text, integer, interval, integer, integer, integer) from public;

-- The same for whoever calls. Guests need no address, so a day has a hundredth for each of them.
create or replace function app.spend_share(
  what text, most integer, period interval, amount integer default 1, together integer default null) returns boolean
language sql security definer set search_path = '' as $$
  select auth.uid() is null or app.is_admin() or app.take_share(
    what, auth.uid()::text, app.line(), most, period, amount, together,
    case when app.is_guest() and period >= '1 day' then 100 else 1 end)
$$;
revoke all on function app.spend_share(text, integer, interval, integer, integer) from public;

-- Refuses players who change their entries again and again: each change makes all screens of the tournament read anew.
create or replace function app.keep_pace() returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not app.spend_share('entries', 100, '10 minutes') then
    raise exception 'Слишком много запросов. Подождите несколько минут' using errcode = 'PT429';
  end if;
end $$;

-- The same for a function, which names the account or club and, where the line counts, the address of the sender. Without an
-- account it is the share of all together.
create or replace function public.spend_today(
  p_what text, p_most integer, p_whose uuid default null, p_amount integer default 1, p_sender text default null,
  p_together integer default null) returns boolean
language sql security definer set search_path = '' as $$
  select app.take_share(
    p_what, p_whose::text, app.line_of(p_sender), p_most, '1 day', p_amount, p_together,
    case when exists (
      select from auth.users where id = p_whose and coalesce(nullif(email, ''), nullif(phone, '')) is null) then 100 else 1 end)
$$;

call app.offer_to('service_role', 'public.spend_today(text, integer, uuid, integer, text, integer)');

-- What anybody can have sent to an address or number that he types, such as letters and SMS codes, costs the operator money and
-- his name with others. So a day has a sum for all, which he sets. Nobody can use up what others need: each line's first ones are
-- kept for it, and of the others it gets a fifth, or as many as a large hall needs. Where nobody may learn who is a member, what
-- members ask for counts, too, though they get it in any case.
create or replace function app.spend_sum(what text, line text, most integer, amount integer default 1) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  hall constant integer := 1000;
  period constant interval := '1 day';
  first constant text := concat('first ', what, ' from ', line);
  later constant text := concat('later ', what, ' from ', line);
begin
  perform pg_advisory_xact_lock(hashtextextended('sum of ' || what, 0));
  if app.spent('all ' || what) + amount > most then
    return false;
  elsif app.spent(first) + amount <= most / 50 then
    perform app.count_spent(first, period, amount);
  elsif app.spent(later) + amount <= greatest(most / 5, hall)
    and app.spent('later ' || what) + amount <= greatest(most / 5 * 3, hall)
  then
    perform app.count_spent(later, period, amount);
    perform app.count_spent('later ' || what, period, amount);
  else
    return false;
  end if;
  perform app.count_spent('all ' || what, period, amount);
  return true;
end $$;
revoke all on function app.spend_sum(text, text, integer, integer) from public;

-- What the sender has surely not taken counts for nobody. Only so often in a day, as he may also refuse what somebody asks for on
-- purpose.
create or replace function app.give_back_sum(what text, line text) returns boolean
language sql security definer set search_path = '' as $$
  select app.spend(concat('unsent ', what, ' from ', line), 1000, '1 day') and app.spend_sum(what, line, 2000000000, -1)
$$;
revoke all on function app.give_back_sum(text, text) from public;

-- How often something may happen that costs money, disturbs others, or fills what everybody reads.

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

-- Counts it, and answers how often it has happened within the period, which begins with the first of them. What others are
-- counting at this moment is left out.
create or replace function app.count_spent(key text, period interval, amount integer) returns bigint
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
  return (select sum(used) from app.quotas as quota where quota.key = count_spent.key and ends_at > now());
end $$;
revoke all on function app.count_spent(text, interval, integer) from public;

-- False once it has happened `most` times within the period. Where each time counts, such as a guess at a code: those who
-- come at the same moment wait for one another, so this is for short transactions that lock nothing else.
create or replace function app.spend(key text, most integer, period interval, amount integer default 1)
returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  perform pg_advisory_xact_lock(hashtextextended('quota ' || key, 0));
  return app.count_spent(key, period, amount) <= most;
end $$;
revoke all on function app.spend(text, integer, interval, integer) from public;

-- Anybody can make guests' accounts without end, so each gets a hundredth of what other accounts get.
create or replace function app.share_of(most integer) returns integer
language sql stable as $$
  select case when app.is_guest() then most / 100 else most end
$$;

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

-- False once the account has used up its share of something in the period, or its line has used up `together` shares. A hall
-- full of players is one line, and so are a hundred accounts of one person. Guests have smaller shares of a day, but in
-- shorter periods as much as others.
create or replace function app.spend_share(
  what text, most integer, period interval, amount integer default 1, together integer default 20) returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  return app.is_admin()
    or case when auth.uid() is null then true
      else app.count_spent(what || ' of ' || auth.uid(), period, amount)
        <= case when period < '1 day' then most else app.share_of(most) end end
    and case when app.line() is null then true
      else app.count_spent(what || ' from ' || app.line(), period, amount) <= most::bigint * together end;
end $$;
revoke all on function app.spend_share(text, integer, interval, integer, integer) from public;

-- Refuses players who change their entries again and again: each change makes all screens of the tournament read anew.
create or replace function app.keep_pace() returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not app.spend_share('entries', 60, '10 minutes') then
    raise exception 'Слишком много запросов. Подождите несколько минут' using errcode = 'PT429';
  end if;
end $$;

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

call app.offer_to('service_role', 'public.spend_today(text, integer, uuid, integer, text, integer)');

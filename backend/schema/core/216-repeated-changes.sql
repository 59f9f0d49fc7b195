-- A device that got no answer sends its change again under the same key. What has been done under a key is not done twice.

create table if not exists app.done_changes (
  key uuid primary key,
  done_at timestamptz not null default now()
);
create index if not exists done_changes_done_at_idx on app.done_changes (done_at);

-- A key counts for one procedure (or kind of change) and for one subject, such as a tournament or a player: whoever sends it
-- for anything else is not refused.
create or replace function app.key_of_change(what text, change_key uuid, subject uuid) returns uuid
language sql immutable as $$
  select md5(concat_ws(' ', what, change_key, subject))::uuid
$$;

-- When it was done; null where it has yet to be.
create or replace function app.done_at(what text, change_key uuid, subject uuid default null) returns timestamptz
language sql stable as $$
  select min(done_at) from app.done_changes where key = any (array(
    select app.key_of_change(kind, change_key, known)
    -- Earlier versions left out what it was, and a device may still wait for their answer.
    from unnest(array[what, null]) as kind
      cross join (select subject union all select id from app.former_ids where player_id = subject) as subjects (known)))
$$;

-- Notes that it is done now. False when it was done before; where the first try is still under way, this waits for its end.
create or replace function app.note_change(what text, change_key uuid, subject uuid default null) returns boolean
language plpgsql as $$
begin
  if change_key is null then
    return true;
  elsif app.done_at(what, change_key, subject) is not null then
    return false;
  end if;
  insert into app.done_changes (key) values (app.key_of_change(what, change_key, subject)) on conflict do nothing;
  return found;
end $$;

-- Each press also has a key of its own, which its request brings along in the header `idempotency-key`. For some minutes a request
-- that comes again gets the first answer. Where that isn't kept, it hears that it has been done.
create table if not exists app.done_requests (
  key uuid primary key,
  answer text[],
  done_at timestamptz not null default now()
);
-- The call of a function is noted when it begins. If it hasn't ended by then, nobody knows what it has done.
alter table app.done_requests add column if not exists ends_by timestamptz;
create index if not exists done_requests_done_at_idx on app.done_requests (done_at);

-- Goes before what is asked for, in the same transaction. While the first try is still under way, this waits for its end.
create or replace function app.begin_request(request uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform pg_advisory_xact_lock(hashtextextended(request::text, 0));
  if exists (select from app.done_requests where key = request) then
    raise exception 'Это уже сохранено' using errcode = 'PT425';
  end if;
end $$;

-- Whether an answer is kept: long ones could fill the disk.
create or replace function app.is_kept(answer text, account uuid, line text) returns boolean
language sql as $$
  select case when coalesce(length(answer), 0) < 200 then true else account is not null and app.take_share(
    'answers', account::text, line, 20000000, '10 minutes', length(answer), 10) end
$$;

-- Keeps the answer together with what was done. One without its size is too large for anybody.
create or replace function app.end_request(request uuid, body text, size text, total text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if size is null then
    raise exception 'The answer is too large' using errcode = '54000', hint = 'Ask for fewer rows or columns at a time';
  end if;
  insert into app.done_requests (key, answer)
    values (request, case when app.is_kept(body, auth.uid(), app.line()) then array[body, size, total] end);
end $$;

-- The same for a function, which has no transaction around it. The first call finds nothing, and begins. Neither this nor its end
-- waits for the disk.
create or replace function public.begin_call(
  p_request uuid, out is_known boolean, out is_under_way boolean, out is_lost boolean, out answer text)
language plpgsql security definer set search_path = '' as $$
declare
  known app.done_requests;
begin
  perform set_config('synchronous_commit', 'off', true);
  insert into app.done_requests (key, ends_by) values (p_request, now() + interval '1 minute') on conflict do nothing;
  is_known := not found;
  select * into known from app.done_requests where key = p_request;
  -- It may have been refused in this moment.
  is_under_way := known.key is null or known.ends_by > now();
  is_lost := known.ends_by <= now();
  answer := known.answer[1];
end $$;

-- Without an answer it was refused, and may be tried again.
create or replace function public.end_call(
  p_request uuid, p_answer text default null, p_account uuid default null, p_sender text default null) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform set_config('synchronous_commit', 'off', true);
  if p_answer is null then
    delete from app.done_requests where key = p_request;
  else
    update app.done_requests
      set ends_by = null, answer = case when app.is_kept(p_answer, p_account, app.line_of(p_sender)) then array[p_answer] end
      where key = p_request;
  end if;
end $$;
call app.offer_to('service_role', 'public.begin_call(uuid)', 'public.end_call(uuid, text, uuid, text)');

-- A hosted backend calls this before each request, in the same transaction, and keeps no answers. What only reads may come as often
-- as it likes. It has a schema of its own and calls nothing else, as no request gets through without it: so it also stays where
-- an earlier version comes back.
create schema if not exists requests;
grant usage on schema requests to anon, authenticated, service_role;
create or replace function requests.know_repeated() returns void
language plpgsql security definer set search_path = '' as $$
declare
  change_key constant text := nullif(current_setting('request.headers', true), '')::json ->> 'idempotency-key';
  place constant text := current_setting('request.path', true);
begin
  if change_key is null or current_setting('transaction_read_only')::boolean or place ~ '/rpc/(get|open|find)_' then
    return;
  end if;
  insert into app.done_requests (key)
    values (md5(concat_ws(' ', change_key, auth.uid(), current_setting('request.method', true), place))::uuid)
    on conflict do nothing;
  if not found then
    raise exception 'Это уже сохранено' using errcode = 'PT425';
  end if;
end $$;
do $$ begin
  if exists (select from pg_roles where rolname = 'authenticator' and coalesce(rolconfig::text, '') !~ 'pgrst.db_pre_request') then
    alter role authenticator set pgrst.db_pre_request = 'requests.know_repeated';
    notify pgrst, 'reload config';
  end if;
exception when insufficient_privilege then
  raise warning 'Whoever may has to run: alter role authenticator set pgrst.db_pre_request = ''requests.know_repeated''';
end $$;

-- Messages to people: where pushes go, what clubs sent, what found no sender, and who agreed to what.

set local check_function_bodies = off;

create table if not exists push_subscriptions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  player_id uuid references players on delete cascade,
  endpoint text not null,
  p256dh text not null,
  auth text not null
);
create index if not exists push_subscriptions_user_id_idx on push_subscriptions (user_id);
create index if not exists push_subscriptions_player_id_idx on push_subscriptions (player_id);
create index if not exists push_subscriptions_endpoint_idx on push_subscriptions (endpoint);

alter table push_subscriptions add column if not exists created_at timestamptz not null default now();
-- Pushes to a device end with the session there, however it ends: whoever uses the device next is not to read them.
alter table push_subscriptions add column if not exists session_id uuid default (auth.jwt() ->> 'session_id')::uuid;
do $$ begin
  alter table push_subscriptions add constraint push_subscriptions_session_id_fkey
    foreign key (session_id) references auth.sessions on delete cascade;
exception
  when duplicate_object then null;
  when insufficient_privilege then
    raise notice 'This service keeps its sessions to itself: a device gets pushes until somebody else subscribes there';
end $$;
create index if not exists push_subscriptions_session_id_idx on push_subscriptions (session_id);

-- A device belongs to the account that subscribed last: this deletes the row of the account before it. An account keeps only
-- its latest devices, since every push sends a request to each of them.
create or replace function app.take_over_device() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.push_subscriptions where endpoint = new.endpoint and id <> new.id or id in (
    select id from public.push_subscriptions where user_id = new.user_id order by created_at desc, id offset 20);
  return null;
end $$;
create or replace trigger take_over_device after insert on push_subscriptions
  for each row execute function app.take_over_device();

create table if not exists notification_log (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null references clans on delete cascade,
  event text not null,
  title text not null,
  body text not null,
  recipients integer not null default 0,
  sent integer not null default 0,
  failed integer not null default 0,
  created_by uuid default auth.uid() references auth.users on delete set null,
  created_at timestamptz not null default now()
);
-- What a push service that is disturbed will be offered again.
alter table notification_log add column if not exists waiting integer not null default 0;
create index if not exists notification_log_clan_id_idx on notification_log (clan_id, created_at desc);
create index if not exists notification_log_created_by_idx on notification_log (created_by);

-- Messages that found no configured sender.
create table if not exists outbox (
  id uuid primary key default gen_random_uuid(),
  kind text not null check (kind in ('mail', 'sms', 'push', 'telegram')),
  recipient text not null,
  subject text,
  body text not null,
  data jsonb not null default '{}',
  created_at timestamptz not null default now()
);
create index if not exists outbox_created_at_idx on outbox (created_at desc);

create table if not exists consent_records (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null references clans on delete cascade,
  user_id uuid not null references auth.users on delete cascade,
  doc_type text not null check (doc_type in ('privacy_policy', 'offer_agreement')),
  doc_version integer not null,
  document_id uuid references clan_legal_documents on delete set null,
  user_agent text,
  screen_resolution text,
  consent_method text,
  ip_address text,
  accepted_at timestamptz not null default now()
);
create index if not exists consent_records_user_id_idx on consent_records (user_id, clan_id);
create index if not exists consent_records_clan_id_idx on consent_records (clan_id);
-- Each version of a document is accepted once.
create unique index if not exists consent_records_once_key
  on consent_records (user_id, clan_id, doc_type, doc_version);

-- Rights
call app.reset_access('push_subscriptions', 'notification_log', 'outbox', 'consent_records');

-- The keys are for the sender alone.
grant select (id, user_id, player_id, endpoint) on push_subscriptions to authenticated;
grant insert (user_id, player_id, endpoint, p256dh, auth) on push_subscriptions to authenticated;
grant delete on push_subscriptions to authenticated;
create policy "own devices" on push_subscriptions to authenticated
  using (user_id = (select auth.uid()))
  with check (
    user_id = (select auth.uid()) and (player_id is null or player_id in (select app.my_players())));

grant select on notification_log to authenticated;
grant insert (clan_id, event, title, body, recipients, sent, failed, waiting, created_by) on notification_log
  to authenticated;
create policy "staff read what their club sent" on notification_log for select to authenticated
  using ((select app.is_admin()) or clan_id in (select app.my_staff_clubs()));
create policy "staff log in their own name" on notification_log for insert to authenticated
  with check (
    ((select app.is_admin()) or clan_id in (select app.my_staff_clubs()))
    and (created_by is null or created_by = (select auth.uid())));

grant select on outbox to authenticated;
create policy "administrators read" on outbox for select to authenticated using ((select app.is_admin()));

grant select on consent_records to authenticated;
create policy "own consents" on consent_records for select to authenticated
  using (user_id = (select auth.uid()));

-- Which of these players the caller may send a push: staff reach the club's head, and members who have joined it themselves.
create or replace function public.reachable_players(p_player_ids uuid[]) returns setof uuid
language sql stable security definer set search_path = '' as $$
  select player from unnest(app.present_player(p_player_ids)) as player
  where app.is_admin()
    or player in (select app.my_club_players())
    or player in (select don_player_id from public.clans where id in (select app.my_staff_clubs()))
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

-- Whether the phone of a club's head rings for what a player does there. Accounts cost nothing, so for newcomers it does only so
-- often; all that they do stands in the club's panel.
create or replace function public.rings_head(p_head uuid, p_account uuid, p_event text) returns boolean
language sql security definer set search_path = '' as $$
  select not app.is_newcomer(p_account)
    or app.spend(concat_ws(' ', p_event, 'of newcomers to', p_head), 30, '10 minutes')
$$;

-- The name with which a club signs what is sent to whoever types an address or number there. It can say anything, so until the
-- club has held a tournament the site signs alone.
create or replace function public.find_signature(p_subdomain text default null, p_custom_domain text default null) returns text
language sql stable security definer set search_path = '' as $$
  select name from public.clans
  where (subdomain = p_subdomain or custom_domain = p_custom_domain and custom_domain_verified) and public.has_played(clans)
$$;

call app.offer_to('authenticated', 'public.reachable_players(uuid[])');
call app.offer_to('service_role',
  'public.push_devices(uuid[], uuid[])',
  'public.rings_head(uuid, uuid, text)',
  'public.find_signature(text, text)');

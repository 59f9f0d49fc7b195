-- Clubs, which are also the players' families: members, staff, invitations and a club's own pages.

create table if not exists clans (
  id uuid primary key default gen_random_uuid(),
  name text not null unique check (btrim(name) <> ''),
  description text,
  don_player_id uuid references players on delete set null,
  owner_id uuid references auth.users on delete set null,
  emblem_id integer not null default 1,
  seal_id integer not null default 1,
  total_rating integer,
  logo_url text,
  primary_color text,
  secondary_color text,
  is_public boolean not null default false,
  subdomain text unique check (
    subdomain ~ '^[a-z0-9][a-z0-9-]{1,30}[a-z0-9]$'
    and subdomain not in ('www', 'api', 'mail', 'ftp', 'admin', 'staging')),
  custom_domain text unique,
  custom_domain_verified boolean not null default false,
  mini_app_url text,
  mini_app_enabled boolean not null default false,
  auto_post_registrations boolean not null default false,
  auto_post_results boolean not null default false,
  require_legal_consent boolean not null default false,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
-- Where the club is found on the map.
alter table clans add column if not exists city text;
alter table clans add column if not exists latitude double precision check (latitude between -90 and 90);
alter table clans add column if not exists longitude double precision check (longitude between -180 and 180);
-- Whether the owner has said if strangers may see the club: it is hidden until then, and he is asked only once.
alter table clans add column if not exists has_chosen_visibility boolean not null default false;
create index if not exists clans_don_player_id_idx on clans (don_player_id);
create index if not exists clans_owner_id_idx on clans (owner_id);

alter table players drop constraint if exists players_clan_id_fkey;
alter table players add constraint players_clan_id_fkey
  foreign key (clan_id) references clans on delete set null;

create table if not exists clan_members (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null references clans on delete cascade,
  player_id uuid not null references players on delete cascade,
  role text default 'member' check (role in ('owner', 'admin', 'vovivudu', 'member')),
  hierarchy_role text check (hierarchy_role in (
    'don', 'consigliere', 'underboss', 'capo', 'soldier', 'associate',
    'owner', 'admin', 'vovivudu', 'member')),
  status text not null default 'active' check (status in ('active', 'inactive')),
  -- Whether the club reaches him, which opens his contacts too: he has joined it, or the club typed him in and nobody
  -- has signed in as him yet.
  shares_contacts boolean not null default false,
  joined_at timestamptz not null default now(),
  unique (player_id, clan_id)
);
create index if not exists clan_members_clan_id_idx on clan_members (clan_id, joined_at desc);

create table if not exists clan_invitations (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null references clans on delete cascade,
  player_id uuid not null references players on delete cascade,
  status text not null default 'pending' check (status in ('pending', 'accepted', 'declined', 'expired')),
  created_at timestamptz not null default now(),
  unique (clan_id, player_id)
);
create index if not exists clan_invitations_player_id_idx on clan_invitations (player_id);

create table if not exists club_staff (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null references clans on delete cascade,
  player_id uuid not null references players on delete cascade,
  role text not null check (role in ('owner', 'admin', 'vovivudu', 'member')),
  permissions jsonb not null default '{}',
  is_active boolean not null default true,
  -- Empty: the club has named him, and he has not answered. Only then does he have the role.
  accepted_at timestamptz,
  created_at timestamptz not null default now()
);
-- Who served before staff were asked goes on serving.
alter table club_staff add column if not exists accepted_at timestamptz default now();
alter table club_staff alter column accepted_at drop default;
-- Those who left stay on record, so only the active place is single.
create unique index if not exists club_staff_active_key on club_staff (clan_id, player_id) where is_active;
create index if not exists club_staff_player_id_idx on club_staff (player_id);

-- What a club knows from its own typing about people who have not come to it themselves.
create table if not exists club_contacts (
  clan_id uuid not null references clans on delete cascade,
  player_id uuid not null references players on delete cascade,
  email text,
  phone text,
  telegram text,
  telegram_username text,
  primary key (clan_id, player_id)
);
create index if not exists club_contacts_player_id_idx on club_contacts (player_id);

create table if not exists club_content (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null references clans on delete cascade,
  content_type text not null,
  content_key text not null,
  title text default '',
  content_value text,
  sort_order integer not null default 0,
  is_active boolean not null default true,
  meta_data jsonb,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (clan_id, content_type, content_key)
);

create table if not exists clan_legal_documents (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null references clans on delete cascade,
  doc_type text not null check (doc_type in ('privacy_policy', 'offer_agreement')),
  content_md text,
  version integer not null default 1,
  is_active boolean not null default true,
  file_url text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (clan_id, doc_type)
);

create table if not exists clan_seo (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null unique references clans on delete cascade,
  meta_title text,
  meta_description text,
  meta_keywords text,
  og_title text,
  og_description text,
  og_image text,
  favicon_url text,
  robots_directives text default 'index, follow',
  schema_markup jsonb,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

-- No browser reads this table; `club_telegram` tells the staff what is set.
create table if not exists clan_secrets (
  clan_id uuid primary key references clans on delete cascade,
  telegram_bot_token text,
  telegram_channel_id text,
  updated_at timestamptz not null default now()
);

call app.keep_updated_at('clans', 'club_content', 'clan_legal_documents', 'clan_seo', 'clan_secrets');
call app.publish_changes('clan_members', 'clan_invitations', 'club_content');

-- Each saving of a document has a number of its own, whoever else saves it at the same moment.
create or replace function app.number_wording() returns trigger
language plpgsql as $$
begin
  new.version := case when tg_op = 'INSERT' then 1 else old.version + 1 end;
  return new;
end $$;
create or replace trigger number_wording before insert or update of content_md, version on clan_legal_documents
  for each row when (app.writes_directly()) execute function app.number_wording();

-- The owner's account follows the club's head.
create or replace function app.link_club_owner() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.owner_id := coalesce((select user_id from public.players where id = new.don_player_id), new.owner_id);
  return new;
end $$;
create or replace trigger link_owner before insert or update of don_player_id on clans
  for each row execute function app.link_club_owner();

-- Directors may change how a club looks, not what it is.
create or replace function app.guard_club() returns trigger
language plpgsql as $$
begin
  if app.writes_directly() and not app.is_club_owner(new.id) and
    (new.name, new.description, new.is_public, new.require_legal_consent, new.emblem_id, new.seal_id)
    is distinct from
    (old.name, old.description, old.is_public, old.require_legal_consent, old.emblem_id, old.seal_id)
  then
    perform app.refuse('Это может изменить только владелец клуба');
  end if;
  return new;
end $$;
create or replace trigger guard before update on clans
  for each row execute function app.guard_club();

-- «Полночь.» beside «Полночь» would be taken for the same club.
create or replace function app.keep_club_name_apart() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  marks constant text := '[[:punct:][:space:]]+';
begin
  if exists (select from public.clans where id <> new.id
    and regexp_replace(app.name_key(name), marks, '', 'g') = regexp_replace(app.name_key(new.name), marks, '', 'g'))
  then
    raise unique_violation using message = 'Клуб с таким названием уже есть';
  end if;
  return null;
end $$;
create or replace trigger keep_name_apart after insert or update of name on clans
  for each row execute function app.keep_club_name_apart();

create or replace function app.note_visibility() returns trigger
language plpgsql as $$
begin
  new.has_chosen_visibility := true;
  return new;
end $$;
create or replace trigger note_visibility before update of is_public on clans
  for each row execute function app.note_visibility();

-- Opening a club's page makes somebody a member, and so does its staff who enter him: neither tells the club anything.
create or replace function app.decide_contact_sharing() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.shares_contacts := app.is_service()
    or exists (select from public.clans where id = new.clan_id and don_player_id = new.player_id)
    or exists (select from public.players where id = new.player_id and created_by = auth.uid() and user_id is null);
  return new;
end $$;
create or replace trigger decide_contact_sharing before insert on clan_members
  for each row execute function app.decide_contact_sharing();

-- A person has chosen the club. Whoever calls this has made sure that it was he.
create or replace function app.join_club(player uuid, club uuid) returns void
language sql as $$
  insert into public.clan_members (player_id, clan_id) values (player, club) on conflict do nothing;
  update public.clan_members set shares_contacts = true
    where player_id = player and clan_id = club and not shares_contacts
$$;

-- Earlier, a look at its page told a club everything. Whoever has left no other trace there has only looked: he never
-- played or waited for a place, has no figures, no role, and is not of the family.
do $$
begin
  if (select column_default from information_schema.columns
      where table_name = 'clan_members' and column_name = 'shares_contacts') = 'false'
  then
    return;
  end if;
  alter table clan_members alter column shares_contacts set default false;
  update clan_members as member set shares_contacts = false
  from players as player join clans on true
  where player.id = member.player_id and clans.id = member.clan_id and shares_contacts
    and player.user_id is not null and player.id is distinct from don_player_id
    and coalesce(member.role, 'member') = 'member' and coalesce(hierarchy_role, 'member') = 'member'
    and not exists (select from club_ratings as rating where (rating.clan_id, rating.player_id) = (clans.id, player.id))
    and not exists (select from club_staff as staff
      where (staff.clan_id, staff.player_id) = (clans.id, player.id) and accepted_at is not null)
    and not exists (select from clan_invitations as sent
      where (sent.clan_id, sent.player_id, sent.status) = (clans.id, player.id, 'accepted'))
    and not exists (select from tournaments join tournament_registrations as entry on tournament_id = tournaments.id
      where (clan_id, entry.player_id) = (clans.id, player.id))
    and not exists (select from tournaments join tournament_queue as waiting on tournament_id = tournaments.id
      where (clan_id, waiting.player_id) = (clans.id, player.id));
end $$;

-- A player who was typed in by clubs turns out to be somebody with an account: from then on he is his own.
-- The clubs keep what they knew, and reach him once he comes to them himself.
create or replace function app.release_player() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.club_contacts (clan_id, player_id, email, phone, telegram, telegram_username)
    select clan_id, old.id, old.email, old.phone, old.telegram, old.telegram_username
    from public.clan_members where player_id = old.id and shares_contacts
    on conflict do nothing;
  update public.clan_members set shares_contacts = false where player_id = old.id and shares_contacts;
  return null;
end $$;
create or replace trigger release after update of user_id, auth_id on players
  for each row when (old.user_id is null and new.user_id is not null)
  execute function app.release_player();

-- The owner appoints, but nobody serves before he has agreed, nor again after he has left.
create or replace function app.ask_staff() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.accepted_at := case
    when not new.is_active then null
    when tg_op = 'UPDATE' then new.accepted_at
    when app.is_service() or app.owns_player(new.player_id) then now() end;
  -- Each offer stands on his profile, with the club's name. Who has declined is not asked all day.
  if new.is_active and new.accepted_at is null and old.is_active is not true
    and not app.spend_share('roles offered to ' || new.player_id, 3, '1 day', together => 1)
  then
    raise exception 'Ему уже предлагали роль сегодня. Попробуйте завтра' using errcode = 'PT429';
  end if;
  return new;
end $$;
create or replace trigger ask before insert or update on club_staff
  for each row execute function app.ask_staff();

-- A club is also its head's family. Who plays in the club is no part of the family until he has such a role there.
create or replace function app.is_family_role(hierarchy_role text) returns boolean
language sql immutable as $$
  select coalesce(hierarchy_role in ('don', 'consigliere', 'underboss', 'capo', 'soldier', 'associate'), false)
$$;

-- Whoever comes at the same moment waits here, so the limit holds.
create or replace function app.insist_on_room(family uuid, newcomer uuid) returns void
language plpgsql as $$
declare
  most constant integer := 20;
begin
  perform from public.clans where id = family for no key update;
  if most <= (
    select count(*) from public.clan_members
    where clan_id = family and player_id <> newcomer and app.is_family_role(hierarchy_role))
  then
    raise exception 'Клан достиг максимального количества участников (%)', most;
  end if;
end $$;

-- Whoever accepts an invitation belongs to the family.
create or replace function app.join_by_invitation() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.insist_on_room(new.clan_id, new.player_id);
  perform app.join_club(new.player_id, new.clan_id);
  update public.clan_members set hierarchy_role = 'associate'
    where clan_id = new.clan_id and player_id = new.player_id and not app.is_family_role(hierarchy_role);
  return null;
end $$;
create or replace trigger join_club after update of status on clan_invitations
  for each row when (new.status = 'accepted')
  execute function app.join_by_invitation();

-- Whoever was sent away needs another invitation; who has left himself may come back by the one he had.
create or replace function app.forget_invitation() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.clan_invitations
    where clan_id = old.clan_id and player_id = old.player_id and not app.owns_player(player_id);
  return null;
end $$;
create or replace trigger forget_invitation after delete on clan_members
  for each row execute function app.forget_invitation();
create or replace trigger forget_family_invitation after update of hierarchy_role on clan_members
  for each row when (app.is_family_role(old.hierarchy_role) and not app.is_family_role(new.hierarchy_role))
  execute function app.forget_invitation();

-- A club is worth what its family is together. They gain points in other clubs as well, so a change only leaves a mark
-- here: if it added up itself, a tournament could not end while any club that has one of its players is being changed.
create table if not exists app.changed_clubs (club uuid not null);

create or replace function app.mark_changed_clubs() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if tg_table_name = 'clan_members' then
    insert into app.changed_clubs select distinct clan_id from changed;
  else
    insert into app.changed_clubs select distinct member.clan_id from public.clan_members as member
      join changed on changed.id = member.player_id join before on before.id = member.player_id
      where changed.elo_rating <> before.elo_rating;
  end if;
  return null;
end $$;

create or replace trigger add_up_joined after insert on clan_members referencing new table as changed
  for each statement execute function app.mark_changed_clubs();
create or replace trigger add_up_left after delete on clan_members referencing old table as changed
  for each statement execute function app.mark_changed_clubs();
create or replace trigger add_up_roles after update on clan_members referencing new table as changed
  for each statement execute function app.mark_changed_clubs();
create or replace trigger add_up_ratings after update on players
  referencing new table as changed old table as before
  for each statement execute function app.mark_changed_clubs();

-- Who belongs to a family may have changed with this file.
insert into app.changed_clubs select id from clans;

call app.reset_access('clans', 'clan_members', 'clan_invitations', 'club_staff', 'club_content',
                      'clan_legal_documents', 'clan_seo', 'clan_secrets', 'club_contacts');

-- Clubs
grant select on clans to anon, authenticated;
grant insert (name, description, don_player_id, emblem_id, seal_id, logo_url, primary_color,
              secondary_color, is_public, subdomain)
  on clans to authenticated;
grant update (name, description, emblem_id, seal_id, logo_url, primary_color, secondary_color, is_public,
              subdomain, mini_app_url, mini_app_enabled, auto_post_registrations, auto_post_results,
              require_legal_consent, city, latitude, longitude, updated_at)
  on clans to authenticated;
grant delete on clans to authenticated;
-- A hidden club stands in nobody's list but those of its own people. `open_club` shows it to whoever has its address.
create policy "whoever comes, hidden ones their own people" on clans for select
  using (is_public or (select app.is_admin()) or don_player_id in (select app.my_players())
    or id in (select app.open_clubs()) or id in (select app.known_clubs()));
create policy "a player founds a club as its head" on clans for insert to authenticated
  with check ((select app.is_admin()) or don_player_id in (select app.my_players())
    and not (select app.is_guest()) and (select app.vouching_club(auth.uid())) is null);
create policy "staff update their club" on clans for update to authenticated
  using ((select app.is_admin()) or id in (select app.my_staff_clubs()));
create policy "the owner deletes his club" on clans for delete to authenticated
  using (app.is_club_owner(id));

-- Members
grant select on clan_members to anon, authenticated;
grant insert (clan_id, player_id, role, hierarchy_role) on clan_members to authenticated;
grant update (hierarchy_role) on clan_members to authenticated;
grant delete on clan_members to authenticated;
create policy "whoever sees the club reads who belongs to it" on clan_members for select
  using (clan_id in (select app.open_clubs()) or player_id in (select app.my_players()));
create policy "players join, staff enter players, nobody as staff" on clan_members
  for insert to authenticated with check (
    (select app.is_admin())
    or coalesce(role, 'member') = 'member'
      and (player_id in (select app.my_players()) and not (select app.is_guest())
        or clan_id in (select app.my_staff_clubs()))
      and (coalesce(hierarchy_role, 'member') = 'member'
        or hierarchy_role = 'don' and exists (
          select from clans where clans.id = clan_id and don_player_id = player_id)));
create policy "the head gives his family other roles but his own" on clan_members for update to authenticated
  using (app.is_club_owner(clan_id) and app.is_family_role(hierarchy_role) and hierarchy_role <> 'don')
  with check (app.is_family_role(hierarchy_role) and hierarchy_role <> 'don');
create policy "members leave, staff remove them, the head stays" on clan_members
  for delete to authenticated using (
    (select app.is_admin())
    or (player_id in (select app.my_players()) or clan_id in (select app.my_staff_clubs()))
      and not exists (select from clans where clans.id = clan_id and don_player_id = player_id));

-- Invitations
grant select, delete on clan_invitations to authenticated;
grant insert (clan_id, player_id) on clan_invitations to authenticated;
grant update (status) on clan_invitations to authenticated;
create policy "the invited player and the head read" on clan_invitations for select to authenticated
  using (player_id in (select app.my_players()) or app.is_club_owner(clan_id));
create policy "the head invites" on clan_invitations for insert to authenticated
  with check (app.is_club_owner(clan_id));
create policy "the invited player answers" on clan_invitations for update to authenticated
  using (player_id in (select app.my_players())) with check (status in ('accepted', 'declined'));
create policy "the head withdraws" on clan_invitations for delete to authenticated
  using (app.is_club_owner(clan_id));

-- Staff
grant select on club_staff to authenticated;
grant insert (clan_id, player_id, role, permissions, is_active) on club_staff to authenticated;
grant update (role, permissions, is_active) on club_staff to authenticated;
create policy "staff read the staff" on club_staff for select to authenticated
  using ((select app.is_admin()) or player_id in (select app.my_players())
    or clan_id in (select app.my_staff_clubs()));
create policy "the owner appoints; only the head is an owner" on club_staff for insert to authenticated
  with check (app.is_club_owner(clan_id) and (role <> 'owner' or exists (
    select from clans where clans.id = clan_id and don_player_id = player_id)));
create policy "the owner changes all but himself" on club_staff for update to authenticated
  using (app.is_club_owner(clan_id) and role <> 'owner') with check (role <> 'owner');

-- Pages and documents
grant select on club_content to anon, authenticated;
grant insert, update, delete on club_content to authenticated;
create policy "whoever sees the club reads what it shows" on club_content for select
  using (is_active and clan_id in (select app.open_clubs()));
create policy "staff write" on club_content to authenticated
  using ((select app.is_admin()) or clan_id in (select app.my_staff_clubs()));

grant select, insert, update, delete on clan_legal_documents, clan_seo to authenticated;
create policy "players read documents in force" on clan_legal_documents for select to authenticated
  using (is_active and clan_id in (select app.open_clubs()));
create policy "the owner writes" on clan_legal_documents to authenticated using (app.is_club_owner(clan_id));
-- What search engines and messengers see of a club.
grant select on clan_seo to anon;
create policy "whoever sees the club reads its page's head" on clan_seo for select
  using (clan_id in (select app.open_clubs()));
create policy "the owner writes" on clan_seo to authenticated using (app.is_club_owner(clan_id));

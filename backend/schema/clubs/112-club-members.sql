-- Who belongs to a club and to the family in it: members, invitations and staff.

set local check_function_bodies = off;

create table if not exists clan_members (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null references clans on delete cascade,
  player_id uuid not null references players on delete cascade,
  role text default 'member' check (role in ('owner', 'admin', 'vovivudu', 'member')),
  hierarchy_role text check (hierarchy_role in (
    'don', 'consigliere', 'underboss', 'capo', 'soldier', 'associate',
    'owner', 'admin', 'vovivudu', 'member')),
  status text not null default 'active' check (status in ('active', 'inactive')),
  -- Whether the club may contact the member and read his contacts: he has joined it himself, or the club has typed him in and
  -- he has no account yet.
  shares_contacts boolean not null default false,
  -- Whether he has come himself, if only to look. Of a hidden club somebody whom it has entered sees his own evenings alone.
  is_own boolean not null default false,
  joined_at timestamptz not null default now(),
  unique (player_id, clan_id)
);
-- With the player, so that a club's members are counted without reading them.
drop index if exists clan_members_clan_id_idx;
create index if not exists clan_members_joined_idx on clan_members (clan_id, joined_at desc) include (player_id);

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
  -- When he accepted the role; empty while the offer waits for his answer, and until then he doesn't have the role.
  accepted_at timestamptz,
  created_at timestamptz not null default now()
);
-- Staff from before there were offers keep their roles.
alter table club_staff add column if not exists accepted_at timestamptz default now();
alter table club_staff alter column accepted_at drop default;
-- Former staff stay on record, so only the active row is unique.
create unique index if not exists club_staff_active_key on club_staff (clan_id, player_id) where is_active;
create index if not exists club_staff_player_id_idx on club_staff (player_id);

-- Contacts that a club has typed in itself, of people who have not joined it themselves.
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

call app.publish_changes('clan_members', 'clan_invitations');

-- Members who only opened the club's page, or whom its staff entered, don't share their contacts with it. Who had joined it and
-- was taken out comes back as he was, unless he has left it himself.
create or replace function app.decide_contact_sharing() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  had_joined constant boolean := exists (
      select from app.joined_clubs where player_id = new.player_id and clan_id = new.clan_id)
    and not exists (select from app.refused_clubs where player_id = new.player_id and clan_id = new.clan_id);
begin
  new.shares_contacts := app.is_service() or had_joined
    or exists (select from public.clans where id = new.clan_id and don_player_id = new.player_id)
    or exists (select from public.players where id = new.player_id and clan_id = new.clan_id and user_id is null);
  new.is_own := had_joined or app.owns_player(new.player_id)
    or app.is_service() and exists (select from public.players where id = new.player_id and user_id is not null);
  return new;
end $$;
create or replace trigger decide_contact_sharing before insert on clan_members
  for each row execute function app.decide_contact_sharing();

-- What a club wants of whoever joins it. Without a club it is about the platform's own tournaments.
create or replace function app.insist_on_joining(player uuid, club uuid) returns void
language sql stable as $$
  select app.insist_on_email_in_club(player, club);
  select app.insist_on_consent(club) where club is not null and app.owns_player(player)
$$;

-- The player has joined the club himself: whoever calls this has checked that it was his own decision.
create or replace function app.join_club(player uuid, club uuid) returns void
language sql as $$
  select app.insist_on_joining(player, club);
  insert into public.clan_members (player_id, clan_id) values (player, club) on conflict do nothing;
  update public.clan_members set shares_contacts = true, is_own = true
    where player_id = player and clan_id = club and not (shares_contacts and is_own);
  delete from app.refused_clubs where player_id = player and clan_id = club
$$;

-- A player whom clubs had typed in gets an account, and from then on his contacts are his own. The clubs keep what they had
-- typed, and may contact him again once he joins them himself.
create or replace function app.release_contacts(known public.players) returns void
language plpgsql as $$
begin
  perform app.keep_club_names(known);
  insert into public.club_contacts as typed (clan_id, player_id, email, phone, telegram, telegram_username)
    select clan_id, known.id, known.email, known.phone, known.telegram, known.telegram_username
    from public.clan_members where player_id = known.id and shares_contacts
    on conflict (clan_id, player_id) do update set
      email = coalesce(typed.email, excluded.email), phone = coalesce(typed.phone, excluded.phone),
      telegram = coalesce(typed.telegram, excluded.telegram),
      telegram_username = coalesce(typed.telegram_username, excluded.telegram_username);
  update public.clan_members set shares_contacts = false where player_id = known.id and shares_contacts;
end $$;
create or replace function app.release_player() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.release_contacts(old);
  return null;
end $$;
create or replace trigger release after update of user_id, auth_id on players
  for each row when (old.user_id is null and new.user_id is not null)
  execute function app.release_player();

-- The owner offers a role; it counts once the person has accepted it, and after he has left he must accept anew.
create or replace function app.ask_staff() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.accepted_at := case
    when not new.is_active then null
    when tg_op = 'UPDATE' then new.accepted_at
    when app.is_service() or app.owns_player(new.player_id) then now() end;
  -- Each offer is shown in the person's profile, so clubs can't repeat it all day.
  if new.is_active and new.accepted_at is null and old.is_active is not true
    and not app.spend_share('roles offered to ' || new.player_id, 3, '1 day')
  then
    raise exception 'Ему уже предлагали роль сегодня. Попробуйте завтра' using errcode = 'PT429';
  end if;
  return new;
end $$;
create or replace trigger ask before insert or update on club_staff
  for each row execute function app.ask_staff();

-- A club is also its head's family. Members belong to the family only if they have one of its roles.
create or replace function app.is_family_role(hierarchy_role text) returns boolean
language sql immutable as $$
  select coalesce(hierarchy_role in ('don', 'consigliere', 'underboss', 'capo', 'soldier', 'associate'), false)
$$;

-- The lock makes those who join at the same moment wait for each other, so the limit holds.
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

-- Each invitation is shown to the person, and one that he has declined may be sent again: as often as a role is offered.
create or replace function app.count_invitations() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not app.spend_share('families asking ' || new.player_id, 3, '1 day') then
    raise exception 'Этого игрока сегодня уже приглашали. Попробуйте завтра' using errcode = 'PT429';
  end if;
  return new;
end $$;
create or replace trigger count_invitations before insert on clan_invitations
  for each row execute function app.count_invitations();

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

-- Who was removed needs another invitation; who left himself may come back by the one he had.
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

-- Whoever is no longer in the club has no role there, however he went. What he leaves himself he has refused.
create or replace function app.end_membership() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.club_staff set is_active = false
    where clan_id = old.clan_id and player_id = old.player_id and is_active and role <> 'owner';
  insert into app.refused_clubs (player_id, clan_id)
    select old.player_id, id from public.clans where id = old.clan_id and app.owns_player(old.player_id)
    on conflict do nothing;
  return null;
end $$;
create or replace trigger end_membership after delete on clan_members
  for each row execute function app.end_membership();

-- Taking somebody out of a club ends his role, and roles are the owner's.
create or replace function app.may_remove(club uuid, player uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.is_club_owner(club) or not exists (
    select from public.club_staff where clan_id = club and player_id = player and is_active)
$$;
create or replace function app.insist_on_removal(club uuid, player uuid) returns void
language plpgsql stable as $$
begin
  if not app.may_remove(club, player) then
    perform app.refuse('Сотрудников клуба исключает его владелец');
  end if;
end $$;
create or replace function app.guard_members() returns trigger
language plpgsql as $$
begin
  if app.writes_directly() and not app.owns_player(old.player_id) then
    perform app.insist_on_removal(old.clan_id, old.player_id);
  end if;
  return old;
end $$;
create or replace trigger guard before delete on clan_members
  for each row execute function app.guard_members();

-- A club's `total_rating` is the sum over its family. Its members gain points in other clubs, too. So a change of a rating
-- only notes the club here and the scheduler adds up: otherwise no tournament could end while a club of one of its players
-- is locked.
create table if not exists app.changed_clubs (club uuid not null);

create or replace function app.mark_changed_clubs() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if tg_table_name = 'clan_members' then
    insert into app.changed_clubs select distinct clan_id from changed;
  else
    -- Joined row by row, thousands of players would take minutes.
    insert into app.changed_clubs select distinct clan_id from public.clan_members where player_id in (
      select id from (select id, elo_rating from changed except select id, elo_rating from before) as rated);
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

-- A new version may count families in another way.
insert into app.changed_clubs select id from clans;

call app.reset_access('clan_members', 'clan_invitations', 'club_staff', 'club_contacts');

-- Members
grant select on clan_members to anon, authenticated;
grant insert (clan_id, player_id, role, hierarchy_role) on clan_members to authenticated;
grant update (hierarchy_role) on clan_members to authenticated;
grant delete on clan_members to authenticated;
create policy "whoever sees the club reads who belongs to it" on clan_members for select
  using (clan_id in (select app.open_clubs())
    or player_id in (select app.my_players()) and clan_id in (select app.known_clubs()));
create policy "players join, the heads enter players, nobody as staff" on clan_members
  for insert to authenticated with check (
    (select app.is_admin())
    or coalesce(role, 'member') = 'member'
      and (player_id in (select app.my_players()) and not (select app.is_guest()) or app.is_club_manager(clan_id))
      and (coalesce(hierarchy_role, 'member') = 'member'
        or hierarchy_role = 'don' and exists (
          select from clans where clans.id = clan_id and don_player_id = player_id)));
create policy "the head gives his family other roles but his own" on clan_members for update to authenticated
  using (app.is_club_owner(clan_id) and app.is_family_role(hierarchy_role) and hierarchy_role <> 'don')
  with check (app.is_family_role(hierarchy_role) and hierarchy_role <> 'don');
create policy "members leave, the heads remove them, the owner stays" on clan_members
  for delete to authenticated using (
    (select app.is_admin())
    or (player_id in (select app.my_players()) or app.is_club_manager(clan_id))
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

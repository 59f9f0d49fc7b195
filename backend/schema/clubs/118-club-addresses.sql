-- Links and printed codes go on leading to an address that a club has given up. So it stays the club's for a month: nobody else
-- gets it, and the club, or who owned it, can take it back. Of those that a club has only tried, for less than a day, the first
-- three of a month do, or one club could hold all good names.

create table if not exists app.club_addresses (
  address text primary key,
  -- It may be gone by now.
  clan_id uuid not null,
  held_since timestamptz not null default now(),
  -- Null while the club has it.
  left_at timestamptz,
  -- Who owned the club then.
  owner_id uuid references auth.users on delete set null
);
create index if not exists club_addresses_left_at_idx on app.club_addresses (left_at);
create index if not exists club_addresses_owner_id_idx on app.club_addresses (owner_id);
do $$ begin
  -- Earlier versions knew only the addresses that were left.
  if to_regclass('app.left_addresses') is not null then
    insert into app.club_addresses (address, clan_id, held_since, left_at, owner_id)
      select address, clan_id, left_at, left_at, owner_id from app.left_addresses
    on conflict (address) do update set clan_id = excluded.clan_id, left_at = excluded.left_at, owner_id = excluded.owner_id;
    drop table app.left_addresses;
  end if;
end $$;
insert into app.club_addresses (address, clan_id, held_since)
  select address, id, created_at from clans cross join unnest(array[subdomain, custom_domain]) as address
  where address is not null
-- One that came back, or changed hands, while an earlier version kept no record.
on conflict (address) do update set clan_id = excluded.clan_id, left_at = null
  where club_addresses.left_at is not null or club_addresses.clan_id <> excluded.clan_id;

create or replace function app.refuse_left_address() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (
    select from app.club_addresses where address in (new.subdomain, new.custom_domain)
      and left_at > now() - interval '1 month' and clan_id <> new.id and owner_id is distinct from new.owner_id)
  then
    raise unique_violation using message = 'Этот адрес ещё месяц остаётся за клубом, который его оставил';
  end if;
  return new;
end $$;
create or replace trigger refuse_left_address before insert or update of subdomain, custom_domain on clans
  for each row execute function app.refuse_left_address();

create or replace function app.note_addresses() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  held constant text[] := array[new.subdomain, new.custom_domain];
  gone constant text[] := array(select unnest(array[old.subdomain, old.custom_domain]) except select unnest(held));
begin
  update app.club_addresses set left_at = now(), owner_id = old.owner_id where address = any (gone);
  delete from app.club_addresses where address = any (gone) and case when held_since > now() - interval '1 day'
    then not app.spend('addresses left by ' || old.id, 3, '1 month') else false end;
  -- Browsers keep who has signed in there, and would show it to whoever gets the domain.
  if to_regclass('auth.email_changes') is not null then
    delete from auth.sessions where host = old.custom_domain and host is distinct from new.custom_domain;
  end if;
  -- One that comes back was the club's all the time.
  insert into app.club_addresses as known (address, clan_id)
    select address, new.id from unnest(held) as address where address is not null
  on conflict (address) do update set clan_id = excluded.clan_id, left_at = null where known.left_at is not null;
  return null;
end $$;
create or replace trigger note_addresses after insert or delete or update of subdomain, custom_domain on clans
  for each row execute function app.note_addresses();

-- Gives a club its address, or takes it away. False when somebody else has it, which may be a hidden club: this limits
-- how many addresses somebody can try.
create or replace function public.set_club_address(p_clan_id uuid, p_subdomain text default null) returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_manager(p_clan_id, 'Адрес клуба меняют владелец и администраторы');
  if not app.spend_share('club addresses tried', 60, '1 hour', together => 5) then
    raise exception 'Слишком много запросов. Подождите несколько минут' using errcode = 'PT429';
  end if;
  begin
    update public.clans set subdomain = p_subdomain where id = p_clan_id;
    if not found then
      raise exception 'Клуб удалён' using errcode = 'PT404';
    end if;
  exception when unique_violation then
    return false;
  end;
  return true;
end $$;
call app.offer_to('authenticated', 'public.set_club_address(uuid, text)');

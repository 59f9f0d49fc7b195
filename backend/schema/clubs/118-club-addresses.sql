-- Links and printed codes go on leading to an address that a club has given up. So it stays the club's for a month: nobody else
-- gets it, and the club, or who owned it, can take it back. Of many that a club tries in a month only the first three do, or
-- one club could hold all good names.

create table if not exists app.left_addresses (
  address text primary key,
  -- It may be gone by now.
  clan_id uuid not null,
  owner_id uuid references auth.users on delete set null,
  left_at timestamptz not null default now()
);
create index if not exists left_addresses_left_at_idx on app.left_addresses (left_at);
create index if not exists left_addresses_owner_id_idx on app.left_addresses (owner_id);

create or replace function app.refuse_left_address() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (
    select from app.left_addresses where address in (new.subdomain, new.custom_domain)
      and left_at > now() - interval '1 month' and clan_id <> new.id and owner_id is distinct from new.owner_id)
  then
    raise unique_violation using message = 'Этот адрес ещё месяц остаётся за клубом, который его оставил';
  end if;
  return new;
end $$;
create or replace trigger refuse_left_address before insert or update of subdomain, custom_domain on clans
  for each row execute function app.refuse_left_address();

create or replace function app.note_left_address() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  held constant text[] := case tg_op when 'UPDATE' then array[new.subdomain, new.custom_domain] end;
begin
  delete from app.left_addresses where address = any (held);
  insert into app.left_addresses (address, clan_id, owner_id)
    select address, old.id, old.owner_id from unnest(array[old.subdomain, old.custom_domain]) as address
    where case when address is null or address = any (held) then false
      else app.spend('addresses left by ' || old.id, 3, '1 month') end
    on conflict (address) do update set clan_id = excluded.clan_id, owner_id = excluded.owner_id, left_at = now();
  return null;
end $$;
create or replace trigger note_left_address after delete or update of subdomain, custom_domain on clans
  for each row execute function app.note_left_address();

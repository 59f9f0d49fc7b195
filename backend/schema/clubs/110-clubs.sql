-- Clubs, which are also the players' families.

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
-- Whether the owner has decided if the club is public. Until then it is hidden, and he is asked.
alter table clans add column if not exists has_chosen_visibility boolean not null default false;
-- What the platform's administrator has hidden only he shows again. Its people did nothing: they are seen, and their results count.
alter table clans add column if not exists is_barred boolean not null default false;
create index if not exists clans_don_player_id_idx on clans (don_player_id);
create index if not exists clans_owner_id_idx on clans (owner_id);

-- Whom a club has noted stays somebody of that club when it is gone.
alter table players drop constraint if exists players_clan_id_fkey;

call app.keep_updated_at('clans');

-- The owner's account follows the club's head.
create or replace function app.link_club_owner() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.owner_id := coalesce((select user_id from public.players where id = new.don_player_id), new.owner_id);
  return new;
end $$;
create or replace trigger link_owner before insert or update of don_player_id on clans
  for each row execute function app.link_club_owner();

-- Nobody could take his place. Screens lead to the club that is named first.
create or replace function app.insist_on_no_club(people uuid[]) returns void
language plpgsql stable as $$
declare
  head record;
begin
  select player.name, string_agg(format('«%s»', clans.name), ', ' order by clans.name) as clubs,
      (array_agg(clans.id order by clans.name))[1] as first into head
    from public.clans join public.players as player on player.id = don_player_id
    where don_player_id = any (people) group by player.id order by player.name limit 1;
  if found then
    raise exception '% возглавляет клуб %: сначала удалите клуб', head.name, head.clubs using errcode = '42501',
      detail = jsonb_build_object('headed_club', head.first);
  end if;
end $$;
create or replace function app.keep_head() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.insist_on_no_club(array[old.id]);
  return old;
end $$;
create or replace trigger a_keep_head before delete on players
  for each row execute function app.keep_head();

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

-- How a club's name looks: without punctuation and accents, and with letters of one alphabet in each word. Such as «Полночь»
-- with a Latin o, or a Greek one.
create or replace function app.look_of_name(name text) returns text
language sql immutable as $$
  select string_agg(case
      when word !~ '[a-z]' or word !~ '[а-я]' then word
      -- No Cyrillic letter looks like these.
      when word ~ '[dfgijlnqrsuvwz]' then translate(word, 'авсекмнортух', 'abcekmhoptyx')
      else translate(word, 'abcekmhoptyx', 'авсекмнортух') end, '' order by place)
  from regexp_split_to_table(
    translate(app.name_key(regexp_replace(normalize(name, nfkc), '[\u0300-\u036f]', '', 'g')), 'αβεηικμνορτυχ', 'авенiкмnортух'),
    '[[:punct:][:space:]]+') with ordinality as words (word, place)
$$;

-- And how it may be taken at a glance: Latin letters can write a whole Cyrillic word, such as KOPOHA. Short words are others by
-- chance, as TOP is beside «Тор», so there capitals are told from small letters.
create or replace function app.looks_of_name(name text) returns text[]
-- Written so, what it calls stays as long as the index needs it, also where an earlier version comes back.
language sql immutable begin atomic
  select array[app.look_of_name(name), string_agg(case when length(word) > 4 then lower(seen) else seen end, '' order by place)]
  from regexp_split_to_table(normalize(name, nfkc), '[[:punct:][:space:]]+') with ordinality as words (word, place)
  cross join lateral (select case when word ~ '[^ABCEHKMOPTXYaceopxy]' then word
    else translate(word, 'ABCEHKMOPTXYaceopxy', 'АВСЕНКМОРТХУасеорху') end) as glyphs (seen);
end;
-- Made anew, as the function may have changed.
drop index if exists clans_looks_idx;
create index clans_looks_idx on clans using gin (app.looks_of_name(name));

-- Whether an administrator decides here about a club that isn't his own.
create or replace function app.is_for_platform(club public.clans) returns boolean
language sql stable as $$
  select app.is_admin() and auth.uid() <> coalesce(club.owner_id, '00000000-0000-0000-0000-000000000000')
$$;

-- Clubs whose names look alike would be taken for one. Those that have such names already keep them.
create or replace function app.keep_club_name_apart() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  looks constant text[] := app.looks_of_name(new.name);
begin
  if looks <> app.looks_of_name(app.clean_name(coalesce(old.name, '')))
    and exists (select from public.clans where id <> new.id and app.looks_of_name(name) && looks)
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
  if app.is_for_platform(old) then
    new.is_barred := not new.is_public;
  elsif new.is_public and old.is_barred and not app.is_service() then
    perform app.refuse('Клуб скрыл администратор платформы, и показать его снова может только он');
  end if;
  new.has_chosen_visibility := true;
  return new;
end $$;
create or replace trigger note_visibility before update of is_public on clans
  for each row execute function app.note_visibility();

call app.reset_access('clans');

grant select on clans to anon, authenticated;
grant insert (name, description, don_player_id, emblem_id, seal_id, logo_url, primary_color,
              secondary_color, is_public)
  on clans to authenticated;
grant update (name, description, emblem_id, seal_id, logo_url, primary_color, secondary_color, is_public,
              mini_app_url, mini_app_enabled, auto_post_registrations, auto_post_results,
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

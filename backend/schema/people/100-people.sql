-- Players, accounts' profiles and platform roles.
--
-- A player's contacts are for himself, the staff of his clubs and administrators, but column
-- grants can't differ by row. So nobody may select `email`, `phone`, `telegram` and
-- `telegram_username` here (name the public columns, also after `insert ... returning`); the view
-- `player_contacts` gives them to those entitled. Ratings and totals follow from results, which only
-- procedures write.

create table if not exists players (
  id uuid primary key default gen_random_uuid(),
  name text not null,
  email text,
  phone text,
  telegram text,
  telegram_username text,
  avatar_url text,
  elo_rating integer not null default 100,
  games_played integer not null default 0 check (games_played >= 0),
  wins integer not null default 0 check (wins >= 0),
  manual_rank text,
  user_id uuid references auth.users on delete set null,
  auth_id uuid unique references auth.users on delete set null,
  -- Somebody without an account belongs to the club that has noted him, also when it is gone, or else to the platform. Other
  -- clubs that write his name note a person of their own. Whoever has an account belongs to nobody.
  clan_id uuid,
  -- Marks test players of live tournaments ('test'), and bots of online tournaments and cash tables; people have none.
  bot_kind text,
  created_by uuid default auth.uid() references auth.users on delete set null,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);
alter table players drop constraint if exists players_bot_kind_check;
alter table players add constraint players_bot_kind_check check (bot_kind in ('test', 'online', 'cash'));
-- Stands where somebody was before he was deleted. No person either: he has a bot's mark, which earlier versions know.
alter table players add column if not exists is_gone boolean not null default false;
create index if not exists players_bots_idx on players (id) where bot_kind is not null;
create index if not exists players_user_id_idx on players (user_id);
create index if not exists players_clan_id_idx on players (clan_id);
create index if not exists players_created_by_idx on players (created_by);
create index if not exists players_elo_rating_idx on players (elo_rating desc);
create index if not exists players_created_at_idx on players (created_at);
-- How names are compared: «2. Артём  Ёлкин» from a numbered list equals «артем елкин».
create or replace function app.name_key(name text) returns text
language sql immutable parallel safe as $$
  select btrim(regexp_replace(
    replace(regexp_replace(lower(name), '^\s*\d+\s*[.)]', ''), 'ё', 'е'), '\s+', ' ', 'g'))
$$;
-- The same for names whose words stand in another order: «Ёлкин Артём» is «Артём Ёлкин». Latin letters can write all of «Вера», so
-- nobody is told from somebody else by these.
create or replace function app.words_key(name_key text) returns text
language plpgsql immutable parallel safe as $$
declare
  looks constant text := translate(name_key, 'abcehkmoptxy', 'авсенкмортху');
begin
  return case when strpos(looks, ' ') = 0 then looks else (
    select string_agg(word, ' ' order by word collate "C") from string_to_table(looks, ' ') as word) end;
end $$;
-- The words of a search, for `like all`: whatever has them, in any order, has all of these.
create or replace function app.patterns_of(sought text) returns text[]
language sql immutable parallel safe as $$
  select array(
    select '%' || regexp_replace(word, '([\\%_])', '\\\1', 'g') || '%' from string_to_table(app.name_key(sought), ' ') as word)
$$;
alter table players add column if not exists name_key text generated always as (app.name_key(name)) stored;
-- Who tells about somebody: the club that has noted him, or nobody else where he has an account. It stands behind each name and
-- contact, so that what one club has noted is found among that of all others.
create or replace function app.teller(club uuid default null) returns uuid
language sql immutable parallel safe as $$
  select coalesce(club, '00000000-0000-0000-0000-000000000000')
$$;
create index if not exists players_known_as_idx on players (app.words_key(name_key), app.teller(clan_id));
create index if not exists players_mailed_idx on players (lower(email), app.teller(clan_id));
create index if not exists players_on_telegram_idx on players (lower(telegram_username), app.teller(clan_id));
-- Digits are a Telegram account, which signs in as one player; other texts are typed contacts. Several clubs may have typed it.
create index if not exists players_by_telegram_idx on players (telegram, app.teller(clan_id));
create unique index if not exists players_own_telegram_key on players (telegram)
  where telegram ~ '^[0-9]+$' and user_id is not null;

-- Numbers were typed in many forms; the last ten digits tell whose they are.
create or replace function app.phone_key(phone text) returns text
language sql immutable parallel safe as $$
  select right(regexp_replace(phone, '\D', '', 'g'), 10)
$$;
create index if not exists players_phoned_idx on players (app.phone_key(phone), app.teller(clan_id));
drop index if exists players_called_idx, players_named_idx, players_name_idx, players_name_key_idx, players_names_idx, players_email_idx, players_telegram_username_idx,
  players_telegram_key, players_telegram_idx, players_telegram_number_idx, players_phone_idx, players_phone_key_idx;

create table if not exists profiles (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null unique references auth.users on delete cascade,
  email text,
  full_name text,
  avatar_url text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

-- Since when the account has this address.
alter table profiles add column if not exists email_since timestamptz;
update profiles set email_since = created_at where email_since is null;
alter table profiles alter email_since set default now(), alter email_since set not null;

-- Players of whom he has said that he isn't they, though clubs know them by his contacts.
alter table profiles add column if not exists somebody_else uuid[] not null default '{}';

create table if not exists user_roles (
  user_id uuid primary key references auth.users on delete cascade,
  role text not null default 'user' check (role in ('admin', 'editor', 'user')),
  created_at timestamptz not null default now()
);

call app.keep_updated_at('players', 'profiles');
call app.publish_changes('players');

-- `user_id` and `auth_id` both name a person's account. Bots carry only `user_id`: their maker has
-- many of them, and stays the one player behind his `auth_id`.
create or replace function app.link_player_account() returns trigger
language plpgsql as $$
begin
  if new.bot_kind is not null then
    new.auth_id := null;
  elsif tg_op = 'INSERT' or new.user_id is distinct from old.user_id then
    new.user_id := coalesce(new.user_id, case when tg_op = 'INSERT' then new.auth_id end);
    new.auth_id := new.user_id;
  else
    new.user_id := new.auth_id;
  end if;
  if new.user_id is not null then
    new.clan_id := null;
  end if;
  return new;
end $$;
create or replace trigger link_account before insert or update of user_id, auth_id, bot_kind on players
  for each row execute function app.link_player_account();

-- Every account has a profile, whichever way it came to be.
create or replace function app.keep_profile() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.profiles as profile (user_id, email, full_name, avatar_url)
  values (
    new.id,
    new.email,
    app.clean_name(coalesce(new.raw_user_meta_data ->> 'full_name', new.raw_user_meta_data ->> 'display_name')),
    new.raw_user_meta_data ->> 'avatar_url'
  )
  on conflict (user_id) do update set email = excluded.email,
    email_since = case when profile.email is distinct from excluded.email then now() else profile.email_since end;
  return new;
end $$;
create or replace trigger keep_profile after insert or update of email on auth.users
  for each row execute function app.keep_profile();
insert into profiles (user_id, email) select id, email from auth.users on conflict do nothing;

-- Only the backend and administrators link players to accounts. Clubs recognise people by their contacts, so a player with an
-- account has only contacts that he has proven: he can't type others in their place.
create or replace function app.guard_player() returns trigger
language plpgsql as $$
begin
  if app.writes_directly() and not app.is_admin() and
    (new.user_id, new.auth_id, new.bot_kind, new.email, new.phone, new.telegram, new.telegram_username)
    is distinct from
    (old.user_id, old.auth_id, old.bot_kind, old.email, old.phone, old.telegram, old.telegram_username)
  then
    perform app.refuse('Недостаточно прав, чтобы изменить эти данные игрока');
  end if;
  return new;
end $$;
create or replace trigger guard before update on players
  for each row execute function app.guard_player();

call app.reset_access('players', 'profiles', 'user_roles');

grant select (id, name, avatar_url, elo_rating, games_played, wins, manual_rank, bot_kind, is_gone, created_at, updated_at)
  on players to anon, authenticated;
grant select (user_id, auth_id) on players to authenticated;
grant insert (name, email, phone, telegram, telegram_username, avatar_url, elo_rating, games_played, wins,
              manual_rank, user_id, auth_id, bot_kind)
  on players to authenticated;
grant update (name, email, phone, telegram, telegram_username, avatar_url, user_id, auth_id, bot_kind,
              updated_at)
  on players to authenticated;

-- Who reads them stands in `203-hidden-people.sql`.
create policy "an account inserts its own player, staff those without account" on players
  for insert to authenticated with check (
    (select app.is_admin())
    or bot_kind is null and manual_rank is null and elo_rating = 100 and games_played = 0 and wins = 0
      and (user_id = (select auth.uid()) and num_nonnulls(phone, telegram, telegram_username) = 0
          and coalesce(email = (select auth.jwt() ->> 'email'), true)
        or user_id is null and exists (select app.my_staff_clubs())));
-- Staff of a club can't update players: name and picture are shown in all clubs, and contacts decide whose player it is.
create policy "the player and administrators update" on players
  for update to authenticated using ((select app.is_admin()) or user_id = (select auth.uid()));

grant select on profiles, user_roles to authenticated;
create policy "own profile, or any for administrators" on profiles for select to authenticated
  using (user_id = (select auth.uid()) or (select app.is_admin()));
create policy "own role, or any for administrators" on user_roles for select to authenticated
  using (user_id = (select auth.uid()) or (select app.is_admin()));

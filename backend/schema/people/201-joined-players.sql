-- Two players who turn out to be one person: everything that one of them has and is becomes the other's. Each subject hands
-- over what is its own, in files whose names end with `handed-over`; `joined-players.test.ts` names what none of them does.

set local check_function_bodies = off;

-- Gives `kept` the rows of a table that has one row for each player and `owner`, such as a club. Where both have one, his own
-- stays.
create or replace function app.hand_over_rows(place regclass, owner text, kept uuid, gone uuid) returns void
language plpgsql as $$
begin
  execute format('delete from %1$s where player_id = $2 and %2$I in (select %2$I from %1$s where player_id = $1)', place, owner)
    using kept, gone;
  execute format('update %1$s set player_id = $1 where player_id = $2', place) using kept, gone;
end $$;

-- All that `gone` has and is becomes that of `kept`. The caller has locked both.
create or replace function app.hand_over(kept uuid, gone uuid) returns void
language plpgsql as $$
declare
  people constant uuid[] := array[kept, gone];
begin
  -- A role ends with the membership, so it goes first.
  perform app.hand_over_roles(kept, gone);
  perform app.hand_over_memberships(kept, gone);
  perform app.hand_over_contacts(kept, gone);
  perform app.hand_over_evenings(kept, gone);
  perform app.hand_over_results(kept, gone);
  perform app.hand_over_online_play(kept, gone);
  perform app.hand_over_possessions(kept, gone);
  update public.push_subscriptions set player_id = kept where player_id = gone;
  perform app.recount_players(people);
  -- Whom a club has taken out has results there, and no rating.
  perform app.recount_club_players(clan_id, array_agg(player_id)) from public.club_ratings
    where player_id = any (people) group by clan_id;
  perform app.hide_people(people);
end $$;

-- Why two players are not one person, or can't become one yet, and how that goes away; null where nothing is in the way.
create or replace function app.bars_joining(kept uuid, gone uuid) returns text
language sql stable as $$
  select coalesce(app.bars_joining_in_play(kept, gone), app.bars_joining_by_results(kept, gone),
    app.bars_joining_online(kept, gone))
$$;

-- Whether nobody has chosen this name: he has none, or still that which Telegram told when he came.
create or replace function app.has_given_name(player public.players) returns boolean
language sql stable as $$
  select player.name = 'Игрок' or exists (
    select from auth.users where id = player.user_id and app.way_by(email) = 'telegram' and player.name in (
      btrim(raw_user_meta_data ->> 'telegram_first_name'), raw_user_meta_data ->> 'telegram_username',
      'Player_' || (raw_user_meta_data ->> 'telegram_id')))
$$;

-- Makes one player of two. `kept` keeps the name and the picture that he chose. `gone` is somebody whom clubs have noted, or
-- the player of `account`; where that has changed meanwhile, nothing happens.
create or replace function app.join_players(kept uuid, gone uuid, account uuid default null) returns void
language plpgsql as $$
declare
  other public.players;
  obstacle text;
  left_behind text;
begin
  -- The locks wait for anybody who is just entering one of them somewhere.
  perform app.hold_whole(array[kept, gone]);
  perform from public.players where id in (kept, gone) order by id for update;
  select * into other from public.players where id = gone;
  if other.id is null or other.user_id is distinct from account then
    return;
  end if;
  obstacle := app.bars_joining(kept, gone);
  if obstacle is not null then
    raise exception '%', obstacle using errcode = 'PT409';
  end if;

  if account is null then
    perform app.release_contacts(other);
  else
    perform app.keep_club_names(other);
    update public.players set avatar_url = other.avatar_url where id = kept and avatar_url is null;
  end if;
  -- Who has chosen no name goes on under the other one, such as that by which his club calls him, without its remarks. What Telegram
  -- tells gives way to a whole name alone: clubs note nicknames and worse, and what a hidden club calls him is for itself.
  update public.players set name = coalesce(nullif(btrim(regexp_replace(other.name, '\s*\([^)]*\)', '', 'g')), ''), other.name)
    where id = kept and app.has_given_name(players) and (account is not null or app.words_of_name(players.name) = '{}'
      or other.hidden_in is null and app.may_be_one_name(players.name, other.name));
  perform app.hand_over(kept, gone);
  left_behind := app.reference_to(gone);
  if left_behind is not null then
    raise exception 'Nothing hands over %', left_behind;
  end if;
  update app.former_ids set player_id = kept where player_id = gone;
  delete from public.players where id = gone;
  update app.former_ids set player_id = kept where id = gone;
end $$;

-- Where tables name a player, apart from the ids that he had.
create or replace function app.links_to_players() returns table (place regclass, attname name)
language sql stable as $$
  select conrelid::regclass, attname from pg_constraint join pg_attribute on attrelid = conrelid and attnum = conkey[1]
  where confrelid = 'public.players'::regclass and contype = 'f' and conrelid <> 'app.former_ids'::regclass
$$;

-- A table that still names a player.
create or replace function app.reference_to(player uuid) returns text
language plpgsql stable as $$
declare
  link record;
  is_named boolean;
begin
  for link in select * from app.links_to_players() loop
    execute format('select exists (select from %s where %I = $1)', link.place, link.attname) into is_named using player;
    if is_named then
      return link.place;
    end if;
  end loop;
  return null;
end $$;

-- Those of them whom no table names any more.
create or replace function app.named_nowhere(people uuid[]) returns uuid[]
language plpgsql stable as $$
declare
  link record;
begin
  for link in select * from app.links_to_players() loop
    exit when people = '{}';
    execute format('select array(select one from unnest($1) as one where not exists (select from %s where %I = one))',
      link.place, link.attname) into people using people;
  end loop;
  return people;
end $$;

-- Who was joined to another player goes on as that one: changes that wait on a device, undoing, links and messages may still
-- name him by his former id.
alter table app.former_ids add column if not exists player_id uuid references public.players on delete set null;
create index if not exists former_ids_player_id_idx on app.former_ids (player_id);

create or replace function public.get_present_player(p_player_id uuid) returns uuid
language sql stable security definer set search_path = '' as $$
  select player_id from app.former_ids where id = p_player_id
$$;
call app.offer_to('anon', 'public.get_present_player(uuid)');

-- Whom several clubs shared in earlier versions, by the id that now is another club's.
create table if not exists app.shared_ids (
  id uuid,
  clan_id uuid,
  player_id uuid not null default gen_random_uuid(),
  parted_at timestamptz not null default now(),
  primary key (id, clan_id)
);
create index if not exists shared_ids_player_id_idx on app.shared_ids (player_id);

-- `place` is a tournament or a club.
create or replace function app.present_player(player uuid, place uuid default null) returns uuid
language plpgsql stable security definer set search_path = '' as $$
declare
  own constant uuid := coalesce((
    select player_id from app.shared_ids where id = player
      and clan_id in (place, (select clan_id from public.tournaments where tournaments.id = place))), player);
begin
  return coalesce(public.get_present_player(own), own);
end $$;

create or replace function app.present_player(people uuid[], place uuid default null) returns uuid[]
language sql stable as $$
  select case when people is not null then array(
    select app.present_player(player, place) from unnest(people) with ordinality as listed (player, nth) order by nth) end
$$;

-- The same wherever a document names one. Whatever else it names, such as an entry, may have the id of a former player, since
-- clubs choose those of people whom they note.
create or replace function app.present_player(document jsonb, place uuid default null) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  name constant text := '("\w*(?:player|knocker)\w*": ")';
  words text := document;
  former record;
begin
  for former in
    select * from (
      select distinct named[2]::uuid as id
      from regexp_matches(words, name || '([0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12})"', 'g') as named
    ) as named cross join lateral (select app.present_player(id, place) as now) as present where id <> now
  loop
    words := regexp_replace(words, name || former.id, '\1' || former.now, 'g');
  end loop;
  return words;
end $$;

-- The same in rows that clients write themselves. Triggers run by their names: whoever asks whose player he is has to come later.
create or replace function app.name_present_player() returns trigger
language plpgsql as $$
begin
  new.player_id := app.present_player(new.player_id, (to_jsonb(new) ->> tg_argv[0])::uuid);
  return new;
end $$;
do $$
declare
  rows record;
begin
  for rows in
    select * from (values ('clan_members', 'clan_id'), ('clan_invitations', 'clan_id'), ('club_staff', 'clan_id'),
      ('tournament_registrations', 'tournament_id'), ('tournament_queue', 'tournament_id'),
      ('tournament_bounty_targets', 'tournament_id')) as written (name, place)
  loop
    execute format('create trigger a_find_present_player before insert on %s
      for each row execute function app.name_present_player(%L)', rows.name, rows.place);
  end loop;
end $$;

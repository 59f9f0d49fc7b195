-- Two players who turn out to be one person: everything that one of them has and is becomes the other's. Each subject hands
-- over what is its own, in files whose names end with `handed-over`; `joined-players.test.ts` names what none of them does.

set local check_function_bodies = off;

-- Gives `kept` the rows of a table that has one row for each player and `owner`, such as a club: all of them or those of one
-- owner. Where both have one, his own stays.
create or replace function app.hand_over_rows(place regclass, owner text, kept uuid, gone uuid, only_of uuid default null)
returns void
language plpgsql as $$
begin
  execute format('delete from %1$s where player_id = $2 and ($3 is null or %2$I = $3)
    and %2$I in (select %2$I from %1$s where player_id = $1)', place, owner) using kept, gone, only_of;
  execute format('update %1$s set player_id = $1 where player_id = $2 and ($3 is null or %2$I = $3)', place, owner)
    using kept, gone, only_of;
end $$;

-- All that `gone` has and is becomes that of `kept` or, with `club`, what belongs to that club. The caller has locked both.
create or replace function app.hand_over(kept uuid, gone uuid, club uuid default null) returns void
language plpgsql as $$
declare
  people constant uuid[] := array[kept, gone];
begin
  -- A role ends with the membership, so it goes first.
  perform app.hand_over_roles(kept, gone, club);
  perform app.hand_over_memberships(kept, gone, club);
  perform app.hand_over_contacts(kept, gone, club);
  perform app.hand_over_evenings(kept, gone, club);
  perform app.hand_over_results(kept, gone, club);
  if club is null then
    perform app.hand_over_online_play(kept, gone);
    perform app.hand_over_possessions(kept, gone);
    update public.push_subscriptions set player_id = kept where player_id = gone;
  end if;
  perform app.recount_players(people);
  perform app.recount_club_players(clan_id, array_agg(player_id)) from (
      select clan_id, player_id from public.club_ratings where player_id = any (people)
      union select clan_id, player_id from public.game_results where player_id = any (people)
    ) as rated where clan_id in (select id from public.clans) group by clan_id;
  perform app.hide_people(people);
end $$;

-- Why two players are not one person, or can't become one yet, and how that goes away; null where nothing is in the way.
create or replace function app.bars_joining(kept uuid, gone uuid) returns text
language sql stable as $$
  select coalesce(app.bars_joining_in_play(kept, gone), app.bars_joining_by_results(kept, gone),
    app.bars_joining_online(kept, gone))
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
    update public.players set avatar_url = other.avatar_url where id = kept and avatar_url is null;
  end if;
  perform app.hand_over(kept, gone);
  left_behind := app.reference_to(gone);
  if left_behind is not null then
    raise exception 'Nothing hands over %', left_behind;
  end if;
  update app.former_ids set player_id = kept where player_id = gone;
  delete from public.players where id = gone;
  update app.former_ids set player_id = kept where id = gone;
end $$;

-- A table that still names a player.
create or replace function app.reference_to(player uuid) returns text
language plpgsql stable as $$
declare
  link record;
  is_named boolean;
begin
  for link in
    select conrelid::regclass as place, attname from pg_constraint
      join pg_attribute on attrelid = conrelid and attnum = conkey[1]
    where confrelid = 'public.players'::regclass and contype = 'f' and conrelid <> 'app.former_ids'::regclass
  loop
    execute format('select exists (select from %s where %I = $1)', link.place, link.attname) into is_named using player;
    if is_named then
      return link.place;
    end if;
  end loop;
  return null;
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

create or replace function app.present_player(player uuid) returns uuid
language plpgsql stable strict security definer set search_path = '' as $$
begin
  return coalesce(public.get_present_player(player), player);
end $$;

create or replace function app.present_player(people uuid[]) returns uuid[]
language sql stable strict as $$
  select array(select app.present_player(player) from unnest(people) with ordinality as listed (player, nth) order by nth)
$$;

-- The same wherever a document names one. Whatever else it names, such as an entry, may have the id of a former player, since
-- clubs choose those of people whom they note.
create or replace function app.present_player(document jsonb) returns jsonb
language plpgsql stable strict security definer set search_path = '' as $$
declare
  name constant text := '("\w*(?:player|knocker)\w*": ")';
  words text := document;
  former app.former_ids;
begin
  for former in
    select * from app.former_ids where player_id is not null and id in (
      select named[2]::uuid from regexp_matches(words, name || '([0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12})"', 'g') as named)
  loop
    words := regexp_replace(words, name || former.id, '\1' || former.player_id, 'g');
  end loop;
  return words;
end $$;

-- The same in rows that clients write themselves.
create or replace function app.name_present_player() returns trigger
language plpgsql as $$
begin
  new.player_id := app.present_player(new.player_id);
  return new;
end $$;
do $$
declare
  place regclass;
begin
  foreach place in array array['clan_members', 'clan_invitations', 'club_staff', 'tournament_registrations',
    'tournament_queue', 'tournament_bounty_targets']
  loop
    execute format('create trigger a_name_present_player before insert on %s
      for each row execute function app.name_present_player()', place);
  end loop;
end $$;

-- By which names a club knows somebody, whatever he calls himself now: as it wrote him down, and as he was called on its evenings.

set local check_function_bodies = off;

create table if not exists app.club_names (
  clan_id uuid not null references public.clans on delete cascade,
  player_id uuid not null references public.players on delete cascade,
  name text not null,
  words text generated always as (app.words_key(app.name_key(name))) stored,
  kept_at timestamptz not null default now(),
  primary key (clan_id, words, player_id)
);
create index if not exists club_names_player_id_idx on app.club_names (player_id);
-- What its desk has typed for him, such as «Ким С.»: it isn't asked again whom it means.
alter table app.club_names add column if not exists is_typed boolean not null default false;

-- Before he gets another name, or turns out to be another player, the clubs that know this one keep it. Somebody with an account
-- calls himself what he likes. So it counts where a club has entered him or he has played since it knew another name of his:
-- nobody gathers the names of others without sitting down under each.
create or replace function app.keep_club_names(person public.players) returns void
language sql as $$
  insert into app.club_names as known (clan_id, player_id, name)
    select clan_id, person.id, person.name from (
      select person.clan_id, 'infinity'::timestamptz as seen_at
      union all
      select clan_id, case when person.user_id is null then 'infinity' else joined_at end from public.clan_members
        where player_id = person.id and (person.user_id is null or not is_own)
      union all
      select clan_id, created_at from public.game_results where player_id = person.id
      union all
      select clan_id, entry.created_at
        from public.tournament_registrations as entry join public.tournaments on tournaments.id = tournament_id
        where player_id = person.id and entry.status <> 'registered'
    ) as seen join public.clans on clans.id = clan_id
    where person.name <> 'Игрок' and seen_at > coalesce((
      select max(kept_at) from app.club_names as earlier
      where (earlier.clan_id, earlier.player_id) = (seen.clan_id, person.id) and not is_typed), '-infinity')
    group by clan_id
  on conflict (clan_id, words, player_id) do update
    set name = excluded.name, kept_at = excluded.kept_at, is_typed = false
$$;

create or replace function app.keep_former_name() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.keep_club_names(old);
  return null;
end $$;
create or replace trigger keep_former_name after update of name on players
  for each row when (old.user_id is not null and old.bot_kind is null and old.name <> new.name)
  execute function app.keep_former_name();

-- Whom a club knows by these words.
create or replace function app.people_called(club uuid, words text) returns setof uuid
language sql stable rows 1 as $$
  select player_id from app.club_names where clan_id = club and club_names.words = people_called.words
$$;

-- By which name the club knows him where he calls himself another one: that with the words which are sought, else the latest.
create or replace function app.club_name(club uuid, player uuid, own_key text, sought text[] default '{}') returns text
language sql stable as $$
  select name from app.club_names
  where clan_id = club and player_id = player and words <> app.words_key(own_key) and not is_typed
  order by app.name_key(name) like all (sought) desc, kept_at desc limit 1
$$;

-- Somebody has said whom he means by a name that might be this one's.
create or replace function app.keep_typed_name(club uuid, player uuid, typed text, typed_at timestamptz default now()) returns void
language sql as $$
  insert into app.club_names (clan_id, player_id, name, kept_at, is_typed)
    select club, player, left(typed, 100), typed_at, true from app.people_like(club, left(typed, 100)) where player_id = player and not is_same
  on conflict do nothing
$$;

-- Earlier versions kept no such name. Where somebody still has an account under the whole name that a club has noted apart from him,
-- and plays there, its desk is asked from now on which of them it means.
do $$ begin
  if app.is_to_repair('names in clubs') then
    insert into app.club_names (clan_id, player_id, name)
      select distinct on (noted.clan_id, own.id) noted.clan_id, own.id, noted.name
      from profiles as account join players as own on own.auth_id = account.user_id
        join players as noted on app.words_key(noted.name_key) = app.words_key(app.name_key(account.full_name))
      where noted.user_id is null and noted.bot_kind is null and strpos(noted.name_key, ' ') > 0
        and app.words_key(own.name_key) <> app.words_key(noted.name_key)
        and noted.clan_id in (select clan_id from game_results where player_id = own.id) and noted.clan_id in (select id from clans)
    on conflict do nothing;
  end if;
end $$;

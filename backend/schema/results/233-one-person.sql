-- Who is one person over all clubs. Each club has a record of its own for somebody without an account, so records of one name
-- are one person, unless the clubs that have noted them tell them apart: by different contacts, or by noting several of that
-- name. Whom they shared in earlier versions stays one person. A name that dozens of clubs have noted is nobody's. Whoever has an
-- account stands alone, and so do the people of hidden clubs.

set local check_function_bodies = off;

-- Of each such record who he is: the one that was noted first. A name means whoever was noted with it first, and those whose
-- contacts differ from his are others. So nothing that a club notes later parts the records of other clubs.
create or replace function app.people_named(names text[]) returns table (player_id uuid, name text, person uuid)
language sql stable set search_path = '' as $$
  with keys as materialized (
    select distinct 'name' as kind, app.words_key(app.name_key(named)) as sign from unnest(names) as named
  ), alike as materialized (
    select player_id as id from app.noted_alike(array(select kind from keys), array(select sign from keys))
    union all
    select id from keys join public.players on app.words_key(name_key) = sign and app.teller(clan_id) = app.teller()
  ), noted as (
    select player, count(*) over (partition by player.name) as namesakes
    from alike join public.players as player using (id)
    where player.name = any (names) and user_id is null and bot_kind is null and hidden_in is null
  ), known as (
    select (player).id, (player).name, (player).clan_id, (player).created_at, coalesce(shared.id, (player).id) as origin,
      contacts.email, app.phone_key(contacts.phone) as phone, contacts.telegram, contacts.telegram_username as username
    from noted left join public.club_contacts as card
        on (card.player_id, card.clan_id) = ((player).id, (player).clan_id)
      left join app.shared_ids as shared on shared.player_id = (player).id
      cross join lateral app.read_contacts(to_jsonb(player) || jsonb_strip_nulls(coalesce(to_jsonb(card), '{}'))) as contacts
    where namesakes > 1
  ), told as (
    select id, name, clan_id, created_at, origin, case when (
        email = first_value(email) over (partition by name order by email is null, created_at, id)
        or phone = first_value(phone) over (partition by name order by phone is null, created_at, id)
        or telegram = first_value(telegram) over (partition by name order by telegram is null, created_at, id)
        or username = first_value(username) over (partition by name order by username is null, created_at, id)
      ) is not true then coalesce(phone, telegram, username, email) end as own_contact
    from known
  ), placed as (
    select id, name, clan_id, created_at, origin,
      first_value(own_contact) over (partition by name, origin order by created_at, id) as own_contact
    from told
  ), counted as (
    select *, count(*) over (partition by name, own_contact, clan_id) as in_club from placed
  ), parted as (
    select *, max(in_club) over (partition by name, origin) > 1 as has_namesakes from counted
  )
  select id, name, first_value(id) over (
    partition by name, own_contact, case when has_namesakes then origin end order by created_at, id) from parted
$$;

create or replace function app.records_of_person(p_player_id uuid) returns setof uuid
language sql stable strict security definer rows 2 set search_path = '' as $$
  with named as materialized (
    select * from app.people_named(array(select name from public.players where id = p_player_id and user_id is null))
  )
  select p_player_id
  union select player_id from named where person = (select person from named where player_id = p_player_id)
$$;
grant execute on function app.records_of_person(uuid) to anon, authenticated;

-- Whose results are a player's: over all clubs those of all his records, in a club his own.
create or replace function app.records_of(player uuid, club uuid default null) returns setof uuid
language sql stable rows 2 as $$
  select app.records_of_person(player) where club is null union all select player where club is not null
$$;

-- Rankings ask for thousands of people, so this is kept for all names that several records have.
create table if not exists app.same_people (
  player_id uuid primary key,
  name text not null,
  person uuid not null
);
grant select on app.same_people to anon, authenticated;
create index if not exists same_people_name_idx on app.same_people (name);
create index if not exists same_people_person_idx on app.same_people (person);
-- Names about which something has changed since. Each change adds rows, so that no transaction waits for another.
create table if not exists app.changed_names (name text not null);

create or replace function app.note_changed_name() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.changed_names select distinct name from (values (old.name), (new.name)) as changed (name) where name is not null;
  return null;
end $$;
create or replace trigger note_new_name after insert or delete on public.players
  for each row execute function app.note_changed_name();
create or replace trigger note_changed_name
  after update of name, clan_id, user_id, auth_id, bot_kind, hidden_in, email, phone, telegram, telegram_username on public.players
  for each row execute function app.note_changed_name();

create or replace function app.note_changed_card() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.changed_names select name from public.players where id = coalesce(new.player_id, old.player_id);
  return null;
end $$;
create or replace trigger note_changed_name after insert or update or delete on public.club_contacts
  for each row execute function app.note_changed_card();

-- Whoever comes while another reader counts waits, and then finds it done. Where that is only a part, as after an update, he goes on:
-- a queue of readers would wait for seconds.
create or replace function app.takes_turn(what text, is_long boolean) returns boolean
language plpgsql as $$
begin
  if not pg_try_advisory_xact_lock(hashtext(what)) then
    if is_long then
      return false;
    end if;
    perform pg_advisory_xact_lock(hashtext(what));
  end if;
  return true;
end $$;

-- All of them, or some of so many changes.
create or replace function app.settle_names(most integer default null) returns void
language plpgsql security definer set search_path = '' as $$
declare
  names text[];
begin
  if not exists (select from app.changed_names) then
    return;
  end if;
  if not app.takes_turn('app.same_people', (select count(*) from (select from app.changed_names limit most + 1) as waiting) > most) then
    return;
  end if;
  names := array(select distinct changed.name from (select name from app.changed_names limit most) as changed);
  delete from app.changed_names where name = any (names);
  with parted as (delete from app.same_people where name = any (names) returning player_id)
    insert into app.changed_people select player_id from parted;
  with joined as (
    insert into app.same_people (player_id, name, person)
      select player_id, name, person from (
        select *, count(*) over (partition by person) as records from app.people_named(names)
      ) as known where records > 1 returning player_id
  )
  insert into app.changed_people select player_id from joined;
end $$;

-- Whoever is deleted is gone, with his account, his contacts and his pictures. The evenings of others stay as they were: where he
-- has played, somebody stands in his place who is nobody.

set local check_function_bodies = off;

create or replace function app.name_of_gone() returns text
language sql immutable as $$
  select 'Удалённый игрок'
$$;

-- Nobody new comes in under a deleted player's id, such as from a list that was open. His own evenings go on with it.
create or replace function app.refuse_gone() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from public.players where id = new.player_id and is_gone)
    and not coalesce(app.has_entered((to_jsonb(new) ->> 'tournament_id')::uuid, new.player_id), false)
  then
    raise exception 'Этот игрок удалён. Найдите его по имени или добавьте заново';
  end if;
  return new;
end $$;
do $$
declare
  place text;
begin
  foreach place in array array['clan_members', 'clan_invitations', 'club_staff', 'tournament_registrations', 'tournament_queue'] loop
    execute format('create or replace trigger a_refuse_gone before insert on %I
      for each row execute function app.refuse_gone()', place);
  end loop;
end $$;

-- Hands name who has won them, as their game server tells it.
create or replace function app.unname_wins(player uuid) returns void
language sql as $$
  update public.poker_hands as hand set winners = (
      select jsonb_agg(case when strpos(winner::text, player::text) > 0
        then winner - '{playerName,player_name,name}'::text[] else winner end order by nth)
      from jsonb_array_elements(app.winners_of(hand)) with ordinality as listed (winner, nth))
    where id in (select hand_id from public.poker_hand_players where player_id = player)
      and strpos(winners::text, player::text) > 0
$$;

-- What these people have played with others goes on with players without a name. What was theirs alone goes with them, as do the
-- places that they have not taken yet.
create or replace function app.leave_evenings(people uuid[]) returns void
language plpgsql as $$
declare
  person uuid;
  nobody uuid;
begin
  perform app.remove_entry(entry, true)
    from public.tournament_registrations as entry join public.tournaments on tournaments.id = tournament_id
    where player_id = any (people) and not app.is_finished(tournaments.status) and app.may_leave(entry);
  delete from public.tournament_queue where player_id = any (people);
  -- Nobody brings them back there.
  delete from app.entry_notes using public.tournaments
    where tournaments.id = tournament_id and app.is_ahead(status) and before ->> 'player_id' = any (people::text[]);
  delete from public.tournament_registrations as entry where player_id = any (people) and not exists (
    select from public.tournament_registrations where tournament_id = entry.tournament_id and player_id <> all (people));
  delete from public.game_results as result where player_id = any (people) and (
    not exists (select from public.game_results where game_id = result.game_id and player_id <> all (people))
    -- Nobody sees the evenings of a closed club any more.
    or clan_id is not null and clan_id not in (select id from public.clans));

  for person in
    select player_id from public.tournament_registrations where player_id = any (people)
    union select player_id from public.game_results where player_id = any (people)
    union select player_id from public.online_poker_tournament_participants where player_id = any (people)
    -- Whose entry was removed may have been knocked out before, or have knocked out others.
    union select eliminated_id from public.knockouts where eliminated_id = any (people) and eliminator_id <> all (people)
    union select eliminator_id from public.knockouts where eliminator_id = any (people) and eliminated_id <> all (people)
    union select player_id from public.tournament_bounty_targets where player_id = any (people) and claimed_by <> all (people)
  loop
    insert into public.players (name, bot_kind, is_gone, created_by) values (app.name_of_gone(), 'test', true, null) returning id into nobody;
    delete from app.typed_contacts where entry_id in (
      select id from public.tournament_registrations where player_id = person);
    perform app.hand_over_evenings(nobody, person);
    -- What a ticket has paid for brought no money, then as now.
    update public.tournament_tickets set player_id = nobody, entry_count = 0, status = 'used'
      where id in (select ticket_id from public.tournament_registrations where player_id = nobody);
    update public.game_results set player_id = nobody where player_id = person;
    update public.online_poker_tournament_participants set player_id = nobody
      from public.online_poker_tournaments as tournament
      where tournament.id = tournament_id and player_id = person and tournament.status in ('completed', 'finished');
    update public.online_poker_tournament_payouts set player_id = nobody where player_id = person;
    update public.online_poker_tournament_participants set eliminated_by = nobody where eliminated_by = person;
    -- Devices without a connection, and undoing, name him by an id that he had.
    update app.former_ids set player_id = nobody where player_id = person;
    insert into app.former_ids (id, player_id) values (person, nobody);
    perform app.recount_players(array[nobody]);
    perform app.hide_people(array[nobody]);
  end loop;
end $$;

-- What stands under the contacts of accounts alone: what clubs have noted of them elsewhere, messages that were never sent, codes,
-- and how often they were written to. Each table is read once, however many accounts there are.
create or replace function app.forget_traces(accounts uuid[]) returns void
language plpgsql as $$
declare
  emails text[];
  phones text[];
  telegrams text[];
  usernames text[];
  place regclass;
begin
  select array_agg(lower(known ->> 'email')), array_agg(nullif(app.phone_key(known ->> 'phone'), '')),
      array_agg(known ->> 'telegram'), array_agg(lower(known ->> 'telegram_username'))
    into emails, phones, telegrams, usernames
    from unnest(accounts) as account cross join app.proven_contacts(account) as known;
  foreach place in array array['public.players', 'public.club_contacts']::regclass[] loop
    execute format($update$
      update %s as noted set
          email = case when lower(email) = any ($1) then null else email end,
          phone = case when app.phone_key(phone) = any ($2) then null else phone end,
          telegram = case when telegram = any ($3) then null else telegram end,
          telegram_username = case when lower(telegram_username) = any ($4) then null else telegram_username end
        where to_jsonb(noted) ->> 'user_id' is null and (lower(email) = any ($1) or app.phone_key(phone) = any ($2)
          or telegram = any ($3) or lower(telegram_username) = any ($4))
    $update$, place) using emails, phones, telegrams, usernames;
  end loop;

  emails := emails || accounts::text[] || array(
    select lower(email) from auth.users where id = any (accounts)
    union select lower(email) from app.former_addresses where user_id = any (accounts));
  delete from public.outbox where lower(recipient) in (select unnest(emails)) or app.phone_key(recipient) in (select unnest(phones));
  delete from public.phone_codes where app.phone_key(phone) in (select unnest(phones));
  delete from app.holder_news where lower(address) in (select unnest(emails)) or lower(detail) in (select unnest(emails));
  delete from app.quotas where ctid in (
    select quotas.ctid from app.quotas cross join string_to_table(lower(key), ' ') as word
    where word in (select unnest(emails)) or app.phone_key(word) in (select unnest(phones)));
end $$;

create or replace function app.delete_accounts(accounts uuid[]) returns void
language plpgsql as $$
begin
  insert into app.former_files (bucket_id, name)
    select bucket_id, name from storage.objects
      where bucket_id = 'gallery' and name like 'avatars/%' and owner_id = any (accounts::text[])
    on conflict do nothing;
  -- What he has stored for clubs is theirs.
  update storage.objects set owner_id = null where owner_id = any (accounts::text[]);
  perform app.forget_traces(accounts);
  delete from auth.users where id = any (accounts);
end $$;

-- With everything about them. Who runs the platform keeps his account, and whoever stands for somebody deleted his place. Answers
-- how many there were.
create or replace function app.delete_players(gone uuid[]) returns integer
language plpgsql as $$
declare
  accounts constant uuid[] := array(
    select auth_id from public.players where id = any (gone) and auth_id is not null
    except select user_id from public.user_roles where role = 'admin');
  removed integer;
begin
  gone := array(select id from public.players where id = any (gone) and not is_gone);
  perform app.hold_whole(gone);
  perform app.leave_evenings(array(select id from public.players where id = any (gone) and bot_kind is null));
  -- Pushes that tell of them and found no sender begin with the name.
  delete from public.outbox using public.players as player
    where kind = 'push' and player.id = any (gone) and starts_with(body, player.name || ' ');
  -- Whoever asks once more hears only that it is done: an answer may have told of them.
  update app.done_requests set answer = null where key = any (array(
    select key from app.done_requests where answer is not null for update skip locked));
  delete from public.players where id = any (gone);
  get diagnostics removed = row_count;
  perform app.delete_accounts(accounts) where accounts <> '{}';
  return removed;
end $$;

-- What goes with these players, for the question before it. Rankings show somebody once whom several clubs have noted, so from
-- there all of his records go: `people` tells who is meant. `plays` are live tournaments in which their chips stay.
create or replace function public.get_belongings(
  p_player_ids uuid[], p_as_ranked boolean default false, out people uuid[], out results integer, out entries integer, out diamonds bigint, out tickets integer,
  out online_entries integer, out clubs text[], out plays text[], out administrators text[]
)
language plpgsql stable security definer set search_path = '' as $$
begin
  perform app.need_admin();
  people := case when p_as_ranked then array(select distinct app.records_of_person(id) from unnest(p_player_ids) as id)
    else p_player_ids end;
  perform app.insist_on_no_club(people);
  results := (select count(*) from public.game_results where player_id = any (people));
  entries := (select count(*) from public.tournament_registrations where player_id = any (people));
  diamonds := (select coalesce(sum(balance), 0) from public.diamond_wallets where player_id = any (people));
  tickets := (
    select count(*) from public.tournament_tickets where player_id = any (people) and status = 'active'
      and coalesce(expires_at, 'infinity') > now());
  online_entries := (
    select count(*) from public.online_poker_tournament_participants as entry
      join public.online_poker_tournaments as tournament on tournament.id = tournament_id
    where player_id = any (people) and entry.status = 'registered' and tournament.finished_at is null);
  clubs := array(
    select name from public.clans where id in (select clan_id from public.clan_members where player_id = any (people))
    order by name limit 10);
  plays := array(
    select name from public.tournaments where app.is_live(status) and not is_forgotten and id in (
      select tournament_id from public.tournament_registrations as entry
      where player_id = any (people) and not app.may_leave(entry) and entry.status <> 'eliminated')
    order by name limit 10);
  administrators := array(
    select name from public.players join public.user_roles on user_roles.user_id = auth_id and role = 'admin'
    where id = any (people) order by name);
end $$;
call app.offer_to('authenticated', 'public.get_belongings(uuid[], boolean)');

do $$ begin
  if app.is_to_repair('names of deleted players') then
    update departed_players set name = app.name_of_gone();
    perform app.unname_wins(id) from departed_players;
  end if;
end $$;

-- In earlier versions the accounts of deleted players stayed, and made them anew. Whoever signs in gets a player within seconds;
-- a hosted service may have accounts of other applications, too.
do $$
declare
  left_over constant uuid[] := array(
    select id from auth.users
      where last_sign_in_at < now() - interval '1 hour' and to_regclass('auth.email_changes') is not null
    except select user_id from public.players
    except select user_id from public.user_roles where role <> 'user'
    except select owner_id from public.clans);
begin
  if app.is_to_repair('accounts of deleted players') and left_over <> '{}' then
    perform app.delete_accounts(left_over);
  end if;
end $$;

-- In earlier versions a player whom a club had noted stayed apart from somebody who had played before he proved his contacts.
do $$ begin
  if app.is_to_repair('noted apart from accounts') then
    perform app.recognise(user_id) from (
      select distinct own.user_id from (
        select email, phone, telegram, telegram_username from players where user_id is null and bot_kind is null
        union all
        select card.email, card.phone, card.telegram, card.telegram_username
          from club_contacts as card join players on players.id = player_id and user_id is null
      ) as noted join players as own on own.auth_id is not null and (
        lower(own.email) = lower(noted.email) or app.phone_key(own.phone) = app.phone_key(noted.phone)
        or own.telegram = noted.telegram and own.telegram ~ '^[0-9]+$'
        or lower(own.telegram_username) = lower(noted.telegram_username))
    ) as known;
  end if;
end $$;

-- In earlier versions clubs kept the contacts of people whom they had taken out.
do $$ begin
  if app.is_to_repair('contacts of removed people') then
    perform app.forget_noted(clan_id, array_agg(id)) from public.players
      where clan_id in (select id from public.clans) and user_id is null and not exists (
        select from public.clan_members as known where player_id = players.id and known.clan_id = players.clan_id
        union all select from app.removed_members as known where player_id = players.id and known.clan_id = players.clan_id
        union all select from public.clan_invitations as known where player_id = players.id and known.clan_id = players.clan_id)
      group by clan_id;
  end if;
end $$;

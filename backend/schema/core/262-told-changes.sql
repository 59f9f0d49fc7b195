-- What is told of each table, and to which screens.

-- The lists of clubs, and the one that everybody sees, where hidden clubs don't stand. Nobody learns here which draft it is.
create or replace function app.tell_lists(tournament uuid, clubs uuid[], is_published boolean) returns void
language plpgsql set search_path = '' as $$
declare
  is_draft constant boolean := exists (
    select from public.tournaments as changed where id = tournament and app.is_draft(changed.is_published, status));
begin
  perform app.tell_changed('club:' || club || ':tournaments', case when not is_draft then array[tournament] end)
    from unnest(clubs) as club where club is not null order by club;
  if is_published and not exists (select from public.clans where id = any (clubs) and not is_public) then
    perform app.tell_changed('tournaments:published', array[tournament]);
  end if;
end $$;

-- A running clock writes to its tournament all the time. What it writes concerns the clock alone; how much time
-- is left concerns nobody, since every screen counts for itself, until the clock stands.
create or replace function app.tell_of_tournaments() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  counted constant text[] := array['timer_remaining', 'announced_at', 'announced_start', 'updated_at'];
  clock constant text[] := array['current_level', 'current_small_blind', 'current_big_blind', 'timer_duration',
                                 'level_started_at', 'level_left'];
  change record;
begin
  for change in execute case tg_op
    when 'INSERT' then 'select id, clan_id, null::uuid as other_clan, is_published as was_shown, true as is_record,
                               false as is_level, false as is_clock, false as is_out from new_rows order by id'
    when 'DELETE' then 'select id, clan_id, null::uuid as other_clan, is_published as was_shown, true as is_record,
                               false as is_level, false as is_clock, false as is_out from old_rows order by id'
    else 'select now.id, now.clan_id, nullif(was.clan_id, now.clan_id) as other_clan,
                 now.is_published or was.is_published as was_shown,
                 to_jsonb(now) - $1 - $2 <> to_jsonb(was) - $1 - $2 as is_record,
                 now.current_level is distinct from was.current_level as is_level,
                 to_jsonb(now) - $1 <> to_jsonb(was) - $1 or now.level_started_at is null
                   and now.timer_remaining is distinct from was.timer_remaining as is_clock,
                 app.is_draft(was.is_published, was.status) and not app.is_draft(now.is_published, now.status) as is_out
          from new_rows as now join old_rows as was on was.id = now.id order by now.id' end
    using counted, clock
  loop
    if change.is_record then
      perform app.tell_changed('tournament:' || change.id || ':record');
    elsif change.is_clock then
      perform app.tell_changed('tournament:' || change.id || ':clock');
    end if;
    -- Lists show the level, too.
    if change.is_record or change.is_level then
      perform app.tell_lists(change.id, array[change.clan_id, change.other_clan], change.was_shown);
      perform app.tell_changed('admin:tournaments', array[change.id]);
    end if;
    -- No longer a draft: screens that could not read it may now read what belongs to it.
    if change.is_out then
      perform app.tell_changed('tournament:' || change.id || ':' || part)
        from unnest(array['bounties', 'entries', 'levels', 'payouts', 'queue']) as part;
    end if;
  end loop;
  return null;
end $$;

-- Lists of tournaments show how many have entered and re-entered, but not who is still in.
create or replace function app.tell_of_entry_counts() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  before constant text := 'select tournament_id, -1 as entries, -reentries as again, -additional_sets as sets from old_rows';
  after constant text := 'select tournament_id, 1 as entries, reentries as again, additional_sets as sets from new_rows';
  tournament record;
begin
  for tournament in execute format(
    'select id, clan_id, is_published from public.tournaments where id in (
       select tournament_id from (%s) as counts group by tournament_id
       having (sum(entries), sum(again), sum(sets)) is distinct from (0, 0, 0)) order by id',
    case tg_op when 'INSERT' then after when 'DELETE' then before else before || ' union all ' || after end)
  loop
    perform app.tell_changed('tournament:' || tournament.id || ':counts');
    perform app.tell_lists(tournament.id, array[tournament.clan_id], tournament.is_published);
  end loop;
  return null;
end $$;

-- Whoever goes out leaves chips to hundreds of others, or moves their places. That is told to the whole tournament at once,
-- and not to each of them.
create or replace function app.tell_of_own_entries() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  fates constant text := 'select player_id, to_jsonb(entry) - array[''chips'', ''sold_chips'', ''final_position'', ''position'',
    ''updated_at''] from %s as entry';
begin
  execute format('select app.tell_changed(''player:'' || player_id || '':entries'')
    from (select distinct player_id from (%s) as changed order by player_id) as players', case tg_op
      when 'INSERT' then format(fates, 'new_rows')
      when 'DELETE' then format(fates, 'old_rows')
      else format(fates || ' except ' || fates, 'new_rows', 'old_rows') end);
  return null;
end $$;

-- An evening that was forgotten goes on: its players, whose pages had left it out, follow it no longer.
create or replace function app.tell_of_resumed_evening() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.tell_changed('player:' || player_id || ':entries') from (
    select player_id from public.tournament_registrations where tournament_id = new.id order by player_id) as players;
  return null;
end $$;
create or replace trigger tell_resumed after update of status, start_time on tournaments
  for each row when (old.is_forgotten and not new.is_forgotten) execute function app.tell_of_resumed_evening();

-- A place that is offered to one of the queue is free for nobody else, and lists say so. Those behind whoever has
-- left or moved have another place in line.
create or replace function app.tell_of_offers() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  tournament record;
begin
  if tg_op <> 'INSERT' then
    perform app.tell_changed('player:' || player_id || ':queue') from (
      select distinct player_id from public.tournament_queue
      where tournament_id in (select tournament_id from old_rows) order by player_id) as waiting;
  end if;
  for tournament in execute format(
    'select id, clan_id, is_published from public.tournaments where id in (
       select tournament_id from %s where notified_at is not null) order by id',
    case tg_op when 'DELETE' then 'old_rows' else 'new_rows' end)
  loop
    perform app.tell_lists(tournament.id, array[tournament.clan_id], tournament.is_published);
  end loop;
  return null;
end $$;

-- Lists of all players show what everybody may read of them. Administrators correct it, also for people of hidden clubs.
create or replace function app.tell_of_players() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  shown constant text := 'select id, name, avatar_url, elo_rating, games_played, wins, manual_rank, hidden_in from ';
  changed uuid[];
  is_seen boolean;
begin
  execute format('select array_agg(distinct id), bool_or(hidden_in is null) from (%s) as changed', case tg_op
    when 'INSERT' then shown || 'new_rows'
    when 'DELETE' then shown || 'old_rows'
    else shown || 'new_rows except ' || shown || 'old_rows' end) into changed, is_seen;
  if changed is not null then
    perform app.tell_changed('admin:players', changed);
  end if;
  if is_seen then
    perform app.tell_changed('players:all');
  end if;
  return null;
end $$;

-- Lists of online tournaments show their records and how many have entered. Neither they nor the players themselves
-- need to hear of the chips that each hand moves.
create or replace function app.tell_of_online_entries() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  fates constant text := 'select tournament_id, player_id, to_jsonb(entry) - ''chips'' from %s as entry';
begin
  execute format('
    with changed (tournament, player) as (%s)
    select app.tell_changed(subject, array_agg(distinct tournament)) from (
      select ''player:'' || player || '':online'' as subject, tournament from changed
      union all select ''online:all'', tournament from changed) as subjects
    group by subject order by subject', case tg_op
      when 'INSERT' then format(fates, 'new_rows')
      when 'DELETE' then format(fates, 'old_rows')
      else format(fates || ' except ' || fates, 'new_rows', 'old_rows') end);
  return null;
end $$;

-- Of a list that is shown as a whole, its subject is the argument.
create or replace function app.tell_of_list() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  has_changed boolean;
begin
  -- Where row rules have left out all rows, a statement changes nothing.
  if tg_op = 'DELETE' then has_changed := exists (select from old_rows);
  else has_changed := exists (select from new_rows);
  end if;
  if has_changed then perform app.tell_changed(tg_argv[0]); end if;
  return null;
end $$;

-- Each hand moves what its players have won and lost. Whoever follows their credits needn't hear of it.
create or replace function app.tell_of_credits() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  changed uuid[];
begin
  execute 'select array_agg(player_id order by player_id) from (' || case tg_op
    when 'INSERT' then 'select player_id from new_rows where balance <> 0'
    when 'DELETE' then 'select player_id from old_rows'
    else 'select player_id from (
      select player_id, balance from new_rows except select player_id, balance from old_rows) as moved' end
    || ') as credits' into changed;
  if changed is not null then
    perform app.tell_changed('online:credits');
    perform app.tell_changed('own:' || player || ':wallet') from unnest(changed) as player;
  end if;
  return null;
end $$;

-- Where the hands of a tournament stand, for those who watch over it.
create or replace function app.tell_of_hands() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.tell_changed('online:' || tournament || ':play') from (
    select distinct tournament_id as tournament from new_rows
    join public.poker_tables as held on held.id = table_id where tournament_id is not null order by 1) as tournaments;
  return null;
end $$;

call app.follow_statements('online_poker_tournament_participants', 'tell_fates', 'app.tell_of_online_entries()');
call app.tell('online_poker_tournament_participants', 'online', 'tournament_id', 'entries');
call app.tell('online_cancellations', 'player', 'player_id', 'online', 'null');
call app.follow_statements('online_poker_tournaments', 'tell_all', 'app.tell_of_list(''online:all'')');
call app.follow_statements('poker_tables', 'tell_tables', 'app.tell_of_list(''online:tables'')');
call app.follow_statements('poker_table_players', 'tell_seats', 'app.tell_of_list(''online:tables'')');
-- The cards have been shown, and with them what the players have by now.
call app.follow_statements('app.hand_ends', 'tell_stacks', 'app.tell_of_list(''online:tables'')', '{delete}');
call app.follow_statements('online_seat_orders', 'tell_orders', 'app.tell_of_list(''online:tables'')');
call app.follow_statements('poker_seat_changes', 'tell_changes', 'app.tell_of_list(''online:tables'')');
-- Those who follow hands see the newest ones, and only old ones are deleted.
call app.follow_statements('poker_hands', 'tell_hands', 'app.tell_of_list(''online:hands'')', '{insert,update}');
call app.follow_statements('poker_hands', 'tell_play', 'app.tell_of_hands()', '{insert,update}');
call app.follow_statements('player_balances', 'tell_credits', 'app.tell_of_credits()');
call app.follow_statements('diamond_wallets', 'tell_wallets', 'app.tell_of_list(''online:wallets'')');
call app.follow_statements('poker_bans', 'tell_bans', 'app.tell_of_list(''online:bans'')');
call app.tell('online_poker_tournaments', 'online', 'id', 'record');
call app.follow_statements('tournaments', 'tell', 'app.tell_of_tournaments()');
call app.follow_statements('players', 'tell_all', 'app.tell_of_players()');
call app.follow_statements('tournament_registrations', 'tell_counts', 'app.tell_of_entry_counts()');
call app.tell('tournament_registrations', 'tournament', 'tournament_id', 'entries');
call app.follow_statements('tournament_registrations', 'tell_own', 'app.tell_of_own_entries()');
call app.tell('tournament_queue', 'tournament', 'tournament_id', 'queue');
call app.tell('tournament_queue', 'player', 'player_id', 'queue', 'null');
call app.follow_statements('tournament_queue', 'tell_offers', 'app.tell_of_offers()');
call app.tell('knockouts', 'tournament', 'tournament_id', 'knockouts');
call app.tell('tournament_bounty_targets', 'tournament', 'tournament_id', 'bounties');
call app.tell('blind_levels', 'tournament', 'tournament_id', 'levels');
call app.tell('tournament_payouts', 'tournament', 'tournament_id', 'payouts');
call app.tell('game_results', 'tournament', 'tournament_id', 'results');
call app.tell('game_results', 'player', 'player_id', 'results');
call app.tell('cms_settings', 'settings', 'category', 'record');
call app.tell('cms_integrations', 'integrations', 'integration_type', 'record', 'null');
call app.tell('clans', 'club', 'id', 'record');
call app.tell('clan_members', 'club', 'clan_id', 'members', 'player_id');
call app.tell('club_ratings', 'club', 'clan_id', 'rating', 'player_id');
call app.tell('clan_members', 'own', 'player_id', 'clubs', 'clan_id');
call app.tell('clan_invitations', 'own', 'player_id', 'invitations');
call app.tell('clan_invitations', 'club', 'clan_id', 'invitations', 'null');
call app.tell('club_staff', 'club', 'clan_id', 'staff', 'null');
call app.tell('club_staff', 'own', 'player_id', 'invitations', 'null');
call app.tell('club_content', 'club', 'clan_id', 'content');
call app.tell('club_pushes', 'club', 'clan_id', 'pushes', 'null');
call app.tell('club_failed_posts', 'club', 'clan_id', 'posts', 'null');
call app.tell('players', 'player', 'id', 'record', 'null');
call app.tell('diamond_wallets', 'own', 'player_id', 'wallet');
call app.tell('tournament_tickets', 'own', 'player_id', 'tickets');
call app.tell('cms_content', 'page', 'page_slug', 'content');
call app.tell('cms_seo', 'page', 'page_slug', 'seo');
call app.tell('voice_settings', 'own', 'user_id', 'voice');
call app.tell('voice_time_intervals', 'own', 'user_id', 'voice');
call app.tell('voice_announcements', 'tournament', 'tournament_id', 'announcements', 'null');

call app.follow_statements('cms_gallery', 'tell_gallery', 'app.tell_of_list(''site:gallery'')');

-- Pages that are open read anew where this version has just given somebody another id (`people/232-parted-people.sql`).
do $$
declare
  clubs constant uuid[] := array(select distinct clan_id from app.shared_ids where parted_at = now());
begin
  perform app.tell_changed('club:' || club || ':' || part)
    from unnest(clubs) as club, unnest(array['invitations', 'members', 'rating', 'staff']) as part;
  perform app.tell_changed('tournament:' || id || ':' || part)
    from tournaments, unnest(array['bounties', 'entries', 'knockouts', 'queue']) as part
    where clan_id = any (clubs) and status <> 'cancelled' and not app.is_finished(status);
end $$;

-- Two players who turn out to be one person.

set local check_function_bodies = off;

-- Where a player stands or has stood.
create or replace function app.evenings_of(player uuid) returns setof uuid
language sql stable as $$
  select tournament_id from public.tournament_registrations where player_id = player
  union
  select game_id from public.game_results where player_id = player
$$;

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
  clubs constant uuid[] := array(
    select clan_id from public.clan_members where player_id in (kept, gone)
    union select clan_id from public.game_results where player_id in (kept, gone));
begin
  perform app.hand_over_memberships(kept, gone, club);
  perform app.hand_over_roles(kept, gone, club);
  perform app.hand_over_contacts(kept, gone, club);
  perform app.hand_over_evenings(kept, gone, club);
  perform app.hand_over_results(kept, gone, club);
  perform app.recount_players(array[kept, gone]);
  perform app.recount_club_players(id, array(select player_id from public.club_ratings where clan_id = id and player_id in (kept, gone)))
    from public.clans where id = any (clubs);
  perform app.hide_people(array[kept, gone]);
end $$;

-- `kept` takes over the other's places in clubs and tournaments, his results and his ratings, and keeps his own name and,
-- if he has one, his picture. The other one is deleted, unless something would get lost with him: then he stays with that
-- alone, and the answer is false. With `is_noted` he is somebody whom clubs have typed in, with any picture they liked, and
-- nothing happens if he has an account by now.
create or replace function app.join_players(kept uuid, gone uuid, is_noted boolean) returns boolean
language plpgsql as $$
declare
  pair constant uuid[] := array[kept, gone];
  other public.players;
  shared uuid[];
  met uuid[];
  earned integer;
  place text;
begin
  -- The locks wait for anybody who is just entering one of them somewhere.
  perform from public.tournaments where id in (select app.evenings_of(kept) union select app.evenings_of(gone))
    order by id for no key update;
  perform from public.players where id = any (pair) order by id for update;
  select * into other from public.players where id = gone;
  if other.id is null or is_noted and other.user_id is not null then
    return false;
  end if;
  if is_noted then
    perform app.release_contacts(other);
  else
    update public.players set avatar_url = other.avatar_url where id = kept and avatar_url is null;
  end if;
  -- Results don't tell a rating that was set by hand, so both are added up then. What clubs alone have given to somebody whom
  -- they had typed in counts once he joins them.
  select 100 + sum(elo_rating - 100) into earned from public.players where id = any (pair)
    having bool_or((rated_since > '-infinity' or base_elo <> 100) and (id = gone or not is_noted));

  update public.clan_members as member set
      shares_contacts = member.shares_contacts or known.shares_contacts,
      hierarchy_role = case when app.is_family_role(member.hierarchy_role) then member.hierarchy_role
        else known.hierarchy_role end
    from public.clan_members as known
    where member.player_id = kept and known.player_id = gone and known.clan_id = member.clan_id;
  perform app.join_club_ratings(kept, gone);
  delete from public.club_staff where id in (
    select id from (
      select id, row_number() over (partition by clan_id order by is_active desc, accepted_at is null,
        array_position(array['owner', 'admin', 'vovivudu', 'member'], role), player_id = gone) as choice
      from public.club_staff where player_id = any (pair)
    ) as roles where choice > 1);
  foreach place in array array['public.clan_invitations', 'public.clan_members', 'public.club_contacts', 'app.joined_clubs',
    'app.refused_clubs', 'public.club_staff', 'public.club_ratings']
  loop
    execute format('update %1$s set player_id = $1 where player_id = $2 and clan_id not in (
      select clan_id from %1$s where player_id = $1)', place) using kept, gone;
    execute format('delete from %s where player_id = $1', place) using gone;
  end loop;

  -- Where both have entered, one place becomes free.
  shared := array(
    select tournament_id from public.tournament_registrations where player_id = any (pair)
    group by tournament_id having count(*) = 2);
  delete from public.tournament_registrations where id in (
    select id from (
      select id, app.may_leave(entry) as can_go, row_number() over (partition by tournament_id
        order by app.may_leave(entry), seat_number is null, status = 'registered', player_id = gone) as choice
      from public.tournament_registrations as entry where tournament_id = any (shared) and player_id = any (pair)
    ) as places where can_go and choice > 1);
  -- Two places in one game can't both be his.
  met := array(select app.evenings_of(kept) intersect select app.evenings_of(gone));
  foreach place in array array['public.tournament_registrations', 'public.tournament_queue'] loop
    execute format('update %1$s set player_id = $1 where player_id = $2 and tournament_id not in (
      select tournament_id from %1$s where player_id = $1)', place) using kept, gone;
  end loop;
  delete from public.tournament_queue where player_id = gone;
  delete from app.taken_from_queue where player_id = gone;
  perform app.offer_places(tournaments) from public.tournaments where id = any (shared);
  -- Results tell the rating before and after them, so those of one player count in the later ones of the other.
  update public.game_results as result set elo_before = elo_before + points, elo_after = elo_after + points
  from (
    select later.id, sum(earlier.elo_change) as points
    from public.game_results as later join public.game_results as earlier
      on earlier.clan_id is not distinct from later.clan_id and earlier.created_at < later.created_at
    where (later.player_id, earlier.player_id) in ((kept, gone), (gone, kept))
      and later.game_id <> all (met) and earlier.game_id <> all (met)
    group by later.id
  ) as changed where changed.id = result.id;
  update public.game_results set player_id = kept where player_id = gone and game_id <> all (met);
  update public.knockouts set eliminator_id = kept where eliminator_id = gone and tournament_id <> all (met);
  update public.knockouts set eliminated_id = kept where eliminated_id = gone and tournament_id <> all (met);
  -- One head has one price.
  delete from public.tournament_bounty_targets as target where player_id = gone and is_active and exists (
    select from public.tournament_bounty_targets as own
    where own.tournament_id = target.tournament_id and own.player_id = kept and own.is_active);
  update public.tournament_bounty_targets set player_id = kept where player_id = gone and tournament_id <> all (met);
  update app.rating_corrections set player_id = kept where player_id = gone;
  -- Whatever outlives the player whom it names, such as a club its head, names the kept one from now on.
  for place in
    select format('update %s set %I = $1 where %2$I = $2', conrelid::regclass, attname)
    from pg_constraint join pg_attribute on attrelid = conrelid and attnum = conkey[1]
    where confrelid = 'public.players'::regclass and contype = 'f' and confdeltype = 'n'
  loop
    execute place using kept, gone;
  end loop;
  if is_noted then
    perform app.hand_over_gifts(kept, gone);
  end if;

  if earned is not null then
    perform app.set_rating(kept, greatest(0, earned));
  end if;
  perform app.recount_players(pair);
  perform app.recount_club_players(id, array[kept]) from public.clans where id in (
    select clan_id from public.clan_members where player_id = kept
    union select clan_id from public.game_results where player_id = kept);
  if app.is_untouched(gone) then
    delete from public.players where id = gone;
    return true;
  end if;
  if is_noted then
    update public.players set email = null, phone = null, telegram = null, telegram_username = null where id = gone;
  end if;
  return false;
end $$;

-- Where a club has rated both, what each has brought along adds up. Results count from the later of the two moments at which
-- that was stated, so earlier ones go into what was brought along.
create or replace function app.join_club_ratings(kept uuid, gone uuid) returns void
language sql as $$
  with stated as (
    select clan_id, max(rated_since) as rated_since, max(played_since) as played_since
    from public.club_ratings where player_id in (kept, gone) group by clan_id having count(*) = 2
  ), brought as (
    select stated.*, 100 + sum(coalesce(nullif(base_elo, 0), 100) - 100 + earlier.points) as elo,
      sum(coalesce(games_played_imported, 0) + earlier.games) as games, sum(coalesce(wins_imported, 0) + earlier.wins) as wins,
      sum(coalesce(top3_imported, 0) + earlier.top3) as top3
    from stated join public.club_ratings as rating on rating.clan_id = stated.clan_id and rating.player_id in (kept, gone)
    cross join lateral (
      select coalesce(sum(elo_change) filter (
          where created_at > rating.rated_since and created_at <= stated.rated_since), 0) as points,
        count(distinct game_id) filter (where is_earlier) as games,
        count(*) filter (where is_earlier and position = 1) as wins,
        count(*) filter (where is_earlier and position <= 3) as top3
      from public.game_results
        cross join lateral (select created_at > rating.played_since and created_at <= stated.played_since) as played (is_earlier)
      where player_id = rating.player_id and clan_id = rating.clan_id
    ) as earlier
    group by stated.clan_id, stated.rated_since, stated.played_since
  )
  update public.club_ratings as rating set
      -- 0 stands for none.
      base_elo = greatest(1, brought.elo), rated_since = brought.rated_since, played_since = brought.played_since,
      games_played_imported = brought.games, wins_imported = brought.wins, top3_imported = brought.top3
    from brought where rating.clan_id = brought.clan_id and rating.player_id = kept
$$;

-- What an administrator has given to a player whom a club had typed in is his who he turns out to be. What everybody has got he
-- has once, however often clubs had typed him in.
create or replace function app.hand_over_gifts(kept uuid, gone uuid) returns void
language sql as $$
  insert into public.diamond_transactions (player_id, amount, transaction_type, description, change_key)
    select kept, sum(amount), 'bonus', 'Начислено до входа', change_key from public.diamond_transactions as given
    where player_id = gone and not exists (
      select from public.diamond_transactions as own where own.player_id = kept and own.change_key = given.change_key)
    group by change_key having sum(amount) > 0;
  insert into public.player_balances as held (player_id, balance)
    select kept, balance from public.player_balances where player_id = gone
    on conflict (player_id) do update set balance = greatest(held.balance, excluded.balance);
  delete from public.diamond_transactions where player_id = gone;
  delete from public.credit_movements where player_id = gone;
  delete from public.player_balances where player_id = gone
$$;

-- Whoever needs several things at once takes them in one order, or two callers would wait for each other: tournaments, then
-- their entries, tables, clubs, players, and last what they own. Of one kind they go by their ids. What a whole hall shares
-- locks nothing (`020-quotas.sql`).
--
-- Rights come before locks: who is refused keeps nobody waiting. What may change until the lock is there is asked again then.

create or replace function app.hold_tournaments(wanted uuid[]) returns void
language plpgsql as $$
begin
  perform from public.tournaments where id = any (wanted) order by id for no key update;
end $$;

-- For whoever may note somebody new there. Who belongs to no club is the platform's own.
create or replace function app.hold_club(club uuid) returns void
language plpgsql as $$
begin
  perform from public.clans where id = club for no key update;
  perform pg_advisory_xact_lock(hashtext('app.hold_club')) where club is null;
end $$;

create or replace function app.hold_players(wanted uuid[]) returns void
language plpgsql as $$
begin
  perform from public.players where id = any (wanted) order by id for no key update;
end $$;

create or replace function app.hold_wallets(owners uuid[]) returns void
language plpgsql as $$
begin
  perform from public.diamond_wallets where player_id = any (owners) order by player_id for no key update;
end $$;

-- Players with all that follows them, for whoever is about to delete them or join them to others.
create or replace function app.hold_whole(players uuid[]) returns void
language plpgsql as $$
begin
  perform app.hold_tournaments(array(select app.tournaments_of(player) from unnest(players) as player));
  perform from public.online_poker_tournaments where id in (
      select tournament_id from public.online_poker_tournament_participants where player_id = any (players))
    order by id for no key update;
  perform app.hold_players(players);
  -- Whoever moves diamonds holds the wallet before he names its player.
  perform app.hold_wallets(players);
end $$;

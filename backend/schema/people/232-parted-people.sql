-- In earlier versions several clubs that had written the same name shared one player. Now each has its own, with what belongs
-- to it. The first that everybody sees goes on with the one there was, so that no hidden club gets a known address; of these, the
-- first that knows his contacts. Whoever once had an account stays one.
do $$
declare
  place record;
begin
  if not app.is_to_repair('shared players') then
    return;
  end if;

  create temporary table noted on commit drop as
    select noted.player_id, club, shares_contacts, row_number() over (
      partition by noted.player_id order by
        club = player.clan_id desc nulls last, is_public desc nulls last, shares_contacts desc nulls last, since, club) as nth
    from (
      select player_id, club, min(since) as since from (
        select player_id, clan_id, joined_at from clan_members
        union all select player_id, clan_id, created_at from club_ratings
        union all select player_id, clan_id, created_at from game_results
        union all select player_id, clan_id, created_at from club_staff
        union all select player_id, clan_id, created_at from clan_invitations
        union all select player_id, clan_id, 'infinity' from club_contacts
        union all select player_id, clan_id, entry.created_at
          from tournament_registrations as entry join tournaments on tournaments.id = tournament_id
        union all select player_id, clan_id, entry.created_at
          from tournament_queue as entry join tournaments on tournaments.id = tournament_id
        union all select don_player_id, id, created_at from clans
      ) as noted (player_id, club, since) where club is not null group by player_id, club
    ) as noted join players as player on player.id = noted.player_id
      left join clans on clans.id = club
      left join clan_members as member on (member.player_id, member.clan_id) = (noted.player_id, club)
    where user_id is null and bot_kind is null
      and player.id not in (select player_id from app.joined_clubs);

  -- Who was parted by an earlier update stays so.
  insert into app.shared_ids (id, clan_id) select player_id, club from noted where nth > 1 on conflict do nothing;
  -- What he once told a club himself it goes on knowing.
  insert into club_contacts as card (clan_id, player_id, email, phone, telegram, telegram_username)
    select club, id, email, phone, telegram, telegram_username from noted join players on id = player_id
      where shares_contacts and id in (select id from app.shared_ids) and num_nonnulls(email, phone, telegram, telegram_username) > 0
    on conflict (clan_id, player_id) do update set
      email = coalesce(card.email, excluded.email), phone = coalesce(card.phone, excluded.phone),
      telegram = coalesce(card.telegram, excluded.telegram),
      telegram_username = coalesce(card.telegram_username, excluded.telegram_username);
  update players set clan_id = club from noted where player_id = id and nth = 1;
  -- Nor does another club learn it.
  update players set email = null, phone = null, telegram = null, telegram_username = null from noted
    where player_id = id and nth = 1 and shares_contacts is not true
      and id in (select player_id from noted where shares_contacts);
  -- Rankings lead to whoever was noted first: the one there was.
  insert into players (id, clan_id, name, avatar_url, manual_rank, rated_since, played_since, created_by, created_at)
    select own.player_id, own.clan_id, name, avatar_url, manual_rank, rated_since, played_since, created_by, created_at + '1 us'
    from app.shared_ids as own join players using (id) where parted_at = now();

  -- Whatever names him beside a club or one of its tournaments.
  for place in
    select conrelid::regclass as name, attname as player, case
        when conrelid = 'clans'::regclass then 'held.id'
        when 'clan_id' = any (columns) then 'held.clan_id'
        else '(select clan_id from tournaments where tournaments.id = held.tournament_id)' end as club
    from pg_constraint join pg_attribute on (attrelid, attnum) = (conrelid, conkey[1])
      cross join lateral (select array_agg(attname) from pg_attribute where attrelid = conrelid) as held (columns)
    where confrelid = 'players'::regclass and contype = 'f'
      and (conrelid = 'clans'::regclass or columns && '{clan_id,tournament_id}')
  loop
    execute format('update %1$s as held set %2$I = own.player_id from app.shared_ids as own
      where parted_at = now() and own.id = held.%2$I and own.clan_id = %3$s', place.name, place.player, place.club);
  end loop;
  update app.entry_notes as note set before = before || jsonb_build_object('player_id', own.player_id)
    from app.shared_ids as own join tournaments using (clan_id)
    where parted_at = now() and tournaments.id = tournament_id and before ->> 'player_id' = own.id::text;

  update clan_members as member set shares_contacts = true from players as noted
    where noted.id = player_id and noted.clan_id = member.clan_id and user_id is null and not shares_contacts;
  perform app.recount_players(array(select id from app.shared_ids union select player_id from app.shared_ids));
  perform app.hide_people(array(select player_id from noted union select player_id from app.shared_ids));
end $$;

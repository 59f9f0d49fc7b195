-- In earlier versions several clubs that had written the same name shared one player. Now each has its own, with what belongs
-- to it; the first that knows his contacts goes on with the one there was. Whoever once had an account stays one. This comes
-- before the files that have each change told to screens, which would take several times as long.
do $$
declare
  shared record;
  other record;
begin
  for shared in
    select player, array_agg(club order by club in (
        select clan_id from clan_members where player_id = player.id and shares_contacts) desc, since, club) as clubs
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
      ) as noted (player_id, club, since) where club is not null group by player_id, club
    ) as noted join players as player on player.id = player_id
    where user_id is null and bot_kind is null and player.clan_id is null
      and player.id not in (select player_id from app.joined_clubs)
    group by player.id
  loop
    perform app.release_contacts(shared.player) where cardinality(shared.clubs) > 1;
    update players set clan_id = shared.clubs[1] where id = (shared.player).id;
    for other in
      insert into players (clan_id, name, avatar_url, manual_rank, created_by, created_at)
        select club, (shared.player).name, (shared.player).avatar_url, (shared.player).manual_rank,
          (shared.player).created_by, (shared.player).created_at
        from unnest(shared.clubs[2:]) as club returning id, clan_id
    loop
      perform app.hand_over(other.id, (shared.player).id, other.clan_id);
    end loop;
  end loop;
  update clan_members as member set shares_contacts = true from players as noted
    where noted.id = player_id and noted.clan_id = member.clan_id and user_id is null and not shares_contacts;
end $$;

-- A new version may tell people apart in another way. So many names would take too long for whoever reads a ranking.
insert into app.changed_names select name from players where user_id is null group by name having count(*) > 1;
select app.settle_names();

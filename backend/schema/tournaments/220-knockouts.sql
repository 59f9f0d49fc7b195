-- What a knockout wins.

-- The price on a player's head goes to whoever knocks him out. A knockout is stored where it wins something: the
-- tournament's own bounty or, without one, that price. `reentry` is the number of the re-entry that the player bought at
-- once, or 0. Answers the knockout.
create or replace function app.record_knockout(
  tournament public.tournaments, knocked_out uuid, knocker uuid, reentry integer default 0
) returns uuid
language plpgsql strict as $$
declare
  happened timestamptz := clock_timestamp();
  price integer;
  knockout uuid;
begin
  if knocker = knocked_out or not app.has_entered(tournament.id, knocker) then
    raise exception 'Выбить может только другой участник турнира' using errcode = 'PT404';
  end if;
  update public.tournament_bounty_targets
    set claimed_by = knocker, claimed_at = happened, is_active = false
    where tournament_id = tournament.id and player_id = knocked_out and is_active
    returning bounty_rps into price;
  if tournament.tournament_format = 'knockout' then
    price := coalesce(tournament.knockout_bounty, 0);
  end if;
  if price is not null then
    insert into public.knockouts (tournament_id, eliminator_id, eliminated_id, bounty_rps, reentry, created_at)
      values (tournament.id, knocker, knocked_out, price, nullif(reentry, 0), happened) returning id into knockout;
  end if;
  return knockout;
end $$;

-- Takes a knockout back. The price that it won is on the head again, unless there is a new one by now; if the player was knocked out
-- since, it is won by that: two directors may have noted one knockout.
create or replace function app.forget_knockout(knockout uuid) returns void
language sql as $$
  with forgotten as (
    delete from public.knockouts where id = knockout returning tournament_id, eliminated_id, created_at
  )
  update public.tournament_bounty_targets as target
  set claimed_by = next.eliminator_id, claimed_at = next.created_at, is_active = next.id is null and not exists (
    select from public.tournament_bounty_targets as newer
    where newer.tournament_id = target.tournament_id and newer.player_id = target.player_id and newer.is_active)
  from forgotten left join lateral (
    select * from public.knockouts as later
    where later.tournament_id = forgotten.tournament_id and later.eliminated_id = forgotten.eliminated_id
      and later.created_at > forgotten.created_at and not exists (
        select from public.tournament_bounty_targets as won
        where won.tournament_id = later.tournament_id and won.player_id = later.eliminated_id and won.claimed_at = later.created_at)
    order by created_at limit 1) as next on true
  where target.tournament_id = forgotten.tournament_id and player_id = forgotten.eliminated_id
    and claimed_at = forgotten.created_at
$$;

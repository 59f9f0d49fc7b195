-- Where somebody has entered, and what happened to him there, passes to the player who he turns out to be.

set local check_function_bodies = off;

create index if not exists entry_notes_player_idx on app.entry_notes ((before ->> 'player_id'));
create index if not exists entry_notes_knocker_id_idx on app.entry_notes (knocker_id);

-- Where a player stands, waits or has stood.
create or replace function app.tournaments_of(player uuid) returns setof uuid
language sql stable as $$
  select id from public.tournaments where id in (
    select tournament_id from public.tournament_registrations where player_id = player
    union select tournament_id from public.tournament_queue where player_id = player
    union select tournament_id from app.taken_from_queue where player_id = player
    union select tournament_id from app.entry_notes where before ->> 'player_id' = player::text or knocker_id = player
    union select tournament_id from public.knockouts where eliminator_id = player
    union select tournament_id from public.knockouts where eliminated_id = player
    union select tournament_id from public.tournament_bounty_targets where player_id = player or claimed_by = player)
$$;

create or replace function app.hand_over_evenings(kept uuid, gone uuid) returns void
language plpgsql as $$
declare
  evenings constant uuid[] := array(select app.tournaments_of(gone));
begin
  perform app.hand_over_entries(kept, gone);
  perform app.hand_over_queues(kept, gone);
  perform app.hand_over_knockouts(kept, gone);
  perform app.offer_places(tournaments) from public.tournaments where id = any (evenings) and not app.is_finished(status);
end $$;

-- Of two entries in one tournament the one stays with which he has played or sits, else the one that a ticket has paid for.
create or replace function app.hand_over_entries(kept uuid, gone uuid) returns void
language sql as $$
  delete from public.tournament_registrations where id in (
    select id from (
      select id, row_number() over (partition by tournament_id order by app.may_leave(entry), final_position is null,
        seat_number is null, status = 'registered', ticket_id is null, player_id = gone) as choice
      from public.tournament_registrations as entry where player_id in (kept, gone)
    ) as entries where choice > 1);
  update public.tournament_registrations set player_id = kept where player_id = gone;
  -- What was done to his entry can still be undone.
  update app.entry_notes set before = before || jsonb_build_object('player_id', kept) where before ->> 'player_id' = gone::text
$$;

create or replace function app.hand_over_queues(kept uuid, gone uuid) returns void
language sql as $$
  update public.tournament_queue as own set
      position = least(own.position, other.position), notified_at = greatest(own.notified_at, other.notified_at)
    from public.tournament_queue as other
    where own.player_id = kept and other.player_id = gone and other.tournament_id = own.tournament_id;
  select app.hand_over_rows('public.tournament_queue', 'tournament_id', kept, gone);
  select app.hand_over_rows('app.taken_from_queue', 'tournament_id', kept, gone)
$$;

-- Nobody knocks himself out, and one head has one price.
create or replace function app.hand_over_knockouts(kept uuid, gone uuid) returns void
language sql as $$
  delete from public.knockouts where (eliminator_id, eliminated_id) in ((kept, gone), (gone, kept));
  update public.knockouts set eliminator_id = kept where eliminator_id = gone;
  update public.knockouts set eliminated_id = kept where eliminated_id = gone;
  update app.entry_notes set knocker_id = kept where knocker_id = gone;
  update public.tournament_bounty_targets set is_active = false where id in (
    select id from (
      select id, row_number() over (partition by tournament_id order by bounty_rps desc, player_id = gone) as choice
      from public.tournament_bounty_targets where is_active and player_id in (kept, gone)
    ) as prices where choice > 1);
  update public.tournament_bounty_targets set player_id = kept where player_id = gone;
  update public.tournament_bounty_targets set claimed_by = kept where claimed_by = gone
$$;

-- Nobody sits in two places of one game.
create or replace function app.bars_joining_in_play(kept uuid, gone uuid) returns text
language sql stable as $$
  select format('Оба сейчас играют в турнире «%s». Если одно место лишнее, его уберёт директор', name)
  from public.tournaments where app.is_live(status) and not is_forgotten and id in (
    select tournament_id from public.tournament_registrations as entry where player_id = kept and not app.may_leave(entry)
    intersect
    select tournament_id from public.tournament_registrations as entry where player_id = gone and not app.may_leave(entry))
  limit 1
$$;

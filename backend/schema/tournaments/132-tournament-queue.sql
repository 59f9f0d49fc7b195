-- Who waits for a place in a full tournament.

create table if not exists tournament_queue (
  id uuid primary key default gen_random_uuid(),
  tournament_id uuid not null references tournaments on delete cascade,
  player_id uuid not null references players on delete cascade,
  position integer not null,
  notified_at timestamptz,
  created_at timestamptz not null default now(),
  unique (tournament_id, player_id)
);
-- The trigger below gives it.
alter table tournament_queue alter column position set default 0;
-- When a push told the player of the place that he is offered.
alter table tournament_queue add column if not exists told_at timestamptz;
-- Until the sender has said that it went out: he may end before.
alter table tournament_queue add column if not exists is_being_told boolean not null default false;
create index if not exists tournament_queue_player_id_idx on tournament_queue (player_id);

-- Players whom somebody else has taken out of a queue, with the place that they had in it, so that this can be undone.
create table if not exists app.taken_from_queue (
  tournament_id uuid not null references tournaments on delete cascade,
  player_id uuid not null references players on delete cascade,
  position integer not null,
  notified_at timestamptz,
  primary key (tournament_id, player_id)
);
alter table app.taken_from_queue add column if not exists taken_at timestamptz not null default clock_timestamp();

call app.publish_changes('tournament_queue');

-- Who has been offered a place stands first.
create or replace view queue_places with (security_invoker = true) as
select id, tournament_id, player_id, notified_at,
  row_number() over (partition by tournament_id order by notified_at, position, created_at, id)::integer as place
from tournament_queue;
grant select on queue_places to anon, authenticated;

-- Players are numbered as they come. Two who come at the same moment may get the same number: a lock that prevents it would
-- let any player block the director.
create or replace function app.take_queue_place() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.keep_pace();
  select coalesce(max(position), 0) + 1 into new.position
    from public.tournament_queue where tournament_id = new.tournament_id;
  return new;
end $$;
create or replace trigger take_place before insert on tournament_queue
  for each row execute function app.take_queue_place();

create or replace function app.note_taken_from_queue() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from app.taken_from_queue where tournament_id = old.tournament_id and player_id = old.player_id;
  insert into app.taken_from_queue (tournament_id, player_id, position, notified_at)
    select old.tournament_id, old.player_id, old.position, old.notified_at
    -- When the tournament or the player is being deleted there is nothing to keep.
    from public.tournaments as tournament join public.players as player on player.id = old.player_id
    where tournament.id = old.tournament_id and not app.owns_player(player.id);
  return null;
end $$;
create or replace trigger note_taken after delete on tournament_queue
  for each row execute function app.note_taken_from_queue();

call app.reset_access('tournament_queue');

grant select on tournament_queue to anon, authenticated;
grant insert (tournament_id, player_id, position), delete on tournament_queue to authenticated;

call app.show_with_tournament('tournament_queue');

create policy "players see their own places" on tournament_queue for select to authenticated
  using (player_id in (select app.my_players()));
create policy "players and staff leave the queue" on tournament_queue for delete to authenticated
  using ((select app.is_admin()) or player_id in (select app.my_players())
    or tournament_id in (select app.my_tournaments()));

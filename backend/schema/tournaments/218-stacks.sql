-- Chips stay in play: whoever goes leaves his to the others, and whoever is back has them again.

-- What the stacks hold beyond what was sold, or below 0 lack, since they are also counted at the tables.
create or replace function app.surplus(tournament uuid) returns bigint
language sql as $$
  select coalesce(sum(chips - sold_chips), 0)::bigint from public.tournament_registrations
  where tournament_id = tournament and (app.in_play(status) or status = 'eliminated')
$$;

-- Who holds the chips, the largest stack first: those in play or, once nobody is, the last one who went out.
create or replace function app.chip_holders(tournament uuid) returns uuid[]
language sql as $$
  select coalesce(
    array_agg(id order by chips desc, id) filter (where app.in_play(status)),
    (array_agg(id order by eliminated_at desc, id) filter (where status = 'eliminated'))[1:1],
    '{}')
  from public.tournament_registrations where tournament_id = tournament
$$;

-- Gives them so many more, by entry, or takes them back. What is missing then comes from the largest stack.
create or replace function app.add_chips(holders uuid[], parts jsonb) returns void
language sql as $$
  with wanted as (
    select id, chips + coalesce((parts -> id::text)::bigint, 0) as stack
    from public.tournament_registrations where id = any (holders)
  ),
  added as (
    select id, stack, sum(stack) over (order by stack >= 0, stack desc, id) as total from wanted
  )
  update public.tournament_registrations as entry set chips = greatest(0, total) - greatest(0, total - stack)
    from added where added.id = entry.id and chips <> greatest(0, total) - greatest(0, total - stack)
$$;

create or replace function app.part_of(chips bigint, players integer, nth bigint) returns bigint
language sql immutable as $$
  select floor((chips + players - nth) / players::numeric)::bigint
$$;

-- Gives the heirs of a stack so many chips more, or takes them back. Who has left his own stack since has left his part of
-- this one with it. What is missing, because a stack was counted meanwhile, comes from the largest. Answers the part that has
-- come round to him who left the stack.
create or replace function app.pass_on(note app.entry_notes, amount bigint) returns bigint
language plpgsql strict as $$
declare
  parts jsonb := jsonb_build_object(note.entry_id, amount);
  later app.entry_notes;
  part bigint;
begin
  for later in
    select * from app.entry_notes where tournament_id = note.tournament_id and id >= note.id
      and not is_undone and heirs <> '{}' order by id
  loop
    part := parts -> later.entry_id::text;
    if part <> 0 then
      select parts - later.entry_id::text || jsonb_object_agg(heir, coalesce((parts -> heir::text)::bigint, 0)
          + app.part_of(later.chips + part, players, nth) - app.part_of(later.chips, players, nth)) into parts
        from unnest(later.heirs) with ordinality as heirs (heir, nth), cardinality(later.heirs) as players;
      update app.entry_notes set chips = chips + part where id = later.id;
    end if;
  end loop;
  perform app.add_chips(app.chip_holders(note.tournament_id), parts);
  return coalesce((parts -> note.entry_id::text)::bigint, 0);
end $$;

-- However things are done and undone, those in play hold what was sold, and what had been counted beyond that before.
create or replace function app.settle(tournament uuid, surplus bigint) returns void
language plpgsql as $$
declare
  holders constant uuid[] := app.chip_holders(tournament);
  late public.tournament_registrations;
  note app.entry_notes;
  missing bigint;
begin
  -- Who went out last had nobody to leave his chips to until somebody came back.
  for late in
    select * from public.tournament_registrations
    where tournament_id = settle.tournament and status = 'eliminated' and chips <> 0 and id <> all (holders)
  loop
    update public.tournament_registrations set chips = 0 where id = late.id;
    update app.entry_notes set heirs = holders, chips = 0
      where entry_id = late.id and eliminated_at = late.eliminated_at returning * into note;
    perform app.pass_on(note, late.chips);
  end loop;
  missing := surplus - app.surplus(tournament);
  if missing <> 0 then
    perform app.add_chips(holders, jsonb_object_agg(id, app.part_of(missing, cardinality(holders), nth)))
      from unnest(holders) with ordinality as sharing (id, nth);
  end if;
end $$;

-- What an entry has left of its stack goes to those in play, so that they hold what was sold; what it lacks, below 0, comes
-- from the largest stack. Null: he keeps his stack.
create or replace function app.leave_stack(
  entry public.tournament_registrations, amount bigint, gone_at timestamptz default null
) returns app.entry_notes
language plpgsql as $$
declare
  heirs_ uuid[] := array_remove(app.chip_holders(entry.tournament_id), entry.id);
  note app.entry_notes;
begin
  if amount is null then
    heirs_ := '{}';
  elsif amount < 0 then
    heirs_ := heirs_[1:1];
  end if;
  insert into app.entry_notes as known (tournament_id, entry_id, before, eliminated_at, heirs)
    values (entry.tournament_id, entry.id, to_jsonb(entry), gone_at, heirs_)
    -- The same elimination again, after it was undone by mistake: the same players get the chips.
    on conflict (entry_id, eliminated_at) do update set is_undone = false, before = excluded.before,
      heirs = case when known.heirs = '{}' then excluded.heirs else known.heirs end
    returning * into note;
  perform app.pass_on(note, amount);
  return note;
end $$;

-- Undoes that somebody left chips, and answers how many he has again. Below 0 he gives back what he can.
create or replace function app.take_back(note app.entry_notes) returns bigint
language plpgsql as $$
declare
  returned constant bigint := greatest(note.chips, -coalesce(
    (select chips from public.tournament_registrations where id = note.entry_id),
    (note.before ->> 'sold_chips')::bigint));
begin
  perform app.pass_on(note, -returned);
  update app.entry_notes set is_undone = true where id = note.id;
  update public.tournament_registrations set chips = chips + returned where id = note.entry_id and returned <> 0;
  return returned;
end $$;

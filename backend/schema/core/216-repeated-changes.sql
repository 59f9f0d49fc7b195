-- A device that got no answer sends its change again under the same key. What has been done under a key is not done twice.

create table if not exists app.done_changes (
  key uuid primary key,
  done_at timestamptz not null default now()
);
create index if not exists done_changes_done_at_idx on app.done_changes (done_at);

-- A key counts for one procedure (or kind of change) and for one subject, such as a tournament or a player: whoever sends it
-- for anything else is not refused.
create or replace function app.key_of_change(what text, change_key uuid, subject uuid) returns uuid
language sql immutable as $$
  select md5(concat_ws(' ', what, change_key, subject))::uuid
$$;

-- When it was done; null where it has yet to be.
create or replace function app.done_at(what text, change_key uuid, subject uuid default null) returns timestamptz
language sql stable as $$
  select min(done_at) from app.done_changes where key = any (array(
    select app.key_of_change(kind, change_key, known)
    -- Earlier versions left out what it was, and a device may still wait for their answer.
    from unnest(array[what, null]) as kind
      cross join (select subject union all select id from app.former_ids where player_id = subject) as subjects (known)))
$$;

-- Notes that it is done now. False when it was done before; where the first try is still under way, this waits for its end.
create or replace function app.note_change(what text, change_key uuid, subject uuid default null) returns boolean
language plpgsql as $$
begin
  if change_key is null then
    return true;
  elsif app.done_at(what, change_key, subject) is not null then
    return false;
  end if;
  insert into app.done_changes (key) values (app.key_of_change(what, change_key, subject)) on conflict do nothing;
  return found;
end $$;

-- A device that got no answer sends its change again under the same key. What has been done under it is not
-- done twice.

create table if not exists app.done_changes (
  key uuid primary key,
  done_at timestamptz not null default now()
);
create index if not exists done_changes_done_at_idx on app.done_changes (done_at);

-- When it was done; null where it has yet to be. A key says nothing about the changes of another subject, such as a
-- tournament or a player.
create or replace function app.done_at(change_key uuid, subject uuid default null) returns timestamptz
language sql stable as $$
  select done_at from app.done_changes where key = md5(concat_ws(' ', change_key, subject))::uuid
$$;

-- Notes that it is done now. The first try is over when the second one asks.
create or replace function app.is_repeated(change_key uuid, subject uuid default null) returns boolean
language plpgsql as $$
begin
  if change_key is null then
    return false;
  end if;
  insert into app.done_changes (key) values (md5(concat_ws(' ', change_key, subject))::uuid) on conflict do nothing;
  return not found;
end $$;

-- A device that got no answer sends its change again under the same key. What has been done under it is not
-- done twice.

create table if not exists app.done_changes (
  key uuid primary key,
  done_at timestamptz not null default now()
);
create index if not exists done_changes_done_at_idx on app.done_changes (done_at);

-- To be asked by a procedure that holds its tournament, so that the first try is over when the second one asks. A key
-- says nothing about the changes of another tournament.
create or replace function app.is_repeated(change_key uuid, tournament uuid) returns boolean
language plpgsql as $$
begin
  if change_key is null then
    return false;
  end if;
  if random() < 0.01 then
    delete from app.done_changes where done_at < now() - interval '60 days';
  end if;
  insert into app.done_changes (key) values (md5(concat_ws(' ', change_key, tournament))::uuid) on conflict do nothing;
  return not found;
end $$;

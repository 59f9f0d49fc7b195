-- Changes that waited on a device for a connection, in their order: [{id, action, payload}], where the action is a
-- procedure that takes a key, and the payload its arguments. They are a director's, about tournaments that he runs. One
-- transaction, so that every screen in the hall reads once. Each change stands for itself all the same: a refused one is
-- answered with its reason and undoes no other. One that was made may have a message without a code: what its director has to
-- see to. Whatever has no answer is sent again: so are those beyond the first hundred, since a tournament is locked until all
-- are done.
create or replace function public.send_waiting_changes(p_changes jsonb)
returns table (id uuid, code text, message text)
language plpgsql set search_path = '' as $$
declare
  change record;
  call text;
begin
  for change in
    select * from jsonb_to_recordset(p_changes) as change (id uuid, action text, payload jsonb) limit 100
  loop
    id := change.id;
    code := null;
    message := null;
    change.payload := change.payload || jsonb_build_object('p_key', change.id);
    select format('select public.%I(%s)', proname, string_agg(
        format('%I => ($1 %s %L)::%s', name, case when type = 'jsonb'::regtype then '->' else '->>' end, name,
               type::regtype), ', '))
      into call
      from pg_catalog.pg_proc, unnest(proargnames[1:pronargs], proargtypes::oid[]) as arguments (name, type)
      where pronamespace = 'public'::regnamespace and proname = change.action
        and 'p_key' = any (proargnames) and change.payload ? name
      group by pg_proc.oid, proname;
    begin
      if call is null then
        raise exception 'Такого действия больше нет' using errcode = 'PT404';
      end if;
      perform app.need_director((change.payload ->> 'p_tournament_id')::uuid);
      perform set_config('platform.told', '', true);
      execute call using change.payload;
      message := nullif(current_setting('platform.told'), '');
    exception when others then
      get stacked diagnostics code = returned_sqlstate, message = message_text;
    end;
    -- In each other's way, or short of something: from here on the device tries again.
    exit when code ~ '^(40|53|55|57)';
    return next;
  end loop;
end $$;

call app.offer_to('authenticated', 'public.send_waiting_changes(jsonb)');

-- Changes that waited for a connection, or for the answer to those before them, in their order: [{id, action, payload}], where the
-- action is a procedure that takes a key, and the payload its arguments. They are a director's, about tournaments that he runs. One
-- transaction, so that every screen in the hall reads once. Each change stands for itself all the same: a refused one is
-- answered with its reason and undoes no other. One that was made has the procedure's answer, and may have a message without a
-- code: what its director has to see to. Whatever has no answer is sent again: so are those beyond the first hundred, since a
-- tournament is locked until all are done.
--
-- What was taken back before it was sent (`is_taken_back`) has not happened, and neither has what takes it back, which names it
-- (`undoes`, with its id and action): nobody's else deed of the same kind is undone in its place.
create or replace function app.is_done(change jsonb, tournament uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select app.done_at(change ->> 'action', (change ->> 'id')::uuid, tournament) is not null
$$;

create or replace function public.send_waiting_changes(p_changes jsonb)
returns table (id uuid, code text, message text, answer jsonb)
language plpgsql set search_path = '' as $$
declare
  change record;
  tournament uuid;
  call text;
begin
  for change in
    select sent.*, told from jsonb_array_elements(p_changes) as told,
      jsonb_to_record(told) as sent (id uuid, action text, payload jsonb, undoes jsonb, is_taken_back boolean)
    limit 100
  loop
    id := change.id;
    code := null;
    message := null;
    answer := null;
    tournament := (change.payload ->> 'p_tournament_id')::uuid;
    change.payload := change.payload || jsonb_build_object('p_key', change.id);
    select format('select %s from public.%I(%s) as answer',
        case when prorettype = 'void'::regtype then 'null::jsonb' when proretset then 'coalesce(jsonb_agg(answer), ''[]'')' else 'to_jsonb(answer)' end,
        proname, string_agg(
          format('%I => ($1 %s %L)::%s', name, case when type = 'jsonb'::regtype then '->' else '->>' end, name,
                 type::regtype), ', '))
      into call
      from pg_catalog.pg_proc, unnest(proargnames[1:pronargs], proargtypes::oid[]) as arguments (name, type)
      where pronamespace = 'public'::regnamespace and proname = change.action
        and 'p_key' = any (proargnames) and change.payload ? name
      group by pg_proc.oid, proname, prorettype, proretset;
    begin
      if call is null then
        raise exception 'Такого действия больше нет' using errcode = 'PT404';
      end if;
      perform app.need_director(tournament);
      if app.is_done(change.told, tournament)
        or change.is_taken_back is not true and (change.undoes is null or app.is_done(change.undoes, tournament))
      then
        perform set_config('platform.told', '', true);
        execute call into answer using change.payload;
        message := nullif(current_setting('platform.told'), '');
      end if;
    exception when others then
      get stacked diagnostics code = returned_sqlstate, message = message_text;
    end;
    -- In each other's way, or short of something: from here on the device tries again.
    exit when code ~ '^(40|53|55|57)';
    return next;
  end loop;
end $$;

call app.offer_to('authenticated', 'public.send_waiting_changes(jsonb)');

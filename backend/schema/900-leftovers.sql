-- What an earlier version has made and these files no longer make would go on being called, or stand beside its
-- successor: a function that gains an argument is another function. So whatever is older than this transaction, in which
-- they all are applied, goes. What belongs to extensions or to another owner stays, and what something else still needs.

do $$
declare
  leftover text;
begin
  if age((select xmin from pg_proc where oid = 'app.is_service()'::regprocedure)) > 0 then
    raise exception 'Apply all schema files in one transaction';
  end if;
  for leftover in
    with functions as (
      select oid, prokind, xmin from pg_proc
      where pronamespace in ('app'::regnamespace, 'public'::regnamespace) and proowner = current_user::regrole
        and not exists (select from pg_depend where (classid, objid, deptype) = ('pg_proc'::regclass, pg_proc.oid, 'e'))
    )
    select format('trigger %I on %s', tgname, tgrelid::regclass)
      from pg_trigger join functions on functions.oid = tgfoid where age(pg_trigger.xmin) > 0 and not tgisinternal
    union all
    select format('%s %s', case prokind when 'p' then 'procedure' else 'function' end, oid::regprocedure)
      from functions where age(xmin) > 0
  loop
    begin
      execute 'drop ' || leftover;
      raise notice 'Gone with an earlier version: %', leftover;
    exception when dependent_objects_still_exist or insufficient_privilege then
      raise warning 'Of an earlier version, but not to be removed: %', leftover;
    end;
  end loop;
end $$;

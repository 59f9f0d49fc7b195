-- What earlier versions have made and these files no longer do would go on being called, or stand beside its successor:
-- a function that gains an argument is another function. So whatever is older than the first thing that they make goes.
-- What belongs to extensions or to another owner stays, and what something else still needs.

do $$
declare
  leftover text;
begin
  for leftover in
    with first as (
      select age(xmin) as age from pg_proc where oid = 'app.reset_access(regclass[])'::regprocedure
    ), functions as (
      select oid, prokind, age(xmin) as age from pg_proc
      where pronamespace in ('app'::regnamespace, 'public'::regnamespace) and proowner = current_user::regrole
        and not exists (select from pg_depend where (classid, objid, deptype) = ('pg_proc'::regclass, pg_proc.oid, 'e'))
    )
    select format('trigger %I on %s', tgname, tgrelid::regclass)
      from pg_trigger join functions on functions.oid = tgfoid, first
      where age(pg_trigger.xmin) > first.age and not tgisinternal
    union all
    select format('%s %s', case prokind when 'p' then 'procedure' else 'function' end, functions.oid::regprocedure)
      from functions, first where functions.age > first.age
  loop
    begin
      execute 'drop ' || leftover;
      raise notice 'Gone with an earlier version: %', leftover;
    exception when dependent_objects_still_exist then
      raise warning 'Of an earlier version, but still needed: %', leftover;
    end;
  end loop;
end $$;

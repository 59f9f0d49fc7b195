-- The roles that requests run as, and the right to act as each of them, which no owner has by himself. They belong to the whole
-- server, so a database that is put back elsewhere doesn't bring them: this file runs at each start, and before such a copy.

do $$
declare
  wanted name;
begin
  foreach wanted in array array['anon', 'authenticated', 'service_role'] loop
    if not exists (select from pg_roles where rolname = wanted) then
      execute format('create role %I nologin noinherit %s role %I', wanted,
        case wanted when 'service_role' then 'bypassrls' end, current_user);
    elsif not exists (select from pg_auth_members
                      where roleid = wanted::regrole and member = current_user::regrole) then
      execute format('grant %I to %I', wanted, current_user);
    end if;
  end loop;
exception when insufficient_privilege then
  raise exception 'The database lacks roles, which only a superuser can make. For one start: alter role % superuser',
    quote_ident(current_user);
end $$;

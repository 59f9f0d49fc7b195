-- Whoever has an account writes into lists that everybody reads. What is set here is far more than a club needs, and
-- too little to spoil those lists.

-- The arguments name the columns that may hold more than a line. Longer texts from before may stay.
create or replace function app.refuse_long_texts() returns trigger
language plpgsql as $$
declare
  before constant jsonb := coalesce(to_jsonb(old), '{}');
  long text;
begin
  select left(value, 30) into long from jsonb_each_text(to_jsonb(new))
    where length(value) > case when key = any (tg_argv) then 5000 else 200 end and value is distinct from before ->> key
    limit 1;
  if found and not app.is_service() then
    raise exception 'Слишком длинный текст: «%…»', long;
  end if;
  return new;
end $$;

-- Checks all text columns of a table, also future ones. `long_texts` may hold more than a line. Generated columns count as
-- changed with any other.
create or replace procedure app.limit_texts(target regclass, variadic long_texts text[])
language plpgsql as $$
declare
  texts constant text := (
    select string_agg(quote_ident(attname), ', ') from pg_attribute
    where attrelid = target and atttypid = 'text'::regtype and attgenerated = '' and not attisdropped);
begin
  execute format('create trigger refuse_long_texts before insert or update of %s on %s
    for each row execute function app.refuse_long_texts(%s)',
    texts, target, (select string_agg(quote_literal(name), ', ') from unnest(long_texts) as name));
end $$;
call app.limit_texts('players', 'avatar_url');
call app.limit_texts('clans', 'description', 'logo_url', 'mini_app_url');
call app.limit_texts('tournaments', 'description', 'background_image_url');
-- A club's pages hold whole pictures, but its address stands beside its tournaments.
create or replace trigger refuse_long_texts before insert or update on club_content
  for each row when (new.content_type = 'contact')
  execute function app.refuse_long_texts('content_value', 'meta_data');

alter table blind_levels drop constraint if exists blind_levels_most;
alter table blind_levels add constraint blind_levels_most check (level <= 500) not valid;
alter table tournaments drop constraint if exists tournaments_start_time;
alter table tournaments add constraint tournaments_start_time
  check (start_time between '2000-01-01' and '2100-01-01') not valid;

-- How many rows an account may add in a day: to one table where the trigger says so, else to all others together. The second
-- argument says how many accounts' shares end what a line's newcomers may add.
create or replace function app.count_added() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not app.spend_share(
    case tg_nargs when 0 then 'rows' else tg_table_name end || ' added', coalesce(tg_argv[0], '100000')::integer, '1 day',
    (select count(*)::integer from added), together => coalesce(tg_argv[1], '3')::integer)
  then
    raise exception 'За день добавлено слишком много. Продолжите завтра' using errcode = 'PT429';
  end if;
  return null;
end $$;

-- What everybody reads in lists, or a stranger in his profile.
create or replace trigger count_added after insert on clans
  referencing new table as added for each statement execute function app.count_added(10, 2);
create or replace trigger count_added after insert on tournaments
  referencing new table as added for each statement execute function app.count_added(1000, 1);
create or replace trigger count_added after insert on clan_invitations
  referencing new table as added for each statement execute function app.count_added(500, 3);
create or replace trigger count_added after insert on app.rating_corrections
  referencing new table as added for each statement execute function app.count_added();

-- Texts may be long where somebody writes pages or documents, but a disk has an end. Only what a write changes counts, so
-- nobody runs out of it by pausing a tournament that has a long description.
create or replace function app.count_text() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  before constant jsonb := case tg_op when 'UPDATE' then to_jsonb(old) else '{}' end;
  written constant integer := (
    select coalesce(sum(octet_length(value)), 0) from jsonb_each_text(to_jsonb(new))
    where value is distinct from before ->> key);
begin
  if written > 1000 and not app.spend_share('text', 20000000, '1 day', written, together => 10) then
    raise exception 'За день сохранено слишком много текста. Продолжите завтра' using errcode = 'PT429';
  end if;
  return null;
end $$;

-- A row keeps its id: another one's might be known elsewhere, also after that one is gone.
create or replace function app.refuse_other_id() returns trigger
language plpgsql as $$
begin
  perform app.refuse('Номер записи не меняется');
end $$;

-- Every table that somebody may write to, also those that are yet to come.
do $$
declare
  target regclass;
begin
  for target in
    select pg_class.oid from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r'
      and has_any_column_privilege('authenticated', pg_class.oid, 'insert, update')
  loop
    execute format('create or replace trigger count_text after insert or update on %s for each row
      when (pg_column_size(new.*) > 2000) execute function app.count_text()', target);
    if exists (select from pg_attribute where attrelid = target and attname = 'id') then
      execute format('create trigger keep_id before update of id on %s for each row when (new.id <> old.id)
        execute function app.refuse_other_id()', target);
    end if;
    if not exists (select from pg_trigger where tgrelid = target and tgname = 'count_added') then
      execute format('create trigger count_added after insert on %s referencing new table as added
        for each statement execute function app.count_added()', target);
    end if;
  end loop;
end $$;

-- Storing a tournament's results locks its players, and no other tournament with one of them can end meanwhile. So fields
-- are limited.
create or replace function app.refuse_endless_fields() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (
    select from public.tournament_registrations where tournament_id in (select tournament_id from added)
    group by tournament_id having count(*) > 3000)
  then
    raise exception 'В турнире может быть не больше 3000 участников';
  end if;
  return null;
end $$;
create or replace trigger refuse_endless_fields after insert on tournament_registrations
  referencing new table as added for each statement execute function app.refuse_endless_fields();

-- Which part of the last room on the disk is kept from what an account writes: all clubs stop once it is full.
create or replace function app.disk_kept_from(account uuid) returns numeric
language sql stable security definer set search_path = '' as $$
  with own as (select id from public.players where account in (user_id, auth_id)),
  staff as (
    select from public.clans where owner_id = account or don_player_id in (select id from own)
    union all
    select from public.club_staff where is_active and accepted_at is not null and player_id in (select id from own)
    union all
    select from public.user_roles where user_id = account)
  select 0.25 * (app.is_newcomer(account)::integer + (not exists (select from staff))::integer)
$$;
revoke all on function app.disk_kept_from(uuid) from public;

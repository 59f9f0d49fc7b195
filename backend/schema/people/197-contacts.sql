-- How somebody is reached, and what two people's contacts say about whether they are one.

set local check_function_bodies = off;

do $$ begin
  create type app.contacts as (email text, phone text, telegram text, telegram_username text);
exception when duplicate_object then
  null;
end $$;

-- Signs without a width, which come along with copied contacts.
create or replace function app.without_unseen(typed text) returns text
language sql immutable parallel safe as $$
  select translate(typed, e'\u00ad\u200b\u200e\u200f\u202a\u202b\u202c\u202d\u202e\u2060\u2066\u2067\u2068\u2069\ufeff', '')
$$;

-- Contacts as forms, spreadsheets and accounts have them, in the form in which they are stored. Addresses that the
-- system made up say nothing about a person, nor do the dashes and the «нет» that lists have in place of a contact. A Telegram
-- account is digits, also where its name was asked for; whatever else was typed there is its name, often as a link.
create or replace function app.read_contacts(person jsonb) returns setof app.contacts
language sql immutable as $$
  select
    case when email ~ '^[^@\s]+@[^@\s]+$' and not app.is_made_up(email) then email end,
    case when phone ~ '(\d.*){5}' then regexp_replace(phone, '[^0-9+]', '', 'g') end,
    case when telegram ~ '^[0-9]+$' then telegram when username ~ '^[0-9]{5,}$' then username end,
    substring(lower(btrim(regexp_replace(
      coalesce(username, telegram), '^(@|(https?://)?(t|telegram)\.me/@?)|[/?].*$', '', 'gi'))) from '^[a-z][a-z0-9_]{3,31}$')
  from (
    select nullif(lower(btrim(app.without_unseen(typed ->> 'email'))), '') as email, typed ->> 'phone' as phone,
      nullif(btrim(app.without_unseen(typed ->> 'telegram')), '') as telegram,
      nullif(btrim(app.without_unseen(typed ->> 'telegram_username')), '') as username
    -- Keeps the planner from working `person` out for each of them.
    from (select person as typed offset 0) as given
  ) as sent
$$;

-- Earlier versions stored such signs as contacts, and whoever had the same one was taken for the same person.
do $$
declare
  place regclass;
begin
  if not app.is_to_repair('dashes for contacts') then
    return;
  end if;
  foreach place in array array['players', 'club_contacts']::regclass[] loop
    execute format($update$
      update %s as stored set (email, phone, telegram, telegram_username) = (
          select substring(stored.email from '.*@.*'), case when known.phone is not null then stored.phone end,
            case when num_nonnulls(known.telegram, known.telegram_username) > 0 then stored.telegram end,
            substring(stored.telegram_username from '(?i).*[a-z0-9_]{4}.*')
          from app.read_contacts(to_jsonb(stored)) as known)
        where email !~ '@' or phone !~ '(\d.*){5}' or telegram !~* '[a-z0-9_]{4}' or telegram_username !~* '[a-z0-9_]{4}'
    $update$, place);
  end loop;
end $$;

create or replace function app.has_contacts(person jsonb) returns boolean
language sql immutable as $$
  select not contacts is null from app.read_contacts(person) as contacts
$$;

-- The contact that two people share, the one that says most first: 1 a Telegram name, which may have passed to another
-- account, 2 a Telegram account, 3 a number, 4 an address. 0 when they have different ones of a kind, null when nothing
-- tells. In PL/pgSQL, which is faster where it is asked for each line of a list.
create or replace function app.shared_contact(one app.contacts, other app.contacts) returns integer
language plpgsql immutable as $$
begin
  return case
    when one.telegram_username = other.telegram_username and (one.telegram <> other.telegram) is not true then 1
    when one.telegram = other.telegram then 2
    when length(one.phone) >= 7 and app.phone_key(one.phone) = app.phone_key(other.phone) then 3
    when one.email = other.email then 4
    when one.telegram_username <> other.telegram_username or one.telegram <> other.telegram
      or app.phone_key(one.phone) <> app.phone_key(other.phone) or one.email <> other.email then 0
  end;
end $$;

-- What an account has proven about its holder, by a letter, a code or Telegram's signature. What he typed proves nothing.
create or replace function app.proven_contacts(account uuid) returns jsonb
language sql stable as $$
  select jsonb_build_object(
    'account', account,
    'email', case when email_confirmed_at is not null then email end,
    'phone', case when phone_confirmed_at is not null then phone end,
    'telegram', raw_app_meta_data ->> 'telegram_id',
    'telegram_username', raw_app_meta_data ->> 'telegram_username')
  from auth.users where id = account
$$;

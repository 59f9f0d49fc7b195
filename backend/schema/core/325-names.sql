-- Names that people give, to themselves, their clubs, tournaments or whatever comes yet: what nobody sees is left out of them,
-- since it makes two names of one, a name of nothing, or turns round what stands beside it.

-- «Cергей» with a Latin C, typed before the keyboard was switched, is nobody else, and isn't found by his name. What is seen stays the
-- same. A word of both alphabets that neither can write alone is meant so.
create or replace function app.in_one_alphabet(name text) returns text
language sql immutable parallel safe as $$
  select case when name !~ '[A-Za-z]' or name !~ '[А-Яа-я]' then name else (
    select string_agg(case
        when word !~ '[A-Za-z]' or word !~ '[А-Яа-я]' then word
        when word !~ '[DFGIJLNQRSUVWZbdfghijklmnqrstuvwz]' then translate(word, 'ABCEHKMOPTXYaceopxy', 'АВСЕНКМОРТХУасеорху')
        when word !~ '[БГДЁЖЗИЙЛПФЦЧШЩЪЫЬЭЮЯбвгдёжзийклмнптфцчшщъыьэюя]' then translate(word, 'АВСЕНКМОРТХУасеорху', 'ABCEHKMOPTXYaceopxy')
        else word end, '' order by place)
    from regexp_matches(name, '[[:alpha:]]+|[^[:alpha:]]+', 'g') with ordinality as found (words, place)
      cross join lateral (select words[1]) as one (word)) end
$$;

-- Signs that join pictures, such as the members of a family, stay between them. Accents stay, too, but not towers of them, which
-- would cover the lines above.
create or replace function app.clean_name(name text) returns text
language sql immutable parallel safe as $$
  select app.in_one_alphabet(btrim(regexp_replace(regexp_replace(regexp_replace(normalize(name, nfc),
    '[\u0001-\u0008\u000e-\u001f\u007f-\u0084\u0086-\u009f\u00ad\u034f\u061c\u115f\u1160\u17b4\u17b5\u180b-\u180f'
      '\u200b\u200c\u200e\u200f\u202a-\u202e\u2060-\u206f\u2800\u3164\ufe00-\ufe0e\ufeff\uffa0\ufff0-\ufffc'
      '\U0001d173-\U0001d17a\U000e0000-\U000e0fff]|(?<![\u00a9-\u00ae\u2190-\u3299\ufe0f\U0001f000-\U0001faff])[\u200d\ufe0f]',
    '', 'g'), '([\u0300-\u036f\u0483-\u0489\u1ab0-\u1aff\u1dc0-\u1dff\u20d0-\u20ff]{2})[\u0300-\u036f\u0483-\u0489\u1ab0-\u1aff\u1dc0-\u1dff\u20d0-\u20ff]+',
    '\1', 'g'), '[\s\u0085\u00a0\u1680\u2000-\u200a\u2028\u2029\u202f\u205f\u3000]+', ' ', 'g')))
$$;

-- Whom another service signs in with a name that nobody sees isn't sent away: he gets one that can be read.
create or replace function app.keep_name_clean() returns trigger
language plpgsql as $$
declare
  given constant text := new.name;
  is_person constant boolean := tg_table_name in ('players', 'departed_players');
begin
  new.name := app.clean_name(given);
  if new.name = '' and btrim(given) <> '' then
    if not app.is_service() then
      raise exception '% не видно. Напишите его буквами или цифрами', case when is_person then 'Имя' else 'Название' end;
    end if;
    new.name := case when is_person then 'Игрок' else 'Без названия' end;
  end if;
  return new;
end $$;

-- Every table whose rows have names, also those that are yet to come.
do $$
declare
  are_clean constant boolean := not app.is_to_repair('names', 'app.clean_name(text)');
  target regclass;
  club record;
  nth integer;
begin
  for target in
    select attrelid from pg_attribute join pg_class on pg_class.oid = attrelid
    where relnamespace = 'public'::regnamespace and relkind = 'r' and attname = 'name' and atttypid = 'text'::regtype
  loop
    execute format('create or replace trigger a_keep_name_clean before insert or update of name on %s
                    for each row execute function app.keep_name_clean()', target);
    continue when are_clean;
    if target <> 'clans'::regclass then
      execute format('update %s set name = name where name <> app.clean_name(name)', target);
    end if;
  end loop;

  -- Of several clubs that would now be called the same, the younger ones get a number.
  for club in
    select * from (
      select id, app.clean_name(name) as name, name <> app.clean_name(name) as is_changed,
        row_number() over (partition by app.clean_name(name) order by created_at, id) as place
      from clans where not are_clean
    ) as named where is_changed or place > 1 order by place desc
  loop
    nth := club.place;
    loop
      begin
        update clans set name = concat_ws(' ', club.name, nullif(nth, 1)) where id = club.id;
        exit;
      exception when unique_violation then
        nth := nth + 1;
      end;
    end loop;
  end loop;
end $$;

-- Records that lie in one text and that several people change at once. Only what is named changes, at any depth, and null
-- takes it away; the rest stays as somebody else may just have stored it.

create or replace function app.merge_records(stored jsonb, changes jsonb) returns jsonb
language plpgsql immutable set search_path = '' as $$
begin
  if jsonb_typeof(stored) = 'object' and jsonb_typeof(changes) = 'object' then
    return stored || (
      select coalesce(jsonb_object_agg(key, app.merge_records(stored -> key, value)), '{}') from jsonb_each(changes));
  end if;
  return changes;
end $$;

-- A change that is no record is the new text. A record that can't be read is begun anew, and what it doesn't name is taken
-- from the defaults.
create or replace function app.change_text(stored text, change jsonb, defaults jsonb default '{}') returns text
language plpgsql immutable set search_path = '' as $$
begin
  if jsonb_typeof(change) <> 'object' then
    return change #>> '{}';
  end if;
  return jsonb_strip_nulls(app.merge_records(defaults || coalesce(stored::jsonb, '{}'), change));
exception when data_exception then
  return jsonb_strip_nulls(defaults || change);
end $$;

-- What all results are counted by, and where seats and bets stand on the drawn tables.
create or replace function public.change_shared_setting(p_key text, p_changes jsonb, p_defaults jsonb default '{}')
returns void
language sql set search_path = '' as $$
  insert into public.cms_settings as stored (setting_key, setting_value, setting_type, category, is_public, description)
  select key, app.change_text(null, p_changes, p_defaults), 'json', category, is_public, description
  from (values
    ('rating_system_config', 'rating_system', false, 'Настройки рейтинговой системы RPS'),
    ('poker_table_calibration', 'poker', true, 'Калибровка позиций игроков и ставок на покерном столе')
  ) as shared (key, category, is_public, description)
  where key = p_key
  on conflict (setting_key) do update set
    setting_value = app.change_text(stored.setting_value, p_changes, p_defaults)
$$;

-- How a club's site looks at a desk, by key: a text, or what changes of a record.
create or replace function public.change_club_look(p_clan_id uuid, p_changes jsonb) returns void
language sql set search_path = '' as $$
  insert into public.club_content as stored (clan_id, content_type, content_key, content_value, title)
  select p_clan_id, 'desktop', key, app.change_text(null, change), key from jsonb_each(p_changes) as sent (key, change)
  on conflict (clan_id, content_type, content_key) do update
    set content_value = app.change_text(stored.content_value, p_changes -> stored.content_key)
$$;

call app.offer_to('authenticated',
  'public.change_shared_setting(text, jsonb, jsonb)',
  'public.change_club_look(uuid, jsonb)');

-- Pages show pictures only from their own server, since any other would learn who looks at them. Pictures at other
-- addresses, such as those that come with Telegram and VK accounts, are copied into the file store, a few at a time.

-- When a copy was tried last; what can't be had today may be there tomorrow.
create table if not exists app.outside_pictures (
  address text primary key,
  tried_at timestamptz not null default now()
);

-- `owner` is the club, the player or the account that shows it; null for the site's own.
create or replace view app.shown_pictures as
  select logo_url as address, id as owner from public.clans
  union all select avatar_url, case when user_id is null then clan_id else id end from public.players
  union all select avatar_url, user_id from public.profiles
  union all select background_image_url, clan_id from public.tournaments
  union all select og_image, clan_id from public.clan_seo
  union all select favicon_url, clan_id from public.clan_seo
  union all select og_image, null from public.cms_seo
  union all select image_url, null from public.cms_gallery
  union all select setting_value, null from public.cms_settings where setting_type = 'image'
  union all select content_value, clan_id from public.club_content where content_key ~ '^photo_|_banner$|_icon_url$'
  union all select content_value, null from public.cms_content where content_key ~ 'image|photo|avatar|picture'
  union all select found[1], null from public.cms_content
    cross join regexp_matches(content_value, '(?:src=|"(?:image|author_avatar)": ?)\\?["'']([^"''\\]+)', 'g') as found;

-- One of each owner in turn, and guests, of whom there can be any number, count as one: so nobody's thousands of dead addresses
-- hold up the others'.
create or replace function public.take_outside_pictures() returns setof text
language sql security definer set search_path = '' as $$
  with waiting as (
    select address, tried_at, row_number() over (
      partition by case when exists (select from app.guests where player_id = owner) then 'guests' else owner::text end
      order by tried_at nulls last) as turn
    from (select distinct address, owner from app.shown_pictures) as shown
      left join app.outside_pictures as tried using (address)
    -- Files of the store are shown from here, whatever server their address names.
    where address ~ '^https?://' and address !~ '/storage/v1/object/public/' and length(address) < 2000
  )
  insert into app.outside_pictures as known (address)
    select address from waiting where coalesce(tried_at < now() - interval '1 day', true)
    group by address order by min(turn) limit 3
  on conflict (address) do update set tried_at = now()
  returning address
$$;

create or replace function public.replace_outside_picture(p_before text, p_after text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  update public.clans set logo_url = p_after where logo_url = p_before;
  update public.players set avatar_url = p_after where avatar_url = p_before;
  update public.profiles set avatar_url = p_after where avatar_url = p_before;
  update public.tournaments set background_image_url = p_after where background_image_url = p_before;
  update public.clan_seo set og_image = p_after where og_image = p_before;
  update public.clan_seo set favicon_url = p_after where favicon_url = p_before;
  update public.cms_seo set og_image = p_after where og_image = p_before;
  update public.cms_gallery set image_url = p_after where image_url = p_before;
  update public.cms_settings set setting_value = p_after
    where setting_type = 'image' and setting_value = p_before;
  update public.club_content set content_value = p_after where content_value = p_before;
  update public.cms_content set content_value = p_after where content_value = p_before;
  -- In a longer text it ends with a quotation mark, or with what stands before one in a list.
  update public.cms_content set content_value = replace(replace(replace(content_value,
      p_before || '"', p_after || '"'), p_before || '''', p_after || ''''), p_before || '\', p_after || '\')
    where strpos(content_value, p_before) > 0;
  delete from app.outside_pictures where address = p_before;
end $$;

-- Files that something has shown: each goes when nothing does any more. So do those that people have stored and nobody has chosen
-- within a day.
drop table if exists app.former_pictures;
create table if not exists app.former_files (
  bucket_id text,
  name text,
  due_at timestamptz not null default now(),
  primary key (bucket_id, name)
);
-- Until when files were stored that have been looked through.
create table if not exists app.chosen_files (stored_until timestamptz not null);

-- What is deleted or changed can be taken back for a moment, but for players' own pictures.
create or replace function app.note_former_files() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into app.former_files (bucket_id, name, due_at)
    select distinct file[1], file[2], now() + case when tg_table_name not in ('players', 'profiles') then interval '10 minutes' else '0' end
    from regexp_matches(to_jsonb(old) ->> tg_argv[0], '/storage/v1/object/public/([\w-]+)/([^"''\\?#<>()\s]+)', 'g') as file
    where to_jsonb(old) ->> tg_argv[0] is distinct from to_jsonb(new) ->> tg_argv[0]
    on conflict (bucket_id, name) do update set due_at = excluded.due_at;
  return null;
end $$;

do $$
declare
  place record;
begin
  for place in select * from (values
    ('players', 'avatar_url'), ('profiles', 'avatar_url'), ('clans', 'logo_url'), ('tournaments', 'background_image_url'),
    ('club_content', 'content_value'), ('clan_seo', 'og_image'), ('clan_seo', 'favicon_url'), ('clan_legal_documents', 'file_url'),
    ('cms_gallery', 'image_url'), ('cms_content', 'content_value'), ('cms_settings', 'setting_value'), ('cms_seo', 'og_image')
  ) as places (shown_by, at) loop
    execute format('create or replace trigger %I after delete or update of %I on public.%I
      for each row execute function app.note_former_files(%L)', 'note_former_' || place.at, place.at, place.shown_by, place.at);
  end loop;
end $$;

create or replace function app.is_shown(file text) returns boolean
language sql stable set search_path = '' as $$
  select exists (select from app.shown_pictures where strpos(address, file) > 0)
    or exists (select from public.club_content where strpos(content_value, file) > 0)
    or exists (select from public.clan_legal_documents where strpos(file_url, file) > 0)
    or exists (select from public.cms_content where strpos(content_value, file) > 0)
    or exists (select from public.cms_settings where strpos(setting_value, file) > 0)
$$;

create or replace function public.find_former_files() returns table (bucket_id text, name text)
language plpgsql security definer set search_path = '' as $$
declare
  stored_since constant timestamptz := coalesce((select max(stored_until) from app.chosen_files), '-infinity');
begin
  if stored_since < now() - interval '25 hours' then
    delete from app.chosen_files;
    insert into app.chosen_files values (now() - interval '1 day');
    -- What editors store they may show elsewhere.
    insert into app.former_files (bucket_id, name)
      select file.bucket_id, file.name from storage.objects as file
      where created_at >= stored_since and created_at < now() - interval '1 day' and (file.bucket_id in ('club-pwa-icons', 'legal-docs')
        or file.bucket_id = 'gallery' and file.name ~ '^(avatars|outside|tournament-backgrounds)/')
    on conflict do nothing;
  end if;
  return query
    with due as materialized (
      select former.bucket_id, former.name from app.former_files as former where due_at <= now() limit 20
    ), kept as (
      delete from app.former_files as former using due
        where (former.bucket_id, former.name) = (due.bucket_id, due.name) and (app.is_shown(due.name) or not exists (
          select from storage.objects as file where (file.bucket_id, file.name) = (due.bucket_id, due.name)))
        returning former.name
    )
    select due.bucket_id, due.name from due where due.name not in (select kept.name from kept);
end $$;

call app.offer_to('service_role',
  'public.take_outside_pictures()',
  'public.replace_outside_picture(text, text)',
  'public.find_former_files()');

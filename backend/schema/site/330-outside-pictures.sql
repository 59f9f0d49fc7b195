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

-- Files with pictures that players had: each goes when no page shows it any more. Those that were stored and never chosen go
-- as well.
create table if not exists app.former_pictures (name text primary key);

create or replace function app.picture_file(address text) returns text
language sql immutable as $$
  select substring(address from '/storage/v1/object/public/gallery/((?:avatars|outside)/[^?#]+)')
$$;

do $$ begin
  if app.is_to_repair('pictures left over') then
    insert into app.former_pictures
      select name from storage.objects as file
      where bucket_id = 'gallery' and name like 'avatars/%' and created_at < now() - interval '1 day'
        and not exists (select from players where app.picture_file(avatar_url) = file.name)
    on conflict do nothing;
  end if;
end $$;

create or replace function app.note_former_picture() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  file constant text := app.picture_file(old.avatar_url);
begin
  insert into app.former_pictures select file where file is not null on conflict do nothing;
  return null;
end $$;
create or replace trigger note_former_picture after delete or update of avatar_url on players
  for each row execute function app.note_former_picture();

create or replace function public.find_former_pictures() returns setof text
language plpgsql security definer set search_path = '' as $$
declare
  names constant text[] := array(select name from app.former_pictures limit 20);
begin
  if names = '{}' then
    return;
  end if;
  delete from app.former_pictures as former where name = any (names) and (
    not exists (select from storage.objects as file where bucket_id = 'gallery' and file.name = former.name)
    or exists (select from app.shown_pictures where strpos(address, former.name) > 0)
    or exists (select from public.club_content where strpos(content_value, former.name) > 0)
    or exists (select from public.cms_content where strpos(content_value, former.name) > 0));
  return query select name from app.former_pictures where name = any (names);
end $$;

call app.offer_to('service_role',
  'public.take_outside_pictures()',
  'public.replace_outside_picture(text, text)',
  'public.find_former_pictures()');

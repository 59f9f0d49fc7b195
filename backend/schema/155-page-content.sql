-- A page's texts are saved together. Whatever its form doesn't know (hidden texts, other keys) stays as it is.

-- `p_items` is a list of {content_key, content_value, content_type, meta_data}. A key has one visible text; without
-- a value it loses it. Keys that begin with `p_replaces` and are not in the list go, too.
create or replace function public.save_page_content(p_page_slug text, p_items jsonb, p_replaces text default null)
returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not app.is_editor() then
    perform app.refuse('Тексты сайта меняют его редакторы');
  end if;
  perform pg_advisory_xact_lock(hashtext('page ' || p_page_slug));
  delete from public.cms_content as stored where page_slug = p_page_slug and is_active and (
    exists (select from jsonb_array_elements(p_items) as item
      where item ->> 'content_key' = stored.content_key and item ->> 'content_value' is null)
    or starts_with(content_key, p_replaces) and content_key not in (
      select item ->> 'content_key' from jsonb_array_elements(p_items) as item)
    -- One visible row a key: the one that the editors show.
    or exists (select from public.cms_content as twin where twin.page_slug = p_page_slug and twin.is_active
      and twin.content_key = stored.content_key and twin.id > stored.id));
  update public.cms_content as stored set content_value = sent.content_value,
      content_type = coalesce(sent.content_type, stored.content_type), meta_data = coalesce(sent.meta_data, stored.meta_data)
    from jsonb_populate_recordset(null::public.cms_content, p_items) as sent
    where stored.page_slug = p_page_slug and stored.is_active and stored.content_key = sent.content_key;
  insert into public.cms_content (page_slug, content_key, content_value, content_type, meta_data)
    select p_page_slug, content_key, content_value, coalesce(content_type, 'text'), meta_data
    from jsonb_populate_recordset(null::public.cms_content, p_items) as sent
    where content_value is not null and not exists (
      select from public.cms_content as stored
      where stored.page_slug = p_page_slug and stored.is_active and stored.content_key = sent.content_key);
end $$;
call app.offer_to('authenticated', 'public.save_page_content(text, jsonb, text)');

-- A picture has a new file: whatever page of the site showed the old one shows this.
create or replace function public.replace_picture_address(p_before text, p_after text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not app.is_admin() then
    perform app.refuse('Изображения сайта меняют администраторы');
  end if;
  update public.cms_gallery set image_url = replace(image_url, p_before, p_after)
    where position(p_before in image_url) > 0;
  update public.cms_content set content_value = replace(content_value, p_before, p_after)
    where position(p_before in content_value) > 0;
  update public.cms_seo set og_image = replace(og_image, p_before, p_after) where position(p_before in og_image) > 0;
end $$;
call app.offer_to('authenticated', 'public.replace_picture_address(text, text)');

-- The published articles of the blog, as JSON: all of them with their first words alone, or one as a whole. Null where
-- the list can't be read. Nobody but its editors reads the list itself, which has their drafts.
create or replace function public.blog_posts(p_id text default null) returns text
language plpgsql stable security definer set search_path = '' as $$
declare
  stored jsonb;
begin
  select content_value into stored from public.cms_content
    where page_slug = 'blog' and content_key = 'posts' and is_active order by id desc limit 1;
  return case when stored is not null then (
    select coalesce(jsonb_agg(post || jsonb_build_object('id', id, 'content', case when p_id is null
      then left(regexp_replace(
        regexp_replace(post ->> 'content', '<(script|style)\M.*?</\1\s*>', '', 'gi'), '<[^>]*>', ' ', 'g'), 600)
      else post ->> 'content' end) order by place), '[]')
    from jsonb_array_elements(stored) with ordinality as list (post, place),
      coalesce(post ->> 'id', (place - 1)::text) as id
    where jsonb_typeof(post) = 'object' and post -> 'is_published' is distinct from 'false'
      and (p_id is null or id = p_id)) end;
exception when data_exception then
  return null;
end $$;
call app.offer_to('anon', 'public.blog_posts(text)');

-- A page's texts are saved together. Whatever its form doesn't know (hidden texts, other keys) stays as it is.

-- `p_items` is a list of {content_key, content_value, content_type, meta_data, is_sample}. A key has one visible text;
-- without a value it loses it. A sample takes no place but a sample's. Keys that begin with `p_replaces` and are not in the
-- list go, too.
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
      content_type = coalesce(sent.content_type, stored.content_type), meta_data = coalesce(sent.meta_data, stored.meta_data),
      is_sample = coalesce(sent.is_sample, false)
    from jsonb_populate_recordset(null::public.cms_content, p_items) as sent
    where stored.page_slug = p_page_slug and stored.is_active and stored.content_key = sent.content_key
      and (stored.is_sample or sent.is_sample is not true);
  insert into public.cms_content (page_slug, content_key, content_value, content_type, meta_data, is_sample)
    select p_page_slug, content_key, content_value, coalesce(content_type, 'text'), meta_data, coalesce(is_sample, false)
    from jsonb_populate_recordset(null::public.cms_content, p_items) as sent
    where content_value is not null and not exists (
      select from public.cms_content as stored
      where stored.page_slug = p_page_slug and stored.is_active and stored.content_key = sent.content_key);
end $$;
call app.offer_to('authenticated', 'public.save_page_content(text, jsonb, text)');

-- Of two visible texts of one key pages would show one, and the next saving would delete the other.
create or replace function app.keep_one_visible_text() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from public.cms_content as twin where twin.page_slug = new.page_slug
      and twin.content_key = new.content_key and twin.is_active and twin.id <> new.id) then
    perform app.refuse(format('На странице уже стоит другой текст «%s»: сначала скройте его', new.content_key));
  end if;
  return null;
end $$;
create or replace trigger one_visible_text after insert or update of is_active, content_key, page_slug on public.cms_content
  for each row when (new.is_active) execute function app.keep_one_visible_text();

-- A picture has a new file: whatever page of the site showed the old one shows this.
create or replace function public.replace_picture_address(p_before text, p_after text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform app.need_admin('Изображения сайта меняют администраторы');
  update public.cms_gallery set image_url = replace(image_url, p_before, p_after)
    where position(p_before in image_url) > 0;
  update public.cms_content set content_value = replace(content_value, p_before, p_after)
    where position(p_before in content_value) > 0;
  update public.cms_seo set og_image = replace(og_image, p_before, p_after) where position(p_before in og_image) > 0;
end $$;
call app.offer_to('authenticated', 'public.replace_picture_address(text, text)');

-- The blog's articles as its editors have them, drafts too, each with its id; null before anybody has made the list.
create or replace function app.stored_posts() returns jsonb
language sql stable security definer set search_path = '' as $$
  select (
    select coalesce(jsonb_agg(post || jsonb_build_object('id', coalesce(post ->> 'id', (place - 1)::text))
      order by place), '[]')
    from jsonb_array_elements(content_value::jsonb) with ordinality as list (post, place)
    where jsonb_typeof(post) = 'object')
  from public.cms_content where page_slug = 'blog' and content_key = 'posts' and is_active and content_value <> ''
  order by id desc limit 1
$$;

-- Its editors have to show it again first, or they would begin another one.
create or replace function app.is_blog_hidden() returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce(bool_and(not is_active), false)
  from public.cms_content where page_slug = 'blog' and content_key = 'posts' and content_value <> ''
$$;

-- The articles, as JSON: all of them with their first words alone, or one as a whole. Nobody but editors gets drafts, and
-- nobody reads the list itself. Null before there is one, and for visitors also where it can't be read.
create or replace function public.blog_posts(p_id text default null, p_drafts boolean default false) returns text
language plpgsql stable security definer set search_path = '' as $$
declare
  sees_drafts constant boolean := p_drafts and app.is_editor();
  stored jsonb;
begin
  stored := app.stored_posts();
  return case when stored is not null then (
    select coalesce(jsonb_agg(case when p_id is null then post || jsonb_build_object('content', left(regexp_replace(
        regexp_replace(post ->> 'content', '<(script|style)\M.*?</\1\s*>', '', 'gi'), '<[^>]*>', ' ', 'g'), 600))
      else post end order by place), '[]')
    from jsonb_array_elements(stored) with ordinality as list (post, place)
    where (sees_drafts or post -> 'is_published' is distinct from 'false') and (p_id is null or post ->> 'id' = p_id))
    when sees_drafts and app.is_blog_hidden() then '{}' end;
exception when data_exception then
  -- No list: so its editors see that something has to be done about it.
  return case when sees_drafts then '{}' end;
end $$;
call app.offer_to('anon', 'public.blog_posts(text, boolean)');

-- Adds an article, changes what is named of it, or removes it (without changes). The others stay as their own editors have
-- just written them. `p_older` are the articles that stand there before anybody has made the list, `p_seen` is the text
-- that a new one takes the place of: another that somebody has stored meanwhile stays.
create or replace function public.change_blog_post(
  p_id text, p_changes jsonb default null, p_is_new boolean default false, p_older jsonb default '[]',
  p_seen text default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  posts jsonb;
begin
  if not app.is_editor() then
    perform app.refuse('Статьи блога меняют редакторы сайта');
  end if;
  perform pg_advisory_xact_lock(hashtext('page blog'));
  perform from public.cms_content where page_slug = 'blog' and content_key = 'posts' for update;
  if app.is_blog_hidden() then
    perform app.refuse('Блог скрыт: сначала покажите его в управлении контентом');
  end if;
  posts := coalesce(app.stored_posts(), p_older);
  if exists (select from jsonb_array_elements(posts) as post
      where post ->> 'id' = p_id and post ->> 'content' not in (p_seen, p_changes ->> 'content')) then
    perform app.refuse('Текст этой статьи кто-то только что изменил, а ваш ещё не сохранён');
  end if;
  if posts @> jsonb_build_array(jsonb_build_object('id', p_id)) then
    select coalesce(jsonb_agg(case when post ->> 'id' = p_id then post || p_changes else post end order by place), '[]')
      into posts from jsonb_array_elements(posts) with ordinality as list (post, place)
      where post ->> 'id' <> p_id or p_changes is not null;
  elsif p_is_new then
    posts := posts || (p_changes || jsonb_build_object('id', p_id));
  elsif p_changes is not null then
    perform app.refuse('Эту статью кто-то уже удалил');
  end if;
  -- Articles once had a text for each of their fields; the list takes their place.
  perform public.save_page_content('blog', jsonb_build_array(
    jsonb_build_object('content_key', 'posts', 'content_value', posts::text, 'content_type', 'json')), 'post_');
exception when data_exception then
  perform app.refuse('Список статей не читается: его нужно исправить');
end $$;

-- What a player says of the platform is three texts, such as `testimonial_3_name`: the number is its place in the list.
-- `p_changes` has some of name, text, image and rating. Without a place it is added; sent once more with its id, it
-- changes the first one.
create or replace function public.save_testimonial(p_changes jsonb, p_position integer default null, p_id uuid default null)
returns void
language plpgsql security definer set search_path = '' as $$
declare
  page constant text := 'testimonials';
  place integer;
begin
  if not app.is_editor() then
    perform app.refuse('Отзывы на сайте меняют его редакторы');
  end if;
  perform pg_advisory_xact_lock(hashtext('page ' || page));
  select coalesce(max(number) filter (where number = p_position or meta_data ->> 'id' = p_id::text),
      case when p_position is null then coalesce(max(number), 0) + 1 end) into place
    from public.cms_content, cast(substring(content_key from '^testimonial_(\d{1,8})_') as integer) as number
    where page_slug = page;
  if place is null then
    perform app.refuse('Этот отзыв кто-то уже удалил');
  end if;
  perform public.save_page_content(page, (
    select coalesce(jsonb_agg(jsonb_build_object('content_key', format('testimonial_%s_%s', place, field),
      'content_value', value, 'content_type', case field when 'image' then 'image' else 'text' end)), '[]')
    from jsonb_each_text(p_changes) as changed (field, value) where field in ('name', 'text', 'image')));
  update public.cms_content set meta_data = coalesce(meta_data, '{}') || jsonb_strip_nulls(
      jsonb_build_object('rating', p_changes -> 'rating', 'position', place, 'id', p_id))
    where page_slug = page and starts_with(content_key, format('testimonial_%s_', place));
end $$;

call app.offer_to('authenticated',
  'public.change_blog_post(text, jsonb, boolean, jsonb, text)',
  'public.save_testimonial(jsonb, integer, uuid)');

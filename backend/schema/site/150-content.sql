-- Texts, pictures, page heads and settings of the platform's own site.

create table if not exists cms_content (
  id uuid primary key default gen_random_uuid(),
  page_slug text not null,
  content_key text not null,
  content_value text,
  content_type text not null default 'text' check (content_type in ('text', 'html', 'image', 'json')),
  is_active boolean not null default true,
  meta_data jsonb,
  updated_at timestamptz not null default now(),
  -- Stored for editors to begin with. No page shows it until one of them has made it his own.
  is_sample boolean not null default false
);
-- Not unique: an inactive row may share its key with the one that replaced it.
create index if not exists cms_content_page_idx on cms_content (page_slug, content_key);

create table if not exists cms_seo (
  id uuid primary key default gen_random_uuid(),
  page_slug text not null unique,
  meta_title text,
  meta_description text,
  meta_keywords text,
  og_title text,
  og_description text,
  og_image text,
  canonical_url text,
  robots_meta text default 'index, follow'
    check (robots_meta in ('index, follow', 'index, nofollow', 'noindex, follow', 'noindex, nofollow')),
  schema_markup jsonb,
  updated_at timestamptz not null default now()
);

create table if not exists cms_gallery (
  id uuid primary key default gen_random_uuid(),
  title text not null,
  description text,
  image_url text not null,
  alt_text text,
  category text not null default 'general'
    check (category in ('general', 'tournament', 'vip', 'lounge', 'events')),
  display_order integer not null default 0,
  is_featured boolean not null default false,
  is_active boolean not null default true,
  created_at timestamptz not null default now()
);

create table if not exists cms_settings (
  id uuid primary key default gen_random_uuid(),
  setting_key text not null unique check (setting_key <> ''),
  setting_value text,
  setting_type text not null default 'text'
    check (setting_type in ('text', 'number', 'boolean', 'image', 'json')),
  category text not null default 'general'
    check (category in ('general', 'contact', 'social', 'branding',
                        'rating_system', 'rating_profiles', 'poker', 'tracking')),
  description text,
  is_public boolean not null default false,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table if not exists cms_integrations (
  id uuid primary key default gen_random_uuid(),
  integration_name text not null unique,
  integration_type text not null
    check (integration_type in ('bot', 'payment', 'notification', 'webhook', 'fiscal')),
  config jsonb not null default '{}' check (jsonb_typeof(config) = 'object'),
  -- Names only; the credentials themselves lie in cms_integration_keys.
  api_keys jsonb not null default '{}',
  is_active boolean not null default false,
  last_sync timestamptz
);

-- For the service alone. The reference waits for the end of the transaction, because the keys of
-- a new integration are put away before its row is written.
create table if not exists cms_integration_keys (
  integration_id uuid primary key
    references cms_integrations on delete cascade deferrable initially deferred,
  api_keys jsonb not null
);

-- Puts sent credentials away and leaves their names. An empty set changes nothing; in a filled one
-- an empty value keeps what is stored under its name.
create or replace function app.put_away_integration_keys() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  -- An upsert passes here as an insert first, although the integration exists.
  integration uuid := coalesce(
    (select id from public.cms_integrations where integration_name = new.integration_name), new.id);
  keys jsonb := coalesce(
    (select api_keys from public.cms_integration_keys where integration_id = integration), '{}');
begin
  if new.api_keys <> '{}' then
    select coalesce(jsonb_object_agg(name, coalesce(nullif(value, ''), keys ->> name))
                    filter (where value <> '' or keys ? name), '{}')
      into keys
      from jsonb_each_text(new.api_keys) as sent (name, value);
    insert into public.cms_integration_keys (integration_id, api_keys) values (integration, keys)
      on conflict (integration_id) do update set api_keys = excluded.api_keys;
  end if;
  new.api_keys := (select coalesce(jsonb_object_agg(name, null), '{}') from jsonb_object_keys(keys) as name);
  return new;
end $$;
create or replace trigger put_away_keys before insert or update on cms_integrations
  for each row execute function app.put_away_integration_keys();

-- Earlier versions did not mark the front page's samples. They may name the platform as it was called then.
do $$
declare
  name text := (select nullif(trim(setting_value), '') from cms_settings where setting_key = 'site_title');
begin
  if exists (select from information_schema.columns where table_name = 'cms_content' and column_name = 'is_sample') then
    return;
  end if;
  alter table cms_content add column is_sample boolean not null default false;
  update cms_content set is_sample = true
  where page_slug = 'home' and replace(content_value, coalesce(name, 'Tavrello'), 'Tavrello') in (
    'Tavrello', 'Poker Club', 'Премиальный покерный клуб', 'Записаться на турнир', 'Начать играть', 'Рейтинг игроков',
    'Элитные турниры и профессиональный покер в Санкт-Петербурге с рейтинговой системой ELO',
    'Премиальный покерный клуб с рейтингом ELO. Здесь растут, играя с профессионалами.',
    'О Tavrello', 'Мы создаем незабываемые покерные турниры высочайшего уровня, объединяя профессионалов и любителей '
      'игры в атмосфере настоящего спорта и азарта.',
    'Преимущества Tavrello', 'Почему игроки выбирают наши турниры',
    'Профессиональная организация', 'Турниры проводятся по международным стандартам с опытными дилерами',
    'ELO рейтинговая система', 'Уникальная система рейтинга для отслеживания прогресса игроков',
    'Элитная атмосфера', 'Престижные локации и высокий уровень сервиса',
    'Честная игра', 'Рост навыков', 'Рейтинг ELO', 'Сообщество',
    'Рейтинговая система ELO', 'Профессиональная система оценки навыков покерных игроков',
    'Галерея турниров', 'Моменты наших незабываемых игр',
    'Что говорят о нас игроки', 'Отзывы участников турниров Tavrello',
    'Присоединяйтесь к турнирам Tavrello', 'Свяжитесь с нами для участия в турнирах', 'Санкт-Петербург, Россия');
end $$;

call app.keep_updated_at('cms_content', 'cms_seo', 'cms_settings');
call app.publish_changes('cms_content', 'cms_seo');

-- Rights
call app.reset_access('cms_content', 'cms_seo', 'cms_gallery', 'cms_settings', 'cms_integrations',
                      'cms_integration_keys');

grant select on cms_content, cms_seo, cms_gallery, cms_settings to anon;
grant select, insert, update, delete
  on cms_content, cms_seo, cms_gallery, cms_settings, cms_integrations to authenticated;

create policy "everyone reads active texts" on cms_content for select
  using (is_active and (page_slug, content_key) <> ('blog', 'posts'));
create policy "editors keep texts" on cms_content to authenticated using ((select app.is_editor()));

create policy "everyone reads page heads" on cms_seo for select using (true);
create policy "administrators keep page heads" on cms_seo to authenticated using ((select app.is_admin()));

create policy "everyone reads active pictures" on cms_gallery for select using (is_active);
create policy "administrators keep pictures" on cms_gallery to authenticated
  using ((select app.is_admin()));

create policy "everyone reads public settings" on cms_settings for select using (is_public);
create policy "every page knows its name and whether it tells of cookies" on cms_settings for select
  using (setting_key in ('site_title', 'portal_title', 'cookie_consent_enabled'));
-- Every screen that names a pool counts with them, also the clock in the hall, which nobody signs in to.
create policy "everyone reads what ratings follow from" on cms_settings for select using (category = 'rating_system');
create policy "accounts read rating profiles" on cms_settings for select to authenticated
  using (category = 'rating_profiles');
create policy "administrators keep settings" on cms_settings to authenticated
  using ((select app.is_admin()));

create policy "administrators keep integrations" on cms_integrations to authenticated
  using ((select app.is_admin()));

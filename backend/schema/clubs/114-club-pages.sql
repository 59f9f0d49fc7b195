-- A club's own pages and documents, and what only its bot needs.

create table if not exists club_content (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null references clans on delete cascade,
  content_type text not null,
  content_key text not null,
  title text default '',
  content_value text,
  sort_order integer not null default 0,
  is_active boolean not null default true,
  meta_data jsonb,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (clan_id, content_type, content_key)
);

create table if not exists clan_legal_documents (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null references clans on delete cascade,
  doc_type text not null check (doc_type in ('privacy_policy', 'offer_agreement')),
  content_md text,
  version integer not null default 1,
  is_active boolean not null default true,
  file_url text,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  unique (clan_id, doc_type)
);

create table if not exists clan_seo (
  id uuid primary key default gen_random_uuid(),
  clan_id uuid not null unique references clans on delete cascade,
  meta_title text,
  meta_description text,
  meta_keywords text,
  og_title text,
  og_description text,
  og_image text,
  favicon_url text,
  robots_directives text default 'index, follow',
  schema_markup jsonb,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

-- No browser reads this table; `club_telegram` tells the staff what is set.
create table if not exists clan_secrets (
  clan_id uuid primary key references clans on delete cascade,
  telegram_bot_token text,
  telegram_channel_id text,
  updated_at timestamptz not null default now()
);

call app.keep_updated_at('club_content', 'clan_legal_documents', 'clan_seo', 'clan_secrets');
call app.publish_changes('club_content');

-- Of which kinds a club has written texts, hidden ones too: where it has, none of the usual texts stand in their place.
create or replace function public.written_types(p_clan_id uuid) returns text[]
language sql stable security definer set search_path = '' as $$
  select coalesce(array_agg(distinct content_type), '{}') from public.club_content
  where clan_id = p_clan_id and clan_id in (select app.open_clubs())
$$;
call app.offer_to('anon', 'public.written_types(uuid)');

-- Each saving of a document has a number of its own, whoever else saves it at the same moment. Who has accepted one that was
-- deleted since hasn't accepted the next.
create or replace function app.number_wording() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  new.version := 1 + greatest(case tg_op when 'UPDATE' then old.version else 0 end, (
    select max(doc_version) from public.consent_records
    where clan_id = new.clan_id and doc_type = new.doc_type and document_id is distinct from new.id));
  return new;
end $$;
create or replace trigger number_wording
  before insert or update of clan_id, doc_type, content_md, file_url, version on clan_legal_documents
  for each row when (app.writes_directly()) execute function app.number_wording();

call app.reset_access('club_content', 'clan_legal_documents', 'clan_seo', 'clan_secrets');

grant select on club_content to anon, authenticated;
grant insert, update, delete on club_content to authenticated;
create policy "whoever sees the club reads what it shows" on club_content for select
  using (is_active and clan_id in (select app.open_clubs()));
create policy "staff write" on club_content to authenticated
  using ((select app.is_admin()) or clan_id in (select app.my_staff_clubs()));

grant select, insert, update, delete on clan_legal_documents, clan_seo to authenticated;
create policy "players read documents in force" on clan_legal_documents for select to authenticated
  using (is_active and clan_id in (select app.open_clubs()));
create policy "the owner writes" on clan_legal_documents to authenticated using (app.is_club_owner(clan_id));
-- What search engines and messengers see of a club.
grant select on clan_seo to anon;
create policy "whoever sees the club reads its page's head" on clan_seo for select
  using (clan_id in (select app.open_clubs()));
create policy "the owner writes" on clan_seo to authenticated using (app.is_club_owner(clan_id));

-- The caller's clubs, and clubs that he comes to by their address.

-- The platform's administrators may do in each club what its head may.
create or replace function public.get_club_role(p_user_id uuid, p_clan_id uuid) returns text
language sql stable security definer set search_path = '' as $$
  select case
    when p_user_id = auth.uid() and app.is_admin() then (select 'owner' from public.clans where id = p_clan_id)
    when p_user_id = auth.uid() or app.is_admin() then app.club_role_of(p_user_id, p_clan_id) end
$$;

-- The club that the account's screens open: the wanted one, if it runs that, else one it owns, else serves, else the
-- first it joined itself. Administrators have no need to be told where they run nothing.
create or replace function public.get_user_clan_id(p_user_id uuid, p_wanted uuid default null) returns uuid
language sql stable security definer set search_path = '' as $$
  with own as (select id from public.players where p_user_id in (user_id, auth_id)),
  clubs as (
    select id as club from public.clans where owner_id = p_user_id or don_player_id in (select id from own)
    union
    select clan_id from public.club_staff
      where is_active and accepted_at is not null and player_id in (select id from own)
    union
    select clan_id from public.clan_members
      where shares_contacts and player_id in (select id from own) and not app.is_admin()
    union
    select p_wanted where p_user_id = auth.uid() and app.is_admin()
  )
  select club from clubs join public.clans on clans.id = club
  cross join lateral app.club_role_of(p_user_id, club) as role
  where p_user_id = auth.uid() or app.is_admin()
  order by (club = p_wanted and (role <> 'member' or app.is_admin())) is true desc,
    array_position(array['owner', 'admin', 'vovivudu', 'member'], role), created_at
  limit 1
$$;

-- The caller's clubs with his place in each, those that he runs first. Who was only entered by a club has not
-- chosen it.
create or replace function public.get_own_clubs()
returns table (id uuid, name text, logo_url text, primary_color text, subdomain text, custom_domain text, role text)
language sql stable security definer set search_path = '' as $$
  with own as (
    select club from app.my_staff_clubs() as club
    union
    select clan_id from public.clan_members where shares_contacts and player_id in (select app.my_players())
  ),
  placed as (select club, app.club_role(club) as role from own)
  select clan.id, clan.name, clan.logo_url, clan.primary_color, clan.subdomain, clan.custom_domain, placed.role
  from placed join public.clans as clan on clan.id = club
  order by array_position(array['owner', 'admin', 'vovivudu', 'member'], placed.role), clan.created_at
$$;

-- Whoever has the address of a hidden club may come in, but nobody can try them all: those that no club has are counted, for
-- visitors and newcomers by their line, since neither cost anything. Where too many have been tried, only hidden clubs are found
-- that were opened there before, such as the one whose hall it is.
create or replace function app.count_address(club uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  account constant uuid := case when not app.is_newcomer(auth.uid()) then auth.uid() end;
  tries constant text := 'addresses tried ' || coalesce('by ' || account, 'from ' || app.line());
  most constant integer := case when account is null then 200 else 60 end;
  opened constant text := concat('club ', club, ' opened from ', app.line());
begin
  if club is not null and app.spent(opened) > 0 then
    return;
  elsif app.spent(tries) >= most and (club in (select app.my_clubs()) or club in (select app.known_clubs())) is not true then
    raise exception 'Слишком много запросов. Подождите несколько минут' using errcode = 'PT429';
  elsif club is not null then
    perform app.count_spent(opened, '1 month', 1);
  elsif tries is not null then
    perform app.count_spent(tries, '1 hour', 1);
  end if;
end $$;

-- What a club that strangers may find shows at its door.
create or replace function app.seen_at_door(club uuid) returns jsonb
language sql stable set search_path = '' as $$
  with shown as (
    select * from public.club_content where clan_id = club and is_active and content_value <> ''
  )
  select jsonb_build_object(
    'photo', (select content_value from shown
      where content_type = 'gallery' and content_key like 'photo\_%' or content_key = 'desktop_hero_banner'
      order by content_type = 'gallery' desc, sort_order, created_at limit 1),
    'address', (select content_value from shown where content_type = 'contact' and content_key = 'address'))
$$;

-- A club by its address, with the head of its page.
create or replace function public.open_club(
  p_id uuid default null, p_subdomain text default null, p_custom_domain text default null
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  club public.clans;
begin
  select * into club from public.clans
    where id = p_id or subdomain = p_subdomain or custom_domain = p_custom_domain and custom_domain_verified;
  -- Nobody guesses an id.
  if club.is_public is not true and (club.id = p_id) is not true then
    perform app.count_address(club.id);
  end if;
  return case when club.id is not null then to_jsonb(club) - 'owner_id' || jsonb_build_object(
    'clan_seo', (select to_jsonb(seo) from public.clan_seo as seo where clan_id = club.id),
    'door', case when club.is_public then app.seen_at_door(club.id) end) end;
end $$;

-- The documents in force at a club whose present wording the caller has not accepted. Whoever comes to a hidden club reads
-- them before he belongs to it.
create or replace function public.missing_consents(p_clan_id uuid)
returns table (id uuid, doc_type text, content_md text, version integer)
language sql stable security definer set search_path = '' as $$
  select document.id, document.doc_type, document.content_md, document.version
  from public.clan_legal_documents as document
  where clan_id = p_clan_id and is_active and not exists (
    select from public.consent_records as given where user_id = auth.uid()
      and (given.clan_id, given.doc_type, doc_version) = (p_clan_id, document.doc_type, document.version))
  order by document.doc_type
$$;

-- In earlier versions a document that took the place of a deleted one had the same number, and so counted as accepted.
do $$ begin
  if app.is_to_repair('versions of documents') then
    update public.clan_legal_documents as document set version = 1 + accepted.version
      from (select clan_id, doc_type, max(doc_version) as version from public.consent_records
        where document_id is null group by clan_id, doc_type) as accepted
      where (accepted.clan_id, accepted.doc_type) = (document.clan_id, document.doc_type) and document.version <= accepted.version;
  end if;
end $$;

-- Whoever comes to a club himself shares his contacts with it, and so accepts its documents first. Pages know this refusal:
-- they show them and try again.
create or replace function app.insist_on_consent(club uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  asked public.clans;
begin
  select * into asked from public.clans where id = club and require_legal_consent;
  if exists (select from public.missing_consents(asked.id)) then
    raise exception 'Сначала примите условия клуба «%»', asked.name using errcode = 'PT428',
      detail = jsonb_build_object('id', asked.id, 'name', asked.name, 'primary_color', asked.primary_color);
  end if;
end $$;

create or replace function app.insist_in_queue() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.insist_on_consent(clan_id) from public.tournaments
    where id = new.tournament_id and app.owns_player(new.player_id);
  return new;
end $$;
create or replace trigger insist_on_consent before insert on public.tournament_queue
  for each row execute function app.insist_in_queue();

call app.offer_to('authenticated',
  'public.get_club_role(uuid, uuid)',
  'public.get_user_clan_id(uuid, uuid)',
  'public.get_own_clubs()',
  'public.missing_consents(uuid)');
call app.offer_to('anon', 'public.open_club(uuid, text, text)');

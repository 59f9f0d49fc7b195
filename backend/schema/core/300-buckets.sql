-- File buckets: what each takes, and who may put files where. All of them are read by address.

insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types) values
  ('gallery', 'gallery', true, 52428800,
    '{image/png,image/jpeg,image/webp,image/gif,image/avif,image/bmp}'),
  ('testimonials', 'testimonials', true, 5242880,
    '{image/png,image/jpeg,image/webp,image/gif,image/avif,image/bmp}'),
  ('club-pwa-icons', 'club-pwa-icons', true, 10485760, '{image/png,image/jpeg,image/webp,image/gif}'),
  ('legal-docs', 'legal-docs', true, 10485760,
    '{application/msword,application/vnd.openxmlformats-officedocument.wordprocessingml.document}')
on conflict (id) do update set
  public = excluded.public,
  file_size_limit = excluded.file_size_limit,
  allowed_mime_types = excluded.allowed_mime_types;

-- Who keeps a place in a bucket in order: he adds, replaces, lists and removes its files.
create or replace function app.keeps_files(bucket text, path text) returns boolean
language sql stable security definer set search_path = '' as $$
  select case
    when bucket in ('gallery', 'testimonials') then app.is_editor()
    when bucket = 'club-pwa-icons' then app.is_admin()
      or split_part(path, '/', 1) in (select club::text from app.my_staff_clubs() as club)
    when bucket = 'legal-docs' then exists (
      select from public.clans where id::text = split_part(path, '/', 1) and app.is_club_owner(id))
    else false
  end
$$;

drop policy if exists "keepers of the place" on storage.objects;
create policy "keepers of the place" on storage.objects
  using (app.keeps_files(bucket_id, name)) with check (app.keeps_files(bucket_id, name));

drop policy if exists "players add their pictures, staff those of tournaments" on storage.objects;
create policy "players add their pictures, staff those of tournaments" on storage.objects
  for insert to authenticated with check (
    bucket_id = 'gallery'
    and case (storage.foldername(name))[1]
      when 'avatars' then true
      when 'tournament-backgrounds' then exists (select app.my_staff_clubs())
      else false end
    and coalesce((metadata ->> 'size')::bigint, 0) <= 5242880);

-- A full disk would stop every club. The smallest file takes some of it, too.
drop policy if exists "a day's files have an end" on storage.objects;
create or replace function app.count_file(size bigint) returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  if not (app.is_editor() or app.spend_share('files', 100000000, '1 day', greatest(size, 10000)::integer, together => 10)) then
    raise exception 'За день сохранено слишком много файлов. Продолжите завтра' using errcode = 'PT429';
  end if;
  return true;
end $$;
create policy "a day's files have an end" on storage.objects as restrictive
  for insert to authenticated with check (app.count_file(coalesce((metadata ->> 'size')::bigint, 0)));

drop policy if exists "own files" on storage.objects;
create policy "own files" on storage.objects
  for select to authenticated using (owner_id = (select auth.uid())::text);

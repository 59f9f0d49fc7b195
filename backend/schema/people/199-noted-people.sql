-- Somebody without an account belongs to the club that has noted him: `players.clan_id`. So nothing of one club hangs on what
-- another one types about him.

set local check_function_bodies = off;

-- Whether he has no account, and somebody else has noted him. Without a club the platform asks. Whoever had an account once
-- still belongs where he is a member.
create or replace function app.is_noted_elsewhere(player uuid, club uuid) returns boolean
language sql stable as $$
  select exists (
    select from public.players as noted
    where id = player and user_id is null and bot_kind is null and clan_id is distinct from club and not exists (
      select from public.clan_members where player_id = noted.id and clan_id = club))
$$;

-- Whoever is chosen from a list though another club has noted him becomes a person of this one, with the same name. Chosen
-- again, it is he, whatever he calls himself by then.
create or replace function app.as_own(line jsonb, club uuid) returns jsonb
language plpgsql as $$
declare
  chosen constant uuid := line ->> 'player_id';
begin
  if not app.is_noted_elsewhere(chosen, club) then
    return line;
  end if;
  return line || (
    select jsonb_build_object('name', other.name, 'player_id', coalesce((
      select own.id from public.players as own
      where app.words_key(own.name_key) = app.words_key(other.name_key) and own.user_id is null and own.bot_kind is null
        and app.teller(own.clan_id) = app.teller(club)
      order by created_at desc limit 1), (
      select (array_agg(player_id))[1] from app.club_names
      where clan_id = club and words = app.words_key(other.name_key) and not is_typed having count(*) = 1),
      gen_random_uuid()))
    from public.players as other where id = chosen);
end $$;

-- Whom staff write down without saying for which club belongs to one of theirs.
create or replace function app.note_for_own_club() returns trigger
language plpgsql as $$
begin
  new.clan_id := (select club from app.my_staff_clubs() as club limit 1) where not app.is_admin();
  return new;
end $$;
create or replace trigger note_for_own_club before insert on players
  for each row when (new.user_id is null and app.writes_directly()) execute function app.note_for_own_club();

-- Whom the caller has just made belongs where he brings him first, unless somebody has entered him since; nobody brings in whom
-- others have noted.
create or replace function app.keep_noted(player uuid, club uuid) returns void
language plpgsql as $$
begin
  if not app.is_noted_elsewhere(player, club) then
    return;
  end if;
  update public.players set clan_id = club
    where id = player and case when app.is_service() then clan_id is null
      else created_by = auth.uid() and app.reference_to(player) is null end;
  if not found and not app.is_service() then
    perform app.refuse('Этого игрока записал другой клуб, а аккаунта у него нет. Добавьте его по имени');
  end if;
end $$;

create or replace function app.keep_noted_in_club() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.keep_noted(new.player_id, new.clan_id);
  return new;
end $$;
create or replace trigger a_keep_noted before insert on clan_members
  for each row execute function app.keep_noted_in_club();
create or replace trigger a_keep_noted before insert on clan_invitations
  for each row execute function app.keep_noted_in_club();
create or replace trigger a_keep_noted before insert on club_staff
  for each row execute function app.keep_noted_in_club();

create or replace function app.keep_noted_in_tournament() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.keep_noted(new.player_id, clan_id) from public.tournaments where id = new.tournament_id;
  return new;
end $$;
create or replace trigger a_keep_noted before insert on tournament_registrations
  for each row execute function app.keep_noted_in_tournament();

-- Guests play online under a name. Anybody can make as many of them as he likes, so what is free, or has a limit, is for
-- people with an address. A club's head could make as many accounts with his club's own bot, so who came by it is a guest
-- everywhere but in that club.

set local check_function_bodies = off;

create or replace view app.guests as
  select players.id as player_id, app.vouching_club(user_id) as known_in
  from public.players join auth.users on users.id = user_id
  where bot_kind is null
    and (coalesce(nullif(users.email, ''), nullif(users.phone, '')) is null or app.club_vouching_for(users.email) is not null);

-- Pages know this refusal: they say why, ask for an address and try again.
create or replace function app.insist_on_email(player uuid, reason text, club uuid default null) returns void
language plpgsql stable security definer set search_path = '' as $$
begin
  if exists (select from app.guests where player_id = player and (known_in = club) is not true) then
    raise exception 'Сначала добавьте email' using errcode = 'PT426', detail = reason;
  end if;
end $$;

create or replace function app.insist_on_email_in_club(player uuid, club uuid) returns void
language sql stable as $$
  select app.insist_on_email(player, 'Клуб принимает тех, кого может предупредить.', club) where app.owns_player(player)
$$;

create or replace function app.insist_on_email_for_place() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.insist_on_email_in_club(new.player_id, clan_id) from public.tournaments where id = new.tournament_id;
  return new;
end $$;
create or replace trigger insist_on_email before insert on tournament_registrations
  for each row execute function app.insist_on_email_for_place();
create or replace trigger insist_on_email before insert on tournament_queue
  for each row execute function app.insist_on_email_for_place();

-- Guests play online under a name. Anybody can make as many of them as he likes, so what is free, or has a limit, is for
-- people with an address.

set local check_function_bodies = off;

create or replace view app.guests as
  select players.id as player_id from public.players join auth.users on users.id = user_id
  where bot_kind is null and coalesce(nullif(users.email, ''), nullif(users.phone, '')) is null;

-- Pages know this refusal: they say why, ask for an address and try again.
create or replace function app.insist_on_email(player uuid, reason text) returns void
language plpgsql stable security definer set search_path = '' as $$
begin
  if exists (select from app.guests where player_id = player) then
    raise exception 'Сначала добавьте email' using errcode = 'PT426', detail = reason;
  end if;
end $$;

create or replace function app.insist_on_email_for_place() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform app.insist_on_email(new.player_id, 'Клуб держит место для того, кого может предупредить.')
    where app.owns_player(new.player_id);
  return new;
end $$;
create or replace trigger insist_on_email before insert on tournament_registrations
  for each row execute function app.insist_on_email_for_place();
create or replace trigger insist_on_email before insert on tournament_queue
  for each row execute function app.insist_on_email_for_place();

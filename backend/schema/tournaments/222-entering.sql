-- Somebody enters a tournament, or is entered by its staff.

-- Why he can't be entered now.
create or replace function app.bars_entry(tournament public.tournaments, player uuid, is_staff boolean) returns text
language plpgsql as $$
declare
  is_offered constant boolean := exists (select from public.tournament_queue
    where tournament_id = tournament.id and player_id = player and app.is_offered(notified_at));
  refusal constant text := case
    when tournament.id is null then 'Турнир не найден'
    when (is_staff or is_offered) and app.is_finished(tournament.status) then 'Турнир уже завершён'
    when exists (select from public.tournament_registrations
      where tournament_id = tournament.id and player_id = player) then 'Already registered'
    -- He has been promised this place, also if the last one has been given away since.
    when is_offered and tournament.status <> 'cancelled' then null
    when not is_staff and not app.takes_entries(tournament) then 'Регистрация закрыта'
    -- Others may not take what somebody from the queue has been offered; the director decides for himself.
    when app.free_places(tournament) <= case when is_staff then 0 else (
      select count(*) from public.tournament_queue
      where tournament_id = tournament.id and player_id <> player and app.is_offered(notified_at)) end
      then 'Tournament is full' end;
begin
  perform app.insist_on_joining(player, tournament.clan_id) where refusal is null;
  return refusal;
end $$;

create or replace function public.register_tournament_safe(
  p_tournament_id uuid, p_player_id uuid, out success boolean, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.tournaments;
  is_staff boolean := app.runs_tournament(p_tournament_id);
begin
  select * into tournament from public.tournaments where id = p_tournament_id;
  error := case when is_staff or app.owns_player(p_player_id) then app.bars_entry(tournament, p_player_id, is_staff)
    else 'Можно записать только себя' end;
  success := error is null;
  if error <> 'Already registered' then
    return;
  end if;
  -- The lock makes those who enter at the same moment wait for each other, so the limit holds.
  select * into tournament from public.tournaments where id = p_tournament_id for no key update;
  if not is_staff then
    -- A place that has just become free goes to those who wait.
    perform app.offer_places(tournament);
  end if;
  error := app.bars_entry(tournament, p_player_id, is_staff);
  success := error is null;
  -- Where the desk was quicker he has come to the club himself all the same.
  if tournament.clan_id is not null and app.owns_player(p_player_id) and (success or error = 'Already registered') then
    perform app.join_club(p_player_id, tournament.clan_id);
  end if;
  if success then
    if tournament.clan_id is not null then
      perform public.ensure_club_membership(p_player_id, tournament.clan_id);
    end if;
    -- Lists go by the time of registering; `now()` would be the same for all who are entered together.
    insert into public.tournament_registrations (tournament_id, player_id, chips, created_at)
      values (tournament.id, p_player_id, tournament.starting_chips, clock_timestamp());
    delete from public.tournament_queue where tournament_id = tournament.id and player_id = p_player_id;
    perform app.offer_places(tournament);
  end if;
  if success and not is_staff then
    perform app.keep_pace();
  end if;
end $$;

call app.offer_to('authenticated',
  'public.register_tournament_safe(uuid, uuid)');

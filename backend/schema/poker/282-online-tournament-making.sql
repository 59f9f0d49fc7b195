-- How administrators make an online tournament, and take it away before its start.

-- Stores a new tournament with its levels. Only the columns below can be set, not what changes in the course of the
-- tournament.
create or replace function public.create_online_tournament(p_tournament jsonb, p_levels jsonb) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  made uuid;
  columns constant text := (
    select string_agg(quote_ident(key), ', ') from jsonb_object_keys(p_tournament) as key
    where key = any (array[
      'id', 'name', 'description', 'tournament_format', 'buy_in', 'starting_chips', 'guaranteed_prize_pool',
      'min_players', 'max_players', 'players_per_table', 'level_duration', 'action_time_seconds', 'time_bank_initial',
      'time_bank_per_level', 'break_interval', 'break_duration', 'rebuy_enabled', 'rebuy_cost', 'rebuy_chips',
      'rebuy_end_level', 'addon_enabled', 'addon_cost', 'addon_chips', 'addon_level', 'late_registration_enabled',
      'late_registration_level', 'tickets_for_top', 'ticket_value', 'auto_start', 'registration_start',
      'registration_end', 'scheduled_start_at']));
begin
  perform app.need_admin();
  if not exists (
    select from jsonb_populate_recordset(null::public.online_poker_tournament_levels, p_levels) as own
    where not coalesce(own.is_break, false))
  then
    raise exception 'Настройте структуру блайндов';
  end if;
  execute format('insert into public.online_poker_tournaments (%1$s)
    select %1$s from jsonb_populate_record(null::public.online_poker_tournaments, $1)
    on conflict (id) do nothing returning id', columns)
    using p_tournament into made;
  -- Sent once more, as the answer was lost.
  if made is null then
    return p_tournament ->> 'id';
  end if;
  insert into public.online_poker_tournament_levels
      (tournament_id, level, small_blind, big_blind, ante, duration, is_break)
    select made, level, coalesce(small_blind, 0), coalesce(big_blind, 0), coalesce(ante, 0), duration,
      coalesce(is_break, false)
    from jsonb_populate_recordset(null::public.online_poker_tournament_levels, p_levels);
  -- Lobbies show this: it is the most frequent length of the levels.
  update public.online_poker_tournaments set level_duration = (
      select mode() within group (order by duration) from public.online_poker_tournament_levels
      where tournament_id = made and not is_break)
    where id = made;
  return made;
end $$;

create or replace function public.get_online_tournament_totals(
  out total integer, out running integer, out open integer, out prize_pool bigint
)
language sql stable set search_path = '' as $$
  select count(*), count(*) filter (where app.is_in_play(status)), count(*) filter (where status = 'registration'),
    coalesce(sum(tournament.prize_pool), 0)
  from public.online_poker_tournaments as tournament
$$;

-- Only if it hasn't begun, or never will. Players get their diamonds back, and are told.
create or replace function public.delete_online_tournament(p_tournament_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  perform app.need_admin();
  select * into tournament from public.online_poker_tournaments where id = p_tournament_id for no key update;
  if tournament.status <> 'registration' and (tournament.status <> 'cancelled' or tournament.started_at is not null) then
    raise exception 'Турнир уже начался';
  end if;
  perform app.refund_online_entries(tournament, is_told => true);
  delete from public.online_poker_tournaments where id = tournament.id;
end $$;

call app.offer_to('authenticated',
  'public.create_online_tournament(jsonb, jsonb)',
  'public.delete_online_tournament(uuid)',
  'public.get_online_tournament_totals()');

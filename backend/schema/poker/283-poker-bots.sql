-- Bots: those that try out tournaments ('online') and those for cash tables ('cash').

-- Bots for cash tables begin with some diamonds.
create or replace function public.create_poker_bots(p_kind text, p_names text[]) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  made integer;
begin
  perform app.need_admin();
  if p_kind not in ('online', 'cash') or cardinality(p_names) > 100 then
    raise exception 'Столько ботов за раз не создать';
  end if;
  with bots as (
    insert into public.players (name, bot_kind, elo_rating)
      select name, p_kind, case p_kind when 'cash' then 1000 else 1000 + floor(random() * 500) end
      from unnest(p_names) as name where btrim(name) <> ''
      returning id),
  wallets as (
    insert into public.diamond_transactions (player_id, amount, transaction_type, description)
      select id, 100000, 'purchase', 'Стартовые алмазы бота' from bots where p_kind = 'cash')
  select count(*) into made from bots;
  return made;
end $$;

-- As many as fit in; nothing is paid for them.
create or replace function public.register_test_players(
  p_tournament_id uuid, out registered integer, out error text
)
language plpgsql security definer set search_path = '' as $$
declare
  tournament public.online_poker_tournaments;
begin
  perform app.need_admin();
  select * into tournament from public.online_poker_tournaments where id = p_tournament_id for no key update;
  error := case
    when tournament.id is null then 'Турнир не найден'
    when tournament.status <> 'registration' then 'Регистрация закрыта'
    when 'online' = any (app.kept_apart(tournament)) and app.has_entrants(tournament.id, false) then 'В турнир уже записаны люди' end;
  registered := 0;
  if error is null then
    insert into public.online_poker_tournament_participants (tournament_id, player_id, chips)
      select tournament.id, player.id, tournament.starting_chips from public.players as player
      where bot_kind = 'online' and not exists (
        select from public.online_poker_tournament_participants
        where tournament_id = tournament.id and player_id = player.id and status <> 'cancelled')
      order by created_at, name
      limit greatest(0, tournament.max_players - app.entrants_of(tournament.id))
      on conflict (tournament_id, player_id) do update set status = 'registered', chips = excluded.chips;
    get diagnostics registered = row_count;
  end if;
end $$;

-- Except those who still sit somewhere. A tournament in which nobody but test players is left is over with them.
create or replace function public.delete_poker_bots(p_kind text) returns integer
language plpgsql security definer set search_path = '' as $$
declare
  ended uuid[];
begin
  perform app.need_admin();
  if p_kind = 'online' then
    with over as (
      update public.online_poker_tournaments as tournament
        set status = 'cancelled', finished_at = now(), level_end_at = null, deals_at = null
        where app.is_in_play(status) and prize_pool = 0 and app.has_entrants(id, true)
          and not app.has_entrants(id, false)
        returning id)
    select array_agg(id) into ended from over;
    delete from public.poker_table_players as seat using public.poker_tables as held
      where held.id = seat.table_id and held.tournament_id = any (ended);
    update public.poker_tables set closed_at = now() where tournament_id = any (ended);
  end if;
  return app.delete_players(array(
    select id from public.players as player
    where bot_kind = p_kind and p_kind in ('online', 'cash')
      and not exists (select from public.poker_table_players where player_id = player.id)));
end $$;

call app.offer_to('authenticated',
  'public.create_poker_bots(text, text[])',
  'public.register_test_players(uuid)',
  'public.delete_poker_bots(text)');

-- The hands that somebody has played, the newest first, with the cards that he may see: his own and those that were
-- shown. Administrators see them through his eyes. `p_before` is the last hand of the page before.
create or replace function public.get_poker_hands(
  p_player_id uuid, p_table_id uuid default null, p_before uuid default null, p_limit integer default 100,
  p_hand_id uuid default null
)
returns jsonb
language plpgsql stable security definer set search_path = '' as $$
begin
  if not (app.owns_player(p_player_id) or app.is_admin()) then
    perform app.refuse('Историю рук видит только сам игрок');
  end if;
  return (
    with played as (
      select hand.*, own.created_at as played_at
      from public.poker_hand_players as own join public.poker_hands as hand on hand.id = own.hand_id
      where own.player_id = p_player_id and hand.completed_at is not null and not is_void
        and (p_table_id is null or hand.table_id = p_table_id)
        and (p_hand_id is null or hand.id = p_hand_id)
        and (p_before is null or (own.created_at, own.hand_id) < (
          select created_at, hand_id from public.poker_hand_players
          where player_id = p_player_id and hand_id = p_before))
      order by own.created_at desc, own.hand_id desc
      limit least(p_limit, 100)
    )
    select coalesce(jsonb_agg(jsonb_strip_nulls(jsonb_build_object(
        'id', id, 'handNumber', hand_number, 'tableId', table_id,
        'startedAt', started_at, 'completedAt', completed_at,
        'pot', pot, 'communityCards', coalesce(community_cards, '{}'), 'secondBoard', second_board,
        'dealerSeat', dealer_seat, 'smallBlindSeat', small_blind_seat, 'bigBlindSeat', big_blind_seat,
        'smallBlind', small_blind, 'bigBlind', big_blind, 'ante', ante, 'setup', setup,
        'maxSeats', (select max_players from public.poker_tables where id = table_id),
        'tableName', (select name from public.poker_tables where id = table_id),
        'winners', coalesce(winners, '[]'),
        'players', (
          select jsonb_agg(jsonb_build_object(
              'playerId', player.id, 'playerName', player.name, 'avatarUrl', player.avatar_url,
              'seatNumber', seat_number, 'stackStart', stack_start, 'stackEnd', stack_end,
              'holeCards', case when player.id = p_player_id or is_shown then hole_cards end,
              'betAmount', bet_amount, 'isFolded', is_folded, 'isAllIn', is_all_in, 'isShown', is_shown,
              'handRank', hand_rank, 'wonAmount', won_amount) order by seat_number)
          from public.poker_hand_players join public.players as player on player.id = player_id
          where hand_id = played.id),
        'actions', (
          select coalesce(jsonb_agg(jsonb_build_object(
              'seatNumber', seat_number, 'phase', phase, 'actionType', action_type, 'amount', amount)
              order by action_order), '[]')
          from public.poker_actions where hand_id = played.id)
      )) order by played_at desc, id desc), '[]')
    from played);
end $$;

call app.offer_to('authenticated', 'public.get_poker_hands(uuid, uuid, uuid, integer, uuid)');

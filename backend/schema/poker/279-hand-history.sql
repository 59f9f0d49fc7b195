-- What has been played at online tables. Nobody sees another one's cards, unless they were shown; administrators see all
-- of them, once the hand is over.

-- Everybody who sat there, also who is gone since.
create or replace view app.known_players as
  select id, name, name_key, avatar_url from public.players
  union all select id, name, app.name_key(name), null from public.departed_players;

-- Game servers of another make may store the winners as text.
create or replace function app.winners_of(hand public.poker_hands) returns jsonb
language plpgsql immutable as $$
declare
  winners jsonb := hand.winners;
begin
  if jsonb_typeof(winners) = 'string' then
    winners := winners #>> '{}';
  end if;
  return case jsonb_typeof(winners) when 'array' then winners else '[]' end;
exception when invalid_text_representation then
  return '[]';
end $$;

-- One hand, with the cards that `viewer` may see; without one it shows all.
create or replace function app.describe_hand(hand public.poker_hands, viewer uuid default null) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_strip_nulls(jsonb_build_object(
    'id', hand.id, 'handNumber', hand.hand_number, 'tableId', hand.table_id,
    'startedAt', hand.started_at, 'completedAt', hand.completed_at, 'isVoid', hand.is_void,
    'pot', hand.pot, 'communityCards', coalesce(hand.community_cards, '{}'), 'secondBoard', hand.second_board,
    'dealerSeat', hand.dealer_seat, 'smallBlindSeat', hand.small_blind_seat, 'bigBlindSeat', hand.big_blind_seat,
    'isTournament', hand.tournament_level is not null, 'smallBlind', hand.small_blind, 'bigBlind', hand.big_blind, 'ante', hand.ante, 'setup', hand.setup,
    'maxSeats', (select max_players from public.poker_tables where id = hand.table_id),
    'tableName', (
      select concat_ws(' • ', held.name, tournament.name) from public.poker_tables as held
      left join public.online_poker_tournaments as tournament on tournament.id = held.tournament_id
      where held.id = hand.table_id),
    'winners', app.winners_of(hand),
    'players', (
      select coalesce(jsonb_agg(jsonb_build_object(
          'playerId', player_id, 'playerName', coalesce(player.name, 'Игрок'), 'avatarUrl', player.avatar_url,
          'seatNumber', seat_number, 'stackStart', stack_start,
          'stackEnd', coalesce(stack_end, stack_start - bet_amount + coalesce(won_amount, 0)),
          'holeCards', case when viewer is null or player_id = viewer or is_shown then hole_cards end,
          'betAmount', bet_amount, 'isFolded', is_folded, 'isAllIn', is_all_in, 'isShown', is_shown,
          'handRank', hand_rank, 'wonAmount', won_amount) order by seat_number), '[]')
      from public.poker_hand_players left join app.known_players as player on player.id = player_id
      where hand_id = hand.id),
    'actions', (
      select coalesce(jsonb_agg(jsonb_build_object(
          'seatNumber', seat_number, 'phase', phase, 'actionType', action_type, 'amount', amount)
          order by action_order), '[]')
      from public.poker_actions where hand_id = hand.id)))
$$;

-- The hands that somebody has played, the newest first, as he may see them. Administrators see them through his eyes.
-- `p_before` is the last hand of the page before.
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
    select coalesce(jsonb_agg(app.describe_hand(hand, p_player_id) order by played_at desc, hand.id desc), '[]')
    from (
      select own.hand_id, own.created_at as played_at
      from public.poker_hand_players as own join public.poker_hands as hand on hand.id = own.hand_id
      where own.player_id = p_player_id and hand.completed_at is not null
        and not exists (select from app.hand_ends where hand_id = hand.id and seen_at > now())
        and (p_table_id is null or hand.table_id = p_table_id)
        and (p_hand_id is null or hand.id = p_hand_id)
        and (p_before is null or (own.created_at, own.hand_id) < (
          select created_at, hand_id from public.poker_hand_players
          where player_id = p_player_id and hand_id = p_before))
      order by own.created_at desc, own.hand_id desc
      limit least(p_limit, 100)
    ) as played join public.poker_hands as hand on hand.id = hand_id);
end $$;

-- To settle a dispute: one hand with all its cards. Null while it is played.
create or replace function public.get_poker_hand(p_hand_id uuid) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
begin
  perform app.need_admin();
  return (select app.describe_hand(hand) from public.poker_hands as hand
    where id = p_hand_id and completed_at is not null);
end $$;

-- All hands that began in a time, the newest first, by page: one by its number, or those of the tournaments, tables and
-- players that the words name. What names more than a hundred people is looked for among the newest 5,000 hands: whoever means
-- one of them goes on typing. `phase` is the street that a hand has reached, `found` how many there are in all.
create or replace function public.find_poker_hands(
  p_sought text default '', p_since timestamptz default '-infinity', p_until timestamptz default 'infinity',
  p_limit integer default 50, p_offset integer default 0
) returns table (
  id uuid, hand_number integer, table_name text, tournament_name text, phase text, pot bigint, is_void boolean,
  created_at timestamptz, completed_at timestamptz, found integer
)
language plpgsql stable security definer set search_path = '' as $$
declare
  sought constant text := app.name_key(p_sought);
  number constant integer := substring(p_sought from '^\s*#?(\d{1,9})\s*$');
  patterns constant text[] := app.patterns_of(p_sought);
  tables uuid[];
  people uuid[];
  fitting text := 'select id, created_at from public.poker_hands where created_at >= $1 and created_at < $2';
begin
  perform app.need_admin();
  if number is not null then
    fitting := fitting || ' and hand_number = $3';
  elsif sought <> '' then
    tables := array(
      select held.id from public.poker_tables as held
      left join public.online_poker_tournaments as tournament on tournament.id = held.tournament_id
      where app.name_key(concat_ws(' ', held.name, tournament.name)) like all (patterns));
    people := array(select known.id from app.known_players as known where known.name_key like all (patterns));
    if cardinality(people) > 100 then
      p_since := greatest(p_since, (
        select hand.created_at from public.poker_hands as hand where hand.created_at < p_until
        order by hand.created_at desc offset 5000 limit 1));
    end if;
    fitting := fitting || ' and table_id = any ($4) union ' || fitting
      || ' and id in (select hand_id from public.poker_hand_players where player_id = any ($5) and created_at >= $1)';
  end if;
  return query execute '
    with fitting as ' || case when people is null then 'not ' else '' end || 'materialized (' || fitting || ')
    select hand.id, hand.hand_number, held.name, tournament.name,
      case when hand.completed_at is null then hand.phase
        else (array[''flop'', ''turn'', ''river''])[cardinality(hand.community_cards) - 2] end, hand.pot, hand.is_void,
      hand.created_at, hand.completed_at, (select count(*) from fitting)::integer
    from (select id from fitting order by created_at desc, id desc limit $6 offset $7) as page
    join public.poker_hands as hand using (id)
    left join public.poker_tables as held on held.id = hand.table_id
    left join public.online_poker_tournaments as tournament on tournament.id = held.tournament_id
    order by hand.created_at desc, hand.id desc'
    using p_since, p_until, number, tables, people, least(p_limit, 1000), p_offset;
end $$;

call app.offer_to('authenticated',
  'public.get_poker_hands(uuid, uuid, uuid, integer, uuid)',
  'public.get_poker_hand(uuid)',
  'public.find_poker_hands(text, timestamptz, timestamptz, integer, integer)');

-- How somebody plays online, counted over his newest two thousand hands, without revealing his cards. One row for all of
-- them ('all'), one for the newest hundred ('newest') and one for each position. `…_chances` counts the hands in which he
-- could have made that move.
create or replace function public.get_play_figures(p_player_id uuid)
returns table (
  part text, hands integer, vpip integer, pfr integer, three_bets integer, three_bet_chances integer,
  bets integer, calls integer, cbets integer, cbet_chances integer, cbet_folds integer, cbets_faced integer,
  flops integer, showdowns integer, showdowns_won integer
)
language sql stable security definer set search_path = '' as $$
  with played as materialized (
    select own.hand_id, own.is_folded, coalesce(own.won_amount, 0) > 0 as is_won,
      coalesce(cardinality(community_cards), 0) >= 3 as has_flop,
      -- What everybody has to match before the flop: a straddle is twice the big blind.
      big_blind * case when setup -> 'straddles' ->> 0 is null then 1 else 2 end as blind,
      row_number() over (order by own.created_at desc, own.id) as age,
      case own.seat_number
        when dealer_seat then 'BTN' when small_blind_seat then 'SB' when big_blind_seat then 'BB' else 'MP'
      end as position
    from public.poker_hand_players as own join public.poker_hands as hand on hand.id = own.hand_id
    where own.player_id = p_player_id and own.stack_end is not null and not is_void
    order by own.created_at desc, own.id limit 2000
  ), sized as (
    -- An all-in raises if it is more than anybody has bet on the street, or had to.
    select hand_id, player_id, phase, action_type, action_order, player_id = p_player_id as is_own,
      action_type in ('bet', 'raise')
        or action_type = 'all-in'
          and amount > greatest(0, max(amount) over earlier, case phase when 'preflop' then blind end) as is_raise
    from public.poker_actions join played using (hand_id)
    window earlier as (partition by hand_id, phase order by action_order rows between unbounded preceding and 1 preceding)
  ), ordered as (
    select *, not is_raise and action_type in ('call', 'all-in') as is_call,
      count(*) filter (where is_raise) over earlier as raises
    from sized
    window earlier as (partition by hand_id, phase order by action_order rows between unbounded preceding and 1 preceding)
  ), acted as (
    select hand_id,
      bool_or(is_own and phase = 'preflop' and (is_raise or is_call)) as is_in,
      bool_or(is_own and phase = 'preflop' and is_raise) as has_raised,
      bool_or(is_own and phase = 'preflop' and action_type = 'fold') as is_out,
      bool_or(is_own and phase = 'preflop' and raises = 1) as could_three_bet,
      bool_or(is_own and phase = 'preflop' and raises = 1 and is_raise) as has_three_bet,
      count(*) filter (where is_own and phase <> 'preflop' and is_raise) as bets,
      count(*) filter (where is_own and phase <> 'preflop' and is_call) as calls,
      (array_agg(player_id order by action_order desc) filter (where phase = 'preflop' and is_raise))[1] as leader,
      (array_agg(player_id order by action_order) filter (where phase = 'flop' and is_raise))[1] as bettor,
      bool_or(is_own and phase = 'flop' and raises = 0) as could_bet,
      bool_or(is_own and phase = 'flop' and raises = 1) as faced_bet,
      bool_or(is_own and phase = 'flop' and raises = 1 and action_type = 'fold') as has_given_up
    from ordered group by hand_id
  ), judged as (
    select *, coalesce(leader = p_player_id and could_bet, false) as could_cbet,
      coalesce(leader <> p_player_id and bettor = leader and faced_bet, false) as faced_cbet,
      not is_folded and exists (
        select from public.poker_hand_players as other
        where other.hand_id = played.hand_id and player_id <> p_player_id and not other.is_folded) as is_shown
    from played left join acted using (hand_id)
  )
  select counted.part, count(*),
    count(*) filter (where is_in), count(*) filter (where has_raised),
    count(*) filter (where has_three_bet), count(*) filter (where could_three_bet),
    coalesce(sum(bets), 0), coalesce(sum(calls), 0),
    count(*) filter (where could_cbet and bettor = p_player_id), count(*) filter (where could_cbet),
    count(*) filter (where faced_cbet and has_given_up), count(*) filter (where faced_cbet),
    count(*) filter (where has_flop and is_out is not true),
    count(*) filter (where is_shown), count(*) filter (where is_shown and is_won)
  from judged cross join lateral (
    values ('all'), (position), (case when age <= 100 then 'newest' end)) as counted (part)
  where counted.part is not null group by counted.part
$$;

call app.offer_to('anon', 'public.get_play_figures(uuid)');

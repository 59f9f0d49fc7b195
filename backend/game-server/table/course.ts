/*
 * Turns the steps of a poker hand into a list of moments, each pairing the hand as it then stands
 * with the messages that go with it. One function opens a hand and the other applies a single act;
 * both keep nothing between calls, so the caller has to carry the returned hand forward. Messages
 * are functions, which lets those showing state or a player's own cards be built from what they
 * are handed when told.
 */
import type { ActionType } from '../../../src/poker/protocol.ts'
import type { SeatRecord } from '../records.ts'
import { STRADDLE } from '../rules/blinds.ts'
import { type Act, actOnStreet, goOn, type Hand } from '../rules/hand.ts'
import type { NotedAct } from './hand-record.ts'
import { DEAL_MS, type Moment, PRE_DEAL_MS, type Told } from './pace.ts'
import { chipsOf, type SeenHand } from './view.ts'

// The course of a hand in plain functions: each answers what is seen of it, moment by moment.

function collect(hand: SeenHand, isBombPot: boolean): Told[] {
  const bets = hand.played.seats.flatMap((player) => {
    const { bet, total } = chipsOf(hand, player)
    // A seat with nothing to collect is left out, and with no seats left there is no message at
    // all.
    const amount = isBombPot ? total : bet
    const playerId = hand.sitters.get(player.seat) ?? ''
    return amount ? [{ playerId, seatNumber: player.seat, amount }] : []
  })
  return bets.length
    ? [() => ({ type: 'bets_collected', bets, isBombPot, collectionDelay: 500, staggerDelay: 80 })]
    : []
}

const showStreet = (hand: SeenHand, played: Hand): Moment => ({
  hand: { ...hand, played },
  told: [
    (state) => ({
      type: 'phase_change',
      phase: played.phase,
      preDealDelay: PRE_DEAL_MS,
      dealDelay: DEAL_MS,
      state,
    }),
  ],
})

/** How a hand begins: a bomb pot does so on the flop. */
export function beginHand(hand: SeenHand, dealt: Hand, seats: readonly SeatRecord[]): Moment[] {
  const { bombPot, straddles = [], button, bigBlindAmount } = hand.setup
  const first: Moment = {
    hand,
    told: [
      (state) => ({ type: 'hand_started', state }),
      ({ myCards: cards, mySeat: seatNumber }) =>
        seatNumber !== null && cards.length ? { type: 'cards_dealt', cards, seatNumber } : null,
      ...straddles.map((number): Told => {
        const playerName = seats.find(({ seat }) => seat === number)?.name ?? ''
        const amount = STRADDLE * bigBlindAmount
        return () => ({ type: 'straddle_posted', playerName, amount, isMississippi: number === button })
      }),
    ],
  }
  if (!bombPot) return [first]
  // Collects from the hand as it began, before the next moment replaces it with the dealt one.
  first.told.push(() => ({ type: 'bomb_pot_triggered', ...bombPot }), ...collect(hand, true))
  return [first, showStreet(hand, dealt)]
}

/** What follows from an act, or in words why it is impossible. */
export function playAct(hand: SeenHand, seat: number, wanted: Act): Moment[] | string {
  const played = actOnStreet(hand.played, seat, wanted)
  // A string is the refusal in words; it goes back before anything is noted.
  if (typeof played === 'string') return played
  const { stack = 0, bet: amount = 0 } = played.seats.find((one) => one.seat === seat) ?? {}
  // A call that leaves a stack of 0 is told as 'allin' and noted as 'all-in', while a check or
  // fold keeps its own name.
  const isAllIn = !stack && wanted.kind !== 'fold' && wanted.kind !== 'check'
  const actionType: ActionType = isAllIn ? 'allin' : wanted.kind
  const playerId = hand.sitters.get(seat) ?? ''
  const noted: NotedAct = {
    player_id: playerId,
    seat_number: seat,
    phase: played.phase,
    action_type: actionType === 'allin' ? 'all-in' : actionType,
    amount,
  }
  const acted = { ...hand, played, acts: [...hand.acts, noted] }
  const told: Told[] = [(state) => ({ type: 'player_action', playerId, actionType, amount, state })]
  if (played.toAct !== null) return [{ hand: acted, told }]
  // Bets are read before goOn moves the hand on.
  told.push(...collect(acted, false))
  const next = goOn(played)
  // Two moments: the act with its collected bets, then the hand after goOn, announced only if the
  // phase changed.
  return [
    { hand: acted, told },
    next.phase === played.phase ? { hand: { ...acted, played: next }, told: [] } : showStreet(acted, next),
  ]
}

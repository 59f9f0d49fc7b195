/*
 * Chooses what a player does in a poker hand from two traits and some chance. `chooseAct` ranks
 * the two cards among all possible hands before the flop and looks at the made hand after it. Both
 * ways yield only a wish, which may break the rules of betting; `pullIntoRange` then fits it to
 * the hand.
 */
import type { Card } from '../../src/poker/cards/codes.ts'
import { rankOf, suitOf } from '../../src/poker/cards/codes.ts'
import { categoryOf, evaluate } from '../../src/poker/cards/evaluate.ts'
import type { Random } from '../../src/tournament/seating/seats/chance.ts'
import { type Act, type Hand, optionsOf, pullIntoRange } from '../game-server/rules/hand.ts'

/** How somebody plays, each from 0 to 1. */
export interface PlayingStyle {
  /** Which share of his cards he plays. */
  looseness: number
  /** How often he raises with what he plays. */
  aggression: number
}

const DECK = Array.from({ length: 52 }, (_, card) => card)

/** Pairs, high cards, one suit and neighbours. */
function worthOf([one = 0, other = 0]: readonly Card[]): number {
  // Missing cards count as card 0, so an empty hand gets a worth too. Ranks 12 and 11 of one suit
  // come to 12 + 6.6 + 2 - 0.4 = 20.2, a pair of rank 5 to 5 + 3 + 9 = 17.
  const [high, low] = [Math.max(rankOf(one), rankOf(other)), Math.min(rankOf(one), rankOf(other))]
  const isPair = high === low
  return high + low * 0.6 + (isPair ? 9 : 0) + (suitOf(one) === suitOf(other) ? 2 : 0) - (high - low) * 0.4
}

/**
 * All 1,326 pairs of different cards, worked out once on loading; `slice(one + 1)` keeps a pair
 * from coming up twice.
 */
const ALL_WORTHS = DECK.flatMap((one) => DECK.slice(one + 1).map((other) => worthOf([one, other]))).sort(
  (a, b) => a - b,
)

/** How many of all hands are worse, from 0 to 1. */
const rankHand = (cards: readonly Card[]) =>
  ALL_WORTHS.filter((worth) => worth < worthOf(cards)).length / ALL_WORTHS.length

function actBeforeFlop(hand: Hand, rank: number, { looseness, aggression }: PlayingStyle): Act {
  // Undoes the tripling below to count the raises so far: a bet of one big blind gives 0, three
  // give 1, nine give 2. The current bet must be above zero.
  const raises = Math.round(Math.log(hand.currentBet / hand.bigBlindAmount) / Math.log(3))
  const wanted = looseness * 0.55 ** raises
  if (rank < 1 - wanted) return { kind: 'check' }
  // With looseness 0.4 and aggression 0.5, an unraised hand is played from rank 0.6 and raised
  // above 0.8. After one raise the limits are 0.78 and about 0.94.
  const isRaise = rank > 1 - wanted * aggression * 0.55 ** raises
  return isRaise ? { kind: 'raise', amount: hand.currentBet * 3 } : { kind: 'call' }
}

/**
 * Indexed by the category of the hand; categories beyond the list count as 1.
 */
const STRENGTHS = [0, 0.15, 0.45, 0.75, 0.85, 0.9]

function actAfterFlop(hand: Hand, cards: readonly Card[], style: PlayingStyle, random: Random): Act {
  const { looseness, aggression } = style
  const strength = (STRENGTHS[categoryOf(evaluate([...cards, ...hand.board]))] ?? 1) + random() * 0.3
  const pot = hand.seats.reduce((sum, { total }) => sum + total, 0)
  if (!hand.currentBet)
    return strength + aggression * 0.5 > 0.75
      ? { kind: 'bet', amount: Math.round(pot * 0.6) }
      : { kind: 'check' }
  // Tested before the call, which has the lower limit and would otherwise catch strong hands as
  // well. At aggression 0.5 a raise needs more than 1.075; at looseness 0.5 a call needs more than
  // 0.48.
  if (strength > 1.25 - aggression * 0.35) return { kind: 'raise', amount: hand.currentBet * 3 }
  return strength > 0.68 - looseness * 0.4 ? { kind: 'call' } : { kind: 'fold' }
}

/** What a player of this style does when it is his turn. */
export function chooseAct(hand: Hand, seat: number, style: PlayingStyle, random: Random): Act {
  const cards = hand.seats.find((player) => player.seat === seat)?.cards ?? []
  const wanted = hand.board.length
    ? actAfterFlop(hand, cards, style, random)
    : actBeforeFlop(hand, rankHand(cards), style)
  const act = pullIntoRange(hand, seat, wanted)
  const raise = optionsOf(hand)?.raise
  // An amount that lands exactly on `raise.to` goes in as all-in. Without a raise on offer the
  // comparison is with `undefined` and never holds.
  return 'amount' in act && act.amount === raise?.to ? { kind: 'allin' } : act
}

/*
 * Chooses a poker bot's move from its cards, the board, the bets and its seat. decideBotAction
 * works out what is left to call, rates the hole cards and ties the aggression to a source of
 * chance, then hands all this to the preflop or the postflop rules. Both go through their cases
 * from the top and return at the first that fits, so the order of the tests is part of the
 * strategy. Nothing is kept between turns.
 */
import {
  analyzeBoardTexture,
  classifyPreflopHand,
  evaluateMadeHand,
  type PreflopHandInfo,
} from './card-strength.ts'

export type BotPosition = 'button' | 'blinds' | 'early' | 'middle' | 'late'

interface BotDecision {
  action: 'fold' | 'check' | 'call' | 'raise' | 'allin'
  /** What a raise comes to; the table pulls it into its range. */
  amount?: number
  reasoning: string
  /** In per cent. */
  confidence: number
}

/** What a bot knows when it is its turn. Cards are codes such as `Th`. */
export interface BotSituation {
  holeCards: readonly string[]
  board: readonly string[]
  pot: number
  currentBet: number
  /** Its own bet on this street. */
  myBet: number
  stack: number
  phase: string
  position: BotPosition
  playersInHand: number
  isFacingRaise: boolean
  /** From 0 to 100. */
  aggression?: number
}

/** A number from 0 to 1, a new one each time. */
type Chance = () => number

/** Which share of the final pot a call pays, in per cent. */
export const calculatePotOdds = (toCall: number, pot: number) =>
  toCall <= 0 ? 100 : (toCall / (pot + toCall)) * 100

/**
 * An empty pot counts as a ratio of 100, which avoids dividing by zero and reads as a deep stack.
 */
const calculateStackToPot = (stack: number, pot: number) => (pot <= 0 ? 100 : stack / pot)

export function getPositionFromSeat(seat: number, dealerSeat: number, players: number): BotPosition {
  // A remainder can be negative in JavaScript, so players is added and the remainder taken again:
  // seat 0 with dealer 8 and 6 players goes from -2 to 4.
  const offset = (((seat - dealerSeat) % players) + players) % players
  if (offset === 0) return 'button'
  if (offset <= 2) return 'blinds'
  // Offsets 1 and 2 are taken by now, so an early seat needs at least 9 players: 3 <= 9 / 3.
  if (offset <= players / 3) return 'early'
  return offset <= (2 * players) / 3 ? 'middle' : 'late'
}

/**
 * A limit belongs to the label above it, so 60 is already TAG, and the default aggression of 50 is
 * TAG-Passive.
 */
export function getPlayStyleLabel(aggression: number): string {
  if (aggression >= 80) return 'LAG (Loose-Aggressive)'
  if (aggression >= 60) return 'TAG (Tight-Aggressive)'
  if (aggression >= 40) return 'TAG-Passive'
  return aggression >= 20 ? 'Nit' : 'Rock'
}

interface Weighed extends BotSituation {
  toCall: number
  hand: PreflopHandInfo
  /** True as often as the bot's aggression, or this part of it, says. */
  dares: (part?: number) => boolean
}

const decide = (action: BotDecision['action'], reasoning: string, confidence: number): BotDecision => ({
  action,
  reasoning,
  confidence,
})

const raiseTo = (amount: number, reasoning: string, confidence: number): BotDecision => ({
  action: 'raise',
  amount: Math.floor(amount),
  reasoning,
  confidence,
})

export function decideBotAction(turn: BotSituation, chance: Chance): BotDecision {
  const { aggression = 50 } = turn
  const situation: Weighed = {
    ...turn,
    toCall: Math.max(0, turn.currentBet - turn.myBet),
    hand: classifyPreflopHand(turn.holeCards),
    // At aggression 50 and a part of 0.4 this is true for numbers below 0.2; at aggression 0 it is
    // never true.
    dares: (part = 1) => chance() * 100 < part * aggression,
  }
  // An empty board is played as preflop whatever the phase says.
  const isPreflop = turn.phase === 'preflop' || !turn.board.length
  return isPreflop ? decidePreflopAction(situation) : decidePostflopAction(situation)
}

function decidePreflopAction(situation: Weighed): BotDecision {
  const { hand, toCall, pot, stack, position, playersInHand, isFacingRaise, dares } = situation
  const openRaise = 2.5 * pot + toCall
  const threeBet = 3 * toCall
  const isLate = position === 'late' || position === 'button'
  switch (hand.category) {
    case 'premium':
      if (!isFacingRaise) return raiseTo(openRaise, 'Premium hand - open raise', 92)
      // With 20 to call the 3-bet is 60, so a stack of 150 is under 180 and goes all in, while 200
      // raises to 60.
      if (stack < 3 * Math.floor(threeBet)) return decide('allin', 'Premium hand, short stack - all in', 95)
      return raiseTo(threeBet, 'Premium hand - 3-bet', 90)
    case 'strong':
      if (!isFacingRaise) return raiseTo(openRaise, 'Strong hand - open raise', 80)
      // When chance says no, the hand falls through to the tests below: it calls under 15 per cent
      // of the stack, folds over 30 and calls in between.
      if (isLate && dares()) return raiseTo(threeBet, 'Strong hand in position - 3-bet', 75)
      if (toCall < 0.15 * stack) return decide('call', 'Strong hand - flat call raise', 70)
      if (toCall > 0.3 * stack) return decide('fold', 'Strong hand but facing large raise', 55)
      return decide('call', 'Strong hand - call', 65)
    case 'medium':
      if (isFacingRaise)
        return isLate && toCall < 0.1 * stack
          ? decide('call', 'Medium hand in position - call', 55)
          : decide('fold', 'Medium hand facing raise out of position', 60)
      if (isLate || position === 'middle') return raiseTo(openRaise, 'Medium hand - positional open', 65)
      if (!toCall) return decide('check', 'Medium hand early position - check', 50)
      return decide('fold', 'Medium hand early position facing action', 55)
    case 'speculative':
      if (isFacingRaise)
        return toCall < 0.05 * stack && playersInHand >= 3
          ? decide('call', 'Speculative hand - set mining / implied odds', 45)
          : decide('fold', 'Speculative hand - fold to raise', 60)
      if (isLate && dares(0.6)) return raiseTo(openRaise, 'Speculative hand - steal attempt', 50)
      if (!toCall) return decide('check', 'Speculative hand - limp', 45)
      return decide('fold', 'Speculative hand - fold', 55)
    case 'trash':
      if (toCall) return decide('fold', 'Weak hand - fold', 75)
      if (position === 'button' && dares(0.3)) return raiseTo(openRaise, 'Button steal attempt', 35)
      return decide('check', 'Weak hand - check', 60)
  }
}

function decidePostflopAction(situation: Weighed): BotDecision {
  const { holeCards, board, hand, toCall, pot, stack, phase, position, isFacingRaise, dares } = situation
  const { texture, flushDraw, straightDraw } = analyzeBoardTexture(board)
  const { rank, name } = evaluateMadeHand(holeCards, board)
  const potOdds = calculatePotOdds(toCall, pot)
  const stackToPot = calculateStackToPot(stack, pot)
  const bet = 0.66 * pot
  const raise = 2.5 * toCall + 0.5 * pot

  if (rank >= 3) {
    if (!toCall)
      return texture === 'wet' && dares(0.4)
        ? decide('check', `${name} - setting up check-raise`, 70)
        : raiseTo(bet, `${name} - value bet`, 85)
    if (isFacingRaise && rank >= 5) return raiseTo(raise, `${name} - raise for value`, 88)
    // With isFacingRaise set, the line above has already returned for these ranks, so this all-in
    // answers bets that are not flagged as raises. A stack of 199 to a pot of 100 gives 1.99 and
    // goes in.
    if (rank >= 7 && stackToPot < 2) return decide('allin', `${name} - all in for value`, 92)
    if (rank >= 7) return raiseTo(raise, `${name} - big raise`, 90)
    return decide('call', `${name} - call and evaluate`, 75)
  }

  if (rank === 2) {
    const isTop = hand.highCard >= 10
    if (!toCall)
      return isTop && texture !== 'dangerous'
        ? raiseTo(bet, 'Top pair - value bet', 65)
        : decide('check', 'Marginal pair - pot control', 55)
    if (isTop && toCall < 0.75 * pot) return decide('call', 'Top pair - call reasonable bet', 60)
    if (isTop && texture === 'dangerous')
      return decide('fold', 'Top pair on dangerous board - fold to large bet', 55)
    // 33 into 100 is 24.8 per cent and calls; 34 is 25.4 and folds.
    if (potOdds < 25) return decide('call', 'Pair with good pot odds', 50)
    return decide('fold', 'Weak pair - fold', 60)
  }

  const hasFlushDraw = hand.suitedness && flushDraw
  if (hasFlushDraw || (hand.connected && straightDraw)) {
    if (!toCall)
      return phase === 'flop' && dares(0.7)
        ? raiseTo(bet, 'Draw - semi-bluff', 55)
        : decide('check', 'Draw - free card', 50)
    if (potOdds <= (hasFlushDraw ? 35 : 31)) return decide('call', 'Draw with correct odds', 55)
    // A bet under half the pot means odds below 33.4 per cent, so a flush draw has already called
    // at its limit of 35. What is left is a connected draw just over 31, such as 45 into 100 with
    // more than 300 behind.
    if (stackToPot > 3 && toCall < 0.5 * pot) return decide('call', 'Draw with implied odds', 45)
    return decide('fold', 'Draw - insufficient odds', 55)
  }

  if (!toCall)
    return texture === 'dry' && position === 'late' && dares(0.4)
      ? raiseTo(bet, 'Air on dry board - bluff', 35)
      : decide('check', 'Air - give up', 60)
  // At aggression 50 this takes a number below 0.05, so most hands that reach it fold.
  if (dares(0.1) && toCall < 0.5 * pot) return decide('call', 'Float - planning to bluff later', 25)
  return decide('fold', 'Air - fold to bet', 70)
}

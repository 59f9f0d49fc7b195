/*
 * Chooses a poker bot's move from its cards, the board and the bets. `decideBotAction` works out
 * what is owed, rates the two hole cards and passes both on, with a `dares` function for chance
 * moves, to the preflop or the postflop rules. Preflop goes by hand category, seat and price;
 * postflop by the made hand, the board's texture and the price of a call. Both are ladders of
 * early returns, so the order of the tests is part of the strategy. Nothing is remembered between
 * turns, and randomness comes in solely through `chance`.
 */
import { type Card, fromCode } from '../cards/codes.ts'
import { categoryOf, evaluate } from '../cards/evaluate.ts'
import { HAND_NAMES_RU, RANK_CHARS } from '../cards/names.ts'

/**
 * Turns the value-to-character table round, so that a rank character finds its number.
 * `Object.entries` gives keys as strings, hence the `Number`.
 */
export const CARD_VALUES: Record<string, number> = Object.fromEntries(
  Object.entries(RANK_CHARS).map(([value, char]) => [char, Number(value)]),
)

/**
 * Entries must be spelled as `getHandKey` builds them: higher rank first, `s` or `o` after unequal
 * ranks, nothing after a pair. `KAs` would never match.
 */
export const PREMIUM_HANDS = ['AA', 'KK', 'QQ', 'AKs', 'AKo', 'JJ']
export const STRONG_HANDS = ['TT', '99', 'AQs', 'AQo', 'AJs', 'KQs', '88']
export const MEDIUM_HANDS = ['ATs', 'KJs', 'QJs', 'JTs', 'AJo', 'KQo', '77', '66', 'A9s', 'A8s']
export const SPECULATIVE_HANDS = '55 44 33 22 T9s 98s 87s 76s A5s A4s A3s A2s KTs QTs'.split(' ')

export type HandCategory = 'premium' | 'strong' | 'medium' | 'speculative' | 'trash'
export type BotPosition = 'button' | 'blinds' | 'early' | 'middle' | 'late'

export interface PreflopHandInfo {
  category: HandCategory
  strength: number
  suitedness: boolean
  /**
   * Also true for a pair, since its gap of 0 passes the test for at most 1.
   */
  connected: boolean
  paired: boolean
  highCard: number
}

export interface BoardTexture {
  texture: 'dry' | 'wet' | 'dangerous'
  flushDraw: boolean
  straightDraw: boolean
}

export interface MadeHand {
  /** From 1 (high card) to 10 (royal flush). */
  rank: number
  name: string
}

export interface BotDecision {
  action: 'fold' | 'check' | 'call' | 'raise' | 'allin'
  /** What a raise comes to; the table pulls it into its range. */
  amount?: number
  reasoning: string
  confidence: number
}

/** What a bot knows when it is its turn. Cards are codes such as `Th`. */
export interface BotTurn {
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
  /**
   * Given by the caller, not derived from the bets: there can be chips to call without a raise,
   * and the rules treat the two apart.
   */
  isFacingRaise: boolean
  /** From 0 to 100. */
  aggression?: number
}

/** A number from 0 to 1, a new one each time. */
export type Chance = () => number

/**
 * Null for a missing or one-character code. An unknown rank still gives a card, with value 0, and
 * characters after the second are ignored.
 */
export function parseCard(code: string | undefined) {
  if (!code || code.length < 2) return null
  const rank = code.charAt(0).toUpperCase()
  return { rank, suit: code.charAt(1).toLowerCase(), value: CARD_VALUES[rank] ?? 0 }
}

const parseAll = (codes: readonly string[]) => codes.flatMap((code) => parseCard(code) ?? [])

/** Two cards, the higher first; null for anything else. */
function parseHand(holeCards: readonly string[]) {
  // `parseAll` drops codes it can't read, so the input's length is checked as well: three codes
  // with one unreadable leave two cards, yet give null. The sort works on the new array from
  // `flatMap`, so the caller's cards keep their order.
  const [high, low] = parseAll(holeCards).sort((one, other) => other.value - one.value)
  return high && low && holeCards.length === 2 ? { high, low } : null
}

/** `AA`, `AKs`, `AKo` */
export function getHandKey(holeCards: readonly string[]): string {
  const hand = parseHand(holeCards)
  if (!hand) return ''
  const { high, low } = hand
  const ranks = high.rank + low.rank
  if (high.rank === low.rank) return ranks
  return ranks + (high.suit === low.suit ? 's' : 'o')
}

/**
 * One object shared by all calls without a readable hand, so a caller must not modify it.
 */
const NO_HAND: PreflopHandInfo = {
  category: 'trash',
  strength: 0,
  suitedness: false,
  connected: false,
  paired: false,
  highCard: 0,
}

export function classifyPreflopHand(holeCards: readonly string[]): PreflopHandInfo {
  const hand = parseHand(holeCards)
  if (!hand) return NO_HAND
  const { high, low } = hand
  const highCard = high.value
  const suitedness = high.suit === low.suit
  const connected = highCard - low.value <= 1
  const paired = highCard === low.value
  const rated = (category: HandCategory, strength: number) => ({
    category,
    strength,
    suitedness,
    connected,
    paired,
    highCard,
  })
  const key = getHandKey(holeCards)
  // For speculative hands: 22 gets 35 + 5 = 40, A5s 35 + 10 = 45 and 76s 35 + 10 + 5 = 50.
  const extra = (suitedness ? 10 : 0) + (connected ? 5 : 0)
  // In the first three lists strength grows by 2 per rank of the higher card: JJ gives 90 + (11 -
  // 10) * 2 = 92, and 88 in the next list gives 75.
  if (PREMIUM_HANDS.includes(key)) return rated('premium', 90 + (highCard - 10) * 2)
  if (STRONG_HANDS.includes(key)) return rated('strong', 75 + (highCard - 8) * 2)
  if (MEDIUM_HANDS.includes(key)) return rated('medium', 55 + (highCard - 6) * 2)
  if (SPECULATIVE_HANDS.includes(key)) return rated('speculative', 35 + extra)
  // Hands in no list are scored from parts. With an ace valued 14, A7s gets 28 + 8 + 10 = 46 and
  // becomes speculative, while K9s gets 26 + 8 + 10 = 44 and stays trash.
  const strength =
    Math.min(2 * highCard, 30) +
    (suitedness ? 8 : 0) +
    (connected ? 5 : 0) +
    (paired ? 15 : 0) +
    (highCard >= 10 ? 10 : 0)
  return rated(strength >= 45 ? 'speculative' : 'trash', strength)
}

/** How often the most frequent one occurs. */
const countMost = (things: readonly unknown[]) =>
  Math.max(0, ...things.map((thing) => things.filter((other) => other === thing).length))

export function analyzeBoardTexture(board: readonly string[]): BoardTexture {
  const cards = parseAll(board)
  const suited = countMost(cards.map(({ suit }) => suit))
  const values = cards.map(({ value }) => value).sort((one, other) => one - other)
  // Cards that lie at most one rank apart may make a straight; a pair among them counts twice.
  let longest = 0
  let run = 0
  values.forEach((value, index) => {
    // The values are sorted, so each is compared with the one before; the first is compared with
    // itself and starts a run of 1. 5, 7, 9 makes a run of 3, whereas 3, 8, 13 never gets past 1.
    run = value - (values[index - 1] ?? value) <= 2 ? run + 1 : 1
    longest = Math.max(longest, run)
  })
  // One of these signs is enough; K 8 3 in three suits shows none and stays dry.
  const isWet = suited >= 2 || longest >= 2 || countMost(values) >= 2
  return {
    texture: suited >= 3 || longest >= 3 ? 'dangerous' : isWet ? 'wet' : 'dry',
    flushDraw: suited === 2,
    straightDraw: longest === 2 || longest === 3,
  }
}

const toCard = (code: string): Card | undefined =>
  fromCode(code.charAt(0).toUpperCase() + code.slice(1).toLowerCase())

export function evaluateMadeHand(holeCards: readonly string[], board: readonly string[]): MadeHand {
  const cards = [...holeCards, ...board].flatMap((code) => toCard(code) ?? [])
  // With fewer than two readable cards nothing is evaluated and the hand counts as a high card.
  const rank = cards.length < 2 ? 1 : categoryOf(evaluate(cards))
  return { rank, name: rank === 4 ? 'Сет/Трипс' : (HAND_NAMES_RU[rank] ?? '') }
}

/** Which share of the final pot a call pays, in per cent. */
export const calculatePotOdds = (toCall: number, pot: number) =>
  toCall <= 0 ? 100 : (toCall / (pot + toCall)) * 100

/**
 * An empty pot counts as a very deep stack, which avoids dividing by zero and keeps the all-in for
 * small ratios from applying.
 */
export const calculateStackToPot = (stack: number, pot: number) => (pot <= 0 ? 100 : stack / pot)

export function getPositionFromSeat(seat: number, dealerSeat: number, players: number): BotPosition {
  // `%` keeps the sign of its left side, so a seat numbered below the dealer's needs the second
  // round: seat 1 with dealer 4 of 6 gives -3, then 3.
  const offset = (((seat - dealerSeat) % players) + players) % players
  if (offset === 0) return 'button'
  if (offset <= 2) return 'blinds'
  // Offsets 1 and 2 have already gone to the blinds. With nine players 3 is early, 4 to 6 are
  // middle, 7 and 8 late; with six, 3 and 4 are middle and 5 is late.
  if (offset <= players / 3) return 'early'
  return offset <= (2 * players) / 3 ? 'middle' : 'late'
}

export function getPlayStyleLabel(aggression: number): string {
  if (aggression >= 80) return 'LAG (Loose-Aggressive)'
  if (aggression >= 60) return 'TAG (Tight-Aggressive)'
  if (aggression >= 40) return 'TAG-Passive'
  return aggression >= 20 ? 'Nit' : 'Rock'
}

interface Situation extends BotTurn {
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

/**
 * Rounds down, 47.5 to 47, and applies no limit from the stack or a minimum raise.
 */
const raiseTo = (amount: number, reasoning: string, confidence: number): BotDecision => ({
  action: 'raise',
  amount: Math.floor(amount),
  reasoning,
  confidence,
})

export function decideBotAction(turn: BotTurn, chance: Chance): BotDecision {
  const { aggression = 50 } = turn
  const situation: Situation = {
    ...turn,
    toCall: Math.max(0, turn.currentBet - turn.myBet),
    hand: classifyPreflopHand(turn.holeCards),
    // Draws a new number on each call, so asking twice may give two answers. With aggression 50,
    // `dares(0.4)` holds when the draw is below 0.2.
    dares: (part = 1) => chance() * 100 < part * aggression,
  }
  // An empty board counts as preflop whatever the phase says.
  const isPreflop = turn.phase === 'preflop' || !turn.board.length
  return isPreflop ? decidePreflopAction(situation) : decidePostflopAction(situation)
}

export function decidePreflopAction(situation: Situation): BotDecision {
  const { hand, toCall, pot, stack, position, playersInHand, isFacingRaise, dares } = situation
  // With 15 in the pot and 10 to call, an open raise comes to 47.5 and a 3-bet to 30, before
  // rounding.
  const openRaise = 2.5 * pot + toCall
  const threeBet = 3 * toCall
  const isLate = position === 'late' || position === 'button'
  switch (hand.category) {
    case 'premium':
      if (!isFacingRaise) return raiseTo(openRaise, 'Premium hand - open raise', 92)
      // With 40 to call the 3-bet is 120, so a stack under 360 goes all in instead.
      if (stack < 3 * Math.floor(threeBet)) return decide('allin', 'Premium hand, short stack - all in', 95)
      return raiseTo(threeBet, 'Premium hand - 3-bet', 90)
    case 'strong':
      if (!isFacingRaise) return raiseTo(openRaise, 'Strong hand - open raise', 80)
      if (isLate && dares()) return raiseTo(threeBet, 'Strong hand in position - 3-bet', 75)
      // A stack of 1000 calls below 150 and folds above 300; the range between calls too, with
      // less confidence. The 3-bet from a late seat is tried before the price is looked at.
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
      // `isLate` stands first, so no number is drawn for other seats. Aggression 50 steals when
      // the draw is below 0.3.
      if (isLate && dares(0.6)) return raiseTo(openRaise, 'Speculative hand - steal attempt', 50)
      if (!toCall) return decide('check', 'Speculative hand - limp', 45)
      return decide('fold', 'Speculative hand - fold', 55)
    case 'trash':
      if (toCall) return decide('fold', 'Weak hand - fold', 75)
      if (position === 'button' && dares(0.3)) return raiseTo(openRaise, 'Button steal attempt', 35)
      return decide('check', 'Weak hand - check', 60)
  }
}

/**
 * Goes from strong to weak: two pair or better, one pair, draws, then nothing. Each block returns
 * in all its branches, so a later one can rely on the earlier ones not applying.
 */
export function decidePostflopAction(situation: Situation): BotDecision {
  const { holeCards, board, hand, toCall, pot, stack, phase, position, isFacingRaise, dares } = situation
  const { texture, flushDraw, straightDraw } = analyzeBoardTexture(board)
  const { rank, name } = evaluateMadeHand(holeCards, board)
  const potOdds = calculatePotOdds(toCall, pot)
  const stackToPot = calculateStackToPot(stack, pot)
  const bet = 0.66 * pot
  // With 100 in the pot and 40 to call, `bet` is 66 and `raise` is 150.
  const raise = 2.5 * toCall + 0.5 * pot

  if (rank >= 3) {
    if (!toCall)
      return texture === 'wet' && dares(0.4)
        ? decide('check', `${name} - setting up check-raise`, 70)
        : raiseTo(bet, `${name} - value bet`, 85)
    // Stands before the all-in, so a hand of rank 7 or more that faces a raise raises however
    // short the stack is.
    if (isFacingRaise && rank >= 5) return raiseTo(raise, `${name} - raise for value`, 88)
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
    // Under 25 per cent means a call of less than a third of the pot: into 100, a call of 30 costs
    // 23.1 and is made, one of 34 costs 25.4 and is not. With `isTop` the bet is at least three
    // quarters of the pot by now, so this test decides for the lower pairs.
    if (potOdds < 25) return decide('call', 'Pair with good pot odds', 50)
    return decide('fold', 'Weak pair - fold', 60)
  }

  const hasFlushDraw = hand.suitedness && flushDraw
  if (hasFlushDraw || (hand.connected && straightDraw)) {
    if (!toCall)
      return phase === 'flop' && dares(0.7)
        ? raiseTo(bet, 'Draw - semi-bluff', 55)
        : decide('check', 'Draw - free card', 50)
    // Into a pot of 100, a call of 48 costs 32.4 per cent. A flush draw calls here; a straight
    // draw alone goes on to the next test and calls if the stack is more than three pots.
    if (potOdds <= (hasFlushDraw ? 35 : 31)) return decide('call', 'Draw with correct odds', 55)
    if (stackToPot > 3 && toCall < 0.5 * pot) return decide('call', 'Draw with implied odds', 45)
    return decide('fold', 'Draw - insufficient odds', 55)
  }

  if (!toCall)
    return texture === 'dry' && position === 'late' && dares(0.4)
      ? raiseTo(bet, 'Air on dry board - bluff', 35)
      : decide('check', 'Air - give up', 60)
  // `dares` comes first, so a number is drawn whatever the size of the bet. Aggression 50 passes
  // below 0.05.
  if (dares(0.1) && toCall < 0.5 * pot) return decide('call', 'Float - planning to bluff later', 25)
  return decide('fold', 'Air - fold to bet', 70)
}

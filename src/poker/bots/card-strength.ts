import { type Card, rankOf, readCards, suitOf, toCode } from '../cards/codes.ts'
import { categoryOf, evaluate } from '../cards/evaluate.ts'
import { HAND_NAMES_RU } from '../cards/names.ts'

// What a bot makes of the cards that it sees. They come as codes such as `Th`.

const PREMIUM_HANDS = ['AA', 'KK', 'QQ', 'AKs', 'AKo', 'JJ']
const STRONG_HANDS = ['TT', '99', 'AQs', 'AQo', 'AJs', 'KQs', '88']
const MEDIUM_HANDS = ['ATs', 'KJs', 'QJs', 'JTs', 'AJo', 'KQo', '77', '66', 'A9s', 'A8s']
const SPECULATIVE_HANDS = '55 44 33 22 T9s 98s 87s 76s A5s A4s A3s A2s KTs QTs'.split(' ')

type HandCategory = 'premium' | 'strong' | 'medium' | 'speculative' | 'trash'

export interface PreflopHandInfo {
  category: HandCategory
  strength: number
  suitedness: boolean
  connected: boolean
  /** From 2 to 14, the ace. */
  highCard: number
}

interface BoardTexture {
  texture: 'dry' | 'wet' | 'dangerous'
  flushDraw: boolean
  straightDraw: boolean
}

const worthOf = (card: Card) => rankOf(card) + 2

/** Two cards, the higher first; null for anything else. */
function readHand(holeCards: readonly string[]) {
  const [high, low] = readCards(holeCards).sort((one, other) => other - one)
  return high !== undefined && low !== undefined && holeCards.length === 2 ? { high, low } : null
}

/** `AA`, `AKs`, `AKo` */
export function getHandKey(holeCards: readonly string[]): string {
  const hand = readHand(holeCards)
  if (!hand) return ''
  const { high, low } = hand
  const ranks = toCode(high).charAt(0) + toCode(low).charAt(0)
  if (rankOf(high) === rankOf(low)) return ranks
  return ranks + (suitOf(high) === suitOf(low) ? 's' : 'o')
}

export function classifyPreflopHand(holeCards: readonly string[]): PreflopHandInfo {
  const hand = readHand(holeCards)
  if (!hand) return { category: 'trash', strength: 0, suitedness: false, connected: false, highCard: 0 }
  const { high, low } = hand
  const highCard = worthOf(high)
  const suitedness = suitOf(high) === suitOf(low)
  const connected = highCard - worthOf(low) <= 1
  const rated = (category: HandCategory, strength: number) => ({
    category,
    strength,
    suitedness,
    connected,
    highCard,
  })
  const key = getHandKey(holeCards)
  const extra = (suitedness ? 10 : 0) + (connected ? 5 : 0)
  if (PREMIUM_HANDS.includes(key)) return rated('premium', 90 + (highCard - 10) * 2)
  if (STRONG_HANDS.includes(key)) return rated('strong', 75 + (highCard - 8) * 2)
  if (MEDIUM_HANDS.includes(key)) return rated('medium', 55 + (highCard - 6) * 2)
  if (SPECULATIVE_HANDS.includes(key)) return rated('speculative', 35 + extra)
  const strength =
    Math.min(2 * highCard, 30) + (suitedness ? 8 : 0) + (connected ? 5 : 0) + (highCard >= 10 ? 10 : 0)
  return rated(strength >= 45 ? 'speculative' : 'trash', strength)
}

/** How often the most frequent one occurs. */
const countMost = (things: readonly unknown[]) =>
  Math.max(0, ...things.map((thing) => things.filter((other) => other === thing).length))

export function analyzeBoardTexture(board: readonly string[]): BoardTexture {
  const cards = readCards(board)
  const suited = countMost(cards.map(suitOf))
  const values = cards.map(worthOf).sort((one, other) => one - other)
  // Cards with at most one rank between them may make a straight; a pair among them counts twice.
  let longest = 0
  let run = 0
  values.forEach((value, index) => {
    run = value - (values[index - 1] ?? value) <= 2 ? run + 1 : 1
    longest = Math.max(longest, run)
  })
  const isWet = suited >= 2 || longest >= 2 || countMost(values) >= 2
  return {
    texture: suited >= 3 || longest >= 3 ? 'dangerous' : isWet ? 'wet' : 'dry',
    flushDraw: suited === 2,
    straightDraw: longest === 2 || longest === 3,
  }
}

/** The best hand so far: its rank from 1 (high card) to 10 (royal flush), and its name. */
export function evaluateMadeHand(holeCards: readonly string[], board: readonly string[]) {
  const cards = readCards([...holeCards, ...board])
  const rank = cards.length < 2 ? 1 : categoryOf(evaluate(cards))
  return { rank, name: rank === 4 ? 'Сет/Трипс' : (HAND_NAMES_RU[rank] ?? '') }
}

/** A card as a number: its rank from 0 (two) to 12 (ace), four times, and its suit. */
export type Card = number

export const DECK_SIZE = 52

const RANKS = '23456789TJQKA'
const SUITS = 'hdcs'

export const rankOf = (card: Card) => card >> 2
export const suitOf = (card: Card) => card & 3

/** `Th`, as cards are sent and stored. */
export const toCode = (card: Card) => `${RANKS[rankOf(card)]}${SUITS[suitOf(card)]}`

/** Undefined for anything that is no card, such as the back of one. */
export function fromCode(code: string): Card | undefined {
  const [rank, suit] = [RANKS.indexOf(code.charAt(0)), SUITS.indexOf(code.charAt(1))]
  return code.length === 2 && rank >= 0 && suit >= 0 ? rank * 4 + suit : undefined
}

/** Takes "10h" for `Th`, and letters of either size. */
function readCard(text: string): Card | undefined {
  const [rank = '', suit = ''] = text.trim().replace('10', 'T')
  return fromCode(rank.toUpperCase() + suit.toLowerCase())
}

/** The cards among them that can be read: backs are left out. */
export const readCards = (texts: readonly string[]) =>
  texts.map(readCard).filter((card) => card !== undefined)

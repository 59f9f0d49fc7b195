/** The deck as people see it; `codes.ts` has it as the game server counts with it. */
export type Suit = 'hearts' | 'diamonds' | 'clubs' | 'spades'

export interface DeckCard {
  /** From 2 to 14, the ace. */
  rank: number
  suit: Suit
  /** `14-spades` */
  id: string
}

export const DECK_SUITS: readonly Suit[] = ['hearts', 'diamonds', 'clubs', 'spades']
const DECK_RANKS = [2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14] as const

export const createDeck = (): DeckCard[] =>
  DECK_SUITS.flatMap((suit) => DECK_RANKS.map((rank) => ({ rank, suit, id: `${rank}-${suit}` })))

/** Every order is equally likely, and can't be predicted. */
export function shuffleDeck<Card>(cards: readonly Card[]): Card[] {
  const shuffled = [...cards]
  const chances = crypto.getRandomValues(new Uint32Array(shuffled.length))
  for (let index = shuffled.length - 1; index > 0; index--) {
    const other = Number(chances[index]) % (index + 1)
    ;[shuffled[index], shuffled[other]] = [shuffled[other] as Card, shuffled[index] as Card]
  }
  return shuffled
}

export function dealCards<Card>(deck: readonly Card[], count: number) {
  if (count > deck.length) throw new Error(`Cannot deal ${count} cards from deck with ${deck.length} cards`)
  return { dealtCards: deck.slice(0, count), remainingDeck: deck.slice(count) }
}

/** One hand after the other, each the next cards from the top. */
export function dealHands<Card>(deck: readonly Card[], hands: number, cardsEach: number) {
  const { dealtCards, remainingDeck } = dealCards(deck, hands * cardsEach)
  const playerHands = Array.from({ length: hands }, (_, hand) =>
    dealtCards.slice(hand * cardsEach, (hand + 1) * cardsEach),
  )
  return { playerHands, remainingDeck }
}

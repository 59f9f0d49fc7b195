type SuitLetter = 'h' | 'd' | 'c' | 's'

interface CardFace {
  /** As it stands on the card: "10" for a ten. */
  rank: string
  suit: SuitLetter
}

/** Takes both spellings of a ten. Undefined for anything that is no card: it is drawn face down. */
export function readCard(text: string | null | undefined): CardFace | undefined {
  const [, rank = '', suit = ''] = /^(10|[2-9TJQKA])([cdhs])$/i.exec(text?.trim() ?? '') ?? []
  if (!suit) return undefined
  return { rank: rank.toUpperCase().replace('T', '10'), suit: suit.toLowerCase() as SuitLetter }
}

const RANKS: Record<string, string> = { A: 'туз', K: 'король', Q: 'дама', J: 'валет' }
const SUITS: Record<SuitLetter, string> = { h: 'червей', d: 'бубен', c: 'треф', s: 'пик' }

/** As people say it: «туз червей». */
export const nameCard = ({ rank, suit }: CardFace) => `${RANKS[rank] ?? rank} ${SUITS[suit]}`

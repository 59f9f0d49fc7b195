import { SUIT_NAMES_RU } from '../../cards/names.ts'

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

const SUIT_NAMES: Record<SuitLetter, string> = {
  h: SUIT_NAMES_RU.hearts,
  d: SUIT_NAMES_RU.diamonds,
  c: SUIT_NAMES_RU.clubs,
  s: SUIT_NAMES_RU.spades,
}

export const nameCard = ({ rank, suit }: CardFace) => `${rank} ${SUIT_NAMES[suit]}`

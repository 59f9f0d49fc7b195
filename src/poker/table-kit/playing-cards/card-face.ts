import { SUIT_NAMES_RU } from '../../cards/names.ts'

export type SuitLetter = 'h' | 'd' | 'c' | 's'

export interface CardFace {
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

/** In a square of 24. Letters would look different on every device. */
export const SUIT_SHAPES: Record<SuitLetter, string> = {
  h: 'M12 21.8C5.2 16.4 2.2 12.7 2.2 8.7a5.2 5.2 0 0 1 5.3-5.3c1.9 0 3.6 1 4.5 2.7.9-1.7 2.6-2.7 4.5-2.7a5.2 5.2 0 0 1 5.3 5.3c0 4-3 7.7-9.8 13.1Z',
  d: 'M12 1.2c2.2 4 4.9 7.6 8.2 10.8-3.3 3.2-6 6.8-8.2 10.8-2.2-4-4.9-7.6-8.2-10.8 3.3-3.2 6-6.8 8.2-10.8Z',
  c: 'M12 1.8a4.8 4.8 0 0 1 4 7.4 4.8 4.8 0 1 1-3 8.2c.2 2 1 3.4 2.4 4.8H8.6c1.4-1.4 2.2-2.8 2.4-4.8a4.8 4.8 0 1 1-3-8.2 4.8 4.8 0 0 1 4-7.4Z',
  s: 'M12 1.5c-2.8 4.1-9.3 7.7-9.3 12.6a4.6 4.6 0 0 0 8.3 2.9c-.2 2.2-1 3.7-2.5 5.2h7c-1.5-1.5-2.3-3-2.5-5.2a4.6 4.6 0 0 0 8.3-2.9c0-4.9-6.5-8.5-9.3-12.6Z',
}

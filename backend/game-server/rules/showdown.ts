import type { Hand } from './hand.ts'

export interface Showdown {
  /** Whose cards are shown, in turn: everybody's who is still in, unless all others have folded. */
  seats: readonly number[]
  /** After an all-in the cards lie open before the board goes on. */
  isAtOnce: boolean
}

/** Who bet or raised last on this street begins, otherwise the first from the left of the button. */
export function showdownOf({ seats, button, aggressor }: Hand): Showdown {
  const alive = seats.filter(({ isFolded }) => !isFolded)
  if (alive.length < 2) return { seats: [], isAtOnce: false }
  const isLater = ({ seat }: { seat: number }) => (aggressor === null ? seat > button : seat >= aggressor)
  const order = [...alive.filter(isLater), ...alive.filter((player) => !isLater(player))]
  return { seats: order.map(({ seat }) => seat), isAtOnce: alive.some(({ stack }) => !stack) }
}

import type { Hand, Outcome } from './hand.ts'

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

export interface Bust {
  seat: number
  /** What the player had when the cards were dealt. */
  stack: number
}

/** Who has nothing left after a hand. */
export const findBusts = ({ seats }: Hand, { paid }: Outcome): Bust[] =>
  seats
    .filter(({ seat, stack }) => stack + (paid.get(seat) ?? 0) === 0)
    .map(({ seat, total }) => ({ seat, stack: total }))

/**
 * The best place first; who had as much shares it. Takes the busts of one hand, or of several tables whose hands count
 * as one.
 */
export function orderOfBusts<Player extends { stack: number }>(busts: readonly Player[]): Player[][] {
  const stacks = [...new Set(busts.map(({ stack }) => stack))].sort((one, other) => other - one)
  return stacks.map((stack) => busts.filter((bust) => bust.stack === stack))
}

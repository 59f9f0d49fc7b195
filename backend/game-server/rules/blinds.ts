export interface Positions {
  /** The button and the small blind may stand at an empty seat. */
  button: number
  smallBlind: number
  bigBlind: number
}

/** The seats after one, round the table; itself comes last. */
export function seatsAfter(seat: number, seats: readonly number[]): number[] {
  const sorted = [...seats].sort((one, other) => one - other)
  return [...sorted.filter((one) => one > seat), ...sorted.filter((one) => one <= seat)]
}

const next = (seat: number, seats: readonly number[]) => seatsAfter(seat, seats)[0] as number
const before = (seat: number, seats: readonly number[]) =>
  seatsAfter(seat, seats)
    .filter((one) => one !== seat)
    .at(-1) as number

/** For a table's first hand, whose button is drawn by lot. */
export function firstPositions(button: number, seats: readonly number[]): Positions {
  if (seats.length === 2) return { button, smallBlind: button, bigBlind: next(button, seats) }
  const smallBlind = next(button, seats)
  return { button, smallBlind, bigBlind: next(smallBlind, seats) }
}

/**
 * The big blind moves on by one player each hand, so that nobody pays it twice or is passed over; the small blind and
 * the button follow it. Of two players the button is the small blind.
 */
export function nextPositions(last: Positions, seats: readonly number[]): Positions {
  const bigBlind = next(last.bigBlind, seats)
  if (seats.length === 2) {
    const button = next(bigBlind, seats)
    return { button, smallBlind: button, bigBlind }
  }
  const smallBlind = last.bigBlind
  const button = last.smallBlind
  // After two have become three, the seats of the last hand may not lie in a row.
  const isInOrder = button !== bigBlind && button !== smallBlind
  return { button: isInOrder ? button : before(smallBlind, seats), smallBlind, bigBlind }
}

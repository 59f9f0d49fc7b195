interface StraddleSettings {
  straddleEnabled: boolean
  /** Also from the button. */
  mississippiStraddleEnabled: boolean
}

interface Positions {
  /** Of those who will be dealt in. */
  seats: readonly number[]
  /** Of the last hand, or the one in play. */
  smallBlindSeat: number | null
  bigBlindSeat: number | null
}

export type StraddleKind = 'BTN' | 'UTG'

/**
 * From where somebody may straddle in the next hand, if at all. The big blind moves on by one player and the others
 * follow it, so the button comes to where the small blind was.
 */
export function straddleKind(mySeat: number, positions: Positions, settings: Partial<StraddleSettings>) {
  const { seats, smallBlindSeat, bigBlindSeat } = positions
  const after = (seat: number) => seats.find((one) => one > seat) ?? seats[0] ?? seat
  if (!settings.straddleEnabled || seats.length < 2 || !seats.includes(mySeat) || bigBlindSeat === null)
    return null
  const next = after(after(bigBlindSeat))
  const button = seats.length > 2 ? smallBlindSeat : next
  if (settings.mississippiStraddleEnabled && mySeat === button) return 'BTN'
  return seats.length > 2 && mySeat === next ? 'UTG' : null
}

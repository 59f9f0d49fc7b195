import type { TablePlayer } from './table-state.ts'

/** Who looks at a table sits at its lower middle, or has turned it by some places. */
export interface Rotation {
  maxSeats: number
  heroSeat: number | null
  preferred: number
}

const wrap = (value: number, count: number) => ((value % count) + count) % count

const turnOf = ({ heroSeat, preferred }: Rotation) => heroSeat ?? -preferred

/** The place at which a seat is drawn. */
export const slotOf = (seat: number, rotation: Rotation) => wrap(seat - turnOf(rotation), rotation.maxSeats)

export const seatAt = (slot: number, rotation: Rotation) => wrap(slot + turnOf(rotation), rotation.maxSeats)

/** The seats that get cards, the first first: from the dealer on, or from the viewer when he plays. */
export function dealOrder(
  players: readonly TablePlayer[],
  dealerSeat: number | null,
  { maxSeats, heroSeat }: Rotation,
): number[] {
  const seats = players
    .filter((one) => !one.isFolded && one.status !== 'sitting_out')
    .map((one) => one.seatNumber)
  const first = heroSeat !== null && seats.includes(heroSeat) ? heroSeat : (dealerSeat ?? 0)
  return seats.sort((a, b) => wrap(a - first, maxSeats) - wrap(b - first, maxSeats))
}

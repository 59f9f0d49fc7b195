import type { CSSProperties } from 'react'
import type { BetOffset, SeatPosition } from './places.ts'

/** A point of the table: percent of its box, and from there so many units (`--u`) to the right and down. */
export interface Spot extends SeatPosition {
  right: number
  down: number
}

export const CENTRE: Spot = { x: 50, y: 50, right: 0, down: 0 }
/** Above the board. */
export const POT: Spot = { ...CENTRE, down: -31 }

export const atSpot = ({ x, y, right, down }: Spot): CSSProperties => ({
  left: `calc(${x}% + ${right} * var(--u))`,
  top: `calc(${y}% + ${down} * var(--u))`,
})

/** The room that a table has, in pixels. */
export interface Size {
  width: number
  height: number
}

export const isUprightBox = ({ width, height }: Size) => height >= width

/** How many pixels a unit has: all that belongs to a table grows with the room, so it is as sharp as the screen. */
export const unitOf = (size: Size) =>
  isUprightBox(size)
    ? Math.min(size.width / 520, size.height / 750)
    : Math.min(size.width / 720, size.height / 680)

/** In pixels from the left and upper edge. */
export const pointOf = ({ x, y, right, down }: Spot, size: Size) => ({
  left: (x * size.width) / 100 + right * unitOf(size),
  top: (y * size.height) / 100 + down * unitOf(size),
})

const side = (x: number) => (x <= 25 ? 1 : x >= 70 ? -1 : 0)

/**
 * Where a bet lies: where somebody has put it, else between the seat and the middle. In an upright box the board
 * reaches the seats beside it, so their bets lie above it.
 */
export function betSpot(seat: SeatPosition, isUpright: boolean, calibrated: BetOffset | null): Spot {
  const { x, y } = seat
  if (calibrated) return { x: x + calibrated.x, y: y + calibrated.y, right: 0, down: 0 }
  const inward = side(x)
  if (inward) {
    if (isUpright && y >= 47 && y <= 58) return { x, y: 50, right: 68 * inward, down: -31 }
    return { x, y, right: (isUpright ? 75 : 80) * inward, down: 12 }
  }
  if (y <= 20) return { x, y, right: 0, down: isUpright ? 100 : 94 }
  return { x, y, right: 0, down: -62 }
}

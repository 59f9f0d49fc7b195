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

export interface Room extends Size {
  /** How many pixels a unit has. */
  unit: number
}

/** How many units a table that lies needs from top to bottom, where three sit at each side. */
const HIGH: Record<number, number> = { 7: 640, 8: 640, 9: 576 }

/** All that belongs to a table grows with the room, so it is as sharp as the screen. */
export const roomOf = (size: Size, seats: number): Room => ({
  ...size,
  unit: isUprightBox(size)
    ? Math.min(size.width / 520, size.height / 750)
    : Math.min(size.width / 1090, size.height / (HIGH[seats] ?? 545)),
})

/** In pixels from the left and upper edge. */
export const pointOf = ({ x, y, right, down }: Spot, { width, height, unit }: Room) => ({
  left: (x * width) / 100 + right * unit,
  top: (y * height) / 100 + down * unit,
})

const side = (x: number) => (x <= 25 ? 1 : x >= 70 ? -1 : 0)

/** On small tables names and amounts are larger than their units, so that they can be read: a bet lies so far from them. */
const LEAST_ASIDE_PX = 53
const LEAST_BELOW_PX = 57

/**
 * Where a bet lies: where somebody has put it, else between the seat and the middle. In an upright box the board
 * reaches the seats beside it, so their bets lie above it.
 */
export function betSpot(seat: SeatPosition, room: Room, calibrated: BetOffset | null): Spot {
  const { x, y } = seat
  const isUpright = isUprightBox(room)
  const pixels = 1 / (room.unit || 1)
  if (calibrated) return { x: x + calibrated.x, y: y + calibrated.y, right: 0, down: 0 }
  const inward = side(x)
  if (inward) {
    const aside = Math.max(isUpright ? 75 : 80, LEAST_ASIDE_PX * pixels) * inward
    return isUpright && y >= 47 && y <= 58
      ? { x, y: 50, right: aside, down: -31 }
      : { x, y, right: aside, down: 12 }
  }
  if (y <= 20) return { x, y, right: 0, down: Math.max(isUpright ? 100 : 94, LEAST_BELOW_PX * pixels) }
  return { x, y, right: 0, down: -62 }
}

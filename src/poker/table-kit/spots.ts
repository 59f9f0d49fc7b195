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

/** Standing on its narrow side a table is larger in a box that is nearly square, too. */
export const isUprightBox = ({ width, height }: Size) => 1.2 * height >= width

export interface Room extends Size {
  /** How many pixels a unit has. */
  unit: number
}

/** How many units a table that lies needs from top to bottom, where three sit at each side. */
const HIGH: Record<number, number> = { 7: 576, 8: 576, 9: 576 }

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

/** What things cover around their middle, in units. Names and amounts have a least size in pixels. */
export function areasIn(room: Room) {
  const isUpright = isUprightBox(room)
  const pixels = 1 / (room.unit || 1)
  return {
    /** A picture with the cards beside it, and below it the name. */
    picture: { aside: 43, top: -58, bottom: 19 },
    plate: {
      aside: Math.max(isUpright ? 44 : 54, 33 * pixels),
      top: 19,
      bottom: Math.max(57, 19 + 30 * pixels),
    },
    bet: {
      aside: Math.max(22, 13 * pixels + 6),
      top: -Math.max(25, 7 * pixels + 14),
      bottom: Math.max(25, 7 * pixels + 14),
    },
  }
}

/** On small tables names and amounts are larger than their units, so that they can be read: a bet lies so far from them. */
const LEAST_ASIDE_PX = 53
const LEAST_BELOW_PX = 57
const GAP = 1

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
  if (inward && isUpright && y >= 47 && y <= 58) {
    const { plate, bet } = areasIn(room)
    return { x, y: 50, right: (plate.aside + bet.aside + GAP) * inward, down: -31 }
  }
  if (inward)
    return { x, y, right: Math.max(isUpright ? 75 : 80, LEAST_ASIDE_PX * pixels) * inward, down: 12 }
  if (y <= 20) return { x, y, right: 0, down: Math.max(isUpright ? 100 : 94, LEAST_BELOW_PX * pixels) }
  // Beside his own cards, which begin so far from the middle.
  return { x, y, right: Math.min(0, 35 - areasIn(room).bet.aside), down: isUpright ? -62 : -57 }
}

/** One's own cards, and the board's where there is room. */
const CARD = { width: 67, shape: 1.43, least: 45 }
const CARDS_GAP = 6

/** How wide a card of the board is: as wide as one's own, unless the five would cover seats or bets beside them. */
export function boardCardWidth(seats: readonly SeatPosition[], bets: readonly Spot[], room: Room): number {
  const { picture, plate, bet } = areasIn(room)
  const unit = room.unit || 1
  const middle = pointOf(CENTRE, room)
  const placed = (spot: Spot, { aside, top, bottom }: typeof bet) => {
    const { left, top: height } = pointOf(spot, room)
    const down = (height - middle.top) / unit
    return { free: Math.abs(left - middle.left) / unit - aside - GAP, top: down + top, bottom: down + bottom }
  }
  const around = [
    ...seats.flatMap((seat) => [plate, picture].map((area) => placed({ ...CENTRE, ...seat }, area))),
    ...bets.map((spot) => placed(spot, bet)),
  ]
  let width = CARD.width
  const isFree = ({ free, top, bottom }: (typeof around)[number]) =>
    bottom <= 0 || top >= CARD.shape * width || free >= (5 * width + 4 * CARDS_GAP) / 2
  while (width > CARD.least && !around.every(isFree)) width--
  return width
}

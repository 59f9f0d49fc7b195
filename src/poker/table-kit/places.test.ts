import { beforeEach, expect, it, vi } from 'vitest'
import {
  BET_OFFSETS_KEY,
  DESKTOP_BET_OFFSETS_BY_COUNT,
  DESKTOP_SEAT_POSITIONS_BY_COUNT,
  defaultBetOffset,
  getCalibratedBetOffset,
  getSeatPositions,
  POSITIONS_KEY,
  setCalibrationCache,
  TELEGRAM_SEAT_POSITIONS_BY_COUNT,
} from './places.ts'
import { areasIn, betSpot, boardCardWidth, CENTRE, isUprightBox, roomOf, type Spot } from './spots.ts'

const stored = new Map<string, string>()
beforeEach(() => {
  stored.clear()
  // The cache lives in the module and would otherwise carry over from one test to the next.
  setCalibrationCache(null, null)
  vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null })
})

/**
 * Six entries, because a stored row is kept only if its length equals its seat count.
 */
const moved = Array.from({ length: 6 }, () => ({ x: 1, y: 2 }))

// Neither 2.5 nor NaN is changed by the clamping to 2 and 9, and neither has a row, so both end at
// the row for six.
it.each([
  [0, 2],
  [1, 2],
  [12, 9],
  [2.5, 6],
  [Number.NaN, 6],
])('for %s seats takes the places of %s', (count, row) => {
  expect(getSeatPositions(count, false)).toBe(DESKTOP_SEAT_POSITIONS_BY_COUNT[row])
})

it('takes the server’s places, then the device’s, then its own', () => {
  // A record lacking one of the two layouts is rejected whole, so the moved places do not count
  // yet.
  stored.set(POSITIONS_KEY, JSON.stringify({ desktop: { 6: moved } }))
  expect(getSeatPositions(6, false)).toBe(DESKTOP_SEAT_POSITIONS_BY_COUNT[6])
  stored.set(POSITIONS_KEY, JSON.stringify({ desktop: { 6: moved }, telegram: {} }))
  expect(getSeatPositions(6, false)).toEqual(moved)
  expect(getSeatPositions(5, false)).toBe(DESKTOP_SEAT_POSITIONS_BY_COUNT[5])
  expect(getSeatPositions(6, true)).toBe(TELEGRAM_SEAT_POSITIONS_BY_COUNT[6])
  expect(getCalibratedBetOffset(0, 6, false)).toBeNull()

  // Only the server's offsets are set; the places still come from the device, as the two halves
  // fall back separately.
  setCalibrationCache(null, { desktop: { 6: moved }, telegram: {} })
  expect(getSeatPositions(6, false)).toEqual(moved)
  expect(getCalibratedBetOffset(0, 6, false)).toEqual({ x: 1, y: 2 })
  // Six seats have the indexes 0 to 5.
  expect(getCalibratedBetOffset(6, 6, false)).toBeNull()
  // Text that is not JSON must read as nothing stored rather than throw.
  stored.set(BET_OFFSETS_KEY, 'no record')
  // Empty tables from the server still outrank the device's moved places, which leaves the
  // built-in ones.
  setCalibrationCache({ desktop: {}, telegram: {} }, null)
  expect(getSeatPositions(6, false)).toBe(DESKTOP_SEAT_POSITIONS_BY_COUNT[6])
  expect(getCalibratedBetOffset(0, 6, false)).toBeNull()
})

// From 24 65 the way to the middle is 26 and -15, about 30 long. Scaled to 8 it becomes 6.9 and
// -4. A seat in the very middle has no direction and gets no offset.
it('puts a bet between its seat and the middle', () => {
  expect(
    [
      { x: 50, y: 87 },
      { x: 24, y: 65 },
      { x: 50, y: 50 },
    ].map(defaultBetOffset),
  ).toEqual([
    { x: 0, y: -8 },
    { x: 6.9, y: -4 },
    { x: 0, y: 0 },
  ])
  expect(DESKTOP_BET_OFFSETS_BY_COUNT[9]?.[1]).toEqual({ x: 6.1, y: -5.2 })
})

/**
 * Edges in layout units from the box's upper left corner, with top smaller than bottom.
 */
interface Area {
  owner: string
  left: number
  right: number
  top: number
  bottom: number
}

/** Two pixels are nobody's. */
const areAside = (a: Area, b: Area, unit: number) => {
  // Areas are in units, so two pixels are 2 / unit: at a unit of 0.5, an overlap of 4 units still
  // passes.
  const isBefore = (end: number, start: number) => end <= start + 2 / unit
  return (
    isBefore(a.right, b.left) ||
    isBefore(b.right, a.left) ||
    isBefore(a.bottom, b.top) ||
    isBefore(b.bottom, a.top)
  )
}

/**
 * Measured from the seat's point, with negative values to the left and above.
 */
const OWN_PICTURE = { left: -44, right: 36, top: -29, bottom: 57 }
/** One's own name grows to the left. */
const ownName = (unit: number) => ({ left: 39 - Math.max(88, 96 / unit), right: 36, top: 19, bottom: 57 })
const OWN_CARDS = { left: 36, right: 154, top: -48, bottom: 66 }
/** Above the name of the hand, and the name. */
const openCards = (unit: number) => {
  // At a unit of 1 this is 28 - 26 = 2. From a unit of 17 / 16 on, the 25 takes over and it stays
  // at 3.
  const bottom = 28 - Math.max(25, 9 + 17 / unit)
  return { aside: 42, top: bottom - 60, bottom }
}

it.each([
  ['the smallest phone', 320, 364],
  ['a small phone', 360, 436],
  ['a phone', 390, 460],
  ['a tall phone', 390, 640],
  ['a phone held sideways', 379, 375],
  ['a long phone held sideways', 556, 390],
  ['a tablet', 768, 850],
  ['a tablet held sideways', 1024, 564],
  ['a laptop', 1280, 628],
  ['a large screen', 3840, 2160],
])('nothing covers anything on %s, however many play', (_, width, height) => {
  const isUpright = isUprightBox({ width, height })
  for (let count = 2; count <= 9; count++) {
    const room = roomOf({ width, height }, count)
    const { unit } = room
    const { picture, plate, bet } = areasIn(room)
    // Turns percent into pixels, then into units, and adds the spot's own shift. In a box 400 wide
    // with a unit of 2, an x of 50 lands at 100.
    const areaOf = (owner: string, { x, y, right, down }: Spot, around: Omit<Area, 'owner'>): Area => {
      const [across, along] = [(x * width) / 100 / unit + right, (y * height) / 100 / unit + down]
      return {
        owner,
        left: across + around.left,
        right: across + around.right,
        top: along + around.top,
        bottom: along + around.bottom,
      }
    }
    const both = ({ aside, ...high }: typeof bet) => ({ left: -aside, right: aside, ...high })
    const places = getSeatPositions(count, isUpright)
    const bets = places.map((place) => betSpot(place, room, null))
    // Depends on both places and bets, so it comes after them.
    const card = boardCardWidth(places, bets, room)
    expect(card, `${count} seats`).toBeGreaterThan(45)
    // The first place is one's own, with areas of its own; the zero shifts let plain places serve
    // as spots.
    const [own, ...seats] = places.map((place) => ({ ...place, right: 0, down: 0 }))
    const stakes = 4.55 * Math.max(13.5, Math.min(12 / unit, 22.7))
    const below = 1.43 * card + 3
    const line = Math.max(13, 11 / unit)
    // In two lines where one is too long; the ante has another one on a table that stands.
    const most = isUpright ? 85 : 145
    // On a lying table, a line of 15.7 would need 9.5 * 15.7 = 149, more than 145, so two lines
    // are reserved.
    const high = isUpright ? 3.6 : 9.5 * line > most ? 3.2 : 1.6
    const level = { aside: Math.min(9.5 * line, most), top: below, bottom: below + high * line }
    const areas = [
      areaOf('level', CENTRE, both(level)),
      areaOf('board', CENTRE, both({ aside: (5 * card + 24) / 2, top: 0, bottom: 1.43 * card })),
      areaOf('stakes', CENTRE, both({ aside: stakes, top: -6 - Math.max(16, 14 / unit), bottom: -6 })),
      areaOf('own seat', { ...CENTRE, ...own }, OWN_PICTURE),
      areaOf('own name', { ...CENTRE, ...own }, ownName(unit)),
      areaOf('own cards', { ...CENTRE, ...own }, OWN_CARDS),
      ...bets.map((spot, index) => areaOf(`bet ${index}`, spot, both(bet))),
      ...seats.flatMap((seat, index) => [
        areaOf(`picture ${index}`, seat, both(picture)),
        areaOf(`name ${index}`, seat, both(plate)),
      ]),
    ]
    // Slicing after the index compares a pair just once. One's own picture and name overlap on
    // purpose and are exempt.
    const covered = areas.flatMap((a, index) =>
      areas
        .slice(index + 1)
        .filter((b) => !areAside(a, b, unit) && !(a.owner === 'own seat' && b.owner === 'own name'))
        .map((b) => `${count}: ${a.owner} and ${b.owner}`),
    )
    // Comparing with an empty list makes a failure name the seat count and the colliding areas.
    expect(covered).toEqual([])
    // Open cards are kept out of the areas above, because they are tested only against the names
    // of other seats.
    const open = seats.map((seat, index) => areaOf(`cards ${index}`, seat, both(openCards(unit))))
    // The prefix leaves out 'own name', which starts differently.
    const names = areas.filter(({ owner }) => owner.startsWith('name'))
    const hidden = open.flatMap((a, index) =>
      names
        .filter((b) => b.owner !== `name ${index}` && !areAside(a, b, unit))
        .map((b) => `${count}: ${a.owner} by ${b.owner}`),
    )
    expect(hidden).toEqual([])
    const [across, along] = [width / unit, height / unit]
    expect(areas.filter((a) => a.left < 0 || a.right > across || a.top < 0 || a.bottom > along)).toEqual([])
  }
})

/*
 * Checks the way of a calibration from what is stored, through the shared cache, to the positions
 * a table is drawn with, and back to the rows that are sent. The cache belongs to the module, so
 * it is emptied after each test; otherwise one test's seats would show up in the next.
 */
import { afterEach, expect, it } from 'vitest'
import { getCalibratedBetOffset, getSeatPositions, readLayouts, setCalibrationCache } from '../places.ts'
import {
  changedLayouts,
  currentLayouts,
  DEFAULT_LAYOUTS,
  layoutsToStore,
  moveSpot,
} from './working-layouts.ts'

afterEach(() => setCalibrationCache(null, null))

const PAIR = [
  { x: 40, y: 90 },
  { x: 60, y: 10 },
]

it('draws what is missing or broken in a stored calibration as usual', () => {
  // Row 2 is sound. Row 3 has two points for three seats, row 4 has an x of 150, row 5 is null and
  // row 6 is missing, so these four fall back to the defaults.
  const broken = { 2: PAIR, 3: PAIR, 4: [...PAIR, { x: 150, y: 5 }, { x: 1, y: 5 }], 5: null }
  setCalibrationCache(readLayouts({ desktop: broken as never, telegram: {} }), null)
  expect(getSeatPositions(2, false)).toEqual(PAIR)
  for (const count of [3, 4, 5, 6])
    expect(getSeatPositions(count, false)).toEqual(DEFAULT_LAYOUTS.positions.desktop[count])
  // Without a telegram half the whole input is refused, even though its desktop row is sound.
  expect(readLayouts({ desktop: { 2: PAIR } })).toBeNull()
})

it('stores the bets of those tables alone where one was moved', () => {
  const moved = moveSpot(
    currentLayouts(),
    { kind: 'betOffsets', mode: 'desktop', count: 2, seat: 1 },
    { x: -3 },
  )
  const { positions, betOffsets } = layoutsToStore(moved)
  setCalibrationCache(positions, betOffsets)
  // Only x was changed, so y is still the default 8. The table for six has no stored bets and
  // answers null, which currentLayouts fills with the defaults again.
  expect(getCalibratedBetOffset(1, 2, false)).toEqual({ x: -3, y: 8 })
  expect(getCalibratedBetOffset(1, 6, false)).toBeNull()
  expect(currentLayouts()).toEqual(moved)
})

it('sends the rows that were changed, and takes a bet away that stands as usual again', () => {
  const place = { kind: 'positions', mode: 'telegram', count: 2, seat: 0 } as const
  const bet = { kind: 'betOffsets', mode: 'desktop', count: 2, seat: 1 } as const
  // Both states start from the defaults, so the bet moved in the first is back in its usual place
  // in the second, and its row comes out as null.
  const before = moveSpot(DEFAULT_LAYOUTS, bet, { x: -3 })
  const now = moveSpot(DEFAULT_LAYOUTS, place, { x: 40 })
  expect(changedLayouts(before, now)).toEqual({
    positions: { desktop: {}, telegram: { 2: now.positions.telegram[2] } },
    betOffsets: { desktop: { 2: null }, telegram: {} },
  })
})

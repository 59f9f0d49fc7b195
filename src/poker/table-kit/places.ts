/** In percent of the table's box, from its left and upper edge. */
export interface SeatPosition {
  x: number
  y: number
}

/** From a seat to the middle of its bet, in the same measure. */
export type BetOffset = SeatPosition

/** By the number of seats, from 2 to 9. The first place is the lower middle, the others follow clockwise. */
type SeatTable = Record<number, readonly SeatPosition[]>
/** A wide felt in an upright box, or a narrower one in a box that lies. */
export type LayoutMode = 'desktop' | 'telegram'
export type Layouts = Record<LayoutMode, SeatTable>

export interface TableCalibration {
  positions: Layouts | null
  betOffsets: Layouts | null
}

const MOST_SEATS = 9

const readPlaces = (row: string): SeatPosition[] =>
  row.split(', ').map((place) => {
    const [x = 0, y = 0] = place.split(' ').map(Number)
    return { x, y }
  })

/** From rows such as "50 87, 50 13". */
const rows = (table: Record<number, string>): SeatTable =>
  Object.fromEntries(Object.entries(table).map(([count, row]) => [count, readPlaces(row)]))

export const DESKTOP_SEAT_POSITIONS_BY_COUNT = rows({
  2: '50 87, 50 13',
  3: '50 87, 24 50, 76 50',
  4: '50 87, 24 50, 50 13, 76 50',
  5: '50 87, 24 65, 24 35, 76 35, 76 65',
  6: '50 87, 24 65, 24 35, 50 13, 76 35, 76 65',
  7: '50 87, 24 71, 24 50, 24 29, 76 29, 76 50, 76 71',
  8: '50 87, 24 71, 24 50, 24 29, 50 13, 76 29, 76 50, 76 71',
  9: '50 87, 22 74, 22 54, 22 34, 40 13, 60 13, 78 34, 78 54, 78 74',
})

export const TELEGRAM_SEAT_POSITIONS_BY_COUNT = rows({
  2: '50 86, 50 14',
  3: '50 86, 14 50, 86 50',
  4: '50 86, 14 50, 50 14, 86 50',
  5: '50 86, 14 64, 14 36, 86 36, 86 64',
  6: '50 86, 14 64, 14 36, 50 14, 86 36, 86 64',
  7: '50 86, 14 71, 14 50, 14 29, 86 29, 86 50, 86 71',
  8: '50 86, 14 71, 14 50, 14 29, 50 14, 86 29, 86 50, 86 71',
  9: '50 86, 12 74, 12 53, 12 32, 38 14, 62 14, 88 32, 88 53, 88 74',
})

const DEFAULT_POSITIONS: Layouts = {
  desktop: DESKTOP_SEAT_POSITIONS_BY_COUNT,
  telegram: TELEGRAM_SEAT_POSITIONS_BY_COUNT,
}

const BET_DISTANCE = 8
const toTenth = (value: number) => Math.round(value * 10) / 10 || 0

/** From the seat towards the middle of the table. */
export function defaultBetOffset({ x, y }: SeatPosition): BetOffset {
  const [right, down] = [50 - x, 50 - y]
  const distance = Math.hypot(right, down)
  const share = distance ? BET_DISTANCE / distance : 0
  return { x: toTenth(right * share), y: toTenth(down * share) }
}

const offsetsOf = (table: SeatTable): SeatTable =>
  Object.fromEntries(Object.entries(table).map(([count, row]) => [count, row.map(defaultBetOffset)]))

export const DESKTOP_BET_OFFSETS_BY_COUNT = offsetsOf(DESKTOP_SEAT_POSITIONS_BY_COUNT)
export const TELEGRAM_BET_OFFSETS_BY_COUNT = offsetsOf(TELEGRAM_SEAT_POSITIONS_BY_COUNT)

let cache: TableCalibration = { positions: null, betOffsets: null }

/** What the server has goes before what this device has; null leaves that half to the device. */
export function setCalibrationCache(positions: Layouts | null, betOffsets: Layouts | null) {
  cache = { positions, betOffsets }
}

/** Rows that hold anything but places would leave a seat nowhere; without them the usual ones stand. */
const readRows = (table: object, least: number): SeatTable =>
  Object.fromEntries(
    Object.entries(table).filter(
      ([count, row]) =>
        Array.isArray(row) &&
        row.length === Number(count) &&
        row.every((point) =>
          [point?.x, point?.y].every((value) => Number.isFinite(value) && value >= least && value <= 100),
        ),
    ),
  )

/** Null for whatever is no record of both layouts. Offsets may be less than 0. */
export function readLayouts(stored: Partial<Layouts> | null | undefined, least = 0): Layouts | null {
  if (!stored?.desktop || !stored.telegram) return null
  return { desktop: readRows(stored.desktop, least), telegram: readRows(stored.telegram, least) }
}

export const LEAST_OFFSET = -100
export const POSITIONS_KEY = 'brennick_seat_positions'
export const BET_OFFSETS_KEY = 'brennick_bet_offsets'

function readStored(key: string): Layouts | null {
  try {
    return readLayouts(
      JSON.parse(localStorage.getItem(key) ?? 'null'),
      key === POSITIONS_KEY ? 0 : LEAST_OFFSET,
    )
  } catch {
    return null
  }
}

const modeOf = (isUpright: boolean): LayoutMode => (isUpright ? 'telegram' : 'desktop')

/** The places of a table's seats. Numbers below 2 or above 9 are pulled into that range; 2.5 counts as 6. */
export function getSeatPositions(seatCount: number, isUpright: boolean): readonly SeatPosition[] {
  const mode = modeOf(isUpright)
  const stored = cache.positions ?? readStored(POSITIONS_KEY)
  const table = { ...DEFAULT_POSITIONS[mode], ...stored?.[mode] }
  const count = Math.min(MOST_SEATS, Math.max(2, seatCount))
  return table[count] ?? table[6] ?? []
}

/** Null where nobody has moved the bets. */
export function getCalibratedBetOffset(
  seatIndex: number,
  seatCount: number,
  isUpright: boolean,
): BetOffset | null {
  const stored = cache.betOffsets ?? readStored(BET_OFFSETS_KEY)
  return stored?.[modeOf(isUpright)]?.[seatCount]?.[seatIndex] ?? null
}

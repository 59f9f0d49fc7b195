/*
 * Holds the layouts that are being calibrated as plain values and derives new ones from them.
 * currentLayouts reads the starting state from what tables use now, moveSpot and resetMode return
 * changed copies, and changedLayouts compares two states row by row, after layoutsToStore has
 * dropped the bets that stand as usual. Nothing here writes to the cache or the backend; callers
 * pass the results on. A row is the list of points for one number of seats, and the index in it is
 * the seat.
 */
import {
  type BetOffset,
  DESKTOP_BET_OFFSETS_BY_COUNT,
  DESKTOP_SEAT_POSITIONS_BY_COUNT,
  getCalibratedBetOffset,
  getSeatPositions,
  type LayoutMode,
  type Layouts,
  type SeatPosition,
  TELEGRAM_BET_OFFSETS_BY_COUNT,
  TELEGRAM_SEAT_POSITIONS_BY_COUNT,
} from '../places.ts'

export const SEAT_COUNTS = [2, 3, 4, 5, 6, 7, 8, 9]

/** What is being changed: for each layout and number of seats every place and every bet. */
export interface WorkingLayouts {
  positions: Layouts
  betOffsets: Layouts
}

export const DEFAULT_LAYOUTS: WorkingLayouts = {
  positions: { desktop: DESKTOP_SEAT_POSITIONS_BY_COUNT, telegram: TELEGRAM_SEAT_POSITIONS_BY_COUNT },
  betOffsets: { desktop: DESKTOP_BET_OFFSETS_BY_COUNT, telegram: TELEGRAM_BET_OFFSETS_BY_COUNT },
}

/** As tables are drawn now. */
export function currentLayouts(): WorkingLayouts {
  // Calls the finder once for each mode and number of seats, so seats and bets come out in the
  // same shape.
  const layouts = (find: (count: number, mode: LayoutMode) => readonly SeatPosition[]): Layouts => {
    const rows = (mode: LayoutMode) =>
      Object.fromEntries(SEAT_COUNTS.map((count) => [count, find(count, mode)]))
    return { desktop: rows('desktop'), telegram: rows('telegram') }
  }
  // Bets are looked up seat by seat along the default row, which therefore sets how many there
  // are. Where no calibrated offset exists the default one is used, so the result has no gaps.
  return {
    positions: layouts((count, mode) => getSeatPositions(count, mode === 'telegram')),
    betOffsets: layouts((count, mode) =>
      (DEFAULT_LAYOUTS.betOffsets[mode][count] ?? []).map(
        (offset, seat) => getCalibratedBetOffset(seat, count, mode === 'telegram') ?? offset,
      ),
    ),
  }
}

export interface Spot {
  kind: keyof WorkingLayouts
  mode: LayoutMode
  count: number
  seat: number
}

/**
 * Copies each level on the way to the point and shares the rest. This matters because
 * DEFAULT_LAYOUTS may be passed in and must stay as it is. A change of { x: -3 } keeps the old y;
 * a seat outside the row changes no point, and a count without a row gets an empty one.
 */
export function moveSpot(layouts: WorkingLayouts, spot: Spot, change: Partial<BetOffset>): WorkingLayouts {
  const { kind, mode, count, seat } = spot
  const row = (layouts[kind][mode][count] ?? []).map((point, index) =>
    index === seat ? { ...point, ...change } : point,
  )
  const table = { ...layouts[kind][mode], [count]: row }
  return { ...layouts, [kind]: { ...layouts[kind], [mode]: table } }
}

/**
 * The other mode keeps its rows, and both seats and bets of this one go back to the defaults.
 */
export const resetMode = (layouts: WorkingLayouts, mode: LayoutMode): WorkingLayouts => ({
  positions: { ...layouts.positions, [mode]: DEFAULT_LAYOUTS.positions[mode] },
  betOffsets: { ...layouts.betOffsets, [mode]: DEFAULT_LAYOUTS.betOffsets[mode] },
})

/** Bets that nobody has moved are left out: the table finds the best place for them by itself. */
export function layoutsToStore({ positions, betOffsets }: WorkingLayouts): WorkingLayouts {
  // Rows are compared as JSON text, so the order of the keys counts too; moveSpot keeps it, as a
  // spread over an existing key leaves that key in its place. One moved bet keeps the whole row
  // for that number of seats.
  const moved = (mode: LayoutMode) =>
    Object.fromEntries(
      Object.entries(betOffsets[mode]).filter(
        ([count, row]) =>
          JSON.stringify(row) !== JSON.stringify(DEFAULT_LAYOUTS.betOffsets[mode][Number(count)]),
      ),
    )
  return { positions, betOffsets: { desktop: moved('desktop'), telegram: moved('telegram') } }
}

/** The rows that differ from what was stored before: others may just be fitting the rest. Null takes a row away. */
export function changedLayouts(before: WorkingLayouts, now: WorkingLayouts) {
  // Both sides are reduced first, so a bet row back at its defaults is missing from the new side,
  // differs from the old one and is sent as null. An undefined value would vanish from the JSON,
  // and the removal with it.
  const [was, is] = [layoutsToStore(before), layoutsToStore(now)]
  const changed = (kind: keyof WorkingLayouts, mode: LayoutMode) =>
    Object.fromEntries(
      SEAT_COUNTS.map((count) => [count, was[kind][mode][count], is[kind][mode][count]] as const)
        .filter(([, before, now]) => JSON.stringify(before) !== JSON.stringify(now))
        .map(([count, , now]) => [count, now ?? null]),
    )
  const both = (kind: keyof WorkingLayouts) => ({
    desktop: changed(kind, 'desktop'),
    telegram: changed(kind, 'telegram'),
  })
  return { positions: both('positions'), betOffsets: both('betOffsets') }
}

/** To be pasted into the source as the new defaults. */
export function layoutsAsCode({ positions, betOffsets }: WorkingLayouts, mode: LayoutMode): string {
  const declare = (name: string, type: string, table: object) =>
    `const ${mode.toUpperCase()}_${name}_BY_COUNT: Record<number, ${type}[]> = ${JSON.stringify(table, null, 2)}`
  return [
    declare('SEAT_POSITIONS', 'SeatPosition', positions[mode]),
    declare('BET_OFFSETS', 'BetOffset', betOffsets[mode]),
  ].join('\n\n')
}

import type { TableView } from './seats/seats.ts'

/** How players who come late find a seat. */
export interface LateSeating {
  drawsOrder: boolean
  /** All tables that will be needed are opened first and fill evenly; otherwise one opens when every seat is taken. */
  opensTablesFirst: boolean
  seatAtOldTable: 'random' | 'lowest'
  seatAtNewTable: 'random' | 'lowest'
}

/** Three boards seat by the same rules; this is all in which they differ. */
export interface SeatingBoard {
  view: TableView
  /** Seats per table to choose from before the first seating; without a choice the tournament's value holds. */
  tableSizes: number[]
  lateSeating: LateSeating
  /**
   * Who keeps the players that can't be shared out evenly: the first tables, so that the last one is the easiest to break,
   * or the fullest ones, so that the fewest players move.
   */
  extraPlayers: 'first' | 'fullest'
  /** The final table is offered also while everybody already sits at one table. */
  redrawsLastTable: boolean
}

export const PLATFORM_BOARD: SeatingBoard = {
  view: { listsEmptyTables: true, showsUnconfirmed: true, showsDealer: true, averagesOnlyStacks: false },
  tableSizes: [8, 9, 10],
  lateSeating: {
    drawsOrder: false,
    opensTablesFirst: false,
    seatAtOldTable: 'random',
    seatAtNewTable: 'lowest',
  },
  extraPlayers: 'fullest',
  redrawsLastTable: true,
}

export const CLUB_PANEL: SeatingBoard = {
  view: { listsEmptyTables: false, showsUnconfirmed: false, showsDealer: false, averagesOnlyStacks: true },
  tableSizes: [],
  lateSeating: {
    drawsOrder: true,
    opensTablesFirst: true,
    seatAtOldTable: 'lowest',
    seatAtNewTable: 'random',
  },
  extraPlayers: 'first',
  redrawsLastTable: false,
}

export const CLUB_SEATING_TAB: SeatingBoard = {
  view: { listsEmptyTables: true, showsUnconfirmed: true, showsDealer: true, averagesOnlyStacks: false },
  tableSizes: [6, 7, 8, 9, 10],
  lateSeating: {
    drawsOrder: true,
    opensTablesFirst: true,
    seatAtOldTable: 'random',
    seatAtNewTable: 'random',
  },
  extraPlayers: 'first',
  redrawsLastTable: false,
}

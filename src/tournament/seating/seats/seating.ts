import { CLUB_SEATING_TAB, type LateSeating, type SeatingBoard } from '../boards.ts'
import { isInPlay } from '../entries/entries.ts'
import { drawUpTo, type Random, shuffled } from './chance.ts'
import {
  buildSeatingTables,
  encodeSeatNumber,
  getFreeSeats,
  getOccupiedTables,
  getTableNumber,
  getTakenSeats,
  numbersTo,
  type SeatedEntry,
  type SeatingTable,
  type SeatPlace,
} from './seats.ts'
import { spreadEvenly } from './spread.ts'

/** A seat to store; null lets the player stand up. All changes of a plan are one transaction. */
export interface SeatChange {
  player_id: string
  seat_number: number | null
}

/** The entries as they will be once the changes are stored. */
export function withSeatChanges<T extends SeatedEntry>(entries: T[], changes: SeatChange[]): T[] {
  const seats = new Map(changes.map((change) => [change.player_id, change.seat_number]))
  return entries.map((entry) => {
    const seat_number = seats.get(entry.player_id)
    return seat_number === undefined ? entry : { ...entry, seat_number }
  })
}

/** Twenty players at tables of nine: 7, 7, 6. */
export const splitTableSizes = (players: number, playersPerTable: number) =>
  spreadEvenly(players, Math.ceil(players / playersPerTable))

/** The tables that everybody leaves. */
export function findEmptiedTables(
  entries: SeatedEntry[],
  changes: SeatChange[],
  playersPerTable: number,
): number[] {
  const listTables = (entries: SeatedEntry[]) =>
    entries.flatMap(({ seat_number }) => (seat_number ? getTableNumber(seat_number, playersPerTable) : []))
  const kept = new Set(listTables(withSeatChanges(entries, changes).filter(isInPlay)))
  return [...new Set(listTables(entries.filter(isInPlay)))].filter((table) => !kept.has(table))
}

export const clearSeating = (entries: SeatedEntry[]): SeatChange[] =>
  entries
    .filter((entry) => entry.seat_number)
    .map((entry) => ({ player_id: entry.player_id, seat_number: null }))

/** With those who aren't in play yet and have to stand up for it: when it is taken back, they sit down again. */
export function withDisplaced(entries: SeatedEntry[], changes: SeatChange[]): SeatChange[] {
  const moving = new Set(changes.map(({ player_id }) => player_id))
  const wanted = new Set(changes.map(({ seat_number }) => seat_number))
  const displaced = entries.filter(
    (entry) => !isInPlay(entry) && !moving.has(entry.player_id) && wanted.has(entry.seat_number),
  )
  return [...changes, ...clearSeating(displaced)]
}

/** Everybody in play gets a new seat by lot; all others lose theirs. */
export function seatAllPlayers(
  entries: SeatedEntry[],
  playersPerTable: number,
  random: Random,
): SeatChange[] {
  const players = shuffled(entries.filter(isInPlay), random)
  const seats = splitTableSizes(players.length, playersPerTable).flatMap((size, index) =>
    shuffled(numbersTo(playersPerTable), random)
      .slice(0, size)
      .map((seat) => encodeSeatNumber(index + 1, seat, playersPerTable)),
  )
  return [...clearSeating(entries.filter((entry) => !isInPlay(entry))), ...seatInOrder(players, seats)]
}

const seatInOrder = (players: SeatedEntry[], seats: number[]): SeatChange[] =>
  players.map((player, index) => ({ player_id: player.player_id, seat_number: seats[index] ?? null }))

/** Players in play whom the board shows on no seat. */
export function getUnseatedPlayers<T extends SeatedEntry>(tables: SeatingTable[], entries: T[]): T[] {
  const seated = new Set(tables.flatMap(getTakenSeats).map((seat) => seat.player_id))
  return entries.filter((entry) => isInPlay(entry) && !seated.has(entry.player_id))
}

interface FilledTable {
  number: number
  players: number
  freeSeats: number[]
  isNew: boolean
}

/** Fills tables with one player after another, each where the fewest sit. */
export function fillTables(tables: SeatingTable[], playersPerTable: number) {
  const inUse = getOccupiedTables(tables).map(
    (table): FilledTable => ({
      number: table.table_number,
      players: table.active_players,
      freeSeats: getFreeSeats(tables, table.table_number),
      isNew: false,
    }),
  )
  // Nobody sits down alone at a table that was broken, so an empty one counts as one to open.
  const empty = tables.filter((table) => !table.active_players).map((table) => table.table_number)
  const openTable = (): FilledTable => {
    const number = empty.shift() ?? Math.max(0, ...inUse.map((table) => table.number)) + 1
    const table = { number, players: 0, freeSeats: numbersTo(playersPerTable), isNew: true }
    inUse.push(table)
    return table
  }
  /** Gives the seat; which of the free ones it is, the caller says. */
  const seatNext = (choose: (table: FilledTable) => number) => {
    const [emptiest] = inUse
      .filter((table) => table.freeSeats.length)
      .sort((a, b) => a.players - b.players || a.number - b.number)
    const table = emptiest ?? openTable()
    const [seat = 1] = table.freeSeats.splice(choose(table), 1)
    table.players++
    return encodeSeatNumber(table.number, seat, playersPerTable)
  }
  return { inUse, openTable, seatNext }
}

/** Seats those without a seat, each at the table with the fewest players; nobody else moves. */
export function seatUnseatedPlayers(
  tables: SeatingTable[],
  entries: SeatedEntry[],
  playersPerTable: number,
  rules: LateSeating,
  random: Random,
): SeatChange[] {
  const { inUse, openTable, seatNext } = fillTables(tables, playersPerTable)
  const unseated = getUnseatedPlayers(tables, entries)
  if (rules.opensTablesFirst) {
    const players = inUse.reduce((sum, table) => sum + table.players, unseated.length)
    while (inUse.length < Math.ceil(players / playersPerTable)) openTable()
  }

  const chooseSeat = ({ isNew, freeSeats }: FilledTable) =>
    (isNew ? rules.seatAtNewTable : rules.seatAtOldTable) === 'lowest'
      ? 0
      : drawUpTo(freeSeats.length, random)
  return (rules.drawsOrder ? shuffled(unseated, random) : unseated).map(({ player_id }) => ({
    player_id,
    seat_number: seatNext(chooseSeat),
  }))
}

/** Players sit where they were drawn. The draw stores how large the tables are; some are given a seat before it. */
export const isDrawn = (entries: SeatedEntry[], playersPerTable: number | null): playersPerTable is number =>
  playersPerTable !== null && entries.some((entry) => isInPlay(entry) && entry.seat_number)

/** Seats for those who come in while the others play, by player; none before the draw. */
export function drawLateSeats(
  entries: SeatedEntry[],
  comers: SeatedEntry[],
  playersPerTable: number | null,
  random: Random,
): Map<string, number | null> {
  if (!isDrawn(entries, playersPerTable)) return new Map()
  const { view, lateSeating } = CLUB_SEATING_TAB
  const tables = buildSeatingTables(entries, { playersPerTable, view })
  const unseated = comers.map((entry) => ({ ...entry, status: 'playing', seat_number: null }))
  const seats = seatUnseatedPlayers(tables, unseated, playersPerTable, lateSeating, random)
  return new Map(seats.map((seat) => [seat.player_id, seat.seat_number]))
}

export const isFinalTableReady = (
  players: number,
  tables: SeatingTable[],
  playersPerTable: number,
  board: SeatingBoard,
) => players > 1 && players <= playersPerTable && (board.redrawsLastTable || tables.length > 1)

/** All players in play sit down at table 1 by lot; null when they are too many for one table. */
export function formFinalTable(
  entries: SeatedEntry[],
  playersPerTable: number,
  random: Random,
): SeatChange[] | null {
  const players = shuffled(entries.filter(isInPlay), random)
  if (players.length > playersPerTable) return null
  return [
    ...clearSeating(entries.filter((entry) => !isInPlay(entry))),
    ...seatInOrder(players, numbersTo(players.length)),
  ]
}

/** A further table is worth opening when the players would fill two. */
export const canOpenTable = (players: number, playersPerTable: number) => players >= 2 * playersPerTable

interface PlayerMove {
  playerId: string
  /** Nothing for a player without a seat. */
  from?: SeatPlace
  to: SeatPlace
}

/** Why a player can't move, in words for the director; undefined when he can. */
export function findMoveObstacle(
  tables: SeatingTable[],
  { playerId, from, to }: PlayerMove,
): string | undefined {
  const find = (number: number) => tables.find((table) => table.table_number === number)
  if (!find(to.table)) return 'Целевой стол не найден'
  if (!getFreeSeats(tables, to.table).includes(to.seat)) return 'Целевое место занято'
  if (!from) return undefined
  const source = find(from.table)
  if (!source) return 'Исходный стол не найден'
  if (source.seats[from.seat - 1]?.player_id !== playerId) return 'Игрок не найден на исходном месте'
  return undefined
}

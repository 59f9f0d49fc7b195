import { sum } from '@/core/sum.ts'
import { isInPlay } from '../entries/entries.ts'

/** Seats per table where the tournament doesn't say. */
export const DEFAULT_PLAYERS_PER_TABLE = 9
const DEFAULT_BIG_BLIND = 20

/** Tables and seats count from 1; 10 is table 2 seat 1 at tables of nine. */
export const encodeSeatNumber = (table: number, seat: number, playersPerTable: number) =>
  (table - 1) * playersPerTable + seat

export const getTableNumber = (seatNumber: number, playersPerTable = DEFAULT_PLAYERS_PER_TABLE) =>
  Math.ceil(seatNumber / playersPerTable)

export const getSeatAtTable = (seatNumber: number, playersPerTable = DEFAULT_PLAYERS_PER_TABLE) =>
  ((seatNumber - 1) % playersPerTable) + 1

export const describeSeat = (seatNumber: number, playersPerTable?: number) =>
  `Стол ${getTableNumber(seatNumber, playersPerTable)} • Место ${getSeatAtTable(seatNumber, playersPerTable)}`

export const getStackInBigBlinds = (chips: number | null, bigBlind: number | null | undefined) =>
  Math.round((chips ?? 0) / (bigBlind || DEFAULT_BIG_BLIND))

/** What seating reads of an entry. */
export interface SeatedEntry {
  id: string
  player_id: string
  status: string
  chips: number | null
  seat_number: number | null
  ticket_id?: string | null
  player: { name: string; avatar_url: string | null } | null
}

/** As its card shows it: how many chips somebody has exactly changes for all whenever one is out. */
export interface TakenSeat {
  /** Within the table, from 1. */
  seat_number: number
  reg_id: string
  player_id: string
  player_name: string
  avatar_url: string | null
  stack_bb: number
  status: string
  /** He owes nothing for his entry. */
  has_ticket: boolean
}

interface EmptySeat {
  seat_number: number
  player_id?: undefined
}

export type SeatingSeat = TakenSeat | EmptySeat

export interface SeatingTable {
  table_number: number
  seats: SeatingSeat[]
  active_players: number
  max_seats: number
  /** Only boards that draw the button have one, and only tables with players. */
  dealer_position?: number
  is_final_table: boolean
  average_stack: number
}

/** What a board shows of the stored seats. */
export interface TableView {
  /** Empty tables before the last occupied one stay in the list. */
  listsEmptyTables: boolean
  /** Players not yet confirmed are shown in a seat they hold. */
  showsUnconfirmed: boolean
  showsDealer: boolean
  /** Players without chips don't lower the average stack. */
  averagesOnlyStacks: boolean
}

interface Picture {
  playersPerTable: number
  view: TableView
  bigBlind?: number | null
  /** Decides by lot where the dealer buttons start: the tournament's id, so that all devices draw the same. */
  lot?: string
  /** Tables to show though nobody sits there: a new one, or a preview before the seating. */
  atLeast?: number
}

export function buildSeatingTables(
  entries: SeatedEntry[],
  { playersPerTable, view, bigBlind, lot = '', atLeast = 0 }: Picture,
): SeatingTable[] {
  const holders = new Map<number, SeatedEntry>()
  for (const entry of entries) {
    const isShown = view.showsUnconfirmed ? entry.status !== 'eliminated' : isInPlay(entry)
    if (isShown && entry.seat_number && !holders.has(entry.seat_number)) holders.set(entry.seat_number, entry)
  }
  const chipsOf = new Map(entries.map(({ id, chips }) => [id, chips]))
  const isFinal = isDownToOneTable(entries, playersPerTable)
  const tableCount = Math.max(atLeast, getTableNumber(Math.max(0, ...holders.keys()), playersPerTable))

  return numbersTo(tableCount)
    .map((table): SeatingTable => {
      const seats = numbersTo(playersPerTable).map((seat): SeatingSeat => {
        const holder = holders.get(encodeSeatNumber(table, seat, playersPerTable))
        return holder ? takeSeat(seat, holder, bigBlind) : { seat_number: seat }
      })
      const taken = seats.filter(isTaken)
      const stacks = taken.map(({ reg_id }) => chipsOf.get(reg_id) ?? 0)
      return {
        table_number: table,
        seats,
        active_players: taken.length,
        max_seats: playersPerTable,
        dealer_position: view.showsDealer ? drawDealer(lot, table, seats) : undefined,
        is_final_table: isFinal && table === 1,
        average_stack: averageOf(view.averagesOnlyStacks ? stacks.filter(Boolean) : stacks),
      }
    })
    .filter((table) => view.listsEmptyTables || table.active_players > 0)
}

/** A drawn seat, or the next one on which somebody sits. */
function drawDealer(lot: string, table: number, seats: SeatingSeat[]) {
  const sum = [...lot].reduce((total, sign) => total + sign.charCodeAt(0), table * 7)
  const drawn = sum % seats.length
  return [...seats.slice(drawn), ...seats.slice(0, drawn)].find(isTaken)?.seat_number
}

/** A field of several tables has come down to the first one. */
function isDownToOneTable(entries: SeatedEntry[], playersPerTable: number) {
  const players = entries.filter(isInPlay)
  const field = players.length + entries.filter((entry) => entry.status === 'eliminated').length
  const sitsAtFirst = ({ seat_number: seat }: SeatedEntry) => Boolean(seat) && Number(seat) <= playersPerTable
  return field > playersPerTable && players.length > 1 && players.every(sitsAtFirst)
}

export const numbersTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1)

function takeSeat(seat: number, entry: SeatedEntry, bigBlind: number | null | undefined): TakenSeat {
  return {
    seat_number: seat,
    reg_id: entry.id,
    player_id: entry.player_id,
    player_name: entry.player?.name ?? '?',
    avatar_url: entry.player?.avatar_url ?? null,
    stack_bb: getStackInBigBlinds(entry.chips, bigBlind),
    status: entry.status,
    has_ticket: Boolean(entry.ticket_id),
  }
}

const averageOf = (stacks: number[]) => (stacks.length ? Math.round(sum(stacks) / stacks.length) : 0)

export const isTaken = (seat: SeatingSeat): seat is TakenSeat => seat.player_id !== undefined

export const getTakenSeats = (table: SeatingTable) => table.seats.filter(isTaken)

/** Seat numbers within the table; none when there is no such table. */
export const getFreeSeats = (tables: SeatingTable[], tableNumber: number): number[] =>
  tables
    .find((table) => table.table_number === tableNumber)
    ?.seats.filter((seat) => !isTaken(seat))
    .map((seat) => seat.seat_number) ?? []

export const getOccupiedTables = (tables: SeatingTable[]) =>
  tables.filter((table) => table.active_players > 0)

export interface SeatPlace {
  table: number
  seat: number
}

export const findPlace = (
  seatNumber: number | null | undefined,
  playersPerTable?: number,
): SeatPlace | undefined =>
  seatNumber
    ? {
        table: getTableNumber(seatNumber, playersPerTable),
        seat: getSeatAtTable(seatNumber, playersPerTable),
      }
    : undefined

/** Where the next player can sit down: the lowest seat of the first table with room. */
export function findFreeSeat(tables: SeatingTable[], exceptTable?: number): SeatPlace | undefined {
  for (const { table_number: table } of tables) {
    const [seat] = table === exceptTable ? [] : getFreeSeats(tables, table)
    if (seat) return { table, seat }
  }
  return undefined
}

import { CLUB_PANEL, type SeatingBoard } from '../boards.ts'
import { drawUpTo, type Random, shuffled } from './chance.ts'
import { fillTables, type SeatChange } from './seating.ts'
import {
  buildSeatingTables,
  encodeSeatNumber,
  getFreeSeats,
  getOccupiedTables,
  getTakenSeats,
  numbersTo,
  type SeatedEntry,
  type SeatingTable,
  type TakenSeat,
} from './seats.ts'
import { spreadEvenly } from './spread.ts'

export interface BalanceAnalysis {
  /** Between the fullest and the emptiest table; up to one is balanced. */
  difference: number
  needPlayers: SeatingTable[]
  canGive: SeatingTable[]
}

export function analyzeBalance(tables: SeatingTable[]): BalanceAnalysis {
  const occupied = getOccupiedTables(tables)
  const counts = occupied.map((table) => table.active_players)
  const [least, most] = counts.length ? [Math.min(...counts), Math.max(...counts)] : [0, 0]
  const at = (count: number) =>
    most - least > 1 ? occupied.filter((table) => table.active_players === count) : []
  return { difference: most - least, needPlayers: at(least), canGive: at(most) }
}

/** Whether the tables have been even as long as this player was there, and no longer are when he is gone. */
export function upsetsBalance(entries: SeatedEntry[], leavingId: string, playersPerTable: number): boolean {
  const isEven = (seated: SeatedEntry[]) =>
    analyzeBalance(buildSeatingTables(seated, { playersPerTable, view: CLUB_PANEL.view })).difference < 2
  return isEven(entries) && !isEven(entries.filter((entry) => entry.id !== leavingId))
}

/** A recommendation: these players go from one table to another. */
interface BalanceMove {
  from: number
  to: number
  players: TakenSeat[]
}

/** The fewest moves that leave the tables as even as possible. None: they are balanced. */
export function computeBalanceMoves(
  tables: SeatingTable[],
  extraPlayers: SeatingBoard['extraPlayers'],
): BalanceMove[] {
  const occupied = getOccupiedTables(tables).sort(
    (a, b) =>
      (extraPlayers === 'fullest' && b.active_players - a.active_players) || a.table_number - b.table_number,
  )
  const total = occupied.reduce((sum, table) => sum + table.active_players, 0)
  const targets = spreadEvenly(total, occupied.length)

  const leaving = occupied.flatMap((table, index) =>
    getTakenSeats(table)
      .slice(targets[index])
      .map((player) => ({ from: table.table_number, player })),
  )
  const wanted = occupied.flatMap((table, index) =>
    numbersTo(Math.max(0, (targets[index] ?? 0) - table.active_players)).map(() => table.table_number),
  )

  const moves: BalanceMove[] = []
  for (const [index, to] of wanted.entries()) {
    const next = leaving[index]
    if (!next) break
    const last = moves.at(-1)
    if (last?.from === next.from && last.to === to) last.players.push(next.player)
    else moves.push({ from: next.from, to, players: [next.player] })
  }
  return moves
}

/** The next free seats for the recommended moves; who has left his table since, or finds no seat, stays where he is. */
export function applyBalanceMoves(moves: BalanceMove[], tables: SeatingTable[]): SeatChange[] {
  const freeSeats = new Map(
    tables.map((table) => [table.table_number, getFreeSeats(tables, table.table_number)]),
  )
  return moves.flatMap(({ from, to, players }) => {
    const source = tables.find((table) => table.table_number === from)
    const present = new Set(source && getTakenSeats(source).map((seat) => seat.player_id))
    return players
      .filter((player) => present.has(player.player_id))
      .flatMap((player): SeatChange[] => {
        const seat = freeSeats.get(to)?.shift()
        if (!seat || !source) return []
        return [{ player_id: player.player_id, seat_number: encodeSeatNumber(to, seat, source.max_seats) }]
      })
  })
}

export interface TableBreakInfo {
  /** The other tables have room for everybody. */
  canDissolve: boolean
  /** There are more tables than needed, and this is the one to break. */
  shouldHighlight: boolean
  playersToMove: number
  availableSeats: number
}

/** By table number; empty while there is only one table. */
export function assessTableBreaks(tables: SeatingTable[]): Record<number, TableBreakInfo> {
  if (tables.length < 2) return {}
  const total = tables.reduce((sum, table) => sum + table.active_players, 0)
  const seats = tables.reduce((sum, table) => sum + table.max_seats, 0)
  const infos = tables.map((table) => {
    const playersToMove = table.active_players
    const availableSeats = seats - table.max_seats - (total - playersToMove)
    const canDissolve = playersToMove > 0 && availableSeats >= playersToMove
    return { table: table.table_number, playersToMove, availableSeats, canDissolve }
  })

  const hasSurplus = getOccupiedTables(tables).length > Math.ceil(total / (tables[0]?.max_seats ?? 1))
  const [easiest] = infos
    .filter((info) => hasSurplus && info.canDissolve)
    .sort((a, b) => a.playersToMove - b.playersToMove || b.table - a.table)
  return Object.fromEntries(
    infos.map(({ table, ...info }) => [table, { ...info, shouldHighlight: table === easiest?.table }]),
  )
}

/**
 * The table's players are spread by lot, each where the fewest sit, so that nobody has to move again; at an empty
 * table only when the others are full. Null when there are too few seats.
 */
export function breakTable(tables: SeatingTable[], tableNumber: number, random: Random): SeatChange[] | null {
  const players = tables.filter((table) => table.table_number === tableNumber).flatMap(getTakenSeats)
  const others = tables.filter((table) => table.table_number !== tableNumber)
  const free = others.reduce((sum, table) => sum + table.max_seats - table.active_players, 0)
  if (free < players.length) return null
  const { seatNext } = fillTables(others, tables[0]?.max_seats ?? 0)
  return shuffled(players, random).map(({ player_id }) => ({
    player_id,
    seat_number: seatNext(({ freeSeats }) => drawUpTo(freeSeats.length, random)),
  }))
}

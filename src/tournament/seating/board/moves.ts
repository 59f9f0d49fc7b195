import { isInPlay } from '../entries/entries.ts'
import type { SeatChange } from '../seats/seating.ts'
import { getSeatAtTable, getTableNumber, type SeatedEntry } from '../seats/seats.ts'

/** A player's seat before a plan and after it; null is no seat. */
export interface SeatMove {
  playerId: string
  name: string
  from: number | null
  to: number | null
}

export function listMoves(entries: SeatedEntry[], changes: SeatChange[]): SeatMove[] {
  const known = new Map(entries.map((entry) => [entry.player_id, entry]))
  return changes.map(({ player_id, seat_number }) => {
    const entry = known.get(player_id)
    return {
      playerId: player_id,
      name: entry?.player?.name ?? '?',
      from: entry?.seat_number ?? null,
      to: seat_number,
    }
  })
}

/**
 * Somebody sits elsewhere since the plan was made, on a seat that it gives to another, or is new and `wouldMove` with it.
 */
export function isOvertaken(
  moves: SeatMove[],
  entries: SeatedEntry[],
  wouldMove: (entry: SeatedEntry) => boolean,
): boolean {
  const planned = new Map(moves.map((move) => [move.playerId, move]))
  const wanted = new Set(moves.map((move) => move.to))
  return entries.filter(isInPlay).some((entry) => {
    const { player_id, seat_number } = entry
    const move = planned.get(player_id)
    return move
      ? move.from !== seat_number
      : wouldMove(entry) || (seat_number !== null && wanted.has(seat_number))
  })
}

/** Who still has to be told: nobody who has gone out since, and once they sit, each the seat that he has by now. */
export function followMoves(moves: SeatMove[], isStored: boolean, playing: SeatedEntry[]): SeatMove[] {
  const seats = new Map(playing.map((entry) => [entry.player_id, entry.seat_number]))
  return moves
    .filter(({ playerId }) => seats.has(playerId))
    .map((move) => (isStored ? { ...move, to: seats.get(move.playerId) ?? null } : move))
}

/** Players who go the same way, from one table to another or from no seat at all. */
export interface Route {
  from: number | null
  to: number
  players: { id: string; name: string; seat: number }[]
}

/** For somebody who tells the players where to go: table by table. */
export function groupByRoute(moves: SeatMove[], playersPerTable: number): Route[] {
  const routes = new Map<string, Route>()
  for (const { playerId, name, from: left, to: seat } of moves) {
    if (!seat || seat === left) continue
    const from = left && getTableNumber(left, playersPerTable)
    const to = getTableNumber(seat, playersPerTable)
    const route = routes.get(`${from} ${to}`) ?? { from, to, players: [] }
    route.players.push({ id: playerId, name, seat: getSeatAtTable(seat, playersPerTable) })
    routes.set(`${from} ${to}`, route)
  }
  return [...routes.values()].sort((a, b) => (a.from ?? 0) - (b.from ?? 0) || a.to - b.to)
}

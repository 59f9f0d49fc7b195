import { useEffect } from 'react'
import type { GameServerTable } from '../../client/use-game-table.ts'
import { readSeat } from '../queries.ts'

interface Entrant {
  tableId: string
  tournamentId: string
  /** Null for somebody who only watches. */
  playerId: string | null
}

/** Asks for the seat that a player has at this table of his tournament, where the game server doesn't know it yet. */
export function useSeatRequest(game: GameServerTable, { tableId, tournamentId, playerId }: Entrant) {
  const { isConnected, tableState, mySeat, joinTable } = game
  const isUnseated = isConnected && tableState !== null && mySeat === null
  useEffect(() => {
    if (!isUnseated || !playerId) return
    let isGone = false
    readSeat(tournamentId, playerId).then(
      ({ table_id, seat_number, chips }) => {
        if (!isGone && table_id === tableId && seat_number !== null) joinTable(seat_number, chips ?? 0)
      },
      // The next connection asks again.
      () => {},
    )
    return () => {
      isGone = true
    }
  }, [isUnseated, tableId, tournamentId, playerId, joinTable])
}

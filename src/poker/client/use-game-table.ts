import { startTransition, useEffect, useMemo, useState } from 'react'
import { backendNow, useBackendTime } from '@/core/backend/backend-time.ts'
import { onConnection } from '@/core/backend/connection.ts'
import { createGameTable, type GameTable, type GameView } from './game-table.ts'
import { addressOf, clock, readToken } from './line.ts'

const CONNECT_AFTER_MS = 100
const NO_CARDS: readonly string[] = []
const DISPLACED = { connectionStatus: 'disconnected', isDisplaced: true } as const

/** Notes that this tab was at the table. */
const markerOf = (tableId: string, playerId: string | null) => {
  const key = `poker_session_${tableId}`
  return {
    has: () => sessionStorage.getItem(key) !== null,
    set: () => sessionStorage.setItem(key, JSON.stringify({ playerId, timestamp: backendNow() })),
    remove: () => sessionStorage.removeItem(key),
  }
}

interface Place {
  tableId: string
  /** Null for somebody who only watches, and at the practice table, which gives everybody a player. */
  playerId: string | null
  playerName?: string
}

/** The connection to one online table, open as long as a screen shows it: what is seen there, and what may be said. */
export function useGameServerTable({ tableId, playerId, playerName }: Place) {
  useBackendTime()
  // biome-ignore lint/correctness/useExhaustiveDependencies: nobody loses his seat because he is renamed
  const table = useMemo(
    () =>
      createGameTable({
        tableId,
        playerId,
        playerName,
        address: addressOf(tableId, playerId),
        readToken,
        marker: markerOf(tableId, playerId),
        clock,
      }),
    [tableId, playerId],
  )

  // Messages that come together are drawn together, and a slow phone goes on moving things meanwhile.
  const [drawn, setDrawn] = useState<{ table: GameTable; view: GameView }>()
  useEffect(
    () => table.subscribe(() => startTransition(() => setDrawn({ table, view: table.getView() }))),
    [table],
  )

  // A window whose seat another one has taken follows the tournament to the next table, but doesn't take the seat there.
  const isDisplaced = drawn?.view.isDisplaced
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was so when the table changed
  useEffect(() => {
    const start = isDisplaced ? undefined : setTimeout(table.connect, CONNECT_AFTER_MS)
    const wake = () => document.hidden || table.wake()
    const stopLooking = onConnection((isBack) => isBack && wake())
    addEventListener('online', wake)
    document.addEventListener('visibilitychange', wake)
    return () => {
      clearTimeout(start)
      stopLooking()
      removeEventListener('online', wake)
      document.removeEventListener('visibilitychange', wake)
      table.disconnect()
    }
  }, [table])

  const view = drawn?.table === table ? drawn.view : { ...table.getView(), ...(isDisplaced && DISPLACED) }
  const { tableState, connectionStatus } = view
  const mySeat = tableState?.mySeat ?? null
  const myPlayer = tableState?.players.find(({ seatNumber }) => seatNumber === mySeat) ?? null
  const callAmount = myPlayer ? Math.max(0, Number(tableState?.currentBet) - myPlayer.betAmount) : 0
  return {
    ...view,
    ...table,
    isConnected: connectionStatus === 'connected',
    isConnecting: connectionStatus === 'connecting',
    /** The player has been moved here, and plays on in another window. */
    isElsewhere: !tableState && view.isDisplaced,
    mySeat,
    myCards: tableState?.myCards ?? NO_CARDS,
    myPlayer,
    isMyTurn: mySeat !== null && tableState?.currentPlayerSeat === mySeat,
    callAmount,
    canCheck: callAmount === 0,
  }
}

export type GameServerTable = ReturnType<typeof useGameServerTable>

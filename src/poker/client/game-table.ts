import { type ActionType, OPENED_ELSEWHERE, REFUSED, type Snapshot, type TableSettings } from '../protocol.ts'
import { type ConnectionOptions, type ConnectionStatus, createConnection } from './connection.ts'
import { readMessage } from './state/incoming.ts'
import { followTable, type TableEvent } from './state/table-events.ts'
import { NOTHING_SAID, openView, type TableMemory } from './state/table-view.ts'

interface GameTableOptions extends Pick<ConnectionOptions, 'clock' | 'address' | 'readToken' | 'marker'> {
  tableId: string
  /** Null for somebody who only watches, and where the server gives visitors a player of their own. */
  playerId: string | null
  /** For servers that know players only by what they say. */
  playerName?: string
}

export interface GameView extends TableMemory {
  connectionStatus: ConnectionStatus
  /** Why the server has closed the connection for good. */
  closedBecause: string | null
  /** The server doesn't let this person in; another try would change nothing. */
  isRefused: boolean
  /** Another window of the same player has taken the seat. */
  isDisplaced: boolean
}

/** What somebody sits down with who pays nothing for it. */
const usualStack = ({ tableState }: GameView) => Math.max(200, 10 * (tableState?.bigBlind ?? 20))

/** One table as one person sees it, and everything that he can ask of the server there. */
export function createGameTable({ tableId, playerId, playerName = 'Player', ...line }: GameTableOptions) {
  let view: GameView = {
    ...openView(playerId),
    connectionStatus: 'connecting',
    closedBecause: null,
    isRefused: false,
    isDisplaced: false,
  }
  const listeners = new Set<() => void>()
  const { clock } = line
  const pending = new Set<() => void>()

  function show(next: GameView) {
    if (next === view) return
    view = next
    for (const listener of listeners) listener()
  }

  function follow(event: TableEvent) {
    const { view: next, later, send } = followTable(view, event, clock.now())
    show(next === view ? view : { ...view, ...next })
    for (const message of send) connection.send(message)
    for (const { afterMs, event } of later) {
      const stop = clock.after(afterMs, () => {
        pending.delete(stop)
        follow(event)
      })
      pending.add(stop)
    }
  }

  const connection = createConnection({
    ...line,
    place: { tableId, playerId },
    onStatus: (connectionStatus, reason, code) =>
      show({
        ...view,
        ...(connectionStatus === 'connecting' && NOTHING_SAID),
        connectionStatus,
        closedBecause: reason || null,
        isRefused: code === REFUSED,
        isDisplaced: code === OPENED_ELSEWHERE,
      }),
    onMessage(frame) {
      const message = readMessage(frame, view)
      if (message) follow(message)
    },
  })

  /** On a busy phone the player still sees an earlier turn, and means that one: the server then does nothing. */
  const act = (actionType: ActionType, seen: Snapshot | null, amount?: number) => {
    const turn = seen?.turn
    // An older refusal or notice has nothing to do with this action.
    show({ ...view, error: null, notice: null })
    return connection.send({ type: 'action', actionType, amount, turn })
  }

  return {
    getView: () => view,
    subscribe(listener: () => void) {
      listeners.add(listener)
      return () => {
        listeners.delete(listener)
      }
    },
    connect: connection.connect,
    wake: connection.wake,
    disconnect() {
      for (const stop of pending) stop()
      pending.clear()
      // Who was moved has left this table already; a server might take it for leaving the tournament.
      if (view.movedTo) connection.close()
      else connection.disconnect()
    },
    /** Like all that send: true when the message went out. The table's next state shows what came of it. */
    joinTable: (seatNumber: number, buyIn = usualStack(view)) =>
      connection.send({ type: 'join_table', seatNumber, playerName, buyIn }),
    fold: (seen = view.tableState) => act('fold', seen),
    check: (seen = view.tableState) => act('check', seen),
    call: (seen = view.tableState) => act('call', seen),
    /** The amount is the player's total on this street. */
    raise: (amount: number, seen = view.tableState) => act(seen?.currentBet ? 'raise' : 'bet', seen, amount),
    allIn: (seen = view.tableState) => act('allin', seen),
    sitIn: ({ postDead = false, waitForBB = false } = {}) =>
      connection.send({ type: 'sit_in', data: { postDead, waitForBB } }),
    sitOut: () => connection.send({ type: 'sit_out' }),
    setAutoPostBlinds: (enabled: boolean) =>
      connection.send({ type: 'set_auto_post_blinds', data: { enabled } }),
    addChips: (amount: number) => connection.send({ type: 'add_chips', data: { amount } }),
    tournamentRebuy(tournamentId: string, newChips: number) {
      show({ ...view, rebuyOffer: null })
      return connection.send({ type: 'tournament_rebuy', tournamentId, data: { newChips } })
    },
    sendChatMessage(message: string) {
      const isSent = connection.send({ type: 'chat', message })
      if (isSent) follow({ type: 'say', words: { message } })
      return isSent
    },
    updateTableSettings: (settings: TableSettings, changed: string[]) =>
      connection.send({ type: 'update_table_settings', settings, changed }),
    voteBombPot: (accept: boolean) => connection.send({ type: 'bomb_pot_vote', accept }),
    voteRunItTwice: (accept: boolean) => connection.send({ type: 'run_it_twice_vote', accept }),
    requestStraddle: () => connection.send({ type: 'straddle_request' }),
    clearError: () => show({ ...view, error: null }),
    clearNotice: () => show({ ...view, notice: null }),
    clearTournamentBreak: () => show({ ...view, tournamentBreak: null }),
  } satisfies Record<string, unknown>
}

export type GameTable = ReturnType<typeof createGameTable>

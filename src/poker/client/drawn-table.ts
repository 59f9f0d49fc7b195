import type { TableState } from '../table-kit/table-state.ts'
import type { TableView } from './state/table-view.ts'

const EMPTY: TableState = {
  handId: null,
  phase: 'waiting',
  pot: 0,
  communityCards: [],
  currentPlayerSeat: null,
  dealerSeat: null,
  smallBlindSeat: null,
  bigBlindSeat: null,
  smallBlind: 10,
  bigBlind: 20,
  players: [],
}

/** The table as it is drawn: a result stays in sight until it has been read, whatever the server says meanwhile. */
export function drawTable({ tableState, result, lastAction }: TableView): TableState {
  if (!tableState) return EMPTY
  const players = tableState.players.map((player) =>
    player.playerId === lastAction?.playerId
      ? { ...player, lastAction: lastAction.action, lastAmount: lastAction.amount }
      : player,
  )
  // Who has seen how the hand ended sees no cards any more, whether the server has cleared the table or not.
  const isSeen = !result && tableState.phase === 'showdown' && !tableState.pot
  if (isSeen) return { ...tableState, players: players.map((one) => ({ ...one, holeCards: [] })) }
  if (!result) return { ...tableState, players }
  const { communityCards, secondBoard = tableState.secondBoard, winners, showdownPlayers } = result
  const withShown = players.map((player) => {
    const shown = showdownPlayers.find(({ playerId }) => playerId === player.playerId)
    return shown && !player.holeCards.length ? { ...player, holeCards: shown.holeCards } : player
  })
  return {
    ...tableState,
    players: withShown,
    phase: 'showdown',
    communityCards,
    secondBoard,
    winners,
    showdownPlayers,
  }
}

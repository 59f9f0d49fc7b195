import type { TableState as DrawnTable } from '../table-kit/table-state.ts'
import type { TableView } from './state/table-view.ts'

const EMPTY: DrawnTable = {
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
export function drawTable({ tableState, showdownResult, lastAction }: TableView): DrawnTable {
  if (!tableState) return EMPTY
  const { smallBlindAmount, bigBlindAmount, anteAmount, ...state } = tableState
  const blinds = {
    smallBlind: smallBlindAmount,
    bigBlind: bigBlindAmount,
    ante: anteAmount,
    // Nobody has a part to play before the cards are dealt.
    ...(!state.handId && !state.pot && { dealerSeat: null, smallBlindSeat: null, bigBlindSeat: null }),
  }
  const players = state.players.map((player) =>
    player.playerId === lastAction?.playerId ? { ...player, lastAction: lastAction.action } : player,
  )
  if (!showdownResult) return { ...state, ...blinds, players }
  const { winners, showdownPlayers, communityCards } = showdownResult
  return {
    ...state,
    ...blinds,
    phase: winners.length ? 'showdown' : state.phase,
    communityCards: communityCards?.length ? communityCards : state.communityCards,
    players: players.map((player) => ({
      ...player,
      isWinner: player.isWinner || winners.some(({ playerId }) => playerId === player.playerId),
    })),
    showdownPlayers,
    winners,
  }
}

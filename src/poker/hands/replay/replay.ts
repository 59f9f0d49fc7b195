import { sum } from '@/core/sum.ts'
import type { Phase, TablePlayer, TableState } from '../../table-kit/table-state.ts'
import type { HandHistoryAction, HandHistoryItem, HandHistoryPlayer } from '../hand-record.ts'

/** The table after a step of the hand. */
export interface ReplayState {
  table: TableState
  /** What has led to it; none before the first action and at the end. */
  lastAction?: HandHistoryAction
}

const BOARD: Record<Phase, number> = { waiting: 0, preflop: 0, flop: 3, turn: 4, river: 5, showdown: 5 }
/** In big blinds. */
const STRADDLE = 2

/** The blind, straddle or missed blind that lies before a player when the betting begins. */
function findBlind({ seatNumber, stackStart }: HandHistoryPlayer, hand: HandHistoryItem): number {
  const { smallBlind = 0, bigBlind = 0, setup } = hand
  if (setup.bombPot) return 0
  const blind =
    seatNumber === hand.bigBlindSeat ? bigBlind : seatNumber === hand.smallBlindSeat ? smallBlind : 0
  const straddle = setup.straddles?.includes(seatNumber) ? STRADDLE * bigBlind : 0
  const missed = setup.posts?.find(({ seat }) => seat === seatNumber)?.live ?? 0
  return Math.min(stackStart, Math.max(blind, straddle, missed))
}

/** What he has put in beside his bets: antes, and blinds that he owed to the table. */
function findAnte(player: HandHistoryPlayer, blind: number, actions: readonly HandHistoryAction[]): number {
  const bets = new Map<Phase, number>([['preflop', blind]])
  for (const { seatNumber, phase, amount = 0 } of actions)
    if (seatNumber === player.seatNumber) bets.set(phase, Math.max(bets.get(phase) ?? 0, amount))
  return player.betAmount - sum([...bets.values()])
}

/** What nobody had matched, and went back. */
const returnedTo = ({ stackStart, stackEnd, betAmount, wonAmount = 0 }: HandHistoryPlayer) =>
  stackEnd - stackStart + betAmount - wonAmount

/** What lies on the table on a street. */
export const boardsOf = ({ communityCards, secondBoard, setup }: HandHistoryItem, phase: Phase) => ({
  communityCards: communityCards.slice(0, BOARD[phase]),
  // Opened together with the first one, unless it was only agreed on once all were all-in.
  secondBoard:
    setup.bombPot?.isDoubleBoard || phase === 'showdown' ? secondBoard?.slice(0, BOARD[phase]) : undefined,
})

function begin(hand: HandHistoryItem): TableState {
  const phase = hand.setup.bombPot ? 'flop' : 'preflop'
  const players = hand.players.map((player): TablePlayer => {
    const { playerId, playerName, avatarUrl, seatNumber, stackStart, holeCards } = player
    const betAmount = findBlind(player, hand)
    const stack = stackStart - betAmount - findAnte(player, betAmount, hand.actions)
    return {
      playerId,
      name: playerName,
      avatarUrl,
      seatNumber,
      stack,
      betAmount,
      isAllIn: !stack,
      holeCards: holeCards ?? ['??', '??'],
    }
  })
  // The chips of those who are no longer known still lie in the pot.
  const unknown = hand.pot - sum(hand.players.map((player) => player.betAmount - returnedTo(player)))
  return {
    handId: hand.id,
    phase,
    pot:
      unknown + sum(hand.players.map(({ stackStart }, index) => stackStart - (players[index]?.stack ?? 0))),
    ...boardsOf(hand, phase),
    currentPlayerSeat: hand.actions[0]?.seatNumber ?? null,
    dealerSeat: hand.dealerSeat ?? null,
    smallBlindSeat: hand.smallBlindSeat ?? null,
    bigBlindSeat: hand.bigBlindSeat ?? null,
    smallBlind: hand.smallBlind ?? 0,
    bigBlind: hand.bigBlind ?? 0,
    ante: hand.ante,
    players,
  }
}

/** A new street takes the bets off the table first. */
function apply(hand: HandHistoryItem, table: TableState, action: HandHistoryAction): TableState {
  const { seatNumber, phase, actionType, amount = 0 } = action
  const isNewStreet = phase !== table.phase
  let paid = 0
  const players = table.players.map((before) => {
    const player = isNewStreet ? { ...before, betAmount: 0, lastAction: undefined } : before
    if (player.seatNumber !== seatNumber) return player
    paid = Math.max(0, amount - player.betAmount)
    const stack = player.stack - paid
    return {
      ...player,
      stack,
      betAmount: player.betAmount + paid,
      isFolded: actionType === 'fold',
      isAllIn: !stack,
      lastAction: actionType,
    }
  })
  return { ...table, phase, ...boardsOf(hand, phase), players, pot: table.pot + paid }
}

/** The table at the end: shown cards, winners, and everybody's final stack. */
function finish(hand: HandHistoryItem, table: TableState): TableState {
  const { players, winners } = hand
  // Where two boards are played for, no five cards have won it all.
  const bestOf = (id: string) =>
    hand.secondBoard ? undefined : winners.find(({ playerId }) => playerId === id)?.bestCards
  return {
    ...table,
    phase: 'showdown',
    ...boardsOf(hand, 'showdown'),
    pot: 0,
    currentPlayerSeat: null,
    players: table.players.map((before, index) => {
      const { stackEnd = 0 } = players[index] ?? {}
      return { ...before, stack: stackEnd, betAmount: 0, isAllIn: false, lastAction: undefined }
    }),
    showdownPlayers: players.flatMap(({ isShown, playerId, seatNumber, holeCards, handRank }) =>
      isShown && holeCards
        ? [{ playerId, seatNumber, holeCards, handName: handRank, bestCards: bestOf(playerId) }]
        : [],
    ),
    winners,
  }
}

/** The table from the blinds on, after each action, and once the pot has gone out. */
export function buildReplayData(hand: HandHistoryItem): ReplayState[] {
  const states: ReplayState[] = [{ table: begin(hand) }]
  let { table } = states[0] as ReplayState
  for (const [index, lastAction] of hand.actions.entries()) {
    const currentPlayerSeat = hand.actions[index + 1]?.seatNumber ?? null
    table = { ...apply(hand, table, lastAction), currentPlayerSeat }
    states.push({ table, lastAction })
  }
  return [...states, { table: finish(hand, table) }]
}

import type { TableSettings } from '../../protocol.ts'
import type { Phase } from '../../table-kit/table-state.ts'
import type { Turn } from '../../table-kit/turn-timer/turn.ts'
import type { HandTimes, HandWinner, ShowdownPlayer, TableState } from './snapshot.ts'
import { NO_TURN, type TurnClock } from './turn-clock.ts'

export interface ChatMessage {
  id: string
  playerId: string
  playerName: string
  text: string
  timestamp: number
  type: 'chat'
}

export interface ShowdownResult {
  /** None yet while cards lie open and the board is still being dealt. */
  winners: readonly HandWinner[]
  pot: number
  showdownPlayers?: readonly ShowdownPlayer[]
  communityCards?: readonly string[]
}

export interface SeatBet {
  playerId: string
  seatNumber: number
  amount: number
}

export interface ShowdownReveal extends Omit<ShowdownPlayer, 'name' | 'isFolded'> {
  playerName: string
  revealIndex: number
  revealDelay: number
  isWinner: boolean
}

export interface TournamentBreak {
  type: 'break_starting' | 'break_started'
  tournamentId: string
  tournamentName: string
  durationMinutes: number
  durationSeconds: number
  timestamp: number
}

export interface Proposal {
  /** Who is asked. */
  players: readonly string[]
  timeoutSeconds: number
  /** By when. */
  endsAt: number
}

/** Everything that somebody at a table sees of it. */
export interface TableView {
  tableState: TableState | null
  /** One's own cards and seat. */
  myCards: readonly string[]
  mySeat: number | null
  /** How long whoever acts has. */
  turn: Turn | null
  /** A refusal in words. */
  error: string | null
  chatMessages: readonly ChatMessage[]
  showdownResult: ShowdownResult | null
  showdownReveals: readonly ShowdownReveal[]
  lastAction: { playerId: string; action: string; amount: number } | null
  rebuyAvailable: { tournamentId: string; timeoutSeconds: number; timestamp: number } | null
  tournamentBreak: TournamentBreak | null
  betsBeingCollected: { bets: readonly SeatBet[]; timestamp: number; isBombPot: boolean } | null
  phaseTimings: { preDealDelay: number; dealDelay: number; phase: Phase } | null
  winnerAnnouncement: {
    winners: readonly HandWinner[]
    pot: number
    isSplitPot: boolean
    potSlideDelay: number
    highlightDuration: number
    celebrationDuration: number
    timestamp: number
  } | null
  activeBurnCard: { phase: string; timestamp: number } | null
  bombPotProposal: Proposal | null
  bombPotActive: { multiplier: number; isDoubleBoard: boolean } | null
  runItTwiceProposal: Proposal | null
  runItTwiceBoards: {
    boards: readonly (readonly string[])[]
    winners: readonly (readonly HandWinner[])[]
  } | null
  straddlePosted: { playerName: string; amount: number; isMississippi: boolean } | null
  playerMovedToTable: { newTableId: string; newSeat: number; tournamentId: string; timestamp: number } | null
  /** As an administrator has changed them since this screen was opened. */
  changedSettings: Partial<TableSettings> | null
}

/** What is remembered between messages beside it. */
export interface TableMemory extends TableView, HandTimes {
  tableId: string
  playerId: string | null
  lastHandId: string | null
  /** Counts hands and their results: what was to be cleared after one lapses with the next. */
  showdowns: number
  clock: TurnClock
}

export const openView = (tableId: string, playerId: string | null): TableMemory => ({
  tableId,
  playerId,
  handStartedAt: 0,
  showdownAt: 0,
  lastHandId: null,
  showdowns: 0,
  clock: NO_TURN,
  tableState: null,
  myCards: [],
  mySeat: null,
  turn: null,
  error: null,
  chatMessages: [],
  showdownResult: null,
  showdownReveals: [],
  lastAction: null,
  rebuyAvailable: null,
  tournamentBreak: null,
  betsBeingCollected: null,
  phaseTimings: null,
  winnerAnnouncement: null,
  activeBurnCard: null,
  bombPotProposal: null,
  bombPotActive: null,
  runItTwiceProposal: null,
  runItTwiceBoards: null,
  straddlePosted: null,
  playerMovedToTable: null,
  changedSettings: null,
})

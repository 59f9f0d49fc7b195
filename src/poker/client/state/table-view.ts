import type { HandResult, Snapshot, TableSettings } from '../../protocol.ts'
import type { Turn } from '../../table-kit/turn-timer/turn.ts'
import type { Heard } from './incoming.ts'
import { NO_TURN, type TurnClock } from './turn-clock.ts'

export interface ChatMessage {
  /** Later ones have higher numbers, also at the next table. */
  id: number
  playerId: string
  playerName: string
  message: string
}

export interface OwnWords {
  message: string
}

export interface TournamentBreak extends Omit<Heard<'tournament_break'>, 'type'> {
  /** Milliseconds of the backend's time. */
  timestamp: number
}

export interface Proposal {
  /** Who is asked. */
  players: readonly string[]
  /** By when. */
  endsAt: number
}

export interface Move {
  playerId: string
  action: string
  /** The player's total on the street. */
  amount: number
}

/** Everything that somebody at a table sees of it. */
export interface TableView {
  /** As the server sees it. */
  tableState: Snapshot | null
  /** How the last hand has ended, for as long as that is looked at. */
  result: HandResult | null
  /** How long whoever acts has. */
  turn: Turn | null
  /** A refusal in words. */
  error: string | null
  /** What has happened to the viewer without his doing, such as a move to another table. */
  notice: string | null
  chatMessages: readonly ChatMessage[]
  /** What the viewer has said, until the table hears it. */
  unheard: readonly OwnWords[]
  /** What it didn't take, until he says something else. */
  unsaid: OwnWords | null
  lastAction: Move | null
  /** What others have done, and who has won, as it is read out to those who can't see it. */
  spokenMoves: { at: number; moves: readonly Move[] } | null
  tournamentBreak: TournamentBreak | null
  /** The viewer has lost all his chips, and may buy new ones for so long. */
  rebuyOffer: { offeredMs: number; endsAt: number } | null
  /** The table where the viewer sits by now. */
  movedTo: string | null
  /** How long the cards of a street wait. */
  phaseTimings: { preDealDelay: number; dealDelay: number } | null
  bombPotProposal: Proposal | null
  bombPotActive: { multiplier: number; isDoubleBoard: boolean } | null
  runItTwiceProposal: Proposal | null
  straddlePosted: { playerName: string; amount: number; isMississippi: boolean } | null
  /** As an administrator has changed them since this screen was opened. */
  changedSettings: Partial<TableSettings> | null
}

/** What is said once and holds for a while: the next hand ends it, and whoever comes back is told again. */
export const NOTHING_SAID = {
  tournamentBreak: null,
  bombPotProposal: null,
  bombPotActive: null,
  runItTwiceProposal: null,
} satisfies Partial<TableView>

/** The view, and what has to be remembered from one message to the next. */
export interface TableMemory extends TableView {
  playerId: string | null
  clock: TurnClock
  handBeganAt: number
  /** Others' moves that nobody has been told yet. */
  unspokenMoves: readonly Move[]
}

export const openView = (playerId: string | null): TableMemory => ({
  playerId,
  clock: NO_TURN,
  handBeganAt: 0,
  unspokenMoves: [],
  tableState: null,
  result: null,
  turn: null,
  error: null,
  notice: null,
  chatMessages: [],
  unheard: [],
  unsaid: null,
  lastAction: null,
  spokenMoves: null,
  phaseTimings: null,
  straddlePosted: null,
  changedSettings: null,
  rebuyOffer: null,
  movedTo: null,
  ...NOTHING_SAID,
})

import type { Phase } from '../table-kit/table-state.ts'

export type HandStreet = Exclude<Phase, 'waiting'>

export interface HandHistoryPlayer {
  playerId: string
  playerName: string
  avatarUrl?: string
  seatNumber: number
  stackStart: number
  stackEnd: number
  /** One's own, and those that everybody has seen; administrators see all. */
  holeCards?: string[]
  isShown: boolean
  /** Everything that he has put in, also what came back because nobody matched it. */
  betAmount: number
  isFolded: boolean
  isAllIn: boolean
  handRank?: string
  wonAmount?: number
}

export interface HandHistoryAction {
  seatNumber: number
  phase: HandStreet
  actionType: string
  /** The player's total on the street. */
  amount?: number
}

interface HandHistoryWinner {
  playerId: string
  playerName: string
  amount: number
  handName?: string
  bestCards?: string[]
}

/** One hand, as somebody who played it may see it. Cards are codes such as `Th`, seats count from 0. */
export interface HandHistoryItem {
  id: string
  handNumber: number
  startedAt: string
  completedAt: string
  /** Cut off in the middle: everybody has kept what he had, and what was done is not known. */
  isVoid: boolean
  pot: number
  communityCards: string[]
  secondBoard?: string[]
  dealerSeat?: number
  smallBlindSeat?: number
  bigBlindSeat?: number
  smallBlind?: number
  bigBlind?: number
  ante?: number
  /** What was put in beside blinds and antes. */
  setup: {
    posts?: { seat: number; live: number }[]
    straddles?: number[]
    bombPot?: { isDoubleBoard: boolean }
  }
  /** It was played for chips that are worth nothing outside of their tournament. */
  isTournament: boolean
  /** With its tournament. Both are unknown where the table was deleted before its hands kept it. */
  tableName?: string
  maxSeats?: number
  winners: HandHistoryWinner[]
  /** By their seats, also who is gone since. */
  players: HandHistoryPlayer[]
  actions: HandHistoryAction[]
}

export interface HandOf {
  hand: HandHistoryItem
  /** Who looks at it, if he played it. */
  playerId?: string
}

export const STREETS = ['preflop', 'flop', 'turn', 'river', 'showdown'] as const
export type Phase = 'waiting' | (typeof STREETS)[number]

/** Cards are codes such as `Th`; one that this device may not see is "??". Seats count from 0. */
export interface TablePlayer {
  playerId: string
  name: string
  avatarUrl?: string | null
  seatNumber: number
  stack: number
  /** On this street. */
  betAmount: number
  holeCards?: readonly string[]
  isFolded?: boolean
  isAllIn?: boolean
  isSittingOut?: boolean
  sitOutOrbits?: number
  waitForBB?: boolean
  /** Somebody who comes may have this seat. */
  isBot?: boolean
  level?: number | string
  isVIP?: boolean
  lastAction?: string
  isWinner?: boolean
  handName?: string
  /** Which of his cards, and which of the board's, make his hand. */
  winningCardIndices?: readonly number[]
  communityCardIndices?: readonly number[]
}

export interface HandWinner {
  playerId: string
  amount: number
}

export interface ShowdownPlayer {
  playerId: string
  seatNumber: number
  holeCards: readonly string[]
  handName?: string
}

export interface TableState {
  /** Null between hands, and while nobody has named the hand yet. */
  handId: string | null
  phase: Phase
  pot: number
  communityCards: readonly string[]
  /** Where half of each pot is played for on a board of its own. */
  secondBoard?: readonly string[]
  currentPlayerSeat: number | null
  dealerSeat: number | null
  smallBlindSeat: number | null
  bigBlindSeat: number | null
  smallBlind: number
  bigBlind: number
  ante?: number
  players: readonly TablePlayer[]
  showdownPlayers?: readonly ShowdownPlayer[]
  /** A hand that is over is looked at again: what is known of the cards lies open from the beginning. */
  hasOpenCards?: boolean
  /** Set once the hand is over: everybody who gets something, each with his share. */
  winners?: readonly HandWinner[]
}

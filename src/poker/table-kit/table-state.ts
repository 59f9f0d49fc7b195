import type { PlayerEntry, ShownPlayer, Snapshot, TablePhase, Winner } from '../protocol.ts'

export const STREETS = ['preflop', 'flop', 'turn', 'river', 'showdown'] as const
export type Phase = TablePhase

/** A player as the game server describes him; drawings without a server may leave out the rest. */
export type TablePlayer = Pick<PlayerEntry, 'playerId' | 'name' | 'seatNumber' | 'stack' | 'betAmount'> &
  Partial<PlayerEntry> & {
    lastAction?: string
    /** His bet when he had acted, where it may have been collected since. */
    lastAmount?: number
    level?: number | string
    isVIP?: boolean
  }

/** A table as the game server sees it, and what has come out at the end of the hand. */
export interface TableState
  extends Partial<Pick<Snapshot, 'secondBoard' | 'ante'>>,
    Pick<
      Snapshot,
      | 'handId'
      | 'phase'
      | 'pot'
      | 'communityCards'
      | 'currentPlayerSeat'
      | 'dealerSeat'
      | 'smallBlindSeat'
      | 'bigBlindSeat'
      | 'smallBlind'
      | 'bigBlind'
    > {
  players: readonly TablePlayer[]
  showdownPlayers?: readonly Omit<ShownPlayer, 'name'>[]
  /** Set once the hand is over: everybody who gets something, each with his share. */
  winners?: readonly Pick<Winner, 'playerId' | 'amount'>[]
  /** A replay of a hand that is over: all known cards lie open from the beginning. */
  hasOpenCards?: boolean
}

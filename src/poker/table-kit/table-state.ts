import type { PlayerEntry, ShownPlayer, Snapshot, TablePhase, Winner } from '../protocol.ts'

export const STREETS = ['preflop', 'flop', 'turn', 'river', 'showdown'] as const
export type Phase = TablePhase

/** A player as the game server speaks of him; who isn't at any server's table needs less. */
export type TablePlayer = Pick<PlayerEntry, 'playerId' | 'name' | 'seatNumber' | 'stack' | 'betAmount'> &
  Partial<PlayerEntry> & {
    lastAction?: string
    /** His bet when he had acted, where it may have been collected since. */
    lastAmount?: number
    /** Somebody who comes may have this seat. */
    isBot?: boolean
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
  /** A hand that is over is looked at again: what is known of the cards lies open from the beginning. */
  hasOpenCards?: boolean
}

/** What the game server and a table's clients say to each other: JSON frames, told apart by `type`. */

import type { TableSettings } from './table-settings.ts'

export type { TableSettings }

export type TablePhase = 'waiting' | 'preflop' | 'flop' | 'turn' | 'river' | 'showdown'
export type ActionType = 'fold' | 'check' | 'call' | 'bet' | 'raise' | 'allin'

/** The WebSocket's sub-protocol; the access token is offered after it. */
export const POKER_PROTOCOL = 'tavrello-poker'

/** Each visitor practises at a table of his own, without account or money; this is its id, and his player's. */
export const PRACTICE_TABLE = 'demo-table'
export const PRACTICE_PLAYER = 'demo-player-1'

/** A card that this client may not see. */
export const HIDDEN_CARD = '??'

/** Close codes after which a client doesn't come back. */
export const CLOSED_FOR_GOOD = 1000
/**
 * Another window of the same player has taken the seat. A page says in its address that it knows this code (`knows`);
 * one from before there was any hears `CLOSED_FOR_GOOD`, and understands the reason beside it.
 */
export const OPENED_ELSEWHERE = 4002
/** The server doesn't let this person in; the reason stands beside it. */
export const REFUSED = 4003
/** The server will be back in a moment. */
export const SERVER_RESTARTS = 1012
/** The token behind the connection has run out: the client comes back with a new one. */
export const TOKEN_EXPIRED = 4001

export interface PlayerEntry {
  playerId: string
  name: string
  avatarUrl: string | null
  /** From 0. */
  seatNumber: number
  stack: number
  /** On this street, and in the whole hand. */
  betAmount: number
  totalBetInHand: number
  holeCards: string[]
  isFolded: boolean
  isAllIn: boolean
  status: 'active' | 'sitting_out' | 'disconnected'
  /** Seconds. */
  timeBank: number
  sitOutOrbits: number
  waitForBB: boolean
  /** Whoever comes may have this seat. */
  isBot: boolean
}

/** A hand as those see it who watch over the tables, noted about once a second until the next one begins. */
export interface WatchedSeat {
  seat: number
  playerId: string
  stack: number
  /** On this street, and in the whole hand; nothing once the pot is won. */
  bet: number
  total: number
  isFolded: boolean
  /** Set once everybody may see them. */
  cards?: string[]
}

export interface WatchedTable {
  phase: TablePhase
  board: string[]
  toAct: number | null
  dealer: number | null
  smallBlind: number | null
  bigBlind: number | null
  /** The newest first; each amount is what he then had in on this street. */
  actions: { seat: number; phase: string; action: string; amount: number }[]
  /** Who looks on without a seat. */
  spectators: number
}

/** When a turn began by the server's clock, and its length; all empty while nobody has to act. */
export interface TurnClock {
  /** Milliseconds since 1970. */
  actionStartTime: number | null
  /** Seconds. */
  actionTimeTotal: number | null
  timeRemaining: number | null
  isTimeBankPhase: boolean
}

export interface Snapshot extends TurnClock {
  /** Null between hands. */
  handId: string | null
  phase: TablePhase
  pot: number
  currentBet: number
  currentPlayerSeat: number | null
  /** Goes back with an action, so that a second tap can't play the next street. */
  turn: number
  communityCards: string[]
  /** Only where half of each pot is played for on a board of its own. */
  secondBoard: string[]
  /** Who has what role, or had it in the last hand; the button may stand at an empty seat. */
  dealerSeat: number | null
  smallBlindSeat: number | null
  bigBlindSeat: number | null
  /** The lowest total that a raise may come to; more than he has for somebody who may only call. */
  minRaise: number
  smallBlind: number
  bigBlind: number
  ante: number
  playersNeeded: number
  /** Why no hand begins though there are players; null while nothing is in the way. */
  halt: Halt | null
  players: PlayerEntry[]
  /** Seconds that a turn takes, and that a time bank gives for one. */
  actionTimer: number
  timeBankSeconds: number
  /** Seconds in a time bank of which nothing is used yet. */
  timeBankInitial: number
  /** The recipient's own. */
  myCards: string[]
  mySeat: number | null
}

export interface Halt {
  /**
   * By an administrator; until the other tables have played their hand; a tournament's break, or its first hand; until
   * the only opponent has decided whether he buys himself in again.
   */
  reason: 'paused' | 'hand_for_hand' | 'break' | 'start' | 'rebuy'
  /** Milliseconds since 1970; null where nobody knows. */
  until: number | null
}

export interface ShownPlayer {
  playerId: string
  name: string
  seatNumber: number
  holeCards: string[]
  handName?: string
  bestCards?: string[]
}

export interface Winner {
  playerId: string
  playerName: string
  seatNumber: number
  amount: number
  handName?: string
  bestCards?: string[]
}

export interface HandResult {
  winners: Winner[]
  showdownPlayers: ShownPlayer[]
  communityCards: string[]
  /** Of a board that was dealt twice, where the table after the hand doesn't say it. */
  secondBoard?: string[]
  reason: 'all_folded' | null
  showdown: boolean
  pot: number
}

interface Own {
  playerId: string
}

export type ServerMessage =
  | { type: 'connected'; serverVersion: string; buildTag: string; engine: string; timestamp: number }
  | { type: 'table_state' | 'joined_table' | 'reconnect_success'; state: Snapshot }
  | { type: 'reconnect_failed'; reason: string; message: string }
  /** `unsaid` are words of the chat that were not taken. */
  | { type: 'error'; error: string; message: string; unsaid?: string }
  /** What has happened to the recipient, why, and where his chips are: it stays until he has read it. */
  | { type: 'notice'; text: string }
  | { type: 'pong' }
  | { type: 'player_joined'; playerId: string; seatNumber: number; state: Snapshot }
  | { type: 'player_left'; playerId: string; state: Snapshot }
  | { type: 'left_table'; tableId: string; paid: number | null }
  | {
      type: 'player_sitting_out' | 'player_sitting_in' | 'player_disconnected' | 'player_reconnected'
      data: Own
      state: Snapshot
    }
  | { type: 'chips_added'; playerId: string; newStack: number }
  | { type: 'player_eliminated'; playerId: string; data: Own }
  | { type: 'hand_started'; state: Snapshot }
  | { type: 'cards_dealt'; cards: string[]; seatNumber: number }
  | {
      type: 'bets_collected'
      bets: { playerId: string; seatNumber: number; amount: number }[]
      isBombPot: boolean
      collectionDelay: number
      staggerDelay: number
    }
  | { type: 'burn_card'; phase: TablePhase; isAllInShowdown: boolean }
  | { type: 'phase_change'; phase: TablePhase; preDealDelay: number; dealDelay: number; state: Snapshot }
  | { type: 'player_action'; playerId: string; actionType: ActionType; amount: number; state: Snapshot }
  | ({
      type: 'turn_changed'
      currentPlayerSeat: number
      phase: TablePhase
      turn: number
      minRaise: number
    } & TurnClock)
  | {
      type: 'time_bank_activated'
      seat: number
      playerId: string
      timeUsed: number
      remaining: number
      actionStartTime: number
      actionTimeTotal: number
    }
  | { type: 'timeout'; data: Own & { seat: number }; state: Snapshot }
  | { type: 'all_in_showdown'; players: (ShownPlayer & { isAllIn: boolean })[]; pot: number }
  | { type: 'community_cards'; cards: string[]; pot: number; isAllInShowdown: boolean }
  /** Said by other servers only, before the hand is complete. */
  | { type: 'showdown'; data: HandResult; shownMs: number }
  | { type: 'hand_complete'; data: HandResult; state: Snapshot }
  | { type: 'settings_updated'; settings: Partial<TableSettings> }
  | { type: 'straddle_posted'; playerName: string; amount: number; isMississippi: boolean }
  | { type: 'bomb_pot_proposal'; players: string[]; timeoutSeconds: number }
  | {
      type: 'bomb_pot_confirmed' | 'bomb_pot_declined' | 'run_it_twice_confirmed' | 'run_it_twice_declined'
    }
  | { type: 'bomb_pot_triggered'; multiplier: number; isDoubleBoard: boolean }
  | { type: 'run_it_twice_proposal'; players: string[]; timeoutSeconds: number }
  | { type: 'run_it_twice_boards'; boards: string[][]; winners: Winner[][] }
  | { type: 'rebuy_available'; playerId: string; tournamentId: string; timeoutSeconds: number }
  | {
      type: 'tournament_break'
      event: 'break_starting' | 'break_started' | 'break_ended'
      tournamentId: string
      tournamentName: string
      durationMinutes: number
      durationSeconds: number
    }
  | { type: 'player_moved'; playerId: string; newTableId: string; newSeat: number; tournamentId: string }
  | { type: 'chat'; playerId: string; playerName: string; message: string }
  | { type: 'players_reloaded'; playerCount: number }

/** What a bot has to know when somebody's turn begins. */
export interface BotTurn {
  currentPlayerSeat: number
  currentBet: number
  /** What calling costs the bot, and what it has bet on this street. */
  callAmount: number
  myBet: number
  pot: number
  phase: TablePhase
  communityCards: string[]
  playersInHand: number
  /** There is a bet to answer that is more than a blind. */
  isRaised: boolean
}

/** What is said to a connection that has subscribed as a bot. */
export type BotMessage =
  | {
      type: 'game_state'
      data: {
        players: { id: string; stack: number; seatNumber: number }[]
        dealerSeat?: number
        myCards: string[]
      }
    }
  | { type: 'hand_start'; data: { handId: string | null } }
  | { type: 'hole_cards'; data: { cards: string[] } }
  /** Its number goes back with the action. */
  | { type: 'turn_update'; data: BotTurn & { turn: number } }
  | Extract<
      ServerMessage,
      {
        type: 'hand_complete' | 'player_moved' | 'player_eliminated' | 'error' | 'pong' | 'players_reloaded'
      }
    >

/**
 * What a client may send beside `type`, at the top or in `data`. Table and player are those of its connection, and chips
 * are what the backend says: what is told of them is for servers that know neither, and this one passes it over.
 */
export interface ClientMessages {
  join_table: { seatNumber: number; playerName?: string; buyIn?: number }
  leave_table: object
  action: { actionType: ActionType; amount?: number; turn?: number }
  sit_out: object
  sit_in: { postDead?: boolean; waitForBB?: boolean }
  set_auto_post_blinds: { enabled: boolean }
  add_chips: { amount?: number }
  tournament_rebuy: { tournamentId?: string; newChips?: number }
  chat: { message: string }
  bomb_pot_vote: { accept: boolean }
  run_it_twice_vote: { accept: boolean }
  straddle_request: object
  /** All settings as they are to be. Where `changed` names some, this server leaves the others as somebody else may have set them. */
  update_table_settings: { settings: Partial<TableSettings>; changed?: string[] }
  get_state: object
  reconnect_request: object
  ping: object
  /** Of the bots that administrators play with: their messages are other ones. */
  subscribe: object
  sync_players: object
  reload_players: object
}

export type ClientMessage = {
  [Type in keyof ClientMessages]: { type: Type } & (ClientMessages[Type] | { data: ClientMessages[Type] })
}[keyof ClientMessages]

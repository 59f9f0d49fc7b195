/*
 * Reads what a server sends about a table into one `TableState`, and lays each new state over the
 * one on show. The row tables give each member its accepted names, its reader and its default;
 * what depends on several members, such as the blinds' seats or the lowest raise, is added in
 * `normalizeTableState`. `mergeTableState` builds on that: it restores a hand that was left out,
 * holds open cards after a showdown, and returns the old object if nothing differs. No state is
 * kept here: the earlier table and the time come in as arguments.
 */
import { replaceEqualDeep } from '@tanstack/react-query'
import type { TablePlayer as DrawnPlayer, Phase } from '../../table-kit/table-state.ts'
import {
  at,
  firstOf,
  isSource,
  normalizeCardList,
  parseEpochMs,
  parseFlag,
  type Read,
  type Rows,
  readNumber,
  readRows,
  readText,
} from './reading.ts'

/**
 * Game servers speak several dialects: other names for the same thing, settings in an object of their own, times in
 * seconds or milliseconds. Here a table becomes one shape, whoever has sent it.
 */

export interface TablePlayer extends DrawnPlayer {
  avatarUrl: string | null
  /**
   * Falls back to `betAmount` where the server doesn't tell it.
   */
  totalBetInHand: number
  holeCards: readonly string[]
  isFolded: boolean
  isAllIn: boolean
  /** Takes part in the game. */
  isActive: boolean
  isDisconnected: boolean
  isSittingOut: boolean
  missedTurns: number
  /** Seconds. */
  timeBankRemaining: number
  sitOutOrbits: number
  missedBB: boolean
  missedSB: boolean
  waitForBB: boolean
  autoPostBlinds: boolean
  /**
   * Also true where the player's entry tells of a won amount above 0.
   */
  isWinner: boolean
  bestCards: readonly string[]
}

export interface TableState {
  tableId: string
  /** Null between hands. */
  handId: string | null
  /**
   * `waiting` also stands for a phase that is absent or unknown.
   */
  phase: Phase
  pot: number
  currentBet: number
  currentPlayerSeat: number | null
  /** Goes back with an action, so that a second tap can't play the next street. */
  turn: number | null
  communityCards: readonly string[]
  /** Where half of each pot is played for on a board of its own. */
  secondBoard: readonly string[]
  dealerSeat: number
  smallBlindSeat: number
  bigBlindSeat: number
  players: readonly TablePlayer[]
  /** The lowest total that a raise may come to. */
  minRaise: number
  smallBlindAmount: number
  bigBlindAmount: number
  anteAmount: number
  /** Seconds for a turn, and those that a time bank gives for one. */
  actionTimer: number
  timeBankSeconds: number
  timeRemaining: number | null
  /** Milliseconds since 1970, by the server's clock. */
  actionStartTime: number | null
  /** Seconds of this turn. */
  actionTimeTotal: number
  isTimeBankPhase: boolean
  currentPlayerTimeBank: number
  isRaisedPot: boolean
  playersNeeded: number
  isPaused: boolean
}

export interface HandWinner {
  playerId: string
  name?: string
  seatNumber?: number
  amount: number
  handName?: string
  handRank?: string
  cards?: readonly string[]
  bestCards?: readonly string[]
}

export interface ShowdownPlayer {
  playerId: string
  name: string
  seatNumber: number
  holeCards: readonly string[]
  isFolded: boolean
  handName?: string
  bestCards?: readonly string[]
}

/**
 * The keys have the form that `readPhase` makes of a word: lower case, with an underscore for
 * spaces and hyphens. `Pre-Flop` becomes `pre_flop` and so finds `preflop`.
 */
const PHASES: Record<string, Phase> = {
  waiting: 'waiting',
  preflop: 'preflop',
  pre_flop: 'preflop',
  flop: 'flop',
  turn: 'turn',
  river: 'river',
  showdown: 'showdown',
}

const readPhase: Read<Phase> = (value) => {
  const word = readText(value)
  // No text counts as missing, while a word outside the list, such as `LOBBY`, means `waiting`.
  if (!word) return undefined
  return (
    PHASES[
      word
        .trim()
        .toLowerCase()
        .replace(/[\s-]+/g, '_')
    ] ?? 'waiting'
  )
}

/**
 * `mergeTableState` splits this list too, to see whether a snapshot mentions a hand at all. A name
 * added here therefore counts in both places.
 */
const HAND_ID = 'handId hand_id currentHandId current_hand_id'

/**
 * A row holds the names, separated by spaces, then the reader and the default. A dot in a name
 * leads into an object within the snapshot. The members left out of the type need the players, the
 * table's id or another member's value, so `normalizeTableState` adds them.
 */
const TABLE: Rows<
  Omit<TableState, 'tableId' | 'players' | 'smallBlindSeat' | 'bigBlindSeat' | 'minRaise' | 'actionTimeTotal'>
> = {
  handId: [HAND_ID, readText, null],
  phase: ['phase config.phase', readPhase, 'waiting'],
  pot: ['pot', readNumber, 0],
  currentBet: ['currentBet current_bet', readNumber, 0],
  currentPlayerSeat: ['currentPlayerSeat current_player_seat', readNumber, null],
  turn: ['turn', readNumber, null],
  communityCards: ['communityCards community_cards', normalizeCardList, []],
  secondBoard: ['secondBoard', normalizeCardList, []],
  dealerSeat: ['dealerSeat dealer_seat buttonSeat button_seat', readNumber, 0],
  smallBlindAmount: ['smallBlind small_blind sb config.smallBlind', readNumber, 10],
  bigBlindAmount: ['bigBlind big_blind bb config.bigBlind', readNumber, 20],
  anteAmount: ['ante ante_amount config.ante', readNumber, 0],
  actionTimer: [
    'actionTimer action_timer config.actionTimeSeconds config.action_time_seconds',
    readNumber,
    15,
  ],
  timeBankSeconds: [
    'timeBankSeconds time_bank_seconds config.timeBankSeconds config.time_bank_seconds',
    readNumber,
    30,
  ],
  timeRemaining: ['timeRemaining time_remaining remaining', readNumber, null],
  actionStartTime: ['actionStartTime action_start_time action_started_at', parseEpochMs, null],
  isTimeBankPhase: ['isTimeBankPhase is_time_bank_phase', parseFlag, false],
  currentPlayerTimeBank: [
    'currentPlayerTimeBank current_player_time_bank current_player_timebank',
    readNumber,
    0,
  ],
  isRaisedPot: ['isRaisedPot is_raised_pot', parseFlag, false],
  playersNeeded: ['playersNeeded players_needed', readNumber, 0],
  isPaused: ['isPaused', parseFlag, false],
}

/**
 * `totalBetInHand`, `isActive` and `isDisconnected` aren't rows, because `readPlayer` works them
 * out from the status or from another member.
 */
const PLAYER: Rows<
  Omit<
    TablePlayer,
    | 'totalBetInHand'
    | 'isActive'
    | 'isDisconnected'
    | 'isBot'
    | 'level'
    | 'isVIP'
    | 'lastAction'
    | 'winningCardIndices'
    | 'communityCardIndices'
  >
> = {
  playerId: ['playerId id', readText, ''],
  name: ['name', readText, 'Player'],
  avatarUrl: ['avatarUrl avatar', readText, null],
  seatNumber: ['seatNumber seat_number seat', readNumber, 0],
  stack: ['stack', readNumber, 0],
  betAmount: ['betAmount currentBet bet_amount roundBet round_bet streetBet street_bet', readNumber, 0],
  holeCards: ['holeCards cards', normalizeCardList, []],
  isFolded: ['isFolded is_folded', parseFlag, false],
  isAllIn: ['isAllIn is_all_in', parseFlag, false],
  isSittingOut: ['isSittingOut is_sitting_out', parseFlag, false],
  missedTurns: ['missedTurns missed_turns', readNumber, 0],
  timeBankRemaining: ['timeBank time_bank_remaining', readNumber, 60],
  sitOutOrbits: ['sitOutOrbits sit_out_orbits', readNumber, 0],
  missedBB: ['missedBB missed_bb', parseFlag, false],
  missedSB: ['missedSB missed_sb', parseFlag, false],
  waitForBB: ['waitForBB wait_for_bb', parseFlag, false],
  autoPostBlinds: ['autoPostBlinds auto_post_blinds', parseFlag, true],
  handName: ['handName handRank hand_rank', readText, undefined],
  isWinner: ['isWinner', parseFlag, false],
  bestCards: ['bestCards best_cards', normalizeCardList, []],
}

/**
 * Without an id the entry gets an empty one, by which `normalizeWinners` drops it. The optional
 * members default to undefined, so that `??` in the callers moves on to the next source.
 */
const WINNER: Rows<HandWinner> = {
  playerId: ['playerId player_id id', readText, ''],
  name: ['name playerName player_name', readText, undefined],
  seatNumber: ['seatNumber seat_number', readNumber, undefined],
  amount: ['amount wonAmount won_amount', readNumber, 0],
  handName: ['handName hand_name handRank hand_rank', readText, undefined],
  handRank: ['handRank hand_rank', readText, undefined],
  cards: ['cards holeCards hole_cards', normalizeCardList, undefined],
  bestCards: ['bestCards best_cards', normalizeCardList, undefined],
}

const SHOWN: Rows<ShowdownPlayer> = {
  playerId: ['playerId player_id id', readText, ''],
  name: ['name playerName player_name', readText, 'Player'],
  seatNumber: ['seatNumber seat_number', readNumber, 0],
  holeCards: ['holeCards hole_cards cards', normalizeCardList, []],
  isFolded: ['isFolded is_folded', parseFlag, false],
  handName: ['handName hand_name handRank hand_rank', readText, undefined],
  bestCards: ['bestCards best_cards', normalizeCardList, undefined],
}

/**
 * A single entry counts as a list of one; null, undefined and other falsy values give an empty
 * list.
 */
const listOf = (value: unknown) => (Array.isArray(value) ? value : value ? [value] : [])

export const normalizeWinners = (value: unknown): HandWinner[] =>
  listOf(value)
    .map((entry) => readRows(entry, WINNER))
    .filter(({ playerId }) => playerId)

/**
 * Drops entries without an id or with fewer than two cards. If none is left the answer is
 * undefined, not an empty list, so that callers can go on to another source with `??`.
 */
export function normalizeShowdownPlayers(value: unknown): ShowdownPlayer[] | undefined {
  const players = listOf(value)
    .map((entry) => readRows(entry, SHOWN))
    .filter(({ playerId, holeCards }) => playerId && holeCards.length > 1)
  return players.length ? players : undefined
}

function readPlayer(entry: unknown): TablePlayer {
  const player = readRows(entry, PLAYER)
  // Some servers tell by a status word what others tell by flags, so both are taken into account
  // below. A player counts as active unless a flag or one of the three words says otherwise.
  const status = firstOf(entry, 'status', readText) ?? ''
  return {
    ...player,
    totalBetInHand: firstOf(entry, 'totalBetInHand total_bet_in_hand', readNumber) ?? player.betAmount,
    isActive:
      firstOf(entry, 'isActive', parseFlag) !== false &&
      !['disconnected', 'folded', 'sitting_out'].includes(status),
    isDisconnected: status === 'disconnected',
    isSittingOut: player.isSittingOut || status === 'sitting_out',
    isWinner: player.isWinner || (firstOf(entry, 'wonAmount won_amount', readNumber) ?? 0) > 0,
  }
}

/** Who pays the blinds where the server doesn't say: the next ones after the button. */
function deriveBlindSeats(players: readonly TablePlayer[], dealer: number) {
  const seats = players.map(({ seatNumber }) => seatNumber)
  // One more than the highest seat in use, the dealer's included, and kept from 2 to 9. Seats 0, 3
  // and 5 give a ring of 6, so that the count wraps from 5 to 0.
  const ring = Math.min(9, Math.max(2, Math.max(0, dealer, ...seats) + 1))
  // Goes on seat by seat for one round at most and returns the first taken one. From 3 in a ring
  // of 6 it passes 4 and stops at 5. An undefined seat gives undefined again.
  const after = (seat: number | undefined) => {
    for (let step = 1; seat !== undefined && step <= ring; step++)
      if (seats.includes((seat + step) % ring)) return (seat + step) % ring
    return undefined
  }
  // Fewer than two players can't pay two blinds; the caller then falls back to seats 1 and 2.
  if (seats.length < 2) return {}
  // Between two players the dealer pays the small blind, and the other one the big blind.
  const small = seats.length === 2 ? dealer : after(dealer)
  return { small, big: after(small) }
}

/** Blinds lie in front of who has to pay them, though a server may not count them as bets yet. */
function showBlinds(state: TableState): readonly TablePlayer[] {
  const { phase, pot, currentBet, handId, communityCards, players } = state
  // A table may still say `waiting` when its hand has begun. A pot, a bet or a hand's id shows
  // that, as long as no card lies on the board.
  const isBegun = phase === 'waiting' && !communityCards.length && (pot > 0 || currentBet > 0 || handId)
  if (phase !== 'preflop' && !isBegun) return players
  return players.map((player) => {
    const { seatNumber, isFolded, isSittingOut, isDisconnected, betAmount, totalBetInHand } = player
    // Who has paid something in this hand has paid his blind with it.
    if (isFolded || isSittingOut || isDisconnected || betAmount || totalBetInHand) return player
    // With a small blind of 0 its seat goes on to the test for the big blind. If the result is 0
    // as well, the player stays unchanged.
    const blind =
      seatNumber === state.smallBlindSeat && state.smallBlindAmount > 0
        ? state.smallBlindAmount
        : seatNumber === state.bigBlindSeat
          ? state.bigBlindAmount
          : 0
    // Both members are set, so that the total of the hand includes the bet that is shown.
    return blind > 0 ? { ...player, betAmount: blind, totalBetInHand: blind } : player
  })
}

/**
 * The order matters: the players are read before the blinds' seats, which are derived from them,
 * and the blinds are shown last, when the seats and amounts are settled.
 */
export function normalizeTableState(snapshot: unknown, tableId: string): TableState {
  const table = readRows(snapshot, TABLE)
  const entries = isSource(snapshot) && Array.isArray(snapshot.players) ? snapshot.players : []
  const players = entries.map(readPlayer)
  const derived = deriveBlindSeats(players, table.dealerSeat)
  // Seats use `??`, because 0 is a real seat. The lowest raise uses `||`, so that 0 is replaced as
  // well: a big blind of 20 then gives 40.
  const state: TableState = {
    ...table,
    tableId,
    players,
    smallBlindSeat:
      firstOf(snapshot, 'smallBlindSeat small_blind_seat sbSeat sb_seat', readNumber) ?? derived.small ?? 1,
    bigBlindSeat:
      firstOf(snapshot, 'bigBlindSeat big_blind_seat bbSeat bb_seat', readNumber) ?? derived.big ?? 2,
    minRaise: firstOf(snapshot, 'minRaise min_raise', readNumber) || table.bigBlindAmount * 2,
    actionTimeTotal: firstOf(snapshot, 'actionTimeTotal action_time_total', readNumber) ?? table.actionTimer,
  }
  return { ...state, players: showBlinds(state) }
}

export const hasBets = ({ players }: TableState) => players.some(({ betAmount }) => betAmount > 0)

/**
 * The seat is compared with null, since seat 0 may be the one to act.
 */
const showsPlay = ({ communityCards, pot, currentBet, currentPlayerSeat }: TableState) =>
  communityCards.length > 0 || pot > 0 || currentBet > 0 || currentPlayerSeat !== null

/**
 * For this long after its start a hand counts as being played even if no chips or cards show it
 * yet.
 */
const DEAL_MS = 8000
export const SHOWDOWN_HOLD_MS = 2000

/** When the connection last saw a hand begin and its result come; 0 for never. */
export interface HandTimes {
  handStartedAt: number
  showdownAt: number
}

/**
 * Without an id there is no hand. A showdown or visible play is then enough, but a phase alone
 * needs bets or a start less than 8 seconds ago. This keeps an old id on an empty table from
 * passing for a running hand.
 */
const isInHand = (state: TableState, now: number, { handStartedAt }: HandTimes) =>
  state.handId !== null &&
  (state.phase === 'showdown' ||
    showsPlay(state) ||
    (state.phase !== 'waiting' && (hasBets(state) || now - handStartedAt < DEAL_MS)))

/**
 * Indexed by the number of cards on the board: 0 to 2 give `preflop`, 3 `flop`, 4 `turn` and 5
 * `river`.
 */
const PHASE_BY_CARDS: readonly Phase[] = ['preflop', 'preflop', 'preflop', 'flop', 'turn', 'river']

/**
 * A new snapshot over what is shown, which stays the same object while nothing has changed. Servers that leave the
 * hand out are helped out with the one in play; one that names none means what it says.
 */
export function mergeTableState(
  current: TableState | null,
  snapshot: unknown,
  tableId: string,
  now: number,
  times: HandTimes,
): TableState {
  const next = normalizeTableState(snapshot, tableId)
  if (!current) return next
  // Only undefined under each of the names counts as left out. Null is an answer, so a server that
  // sends it skips this repair.
  if (!HAND_ID.split(' ').some((name) => at(snapshot, name) !== undefined)) {
    const wasInHand = isInHand(current, now, times)
    // Has to come before the phase is set, because the next test asks for an id, and in this
    // branch there is no other source for one.
    if (wasInHand) next.handId = current.handId
    // `waiting` gives way only if there is a hand and something speaks for play. The phase then
    // follows from the board: four cards make it `turn`, and more than five count as five.
    if (next.phase === 'waiting' && next.handId && (wasInHand || showsPlay(next) || hasBets(next)))
      next.phase = PHASE_BY_CARDS[Math.min(5, next.communityCards.length)] ?? 'river'
  }
  // The hold begins with the result, not with the last snapshot, so frequent snapshots can't
  // prolong it. At exactly 2000 ms it is over.
  if (current.phase === 'showdown' && now - times.showdownAt < SHOWDOWN_HOLD_MS) {
    next.phase = 'showdown'
    // Goes through the new players, so that someone who has left the table doesn't come back with
    // his cards.
    next.players = keepShown(next.players, current.players)
  }
  // Hands back `current` itself if the two are deeply equal, and otherwise reuses the parts that
  // are. Whoever compares by identity then sees only real changes.
  return replaceEqualDeep(current, next)
}

/**
 * An empty list counts as nothing here, which `??` alone would not do.
 */
const some = <T>(list: readonly T[] | undefined, otherwise: readonly T[] | undefined) =>
  list?.length ? list : otherwise

/** Cards that were turned over stay so until the result has been seen. */
const keepShown = (players: readonly TablePlayer[], shown: readonly TablePlayer[]) =>
  players.map((player) => {
    const before = shown.find(({ playerId }) => playerId === player.playerId)
    if (!before) return player
    // Stack, bets and status stay those of the new snapshot; only what belongs to the open cards
    // is carried over. Earlier cards count if there are at least two, so a player without them can
    // still get new ones.
    return {
      ...player,
      holeCards: before.holeCards.length > 1 ? before.holeCards : player.holeCards,
      handName: before.handName ?? player.handName,
      isWinner: before.isWinner,
      winningCardIndices: some(before.winningCardIndices, player.winningCardIndices),
      communityCardIndices: some(before.communityCardIndices, player.communityCardIndices),
    }
  })

/** The other way round: what has come counts, and what was shown where nothing has. */
export const addShown = (players: readonly TablePlayer[], shown: readonly TablePlayer[]) =>
  players.map((player) => {
    const before = shown.find(({ playerId }) => playerId === player.playerId)
    if (!before) return player
    // Two or more new cards stand; the earlier ones step in only if they are at least two
    // themselves. A win told by either side is kept. Stacks and bets aren't touched, which
    // `completeHand` relies on when it combines its paid table with a state from the server.
    return {
      ...player,
      holeCards:
        player.holeCards.length > 1 || before.holeCards.length < 2 ? player.holeCards : before.holeCards,
      handName: player.handName ?? before.handName,
      bestCards: some(player.bestCards, before.bestCards) ?? [],
      isWinner: player.isWinner || before.isWinner,
      winningCardIndices: some(player.winningCardIndices, before.winningCardIndices),
      communityCardIndices: some(player.communityCardIndices, before.communityCardIndices),
    }
  })

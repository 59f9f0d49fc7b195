/*
 * Turns an event at a table, either the server's message or one this device has put off, into the
 * next view, together with what to deliver later and what to send. followTable picks a handler by
 * the event's type, lays the partial change it returns over the held view, and then lets the turn
 * clock decide whose time runs. Handlers start no timers and send nothing themselves; the caller
 * has to feed the put-off events back in when they are due. Calls must follow one another with the
 * view last returned, because its counters, hand ids and clock decide whether an event still
 * applies.
 */
import { randomId } from '@/core/random-id.ts'
import { evaluateShowdown } from '../cards/showdown.ts'
import type { ClientMessage, TableSettings } from '../protocol.ts'
import type { Phase } from '../table-kit/table-state.ts'
import type { Turn } from '../table-kit/turn-timer/turn.ts'
import {
  addShown,
  firstOf,
  type HandTimes,
  type HandWinner,
  hasBets,
  isFaceUpCard,
  isSource,
  mergeTableState,
  normalizeCardCode,
  normalizeCardList,
  normalizeShowdownPlayers,
  normalizeTableState,
  normalizeWinners,
  parseEpochMs,
  parseFlag,
  readNumber,
  readText,
  type ShowdownPlayer,
  type Source,
  type TablePlayer,
  type TableState,
} from './snapshot.ts'
import { OVER_MS, openTimeBank } from './time-bank.ts'
import { followTurn, NO_TURN, type TurnClock } from './turn-clock.ts'

export interface ChatMessage {
  id: string
  playerId: string
  playerName: string
  text: string
  /**
   * When this device heard it, not when it was written.
   */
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
  /**
   * Worked out from durationSeconds where the message gives none or zero.
   */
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
  /**
   * Null before the first snapshot and after left_table. Handlers that only alter a held table
   * change nothing in the meantime.
   */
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
  /**
   * The last hand that began under a known id. A start without an id leaves it alone, so a
   * repeated start of that hand is still recognised.
   */
  lastHandId: string | null
  /** Counts hands and their results: what was to be cleared after one lapses with the next. */
  showdowns: number
  /**
   * The clock's own turn can differ from the view's: turn_over shows a time bank in the view early
   * and leaves the clock as the server's messages have set it.
   */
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

/** What this device tells itself for later; everything else comes from the server. */
type OwnEvent =
  | { type: 'clear'; values: Partial<TableView> }
  | { type: 'clear_showdown'; showdown: number }
  | { type: 'turn_over'; key: string }
  | { type: 'ask'; message: ClientMessage }

export type TableEvent = OwnEvent | Source

/**
 * An event for the caller to hand back to followTable once the time has passed. The delay may be
 * 0, as after left_table.
 */
export interface Later {
  afterMs: number
  event: OwnEvent
}

export interface Followed {
  view: TableMemory
  later: Later[]
  send: ClientMessage[]
}

/**
 * What a handler works with. The view is the one from before the message and isn't to be altered;
 * later and clear only collect entries for followTable to return.
 */
interface Step {
  view: TableMemory
  now: number
  later(afterMs: number, event: OwnEvent): void
  clear(afterMs: number, values: Partial<TableView>): void
}

/**
 * Fields left out keep their value, but one that is present and undefined overwrites. Undefined in
 * place of the whole change leaves the view the same object, though entries already put off are
 * still returned.
 */
type Change = Partial<TableMemory>
type Handler = (message: Source, step: Step) => Change | undefined

const ERROR_MS = 5000
const SHOWDOWN_MS = 2000
const FOLDED_MS = 400
/**
 * The chat handler keeps the newest 49 by slice(-49) and adds the new one, which makes 50. While
 * fewer are held, none is dropped.
 */
const MOST_CHAT = 50

/** Some servers pack what they say. */
const unpack = (message: Source) => (isSource(message.data) ? message.data : message)

/**
 * The player whom the message is about, who need not be the viewer. Handlers compare it with
 * view.playerId where only the viewer is concerned.
 */
const ownId = (message: Source) =>
  firstOf(message, 'data.playerId data.player_id playerId player_id', readText)

/**
 * Merges one level deep: a list such as players has to be given whole. Without a table the result
 * is undefined, and since spreading that adds nothing, handlers can spread it without asking
 * first.
 */
const onTable = ({ view }: Step, change: (state: TableState) => Partial<TableState>): Change | undefined =>
  view.tableState ? { tableState: { ...view.tableState, ...change(view.tableState) } } : undefined

/**
 * Replaces one player and leaves the others the same objects. An id that nobody at the table has
 * changes no player.
 */
const onPlayer = (step: Step, id: string | undefined, changes: Partial<TablePlayer>) =>
  onTable(step, ({ players }) => ({
    players: players.map((player) => (player.playerId === id ? { ...player, ...changes } : player)),
  }))

/** Own cards and seat lie beside the table, or at the own place there. */
function takeOwn(snapshot: unknown, { view }: Step): Change {
  const players = isSource(snapshot) && Array.isArray(snapshot.players) ? snapshot.players : []
  const mine =
    view.playerId && players.find((entry) => firstOf(entry, 'playerId id', readText) === view.playerId)
  // Tells a snapshot that says the viewer has no seat from one that doesn't speak of it. With
  // mySeat present but no number there or at the viewer's entry, the seat becomes null; with
  // neither the field nor a seat at the entry, the held seat stays.
  const named = isSource(snapshot) && snapshot.mySeat !== undefined
  const seat =
    firstOf(snapshot, 'mySeat', readNumber) ?? firstOf(mine, 'seatNumber seat_number seat', readNumber)
  // The same distinction for the cards: an empty myCards array takes the held cards away if the
  // viewer's entry shows none either, while a snapshot silent on both keeps them.
  const isDealt = isSource(snapshot) && Array.isArray(snapshot.myCards)
  const cards =
    firstOf(snapshot, 'myCards', normalizeCardList) ?? firstOf(mine, 'holeCards cards', normalizeCardList)
  return {
    ...((seat !== undefined || named) && { mySeat: seat ?? null }),
    ...((cards || isDealt) && { myCards: cards ?? [] }),
  }
}

/**
 * Reads the message's state field only. Without an object there it returns undefined, so handlers
 * that spread it can take messages with or without a snapshot.
 */
function takeSnapshot({ state }: Source, step: Step): Change | undefined {
  if (!isSource(state)) return undefined
  const { view, now } = step
  return {
    tableState: mergeTableState(view.tableState, state, view.tableId, now, view),
    ...takeOwn(state, step),
  }
}

const HANDLERS: Record<string, Handler> = {
  table_state: takeSnapshot,
  joined_table: takeSnapshot,
  player_joined: takeSnapshot,
  player_left: takeSnapshot,
  reconnect_success: takeSnapshot,
  time_bank_used: takeSnapshot,
  timeout: takeSnapshot,
  hand_started: startHand,
  // Cards and seat that lie directly in the message are spread after the snapshot, so they win
  // over what the snapshot says of them.
  cards_dealt(message, step) {
    const dealt = unpack(message)
    return {
      ...takeSnapshot(message, step),
      myCards: firstOf(dealt, 'cards holeCards myCards', normalizeCardList) ?? step.view.myCards,
      mySeat: firstOf(dealt, 'seatNumber seat_number', readNumber) ?? step.view.mySeat,
    }
  },
  bets_collected: collectBets,
  phase_change: changePhase,
  player_action(message, step) {
    step.clear(2000, { lastAction: null })
    return {
      ...takeSnapshot(message, step),
      lastAction: {
        playerId: ownId(message) ?? '',
        action: firstOf(message, 'actionType action', readText) ?? '',
        amount: firstOf(message, 'amount', readNumber) ?? 0,
      },
    }
  },
  // The message names the new total, which is set rather than added, so hearing it twice gives the
  // same stack. Other players' chips are left to the snapshots.
  chips_added(message, step) {
    const stack = firstOf(message, 'newStack new_stack', readNumber)
    const { playerId } = step.view
    return playerId && ownId(message) === playerId && stack !== undefined
      ? onPlayer(step, playerId, { stack })
      : undefined
  },
  turn_changed: (message, step) =>
    onTable(step, (state) => {
      // A time in the message comes first, then the table's action timer, and 25 seconds if that
      // timer is zero. The same length also stands in for a missing timeRemaining, so a turn
      // announced without times starts whole.
      const length = firstOf(message, 'actionTimeTotal', readNumber) ?? (state.actionTimer || 25)
      return {
        currentPlayerSeat: firstOf(message, 'currentPlayerSeat', readNumber) ?? null,
        phase: normalizeTableState(message, state.tableId).phase,
        turn: firstOf(message, 'turn', readNumber) ?? null,
        minRaise: firstOf(message, 'minRaise', readNumber) ?? state.minRaise,
        actionStartTime: firstOf(message, 'actionStartTime', parseEpochMs) ?? state.actionStartTime,
        actionTimeTotal: length,
        timeRemaining: firstOf(message, 'timeRemaining', readNumber) ?? length,
        isTimeBankPhase: firstOf(message, 'isTimeBankPhase', parseFlag) ?? false,
      }
    }),
  time_bank_activated: startTimeBank,
  state_update: updateState,
  // Only stores the result. Stacks, the table's phase and the timed clearing are the work of
  // completeHand.
  showdown: ({ result }) =>
    isSource(result)
      ? {
          showdownResult: {
            winners: normalizeWinners(result.winners),
            pot: firstOf(result, 'pot', readNumber) ?? 0,
            showdownPlayers: normalizeShowdownPlayers(result.showdownPlayers),
            communityCards: normalizeCardList(result.communityCards),
          },
        }
      : undefined,
  hand_complete: completeHand,
  all_in_showdown: showAllIn,
  // The reveals of an earlier showdown have to go first, because reveal appends to the list and
  // takes its length as the index where the message has none.
  showdown_start: (_, step) => ({ ...onTable(step, () => ({ phase: 'showdown' })), showdownReveals: [] }),
  showdown_reveal: reveal,
  winner_announcement: announceWinners,
  community_cards(message, step) {
    const dealt = unpack(message)
    const communityCards = firstOf(dealt, 'cards', normalizeCardList)
    if (!communityCards) return undefined
    // In an all-in the result is there before the board is complete, so its copy of the board has
    // to grow along with the table's. Otherwise the result keeps the board it was given.
    const { showdownResult } = step.view
    return {
      ...onTable(step, (state) => ({
        phase: dealt.phase ? normalizeTableState(dealt, state.tableId).phase : state.phase,
        pot: firstOf(dealt, 'pot', readNumber) ?? state.pot,
        communityCards,
      })),
      showdownResult:
        showdownResult && dealt.isAllInShowdown ? { ...showdownResult, communityCards } : showdownResult,
    }
  },
  burn_card(message, step) {
    const { phase, isAllInShowdown } = unpack(message)
    if (typeof phase !== 'string') return undefined
    step.clear(isAllInShowdown ? 500 : 400, { activeBurnCard: null })
    return { activeBurnCard: { phase, timestamp: step.now } }
  },
  chat: (message, { view, now }) => ({
    chatMessages: [
      ...view.chatMessages.slice(1 - MOST_CHAT),
      {
        id: randomId(),
        playerId: ownId(message) ?? '',
        playerName: firstOf(message, 'playerName', readText) ?? '',
        text: firstOf(message, 'message', readText) ?? '',
        timestamp: now,
        type: 'chat',
      },
    ],
  }),
  player_sitting_out: (message, step) =>
    onPlayer(step, ownId(message), { isSittingOut: true, isActive: false }),
  // Sitting in also ends a disconnection, while player_reconnected leaves isSittingOut as it was:
  // whoever sat out before he lost the connection still does.
  player_sitting_in: (message, step) =>
    onPlayer(step, ownId(message), { isSittingOut: false, isDisconnected: false, isActive: true }),
  player_disconnected: (message, step) =>
    onPlayer(step, ownId(message), { isDisconnected: true, isActive: false }),
  player_reconnected: (message, step) =>
    onPlayer(step, ownId(message), { isDisconnected: false, isActive: true }),
  left_table(_, step) {
    // Who stays goes on watching.
    step.later(0, { type: 'ask', message: { type: 'get_state' } })
    return { tableState: null, myCards: [], mySeat: null }
  },
  error: (message, step) => refuse(firstOf(message, 'error message', readText), step),
  reconnect_failed: (message, step) =>
    refuse(firstOf(message, 'message', readText) ?? 'Не удалось восстановить сессию', step),
  // The table takes over what it can read from the settings and keeps its held value for the rest.
  // changedSettings is replaced as a whole, not merged with earlier changes, and becomes null if
  // the message carries no settings object.
  settings_updated: ({ settings }, step) => ({
    changedSettings: isSource(settings) ? settings : null,
    ...onTable(step, (state) => {
      const seconds = firstOf(settings, 'actionTimeSeconds', readNumber) ?? state.actionTimer
      return {
        actionTimer: seconds,
        actionTimeTotal: seconds,
        timeBankSeconds: firstOf(settings, 'timeBankSeconds', readNumber) ?? state.timeBankSeconds,
        smallBlindAmount: firstOf(settings, 'smallBlind', readNumber) ?? state.smallBlindAmount,
        bigBlindAmount: firstOf(settings, 'bigBlind', readNumber) ?? state.bigBlindAmount,
        anteAmount: firstOf(settings, 'ante', readNumber) ?? state.anteAmount,
      }
    }),
  }),
  bomb_pot_triggered: (message) => ({
    bombPotActive: {
      multiplier: firstOf(message, 'multiplier', readNumber) ?? 2,
      isDoubleBoard: message.isDoubleBoard === true,
    },
  }),
  bomb_pot_proposal: (message, step) => ({ bombPotProposal: readProposal(message, step) }),
  // Closes the question and also takes away the mark of a bomb pot. That mark is set by
  // bomb_pot_triggered, which therefore has to come after this message to be seen.
  bomb_pot_confirmed: () => ({ bombPotProposal: null, bombPotActive: null }),
  bomb_pot_declined: () => ({ bombPotProposal: null, bombPotActive: null }),
  run_it_twice_proposal: (message, step) => ({ runItTwiceProposal: readProposal(message, step) }),
  run_it_twice_confirmed: () => ({ runItTwiceProposal: null }),
  run_it_twice_declined: () => ({ runItTwiceProposal: null }),
  // An unreadable board becomes an empty one instead of being left out, so that the boards keep
  // their places and winners at an index still belong to the board at that index.
  run_it_twice_boards({ boards, winners }, step) {
    step.clear(10_000, { runItTwiceBoards: null })
    return {
      runItTwiceBoards: {
        boards: Array.isArray(boards) ? boards.map((board) => normalizeCardList(board) ?? []) : [],
        winners: Array.isArray(winners) ? winners.map(normalizeWinners) : [],
      },
    }
  },
  straddle_posted(message, step) {
    step.clear(3000, { straddlePosted: null })
    return {
      straddlePosted: {
        playerName: firstOf(message, 'playerName', readText) ?? '',
        amount: firstOf(message, 'amount', readNumber) ?? 0,
        isMississippi: message.isMississippi === true,
      },
    }
  },
  // Offers made to other players are ignored. A timeout of zero counts as missing and becomes 30
  // seconds, since the fallback here is || and not ??.
  rebuy_available: (message, { view, now }) =>
    ownId(message) === view.playerId
      ? {
          rebuyAvailable: {
            tournamentId: firstOf(message, 'tournamentId', readText) ?? '',
            timeoutSeconds: firstOf(message, 'timeoutSeconds', readNumber) || 30,
            timestamp: now,
          },
        }
      : undefined,
  // Takes the player off the table altogether. If it is the viewer, his offer to rebuy goes as
  // well.
  player_eliminated(message, step) {
    const id = ownId(message)
    return {
      ...onTable(step, ({ players }) => ({ players: players.filter(({ playerId }) => playerId !== id) })),
      ...(id === step.view.playerId && { rebuyAvailable: null }),
    }
  },
  tournament_break(message, { now }) {
    const { event } = message
    // Any other event in this message ends the break that is shown.
    if (event !== 'break_starting' && event !== 'break_started') return { tournamentBreak: null }
    // Kept apart because the minutes may have to come from it: 330 seconds without a number of
    // minutes are rounded down to 5.
    const durationSeconds = firstOf(message, 'durationSeconds', readNumber) ?? 0
    return {
      tournamentBreak: {
        type: event,
        tournamentId: firstOf(message, 'tournamentId', readText) ?? '',
        tournamentName: firstOf(message, 'tournamentName', readText) ?? '',
        durationMinutes: firstOf(message, 'durationMinutes', readNumber) || Math.floor(durationSeconds / 60),
        durationSeconds,
        timestamp: now,
      },
    }
  },
  player_moved: (message, step) =>
    ownId(message) === step.view.playerId ? moveOn(message, step) : undefined,
  table_closed: moveOn,
}

/** Other names under which the same is said. */
const ALIASES: Record<string, string> = {
  subscribed: 'table_state',
  state: 'table_state',
  playerLeft: 'player_left',
  handStarted: 'hand_started',
  cardsDealt: 'cards_dealt',
  deal: 'cards_dealt',
  phaseChange: 'phase_change',
  action: 'player_action',
  handComplete: 'hand_complete',
  hand_end: 'hand_complete',
  handEnd: 'hand_complete',
  table_settings_changed: 'settings_updated',
  player_moved_to_other_table: 'player_moved',
  table_disbanded: 'table_closed',
}

/**
 * Sets the refusal and puts off its removal by ERROR_MS. A refusal without readable text shows
 * nothing and removes the one before.
 */
function refuse(text: string | undefined, step: Step): Change {
  step.clear(ERROR_MS, { error: null })
  return { error: text ?? null }
}

/**
 * Counts the deadline from the arrival of the message by this device's clock, so the server's
 * clock doesn't matter. Without a timeout it ends 10,000 ms after now.
 */
const readProposal = (message: Source, { now }: Step): Proposal => {
  const timeoutSeconds = firstOf(message, 'timeoutSeconds', readNumber) ?? 10
  const players = Array.isArray(message.players) ? message.players.map(String) : []
  return { players, timeoutSeconds, endsAt: now + timeoutSeconds * 1000 }
}

function moveOn(message: Source, { view, now }: Step): Change | undefined {
  const newTableId = firstOf(message, 'newTableId new_table_id', readText)
  // A move without a target, or to the table that is already open, is no move. This matters for
  // table_closed above all, which comes here without a check of whom it concerns.
  if (!newTableId || newTableId === view.tableId) return undefined
  return {
    playerMovedToTable: {
      newTableId,
      newSeat: firstOf(message, 'newSeat new_seat seatNumber', readNumber) ?? 0,
      tournamentId: firstOf(message, 'tournamentId tournament_id', readText) ?? '',
      timestamp: now,
    },
  }
}

/**
 * What a player loses both when a showdown is cleared and when a hand begins. Bets and folds
 * aren't among it, as startHand resets those itself.
 */
const FRESH: Partial<TablePlayer> = {
  holeCards: [],
  isWinner: false,
  handName: undefined,
  winningCardIndices: [],
  communityCardIndices: [],
}

/**
 * Counts only for starts that name no hand: one that comes sooner after the last is taken for its
 * repetition.
 */
const BETWEEN_STARTS_MS = 1200

/**
 * Begins a hand once, however often its start is told. A start that is already known returns
 * undefined, since clearing the table again would take away cards that have been dealt meanwhile.
 */
function startHand(message: Source, step: Step): Change | undefined {
  const { view, now } = step
  const held = view.tableState
  const id =
    firstOf(message, 'state.handId state.hand_id state.currentHandId state.current_hand_id', readText) ??
    firstOf(message, 'data.state.handId data.state.hand_id data.state.currentHandId', readText)
  // Signs that the held hand is still going on or being shown. A phase other than waiting isn't
  // enough outside a showdown: there must also be bets, cards, a pot or somebody to act.
  const isInHand =
    held?.handId &&
    (held.phase === 'showdown' ||
      held.communityCards.length > 0 ||
      held.pot > 0 ||
      held.currentBet > 0 ||
      held.currentPlayerSeat !== null ||
      (held.phase !== 'waiting' && (hasBets(held) || held.players.some((one) => one.holeCards.length))))
  // With an id the start is compared with the table's hand and the last one begun. Without an id
  // it is ignored during a hand and shortly after another start: 1,000 ms later it counts as the
  // same one, 1,200 ms later as a new one if the table shows no hand.
  const isKnown = id
    ? id === held?.handId || id === view.lastHandId
    : isInHand || now - view.handStartedAt < BETWEEN_STARTS_MS
  if (isKnown) return undefined
  // Raising showdowns makes a clear_showdown still on its way lapse; it would otherwise strip the
  // new hand of its cards.
  const begun: Change = {
    handStartedAt: now,
    lastHandId: id ?? view.lastHandId,
    showdowns: view.showdowns + 1,
    showdownAt: 0,
    showdownResult: null,
    bombPotActive: null,
    myCards: [],
    ...onTable(step, ({ players }) => ({
      phase: 'waiting',
      communityCards: [],
      secondBoard: [],
      players: players.map((player) => ({ ...player, ...FRESH, betAmount: 0, isFolded: false })),
    })),
  }
  // The snapshot is merged with the cleared table, not with the held one, so mergeTableState gets
  // no cards or winners of the last hand. What the snapshot says then wins over the cleared
  // fields.
  return { ...begun, ...takeSnapshot(message, { ...step, view: { ...view, ...begun } }) }
}

function collectBets(message: Source, step: Step): Change | undefined {
  const sent = unpack(message)
  // Takes the first of the three that is an array, even an empty one. With nothing in it, the bets
  // are gathered below from the players on the held table, so this has to run before their bets
  // are reset.
  const named = [sent.betPositions, sent.bets, sent.collectedBets].find((list) => Array.isArray(list)) as
    | unknown[]
    | undefined
  const bets: SeatBet[] = named?.length
    ? named.map((bet) => ({
        playerId: firstOf(bet, 'playerId', readText) ?? '',
        seatNumber: firstOf(bet, 'seatNumber', readNumber) ?? 0,
        amount: firstOf(bet, 'amount', readNumber) ?? 0,
      }))
    : (step.view.tableState?.players ?? [])
        .filter(({ betAmount }) => betAmount > 0)
        .map(({ playerId, seatNumber, betAmount }) => ({ playerId, seatNumber, amount: betAmount }))
  if (!bets.length) return undefined
  const stagger = firstOf(sent, 'staggerDelay', readNumber) ?? 80
  // Long enough for the bets to set off one after another: three of them with the default delays
  // take 500 + 3 * 80 + 200 = 940 ms.
  const wait = (firstOf(sent, 'collectionDelay', readNumber) ?? 500) + bets.length * stagger + 200
  step.clear(wait, { betsBeingCollected: null })
  return { betsBeingCollected: { bets, timestamp: step.now, isBombPot: sent.isBombPot === true } }
}

/** What may stand beside the snapshot and then counts more. */
const BESIDE = {
  phase: 'phase',
  communityCards: 'communityCards community_cards',
  currentPlayerSeat: 'currentPlayerSeat current_player_seat',
  actionStartTime: 'actionStartTime action_start_time',
  actionTimeTotal: 'actionTimeTotal action_time_total',
  timeRemaining: 'timeRemaining time_remaining',
  isTimeBankPhase: 'isTimeBankPhase is_time_bank_phase',
}

function changePhase(message: Source, step: Step): Change | undefined {
  // Collects the fields that stand beside the snapshot, still unnormalised. Null counts as
  // missing, so that it can't wipe out a value in the snapshot.
  const beside = Object.fromEntries(
    Object.entries(BESIDE).flatMap(([field, names]) => {
      const value = firstOf(message, names, (found) => found ?? undefined)
      return value === undefined ? [] : [[field, value]]
    }),
  )
  const preDealDelay = firstOf(message, 'preDealDelay', readNumber)
  const dealDelay = firstOf(message, 'dealDelay', readNumber)
  // The fields from beside are spread last and so replace those within the state. Without a state
  // there is no snapshot, and the held table is altered instead.
  const snapshot = isSource(message.state) ? { ...message.state, ...beside } : null
  const change = snapshot
    ? takeSnapshot({ state: snapshot }, step)
    : onTable(step, (state) => {
        // The held table is normalised together with the new fields, but only those a phase change
        // may alter are taken from the outcome; stacks, bets and players stay untouched.
        const told = normalizeTableState({ ...state, ...beside }, state.tableId)
        const { phase, communityCards, currentPlayerSeat, actionStartTime, timeRemaining, isTimeBankPhase } =
          told
        // Falls back to the table's action timer and not to the last total, which may have been
        // the length of a time bank.
        const actionTimeTotal = firstOf(beside, 'actionTimeTotal', readNumber) ?? state.actionTimer
        return {
          ...{ phase, communityCards, currentPlayerSeat, actionStartTime, timeRemaining, isTimeBankPhase },
          actionTimeTotal,
        }
      })
  if (preDealDelay === undefined && dealDelay === undefined) return change
  const timings = { preDealDelay: preDealDelay ?? 0, dealDelay: dealDelay ?? 0 }
  // The timings are dropped half a second after both delays: 300 and 700 ms give 1,500 ms. A
  // message with neither delay leaves earlier timings alone.
  step.clear(timings.preDealDelay + timings.dealDelay + 500, { phaseTimings: null })
  const phase = change?.tableState?.phase ?? 'waiting'
  return { ...change, phaseTimings: { ...timings, phase } }
}

function startTimeBank(message: Source, step: Step): Change | undefined {
  const told = unpack(message)
  const seat = firstOf(told, 'seat', readNumber)
  const id = firstOf(told, 'playerId', readText)
  return onTable(step, (state) => {
    // The message counts only for the player to act, recognised by his seat or by his id. For
    // somebody else the table keeps its values.
    const acting = state.players.find(({ seatNumber }) => seatNumber === state.currentPlayerSeat)
    if (
      state.currentPlayerSeat === null ||
      (seat !== state.currentPlayerSeat && (!id || id !== acting?.playerId))
    )
      return {}
    const isMine = seat !== undefined && seat === step.view.mySeat
    // A length of zero counts as not given. For the viewer's own seat it then becomes the table's
    // time bank, or 30 seconds without one. For others it stays 0, and the fallbacks below keep
    // the table's own times.
    const length =
      (firstOf(told, 'actionTimeTotal', readNumber) ?? firstOf(told, 'timeUsed', readNumber)) ||
      (isMine ? state.timeBankSeconds || 30 : 0)
    return {
      isTimeBankPhase: isMine || state.isTimeBankPhase,
      actionStartTime: firstOf(told, 'actionStartTime', parseEpochMs) ?? state.actionStartTime,
      actionTimeTotal: length || state.actionTimeTotal || 30,
      timeRemaining: length || state.timeRemaining,
    }
  })
}

function updateState(message: Source, step: Step): Change | undefined {
  const snapshot = [message.state, message.data, message].find(isSource)
  // The message itself is the last candidate for a snapshot, so an object alone proves nothing: it
  // must have players or a phase to be taken for a table.
  if (!snapshot || !(snapshot.players || snapshot.phase)) return undefined
  const { view } = step
  const held = view.tableState
  const next = normalizeTableState(snapshot, view.tableId)
  const flag = firstOf(message, 'isTimeBankPhase is_time_bank_phase', parseFlag)
  const own = takeOwn(snapshot, step)
  if (!held) return { tableState: next, ...own }
  // An update doesn't end a showdown: the phase stays, and addShown gets the held players beside
  // the new ones. It takes a new hand or a fuller snapshot to move on.
  if (held.phase === 'showdown')
    return {
      tableState: {
        ...next,
        phase: 'showdown',
        isTimeBankPhase: flag ?? held.isTimeBankPhase,
        players: addShown(next.players, held.players),
      },
      ...own,
    }
  if (flag === undefined) return { tableState: next, ...own }
  const seat =
    firstOf(message, 'currentPlayerSeat current_player_seat', readNumber) ??
    next.currentPlayerSeat ??
    held.currentPlayerSeat
  // The flag is taken for the viewer's own time bank only: if he sits at seat 3 and seat 5 is to
  // act, isTimeBankPhase becomes false although the message says true. While the flag is set, a
  // missing start time is filled from the held table.
  return {
    tableState: {
      ...next,
      isTimeBankPhase: flag && view.mySeat !== null && seat === view.mySeat,
      actionStartTime: flag ? (next.actionStartTime ?? held.actionStartTime) : next.actionStartTime,
      timeRemaining: firstOf(message, 'timeRemaining time_remaining', readNumber) ?? next.timeRemaining,
    },
    ...own,
  }
}

/** The end of a hand may be told at the top, packed, or packed once more. */
function findEnd(message: Source) {
  const data = unpack(message)
  const resultOf = (source: Source) =>
    [source.result, source.showdownResult, source.handResult].find(isSource) ?? {}
  // The order is the precedence: the packed part, the result inside it, the result at the top,
  // then the top. One place is asked for all the names before the next, so a winner in the packed
  // part beats winners at the top. Null and undefined count as not found, while false and 0 are
  // answers.
  const places = [data, resultOf(data), resultOf(message), message]
  return (...names: string[]) =>
    places
      .flatMap((place) => names.map((name) => place[name]))
      .find((value) => value !== undefined && value !== null)
}

/**
 * Ends a hand: finds out who won and what was shown, pays the winners on the held table and puts
 * off the clearing. The details may be missing one by one, so most have a substitute in the
 * snapshot or in the held table.
 */
function completeHand(message: Source, step: Step): Change | undefined {
  const { view, now } = step
  const find = findEnd(message)
  const winners = normalizeWinners(find('winners', 'winner'))
  const board = normalizeCardList(find('communityCards', 'community_cards'))
  const told = normalizeShowdownPlayers(find('showdownPlayers', 'showdown_players'))
  const state = isSource(message.state) ? message.state : null
  // The cards come from the message, else from its snapshot, else from what the held table and the
  // viewer's own hand show.
  const shown = told ?? normalizeShowdownPlayers(state?.players) ?? (view.tableState && guessShown(view))
  // An explicit flag decides, also when it is false. Only without one is the phase looked at, and
  // it goes through normalizeTableState so that it is read the way snapshots are.
  const isShowdown =
    parseFlag(find('showdown', 'is_showdown')) ??
    normalizeTableState({ phase: find('phase') ?? state?.phase }, '').phase === 'showdown'
  const isFolded = ['all_folded', 'fold'].includes(String(find('reason')))
  // The result below is partly worked out here, so the server is asked for its own state shortly
  // afterwards.
  if (isShowdown) step.later(250, { type: 'ask', message: { type: 'get_state' } })

  const isSeen =
    isShowdown || winners.length > 0 || shown?.some(({ holeCards }) => holeCards.some(isFaceUpCard))
  // With no winner and no open card there is nothing to show. Just the snapshot is taken, if there
  // is one, and the count of showdowns stays, so a clearing already put off remains valid.
  if (!isSeen) {
    const next = state ? { tableState: normalizeTableState(state, view.tableId) } : {}
    return { ...next, ...(state && takeOwn(state, step)) }
  }

  // The clearing carries this number and does nothing once another result or a new hand has raised
  // it. After everybody else folded it comes after 400 ms instead of 2,000, there being less to
  // look at.
  const showdowns = view.showdowns + 1
  step.later(isFolded ? FOLDED_MS : SHOWDOWN_MS, { type: 'clear_showdown', showdown: showdowns })
  const named = winners.map((winner) => {
    const cards = shown?.find(({ playerId }) => playerId === winner.playerId)?.holeCards
    const handName =
      winner.handName ?? (cards && board ? evaluateShowdown(cards, board)?.handNameRu : undefined)
    return { ...winner, handName }
  })
  const held =
    view.tableState && markShowdown(payWinners(view.tableState, winners), winners, shown ?? [], board)
  // With a snapshot the server's table is the base and the held players are only handed to
  // addShown. Without one, the held table with the winnings paid in stands.
  const next = state && normalizeTableState(state, view.tableId)
  return {
    showdowns,
    showdownAt: now,
    showdownResult: {
      winners: named,
      pot: firstOf(message, 'data.pot pot', readNumber) ?? 0,
      showdownPlayers: shown ?? undefined,
      communityCards: board,
    },
    tableState: next
      ? { ...next, phase: 'showdown', players: held ? addShown(next.players, held.players) : next.players }
      : held,
    ...(state && takeOwn(state, step)),
  }
}

/** Everybody who is still in, with the cards that are known of him. */
function guessShown({ tableState, mySeat, myCards }: TableMemory): ShowdownPlayer[] {
  return (tableState?.players ?? [])
    .filter(({ isFolded }) => !isFolded)
    .map(({ playerId, name, seatNumber, holeCards }) => {
      // The viewer's cards are kept beside the table, so his own entry there may lack them. Fewer
      // than two cards count as unknown and become two '??', which lets a player who is still in
      // appear with hidden cards.
      const known = seatNumber === mySeat && myCards.length > 1 ? myCards : holeCards
      const cards = known.length > 1 ? known.map(normalizeCardCode) : ['??', '??']
      return { playerId, name, seatNumber, holeCards: cards, isFolded: false }
    })
}

function payWinners(state: TableState, winners: readonly HandWinner[]): TableState {
  // Without winners the pot has to stay where it is, since nobody would receive it.
  if (!winners.length) return state
  // The chips leave the pot and go to the stacks in one step: a winner with 900 and an amount of
  // 300 has 1,200, and pot and bets are zero. Of several entries for one player the last is the
  // one paid.
  return {
    ...state,
    pot: 0,
    currentBet: 0,
    currentPlayerSeat: null,
    players: state.players.map((player) => ({
      ...player,
      stack: player.stack + (winners.findLast(({ playerId }) => playerId === player.playerId)?.amount ?? 0),
      betAmount: 0,
      totalBetInHand: 0,
    })),
  }
}

/** Who has won, with what, and by which cards. */
function markShowdown(
  state: TableState,
  winners: readonly HandWinner[],
  shown: readonly ShowdownPlayer[],
  board: readonly string[] = state.communityCards,
): TableState {
  // One hand of four cards is enough for all the hands to be judged by the Omaha rules, since a
  // table plays one game at a time.
  const isOmaha = shown.some(({ holeCards }) => holeCards.length === 4)
  const players = state.players.map((player) => {
    const isHis = ({ playerId }: { playerId: string }) => playerId === player.playerId
    const winner = winners.find(isHis)
    const entry = shown.find((one) => isHis(one) && !one.isFolded)
    // Somebody whose cards aren't shown, or who folded, is judged by the winners alone: he is
    // marked if he has won, and otherwise stays as he was.
    if (!entry) return winner ? { ...player, isWinner: true, handName: winner.handName } : player
    const hand = evaluateShowdown(entry.holeCards, board, isOmaha)
    return {
      ...player,
      holeCards: entry.holeCards,
      isWinner: Boolean(winner),
      bestCards: entry.bestCards ?? winner?.bestCards ?? [],
      handName: hand?.handNameRu ?? entry.handName ?? winner?.handName,
      winningCardIndices: hand?.winningCardIndices ?? [],
      communityCardIndices: hand?.communityCardIndices ?? [],
    }
  })
  // The phase has to be set here, because clear_showdown does nothing to a table in another phase.
  return { ...state, phase: 'showdown', players }
}

/**
 * Opens the cards of those who are all in while the board is still being dealt. The result has no
 * winners yet, and nothing is put off here, so the cards lie open until a later message ends the
 * hand.
 */
function showAllIn(message: Source, step: Step): Change | undefined {
  const told = unpack(message)
  const entries = Array.isArray(told.players) ? told.players : []
  const players = normalizeShowdownPlayers(entries) ?? []
  const pot = firstOf(told, 'pot', readNumber) ?? 0
  return {
    ...onTable(step, (state) => ({
      phase: 'showdown',
      pot: pot > 0 ? pot : state.pot,
      players: state.players.map((player) => {
        const shown = players.find(({ playerId }) => playerId === player.playerId)
        // The raw entry is needed beside the normalised one because isAllIn is read from it. If it
        // doesn't say, the player keeps the value he has.
        const entry = entries.find((one) => firstOf(one, 'playerId', readText) === player.playerId)
        const isAllIn = firstOf(entry, 'isAllIn', parseFlag) ?? player.isAllIn
        return shown ? { ...player, holeCards: shown.holeCards, isAllIn } : player
      }),
    })),
    showdownReveals: players.map(({ playerId, name, seatNumber, holeCards }, revealIndex) => ({
      ...{ playerId, playerName: name, seatNumber, holeCards, revealIndex },
      revealDelay: 0,
      isWinner: false,
    })),
    showdownResult: {
      winners: [],
      pot,
      showdownPlayers: players,
      communityCards: step.view.tableState?.communityCards ?? [],
    },
  }
}

function reveal(message: Source, step: Step): Change | undefined {
  const told = unpack(message)
  // The message itself is the entry of one player. The normaliser returns a list, of which the
  // first is his; without a readable player nothing is revealed.
  const [shown] = normalizeShowdownPlayers(told) ?? []
  if (!shown) return undefined
  const { showdownReveals } = step.view
  const { playerId, seatNumber, holeCards, handName, bestCards } = shown
  const isWinner = told.isWinner === true
  // The cards go both to the player at the table and to the list of reveals. The list grows in
  // order of arrival: with two held, a third without an index gets 2.
  return {
    ...onPlayer(step, playerId, { holeCards, handName, bestCards: bestCards ?? [], isWinner }),
    showdownReveals: [
      ...showdownReveals,
      {
        ...{ playerId, seatNumber, holeCards, handName, bestCards, isWinner },
        playerName: firstOf(told, 'playerName name', readText) ?? 'Unknown',
        revealIndex: firstOf(told, 'revealIndex', readNumber) ?? showdownReveals.length,
        revealDelay: firstOf(told, 'revealDelay', readNumber) ?? 0,
      },
    ],
  }
}

function announceWinners(message: Source, step: Step): Change | undefined {
  const told = unpack(message)
  const winners = normalizeWinners(told.winners)
  const times = {
    potSlideDelay: firstOf(told, 'potSlideDelay', readNumber) ?? 600,
    highlightDuration: firstOf(told, 'highlightDuration', readNumber) ?? 2500,
    celebrationDuration: firstOf(told, 'celebrationDuration', readNumber) ?? 2000,
  }
  // Waits for the three stages to pass, 600 + 2,500 + 2,000 = 5,100 ms by default, and then takes
  // away the reveals along with the announcement.
  step.clear(times.potSlideDelay + times.highlightDuration + times.celebrationDuration, {
    winnerAnnouncement: null,
    showdownReveals: [],
  })
  // Only adds marks. Players not named here keep theirs, which go when the showdown is cleared or
  // a hand begins.
  return {
    ...onTable(step, ({ players }) => ({
      players: players.map((player) =>
        winners.some(({ playerId }) => playerId === player.playerId) ? { ...player, isWinner: true } : player,
      ),
    })),
    winnerAnnouncement: {
      ...times,
      winners,
      pot: firstOf(told, 'pot', readNumber) ?? 0,
      isSplitPot: firstOf(told, 'isSplitPot', parseFlag) ?? winners.length > 1,
      timestamp: step.now,
    },
  }
}

/**
 * Typed so that a new kind of OwnEvent doesn't compile until it has an entry here.
 */
const OWN: {
  [Type in OwnEvent['type']]: (event: Extract<OwnEvent, { type: Type }>, step: Step) => Change | undefined
} = {
  clear: ({ values }) => values,
  clear_showdown({ showdown }, step) {
    const { showdowns, tableState } = step.view
    // A clearing put off for an earlier result, or one that finds the table already beyond the
    // showdown, must not take cards from the players. When it does apply, the phase itself stays
    // as it is.
    if (showdown !== showdowns || tableState?.phase !== 'showdown') return undefined
    return {
      ...onTable(step, ({ players }) => ({ players: players.map((player) => ({ ...player, ...FRESH })) })),
      showdownResult: null,
    }
  },
  turn_over({ key }, { view, now, later }) {
    const { clock, tableState, mySeat, playerId } = view
    // The key ties the event to one turn, so it lapses as soon as another begins. A time bank has
    // nothing to follow it and is left to the server.
    if (!tableState || key !== clock.key || !clock.turn || clock.turn.isTimeBank) return undefined
    const left = clock.turn.endsAt - now - OVER_MS
    // It was put off meanwhile.
    if (left > 0) later(left, { type: 'turn_over', key })
    // When the view's turn is no longer the clock's, the time bank is already being shown, and
    // opening it again would start it afresh.
    if (left > 0 || view.turn !== clock.turn) return undefined
    const me = tableState.players.find((player) => player.playerId === playerId)
    // Only the viewer's own turn passes into his time bank. If there is none to open, the old turn
    // stays in view until the server says what follows.
    return tableState.currentPlayerSeat === mySeat
      ? { turn: openTimeBank(tableState, me, now) ?? view.turn }
      : undefined
  },
  // Changes nothing in the view; followTable puts the message into send.
  ask: () => undefined,
}

/**
 * Whether the clock may learn from a message. The timeRemaining on the held table was true when it
 * came, and following it at every chat message would hand it over as if it had just been said.
 */
const tellsTime = (message: Source) =>
  isSource(message.state) ||
  firstOf(unpack(message), 'actionStartTime action_start_time timeRemaining time_remaining', readText) !==
    undefined

const isOwn = (event: TableEvent): event is OwnEvent => Object.hasOwn(OWN, String(event.type))

/** What becomes of the table with the next message, or with the time for which something was put off. */
export function followTable(view: TableMemory, event: TableEvent, now: number): Followed {
  const later: Later[] = []
  const step: Step = {
    view,
    now,
    later: (afterMs, next) => later.push({ afterMs, event: next }),
    clear: (afterMs, values) => later.push({ afterMs, event: { type: 'clear', values } }),
  }
  if (isOwn(event)) {
    // The type picks the handler that fits the event, but TypeScript can't connect the two through
    // the index, hence the cast.
    const change = OWN[event.type](event as never, step)
    return {
      view: change ? { ...view, ...change } : view,
      later,
      send: event.type === 'ask' ? [event.message] : [],
    }
  }
  const name = String(event.type)
  const change = HANDLERS[ALIASES[name] ?? name]?.(event, step)
  // A message of an unknown type, or one its handler ignores, leaves the same view object and
  // doesn't touch the clock.
  if (!change) return { view, later, send: [] }
  const next = { ...view, ...change }
  // Once nobody is to act the clock is followed even if the message says nothing of time, so that
  // the last turn doesn't run on.
  const isOver = next.tableState?.currentPlayerSeat == null
  const clock = isOver || tellsTime(event) ? followTurn(view.clock, next.tableState, now) : view.clock
  // Compares objects, not times. While the clock keeps its turn the view's own is left alone,
  // which lets a time bank opened by turn_over outlast unrelated messages. A new turn is shown at
  // once, and unless it is a time bank its end is put off as turn_over, OVER_MS early.
  if (clock.turn !== view.clock.turn) {
    next.turn = clock.turn
    if (clock.turn && !clock.turn.isTimeBank)
      step.later(clock.turn.endsAt - now - OVER_MS, { type: 'turn_over', key: clock.key })
  }
  return { view: { ...next, clock }, later, send: [] }
}

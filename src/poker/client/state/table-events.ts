import { randomId } from '@/core/random-id.ts'
import {
  type Change,
  type Followed,
  FRESH,
  type Handler,
  type Later,
  type OwnEvent,
  onPlayer,
  onTable,
  ownId,
  type Step,
  type TableEvent,
  takeOwn,
  takeSnapshot,
  unpack,
} from './event-step.ts'
import { changePhase, collectBets, startHand, startTimeBank } from './hand-events.ts'
import {
  firstOf,
  isSource,
  normalizeCardList,
  parseEpochMs,
  parseFlag,
  readNumber,
  readText,
  type Source,
} from './reading.ts'
import { announceWinners, completeHand, reveal, showAllIn } from './showdown-events.ts'
import { addShown, normalizeShowdownPlayers, normalizeTableState, normalizeWinners } from './snapshot.ts'
import type { Proposal, TableMemory } from './table-view.ts'
import { OVER_MS, openTimeBank } from './time-bank.ts'
import { followTurn } from './turn-clock.ts'

const ERROR_MS = 5000
const MOST_CHAT = 50
const QUIET_MS = 8000

const HANDLERS: Record<string, Handler> = {
  table_state: takeSnapshot,
  joined_table: takeSnapshot,
  player_joined: takeSnapshot,
  player_left: takeSnapshot,
  reconnect_success: takeSnapshot,
  time_bank_used: takeSnapshot,
  timeout: takeSnapshot,
  hand_started: startHand,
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
  chips_added(message, step) {
    const stack = firstOf(message, 'newStack new_stack', readNumber)
    const { playerId } = step.view
    return playerId && ownId(message) === playerId && stack !== undefined
      ? onPlayer(step, playerId, { stack })
      : undefined
  },
  turn_changed: (message, step) =>
    onTable(step, (state) => {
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
  showdown_start: (_, step) => ({ ...onTable(step, () => ({ phase: 'showdown' })), showdownReveals: [] }),
  showdown_reveal: reveal,
  winner_announcement: announceWinners,
  community_cards(message, step) {
    const dealt = unpack(message)
    const communityCards = firstOf(dealt, 'cards', normalizeCardList)
    if (!communityCards) return undefined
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
  bomb_pot_confirmed: () => ({ bombPotProposal: null, bombPotActive: null }),
  bomb_pot_declined: () => ({ bombPotProposal: null, bombPotActive: null }),
  run_it_twice_proposal: (message, step) => ({ runItTwiceProposal: readProposal(message, step) }),
  run_it_twice_confirmed: () => ({ runItTwiceProposal: null }),
  run_it_twice_declined: () => ({ runItTwiceProposal: null }),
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
  player_eliminated(message, step) {
    const id = ownId(message)
    return {
      ...onTable(step, ({ players }) => ({ players: players.filter(({ playerId }) => playerId !== id) })),
      ...(id === step.view.playerId && { rebuyAvailable: null }),
    }
  },
  tournament_break(message, { now }) {
    const { event } = message
    if (event !== 'break_starting' && event !== 'break_started') return { tournamentBreak: null }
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

function refuse(text: string | undefined, step: Step): Change {
  step.clear(ERROR_MS, { error: null })
  return { error: text ?? null }
}

const readProposal = (message: Source, { now }: Step): Proposal => {
  const timeoutSeconds = firstOf(message, 'timeoutSeconds', readNumber) ?? 10
  const players = Array.isArray(message.players) ? message.players.map(String) : []
  return { players, timeoutSeconds, endsAt: now + timeoutSeconds * 1000 }
}

function moveOn(message: Source, { view, now }: Step): Change | undefined {
  const newTableId = firstOf(message, 'newTableId new_table_id', readText)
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

function updateState(message: Source, step: Step): Change | undefined {
  const snapshot = [message.state, message.data, message].find(isSource)
  if (!snapshot || !(snapshot.players || snapshot.phase)) return undefined
  const { view } = step
  const held = view.tableState
  const next = normalizeTableState(snapshot, view.tableId)
  const flag = firstOf(message, 'isTimeBankPhase is_time_bank_phase', parseFlag)
  const own = takeOwn(snapshot, step)
  if (!held) return { tableState: next, ...own }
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

const OWN: {
  [Type in OwnEvent['type']]: (event: Extract<OwnEvent, { type: Type }>, step: Step) => Change | undefined
} = {
  clear: ({ values }) => values,
  clear_showdown({ showdown }, step) {
    const { showdowns, tableState } = step.view
    if (showdown !== showdowns || tableState?.phase !== 'showdown') return undefined
    return {
      ...onTable(step, ({ players }) => ({ players: players.map((player) => ({ ...player, ...FRESH })) })),
      showdownResult: null,
    }
  },
  turn_over({ key }, { view, now, later }) {
    const { clock, tableState, mySeat, playerId } = view
    if (!tableState || key !== clock.key || !clock.turn || clock.turn.isTimeBank) return undefined
    const left = clock.turn.endsAt - now - OVER_MS
    // It was put off meanwhile.
    if (left > 0) later(left, { type: 'turn_over', key })
    if (left > 0 || view.turn !== clock.turn) return undefined
    const me = tableState.players.find((player) => player.playerId === playerId)
    return tableState.currentPlayerSeat === mySeat
      ? { turn: openTimeBank(tableState, me, now) ?? view.turn }
      : undefined
  },
  ask: () => undefined,
}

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
    const change = OWN[event.type](event as never, step)
    const turn = view.clock.turn && view.clock.key
    const isAsked = event.type === 'ask' && (!event.turn || event.turn === turn)
    return { view: change ? { ...view, ...change } : view, later, send: isAsked ? [event.message] : [] }
  }
  const name = String(event.type)
  const change = HANDLERS[ALIASES[name] ?? name]?.(event, step)
  if (!change) return { view, later, send: [] }
  const next = { ...view, ...change }
  const isOver = next.tableState?.currentPlayerSeat == null
  const clock = isOver || tellsTime(event) ? followTurn(view.clock, next.tableState, now) : view.clock
  if (clock.turn !== view.clock.turn) {
    next.turn = clock.turn
    if (clock.turn && !clock.turn.isTimeBank)
      step.later(clock.turn.endsAt - now - OVER_MS, { type: 'turn_over', key: clock.key })
  }
  // Somebody thinks for long, or the connection is dead without a word.
  if (clock.turn && clock.key !== view.clock.key)
    step.later(QUIET_MS, { type: 'ask', message: { type: 'ping' }, turn: clock.key })
  return { view: { ...next, clock }, later, send: [] }
}

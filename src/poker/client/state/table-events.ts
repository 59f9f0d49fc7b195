/*
 * Works out the next view of a poker table from the present one, an event and the time. It sets no
 * timers and sends nothing itself: both are returned beside the view, and the caller has to feed
 * each scheduled event back into followTable when its delay is over. Own events go through OWN and
 * change the view at most in a few values. Server messages go through HEARD, whose changes are
 * laid over the state that the message brings; after that the moves to be read out and the turn
 * clock are brought up to date.
 */
import type { ClientMessage, Snapshot } from '../../protocol.ts'
import type { Heard } from './incoming.ts'
import { isUnnamed } from './read-table.ts'
import {
  type Move,
  NOTHING_SAID,
  type OwnWords,
  type Proposal,
  type TableMemory,
  type TableView,
} from './table-view.ts'
import { OVER_MS, openTimeBank } from './time-bank.ts'
import { followTurn } from './turn-clock.ts'

/** Events that the client schedules for itself; all others come from the server. */
export type OwnEvent =
  /** Clears values that were shown for a time, unless newer ones have replaced them. */
  | { type: 'clear'; shown: Partial<TableView> }
  | { type: 'turn_over'; key: string }
  | { type: 'say'; words: OwnWords }
  /** Unless the table has answered. */
  | { type: 'give_up'; words: OwnWords }
  /** Sends a message; with a turn, only if that turn still goes on. */
  | { type: 'ask'; message: ClientMessage; turn?: string }

export type TableEvent = OwnEvent | Heard

interface Later {
  afterMs: number
  event: OwnEvent
}

interface Followed {
  view: TableMemory
  later: Later[]
  send: ClientMessage[]
}

/**
 * Handlers see the view as it was before the event. The state that a message brings is not in
 * step.view yet, so a handler that needs it takes it from the event.
 */
interface Step {
  view: TableMemory
  now: number
  later(afterMs: number, event: OwnEvent): void
  /** Returns the values, and schedules that they are cleared after this time. */
  showFor(ms: number, shown: Partial<TableView>): Partial<TableView>
}

type Change = Partial<TableMemory>
/**
 * The mapped type demands a handler for each event type, so a new event without one doesn't
 * compile. A handler that returns undefined changes nothing.
 */
type Handlers<Event extends TableEvent> = {
  [Type in Event['type']]: (event: Extract<Event, { type: Type }>, step: Step) => Change | undefined
}

const ERROR_MS = 5000
const ACTION_MS = 2000
const SHOWDOWN_MS = 2000
/**
 * For a hand that ended with a reason, such as all others folding; SHOWDOWN_MS is for the rest.
 */
const FOLDED_MS = 400
const LOOK_AGAIN_MS = 250
const MOST_CHAT = 50
const QUIET_MS = 8000
/** The connection would be given up before that. */
const UNHEARD_MS = 8000
/** Two hands that have no ids don't begin so soon after each other: the first is said again. */
const SAID_AGAIN_MS = 1200

/**
 * Without a table there is nothing to change, and spreading the undefined into the next view has
 * no effect.
 */
const change = ({ view }: Step, changes: (state: Snapshot) => Partial<Snapshot>): Change | undefined =>
  view.tableState ? { tableState: { ...view.tableState, ...changes(view.tableState) } } : undefined

const findOwn = (state: Snapshot | null) =>
  state?.players.find(({ seatNumber }) => seatNumber === state.mySeat)

/**
 * Compares objects, not text, so of two equal messages only the one meant is taken out. Without
 * one, an earlier unsaid stays as it is.
 */
const takeBack = ({ unheard }: TableView, unsaid?: OwnWords): Change =>
  unsaid ? { unheard: unheard.filter((words) => words !== unsaid), unsaid } : {}

/**
 * Turns a duration into a moment: 30 seconds asked at `now` end at now + 30_000.
 */
const ask = (
  { players, timeoutSeconds }: Pick<Heard<'bomb_pot_proposal'>, 'players' | 'timeoutSeconds'>,
  { now }: Step,
): Proposal => ({
  players,
  endsAt: now + timeoutSeconds * 1000,
})

/** With what a hand begins. */
const NOTHING_PLAYED = { ...NOTHING_SAID, result: null, lastAction: null }

/** What a message changes beside the table's state that it contains: `followTable` has taken that already. */
const HEARD: Handlers<Heard> = {
  table_state: () => ({}),
  // handBeganAt is what followTable measures a repeated start without an id against.
  hand_started: (_, { now }) => ({ ...NOTHING_PLAYED, handBeganAt: now }),
  // Delays of 1000 and 600 ms keep the timings in the view for 2100 ms.
  phase_change: ({ preDealDelay, dealDelay }, step) =>
    step.showFor(preDealDelay + dealDelay + 500, { phaseTimings: { preDealDelay, dealDelay } }),
  player_action({ playerId, actionType: action, amount, state }, step) {
    const lastAction = { playerId, action, amount }
    // Own moves are shown as lastAction but don't join those to be read out.
    const isOwn = playerId === findOwn(state)?.playerId
    const { unspokenMoves } = step.view
    return {
      ...step.showFor(ACTION_MS, { lastAction }),
      unspokenMoves: isOwn ? unspokenMoves : [...unspokenMoves, lastAction],
    }
  },
  turn_changed: () => ({}),
  all_in_showdown: () => ({}),
  run_it_twice_boards: ({ boards: [communityCards = [], secondBoard = []] }, step) =>
    change(step, () => ({ communityCards, secondBoard })),
  showdown: ({ data, shownMs }, step) => step.showFor(shownMs, { result: data }),
  hand_complete({ data }, step) {
    const { winners, reason, showdown, showdownPlayers } = data
    // Asks for the whole state 250 ms after a showdown.
    if (showdown) step.later(LOOK_AGAIN_MS, { type: 'ask', message: { type: 'get_state' } })
    // An end that tells nothing leaves a result that is already shown in place.
    if (!showdown && !winners.length && !showdownPlayers.length) return undefined
    // Wins are told as moves, the player's own among them.
    const wins = winners.map(({ playerId, amount }): Move => ({ playerId, action: 'win', amount }))
    return {
      ...step.showFor(reason ? FOLDED_MS : SHOWDOWN_MS, { result: data }),
      unspokenMoves: [...step.view.unspokenMoves, ...wins],
    }
  },
  left_table(_, step) {
    // A player who gave up his seat but stays on the page goes on watching.
    step.later(0, { type: 'ask', message: { type: 'get_state' } })
    // Without a table followTable also brings the clock up to date, though this message says
    // nothing of time.
    return { tableState: null }
  },
  player_eliminated: ({ playerId }, { view }) =>
    playerId === view.playerId ? { rebuyOffer: null } : undefined,
  chat({ type: _, ...said }, { view: { chatMessages, unheard, tableState }, now }) {
    // Ids keep rising even within one ms: if the last id is 1000 and now is 1000, the new one is
    // 1001.
    const id = Math.max(now, (chatMessages.at(-1)?.id ?? 0) + 1)
    const isOwn = said.playerId === findOwn(tableState)?.playerId
    // Own words are expected back in the order they were said, so the oldest one waiting is taken
    // off without comparing texts.
    return {
      chatMessages: [...chatMessages.slice(1 - MOST_CHAT), { ...said, id }],
      unheard: isOwn ? unheard.slice(1) : unheard,
    }
  },
  notice: ({ text }) => ({ notice: text }),
  error: ({ error, unsaid }, step) => ({
    ...step.showFor(ERROR_MS, { error }),
    ...takeBack(
      step.view,
      step.view.unheard.find(({ message }) => message === unsaid),
    ),
  }),
  // Settings are gathered here, newer values over older ones, and the blinds of the present hand
  // stay untouched.
  settings_updated: ({ settings }, { view }) => ({
    changedSettings: { ...view.changedSettings, ...settings },
  }),
  straddle_posted: ({ type: _, ...straddle }, step) => step.showFor(3000, { straddlePosted: straddle }),
  bomb_pot_proposal({ players, timeoutSeconds }, step) {
    // A proposal that names nobody is meant for everybody at the table.
    const all = step.view.tableState?.players.map(({ playerId }) => playerId) ?? []
    return { bombPotProposal: ask({ players: players.length ? players : all, timeoutSeconds }, step) }
  },
  bomb_pot_confirmed: () => ({ bombPotProposal: null, bombPotActive: null }),
  bomb_pot_declined: () => ({ bombPotProposal: null, bombPotActive: null }),
  bomb_pot_triggered: ({ type: _, ...bombPot }) => ({ bombPotActive: bombPot }),
  run_it_twice_proposal: (message, step) => ({ runItTwiceProposal: ask(message, step) }),
  run_it_twice_confirmed: () => ({ runItTwiceProposal: null }),
  run_it_twice_declined: () => ({ runItTwiceProposal: null }),
  rebuy_available: ({ playerId, timeoutSeconds }, { view, now }) =>
    playerId === view.playerId
      ? { rebuyOffer: { offeredMs: timeoutSeconds * 1000, endsAt: now + timeoutSeconds * 1000 } }
      : undefined,
  tournament_break({ type: _, ...pause }, { now }) {
    // Either unit may be missing: 300 seconds give 5 minutes, and 5 minutes give 300 seconds. Odd
    // seconds are dropped from the minutes, so 90 seconds count as 1.
    const durationSeconds = pause.durationSeconds || pause.durationMinutes * 60
    const durationMinutes = pause.durationMinutes || Math.floor(durationSeconds / 60)
    const told = { ...pause, durationSeconds, durationMinutes, timestamp: now }
    return { tournamentBreak: pause.event === 'break_ended' ? null : told }
  },
  // A message without a playerId is taken to mean this player.
  player_moved: ({ playerId, newTableId }, { view }) =>
    !playerId || playerId === view.playerId ? { movedTo: newTableId } : undefined,
}

const OWN: Handlers<OwnEvent> = {
  clear({ shown }, { view }) {
    const names = Object.keys(shown) as (keyof TableView)[]
    // A value goes only if it is still the one that was shown. A move shown at 1500 thus survives
    // the clear at 2000 that belongs to the move before it.
    const gone = names.filter((name) => view[name] === shown[name])
    return gone.length ? Object.fromEntries(gone.map((name) => [name, null])) : undefined
  },
  turn_over({ key }, { view, now, later }) {
    const { clock, tableState } = view
    // The timer may be out of date: another turn has begun, none is running, or the server has
    // opened the time bank already.
    if (!tableState || key !== clock.key || !clock.turn || clock.turn.isTimeBank) return undefined
    const left = clock.turn.endsAt - now - OVER_MS
    // The turn's end was moved meanwhile.
    if (left > 0) later(left, { type: 'turn_over', key })
    // Opening a time bank here replaces view.turn but not clock.turn. Once they differ, a second
    // timer for the same turn must not open it again.
    if (left > 0 || view.turn !== clock.turn) return undefined
    return tableState.currentPlayerSeat === tableState.mySeat
      ? { turn: openTimeBank(tableState, now) ?? view.turn }
      : undefined
  },
  ask: () => undefined,
  // Only keeps track of the words; followTable sends nothing for this event.
  say({ words }, { view, later }) {
    later(UNHEARD_MS, { type: 'give_up', words })
    return { unheard: [...view.unheard, words], unsaid: null }
  },
  // Words that were heard or refused are no longer in unheard, so the timer then does nothing.
  give_up: ({ words }, step) =>
    step.view.unheard.includes(words)
      ? { ...step.showFor(ERROR_MS, { error: 'Сообщение не дошло' }), ...takeBack(step.view, words) }
      : undefined,
}

/** Moves are read out together: before one's own turn, and when a street or the hand is over. */
function isTimeToTell(event: Heard, view: TableMemory): boolean {
  if (event.type === 'turn_changed') return event.currentPlayerSeat === view.tableState?.mySeat
  return ['phase_change', 'all_in_showdown', 'hand_complete'].includes(event.type)
}

/**
 * The type's name alone decides, so an own event must not share its name with a server message.
 * Object.hasOwn keeps inherited names such as toString from matching.
 */
const isOwn = (event: TableEvent): event is OwnEvent => Object.hasOwn(OWN, event.type)

/** The view after an event, what is to happen later, and what is to be sent. */
export function followTable(view: TableMemory, event: TableEvent, now: number): Followed {
  const later: Later[] = []
  const step: Step = {
    view,
    now,
    later: (afterMs, next) => later.push({ afterMs, event: next }),
    showFor(afterMs, shown) {
      later.push({ afterMs, event: { type: 'clear', shown } })
      return shown
    },
  }
  if (isOwn(event)) {
    const changes = OWN[event.type](event as never, step)
    // The key counts only while a turn is running; otherwise a question bound to a turn is
    // dropped.
    const turn = view.clock.turn && view.clock.key
    const isAsked = event.type === 'ask' && (!event.turn || event.turn === turn)
    // Without changes the same object is returned, so a caller can compare views by identity.
    return { view: changes ? { ...view, ...changes } : view, later, send: isAsked ? [event.message] : [] }
  }
  const isUnnamedStart = event.type === 'hand_started' && isUnnamed(event.state.handId)
  // The whole message is dropped, its state included, so cards dealt since the first start are
  // kept.
  if (isUnnamedStart && now - view.handBeganAt < SAID_AGAIN_MS) return { view, later, send: [] }
  // Its beginning may have been missed.
  const isNextHand = 'state' in event && event.state.handId && event.state.handId !== view.tableState?.handId
  // The order matters: a next hand first wipes what belonged to the old one, then comes the new
  // state, then what the message itself says. A move that is the first news of a hand therefore
  // stays in lastAction.
  const next = {
    ...view,
    ...(isNextHand && NOTHING_PLAYED),
    ...('state' in event && { tableState: event.state }),
    ...HEARD[event.type](event as never, step),
  }
  if (next.unspokenMoves.length && isTimeToTell(event, next)) {
    next.spokenMoves = { at: now, moves: next.unspokenMoves }
    next.unspokenMoves = []
  }
  // Messages that bring neither a state nor times leave the clock alone, so news about another
  // player doesn't restart the count.
  const tellsTime = 'state' in event || 'actionStartTime' in event || !next.tableState
  const clock = tellsTime ? followTurn(view.clock, next.tableState, now) : view.clock
  // view.turn is replaced only when the clock has a new turn object. A time bank opened by
  // turn_over thus survives a message after which the clock keeps its turn.
  if (clock.turn !== view.clock.turn) {
    next.turn = clock.turn
    if (clock.turn && !clock.turn.isTimeBank)
      step.later(clock.turn.endsAt - now - OVER_MS, { type: 'turn_over', key: clock.key })
  }
  // After a long silence a ping shows whether the player is thinking or the connection is dead.
  if (clock.turn && clock.key !== view.clock.key)
    step.later(QUIET_MS, { type: 'ask', message: { type: 'ping' }, turn: clock.key })
  // A server message is not answered directly; answers are scheduled as `ask` events, with a delay
  // of 0 if need be.
  return { view: { ...next, clock }, later, send: [] }
}

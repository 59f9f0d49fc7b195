import {
  type ClockLevel,
  type ClockRow,
  countsFrom,
  endsAt,
  hasNewLevel,
  isBreakCalled,
  isRunning,
  secondsLeft,
} from '../clock.ts'
import { clockAt, ZERO_STANDS_MS } from '../clock-at.ts'
import { UNREAD_LEVELS } from '../levels.ts'
import {
  type ClockAnswer,
  type ClockSetup,
  type ClockState,
  type ClockStep,
  type ClockWrite,
  isControllingTime,
} from './clock-state.ts'
import {
  addTime,
  pauseTournament,
  reset,
  setTime,
  start,
  stop,
  switchController,
  takeBreak,
  takeControlAsStored,
  toggle,
} from './controls.ts'
import { CONTROLLER_SILENCE_MS, followUntil, keptUntil } from './election.ts'
import { leaveLevel, receiveLevels, rememberLeftLevel, setLevel } from './level-moves.ts'
import { noteReplaced } from './messages.ts'
import { applyMirror } from './mirror.ts'
import { comeBack, receiveClaim, receiveRelease, receiveState } from './other-devices.ts'
import { keepTime } from './passing-time.ts'
import { noteLateChanges, receiveAnswer, receiveQueueSent, receiveRow } from './stored-clock.ts'

/**
 * Many devices show one clock: the director's laptop, his phone, the tablet at the bar. Each runs this engine, which
 * turns the state of the device's clock and an event into the next state, and into what the page has to do for it.
 *
 * Who decides:
 * - The record, the tournament's row in the backend, holds the clock for whoever opens a page or was away. It names
 *   the moment from which a level counts down, so nothing has to be written each second (`clock.ts`).
 * - Levels pass by themselves, on every device alike and also while nobody keeps the clock (`clock-at.ts`).
 * - One device controls the clock. It writes each new level to the record, announces it, and tells the others once a
 *   second what it shows; they follow (`passing-time.ts`). When it falls silent, another one takes over (`election.ts`,
 *   `other-devices.ts`). A device whose network blocks such messages reads the record, and sees there whether one keeps it.
 * - A person may tap on any device, which then controls the clock. The change shows there at once, reaches the others
 *   as a message and goes to the record (`controls.ts`, `level-moves.ts`, `changes.ts`, `outbox.ts`).
 * - A write names the clock on which it was made, and is refused when the record holds another one by then. Of two
 *   taps at the same moment the later one is written again; whoever was without a connection gives way to what has
 *   been stored meanwhile (`stored-clock.ts`).
 */

/** Two directors tap in the same second: the later tap was meant for what the clock showed before the earlier one. */
const REACTION_MS = 1000

interface ClockOpening {
  row: ClockRow
  levels: readonly ClockLevel[]
  /** The stored mirror; given only when the row comes from this device's store and not from the backend. */
  mirror?: string | null
  /** Changes wait on this device that the row has here, but not yet in the backend. */
  isQueued?: boolean
}

export function openClock(opening: ClockOpening, now: number, setup: ClockSetup): ClockState {
  const { row, levels, mirror = null, isQueued = false } = opening
  const { takesOverAfterMs, phoneTakesOverAfterMs } = setup.screen
  const shown = clockAt(applyMirror(row, mirror, now), levels, now - ZERO_STANDS_MS)
  return {
    shown,
    stored: row,
    levels,
    control: followUntil(now + (setup.device.isPhone ? phoneTakesOverAfterMs : takesOverAfterMs)),
    isTold: false,
    keptUntil: keptUntil(setup.device, now),
    currentTime: secondsLeft(shown, now),
    steppedAt: now,
    replaced: [],
    leftLevels: [],
    changedAt: { level: Number.NEGATIVE_INFINITY, isRunning: Number.NEGATIVE_INFINITY },
    warning: null,
    ownChanges: null,
    writing: null,
    lastWriteId: 0,
    queued: isQueued ? { row: shown, isByHand: true } : null,
    isTakingOver: false,
    awaitedMove: null,
  }
}

export type ClockEvent =
  /** Time has passed. */
  | { type: 'tick' }
  // A person taps.
  | { type: 'toggle' | 'start' | 'stop' | 'reset' | 'nextLevel' | 'prevLevel' | 'switchController' }
  | { type: 'pauseTournament' }
  | { type: 'addTime' | 'setTime' | 'break'; seconds: number }
  | { type: 'setLevel'; level: number }
  /** The page has started the tournament by another road, such as a card or the voice. */
  | { type: 'started' }
  // The tournament's channel has brought a message.
  | { type: 'stateHeard' | 'claimHeard' | 'releaseHeard'; payload: unknown }
  // The backend has answered or told of a change; null stands for what could not be read.
  | { type: 'row'; row: ClockRow | null }
  | { type: 'levels'; levels: readonly ClockLevel[] | null }
  | { type: 'answer'; write: ClockWrite; answer: ClockAnswer }
  /** The changes in the offline queue have been sent, and this is the row now. */
  | { type: 'queueSent'; row: ClockRow | null }
  /** A channel was joined, for the first time or again, or the backend is reached again: what happened before was not heard. */
  | { type: 'connected' }
  /** What other devices say is heard from now on, or no longer. */
  | { type: 'told'; isTold: boolean }
  /** The page is shown or has the focus again. */
  | { type: 'woke' }

type Handlers = {
  [Type in ClockEvent['type']]: (step: ClockStep, event: ClockEvent & { type: Type }) => void
}

const HANDLERS: Handlers = {
  tick: () => {},
  toggle,
  start,
  stop: (step) => stop(step),
  pauseTournament,
  reset,
  addTime: (step, { seconds }) => addTime(step, seconds),
  setTime: (step, { seconds }) => setTime(step, seconds),
  break: (step, { seconds }) => takeBreak(step, seconds),
  nextLevel: (step) => leaveLevel(step, 1),
  prevLevel: (step) => leaveLevel(step, -1),
  setLevel: (step, { level }) => setLevel(step, level),
  switchController,
  started: takeControlAsStored,
  stateHeard: (step, { payload }) => receiveState(step, payload),
  claimHeard: (step, { payload }) => receiveClaim(step, payload),
  releaseHeard: (step, { payload }) => receiveRelease(step, payload),
  row: (step, { row }) => receiveRow(step, row),
  levels: (step, { levels }) => receiveLevels(step, levels),
  answer: (step, { write, answer }) => receiveAnswer(step, write, answer),
  queueSent: (step, { row }) => receiveQueueSent(step, row),
  connected: comeBack,
  told: ({ clock }, { isTold }) => {
    clock.isTold = isTold
  },
  woke: (step) => {
    if (!isControllingTime(step.clock) && !step.clock.isTakingOver) comeBack(step)
  },
}

/** What these taps mean depends on what is shown: two directors who stop the clock together don't restart it. */
const MEANT_BY: Partial<Record<ClockEvent['type'], keyof ClockState['changedAt']>> = {
  toggle: 'isRunning',
  nextLevel: 'level',
  prevLevel: 'level',
}

/** What the step has changed, for taps that come too soon after it and for whoever takes a change of level back. */
function noteChanges(
  { shown: before, levels, changedAt }: ClockState,
  { clock, now }: ClockStep,
  isTap: boolean,
) {
  clock.replaced = noteReplaced(clock.replaced, before, clock.shown, now)
  // Before the structure is read nobody knows which level is played.
  const isNewLevel = levels !== UNREAD_LEVELS && hasNewLevel(before, clock.shown)
  if (isNewLevel) {
    const hasEnded = endsAt(before) <= (countsFrom(clock.shown) ?? now)
    const left = hasEnded ? 0 : (before.level_left ?? secondsLeft(before, now))
    clock.leftLevels = rememberLeftLevel(clock, before.current_level ?? 1, left, now)
  }
  if (isTap) return
  clock.changedAt = {
    level: isNewLevel || isBreakCalled(before) !== isBreakCalled(clock.shown) ? now : changedAt.level,
    isRunning: isRunning(before) === isRunning(clock.shown) ? changedAt.isRunning : now,
  }
}

/** One step of the clock: the state after an event, and what the page has to do for it, in this order. */
export function stepClock(state: ClockState, event: ClockEvent, now: number, setup: ClockSetup) {
  const step: ClockStep = { clock: { ...state, steppedAt: now }, effects: [], now, setup }
  noteLateChanges(step)
  // Timers stood still for so long that another device may have taken over.
  if (isControllingTime(state) && now - state.steppedAt > CONTROLLER_SILENCE_MS) comeBack(step)
  const handle = HANDLERS[event.type] as (step: ClockStep, event: ClockEvent) => void
  const meantBy = MEANT_BY[event.type]
  if (!meantBy || now - state.changedAt[meantBy] >= REACTION_MS) handle(step, event)
  keepTime(step)
  noteChanges(state, step, Boolean(meantBy))
  return { state: step.clock, effects: step.effects }
}

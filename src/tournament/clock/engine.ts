import { findDueWarning, rememberWarning } from './announcements.ts'
import {
  awaitFirstLevel,
  type BlindLevel,
  countsFrom,
  fullLength,
  isRunning,
  nextSecondAt,
  secondsLeft,
} from './clock.ts'
import { CONTROLLER_SILENCE_MS, followUntil } from './election.ts'
import {
  beginTakeOver,
  comeBack,
  receiveAnswer,
  receiveClaim,
  receiveLevels,
  receiveQueueSent,
  receiveRecord,
  receiveRelease,
  receiveState,
  type WriteOutcome,
} from './following.ts'
import { moveLevel, setLevel } from './level-moves.ts'
import { applyMirror } from './mirror.ts'
import {
  addTime,
  drive,
  reset,
  type StatusStep,
  setTime,
  start,
  stepStatus,
  stop,
  switchController,
  toggle,
} from './taps.ts'
import {
  broadcastTimerState,
  type ClockSetup,
  type ClockState,
  type ClockWrite,
  isAhead,
  isDriving,
  save,
  type TournamentClock,
  type Turn,
} from './turn.ts'

/** How often the record's `timer_remaining` is refreshed, in seconds left. */
const SAVE_EVERY = 30
/** Nobody reacts sooner: such a tap was meant for what the clock showed before. */
const REACTION_MS = 300
/** How long the clock shows 0 before the next level begins. */
const ZERO_MS = 300

interface ClockOpening {
  row: TournamentClock
  levels: readonly BlindLevel[]
  /** The stored mirror; given only when the row comes from this device's store and not from the backend. */
  mirror?: string | null
}

export function openClock(opening: ClockOpening, now: number, setup: ClockSetup): ClockState {
  const { row, levels, mirror = null } = opening
  const { defaultLength, takesOverAfterMs, phoneTakesOverAfterMs } = setup.screen
  const record = awaitFirstLevel(applyMirror(row, mirror, now), levels, defaultLength)
  return {
    record,
    stored: row,
    levels,
    control: followUntil(now + (setup.device.isPhone ? phoneTakesOverAfterMs : takesOverAfterMs)),
    currentTime: secondsLeft(record, now, defaultLength),
    steppedAt: now,
    turnedAt: { level: Number.NEGATIVE_INFINITY, isRunning: Number.NEGATIVE_INFINITY },
    warning: null,
    writing: null,
    lastWriteId: 0,
    retryAt: null,
    hasQueued: false,
    isTakingOver: false,
    move: null,
  }
}

export type ClockEvent =
  /** Time has passed. */
  | { type: 'tick' }
  // A person taps.
  | { type: 'toggle' | 'start' | 'stop' | 'reset' | 'nextLevel' | 'prevLevel' | 'switchController' }
  | { type: 'addTime' | 'setTime'; seconds: number }
  | { type: 'setLevel'; level: number }
  /** The tournament itself starts, pauses or resumes, its clock along with it. */
  | { type: 'stepStatus'; step: StatusStep }
  /** The page has started the tournament by another road, such as a card or the voice. */
  | { type: 'drive' }
  // The tournament's channel has brought a message.
  | { type: 'stateHeard' | 'claimHeard' | 'releaseHeard'; payload: unknown }
  // The backend has answered or told of a change; null stands for what could not be read.
  | { type: 'record'; row: TournamentClock | null }
  | { type: 'levels'; levels: readonly BlindLevel[] | null }
  | { type: 'written'; write: ClockWrite; outcome: WriteOutcome; row?: TournamentClock }
  | { type: 'queueSent' }
  /** A channel was joined, for the first time or again: what went over it before was not heard. */
  | { type: 'connected' }
  /** The page is shown or has the focus again. */
  | { type: 'woke' }

type Handlers = { [Type in ClockEvent['type']]: (turn: Turn, event: ClockEvent & { type: Type }) => void }

const HANDLERS: Handlers = {
  tick: () => {},
  toggle,
  start: (turn) => start(turn),
  stop: (turn) => stop(turn),
  reset,
  addTime: (turn, { seconds }) => addTime(turn, seconds),
  setTime: (turn, { seconds }) => setTime(turn, seconds),
  nextLevel: (turn) => moveLevel(turn, { by: 1, isAutomatic: false }),
  prevLevel: (turn) => moveLevel(turn, { by: -1, isAutomatic: false }),
  setLevel,
  stepStatus: (turn, { step }) => stepStatus(turn, step),
  switchController,
  drive,
  stateHeard: (turn, { payload }) => receiveState(turn, payload),
  claimHeard: (turn, { payload }) => receiveClaim(turn, payload),
  releaseHeard: (turn, { payload }) => receiveRelease(turn, payload),
  record: (turn, { row }) => receiveRecord(turn, row),
  levels: (turn, { levels }) => receiveLevels(turn, levels),
  written: (turn, { write, outcome, row }) => receiveAnswer(turn, write, outcome, row),
  queueSent: receiveQueueSent,
  connected: comeBack,
  woke: (turn) => {
    if (!isDriving(turn.clock) && !turn.clock.isTakingOver) comeBack(turn)
  },
}

/** What these taps mean depends on what is shown: two directors who stop the clock together don't restart it. */
const MEANT_BY: Partial<Record<ClockEvent['type'], keyof ClockState['turnedAt']>> = {
  toggle: 'isRunning',
  nextLevel: 'level',
  prevLevel: 'level',
}

function noteTurns({ record: before, turnedAt }: ClockState, { clock, now }: Turn) {
  const hasNewLevel = (before.current_level ?? 1) !== (clock.record.current_level ?? 1)
  clock.turnedAt = {
    level: hasNewLevel ? now : turnedAt.level,
    isRunning: isRunning(before) === isRunning(clock.record) ? turnedAt.isRunning : now,
  }
}

/** One step of the clock: the state after an event, and what the page has to do for it, in this order. */
export function step(state: ClockState, event: ClockEvent, now: number, setup: ClockSetup) {
  const turn: Turn = { clock: { ...state, steppedAt: now }, effects: [], now, setup }
  // Timers stood still for so long that another device may have taken over.
  if (isDriving(state) && now - state.steppedAt > CONTROLLER_SILENCE_MS) comeBack(turn)
  const handle = HANDLERS[event.type] as (turn: Turn, event: ClockEvent) => void
  const meantBy = MEANT_BY[event.type]
  if (!meantBy || now - state.turnedAt[meantBy] >= REACTION_MS) handle(turn, event)
  keepTime(turn)
  if (!meantBy) noteTurns(state, turn)
  return { state: turn.clock, effects: turn.effects }
}

function endsAt({ record }: ClockState, defaultLength: number) {
  return (countsFrom(record) ?? Number.POSITIVE_INFINITY) + fullLength(record, defaultLength) * 1000
}

function keepTime(turn: Turn) {
  const { clock, now, setup } = turn
  const { defaultLength } = setup.screen
  if (clock.retryAt !== null && now >= clock.retryAt && clock.control.isController) save(turn)
  if (!clock.control.isController && now >= clock.control.takesOverAt) beginTakeOver(turn)
  if (isDriving(clock) && !clock.move && now >= endsAt(clock, defaultLength) + ZERO_MS) {
    moveLevel(turn, { by: 1, isAutomatic: true })
  }
  const left = secondsLeft(clock.record, now, defaultLength)
  if (left !== clock.currentTime) showTime(turn, left)
}

function showTime(turn: Turn, left: number) {
  const { clock, effects, setup } = turn
  const before = clock.currentTime
  clock.currentTime = left
  if (!isRunning(clock.record)) return

  const { current_level } = clock.record
  clock.warning = rememberWarning(clock.warning, left)
  const due = findDueWarning(before, left, current_level, setup.warningMoments, clock.warning)
  if (due) {
    clock.warning = due
    effects.push({ type: 'announce', announcement: { kind: 'time warning', seconds: due.seconds } })
  }

  if (!clock.control.isController) return
  broadcastTimerState(turn, false)
  const isSaveDue = left > 0 && Math.ceil(left / SAVE_EVERY) < Math.ceil(before / SAVE_EVERY)
  if (isSaveDue && !isAhead(clock)) effects.push({ type: 'persistTimerRemaining', seconds: left })
}

/** When to step next at the latest; `Infinity` while nothing is due. One timer a page is enough. */
export function nextStepAt(state: ClockState, setup: ClockSetup): number {
  const { record, control, steppedAt, retryAt } = state
  const moments = [nextSecondAt(record, steppedAt)]
  moments.push(control.isController ? (retryAt ?? Number.POSITIVE_INFINITY) : control.takesOverAt)
  const nextLevelAt = endsAt(state, setup.screen.defaultLength) + ZERO_MS
  if (isDriving(state) && nextLevelAt > steppedAt) moments.push(nextLevelAt)
  return Math.min(...moments)
}

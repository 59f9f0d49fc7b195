/*
 * Carries out what a person taps on the clock: start, stop, reset, set time, switch controller.
 * Each function works on the turn it is given, changing its clock and queueing effects. Those that
 * change the time take control first, since a device that is not the controller broadcasts
 * nothing.
 */
import { isOver } from '../record/statuses.ts'
import {
  fullLength,
  isRunning,
  resetTimer,
  secondsLeft,
  setTimeLeft,
  startTimer,
  stopTimer,
} from './clock.ts'
import { stepDown, UNHEARD_CONTROLLER_MS } from './election.ts'
import { findLevel } from './levels.ts'
import { toRelease } from './messages.ts'
import { broadcastTimerState, type ChangeOptions, change, type Turn, takeControl } from './turn.ts'

/** The tournament's own buttons, which start or stop its clock along with it. */
const STATUS_STEPS = {
  start: { status: 'running', done: 'Турнир запущен!', failed: 'Не удалось запустить турнир' },
  pause: { status: 'paused', done: 'Турнир приостановлен', failed: 'Не удалось приостановить турнир' },
  resume: { status: 'running', done: 'Турнир возобновлён', failed: 'Не удалось возобновить турнир' },
} as const

/**
 * With one of these statuses, starting the clock leaves the tournament's status alone.
 */
const IN_PLAY = ['running', 'active']

export type StatusStep = keyof typeof STATUS_STEPS

/**
 * The status travels in the options, so the clock and the status are saved in one write. It also
 * keeps start from coming back here.
 */
export function stepStatus(turn: Turn, step: StatusStep) {
  const { status, done, failed } = STATUS_STEPS[step]
  const options: ChangeOptions = {
    status,
    done: { title: done },
    refused: { title: 'Ошибка', description: failed, isError: true },
  }
  if (step === 'pause') stop(turn, options)
  else start(turn, options)
}

export function start(turn: Turn, options: ChangeOptions = {}) {
  const { clock, effects, now, setup } = turn
  const { status } = clock.record
  if (isOver(status)) {
    effects.push({ type: 'notify', notice: { title: 'Турнир уже завершён', isError: true } })
    return
  }
  // With its clock the tournament begins, or its pause ends.
  if (!options.status && !IN_PLAY.includes(status)) {
    // A paused tournament is resumed, one with any other status begins. The call returns to start
    // with a status set, which skips this branch.
    stepStatus(turn, status === 'paused' ? 'resume' : 'start')
    return
  }
  takeControl(turn)
  const timer = startTimer(clock.record, now, setup.screen.defaultLength)
  const payload = { timer_remaining: timer.timer_remaining, status: 'running' }
  change(turn, timer, { offline: { action: 'timer_resume', payload }, ...options })
}

/**
 * Without a status in the options only the clock stops, and the tournament keeps the status it
 * has.
 */
export function stop(turn: Turn, options: ChangeOptions = {}) {
  const { record } = turn.clock
  const timer = stopTimer(record, turn.now, turn.setup.screen.defaultLength)
  const payload = { timer_remaining: timer.timer_remaining, status: options.status ?? record.status }
  takeControl(turn)
  change(turn, timer, { offline: { action: 'timer_pause', payload }, ...options })
}

export const toggle = (turn: Turn) => (isRunning(turn.clock.record) ? stop(turn) : start(turn))

export function reset(turn: Turn) {
  const { record, levels } = turn.clock
  // The structure's length comes first; a missing row or a duration of 0 falls back to the length
  // taken from the record.
  const length = findLevel(levels, record.current_level)?.duration
  takeControl(turn)
  change(turn, resetTimer(length || fullLength(record, turn.setup.screen.defaultLength)))
}

export function setTime(turn: Turn, seconds: number) {
  takeControl(turn)
  const { record } = turn.clock
  // Taking 60 seconds off when 30 are left gives -30, which becomes 0.
  change(turn, setTimeLeft(record, Math.max(0, seconds), turn.now, turn.setup.screen.defaultLength))
}

export const addTime = (turn: Turn, seconds: number) =>
  setTime(turn, secondsLeft(turn.clock.record, turn.now, turn.setup.screen.defaultLength) + seconds)

/** The page has started the tournament by another road, such as a card or the voice: it drives the clock too. */
export function drive(turn: Turn) {
  // Control is claimed at once, but the clock is not changed here: the record is asked for first.
  takeControl(turn)
  turn.effects.push({ type: 'readRecord' })
}

export function switchController(turn: Turn) {
  const { clock, effects, now, setup } = turn
  if (!clock.control.isController) {
    drive(turn)
    return
  }
  // The last state has to go out before stepping down, because afterwards this device is no
  // controller and the broadcast would be dropped.
  broadcastTimerState(turn, true)
  if (setup.screen.switchReleases) effects.push({ type: 'release', message: toRelease(setup.device, now) })
  clock.control = { ...stepDown(clock.control, now + UNHEARD_CONTROLLER_MS), controllerInfo: null }
}

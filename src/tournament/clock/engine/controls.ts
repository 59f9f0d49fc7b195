/*
 * Turns what a person does at the clock into changes of the step at hand. Starts, pauses, breaks
 * and time settings go to `changeByHand` as functions of a clock, not as finished values, so that
 * the same tap can be made again on a row that somebody else has stored meanwhile. Switching
 * control works on the step directly: it adds effects and replaces `clock.control`.
 */
import { isOver, isUnderWay } from '../../record/statuses.ts'
import {
  callBreak,
  fullLength,
  isBreakCalled,
  isRunning,
  resetTimer,
  secondsLeft,
  setTimeLeft,
  startTimer,
  stopTimer,
} from '../clock.ts'
import { findLevel, isInBreak } from '../levels.ts'
import { broadcastTimerState, type ChangeOptions, changeByHand, takeControl } from './changes.ts'
import type { ClockStep } from './clock-state.ts'
import { stepDown, UNHEARD_CONTROLLER_MS } from './election.ts'
import { toRelease } from './messages.ts'

const statusChange = (
  status: ChangeOptions['status'],
  done: string,
  refused: string,
  isStart?: boolean,
): ChangeOptions => ({
  status,
  done: { title: done, isStart },
  refused: { title: 'Ошибка', description: refused, isError: true },
})

const startTournament = (step: ClockStep) =>
  startClock(step, statusChange('running', 'Турнир запущен!', 'Не удалось запустить турнир', true))

const resumeTournament = (step: ClockStep) =>
  startClock(step, statusChange('running', 'Турнир возобновлён', 'Не удалось возобновить турнир'))

/** With its clock the tournament begins, or its pause ends. */
export function start(step: ClockStep) {
  const { status } = step.clock.shown
  if (isUnderWay(status)) startClock(step)
  else if (status === 'paused') resumeTournament(step)
  else startTournament(step)
}

/**
 * The caller's options are spread last and win over the default title.
 */
function startClock(step: ClockStep, options: ChangeOptions = {}) {
  const { clock, effects } = step
  // Nothing is changed or written here, since a clock started by mistake must not bring back a
  // tournament that is over.
  if (isOver(clock.shown.status)) {
    effects.push({ type: 'notify', notice: { title: 'Турнир уже завершён', isError: true } })
    return
  }
  changeByHand(step, startTimer, { title: 'Старт часов', ...options })
}

/** The clock alone: a short stop is no pause of the tournament. */
export const stop = (step: ClockStep, options: ChangeOptions = {}) =>
  changeByHand(step, stopTimer, { title: 'Пауза часов', ...options })

export const pauseTournament = (step: ClockStep) =>
  stop(step, statusChange('paused', 'Турнир приостановлен', 'Не удалось приостановить турнир'))

export const toggle = (step: ClockStep) => (isRunning(step.clock.shown) ? stop(step) : start(step))

export function reset(step: ClockStep) {
  const { levels } = step.clock
  // The level is looked up by the clock passed in, which may be another than the shown one. `||`
  // lets a duration of 0 fall back to the clock's own length, as a missing level does.
  changeByHand(step, (clock) => ({
    ...resetTimer(findLevel(levels, clock.current_level)?.duration || fullLength(clock)),
    level_left: null,
  }))
}

/** In the middle of a level, whose time goes on afterwards; a break of the structure takes so long instead. */
export function takeBreak(step: ClockStep, seconds: number) {
  const { levels, shown } = step.clock
  if (!isBreakCalled(shown) && isInBreak(levels, shown)) setTime(step, seconds)
  else changeByHand(step, (clock, now) => callBreak(clock, seconds, now), { title: 'Перерыв' })
}

export const setTime = (step: ClockStep, seconds: number) =>
  changeByHand(step, (clock, now) => setTimeLeft(clock, Math.max(0, seconds), now))

/**
 * Counts from the clock it is given: with 30 seconds left, -60 gives 0, not -30.
 */
export const addTime = (step: ClockStep, seconds: number) =>
  changeByHand(step, (clock, now) => setTimeLeft(clock, Math.max(0, secondsLeft(clock, now) + seconds), now))

/** This device controls the clock as it stands in the stored row. */
export function takeControlAsStored(step: ClockStep) {
  takeControl(step)
  step.effects.push({ type: 'readRow' })
}

export function switchController(step: ClockStep) {
  const { clock, effects, now, setup } = step
  if (!clock.control.isController) {
    takeControlAsStored(step)
    return
  }
  // The others get the time once more before control is given up. This device then waits 8 seconds
  // for a successor before it may take over again.
  broadcastTimerState(step, true)
  if (setup.screen.switchReleases) effects.push({ type: 'release', message: toRelease(setup.device, now) })
  clock.control = { ...stepDown(clock.control, now + UNHEARD_CONTROLLER_MS), controllerInfo: null }
}

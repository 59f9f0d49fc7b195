import { isOver, isUnderWay } from '../../record/statuses.ts'
import {
  fullLength,
  isRunning,
  resetTimer,
  secondsLeft,
  setTimeLeft,
  startTimer,
  stopTimer,
} from '../clock.ts'
import { findLevel } from '../levels.ts'
import { broadcastTimerState, type ChangeOptions, changeByHand, takeControl } from './changes.ts'
import type { ClockStep } from './clock-state.ts'
import { stepDown, UNHEARD_CONTROLLER_MS } from './election.ts'
import { toRelease } from './messages.ts'

const statusChange = (status: ChangeOptions['status'], done: string, refused: string): ChangeOptions => ({
  status,
  done: { title: done },
  refused: { title: 'Ошибка', description: refused, isError: true },
})

const startTournament = (step: ClockStep) =>
  startClock(step, statusChange('running', 'Турнир запущен!', 'Не удалось запустить турнир'))

const resumeTournament = (step: ClockStep) =>
  startClock(step, statusChange('running', 'Турнир возобновлён', 'Не удалось возобновить турнир'))

/** With its clock the tournament begins, or its pause ends. */
export function start(step: ClockStep) {
  const { status } = step.clock.shown
  if (isUnderWay(status)) startClock(step)
  else if (status === 'paused') resumeTournament(step)
  else startTournament(step)
}

function startClock(step: ClockStep, options: ChangeOptions = {}) {
  const { clock, effects, now } = step
  if (isOver(clock.shown.status)) {
    effects.push({ type: 'notify', notice: { title: 'Турнир уже завершён', isError: true } })
    return
  }
  const timer = startTimer(clock.shown, now)
  changeByHand(step, timer, { title: 'Старт часов', ...options })
}

/** The clock alone: a short stop is no pause of the tournament. */
export function stop(step: ClockStep, options: ChangeOptions = {}) {
  const timer = stopTimer(step.clock.shown, step.now)
  changeByHand(step, timer, { title: 'Пауза часов', ...options })
}

export const pauseTournament = (step: ClockStep) =>
  stop(step, statusChange('paused', 'Турнир приостановлен', 'Не удалось приостановить турнир'))

export const toggle = (step: ClockStep) => (isRunning(step.clock.shown) ? stop(step) : start(step))

export function reset(step: ClockStep) {
  const { shown, levels } = step.clock
  const length = findLevel(levels, shown.current_level)?.duration
  changeByHand(step, resetTimer(length || fullLength(shown)))
}

export const setTime = (step: ClockStep, seconds: number) =>
  changeByHand(step, setTimeLeft(step.clock.shown, Math.max(0, seconds), step.now))

export const addTime = (step: ClockStep, seconds: number) =>
  setTime(step, secondsLeft(step.clock.shown, step.now) + seconds)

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
  broadcastTimerState(step, true)
  if (setup.screen.switchReleases) effects.push({ type: 'release', message: toRelease(setup.device, now) })
  clock.control = { ...stepDown(clock.control, now + UNHEARD_CONTROLLER_MS), controllerInfo: null }
}

/*
 * Moves the clock on as time passes and works out when that must happen next. `keepTime` settles
 * control first, then the level, then the seconds, since each builds on the one before;
 * `nextStepAt` reads the state this leaves behind.
 */
import { findDueWarning, rememberWarning } from '../announcements.ts'
import { endsAt, isRunning, nextSecondAt, secondsLeft } from '../clock.ts'
import { isInBreak } from '../levels.ts'
import { broadcastTimerState } from './changes.ts'
import {
  type ClockState,
  type ClockStep,
  isAhead,
  isControllingTime,
  takesOverAt,
  ZERO_MS,
} from './clock-state.ts'
import { followUntil } from './election.ts'
import { passLevels } from './level-moves.ts'
import { beginTakeOver } from './other-devices.ts'
import { retry } from './stored-clock.ts'

/** How often the record's `timer_remaining` is refreshed, in seconds left. */
const SAVE_EVERY = 30

/**
 * With nothing to retry this is `Infinity`, which no `now` reaches and `Math.min` passes over.
 */
const retryAt = ({ ownChanges }: ClockState) => ownChanges?.retryAt ?? Number.POSITIVE_INFINITY

/** What happens by itself as time passes; most of it is the controlling device's to do. */
export function keepTime(step: ClockStep) {
  const { clock, now } = step
  if (clock.control.isForTap && !isAhead(clock)) clock.control = followUntil(now)
  if (clock.control.isController && now >= retryAt(clock)) retry(step)
  if (!clock.control.isController && now >= takesOverAt(clock)) beginTakeOver(step)
  // Before the seconds are read, so that they belong to the level reached.
  passLevels(step)
  const left = secondsLeft(clock.shown, now)
  if (left !== clock.currentTime) showTime(step, left)
}

function showTime(step: ClockStep, left: number) {
  const { clock, effects, setup } = step
  const before = clock.currentTime
  clock.currentTime = left
  if (!isRunning(clock.shown)) return

  const { current_level } = clock.shown
  clock.warning = rememberWarning(clock.warning, left)
  const due = findDueWarning(before, left, current_level, setup.warningMoments, clock.warning)
  if (due) {
    clock.warning = due
    const isBreak = isInBreak(clock.levels, clock.shown)
    const announcement = { kind: 'time warning', seconds: due.seconds, ...(isBreak && { isBreak }) } as const
    effects.push({ type: 'announce', announcement })
  }

  // Warnings above are for followers too; telling and saving are not.
  if (!clock.control.isController) return
  broadcastTimerState(step, false)
  // Due when a multiple of 30 is reached or jumped over: from 61 to 60 the quotients fall from 3
  // to 2. A longer new level raises them, so nothing is saved.
  const isSaveDue = left > 0 && Math.ceil(left / SAVE_EVERY) < Math.ceil(before / SAVE_EVERY)
  if (isSaveDue && !isAhead(clock)) effects.push({ type: 'persistTimerRemaining', seconds: left })
}

/** When to step next at the latest; `Infinity` while nothing is due. One timer a page is enough. */
export function nextStepAt(state: ClockState): number {
  const { shown, control, steppedAt } = state
  const moments = [nextSecondAt(shown, steppedAt)]
  moments.push(control.isController ? retryAt(state) : takesOverAt(state))
  const nextLevelAt = endsAt(shown) + ZERO_MS
  // A level end that the last step already reached is left out, or the wait would be over at once,
  // again and again.
  if (isControllingTime(state) && nextLevelAt > steppedAt) moments.push(nextLevelAt)
  return Math.min(...moments)
}

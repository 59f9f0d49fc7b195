import { type ClockRow, isSameClock } from '../clock.ts'
import type { Notice } from '../screens.ts'
import { broadcastTimerState, retryLater, save, stopIfPaused } from './changes.ts'
import { asShown, type ClockAnswer, type ClockStep, type ClockWrite, isUntouched } from './clock-state.ts'
import { keptUntil, stepDown, UNHEARD_CONTROLLER_MS } from './election.ts'
import { toRelease } from './messages.ts'
import { beginTakeOver, comeBack, finishTakeOver } from './other-devices.ts'

/** A person's change that is still not stored after this long may no longer fit. */
const LATE_MS = 15_000

const NOT_SENT: Notice = {
  title: 'Нет связи: в зале этого не видно',
  description: 'Пока связь не вернётся, часы на этом устройстве идут отдельно',
  isError: true,
}

const OVERTAKEN: Notice = {
  title: 'Часы взяты с другого устройства',
  description: 'Их изменили, пока здесь не было связи',
  isError: true,
}

export function noteLateChanges({ clock, now }: ClockStep) {
  const { ownChanges } = clock
  if (ownChanges?.tappedAt && now - ownChanges.tappedAt > LATE_MS)
    clock.ownChanges = { ...ownChanges, isLate: true }
}

/** Tries again to store what did not get through; for late changes it only looks whether the backend is back. */
export function retry(step: ClockStep) {
  const { clock, effects } = step
  if (!clock.ownChanges?.isLate) {
    save(step)
    return
  }
  retryLater(step)
  effects.push({ type: 'readRow' })
}

/**
 * The stored row, read or heard of; null when it could not be read. While a write is on its way nobody can
 * tell whether a row came before or after it, so the row waits for the answer.
 */
export function receiveRow(step: ClockStep, row: ClockRow | null) {
  const { clock } = step
  if (row && clock.writing) {
    clock.writing = { ...clock.writing, heard: row }
    return
  }
  const newer = row ? Date.parse(row.updated_at) - Date.parse(clock.stored.updated_at) : -1
  const isNews = row && newer >= 0
  if (newer > 0) clock.keptUntil = keptUntil(step.setup.device, step.now)
  if (isNews && !clock.queued) {
    // What failed to reach the row is still to be written, unless somebody else has changed it since.
    const isAwaited = clock.ownChanges && !clock.ownChanges.isLate && isUntouched(step, row, clock.stored)
    if (isAwaited) clock.stored = row
    else adopt(step, row)
  }
  if (clock.isTakingOver) finishTakeOver(step)
}

/** The stored clock counts on this device too, also over own changes that did not reach the row before it. */
function adopt(step: ClockStep, row: ClockRow) {
  const { clock, effects, now } = step
  const { shown: before, ownChanges } = clock
  if (ownChanges?.tappedAt && !isUntouched(step, row, before))
    effects.push({ type: 'notify', notice: OVERTAKEN })
  if (ownChanges?.isLate) clock.control = stepDown(clock.control, now + UNHEARD_CONTROLLER_MS)
  clock.ownChanges = null
  clock.stored = row
  clock.shown = asShown(step, row)
  if (stopIfPaused(step) || isSameClock(before, clock.shown)) return
  if (clock.control.isController) broadcastTimerState(step, true)
  else if (Number.isFinite(clock.control.takesOverAt)) {
    clock.control = stepDown(clock.control, now + UNHEARD_CONTROLLER_MS)
  }
}

/** How a write ended. */
export function receiveAnswer(step: ClockStep, write: ClockWrite, answer: ClockAnswer) {
  const { clock, effects, now } = step
  if (answer.outcome === 'refused') {
    takeBack(step, { ...write.refused, description: answer.reason ?? write.refused.description })
    return
  }
  const isKept = answer.outcome === 'done' || answer.outcome === 'queued'
  if (write.done && isKept) effects.push({ type: 'notify', notice: write.done })
  if (answer.outcome === 'queued') {
    const wasByHand = clock.queued?.isByHand ?? false
    if (write.isByHand && !wasByHand) effects.push({ type: 'notify', notice: NOT_SENT })
    clock.queued = { row: leadsTo(write), isByHand: write.isByHand || wasByHand }
  }
  if (clock.writing?.id === write.id) settle(step, write, answer)
  // The storage works: what was changed since has not waited for it longer than until now.
  else if (isKept && clock.ownChanges?.tappedAt) {
    const taps = clock.ownChanges.taps.filter(({ writeId }) => writeId > write.id)
    clock.ownChanges = { ...clock.ownChanges, tappedAt: now, taps }
  }
}

/** Each write holds all of the clock, so the answer to the latest one settles what becomes of all changes. */
function settle(step: ClockStep, write: ClockWrite, answer: ClockAnswer) {
  const { clock } = step
  const heard = clock.writing?.heard
  clock.writing = null
  if (answer.outcome === 'queued') clock.ownChanges = null
  else if (answer.outcome === 'failed') keepForLater(step)
  else if (answer.outcome === 'done') confirm(step, answer.row)
  else if (answer.outcome === 'outdated') {
    // The record may hold this very change, when only the answer to an earlier try was lost.
    if (isUntouched(step, answer.row, leadsTo(write))) confirm(step, answer.row)
    else meetOtherChange(step, write, answer.row)
  }
  if (heard) receiveRow(step, heard)
}

const leadsTo = ({ seen, fields }: ClockWrite): ClockRow => ({ ...seen, ...fields })

/** The record holds the changes of this device, which may have kept to itself until now. */
function confirm(step: ClockStep, row: ClockRow) {
  const { clock } = step
  const wasLate = clock.ownChanges?.isLate
  clock.ownChanges = null
  if (wasLate) beginTakeOver(step)
  receiveRow(step, row)
}

function keepForLater(step: ClockStep) {
  const { clock, effects } = step
  if (!clock.ownChanges || !clock.control.isController) {
    clock.ownChanges = null
    effects.push({ type: 'readRow' })
    return
  }
  const { tappedAt, isDelayed } = clock.ownChanges
  if (tappedAt !== null && !isDelayed) effects.push({ type: 'notify', notice: NOT_SENT })
  retryLater(step)
}

/**
 * Somebody else has changed the clock, which this device may not have heard of. What was tapped here is done to his clock,
 * and nothing else: who stops the clock doesn't set its time. What could not be written for a while gives way.
 */
function meetOtherChange(step: ClockStep, { title, done, refused }: ClockWrite, row: ClockRow) {
  const { clock, now } = step
  const { ownChanges } = clock
  if (!ownChanges?.tappedAt || ownChanges.isDelayed) {
    adopt(step, row)
    return
  }
  clock.stored = row
  clock.shown = asShown(step, { ...row, status: ownChanges.status ?? row.status })
  for (const { tap } of ownChanges.taps) clock.shown = { ...clock.shown, ...tap(clock.shown, now) }
  broadcastTimerState(step, true)
  save(step, { title, done, refused })
  const taps = ownChanges.taps.map(({ tap }) => ({ writeId: clock.lastWriteId, tap }))
  clock.ownChanges = { ...ownChanges, ...clock.ownChanges, taps }
}

/** The stored clock counts again, here and on the others. Without the right to change it, somebody else controls it. */
function takeBack(step: ClockStep, notice: Notice) {
  const { clock, effects, now, setup } = step
  effects.push({ type: 'notify', notice })
  Object.assign(clock, { isTakingOver: false, ownChanges: null, writing: null })
  clock.shown = asShown(step, clock.stored)
  broadcastTimerState(step, true)
  if (clock.control.isController) {
    effects.push({ type: 'release', message: toRelease(setup.device, now) })
    clock.control = { ...stepDown(clock.control, Number.POSITIVE_INFINITY), controllerInfo: null }
  }
  effects.push({ type: 'readRow' })
}

/**
 * The offline queue is through: its changes are stored, unless somebody else's stood in their way. The row
 * was read afterwards; whatever is heard of earlier ones is old.
 */
export function receiveQueueSent(step: ClockStep, row: ClockRow | null) {
  const { clock } = step
  if (!clock.queued) return
  clock.stored = { ...clock.queued.row, updated_at: (row ?? clock.stored).updated_at }
  clock.queued = null
  if (row) receiveRow(step, row)
  comeBack(step)
}

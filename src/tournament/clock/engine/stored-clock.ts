import {
  awaitFirstLevel,
  type ClockLevel,
  type ClockRow,
  editLevel,
  isRunning,
  isSameClock,
} from '../clock.ts'
import { findLevel } from '../levels.ts'
import type { Notice } from '../screens.ts'
import { broadcastTimerState, change, halt, save } from './changes.ts'
import { type ClockAnswer, type ClockStep, type ClockWrite, isControllingTime } from './clock-state.ts'
import { stepDown, UNHEARD_CONTROLLER_MS } from './election.ts'
import { changeLevel } from './level-moves.ts'
import { toRelease } from './messages.ts'
import { beginTakeOver, comeBack, finishTakeOver, isHalted, RETRY_MS } from './other-devices.ts'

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
  const tappedAt = clock.ownChanges?.tappedAt ?? Number.POSITIVE_INFINITY
  clock.isLate ||= now - tappedAt > LATE_MS
}

/** Tries again to store what did not get through; for late changes it only looks whether the backend is back. */
export function retry(step: ClockStep) {
  const { clock, effects, now } = step
  if (!clock.isLate) {
    save(step)
    return
  }
  clock.retryAt = now + RETRY_MS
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
  const isNews = row && Date.parse(row.updated_at) >= Date.parse(clock.stored.updated_at)
  if (isNews && !clock.queued) {
    // What failed to reach the row is still to be written, unless somebody else has changed it since.
    const isAwaited = clock.ownChanges && !clock.isLate && isSameClock(row, clock.stored)
    if (isAwaited) clock.stored = row
    else adopt(step, row)
  }
  if (clock.isTakingOver) finishTakeOver(step)
}

/** The stored clock counts on this device too, also over own changes that did not reach the row before it. */
function adopt(step: ClockStep, row: ClockRow) {
  const { clock, effects, now, setup } = step
  const before = clock.shown
  const isOvertaken = Boolean(clock.ownChanges?.tappedAt) && !isSameClock(before, row)
  if (isOvertaken) effects.push({ type: 'notify', notice: OVERTAKEN })
  if (clock.isLate) clock.control = stepDown(clock.control, now + UNHEARD_CONTROLLER_MS)
  Object.assign(clock, { ownChanges: null, isLate: false, retryAt: null, stored: row })
  clock.shown = awaitFirstLevel(row, clock.levels, setup.screen.defaultLength)
  if (isControllingTime(clock) && isHalted(row.status)) halt(step)
  else if (isSameClock(before, clock.shown)) return
  else if (clock.control.isController) broadcastTimerState(step, true)
  else if (Number.isFinite(clock.control.takesOverAt)) {
    clock.control = stepDown(clock.control, now + UNHEARD_CONTROLLER_MS)
  }
}

/** How a write ended. */
export function receiveAnswer(step: ClockStep, write: ClockWrite, answer: ClockAnswer) {
  const { clock, effects, now } = step
  if (answer.outcome === 'refused') {
    takeBack(step, write)
    return
  }
  const isKept = answer.outcome === 'done' || answer.outcome === 'queued'
  if (write.done && isKept) effects.push({ type: 'notify', notice: write.done })
  const leadsTo = { ...write.seen, ...write.fields }
  if (answer.outcome === 'queued') {
    if (!clock.queued) effects.push({ type: 'notify', notice: NOT_SENT })
    clock.queued = leadsTo
  }
  if (clock.writing?.id !== write.id) {
    const { ownChanges } = clock
    if (isKept && ownChanges?.tappedAt) clock.ownChanges = { ...ownChanges, tappedAt: now }
    return
  }

  const { heard } = clock.writing
  clock.writing = null
  if (answer.outcome === 'queued') clock.ownChanges = null
  else if (answer.outcome === 'failed') keepForLater(step)
  else if (answer.outcome === 'done' || isSameClock(answer.row, leadsTo)) {
    clock.ownChanges = null
    if (clock.isLate) beginTakeOver(step)
    clock.isLate = false
    receiveRow(step, answer.row)
  } else meetOtherChange(step, write, answer.row)
  if (heard) receiveRow(step, heard)
}

function keepForLater({ clock, effects, now }: ClockStep) {
  if (!clock.ownChanges) {
    effects.push({ type: 'readRow' })
    return
  }
  const { tappedAt, isDelayed } = clock.ownChanges
  if (tappedAt !== null && !isDelayed) effects.push({ type: 'notify', notice: NOT_SENT })
  clock.ownChanges = { ...clock.ownChanges, isDelayed: true }
  clock.retryAt = now + RETRY_MS
}

/** Of two people who tap at the same moment the later one counts; everything else gives way to what is stored. */
function meetOtherChange(step: ClockStep, { title, done, refused }: ClockWrite, row: ClockRow) {
  const { clock } = step
  const { ownChanges } = clock
  if (!ownChanges?.tappedAt || ownChanges.isDelayed) {
    adopt(step, row)
    return
  }
  clock.stored = row
  clock.shown = { ...clock.shown, status: ownChanges.status ?? row.status }
  save(step, { title, done, refused })
}

/** The stored clock counts again, here and on the others. Without the right to change it, somebody else controls it. */
function takeBack(step: ClockStep, { refused }: ClockWrite) {
  const { clock, effects, now, setup } = step
  effects.push({ type: 'notify', notice: refused })
  Object.assign(clock, {
    isTakingOver: false,
    ownChanges: null,
    isLate: false,
    writing: null,
    retryAt: null,
  })
  clock.shown = awaitFirstLevel(clock.stored, clock.levels, setup.screen.defaultLength)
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
  clock.stored = { ...clock.queued, updated_at: (row ?? clock.stored).updated_at }
  clock.queued = null
  if (row) receiveRow(step, row)
  comeBack(step)
}

const LEVEL_FIELDS = ['small_blind', 'big_blind', 'duration', 'is_break'] as const

const saysTheSame = (a: ClockLevel, b: ClockLevel | undefined) =>
  LEVEL_FIELDS.every((field) => a[field] === b?.[field])

/** The structure was read, after a change or for a level that the list lacked; null when it could not be. */
export function receiveLevels(step: ClockStep, levels: readonly ClockLevel[] | null) {
  const { clock, now, setup } = step
  const { defaultLength } = setup.screen
  const number = clock.shown.current_level
  const before = findLevel(clock.levels, number)
  const added = (levels ?? clock.levels).length - clock.levels.length
  clock.levels = levels ?? clock.levels
  clock.shown = awaitFirstLevel(clock.shown, clock.levels, defaultLength)

  const after = findLevel(clock.levels, clock.shown.current_level)
  // A level that others before it have moved has its new number from the backend, with the record.
  const hasMoved =
    before && added !== 0 && saysTheSame(before, findLevel(clock.levels, (number ?? 1) + added))
  const isEdited = before && after && !hasMoved && !saysTheSame(before, after)
  // A running clock is its controller's to change; any device may correct one that stands.
  if (isEdited && (clock.control.isController || !isRunning(clock.shown))) {
    change(step, editLevel(clock.shown, after, now, defaultLength))
  }
  if (clock.move) changeLevel(step, clock.move, true)
}

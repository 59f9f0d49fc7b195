import { isOver } from '../../record/statuses.ts'
import { type ClockColumns, type ClockRow, clockColumnsOf, stopTimer } from '../clock.ts'
import type { Notice } from '../screens.ts'
import { type ClockStep, type ClockWrite, isApart, isControllingTime, type Tap } from './clock-state.ts'
import { claimControl } from './election.ts'
import { toBroadcast } from './messages.ts'

const RETRY_MS = 5000

const CHANGE_REFUSED: Notice = {
  title: 'Ошибка',
  description: 'Часы не изменены: недостаточно прав',
  isError: true,
}

export function broadcastTimerState({ clock, effects, now }: ClockStep, isUrgent: boolean) {
  if (!clock.control.isController || isApart(clock)) return
  const state = toBroadcast(clock.shown, now)
  effects.push({ type: 'broadcast', state, isUrgent })
}

function tellClaim({ clock, effects }: ClockStep) {
  const { claim } = clock.control
  if (claim && !isApart(clock)) effects.push({ type: 'claim', message: claim })
}

/** Tells the others who controls the clock, and what it says. */
export function assertControl(step: ClockStep) {
  tellClaim(step)
  broadcastTimerState(step, true)
}

export type ChangeOptions = Partial<Pick<ClockWrite, 'title' | 'done' | 'refused'>> & {
  status?: ClockRow['status']
  /** A person made it; else the clock has moved on by itself. */
  isByHand?: boolean
}

const NO_CHANGES = { tappedAt: null, taps: [], isDelayed: false, retryAt: null, isLate: false }

/** Writes all of the clock, so that the row is whole whatever failed to reach it before. */
export function save({ clock, effects, now }: ClockStep, options: ChangeOptions = {}) {
  const { status = clock.ownChanges?.status, isByHand = false, ...about } = options
  const own = clock.ownChanges ?? NO_CHANGES
  const tappedAt = own.tappedAt ?? (isByHand ? now : null)
  clock.ownChanges = {
    ...own,
    tappedAt,
    status,
    retryAt: own.isLate ? own.retryAt : null,
  }
  if (own.isLate) return
  const id = clock.lastWriteId + 1
  const seen = clock.writing?.leadsTo ?? clock.queued?.row ?? clock.stored
  const fields = { ...clockColumnsOf(clock.shown), ...(status && { status }) }
  clock.lastWriteId = id
  clock.writing = { id, leadsTo: { ...seen, ...fields }, heard: clock.writing?.heard ?? null }
  effects.push({
    type: 'write',
    write: {
      id,
      fields,
      seen,
      isByHand: tappedAt !== null,
      title: 'Часы',
      refused: CHANGE_REFUSED,
      ...about,
    },
  })
}

/** What did not get through is tried again after a while. */
export function retryLater({ clock, now }: ClockStep) {
  if (clock.ownChanges) clock.ownChanges = { ...clock.ownChanges, isDelayed: true, retryAt: now + RETRY_MS }
}

/** The clock changes: here at once, on the other devices by broadcast, in the record by a write. */
export function change(step: ClockStep, changes: Partial<ClockColumns>, options: ChangeOptions = {}) {
  const { clock } = step
  clock.shown = { ...clock.shown, ...changes, status: options.status ?? clock.shown.status }
  broadcastTimerState(step, true)
  save(step, options)
}

/** A person has chosen this device: it controls the clock from now on. */
export function takeControl(step: ClockStep) {
  const { clock, now, setup } = step
  clock.control = claimControl(clock.control, setup.device, now)
  clock.isTakingOver = false
  tellClaim(step)
}

export function changeByHand(step: ClockStep, tap: Tap, options: ChangeOptions = {}) {
  const { clock, now } = step
  const { isController, isForTap } = clock.control
  takeControl(step)
  clock.control.isForTap = !clock.isTold && (!isController || isForTap)
  change(step, tap(clock.shown, now), { ...options, isByHand: true })
  const { ownChanges, lastWriteId: writeId } = clock
  if (ownChanges) clock.ownChanges = { ...ownChanges, taps: [...ownChanges.taps, { writeId, tap }] }
}

/**
 * The clock of a tournament that is paused or over must stand, whatever its columns say: the controlling device stops
 * it. Gives whether it had to.
 */
export function stopIfPaused(step: ClockStep): boolean {
  const { clock, now } = step
  const { status } = clock.shown
  if (!isControllingTime(clock) || !(status === 'paused' || isOver(status))) return false
  change(step, stopTimer(clock.shown, now))
  return true
}

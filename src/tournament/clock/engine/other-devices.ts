import { isFinished } from '../../record/statuses.ts'
import { isRunning } from '../clock.ts'
import { assertControl, halt } from './changes.ts'
import { type ClockState, type ClockStep, isAhead, isApart, isControllingTime } from './clock-state.ts'
import { hearClaim, hearController, hearRelease, stepDown, takeOver } from './election.ts'
import { fromBroadcast, parseControlMessage, parseTimerState } from './messages.ts'

export const RETRY_MS = 5000
/** Nobody speaks for a clock that stands. Its row's changes are heard, but one may get lost. */
const STANDING_CHECK_MS = 5 * 60_000

/** Such a tournament's clock must stand, whatever its columns say. */
export const isHalted = (status: string) => status === 'paused' || isFinished(status)

/** From here on another clock counts, also over what this device could not store. */
function follow(clock: ClockState) {
  clock.isTakingOver = false
  clock.ownChanges = null
  clock.retryAt = null
}

/** Another device tells its clock. Two that both control it compare their claims. */
export function receiveState(step: ClockStep, payload: unknown) {
  const { clock, now } = step
  const state = parseTimerState(payload, now)
  if (!state || isApart(clock)) return
  if (clock.control.isController) {
    assertControl(step)
    return
  }
  // Back with changes of its own, it waits for the others' claims instead of their clock.
  if (clock.isTakingOver && isAhead(clock)) return
  follow(clock)
  clock.control = hearController(clock.control, now)
  clock.shown = { ...clock.shown, ...fromBroadcast(state, clock.shown) }
}

export function receiveClaim(step: ClockStep, payload: unknown) {
  const { clock, now } = step
  const claim = parseControlMessage(payload, now)
  const own = clock.control.claim
  const isEcho = claim?.deviceId === own?.deviceId && claim?.claimedAt === own?.claimedAt
  if (!claim || isApart(clock) || (isEcho && clock.control.isController)) return
  clock.control = hearClaim(clock.control, claim, now)
  if (clock.control.isController) assertControl(step)
  else follow(clock)
}

export function receiveRelease({ clock, now }: ClockStep, payload: unknown) {
  const release = parseControlMessage(payload, now)
  if (release) clock.control = hearRelease(clock.control, release, now)
}

/** Nobody speaks for the clock. It may have been stopped unheard, so the stored row is looked at first. */
export function beginTakeOver({ clock, effects }: ClockStep) {
  clock.isTakingOver = true
  clock.control = stepDown(clock.control, Number.POSITIVE_INFINITY)
  effects.push({ type: 'readRow' })
}

export function finishTakeOver(step: ClockStep) {
  const { clock, now, setup } = step
  clock.isTakingOver = false
  if (!isRunning(clock.shown) && !isAhead(clock)) {
    clock.control = stepDown(clock.control, now + STANDING_CHECK_MS)
    return
  }
  clock.control = takeOver(clock.control, setup.device, now)
  assertControl(step)
  if (isControllingTime(clock) && isHalted(clock.shown.status)) halt(step)
}

/** The page slept or was cut off: others may have acted, and may not have heard what was done here. */
export function comeBack(step: ClockStep) {
  const { clock, effects, now } = step
  if (clock.writing) {
    // Nobody knows what became of it.
    clock.writing = null
    clock.retryAt = now + RETRY_MS
    if (clock.ownChanges) clock.ownChanges = { ...clock.ownChanges, isDelayed: true }
  }
  const hasSomethingToSay = isRunning(clock.shown) || isAhead(clock)
  if (clock.control.isController && hasSomethingToSay && !isApart(clock)) beginTakeOver(step)
  else effects.push({ type: 'readRow' })
}

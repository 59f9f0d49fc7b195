import { isRunning } from '../clock.ts'
import { assertControl, stopIfPaused } from './changes.ts'
import { type ClockState, type ClockStep, isAhead, isApart } from './clock-state.ts'
import { hearClaim, hearController, hearRelease, stepDown, takeOver } from './election.ts'
import { fromBroadcast, isReplaced, parseControlMessage, parseTimerState } from './messages.ts'

/**
 * Nobody sends a clock that stands, so its silence means nothing. The row is still looked at now and then, in case a
 * message about its change was lost.
 */
const STANDING_CHECK_MS = 5 * 60_000

/**
 * Another device's clock counts from here on, also over what this device could not store. What is on its way there was tapped at the
 * same moment: both count.
 */
function follow(clock: ClockState) {
  clock.isTakingOver = false
  if (!clock.writing) clock.ownChanges = null
}

/**
 * The controlling device tells its clock. If this device is a controller too, it answers with its claim, and whichever
 * of the two claims is the earlier gives way.
 */
export function receiveState(step: ClockStep, payload: unknown) {
  const { clock, now } = step
  const state = parseTimerState(payload, now)
  if (!state || isApart(clock)) return
  if (clock.control.isController) {
    assertControl(step)
    return
  }
  // This device was away and has changes of its own: only a later claim overrides them.
  if (clock.isTakingOver && isAhead(clock)) return
  if (isReplaced(state, clock.replaced, now)) return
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
  // What was tapped here after an earlier claim stands.
  else if (clock.control.claim === claim) follow(clock)
}

export function receiveRelease({ clock, now }: ClockStep, payload: unknown) {
  const release = parseControlMessage(payload, now)
  if (release) clock.control = hearRelease(clock.control, release, now)
}

/** No controller is heard any more. The clock may have been stopped without this device hearing of it: the row tells. */
export function beginTakeOver({ clock, effects }: ClockStep) {
  clock.isTakingOver = true
  clock.control = stepDown(clock.control, Number.POSITIVE_INFINITY)
  effects.push({ type: 'readRow' })
}

export function finishTakeOver(step: ClockStep) {
  const { clock, effects, now, setup } = step
  clock.isTakingOver = false
  if (!isRunning(clock.shown) && !isAhead(clock)) {
    clock.control = stepDown(clock.control, now + STANDING_CHECK_MS)
    return
  }
  const isKept = !clock.isTold && now < clock.keptUntil
  if (isKept && !isAhead(clock)) {
    clock.control = stepDown(clock.control, now)
    return
  }
  clock.control = { ...takeOver(clock.control, setup.device, now), isForTap: isKept }
  assertControl(step)
  if (!stopIfPaused(step) && !clock.isTold)
    effects.push({ type: 'persistTimerRemaining', seconds: clock.currentTime })
}

/** The page slept or was cut off: others may have acted, and may not have heard what was done here. */
export function comeBack(step: ClockStep) {
  const { clock, effects } = step
  const hasSomethingToSay = isRunning(clock.shown) || isAhead(clock)
  if (clock.control.isController && hasSomethingToSay && !isApart(clock)) beginTakeOver(step)
  else effects.push({ type: 'readRow' })
}

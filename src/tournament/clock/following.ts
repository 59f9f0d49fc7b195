import { isFinished } from '../record/statuses.ts'
import { awaitFirstLevel, type BlindLevel, countsFrom, editLevel, isRunning, stopTimer } from './clock.ts'
import {
  hearClaim,
  hearController,
  hearRelease,
  stepDown,
  takeOver,
  UNHEARD_CONTROLLER_MS,
} from './election.ts'
import { moveLevel } from './level-moves.ts'
import { findLevel } from './levels.ts'
import { fromBroadcast, parseControlMessage, parseTimerState, toRelease } from './messages.ts'
import {
  assertControl,
  broadcastTimerState,
  type ClockWrite,
  change,
  isAhead,
  isDriving,
  save,
  type TournamentClock,
  type Turn,
} from './turn.ts'

const RETRY_MS = 5000
/** Nobody speaks for a clock that stands, so a follower compares it with the record now and then. */
const STANDING_CHECK_MS = 30_000

export type WriteOutcome = 'done' | 'queued' | 'refused' | 'failed'

/** Such a tournament's clock must stand, whatever its columns say. */
const isHalted = (status: string) => status === 'paused' || isFinished(status)

const halt = (turn: Turn) =>
  change(turn, stopTimer(turn.clock.record, turn.now, turn.setup.screen.defaultLength))

const isSameClock = (a: TournamentClock, b: TournamentClock) =>
  a.status === b.status &&
  a.current_level === b.current_level &&
  countsFrom(a) === countsFrom(b) &&
  a.timer_duration === b.timer_duration &&
  (isRunning(a) || a.timer_remaining === b.timer_remaining)

/** From here on another clock counts, also over what this device could not store. */
const FOLLOWING = { isTakingOver: false, hasQueued: false, retryAt: null }

/** Another device tells its clock. Two that both drive it compare their claims. */
export function receiveState(turn: Turn, payload: unknown) {
  const { clock, now } = turn
  const state = parseTimerState(payload, now)
  if (!state) return
  if (clock.control.isController) {
    assertControl(turn)
    return
  }
  // Back with changes of its own, it waits for the others' claims instead of their clock.
  if (clock.isTakingOver && isAhead(clock)) return
  Object.assign(clock, FOLLOWING)
  clock.control = hearController(clock.control, now)
  clock.record = { ...clock.record, ...fromBroadcast(state, clock.record) }
}

export function receiveClaim(turn: Turn, payload: unknown) {
  const { clock, now } = turn
  const claim = parseControlMessage(payload, now)
  const own = clock.control.claim
  const isEcho = claim?.deviceId === own?.deviceId && claim?.claimedAt === own?.claimedAt
  if (!claim || (isEcho && clock.control.isController)) return
  clock.control = hearClaim(clock.control, claim, now)
  if (clock.control.isController) assertControl(turn)
  else Object.assign(clock, FOLLOWING)
}

export function receiveRelease({ clock, now }: Turn, payload: unknown) {
  const release = parseControlMessage(payload, now)
  if (release) clock.control = hearRelease(clock.control, release, now)
}

/**
 * The stored row, read or heard of; null when it could not be read. While a write is on its way nobody can
 * tell whether a row came before or after it, so the row waits for the answer.
 */
export function receiveRecord(turn: Turn, row: TournamentClock | null) {
  const { clock } = turn
  if (row && clock.writing) {
    clock.writing = { ...clock.writing, heard: row }
    return
  }
  const isNews = row && Date.parse(row.updated_at) >= Date.parse(clock.stored.updated_at)
  if (isNews && !clock.hasQueued) {
    // What failed to reach the row is still to be written, unless somebody else has changed it since.
    if (clock.retryAt !== null && isSameClock(row, clock.stored)) clock.stored = row
    else adopt(turn, row)
  }
  if (clock.isTakingOver) finishTakeOver(turn)
}

function adopt(turn: Turn, row: TournamentClock) {
  const { clock, now, setup } = turn
  const before = clock.record
  clock.retryAt = null
  clock.stored = row
  clock.record = awaitFirstLevel(row, clock.levels, setup.screen.defaultLength)
  if (isDriving(clock) && isHalted(row.status)) halt(turn)
  else if (isSameClock(before, clock.record)) return
  else if (clock.control.isController) broadcastTimerState(turn, true)
  else if (Number.isFinite(clock.control.takesOverAt)) {
    clock.control = stepDown(clock.control, now + UNHEARD_CONTROLLER_MS)
  }
}

/** Nobody speaks for the clock. It may have been stopped unheard, so the stored row is looked at first. */
export function beginTakeOver({ clock, effects }: Turn) {
  clock.isTakingOver = true
  clock.control = stepDown(clock.control, Number.POSITIVE_INFINITY)
  effects.push({ type: 'readRecord' })
}

function finishTakeOver(turn: Turn) {
  const { clock, now, setup } = turn
  clock.isTakingOver = false
  if (!isRunning(clock.record) && !isAhead(clock)) {
    clock.control = stepDown(clock.control, now + STANDING_CHECK_MS)
    return
  }
  clock.control = takeOver(clock.control, setup.device, now)
  assertControl(turn)
  if (isDriving(clock) && isHalted(clock.record.status)) halt(turn)
}

/** The page slept or was cut off: others may have acted, and may not have heard what was done here. */
export function comeBack(turn: Turn) {
  const { clock, effects, now } = turn
  if (clock.writing) {
    // Nobody knows what became of it.
    clock.writing = null
    clock.retryAt = now + RETRY_MS
  }
  const hasSomethingToSay = isRunning(clock.record) || isAhead(clock)
  if (clock.control.isController && hasSomethingToSay) beginTakeOver(turn)
  else effects.push({ type: 'readRecord' })
}

/** How a write ended; when it is done, with the row as it is stored now. */
export function receiveAnswer(turn: Turn, write: ClockWrite, outcome: WriteOutcome, row?: TournamentClock) {
  const { clock, effects, now } = turn
  const isStatusChange = write.fields.status !== undefined
  if (outcome === 'refused' || (outcome === 'failed' && isStatusChange)) {
    takeBack(turn, write, outcome === 'refused')
    return
  }
  if (write.done && outcome !== 'failed') effects.push({ type: 'notify', notice: write.done })
  if (outcome === 'queued') clock.hasQueued = clock.control.isController
  if (clock.writing?.id !== write.id) return

  const { heard } = clock.writing
  clock.writing = null
  if (outcome === 'failed' && clock.control.isController) clock.retryAt = now + RETRY_MS
  if (row) receiveRecord(turn, row)
  if (heard) receiveRecord(turn, heard)
}

/** The stored clock counts again, here and on the others. Without the right to change it, somebody else drives. */
function takeBack(turn: Turn, { refused }: ClockWrite, hasNoRight: boolean) {
  const { clock, effects, now, setup } = turn
  effects.push({ type: 'notify', notice: refused })
  Object.assign(clock, FOLLOWING, { writing: null })
  clock.record = awaitFirstLevel(clock.stored, clock.levels, setup.screen.defaultLength)
  broadcastTimerState(turn, true)
  if (hasNoRight && clock.control.isController) {
    effects.push({ type: 'release', message: toRelease(setup.device, now) })
    clock.control = { ...stepDown(clock.control, Number.POSITIVE_INFINITY), controllerInfo: null }
  }
  effects.push({ type: 'readRecord' })
}

/** The offline queue is through. Its changes were replayed one by one; the row gets the clock they led to. */
export function receiveQueueSent(turn: Turn) {
  const { clock } = turn
  if (clock.hasQueued) save(turn)
  clock.hasQueued = false
}

const LEVEL_FIELDS = ['small_blind', 'big_blind', 'duration', 'is_break'] as const

/** The structure was read, after a change or for a level that the list lacked; null when it could not be. */
export function receiveLevels(turn: Turn, levels: readonly BlindLevel[] | null) {
  const { clock, now, setup } = turn
  const { defaultLength } = setup.screen
  const before = findLevel(clock.levels, clock.record.current_level)
  clock.levels = levels ?? clock.levels
  clock.record = awaitFirstLevel(clock.record, clock.levels, defaultLength)

  const after = findLevel(clock.levels, clock.record.current_level)
  const isEdited = before && after && LEVEL_FIELDS.some((field) => before[field] !== after[field])
  // A running clock is its controller's to change; any device may correct one that stands.
  if (isEdited && (clock.control.isController || !isRunning(clock.record))) {
    change(turn, editLevel(clock.record, after, now, defaultLength))
  }
  if (clock.move) moveLevel(turn, clock.move, true)
}

import {
  type ClockLevel,
  type ClockRow,
  clockColumnsOf,
  hasNewLevel,
  nextSecondAt,
  secondsLeft,
} from '../clock.ts'
import { clockAt, ZERO_STANDS_MS } from '../clock-at.ts'
import type { ClockAnswer, ClockWrite } from '../engine/clock-state.ts'
import {
  fromBroadcast,
  isReplaced,
  noteReplaced,
  parseTimerState,
  type Replaced,
} from '../engine/messages.ts'

/**
 * The clock of a screen in the hall. It takes what it hears last, a broadcast or a change of the stored row,
 * and goes on from there. It never controls the clock; only when no controller has spoken for a while and the
 * record has fallen behind does it offer the level that is played now.
 */
interface ExternalClock {
  shown: ClockRow
  /** The backend's row as last heard of. */
  stored: ClockRow
  levels: readonly ClockLevel[]
  currentTime: number
  /** The screen announces a new level. */
  levelTransition: boolean
  levelChangedAt: number
  /** When a controller last spoke. */
  heardAt: number
  /** What is shown came by broadcast. */
  isBroadcast: boolean
  replaced: Replaced
  /** The level last offered to the record: each is offered once. */
  offered: number | null
}

/** The level that is played, to be stored only if the row is still the one that this screen saw. */
type LevelAdvance = Pick<ClockWrite, 'fields' | 'seen'>

export type ExternalClockEvent =
  | { type: 'tick' }
  /** The row was read or has changed. */
  | { type: 'row'; row: ClockRow }
  | { type: 'levels'; levels: readonly ClockLevel[] }
  | { type: 'stateHeard'; payload: unknown }
  | { type: 'answer'; answer: ClockAnswer }

export type ExternalClockEffect = { type: 'advance'; advance: LevelAdvance } | { type: 'readRow' }

/** A broadcast is believed for this long; then the record is looked at. */
const BROADCAST_COUNTS_MS = 10_000
const CONTROLLER_ABSENT_MS = 7000
const TRANSITION_MS = 4500

const asShown = (row: ClockRow, levels: readonly ClockLevel[], now: number) =>
  clockAt(row, levels, now - ZERO_STANDS_MS)

export const openExternalClock = (
  row: ClockRow,
  levels: readonly ClockLevel[],
  now: number,
): ExternalClock => {
  const shown = asShown(row, levels, now)
  return {
    shown,
    stored: row,
    levels,
    currentTime: secondsLeft(shown, now),
    levelTransition: false,
    levelChangedAt: Number.NEGATIVE_INFINITY,
    heardAt: Number.NEGATIVE_INFINITY,
    isBroadcast: false,
    replaced: [],
    offered: null,
  }
}

const showRow = (row: ClockRow) => ({ shown: row, stored: row, isBroadcast: false })

/** What an event says about the clock. */
function hear(clock: ExternalClock, event: ExternalClockEvent, now: number): Partial<ExternalClock> {
  switch (event.type) {
    case 'tick':
      return {}
    case 'row':
      return showRow(event.row)
    case 'levels':
      // Until the clock first runs, it is the structure that says how long the first level is.
      return { levels: event.levels, ...(!clock.isBroadcast && showRow(clock.stored)) }
    case 'stateHeard': {
      const state = parseTimerState(event.payload, now)
      if (!state || isReplaced(state, clock.replaced, now)) return {}
      return {
        shown: { ...clock.shown, ...fromBroadcast(state, clock.shown) },
        heardAt: now,
        isBroadcast: true,
      }
    }
    case 'answer':
      // Most of these screens are signed in as nobody: without the right to write they go on alone.
      return 'row' in event.answer ? showRow(event.answer.row) : {}
  }
}

export function stepExternalClock(before: ExternalClock, event: ExternalClockEvent, now: number) {
  const clock = { ...before, ...hear(before, event, now) }
  const effects: ExternalClockEffect[] = []
  clock.shown = asShown(clock.shown, clock.levels, now)
  clock.replaced = noteReplaced(before.replaced, before.shown, clock.shown, now)

  if (clock.isBroadcast && now - clock.heardAt >= BROADCAST_COUNTS_MS) {
    clock.isBroadcast = false
    effects.push({ type: 'readRow' })
  }
  if (hasNewLevel(before.shown, clock.shown)) clock.levelChangedAt = now
  clock.levelTransition = now - clock.levelChangedAt < TRANSITION_MS
  clock.currentTime = secondsLeft(clock.shown, now)

  const { shown, stored, heardAt, offered } = clock
  if (!hasNewLevel(stored, shown)) clock.offered = null
  else if (now - heardAt >= CONTROLLER_ABSENT_MS && offered !== shown.current_level) {
    clock.offered = shown.current_level
    effects.push({ type: 'advance', advance: { fields: clockColumnsOf(shown), seen: stored } })
  }
  return { clock, effects }
}

/** When to step next at the latest. */
export function nextExternalStepAt(clock: ExternalClock, now: number): number {
  const moments = [nextSecondAt(clock.shown, now)]
  if (clock.levelTransition) moments.push(clock.levelChangedAt + TRANSITION_MS)
  if (clock.isBroadcast) moments.push(clock.heardAt + BROADCAST_COUNTS_MS)
  return Math.min(...moments)
}

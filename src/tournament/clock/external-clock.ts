import {
  awaitFirstLevel,
  type BlindLevel,
  type ClockRecord,
  countsFrom,
  enterLevel,
  isRunning,
  nextSecondAt,
  secondsLeft,
} from './clock.ts'
import { findLevel } from './levels.ts'
import { fromBroadcast, parseTimerState } from './messages.ts'

/**
 * The clock of a screen in the hall. It takes what it hears last, a broadcast or a change of the stored row,
 * and counts down from there. It never drives the clock; only when a level has ended and no controller has
 * spoken for a while does it offer the next level to the record.
 */
interface ExternalClock {
  /** Null until the tournament was read. */
  shown: ClockRecord | null
  /** The backend's row as last heard of. */
  stored: ClockRecord | null
  levels: readonly BlindLevel[]
  currentTime: number
  /** The screen announces a new level. */
  levelTransition: boolean
  levelChangedAt: number
  /** When a controller last spoke. */
  heardAt: number
  /** What is shown came by broadcast. */
  isBroadcast: boolean
  /** Since when the clock has stood at 0 while running. */
  zeroSince: number | null
  hasAdvanced: boolean
}

/** The next level, to be written only if the row still says what this screen saw. */
export interface LevelAdvance {
  fields: ClockRecord
  expected: Pick<ClockRecord, 'current_level' | 'level_started_at'>
}

export type ExternalClockEvent =
  | { type: 'tick' }
  /** The row was read or has changed. */
  | { type: 'record'; row: ClockRecord }
  | { type: 'levels'; levels: readonly BlindLevel[] }
  | { type: 'stateHeard'; payload: unknown }
  /** With the row as it is stored after the attempt; null when the backend was out of reach. */
  | { type: 'advanced'; advance: LevelAdvance; row: ClockRecord | null }

export type ExternalClockEffect = { type: 'advance'; advance: LevelAdvance } | { type: 'readRecord' }

export const DEFAULT_LENGTH = 900
/** A broadcast is believed for this long; then the record is looked at. */
const BROADCAST_COUNTS_MS = 10_000
const CONTROLLER_ABSENT_MS = 7000
const ZERO_STANDS_MS = 3000
const TRANSITION_MS = 4500

export const EXTERNAL_CLOCK: ExternalClock = {
  shown: null,
  stored: null,
  levels: [],
  currentTime: 0,
  levelTransition: false,
  levelChangedAt: Number.NEGATIVE_INFINITY,
  heardAt: Number.NEGATIVE_INFINITY,
  isBroadcast: false,
  zeroSince: null,
  hasAdvanced: false,
}

const showRow = (row: ClockRecord) => ({ shown: row, stored: row, isBroadcast: false })

/** What an event says about the clock. */
function hear(clock: ExternalClock, event: ExternalClockEvent, now: number): Partial<ExternalClock> {
  switch (event.type) {
    case 'tick':
      return {}
    case 'record':
      return showRow(event.row)
    case 'levels':
      return { levels: event.levels }
    case 'stateHeard': {
      const state = parseTimerState(event.payload, now)
      if (!state || !clock.shown) return {}
      return { shown: fromBroadcast(state, clock.shown), heardAt: now, isBroadcast: true }
    }
    case 'advanced': {
      const { row, advance } = event
      const { expected, fields } = advance
      const isAsSeen =
        row?.current_level === expected.current_level && countsFrom(row) === countsFrom(expected)
      // Without the right to write, or without a connection, the screen goes on alone.
      return row && !isAsSeen ? showRow(row) : { shown: fields }
    }
  }
}

export function stepExternalClock(before: ExternalClock, event: ExternalClockEvent, now: number) {
  const clock = { ...before, ...hear(before, event, now) }
  const effects: ExternalClockEffect[] = []
  if (!clock.shown) return { clock, effects }
  clock.shown = awaitFirstLevel(clock.shown, clock.levels, DEFAULT_LENGTH)

  if (clock.isBroadcast && now - clock.heardAt >= BROADCAST_COUNTS_MS) {
    clock.isBroadcast = false
    effects.push({ type: 'readRecord' })
  }
  if (before.shown && (before.shown.current_level ?? 1) !== (clock.shown.current_level ?? 1)) {
    clock.levelChangedAt = now
  }
  clock.levelTransition = now - clock.levelChangedAt < TRANSITION_MS
  clock.currentTime = secondsLeft(clock.shown, now, DEFAULT_LENGTH)

  const isAtZero = clock.currentTime === 0 && isRunning(clock.shown)
  clock.zeroSince = isAtZero ? (clock.zeroSince ?? now) : null
  clock.hasAdvanced = isAtZero && clock.hasAdvanced
  const advance = offerNextLevel(clock, now)
  if (advance) {
    clock.hasAdvanced = true
    effects.push({ type: 'advance', advance })
  }
  return { clock, effects }
}

function offerNextLevel(clock: ExternalClock, now: number): LevelAdvance | null {
  const { shown, stored, levels, zeroSince, heardAt, hasAdvanced } = clock
  if (!shown || !stored || zeroSince === null || hasAdvanced) return null
  if (now - zeroSince < ZERO_STANDS_MS || now - heardAt < CONTROLLER_ABSENT_MS) return null
  const next = findLevel(levels, (shown.current_level ?? 1) + 1)
  const { current_level, level_started_at } = stored
  return next
    ? { fields: enterLevel(next, true, now, DEFAULT_LENGTH), expected: { current_level, level_started_at } }
    : null
}

/** When to step next at the latest. */
export function nextExternalStepAt(clock: ExternalClock, now: number): number {
  if (!clock.shown) return Number.POSITIVE_INFINITY
  const moments = [nextSecondAt(clock.shown, now)]
  if (clock.levelTransition) moments.push(clock.levelChangedAt + TRANSITION_MS)
  if (clock.isBroadcast) moments.push(clock.heardAt + BROADCAST_COUNTS_MS)
  return Math.min(...moments)
}

import {
  awaitFirstLevel,
  type ClockLevel,
  type ClockRow,
  enterLevel,
  hasNewLevel,
  isRunning,
  nextSecondAt,
  secondsLeft,
} from '../clock.ts'
import type { ClockAnswer, ClockWrite } from '../engine/clock-state.ts'
import { fromBroadcast, parseTimerState } from '../engine/messages.ts'
import { findLevel } from '../levels.ts'

/**
 * The clock of a screen in the hall. It takes what it hears last, a broadcast or a change of the stored row,
 * and counts down from there. It never controls the clock; only when a level has ended and no controller has
 * spoken for a while does it offer the next level to the record.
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
  /** Since when the clock has stood at 0 while running. */
  zeroSince: number | null
  hasAdvanced: boolean
}

/** The next level, to be stored only if the row is still the one that this screen saw. */
type LevelAdvance = Pick<ClockWrite, 'fields' | 'seen'>

export type ExternalClockEvent =
  | { type: 'tick' }
  /** The row was read or has changed. */
  | { type: 'row'; row: ClockRow }
  | { type: 'levels'; levels: readonly ClockLevel[] }
  | { type: 'stateHeard'; payload: unknown }
  | { type: 'answer'; advance: LevelAdvance; answer: ClockAnswer }

export type ExternalClockEffect = { type: 'advance'; advance: LevelAdvance } | { type: 'readRow' }

export const DEFAULT_LENGTH = 900
/** A broadcast is believed for this long; then the record is looked at. */
const BROADCAST_COUNTS_MS = 10_000
const CONTROLLER_ABSENT_MS = 7000
const ZERO_STANDS_MS = 3000
const TRANSITION_MS = 4500

export const openExternalClock = (
  row: ClockRow,
  levels: readonly ClockLevel[],
  now: number,
): ExternalClock => {
  const shown = awaitFirstLevel(row, levels, DEFAULT_LENGTH)
  return {
    shown,
    stored: row,
    levels,
    currentTime: secondsLeft(shown, now, DEFAULT_LENGTH),
    levelTransition: false,
    levelChangedAt: Number.NEGATIVE_INFINITY,
    heardAt: Number.NEGATIVE_INFINITY,
    isBroadcast: false,
    zeroSince: null,
    hasAdvanced: false,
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
      return { levels: event.levels }
    case 'stateHeard': {
      const state = parseTimerState(event.payload, now)
      if (!state) return {}
      return {
        shown: { ...clock.shown, ...fromBroadcast(state, clock.shown) },
        heardAt: now,
        isBroadcast: true,
      }
    }
    case 'answer': {
      const { answer, advance } = event
      if ('row' in answer) return showRow(answer.row)
      // Most of these screens are signed in as nobody: without the right to write they go on alone.
      return { shown: { ...clock.shown, ...advance.fields } }
    }
  }
}

export function stepExternalClock(before: ExternalClock, event: ExternalClockEvent, now: number) {
  const clock = { ...before, ...hear(before, event, now) }
  const effects: ExternalClockEffect[] = []
  clock.shown = awaitFirstLevel(clock.shown, clock.levels, DEFAULT_LENGTH)

  if (clock.isBroadcast && now - clock.heardAt >= BROADCAST_COUNTS_MS) {
    clock.isBroadcast = false
    effects.push({ type: 'readRow' })
  }
  if (hasNewLevel(before.shown, clock.shown)) clock.levelChangedAt = now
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
  if (zeroSince === null || hasAdvanced) return null
  if (now - zeroSince < ZERO_STANDS_MS || now - heardAt < CONTROLLER_ABSENT_MS) return null
  const next = findLevel(levels, (shown.current_level ?? 1) + 1)
  return next ? { fields: enterLevel(next, true, now, DEFAULT_LENGTH), seen: stored } : null
}

/** When to step next at the latest. */
export function nextExternalStepAt(clock: ExternalClock, now: number): number {
  const moments = [nextSecondAt(clock.shown, now)]
  if (clock.levelTransition) moments.push(clock.levelChangedAt + TRANSITION_MS)
  if (clock.isBroadcast) moments.push(clock.heardAt + BROADCAST_COUNTS_MS)
  return Math.min(...moments)
}

import {
  type ClockColumns,
  type ClockLevel,
  type ClockRow,
  endCalledBreak,
  endsAt,
  enterLevel,
  fullLength,
  isBreakCalled,
  isRunning,
  isSameClock,
  resetTimer,
  startTimer,
} from './clock.ts'
import { findLevel, levelLength, UNREAD_LEVELS } from './levels.ts'

type Levels = readonly ClockLevel[]

/**
 * How long the clock stands at 0 on a screen that doesn't control it. So long its controller has to say what comes next;
 * then all such screens go on alike.
 */
export const ZERO_STANDS_MS = 3000

/** Until the clock first runs, the record names no level; it will begin with the first. */
function awaitFirstLevel<Row extends ClockColumns>(record: Row, levels: Levels): Row {
  const first = findLevel(levels, 1)
  if (record.current_level !== null || isRunning(record) || !first) return record
  return { ...record, ...enterLevel(first, false, 0) }
}

/**
 * The clock of a record at a moment, whether anybody has kept it or not: each level begins where the one before it ended,
 * and the last one begins again. `app.clock_now` counts alike for the backend.
 */
export function clockAt<Row extends ClockColumns>(record: Row, levels: Levels, now: number): Row {
  let clock = awaitFirstLevel(record, levels)
  if (levels === UNREAD_LEVELS) return clock
  for (let end = endsAt(clock); end <= now; end = endsAt(clock)) {
    if (isBreakCalled(clock)) {
      clock = endCalledBreak(clock, levelLength(levels, clock.current_level), end)
      continue
    }
    const next = findLevel(levels, (clock.current_level ?? 1) + 1)
    if (!next) {
      const length = fullLength(clock)
      const latestStart = now - ((now - end) % (length * 1000))
      return { ...clock, ...startTimer(resetTimer(length), latestStart) }
    }
    clock = { ...clock, ...enterLevel(next, true, end) }
  }
  return clock
}

/** Whether a clock has only gone on since it was the other one. */
export const isSameCourse = (a: ClockRow, b: ClockRow, levels: Levels, now: number) =>
  isSameClock(clockAt(a, levels, now), clockAt(b, levels, now))

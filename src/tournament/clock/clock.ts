import type { Tables } from '@/core/backend/database.types.ts'

/**
 * The one clock arithmetic. While `level_started_at` is set, time left = `timer_duration` less the whole
 * seconds since then; otherwise the clock stands and time left = `timer_remaining`. Whoever writes these
 * columns takes them from here, and `now` is always the backend's time in milliseconds.
 */
export type Timer = Pick<Tables<'tournaments'>, 'timer_duration' | 'timer_remaining' | 'level_started_at'>

/** The columns of a tournament's row that hold its clock. */
export type ClockColumns = Timer &
  Pick<Tables<'tournaments'>, 'current_level' | 'current_small_blind' | 'current_big_blind' | 'level_left'>

/** What the clock needs of a tournament's row. */
export type ClockRow = ClockColumns & Pick<Tables<'tournaments'>, 'status' | 'updated_at'>

export type ClockLevel = Pick<
  Tables<'blind_levels'>,
  'level' | 'small_blind' | 'big_blind' | 'ante' | 'duration' | 'is_break'
>

export const toInstant = (ms: number) => new Date(ms).toISOString()

/** The moment from which the full length counts down, or null while the clock stands. */
export function countsFrom(timer: Pick<Timer, 'level_started_at'>): number | null {
  const start = Date.parse(timer.level_started_at ?? '')
  return Number.isNaN(start) ? null : start
}

export const isRunning = (timer: Timer) => countsFrom(timer) !== null

/** Of a level that has no length of its own, in seconds. The database takes the same. */
export const USUAL_LENGTH = 1200

export const fullLength = (timer: Timer) => timer.timer_duration || timer.timer_remaining || USUAL_LENGTH

export function secondsLeft(timer: Timer, now: number): number {
  const start = countsFrom(timer)
  const length = fullLength(timer)
  const left = start === null ? (timer.timer_remaining ?? length) : length - Math.floor((now - start) / 1000)
  return Math.max(0, left)
}

/** When the level is over; never while the clock stands. */
export const endsAt = (timer: Timer) =>
  (countsFrom(timer) ?? Number.POSITIVE_INFINITY) + fullLength(timer) * 1000

/** When the figure on the clock changes next. */
export function nextSecondAt(timer: Timer, now: number): number {
  const start = countsFrom(timer)
  return start === null ? Number.POSITIVE_INFINITY : now + 1000 - ((((now - start) % 1000) + 1000) % 1000)
}

const running = (length: number, left: number, now: number): Timer => ({
  timer_duration: length,
  timer_remaining: left,
  level_started_at: toInstant(now - (length - left) * 1000),
})

const standing = (length: number, left: number): Timer => ({
  timer_duration: length,
  timer_remaining: left,
  level_started_at: null,
})

/** Start and resume. */
export const startTimer = (timer: Timer, now: number) =>
  running(fullLength(timer), secondsLeft(timer, now), now)

export const stopTimer = (timer: Timer, now: number) => standing(fullLength(timer), secondsLeft(timer, now))

/** The length stays that of the level, so that shares of it and a later reset come out right. */
export function setTimeLeft(timer: Timer, left: number, now: number): Timer {
  const length = fullLength(timer)
  return isRunning(timer) ? running(length, left, now) : standing(length, left)
}

export const resetTimer = (length: number) => standing(length, length)

export const clockColumnsOf = (row: ClockColumns): ClockColumns => ({
  current_level: row.current_level,
  current_small_blind: row.current_small_blind,
  current_big_blind: row.current_big_blind,
  timer_duration: row.timer_duration,
  timer_remaining: row.timer_remaining,
  level_started_at: row.level_started_at,
  level_left: row.level_left,
})

/** What tells one stored clock from another. While it runs, `timer_remaining` is only refreshed now and then. */
export const identifyingColumns = (row: ClockRow) => ({
  status: row.status,
  current_level: row.current_level,
  timer_duration: row.timer_duration,
  level_started_at: row.level_started_at,
  ...(!isRunning(row) && { timer_remaining: row.timer_remaining }),
})

export const isSameClock = (a: ClockRow, b: ClockRow) =>
  a.status === b.status &&
  a.current_level === b.current_level &&
  a.timer_duration === b.timer_duration &&
  countsFrom(a) === countsFrom(b) &&
  (isRunning(a) || a.timer_remaining === b.timer_remaining)

/** Whether another level is played. The same one gets another number when levels before it come or go. */
export const hasNewLevel = (before: ClockColumns, after: ClockColumns) =>
  (before.current_level ?? 1) !== (after.current_level ?? 1) &&
  (countsFrom(before) !== countsFrom(after) ||
    before.current_small_blind !== after.current_small_blind ||
    before.current_big_blind !== after.current_big_blind)

/** What the record says once a level has begun, or waits to begin. Blinds mean nothing in a break. */
export function enterLevel(level: ClockLevel, isRunningAfter: boolean, now: number): ClockColumns {
  const length = level.duration || USUAL_LENGTH
  return {
    current_level: level.level,
    current_small_blind: level.is_break ? 0 : level.small_blind,
    current_big_blind: level.is_break ? 0 : level.big_blind,
    level_left: null,
    ...(isRunningAfter ? running(length, length, now) : standing(length, length)),
  }
}

/** Somebody has called a break in the middle of the level. A copy that a device kept from before there were any has none. */
export const isBreakCalled = (clock: Pick<ClockColumns, 'level_left'>) => typeof clock.level_left === 'number'

/** A break that nobody had planned, or that becomes longer: what is left of the level waits for its end. */
export const callBreak = (clock: ClockColumns, seconds: number, now: number): ClockColumns => ({
  ...clock,
  ...(isRunning(clock) ? running : standing)(seconds, seconds, now),
  level_left: clock.level_left ?? secondsLeft(clock, now),
})

/** The level goes on where the break was called; `length` is its own. */
export const endCalledBreak = <Clock extends ClockColumns>(
  clock: Clock,
  length: number,
  now: number,
): Clock => ({
  ...clock,
  ...(isRunning(clock) ? running : standing)(length, clock.level_left ?? length, now),
  level_left: null,
})

/**
 * The current level was edited: no more time stays than its new length, and a level that has not begun
 * takes that length whole.
 */
export function editLevel(record: ClockColumns, level: ClockLevel, now: number): ClockColumns {
  const entered = enterLevel(level, isRunning(record), now)
  const length = fullLength(entered)
  if (isBreakCalled(record)) return { ...record, level_left: Math.min(record.level_left ?? 0, length) }
  const left = secondsLeft(record, now)
  const hasBegun = isRunning(record) || left !== fullLength(record)
  return hasBegun ? { ...entered, ...setTimeLeft(entered, Math.min(left, length), now) } : entered
}

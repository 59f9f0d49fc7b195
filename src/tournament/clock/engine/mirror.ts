import type { ClockColumns } from '../clock.ts'
import { fromBroadcast, parseTimerState, toBroadcast } from './messages.ts'

/** The device's own copy of the clock, for opening the page without a connection. */
interface TimerMirror {
  currentTime: number
  timerActive: boolean
  currentLevel: number
  startedAt: number
  remainingAtStart: number
  levelLeft: number | null
  lastUpdate: number
}

export function toMirror(record: ClockColumns, now: number): TimerMirror {
  const { remaining, running, level, startedAt, remainingAtStart, levelLeft } = toBroadcast(record, now)
  return {
    currentTime: remaining,
    timerActive: running,
    currentLevel: level,
    startedAt,
    remainingAtStart,
    levelLeft,
    lastUpdate: now,
  }
}

function parse(text: string | null): Partial<TimerMirror> {
  try {
    return JSON.parse(text ?? '') ?? {}
  } catch {
    return {}
  }
}

/**
 * A record from this device's store, brought up to date by the mirror. A mirror of another level, or one
 * that makes no sense, leaves the record as it is.
 */
export function applyMirror<Row extends ClockColumns>(record: Row, text: string | null, now: number): Row {
  const { timerActive, currentLevel, currentTime, startedAt, remainingAtStart, levelLeft } = parse(text)
  const mirrored = parseTimerState(
    {
      running: timerActive,
      remaining: currentTime,
      level: currentLevel,
      smallBlind: record.current_small_blind ?? 0,
      bigBlind: record.current_big_blind ?? 0,
      startedAt,
      remainingAtStart,
      levelLeft,
    },
    now,
  )
  const isSameLevel = mirrored?.level === (record.current_level ?? 1)
  return mirrored && isSameLevel ? { ...record, ...fromBroadcast(mirrored, record) } : record
}

import { type ClockColumns, countsFrom, fullLength, secondsLeft, type Timer, toInstant } from '../clock.ts'
import type { Device } from './device.ts'

/** A tournament's channel is this and its id. Devices do not hear themselves on it. */
export const TIMER_BROADCAST_PREFIX = 'timer-broadcast-'

/** How the controlling device tells the others its clock. A running clock travels as its anchor. */
export interface TimerBroadcastState {
  remaining: number
  running: boolean
  level: number
  smallBlind: number
  bigBlind: number
  /** Milliseconds of the backend's time; 0 while the clock stands, as is `remainingAtStart`. */
  startedAt: number
  remainingAtStart: number
  /** During a break that somebody has called: the seconds of the level that wait for its end. */
  levelLeft: number | null
}

/** A claim of control, or its release. */
export interface TimerControlMessage {
  deviceId: string
  deviceLabel: string
  claimedAt: number
}

/** What a page says when it closes or gives control up. Only the release of the controlling one matters. */
export const toRelease = ({ id, label }: Device, now: number): TimerControlMessage => ({
  deviceId: id,
  deviceLabel: label,
  claimedAt: now,
})

const DAY_MS = 24 * 60 * 60 * 1000

const getBroadcastRemaining = (state: TimerBroadcastState, now: number) =>
  state.running
    ? Math.max(0, state.remainingAtStart - Math.floor((now - state.startedAt) / 1000))
    : state.remaining

export function toBroadcast(record: ClockColumns, now: number): TimerBroadcastState {
  const startedAt = countsFrom(record)
  return {
    remaining: secondsLeft(record, now),
    running: startedAt !== null,
    level: record.current_level ?? 1,
    smallBlind: record.current_small_blind ?? 0,
    bigBlind: record.current_big_blind ?? 0,
    startedAt: startedAt ?? 0,
    remainingAtStart: startedAt === null ? 0 : fullLength(record),
    levelLeft: record.level_left,
  }
}

/** The clock of another device in the form of the record. A standing clock comes without its level's length. */
export function fromBroadcast(state: TimerBroadcastState, known: ClockColumns): ClockColumns {
  const knownLength = state.level === known.current_level ? known.timer_duration : state.remaining
  return {
    current_level: state.level,
    current_small_blind: state.smallBlind,
    current_big_blind: state.bigBlind,
    timer_duration: state.running ? state.remainingAtStart : knownLength,
    timer_remaining: state.remaining,
    level_started_at: state.running ? toInstant(state.startedAt) : null,
    level_left: state.levelLeft,
  }
}

/** So long a device may go on telling its clock, on a slow line, before it hears that another one counts. */
const ECHO_MS = 3000

/** From when clocks counted that others have taken the place of, and when that was. */
export type Replaced = readonly { startedAt: number; at: number }[]

export function noteReplaced(replaced: Replaced, before: Timer, after: Timer, now: number): Replaced {
  const startedAt = countsFrom(before)
  if (startedAt === null || startedAt === countsFrom(after)) return replaced
  return [...replaced.filter(({ at }) => now - at < ECHO_MS), { startedAt, at: now }]
}

/** It tells a clock that was replaced a moment ago: no screen jumps back to it. */
export const isReplaced = ({ running, startedAt }: TimerBroadcastState, replaced: Replaced, now: number) =>
  running && replaced.some((clock) => clock.startedAt === startedAt && now - clock.at < ECHO_MS)

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

const isCount = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= 0

/** What came over the channel, or null when it can't be a clock. */
export function parseTimerState(payload: unknown, now: number): TimerBroadcastState | null {
  if (!isObject(payload) || typeof payload.running !== 'boolean') return null
  const { running, remaining, level, smallBlind, bigBlind, startedAt, remainingAtStart } = payload
  const levelLeft = isCount(payload.levelLeft) ? payload.levelLeft : null
  if (!isCount(remaining) || !isCount(level) || !isCount(smallBlind) || !isCount(bigBlind)) return null
  if (typeof startedAt !== 'number' || !isCount(remainingAtStart) || level === 0) return null
  const state = { running, remaining, level, smallBlind, bigBlind, startedAt, remainingAtStart, levelLeft }
  const hasAnchor = startedAt > 0 && startedAt < now + DAY_MS && remainingAtStart > 0
  if (running && !hasAnchor) return null
  return getBroadcastRemaining(state, now) * 1000 <= DAY_MS ? state : null
}

export function parseControlMessage(payload: unknown, now: number): TimerControlMessage | null {
  if (!isObject(payload)) return null
  const { deviceId, deviceLabel, claimedAt } = payload
  if (typeof deviceId !== 'string' || !deviceId || typeof deviceLabel !== 'string') return null
  return isCount(claimedAt) && claimedAt < now + DAY_MS ? { deviceId, deviceLabel, claimedAt } : null
}

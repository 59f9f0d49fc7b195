import type { Tables } from '@/core/database.types.ts'
import type { GivenWarning } from './announcements.ts'
import { type BlindLevel, type ClockRecord, isRunning } from './clock.ts'
import type { Device } from './device.ts'
import { type Control, claimControl } from './election.ts'
import { type TimerBroadcastState, type TimerControlMessage, toBroadcast } from './messages.ts'
import type { ClockScreen, Notice } from './screens.ts'

/** What the clock needs of a tournament's row. */
export type TournamentClock = ClockRecord & Pick<Tables<'tournaments'>, 'status' | 'updated_at'>

export interface ClockSetup {
  screen: ClockScreen
  device: Device
  /** Seconds left at which a time warning is due. */
  warningMoments: readonly number[]
}

export interface LevelMove {
  by: number
  /** The level ended by itself; else somebody tapped. */
  isAutomatic: boolean
}

/** One device's clock of one tournament. */
export interface ClockState {
  /** What this device shows. */
  record: TournamentClock
  /** The backend's row as last known; the shown clock is ahead of it while a change is on its way there. */
  stored: TournamentClock
  levels: readonly BlindLevel[]
  control: Control
  /** Seconds left as shown. */
  currentTime: number
  steppedAt: number
  /** When the level, and whether it runs, last changed without a tap on this device. */
  turnedAt: { level: number; isRunning: number }
  warning: GivenWarning | null
  /** The latest write without an answer, and the newest row heard since. */
  writing: { id: number; heard: TournamentClock | null } | null
  lastWriteId: number
  /** When to write again what did not get through. */
  retryAt: number | null
  /** Changes wait in the offline queue. */
  hasQueued: boolean
  /** The stored row was asked for, and then this device drives the clock. */
  isTakingOver: boolean
  /** A move to a level that the list lacked: it is made once the list was read again. */
  move: LevelMove | null
}

/** A change of the tournament's row. */
export interface ClockWrite {
  id: number
  fields: ClockRecord & Partial<Pick<TournamentClock, 'status'>>
  /** How the change waits for a connection on a screen with an offline queue; others are simply written again. */
  offline?: {
    action: 'timer_resume' | 'timer_pause' | 'level_change'
    payload: Record<string, string | number | boolean | null>
  }
  done?: Notice
  refused: Notice
}

export type Announcement =
  | { kind: 'time warning'; seconds: number }
  | { kind: 'level start'; level: BlindLevel }
  | { kind: 'break start'; level: number; minutes: number }

/** What the page has to do for the clock. */
export type ClockEffect =
  | { type: 'write'; write: ClockWrite }
  | { type: 'persistTimerRemaining'; seconds: number }
  | { type: 'readRecord' }
  | { type: 'readLevels' }
  | { type: 'broadcast'; state: TimerBroadcastState; isUrgent: boolean }
  | { type: 'claim'; message: TimerControlMessage }
  | { type: 'release'; message: TimerControlMessage }
  | { type: 'announce'; announcement: Announcement }
  | { type: 'notify'; notice: Notice }

/** One step of the clock being taken: its own copy of the state, and what has come of it so far. */
export interface Turn {
  clock: ClockState
  effects: ClockEffect[]
  now: number
  setup: ClockSetup
}

export const isDriving = ({ control, record }: ClockState) => control.isController && isRunning(record)

/** This device knows of changes that the stored row lacks. */
export const isAhead = ({ writing, retryAt, hasQueued }: ClockState) =>
  writing !== null || retryAt !== null || hasQueued

const CHANGE_REFUSED: Notice = {
  title: 'Ошибка',
  description: 'Часы не изменены: недостаточно прав',
  isError: true,
}

export function broadcastTimerState({ clock, effects, now, setup }: Turn, isUrgent: boolean) {
  if (!clock.control.isController) return
  const state = toBroadcast(clock.record, now, setup.screen.defaultLength)
  effects.push({ type: 'broadcast', state, isUrgent })
}

/** Tells the others who drives the clock, and what it says. */
export function assertControl(turn: Turn) {
  const { claim } = turn.clock.control
  if (claim) turn.effects.push({ type: 'claim', message: claim })
  broadcastTimerState(turn, true)
}

/** Writes all of the clock, so that the row is whole whatever failed to reach it before. */
export function save({ clock, effects }: Turn, { status, ...about }: ChangeOptions = {}) {
  const { current_level, current_small_blind, current_big_blind } = clock.record
  const { timer_duration, timer_remaining, level_started_at } = clock.record
  const id = clock.lastWriteId + 1
  const fields = {
    current_level,
    current_small_blind,
    current_big_blind,
    timer_duration,
    timer_remaining,
    level_started_at,
    ...(status && { status }),
  }
  clock.lastWriteId = id
  clock.writing = { id, heard: null }
  clock.retryAt = null
  effects.push({ type: 'write', write: { id, fields, refused: CHANGE_REFUSED, ...about } })
}

export type ChangeOptions = Partial<
  Pick<ClockWrite, 'offline' | 'done' | 'refused'> & Pick<TournamentClock, 'status'>
>

/** The clock changes: here at once, on the other devices by broadcast, in the record by a write. */
export function change(turn: Turn, changes: Partial<ClockRecord>, options: ChangeOptions = {}) {
  const { clock } = turn
  clock.record = { ...clock.record, ...changes, status: options.status ?? clock.record.status }
  broadcastTimerState(turn, true)
  save(turn, options)
}

/** Whoever is tapped drives the clock from now on. */
export function takeControl({ clock, effects, now, setup }: Turn) {
  clock.control = claimControl(clock.control, setup.device, now)
  clock.isTakingOver = false
  if (clock.control.claim) effects.push({ type: 'claim', message: clock.control.claim })
}

import type { GivenWarning } from '../announcements.ts'
import { type ClockColumns, type ClockLevel, type ClockRow, isRunning } from '../clock.ts'
import type { ClockScreen, Notice } from '../screens.ts'
import type { Device } from './device.ts'
import type { Control } from './election.ts'
import type { TimerBroadcastState, TimerControlMessage } from './messages.ts'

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

/** Changes made on this device that the backend has not confirmed. */
interface OwnChanges {
  /** When a person made the first of them; null when the clock has only moved on by itself. */
  tappedAt: number | null
  status?: ClockRow['status']
  /** They did not get through at once: what somebody else has stored meanwhile counts. */
  isDelayed: boolean
}

/** One device's clock of one tournament. */
export interface ClockState {
  /** What this device shows. */
  shown: ClockRow
  /** The backend's row as last known; `shown` is ahead of it while own changes are on their way there. */
  stored: ClockRow
  levels: readonly ClockLevel[]
  control: Control
  /** Seconds left as shown. */
  currentTime: number
  steppedAt: number
  /** When the level, and whether it runs, last changed without a tap on this device. */
  changedAt: { level: number; isRunning: number }
  /** Levels left a moment ago with their seconds left, the latest first: whoever goes back finds the time again. */
  leftLevels: readonly { level: number; seconds: number; at: number }[]
  warning: GivenWarning | null
  ownChanges: OwnChanges | null
  /** The latest write without an answer, the row that it leads to, and the newest row heard of since. */
  writing: { id: number; leadsTo: ClockRow; heard: ClockRow | null } | null
  lastWriteId: number
  /** When to write again what did not get through. */
  retryAt: number | null
  /** The row that the changes in the offline queue lead to. */
  queued: ClockRow | null
  /**
   * A person's changes could not be stored for so long that play may have gone on without them. The others no
   * longer hear of them, and once the stored clock can be read it counts here too.
   */
  isLate: boolean
  /** The stored row was asked for, and then this device controls the clock. */
  isTakingOver: boolean
  /** A move to a level that the list lacked: it is made once the list was read again. */
  move: LevelMove | null
}

/** A change of the tournament's row. */
export interface ClockWrite {
  id: number
  fields: ClockColumns & Partial<Pick<ClockRow, 'status'>>
  /** The row on which the change was made. Another clock stored since then is not overwritten. */
  seen: ClockRow
  /** What a person calls it. */
  title: string
  done?: Notice
  refused: Notice
}

/** What became of a write. */
export type ClockAnswer =
  | { outcome: 'done'; row: ClockRow }
  /** Somebody else has stored another clock since; here it is. */
  | { outcome: 'outdated'; row: ClockRow }
  /** It waits on this device, and `queueSent` tells that it has been sent. */
  | { outcome: 'queued' }
  /** The person has no right to change this clock. */
  | { outcome: 'refused' }
  /** Without connection. */
  | { outcome: 'failed' }

export type Announcement =
  | { kind: 'time warning'; seconds: number }
  | { kind: 'level start'; level: ClockLevel }
  | { kind: 'break start'; level: number; minutes: number }

/** What the page has to do for the clock. */
export type ClockEffect =
  | { type: 'write'; write: ClockWrite }
  | { type: 'persistTimerRemaining'; seconds: number }
  | { type: 'readRow' }
  | { type: 'readLevels' }
  | { type: 'broadcast'; state: TimerBroadcastState; isUrgent: boolean }
  | { type: 'claim'; message: TimerControlMessage }
  | { type: 'release'; message: TimerControlMessage }
  | { type: 'announce'; announcement: Announcement }
  | { type: 'notify'; notice: Notice }

/** One step of the clock being taken: its own copy of the state, and what the page has to do for it so far. */
export interface ClockStep {
  clock: ClockState
  effects: ClockEffect[]
  now: number
  setup: ClockSetup
}

/** This device ends the level and tells the others the time. */
export const isControllingTime = ({ control, shown }: ClockState) => control.isController && isRunning(shown)

/** This device shows changes that the stored row lacks. */
export const isAhead = ({ ownChanges, queued }: ClockState) => ownChanges !== null || queued !== null

/** Nothing is said to the other devices, nor taken from them, before it is settled what becomes of these changes. */
export const isApart = ({ isLate, queued }: ClockState) => isLate || queued !== null

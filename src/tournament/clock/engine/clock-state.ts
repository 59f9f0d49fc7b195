import type { GivenWarning } from '../announcements.ts'
import { type ClockColumns, type ClockLevel, type ClockRow, isRunning } from '../clock.ts'
import { clockAt, isSameCourse, ZERO_STANDS_MS } from '../clock-at.ts'
import type { ClockScreen, Notice } from '../screens.ts'
import type { Device } from './device.ts'
import type { Control } from './election.ts'
import type { Replaced, TimerBroadcastState, TimerControlMessage } from './messages.ts'

export interface ClockSetup {
  screen: ClockScreen
  device: Device
  /** Seconds left at which a time warning is due. */
  warningMoments: readonly number[]
}

/** What a person's tap makes of a clock: of the one that he sees, and of another that somebody has stored meanwhile. */
export type Tap = (clock: ClockColumns, now: number) => Partial<ClockColumns>

/** Changes made on this device that the backend has not confirmed. */
interface OwnChanges {
  /** When a person made the first of them; null when the clock has only moved on by itself. */
  tappedAt: number | null
  /** What was tapped, each with the write that stores it. */
  taps: readonly { writeId: number; tap: Tap }[]
  status?: ClockRow['status']
  /** They did not get through at once: what somebody else has stored meanwhile counts. */
  isDelayed: boolean
  /** When to write them again; null while an answer is awaited. */
  retryAt: number | null
  /**
   * A person's changes could not be stored for so long that play may have gone on without them. The other devices no
   * longer hear of them, and once the stored clock can be read it counts here too.
   */
  isLate: boolean
}

/** One device's clock of one tournament. */
export interface ClockState {
  /** What this device shows. */
  shown: ClockRow
  /** The backend's row as last known; `shown` is ahead of it while own changes are on their way there. */
  stored: ClockRow
  levels: readonly ClockLevel[]
  control: Control
  /** Whether it hears what other devices say; some networks let pages through, but nothing that is told live. */
  isTold: boolean
  /** So long somebody is taken to keep the clock, as the stored row shows. */
  keptUntil: number
  /** Seconds left as shown. */
  currentTime: number
  /** When this state began. */
  steppedAt: number
  /** When the level, and whether it runs, last changed without a tap on this device. */
  changedAt: { level: number; isRunning: number }
  replaced: Replaced
  /** Levels left a moment ago with their seconds left, the latest first: whoever goes back finds the time again. */
  leftLevels: readonly { level: number; seconds: number; at: number }[]
  warning: GivenWarning | null
  ownChanges: OwnChanges | null
  /** The latest write that has no answer yet, the row that it leads to, and the newest row heard of since. */
  writing: { id: number; leadsTo: ClockRow; heard: ClockRow | null } | null
  lastWriteId: number
  /** What the changes in the offline queue lead to, and whether a person made any of them. */
  queued: { row: ClockRow; isByHand: boolean } | null
  /** Nobody controls the clock: this device does as soon as it has read the stored row. */
  isTakingOver: boolean
  /** A move by so many levels, to one that the list lacked: it is made once the list was read again. */
  awaitedMove: number | null
}

/** A change of the tournament's row. */
export interface ClockWrite {
  id: number
  fields: ClockColumns & Partial<Pick<ClockRow, 'status'>>
  /** The row on which the change was made. Another clock stored since then is not overwritten. */
  seen: ClockRow
  /** It holds what a person has tapped; else the clock has only moved on by itself. */
  isByHand: boolean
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
  /** The person has no right to change this clock, or the backend says why else. */
  | { outcome: 'refused'; reason?: string }
  /** Without connection. */
  | { outcome: 'failed' }

export type Announcement =
  | { kind: 'time warning'; seconds: number; isBreak?: boolean }
  | { kind: 'level start'; level: ClockLevel }
  | { kind: 'break start'; level: number; minutes: number }
  /** Of one that somebody had called; after the others a new level begins. */
  | { kind: 'break end' }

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

/** When a follower takes over the clock, unless it learns before that somebody keeps it. */
export const takesOverAt = ({ control, isTold, keptUntil }: ClockState) =>
  isTold ? control.takesOverAt : Math.max(control.takesOverAt, keptUntil)

/** This device ends the level and tells the others the time. */
export const isControllingTime = ({ control, shown }: ClockState) => control.isController && isRunning(shown)

/** How long the controlling device shows 0 before the next level begins. */
export const ZERO_MS = 300

/** A row as this device shows it: with the level that is played by now. */
export const asShown = <Row extends ClockColumns>({ clock, now }: ClockStep, row: Row) =>
  clockAt(row, clock.levels, now - (isControllingTime(clock) ? ZERO_MS : ZERO_STANDS_MS))

/** Nobody has touched the clock since the row was the other one; it has only gone on. */
export const isUntouched = ({ clock, now }: ClockStep, row: ClockRow, before: ClockRow) =>
  isSameCourse(row, before, clock.levels, now)

/** This device shows changes that the stored row lacks. */
export const isAhead = ({ ownChanges, queued }: ClockState) => ownChanges !== null || queued !== null

/**
 * This device goes by its own clock: it tells the others nothing and takes nothing from them until it is settled what
 * becomes of changes that waited for the connection.
 */
export const isApart = ({ ownChanges, queued }: ClockState) => Boolean(ownChanges?.isLate) || queued !== null

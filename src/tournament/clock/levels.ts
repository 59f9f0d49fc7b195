import { formatNumber } from '@/ui/text/format.ts'
import { isUnderWay, TOURNAMENT_STATUS_LABELS } from '../record/statuses.ts'
import { type ClockColumns, type ClockLevel, isBreakCalled, USUAL_LENGTH } from './clock.ts'

type Levels = readonly ClockLevel[]
type Blinds = Pick<ClockLevel, 'small_blind' | 'big_blind'>

export const findLevel = (levels: Levels, number: number | null) =>
  levels.find(({ level }) => level === (number ?? 1))

/** In seconds. */
export const levelLength = (levels: Levels, number: number | null) =>
  findLevel(levels, number)?.duration || USUAL_LENGTH

/** The rows around the level being played; each may be missing. */
export const levelsAround = (levels: Levels, current: number | null) => ({
  previous: findLevel(levels, (current ?? 1) - 1),
  current: findLevel(levels, current),
  next: findLevel(levels, (current ?? 1) + 1),
})

/** What is played next: after a break that somebody has called in the middle of a level that level. */
export const findComing = (levels: Levels, clock: Pick<ClockColumns, 'current_level' | 'level_left'>) =>
  findLevel(levels, (clock.current_level ?? 1) + (isBreakCalled(clock) ? 0 : 1))

/**
 * The number of the row that is played. While a structure is edited, its levels and the number of the current one arrive one
 * after the other: until both are there, the blinds of the record tell which row is meant.
 */
export function findPlayedNumber(levels: Levels, number: number, { small_blind, big_blind }: Blinds): number {
  const alike = levels.filter(
    (row) => big_blind && row.big_blind === big_blind && row.small_blind === small_blind,
  )
  const distance = (row: ClockLevel) => Math.abs(row.level - number)
  return alike.sort((a, b) => distance(a) - distance(b))[0]?.level ?? number
}

interface ComingBreak {
  level: ClockLevel
  /** 1 when it comes right after the current level. */
  levelsUntilBreak: number
  /** Seconds of play until it begins. */
  seconds: number
}

/** The next break after the current level. */
export function findNextBreak(
  levels: Levels,
  current: number | null,
  secondsLeft: number,
): ComingBreak | null {
  const from = current ?? 1
  const level = levels.find((row) => row.is_break && row.level > from)
  if (!level) return null
  const levelsUntilBreak = level.level - from
  const between = Array.from({ length: levelsUntilBreak - 1 }, (_, index) =>
    findLevel(levels, from + 1 + index),
  )
  const seconds = between.reduce((sum, row) => sum + (row?.duration || USUAL_LENGTH), secondsLeft)
  return { level, levelsUntilBreak, seconds }
}

/** How much of the level has passed, in percent; below 0 while added time exceeds its length. */
export const percentPassed = (length: number, secondsLeft: number) =>
  length > 0 ? ((length - secondsLeft) / length) * 100 : 0

export const percentLeft = (length: number, secondsLeft: number) =>
  length > 0 ? Math.min(100, (secondsLeft / length) * 100) : 0

/** Minutes are not capped: 05:07, 60:00, 125:00. */
export function clockText(seconds: number): string {
  const two = (value: number) => String(value).padStart(2, '0')
  return `${two(Math.floor(seconds / 60))}:${two(seconds % 60)}`
}

/** Why a clock stands. A director also stops it for a moment without a pause. */
export const standingText = (status: string) =>
  isUnderWay(status) ? 'Часы стоят' : (TOURNAMENT_STATUS_LABELS[status] ?? status)

/** 100/200. */
export const blindsText = ({ small_blind, big_blind }: Blinds, separator = '/') =>
  formatNumber(small_blind) + separator + formatNumber(big_blind)

/** Level and blinds as the record has them. */
export function levelText(clock: ClockColumns & { isBreak: boolean }, word: string): string {
  const { current_level, current_small_blind, current_big_blind, isBreak } = clock
  if (isBreak) return 'Перерыв'
  const level = `${word} ${current_level ?? 1}`
  if (!current_big_blind) return level
  return `${level} · ${blindsText({ small_blind: current_small_blind ?? 0, big_blind: current_big_blind })}`
}

/** The list until a structure has been read. One that has no levels is a different list. */
export const UNREAD_LEVELS: readonly ClockLevel[] = []

/**
 * Somebody has called it, or it is one of the structure. Such a break has no blinds, and a level may have antes alone. The
 * structure tells them apart, but not by itself: while one is edited, its levels and the number of the current one arrive one
 * after the other.
 */
export const isInBreak = (
  levels: Levels,
  clock: Pick<ClockColumns, 'current_level' | 'current_big_blind' | 'level_left'>,
) =>
  isBreakCalled(clock) ||
  (clock.current_big_blind === 0 &&
    (levels === UNREAD_LEVELS || Boolean(findLevel(levels, clock.current_level)?.is_break)))

/** What to expect after the last row of the structure: half as much again, or twice as much. */
export const projectBlinds = ({ small_blind, big_blind }: Blinds, factor: 1.5 | 2): Blinds => ({
  small_blind: Math.round(small_blind * factor),
  big_blind: Math.round(big_blind * factor),
})

/** A strip of rows that begins one before the current level. */
export function levelStrip(levels: Levels, current: number | null, size: number) {
  const start = Math.max(0, levels.findIndex(({ level }) => level === (current ?? 1)) - 1)
  return { shown: levels.slice(start, start + size), hasMore: levels.length > start + size }
}

/** Game levels begun so far, and all of them. */
export function countPlayedLevels(levels: Levels, current: number | null) {
  const toPlay = levels.filter((row) => !row.is_break)
  return { played: toPlay.filter(({ level }) => level <= (current ?? 0)).length, total: toPlay.length }
}

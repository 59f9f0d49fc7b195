import { counted, formatNumber, MINUTES } from '@/ui/text/format.ts'
import { wholeMinutes } from '../../structures/levels/levels.ts'
import {
  type ClockLevel,
  countsFrom,
  editLevel,
  endCalledBreak,
  endsAt,
  enterLevel,
  fullLength,
  hasNewLevel,
  isBreakCalled,
  isRunning,
  isSameClock,
  setTimeLeft,
  stopTimer,
  USUAL_LENGTH,
} from '../clock.ts'
import { blindsText, findLevel, levelLength, UNREAD_LEVELS } from '../levels.ts'
import type { Notice } from '../screens.ts'
import { change, changeByHand } from './changes.ts'
import {
  asShown,
  type ClockState,
  type ClockStep,
  isAhead,
  isControllingTime,
  type Tap,
  ZERO_MS,
} from './clock-state.ts'

/** Whoever has changed the level by mistake notices it within this time. */
const MISTAKE_MS = 120_000
/** A level that nobody kept and that began longer ago than this is no news in the hall. */
const NEWS_MS = 15_000

const NO_EARLIER_LEVEL: Notice = {
  title: 'Предупреждение',
  description: 'Нельзя вернуться ниже 1-го уровня',
  isError: true,
}

function levelNotice(level: ClockLevel, length: number): Notice {
  if (level.is_break)
    return { title: 'Перерыв', description: `Перерыв ${counted(wholeMinutes(length), MINUTES)}` }
  const ante = level.ante ? ` (анте ${formatNumber(level.ante)})` : ''
  return {
    title: `Уровень ${level.level}`,
    description: `Блайнды: ${blindsText(level)}${ante}`,
  }
}

const announce = ({ effects }: ClockStep, level: ClockLevel, length: number) =>
  effects.push({
    type: 'announce',
    announcement: level.is_break
      ? { kind: 'break start', level: level.level, minutes: wholeMinutes(length) }
      : { kind: 'level start', level },
  })

/**
 * Levels pass by themselves, on every device alike. The one that controls the clock also stores what is played now, and
 * tells the hall once, however many levels have passed unkept.
 */
export function passLevels(step: ClockStep) {
  const { clock, effects, now, setup } = step
  const { repeatsLastLevel, lastLevelNotice } = setup.screen
  const { shown: before, levels } = clock
  const isController = isControllingTime(clock)
  const next = (before.current_level ?? 1) + 1
  const isCalledBreak = isBreakCalled(before)
  const isLast = !isCalledBreak && levels !== UNREAD_LEVELS && !findLevel(levels, next)
  if (isController && isLast && now >= endsAt(before) + ZERO_MS) {
    effects.push({ type: 'notify', notice: lastLevelNotice(next) })
    if (!repeatsLastLevel) {
      change(step, stopTimer(before, now))
      return
    }
  }
  clock.shown = asShown(step, before)
  if (!isController || (isAhead(clock) && isSameClock(before, clock.shown))) return

  const level = findLevel(levels, clock.shown.current_level)
  if (level && (hasNewLevel(before, clock.shown) || hasNewLevel(clock.stored, clock.shown))) {
    const length = fullLength(clock.shown)
    change(step, {}, { title: `Уровень ${level.level}`, done: levelNotice(level, length) })
    if (now - (countsFrom(clock.shown) ?? now) < NEWS_MS) announce(step, level, length)
  } else if (!isSameClock(clock.stored, clock.shown)) {
    change(step, {})
    if (isCalledBreak && !isBreakCalled(clock.shown))
      effects.push({ type: 'announce', announcement: { kind: 'break end' } })
  }
}

/** The level has changed, by whatever hand: going back soon gives the time that was left. */
export const rememberLeftLevel = (
  { leftLevels }: ClockState,
  level: number,
  seconds: number,
  at: number,
): ClockState['leftLevels'] => [
  { level, seconds, at },
  ...leftLevels.filter((left) => left.level !== level && at - left.at < MISTAKE_MS),
]

const timeToFindAgain = ({ leftLevels }: ClockState, level: number, now: number) =>
  leftLevels.find((left) => left.level === level && now - left.at < MISTAKE_MS)?.seconds

/**
 * Goes on or back, mostly by one level; the clock keeps running or standing. A level missing from the list is looked up
 * once more in the stored structure, which may have grown or not have been read yet.
 */
export function changeLevel(step: ClockStep, by: number, isListFresh = false) {
  const { clock, effects, now, setup } = step
  const { lastLevelNotice } = setup.screen
  const target = (clock.shown.current_level ?? 1) + by
  if (target < 1) {
    effects.push({ type: 'notify', notice: NO_EARLIER_LEVEL })
    return
  }
  const level = findLevel(clock.levels, target)
  if (!level && !isListFresh) {
    clock.awaitedMove = by
    effects.push({ type: 'readLevels' })
    return
  }
  clock.awaitedMove = null
  if (!level) {
    effects.push({ type: 'notify', notice: by > 0 ? lastLevelNotice(target) : NO_EARLIER_LEVEL })
    return
  }

  const length = level.duration || USUAL_LENGTH
  const left = timeToFindAgain(clock, target, now) || length
  const move: Tap = (shown, now) => {
    // Somebody else has gone there as well, or farther.
    if (Math.sign(target - (shown.current_level ?? 1)) !== Math.sign(by)) return {}
    const entered = enterLevel(level, isRunning(shown), now)
    return { ...entered, ...setTimeLeft(entered, left, now) }
  }
  changeByHand(step, move, { title: `Уровень ${target}`, done: levelNotice(level, length) })
  if (by > 0) announce(step, level, length)
}

/** The level goes on that somebody has interrupted. */
function endBreak(step: ClockStep) {
  const { levels, shown } = step.clock
  const length = levelLength(levels, shown.current_level)
  const end: Tap = (clock, now) => (isBreakCalled(clock) ? endCalledBreak(clock, length, now) : {})
  changeByHand(step, end, { title: 'Конец перерыва' })
}

/** Out of a break in the middle of a level both ways lead back to that level. */
export function leaveLevel(step: ClockStep, by: number) {
  if (isBreakCalled(step.clock.shown)) endBreak(step)
  else changeLevel(step, by)
}

export function setLevel(step: ClockStep, level: number) {
  const by = level - (step.clock.shown.current_level ?? 1)
  if (by !== 0) changeLevel(step, by)
  else if (isBreakCalled(step.clock.shown)) endBreak(step)
}

const LEVEL_FIELDS = ['small_blind', 'big_blind', 'duration', 'is_break'] as const

const saysTheSame = (a: ClockLevel, b: ClockLevel | undefined) =>
  LEVEL_FIELDS.every((field) => a[field] === b?.[field])

/** The structure was read, after a change or for a level that the list lacked; null when it could not be. */
export function receiveLevels(step: ClockStep, levels: readonly ClockLevel[] | null) {
  const { clock, now } = step
  const number = clock.shown.current_level
  const before = findLevel(clock.levels, number)
  const added = (levels ?? clock.levels).length - clock.levels.length
  clock.levels = levels ?? clock.levels

  const after = findLevel(clock.levels, clock.shown.current_level)
  // A level that others before it have moved has its new number from the backend, with the record.
  const hasMoved =
    before && added !== 0 && saysTheSame(before, findLevel(clock.levels, (number ?? 1) + added))
  const isEdited = before && after && !hasMoved && !saysTheSame(before, after)
  // A running clock is its controller's to change; any device may correct one that stands.
  if (isEdited && (clock.control.isController || !isRunning(clock.shown))) {
    change(step, editLevel(clock.shown, after, now))
  }
  if (clock.awaitedMove) changeLevel(step, clock.awaitedMove, true)
}

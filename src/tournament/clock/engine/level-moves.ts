import { wholeMinutes } from '../../structures/levels/levels.ts'
import {
  awaitFirstLevel,
  type ClockLevel,
  editLevel,
  enterLevel,
  fullLength,
  isRunning,
  resetTimer,
  setTimeLeft,
  startTimer,
  stopTimer,
} from '../clock.ts'
import { findLevel } from '../levels.ts'
import type { Notice } from '../screens.ts'
import { change, changeByHand } from './changes.ts'
import type { ClockState, ClockStep, LevelMove } from './clock-state.ts'

/** Whoever has changed the level by mistake notices it within this time. */
const MISTAKE_MS = 120_000

const NO_EARLIER_LEVEL: Notice = {
  title: 'Предупреждение',
  description: 'Нельзя вернуться ниже 1-го уровня',
  isError: true,
}

function levelNotice(level: ClockLevel, length: number): Notice {
  if (level.is_break) return { title: 'Перерыв', description: `Перерыв ${wholeMinutes(length)} минут` }
  const ante = level.ante ? ` (анте ${level.ante})` : ''
  return {
    title: `Уровень ${level.level}`,
    description: `Блайнды: ${level.small_blind}/${level.big_blind}${ante}`,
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
export function changeLevel(step: ClockStep, move: LevelMove, isListFresh = false) {
  const { clock, effects, now, setup } = step
  const { defaultLength } = setup.screen
  const target = (clock.shown.current_level ?? 1) + move.by
  if (target < 1) return
  const level = findLevel(clock.levels, target)
  if (!level && !isListFresh) {
    clock.awaitedMove = move
    effects.push({ type: 'readLevels' })
    return
  }
  clock.awaitedMove = null
  if (!level) {
    meetEndOfStructure(step, move, target)
    return
  }

  const isRunningAfter = isRunning(clock.shown)
  const entered = enterLevel(level, isRunningAfter, now, defaultLength)
  const length = fullLength(entered, defaultLength)
  const left = move.isAutomatic ? undefined : timeToFindAgain(clock, target, now)
  const store = move.isAutomatic ? change : changeByHand
  store(step, left ? { ...entered, ...setTimeLeft(entered, left, now, defaultLength) } : entered, {
    title: `Уровень ${target}`,
    done: levelNotice(level, length),
  })
  if (move.by < 0) return
  const announcement = level.is_break
    ? ({ kind: 'break start', level: target, minutes: wholeMinutes(length) } as const)
    : ({ kind: 'level start', level } as const)
  effects.push({ type: 'announce', announcement })
}

export function setLevel(step: ClockStep, level: number) {
  const by = level - (step.clock.shown.current_level ?? 1)
  if (by !== 0) changeLevel(step, { by, isAutomatic: false })
}

function meetEndOfStructure(step: ClockStep, { by, isAutomatic }: LevelMove, missing: number) {
  const { clock, effects, now, setup } = step
  const { defaultLength, repeatsLastLevel, lastLevelNotice } = setup.screen
  effects.push({ type: 'notify', notice: by > 0 ? lastLevelNotice(missing) : NO_EARLIER_LEVEL })
  if (!isAutomatic) return
  if (!repeatsLastLevel) {
    change(step, stopTimer(clock.shown, now, defaultLength))
    return
  }
  const length = findLevel(clock.levels, clock.shown.current_level)?.duration
  const full = resetTimer(length || fullLength(clock.shown, defaultLength))
  change(step, startTimer(full, now, defaultLength))
}

const LEVEL_FIELDS = ['small_blind', 'big_blind', 'duration', 'is_break'] as const

const saysTheSame = (a: ClockLevel, b: ClockLevel | undefined) =>
  LEVEL_FIELDS.every((field) => a[field] === b?.[field])

/** The structure was read, after a change or for a level that the list lacked; null when it could not be. */
export function receiveLevels(step: ClockStep, levels: readonly ClockLevel[] | null) {
  const { clock, now, setup } = step
  const { defaultLength } = setup.screen
  const number = clock.shown.current_level
  const before = findLevel(clock.levels, number)
  const added = (levels ?? clock.levels).length - clock.levels.length
  clock.levels = levels ?? clock.levels
  clock.shown = awaitFirstLevel(clock.shown, clock.levels, defaultLength)

  const after = findLevel(clock.levels, clock.shown.current_level)
  // A level that others before it have moved has its new number from the backend, with the record.
  const hasMoved =
    before && added !== 0 && saysTheSame(before, findLevel(clock.levels, (number ?? 1) + added))
  const isEdited = before && after && !hasMoved && !saysTheSame(before, after)
  // A running clock is its controller's to change; any device may correct one that stands.
  if (isEdited && (clock.control.isController || !isRunning(clock.shown))) {
    change(step, editLevel(clock.shown, after, now, defaultLength))
  }
  if (clock.awaitedMove) changeLevel(step, clock.awaitedMove, true)
}

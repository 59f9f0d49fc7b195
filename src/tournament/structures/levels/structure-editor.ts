import { gameLevel, type LevelValues, numberLevels, type StructureLevel } from './levels.ts'

/** The rules of the dialog that adds and edits single rows of a tournament's own structure. */

const LEVEL_DURATION = 1200
const BREAK_DURATION = 900
const EMPTY_DURATION = 600

type Levels = readonly StructureLevel[]

const FIRST_LEVEL = gameLevel(100, 200, 200, LEVEL_DURATION)

const lastGameLevel = (levels: Levels) => levels.findLast((row) => !row.is_break)

/** Blinds double while they are small and grow by half later. */
export function proposeNextLevel(levels: Levels): LevelValues {
  const last = lastGameLevel(levels)
  if (!last) return FIRST_LEVEL
  const step = last.big_blind < 1000 ? 2 : 1.5
  const bigBlind = Math.round(last.big_blind * step)
  return gameLevel(Math.round(last.small_blind * step), bigBlind, bigBlind, LEVEL_DURATION)
}

export const turnIntoBreak = (row: LevelValues, isBreak: boolean): LevelValues => ({
  ...row,
  is_break: isBreak,
  duration: isBreak ? BREAK_DURATION : LEVEL_DURATION,
})

/** The ante follows the big blind until it is changed by itself. */
export const setBigBlind = (row: LevelValues, bigBlind: number): LevelValues => ({
  ...row,
  big_blind: bigBlind,
  ante: bigBlind,
})

/** A break follows a level that is played. */
export const canAddBreak = (levels: Levels) => lastGameLevel(levels) !== undefined

/** A level goes to the end; a break goes right after the last level, ahead of the breaks that trail it. */
export function addRow(levels: Levels, row: LevelValues): StructureLevel[] {
  const number = ((row.is_break ? lastGameLevel(levels) : levels.at(-1))?.level ?? 0) + 1
  const moved = levels.map((other) => (other.level < number ? other : { ...other, level: other.level + 1 }))
  return [...moved, { ...row, key: undefined, level: number, duration: row.duration || EMPTY_DURATION }].sort(
    (a, b) => a.level - b.level,
  )
}

/** The row keeps its number, also when it turns from a level into a break. */
export const editRow = (levels: Levels, key: number | undefined, row: LevelValues): StructureLevel[] =>
  levels.map((other) =>
    other.key === key ? { ...row, key, level: other.level, duration: row.duration || EMPTY_DURATION } : other,
  )

export const removeRow = (levels: Levels, key: number): StructureLevel[] =>
  numberLevels(levels.filter((row) => row.key !== key))

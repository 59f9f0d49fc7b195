import { readNumber, wholeNumber } from '@/ui/inputs/typed-number.ts'

/**
 * What a row of a blind structure says: a level to play, or a break, whose blinds mean nothing.
 * Types rather than interfaces, so that a list of them can be stored as JSON.
 */
export type LevelValues = {
  small_blind: number
  big_blind: number
  ante: number
  /** Seconds. */
  duration: number
  is_break: boolean
}

/**
 * A row in its structure; `level` is its position from 1, breaks counted. The clock names a row by it, and so does whatever
 * begins or ends with it. While a structure is edited, `key` stays with the row wherever it moves.
 */
export type StructureLevel = LevelValues & { level: number; key?: number }

/** As the database takes it: `was` is the number that the row had, if it isn't new. */
export type SentLevel = LevelValues & { level: number; was?: number }

/** How a list that somebody edits gets its next state. */
export type ChangeLevels = (change: (levels: StructureLevel[]) => StructureLevel[]) => void

type Levels = readonly StructureLevel[]

const LEVEL_SECONDS = 900
const BREAK_SECONDS = 600

export const gameLevel = (
  small_blind: number,
  big_blind: number,
  ante: number,
  duration: number,
): LevelValues => ({ small_blind, big_blind, ante, duration, is_break: false })

export const breakFor = (duration: number): LevelValues => ({
  small_blind: 0,
  big_blind: 0,
  ante: 0,
  duration,
  is_break: true,
})

export const numberLevels = (rows: readonly LevelValues[]): StructureLevel[] =>
  rows.map((row, index) => ({ ...row, level: index + 1 }))

/**
 * The levels of a stored list, of table rows or of a preset, as a list of one's own: six fields a row,
 * gaps filled. Anything but a list holds no levels.
 */
export function readLevels(stored: unknown, missingDuration = LEVEL_SECONDS): StructureLevel[] {
  if (!Array.isArray(stored)) return []
  return stored.map((row: Partial<StructureLevel>, index) => ({
    level: row.level || index + 1,
    small_blind: row.small_blind ?? 0,
    big_blind: row.big_blind ?? 0,
    ante: row.ante ?? 0,
    duration: row.duration ?? missingDuration,
    is_break: row.is_break ?? false,
  }))
}

/** Rows that know their number already stay the same, so that they needn't be drawn anew. */
const numberAnew = (levels: Levels): StructureLevel[] =>
  levels.map((row) => (row.key === row.level ? row : { ...row, key: row.level }))

/** To be edited: what begins or ends with a row goes along with it. */
export const editedLevels = (stored: unknown) => numberAnew(readLevels(stored))

export const sameLevels = (a: unknown, b: unknown) =>
  JSON.stringify(readLevels(a)) === JSON.stringify(readLevels(b))

/** The edited rows with the numbers that they had before. */
export function sinceBefore(after: Levels, before: Levels): SentLevel[] {
  const numbers = new Map(before.flatMap(({ key, level }) => (key ? [[key, level]] : [])))
  return after.map(({ key = 0, ...row }) => ({ ...row, was: numbers.get(key) }))
}

/** The first rank in which two differ decides. */
const compareRanks = (a: readonly number[], b: readonly number[]) =>
  a.map((rank, index) => rank - (b[index] ?? 0)).find(Boolean) ?? 0

const findNearest = <Row extends StructureLevel>(
  levels: readonly Row[],
  ranksOf: (row: Row) => readonly number[],
) => levels.toSorted((a, b) => compareRanks(ranksOf(a), ranksOf(b)))[0]?.level

/**
 * Where a level stands in a list that has been edited since. If it is gone, the next one takes its place, or the one before it
 * where something ends with it. In another structure it is the one with the nearest blinds, or the nearest break. The
 * database moves what is stored alike (`app.find_level`).
 */
export function findLevelAgain(
  number: number,
  before: Levels,
  after: Levels,
  isLast = false,
): number | undefined {
  const kept = sinceBefore(after, before).filter(({ was }) => was)
  if (kept.length)
    return findNearest(kept, ({ was = 0 }) => [
      Number(was !== number),
      Number(was < number !== isLast),
      Math.abs(was - number),
    ])
  const sought = before
    .filter((row) => row.level === number || (row.level > number && !row.is_break))
    .find((row) => after.some(({ is_break }) => is_break === row.is_break))
  return (
    sought &&
    findNearest(
      after.filter(({ is_break }) => is_break === sought.is_break),
      (row) => [
        ...(sought.is_break
          ? []
          : [Math.abs(row.big_blind - sought.big_blind), Math.abs(row.ante - sought.ante)]),
        Math.abs(row.level - number),
      ],
    )
  )
}

interface SaleLevels {
  reentry_end_level: number | null
  additional_start_level: number | null
  additional_level: number | null
}

/** Until which level re-entries and add-ons are sold, once the structure has changed. */
export function moveSales<Sales extends SaleLevels>(sales: Sales, before: Levels, after: Levels) {
  const move = (level: number | null, isLast: boolean) =>
    level && before.some((row) => row.level === level)
      ? (findLevelAgain(level, before, after, isLast) ?? level)
      : level
  const first = move(sales.additional_start_level, false)
  const last = move(sales.additional_level, true)
  const isSold = (sales.additional_level ?? 0) >= (sales.additional_start_level ?? Infinity)
  return {
    reentry_end_level: move(sales.reentry_end_level, true),
    additional_start_level: first,
    // What was sold in a break that is gone is sold in the level after it.
    additional_level: isSold ? Math.max(first ?? 0, last ?? 0) : last,
    // There is a level where there was one.
  } as Pick<Sales, keyof SaleLevels>
}

/**
 * The same for a structure that isn't stored yet, with each change of it: gives its next state, too. Another structure leaves the
 * levels that were typed.
 */
export function changeWithSales<Sales extends SaleLevels>(
  levels: StructureLevel[],
  apply: Parameters<ChangeLevels>[0],
) {
  const before = numberAnew(levels)
  const after = apply(before)
  return {
    levels: numberAnew(after),
    moveSales: (sales: Sales) => (after.some(({ key }) => key) ? moveSales(sales, before, after) : {}),
  }
}

export const wholeMinutes = (seconds: number) => Math.floor(seconds / 60)

/** To a tenth, as levels are typed: 10.5 for 630 seconds. */
export const exactMinutes = (seconds: number) => Math.floor(seconds / 6) / 10

/** 10,5 */
export const minutesText = (seconds: number) => String(exactMinutes(seconds)).replace('.', ',')

export function totalLevels(rows: readonly Pick<LevelValues, 'big_blind' | 'duration' | 'is_break'>[]) {
  const played = rows.filter((row) => !row.is_break)
  return {
    /** Levels to play. */
    levels: played.length,
    breaks: rows.length - played.length,
    /** Levels and breaks together. */
    minutes: wholeMinutes(rows.reduce((seconds, row) => seconds + row.duration, 0)),
    highestBigBlind: Math.max(0, ...played.map((row) => row.big_blind)),
  }
}

/** Why a row can't be played, by field. Some games have antes alone. */
export function faultsOf({ small_blind, big_blind, ante, duration, is_break }: LevelValues) {
  const hasBets = is_break || big_blind || (!small_blind && ante)
  return {
    big_blind: hasBets ? null : 'Укажите большой блайнд',
    small_blind: !is_break && big_blind && small_blind > big_blind ? 'Малый блайнд больше большого' : null,
    ante: null,
    duration: duration ? null : 'Укажите время',
  }
}

const firstFaultOf = (row: LevelValues) => Object.values(faultsOf(row)).find(Boolean)

/** The first row that can't be played. */
export const findUnplayable = (levels: Levels) => levels.find(firstFaultOf)

/** Why a structure can't be stored, if it can't. */
export function describeFault(levels: Levels): string | null {
  const row = findUnplayable(levels)
  return row ? `Уровень ${row.level}: ${firstFaultOf(row)?.toLowerCase()}` : null
}

const isPlayed = (row: LevelValues) => !row.is_break

/** It continues the last level, whatever breaks have come since. */
export function addLevel(levels: Levels, seconds?: number): StructureLevel[] {
  const { big_blind, ante } = levels.findLast(isPlayed) ?? breakFor(0)
  const added = gameLevel(
    Math.round(big_blind * 1.5),
    big_blind * 2,
    Math.round(ante * 1.5),
    seconds || LEVEL_SECONDS,
  )
  return numberLevels([...levels, added])
}

export const addBreak = (levels: Levels) => numberLevels([...levels, breakFor(BREAK_SECONDS)])

const midpoint = (a: number, b: number) => Math.round((a + b) / 2)

/** Halfway to the next level; after the last one before a break or the end, a step up. */
function levelAfter(row: LevelValues, next?: LevelValues): LevelValues {
  if (next && !next.is_break) {
    return gameLevel(
      midpoint(row.small_blind, next.small_blind),
      midpoint(row.big_blind, next.big_blind),
      midpoint(row.ante, next.ante),
      row.duration,
    )
  }
  return gameLevel(
    Math.round((row.big_blind * 133) / 100),
    Math.round(row.big_blind * 1.5),
    Math.round(row.ante * 1.5),
    row.duration,
  )
}

export function insertLevelAfter(levels: Levels, index: number): StructureLevel[] {
  const row = levels[index]
  const { big_blind, ante } = levels.slice(0, index + 1).findLast(isPlayed) ?? breakFor(0)
  const added =
    row && isPlayed(row)
      ? levelAfter(row, levels[index + 1])
      : gameLevel(big_blind, big_blind * 2, ante, LEVEL_SECONDS)
  return numberLevels([...levels.slice(0, index + 1), added, ...levels.slice(index + 1)])
}

export function moveLevel(levels: Levels, index: number, direction: 'up' | 'down'): StructureLevel[] {
  const target = direction === 'up' ? index - 1 : index + 1
  const moved = levels[index]
  const neighbour = levels[target]
  if (!moved || !neighbour) return [...levels]
  return numberLevels(levels.with(index, neighbour).with(target, moved))
}

/** A structure keeps its last row. */
export const removeLevel = (levels: Levels, index: number): StructureLevel[] =>
  levels.length > 1 ? numberLevels(levels.toSpliced(index, 1)) : [...levels]

export type LevelField = 'small_blind' | 'big_blind' | 'ante' | 'minutes'

/** Takes what was typed into a row's field: chips, or minutes for the duration. */
export function updateLevelField(
  levels: Levels,
  index: number,
  field: LevelField,
  typed: string | number,
): StructureLevel[] {
  const change =
    field === 'minutes'
      ? { duration: Math.max(0, Math.round((readNumber(typed) ?? 0) * 60)) }
      : { [field]: Math.max(0, wholeNumber(typed)) }
  return levels.map((row, position) => (position === index ? { ...row, ...change } : row))
}

/** The big blind by which stacks are measured. Where a level has none, as breaks, that of the level to come. */
export const bigBlindToPlay = (
  levels: readonly Pick<StructureLevel, 'level' | 'is_break' | 'big_blind'>[],
  currentLevel: number | null,
) => levels.find((row) => !row.is_break && row.big_blind > 0 && row.level >= (currentLevel ?? 1))?.big_blind

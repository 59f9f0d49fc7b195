/*
 * Builds blind structures for online tournaments and derives changed ones from them. Compact steps
 * become numbered levels once, when the module loads; the add and scale functions then take such a
 * list and return a new one, leaving their input as it was. Durations are held in seconds, though
 * the templates are written in minutes.
 */
import {
  breakFor,
  gameLevel,
  type LevelValues,
  numberLevels,
  type StructureLevel,
} from '@/tournament/structures/levels/levels.ts'
import { formatDuration } from '@/ui/text/format.ts'

type Levels = readonly StructureLevel[]

/** A big blind with its ante, or the minutes of a break. */
type Step = readonly [bigBlind: number, ante: number] | number

/**
 * A bare number is a break in minutes, so 5 gives 300 seconds; a pair such as [50, 0] at 10
 * minutes gives blinds of 25 and 50 for 600 seconds.
 */
const structure = (minutes: number, steps: readonly Step[]) =>
  numberLevels(
    steps.map((step) =>
      typeof step === 'number' ? breakFor(step * 60) : gameLevel(step[0] / 2, step[0], step[1], minutes * 60),
    ),
  )

export const ONLINE_BLIND_TEMPLATES = {
  standard: structure(10, [
    [50, 0],
    [100, 0],
    [150, 0],
    [200, 25],
    [300, 50],
    [400, 50],
    5,
    [600, 75],
    [800, 100],
    [1000, 100],
    [1200, 150],
    [1600, 200],
  ]),
  turbo: structure(5, [
    [50, 0],
    [100, 0],
    [200, 25],
    [300, 50],
    [400, 50],
    [600, 75],
    [800, 100],
    [1200, 150],
    [1600, 200],
    [2000, 250],
  ]),
  hyperTurbo: structure(3, [
    [100, 0],
    [200, 25],
    [300, 50],
    [500, 75],
    [800, 100],
    [1200, 150],
    [2000, 250],
    [3000, 400],
  ]),
  deepstack: structure(15, [
    [50, 0],
    [100, 0],
    [150, 0],
    [200, 25],
    10,
    [250, 25],
    [300, 50],
    [400, 50],
    [500, 75],
    10,
    [600, 75],
    [800, 100],
  ]),
}

/** It goes on from the last level, whatever breaks have come since. */
export function addOnlineLevel(levels: Levels, seconds: number): StructureLevel[] {
  const last = levels.findLast((row) => !row.is_break)?.big_blind
  // A big blind of 400 leads to 400/800 with an ante of 100; with no played level, or a big blind
  // of zero, play starts at 25/50.
  const added = last
    ? gameLevel(last, last * 2, Math.round(last / 4), seconds)
    : gameLevel(25, 50, 0, seconds)
  // Breaks count in the numbering, so the new number follows from the length of the whole list.
  return [...levels, { ...added, level: levels.length + 1 }]
}

export const addOnlineBreak = (levels: Levels): StructureLevel[] => [
  ...levels,
  { ...breakFor(300), level: levels.length + 1 },
]

/**
 * The rounded fields are spread after the row and so replace its own; the other fields pass
 * through.
 */
const scale = (levels: Levels, fields: readonly (keyof LevelValues)[], factor: number) =>
  levels.map((row) => ({
    ...row,
    ...Object.fromEntries(fields.map((field) => [field, Math.round(Number(row[field]) * factor)])),
  }))

export const scaleBlinds = (levels: Levels, factor: number) =>
  scale(levels, ['small_blind', 'big_blind', 'ante'], factor)

/** Scales breaks as well. */
export const scaleTime = (levels: Levels, factor: number) => scale(levels, ['duration'], factor)

/** 600 → 10 мин, 90 → 1:30. */
export const describeSeconds = (seconds: number) =>
  seconds % 60 ? formatDuration(seconds) : `${seconds / 60} мин`

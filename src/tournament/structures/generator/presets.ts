import {
  breakFor,
  gameLevel,
  type LevelValues,
  numberLevels,
  readLevels,
  type StructureLevel,
} from '../levels/levels.ts'

/** The levels are shared by everyone: edit a copy, as `readLevels` makes it. */
export interface ReadyStructure {
  /** Of a stored one: several may have the same name. */
  id?: string
  name: string
  levels: readonly StructureLevel[]
}

/** The minutes of a level, then the big blinds played at that length. Without blinds it is a break. */
type Stretch = readonly [minutes: number, ...bigBlinds: number[]]

/** Small blind half the big one, ante as large as the big one; the first level is played at 100/100. */
function liveStructure(firstAnteLevel: number, stretches: Stretch[]): StructureLevel[] {
  const rows = stretches.flatMap(([minutes, ...bigBlinds]) =>
    bigBlinds.length === 0
      ? breakFor(minutes * 60)
      : bigBlinds.map((blind) => gameLevel(Math.max(100, blind / 2), blind, blind, minutes * 60)),
  )
  return numberLevels(rows).map((row) => (row.level < firstAnteLevel ? { ...row, ante: 0 } : row))
}

export const BLIND_PRESETS = {
  express: {
    name: 'Live Express',
    description: 'Турбо ~3ч — 15/12/10 мин уровни, анте с 2-го уровня',
    levels: liveStructure(2, [
      [15, 100, 200, 400, 600, 800],
      [10],
      [12, 1000, 1200, 1600, 2000, 3000],
      [10],
      [10, 4000, 6000, 8000, 10000, 12000, 14000],
      [10],
      [10, 16000, 20000, 30000, 40000, 50000, 60000],
      [10],
      [10, 80000, 100000, 120000, 160000, 200000, 300000, 400000, 500000, 600000],
    ]),
  },
  classic: {
    name: 'Live Classic',
    description: 'Классика ~5ч — 20/15/12 мин уровни, анте с 2-го уровня',
    levels: liveStructure(2, [
      [20, 100, 200, 400, 600],
      [15],
      [20, 800, 1000, 1200, 1600],
      [15],
      [15, 2000, 3000, 4000, 6000, 8000],
      [15],
      [15, 10000, 12000, 14000, 16000, 20000],
      [15],
      [12, 30000, 40000, 50000, 60000, 80000, 100000],
      [10],
      [12, 120000, 160000, 200000, 300000, 400000, 500000, 600000, 800000, 1000000],
    ]),
  },
  deep: {
    name: 'Live Deep Stack',
    description: 'Deep Stack ~6ч — 20/15/12 мин уровни, анте с 3-го уровня',
    levels: liveStructure(3, [
      [20, 100, 200, 200, 400, 600],
      [15],
      [20, 800, 1000, 1200, 1600],
      [15],
      [20, 2000, 3000, 4000, 6000],
      [15],
      [15, 8000, 10000, 12000, 14000, 16000],
      [15],
      [15, 20000, 30000, 40000, 50000, 60000],
      [10],
      [12, 80000, 100000, 120000, 160000, 200000],
      [10],
      [12, 300000, 400000, 500000, 600000, 800000, 1000000],
    ]),
  },
} satisfies Record<string, ReadyStructure & { description: string }>

export type BlindPresetKey = keyof typeof BLIND_PRESETS

/** Levels to edit: the stored ones, or the classic structure to start from. */
export function levelsOrClassic(stored: unknown): StructureLevel[] {
  const levels = readLevels(stored)
  return levels.length > 0 ? levels : readLevels(BLIND_PRESETS.classic.levels)
}

const BREAK = 'break'

function quickStructure(
  minutes: number,
  breakMinutes: number,
  rows: (readonly [small: number, big: number, ante: number] | typeof BREAK)[],
): StructureLevel[] {
  return numberLevels(
    rows.map(
      (row): LevelValues => (row === BREAK ? breakFor(breakMinutes * 60) : gameLevel(...row, minutes * 60)),
    ),
  )
}

/** Short structures for a small evening game. */
export const QUICK_BLIND_STRUCTURES: readonly ReadyStructure[] = [
  {
    name: 'Турбо',
    levels: quickStructure(10, 5, [
      [25, 50, 0],
      [50, 100, 0],
      [100, 200, 25],
      [150, 300, 50],
      BREAK,
      [200, 400, 50],
      [300, 600, 75],
      [400, 800, 100],
      [500, 1000, 150],
      [600, 1200, 200],
    ]),
  },
  {
    name: 'Стандарт',
    levels: quickStructure(15, 10, [
      [25, 50, 0],
      [50, 100, 0],
      [75, 150, 0],
      [100, 200, 25],
      BREAK,
      [150, 300, 50],
      [200, 400, 50],
      [300, 600, 75],
      [400, 800, 100],
      BREAK,
      [500, 1000, 100],
      [600, 1200, 200],
    ]),
  },
  {
    name: 'Deep Stack',
    levels: quickStructure(20, 15, [
      [25, 50, 0],
      [50, 100, 0],
      [75, 150, 0],
      [100, 200, 25],
      BREAK,
      [125, 250, 25],
      [150, 300, 50],
      [200, 400, 50],
      [250, 500, 75],
      BREAK,
      [300, 600, 75],
      [400, 800, 100],
      [500, 1000, 100],
      [600, 1200, 200],
    ]),
  },
]

/*
 * Pins down the arithmetic and the numbering of blind structures. Small builders make rows,
 * `numberLevels` or `editedLevels` turns them into a structure, and `brief` and `order` shrink the
 * result to a string that is easy to compare. The later cases check how a level is found again
 * after an edit, and how the sale limits move along with it.
 */
import { describe, expect, it } from 'vitest'
import {
  addBreak,
  addLevel,
  bigBlindToPlay,
  breakFor,
  describeFault,
  editedLevels,
  findLevelAgain,
  gameLevel,
  insertLevelAfter,
  type LevelValues,
  moveLevel,
  moveSales,
  numberLevels,
  readLevels,
  removeLevel,
  type StructureLevel,
  totalLevels,
  updateLevelField,
} from './levels.ts'

/**
 * The ante equals the big blind unless given, and the duration is 1200. An expected 900 therefore
 * shows that the module's own default was used, not the row's time.
 */
const level = (small: number, big: number, ante = big) => gameLevel(small, big, ante, 1200)
const pause = breakFor(600)

/**
 * A missing row gives undefined instead of throwing, so the comparison itself reports it.
 */
const brief = (row?: LevelValues) => row && `${row.small_blind}/${row.big_blind} ${row.ante} ${row.duration}`
const order = (rows: readonly StructureLevel[]) =>
  rows.map((row) => `${row.level}:${row.is_break ? 'break' : row.big_blind}`).join(' ')

describe('a level inserted after a row', () => {
  // Between two levels each value is the rounded mean: 25 and 50 give 37.5, so 38. With no level
  // next, both blinds come from the big blind: 200 gives 266 (133 %) and 300 (150 %). After a
  // break the last played big blind becomes the small one and is doubled, the ante stays, and the
  // time is the default 900.
  it.each([
    ['lies halfway between two levels', [level(100, 200), level(200, 400)], 0, '150/300 300 1200'],
    ['rounds halves up', [level(25, 50), level(50, 100)], 0, '38/75 75 1200'],
    ['steps up before a break', [level(100, 200), pause], 0, '266/300 300 1200'],
    ['steps up at the end', [level(400, 800)], 0, '1064/1200 1200 1200'],
    ['continues the level before a break', [level(400, 800), pause], 1, '800/1600 800 900'],
    ['continues it over several breaks', [level(400, 800), pause, pause], 2, '800/1600 800 900'],
    ['starts at zero after a leading break', [pause, level(100, 200)], 0, '0/0 0 900'],
  ])('%s', (_, rows, index, expected) => {
    const levels = insertLevelAfter(numberLevels(rows), index)
    expect(brief(levels[index + 1])).toBe(expected)
    // Numbers must run from 1 without gaps, so the rows behind the new one have all shifted by
    // one.
    expect(levels.map((row) => row.level)).toEqual(levels.map((_, position) => position + 1))
  })
})

it('adds a level that continues the last one, also after a break', () => {
  const rows = numberLevels([level(400, 800), pause])
  // The break is skipped and 400/800 is continued: 800 × 1.5 = 1200, 800 × 2 = 1600, and the ante
  // grows by half to 1200.
  expect(brief(addLevel(rows).at(-1))).toBe('1200/1600 1200 900')
  expect(brief(addLevel(rows, 1500).at(-1))).toBe('1200/1600 1200 1500')
  // With no level to continue, a break of zeros stands in, hence zero blinds.
  expect(brief(addLevel([]).at(-1))).toBe('0/0 0 900')
  expect(order(addBreak(rows))).toBe('1:800 2:break 3:break')
})

it('renumbers after moving and removing, keeps the last row, and leaves the given list alone', () => {
  const rows = numberLevels([level(50, 100), pause, level(100, 200)])
  expect(order(moveLevel(rows, 2, 'up'))).toBe('1:100 2:200 3:break')
  // There is no neighbour beyond either end, so the order stays as it was.
  expect(order(moveLevel(rows, 0, 'up'))).toBe(order(rows))
  expect(order(moveLevel(rows, 2, 'down'))).toBe(order(rows))
  expect(order(removeLevel(rows, 0))).toBe('1:break 2:200')
  expect(removeLevel(rows.slice(0, 1), 0)).toHaveLength(1)
  // Checked after all the calls above, since a change made in place would show only here.
  expect(order(rows)).toBe('1:100 2:break 3:200')
})

it('reads what is typed into a row', () => {
  const rows = numberLevels([level(50, 100)])
  expect(updateLevelField(rows, 0, 'minutes', '15')[0]?.duration).toBe(900)
  // A decimal comma is accepted: 10.5 × 60 = 630 seconds.
  expect(updateLevelField(rows, 0, 'minutes', '10,5')[0]?.duration).toBe(630)
  expect(updateLevelField(rows, 0, 'minutes', '')[0]?.duration).toBe(0)
  // Chips are whole numbers, so the fraction is dropped.
  expect(updateLevelField(rows, 0, 'big_blind', '150.5')[0]?.big_blind).toBe(150)
})

it('fills the gaps of a stored list and totals it', () => {
  const levels = readLevels([
    { big_blind: 100, id: 'row' },
    { level: 5, is_break: true, duration: 630 },
  ])
  // The first row lacks a number and a duration and gets its position and 900. The second keeps
  // its stored 5 although it stands second. The foreign `id` is dropped.
  expect(levels).toEqual([
    { level: 1, small_blind: 0, big_blind: 100, ante: 0, duration: 900, is_break: false },
    { level: 5, small_blind: 0, big_blind: 0, ante: 0, duration: 630, is_break: true },
  ])
  // 900 + 630 = 1530 seconds are 25.5 minutes, rounded down.
  expect(totalLevels(levels)).toEqual({ levels: 1, breaks: 1, minutes: 25, highestBigBlind: 100 })
  expect(readLevels({ level: 1 })).toEqual([])
})

it('measures stacks by the level to come, before the start, in a break and while there are antes alone', () => {
  const onlyAntes = gameLevel(0, 0, 25, 1200)
  const levels = numberLevels([onlyAntes, level(100, 200), pause, level(200, 400), pause])
  // Null counts as level 1, whose big blind is 0, so the search goes on to 200. The break at 3
  // looks ahead to 400. At 5 only a break is left, and the undefined result becomes 0 here.
  expect([null, 1, 2, 3, 4, 5].map((current) => bigBlindToPlay(levels, current) ?? 0)).toEqual([
    200, 200, 200, 400, 400, 0,
  ])
})

describe('what begins or ends with a level', () => {
  // A zero stands for a break, so number 7 is the break and 1000 is level 6.
  const blinds = [100, 200, 400, 600, 800, 1000, 0, 2000, 3000]
  const structure = (bigBlinds: number[]) =>
    numberLevels(bigBlinds.map((big) => (big ? gameLevel(big / 2, big, 0, 1200) : pause)))
  // These rows carry keys equal to their numbers, by which edits are traced. A list fresh from
  // `structure` has none and is matched by blinds instead.
  const before = editedLevels(structure(blinds))
  const sales = { reentry_end_level: 6, additional_start_level: 7, additional_level: 7 }

  // `current` is where level 5 ends up; `sales` lists the re-entry end, then the first and last
  // add-on level. Without the break at 7, the add-on start moves to the next level, now 7, while
  // its end would fall back to 6; the larger is taken, so both are 7.
  it.each<[name: string, after: StructureLevel[], current: number, sales: number[]]>([
    ['follows a level that is put in before it', insertLevelAfter(before, 1), 6, [7, 8, 8]],
    ['ends earlier when its last level is gone', removeLevel(before, 5), 5, [5, 6, 6]],
    ['goes with a break that is moved', moveLevel(before, 6, 'up'), 5, [7, 6, 6]],
    ['goes on in the next level when the break is gone', removeLevel(before, 6), 5, [6, 7, 7]],
    [
      'follows although its level is edited',
      updateLevelField(insertLevelAfter(before, 1), 6, 'ante', 5),
      6,
      [7, 8, 8],
    ],
    [
      'lies at the nearest blinds of another structure',
      structure([50, 100, 0, 300, 500, 700, 950, 0, 1500]),
      6,
      [7, 8, 8],
    ],
    ['lies after the break of one without breaks', structure([500, 1000, 1900, 4000]), 2, [2, 3, 3]],
  ])('%s', (_, after, current, expected) => {
    expect(findLevelAgain(5, before, after)).toBe(current)
    expect(Object.values(moveSales(sales, before, after))).toEqual(expected)
  })

  it('stays where there is no such level', () => {
    // Level 20 isn't in the structure, and null and 0 name no level, so all three come back
    // untouched.
    const none = { reentry_end_level: 20, additional_start_level: null, additional_level: 0 }
    expect(moveSales(none, before, removeLevel(before, 0))).toEqual(none)
  })
})

// The tested row stands second, hence «Уровень 2». Antes alone can be played, but a small blind
// without a big one can't.
it.each([
  [level(100, 0), 'Уровень 2: укажите большой блайнд'],
  [level(300, 200), 'Уровень 2: малый блайнд больше большого'],
  [gameLevel(100, 200, 0, 0), 'Уровень 2: укажите время'],
  [breakFor(0), 'Уровень 2: укажите время'],
  [level(0, 200, 0), null],
  [gameLevel(0, 0, 100, 1200), null],
  [gameLevel(100, 0, 100, 1200), 'Уровень 2: укажите большой блайнд'],
])('names the level that nobody could play', (row, fault) => {
  expect(describeFault(numberLevels([level(50, 100), row, pause]))).toBe(fault)
})

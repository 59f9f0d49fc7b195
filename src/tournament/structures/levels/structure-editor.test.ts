/*
 * Checks the rules for adding, editing and removing single rows: what the next level proposes,
 * where a new row lands and which numbers the others then have.
 */
import { expect, it } from 'vitest'
import { breakFor, editedLevels, gameLevel, numberLevels, type StructureLevel } from './levels.ts'
import { addRow, canAddBreak, editRow, proposeNextLevel, removeRow } from './structure-editor.ts'

const level = (big: number) => gameLevel(big / 2, big, big, 1200)
const order = (rows: readonly StructureLevel[]) =>
  rows.map((row) => `${row.level}:${row.is_break ? `break ${row.duration}` : row.big_blind}`).join(' ')

// Below a big blind of 1000 the step is 2, so 400/800 gives 800/1600 even with a break behind it.
// From 1000 on it is 1.5: 500/1000 gives 750/1500.
it.each([
  [[], 100, 200],
  [[level(800), breakFor(600)], 800, 1600],
  [[level(1000)], 750, 1500],
])('proposes a step up with an ante as large as the big blind', (rows, small, big) => {
  expect(proposeNextLevel(numberLevels(rows))).toEqual(gameLevel(small, big, big, 1200))
})

it('puts a break right after the last level and a level at the end', () => {
  const rows = numberLevels([level(100), level(200), breakFor(600)])
  // The last level is 2, so the new break takes 3 and pushes the older one to 4.
  expect(order(addRow(rows, breakFor(900)))).toBe('1:100 2:200 3:break 900 4:break 600')
  expect(order(addRow(rows, level(400)))).toBe('1:100 2:200 3:break 600 4:400')
  expect(order(addRow([], level(100)))).toBe('1:100')
  expect(canAddBreak(numberLevels([breakFor(600)]))).toBe(false)
})

it('keeps the number of an edited row and closes the gap of a removed one', () => {
  const rows = editedLevels(numberLevels([level(100), level(200), level(400)]))
  // The key 2 finds the second row, and a duration of zero is replaced by 600.
  expect(order(editRow(rows, 2, breakFor(0)))).toBe('1:100 2:break 600 3:400')
  expect(order(removeRow(rows, 2))).toBe('1:100 2:400')
})

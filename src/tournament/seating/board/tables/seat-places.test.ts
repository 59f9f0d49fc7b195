/*
 * Checks `placeSeats` by drawing its result as three rows of text and comparing them with a
 * picture for each table size.
 */
import { expect, it } from 'vitest'
import { placeSeats } from './seat-places.ts'

/** The table as text: each seat by its last digit. */
function draw(count: number) {
  const { columns, places } = placeSeats(count)
  const rows = [1, 2, 3].map(() => Array.from({ length: columns }, () => ' '))
  for (const [index, { row, column }] of places.entries()) {
    const line = rows[row - 1] ?? []
    // Fails when two seats share a place, and also when a place lies outside the grid, where the
    // value is undefined instead of a blank.
    expect(line[column - 1]).toBe(' ')
    line[column - 1] = String((index + 1) % 10)
  }
  return rows.map((line) => line.join('').trimEnd())
}

it.each([
  [2, ['', '2     1', '']],
  [6, ['  6 1', '5     2', '  4 3']],
  [7, ['  7 1', '6     2', ' 5 4 3']],
  [8, ['7 8 1 2', '6     3', '  5 4']],
  [9, ['8 9 1 2', '7     3', ' 6 5 4']],
  [10, ['9 0 1 2', '8     3', '7 6 5 4']],
])('%i players sit clockwise from the croupier’s left hand', (count, drawing) => {
  expect(draw(count)).toEqual(drawing)
})

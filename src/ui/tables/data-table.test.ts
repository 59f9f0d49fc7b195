/*
 * Checks how rows are sorted, which order a press on a heading leads to, and how a search matches
 * words, the first two with one small set of rows and two columns.
 */
import { expect, it } from 'vitest'
import { isFound } from '../lists/search.ts'
import { type Column, nextOrder, sortRows } from './data-table.ts'

/**
 * Upper and lower case, 2 beside 10, a Ё, a missing figure and a negative one: each could upset a
 * simpler comparison.
 */
const rows = [
  { name: 'Стол 10', chips: 500 },
  { name: 'стол 2', chips: null },
  { name: 'Ёлкин', chips: 1200 },
  { name: 'Егоров', chips: -3 },
]
const name: Column<(typeof rows)[number]> = { id: 'name', heading: 'Имя', value: (row) => row.name }
const chips: Column<(typeof rows)[number]> = {
  id: 'chips',
  heading: 'Фишки',
  value: (row) => row.chips,
  isFigure: true,
}
const sorted = (by: string, isDescending = false) =>
  sortRows(rows, [name, chips], { by, isDescending }).map((row) => row.name)

it('sorts words as a reader would and figures by size, those without one last', () => {
  // By bare character codes Ё would come before Е, and 10 before 2.
  expect(sorted('name')).toEqual(['Егоров', 'Ёлкин', 'стол 2', 'Стол 10'])
  expect(sorted('chips')).toEqual(['Егоров', 'Стол 10', 'Ёлкин', 'стол 2'])
  // Only the figures turn round: `sortRows` puts missing values last before it applies the
  // direction.
  expect(sorted('chips', true)).toEqual(['Ёлкин', 'Стол 10', 'Егоров', 'стол 2'])
  expect(sorted('unknown')).toEqual(rows.map((row) => row.name))
})

it('begins with the largest figure or the first letter, and turns round', () => {
  expect(nextOrder(chips)).toEqual({ by: 'chips', isDescending: true })
  expect(nextOrder(chips, { by: 'chips', isDescending: true })).toEqual({ by: 'chips', isDescending: false })
  // Another column starts with its own direction and doesn't inherit the last one.
  expect(nextOrder(name, { by: 'chips', isDescending: true })).toEqual({ by: 'name', isDescending: false })
})

it.each([
  ['', true],
  ['  артем ', true],
  ['ПОЛНОЧЬ  семёнов', true],
  ['семенова', false],
])('looks for «%s» word by word', (searched, found) => {
  // The words may lie in different fields, here the club and the name, and a null among them does
  // no harm.
  expect(isFound(searched, 'Артём  Семёнов', null, 'клуб «Полночь»')).toBe(found)
})

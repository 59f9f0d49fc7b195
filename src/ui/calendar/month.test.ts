/*
 * Checks the calendar's date arithmetic: weeks that start on Monday, the six-week grid and the
 * reading of date keys.
 */
import dayjs from 'dayjs'
import { expect, it } from 'vitest'
import { buildMonthGrid, fromDateKey, monthOf, toDateKey, weekOf } from './month.ts'

it('lays weeks and months out from Monday', () => {
  expect(weekOf(dayjs('2025-01-19')).map((day) => day.date())).toEqual([13, 14, 15, 16, 17, 18, 19])
  // 1 June 2025 is a Sunday, so six cells stay blank; 1 September is a Monday.
  expect([monthOf(dayjs('2025-06-20')), monthOf(dayjs('2025-09-01'))].map(({ blanks }) => blanks)).toEqual([
    6, 0,
  ])
})

it.each([
  ['begins on a Monday, with two weeks of March', 2027, 1, 0, 14],
  ['begins on a Sunday', 2027, 7, 6, 5],
  ['the year turns', 2027, 0, 4, 7],
])('shows a month in six whole weeks: %s', (_, year, month, before, after) => {
  const cells = buildMonthGrid(year, month)
  const current = cells.map(({ isCurrentMonth }) => isCurrentMonth)
  // 41 is the last index of 42 cells, so the difference counts the days after the month: February
  // 2027 gives 41 - 27 = 14.
  expect([cells.length, current.indexOf(true), 41 - current.lastIndexOf(true)]).toEqual([42, before, after])
  expect(cells[before]?.date.isSame(new Date(year, month), 'day')).toBe(true)
  expect(cells.every(({ date }, index) => date.day() === (index + 1) % 7)).toBe(true)
})

it('reads only days and months from an address', () => {
  expect(['2027-02-28', '2027-02'].map((key) => toDateKey(fromDateKey(key) ?? dayjs(0)))).toEqual([
    '2027-02-28',
    '2027-02-01',
  ])
  // 30 February rolls over into March, so its key no longer matches.
  expect([null, '', 'tomorrow', '2027-02-30', '1'].map(fromDateKey)).toEqual(Array(5).fill(undefined))
})

/*
 * Pins Monday as the first day of the week for both helpers.
 */
import dayjs from 'dayjs'
import { expect, it } from 'vitest'
import { monthOf, weekOf } from './month.ts'

it('lays weeks and months out from Monday', () => {
  expect(weekOf(dayjs('2025-01-19')).map((day) => day.date())).toEqual([13, 14, 15, 16, 17, 18, 19])
  // 1 June 2025 is a Sunday: (0 + 7 - 1) % 7 leaves 6 blanks.
  expect([monthOf(dayjs('2025-06-20')), monthOf(dayjs('2025-09-01'))].map(({ blanks }) => blanks)).toEqual([
    6, 0,
  ])
})

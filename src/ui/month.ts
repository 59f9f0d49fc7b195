import type { Dayjs } from 'dayjs'

const WEEK = 7

const daysFrom = (first: Dayjs, count: number) =>
  Array.from({ length: count }, (_, index) => first.add(index, 'day'))

const daysSinceMonday = (day: Dayjs) => (day.day() + WEEK - 1) % WEEK

/** From Monday to Sunday. */
export const weekOf = (day: Dayjs) => daysFrom(day.startOf('day').subtract(daysSinceMonday(day), 'day'), WEEK)

/** The days of a month, and how many cells stay blank before the first. */
export function monthOf(day: Dayjs) {
  const first = day.startOf('month')
  return { blanks: daysSinceMonday(first), days: daysFrom(first, first.daysInMonth()) }
}

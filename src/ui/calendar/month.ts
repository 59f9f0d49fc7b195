import dayjs, { type Dayjs } from 'dayjs'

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

export interface MonthCell {
  date: Dayjs
  isCurrentMonth: boolean
}

/** Enough for every month: what stands below doesn't move when it is turned. */
const WEEKS = 6

/** A month (0 to 11) in whole weeks, with the days before and after it. */
export function buildMonthGrid(year: number, month: number): MonthCell[] {
  const first = dayjs(new Date(year, month))
  return daysFrom(first.subtract(daysSinceMonday(first), 'day'), WEEKS * WEEK).map((date) => ({
    date,
    isCurrentMonth: date.isSame(first, 'month'),
  }))
}

/** A day on the spot, as addresses and lists name it. */
export const toDateKey = (date: Dayjs) => date.format('YYYY-MM-DD')

/** The day, or a month's first, that a key names; undefined for anything else. */
export function fromDateKey(key: string | null): Dayjs | undefined {
  const date = dayjs(key)
  return key && date.isValid() && toDateKey(date).startsWith(key) ? date : undefined
}

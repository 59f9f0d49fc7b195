import dayjs from 'dayjs'

export const PERIODS = [
  { value: 'all', label: 'Всё время' },
  { value: 'today', label: 'Сегодня' },
  { value: 'week', label: 'Последняя неделя' },
  { value: 'month', label: 'Последний месяц' },
] as const

export type Period = (typeof PERIODS)[number]['value']

/** By the device's calendar. A day that the last month doesn't have counts on into this one. */
function beginOf(period: Exclude<Period, 'all'>, now: Date): Date {
  if (period === 'today') return dayjs(now).startOf('day').toDate()
  if (period === 'week') return dayjs(now).subtract(7, 'day').toDate()
  const month = new Date(now)
  month.setMonth(month.getMonth() - 1)
  return month
}

/** When the earliest of what is wanted happened; undefined without a limit. */
export const earliestOf = (period: Period, now: Date) =>
  period === 'all' ? undefined : beginOf(period, now).toISOString()

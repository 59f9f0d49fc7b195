import dayjs from 'dayjs'

export type RatingPeriod = 'all' | 'month' | 'week'

export const RATING_PERIODS = [
  { value: 'all', label: 'Всё время' },
  { value: 'month', label: 'Месяц' },
  { value: 'week', label: 'Неделя' },
] as const satisfies { value: RatingPeriod; label: string }[]

/** Changes since then count: since the first of this month, or for seven days. Of all time none are told. */
export function startOfPeriod(period: RatingPeriod, now: Date): Date | null {
  if (period === 'all') return null
  const today = dayjs(now)
  return (period === 'month' ? today.startOf('month') : today.subtract(7, 'day')).toDate()
}

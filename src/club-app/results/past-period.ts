import dayjs from 'dayjs'
import { fromDateKey } from '@/ui/calendar/month.ts'

/**
 * What was played in a period, as the address names it: the last `week` or `month`, a month (2027-01) or a day
 * (2027-01-31); all for anything else. By the days on the spot: a game after midnight belongs to the day that has begun.
 */
export function pastSpan(period: string | null, now: Date): { from?: Date; to?: Date } {
  // Whole days, so that the same question isn't asked anew each moment.
  if (period === 'week' || period === 'month')
    return { from: dayjs(now).subtract(1, period).startOf('day').toDate() }
  const from = fromDateKey(period)
  return from ? { from: from.toDate(), to: from.add(1, isDay(period) ? 'day' : 'month').toDate() } : {}
}

export const isDay = (period: string | null) => /^\d+-\d+-\d+$/.test(period ?? '')

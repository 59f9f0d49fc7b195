import dayjs from 'dayjs'

/** The last month or week, or a month or day that was chosen. */
export type PastPeriod =
  { kind: 'all' | 'month' | 'week' } | { kind: 'month of'; value: string } | { kind: 'day'; value: string }

/** By the days on the spot: a game after midnight belongs to the day that has begun. */
export function pastSpan(period: PastPeriod, now = new Date()): { from?: Date; to?: Date } {
  switch (period.kind) {
    case 'all':
      return {}
    case 'week':
    case 'month':
      // Whole days, so that the same question isn't asked anew each moment.
      return { from: dayjs(now).subtract(1, period.kind).startOf('day').toDate() }
    case 'month of':
    case 'day': {
      const from = dayjs(period.value)
      return { from: from.toDate(), to: from.add(1, period.kind === 'day' ? 'day' : 'month').toDate() }
    }
  }
}

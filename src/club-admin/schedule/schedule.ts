import dayjs, { type Dayjs } from 'dayjs'
import type { FeeColumns } from '@/tournament/record/fields.ts'
import type { EntryCounts } from '@/tournament/record/money.ts'
import { isPlayed } from '@/tournament/record/play-order.ts'
import { isAhead, isFinished } from '@/tournament/record/statuses.ts'

interface ScheduledTournament extends FeeColumns {
  id: string
  name: string
  status: string
  is_archived: boolean
  is_forgotten: boolean
  /** Older ones may lack it. */
  start_time: string | null
  max_players: number | null
  tournament_format: string | null
  counts: Pick<EntryCounts, 'entries'>
}

const MOST_UPCOMING = 10
const WEEK = 7

/** Calendar days from today to the day of the start: 1 is tomorrow, however few hours away. */
export const daysUntil = (start: string | Date, now: Date) =>
  dayjs(start).startOf('day').diff(dayjs(now).startOf('day'), 'day')

/** Everything that the schedule shows, as of `now` and in the order of starts; the archive has no part in it. */
export function planSchedule(tournaments: readonly ScheduledTournament[], now: Date) {
  const today = dayjs(now).startOf('day')
  const current = tournaments.filter((one) => !one.is_archived)
  const dated = current
    .filter((one) => one.start_time)
    .map((one) => ({ ...one, start: dayjs(one.start_time) }))
    .sort((a, b) => a.start.valueOf() - b.start.valueOf())
  const startingFrom = (from: Dayjs, to: Dayjs) =>
    dated.filter(({ start }) => !start.isBefore(from) && !start.isAfter(to))
  const aheadWithin = (days: number) =>
    startingFrom(today, today.add(days, 'day')).filter(({ status }) => isAhead(status)).length
  const onDay = (day: Dayjs) => dated.filter(({ start }) => start.isSame(day, 'day'))

  return {
    running: current.filter(isPlayed),
    today: onDay(today),
    upcoming: dated.filter((one) => one.start.isAfter(now) && isAhead(one.status)).slice(0, MOST_UPCOMING),
    in7Days: aheadWithin(7),
    in30Days: aheadWithin(30),
    perWeek: startingFrom(today.subtract(4 * WEEK, 'day'), today).length / 4,
    completed: current.filter(({ status }) => isFinished(status)).length,
    undated: current.filter((one) => !one.start_time && isAhead(one.status)),
    onDay,
  }
}

export type Schedule = ReturnType<typeof planSchedule>
export type DatedTournament = Schedule['upcoming'][number]

/** Per cent of the places that are taken; none without a limit. */
export function fillOf({ max_players, counts }: Pick<ScheduledTournament, 'max_players' | 'counts'>) {
  return max_players ? Math.min(100, Math.round((counts.entries / max_players) * 100)) : null
}

const HOT_FROM = 70

export const isHot = (tournament: Pick<ScheduledTournament, 'max_players' | 'counts'>) =>
  (fillOf(tournament) ?? 0) > HOT_FROM

/** Where there is little room: 1500 is «1.5k». */
export function formatFeeShort(fee: number | null | undefined) {
  if (!fee || fee < 1000) return String(fee ?? 0)
  return `${(fee / 1000).toFixed(fee % 1000 ? 1 : 0)}k`
}

import dayjs from 'dayjs'
import { groupBy } from '@/core/group-by.ts'

export type AuditCategory = 'tournament' | 'player' | 'rating' | 'staff' | 'finance' | 'system'
export type AuditAction = 'create' | 'start' | 'finish' | 'register' | 'update'

/** Something that happened in the club. */
export interface AuditEntry {
  id: string
  happened_at: string
  action: AuditAction
  category: AuditCategory
  description: string
  actor: string
  /** Whom it was about. */
  player: { id: string; name: string; avatar_url: string | null } | null
  meta: { elo_change: number; position?: number | null } | null
}

/** How much happened in a period. */
export interface AuditFigures {
  total: number
  actors: number
  /** Days on which something happened. */
  active_days: number
  categories: Partial<Record<AuditCategory, number>> | null
  /** The last days, by their dates. */
  days: Record<string, { events: number; players: number }> | null
}

export const AUDIT_PERIODS = [
  { value: '7d', label: '7 дней', days: 7 },
  { value: '30d', label: '30 дней', days: 30 },
  { value: '90d', label: '90 дней', days: 90 },
  { value: 'all', label: 'Все', days: 9999 },
] as const

export type AuditPeriod = (typeof AUDIT_PERIODS)[number]['value']

const daysOf = (period: AuditPeriod) => AUDIT_PERIODS.find(({ value }) => value === period)?.days ?? 0

/** The midnight that began the day so long ago. */
export const startOfPeriod = (period: AuditPeriod, now: Date) =>
  dayjs(now).startOf('day').subtract(daysOf(period), 'day')

const MOST_DAYS_DRAWN = 30

/** How much happened on each of the last days, today's last. */
export function listDays({ days }: AuditFigures, period: AuditPeriod, now: Date) {
  const shown = Math.min(daysOf(period), MOST_DAYS_DRAWN)
  return Array.from({ length: shown }, (_, index) => {
    const day = dayjs(now).subtract(shown - 1 - index, 'day')
    return { date: day.format('DD.MM'), events: 0, players: 0, ...days?.[day.format('YYYY-MM-DD')] }
  })
}

export type AuditDay = ReturnType<typeof listDays>[number]

/** Under their dates, in the order of the log. */
export const groupByDate = (entries: readonly AuditEntry[]) => [
  ...groupBy(entries, ({ happened_at }) => dayjs(happened_at).format('DD MMMM YYYY')),
]

import dayjs from 'dayjs'
import { groupBy } from '@/core/group-by.ts'
import { isFinished, isLive } from '@/tournament/record/statuses.ts'
import { plainText } from '@/ui/lists/search.ts'
import { formatNumber, formatSigned } from '@/ui/text/format.ts'

export type AuditCategory = 'tournament' | 'player' | 'rating' | 'staff' | 'finance' | 'system'
export type AuditAction = 'create' | 'start' | 'finish' | 'register' | 'update'

interface Person {
  id: string
  name: string
  avatar_url: string | null
}

/** Something that happened in the club, told from what it has left in the records. */
export interface AuditEntry {
  id: string
  timestamp: string
  action: AuditAction
  category: AuditCategory
  description: string
  actor: string
  /** Whose picture stands beside it. */
  person?: Person
  meta?: { elo_change: number; position?: number | null }
}

/** What the log is put together from. */
interface ClubRecords {
  tournaments: {
    id: string
    name: string
    status: string
    created_at: string
    started_at: string | null
    finished_at: string | null
  }[]
  registrations: { id: string; tournament_id: string; created_at: string; player: Person | null }[]
  results: {
    id: string
    tournament_id: string | null
    created_at: string
    position: number | null
    elo_change: number | null
    player: Person | null
  }[]
  /** Ratings that somebody has set by hand. */
  corrections: {
    id: string
    created_at: string
    rating_before: number
    rating_after: number
    reason: string
    corrected_by: string | null
    player: Person
  }[]
}

type Tournament = ClubRecords['tournaments'][number]

function tellTournament({ id, name, status, created_at, started_at, finished_at }: Tournament): AuditEntry[] {
  const told = (kind: string, timestamp: string, action: AuditAction, verb: string, actor: string) => ({
    id: `t-${kind}-${id}`,
    timestamp,
    action,
    category: 'tournament' as const,
    description: `${verb} турнир «${name}»`,
    actor,
  })
  return [
    told('create', created_at, 'create', 'Создан', 'Система'),
    ...(isLive(status) && started_at ? [told('start', started_at, 'start', 'Запущен', 'Директор')] : []),
    ...(isFinished(status) && finished_at
      ? [told('finish', finished_at, 'finish', 'Завершён', 'Директор')]
      : []),
  ]
}

/** Everything that happened, the latest first. */
export function buildAuditLog({
  tournaments,
  registrations,
  results,
  corrections,
}: ClubRecords): AuditEntry[] {
  const names = new Map(tournaments.map(({ id, name }) => [id, name]))
  const entries: AuditEntry[] = [
    ...tournaments.flatMap(tellTournament),
    ...registrations.map(({ id, tournament_id, created_at, player }): AuditEntry => {
      const actor = player?.name ?? 'Игрок'
      return {
        id: `r-${id}`,
        timestamp: created_at,
        action: 'register',
        category: 'player',
        description: `${actor} зарегистрирован в «${names.get(tournament_id) ?? 'турнир'}»`,
        actor,
        person: player ?? undefined,
      }
    }),
    ...results.map(({ id, created_at, position, elo_change, player }): AuditEntry => {
      const change = elo_change ?? 0
      return {
        id: `gr-${id}`,
        timestamp: created_at,
        action: 'update',
        category: 'rating',
        description: `${player?.name ?? 'Игрок'}: место ${position ?? '?'}, ELO ${formatSigned(change)}`,
        actor: 'Система',
        person: player ?? undefined,
        meta: { elo_change: change, position },
      }
    }),
    ...corrections.map(
      ({ id, created_at, rating_before, rating_after, reason, corrected_by, player }): AuditEntry => ({
        id: `rc-${id}`,
        timestamp: created_at,
        action: 'update',
        category: 'rating',
        description: `${player.name}: рейтинг исправлен на ${formatNumber(rating_after)}. ${reason}`,
        actor: corrected_by ?? 'Сотрудник',
        person: player,
        meta: { elo_change: rating_after - rating_before },
      }),
    ),
  ]
  return entries.sort((a, b) => Date.parse(b.timestamp) - Date.parse(a.timestamp))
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

export function inPeriod(log: readonly AuditEntry[], period: AuditPeriod, now: Date): AuditEntry[] {
  const since = startOfPeriod(period, now)
  return log.filter(({ timestamp }) => dayjs(timestamp).isAfter(since))
}

const MOST_DAYS_DRAWN = 30
const dayOf = (at: dayjs.ConfigType) => dayjs(at).format('YYYY-MM-DD')

export type DayCount = { date: string; events: number; players: number }

/** How much happened on each of the last days, today's last. */
export function countDays(entries: readonly AuditEntry[], period: AuditPeriod, now: Date): DayCount[] {
  const days = Math.min(daysOf(period), MOST_DAYS_DRAWN)
  const byDay = groupBy(entries, ({ timestamp }) => dayOf(timestamp))
  return Array.from({ length: days }, (_, index) => {
    const day = dayjs(now).subtract(days - 1 - index, 'day')
    const happened = byDay.get(dayOf(day)) ?? []
    return {
      date: day.format('DD.MM'),
      events: happened.length,
      players: happened.filter(({ category }) => category === 'player').length,
    }
  })
}

export function auditFigures(entries: readonly AuditEntry[], now: Date) {
  const today = dayjs(now).startOf('day')
  const yesterday = today.subtract(1, 'day')
  const since = (start: dayjs.Dayjs) =>
    entries.filter(({ timestamp }) => dayjs(timestamp).isAfter(start)).length
  const sinceToday = since(today)
  const activeDays = new Set(entries.map(({ timestamp }) => dayOf(timestamp))).size
  return {
    total: entries.length,
    today: sinceToday,
    /** Against yesterday. */
    trend: sinceToday - (since(yesterday) - sinceToday),
    actors: new Set(entries.map(({ actor }) => actor)).size,
    /** Over the days on which something happened. */
    perDay: Math.round(entries.length / Math.max(1, activeDays)),
  }
}

export function findEntries(
  entries: readonly AuditEntry[],
  category: AuditCategory | 'all',
  sought: string,
): AuditEntry[] {
  const text = plainText(sought)
  return entries.filter(
    (entry) =>
      (category === 'all' || entry.category === category) &&
      (plainText(entry.description).includes(text) || plainText(entry.actor).includes(text)),
  )
}

export const MOST_SHOWN = 150

/** Under their dates, in the order of the log. */
export const groupByDate = (entries: readonly AuditEntry[]) => [
  ...groupBy(entries.slice(0, MOST_SHOWN), ({ timestamp }) => dayjs(timestamp).format('DD MMMM YYYY')),
]

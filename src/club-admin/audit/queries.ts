/*
 * Reads the audit log with two live queries, one for a period's figures and one for its entries.
 * Both take the club and the start of the period from the same helper and follow the same
 * subjects, the club's tournaments and rating.
 */
import { keepPreviousData } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { deviceZone } from '@/core/device/time-zone.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import {
  type AuditCategory,
  type AuditEntry,
  type AuditFigures,
  type AuditPeriod,
  startOfPeriod,
} from './audit-log.ts'

/**
 * Limits the rows only. The exact count covers all matches, so the screen can say that 150 of 400
 * are shown.
 */
const MOST_SHOWN = 150

/**
 * The result is also part of the query keys. As the period starts at a midnight, the key stays the
 * same through the day; the bare current time would make a new key at each render. At noon on 15
 * May, '7d' starts at midnight on 8 May.
 */
const partOf = (clubId: string, period: AuditPeriod) => ({
  p_clan_id: clubId,
  p_since: startOfPeriod(period, new Date(backendNow())).toISOString(),
})

const follow = (clubId: string) => ({
  follows: [`club:${clubId}:tournaments`, `club:${clubId}:rating`] as const,
  gatherMs: 2000,
})

export function useAuditFigures(clubId: string, period: AuditPeriod) {
  const part = partOf(clubId, period)
  return useLiveQuery({
    queryKey: ['club-audit-figures', part],
    queryFn: async () => {
      const asked = { ...part, p_zone: deviceZone() }
      const figures = await unwrap(backendClient.rpc('get_audit_figures', asked).single())
      return figures as unknown as AuditFigures
    },
    ...follow(clubId),
  })
}

interface AuditFilter {
  period: AuditPeriod
  category: AuditCategory | 'all'
  /** As `plainText` gives it. */
  sought: string
}

/** The latest entries that a filter finds, and how many there are. */
export function useAuditLog(clubId: string, { period, category, sought }: AuditFilter) {
  const part = { ...partOf(clubId, period), p_sought: sought }
  return useLiveQuery({
    queryKey: ['club-audit-log', part, category],
    queryFn: async () => {
      const all = backendClient.rpc('get_audit_log', part, { count: 'exact' })
      // The id settles the order of entries with the same time, so the limit cuts between them the
      // same way at each reading.
      const { data, count, error } = await (category === 'all' ? all : all.eq('category', category))
        .order('happened_at', { ascending: false })
        .order('id')
        .limit(MOST_SHOWN)
      // The count is needed beside the rows, so the error is checked here and thrown for the query
      // to report.
      if (error) throw error
      return { entries: data as unknown as AuditEntry[], found: count ?? 0 }
    },
    // The rows stay while others are looked for.
    placeholderData: keepPreviousData,
    ...follow(clubId),
  })
}

import { useQuery } from '@tanstack/react-query'
import type { Dayjs } from 'dayjs'
import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'

const COLUMNS =
  `id, name, start_time, status, registration_open, participation_fee, buy_in, max_players, tournament_format, clan_id,
  tournament_counts(entries, rps_pool)` as const

/** With the months beside it, whose days stand at the edges of its weeks. */
async function loadCalendarMonth(month: Dayjs, ids?: string[]) {
  const first = month.subtract(1, 'month').toISOString()
  const end = month.add(2, 'months').toISOString()
  const rows = await readAllRows(() => {
    const published = backendClient
      .from('tournaments')
      .select(COLUMNS)
      .eq('is_published', true)
      .not('is_archived', 'is', true)
      .is('is_forgotten', false)
      .is('is_on_portal', true)
      .neq('status', 'cancelled')
      .gte('start_time', first)
      .lt('start_time', end)
      .order('start_time')
      .order('id')
    return ids ? published.in('id', ids) : published
  })
  return rows.map(({ tournament_counts: [counts], ...event }) => ({
    ...event,
    entries: counts?.entries ?? 0,
    rps_pool: counts?.rps_pool ?? 0,
  }))
}

/** A tournament of a public club, as the calendar shows it. */
export type CalendarEvent = Awaited<ReturnType<typeof loadCalendarMonth>>[number]

/** A month. Until it is read, the one beside it that was shown before knows its tournaments, too; others don't. */
export const useCalendarMonth = (month: Dayjs) =>
  useLiveQuery({
    queryKey: ['calendar', month.format('YYYY-MM')],
    queryFn: () => loadCalendarMonth(month),
    readRows: (ids) => loadCalendarMonth(month, ids),
    placeholderData: (events, before) =>
      Math.abs(month.diff(`${before?.queryKey[1]}-01`, 'month')) <= 1 ? events : undefined,
    follows: 'tournaments:published',
    gatherMs: 2000,
  })

const readClubs = () =>
  readAllRows(() =>
    backendClient
      .from('clans')
      .select('id, name, logo_url, primary_color')
      .eq('is_public', true)
      .order('name')
      .order('id'),
  )

export type CalendarClub = Awaited<ReturnType<typeof readClubs>>[number]

/** Every public club by its colour, also those that don't play this month. */
export const useCalendarClubs = () => useQuery({ queryKey: ['calendar', 'clubs'], queryFn: readClubs })

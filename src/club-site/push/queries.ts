import { useQuery } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'

const SHOWN_ENTRIES = 50

export const notificationLogKey = (clubId: string) => ['club', clubId, 'notification-log']

/** So long the backend offers a push again to a service that is disturbed. */
const LONGEST_WAIT_MS = 15 * 60_000

async function loadNotificationLog(clubId: string) {
  const entries = await unwrap(
    backendClient
      .from('notification_log')
      .select('id, event, title, body, recipients, sent, failed, waiting, created_at')
      .eq('clan_id', clubId)
      .order('created_at', { ascending: false })
      .limit(SHOWN_ENTRIES),
  )
  // A backend that was started anew meanwhile has forgotten what it was to offer again.
  return entries.map(({ waiting, failed, ...entry }) =>
    backendNow() - Date.parse(entry.created_at) < LONGEST_WAIT_MS
      ? { ...entry, failed, waiting }
      : { ...entry, failed: failed + waiting, waiting: 0 },
  )
}

/** What was sent by hand or has reached nobody, the newest first. */
export const useNotificationLog = (clubId: string) =>
  useQuery({ queryKey: notificationLogKey(clubId), queryFn: () => loadNotificationLog(clubId) })

export type NotificationLogEntry = Awaited<ReturnType<typeof loadNotificationLog>>[number]

async function countActiveMembers(clubId: string) {
  const { count, error } = await backendClient
    .from('clan_members')
    .select('id', { count: 'exact', head: true })
    .eq('clan_id', clubId)
    .eq('status', 'active')
    .eq('shares_contacts', true)
  if (error) throw error
  return count ?? 0
}

export const useActiveMemberCount = (clubId: string) =>
  useLiveQuery({
    queryKey: ['club', clubId, 'active-member-count'],
    queryFn: () => countActiveMembers(clubId),
    follows: `club:${clubId}:members`,
  })

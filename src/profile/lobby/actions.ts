import { useState } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { sendAdminPush } from '@/core/notifications/admin-push.ts'
import type { AdminPushEvent } from '@/core/notifications/admin-push-texts.ts'
import { useWriter } from '@/core/writing/use-write.ts'
import { changedRows } from '@/core/writing/write.ts'
import { toInstant } from '@/tournament/clock/clock.ts'
import { ENTRY_REQUESTS } from '@/tournament/seating/entries/entries.ts'
import { type OwnEntry, ownEntryKey } from './queries.ts'
import type { EntryRequest } from './requests.ts'

interface RequestTexts {
  done: string
  failed: string
  /** What the head of the club is told. */
  pushes: AdminPushEvent[]
}

const TEXTS: Record<EntryRequest, RequestTexts> = {
  reentry: {
    done: 'Запрос на Re-entry отправлен!',
    failed: 'Ошибка отправки запроса',
    pushes: ['reentry_request'],
  },
  addon: {
    done: 'Запрос на Доп. набор отправлен!',
    failed: 'Ошибка отправки запроса',
    pushes: ['addon_request'],
  },
  reentryAndAddon: {
    done: 'Запрос на Re-entry + Доп. набор отправлен!',
    failed: 'Ошибка отправки комбинированного запроса',
    pushes: ['reentry_request', 'addon_request'],
  },
  doubleAddon: {
    done: 'Запрос на x2 Доп. набор отправлен!',
    failed: 'Ошибка отправки x2 запроса',
    pushes: ['addon_request'],
  },
}

/** Asks the director for an entry, one request at a time; `sending` is the one that is on its way. */
export function useEntryRequests(entry: OwnEntry, tournament: { id: string; name: string }) {
  const write = useWriter()
  const [sending, setSending] = useState<EntryRequest>()

  async function ask(request: EntryRequest) {
    const { done, failed, pushes } = TEXTS[request]
    setSending(request)
    const rows = await write({
      name: `request of ${entry.id}`,
      send: () =>
        changedRows(
          backendClient
            .from('tournament_registrations')
            .update(ENTRY_REQUESTS[request](toInstant(backendNow())))
            .eq('id', entry.id),
        ),
      done,
      failed,
      reloads: [ownEntryKey(entry)],
    })
    setSending(undefined)
    const about = { tournamentId: tournament.id, tournamentName: tournament.name }
    if (rows) for (const event of pushes) sendAdminPush({ tournamentId: tournament.id }, { event, ...about })
  }
  return { ask, sending }
}

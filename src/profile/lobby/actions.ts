/*
 * Writes a player's request into his registration row and then notifies the admins. The kind of
 * request picks the messages and pushes from TEXTS, and from ENTRY_REQUESTS the function that
 * makes the changed columns for the present moment.
 */
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { sendAdminPush } from '@/core/notifications/admin-push.ts'
import type { AdminPushEvent } from '@/core/notifications/admin-push-texts.ts'
import { expectChange } from '@/core/writing/expected-changes.ts'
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

/**
 * The Record type makes the compiler demand texts for each kind of request. The combined request
 * sends two pushes; a double add-on sends the same single event as a plain one.
 */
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

/** Asks the director for an entry; it is shown as asked for at once. */
export function useEntryRequests(entry: OwnEntry, tournament: { id: string; name: string }) {
  const write = useWriter()
  return async (request: EntryRequest) => {
    const { done, failed, pushes } = TEXTS[request]
    // Made once and used for both the update and the expected change, so the shown entry carries
    // the same time as the stored one.
    const changes = ENTRY_REQUESTS[request](toInstant(backendNow()))
    // The expected change leaves a null entry null; spreading over it would make an entry of
    // nothing but the changed columns.
    const rows = await write({
      name: `request of ${entry.id}`,
      content: request,
      send: () =>
        changedRows(backendClient.from('tournament_registrations').update(changes).eq('id', entry.id)),
      expected: [expectChange<OwnEntry | null>(ownEntryKey(entry), (own) => own && { ...own, ...changes })],
      done,
      failed,
      reloads: [ownEntryKey(entry)],
    })
    // Pushes go out only if the write gave rows back, and nobody waits for them here.
    const about = { tournamentId: tournament.id, tournamentName: tournament.name }
    if (rows) for (const event of pushes) sendAdminPush({ tournamentId: tournament.id }, { event, ...about })
  }
}

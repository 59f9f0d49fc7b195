/*
 * Writes the account's voice settings, its own warnings and the delivery of announcements to the
 * backend. Settings saves pass through one queue shared by the whole module, while the other
 * writes go out on their own. The two hooks also bring the query cache in line with what was
 * written, through useWrite or directly.
 */
import { useQueryClient } from '@tanstack/react-query'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { useAuth } from '@/core/session/session.tsx'
import { expectChange } from '@/core/writing/expected-changes.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows, Refused } from '@/core/writing/write.ts'
import { wholeMinutes } from '../../structures/levels/levels.ts'
import { announcementsKey, intervalsKey, type VoiceAnnouncement, type VoiceTimeInterval } from './queries.ts'
import type { VoiceSettings } from './settings.ts'

/** Saves follow one another, so that the last one stays. */
let lastSave: Promise<unknown> = Promise.resolve()

/** What isn't named stays as another device of the account may just have set it. */
export function saveVoiceSettings(
  accountId: string | undefined,
  changes: Partial<VoiceSettings>,
): Promise<unknown> {
  // Refused before it joins the queue, so lastSave stays as it was.
  if (!accountId) return Promise.reject(new Refused('Необходимо войти в систему'))
  // The account's id comes last, so nothing in the changes can replace it.
  const row = { ...changes, user_id: accountId }
  const save = () => changedRows(backendClient.from('voice_settings').upsert(row, { onConflict: 'user_id' }))
  // Given for both outcomes, so a failed save doesn't block those after it. The caller gets the
  // outcome of its own save, not of an earlier one.
  lastSave = lastSave.then(save, save)
  return lastSave
}

export interface OwnWarning {
  seconds: number
  message: string
}

/**
 * The id comes from the caller: a repeat with the same id overwrites the row instead of adding a
 * second one.
 */
export function addInterval({ seconds, message }: OwnWarning, id: string) {
  // For 180 seconds the name is «За 3 мин 0 сек».
  const name = `За ${wholeMinutes(seconds)} мин ${seconds % 60} сек`
  return changedRows(
    backendClient.from('voice_time_intervals').upsert({ id, name, seconds, message, is_active: true }),
  )
}

export function useIntervalRemoval() {
  const { user } = useAuth()
  const queryKey = intervalsKey(user?.id)
  const [remove] = useWrite(
    async ({ id, message }: VoiceTimeInterval) => {
      await changedRows(backendClient.from('voice_time_intervals').delete().eq('id', id))
      return message
    },
    {
      reloads: [queryKey],
      done: (message) => ['Интервал удален', message],
      failed: 'Ошибка удаления интервала',
      // Describes the list without the row under the same key that is reloaded, so both concern
      // one cached list.
      expected: ({ id }) => [
        expectChange<VoiceTimeInterval[]>(queryKey, (rows) => rows.filter((row) => row.id !== id)),
      ],
    },
  )
  return remove
}

/** Notes that the hall has heard an announcement. */
export function useMarkDelivered(tournamentId: string | undefined) {
  const queries = useQueryClient()
  return useWrite(
    async (id: string) => {
      // Backend time, so that a device with a wrong clock doesn't shift the moment.
      const change = { delivered_at: new Date(backendNow()).toISOString() }
      await changedRows(backendClient.from('voice_announcements').update(change).eq('id', id))
      // Runs after the write has succeeded. A list that isn't cached stays so, as rows is
      // undefined then.
      queries.setQueryData<VoiceAnnouncement[]>(announcementsKey(tournamentId), (rows) =>
        rows?.map((row) => (row.id === id ? { ...row, ...change } : row)),
      )
    },
    { done: 'Объявление отмечено как доставленное', failed: 'Ошибка обновления статуса объявления' },
  )
}

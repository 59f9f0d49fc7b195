import { useQueryClient } from '@tanstack/react-query'
import { useRef } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { randomId } from '@/core/random-id.ts'
import { useAuth } from '@/core/session/session.tsx'
import { useWrite } from '@/core/writing/use-write.ts'
import { changedRows, Refused } from '@/core/writing/write.ts'
import { wholeMinutes } from '../../structures/levels/levels.ts'
import { announcementsKey, intervalsKey, type VoiceAnnouncement } from './queries.ts'
import type { VoiceSettings } from './settings.ts'

/** Saves follow one another, so that the last one stays. */
let lastSave: Promise<unknown> = Promise.resolve()

/** What isn't named stays as another device of the account may just have set it. */
export function saveVoiceSettings(
  accountId: string | undefined,
  changes: Partial<VoiceSettings>,
): Promise<unknown> {
  if (!accountId) return Promise.reject(new Refused('Необходимо войти в систему'))
  const row = { ...changes, user_id: accountId }
  const save = () => changedRows(backendClient.from('voice_settings').upsert(row, { onConflict: 'user_id' }))
  lastSave = lastSave.then(save, save)
  return lastSave
}

export function useIntervalActions() {
  const { user } = useAuth()
  const reloads = [intervalsKey(user?.id)]
  // Pressed again after a lost answer, the same one is stored.
  const next = useRef(randomId())

  const [add, isAdding] = useWrite(
    async (seconds: number, message: string) => {
      if (seconds <= 0 || !message.trim()) throw new Refused('Заполните все поля корректно')
      const name = `За ${wholeMinutes(seconds)} мин ${seconds % 60} сек`
      const row = { id: next.current, name, seconds, message, is_active: true }
      await changedRows(backendClient.from('voice_time_intervals').upsert(row))
      next.current = randomId()
      return true
    },
    { reloads, done: 'Интервал добавлен', failed: 'Ошибка добавления интервала' },
  )

  const [remove, isRemoving] = useWrite(
    async (id: string) => {
      await changedRows(backendClient.from('voice_time_intervals').delete().eq('id', id))
    },
    { reloads, done: 'Интервал удален', failed: 'Ошибка удаления интервала' },
  )

  return { add, remove, isBusy: isAdding || isRemoving }
}

/** Notes that the hall has heard an announcement. */
export function useMarkDelivered(tournamentId: string | undefined) {
  const queries = useQueryClient()
  return useWrite(
    async (id: string) => {
      const change = { delivered_at: new Date(backendNow()).toISOString() }
      await changedRows(backendClient.from('voice_announcements').update(change).eq('id', id))
      queries.setQueryData<VoiceAnnouncement[]>(announcementsKey(tournamentId), (rows) =>
        rows?.map((row) => (row.id === id ? { ...row, ...change } : row)),
      )
    },
    { done: 'Объявление отмечено как доставленное', failed: 'Ошибка обновления статуса объявления' },
  )
}

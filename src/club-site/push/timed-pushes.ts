import { useEffect, useRef, useState } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import type { Tables } from '@/core/backend/database.types.ts'
import { changedFields } from '@/core/forms/form-changes.ts'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { loadAdminPushSettings, saveAdminPushSettings } from '@/core/notifications/admin-push.ts'
import {
  loadPlayerPushSettings,
  loadPushTemplates,
  savePlayerPushSettings,
  savePushTemplates,
} from '@/core/notifications/club-push.ts'
import { DEFAULT_PUSH_TEMPLATES } from '@/core/notifications/club-push-texts.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { changedRows, unwrap } from '@/core/writing/write.ts'
import { toast } from '@/ui/toast.ts'

/**
 * Two kinds of pushes are sent by the clock, when no device of the club may be awake. The server sends them, so it
 * has to know what was set for them.
 */
export type TimedPushes = Omit<Tables<'club_timed_pushes'>, 'clan_id'>

/** What this device says about them. */
function readDevice(clubId: string): TimedPushes {
  const head = loadAdminPushSettings(clubId)
  const players = loadPlayerPushSettings(clubId)
  const { title, body } = loadPushTemplates(clubId).tournament_gameday
  return {
    reminds_head: head.enabled && Boolean(head.events.tournament_reminder),
    reminder_minutes: head.reminderMinutes,
    tells_gameday: players.enabled && Boolean(players.events.tournament_gameday),
    gameday_title: title,
    gameday_body: body,
  }
}

/** What the server does shows on this device, too. */
function adopt(clubId: string, timed: TimedPushes) {
  const head = loadAdminPushSettings(clubId)
  const players = loadPlayerPushSettings(clubId)
  const { title, body } = DEFAULT_PUSH_TEMPLATES.tournament_gameday
  saveAdminPushSettings(clubId, {
    reminderMinutes: timed.reminder_minutes,
    // Where all are off, the server has been told «off» whatever this one is.
    ...(head.enabled && { events: { ...head.events, tournament_reminder: timed.reminds_head } }),
  })
  if (players.enabled)
    savePlayerPushSettings(clubId, { events: { ...players.events, tournament_gameday: timed.tells_gameday } })
  savePushTemplates(clubId, {
    ...loadPushTemplates(clubId),
    tournament_gameday: { title: timed.gameday_title ?? title, body: timed.gameday_body ?? body },
  })
}

const readStored = (clubId: string) =>
  unwrap(
    backendClient
      .from('club_timed_pushes')
      .select('reminds_head, reminder_minutes, tells_gameday, gameday_title, gameday_body')
      .eq('clan_id', clubId),
  )

/** One row, or none as long as nobody has changed anything. */
export const useStoredTimedPushes = (clubId: string) =>
  useLiveQuery({
    queryKey: ['club', clubId, 'timed-pushes'],
    queryFn: () => readStored(clubId),
    follows: `club:${clubId}:pushes`,
  })

/** Makes a change of this device's settings: the server is told of what it has to know. */
export type ChangeSettings = (save: () => void) => void

/** Keeps server and device in step, whoever makes the change. */
export function useTimedPushes(clubId: string, stored: TimedPushes | undefined): ChangeSettings {
  const [untold] = useState(() => readDevice(clubId))
  const form = useSubmitForm({
    stored: stored ?? untold,
    submit: (changes, all) =>
      changedRows(
        backendClient
          .from('club_timed_pushes')
          .upsert({ clan_id: clubId, ...(stored ? changes : all) })
          .select('clan_id'),
      ),
    savesAtOnce: true,
    failed: 'Сервер не узнал об изменении. Напоминания придут по-старому',
  })

  const isOpen = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: only what is stored tells of others
  useEffect(() => {
    const isNews =
      stored && !form.isChanged && Object.keys(changedFields(readDevice(clubId), stored)).length > 0
    if (isNews && isOpen.current) toast.info('Напоминания изменили на другом устройстве')
    isOpen.current = true
  }, [JSON.stringify(stored)])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the values count by what they hold
  useEffect(() => {
    if (stored) adopt(clubId, form.values)
  }, [JSON.stringify(form.values)])

  return (save) => {
    const before = readDevice(clubId)
    save()
    form.set(changedFields(before, readDevice(clubId)))
  }
}

import { backendClient } from '@/core/backend/backend-client.ts'
import { useInstantForm } from '@/core/forms/use-instant-form.ts'
import { type ClubWords, templateOf } from '@/core/notifications/club-push-texts.ts'
import { useLiveQuery } from '@/core/reading/use-live-query.ts'
import { unwrap } from '@/core/writing/write.ts'
import { PLAYER_PUSH_EVENTS } from './events.ts'

const readSettings = (clubId: string) =>
  unwrap(backendClient.from('club_pushes').select().eq('clan_id', clubId).maybeSingle())

/** What the club has set; nothing as long as nobody has changed anything. */
export const usePushSettings = (clubId: string) =>
  useLiveQuery({
    queryKey: ['club', clubId, 'pushes'],
    queryFn: () => readSettings(clubId),
    follows: `club:${clubId}:pushes`,
  })

type Stored = ReturnType<typeof usePushSettings>['data']

const DEFAULTS = {
  tells_head: true,
  reentry_request: true,
  addon_request: true,
  new_registration: true,
  tournament_published: true,
  tournament_reminder: true,
  reminder_minutes: 60,
  table_balance_needed: true,
  player_eliminated: true,
  tells_players: true,
  tournament_new: true,
  tournament_gameday: true,
  tournament_results: true,
  rating_change: true,
}

/** The club's own wording of each push or, without one, the standard one. */
const wordsOf = (stored: Stored) =>
  Object.fromEntries(
    PLAYER_PUSH_EVENTS.flatMap(({ key }) =>
      Object.entries(templateOf(key, stored ?? null)).map(([part, text]) => [`${key}_${part}`, text]),
    ),
  ) as { [Words in keyof ClubWords]-?: string }

/** Each change is the club's at once, whichever device makes it. */
export const usePushForm = (clubId: string, stored: Stored) =>
  useInstantForm({
    stored: { ...DEFAULTS, ...stored, ...wordsOf(stored) },
    submit: (changes) =>
      unwrap(
        backendClient
          .from('club_pushes')
          .upsert({ clan_id: clubId, ...changes })
          .select('clan_id'),
      ),
    failed: 'Изменение не сохранено',
  })

export type PushForm = ReturnType<typeof usePushForm>

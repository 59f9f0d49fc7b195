import { readAllRows } from '@/core/backend/all-rows.ts'
import { backendClient } from '@/core/backend/backend-client.ts'
import { backendNow } from '@/core/backend/backend-time.ts'
import { createLogger } from '@/core/logger.ts'
import { findPushPage, type PushTemplate } from '@/core/notifications/club-push-texts.ts'
import { deliverPush, type PushOutcome } from '@/core/notifications/send-push.ts'
import { failureText, Refused, unwrap } from '@/core/writing/write.ts'
import { formatNumber } from '@/ui/text/format.ts'

const log = createLogger('PlayerNotifications')

/** However many they are: those who have joined the club. */
async function fetchActiveMemberIds(clubId: string) {
  const members = await readAllRows(() =>
    backendClient
      .from('clan_members')
      .select('player_id')
      .eq('clan_id', clubId)
      .eq('status', 'active')
      .eq('shares_contacts', true)
      .order('player_id'),
  )
  return members.map(({ player_id }) => player_id)
}

/** Sends a push to all active members of a club and keeps it in the club's history. */
export async function sendManualPush(clubId: string, { title, body }: PushTemplate) {
  if (!title.trim() || !body.trim()) throw new Refused('Заполните заголовок и текст')
  const outcome = await sendToMembers(clubId, { title, body }).catch((error) => {
    log.error('Manual send error:', error)
    throw new Refused(`Ошибка отправки. ${failureText(error)}`)
  })
  const { sent, waiting, unknown, errors } = outcome
  // A failure, so that the form keeps the text: sent again, nobody gets it twice.
  if (!sent && !waiting)
    throw new Refused(
      unknown
        ? `${errors?.[0]}. Проверьте, прежде чем отправлять ещё раз`
        : `Сообщение никто не получил. ${errors?.[0] ?? 'Ни один участник не включил уведомления.'}`,
    )
  return outcome
}

async function sendToMembers(clubId: string, { title, body }: PushTemplate) {
  const playerIds = await fetchActiveMemberIds(clubId)
  const data = { event: 'manual', url: findPushPage(clubId) }
  const outcome = await deliverPush({ title, body, playerIds, data })
  const recipients = playerIds.length
  const { sent, failed, waiting = 0 } = outcome
  await logNotification(clubId, { title, body, recipients, sent, failed, waiting })
  return { ...outcome, recipients }
}

interface Sent {
  title: string
  body: string
  recipients: number
  sent: number
  failed: number
  waiting: number
}

/** The push has gone out, whether this works or not. */
async function logNotification(clubId: string, sent: Sent) {
  try {
    await unwrap(backendClient.from('notification_log').insert({ clan_id: clubId, event: 'manual', ...sent }))
  } catch (error) {
    log.error('Failed to log:', error)
  }
}

const tellRest = ({ sent, waiting, errors = [] }: PushOutcome) =>
  [errors[0], waiting && `${sent ? 'Остальным отправим' : 'Отправим'} сами чуть позже`]
    .filter(Boolean)
    .join('. ')

/** What the sender of a push to many reads: how many have it, and why others don't yet. */
export const tellOutcome = (outcome: Awaited<ReturnType<typeof sendToMembers>>) =>
  [
    `Отправлено: ${formatNumber(outcome.reached ?? outcome.sent)} из ${formatNumber(outcome.recipients)}`,
    tellRest(outcome),
  ] as const

/** Tries out whether a push reaches this person. */
export async function sendTestPush(accountId: string, clubName: string) {
  const time = new Date(backendNow()).toLocaleTimeString('ru-RU')
  const outcome = await deliverPush({
    title: '🔔 Тестовое уведомление',
    body: `Push работает! ${clubName || 'Клуб'} — ${time}`,
    userIds: [accountId],
    data: { event: 'test', url: '/club-admin' },
  }).catch((error) => {
    throw new Refused(`Ошибка: ${failureText(error)}`)
  })
  const { sent, failed } = outcome
  if (!sent) throw new Refused(`Не доставлено (failed: ${failed}). ${tellRest(outcome)}`)
  return `Отправлено! (sent: ${sent})`
}

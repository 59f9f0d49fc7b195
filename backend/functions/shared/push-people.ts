import { readAllRows } from '../../../src/core/backend/all-rows.ts'
import { serviceClient } from './client.ts'
import { send } from './send.ts'
import { hasPushKeys, push } from './web-push.ts'

interface PushMessage {
  title: string
  body: string
  /** What the device gets along with the text. A touch opens `url`, which is always on the site itself. */
  data: Record<string, string>
}

interface People {
  players: string[]
  accounts?: string[]
}

/** Sends a push to all devices of these people. Devices that are gone are forgotten. */
export async function pushPeople({ players, accounts = [] }: People, message: PushMessage) {
  const service = serviceClient()
  const devices = await readAllRows(() =>
    service.rpc('push_devices', { p_player_ids: players, p_user_ids: accounts }).order('id'),
  )
  if (!hasPushKeys()) {
    const recipient = [...players, ...accounts].join(' ')
    const { title: subject, body, data } = message
    if (recipient) await send({ kind: 'push', recipient, subject, body, data })
    return {
      sent: 0,
      failed: devices.length,
      errors: ['Отправка push не настроена: сообщение сохранено в исходящих'],
    }
  }

  const outcomes = await Promise.allSettled(devices.map((device) => push(device, JSON.stringify(message))))
  const gone = devices.filter((_, at) => {
    const outcome = outcomes[at]
    return outcome?.status === 'fulfilled' && outcome.value === 'gone'
  })
  if (gone.length)
    await service
      .from('push_subscriptions')
      .delete()
      .in(
        'id',
        gone.map(({ id }) => id),
      )
  const errors = outcomes.flatMap((outcome) =>
    outcome.status === 'rejected' ? [String(outcome.reason?.message ?? outcome.reason)] : [],
  )
  return { sent: outcomes.length - gone.length - errors.length, failed: gone.length + errors.length, errors }
}

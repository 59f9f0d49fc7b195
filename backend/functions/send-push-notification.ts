import { readAllRows } from '../../src/core/all-rows.ts'
import { type Caller, callerOf, serviceClient } from './shared/client.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { send } from './shared/send.ts'
import { hasPushKeys, push } from './shared/web-push.ts'

/** Sends a web push to the devices of players, or of the caller himself. */
export default async function sendPushNotification(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы отправлять уведомления')
  const body = await readJson(request)
  const data = readData(body.data)
  const asked = { players: readIds(body.playerIds), accounts: readIds(body.userIds) }
  const players = await findReachable(caller, asked.players, data)
  const accounts = asked.accounts.filter((id) => !caller.accountId || id === caller.accountId)
  const isRefused = asked.players.length + asked.accounts.length > 0 && players.length + accounts.length === 0
  if (isRefused) return refuse(403, 'Вы не можете отправить уведомление этим игрокам')

  const message = { title: text(body.title).slice(0, 200), body: text(body.body).slice(0, 1000), data }
  const service = serviceClient()
  const devices = await readAllRows(() =>
    service.rpc('push_devices', { p_player_ids: players, p_user_ids: accounts }).order('id'),
  )
  if (!hasPushKeys()) {
    const recipient = [...players, ...accounts].join(' ')
    if (recipient) await send({ kind: 'push', recipient, subject: message.title, body: message.body, data })
    return reply({
      sent: 0,
      failed: devices.length,
      staleEndpoints: [],
      errors: ['Отправка push не настроена: сообщение сохранено в исходящих'],
    })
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
  return reply({
    sent: outcomes.length - gone.length - errors.length,
    failed: gone.length + errors.length,
    // Addresses of other people's devices are nobody's business, and the stale ones are gone by now.
    staleEndpoints: [],
    errors,
  })
}

const readIds = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((id) => /^[0-9a-f-]{36}$/i.test(String(id))).map(String) : []

/** What the device gets along with the text. A touch opens `url`, which is always on the site itself. */
function readData(value: unknown): Record<string, string> {
  const given = (value && typeof value === 'object' ? value : {}) as Record<string, unknown>
  const texts = Object.entries(given).flatMap(([name, content]): [string, string][] =>
    typeof content === 'string' ? [[name, content.slice(0, 500)]] : [],
  )
  const data = Object.fromEntries(texts)
  return { ...data, url: /^\/(?![/\\])/.test(data.url ?? '') ? String(data.url) : '/' }
}

async function findReachable(
  { client }: Caller,
  players: string[],
  data: Record<string, string>,
): Promise<string[]> {
  if (!players.length) return []
  return readAllRows(() =>
    client.rpc('reachable_players', {
      p_player_ids: players,
      p_event: data.event ?? '',
      p_tournament_id: readIds([data.tournamentId])[0],
    }),
  )
}

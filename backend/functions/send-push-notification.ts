import { readAllRows } from '../../src/core/all-rows.ts'
import { type Caller, callerOf } from './shared/client.ts'
import { pushPeople } from './shared/push-people.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'

/** Sends a web push to the devices of players, or of the caller himself. */
export default async function sendPushNotification(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы отправлять уведомления')
  const body = await readJson(request)
  const data = readData(body.data)
  const asked = { players: readIds(body.playerIds), accounts: readIds(body.userIds) }
  const players = await findReachable(caller, asked.players, data.event)
  const accounts = asked.accounts.filter((id) => !caller.accountId || id === caller.accountId)
  const isRefused = asked.players.length + asked.accounts.length > 0 && players.length + accounts.length === 0
  if (isRefused) return refuse(403, 'Вы не можете отправить уведомление этим игрокам')

  const message = { title: text(body.title).slice(0, 200), body: text(body.body).slice(0, 1000), data }
  // Addresses of other people's devices are nobody's business, and the stale ones are gone by now.
  return reply({ ...(await pushPeople({ players, accounts }, message)), staleEndpoints: [] })
}

const readIds = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((id) => /^[0-9a-f-]{36}$/i.test(String(id))).map(String) : []

function readData(value: unknown): Record<string, string> {
  const given = (value && typeof value === 'object' ? value : {}) as Record<string, unknown>
  const texts = Object.entries(given).flatMap(([name, content]): [string, string][] =>
    typeof content === 'string' ? [[name, content.slice(0, 500)]] : [],
  )
  const data = Object.fromEntries(texts)
  return { ...data, url: /^\/(?![/\\])/.test(data.url ?? '') ? String(data.url) : '/' }
}

async function findReachable({ client }: Caller, players: string[], event = ''): Promise<string[]> {
  if (!players.length) return []
  return readAllRows(() => client.rpc('reachable_players', { p_player_ids: players, p_event: event }))
}

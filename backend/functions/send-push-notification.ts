import { readAllRows } from '../../src/core/backend/all-rows.ts'
import {
  buildAdminPushMessage,
  findHeadPage,
  isForHead,
} from '../../src/core/notifications/admin-push-texts.ts'
import { unwrap } from '../../src/core/writing/write.ts'
import { type Caller, callerOf, serviceClient } from './shared/client.ts'
import { mayPush, readSwitches } from './shared/club-pushes.ts'
import { once } from './shared/once.ts'
import { pushPeople, readWords } from './shared/push-people.ts'
import { hasLeft } from './shared/quotas.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'

/** What players tell the head of a club about their own entry. */
const NOTICES = ['reentry_request', 'addon_request', 'new_registration'] as const

const OUT_OF_REACH = 'Вы не можете отправить уведомление этим игрокам'
const TOO_MANY = 'Слишком много уведомлений за день'

/** More than a player needs who enters all tournaments of a month. */
const NOTICES_OF_PLAYER = { most: 100 }

const NOTHING_SENT = { sent: 0, failed: 0, staleEndpoints: [] }

/**
 * Sends a web push to the devices of players, or of the caller himself. What the club of `clubId` has switched off reaches
 * nobody, and a head doesn't hear of what he has done himself.
 */
async function sendPushNotification(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы отправлять уведомления')
  const body = await readJson(request)
  const [clubId] = readIds([body.clubId])
  const data = readData(body.data)
  const asked = { players: readIds(body.playerIds), accounts: readIds(body.userIds) }
  const players = await findReachable(caller, asked.players)
  const accounts = asked.accounts.filter((id) => !caller.accountId || id === caller.accountId)
  const notice = players.length ? null : await readNotice(caller, asked.players, data)
  if (notice) return tellHead(caller, notice)
  const count = players.length + accounts.length
  if (asked.players.length + asked.accounts.length > 0 && !count) return refuse(403, OUT_OF_REACH)
  const isWanted = await readSwitches(clubId)
  if (!isWanted(data.event) || (await isOwnDeed(caller, players, data.event))) return reply(NOTHING_SENT)

  const message = readWords(body)
  if (!(await mayPush(caller, count, { players, accounts, ...message, data }))) return refuse(429, TOO_MANY)
  const sentAt = new Date().toISOString()
  const { ended, ...outcome } = await pushPeople([{ players, accounts, message: { ...message, data } }])
  if (outcome.waiting)
    ended.then((last) => correctHistory(caller, message, sentAt, last)).catch(console.error)
  return answer(outcome)
}

export default once(sendPushNotification)

/** Addresses of other people's devices are nobody's business, and the stale ones are gone by now. */
const answer = (outcome: object) => reply({ ...outcome, staleEndpoints: [] })

async function tellHead(caller: Caller, { head, clubId, words, data }: Notice) {
  const isWanted = await readSwitches(clubId)
  if (!isWanted(data.event)) return reply(NOTHING_SENT)
  if (!(await hasLeft(caller, 'notices', NOTICES_OF_PLAYER))) return refuse(429, TOO_MANY)
  if (!(await rings({ head, data }, caller))) return reply(NOTHING_SENT)
  const { ended, ...outcome } = await pushPeople([{ players: [head], message: { ...words, data } }])
  return answer(outcome)
}

/** A head who directs himself has just pressed what his phone would ring for. */
async function isOwnDeed({ client, accountId }: Caller, players: string[], event?: string) {
  if (!accountId || !players.length || !isForHead(event)) return false
  const own = await unwrap(client.from('players').select('id').eq('user_id', accountId).in('id', players))
  return own.length === players.length
}

/** The club's history holds what was known when the sender had his answer. */
async function correctHistory(
  { accountId }: Caller,
  { title, body }: { title: string; body: string },
  sentAt: string,
  { sent, failed }: { sent: number; failed: number },
) {
  if (!accountId) return
  const entries = serviceClient().from('notification_log').update({ sent, failed, waiting: 0 })
  await entries
    .match({ created_by: accountId, event: 'manual', title, body })
    .gte('created_at', sentAt)
    .throwOnError()
}

const readIds = (value: unknown): string[] =>
  Array.isArray(value) ? [...new Set(value.map(String))].filter((id) => /^[0-9a-f-]{36}$/i.test(id)) : []

function readData(value: unknown): Record<string, string> {
  const { event, tournamentId, url } = (value && typeof value === 'object' ? value : {}) as Record<
    string,
    unknown
  >
  const isOnThisSite = /^\/(?![/\\])/.test(text(url))
  return {
    ...(text(event) && { event: text(event).slice(0, 50) }),
    ...(text(tournamentId) && { tournamentId: text(tournamentId).slice(0, 50) }),
    url: isOnThisSite ? text(url).slice(0, 500) : '/',
  }
}

async function findReachable({ client }: Caller, players: string[]): Promise<string[]> {
  if (!players.length) return []
  return readAllRows(() => client.rpc('reachable_players', { p_player_ids: players }))
}

const rings = ({ head, data }: { head: string; data: { event: string } }, { accountId }: Caller) =>
  unwrap(
    serviceClient().rpc('rings_head', { p_head: head, p_account: String(accountId), p_event: data.event }),
  )

type Notice = NonNullable<Awaited<ReturnType<typeof readNotice>>>

/** A player reaches the head of a club that he has an entry with. The words are ours, the facts those of his entry. */
async function readNotice({ client, accountId }: Caller, players: string[], data: Record<string, string>) {
  const event = NOTICES.find((one) => one === data.event)
  if (!event || !accountId || !players.length) return null
  const entries = client
    .from('tournament_registrations')
    .select(
      'player:players!inner(name), tournament:tournaments!inner(id, name, club:clans!inner(id, name, don_player_id))',
    )
    .eq('player.user_id', accountId)
    .in('tournament.club.don_player_id', players.slice(0, 10))
    .order('created_at', { ascending: false })
    .limit(1)
  const [entry] = await unwrap(data.tournamentId ? entries.eq('tournament_id', data.tournamentId) : entries)
  const head = entry?.tournament.club.don_player_id
  if (!head) return null
  const { player, tournament } = entry
  const names = { playerName: player.name, tournamentName: tournament.name, clubName: tournament.club.name }
  const about = { event, tournamentId: tournament.id }
  return {
    head,
    clubId: tournament.club.id,
    words: buildAdminPushMessage({ event, ...names }),
    data: { ...about, url: findHeadPage(tournament.club.id, about) },
  }
}

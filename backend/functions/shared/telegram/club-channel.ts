import { setTimeout } from 'node:timers/promises'
import { tellRefusal } from '../../../../src/club-site/telegram/credentials.ts'
import { unwrap } from '../../../../src/core/writing/write.ts'
import { escapeHtml } from '../../../../src/ui/text/escape-html.ts'
import type { Client } from '../client.ts'
import { type BotQuestion, callBot } from './telegram-api.ts'

/** Telegram refuses longer messages. */
const LONGEST_MESSAGE = 4096

/** A name as anybody may choose one: it stays in its line, and neither formats the post nor leads out of it. */
export const toPlainText = (name: string) =>
  // Telegram makes links of addresses; this mark is invisible and ends them.
  escapeHtml(name.replace(/\s+/g, ' ').replace(/[.@](?=\S)/g, '$&\u2060'))

/** As many lines in each message as it takes. */
function fillMessages(lines: string[]): string[] {
  const messages = ['']
  for (const line of lines) {
    const last = messages.pop() ?? ''
    if (last.length + line.length < LONGEST_MESSAGE) messages.push(last ? `${last}\n${line}` : line)
    else messages.push(last, line)
  }
  return messages.filter(Boolean)
}

/** Long, because a post that is sent again after a lost answer would stand in the channel twice. A function may take 60 s. */
const LONGEST_POSTING_MS = 50_000
/** Whoever has pressed a button isn't kept longer by a bot that has posted too much: what is left goes out later by itself. */
const LONGEST_PAUSE_MS = 15_000
/** What surely isn't in the channel is sent again by itself: after a minute, then after as long as it has waited, for a day. */
const FIRST_REST_MS = 60_000
const LONGEST_WAIT_MS = 24 * 3_600_000
const LATE_MS = 3000

const SILENT = 'Telegram долго не отвечает. Проверьте канал, прежде чем отправлять ещё раз'
const AWAY = 'Telegram сейчас недоступен'

interface Post {
  clan_id: string | null
  tournament_id: string
  kind: 'registrations' | 'results'
}

interface Failure {
  reason: string
  /** Telegram will take it later, without anybody's help. */
  passes?: boolean
}

/** The posts that are being sent, by tournament and kind: whoever asks for one meanwhile gets its outcome. */
const underWay = new Map<string, Promise<string | null>>()

/**
 * Posts in the club's Telegram channel, or in the one named. Gives the reason when it can't, for the director to mend; the
 * club keeps it, too, until the post has gone out.
 */
export function postInClubChannel(service: Client, post: Post, lines: string[], channel = '') {
  const name = [post.tournament_id, post.kind, channel].join(' ')
  const sending =
    underWay.get(name) ?? send(service, post, lines, channel).finally(() => underWay.delete(name))
  underWay.set(name, sending)
  return sending
}

/** What the channel already has of a long post, and the lines that it lacks: all, if those above have changed since. */
function goOn(lines: string[], posted: string[]): [posted: string[], lacking: string[]] {
  const shown = posted.join('\n').split('\n')
  const last = lines.indexOf(shown.at(-1) ?? '', shown.length - 1)
  // An empty line between two messages stands in neither.
  const isSame = last >= 0 && last < shown.length - 1 + posted.length
  return isSame ? [posted, lines.slice(last + 1)] : [[], lines]
}

async function send(service: Client, post: Post, lines: string[], channel: string) {
  const { clan_id, tournament_id, kind } = post
  const kept = service.from('club_failed_posts')
  const earlier = channel ? null : await unwrap(kept.select().match({ tournament_id, kind }).maybeSingle())
  const [posted, lacking] = goOn(lines, earlier?.posted ?? [])
  const now = Date.now()
  const since = earlier?.again_at ? Date.parse(earlier.failed_at) : now
  const note = async (reason: string, again?: number) => {
    if (!clan_id || channel) return
    const failed_at = new Date(since).toISOString()
    const again_at = again ? new Date(again).toISOString() : null
    await kept.upsert({ clan_id, tournament_id, kind, reason, posted, failed_at, again_at }).throwOnError()
  }

  const sending = sendMessages(service, clan_id, fillMessages(lacking), posted, channel)
  // Should this server end before Telegram answers, the club knows of the post all the same.
  if (await Promise.race([sending.then(() => false), setTimeout(LATE_MS, true)])) await note(SILENT)
  const failure = await sending
  if (!failure) {
    await kept.delete().match({ tournament_id, kind }).throwOnError()
    return null
  }
  const isTriedAgain = failure.passes && !channel && now - since < LONGEST_WAIT_MS
  const reason = isTriedAgain ? `${failure.reason}. Опубликуем сами, как только он ответит` : failure.reason
  await note(reason, isTriedAgain ? Date.now() + Math.max(now - since, FIRST_REST_MS) : undefined)
  return reason
}

async function sendMessages(
  service: Client,
  clubId: string | null,
  messages: string[],
  posted: string[],
  channel: string,
): Promise<Failure | null> {
  const secrets = service.from('clan_secrets').select('telegram_channel_id, telegram_bot_token')
  const club = clubId ? await unwrap(secrets.eq('clan_id', clubId).maybeSingle()) : null
  const botToken = club?.telegram_bot_token
  if (!clubId || !botToken) return { reason: 'Сначала подключите бота' }
  let chat_id = channel || club.telegram_channel_id
  if (!chat_id) return { reason: 'У клуба турнира не указан канал Telegram' }
  const until = Date.now() + LONGEST_POSTING_MS
  for (const text of messages) {
    const answer = await say(botToken, { chat_id, text, parse_mode: 'HTML' }, until)
    if (answer.movedTo) {
      const ofClub = { clan_id: clubId, telegram_channel_id: chat_id }
      chat_id = answer.movedTo
      // Where that fails, the next post finds the group again.
      await service.from('clan_secrets').update({ telegram_channel_id: chat_id }).match(ofClub)
    }
    if (answer.ok) posted.push(text)
    else if (answer.mayBeDone) return { reason: SILENT }
    else {
      const passes = Boolean(answer.isSilent || answer.parameters?.retry_after)
      return { reason: passes ? AWAY : tellRefusal(answer.description), passes }
    }
  }
  return null
}

/** A bot that has posted too much waits as long as it is told to, if there is time for that. */
async function say(botToken: string, message: BotQuestion, until: number) {
  const patience = Math.min(until, Date.now() + LONGEST_PAUSE_MS)
  for (;;) {
    const answer = await callBot(botToken, 'sendMessage', message, Math.max(1000, until - Date.now()))
    const pause = 1000 * (answer.parameters?.retry_after ?? Number.POSITIVE_INFINITY)
    if (answer.ok || Date.now() + pause > patience) return answer
    await setTimeout(pause)
  }
}

import { tellRefusal } from '../../../../src/club-site/telegram/credentials.ts'
import { unwrap } from '../../../../src/core/writing/write.ts'
import type { Client } from '../client.ts'
import { callBot } from './telegram-api.ts'

/** Telegram refuses longer messages. */
const LONGEST_MESSAGE = 4096

/** A name as anybody may choose one: it stays in its line, and neither formats the post nor leads out of it. */
export const toPlainText = (name: string) =>
  name
    .replace(/\s+/g, ' ')
    // Telegram makes links of addresses; this mark is invisible and ends them.
    .replace(/[.@](?=\S)/g, '$&\u2060')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')

/** As many lines in each message as it takes. */
function fillMessages(lines: string[]): string[] {
  const messages = ['']
  for (const line of lines) {
    const last = messages.pop() ?? ''
    if (last.length + line.length < LONGEST_MESSAGE) messages.push(last ? `${last}\n${line}` : line)
    else messages.push(last, line)
  }
  return messages
}

/** Long, because a post that is sent again after a lost answer would stand in the channel twice. */
const LONGEST_ANSWER_MS = 60_000
/** So many posts a club may send in a day. */
const MOST_POSTS = 200

interface Post {
  clan_id: string | null
  tournament_id: string
  kind: 'registrations' | 'results'
}

/**
 * Posts in the club's Telegram channel, or in the one named. Gives the reason when it can't, for the director to mend; the
 * club keeps it, too, until the post has gone out.
 */
export async function postInClubChannel(
  service: Client,
  { clan_id, tournament_id, kind }: Post,
  lines: string[],
  channel?: string,
): Promise<string | null> {
  const reason = await send(service, clan_id, lines, channel)
  const kept = service.from('club_failed_posts')
  if (reason && clan_id && !channel)
    await kept
      .upsert({ clan_id, tournament_id, kind, reason, failed_at: new Date().toISOString() })
      .throwOnError()
  else if (!reason) await kept.delete().match({ tournament_id, kind }).throwOnError()
  return reason
}

async function send(service: Client, clubId: string | null, lines: string[], channel?: string) {
  const secrets = service.from('clan_secrets').select('telegram_channel_id, telegram_bot_token')
  const club = clubId ? await unwrap(secrets.eq('clan_id', clubId).maybeSingle()) : null
  const botToken = club?.telegram_bot_token
  if (!clubId || !botToken) return 'Сначала подключите бота'
  const recipient = channel || club.telegram_channel_id
  if (!recipient) return 'У клуба турнира не указан канал Telegram'
  const isAllowed = await unwrap(
    service.rpc('spend_today', { p_what: 'posts', p_whose: clubId, p_most: MOST_POSTS }),
  )
  if (!isAllowed) return 'За день отправлено слишком много сообщений. Продолжите завтра'
  for (const text of fillMessages(lines)) {
    const message = { chat_id: recipient, text, parse_mode: 'HTML' }
    const { ok, description, isSilent } = await callBot(botToken, 'sendMessage', message, LONGEST_ANSWER_MS)
    if (isSilent) return 'Telegram долго не отвечает. Проверьте канал, прежде чем отправлять ещё раз'
    if (!ok) return tellRefusal(description)
  }
  return null
}

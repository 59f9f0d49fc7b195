import type { Client } from './client.ts'
import { send } from './send.ts'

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

const LONGEST_ANSWER_MS = 60_000
/** Of one club in a day: several tournaments, whose fields and results are posted again and again. */
const MOST_POSTS = 200

/** Posts in the club's Telegram channel, or in the one named. Gives the reason when it can't, for the director to mend. */
export async function postInClubChannel(
  service: Client,
  clubId: string | null,
  lines: string[],
  channel?: string,
): Promise<string | null> {
  const { data: club, error } = await service
    .from('clan_secrets')
    .select('telegram_channel_id, telegram_bot_token')
    .filter('clan_id', clubId ? 'eq' : 'is', clubId)
    .maybeSingle()
  if (error) throw error
  const botToken = club?.telegram_bot_token
  if (!clubId || !botToken) return 'Сначала подключите бота'
  const recipient = channel || club.telegram_channel_id
  if (!recipient) return 'У клуба турнира не указан канал Telegram'
  const { data: isAllowed } = await service
    .rpc('spend_today', { p_what: 'posts', p_whose: clubId, p_most: MOST_POSTS })
    .throwOnError()
  if (!isAllowed) return 'За день отправлено слишком много сообщений. Продолжите завтра'
  const means = { botToken, longestAnswerMs: LONGEST_ANSWER_MS }
  try {
    for (const body of fillMessages(lines)) await send({ kind: 'telegram', recipient, body }, means)
    return null
  } catch (error) {
    console.warn('[Functions] not posted:', error)
    return error instanceof Error && error.name === 'TimeoutError'
      ? 'Telegram долго не отвечает. Проверьте канал, прежде чем отправлять ещё раз'
      : 'Telegram не принял сообщение. Проверьте бота и канал клуба'
  }
}

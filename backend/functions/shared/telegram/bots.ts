import { unwrap } from '../../../../src/core/writing/write.ts'
import { serviceClient } from '../client.ts'
import { callBot } from './telegram-api.ts'

/** The token of a club's own bot. */
export async function findBotToken(clubId: string): Promise<string | undefined> {
  const secrets = await unwrap(
    serviceClient().from('clan_secrets').select('telegram_bot_token').eq('clan_id', clubId).maybeSingle(),
  )
  return secrets?.telegram_bot_token || undefined
}

interface Bot {
  id: number
  username: string
}

/** How long Telegram isn't asked again: a token can be revoked. */
const KNOWN_MS = 10 * 60_000
const bots = new Map<string, Bot & { until: number }>()

/**
 * Whose token it is; null when it is no bot's. As long as Telegram is silent it stays whose it was, or undefined where that was
 * never known.
 */
export async function findBot(token: string): Promise<Bot | null | undefined> {
  const known = bots.get(token)
  if (known && known.until > Date.now()) return known
  const { result: bot, isSilent } = await callBot<Partial<Bot>>(token, 'getMe', {}, 3000)
  if (isSilent) return known
  bots.delete(token)
  if (typeof bot?.id !== 'number' || typeof bot.username !== 'string') return null
  const found = { id: bot.id, username: bot.username, until: Date.now() + KNOWN_MS }
  bots.set(token, found)
  return found
}

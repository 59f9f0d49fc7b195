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

/** How long Telegram isn't asked again: a token can be revoked, and one that was never comes back. */
const KNOWN_MS = 10 * 60_000
const bots = new Map<string, { bot: Bot | null; until: number }>()

/**
 * Whose token it is; null when it is no bot's. As long as Telegram is silent it stays whose it was, or undefined where that was
 * never known.
 */
export async function findBot(token: string): Promise<Bot | null | undefined> {
  const known = bots.get(token)
  if (known && known.until > Date.now()) return known.bot
  const { result, isSilent, error_code = 401 } = await callBot<Partial<Bot>>(token, 'getMe', {}, 3000)
  // Telegram may be too busy to say whose it is.
  if (isSilent || (!result && error_code !== 401 && error_code !== 404)) return known?.bot
  const { id, username } = result ?? {}
  const bot = typeof id === 'number' && typeof username === 'string' ? { id, username } : null
  bots.set(token, { bot, until: Date.now() + KNOWN_MS })
  return bot
}

import { serviceClient } from './client.ts'
import { callBot } from './telegram-api.ts'

/** The token of a club's own bot. */
export async function findBotToken(clubId: string): Promise<string | undefined> {
  const { data, error } = await serviceClient()
    .from('clan_secrets')
    .select('telegram_bot_token')
    .eq('clan_id', clubId)
    .maybeSingle()
  if (error) throw error
  return data?.telegram_bot_token || undefined
}

interface Bot {
  id: number
  username: string
}

const bots = new Map<string, Bot>()

/** Whose token it is, asked of Telegram once; null when it is no bot's, undefined as long as Telegram is silent. */
export async function findBot(token: string): Promise<Bot | null | undefined> {
  const known = bots.get(token)
  if (known) return known
  const { result: bot, isSilent } = await callBot<Partial<Bot>>(token, 'getMe', {}, 3000)
  if (isSilent) return undefined
  if (typeof bot?.id !== 'number' || typeof bot.username !== 'string') return null
  bots.set(token, { id: bot.id, username: bot.username })
  return bots.get(token) ?? null
}

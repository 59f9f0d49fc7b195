import { serviceClient } from './client.ts'

/** The token of a club's own bot. */
export async function findBotToken(clubId: string): Promise<string | undefined> {
  const { data, error } = await serviceClient()
    .from('clan_secrets')
    .select('telegram_bot_token')
    .eq('clan_id', clubId)
    .maybeSingle()
  if (error) throw error
  return data?.telegram_bot_token ?? undefined
}

const botNames = new Map<string, string>()

/** The bot's user name, asked of Telegram once; null when it can't be learned in time. */
export async function findBotName(token: string): Promise<string | null> {
  const known = botNames.get(token)
  if (known) return known
  try {
    const answer = await fetch(`https://api.telegram.org/bot${token}/getMe`, {
      signal: AbortSignal.timeout(3000),
    })
    const name: unknown = (await answer.json())?.result?.username
    if (typeof name !== 'string') return null
    botNames.set(token, name)
    return name
  } catch {
    return null
  }
}

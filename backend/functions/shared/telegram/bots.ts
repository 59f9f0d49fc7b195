import { createHash } from 'node:crypto'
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
/** While it is disturbed, not everybody who signs in waits for it. */
const REST_MS = 30_000
/** Pages wait little longer for a bot's name. */
const LONGEST_ANSWER_MS = 2500

/** Nobody can sign in by a bot that isn't known yet, so it is asked about soon. */
const SHORT_REST_MS = 3000

const bots = new Map<string, { bot: Bot | null | undefined; until: number }>()
const hashOf = (token: string) => createHash('sha256').update(token).digest('base64url')

/**
 * Whose token it is; null when it is no bot's. As long as Telegram doesn't say, it stays whose it was, also after a restart, or
 * undefined where that was never known.
 */
export async function findBot(token: string): Promise<Bot | null | undefined> {
  const known = bots.get(token)
  if (known && known.until > Date.now()) return known.bot
  const {
    result,
    isSilent,
    error_code = 401,
  } = await callBot<Partial<Bot>>(token, 'getMe', {}, LONGEST_ANSWER_MS)
  // Telegram may be too busy to say whose it is.
  const isDisturbed = isSilent || (!result && error_code !== 401 && error_code !== 404)
  const { id, username } = result ?? {}
  const told = typeof id === 'number' && typeof username === 'string' ? { id, username } : null
  const bot = isDisturbed ? (known?.bot ?? (await readKept(token))) : told
  const rest = bot === undefined ? SHORT_REST_MS : isDisturbed ? REST_MS : KNOWN_MS
  bots.set(token, { bot, until: Date.now() + rest })
  if (!isDisturbed) await keep(token, told)
  return bot
}

async function readKept(token: string): Promise<Bot | undefined> {
  const kept = serviceClient().from('known_bots').select('id, username').eq('token_hash', hashOf(token))
  return (await unwrap(kept.maybeSingle())) ?? undefined
}

async function keep(token: string, bot: Bot | null) {
  const kept = serviceClient().from('known_bots')
  const token_hash = hashOf(token)
  await (bot
    ? kept.upsert({ token_hash, ...bot })
    : kept.delete().eq('token_hash', token_hash)
  ).throwOnError()
}

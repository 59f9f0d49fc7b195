import { readJson, reply, text } from './shared/reply.ts'
import { findBot, findBotToken } from './shared/telegram/bots.ts'
import { isStoodInFor, STAND_IN_PATH } from './shared/telegram/stand-in.ts'

/**
 * Names the bot for Telegram's login button: the club's own, else the platform's, also where Telegram no longer knows
 * the club's. Tokens stay here.
 */
export default async function getBotInfo(request: Request): Promise<Response> {
  const clubId = text((await readJson(request)).club_id)
  const own = clubId && (await findBotToken(clubId))
  const bot = own ? await findBot(own) : null
  // While Telegram doesn't answer, the platform's bot is no substitute: it would open another account.
  if (bot !== null) return reply({ username: bot?.username ?? null })
  const refused = own ? { is_own_refused: true } : {}
  const token = process.env.TELEGRAM_BOT_TOKEN
  if (token) return reply({ username: (await findBot(token))?.username ?? null, ...refused })
  const instead = isStoodInFor('TELEGRAM_BOT_TOKEN')
    ? { stand_in: `${STAND_IN_PATH}?provider=telegram` }
    : { is_missing: true }
  return reply({ username: null, ...instead, ...refused })
}

import { MAY_NOT_POST, tellRefusal } from '../../src/club-site/telegram/credentials.ts'
import { callerOf } from './shared/client.ts'
import { once } from './shared/once.ts'
import { hasLeft } from './shared/quotas.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { isClubStaff } from './shared/rights.ts'
import { isOwnPage } from './shared/sites.ts'
import { findBot, findBotToken } from './shared/telegram/bots.ts'
import { callBot } from './shared/telegram/telegram-api.ts'

/** Telegram closes itself to servers that try tokens, and then no club has a bot. */
const TRIES = { most: 100 }

/** Stores a club's bot and channel once Telegram has taken them. What it refuses leaves the stored ones in place. */
async function saveClubTelegram(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы настроить бота клуба')
  const body = await readJson(request)
  const clubId = text(body.clan_id)
  const token = text(body.telegram_bot_token)
  const page = text(body.mini_app_url)
  if (!(await isClubStaff(caller, clubId))) return refuse(403, 'Бота клуба настраивают только его сотрудники')
  if (page && !isOwnPage(page)) return refuse(400, 'Кнопка бота открывает только страницы этого сайта')

  if (!(await hasLeft(caller, 'bots', TRIES))) return refuse(429, 'На сегодня хватит. Продолжите завтра')

  // The caller reads this only of clubs whose staff he belongs to.
  const { data: stored } = await caller.client
    .from('club_telegram')
    .select('telegram_channel_id')
    .eq('clan_id', clubId)
    .maybeSingle()
  const storedChannel = stored?.telegram_channel_id ?? ''
  // Who saves something else leaves it as his colleagues have set it.
  const channel = 'telegram_channel_id' in body ? text(body.telegram_channel_id) : storedChannel
  const isNewChannel = channel !== storedChannel
  const bot = token ? await callBot(token, 'getMe', {}, LONGEST_ANSWER_MS) : undefined
  if (bot && !bot.ok) return refuse(400, tellRefusal(bot.description))
  // Known by now, it signs people in also while Telegram doesn't answer.
  if (bot) await findBot(token)
  const used = token || (isNewChannel && stored && (await findBotToken(clubId)))
  const { fault, movedTo } = used && channel ? await lookAtChannel(used, channel) : {}
  // A new bot is brought into the stored channel afterwards, so there this is only a warning.
  if (fault && isNewChannel) return refuse(400, fault)

  const { error } = await caller.client.rpc('save_club_telegram', {
    p_clan_id: clubId,
    p_telegram_channel_id: movedTo ?? channel,
    p_telegram_bot_token: token,
  })
  if (error?.code === '42501') return refuse(403, error.message)
  if (error) throw error
  return reply({ success: true, warning: fault })
}

export default once(saveClubTelegram)

/** Two of them, while somebody waits. */
const LONGEST_ANSWER_MS = 8000

interface Member {
  status: string
  can_post_messages?: boolean
  can_send_messages?: boolean
}

/** What speaks against the bot's posting in a channel, and the number under which a group is found now. */
async function lookAtChannel(token: string, channel: string): Promise<{ fault?: string; movedTo?: string }> {
  // A token begins with its bot's number.
  const whom = { chat_id: channel, user_id: Number.parseInt(token, 10) }
  const answer = await callBot<Member>(token, 'getChatMember', whom, LONGEST_ANSWER_MS)
  const { result, description, movedTo } = answer
  if (!result) return { fault: `${channel}: ${tellRefusal(description)}`, movedTo }
  const { status, can_post_messages = true, can_send_messages = true } = result
  const mayPost = !['left', 'kicked'].includes(status) && can_post_messages && can_send_messages
  return { fault: mayPost ? undefined : `${channel}: ${MAY_NOT_POST}`, movedTo }
}

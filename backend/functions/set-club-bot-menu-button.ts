import { unwrap } from '../../src/core/writing/write.ts'
import { callerOf } from './shared/client.ts'
import { once } from './shared/once.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { isClubStaff } from './shared/rights.ts'
import { isOwnPage } from './shared/sites.ts'
import { findBotToken } from './shared/telegram/bots.ts'
import { callBot } from './shared/telegram/telegram-api.ts'

/** Makes a club's bot offer the club's mini app beside its chat. Answers what Telegram says to it. */
async function setClubBotMenuButton(request: Request): Promise<Response> {
  const caller = await callerOf(request)
  if (!caller) return refuse(401, 'Войдите, чтобы настроить бота клуба')
  const body = await readJson(request)
  const clubId = text(body.clan_id)
  if (!(await isClubStaff(caller, clubId))) return refuse(403, 'Бота клуба настраивают только его сотрудники')
  const button = body.menu_button as { text?: unknown; web_app?: { url?: unknown } } | undefined
  const url = text(button?.web_app?.url)
  // The page gets Telegram's signature for its visitor: a foreign one could sign in with it.
  if (!isOwnPage(url)) return refuse(400, 'Кнопка бота открывает только страницы этого сайта')
  const token = await findBotToken(clubId)
  if (!token) return refuse(400, 'Сначала сохраните токен бота')
  const { ok, description } = await callBot(token, 'setChatMenuButton', {
    menu_button: { type: 'web_app', text: text(button?.text, 30) || '🎰 Открыть', web_app: { url } },
  })
  if (ok) await unwrap(caller.client.from('clans').update({ mini_app_enabled: true }).eq('id', clubId))
  return reply({ ok, description })
}

export default once(setClubBotMenuButton)

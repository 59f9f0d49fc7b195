import { makeUpEmail } from '../../src/core/made-up-email.ts'
import { barClubVisitor, enter, findAccountId, findClubContext } from './shared/accounts.ts'
import { readJson, reply, senderOf, text } from './shared/reply.ts'
import { findBot, findBotToken } from './shared/telegram/bots.ts'
import { standInKey } from './shared/telegram/stand-in.ts'
import { readLaunchData, readWidget } from './shared/telegram/telegram.ts'

const refusals = {
  forged: 'Telegram не подтвердил этот вход. Попробуйте ещё раз.',
  old: 'Данные Telegram устарели. Войдите ещё раз.',
  oldLaunch: 'Данные Telegram устарели. Закройте мини-приложение и откройте его снова через бота.',
  unknownBot: 'Telegram не подтвердил бота этого клуба. Попробуйте ещё раз.',
  ownAddress:
    'Вы добавили к аккаунту свою почту, и бот клуба его больше не открывает. Войдите по email и паролю.',
  tooMany:
    'Через бота клуба сегодня пришло слишком много новых игроков. Войдите на сайте или попробуйте завтра.',
}

/** Pages show the reason only when the answer as such is no failure. */
const refuseSignIn = (reason: keyof typeof refusals) => reply({ success: false, error: refusals[reason] })

/** Signs in whom Telegram vouches for: from the login widget of a page, or from a mini app. */
export default async function telegramAuth(request: Request): Promise<Response> {
  const body = await readJson(request)
  if (body.ping === true) return reply({ success: true })
  const club = await findClubContext(text(body.club_id))
  const clubToken = club && (await findBotToken(club.club_id))
  const tokens = [process.env.TELEGRAM_BOT_TOKEN || standInKey(), clubToken].filter(
    (token) => token !== undefined,
  )

  const now = Math.floor(Date.now() / 1000)
  const launchData = text(body.init_data_raw)
  const proof = launchData ? readLaunchData(launchData, tokens, now) : readWidget(body, tokens, now)
  if (typeof proof === 'string') return refuseSignIn(proof === 'old' && launchData ? 'oldLaunch' : proof)

  // A club knows the token of its own bot and could sign for anybody with it. So its word opens accounts that
  // came through this bot to this club, never those that another one stands for.
  const clubId = proof.token === clubToken ? club?.club_id : undefined
  const bot = clubId && (await findBot(proof.token))
  if (clubId && !bot) return refuseSignIn('unknownBot')
  const { id, firstName, lastName, username, photoUrl } = proof.user
  const name = firstName || username || `Player_${id}`
  const email = makeUpEmail({ way: 'telegram', number: id, clubId }, bot ? bot.id : undefined)
  // A mini app signs in by itself whom its device knows. Whoever was deleted meanwhile is asked first whether he comes back.
  if (body.is_returning === true && !(await findAccountId(email)))
    return reply({ success: true, is_gone: true })
  const bar = bot && clubId && (await barClubVisitor(email, clubId, senderOf(request)))
  if (bar) return refuseSignIn(bar)
  const { session, player, loginUrl } = await enter(
    {
      email,
      name,
      avatarUrl: photoUrl || undefined,
      telegram: id,
      telegramUsername: username || undefined,
      clubId,
      metadata: {
        telegram_id: id,
        telegram_first_name: firstName,
        telegram_last_name: lastName,
        telegram_username: username,
        telegram_photo_url: photoUrl,
        full_name: `${firstName} ${lastName}`.trim() || name,
      },
    },
    new URL(request.url).origin,
  )
  return reply({ success: true, session, login_url: loginUrl, player, club_context: club })
}

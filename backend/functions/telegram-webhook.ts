/*
 * Answers commands that people write to the platform's bot. A request passes the check of its
 * secret header first, then the first word of its text is looked up in a table of answers, and the
 * chosen function makes the text. Two of these functions read the database through the service
 * client, the others return fixed sentences. Nothing is sent to Telegram separately: the HTTP
 * response itself carries the `sendMessage` call, and an empty object means silence.
 */
import { timingSafeEqual } from 'node:crypto'
import { makeUpEmail } from '../../src/core/made-up-email.ts'
import { unwrap } from '../../src/core/writing/write.ts'
import { isLive } from '../../src/tournament/record/statuses.ts'
import { counted, formatNumber, GAMES, VICTORIES } from '../../src/ui/text/format.ts'
import { tellStartMoment } from '../../src/ui/text/place-time.ts'
import { findAccountId } from './shared/accounts.ts'
import { serviceClient } from './shared/client.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { ownPage } from './shared/sites.ts'
import { findBot } from './shared/telegram/bots.ts'
import { toPlainText } from './shared/telegram/club-channel.ts'
import { webhookSecret } from './shared/telegram/webhook-secret.ts'

interface Update {
  message?: {
    chat: { id: number; type: string }
    from?: { id: number }
    text?: string
    /** The topic of a group, where it has any. Elsewhere the number only names an answered message. */
    is_topic_message?: boolean
    message_thread_id?: number
  }
}

const SHOWN_TOURNAMENTS = 5

/**
 * Only a chat with the bot itself opens the mini app, and tells it who has come: from a group the way leads there, where the
 * greeting has the button.
 */
const chatWith = (bot: string | undefined) => (bot ? `https://t.me/${bot}?start=app` : ownPage('/'))

/** What the platform's bot answers to those who write to it. The answer to Telegram's call is the message. */
export default async function telegramWebhook(request: Request): Promise<Response> {
  if (!isFromTelegram(request)) return refuse(403, 'Это адрес для Telegram')
  const { message } = (await readJson(request)) as Update
  // «/stats@clubs_bot», as groups with several bots write it.
  const [command = '', addressee] = text(message?.text).split(/\s/, 1)[0]?.split('@') ?? []
  // `hasOwn` matters because the command is whatever somebody typed: «constructor» would otherwise
  // find a function that every object inherits, and the bot would answer with it.
  const answer = message && Object.hasOwn(answers, command) && answers[command]
  // In a group the bot only speaks when it is asked.
  if (!answer) return reply({})
  const isPrivate = message.chat.type === 'private'
  const name = isPrivate ? undefined : (await findBot(process.env.TELEGRAM_BOT_TOKEN ?? ''))?.username
  // Only a group gets here with a name, so in a private chat any addressee is accepted. Telegram's
  // usernames ignore case, hence `/app@Clubs_Bot` counts as meant for `clubs_bot`. If the bot's
  // name can't be found, the command is answered too.
  if (name && addressee && addressee.toLowerCase() !== name.toLowerCase()) return reply({})
  const opening = isPrivate ? { web_app: { url: ownPage('/telegram') } } : { url: chatWith(name) }
  return reply({
    method: 'sendMessage',
    chat_id: message.chat.id,
    ...(message.is_topic_message && { message_thread_id: message.message_thread_id }),
    parse_mode: 'HTML',
    text: await answer(message.from?.id),
    reply_markup: {
      inline_keyboard: [[{ text: 'Открыть приложение', ...opening }]],
    },
  })
}

function isFromTelegram({ headers }: Request): boolean {
  const given = Buffer.from(headers.get('x-telegram-bot-api-secret-token') ?? '')
  const right = Buffer.from(webhookSecret())
  // `timingSafeEqual` throws on buffers of different length, so the lengths have to be compared
  // first. A missing header gives an empty buffer and fails there, as the right value has 64 hex
  // digits.
  return given.length === right.length && timingSafeEqual(given, right)
}

const answers: Record<string, (telegramId?: number) => string | Promise<string>> = {
  '/start': () =>
    'Здравствуйте! Здесь турниры ваших клубов: запись в одно нажатие, ваше место за столом и рейтинг.',
  '/app': () => 'Турниры, рейтинг и ваш профиль — в приложении.',
  '/stats': describePlayer,
  '/tournaments': describeTournaments,
}

async function describePlayer(telegramId?: number): Promise<string> {
  // The address is made up without a club, unlike the one for sign-ins through a club's own bot,
  // so this looks for the account of the platform's bot. Without a sender there is no account and
  // no query.
  const account =
    telegramId && (await findAccountId(makeUpEmail({ way: 'telegram', number: String(telegramId) })))
  const [player] = account
    ? await unwrap(
        serviceClient()
          .from('players')
          .select('id, name, elo_rating, games_played, wins')
          .eq('user_id', account)
          .is('bot_kind', null)
          .order('created_at')
          .limit(1),
      )
    : []
  if (!player) return 'Вы ещё не заходили в приложение. Откройте его, и статистика появится здесь.'
  return [
    `<b>${toPlainText(player.name)}</b>`,
    `${formatNumber(player.elo_rating)} RPS`,
    `${counted(player.games_played, GAMES)} · ${counted(player.wins, VICTORIES)}`,
  ].join('\n')
}

async function describeTournaments(): Promise<string> {
  const tournaments = await unwrap(
    serviceClient()
      .from('tournaments')
      .select('name, start_time, time_zone, status, club:clans(name)')
      .is('is_on_portal', true)
      .eq('is_current', true)
      .order('start_time')
      .limit(SHOWN_TOURNAMENTS),
  )
  if (!tournaments.length) return 'Пока ничего не запланировано.'
  return tournaments
    .map(({ name, status, club, ...played }) => {
      // `played` keeps what is left of the row, the start and its time zone. Names are escaped
      // because the message goes out as HTML, where a bare `<` would make Telegram refuse it. A
      // tournament without a club leaves a gap that the filter removes together with its
      // separator.
      const facts = [isLive(status) ? 'Идёт сейчас' : tellStartMoment(played), club && toPlainText(club.name)]
      return `<b>${toPlainText(name)}</b>\n${facts.filter(Boolean).join(' · ')}`
    })
    .join('\n\n')
}

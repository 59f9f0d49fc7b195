/*
 * Lets an administrator look at the platform's Telegram bot or set it up. The request's `action`
 * decides: `check` reads the bot and its webhook, and anything else runs the setup with
 * `web_app_url`. Setup sends its calls to Telegram one after another and stops at the first that
 * is declined, so the steps before it stay in force. Running it again sends all of them again.
 */
import { isThisMachine } from '../../src/core/site/this-machine.ts'
import { once } from './shared/once.ts'
import { readJson, refuse, reply, text } from './shared/reply.ts'
import { needAdministrator } from './shared/rights.ts'
import { isOwnPage } from './shared/sites.ts'
import { findBot } from './shared/telegram/bots.ts'
import { type BotQuestion, callBot } from './shared/telegram/telegram-api.ts'
import { webhookSecret } from './shared/telegram/webhook-secret.ts'

const COMMANDS = [
  { command: 'start', description: 'Начать' },
  { command: 'app', description: 'Открыть приложение' },
  { command: 'stats', description: 'Моя статистика' },
  { command: 'tournaments', description: 'Ближайшие турниры' },
]

const INSTRUCTIONS = [
  'Откройте бота в Telegram и отправьте /start',
  'Нажмите кнопку меню: приложение откроется внутри Telegram',
  'Чтобы оно появилось на домашнем экране, включите Mini App в @BotFather',
]

/** The platform's bot: how it stands, and everything that it needs to open the mini app and answer people. */
async function configureTelegramBot(request: Request): Promise<Response> {
  const caller = await needAdministrator(request)
  if (caller instanceof Response) return caller
  const token = process.env.TELEGRAM_BOT_TOKEN
  if (!token) return refuse(400, 'На сервере не задан TELEGRAM_BOT_TOKEN')
  const body = await readJson(request)
  return text(body.action) === 'check' ? check(token) : configure(token, text(body.web_app_url), request)
}

export default once(configureTelegramBot)

interface Webhook {
  url: string
  last_error_message?: string
  pending_update_count: number
}

async function check(token: string): Promise<Response> {
  // Both questions go out at once, and if either throws, the whole check fails.
  const [bot, { result: webhook }] = await Promise.all([
    findBot(token),
    callBot<Webhook>(token, 'getWebhookInfo'),
  ])
  return reply({ success: true, bot, webhook })
}

async function configure(token: string, address: string, request: Request): Promise<Response> {
  // The page gets Telegram's signature for its visitor: a foreign one could sign in with it.
  if (!isOwnPage(address)) return refuse(400, 'Бот открывает только страницы этого сайта')
  // Telegram sends `secret_token` back in a header with each update, so the webhook can tell who
  // is calling. With `allowed_updates` holding only `message`, other kinds of update, such as
  // presses on inline buttons, don't arrive.
  const steps: [method: string, body: BotQuestion][] = [
    [
      'setWebhook',
      { url: webhookAddress(address, request), secret_token: webhookSecret(), allowed_updates: ['message'] },
    ],
    [
      'setChatMenuButton',
      { menu_button: { type: 'web_app', text: 'Открыть приложение', web_app: { url: address } } },
    ],
    ['setMyCommands', { commands: COMMANDS }],
  ]
  for (const [method, body] of steps) {
    const { ok, description } = await callBot(token, method, body)
    if (!ok) return reply({ success: false, error: description ?? 'Ошибка конфигурации' })
  }
  return reply({
    success: true,
    message: 'Бот настроен',
    bot_username: (await findBot(token))?.username,
    instructions: INSTRUCTIONS,
  })
}

/** On a server of its own the functions answer under the site's address, elsewhere under the backend's. */
function webhookAddress(page: string, { url }: Request): string {
  // Only the origin of the page counts: with a page at `/telegram` the path is still
  // `/functions/v1/telegram-webhook`. Telegram has to reach this address from outside, which a
  // name of this machine wouldn't allow.
  const { hostname, origin } = new URL(url)
  return `${isThisMachine(hostname) ? new URL(page).origin : origin}/functions/v1/telegram-webhook`
}

/*
 * Tests the functions around Telegram bots against a running test backend, with a small local
 * server in Telegram's place. That server records each call and answers as told, so a test can
 * check both what a function replied and what it sent. Calls and refusal are reset before each
 * test, but the database is not: the last test posts to the channel that the first one saved, so
 * the order of the tests matters.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend, type TestBackend, type TestClient } from '../server/testing.ts'
import { webhookSecret } from './shared/webhook-secret.ts'

let kit: TestBackend
let club: string
let owner: TestClient
let player: TestClient
let admin: TestClient
/** What reached the recorder in Telegram's place, as method and body. */
const calls: [method: string, body: Record<string, unknown>][] = []
/**
 * While this is set, the recorder answers every call with ok: false and this text; the call is
 * still recorded.
 */
let refusal: string | undefined
/**
 * The method is the last part of the path, as Telegram puts it after the token. Methods without a
 * prepared result answer true. The body is parsed as JSON, so each call has to carry one.
 */
const telegram = createServer(async (request, response) => {
  let body = ''
  for await (const part of request) body += part
  const method = request.url?.split('/').at(-1) ?? ''
  calls.push([method, JSON.parse(body)])
  const results: Record<string, unknown> = {
    getMe: { id: 7, username: 'clubs_bot' },
    getWebhookInfo: { url: 'https://x', pending_update_count: 2 },
  }
  const answer = refusal ? { ok: false, description: refusal } : { ok: true, result: results[method] ?? true }
  response.end(JSON.stringify(answer))
})

// The order is binding: the recorder must listen before its port is known, and the environment
// must be set before the backend starts, so that the functions find the recorder and not Telegram
// itself.
beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  await new Promise<void>((ready) => telegram.listen(0, '127.0.0.1', ready))
  vi.stubEnv('TELEGRAM_API_URL', `http://127.0.0.1:${(telegram.address() as AddressInfo).port}`)
  vi.stubEnv('TELEGRAM_BOT_TOKEN', '7:platform')
  vi.stubEnv('SITE_URL', 'https://clubs.example')
  kit = await startTestBackend()
  club = await kit.database.foundClub()
  ;[owner, player, admin] = await Promise.all([
    kit.signIn('owner'),
    kit.signIn('player'),
    kit.signIn('admin'),
  ])
})
beforeEach(() => {
  calls.length = 0
  refusal = undefined
})
afterAll(async () => {
  vi.unstubAllEnvs()
  telegram.close()
  await kit.close()
})

/**
 * Brings success and failure into one shape. A successful call returns just its body, a failed one
 * the status together with the body of the error, so a test can match both with a single object.
 */
const call = async (client: TestClient, name: string, body: object) => {
  const { data, error, response } = await client.functions.invoke(name, { body })
  return data ?? { status: response?.status, ...(error && (await response?.json())) }
}

it('gives a club’s bot its menu button, which opens this site only', async () => {
  const press = (client: TestClient, url: string) =>
    call(client, 'set-club-bot-menu-button', {
      clan_id: club,
      menu_button: { type: 'web_app', text: '🎰 Открыть', web_app: { url } },
    })
  const own = `https://clubs.example/t/${club}`
  // Even the owner is refused until the club's Telegram settings have been saved once.
  expect(await press(owner, own)).toMatchObject({ status: 403 })
  await owner.rpc('save_club_telegram', { p_clan_id: club, p_telegram_channel_id: '@club' })
  expect(await press(player, own)).toMatchObject({ status: 403 })
  expect(await press(owner, own)).toMatchObject({ status: 400, error: 'Сначала сохраните токен бота' })
  const storeToken = (p_telegram_bot_token: string) =>
    owner.rpc('save_club_telegram', {
      p_clan_id: club,
      p_telegram_channel_id: '@club',
      p_telegram_bot_token,
    })
  await storeToken('8:own')
  // The last address begins with the site's own address but names another host, so comparing only
  // the beginning would let it pass.
  for (const foreign of ['https://evil.example/t/1', 'javascript:alert(1)', 'https://clubs.example.evil.ru'])
    expect(await press(owner, foreign)).toMatchObject({ status: 400 })
  // The refusals so far were decided before anything was sent to Telegram.
  expect(calls).toEqual([])
  refusal = 'Unauthorized'
  // A refusal by Telegram comes back as an ordinary answer with its description, not as an error
  // status.
  expect(await press(owner, own)).toEqual({ ok: false, description: 'Unauthorized' })
  refusal = undefined
  expect(await press(owner, own)).toEqual({ ok: true })
  expect(calls.at(-1)).toEqual([
    'setChatMenuButton',
    { menu_button: { type: 'web_app', text: '🎰 Открыть', web_app: { url: own } } },
  ])
  const hasButton = async () =>
    (await owner.from('clans').select('mini_app_enabled').eq('id', club).single()).data?.mini_app_enabled
  // The part of a token before the colon identifies the bot. With 8 unchanged it is the same bot
  // and its button stays; with 9 it is another one, which has no button yet.
  await storeToken('8:renewed')
  expect(await hasButton()).toBe(true)
  await storeToken('9:another')
  expect(await hasButton()).toBe(false)
})

it('shows and sets up the platform’s bot for administrators only', async () => {
  const setUp = { web_app_url: 'https://clubs.example/telegram' }
  // Covers a signed-in person without the right and a visitor without an account; either status
  // counts as a refusal.
  for (const client of [owner, kit.clients.visitor])
    expect([401, 403]).toContain((await call(client, 'configure-telegram-bot', setUp)).status)
  expect(await call(admin, 'configure-telegram-bot', { action: 'check' })).toMatchObject({
    bot: { username: 'clubs_bot' },
    webhook: { pending_update_count: 2 },
  })
  expect(await call(admin, 'configure-telegram-bot', { web_app_url: 'https://evil.example' })).toMatchObject({
    status: 400,
  })
  // Forgets the calls of the check above, so the list below holds those of the setup alone. It is
  // compared exactly, order included.
  calls.length = 0
  expect(await call(admin, 'configure-telegram-bot', setUp)).toMatchObject({
    success: true,
    bot_username: 'clubs_bot',
  })
  expect(calls.map(([method]) => method)).toEqual(['setWebhook', 'setChatMenuButton', 'setMyCommands'])
  expect(calls[0]?.[1]).toMatchObject({
    url: 'https://clubs.example/functions/v1/telegram-webhook',
    secret_token: webhookSecret(),
  })
})

it('answers people through the webhook, and nobody who speaks for them', async () => {
  // Writes as Telegram would, with the webhook secret in the header unless a test passes another
  // one.
  const write = async (text: string, secret = webhookSecret()) => {
    const answer = await fetch(`${kit.url}/functions/v1/telegram-webhook`, {
      method: 'POST',
      headers: { 'x-telegram-bot-api-secret-token': secret },
      body: JSON.stringify({ message: { chat: { id: 5, type: 'private' }, from: { id: 99 }, text } }),
    })
    return { status: answer.status, ...(await answer.json()) }
  }
  await kit.database.run('update clans set is_public = true where id = $1', [club])
  await kit.database.run(
    `insert into tournaments (name, clan_id, start_time, status, is_published) values
      ('Пятница <1>', $1, now() + interval '1 day', 'registration', true),
      ('Черновик', $1, now() + interval '1 day', 'registration', false)`,
    [club],
  )
  expect(await write('/start', 'guess')).toMatchObject({ status: 403 })
  // A private message that is no command is accepted with an empty answer. Replies to commands
  // travel in the webhook's own response as a sendMessage, so they do not show up in calls.
  expect(await write('привет')).toEqual({ status: 200 })
  expect(await write('/start@clubs_bot')).toMatchObject({
    method: 'sendMessage',
    chat_id: 5,
    reply_markup: { inline_keyboard: [[{ web_app: { url: 'https://clubs.example/telegram' } }]] },
  })
  expect((await write('/stats')).text).toContain('ещё не заходили')
  const { text } = await write('/tournaments')
  // The name holds angle brackets to show that it is escaped for HTML. The unpublished tournament
  // must not be listed.
  expect(text).toContain('Пятница &lt;1&gt;')
  expect(text).not.toContain('Черновик')
})

it('posts the field of a tournament that has begun once, where the club wants it', async () => {
  await kit.database.run('update clans set auto_post_registrations = true where id = $1', [club])
  const tournament = await kit.database.insert(
    `insert into tournaments (name, clan_id, start_time, status) values ('Начало', $1, now(), 'running')`,
    [club],
  )
  await kit.database.run(
    `insert into tournament_registrations (tournament_id, player_id, status) values ($1, $2, 'playing')`,
    [tournament, kit.players.player],
  )
  // Runs the job twice, yet one post is expected: the second run has to recognise that the field
  // was already posted.
  for (let time = 0; time < 2; time++) await call(kit.clients.service, 'tend-queues', {})
  const posts = calls.filter(([method]) => method === 'sendMessage')
  expect(posts).toEqual([
    [
      'sendMessage',
      expect.objectContaining({ chat_id: '@club', text: expect.stringContaining('1. player') }),
    ],
  ])
})

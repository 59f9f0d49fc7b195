/*
 * Runs the functions around Telegram bots on a test backend, with a small HTTP server in place of
 * Telegram's API. That server notes each call in `calls` and answers by `refusals` and `moved`, so
 * a test sets a refusal, invokes a function as some client, and then looks at the reply, the calls
 * and the database. Calls and refusals are reset before each test, but the backend and its one
 * club are shared. The tests therefore depend on their order: the token and channel one of them
 * stores are what the next one finds.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'
import { webhookSecret } from '../shared/telegram/webhook-secret.ts'

let kit: TestBackend
let club: string
let owner: TestClient
let player: TestClient
let admin: TestClient
/** What reached the recorder in Telegram's place, as method and body. */
const calls: [method: string, body: Record<string, unknown>][] = []
/** What Telegram refuses, by method or by token. */
let refusals: Record<string, string> = {}
/** Groups that have another number since they grew. */
const moved: Record<string, number> = { '-5': -1005 }
/**
 * Takes the token and the method from the path and the rest from the JSON body, so it only
 * understands calls that send one.
 */
const telegram = createServer(async (request, response) => {
  let body = ''
  for await (const part of request) body += part
  // `/bot7:platform/getMe` is split into an empty string, `7:platform` and `getMe`; the optional
  // `bot` in the pattern is swallowed with the slash.
  const [, token = '', method = ''] = request.url?.split(/\/(?:bot)?/) ?? []
  const question = JSON.parse(body)
  calls.push([method, question])
  const results: Record<string, unknown> = {
    getMe: { id: 7, username: 'clubs_bot' },
    getChatMember: { status: 'administrator', can_post_messages: true },
    getWebhookInfo: { url: 'https://x', pending_update_count: 2 },
  }
  // A group that has moved is refused whatever the method, with its new number in `parameters`, as
  // Telegram does it. Only then does a refusal by method count, and last one by token. For other
  // refusals the number is undefined, and JSON leaves it out.
  const migrate_to_chat_id = moved[question.chat_id]
  const description = migrate_to_chat_id ? 'Bad Request: upgraded' : (refusals[method] ?? refusals[token])
  // Methods without a prepared result get `true`, which is what Telegram gives for most that only
  // set something.
  const answer = description
    ? { ok: false, description, parameters: { migrate_to_chat_id } }
    : { ok: true, result: results[method] ?? true }
  response.end(JSON.stringify(answer))
})

beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  // Port 0 lets the system choose a free one, so the address can only be put into the environment
  // once the server listens.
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
  // The recorder holds on to this very array, so it is emptied in place rather than replaced.
  calls.length = 0
  refusals = {}
})
afterAll(async () => {
  vi.unstubAllEnvs()
  telegram.close()
  await kit.close()
})

/**
 * Gives the data of a successful call, or else the status together with the fields of the error's
 * body. Tests can so match `status` and `error` on one flat object; a successful reply has no
 * `status` of its own here.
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
  expect(await press(owner, own)).toMatchObject({ status: 400 })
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
  // The last address begins with the site's own, so comparing only the beginnings of the strings
  // would let it through.
  for (const foreign of ['https://evil.example/t/1', 'javascript:alert(1)', 'https://clubs.example.evil.ru'])
    expect(await press(owner, foreign)).toMatchObject({ status: 400 })
  // Neither the refused clients nor the foreign addresses led to a call: everything is checked
  // before Telegram is asked.
  expect(calls).toEqual([])
  refusals = { setChatMenuButton: 'Unauthorized' }
  // Telegram's own refusal is handed on as it came, not turned into an error status.
  expect(await press(owner, own)).toEqual({ ok: false, description: 'Unauthorized' })
  refusals = {}
  expect(await press(owner, own)).toEqual({ ok: true })
  expect(calls.at(-1)).toEqual([
    'setChatMenuButton',
    { menu_button: { type: 'web_app', text: '🎰 Открыть', web_app: { url: own } } },
  ])
  // Whether the club's bot is noted as having the button. The press that succeeded above has set
  // it.
  const hasButton = async () =>
    (await owner.from('clans').select('mini_app_enabled').eq('id', club).single()).data?.mini_app_enabled
  // The digits before the colon name the bot. `8:renewed` is a new token for the same bot, which
  // keeps its button, while `9:another` is a different bot that has none yet.
  await storeToken('8:renewed')
  expect(await hasButton()).toBe(true)
  await storeToken('9:another')
  expect(await hasButton()).toBe(false)
})

it('stores a bot and a channel once Telegram has taken them, and keeps what worked before', async () => {
  const save = (client: TestClient, changes: object) =>
    call(client, 'save-club-telegram', { clan_id: club, ...changes })
  const stored = async () =>
    (await kit.database.run('select telegram_bot_token, telegram_channel_id from clan_secrets')).rows
  // Left behind by the test before, which has to have run.
  const before = [{ telegram_bot_token: '9:another', telegram_channel_id: '@club' }]

  // Keyed by token, so whatever is asked with this token fails, while other bots still get
  // answers.
  refusals = { '8:invented': 'Unauthorized' }
  expect(await save(owner, { telegram_bot_token: '8:invented' })).toMatchObject({
    status: 400,
    error: expect.stringMatching(/^Telegram не знает такого токена.*\(Unauthorized\)$/),
  })
  // Keyed by method: the token is fine now, but the channel can't be looked up.
  refusals = { getChatMember: 'Bad Request: chat not found' }
  expect(await save(owner, { telegram_channel_id: '@nowhere' })).toMatchObject({ status: 400 })
  expect(await save(owner, { mini_app_url: 'https://elsewhere.example' })).toMatchObject({ status: 400 })
  // What is stored already needn't be asked about again.
  expect(await save(owner, {})).toEqual({ success: true })
  refusals = {}
  expect(await save(player, { telegram_bot_token: '8:own' })).toMatchObject({ status: 403 })
  // Four refused saves and an empty one have left both values as they were, so a refused change is
  // not stored even in part.
  expect(await stored()).toEqual(before)
  expect(await save(owner, { telegram_bot_token: '8:own', telegram_channel_id: '@new' })).toEqual({
    success: true,
  })
  // Another bot can't be in the channel before it is known.
  refusals = { getChatMember: 'Bad Request: member list is inaccessible' }
  // Unlike «chat not found», this refusal doesn't stop the save: the values are stored, and the
  // owner gets a warning that names the channel.
  expect(await save(owner, { telegram_bot_token: '8:own', telegram_channel_id: '@new' })).toMatchObject({
    success: true,
    warning: expect.stringMatching(/^@new: .*администратором/),
  })
  expect(await stored()).toEqual([{ telegram_bot_token: '8:own', telegram_channel_id: '@new' }])
})

it('lets people in by the platform’s bot where Telegram no longer knows the club’s', async () => {
  const nameBot = () => call(kit.clients.visitor, 'get-bot-info', { club_id: club })
  await kit.database.run(
    "update clan_secrets set telegram_bot_token = '8:revoked', telegram_channel_id = '@club'",
  )
  // Only the club's token is refused. The same `getMe` with `7:platform` still succeeds, and that
  // is where the name `clubs_bot` in the answer comes from.
  refusals = { '8:revoked': 'Unauthorized' }
  expect(await nameBot()).toEqual({ username: 'clubs_bot', is_own_refused: true })
})

it('shows and sets up the platform’s bot for administrators only', async () => {
  const setUp = { web_app_url: 'https://clubs.example/telegram' }
  for (const client of [owner, kit.clients.visitor])
    expect([401, 403]).toContain((await call(client, 'configure-telegram-bot', setUp)).status)
  expect(await call(admin, 'configure-telegram-bot', { action: 'check' })).toMatchObject({
    bot: { username: 'clubs_bot' },
    webhook: { pending_update_count: 2 },
  })
  expect(await call(admin, 'configure-telegram-bot', { web_app_url: 'https://evil.example' })).toMatchObject({
    status: 400,
  })
  // The check above has made calls of its own, which would spoil the exact list expected below.
  calls.length = 0
  expect(await call(admin, 'configure-telegram-bot', setUp)).toMatchObject({
    success: true,
    bot_username: 'clubs_bot',
  })
  expect(calls.map(([method]) => method)).toEqual(['setWebhook', 'setChatMenuButton', 'setMyCommands'])
  // Telegram is given the same derived secret that the webhook compares with its header, so the
  // two can't drift apart.
  expect(calls[0]?.[1]).toMatchObject({
    url: 'https://clubs.example/functions/v1/telegram-webhook',
    secret_token: webhookSecret(),
  })
})

it('answers people through the webhook, and nobody who speaks for them', async () => {
  // Writes to the webhook as Telegram would. `told` is spread last, so its fields replace the
  // private chat and the sender, and `secret` is taken out so that it never lands in the message.
  const write = async (text: string, { secret = webhookSecret(), ...told }: Record<string, unknown> = {}) => {
    const answer = await fetch(`${kit.url}/functions/v1/telegram-webhook`, {
      method: 'POST',
      headers: { 'x-telegram-bot-api-secret-token': String(secret) },
      body: JSON.stringify({
        message: { chat: { id: 5, type: 'private' }, from: { id: 99 }, text, ...told },
      }),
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
  expect(await write('/start', { secret: 'guess' })).toMatchObject({ status: 403 })
  // Ordinary talk gets an empty answer. «constructor» is there because a plain lookup in an object
  // would find it by inheritance.
  for (const talk of ['привет', 'constructor']) expect(await write(talk)).toEqual({ status: 200 })
  expect(await write('/start@clubs_bot')).toMatchObject({
    method: 'sendMessage',
    chat_id: 5,
    reply_markup: { inline_keyboard: [[{ web_app: { url: 'https://clubs.example/telegram' } }]] },
  })
  // In a group no button opens the app itself, other bots are asked things too, and a topic keeps its answers.
  const topic = { is_topic_message: true, message_thread_id: 3 }
  const inGroup = { chat: { id: -5, type: 'supergroup' }, ...topic }
  // Tests three things at once: the bot's name in other capitals, words after the command, and the
  // topic's number coming back in the answer.
  expect(await write('/app@Clubs_Bot now', inGroup)).toMatchObject({
    chat_id: -5,
    message_thread_id: 3,
    reply_markup: { inline_keyboard: [[{ url: 'https://t.me/clubs_bot?start=app' }]] },
  })
  expect(await write('/app@another_bot', inGroup)).toEqual({ status: 200 })
  // Nobody with the number 99 has ever signed in, so the answer is the invitation to open the app.
  expect((await write('/stats')).text).toContain('ещё не заходили')
  const { text } = await write('/tournaments')
  // The angle brackets in the name show that it is escaped for HTML. The draft differs from its
  // neighbour only in `is_published`, so that alone keeps it off the list.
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
  // Two rounds of the scheduler, yet one post is expected below: the first round has to note that
  // the start was posted.
  for (let time = 0; time < 2; time++) await call(kit.clients.service, 'tend-queues', {})
  const posts = calls.filter(([method]) => method === 'sendMessage')
  expect(posts).toEqual([
    [
      'sendMessage',
      expect.objectContaining({ chat_id: '@club', text: expect.stringContaining('1. player') }),
    ],
  ])

  // The channel was away: the staff read why, until the post has gone out.
  const failed = async () => (await owner.from('club_failed_posts').select('kind, reason')).data
  const again = () => call(owner, 'post-tournament-registrations', { tournament_id: tournament })
  refusals = { sendMessage: 'Bad Request: chat not found' }
  // Forgets that the start was posted, so that the next round tries again and this time meets the
  // refusal.
  await kit.database.run('delete from app.posted_starts')
  await call(kit.clients.service, 'tend-queues', {})
  const reason = 'Telegram не находит этот канал. Проверьте его имя (Bad Request: chat not found)'
  expect(await failed()).toEqual([{ kind: 'registrations', reason }])
  // The owner's own attempt fails with the same words the staff read in the list, and the entry is
  // gone only once a post has succeeded.
  expect(await again()).toMatchObject({ status: 400, error: reason })
  refusals = {}
  expect(await again()).toMatchObject({ success: true })
  expect(await failed()).toEqual([])

  // The club's group has grown since, and goes by another number.
  await kit.database.run(`update clan_secrets set telegram_channel_id = '-5'`)
  // `asked` is the number stored when the round begins. In the first, `-5` is refused and the post
  // repeated to `-1005`, two calls in all. By the second the new number has been stored, the set
  // shrinks to one entry, and a single call is enough.
  for (const asked of ['-5', '-1005']) {
    calls.length = 0
    expect(await again()).toMatchObject({ success: true })
    expect(calls.map(([, body]) => body.chat_id)).toEqual([...new Set([asked, '-1005'])])
  }
  const { data: bot } = await owner.from('club_telegram').select('telegram_channel_id').single()
  expect(bot).toEqual({ telegram_channel_id: '-1005' })
  // Typing in the old number again does no harm: the save learns the new one from Telegram's
  // refusal and stores that.
  expect(await call(owner, 'save-club-telegram', { clan_id: club, telegram_channel_id: '-5' })).toEqual({
    success: true,
  })
  expect((await owner.from('club_telegram').select('telegram_channel_id').single()).data).toEqual(bot)
})

/*
 * Checks what directors, players and visitors get from a club's functions: voice commands, pushes,
 * and posts to Telegram. One test backend serves all tests, while a local service answers in
 * Telegram's place and a mock in that of the push services. The tests share a club and its running
 * tournament and build on each other in order: players join in the push test, the bot is connected
 * before registrations are posted, and the last test finishes the tournament. Moved or run alone,
 * a test may find other rows than it expects.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { startTestBackend, type TestBackend, type TestClient } from '../../server/testing.ts'
import { openOutsideService } from './outside-service.ts'

/**
 * Vitest lifts `vi.mock` above the imports, so the function its factory uses has to be made by
 * `vi.hoisted`; a plain constant would not exist yet.
 */
const postOutside = vi.hoisted(() => vi.fn())
// The rest of the module stays real. Only the sending is replaced, and the rests are cut to 10 ms.
vi.mock('../shared/outside.ts', async (load) => ({
  ...(await load<object>()),
  postOutside,
  RESTS_MS: [10, 10],
}))

const telegram = await openOutsideService(() => ({ body: { ok: true } }))
vi.stubEnv('TELEGRAM_API_URL', telegram.url)

let kit: TestBackend
let owner: TestClient
let player: TestClient
let club: string
let tournament: string

beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  kit = await startTestBackend()
  owner = await kit.signIn('owner')
  player = await kit.signIn('player')
  club = await kit.database.foundClub('Покерный')
  tournament = await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time, status) values ($1, 'Вечерний', now(), 'running')`,
    [club],
  )
  // The only entry in this tournament. Its 4500 chips return in the answer about chip leaders, and
  // its player is the one name in the posts further down.
  await kit.database.insert(
    `insert into tournament_registrations (tournament_id, player_id, status, chips) values ($1, $2, 'playing', 4500)`,
    [tournament, kit.players.player],
  )
})
afterAll(async () => {
  vi.unstubAllEnvs()
  telegram.close()
  await kit.close()
})

/**
 * Puts the HTTP status beside the fields of the answer. When a call fails, the client hands over
 * null as data, and spreading that adds nothing, so only `status` remains. A test that wants the
 * reason for a failure has to read the response itself.
 */
async function call(client: TestClient, name: string, body: object) {
  const { data, response } = await client.functions.invoke(name, { body })
  return { status: response?.status, ...data }
}

it('understands the director’s commands, and nobody else’s', async () => {
  // The minutes are given in words and have to come back as the number 20.
  const command = { action: 'process_command', tournament_id: tournament, text: 'Таймер двадцать минут' }
  expect(await call(owner, 'voice-assistant', command)).toMatchObject({
    success: true,
    command_recognized: true,
    action_result: { action: 'set_timer', minutes: 20 },
  })
  const leaders = await call(owner, 'voice-assistant', { ...command, text: 'чип-лидеры' })
  expect(leaders.response_text).toBe('Лидеры по фишкам: player, 4500.')
  await call(owner, 'voice-assistant', { ...command, text: 'Объявление: ужин подан' })
  // Only the words after the colon are kept. This is read before the next command that announces
  // something, as exactly one row is expected.
  const { data: announced } = await owner.from('voice_announcements').select('tournament_id, message')
  expect(announced).toEqual([{ tournament_id: tournament, message: 'ужин подан' }])

  // What isn't sure is only done once the director has said so.
  const unsure = { ...command, text: 'Последняя раздача, господин Петров' }
  const asked = await call(owner, 'voice-assistant', unsure)
  expect(asked).toMatchObject({ asked_deed: 'Объявить последнюю раздачу' })
  expect(asked).not.toHaveProperty('action_result')
  expect(await call(owner, 'voice-assistant', { ...unsure, is_meant: true })).toMatchObject({
    action_result: { action: 'announce' },
  })
  // Five commands have been sent by now, but four are logged: the one that was answered with a
  // question leaves no row.
  const { data: log } = await owner.from('voice_commands_log').select('command, success').order('created_at')
  expect(log).toEqual([
    { command: 'set_timer', success: true },
    { command: 'chip_leaders', success: true },
    { command: 'announce', success: true },
    { command: 'announce', success: true },
  ])

  // Somebody signed in who doesn't direct here gets 403, somebody not signed in at all gets 401.
  expect((await call(player, 'voice-assistant', command)).status).toBe(403)
  expect((await call(kit.clients.visitor, 'voice-announcement', { text: 'Тишина' })).status).toBe(401)
  // No speech service is set here, so the browser is to speak.
  expect(await call(owner, 'voice-announcement', { text: 'Тишина' })).toMatchObject({ browser_speech: true })
})

it('answers questions about the clock, and says of which tournament where two are played', async () => {
  const ask = async (text: string) =>
    (await call(owner, 'voice-assistant', { action: 'process_command', tournament_id: tournament, text }))
      .response_text
  // Two levels of 20 minutes and then a break, so the time until the break has to be added up over
  // more than the current level.
  await kit.database.run(
    `insert into blind_levels (tournament_id, level, small_blind, big_blind, ante, duration, is_break) values
      ($1, 1, 100, 200, 0, 1200, false), ($1, 2, 200, 400, 0, 1200, false), ($1, 3, 0, 0, 0, 600, true)`,
    [tournament],
  )
  await kit.database.run(
    'update tournaments set current_level = 1, timer_duration = 1200, timer_remaining = 630 where id = $1',
    [tournament],
  )
  // 630 seconds are 10 minutes 30. With the 1200 of level 2 the break is 1830 seconds away, which
  // is 30 minutes 30.
  const answer =
    'Часы стоят. До конца уровня 10 минут 30 секунд. Затем уровень 2: малый блайнд 200, большой блайнд 400. Перерыв через 30 минут 30 секунд.'
  expect(await ask('Сколько минут осталось?')).toBe(answer)
  // With a second running tournament in the club the same answer starts with the name of the one
  // meant. It is deleted below, so that later tests find a single running one again.
  const satellite = await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time, status) values ($1, 'Сателлит', now(), 'running')`,
    [club],
  )
  expect(await ask('Когда перерыв')).toBe(`Вечерний. ${answer}`)
  await kit.database.run('delete from tournaments where id = $1', [satellite])
})

it('sends a push only to those whom the caller may reach', async () => {
  const { owner: head, player: member, staff: stranger } = kit.players
  await player.rpc('join_club', { p_clan_id: club })
  // Even after this call the owner can't reach him: the second case below still expects 403.
  await owner.rpc('ensure_club_membership', { p_player_id: stranger, p_clan_id: club })
  // Every push carries a link to another site, so the outbox shows whether such a link gets
  // through.
  const send = (client: TestClient, playerIds: string[], event: string) =>
    call(client, 'send-push-notification', {
      title: 'Клуб',
      body: 'Новость',
      playerIds,
      data: { event, tournamentId: tournament, url: 'https://elsewhere.example' },
    })
  // A mixed list is not refused but thinned out: the first case gives 200 and reaches the member
  // alone, while the stranger by himself gives 403. A player may reach the head with a re-entry
  // request, but not with a message of his own.
  const cases = [
    [owner, [member, stranger], 'manual', 200],
    [owner, [stranger], 'manual', 403],
    [player, [head], 'reentry_request', 200],
    [player, [head], 'manual', 403],
    [player, [stranger], 'reentry_request', 403],
    [player, [stranger], 'queue_spot_available', 403],
    [kit.clients.visitor, [head], 'reentry_request', 401],
  ] as const
  for (const [client, players, event, status] of cases)
    expect((await send(client, [...players], event)).status).toBe(status)
  const { rows } = await kit.database.run(`select recipient, body, data from outbox order by created_at`)
  // Seven attempts leave two rows, one for each 200. The owner's words stay as written, but his
  // link has become `/`.
  expect(rows).toEqual([
    { recipient: member, body: 'Новость', data: { event: 'manual', tournamentId: tournament, url: '/' } },
    // A stranger's own words and links would reach whoever heads a club.
    {
      recipient: head,
      body: 'player запросил Re-entry в «Вечерний»',
      data: {
        event: 'reentry_request',
        tournamentId: tournament,
        url: `/club-admin?club=${club}&tab=tournaments&tournament=${tournament}&section=players`,
      },
    },
  ])

  // Newcomers can be made without end, so they have a head's phone ring only so often.
  await kit.database.run('delete from outbox')
  for (let times = 0; times < 40; times++)
    expect((await send(player, [head], 'reentry_request')).status).toBe(200)
  // Together with the request from the cases above, 29 make 30 for this head. The other 11 were
  // answered with 200 as well, so the sender doesn't notice that nothing rings.
  const rung = await kit.database.run('delete from outbox where recipient = $1 returning id', [head])
  expect(rung.rows).toHaveLength(29)

  // Uses up every quota at once, so both a request and a manual push must end in 429.
  await kit.database.run('update app.quotas set used = 10000')
  expect((await send(player, [head], 'reentry_request')).status).toBe(429)
  expect((await send(owner, [member], 'manual')).status).toBe(429)
})

it('delivers to devices and forgets those that are gone', async () => {
  const log = vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.stubEnv(
    'VAPID_PUBLIC_KEY',
    'BP4z9KsN6nGRTbVYI_c7VJSPQTBtkgcy27mlmlMoZIIgDll6e3vCYLocInmYWAmS6TlzAC8wEqKK6PBru3jl7A8',
  )
  vi.stubEnv('VAPID_PRIVATE_KEY', 'yfWPiYE-n46HLnH0KqZOF1fJJU3MYrct3AELtAQ-oRw')
  const p256dh = 'BCVxsr7N_eNgVRqvHtD0zTZsEc6-VV-JvLexhqUzORcxaOzi6-AYWXvTBHm4bjyPjs7Vd8pZGH6SRpkNtoIAiw4'
  // All three devices share their keys, since only the path of the endpoint decides below how the
  // push service answers.
  for (const name of ['here', 'gone', 'broken'])
    await kit.database.insert(
      'insert into push_subscriptions (user_id, endpoint, p256dh, auth) values ($1, $2, $3, $4)',
      [kit.accounts.player, `https://push.example/${name}`, p256dh, 'BTBZMqHH6r4Tts7J_aSIgg'],
    )
  // The mock resolves to a bare status: 201 takes the push, 410 says that the device is gone for
  // good, 500 is a failure of the service itself.
  const statuses: Record<string, number> = { '/here': 201, '/gone': 410, '/broken': 500 }
  postOutside.mockImplementation(async ({ pathname }: URL) => statuses[pathname])
  const answer = await call(player, 'send-push-notification', {
    title: 'Проба',
    userIds: [kit.accounts.player],
  })
  expect(answer).toMatchObject({
    sent: 1,
    failed: 1,
    waiting: 1,
    errors: ['Служба уведомлений перегружена'],
    staleEndpoints: [],
  })
  // What follows would meet the same service, and change what becomes of this.
  await expect
    .poll(() => log.mock.calls)
    .toEqual([['[Push] 2 of 3 not sent:', 'Служба уведомлений перегружена']])
  // Where no device of the club's players takes it, its staff can send it again.
  postOutside.mockResolvedValue(500)
  await kit.database.insert(
    `insert into tournaments (clan_id, name, start_time, is_published) values ($1, 'Турбо', '2030-01-01T19:00+03', true)`,
    [club],
  )
  await kit.clients.service.functions.invoke('tend-queues')
  const readHistory = async () =>
    (await owner.from('notification_log').select('event, title, body, sent, failed')).data
  // The start was stored as 19:00 at +03, and the text has to name the same hour.
  const body = '«Турбо» — 1 янв. 2030 г., 19:00. Регистрация открыта!'
  // Sending goes on after `tend-queues` has answered, so the history is polled. It says `failed:
  // 1` although the player still has two devices.
  await expect
    .poll(readHistory)
    .toEqual([{ event: 'tournament_new', title: '🏆 Новый турнир!', body, sent: 0, failed: 1 }])
  // Only the device that answered 410 is forgotten. Those that met a 500 stay, since that says
  // nothing about the device.
  const { data } = await player.from('push_subscriptions').select('endpoint').order('endpoint')
  expect(data?.map(({ endpoint }) => endpoint)).toEqual([
    'https://push.example/broken',
    'https://push.example/here',
  ])
  log.mockRestore()
})

/** What the club's bot posts from now on. */
function hearTelegram() {
  // Emptied in place, because the service goes on writing to this very array. What is returned
  // therefore fills up as posts arrive, and lists from earlier calls are emptied, too.
  telegram.asked.length = 0
  return telegram.asked
}

it('posts who is registered in the club’s channel, by its own bot', async () => {
  const post = (client: TestClient) =>
    call(client, 'post-tournament-registrations', { tournament_id: tournament })
  expect((await post(player)).status).toBe(403)
  await kit.database.run(`insert into clan_secrets (clan_id, telegram_channel_id) values ($1, '@club')`, [
    club,
  ])
  // `call` would drop the text of a failed answer, so the body is read from the response here. At
  // this point the club has a channel but no bot yet.
  const reasonOf = async () => {
    const body = { tournament_id: tournament }
    const { response } = await owner.functions.invoke('post-tournament-registrations', { body })
    const answer = await response?.json()
    return answer.error
  }
  expect(await reasonOf()).toBe('Сначала подключите бота')
  await kit.database.run(`update clan_secrets set telegram_bot_token = '1:token'`)
  const posts = hearTelegram()
  expect(await post(owner)).toMatchObject({ success: true, registered_count: 1 })
  expect(posts).toMatchObject([{ body: { chat_id: '@club', text: expect.stringContaining('1. player') } }])
})

it('posts results with points and knockouts, and says what is missing', async () => {
  const post = (client: TestClient, channel_id?: string) =>
    call(client, 'post-tournament-results', { tournament_id: tournament, channel_id })
  expect((await post(player)).status).toBe(403)
  // Nobody has a result before the tournament is finished. Unlike a missing bot, this comes as a
  // normal answer, or `call` would show no `error`.
  expect(await post(owner)).toMatchObject({ success: false, error: 'Нет результатов для публикации' })
  await kit.database.run(
    `insert into knockouts (tournament_id, eliminator_id, eliminated_id, bounty_rps) values ($1, $2, $3, 1500)`,
    [tournament, kit.players.player, kit.players.staff],
  )
  // The name holds what could spoil a post: angle brackets, a line break, and something that looks
  // like a web address.
  await kit.database.run(
    `update tournaments set tournament_format = 'knockout', name = E'Турнир <дня>\\nна club.ru' where id = $1`,
    [tournament],
  )
  // Switched on before the finish, so that the club's results would be posted by themselves if
  // nobody did it by hand.
  await kit.database.run('update clans set auto_post_results = true where id = $1', [club])
  const posts = hearTelegram()
  await call(owner, 'calculate-elo', { tournament_id: tournament, finish: true })
  // By hand first: then it isn't posted once more by itself.
  expect(await post(owner)).toMatchObject({ success: true })
  await kit.clients.service.functions.invoke('tend-queues')
  expect(posts).toHaveLength(1)
  // Naming a channel posts once more, there instead of in the club's own.
  expect(await post(owner, '@another')).toMatchObject({ success: true })
  expect(posts[1]?.body.chat_id).toBe('@another')
  // Brackets come back escaped for HTML, the line break as a space, and an invisible word joiner
  // after the dot keeps Telegram from making a link. The 1500 is matched with `\s`, as the space
  // between its digits need not be a plain one.
  expect(posts[1]?.body.text).toMatch(
    /^🏆 <b>Турнир &lt;дня&gt; на club\.\u2060ru<\/b>\n.* · 1 игрок\n\n🥇 player {2}🥊 1 · \+1\s500\sRPS$/,
  )
})

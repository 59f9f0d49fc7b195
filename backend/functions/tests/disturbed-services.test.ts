/*
 * Checks how sign-in, posts, letters and pushes behave while the services they depend on are slow,
 * refuse, or lose their answers. One local service plays the SMS sender, the mail sender and
 * Telegram; each test decides through `answer` what it replies and reads in `service.asked` what
 * it was sent. Push services are mocked apart from that. The tests share a database and a club,
 * and some rely on rows from those before, so their order matters.
 */
import { createHash } from 'node:crypto'
import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { makeUpEmail } from '../../../src/core/made-up-email.ts'
import { startTestBackend } from '../../server/testing.ts'
import { emailOf } from '../../server/testing-database.ts'
import { insist, type Letter, offerAll } from '../shared/push-services.ts'
import { signFields } from '../shared/telegram/telegram.ts'
import { type Answer, openOutsideService, type Question } from './outside-service.ts'

const postOutside = vi.hoisted(() => vi.fn())
vi.mock('../shared/outside.ts', async (load) => ({ ...(await load<object>()), postOutside, RESTS_MS: [10] }))
vi.spyOn(console, 'info').mockImplementation(() => {})
const kit = await startTestBackend()
const club = await kit.database.foundClub('За стеной')
const owner = await kit.signIn('owner')

/**
 * Looked up anew for every question, so a test can change the service's behaviour halfway by
 * assigning another function.
 */
let answer: (question: Question) => Answer | Promise<Answer>
const service = await openOutsideService((question) => answer(question))
vi.stubEnv('SMS_WEBHOOK_URL', `${service.url}/sms`)
vi.stubEnv('TELEGRAM_API_URL', service.url)
// `asked` starts empty for each test, as most of them count requests from zero. Warnings and
// errors are silenced because the failures here are meant.
beforeEach(() => {
  service.asked.length = 0
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
})
afterAll(async () => {
  vi.unstubAllEnvs()
  service.close()
  await kit.close()
})

/**
 * Reads the body of failed answers as well, since refusals are compared here with all their fields
 * and not just by status.
 */
async function call(name: string, body: object) {
  const { data, response } = await kit.clients.visitor.functions.invoke(name, { body })
  return { status: response?.status, ...(data ?? (await response?.json())) }
}
const askForCode = (phone: string) => call('phone-auth', { action: 'send_otp', phone })

it('keeps nobody waiting but those who ask for codes, while the sender of SMS is slow', async () => {
  // Holds one function for each SMS request that still waits; calling it lets the sender answer.
  const waiting: (() => void)[] = []
  answer = () => new Promise((done) => waiting.push(() => done({})))
  const hall = Array.from({ length: 16 }, (_, at) => askForCode(String(79010000000 + at)))
  // All at the same time, though they sit on one line.
  await expect.poll(() => waiting.length).toBe(16)
  // Asked while all sixteen requests still hang, so it only passes if slow SMS don't block other
  // functions.
  expect(await call('telegram-auth', { ping: true })).toMatchObject({ success: true })
  for (const go of waiting) go()
  expect((await Promise.all(hall)).every(({ success }) => success)).toBe(true)
})

it('counts no code that the sender refused, and leads on where one may arrive', async () => {
  const phone = '79020000000'
  answer = () => ({ status: 503 })
  // Twelve refusals in a row, and each must stay a 502: were they counted as codes sent, a 429
  // could turn up among them.
  for (let attempt = 0; attempt < 12; attempt++) expect((await askForCode(phone)).status).toBe(502)
  answer = () => 'lost'
  // With the answer lost, the SMS may still be on its way. So this is a success, marked `is_late`,
  // and not a failure.
  expect(await askForCode(phone)).toMatchObject({ success: true, phone, is_late: true })

  // Somebody who makes the sender refuse again and again comes to an end, too.
  answer = () => ({ status: 400 })
  // The set forgets how often each status came. It shows that both occur and that nothing else
  // does: refusals by the sender first, then the limit.
  const statuses = new Set<number | undefined>()
  for (let attempt = 0; attempt < 40; attempt++) statuses.add((await askForCode('79020000001')).status)
  expect(statuses).toEqual(new Set([502, 429]))
})

it('tells nobody who has an account, once strangers’ codes are used up', async () => {
  // Only the first of the two has an account. From here on, everything both are told has to be the
  // same.
  const [member, stranger] = ['79030000000', '79030000001']
  await kit.database.insert(`insert into auth.users (email, phone) values ($1, $2)`, [
    makeUpEmail({ way: 'phone', number: member }),
    member,
  ])
  vi.stubEnv('CODES_A_DAY', '0')
  // Nor does it tell that the sender is slow with the one who gets his, or refuses him.
  answer = ({ body }) => (body.to === `+${member}` ? 'silence' : {})
  const late = (phone: string) => ({ status: 200, success: true, phone, is_late: true })
  // Asks twice, so that a difference between a first and a repeated request would show as well,
  // and measures how long both take together.
  const ask = async (phone: string) => {
    const began = performance.now()
    const answers = [await askForCode(phone), await askForCode(phone)]
    expect(answers).toEqual([late(phone), late(phone)])
    return performance.now() - began
  }
  // The sender never answers for the member and isn't even asked for the stranger. Were the
  // function to wait for it, the time alone would tell who has an account.
  expect(Math.abs((await ask(member)) - (await ask(stranger)))).toBeLessThan(200)
  const guess = (phone: string) => call('phone-auth', { action: 'verify_otp', phone, code: '000000' })
  // Wrong codes are compared try by try, so the answers must also change at the same moment, if
  // they change at all.
  for (let tries = 0; tries < 6; tries++) expect(await guess(member)).toEqual(await guess(stranger))
  // Four requests lead to a single SMS: none for the stranger, and no second one for the member.
  expect(service.asked.map(({ body }) => body.to)).toEqual([`+${member}`])
  vi.stubEnv('CODES_A_DAY', '')
})

it('lets people in by a club’s bot that Telegram has confirmed before, and by no other', async () => {
  // Makes the token that of the club's bot, then tries to sign in with fields signed by
  // `signedWith`. Left out, the signature fits the token; another value makes a forgery. The token
  // stays in the database after the call.
  const enter = async (token: string, signedWith = token) => {
    await kit.database.run(
      `insert into clan_secrets (clan_id, telegram_bot_token) values ($1, $2)
       on conflict (clan_id) do update set telegram_bot_token = $2`,
      [club, token],
    )
    const user = { id: 5, first_name: 'Иван', auth_date: Math.floor(Date.now() / 1000) }
    const fields = Object.entries(user).map(([name, value]): [string, string] => [name, String(value)])
    const proof = { ...user, hash: signFields(fields, 'widget', signedWith) }
    return (await call('telegram-auth', { ...proof, club_id: club })).success
  }
  // As it is after a restart: only the database knows.
  const token_hash = createHash('sha256').update('3:confirmed').digest('base64url')
  await kit.clients.service.from('known_bots').insert({ token_hash, id: 3, username: 'club_bot' })
  // Three ways of learning nothing from Telegram: no answer, a broken gateway, and a well-formed
  // answer that only says to wait.
  for (const disturbance of ['lost', { status: 502 }, { body: { ok: false, error_code: 429 } }] as const) {
    answer = () => disturbance
    // The known bot lets people in, a wrong signature fails in spite of the known bot, and a right
    // signature fails where the bot's token was never confirmed.
    expect(await enter('3:confirmed')).toBe(true)
    expect(await enter('3:confirmed', '3:forged')).toBe(false)
    expect(await enter('3:invented')).toBe(false)
  }
  // The last attempt has left the invented token with the club, and no name is known for that one.
  expect(await call('get-bot-info', { club_id: club })).toMatchObject({ username: null })

  // A token that Telegram has taken back is forgotten, so it opens nothing during the next disturbance either.
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000)
  answer = () => ({ status: 401, body: { ok: false, error_code: 401 } })
  expect(await enter('3:confirmed')).toBe(false)
  later.mockRestore()
  expect((await kit.clients.service.from('known_bots').select()).data).toEqual([])
})

it('posts the rest of a long list when Telegram lets it, and nothing twice', async () => {
  // Changes the row that the test before has made; without it there would be nothing to update and
  // no bot to post with.
  await kit.database.run(
    `update clan_secrets set telegram_bot_token = '3:confirmed', telegram_channel_id = '@club'`,
  )
  const tournament = await kit.database.insert(
    `insert into tournaments (name, clan_id, start_time, status) values ('Большой', $1, now(), 'running')`,
    [club],
  )
  // The names alone have more than 150 × 60 = 9000 characters. Telegram takes 4096 in a message,
  // so two can't hold the list and at least three are needed.
  await kit.database.run(
    `with made as (insert into players (name) select repeat('я', 60) || n from generate_series(1, 150) as n returning id)
     insert into tournament_registrations (tournament_id, player_id, status) select $1, id, 'playing' from made`,
    [tournament],
  )
  const post = () =>
    owner.functions.invoke('post-tournament-registrations', { body: { tournament_id: tournament } })
  const busy = (retry_after: number) => ({
    status: 429,
    body: { ok: false, error_code: 429, parameters: { retry_after } },
  })
  const done = { body: { ok: true } }
  // The first part goes through. The second is put off for a second and then accepted within the
  // same call. The third is put off for 300 seconds, too long to wait, so the call fails after
  // four requests. The last answer is for the later attempt.
  const answers = [done, busy(1), done, busy(300), done]
  answer = () => answers.shift() ?? done
  // Compares beginnings only: the last part gains a player before it is sent again, so its end may
  // differ.
  const texts = () => service.asked.map(({ body }) => String(body.text).slice(0, 90))

  expect((await post()).error).not.toBeNull()
  expect(service.asked).toHaveLength(4)
  const { data: kept } = await owner.from('club_failed_posts').select('reason')
  expect(kept).toEqual([{ reason: expect.stringContaining('Опубликуем сами') }])
  // Somebody enters meanwhile.
  await kit.database.run(
    `with made as (insert into players (name) values ('Последний') returning id)
     insert into tournament_registrations (tournament_id, player_id, status) select $1, id, 'playing' from made`,
    [tournament],
  )
  // Makes the kept post due at once instead of after the 300 seconds.
  await kit.database.run(`update club_failed_posts set again_at = now()`)
  await kit.clients.service.functions.invoke('tend-queues')
  await expect.poll(async () => (await owner.from('club_failed_posts').select('kind')).data).toEqual([])
  // Five requests for three parts: the second and third were each sent twice because Telegram
  // turned them down the first time. Nothing that it had accepted appears again.
  const [first, second, secondAgain, third, thirdAgain, ...others] = texts()
  expect(second).toBe(secondAgain)
  expect(third).toBe(thirdAgain)
  expect(new Set([first, second, third]).size).toBe(3)
  expect(others).toEqual([])
  expect(service.asked.at(-1)?.body.text).toContain('151. Последний')
})

it('tells of a new way to sign in once where the answer is lost, and later where the sender is away', async () => {
  await kit.database.run(
    `insert into app.holder_news (address, kind) values ('phone_79030000000@accounts.tavrello.invalid', 'removed')`,
  )
  const tend = () => kit.clients.service.functions.invoke('tend-queues')
  const left = async () => (await kit.database.run('select from app.holder_news')).rows.length
  answer = () => ({ status: 503 })
  // The second round finds the news put off after the refusal and sends nothing, so one request is
  // counted.
  for (let time = 0; time < 2; time++) await tend()
  expect(service.asked).toHaveLength(1)
  await kit.database.run('update app.holder_news set due_at = now()')
  answer = () => 'lost'
  for (let time = 0; time < 2; time++) await tend()
  // A lost answer may mean that the message arrived. So the news is dropped after this one
  // attempt, and the second round has nothing left to send.
  expect(service.asked).toHaveLength(2)
  expect(await left()).toBe(0)
})

it('sends the last of several letters that somebody has asked for while their sender was away', async () => {
  vi.stubEnv('MAIL_WEBHOOK_URL', `${service.url}/mail`)
  let refuse = () => {}
  const isAway = new Promise<void>((over) => {
    refuse = over
  })
  // The first three letters hang until `refuse` is called and then all fail; from the fourth
  // request on, the sender works again.
  answer = async () => {
    if (service.asked.length > 3) return {}
    await isAway
    return { status: 503 }
  }
  for (let letter = 1; letter <= 3; letter++) {
    await kit.clients.visitor.auth.resetPasswordForEmail(emailOf('owner'))
    // Waits until each letter has reached the sender before the next is asked for, so it is
    // certain which one is the last.
    await expect.poll(() => service.asked.length).toBe(letter)
  }
  refuse()
  await expect.poll(() => service.asked.length).toBe(4)
  // Of three refused letters only the newest is sent again, and unchanged. The two older ones are
  // dropped.
  expect(service.asked[3]).toEqual(service.asked[2])
})

it('offers a push service that fails no more than it has to, and nobody the same push twice', async () => {
  const { NoAnswer } = await vi.importActual<typeof import('../shared/outside.ts')>('../shared/outside.ts')
  vi.stubEnv(
    'VAPID_PUBLIC_KEY',
    'BP4z9KsN6nGRTbVYI_c7VJSPQTBtkgcy27mlmlMoZIIgDll6e3vCYLocInmYWAmS6TlzAC8wEqKK6PBru3jl7A8',
  )
  vi.stubEnv('VAPID_PRIVATE_KEY', 'yfWPiYE-n46HLnH0KqZOF1fJJU3MYrct3AELtAQ-oRw')
  const write = (host: string, person: string, count: number) =>
    Array.from(
      { length: count },
      (_, at): Letter => ({
        device: {
          endpoint: `https://${host}/${person}/${at}`,
          p256dh: 'BCVxsr7N_eNgVRqvHtD0zTZsEc6-VV-JvLexhqUzORcxaOzi6-AYWXvTBHm4bjyPjs7Vd8pZGH6SRpkNtoIAiw4',
          auth: 'BTBZMqHH6r4Tts7J_aSIgg',
          person,
        },
        content: 'news',
        ends: Date.now() + 60_000,
      }),
    )
  const letters = write('push.example', 'hall', 100)
  postOutside.mockRejectedValue(new NoAnswer('push.example', true, null))
  const left = await offerAll(letters)
  // Two of the hundred were tried, and after both had failed the rest were held back. Those two
  // are not among the 98, as this kind of failure leaves open whether they arrived.
  expect(left).toHaveLength(98)
  postOutside.mockResolvedValue(201)
  await insist(left)
  expect(left.every(({ fate }) => fate === 'sent')).toBe(true)
  const asked = postOutside.mock.calls.map(([{ pathname }]) => pathname)
  // 2 failed attempts and 98 later ones make 100 requests to 100 different paths, so no device was
  // tried twice.
  expect(asked).toHaveLength(100)
  expect(new Set(asked).size).toBe(100)

  // Whoever names a host that fails takes the service from nobody, and has only so much kept for him.
  postOutside.mockImplementation(async ({ host, pathname }) => {
    if (host !== 'push.example') throw new NoAnswer(host, false, null)
    return pathname.startsWith('/broken') ? 503 : 201
  })
  const madeUp = await offerAll(write('x.push.example', 'greedy', 300))
  // Not awaited, since the offers below have to be made while these letters are still being
  // retried. The next line counts without a pause, so the limit must already have been applied by
  // then.
  const ended = insist(madeUp)
  expect(madeUp.filter(({ fate }) => fate !== 'refused')).toHaveLength(100)
  // The failing host is a subdomain of this one, yet its failures don't hold up the letters here.
  expect(await offerAll(write('push.example', 'other', 3))).toEqual([])
  // What the service fails at comes last when it is offered again.
  const behind = await offerAll([...write('push.example', 'broken', 2), ...write('push.example', 'other', 9)])
  // The two broken ones stand in front and fail, so the nine behind them are not tried: 2 + 9 = 11
  // remain.
  expect(behind).toHaveLength(11)
  // The list came back with the broken ones at its end. Now the nine go out first, and only 2
  // remain; in the old order all eleven would be stuck again.
  expect(await offerAll(behind)).toHaveLength(2)
  // Lets the retries from above come to their end, so none goes on after the test.
  await ended
})

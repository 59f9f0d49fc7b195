/*
 * Tests sign-in where somebody else vouches for the person: Telegram's signature, a code sent to a
 * phone, or VK. call sends a request to a function as a given sender, a successful answer carries
 * a session, and accountOf tells whose it is, so many checks compare account or player ids from
 * two ways in. Letters and codes are read from the outbox table, and months pass by moving dates
 * in the database. The Telegram tests run in order: from the third on TELEGRAM_BOT_TOKEN stays set
 * to 'the platform', which later ones sign with. The phone tests use numbers of their own, though
 * signUpLongAgo ages those of other tests too.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import { startTestBackend, type TestBackend } from '../../server/testing.ts'
import { signFields } from '../shared/telegram/telegram.ts'
import { openOutsideService } from './outside-service.ts'

let kit: TestBackend

beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  kit = await startTestBackend()
})
afterAll(async () => {
  vi.unstubAllEnvs()
  await kit.close()
})

/**
 * The sender's address matters because codes and tries are limited by it; tests that don't care
 * share 10.0.0.9. The key header is left out when empty. The body is spread after the status, so a
 * status field in it would win.
 */
async function call(name: string, body: object, sender = '10.0.0.9', key = '') {
  const answer = await fetch(`${kit.url}/functions/v1/${name}`, {
    method: 'POST',
    headers: {
      'x-forwarded-for': sender,
      authorization: `Bearer ${kit.settings.backendAnonKey}`,
      ...(key && { 'idempotency-key': key }),
    },
    body: JSON.stringify(body),
  })
  return { status: answer.status, ...(await answer.json()) }
}

/** Whose session it is. */
async function accountOf({ access_token: token }: { access_token: string }) {
  // Null once the session has ended, which tests use to see that someone was signed out.
  return (await kit.clients.visitor.auth.getUser(token)).data.user
}

/** Asks for a change to an account, and presses the button of the letter that this brings. */
async function addEmail(
  { access_token: token }: { access_token: string },
  email: string,
  meanwhile = async () => {},
) {
  // The cookie that the request sets is sent along with the button, as the same browser would.
  // meanwhile runs when the letter is out but not yet confirmed, for a sign-in that falls just
  // between.
  const headers = { authorization: `Bearer ${token}` }
  const body = JSON.stringify({ email, password: 'my own' })
  const cookie = (await kit.ask('auth/v1/user', { method: 'PUT', headers, body })).headers.get('set-cookie')
  const { rows } = await kit.database.run<{ body: string }>('select body from outbox where recipient = $1', [
    email,
  ])
  const link = /http\S+/.exec(rows[0]?.body ?? '')?.[0] ?? ''
  await meanwhile()
  await fetch(link, { method: 'POST', headers: { cookie: cookie ?? '' }, redirect: 'manual' })
}

/** What the stand-in page offers for its first sample person, as the browser reads it. */
async function choose(provider: string, redirectUri = '/', attribute = 'href') {
  const query = new URLSearchParams({ provider, redirect_uri: redirectUri, state: 'secret' })
  const page = await (await fetch(`${kit.url}/functions/v1/local-provider?${query}`)).text()
  // Takes the first match and turns numeric entities back into characters, since the attribute may
  // hold JSON with quotes or an address.
  const value = new RegExp(`${attribute}="([^"]+)"`).exec(page)?.[1] ?? ''
  return value.replace(/&#(\d+);/g, (_, code) => String.fromCharCode(code))
}

describe('Telegram', () => {
  /** Telegram knows every token but an invented one. */
  let telegram: Awaited<ReturnType<typeof openOutsideService>>
  beforeAll(async () => {
    telegram = await openOutsideService(({ path }) => {
      // The bot's number is what stands before the colon of its token. decodeURI is needed because
      // tokens here contain spaces, as in '1:the club'.
      const [, id, name] = /^\/bot(\d+):(.+)\/getMe/.exec(decodeURI(path)) ?? []
      return name === 'invented'
        ? { body: { ok: false } }
        : { body: { ok: true, result: { id: Number(id), username: 'club_bot' } } }
    })
    vi.stubEnv('TELEGRAM_API_URL', telegram.url)
  })
  afterAll(() => telegram.close())

  const now = Math.floor(Date.now() / 1000)
  const signed = (user: Record<string, unknown>, token: string) => ({
    ...user,
    hash: signFields(
      Object.entries(user).map(([name, value]) => [name, String(value)]),
      'widget',
      token,
    ),
  })

  it('leads to one account and one player by widget and mini app', async () => {
    const user = JSON.parse(await choose('telegram', '/', 'data-user'))
    const byWidget = await call('telegram-auth', user)
    // The page carries the launch data as JSON in its script. The id of 1 sent beside it must
    // count for nothing: the player found is the one in the signed data.
    const open = async (launch: string) => {
      const page = await fetch(`${kit.url}/functions/v1/local-telegram?person=${user.id}&launch=${launch}`)
      const [, opened = ''] = /const launch = (.+)/.exec(await page.text()) ?? []
      return call('telegram-auth', { id: 1, init_data_raw: JSON.parse(opened).initData })
    }
    const byApp = await open('now')
    expect((await open('old')).error).toContain('откройте его снова')
    expect(byApp.player).toEqual(byWidget.player)
    expect((await accountOf(byApp.session))?.id).toBe((await accountOf(byWidget.session))?.id)
    expect(await call('telegram-auth', { ...user, id: 5 })).toMatchObject({ success: false })

    // The mini app of somebody who was deleted brings him back only when he says so.
    const returning = { ...user, is_returning: true }
    expect((await call('telegram-auth', returning)).player).toEqual(byWidget.player)
    await kit.clients.admin.rpc('remove_players', { p_player_ids: [byWidget.player.id] }).throwOnError()
    // With is_returning a deleted person is only told that he is gone; without it the same proof
    // makes a new player.
    expect(await call('telegram-auth', returning)).toMatchObject({ success: true, is_gone: true })
    expect((await call('telegram-auth', user)).player.id).not.toBe(byWidget.player.id)
  })

  it('lets sample people in on trial only', async () => {
    const pages = ['local-provider?provider=telegram', 'local-provider?provider=vk', 'local-telegram']
    const open = (page: string) => fetch(`${kit.url}/functions/v1/${page}`)
    const ask = async () => [
      (await call('get-bot-info', {})).is_missing,
      ...(await Promise.all(pages.map(async (page) => (await open(page)).status))),
    ]
    expect(await ask()).toEqual([undefined, 200, 200, 200])
    vi.stubEnv('DEMO', 'off')
    expect(await ask()).toEqual([true, 404, 404, 404])
    vi.stubEnv('DEMO', 'on')
  })

  it('takes the player whom a director had entered, and old or nameless proofs from nobody', async () => {
    vi.stubEnv('TELEGRAM_BOT_TOKEN', 'the platform')
    const id = await kit.database.insert(`insert into players (name, telegram) values ('Записанный', '777')`)
    const { player } = await call(
      'telegram-auth',
      signed({ id: 777, first_name: 'Иван', auth_date: now }, 'the platform'),
    )
    // get_present_player leads from the entered player's id to the one that stands for him now,
    // which must be the player signed in.
    const { data: present } = await kit.clients.visitor.rpc('get_present_player', { p_player_id: id })
    expect(player).toMatchObject({ id: present, name: 'Иван' })
    // 90,000 seconds are 25 hours, too old for a proof however well it is signed.
    const old = signed({ id: 777, first_name: 'Иван', auth_date: now - 90_000 }, 'the platform')
    expect((await call('telegram-auth', old)).error).toContain('устарели')

    // Two fields run into one keep the signature and hide the moment.
    const merged = { ...old, auth_date: `${now - 90_000}\nfirst_name=Иван`, first_name: undefined }
    expect((await call('telegram-auth', merged)).error).toContain('устарели')
    const user = JSON.stringify({ id: 777 })
    // The same with the mini app's data. A signature covers the fields as lines of name=value, so
    // a newline inside a name gives the same text as two separate fields would.
    const fields: [string, string][] = [
      [`auth_date=${now - 90_000}\nquery_id`, 'q'],
      ['user', user],
    ]
    const launch = (signed: [string, string][]) =>
      String(new URLSearchParams([...signed, ['hash', signFields(signed, 'launch', 'the platform')]]))
    const open = (init_data_raw: string) => call('telegram-auth', { init_data_raw })
    expect((await open(launch(fields))).error).toContain('устарели')
    expect((await open(launch([['auth_date', String(now)]]))).session).toBeUndefined()
    // The sample page is gone although DEMO is on, because a bot token is set now.
    expect((await fetch(`${kit.url}/functions/v1/local-provider?provider=telegram`)).status).toBe(404)
  })

  it('believes a club’s own bot within that club only', async () => {
    const club_id = await kit.database.insert(`insert into clans (name) values ('Свой бот')`)
    await kit.database.run('insert into clan_secrets (clan_id) values ($1)', [club_id])
    const change = (token: string) =>
      kit.database.run('update clan_secrets set telegram_bot_token = $1', [token])
    await change('1:the club')
    const user = { id: 777, first_name: 'Иван', auth_date: now }
    // The same Telegram id gives two players: one vouched for by the club's bot, one by the
    // platform's, even when both requests name the club.
    const byClub = await call('telegram-auth', { ...signed(user, '1:the club'), club_id })
    const byPlatform = await call('telegram-auth', { ...signed(user, 'the platform'), club_id })
    expect(byClub.club_context).toMatchObject({ club_id })
    expect((await accountOf(byClub.session))?.email).toMatch(/^telegram_777@/)
    expect(byPlatform.player.name).toBe('Иван')
    expect(byClub.player.id).not.toBe(byPlatform.player.id)

    const enterBy = async (token: string) => {
      await change(token)
      return (await call('telegram-auth', { ...signed(user, token), club_id })).player?.id
    }
    // An account belongs to the bot's number, so 1:renewed leads to the same player and 2:another
    // to a different one. Telegram doesn't know 2:invented, and nobody comes in by it.
    expect(await enterBy('1:renewed')).toBe(byClub.player.id)
    expect(await enterBy('2:another')).not.toBe(byClub.player.id)
    expect(await enterBy('2:invented')).toBeUndefined()

    await change('1:the club')
    const found = async (way: string, club: object) => {
      const headers = {
        authorization: `Bearer ${byClub.session.access_token}`,
        'content-type': 'application/json',
      }
      return (await kit.ask(`rest/v1/${way}`, { method: 'POST', headers, body: JSON.stringify(club) })).status
    }
    const name = 'Клуб гостя бота'
    // As long as only the club's bot vouches for him, he can't found a club, neither by the
    // function nor by writing to the table, and a club that already names him as owner doesn't
    // count him as staff.
    expect(await found('rpc/create_club', { p_name: name })).toBe(403)
    expect(await found('clans', { name, don_player_id: byClub.player.id })).toBe(403)
    const account = String((await accountOf(byClub.session))?.id)
    const earlier = await kit.database.foundClub('Основан раньше', byClub.player.id)
    const runs = async () =>
      (
        await kit.database.as(account, 'select app.is_club_staff($1), array(select app.my_staff_clubs())', [
          earlier,
        ])
      )[0]
    expect(await runs()).toEqual({ is_club_staff: false, array: [] })
    // Whoever knows the bot's token can sign for him, too.
    const forge = () => call('telegram-auth', { ...signed(user, '1:the club'), club_id })
    let forged = await forge()
    // One more session by the bot's token is opened between letter and button, so it surely exists
    // when the address is confirmed. That confirmation ends it and closes the bot's way in; from
    // then on he may found clubs and runs the earlier one.
    await addEmail(byClub.session, 'ivan@club.ru', async () => {
      forged = await forge()
      expect(await accountOf(forged.session)).not.toBeNull()
    })
    // Signed in anew, since the sessions of those days have ended.
    await kit.database.as(account, 'select create_club($1)', [name])
    expect(await runs()).toMatchObject({ is_club_staff: true, array: expect.arrayContaining([earlier]) })
    expect(await accountOf(forged.session)).toBeNull()
    expect(await forge()).toMatchObject({
      success: false,
      error: expect.stringContaining('Войдите по email'),
    })
  })

  it('leads to the same players after the club has taken another bot, and after it has gone', async () => {
    const club_id = await kit.database.foundClub('Сменит бота')
    await kit.database.run(`insert into club_staff (clan_id, player_id, role) values ($1, $2, 'admin')`, [
      club_id,
      kit.players.staff,
    ])
    const choose = async (member: 'owner' | 'staff', p_telegram_bot_token: string) =>
      (await kit.clients[member].rpc('save_club_telegram', { p_clan_id: club_id, p_telegram_bot_token }))
        .error?.message
    const enter = (id: number, token: string) =>
      call('telegram-auth', { ...signed({ id, first_name: `Гость ${id}`, auth_date: now }, token), club_id })

    expect(await choose('staff', '5:first')).toBeUndefined()
    const [only, both] = [await enter(901, '5:first'), await enter(902, '5:first')]
    // An admin of the club may enter its first bot, but replacing it takes the owner.
    expect(await choose('staff', '6:second')).toContain('владелец клуба')
    expect(await choose('owner', '6:second')).toBeUndefined()
    // Changed through save_club_telegram, another bot leads to the same player, unlike the change
    // made straight in the table in the test before.
    expect((await enter(901, '6:second')).player.id).toBe(only.player.id)
    expect(await accountOf(only.session)).not.toBeNull()

    // Guest 902 gets a platform player beside the club's, guest 901 doesn't. So once the club is
    // deleted, 901 comes by the platform to his old player, while 902 is offered his as another
    // self to join.
    const own = await enter(902, 'the platform')
    expect(own.player.id).not.toBe(both.player.id)
    await kit.database.run('delete from clans where id = $1', [club_id])
    const later = await enter(901, 'the platform')
    expect(later.player.id).toBe(only.player.id)
    // The club had the bot's token, and could have signed in as well.
    expect(await accountOf(only.session)).toBeNull()

    const account = String((await accountOf(own.session))?.id)
    const ask = () => kit.database.as(account, 'select id, has_account from find_other_selves()')
    expect(await ask()).toEqual([{ id: both.player.id, has_account: false }])
    await kit.database.as(account, 'select join_noted_player($1)', [both.player.id])
    expect(await ask()).toEqual([])
  })

  it('brings a club a full hall of new players in a day, not accounts without end', async () => {
    const club_id = await kit.database.foundClub('Полный зал')
    await kit.database.run(`insert into clan_secrets (clan_id, telegram_bot_token) values ($1, '8:hall')`, [
      club_id,
    ])
    const enter = async (id: number) =>
      (await call('telegram-auth', { ...signed({ id, auth_date: now }, '8:hall'), club_id })).success
    expect(await enter(1001)).toBe(true)
    // One account is spent already, so 9998 more leave one of the 10,000. Of two newcomers at the
    // same moment just one gets it, and whoever has an account still comes in.
    await kit.clients.service.rpc('spend_today', {
      p_what: 'accounts by bot',
      p_whose: club_id,
      p_most: 10_000,
      p_amount: 9998,
    })
    expect(
      await Promise.all([enter(1002), enter(1003)]).then((let_in) => let_in.filter(Boolean)),
    ).toHaveLength(1)
    expect(await enter(1001)).toBe(true)
  })
})

describe('a phone', () => {
  const readCode = async () => {
    const { rows } = await kit.database.run<{ body: string }>(
      `select body from outbox where kind = 'sms' order by created_at desc limit 1`,
    )
    return /\d{6}/.exec(rows[0]?.body ?? '')?.[0]
  }

  it('signs up with a password, later by the code alone', async () => {
    const noted = await kit.database.insert(
      `insert into players (name, phone) values ('Старый знакомый', '8 (912) 345-67-89')`,
    )
    const { phone } = await call('phone-auth', { action: 'send_otp', phone: '89123456789' })
    expect(phone).toBe('79123456789')
    // Whoever has lost the answer comes on to the code, and gets no other.
    expect(await call('phone-auth', { action: 'send_otp', phone })).toMatchObject({ status: 200, phone })
    const { rows: sent } = await kit.database.run(`select from outbox where recipient = '+79123456789'`)
    expect(sent).toHaveLength(1)

    const answer = { action: 'verify_otp', phone, code: await readCode() }
    expect((await call('phone-auth', answer)).action).toBe('need_password')
    // With an address he keeps it.
    const signUp = (key: string) =>
      call('phone-auth', { ...answer, password: 'my own', name: 'Знакомый' }, undefined, key)
    // The idempotency key lets a repeated request reach the same account after the code is used
    // up. Another key or none is refused with 400.
    const first = await signUp('a')
    expect(first.action).toBe('registered')
    // He may have lost that answer. Nobody else comes in by the same code.
    expect((await accountOf(await signUp('a')))?.id).toBe((await accountOf(first))?.id)
    expect([(await signUp('b')).status, (await signUp('')).status]).toEqual([400, 400])

    await addEmail(first, 'phone@club.ru')
    await call('phone-auth', { action: 'send_otp', phone })
    const again = await call('phone-auth', { ...answer, code: await readCode() })
    expect(again.action).toBe('login')
    const account = (await accountOf(again))?.id
    expect((await accountOf(first))?.id).toBe(account)
    // The player noted under «8 (912) 345-67-89» has become the account's own, since both
    // spellings lead to 79123456789.
    const { rows } = await kit.database.run(
      'select name from players where auth_id = $1 and id = get_present_player($2)',
      [account, noted],
    )
    expect(rows).toEqual([{ name: 'Знакомый' }])
  })

  /** Signed in by its number months ago. */
  const signUpLongAgo = async (phone: string, email?: string) => {
    await call('phone-auth', { action: 'send_otp', phone })
    const typed = { action: 'verify_otp', phone, code: await readCode(), password: 'secret', name: 'Анна' }
    const session = await call('phone-auth', typed)
    if (email) await addEmail(session, email)
    // There is no where clause, so numbers used by earlier tests age as well. After four months a
    // code alone no longer proves whose account it is.
    await kit.database.run(`update app.used_numbers set used_at = now() - interval '4 months'`)
    return { session, account: String((await accountOf(session))?.id) }
  }
  const typeCode = async (phone: string) => {
    // Clears old codes so that the next request sends a new one instead of leading on to the last.
    // The returned function can answer several times with the same code, until one answer signs
    // in.
    await kit.database.run('delete from phone_codes')
    await call('phone-auth', { action: 'send_otp', phone })
    const code = await readCode()
    return (answer: object = {}) => call('phone-auth', { action: 'verify_otp', phone, code, ...answer })
  }
  // In these tests null means that the number now leads to the signed-in account, and 'free' comes
  // back where it led to another one; it is then taken over only with p_is_new.
  const keep = async (
    { access_token: token }: { access_token: string },
    p_proof: string,
    p_is_new = false,
  ) => {
    const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' }
    const body = JSON.stringify({ p_proof, p_is_new })
    return (await kit.ask('rest/v1/rpc/keep_number', { method: 'POST', headers, body })).json()
  }
  const newsTo = async (address: string) =>
    (
      await kit.database.run('select kind, detail from app.holder_news where address = $1 order by id', [
        address,
      ])
    ).rows

  it('gives the next holder of a number an account of his own, and tells the former one', async () => {
    const [phone, email] = ['79100000001', 'anna1@mail.ru']
    const { session, account } = await signUpLongAgo(phone, email)
    const type = await typeCode(phone)
    const ways = [{ way: 'email', hint: 'a•••@mail.ru' }]
    // Another way in exists, so a code alone gets a question and a masked hint, and is_mine
    // changes nothing. A new account takes the number, the former holder is told by e-mail, and
    // her open session goes on.
    expect(await type()).toMatchObject({ action: 'whose', ways })
    // Nor is it enough to say that it is his.
    expect(await type({ is_mine: true })).toMatchObject({ action: 'whose' })
    const next = await type({ is_new: true, password: 'secret', name: 'Борис' })
    expect(next.action).toBe('registered')
    expect((await accountOf(next))?.id).not.toBe(account)
    expect(await newsTo(email)).toEqual([{ kind: 'passed on', detail: `+${phone}` }])
    expect((await accountOf(session))?.id).toBe(account)
    // The number changed hands just now, so its code signs in without a question.
    const again = await typeCode(phone)
    expect((await accountOf(await again()))?.id).toBe((await accountOf(next))?.id)

    // She had it all the time: somebody had her phone for an hour.
    const mine = await typeCode(phone)
    const { proof } = await mine({ action: 'prove' })
    expect(await keep(session, proof)).toBe('free')
    expect(await keep(session, proof, true)).toBeNull()
    expect((await accountOf(await mine()))?.id).toBe(account)
  })

  it('opens the account again for whoever also comes by its other way, or hears no objection in two weeks', async () => {
    const phone = '79100000002'
    const { session, account } = await signUpLongAgo(phone, 'anna2@mail.ru')
    const type = await typeCode(phone)
    const { proof } = await type()
    const stranger = await signUpLongAgo('79100000003')
    expect(await keep(stranger.session, proof)).toBe('free')
    expect(await keep(session, proof)).toBeNull()
    expect((await accountOf(await type()))?.id).toBe(account)

    // Moves both the last use and the end of the waiting time back, as if that much time had gone
    // by.
    const pass = (time: string) =>
      kit.database.run(
        `update app.used_numbers set used_at = used_at - $1::interval, opens_at = opens_at - $1::interval`,
        [time],
      )
    await pass('4 months')
    const late = await typeCode(phone)
    expect(await late({ has_no_other_way: true })).toMatchObject({ action: 'wait' })
    expect(await newsTo('anna2@mail.ru')).toEqual([{ kind: 'asked', detail: `+${phone}` }])
    expect((await late()).action).toBe('whose')
    // The two weeks are over, but a recent sign-in and a recent refresh token each still stop it.
    // Only when both are a month old does the same code open the account; the wait asked for
    // earlier still holds.
    await pass('15 days')
    // Whoever has come by e-mail meanwhile has another way.
    expect(await late()).toMatchObject({ action: 'whose', opens_at: null })
    await kit.database.run(`update auth.users set last_sign_in_at = now() - interval '1 month'`)
    // So has whoever goes on where he is signed in.
    expect((await late()).action).toBe('whose')
    await kit.database.run(`update auth.refresh_tokens set created_at = now() - interval '1 month'`)
    expect((await accountOf(await late()))?.id).toBe(account)
  })

  it('asks whoever comes by the only way whether the account is his', async () => {
    const phone = '79100000004'
    const { session, account } = await signUpLongAgo(phone)
    const type = await typeCode(phone)
    expect(await type()).toMatchObject({ action: 'whose', ways: [] })
    // With no other way to ask for, the word of whoever has the code is enough, unlike for an
    // account with an e-mail.
    expect((await accountOf(await type({ is_mine: true })))?.id).toBe(account)

    await kit.database.run(`update app.used_numbers set used_at = now() - interval '4 months'`)
    const other = await typeCode(phone)
    const next = await other({ is_new: true, password: 'secret' })
    expect((await accountOf(next))?.id).not.toBe(account)
    // Where she is signed in she stays so, and adds another way.
    expect(await accountOf(session)).toMatchObject({ id: account, email: '', phone: '' })
    await addEmail(session, 'anna4@mail.ru')
    expect(await accountOf(session)).toMatchObject({ id: account, email: 'anna4@mail.ru' })
  })

  it('doesn’t ask whoever has changed his number for the former one', async () => {
    const [former, present] = ['79100000006', '79100000007']
    const { session, account } = await signUpLongAgo(former)
    const { proof } = await (await typeCode(present))({ action: 'prove' })
    expect(await keep(session, proof)).toBeNull()
    await kit.database.run(`update app.used_numbers set used_at = used_at - interval '4 months'`)
    const type = await typeCode(former)
    expect(await type({ is_mine: true })).toMatchObject({ action: 'whose', ways: [{ way: 'phone' }] })
    expect((await accountOf(await (await typeCode(present))({ is_mine: true })))?.id).toBe(account)
  })

  it('allows each sender five tries for a code', async () => {
    const phone = '79000000001'
    await call('phone-auth', { action: 'send_otp', phone })
    const code = await readCode()
    // Must differ from the code sent, even if that is 000000.
    const wrong = code === '000000' ? '000001' : '000000'
    const guess = (guessed: string | undefined, sender?: string) =>
      call('phone-auth', { action: 'verify_otp', phone, code: guessed }, sender)
    // Five wrong tries use up this sender's share, so even the right code gets 400 from there,
    // while another address still gets through.
    await Promise.all(Array.from({ length: 5 }, () => guess(wrong, '10.0.0.1')))
    expect((await guess(code, '10.0.0.1')).status).toBe(400)
    expect((await guess(code)).action).toBe('need_password')
  })

  it('sends codes to a hall of newcomers, not to every number there is', async () => {
    // 1099 codes are counted for the line, so the first request is the 1100th and passes, and the
    // second comes too late. Both senders fall under 2001:db8:1::, although their fourth group is
    // 2; with 300 there it is another line with its own count.
    const hall = `select bool_and(app.spend_sum('codes', '2001:db8:1::', 5000)) as is_left from generate_series(1, 1099)`
    expect((await kit.database.run(hall)).rows).toEqual([{ is_left: true }])
    vi.spyOn(console, 'warn').mockImplementationOnce(() => {})
    const ask = async (phone: string, sender: string) =>
      (await call('phone-auth', { action: 'send_otp', phone }, sender)).is_late
    expect(await ask('79000001000', '2001:db8:1:2::3')).toBeUndefined()
    expect(await ask('79000001001', '2001:db8:1:2::4')).toBe(true)
    expect(await ask('79000001002', '2001:db8:1:300::4')).toBeUndefined()
  })

  it('keeps first codes for each line when a few have used up what others get', async () => {
    await kit.database.run('delete from app.quotas')
    const spend = async (line: string, times: number, most: number) => {
      // The limit is part of the counter's name, so the runs with 5000 and with 80 don't share a
      // count.
      const { rows } = await kit.database.run<{ sent: number }>(
        'select count(*) filter (where app.spend_sum($1, $2, $3))::int as sent from generate_series(1, $4)',
        [`of ${most}`, line, most, times],
      )
      return rows[0]?.sent
    }
    const lines = ['a', 'b', 'c', 'd', 'e']
    const sent = []
    // One after another, as the order decides. Each of the first three stops at 1100 of its 1500,
    // which makes 3300 together; the fourth and fifth get only their first 100. That leaves 1500
    // of the 5000 for first codes of further lines.
    for (const line of lines) sent.push(await spend(line, 1500, 5000))
    expect(sent).toEqual([1100, 1100, 1100, 100, 100])
    // An operator who allows few has one hall, which gets them all.
    expect([await spend('hall', 90, 80), await spend('other', 1, 80)]).toEqual([80, 0])
  })
})

it('exchanges a code of VK’s stand-in for the address it was made for', async () => {
  const redirect_uri = `${kit.url}/vk-callback`
  const back = new URL(await choose('vk', redirect_uri))
  expect(back.searchParams.get('state')).toBe('secret')
  const code = back.searchParams.get('code')
  // The refusal for another address doesn't use the code up: it still works on the next line.
  expect((await call('vk-auth', { code, redirect_uri: `${kit.url}/elsewhere` })).status).toBe(403)
  expect((await call('vk-auth', { code, redirect_uri })).player.name).toBe('Анна Пробная')
})

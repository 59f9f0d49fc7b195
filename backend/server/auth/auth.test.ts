/*
 * Tests sign-in, sessions and letters over HTTP against one running backend and its database,
 * through the Supabase client or with bare requests where headers, statuses and redirects matter.
 * Letters are read back from the outbox table, and their links are opened and pressed as a browser
 * would, so a test can go from a request through the letter to the page at its end. Accounts,
 * passwords and letters stay from one test to the next, so most names and addresses are new. Time
 * passes by moving dates in the tables, and settings change by stubbing environment variables,
 * which the tests undo themselves.
 */
import { once } from 'node:events'
import { type IncomingMessage, request } from 'node:http'
import { GoTrueAdminApi } from '@supabase/supabase-js'
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import { makeAdministrator } from '../administrator.ts'
import { startBackend } from '../backend.ts'
import { startTestBackend, type TestBackend } from '../testing.ts'
import { createTokens } from '../tokens.ts'
import { createAddressFinder } from './return-addresses.ts'

let kit: TestBackend

beforeAll(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {})
  // The platform gets a domain of its own, because the tests further down tell it apart from those
  // of clubs.
  kit = await startTestBackend({ platformDomain: 'tavrello.ru' })
})
afterAll(() => kit.close())

/** The link in the newest letter to an address. */
async function findLink(recipient: string): Promise<string> {
  // One address gets several letters in the course of the tests, so the newest counts. Without a
  // letter the result is an empty string, and opening that fails the test.
  const { rows } = await kit.database.run<{ body: string }>(
    'select body from outbox where recipient = $1 order by created_at desc limit 1',
    [recipient],
  )
  return /https?:\S+/.exec(rows[0]?.body ?? '')?.[0] ?? ''
}

/** Opens a link in another browser than before and presses its button, up to the page it leads to. */
async function follow(link: string, password = '', refused = ''): Promise<URL> {
  // Redirects aren't followed, since the outcome is read from the address they lead to, often from
  // the part after the #. No cookies are sent, which makes this another browser.
  const opened = await fetch(link, { redirect: 'manual' })
  const body = new URLSearchParams({ password, refused })
  const options = { method: 'POST', redirect: 'manual', body } as const
  // Status 200 is a page with a button, which the second request presses. Anything else, such as
  // the redirect for a used link, is the answer already.
  const answer = opened.status === 200 ? await fetch(link, options) : opened
  // Throws when there is no location, so a form that is merely shown again fails the test.
  return new URL(answer.headers.get('location') ?? '')
}

describe('sign-up and sign-in', () => {
  it('makes one account for an address and signs it in', async () => {
    const { auth } = kit.clients.visitor
    // Capitals on purpose: the attempts below write the address in small letters and must meet the
    // same account.
    const first = { email: 'Anna@Club.ru', password: 'secret', options: { data: { display_name: 'Анна' } } }
    const { data } = await auth.signUp(first)
    expect(data.session?.user.user_metadata).toEqual({ display_name: 'Анна' })
    // He may have lost that answer.
    expect((await auth.signUp(first)).data.user?.id).toBe(data.user?.id)

    // All attempts start as the list is built. A wrong password and an unknown address get the
    // same message, so the answer doesn't tell who has an account.
    const refused = [
      [auth.signUp({ email: 'anna@club.ru', password: 'another' }), 'User already registered'],
      [auth.signUp({ email: 'b@club.ru', password: 'short' }), 'Password should be at least 6 characters.'],
      [auth.signInWithPassword({ email: 'anna@club.ru', password: 'wrong!' }), 'Invalid login credentials'],
      [auth.signInWithPassword({ email: 'nobody@club.ru', password: 'wrong!' }), 'Invalid login credentials'],
    ] as const
    for (const [attempt, message] of refused) expect((await attempt).error?.message).toBe(message)
    // Addresses of this form stand for accounts that another service vouches for, so nobody may
    // sign up with one himself.
    const posing = await auth.signUp({ email: 'telegram_777@accounts.tavrello.invalid', password: 'secret' })
    expect(posing.error?.code).toBe('email_address_invalid')
  })

  it('lets a guest in, who founds no club, and keeps his player when he adds an address', async () => {
    const { auth } = kit.clients.visitor
    const { data } = await auth.signInAnonymously({ options: { data: { display_name: 'Гость Анна' } } })
    // The metadata is empty because addAccount names a provider only where there is an address or
    // a number; toUser turns the missing address into an empty string.
    expect(data.user).toMatchObject({ is_anonymous: true, app_metadata: {}, email: '' })
    const { data: made } = await kit.clients.visitor.rpc('create_player_safe', { p_name: 'Гость Анна' })
    expect(made).toMatchObject({ success: true })
    const founded = await kit.clients.visitor.rpc('create_club', { p_name: 'Клуб гостя' })
    expect(founded.error?.message).toContain('Добавьте email')

    const account = { email: 'guest@club.ru', password: 'secret' }
    await auth.updateUser(account)
    const { data: later } = await auth.signInWithPassword(account)
    // The same id shows that the guest's account was extended and not replaced. It can be signed
    // in to with the new address although that stays unconfirmed.
    expect(later.user).toMatchObject({ id: data.user?.id, is_anonymous: false })
    expect(later.user?.email_confirmed_at).toBeUndefined()
    // The visitor's client is shared by the tests, so its session is dropped here.
    await auth.signOut({ scope: 'local' })
  })

  it('stops guessers, but neither the owner elsewhere nor his own browser beside them', async () => {
    const guess = (password: string, address: string, cookie = '') =>
      kit.ask('auth/v1/token?grant_type=password', {
        method: 'POST',
        headers: { 'x-forwarded-for': address, cookie },
        body: JSON.stringify({ email: 'staff@test.local', password }),
      })
    // A successful sign-in sets a cookie by which this browser is known again; the check with the
    // right password below depends on it.
    const cookie = (await guess('test-password', '10.0.0.1')).headers.get('set-cookie') ?? ''
    const guesses = await Promise.all(Array.from({ length: 25 }, () => guess('a guess', '10.0.0.1')))
    // Of 25 guesses sent at once 20 are examined and 5 turned away, so the limit also holds for
    // requests that overlap.
    expect(guesses.filter(({ status }) => status === 429)).toHaveLength(5)
    // From the guessers' address even the right password is now turned away. With the cookie, or
    // from another address, it still works.
    expect((await guess('test-password', '10.0.0.1')).status).toBe(429)
    expect((await guess('test-password', '10.0.0.1', cookie)).status).toBe(200)
    expect((await guess('test-password', '10.0.0.2')).status).toBe(200)
  })

  it('lets a hall in, whatever somebody tries there', async () => {
    const ask = (path: string, body: object) =>
      kit.ask(`auth/v1/${path}`, {
        method: 'POST',
        headers: { 'x-forwarded-for': '10.0.0.3' },
        body: JSON.stringify(body),
      })
    // Gathers the different statuses, so a set with 200 alone means that not one of the 600
    // requests was refused.
    const allOf = async (requests: Promise<Response>[]) =>
      new Set((await Promise.all(requests)).map(({ status }) => status))
    // All 600 share one network address, as the guests in a hall do behind its router.
    const many = <T>(make: (at: number) => T) => Array.from({ length: 600 }, (_, at) => make(at))
    const nobody = (at: number) => `nobody${at}@club.ru`
    expect(await allOf(many(() => ask('signup', {})))).toEqual(new Set([200]))
    // Nobody has these addresses, and the answer is 200 all the same, so asking doesn't reveal
    // which exist.
    expect(await allOf(many((at) => ask('recover', { email: nobody(at) })))).toEqual(new Set([200]))
    // After 1200 requests from this address, an ordinary sign-up and an ordinary recovery must
    // still go through.
    expect((await ask('signup', { email: 'late@club.ru', password: 'secret' })).status).toBe(200)
    expect((await ask('recover', { email: 'admin@test.local' })).status).toBe(200)
  })

  it('changes an account a few times, not a hundred times at once', async () => {
    const restless = { email: 'restless@club.ru', password: 'secret' }
    const { data } = await kit.clients.visitor.auth.signUp(restless)
    const headers = { authorization: `Bearer ${data.session?.access_token}` }
    const change = (at: number) =>
      kit.ask('auth/v1/user', {
        method: 'PUT',
        headers,
        body: JSON.stringify({ data: { at } }),
      })
    // Sent together, so they have to be counted as they arrive: of 53 changes 50 pass and 3 are
    // refused.
    const changes = await Promise.all(Array.from({ length: 53 }, (_, at) => change(at)))
    expect(changes.filter(({ status }) => status === 429)).toHaveLength(3)
  })

  it('keeps no long texts about an account, but those that were there before', async () => {
    const { auth } = kit.clients.visitor
    // The refusal comes from the database, and write turns it into the message about details that
    // are too long.
    const long = await auth.signInAnonymously({ options: { data: { full_name: 'я'.repeat(1000) } } })
    expect(long.error?.message).toContain('too long')
    const { data } = await auth.signInAnonymously({ options: { data: { full_name: 'Анна' } } })
    const id = String(data.user?.id)
    // The trigger is off just while the note is written, which gives an account whose details are
    // already longer than it allows.
    await kit.database.script(`alter table auth.users disable trigger refuse_long_details;
      update auth.users set raw_user_meta_data = jsonb_build_object('note', repeat('я', 2000)) where id = '${id}';
      alter table auth.users enable trigger refuse_long_details`)
    // Going from 2000 letters to 1500 is accepted, although 1000 were too many for a new account.
    // One more key makes the whole longer and is refused.
    expect((await auth.updateUser({ data: { note: 'я'.repeat(1500) } })).error).toBeNull()
    expect((await auth.updateUser({ data: { more: 'я' } })).error?.message).toContain('too long')
  })

  it('takes as long to refuse an address that nobody has', async () => {
    // Measures a whole attempt as the caller sees it, with the way there and back.
    const time = async (email: string) => {
      const start = performance.now()
      await kit.clients.visitor.auth.signInWithPassword({ email, password: 'a guess' })
      return performance.now() - start
    }
    let [known, unknown] = [0, 0]
    // The two kinds take turns, so a slow moment of the machine weighs on both sums.
    for (const at of Array(8).keys()) {
      known += await time('admin@test.local')
      unknown += await time(`nobody${at}@test.local`)
    }
    // A wide margin, so that chance doesn't fail the test: if the known address took 400 ms in
    // all, the unknown one must take more than 100. An answer that skips the slow password check
    // would come far sooner.
    expect(unknown).toBeGreaterThan(known / 4)
  })

  it('waits for the confirmed address where letters are really sent', async () => {
    vi.stubEnv('EMAIL_CONFIRMATION', 'on')
    const { auth } = kit.clients.visitor
    const account = { email: 'new@club.ru', password: 'secret' }
    const options = { emailRedirectTo: `${kit.url}/club-admin` }
    const { data } = await auth.signUp({
      ...account,
      options: { ...options, data: { display_name: 'Первая' } },
    })
    // The account exists, but without a session: that has to wait for the link in the letter.
    expect([data.user?.email, data.session]).toEqual(['new@club.ru', null])
    expect(data.user?.identities).toMatchObject([
      { provider: 'email', identity_data: { email_verified: false } },
    ])
    expect((await auth.signInWithPassword(account)).error?.message).toBe('Email not confirmed')
    // A second sign-up before the confirmation is answered without an error, but its details
    // aren't taken: the name read after the confirmation is still the first one.
    const second = await auth.signUp({
      ...account,
      options: { ...options, data: { display_name: 'Другая' } },
    })
    expect(second.error).toBeNull()

    // The password is given along with the press, since this browser brings no cookie from the
    // sign-up.
    const page = await follow(await findLink('new@club.ru'), 'secret')
    expect([page.pathname, page.hash]).toEqual(['/club-admin', expect.stringContaining('access_token=')])
    const entered = await auth.signInWithPassword(account)
    expect(entered.data.user?.user_metadata).toEqual({ display_name: 'Первая' })
    const late = await auth.signUp(account)
    // For an address that is already confirmed there is no session, and the list of identities is
    // empty.
    expect([late.data.session, late.data.user?.identities]).toEqual([null, []])
    vi.unstubAllEnvs()
  })

  // Runs with confirmation on and off, as a stranger gets a session at once in one case and none
  // in the other. The mode is part of the address, so the two runs don't meet.
  it.each(['on', 'off'])('leaves a stranger nothing of an address that he took first (%s)', async (mode) => {
    vi.stubEnv('EMAIL_CONFIRMATION', mode)
    const { auth } = kit.clients.visitor
    const email = `taken-${mode}@club.ru`
    const stranger = await auth.signUp({ email, password: 'of a stranger' })
    const link = await findLink(email)
    // Programs that look through mail open links, and change nothing.
    await fetch(link)
    // A press without a password, from a browser without the cookie, gets the page again and no
    // redirect.
    expect((await fetch(link, { method: 'POST', redirect: 'manual' })).status).toBe(200)
    // Whoever reads the letter sets the password with this press, and it replaces the one from the
    // sign-up.
    expect((await follow(link, 'of the owner')).hash).toContain('access_token=')
    expect((await auth.signInWithPassword({ email, password: 'of a stranger' })).error).not.toBeNull()
    expect((await auth.signInWithPassword({ email, password: 'of the owner' })).error).toBeNull()
    // Where the stranger was given a session, it has to end as well; his password alone would not
    // shut him out.
    if (stranger.data.session)
      expect((await auth.getUser(stranger.data.session.access_token)).error).not.toBeNull()
    vi.unstubAllEnvs()
  })

  it('says when a letter could not be sent, and sends it at the next attempt', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {})
    const signUp = () => kit.clients.visitor.auth.signUp({ email: 'later@club.ru', password: 'secret' })
    vi.stubEnv('EMAIL_CONFIRMATION', 'on')
    // Nothing is expected to listen on this port, so the attempt to send fails.
    vi.stubEnv('MAIL_WEBHOOK_URL', 'http://127.0.0.1:1')
    expect((await signUp()).error?.message).toBe('Email could not be sent')
    expect(log).toHaveBeenCalledOnce()
    vi.stubEnv('MAIL_WEBHOOK_URL', '')
    // The same sign-up goes through now, so the failed attempt hasn't blocked the address.
    expect((await signUp()).error).toBeNull()
    expect(await findLink('later@club.ru')).toContain('type=signup')
    vi.unstubAllEnvs()
    log.mockRestore()
  })

  it('asks for no password where it has just been given', async () => {
    const signUp = { method: 'POST', body: JSON.stringify({ email: 'here@club.ru', password: 'secret' }) }
    // The cookie of the sign-up is what tells the server later that this browser has just given
    // the password.
    const cookie = (await kit.ask('auth/v1/signup', signUp)).headers.get('set-cookie') ?? ''
    const link = await findLink('here@club.ru')
    // With that cookie the page leaves out the password field, and a bare press is enough.
    expect(await (await fetch(link, { headers: { cookie } })).text()).not.toContain('name="password"')
    const press = (link: string, cookie = '') =>
      fetch(link, { method: 'POST', headers: { cookie }, redirect: 'manual' })
    expect((await press(link, cookie)).headers.get('location')).toContain('access_token=')
    // Who has forgotten it has not.
    await kit.clients.visitor.auth.resetPasswordForEmail('here@club.ru')
    // This link is for a forgotten password and is pressed without a cookie. It must set none, or
    // the browser would count as one that knows the password.
    expect((await press(await findLink('here@club.ru'))).headers.get('set-cookie')).toBeNull()
  })
})

describe('sessions', () => {
  it('renews a session again until its answer has arrived, and ends it for a copied token', async () => {
    const client = await kit.signIn('player')
    const { data } = await client.auth.getSession()
    const old = { refresh_token: data.session?.refresh_token ?? '' }
    // Two tabs renew with the same token at the same moment. Both must succeed, or one of them
    // would be signed out.
    const tabs = await Promise.all([
      client.auth.refreshSession(old),
      kit.clients.visitor.auth.refreshSession(old),
    ])
    expect(tabs.map(({ error }) => error)).toEqual([null, null])

    const { auth } = kit.clients.visitor
    // Moves the use of every token back by two days, so that what follows can't be put down to the
    // repeat being quick.
    const wait = () =>
      kit.database.run("update auth.refresh_tokens set used_at = used_at - interval '2 days'")
    const tokenOf = ({ data }: (typeof tabs)[number]) => ({
      refresh_token: data.session?.refresh_token ?? '',
    })
    await wait()
    // Even after two days the old token leads to the same successor. That one hasn't been used, so
    // its answer may have been lost on the way.
    const late = await auth.refreshSession(old)
    expect(tokenOf(late)).toEqual(tokenOf(tabs[0]))
    // Using the successor proves that it arrived. From here on the old token can only be a copy.
    const newest = tokenOf(await auth.refreshSession(tokenOf(late)))

    await wait()
    expect((await auth.refreshSession(old)).error?.code).toBe('refresh_token_already_used')
    // The copy ends the session as a whole, so the newest token, which did nothing wrong, is gone
    // too.
    expect((await auth.refreshSession(newest)).error?.code).toBe('refresh_token_not_found')
  })

  it('keeps those of an account that were used last', async () => {
    // Signed in before the others are added, so it is the oldest session and may stay only because
    // of its newer token.
    const used = await kit.signIn('staff')
    // Adds 150 sessions whose tokens are a day old, and so less recently used than the one above.
    await kit.database.run(
      `with more as (
         insert into auth.sessions (user_id) select $1 from generate_series(1, 150) returning id
       ) insert into auth.refresh_tokens (token_hash, session_id, created_at)
         select id, id, now() - interval '1 day' from more`,
      [kit.accounts.staff],
    )
    // This further sign-in is what clears the surplus away.
    await kit.signIn('staff')
    const { rows } = await kit.database.run('select from auth.sessions where user_id = $1', [
      kit.accounts.staff,
    ])
    // More than 150 sessions shrink to 100, with the one in use still among them.
    expect(rows).toHaveLength(100)
    expect((await used.auth.getUser()).error).toBeNull()
  })

  it('signs out here, or everywhere else', async () => {
    // Two sessions of one account, so that ending the others can be told from ending all.
    const [here, there] = [await kit.signIn('owner'), await kit.signIn('owner')]
    const [own, token] = await Promise.all(
      [here, there].map(async ({ auth }) => (await auth.getSession()).data.session?.access_token),
    )
    await here.auth.signOut({ scope: 'others' })
    expect((await here.auth.getUser()).error).toBeNull()
    // The token itself hasn't run out; it is refused because its session is gone.
    expect((await here.auth.getUser(token)).error?.name).toBe('AuthSessionMissingError')
    // Nor does who is out sign others out.
    const ask = async (path: string, bearer: string | undefined, method = 'GET') =>
      (await kit.ask(`auth/v1/${path}`, { method, headers: { authorization: `Bearer ${bearer}` } })).status
    // The ended session gets 403 and its request to sign out everywhere has no effect, as the
    // owner's own token shows in the next check.
    expect(await ask('logout?scope=global', token, 'POST')).toBe(403)
    expect(await ask('user', own)).toBe(200)
  })

  it('end on a club’s own domain before it can be somebody else’s', async () => {
    const club = await kit.database.foundClub('С доменом')
    // Gives the club a verified domain, or takes it away with null.
    const lead = (domain: string | null) =>
      kit.database.run('update clans set custom_domain = $1, custom_domain_verified = true where id = $2', [
        domain,
        club,
      ])
    // The origin header says on which site the session is begun or renewed, and the cases below
    // differ in nothing else.
    const ask = async (grant: string, body: object, origin: string) =>
      (
        await kit.ask(`auth/v1/token?grant_type=${grant}`, {
          method: 'POST',
          headers: { origin },
          body: JSON.stringify(body),
        })
      ).json()
    const signIn = async (origin: string) => {
      const session = await ask('password', { email: 'staff@test.local', password: 'test-password' }, origin)
      // Each call sends the first token again, which works while its successor is unused.
      // Undefined means that the session was renewed.
      return async () => (await ask('refresh_token', session, origin)).error_code
    }
    await lead('ace.ru')
    const [there, here] = [await signIn('https://ace.ru'), await signIn('https://tavrello.ru')]
    expect([await there(), await here()]).toEqual([undefined, undefined])
    // Makes all tokens 31 days older, on both sites alike.
    await kit.database.run("update auth.refresh_tokens set created_at = created_at - interval '31 days'")
    // The session on the club's domain has ended by then, while the one on the platform's lives
    // on.
    expect([await there(), await here()]).toEqual(['refresh_token_not_found', undefined])

    const later = await signIn('https://ace.ru')
    expect(await later()).toBeUndefined()
    // Taking the domain away ends a fresh session there at once, without any time passing.
    await lead(null)
    expect([await later(), await here()]).toEqual(['refresh_token_not_found', undefined])

    // On a hall's own machine a site's host can be any word, as a club's address on the platform can.
    const inTheHall = await signIn('http://laptop:3000')
    // The club takes the very word that is the machine's host and gives it up again; the session
    // begun on that host must survive both.
    for (const address of ['laptop', null])
      await kit.database.run('update clans set subdomain = $1 where id = $2', [address, club])
    expect(await inTheHall()).toBeUndefined()
  })

  it('end for good: also after a restart, and with their account', async () => {
    // Functions look for their backend where the last one that started has said that it is.
    for (const name of ['BACKEND_URL', 'BACKEND_SERVICE_KEY']) vi.stubEnv(name, '')
    // A second server over the same database. Its secret has to be the one that the existing
    // tokens are signed with, or it would refuse the session that is meant to go on.
    const restart = () =>
      startBackend({
        database: kit.database,
        tokens: createTokens('a secret that only tests know, long enough', kit.settings.backendAnonKey),
        settings: kit.settings,
      })
    const { data } = await kit.clients.visitor.auth.signUp({ email: 'leaver@club.ru', password: 'secret' })
    const [gone, other] = [data.session, (await (await kit.signIn('owner')).auth.getSession()).data.session]
    const ask = async (url: string, session: typeof gone) => {
      const headers = {
        apikey: kit.settings.backendAnonKey,
        authorization: `Bearer ${session?.access_token}`,
      }
      return (await fetch(`${url}/rest/v1/clans?select=id`, { headers })).status
    }
    // Both sessions work at first, so the 401 below can only come from the deletion.
    expect([await ask(kit.url, gone), await ask(kit.url, other)]).toEqual([200, 200])
    // Deleted right in the database, so the running server isn't told by a request.
    await kit.database.run('delete from auth.users where id = $1', [data.user?.id])
    const restarted = await restart()
    // The restarted server knows nothing of the deletion from its own past and refuses the token
    // all the same.
    expect([await ask(restarted.url, gone), await ask(restarted.url, other)]).toEqual([401, 200])
    // The server that was already running learns of it a little later, so this is tried until it
    // does.
    await vi.waitFor(async () => expect(await ask(kit.url, gone)).toBe(401))
    await restarted.close()
    vi.unstubAllEnvs()
  })
})

describe('letters', () => {
  it('count a press once, however often it comes', async () => {
    // The name in the query stands for one press of the button. Requests with the same name must
    // get the same answer, which the access token shows.
    const signUp = async (press: string) => {
      const body = JSON.stringify({ email: `${press}@club.ru`, password: 'secret' })
      const answer = await kit.ask(`auth/v1/signup?press=${press}`, { method: 'POST', body })
      return (await answer.json()).access_token
    }
    // Two requests overlap and a third comes later, so a repeat is recognised both while the first
    // is at work and after it has answered.
    const [first, again] = await Promise.all([signUp('once'), signUp('once')])
    expect([again, await signUp('once')]).toEqual([first, first])
    const { rows } = await kit.database.run("select from outbox where recipient = 'once@club.ru'")
    // Three requests, but one letter.
    expect(rows).toHaveLength(1)

    // Its page is left only with an answer, so somebody sends the form anew.
    const link = await findLink('once@club.ru')
    const press = async (name: string) => {
      const body = new URLSearchParams({ password: 'secret', press: name })
      return (await fetch(link, { method: 'POST', redirect: 'manual', body })).headers.get('location')
    }
    const page = await press('a')
    // The order is a, b, a: the link is used up by the first press, so b is refused, and yet a
    // repeated a gets its first answer again.
    expect([page, await press('b')]).toEqual([await press('a'), expect.stringContaining('access_denied')])
    expect(page).toContain('access_token')
  })

  it('leads to a new password once, and never to another site', async () => {
    const [elsewhere, { auth }] = [await kit.signIn('player'), kit.clients.visitor]
    // A foreign address isn't refused but left out of account: the link then ends on our own host.
    await auth.resetPasswordForEmail('player@test.local', { redirectTo: 'https://elsewhere.example/' })
    expect((await follow(await findLink('player@test.local'))).origin).toBe(kit.url)

    await auth.resetPasswordForEmail('player@test.local', { redirectTo: `${kit.url}/reset-password` })
    const link = await findLink('player@test.local')
    const page = await follow(link)
    // The tokens stand behind the #, the part of an address that a browser doesn't send to a
    // server.
    const given = new URLSearchParams(page.hash.slice(1))
    expect([page.pathname, given.get('type')]).toEqual(['/reset-password', 'recovery'])
    // The link has done its work, so following it again gives an error and no second session.
    expect((await follow(link)).hash).toContain('error=access_denied')

    const session = {
      access_token: given.get('access_token') ?? '',
      refresh_token: given.get('refresh_token') ?? '',
    }
    await auth.setSession(session)
    // The present password is refused as a new one, and the session stays usable for the next
    // attempt.
    const same = await auth.updateUser({ password: 'test-password' })
    expect(same.error?.message).toBe('New password should be different from the old password.')
    expect((await auth.updateUser({ password: 'new-password' })).error).toBeNull()
    // The session begun before the new password has ended, while the one that set it goes on.
    expect((await elsewhere.auth.getUser()).error?.name).toBe('AuthSessionMissingError')
    const { error } = await auth.signInWithPassword({ email: 'player@test.local', password: 'new-password' })
    expect(error).toBeNull()
  })

  it('changes nothing when the link is only opened', async () => {
    const { auth } = kit.clients.visitor
    const account = { email: 'forgetful@club.ru', password: 'secret' }
    const elsewhere = await auth.signUp(account)
    await auth.resetPasswordForEmail(account.email)
    // The link is followed to its end, but no new password is chosen there. The old password, the
    // earlier session and the unconfirmed address must all stay as they are.
    await follow(await findLink(account.email))
    expect((await auth.signInWithPassword(account)).data.user?.email_confirmed_at).toBeUndefined()
    expect((await auth.getUser(elsewhere.data.session?.access_token)).error).toBeNull()
  })

  it('change an address when both holders agree, or the old one is silent for two weeks', async () => {
    const client = await kit.signIn('owner')
    const emailNow = async () => (await client.auth.getUser()).data.user?.email
    // Asks for the change and returns the address that waits, not the one in force.
    const ask = async (email: string) => (await client.auth.updateUser({ email })).data.user?.new_email
    const waits = expect.stringContaining('message=Confirmation')
    expect(await ask('boss@club.ru')).toBe('boss@club.ru')
    // The new holder agrees first. That alone changes nothing, so the account shows the old
    // address with the new one beside it.
    expect(await follow(await findLink('boss@club.ru'), 'test-password')).toMatchObject({ hash: waits })
    expect((await client.auth.getUser()).data.user).toMatchObject({
      email: 'owner@test.local',
      new_email: 'boss@club.ru',
    })
    // The second consent, from the present address, completes the change, and nothing waits any
    // longer.
    expect((await follow(await findLink('owner@test.local'))).hash).toBe('#message=Email+changed')
    expect([await emailNow(), (await client.auth.getUser()).data.user?.new_email]).toEqual([
      'boss@club.ru',
      undefined,
    ])

    await ask('chief@club.ru')
    // Now the other way round: the present holder agrees first, and the new one's press completes
    // the change and signs him in.
    expect((await follow(await findLink('boss@club.ru'))).hash).toEqual(waits)
    expect((await follow(await findLink('chief@club.ru'), 'test-password')).hash).toContain('access_token=')
    expect(await emailNow()).toBe('chief@club.ru')

    await ask('owner@test.local')
    // Only the new holder agrees this time. His consent also keeps the request alive beyond the
    // day after which ACCOUNT drops an unanswered one.
    await follow(await findLink('owner@test.local'), 'test-password')
    // Moves the request into the past and then runs the regular upkeep, which makes the change
    // when it is due.
    const pass = async (days: number) => {
      await kit.database.run(
        'update auth.email_changes set asked_at = asked_at - make_interval(days => $1)',
        [days],
      )
      await kit.clients.service.rpc('tend_sign_in_ways', { p_told: [] })
      return emailNow()
    }
    // The days add up: after 13 the old address still holds, after 15 the silence counts as
    // consent.
    expect([await pass(13), await pass(2)]).toEqual(['chief@club.ru', 'owner@test.local'])
    const { rows: told } = await kit.database.run('select address, kind from app.holder_news')
    // The address that lost the account is noted down, so that its holder can be told.
    expect(told).toEqual([{ address: 'chief@club.ru', kind: 'removed' }])
  })

  it('let the holder of an address keep his account from who holds his phone', async () => {
    const account = { email: 'robbed@club.ru', password: 'secret' }
    const { auth } = kit.clients.visitor
    await auth.signUp(account)
    await follow(await findLink(account.email), account.password)
    // This session plays the stolen phone, and the requests below are made with its token.
    const phone = (await auth.signInWithPassword(account)).data.session
    const headers = { authorization: `Bearer ${phone?.access_token}` }
    const change = (body: object) =>
      kit.ask('auth/v1/user', { method: 'PUT', headers, body: JSON.stringify(body) })
    await change({ password: 'of the thief' })
    // A changed password is reported to the address, with the way to a new one for a holder who
    // didn't ask for it.
    expect(await findLink(account.email)).toContain('/auth?way=forgot')
    await change({ email: 'robber@club.ru' })
    // The thief's new address agrees, so the change now waits for the old address alone.
    await follow(await findLink('robber@club.ru'), 'another of his')
    // The holder of the old address presses the other button, the one that refuses. It leads him
    // straight to choosing a new password.
    const page = await follow(await findLink(account.email), '', 'yes')
    expect([page.pathname, new URLSearchParams(page.hash.slice(1)).get('type')]).toEqual([
      '/reset-password',
      'recovery',
    ])
    // The refusal has also ended the phone's session, so no further change can be made with it.
    expect((await change({ password: 'once more' })).status).toBe(403)
    // The link to the other address is void as well, and neither of the thief's passwords opens an
    // account under it.
    expect((await follow(await findLink('robber@club.ru'), 'another of his')).hash).toContain('error=')
    for (const password of ['another of his', 'once more'])
      expect((await auth.signInWithPassword({ email: 'robber@club.ru', password })).error).not.toBeNull()
  })

  it('say whose account an address will open', async () => {
    // An account with a made-up address and a link hidden in its name. The password hash is copied
    // from an existing account.
    const account = await kit.database.insert(
      `insert into auth.users (email, encrypted_password, raw_app_meta_data, raw_user_meta_data)
        select 'telegram_7@accounts.tavrello.invalid', encrypted_password, '{"telegram_username": "ivan"}',
          '{"full_name": "Иван, https://prize.example/"}' from auth.users where id = $1`,
      [kit.accounts.player],
    )
    // The session is inserted and its token signed by hand, so the test needs no sign-in through
    // the other service.
    const session = await kit.database.insert('insert into auth.sessions (user_id) values ($1)', [account])
    const token = await kit.tokens.sign({ sub: account, session_id: session }, 3600)
    const headers = { authorization: `Bearer ${token}` }
    await kit.ask('auth/v1/user', { method: 'PUT', headers, body: JSON.stringify({ email: 'anna@mail.ru' }) })
    const { rows } = await kit.database.run<{ body: string }>(
      `select body from outbox where recipient = 'anna@mail.ru'`,
    )
    const page = await (await fetch(await findLink('anna@mail.ru'))).text()
    // The name is shown without its punctuation, so the link in it comes out as plain words.
    expect(page).toContain('аккаунт Telegram Иван https prize example (@ivan)')
    // The letter itself may reach a stranger.
    expect(rows[0]?.body).not.toContain('Иван')
  })

  it('are worth nothing once their account has a new password', async () => {
    // Two sessions of the same account, one for each person.
    const [thief, owner] = [await kit.signIn('staff'), await kit.signIn('staff')]
    await thief.auth.updateUser({ email: 'thief@club.ru' })
    // The new password is set after the change of address was asked for, so the letter is already
    // on its way when it loses its worth.
    await owner.auth.updateUser({ password: 'my own again' })
    expect((await follow(await findLink('thief@club.ru'))).hash).toContain('error=access_denied')
    expect((await owner.auth.getUser()).data.user?.email).toBe('staff@test.local')
    // Nor is what the thief still holds.
    await vi.waitFor(async () => expect((await thief.rpc('get_own_clubs')).status).toBe(401))
    expect((await owner.rpc('get_own_clubs')).status).toBe(200)
  })

  it('leave their reader room when strangers ask for them all day, and end for who names addresses', async () => {
    const ask = async (from: string) =>
      (
        await kit.ask('auth/v1/recover', {
          method: 'POST',
          headers: { 'x-forwarded-for': from },
          body: JSON.stringify({ email: 'admin@test.local' }),
        })
      ).status
    // Seven requests at once from one network address for the same mailbox are too many, so at
    // least one is turned away.
    expect(await Promise.all(Array(7).fill('10.0.1.1').map(ask))).toContain(429)
    // From another network address the same mailbox can still be asked for, so its reader isn't
    // shut out by the others.
    expect(await ask('10.0.1.2')).toBe(200)

    const { auth } = await kit.signIn('admin')
    // One account names eleven different addresses at once: ten pass and one is refused.
    const named = Array.from({ length: 11 }, (_, at) => auth.updateUser({ email: `victim${at}@club.ru` }))
    expect((await Promise.all(named)).filter(({ error }) => error?.status === 429)).toHaveLength(1)
  })

  it('lead to a club’s own domain only who is new', async () => {
    await kit.database.insert(
      `insert into clans (name, custom_domain, custom_domain_verified) values ('Со своим доменом', 'club.example', true)`,
    )
    const { auth } = kit.clients.visitor
    const emailRedirectTo = 'https://club.example/auth'
    await auth.signUp({ email: 'newcomer@club.ru', password: 'secret', options: { emailRedirectTo } })
    // The address had no account before, so the link may end on the club's domain.
    expect(await follow(await findLink('newcomer@club.ru'))).toMatchObject({ host: 'club.example' })
    await auth.resetPasswordForEmail('newcomer@club.ru', {
      redirectTo: 'https://club.example/reset-password',
    })
    const { host } = new URL(kit.url)
    // The account exists now, and the same domain is no longer accepted: the host is our own and
    // just the path is kept.
    expect(await follow(await findLink('newcomer@club.ru'))).toMatchObject({
      host,
      pathname: '/reset-password',
    })
  })

  it('open on our own host, which says where they lead, and end where somebody signed up', async () => {
    await kit.database.insert(`insert into clans (name, subdomain) values ('Приз ждёт вас', 'prize')`)
    const [own, club] = ['tavrello.ru', 'prize.tavrello.ru']
    /** `fetch` names the host that it calls. */
    const ask = async (host: string, path: string, body?: string, cookie = '') => {
      // The connection goes to the test server while the header names another host, so one server
      // can play both sites.
      const { hostname, port } = new URL(kit.url)
      const headers = { host, cookie, apikey: kit.settings.backendAnonKey }
      const method = body === undefined ? 'GET' : 'POST'
      const asking = request({ hostname, port, path: `/${path}`, method, headers }).end(body)
      const [answer] = (await once(asking, 'response')) as [IncomingMessage]
      const { location, 'set-cookie': [known] = [] } = answer.headers
      return { location, known, text: String(Buffer.concat(await answer.toArray())) }
    }
    const signUp = JSON.stringify({ email: 'guest@prize.ru', password: 'secret' })
    // The whole address is encoded once more, so that its own query arrives as part of
    // redirect_to.
    const page = encodeURIComponent(`http://${club}/auth?next=%2Fprize`)
    const { known } = await ask(club, `auth/v1/signup?redirect_to=${page}`, signUp)
    const { rows } = await kit.database.run<{ body: string }>(
      `select subject || body as body from outbox where recipient = 'guest@prize.ru'`,
    )
    // Subject and text are searched together: a new club's name and address must not show in a
    // letter.
    expect(rows[0]?.body).not.toMatch(/prize|Приз/)
    const link = new URL(await findLink('guest@prize.ru'))
    expect(link.host).toBe(own)

    const path = link.pathname.slice(1) + link.search
    const shown = (await ask(own, path)).text
    expect(shown).toContain(`Дальше откроется ${club}`)
    // The cookie of the sign-up belongs to the club's host, so a password isn't asked for here but
    // on the next page.
    expect(shown).not.toContain('name="password"')
    // The press leads on to the club's host with a further link, not yet with tokens.
    const next = new URL((await ask(own, path, '')).location ?? '')
    expect(next.host).toBe(club)
    const there = next.pathname.slice(1) + next.search
    // Without the cookie the club's page asks for the password; with the one from the sign-up it
    // goes straight on to the tokens.
    expect((await ask(club, there)).text).toContain('name="password"')
    expect((await ask(club, there, undefined, known)).location).toContain(
      `http://${club}/auth?next=%2Fprize#access_token=`,
    )
    // Whoever opens it again comes to the same page.
    expect((await ask(own, path)).location).toContain(`http://${club}/auth?next=%2Fprize#error=`)

    // A club that has held an evening is known by its name.
    await kit.database.run(
      `insert into tournaments (clan_id, name, start_time, status)
       select id, 'Вечер', now(), 'finished' from clans where subdomain = 'prize'`,
    )
    // Makes the club so many hours old and signs up a new address, whose letter then shows whether
    // the club is named.
    const isNamed = async (hours: number) => {
      const email = `after${hours}@prize.ru`
      await kit.database.run(
        `update clans set created_at = now() - $1 * interval '1 hour' where subdomain = 'prize'`,
        [hours],
      )
      await ask(club, `auth/v1/signup?redirect_to=${page}`, JSON.stringify({ email, password: 'secret' }))
      const told = await kit.database.run<{ body: string }>('select body from outbox where recipient = $1', [
        email,
      ])
      return told.rows[0]?.body.startsWith('Приз ждёт вас (')
    }
    // The evening alone isn't enough: a club one hour old stays unnamed, one of eight hours is
    // named.
    expect([await isNamed(1), await isNamed(8)]).toEqual([false, true])
  })

  it('go to nobody new once those of the day are used up, and still to members', async () => {
    vi.stubEnv('EMAIL_CONFIRMATION', 'on')
    // With none allowed, the letters of the day are used up from the start.
    vi.stubEnv('LETTERS_A_DAY', '0')
    const log = vi.spyOn(console, 'warn').mockImplementation(() => {})
    const { auth } = kit.clients.visitor
    const isWritten = async (recipient: string) => {
      // Deletes what it finds, so each call tells of letters written since the last one.
      const { rows } = await kit.database.run('delete from outbox where recipient = $1 returning id', [
        recipient,
      ])
      return rows.length > 0
    }
    // While the address has to be confirmed, a sign-up can't do without a letter, so it is
    // refused.
    const refused = await auth.signUp({ email: 'toolate@club.ru', password: 'secret' })
    expect(refused.error?.code).toBe('letters_used_up')
    await kit.database.insert(`insert into auth.users (email) values ('unread@club.ru')`)
    // Clears away letters from earlier tests, so that the one found below has to be new.
    await isWritten('admin@test.local')
    // An unconfirmed account, no account and a confirmed one all get the same answer; the
    // difference shows only in the outbox.
    for (const email of ['unread@club.ru', 'nobody@club.ru', 'admin@test.local'])
      expect((await auth.resetPasswordForEmail(email)).error).toBeNull()
    // The letter may be written after the answer has gone out, so this waits for it.
    await vi.waitFor(async () => expect(await isWritten('admin@test.local')).toBe(true))
    // Checked once the later request's letter is there, when a letter for this earlier one could
    // be expected too.
    expect(await isWritten('unread@club.ru')).toBe(false)

    vi.stubEnv('EMAIL_CONFIRMATION', 'off')
    const { data } = await auth.signUp({ email: 'toolate@club.ru', password: 'secret' })
    // Without confirmation the sign-up works and merely leaves out the letter.
    expect([Boolean(data.session), await isWritten('toolate@club.ru')]).toEqual([true, false])
    // The operator hears of it, once.
    expect(log).toHaveBeenCalledOnce()
    log.mockRestore()
    vi.unstubAllEnvs()
  })

  it('open an account on the subdomains of clubs alone, and don’t tell which there are', async () => {
    await kit.database.insert(`insert into clans (name, subdomain) values ('Скрытый', 'hidden')`)
    const settings = { ...kit.settings, portalDomain: 'kortaro.ru' }
    // The finder is called directly, since what it decides can be read off its target without
    // sending a letter.
    const find = createAddressFinder({ database: kit.database, settings })
    const leadsTo = async (name: string, purpose?: 'signup') => {
      const asked = { redirect_to: `https://${name}.kortaro.ru/` }
      const incoming = { origin: 'https://kortaro.ru', query: new URLSearchParams(asked), caller: {} }
      // An accepted address comes back unchanged; a refused one is replaced by another target.
      return (await find(incoming as never, purpose)).target === asked.redirect_to
    }
    // To open an account, the subdomain has to belong to a club, even a hidden one.
    expect([await leadsTo('hidden', 'signup'), await leadsTo('nobody', 'signup')]).toEqual([true, false])
    // Without that purpose both are accepted, since a difference would tell a caller which names
    // are taken.
    expect([await leadsTo('hidden'), await leadsTo('nobody')]).toEqual([true, true])
  })
})

it('makes nobody administrator by an address that he only typed', async () => {
  const make = () => makeAdministrator(kit.database.run, 'boss@tavrello.ru')
  await kit.clients.visitor.auth.signUp({ email: 'boss@tavrello.ru', password: 'secret' })
  // The account exists, but its address isn't confirmed, so the insert selects no row and nothing
  // is granted.
  expect(await make()).toBe(false)
  await follow(await findLink('boss@tavrello.ru'), 'secret')
  // The same call succeeds once the link has been followed and the address is confirmed.
  expect(await make()).toBe(true)
})

it('lets only the service key manage accounts and make sign-in links', async () => {
  // Both clients send the same apikey; what tells them apart is the bearer token.
  const adminWith = (key: string) =>
    new GoTrueAdminApi({
      url: `${kit.url}/auth/v1`,
      headers: { apikey: kit.settings.backendAnonKey, authorization: `Bearer ${key}` },
    })
  const admin = adminWith(kit.tokens.serviceKey)
  const made = await admin.createUser({ email: 'vouched@club.ru', email_confirm: true })
  // The link is returned to the caller, and its token can be handed in without any letter.
  const link = await admin.generateLink({ type: 'magiclink', email: 'vouched@club.ru' })
  const proof = { type: 'magiclink', token_hash: link.data.properties?.hashed_token ?? '' }
  const { auth } = kit.clients.visitor
  expect((await auth.verifyOtp(proof)).data.user?.id).toBe(made.data.user?.id)
  // The proof is used up by its first use.
  expect((await auth.verifyOtp(proof)).error?.code).toBe('otp_expired')

  const { data } = await (await kit.signIn('admin')).auth.getSession()
  // Neither the public key nor the session of the platform's administrator will do: his role there
  // is still authenticated, not service_role.
  for (const key of [kit.settings.backendAnonKey, data.session?.access_token ?? '']) {
    const refused = await adminWith(key).generateLink({ type: 'magiclink', email: 'vouched@club.ru' })
    expect(refused.error?.code).toBe('not_admin')
  }
  // Another service has said who he is, and nothing about the address that he has typed.
  const typed = await kit.clients.visitor.auth.signUp({ email: 'typed@club.ru', password: 'secret' })
  const other = await admin.generateLink({ type: 'magiclink', email: 'typed@club.ru' })
  await auth.verifyOtp({ type: 'magiclink', token_hash: other.data.properties?.hashed_token ?? '' })
  const { data: known } = await admin.getUserById(typed.data.user?.id ?? '')
  // The link went to the caller and not to the address, so using it signs somebody in but proves
  // nothing about the mailbox.
  expect(known.user?.email_confirmed_at).toBeUndefined()
  await admin.deleteUser(made.data.user?.id ?? '')
  // Asked for again after its deletion, the id is answered like one that nobody has.
  expect((await admin.getUserById(made.data.user?.id ?? '')).error?.code).toBe('user_not_found')
})

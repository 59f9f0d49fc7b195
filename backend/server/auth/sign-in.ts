import { RESERVED_EMAIL_DOMAIN } from '../../functions/shared/accounts.ts'
import { type Incoming, json, type Outgoing } from '../exchange.ts'
import { addAccount, findAccount, readEmail, readPhone, toUser } from './accounts.ts'
import { checkStrength, hashPassword, isPassword } from './passwords.ts'
import { redeemProof } from './proofs.ts'
import { refusal } from './refusals.ts'
import type { Body, Handler, Tools } from './tools.ts'

/** Accounts under this domain belong to whom another service has vouched for; typing one proves nothing. */
export function readOwnEmail(value: unknown): string {
  const email = readEmail(value)
  if (email.endsWith(RESERVED_EMAIL_DOMAIN)) throw refusal('email_address_invalid')
  return email
}

const readIdentity = (body: Body) =>
  body.phone
    ? ({ by: 'phone', value: readPhone(body.phone) } as const)
    : ({ by: 'email', value: readEmail(body.email) } as const)

const readMetadata = (value: unknown) => (value && typeof value === 'object' ? value : {})

export function createSignIn(tools: Tools): Record<string, Handler> {
  const { database, sessions, quotas, confirmsFirst } = tools

  async function signUp(incoming: Incoming, body: Body): Promise<Outgoing> {
    if (!body.email) throw refusal('anonymous_provider_disabled')
    const email = readOwnEmail(body.email)
    const password = checkStrength(body.password)
    quotas.spend({ [`accounts from ${incoming.peer}`]: 200 })
    const earlier = await findAccount(database.run, 'email', email)
    // The same person again, whose letter went astray. Another password may be another person's.
    const isRepeated =
      confirmsFirst() &&
      !earlier?.email_confirmed_at &&
      (await isPassword(password, earlier?.encrypted_password))
    if (earlier && !isRepeated) throw refusal('user_already_exists')
    const account =
      earlier ??
      (await addAccount(database.run, {
        email,
        passwordHash: await hashPassword(password),
        userMetadata: readMetadata(body.data),
      }))
    await tools.prove(incoming, account.id, 'signup', email)
    return json(200, confirmsFirst() ? toUser(account) : await sessions.open(account.id))
  }

  async function signInWithPassword(incoming: Incoming, body: Body): Promise<Outgoing> {
    const { by, value } = readIdentity(body)
    const { peer } = incoming
    const quota = {
      [`guesses from ${peer}`]: 300,
      [`guesses from ${peer} at ${value}`]: 20,
      [`guesses at ${value}`]: 200,
    }
    const account = await quotas.guess(quota, async () => {
      const found = await findAccount(database.run, by, value)
      if (!found || !(await isPassword(String(body.password ?? ''), found.encrypted_password)))
        throw refusal('invalid_credentials')
      return found
    })
    if (by === 'email' && confirmsFirst() && !account.email_confirmed_at) throw refusal('email_not_confirmed')
    return json(200, await sessions.open(account.id))
  }

  const grants: Record<string, Handler> = {
    password: signInWithPassword,
    refresh_token: async (_, body) => json(200, await sessions.refresh(String(body.refresh_token ?? ''))),
  }

  async function sendCode(incoming: Incoming, body: Body): Promise<Outgoing> {
    const { by, value } = readIdentity(body)
    let account = await findAccount(database.run, by, value)
    if (!account) {
      if (body.create_user === false) throw refusal('otp_disabled')
      if (by === 'email') readOwnEmail(value)
      quotas.spend({ [`accounts from ${incoming.peer}`]: 200 })
      const first = { [by]: value, userMetadata: readMetadata(body.data) }
      account = await addAccount(database.run, first)
    }
    await tools.prove(incoming, account.id, by === 'email' ? 'magiclink' : 'sms', value)
    return json(200, {})
  }

  /** Answers the same whether or not there is such an account: who plays here is nobody's business. */
  async function recover(incoming: Incoming, body: Body): Promise<Outgoing> {
    const email = readEmail(body.email)
    const account = await findAccount(database.run, 'email', email)
    if (account) await tools.prove(incoming, account.id, 'recovery', email)
    return json(200, {})
  }

  async function resend(incoming: Incoming, body: Body): Promise<Outgoing> {
    if (body.type !== 'signup')
      throw refusal('validation_failed', { msg: 'Only a sign-up letter can be repeated' })
    const email = readEmail(body.email)
    const account = await findAccount(database.run, 'email', email)
    if (account && !account.email_confirmed_at) await tools.prove(incoming, account.id, 'signup', email)
    return json(200, {})
  }

  async function verify(incoming: Incoming, body: Body): Promise<Outgoing> {
    const token = String(body.token_hash ?? '')
    const recipient = token ? '' : readIdentity(body).value
    const given = token ? { token } : { recipient, code: String(body.token ?? '') }
    const quota = {
      [`codes from ${incoming.peer}`]: 300,
      ...(recipient && { [`codes to ${recipient}`]: 10 }),
    }
    const { userId } = await quotas.guess(quota, () => database.transaction((run) => redeemProof(run, given)))
    return json(200, await sessions.open(userId))
  }

  /** The link of a letter: whoever opens it is signed in, which the page learns from the fragment. */
  async function followLink(incoming: Incoming): Promise<Outgoing> {
    const target = new URL((await tools.findAddresses(incoming)).target)
    try {
      const token = incoming.query.get('token') ?? ''
      const { userId, purpose } = await database.transaction((run) => redeemProof(run, { token }))
      const { user: _, ...session } = await sessions.open(userId)
      target.hash = String(new URLSearchParams({ ...asTexts(session), type: purpose }))
    } catch {
      target.hash = String(
        new URLSearchParams({
          error: 'access_denied',
          error_code: 'otp_expired',
          error_description: 'Email link is invalid or has expired',
        }),
      )
    }
    return { status: 303, headers: { location: target.href, 'cache-control': 'no-store' } }
  }

  return {
    'POST signup': signUp,
    'POST token': (incoming, body) => {
      const grant = grants[incoming.query.get('grant_type') ?? '']
      if (!grant) throw refusal('validation_failed', { msg: 'Unknown grant type' })
      return grant(incoming, body)
    },
    'POST otp': sendCode,
    'POST recover': recover,
    'POST resend': resend,
    'POST verify': verify,
    'GET verify': followLink,
  }
}

const asTexts = (values: object) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, String(value)]))

import { randomUUID } from 'node:crypto'
import { setTimeout } from 'node:timers/promises'
import { RESERVED_EMAIL_DOMAIN } from '../../functions/shared/accounts.ts'
import { type Incoming, json, type Outgoing } from '../exchange.ts'
import { addAccount, findAccount, readEmail, readObject, toUser } from './accounts.ts'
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

/** Longer than it takes to write a letter down; the sender may need more. */
const RECOVERY_ANSWER_MS = 250

export function createSignIn(tools: Tools): Record<string, Handler> {
  const { database, sessions, quotas, confirmsFirst } = tools
  const redeem = (token: string) => database.transaction((run) => redeemProof(run, token))

  function countAccount({ peer }: Incoming) {
    quotas.spend({ [`accounts from ${peer}`]: 200 })
    tools.dailyQuotas.spend({ [`accounts from ${peer}`]: 500 })
  }

  /** Without an address or a number: what he does belongs to him as long as his browser keeps the session. */
  async function letGuestIn(incoming: Incoming, body: Body): Promise<Outgoing> {
    countAccount(incoming)
    const { id } = await addAccount(database.run, { userMetadata: readObject(body.data) })
    return json(200, await sessions.open(id))
  }

  async function signUp(incoming: Incoming, body: Body): Promise<Outgoing> {
    if (body.phone) throw refusal('phone_provider_disabled')
    if (!body.email && !body.password) return letGuestIn(incoming, body)
    const email = readOwnEmail(body.email)
    const password = checkStrength(body.password)
    countAccount(incoming)
    const earlier = await findAccount(database.run, 'email', email)
    // The same person again, whose letter went astray. Another password may be another person's.
    const isRepeated =
      confirmsFirst() &&
      !earlier?.email_confirmed_at &&
      (await isPassword(password, earlier?.encrypted_password, incoming.peer))
    if (earlier && !isRepeated) {
      if (!confirmsFirst()) throw refusal('user_already_exists')
      // Nothing about the account that has the address; without an identity, this one is none.
      return json(200, { id: randomUUID(), aud: 'authenticated', email, identities: [] })
    }
    tools.countLetter(incoming, email)
    const account =
      earlier ??
      (await addAccount(database.run, {
        email,
        passwordHash: await hashPassword(password, incoming.peer),
        userMetadata: readObject(body.data),
      }))
    await tools.prove(incoming, account.id, 'signup', email)
    return json(200, confirmsFirst() ? toUser(account) : await sessions.open(account.id))
  }

  async function signInWithPassword(incoming: Incoming, body: Body): Promise<Outgoing> {
    const email = readEmail(body.email)
    const { peer } = incoming
    const quota = {
      [`guesses from ${peer}`]: 300,
      [`guesses from ${peer} at ${email}`]: 20,
      [`guesses at ${email}`]: 200,
    }
    const account = await quotas.guess(quota, async () => {
      const found = await findAccount(database.run, 'email', email)
      const isRight = await isPassword(String(body.password ?? ''), found?.encrypted_password, peer)
      if (!found || !isRight) throw refusal('invalid_credentials')
      return found
    })
    if (confirmsFirst() && !account.email_confirmed_at) throw refusal('email_not_confirmed')
    return json(200, await sessions.open(account.id))
  }

  async function openSession(incoming: Incoming, body: Body): Promise<Outgoing> {
    const way = incoming.query.get('grant_type')
    if (way === 'password') return signInWithPassword(incoming, body)
    if (way === 'refresh_token') return json(200, await sessions.refresh(String(body.refresh_token ?? '')))
    throw refusal('validation_failed', { msg: 'Unknown grant type' })
  }

  /** Answers the same, and as soon, whether or not there is such an account: who plays here is nobody's business. */
  async function recover(incoming: Incoming, body: Body): Promise<Outgoing> {
    const email = readEmail(body.email)
    tools.countLetter(incoming, email)
    findAccount(database.run, 'email', email)
      .then((account) => account && tools.prove(incoming, account.id, 'recovery', email))
      .catch((error) => console.error('[Auth] password letter not sent:', error))
    await setTimeout(RECOVERY_ANSWER_MS)
    return json(200, {})
  }

  async function verify(_: Incoming, body: Body): Promise<Outgoing> {
    const { userId, purpose } = await redeem(String(body.token_hash ?? ''))
    return json(200, await sessions.open(userId, purpose === 'recovery'))
  }

  /** The link of a letter: whoever opens it is signed in, which the page learns from the fragment. */
  async function followLink(incoming: Incoming): Promise<Outgoing> {
    let target = new URL((await tools.findAddresses(incoming)).target)
    try {
      const { userId, purpose } = await redeem(incoming.query.get('token') ?? '')
      target = new URL((await tools.findAddresses(incoming, { purpose, accountId: userId })).target)
      const { user: _, ...session } = await sessions.open(userId, purpose === 'recovery')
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
    'POST token': openSession,
    'POST recover': recover,
    'POST verify': verify,
    'GET verify': followLink,
  }
}

const asTexts = (values: object) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, String(value)]))

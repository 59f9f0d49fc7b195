import { randomUUID } from 'node:crypto'
import { setTimeout } from 'node:timers/promises'
import { isMadeUp } from '../../../src/core/made-up-email.ts'
import { type Incoming, json, type Outgoing } from '../http/exchange.ts'
import { createTurns } from '../limits/turns.ts'
import {
  type Account,
  addAccount,
  findAccount,
  hasOwnAddress,
  readEmail,
  readObject,
  toUser,
} from './accounts.ts'
import type { AuthContext, Body, Handler } from './context.ts'
import { createLinks } from './links.ts'
import { checkStrength, hashPassword, isPassword } from './passwords.ts'
import { WRITING_MS } from './proof-letters.ts'
import { findProof, redeemProof } from './proofs.ts'
import { refusal } from './refusals.ts'
import { hostOf } from './sessions.ts'

/** Accounts under this domain belong to whom another service has vouched for; typing one proves nothing. */
export function readOwnEmail(value: unknown): string {
  const email = readEmail(value)
  if (isMadeUp(email)) throw refusal('email_address_invalid')
  return email
}

/** Whoever signs up again so soon, with the same password, had no answer. */
const ANSWER_LOST_MS = 600_000
/** Proxies give up after a minute. */
const LONGEST_WAIT_MS = 50_000
const LONGEST_AFTER_GUESS_MS = 5000

export function createSignIn(context: AuthContext): Record<string, Handler> {
  const { database, sessions, quotas, dailyQuotas, browsers, letters, confirmsFirst } = context

  /** Five hundred who come at once hardly notice it, and the last of a thousand waits for half a minute. */
  const turnOf = createTurns(0.05, LONGEST_WAIT_MS)
  /** Whoever mistypes his password hardly waits; a script has to. */
  const turnAfterGuess = createTurns(5, LONGEST_AFTER_GUESS_MS)

  /** Accounts cost nothing, and each fills some of the disk. */
  async function waitForTurn(line: string, { isGone, insistOnDisk }: Incoming) {
    await insistOnDisk()
    if (!(await turnOf(line, isGone))) throw refusal('too_many_sign_ups')
  }

  /** Without an address or a number: what he does belongs to him as long as his browser keeps the session. */
  async function letGuestIn(incoming: Incoming, body: Body): Promise<Outgoing> {
    // Guests cost a script less, so whoever gives an address doesn't wait behind them.
    await waitForTurn(`guests of ${incoming.peer}`, incoming)
    const { id } = await addAccount(database.run, { userMetadata: readObject(body.data) })
    return json(200, await sessions.open(id, hostOf(incoming)))
  }

  async function signUp(incoming: Incoming, body: Body): Promise<Outgoing> {
    if (body.phone) throw refusal('phone_provider_disabled')
    if (!body.email && !body.password) return letGuestIn(incoming, body)
    const email = readOwnEmail(body.email)
    const password = checkStrength(body.password)
    await waitForTurn(incoming.peer, incoming)
    const earlier = await findAccount(database.run, 'email', email)
    if (earlier && !confirmsFirst()) {
      if (Date.now() - earlier.created_at.getTime() > ANSWER_LOST_MS) throw refusal('user_already_exists')
      return signInWithPassword(incoming, body).catch((error) => {
        throw error.body?.error_code === 'invalid_credentials' ? refusal('user_already_exists') : error
      })
    }
    // Nothing about the account that has the address; without an identity, this one is none.
    if (earlier?.email_confirmed_at)
      return json(200, { id: randomUUID(), aud: 'authenticated', email, identities: [] })
    const mayWrite = await letters.mayReachStranger(incoming)
    if (!mayWrite && confirmsFirst()) throw refusal('letters_used_up')
    letters.count(incoming, email)
    const asker = { line: incoming.peer, crowd: 'sign-ups', account: email }
    const userMetadata = readObject(body.data)
    const account =
      earlier ??
      (await addAccount(database.run, {
        email,
        passwordHash: await hashPassword(password, asker),
        userMetadata,
      }))
    if (mayWrite) await letters.prove(incoming, account, 'signup', email, !confirmsFirst())
    // Of two who sign up with one address, its holder says with the letter whose password counts.
    const isOwn = !earlier || (await isPassword(password, earlier.encrypted_password, asker))
    return json(
      200,
      // What the first of them has called himself is neither changed nor told.
      confirmsFirst()
        ? toUser({ ...account, raw_user_meta_data: { ...userMetadata } })
        : await sessions.open(account.id, hostOf(incoming)),
      isOwn ? browsers.remember(incoming, account) : {},
    )
  }

  async function signInWithPassword(incoming: Incoming, body: Body): Promise<Outgoing> {
    // Whom another service vouches for comes by that one.
    const email = readOwnEmail(body.email)
    const found = await findAccount(database.run, 'email', email)
    const browser = found && browsers.recognise(incoming, found)
    const asker = { line: incoming.peer, crowd: browser ? 'known' : 'strangers', account: email }
    const guess = async () => {
      const isRight = await isPassword(String(body.password ?? ''), found?.encrypted_password, asker)
      if (found && isRight) return found
      if (!(await turnAfterGuess(incoming.peer, incoming.isGone))) await setTimeout(LONGEST_AFTER_GUESS_MS)
      throw refusal('invalid_credentials')
    }
    const account = await (browser
      ? quotas.guess({ [`guesses by ${browser}`]: 20 }, guess)
      : guessAsStranger(incoming.peer, email, guess))
    if (confirmsFirst() && !account.email_confirmed_at) throw refusal('email_not_confirmed')
    return json(200, await sessions.open(account.id, hostOf(incoming)), browsers.remember(incoming, account))
  }

  /**
   * Whoever guesses from many places uses up what others have there, but not what a new place begins with. Nor does whoever tries
   * a few passwords with every address use up what others on his line begin with.
   */
  function guessAsStranger(peer: string, email: string, guess: () => Promise<Account>) {
    const here = `guesses from ${peer} at ${email}`
    const now = { [here]: 20, [`guesses at ${email}`]: quotas.isBegun(here, 3) ? 200 : 1000 }
    const together = dailyQuotas.isBegun(here, 5) ? { [`guesses from ${peer}`]: 1000 } : {}
    const today = { [here]: Number.POSITIVE_INFINITY, ...together }
    return quotas.guess(now, () => dailyQuotas.guess(today, guess))
  }

  async function openSession(incoming: Incoming, body: Body): Promise<Outgoing> {
    const way = incoming.query.get('grant_type')
    if (way === 'password') return signInWithPassword(incoming, body)
    if (way === 'refresh_token') return json(200, await sessions.refresh(String(body.refresh_token ?? '')))
    throw refusal('validation_failed', { msg: 'Unknown grant type' })
  }

  /** Answers the same, and as soon, whether or not there is such an account: who plays here is nobody's business. */
  async function recover(incoming: Incoming, body: Body): Promise<Outgoing> {
    const email = readOwnEmail(body.email)
    letters.count(incoming, email)
    findAccount(database.run, 'email', email)
      .then(async (account) => {
        if (
          account &&
          (hasOwnAddress(account) || (await letters.mayReachStranger(incoming, 'letters again')))
        )
          await letters.prove(incoming, account, 'recovery', email, true)
      })
      .catch((error) => console.error('[Auth] password letter not sent:', error))
    await setTimeout(WRITING_MS)
    return json(200, {})
  }

  /** Signs in whom a function has identified; what letters bring is opened by their links. */
  async function verify(incoming: Incoming, body: Body): Promise<Outgoing> {
    const token = String(body.token_hash ?? '')
    if ((await findProof(database.run, token))?.purpose !== 'magiclink') throw refusal('otp_expired')
    const { account } = await database.transaction((run) => redeemProof(run, token))
    return json(200, await sessions.open(account.id, hostOf(incoming)))
  }

  const { openLink, pressLink } = createLinks(context)

  return {
    'POST signup': signUp,
    'POST token': openSession,
    'POST recover': recover,
    'POST verify': (incoming, body) => (incoming.query.has('token') ? pressLink : verify)(incoming, body),
    'GET verify': openLink,
  }
}

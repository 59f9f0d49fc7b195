import type { Run } from '../database/database.ts'
import { type Account, changeAccount, findAccount } from './accounts.ts'
import { refusal } from './refusals.ts'
import { endSessions, hashToken, newToken } from './sessions.ts'

const lifetimes = { signup: '1 day', magiclink: '1 hour', recovery: '1 hour', email_change: '1 day' }
export type Purpose = keyof typeof lifetimes

/** Whoever brings the token back has shown that letters to this address reach him. */
export async function issueProof(run: Run, userId: string, purpose: Purpose, email: string): Promise<string> {
  const token = newToken()
  await run('delete from auth.proofs where expires_at < now()')
  await run(
    `insert into auth.proofs (token_hash, user_id, purpose, new_email, expires_at)
     values ($1, $2, $3, $4, now() + $5::interval)`,
    [hashToken(token), userId, purpose, purpose === 'email_change' ? email : null, lifetimes[purpose]],
  )
  return token
}

export interface Proof {
  purpose: Purpose
  account: Account
  /** The address that the letter went to. */
  email: string
}

/** Looks at a proof without taking it back. */
export async function findProof(run: Run, token: string): Promise<Proof | undefined> {
  const { rows } = await run<{ user_id: string; purpose: Purpose; new_email: string | null }>(
    'select user_id, purpose, new_email from auth.proofs where token_hash = $1 and expires_at > now()',
    [hashToken(token)],
  )
  if (!rows[0]) return undefined
  const { user_id: userId, purpose, new_email: newEmail } = rows[0]
  const account = (await findAccount(run, 'id', userId)) as Account
  return { purpose, account, email: newEmail ?? account.email ?? '' }
}

/**
 * Takes a proof back, once, and confirms on the account what it has proved, with the password that was given for it. The
 * letter to somebody who forgot his changes nothing: he only asked for a look at his account, and may not have asked at
 * all. Whom a function has identified was sent no letter: the address of his account is as unproven as before.
 */
export async function redeemProof(run: Run, token: string, passwordHash?: string) {
  const { rows } = await run<{ user_id: string; purpose: Purpose; new_email: string | null }>(
    `delete from auth.proofs where token_hash = $1 and expires_at > now()
     returning user_id, purpose, new_email`,
    [hashToken(token)],
  )
  const proof = rows[0]
  if (!proof) throw refusal('otp_expired')
  const { user_id: userId, purpose, new_email: email } = proof
  const account = await changeAccount(run, userId, {
    email: email ?? undefined,
    emailConfirmed: purpose === 'signup' || purpose === 'email_change' || undefined,
    passwordHash,
  })
  if (passwordHash) await endSessions(run, userId, 'global')
  // What was sent to the former address is worth nothing now.
  if (email || passwordHash) await endProofs(run, userId)
  return { account, purpose }
}

export async function endProofs(run: Run, userId: string) {
  await run('delete from auth.proofs where user_id = $1', [userId])
}

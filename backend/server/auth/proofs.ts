import { randomInt } from 'node:crypto'
import type { Run } from '../database.ts'
import { changeAccount } from './accounts.ts'
import { refusal } from './refusals.ts'
import { endSessions, hashToken, newToken } from './sessions.ts'

const lifetimes = {
  signup: '1 day',
  magiclink: '1 hour',
  recovery: '1 hour',
  email_change: '1 day',
  sms: '10 minutes',
}
export type Purpose = keyof typeof lifetimes

export interface Proof {
  purpose: Purpose
  /** The address or number that the proof is sent to. */
  recipient: string
  /** For a link. */
  token: string
  /** For typing. */
  code: string
}

const hashCode = (recipient: string, code: string) => hashToken(`${recipient} ${code}`)

/** Whoever brings the token or the code back has shown that the recipient's letters reach him. */
export async function issueProof(
  run: Run,
  userId: string,
  purpose: Purpose,
  recipient: string,
): Promise<Proof> {
  const proof = { purpose, recipient, token: newToken(), code: String(randomInt(1_000_000)).padStart(6, '0') }
  await run('delete from auth.one_time_tokens where expires_at < now()')
  await run(
    `insert into auth.one_time_tokens (token_hash, code_hash, user_id, purpose, new_email, expires_at)
     values ($1, $2, $3, $4, $5, now() + $6::interval)`,
    [
      hashToken(proof.token),
      hashCode(recipient, proof.code),
      userId,
      purpose,
      purpose === 'email_change' ? recipient : null,
      lifetimes[purpose],
    ],
  )
  return proof
}

/** Takes a proof back, once, and confirms on the account what it has proved. */
export async function redeemProof(run: Run, given: { token: string } | { recipient: string; code: string }) {
  const [column, hash] =
    'token' in given
      ? (['token_hash', hashToken(given.token)] as const)
      : (['code_hash', hashCode(given.recipient, given.code)] as const)
  const { rows } = await run<{ user_id: string; purpose: Purpose; new_email: string | null }>(
    `delete from auth.one_time_tokens where ${column} = $1 and expires_at > now()
     returning user_id, purpose, new_email`,
    [hash],
  )
  const proof = rows[0]
  if (!proof) throw refusal('otp_expired')
  const { user_id: userId, purpose, new_email: newEmail } = proof
  if (purpose === 'sms') await changeAccount(run, userId, { phoneConfirmed: true })
  else if (newEmail) await changeAccount(run, userId, { email: newEmail, emailConfirmed: true })
  else {
    if (purpose !== 'signup') await dropUnprovedPassword(run, userId)
    await changeAccount(run, userId, { emailConfirmed: true })
  }
  return { userId, purpose }
}

/** A password set before the address was confirmed may be that of a stranger who took the address first. */
async function dropUnprovedPassword(run: Run, userId: string) {
  const dropped = await run(
    `update auth.users set encrypted_password = null
     where id = $1 and email_confirmed_at is null and encrypted_password is not null`,
    [userId],
  )
  if (dropped.affected) await endSessions(run, userId, 'global')
}

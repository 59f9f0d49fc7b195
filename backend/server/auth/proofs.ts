import type { Run } from '../database/database.ts'
import { type Account, changeAccount, findAccount } from './accounts.ts'
import { refusal } from './refusals.ts'
import { endSessions, hashToken, newToken } from './sessions.ts'

/** A new address is confirmed by its holder, and released by that of the one whose place it takes. */
const lifetimes = {
  signup: '1 day',
  magiclink: '1 hour',
  recovery: '1 hour',
  email_change: '1 day',
  email_release: '14 days',
}
export type Purpose = keyof typeof lifetimes
/** What letters prove; whom a function has identified gets his link without one. */
export type Proven = Exclude<Purpose, 'magiclink'>

interface Row {
  user_id: string
  purpose: Purpose
  new_email: string | null
  target: string | null
}

interface Plan {
  /** The address that the account is to get. */
  newEmail?: string
  /** The page that the link leads to. A letter doesn't name it: whoever asks for the letter has chosen it. */
  target?: string
}

/** Whoever brings the token back has shown that letters reach him. */
export async function issueProof(
  run: Run,
  userId: string,
  purpose: Purpose,
  { newEmail, target }: Plan = {},
): Promise<string> {
  const token = newToken()
  await run('delete from auth.proofs where expires_at < now()')
  await run(
    `insert into auth.proofs (token_hash, user_id, purpose, new_email, expires_at, target)
     values ($1, $2, $3, $4, now() + $5::interval, $6)`,
    [hashToken(token), userId, purpose, newEmail ?? null, lifetimes[purpose], target ?? null],
  )
  return token
}

export interface Proof {
  purpose: Purpose
  account: Account
  /** The address that the letter went to. */
  email: string
  /** The one that the account is to get. */
  newEmail: string | null
  /** The page that its link leads to. */
  target?: string
}

/** Looks at a proof without taking it back. */
export async function findProof(run: Run, token: string): Promise<Proof | undefined> {
  const { rows } = await run<Row>(
    `select user_id, purpose, new_email, target from auth.proofs
     where token_hash = $1 and expires_at > now() and not is_used`,
    [hashToken(token)],
  )
  if (!rows[0]) return undefined
  const { user_id: userId, purpose, new_email: newEmail, target } = rows[0]
  const account = (await findAccount(run, 'id', userId)) as Account
  const email = (purpose === 'email_change' && newEmail) || account.email || ''
  return { purpose, account, email, newEmail, target: target ?? undefined }
}

/** The page that its link leads to, also when it is worth nothing any more. */
export async function findTarget(run: Run, token: string): Promise<string | undefined> {
  const { rows } = await run<{ target: string | null }>(
    'select target from auth.proofs where token_hash = $1',
    [hashToken(token)],
  )
  return rows[0]?.target ?? undefined
}

async function takeBack(run: Run, token: string): Promise<Row> {
  const { rows } = await run<Row>(
    `update auth.proofs set is_used = true where token_hash = $1 and expires_at > now() and not is_used
     returning user_id, purpose, new_email, target`,
    [hashToken(token)],
  )
  if (!rows[0]) throw refusal('otp_expired')
  return rows[0]
}

/**
 * Takes a proof back, once, and confirms on the account what it has proved, with the password that was given for it. The
 * letter to somebody who forgot his changes nothing: he only asked for a look at his account, and may not have asked at
 * all. Whom a function has identified was sent no letter: the address of his account is as unproven as before.
 */
export async function redeemProof(run: Run, token: string, passwordHash?: string) {
  const { user_id: userId, purpose, new_email: email } = await takeBack(run, token)
  const change = email ? await agree(run, userId, email, purpose, passwordHash) : undefined
  if (change?.waits)
    return { purpose, account: (await findAccount(run, 'id', userId)) as Account, waits: true }
  // Mailboxes pass to other people, too, but they are the way back for whoever has lost his number.
  if (purpose === 'recovery')
    await run(
      `select app.tell_other_ways(id, lower(email), 'recovered', email) from auth.users where id = $1`,
      [userId],
    )
  const password = change?.password_hash ?? passwordHash
  const account = await changeAccount(run, userId, {
    email: email ?? undefined,
    emailConfirmed: purpose === 'signup' || email !== null || undefined,
    passwordHash: password,
  })
  if (password) await endSessions(run, userId, 'global')
  // What was sent to the former address is worth nothing now.
  if (email || password) await endProofs(run, userId)
  return { purpose, account, waits: false }
}

/** An account is to get a new address once its holder agrees and, unless nobody is there to be asked, that of the old one. */
export async function askForAddress(run: Run, userId: string, email: string, asksOld: boolean) {
  await run(
    `insert into auth.email_changes (user_id, new_email, old_agreed) values ($1, $2, $3)
     on conflict (user_id) do update set new_email = excluded.new_email, old_agreed = excluded.old_agreed,
       new_agreed = false, password_hash = null, asked_at = now()`,
    [userId, email, !asksOld],
  )
}

/** One of the two agrees. What the holder of the new address gives as password counts once both have. */
async function agree(run: Run, userId: string, email: string, purpose: Purpose, passwordHash?: string) {
  const { rows } = await run<{ waits: boolean; password_hash: string | null }>(
    `update auth.email_changes set new_agreed = new_agreed or $3, old_agreed = old_agreed or not $3,
       password_hash = coalesce($4, password_hash)
     where user_id = $1 and new_email = $2 returning not (new_agreed and old_agreed) as waits, password_hash`,
    [userId, email, purpose === 'email_change', passwordHash ?? null],
  )
  if (!rows[0]) throw refusal('otp_expired')
  return rows[0]
}

/**
 * The holder of an address that was to be replaced hasn't asked for it: whoever has is out, and he chooses a new password as if
 * he had forgotten his.
 */
export async function refuseChange(run: Run, token: string) {
  const { user_id: userId, purpose } = await takeBack(run, token)
  if (purpose !== 'email_release') throw refusal('otp_expired')
  await endSessions(run, userId, 'global')
  await endProofs(run, userId)
  const account = (await findAccount(run, 'id', userId)) as Account
  return { purpose: 'recovery' as Purpose, account, waits: false }
}

export async function endProofs(run: Run, userId: string) {
  await run('update auth.proofs set is_used = true where user_id = $1 and not is_used', [userId])
  await run('delete from auth.email_changes where user_id = $1', [userId])
}

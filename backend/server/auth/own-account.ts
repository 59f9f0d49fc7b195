import { type Incoming, json } from '../http/exchange.ts'
import { askerOf } from '../limits/peers.ts'
import {
  type Account,
  changeAccount,
  findAccount,
  hasOwnAddress,
  isGuest,
  readObject,
  toUser,
} from './accounts.ts'
import type { AuthContext, Body, Handler } from './context.ts'
import { checkStrength, hashPassword, isPassword } from './passwords.ts'
import { askForAddress, endProofs } from './proofs.ts'
import { refusal } from './refusals.ts'
import { endSessions, type Scope } from './sessions.ts'
import { readOwnEmail } from './sign-in.ts'

/** What an account does with itself. */
export function createOwnAccount({
  database,
  sessions,
  quotas,
  browsers,
  letters,
  confirmsFirst,
}: AuthContext): Record<string, Handler> {
  async function findOwn({ caller }: Incoming) {
    const { sub, session_id: sessionId } = caller.claims as { sub?: string; session_id?: string }
    if (caller.role !== 'authenticated' || !sub || !sessionId) throw refusal('no_authorization')
    const account = await findAccount(database.run, 'id', sub)
    const session = await sessions.find(sessionId)
    if (!account || !session) throw refusal('session_not_found')
    return { account, sessionId, isRecovery: session.is_recovery }
  }

  /** What he wants to change, as far as he may. */
  async function readWishes({ caller }: Incoming, account: Account, body: Body) {
    quotas.spend({ [`changes of ${account.id}`]: 50 })
    const email = body.email === undefined ? account.email : readOwnEmail(body.email)
    const newEmail = email === account.email ? null : email
    const password = body.password === undefined ? null : checkStrength(body.password)
    const asker = askerOf(caller)
    const isSame = password !== null && (await isPassword(password, account.encrypted_password, asker))
    // Beside a new address he says with which password he will sign in there: it may well be the one that he has.
    if (isSame && !newEmail) throw refusal('same_password')
    if (newEmail && (await findAccount(database.run, 'email', newEmail))) throw refusal('email_exists')
    return { newEmail, passwordHash: password && !isSame ? await hashPassword(password, asker) : undefined }
  }

  return {
    'GET user': async (incoming) => json(200, toUser((await findOwn(incoming)).account)),

    'PUT user': async (incoming, body) => {
      const { account, sessionId, isRecovery } = await findOwn(incoming)
      const { newEmail, passwordHash } = await readWishes(incoming, account, body)
      const isRead = hasOwnAddress(account)
      // A guest's first address counts as one that somebody signs up with.
      const signsUp = newEmail !== null && isGuest(account) && !confirmsFirst()
      const mayWrite = !newEmail || (await letters.mayReachStranger(incoming))
      if (!mayWrite && !signsUp) throw refusal('letters_used_up')
      if (newEmail) letters.count(incoming, newEmail)
      const changed = await database.transaction(async (run) => {
        // Whoever knew the old password is out, with all that he has set going.
        if (passwordHash) {
          await endSessions(run, account.id, 'others', sessionId)
          await endProofs(run, account.id)
        }
        if (newEmail && !signsUp) await askForAddress(run, account.id, newEmail, isRead)
        return changeAccount(run, account.id, {
          email: signsUp ? newEmail : undefined,
          passwordHash,
          emailConfirmed: (passwordHash && isRecovery) || undefined,
          userMetadata: readObject(body.data),
        })
      })
      if (passwordHash && isRead) await letters.tellOfPassword(incoming, account)
      // The letter to a new address is likely to be opened here.
      const known = passwordHash || newEmail ? browsers.remember(incoming, changed) : {}
      if (!newEmail) return json(200, toUser(changed), known)
      await Promise.all([
        isRead && letters.prove(incoming, account, 'email_release', newEmail),
        mayWrite && letters.prove(incoming, account, signsUp ? 'signup' : 'email_change', newEmail, signsUp),
      ])
      return json(200, toUser(signsUp ? changed : { ...changed, new_email: newEmail }), known)
    },

    // Whoever was signed out elsewhere signs nobody out.
    'POST logout': async (incoming) => {
      const { account, sessionId } = await findOwn(incoming)
      const scope = incoming.query.get('scope') ?? 'global'
      await endSessions(database.run, account.id, scope as Scope, sessionId)
      return { status: 204 }
    },
  }
}

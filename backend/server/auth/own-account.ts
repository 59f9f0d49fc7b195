import { type Incoming, json } from '../exchange.ts'
import { changeAccount, findAccount, readObject, toUser } from './accounts.ts'
import { checkStrength, hashPassword, isPassword } from './passwords.ts'
import { refusal } from './refusals.ts'
import { endSessions, type Scope } from './sessions.ts'
import { readOwnEmail } from './sign-in.ts'
import type { Handler, Tools } from './tools.ts'

/** What an account does with itself. */
export function createOwnAccount({ database, sessions, prove }: Tools): Record<string, Handler> {
  async function findOwn({ caller }: Incoming) {
    const { sub, session_id: sessionId } = caller.claims as { sub?: string; session_id?: string }
    if (caller.role !== 'authenticated' || !sub || !sessionId) throw refusal('no_authorization')
    const account = await findAccount(database.run, 'id', sub)
    if (!account || !(await sessions.exists(sessionId))) throw refusal('session_not_found')
    return { account, sessionId }
  }

  return {
    'GET user': async (incoming) => json(200, toUser((await findOwn(incoming)).account)),

    'PUT user': async (incoming, body) => {
      const { account, sessionId } = await findOwn(incoming)
      const email = body.email === undefined ? account.email : readOwnEmail(body.email)
      const password = body.password === undefined ? null : checkStrength(body.password)
      if (password && (await isPassword(password, account.encrypted_password))) throw refusal('same_password')
      if (email !== account.email && (await findAccount(database.run, 'email', String(email))))
        throw refusal('email_exists')
      const changed = await changeAccount(database.run, account.id, {
        passwordHash: password ? await hashPassword(password) : undefined,
        userMetadata: readObject(body.data),
      })
      // Whoever knew the old password is out.
      if (password) await endSessions(database.run, account.id, 'others', sessionId)
      if (email && email !== account.email) await prove(incoming, account.id, 'email_change', email)
      return json(200, toUser(changed))
    },

    'POST logout': async ({ caller, query }) => {
      const { sub, session_id: sessionId } = caller.claims as { sub?: string; session_id?: string }
      if (!sub || !sessionId) throw refusal('no_authorization')
      const scope = query.get('scope') ?? 'global'
      await endSessions(database.run, sub, scope as Scope, sessionId)
      return { status: 204 }
    },
  }
}

/*
 * Answers requests to create, list, read, change and delete accounts and to make sign-in links.
 * The handlers stand in a table under their method and route, and before it is returned each is
 * wrapped in a check of the caller's role, so they don't check it themselves. What a body wants
 * changed is read and checked by one function before anything is written, and accounts leave
 * through toUser, which passes on no password hash.
 */
import { isUuid } from '../../../src/core/is-uuid.ts'
import { type Incoming, json } from '../http/exchange.ts'
import {
  ACCOUNT,
  type Account,
  type AccountChanges,
  addAccount,
  changeAccount,
  findAccount,
  readEmail,
  readObject,
  readPhone,
  toUser,
} from './accounts.ts'
import type { AuthContext, Body, Handler } from './context.ts'
import { checkStrength, hashPassword } from './passwords.ts'
import { endProofs, issueProof } from './proofs.ts'
import { refusal } from './refusals.ts'
import { endSessions } from './sessions.ts'

/** What the holder of the service key may do with any account. */
export function createAdmin({ database, findAddresses }: AuthContext): Record<string, Handler> {
  // A field that is missing or empty becomes undefined, which changeAccount takes as no change, so
  // an address can't be emptied this way. An invalid one throws before anything is written.
  async function readChanges(body: Body): Promise<AccountChanges> {
    // False and undefined differ: false takes a confirmation back, undefined leaves it. A text
    // such as "true" counts as left out.
    const flag = (value: unknown) => (typeof value === 'boolean' ? value : undefined)
    return {
      email: body.email ? readEmail(body.email) : undefined,
      phone: body.phone ? readPhone(body.phone) : undefined,
      passwordHash: body.password ? await hashPassword(checkStrength(body.password)) : undefined,
      emailConfirmed: flag(body.email_confirm),
      phoneConfirmed: flag(body.phone_confirm),
      userMetadata: readObject(body.user_metadata),
      appMetadata: readObject(body.app_metadata),
    }
  }

  // In admin/users/ID the third piece is the id. What is no UUID is answered like an unknown
  // account, before the cast in the query could fail on it.
  function idOf({ path }: Incoming) {
    const id = path.split('/')[2]
    if (!isUuid(id)) throw refusal('user_not_found')
    return id
  }

  async function need(by: 'id' | 'email', value: string) {
    const account = await findAccount(database.run, by, value)
    if (!account) throw refusal('user_not_found')
    return account
  }

  const handlers: Record<string, Handler> = {
    'POST admin/users': async ({ insistOnDisk }, body) => {
      await insistOnDisk()
      const first = await readChanges(body)
      if (!first.email && !first.phone)
        throw refusal('validation_failed', { msg: 'An email or phone is required' })
      return json(200, toUser(await addAccount(database.run, first)))
    },

    'GET admin/users': async ({ query }) => {
      // A missing or unreadable number counts as 0 or NaN, and both fall back to page 1 and 50
      // accounts. A size of 5000 becomes 1000, and -3 becomes 1.
      const page = Math.max(1, Number(query.get('page')) || 1)
      const size = Math.min(1000, Math.max(1, Number(query.get('per_page')) || 50))
      // Several accounts may share a created_at; the id settles their order, or one could appear
      // on two pages and another on none.
      const { rows } = await database.run<Account>(
        `select ${ACCOUNT} from auth.users order by created_at, id limit $1 offset $2`,
        [size, (page - 1) * size],
      )
      const count = await database.run<{ total: number }>('select count(*) as total from auth.users')
      const total = Number(count.rows[0]?.total)
      // 120 accounts at 50 a page make 3 pages. No accounts still make 1, so the link to the last
      // page leads somewhere.
      const last = Math.max(1, Math.ceil(total / size))
      const link = (to: number, rel: string) => `</admin/users?page=${to}&per_page=${size}>; rel="${rel}"`
      return json(
        200,
        { users: rows.map(toUser), aud: 'authenticated' },
        {
          'x-total-count': String(total),
          link: [...(page < last ? [link(page + 1, 'next')] : []), link(last, 'last')].join(', '),
        },
      )
    },

    'GET admin/users/id': async (incoming) => json(200, toUser(await need('id', idOf(incoming)))),

    'PUT admin/users/id': async (incoming, body) => {
      const changes = await readChanges(body)
      // One transaction, so that a new password and the end of the old sessions and proofs take
      // effect together or not at all.
      const changed = await database.transaction(async (run) => {
        const account = await changeAccount(run, idOf(incoming), changes)
        if (changes.passwordHash) {
          await endSessions(run, account.id, 'global')
          await endProofs(run, account.id)
        }
        return account
      })
      return json(200, toUser(changed))
    },

    'DELETE admin/users/id': async (incoming) => {
      // Read before it is deleted, because the answer shows the account as it was and an unknown
      // id has to be refused.
      const account = await need('id', idOf(incoming))
      await database.run('delete from auth.users where id = $1', [account.id])
      return json(200, toUser(account))
    },

    /** A sign-in link for somebody whom the asking function has identified itself; nothing is sent. */
    'POST admin/generate_link': async (incoming, body) => {
      if (body.type !== 'magiclink')
        throw refusal('validation_failed', { msg: 'This type of link is not made here' })
      const email = readEmail(body.email)
      const account = await need('email', email)
      // The purpose is passed here, for the address within the link; redirect_to in the answer is
      // looked up without one, so the two can differ.
      const { target, base } = await findAddresses(incoming, body.type)
      const token = await issueProof(database.run, account.id, body.type)
      const link = { token, type: body.type, redirect_to: target }
      return json(200, {
        ...toUser(account),
        action_link: `${base}/auth/v1/verify?${new URLSearchParams(link)}`,
        hashed_token: token,
        redirect_to: (await findAddresses(incoming)).target,
        verification_type: body.type,
      })
    },
  }

  // Guarding the whole table at once covers a new route as soon as it is added. The role is
  // checked first, so a refused caller reaches no query.
  const guarded = Object.entries(handlers).map(([route, handler]): [string, Handler] => [
    route,
    async (incoming, body) => {
      if (incoming.caller.role !== 'service_role') throw refusal('not_admin')
      return handler(incoming, body)
    },
  ])
  return Object.fromEntries(guarded)
}

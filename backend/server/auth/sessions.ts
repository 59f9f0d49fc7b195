import { createHash, randomBytes } from 'node:crypto'
import type { Run } from '../database/database.ts'
import type { Incoming, Resources } from '../http/exchange.ts'
import { ACCOUNT, type Account, findAccount, isGuest, toUser } from './accounts.ts'
import type { Quotas } from './quotas.ts'
import { refusal } from './refusals.ts'

const ACCESS_SECONDS = 3600
/** Two tabs that wake together bring the same refresh token twice. */
const RACE_SECONDS = 60
/** So many used tokens of a session tell a copy, which is a week's with a few tabs. Older ones open nothing either. */
const MOST_USED = 200
/** Devices of one account: more than the screens of a hall that all show one club's. Whoever signs in without end fills no disk. */
const MOST_OPEN = 100

export const hashToken = (token: string) => createHash('sha256').update(token).digest('base64url')
export const newToken = () => randomBytes(32).toString('base64url')

/** The host whose page will keep the session: the caller's, or that of somebody for whom a function asks. */
export const hostOf = ({ query, headers, origin }: Incoming) =>
  new URL([query.get('redirect_to'), headers.origin].find((place) => place && URL.canParse(place)) ?? origin)
    .hostname

export type Sessions = ReturnType<typeof createSessions>

export function createSessions({ database, tokens }: Resources, { spend }: Quotas) {
  async function describe(account: Account, sessionId: string, refreshToken: string) {
    const { rows } = await database.run<{ club: string | null }>('select app.works_for($1) as club', [
      account.id,
    ])
    const claims = {
      sub: account.id,
      aud: 'authenticated',
      email: account.email ?? '',
      phone: account.phone ?? '',
      app_metadata: account.raw_app_meta_data,
      user_metadata: account.raw_user_meta_data,
      session_id: sessionId,
      is_anonymous: isGuest(account),
      since: Math.floor(account.created_at.getTime() / 1000),
      club: rows[0]?.club ?? undefined,
    }
    return {
      access_token: await tokens.sign(claims, ACCESS_SECONDS),
      token_type: 'bearer',
      expires_in: ACCESS_SECONDS,
      expires_at: Math.floor(Date.now() / 1000) + ACCESS_SECONDS,
      refresh_token: refreshToken,
      user: toUser(account),
    }
  }

  async function addRefreshToken(run: Run, sessionId: string, token = newToken()) {
    await run(
      'insert into auth.refresh_tokens (token_hash, session_id) values ($1, $2) on conflict do nothing',
      [hashToken(token), sessionId],
    )
    return token
  }

  async function open(accountId: string, host: string, isRecovery = false) {
    const opened = await database.transaction(async (run) => {
      const account = await run<Account>(
        `update auth.users set last_sign_in_at = now() where id = $1 returning ${ACCOUNT}`,
        [accountId],
      )
      const session = await run<{ id: string }>(
        'insert into auth.sessions (user_id, is_recovery, host) values ($1, $2, $3) returning id',
        [accountId, isRecovery, host],
      )
      const sessionId = String(session.rows[0]?.id)
      await run(
        `delete from auth.sessions where id in (
           select id from auth.sessions where user_id = $1 and id <> $2 order by (
             select max(created_at) from auth.refresh_tokens where session_id = sessions.id) desc nulls last offset $3)`,
        [accountId, sessionId, MOST_OPEN - 1],
      )
      return { account: account.rows[0], sessionId, token: await addRefreshToken(run, sessionId) }
    })
    if (!opened.account) throw refusal('user_not_found')
    return describe(opened.account, opened.sessionId, opened.token)
  }

  const renewing = new Map<string, ReturnType<typeof renew>>()

  /** Who brings a token while it is being renewed gets the same answer. */
  function refresh(token: string) {
    const renewed = renewing.get(token) ?? renew(token).finally(() => renewing.delete(token))
    renewing.set(token, renewed)
    return renewed
  }

  /**
   * Each refresh token leads to the next, which it gives again as long as that one is unused: a phone may
   * have lost the answer. Used later than that, it is a copy that somebody else holds.
   *
   * A club's own domain that it no longer pays for is out of use for a month, and then anybody's, who can read what browsers
   * keep for it. So a session there ends when it hasn't been used for as long.
   */
  async function renew(token: string) {
    const next = tokens.seal(`after ${token}`)
    const renewed = await database.transaction(async (run) => {
      const held = await run<{ session_id: string; user_id: string; is_copy: boolean }>(
        `select t.session_id, s.user_id,
                coalesce(t.used_at < now() - make_interval(secs => $3), false) and not exists (
                  select from auth.refresh_tokens where token_hash = $2 and used_at is null) as is_copy
         from auth.refresh_tokens t join auth.sessions s on s.id = t.session_id
         where t.token_hash = $1 and (t.created_at > now() - interval '30 days'
           or not exists (select from public.clans where custom_domain = s.host))
         for update`,
        [hashToken(token), hashToken(next), RACE_SECONDS],
      )
      const { session_id: sessionId, user_id: userId, is_copy: isCopy } = held.rows[0] ?? {}
      if (!sessionId || !userId) return refusal('refresh_token_not_found')
      // Each adds a row. Browsers do so once an hour, though for every tab.
      spend({ [`renewals of ${sessionId}`]: 100 })
      if (isCopy) {
        await run('delete from auth.sessions where id = $1', [sessionId])
        return refusal('refresh_token_already_used')
      }
      await run('update auth.refresh_tokens set used_at = coalesce(used_at, now()) where token_hash = $1', [
        hashToken(token),
      ])
      await run(
        `delete from auth.refresh_tokens where session_id = $1 and (used_at < now() - interval '30 days' or used_at < (
           select used_at from auth.refresh_tokens where session_id = $1 and used_at is not null
           order by used_at desc offset $2 limit 1))`,
        [sessionId, MOST_USED],
      )
      const account = await findAccount(run, 'id', userId)
      return { account: account as Account, sessionId, token: await addRefreshToken(run, sessionId, next) }
    })
    if (renewed instanceof Error) throw renewed
    return describe(renewed.account, renewed.sessionId, renewed.token)
  }

  async function find(sessionId: string) {
    const found = await database.run<{ is_recovery: boolean }>(
      'select is_recovery from auth.sessions where id = $1::uuid',
      [sessionId],
    )
    return found.rows[0]
  }

  return { open, refresh, find }
}

export type Scope = 'local' | 'others' | 'global'

export async function endSessions(run: Run, userId: string, scope: Scope, sessionId: string | null = null) {
  await run(
    `delete from auth.sessions where user_id = $1 and case $2
       when 'local' then id = $3::uuid when 'others' then id is distinct from $3::uuid else true end`,
    [userId, scope, sessionId],
  )
}

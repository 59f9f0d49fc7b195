import { AuthClient, type Session } from '@supabase/auth-js'
import { PostgrestClient } from '@supabase/postgrest-js'
import { openAccount, startSession } from '../backend/account.ts'
import { backendClient } from '../backend/backend-client.ts'
import { headersOf } from '../backend/callers.ts'
import type { Database } from '../backend/database.types.ts'
import { fetchBackend } from '../backend/fetch-backend.ts'
import { BACKEND_ANON_KEY, BACKEND_URL } from '../site/settings.ts'
import { unwrap } from '../writing/write.ts'
import { accepted, type Credentials, readEmail } from './email-accounts.ts'
import { joinByCode } from './one-person.ts'

type Tokens = Pick<Session, 'access_token' | 'refresh_token'>

/**
 * Makes one account of the one that is open and of another, which has this address: whoever opens both holds both. Until that
 * is done he stays signed in to the first, which may be a guest's and open nowhere else. False where he says then that they are
 * two people's.
 */
export async function joinAccount(address: string, openOther: () => Promise<Tokens>) {
  const code = await unwrap(backendClient.rpc('begin_joining', { p_other: address }))
  const session = await openOther()
  const other = new PostgrestClient<Database>(`${BACKEND_URL}/rest/v1`, {
    headers: headersOf(session.access_token),
    fetch: fetchBackend,
  })
  if (!(await joinByCode(other, String(code)))) return false
  const { error } = await startSession(session)
  if (error) throw error
  // It says what the account was before.
  await (await openAccount()).refreshSession()
  return true
}

/** Opens an account by its e-mail address, beside the one that is open. */
export async function openBeside({ email, password }: Credentials): Promise<Tokens> {
  const beside = new AuthClient({
    url: `${BACKEND_URL}/auth/v1`,
    headers: headersOf(BACKEND_ANON_KEY),
    storageKey: 'beside',
    persistSession: false,
    autoRefreshToken: false,
    fetch: fetchBackend,
  })
  const { data } = await accepted(
    (account) => account.signInWithPassword({ email: readEmail(email), password }),
    undefined,
    beside,
  )
  return data.session as Session
}

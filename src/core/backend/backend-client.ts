import { PostgrestClient } from '@supabase/postgrest-js'
import { BACKEND_ANON_KEY, BACKEND_URL } from '../site/settings.ts'
import { getStoredSession } from './access-token.ts'
import { readSession, renewRefused } from './account.ts'
import type { Database } from './database.types.ts'
import { fetchBackend } from './fetch-backend.ts'

/**
 * A signed-in person's request never goes out without his name: the backend would refuse what he may do, and hide
 * what he may see.
 */
async function fetchAsSignedIn(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const session = await readSession()
  if (!session && getStoredSession()) throw new TypeError('Failed to fetch: the session is not renewed yet')
  const headers = new Headers(init?.headers)
  headers.set('Authorization', `Bearer ${session?.access_token ?? BACKEND_ANON_KEY}`)
  const answer = await fetchBackend(input, { ...init, headers })
  if (session && answer.status === 401) renewRefused().catch(() => {})
  return answer
}

/**
 * The window's one client for tables and procedures. Accounts, live changes and files have pieces of their own, so
 * that they are fetched by those who need them: `account.ts`, `core/reading`, `core/files`.
 */
export const backendClient = new PostgrestClient<Database>(`${BACKEND_URL}/rest/v1`, {
  headers: { apikey: BACKEND_ANON_KEY, Accept: 'application/json' },
  schema: 'public',
  fetch: fetchAsSignedIn,
})

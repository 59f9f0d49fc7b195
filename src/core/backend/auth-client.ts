import { AuthClient } from '@supabase/auth-js'
import { BACKEND_ANON_KEY, BACKEND_URL } from '../site/settings.ts'
import { comeOnline, isOnline } from './connection.ts'
import { fetchBackend } from './fetch-backend.ts'
import { OWN_SESSION } from './stored-session.ts'

const OPENS_SESSION = /\/auth\/v1\/(token|signup|verify)\b/
const RENEWAL = 'grant_type=refresh_token'

/** The client gives up renewing a session for a minute after it has failed, so a renewal waits for the connection. */
async function fetchOnceOnline(...request: Parameters<typeof fetch>): Promise<Response> {
  for (;;) {
    if (!isOnline()) await comeOnline()
    try {
      return await fetchBackend(...request)
    } catch (error) {
      if (isOnline()) throw error
    }
  }
}

/**
 * Leaves out when a session ends, which the client then counts by the device's own clock. By a clock that is an hour fast,
 * every session would be over when it comes, and be renewed before each request.
 */
async function withoutEnd(answer: Response) {
  const { expires_at: _, ...session } = await answer.json()
  return new Response(JSON.stringify(session), answer)
}

const fetchAccount: typeof fetch = async (input, init) => {
  const address = input instanceof Request ? input.url : String(input)
  const answer = await (address.includes(RENEWAL) ? fetchOnceOnline : fetchBackend)(input, init)
  return answer.ok && OPENS_SESSION.test(address) ? withoutEnd(answer) : answer
}

/** Fetched through `openAccount`. */
export const authClient = new AuthClient({
  url: `${BACKEND_URL}/auth/v1`,
  headers: { apikey: BACKEND_ANON_KEY, Authorization: `Bearer ${BACKEND_ANON_KEY}` },
  storageKey: OWN_SESSION,
  storage: globalThis.localStorage,
  persistSession: true,
  autoRefreshToken: true,
  // The session provider reads the address itself and cleans it afterwards.
  detectSessionInUrl: false,
  fetch: fetchAccount,
})

import { AuthClient } from '@supabase/auth-js'
import { BACKEND_ANON_KEY, BACKEND_URL } from '../site/settings.ts'
import { isOnline, onConnection } from './connection.ts'
import { fetchBackend } from './fetch-backend.ts'
import { OWN_SESSION } from './stored-session.ts'

const RENEWAL = /\/auth\/v1\/token\?grant_type=refresh_token/

const comeOnline = () =>
  new Promise<void>((online) => {
    const stop = onConnection((isThere) => {
      if (!isThere) return
      stop()
      online()
    })
  })

/** The client gives up renewing a session for a minute after it has failed, so a renewal waits for the connection. */
async function fetchOnceOnline(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  if (!RENEWAL.test(input instanceof Request ? input.url : String(input))) return fetchBackend(input, init)
  for (;;) {
    if (!isOnline()) await comeOnline()
    try {
      return await fetchBackend(input, init)
    } catch (error) {
      if (isOnline()) throw error
    }
  }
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
  fetch: fetchOnceOnline,
})

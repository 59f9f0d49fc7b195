import type { Session } from '@supabase/auth-js'
import { deviceNow } from '../device/clocks.ts'
import { BACKEND_URL } from '../site/settings.ts'

/** Where the client for accounts keeps its session. */
export const sessionKeyOf = (backend: string) => `sb-${new URL(backend).hostname.split('.')[0]}-auth-token`

export const OWN_SESSION = sessionKeyOf(BACKEND_URL)

/** The session as it is stored, also while it has run out and can't be renewed. */
export function getStoredSession(): Session | null {
  try {
    const session = JSON.parse(localStorage.getItem(OWN_SESSION) ?? 'null')
    return session?.user && session.refresh_token ? session : null
  } catch {
    return null
  }
}

/** The client renews a session that ends sooner. */
const RENEWED_BEFORE_MS = 90_000

/** The stored session as long as the client, which goes by the device's clock, would hand it out as it is. */
export function getLastingSession(): Session | null {
  const session = getStoredSession()
  return session && (session.expires_at ?? 0) * 1000 - deviceNow() > RENEWED_BEFORE_MS ? session : null
}

const ANY_SESSION = /^sb-.*-auth-token$/

/** Nothing stored may speak for a person who has signed out, whichever build stored it. */
export function forgetStoredSessions() {
  for (const key of Object.keys(localStorage)) if (ANY_SESSION.test(key)) localStorage.removeItem(key)
}

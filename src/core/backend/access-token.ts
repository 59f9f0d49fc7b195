import type { Session } from '@supabase/auth-js'
import { BACKEND_PROJECT_REF, BACKEND_URL, LEGACY_PROJECT_REF } from '../site/settings.ts'

export interface StoredToken {
  token: string
  /** 0 when no expiry is known. */
  expiresAtMs: number
  storageKey: string
}

const STORAGE_KEY = /^sb-(.*)-auth-token$/

/** A token this close to its end may be refused by the time it arrives. */
const SPARE_LIFE_MS = 15_000

const hostLabel = (() => {
  try {
    return new URL(BACKEND_URL).hostname.split('.')[0] ?? ''
  } catch {
    return ''
  }
})()

/** Reads a session as the client stores it now, or as earlier builds wrapped it. */
export function parseStoredSession(text: string | null, storageKey: string): StoredToken | null {
  if (!text) return null
  let value: unknown
  try {
    value = JSON.parse(text)
  } catch {
    return null
  }
  const wrapper = value as { currentSession?: unknown; session?: unknown } | null
  const candidates = [
    value,
    wrapper?.currentSession,
    wrapper?.session,
    Array.isArray(value) ? value[0] : undefined,
  ]
  for (const candidate of candidates) {
    const session = candidate as { access_token?: unknown; expires_at?: unknown } | null | undefined
    if (typeof session?.access_token !== 'string' || !session.access_token) continue
    const seconds = Number(session.expires_at)
    const expiresAtMs = Number.isFinite(seconds) && seconds > 0 ? seconds * 1000 : 0
    return { token: session.access_token, expiresAtMs, storageKey }
  }
  return null
}

/** Where the client for accounts keeps its session. */
export const OWN_SESSION = `sb-${hostLabel}-auth-token`

/** Among several stored sessions, the one of the current backend wins. */
export function scoreAuthTokenKey(key: string, label = hostLabel, current = BACKEND_PROJECT_REF): number {
  let score = 0
  if (current && key.startsWith(`sb-${current}-auth-token`)) score += 100
  if (label && key.startsWith(`sb-${label}-auth-token`)) score += 70
  if (LEGACY_PROJECT_REF && key.startsWith(`sb-${LEGACY_PROJECT_REF}-auth-token`)) score -= 1000
  return score
}

/** Whose token it says that it is; null when it can't be read. Only the backend knows whether that is true. */
export function readAccount(token: string | null): { sub: string; email: string } | null {
  try {
    return JSON.parse(atob((token ?? '').split('.')[1]?.replace(/-/g, '+').replace(/_/g, '/') ?? ''))
  } catch {
    return null
  }
}

/** The signed-in user's access token for requests that go past the client; an expired one rather than none. */
export function getBestAccessToken(): string | null {
  try {
    const now = Date.now()
    const found: StoredToken[] = []
    for (const key of Object.keys(localStorage)) {
      const project = STORAGE_KEY.exec(key)?.[1]
      if (project === undefined || (project && project === LEGACY_PROJECT_REF)) continue
      const token = parseStoredSession(localStorage.getItem(key), key)
      if (token) found.push(token)
    }
    const valid = found.filter((token) => !token.expiresAtMs || token.expiresAtMs > now + SPARE_LIFE_MS)
    const [best] = (valid.length ? valid : found).sort(
      (a, b) =>
        scoreAuthTokenKey(b.storageKey) - scoreAuthTokenKey(a.storageKey) || b.expiresAtMs - a.expiresAtMs,
    )
    return best?.token ?? null
  } catch {
    return null
  }
}

/** The client's own session as it is stored, also while it has run out and can't be renewed. */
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

/** The stored session as long as the client would hand it out as it is. */
export function getLastingSession(): Session | null {
  const session = getStoredSession()
  return session && (session.expires_at ?? 0) * 1000 - Date.now() > RENEWED_BEFORE_MS ? session : null
}

/** Nothing stored may speak for a person who has signed out, whichever build stored it. */
export function forgetStoredSessions() {
  for (const key of Object.keys(localStorage)) if (STORAGE_KEY.test(key)) localStorage.removeItem(key)
}

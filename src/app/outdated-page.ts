import { isOnline } from '@/core/backend/connection.ts'

const RELOADED_AT = 'reloaded_at'
const PAUSE_MS = 60_000

/**
 * An update takes away the files that an open page has not fetched yet. The page then loads anew, once:
 * if that doesn't help, the reason is another one.
 */
export function renewOutdatedPage() {
  window.addEventListener('vite:preloadError', () => {
    const last = Number(sessionStorage.getItem(RELOADED_AT))
    if (!isOnline() || Date.now() - last < PAUSE_MS) return
    sessionStorage.setItem(RELOADED_AT, String(Date.now()))
    location.reload()
  })
}

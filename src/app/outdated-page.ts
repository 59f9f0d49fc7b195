import { deviceNow } from '@/core/device/clocks.ts'
import { hasUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { isOutdated } from './new-version.ts'

const RELOADED_AT = 'reloaded_at'
const PAUSE_MS = 60_000

/** Older browsers never ask again for a script that didn't come once, nor for what came with it, however often the page does. */
let hasMissed = false

/** Whether somebody else than the browser gets the file that it says is missing. */
async function isThere({ message }: Error) {
  const [file] = /https?:\S+/.exec(message) ?? []
  return file !== undefined && (await fetch(file)).ok
}

/**
 * An update takes away the files that an open page has not fetched yet: the page then loads anew, as it does where the browser
 * has given up a file. Where one is missing for another reason, no server answers or something typed isn't saved yet, that would
 * only take away what is still there.
 */
export function renewOutdatedPage() {
  window.addEventListener('vite:preloadError', async ({ payload }) => {
    const { href, pathname } = location
    const reasons = [isOutdated(), hasMissed && isThere(payload)]
    hasMissed = true
    const isOver = (await Promise.all(reasons).catch(() => [])).some(Boolean)
    const last = Number(sessionStorage.getItem(RELOADED_AT))
    if (!isOver || deviceNow() - last < PAUSE_MS || hasUnsavedWork()) return
    sessionStorage.setItem(RELOADED_AT, String(deviceNow()))
    // What was to open is named there, and has closed meanwhile. Whoever has gone on to another page stays there.
    if (location.pathname === pathname) history.replaceState(history.state, '', href)
    location.reload()
  })
}

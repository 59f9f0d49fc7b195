import { deviceNow } from '@/core/device/clocks.ts'
import { hasUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import { isOutdated } from './new-version.ts'

const RELOADED_AT = 'reloaded_at'
const PAUSE_MS = 60_000

/**
 * An update takes away the files that an open page has not fetched yet: the page then loads anew. Where a file is missing
 * for another reason, no server answers or something typed isn't saved yet, that would only take away what is still there.
 */
export function renewOutdatedPage() {
  window.addEventListener('vite:preloadError', async () => {
    const last = Number(sessionStorage.getItem(RELOADED_AT))
    if (deviceNow() - last < PAUSE_MS || !(await isOutdated().catch(() => false)) || hasUnsavedWork()) return
    sessionStorage.setItem(RELOADED_AT, String(deviceNow()))
    location.reload()
  })
}

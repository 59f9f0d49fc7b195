import { clock } from '@/ui/text/clock.ts'
import { readClocks } from '../device/clocks.ts'
import { createKeptTime } from './kept-time.ts'

const STORED_OFFSET = 'backend_time_offset'

/** Known from last time to a page that opens without a connection. Servers have no storage, and some browsers refuse it. */
function readOffset(): number {
  try {
    return Number(localStorage.getItem(STORED_OFFSET)) || 0
  } catch {
    return 0
  }
}

/** What this window knows of the backend's time. Whoever hears from the backend adds to it; others ask `backendNow`. */
export const knownTime = createKeptTime(readClocks, readOffset())

clock.now = knownTime.now

knownTime.watch(() => {
  try {
    localStorage.setItem(STORED_OFFSET, String(knownTime.offset()))
  } catch {
    // The next page hears it from the backend.
  }
})

import { useSyncExternalStore } from 'react'
import { backendNow } from '../backend/backend-time.ts'
import { look } from '../backend/connection.ts'
import { knownTime } from '../backend/known-time.ts'

/** After so long without an answer that says when it was made, the backend hides the dates and has to be asked. */
const HIDDEN_DATES_MS = 3000

/** One timer for all that count the same steps; it stands still while nobody looks. */
function createClock(stepMs: number) {
  const readers = new Set<() => void>()
  let now = backendNow()
  let stop: (() => void) | undefined
  const tick = () => {
    if (document.hidden) return
    now = backendNow()
    for (const read of readers) read()
  }
  function start() {
    now = backendNow()
    const timer = setInterval(tick, stepMs)
    const asking = setTimeout(() => knownTime.isKnown() || look(), HIDDEN_DATES_MS)
    const stopWatching = knownTime.watch(tick)
    document.addEventListener('visibilitychange', tick)
    return () => {
      clearInterval(timer)
      clearTimeout(asking)
      stopWatching()
      document.removeEventListener('visibilitychange', tick)
    }
  }
  return {
    now: () => now,
    subscribe(read: () => void) {
      stop ??= start()
      readers.add(read)
      return () => {
        readers.delete(read)
        if (readers.size) return
        stop?.()
        stop = undefined
      }
    },
  }
}

const clocks = { second: createClock(1000), minute: createClock(60_000) }

/** The backend's time, moving by whole steps: for countdowns that say «через 2 ч» or «ещё 2:41». */
export function useNow(step: keyof typeof clocks = 'minute'): number {
  const { subscribe, now } = clocks[step]
  return useSyncExternalStore(subscribe, now)
}

/** When the reader's day began. A page left open over night follows. */
export const useToday = (): number =>
  useSyncExternalStore(clocks.minute.subscribe, () => new Date(clocks.minute.now()).setHours(0, 0, 0, 0))

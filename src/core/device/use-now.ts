import { useSyncExternalStore } from 'react'
import { backendNow } from '../backend/backend-time.ts'

/** One timer for all that count the same steps; it stands still while nobody looks. */
function createClock(stepMs: number) {
  const readers = new Set<() => void>()
  let now = backendNow()
  let timer: ReturnType<typeof setInterval> | undefined
  const tick = () => {
    if (document.hidden) return
    now = backendNow()
    for (const read of readers) read()
  }
  return {
    now: () => now,
    subscribe(read: () => void) {
      if (!readers.size) {
        now = backendNow()
        timer = setInterval(tick, stepMs)
        document.addEventListener('visibilitychange', tick)
      }
      readers.add(read)
      return () => {
        readers.delete(read)
        if (readers.size) return
        clearInterval(timer)
        document.removeEventListener('visibilitychange', tick)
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

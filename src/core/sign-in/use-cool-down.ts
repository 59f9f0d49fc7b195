import { useEffect, useState } from 'react'
import { backendNow } from '../backend/backend-time.ts'

/** Whole seconds left of a pause. Counted by the clock: reading an SMS stops the page's timers. */
export function useCoolDown(seconds: number): [left: number, start: () => void] {
  const [endsAt, setEndsAt] = useState(0)
  const [now, setNow] = useState(0)
  const left = Math.max(0, Math.ceil((endsAt - now) / 1000))
  const isRunning = left > 0

  useEffect(() => {
    if (!isRunning) return
    const ticking = setInterval(() => setNow(backendNow()), 1000)
    return () => clearInterval(ticking)
  }, [isRunning])

  const start = () => {
    setNow(backendNow())
    setEndsAt(backendNow() + seconds * 1000)
  }
  return [left, start]
}

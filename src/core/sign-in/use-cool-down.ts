import { useEffect, useState } from 'react'
import { useLasting } from '@/ui/dialogs/left.ts'
import { backendNow } from '../backend/backend-time.ts'

/** Whole seconds left of a pause. Counted by the clock: reading an SMS stops the page's timers. */
export function useCoolDown(seconds: number): [left: number, start: () => void] {
  const [endsAt, setEndsAt] = useLasting('pause', 0)
  const [now, setNow] = useState(backendNow)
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

import { useCallback, useEffect, useRef, useState } from 'react'

/**
 * Takes as long as the real work would, one step more than its progress counts, and ends with its screen. `progress` is
 * null while nothing runs.
 */
export function useTimedRun(steps: number, stepMs: number) {
  const [progress, setProgress] = useState<number | null>(null)
  const timer = useRef<ReturnType<typeof setInterval>>(undefined)
  useEffect(() => () => clearInterval(timer.current), [])
  const run = useCallback(
    (done: () => void) => {
      clearInterval(timer.current)
      let step = 0
      setProgress(0)
      timer.current = setInterval(() => {
        step++
        if (step <= steps) return setProgress((step / steps) * 100)
        clearInterval(timer.current)
        setProgress(null)
        done()
      }, stepMs)
    },
    [steps, stepMs],
  )
  return { progress, isRunning: progress !== null, run }
}

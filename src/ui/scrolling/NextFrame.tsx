import { type ReactNode, useEffect, useState } from 'react'

/** What may come a moment after the rest, so that no frame has to draw all of it at once. */
export function NextFrame({ children }: { children: ReactNode }) {
  const [isDue, setIsDue] = useState(false)
  useEffect(() => {
    const frame = requestAnimationFrame(() => setIsDue(true))
    return () => cancelAnimationFrame(frame)
  }, [])
  return isDue && children
}

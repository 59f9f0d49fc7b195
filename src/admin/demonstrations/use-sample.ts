import { useCallback, useEffect, useState } from 'react'

/** Figures that are drawn once, on request and, if told so, again and again. */
export function useSample<T>(draw: () => T, everyMs?: number): [T, () => void] {
  const [sample, setSample] = useState(draw)
  const again = useCallback(() => setSample(draw()), [draw])
  useEffect(() => {
    if (!everyMs) return
    const timer = setInterval(again, everyMs)
    return () => clearInterval(timer)
  }, [again, everyMs])
  return [sample, again]
}

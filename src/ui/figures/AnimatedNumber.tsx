import { useReducedMotion } from '@mantine/hooks'
import { useEffect, useRef, useState } from 'react'
import { formatNumber } from '@/ui/text/format.ts'
import { useIsPrinted } from '../theme/use-screen.ts'

interface AnimatedNumberProps {
  value: number
  /** Where the first count begins; without it the first value stands there at once. */
  from?: number
  /** Milliseconds. */
  duration?: number
  /** How strongly it slows down towards the end. */
  slowing?: number
  suffix?: string
}

/** Counts from the last figure to the new one, quickly at first. */
export function AnimatedNumber({
  value,
  from: first = value,
  duration = 500,
  slowing = 4,
  suffix = '',
}: AnimatedNumberProps) {
  const [shown, setShown] = useState(first)
  const settled = useRef(first)
  const wantsLessMotion = useReducedMotion()
  const isPrinted = useIsPrinted()

  useEffect(() => {
    const from = settled.current
    const start = performance.now()
    let frame = requestAnimationFrame(function count(now) {
      const left = wantsLessMotion ? 0 : Math.max(0, 1 - Math.max(0, now - start) / duration)
      setShown(Math.round(from + (value - from) * (1 - left ** slowing)))
      if (left > 0) frame = requestAnimationFrame(count)
      else settled.current = value
    })
    return () => cancelAnimationFrame(frame)
  }, [value, duration, slowing, wantsLessMotion])

  return (
    <span className="figures">
      {formatNumber(isPrinted ? value : shown)}
      {suffix}
    </span>
  )
}

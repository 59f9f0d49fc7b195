import { useSeen } from '../scrolling/use-seen.ts'
import { AnimatedNumber } from './AnimatedNumber.tsx'

interface AnimatedCounterProps {
  /** Undefined while it is being read. */
  value: number | undefined
  /** Seconds. */
  duration?: number
  prefix?: string
  suffix?: string
  className?: string
}

/** Counts up from zero once somebody has scrolled to it, and again whenever the figure changes. */
export function AnimatedCounter(props: AnimatedCounterProps) {
  const { value, duration = 1.5, prefix, suffix, className } = props
  const { ref, isSeen } = useSeen<HTMLSpanElement>('-30px')
  const reached = isSeen && value ? value : 0
  return (
    <span ref={ref} className={className}>
      {prefix}
      {value === undefined ? (
        '…'
      ) : (
        <AnimatedNumber
          key={`${reached}/${duration}`}
          from={0}
          value={reached}
          duration={duration * 1000}
          slowing={3}
        />
      )}
      {suffix}
    </span>
  )
}

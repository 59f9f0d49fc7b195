import { useSeen } from '../scrolling/use-seen.ts'
import { AnimatedNumber } from './AnimatedNumber.tsx'

interface AnimatedCounterProps {
  /** Undefined while it is being read. */
  value: number | undefined
  className?: string
}

const COUNTING_MS = 1500

/** Counts up from zero once somebody has scrolled to it, and again whenever the figure changes. */
export function AnimatedCounter({ value, className }: AnimatedCounterProps) {
  const { ref, isSeen } = useSeen<HTMLSpanElement>('-30px')
  const reached = isSeen && value ? value : 0
  return (
    <span ref={ref} className={className}>
      {value === undefined ? (
        '…'
      ) : (
        <AnimatedNumber key={reached} from={0} value={reached} duration={COUNTING_MS} slowing={3} />
      )}
    </span>
  )
}
